#pragma once

#include "engine/core/classes/member_call.h"
#include "engine/core/classes/type_info.h"

// Describes a class to scripts, files and messages, once:
//
//     void RelatedModelComponent::Describe(ClassRecord<RelatedModelComponent>& c)
//     {
//         c.Field("modelList", &RelatedModelComponent::modelList);      // scripts: get_modelList, set_modelList
//         c.Method("Clear", &RelatedModelComponent::Clear);
//         c.Method("Count", [](RelatedModelComponent& self) { return int(self.modelList.size()); });
//     }
//
// Any C++ signature will do; what its types look like from outside is told in marshal.h. A function that must do the
// reading and answering itself takes (Arguments&, Results&).
namespace engine {

/// The name of a C++ type without its namespaces, taken from the compiler.
template <class T>
std::string TypeName()
{
    std::string_view name = __PRETTY_FUNCTION__;   // "... [with T = engine::Component; ...]"
    name.remove_prefix(name.find("T = ") + 4);
    name = name.substr(0, name.find_first_of(";]"));
    std::size_t colon = name.rfind("::");
    return std::string(colon == std::string_view::npos ? name : name.substr(colon + 2));
}

class Component;

/// Makes an engine object of a described class: `Make<Texture>(64, 64)`.
template <IsAsset T, class... A>
AssetRef<T> Make(A&&... arguments)
{
    T* asset = new T(std::forward<A>(arguments)...);
    ClassOf<T>().Stamp(*asset);
    return asset;
}

/// Picks one of several functions of a name by its parameters: `Overload<float, bool>(&Motor::Move)`.
template <class... A>
struct OverloadOf
{
    template <class R, class C>
    constexpr auto operator()(R (C::*function)(A...)) const
    {
        return function;
    }
    template <class R, class C>
    constexpr auto operator()(R (C::*function)(A...) const) const
    {
        return function;
    }
    template <class R>
    constexpr auto operator()(R (*function)(A...)) const
    {
        return function;
    }
};
template <class... A>
inline constexpr OverloadOf<A...> Overload;

/// Fills the record of T. Every call adds to it, so a folder above may extend a class from below.
template <class T>
class ClassRecord
{
public:
    explicit ClassRecord(ClassInfo& info) : m_info(info) {}

    /// Where the name that scripts and files use is not the C++ type's. The full name defaults to the short one.
    ClassRecord& Name(std::string name, std::string fullName = {})
    {
        m_info.m_fullName = fullName.empty() ? name : std::move(fullName);
        m_info.m_name = std::move(name);
        return *this;
    }

    template <class P>
    ClassRecord& Parent()
    {
        static_assert(std::is_base_of_v<P, T>);
        // Members of P are called on a T's address as it is.
        T* object = Anywhere();
        if (static_cast<void*>(static_cast<P*>(object)) != object)
            throw std::logic_error(m_info.m_name + ": its parent class must come first among its bases");
        m_info.m_parent = &ClassOf<P>();
        return *this;
    }

    /// Passed as copies: a colour, a rotation, a small record.
    ClassRecord& Value()
    {
        m_info.m_ownership = Ownership::Value;
        return *this;
    }

    /// Makes an object from script arguments; scripts call it by the class's name unless it is given another.
    template <class... A>
    ClassRecord& Constructor(std::string name = {})
    {
        if (name.empty())
            name = m_info.m_name;
        if constexpr (IsAsset<T>) {
            return Static(std::move(name), [](A... a) { return Make<T>(static_cast<A&&>(a)...); }).FixedTable();
        } else {
            if constexpr (std::is_copy_constructible_v<T>) {
                if (m_info.m_ownership == Ownership::Value)
                    return Static(std::move(name), [](A... a) { return T(static_cast<A&&>(a)...); }).FixedTable();
            }
            Static(std::move(name), [](A... a) { return std::make_shared<T>(static_cast<A&&>(a)...); });
            return FixedTable();
        }
    }

    /// `function`: a member function, or a function or lambda that takes the object as its first argument: a T&, or a
    /// T* where a destroyed object will do, too. A lambda may capture a pointer or two. Which of several functions of a
    /// name is told by Overload.
    template <class F>
    ClassRecord& Method(std::string name, F function, Self self = Self::Object)
    {
        m_info.Add(MethodMember(std::move(name), function, self));
        return *this;
    }

    /// A function of the class as a whole; scripts call it with a dot.
    template <class F>
    ClassRecord& Static(std::string name, F function)
    {
        Member member = MakeFunction(function);
        member.name = std::move(name);
        m_info.Add(std::move(member));
        return *this;
    }

    /// Tests an argument before the member described last runs. `kind` Record: any table. `text`: the whole error,
    /// which scripts get with their stack.
    ClassRecord& Check(int position, ValueKind kind, std::string text)
    {
        m_info.m_members.back().checks.push_back({.position = position, .kind = kind, .text = std::move(text)});
        return *this;
    }

    /// The object that the member described last returns always has the table of its class: a further text argument,
    /// which names another table elsewhere, is ignored.
    ClassRecord& FixedTable()
    {
        m_info.m_members.back().fixedTable = true;
        return *this;
    }

    // Values. Scripts read and write them as properties: `object.name = value`.

    /// A public member; stored in files, copied with the object.
    template <class V, class C>
    ClassRecord& Field(const std::string& name, V C::*field)
    {
        int offset = OffsetOf(field);
        engine::Field record{.name = name,
                             .kind = Marshal<V>::kind,
                             .offset = static_cast<std::size_t>(offset),
                             .mayHoldAssets = MayHoldAssets<V>,
                             .type = &TypeOf<V>()};
        if constexpr (std::is_trivially_copyable_v<V> && Marshal<V>::kind != ValueKind::Object)
            record.size = sizeof(V);
        AddField(std::move(record),
                 {.name = "get_" + name, .call = ReadField<V>, .self = Self::Object, .part = offset, .arity = 1},
                 {.name = "set_" + name, .call = WriteField<V>, .self = Self::Object, .part = offset, .arity = 2});
        return *this;
    }

    /// The same behind functions.
    template <class G, class S>
    ClassRecord& Property(const std::string& name, G getter, S setter)
    {
        engine::Field record = FieldBehind(SignatureOf(getter));
        record.name = name;
        AddField(std::move(record), MethodMember("get_" + name, getter, Self::Object),
                 MethodMember("set_" + name, setter, Self::Object));
        return *this;
    }
    /// For reading only: what a function answers, or a public member.
    template <class G>
    ClassRecord& Property(const std::string& name, G getter)
    {
        return Method("get_" + name, getter);
    }
    /// What follows from other values, such as a position in the world: for scripts, never stored or copied.
    template <class G, class S>
    ClassRecord& Computed(const std::string& name, G getter, S setter)
    {
        return Method("get_" + name, getter).Method("set_" + name, setter);
    }

    /// A variable that all objects of the class share; stored in files like a field.
    template <class V>
    ClassRecord& StaticField(const std::string& name, V* variable)
    {
        AddField({.name = name, .kind = Marshal<V>::kind},
                 {.name = "get_" + name, .call = ReadVariable<V>, .target = Pack(variable)},
                 {.name = "set_" + name, .call = WriteVariable<V>, .target = Pack(variable), .arity = 1});
        return *this;
    }
    template <class G>
    ClassRecord& StaticProperty(const std::string& name, G getter)
    {
        return Static("get_" + name, getter);
    }
    template <class G, class S>
    ClassRecord& StaticProperty(const std::string& name, G getter, S setter)
    {
        return Static("get_" + name, getter).Static("set_" + name, setter);
    }

    /// Keeps the field described last from scripts; files and settings still set it.
    ClassRecord& Hidden()
    {
        const engine::Field& field = m_info.m_fields.back();
        m_info.m_members[field.getter].hidden = m_info.m_members[field.setter].hidden = true;
        return *this;
    }

    /// For a class whose objects can be large: `bytes` returns the memory that one occupies, in main or graphics memory.
    /// The scripts' collector counts it, and so frees in time what scripts have dropped. Called often: keep it cheap.
    template <class F>
    ClassRecord& Weight(F bytes)
    {
        m_info.m_weight = [bytes](const void* object) {
            return static_cast<std::size_t>(std::invoke(bytes, *static_cast<const T*>(object)));
        };
        return *this;
    }

    /// Offers the members of an object that lies inside this one as its own, all but those that it has already.
    template <class P, class C>
    ClassRecord& Part(P C::*part, Self self = Self::Object)
    {
        for (Member member : ClassOf<P>().Members()) {
            if (member.self == Self::None || m_info.FindOwn(member.name))
                continue;
            member.self = self;
            member.part += OffsetOf(part);
            m_info.Add(std::move(member));
        }
        return *this;
    }

    /// Within a step of the frame, classes with smaller numbers come first; 0 unless told.
    ClassRecord& Order(Step step, int number)
    {
        m_info.m_order[static_cast<std::size_t>(step)] = number;
        return *this;
    }

    /// Called after all fields were set, out of a file or by copying.
    ClassRecord& AfterLoad(void (*hook)(T&))
    {
        static void (*call)(T&) = hook;
        m_info.m_afterLoad = [](void* object) { call(*static_cast<T*>(object)); };
        return *this;
    }
    /// Called before all fields are read, to be stored or copied.
    ClassRecord& BeforeStore(void (*hook)(T&))
    {
        static void (*call)(T&) = hook;
        m_info.m_beforeStore = [](void* object) { call(*static_cast<T*>(object)); };
        return *this;
    }

    /// What follows from the C++ type alone. Called by the registry.
    void Begin()
    {
        Name(TypeName<T>());
        if constexpr (IsAsset<T>)
            m_info.m_ownership = Ownership::Counted;
        else if constexpr (IsEngineObject<T>)
            m_info.m_ownership = Ownership::Weak;
        if constexpr (std::is_base_of_v<Component, T> && !std::is_same_v<Component, T>)
            m_info.m_parent = &ClassOf<Component>();
        else if constexpr (IsEngineObject<T> && !std::is_same_v<EngineObject, T>)
            m_info.m_parent = &ClassOf<EngineObject>();
        if constexpr (std::is_default_constructible_v<T> && !std::is_abstract_v<T>) {
            m_info.m_new = []() -> void* {
                T* object = new T();
                if constexpr (IsEngineObject<T>)
                    ClassOf<T>().Stamp(*object);
                return object;
            };
            if constexpr (!IsEngineObject<T>)
                m_info.m_newShared = []() -> std::shared_ptr<void> { return std::make_shared<T>(); };
        }
    }

private:
    /// For measuring distances inside a T; nothing is read there.
    static T* Anywhere() { return reinterpret_cast<T*>(std::uintptr_t(1) << 20); }

    template <class V, class C>
    static int OffsetOf(V C::*field)
    {
        static_assert(std::is_base_of_v<C, T>);
        T* object = Anywhere();
        return static_cast<int>(reinterpret_cast<std::byte*>(&(object->*field)) - reinterpret_cast<std::byte*>(object));
    }

    template <class F>
    Member MethodMember(std::string name, F function, Self self)
    {
        Member member;
        if constexpr (std::is_member_function_pointer_v<F>)
            member = MakeMethod<T>(function);
        else if constexpr (std::is_member_object_pointer_v<F>)
            member = {.call = ReadField<std::remove_cvref_t<decltype(Anywhere()->*function)>>,
                      .part = OffsetOf(function),
                      .arity = 1};
        else
            member = MakeMethod(function);
        member.name = std::move(name);
        member.self = self;
        member.fixedTable = self != Self::Object;
        return member;
    }

    void AddField(engine::Field record, Member getter, Member setter)
    {
        record.getter = m_info.m_members.size();
        m_info.Add(std::move(getter));
        record.setter = m_info.m_members.size();
        m_info.Add(std::move(setter));
        m_info.m_fields.push_back(std::move(record));
    }

    ClassInfo& m_info;
};

template <class T>
Registry& Registry::Class()
{
    return Class<T>([](ClassRecord<T>& c) { T::Describe(c); });
}

template <class T, class F>
Registry& Registry::Class(F describe)
{
    ClassInfo& info = classInfoOf<T>;
    CheckOpen(info, TypeName<T>(), true);
    ClassRecord<T> record(info);
    record.Begin();
    describe(record);
    Enter(info);
    m_byType[typeid(T)] = &info;
    return *this;
}

template <class T, class F>
Registry& Registry::Class(const std::string& fullName, F describe)
{
    ClassInfo& info = m_named.emplace_back();
    CheckOpen(info, fullName, true);
    ClassRecord<T> record(info);
    record.Begin();
    record.Name(fullName.substr(fullName.rfind('.') + 1), fullName);
    describe(record);
    Enter(info);
    return *this;
}

template <class T, class F>
Registry& Registry::Extend(F describe)
{
    ClassInfo& info = classInfoOf<T>;
    CheckOpen(info, TypeName<T>(), false);
    ClassRecord<T> record(info);
    describe(record);
    return *this;
}

}   // namespace engine
