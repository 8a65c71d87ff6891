/*
 * Turns typed C++ functions and fields into members that can be called with untyped arguments.
 * Registry::Class lets Begin derive what the C++ type alone tells, runs the description on a
 * ClassRecord, and enters the class last. Each function is stored as raw bytes in a Member, beside
 * a thunk instantiated for its signature. On a call the thunk unpacks the function, reads each
 * parameter through Marshal, calls, and pushes the result through Marshal. Fields take the same
 * path with an offset in place of the function, so packing and thunk must agree on the type behind
 * the bytes.
 */
#pragma once

#include "engine/core/class_info.h"
#include "engine/maths/numbers.h"

#include <bit>
#include <cstring>
#include <tuple>
#include <type_traits>

// Turns C++ functions and fields of any type into the members of a class record:
//
//     void RelatedModelComponent::Describe(ClassRecord<RelatedModelComponent>& c)
//     {
//         c.Field("modelList", &RelatedModelComponent::modelList);      // scripts: get_modelList, set_modelList
//         c.Method("Clear", &RelatedModelComponent::Clear);
//         c.Method("Count", [](RelatedModelComponent& self) { return int(self.modelList.size()); });
//     }
//
// What a C++ type looks like on the other side is told by its Marshal; a type of your own gets one like those below.
namespace engine {

// Also true for EngineObject itself. The class must be complete wherever this is tested, because
// is_base_of needs the definition of the derived class.
template <class T>
concept IsEngineObject = std::is_base_of_v<EngineObject, T>;
template <class T>
concept IsAsset = std::is_base_of_v<Asset, T>;

/// How a C++ type is read from Arguments and given to Results.
/// The general case is a described value class (a colour, a rotation, a record): passed as a copy, nil = defaults.
template <class T>
struct Marshal
{
    // Chosen when no specialization below fits, so a type lands here by default and has to be
    // copyable and default constructible.
    static constexpr ValueKind kind = ValueKind::Record;
    static T Read(Arguments& in, int position)
    {
        const ObjectRef* object = in.Object(position, ClassOf<T>());
        return object ? *static_cast<const T*>(object->Get()) : T{};
    }
    static void Push(Results& out, const T& value)
    {
        // The copy gets an owner of its own, so the receiver may keep it after the C++ original
        // has changed or gone.
        out.Object(ObjectRef::Shared(ClassOf<T>(), std::make_shared<T>(value)));
    }
};

// bool is arithmetic too, but its full specialization below takes precedence over this constrained
// one.
template <class T>
    requires std::is_arithmetic_v<T> || std::is_enum_v<T>
struct Marshal<T>
{
    static constexpr ValueKind kind = ValueKind::Number;
    static T Read(Arguments& in, int position)
    {
        // Whole numbers and enums go through Narrow instead of a bare cast, because converting a
        // double that the target type can't hold is undefined in C++. An enum is narrowed to its
        // underlying type first.
        if constexpr (std::is_enum_v<T>)
            return static_cast<T>(Narrow<std::underlying_type_t<T>>(in.Number(position)));
        else if constexpr (std::is_floating_point_v<T>)
            return static_cast<T>(in.Number(position));
        else
            return Narrow<T>(in.Number(position));
    }
    // A double is exact for whole numbers up to 2^53. A 64-bit 9007199254740993 therefore arrives
    // as 9007199254740992.
    static void Push(Results& out, T value) { out.Number(static_cast<double>(value)); }
};

template <>
struct Marshal<bool>
{
    static constexpr ValueKind kind = ValueKind::Flag;
    static bool Read(Arguments& in, int position) { return in.Flag(position); }
    static void Push(Results& out, bool value) { out.Flag(value); }
};

template <>
struct Marshal<std::string>
{
    static constexpr ValueKind kind = ValueKind::Text;
    static std::string Read(Arguments& in, int position) { return std::string(in.Text(position).value_or("")); }
    static void Push(Results& out, const std::string& value) { out.Text(value); }
};

// The view points into the argument itself and makes no copy. A function that keeps the text
// beyond its call must take or make a std::string.
template <>
struct Marshal<std::string_view>
{
    static constexpr ValueKind kind = ValueKind::Text;
    static std::string_view Read(Arguments& in, int position) { return in.Text(position).value_or(""); }
    static void Push(Results& out, std::string_view value) { out.Text(value); }
};

// For results only. There is no Read, so describing a function that has a const char* parameter
// doesn't compile.
template <>
struct Marshal<const char*>
{
    static constexpr ValueKind kind = ValueKind::Text;
    static void Push(Results& out, const char* value) { out.Text(value); }
};

/// For texts, numbers, ... that may be missing: nil.
template <class T>
struct Marshal<std::optional<T>>
{
    static constexpr ValueKind kind = Marshal<T>::kind;
    static std::optional<T> Read(Arguments& in, int position)
    {
        // Texts are judged by whether Text yields one, not by their kind, so a number passed for
        // an optional text still counts as present. The explicit construction is what turns the
        // view into a std::string.
        if constexpr (kind == ValueKind::Text) {
            std::optional<std::string_view> text = in.Text(position);
            return text ? std::optional<T>(*text) : std::nullopt;
        } else {
            // Missing and Nil are the first two ValueKinds, so this one comparison covers both. It
            // relies on the order of that enum.
            return in.Kind(position) <= ValueKind::Nil ? std::nullopt
                                                       : std::optional<T>(Marshal<T>::Read(in, position));
        }
    }
    static void Push(Results& out, const std::optional<T>& value) { value ? Marshal<T>::Push(out, *value) : out.Nil(); }
};

template <>
struct Marshal<Vector2>
{
    static constexpr ValueKind kind = ValueKind::Vector;
    static Vector2 Read(Arguments& in, int position)
    {
        Vector4 v = in.Vector(position);
        return {v.x, v.y};
    }
    // The size of 2 tells the receiver that the last two zeros are padding and not components.
    static void Push(Results& out, Vector2 v) { out.Vector({v.x, v.y, 0, 0}, 2); }
};

template <>
struct Marshal<Vector3>
{
    static constexpr ValueKind kind = ValueKind::Vector;
    static Vector3 Read(Arguments& in, int position)
    {
        Vector4 v = in.Vector(position);
        return {v.x, v.y, v.z};
    }
    static void Push(Results& out, const Vector3& v) { out.Vector({v.x, v.y, v.z, 0}, 3); }
};

template <>
struct Marshal<Vector4>
{
    static constexpr ValueKind kind = ValueKind::Vector;
    static Vector4 Read(Arguments& in, int position) { return in.Vector(position); }
    static void Push(Results& out, const Vector4& v) { out.Vector(v, 4); }
};

template <>
struct Marshal<Rect>
{
    static constexpr ValueKind kind = ValueKind::Vector;
    static Rect Read(Arguments& in, int position) { return in.Rectangle(position); }
    static void Push(Results& out, const Rect& value) { out.Rectangle(value); }
};

/// Scene objects, components and assets for the length of a call; null when there is none or it was destroyed.
template <IsEngineObject T>
struct Marshal<T*>
{
    static constexpr ValueKind kind = ValueKind::Object;
    static T* Read(Arguments& in, int position)
    {
        // Object looks the value up as a T before the cast, which is what makes the static_cast
        // from an untyped address valid.
        const ObjectRef* object = in.Object(position, ClassOf<T>());
        return object ? static_cast<T*>(object->Get()) : nullptr;
    }
    static void Push(Results& out, T* value)
    {
        if (!value || value->IsDestroyed())
            return out.Nil();
        // The EngineObject part comes first in every class; its address is the object's identity.
        EngineObject* object = value;
        // When Known returns true the receiver has already taken the object as a result. Going on
        // to Object would give it a second one.
        if (out.Known(object))
            return;
        // Assets are held by count, so the reference keeps them alive. Other engine objects are
        // held weakly and can be destroyed while a reference to them remains.
        if constexpr (IsAsset<T>)
            out.Object(ObjectRef::Counted(value));
        else
            out.Object(ObjectRef::Weak(value));
    }
};

template <class T>
struct Marshal<Handle<T>>
{
    static constexpr ValueKind kind = ValueKind::Object;
    static Handle<T> Read(Arguments& in, int position) { return Marshal<T*>::Read(in, position); }
    static void Push(Results& out, const Handle<T>& value) { Marshal<T*>::Push(out, value.Get()); }
};

template <class T>
struct Marshal<AssetRef<T>>
{
    static constexpr ValueKind kind = ValueKind::Object;
    static AssetRef<T> Read(Arguments& in, int position) { return Marshal<T*>::Read(in, position); }
    static void Push(Results& out, const AssetRef<T>& value) { Marshal<T*>::Push(out, value.Get()); }
};

/// Plain objects. One that lives as long as the process (a manager) is passed with Permanent.
template <class T>
struct Marshal<std::shared_ptr<T>>
{
    static constexpr ValueKind kind = ValueKind::Object;
    static std::shared_ptr<T> Read(Arguments& in, int position)
    {
        // Only an object held by a shared_ptr has an Owner. For any other the result is null,
        // since no shared ownership could be handed out.
        const ObjectRef* object = in.Object(position, ClassOf<T>());
        const std::shared_ptr<void>* owner = object ? object->Owner() : nullptr;
        // The aliasing constructor shares the existing reference count while pointing at the
        // object as a T. A new shared_ptr from the bare address would start a second count and
        // delete the object twice.
        return owner ? std::shared_ptr<T>(*owner, static_cast<T*>(object->Get())) : nullptr;
    }
    static void Push(Results& out, const std::shared_ptr<T>& value)
    {
        if (!value)
            return out.Nil();
        if (out.Known(value.get()))
            return;
        // Looks for the class of the actual object, so a shared_ptr to a base that holds a
        // described derived class is passed on as the derived one. If the actual type isn't
        // registered, the class of T is used.
        const ClassInfo* type = nullptr;
        if constexpr (std::is_polymorphic_v<T>)
            type = Registry::Instance().Find(std::type_index(typeid(*value)));
        out.Object(
            ObjectRef::Shared(type ? *type : ClassOf<T>(), std::const_pointer_cast<std::remove_const_t<T>>(value)));
    }
};

// Aliases an empty owner: the pointer is not null, yet it counts nothing and deletes nothing. The
// object must therefore outlive every copy, including those that scripts hold.
template <class T>
std::shared_ptr<T> Permanent(T& object)
{
    return std::shared_ptr<T>(std::shared_ptr<void>(), &object);
}

template <>
struct Marshal<ObjectRef>
{
    static constexpr ValueKind kind = ValueKind::Object;
    static ObjectRef Read(Arguments& in, int position)
    {
        const ObjectRef* object = in.Object(position, AnyClass());
        return object ? *object : ObjectRef();
    }
    static void Push(Results& out, const ObjectRef& value)
    {
        // Tested first because an empty reference has no object whose identity could be looked up.
        if (!value)
            out.Nil();
        else if (!out.Known(value.Identity()))
            out.Object(value);
    }
};

template <class T>
struct Marshal<std::vector<T>>
{
    static constexpr ValueKind kind = ValueKind::List;
    static std::vector<T> Read(Arguments& in, int position)
    {
        std::vector<T> list;
        // A value that is no list has length 0 and gives an empty vector.
        int length = in.Length(position);
        list.reserve(static_cast<std::size_t>(length));
        for (int i = 1; i <= length; ++i) {
            // Enter opens the element and returns the position to read it at, which need not be i.
            // The Leave below must follow before the next element is opened. Nested lists work
            // because each level leaves what it entered.
            list.push_back(Marshal<T>::Read(in, in.Enter(position, i)));
            in.Leave();
        }
        return list;
    }
    static void Push(Results& out, const std::vector<T>& list)
    {
        out.Open(static_cast<int>(list.size()));
        int index = 0;
        // Each element is pushed and then put under the next index, counted from 1. A list of
        // three is filled at 1, 2 and 3. An element must push exactly one value, or Put would
        // store the wrong one.
        for (const auto& element : list) {
            Marshal<T>::Push(out, element);
            out.Put(++index);
        }
        out.Close();
    }
};

// --- From signatures to members. One thunk a signature, not one a function: the function's address lies in the member.

template <class F>
Member::Target Pack(F function)
{
    static_assert(sizeof(F) <= sizeof(Member::Target) && std::is_trivially_copyable_v<F>);
    Member::Target target{};
    std::memcpy(target.data(), &function, sizeof(F));
    return target;
}

template <class F>
F Unpack(const Member& member)
{
    F function;
    std::memcpy(&function, member.target.data(), sizeof(F));
    return function;
}

// Pushes what the call returns, or nothing for void. A returned reference to an engine object goes
// on as a pointer, so the receiver gets the object itself and not a copy. Other references decay,
// and their Marshal decides what is handed over.
template <class R, class Call>
void Deliver(Results& out, Call&& call)
{
    if constexpr (std::is_void_v<R>)
        call();
    else if constexpr (IsEngineObject<std::remove_cvref_t<R>>)
        Marshal<std::remove_cvref_t<R>*>::Push(out, const_cast<std::remove_cvref_t<R>*>(&call()));
    else
        Marshal<std::decay_t<R>>::Push(out, call());
}

/// Reads the arguments from `first` on, from left to right, and calls.
template <class R, class... A, class Call, std::size_t... I>
void ReadAndCall(Arguments& in, Results& out, int first, Call&& call, std::index_sequence<I...>)
{
    (void)in, (void)first;
    // The braces matter: initializers inside them are evaluated from left to right, while the
    // order of function arguments is unspecified. Values are stored decayed, so a const
    // std::string& parameter refers to a std::string in this tuple, which lives until the call has
    // returned.
    std::tuple<std::decay_t<A>...> values{Marshal<std::decay_t<A>>::Read(in, first + static_cast<int>(I))...};
    // A&& collapses to the parameter's own form: a by-value parameter is moved out of the tuple,
    // while a reference parameter binds to the stored value.
    Deliver<R>(out, [&]() -> R { return call(static_cast<A&&>(std::get<I>(values))...); });
}

// Position 1 is the object, so parameters start at 2: a function with two parameters reads
// positions 2 and 3.
template <class T, class R, class... A>
void CallMethod(const Member& member, Arguments& in, Results& out)
{
    T& self = *static_cast<T*>(in.Self(member));
    auto function = Unpack<R (T::*)(A...)>(member);
    ReadAndCall<R, A...>(
        in, out, 2, [&](A... a) -> R { return (self.*function)(static_cast<A&&>(a)...); },
        std::index_sequence_for<A...>());
}

// T is a reference type here, as the function's first parameter has it. It must stay so in the
// Unpack type, while the cast of the object's address needs it without the reference.
template <class T, class R, class... A>
void CallWithSelf(const Member& member, Arguments& in, Results& out)
{
    auto& self = *static_cast<std::remove_reference_t<T>*>(in.Self(member));
    auto function = Unpack<R (*)(T, A...)>(member);
    ReadAndCall<R, A...>(
        in, out, 2, [&](A... a) -> R { return function(self, static_cast<A&&>(a)...); },
        std::index_sequence_for<A...>());
}

template <class R, class... A>
void CallFunction(const Member& member, Arguments& in, Results& out)
{
    auto function = Unpack<R (*)(A...)>(member);
    ReadAndCall<R, A...>(in, out, 1, function, std::index_sequence_for<A...>());
}

// No Marshal is involved. The function reads its own arguments and pushes its own results, and it
// still finds the object at position 1.
template <class T>
void CallRawWithSelf(const Member& member, Arguments& in, Results& out)
{
    Unpack<void (*)(T, Arguments&, Results&)>(member)(*static_cast<std::remove_reference_t<T>*>(in.Self(member)), in,
                                                      out);
}

inline void CallRaw(const Member& member, Arguments& in, Results& out)
{
    Unpack<void (*)(Arguments&, Results&)>(member)(in, out);
}

// Functions that read and answer by themselves take (Arguments&, Results&), after the object if they are methods.
template <class T, class R, class... A>
Member MakeMethod(R (T::*function)(A...))
{
    // The arity counts the object as well, so a member function with two parameters has 3.
    return {.call = CallMethod<T, R, A...>, .target = Pack(function), .arity = sizeof...(A) + 1};
}
template <class T, class R, class... A>
Member MakeMethod(R (T::*function)(A...) const)
{
    return MakeMethod(reinterpret_cast<R (T::*)(A...)>(function));
}
template <class T, class R, class... A>
Member MakeMethod(R (T::*function)(A...) noexcept)
{
    // noexcept is part of a function's type, but a pointer to such a function converts to the
    // plain type. Both forms then share one thunk.
    return MakeMethod(static_cast<R (T::*)(A...)>(function));
}
template <class T, class R, class... A>
Member MakeMethod(R (T::*function)(A...) const noexcept)
{
    return MakeMethod(reinterpret_cast<R (T::*)(A...)>(function));
}
template <class T, class R, class... A>
Member MakeMethod(R (*function)(T&, A...))
{
    return {.call = CallWithSelf<T&, R, A...>, .target = Pack(function), .arity = sizeof...(A) + 1};
}
// More specialized than the overload above, so it wins for this signature. Otherwise Arguments&
// and Results& would be taken for script parameters and need a Marshal. The arity counts just the
// object, as the rest is read by the function itself.
template <class T>
Member MakeMethod(void (*function)(T&, Arguments&, Results&))
{
    return {.call = CallRawWithSelf<T&>, .target = Pack(function), .arity = 1};
}
// Unary plus turns a lambda without captures into a function pointer, whose signature the
// overloads above can deduce. A lambda with captures doesn't qualify, because its state would have
// no place in the member.
template <class F>
    requires requires(F f)
    {
        +f;
    } && std::is_class_v<F> Member MakeMethod(F lambda)
    {
        return MakeMethod(+lambda);
    }

template <class R, class... A>
Member MakeFunction(R (*function)(A...))
{
    // There is no object, so the parameters start at position 1 and the arity is their plain
    // number.
    return {.call = CallFunction<R, A...>, .target = Pack(function), .arity = sizeof...(A)};
}
inline Member MakeFunction(void (*function)(Arguments&, Results&))
{
    return {.call = CallRaw, .target = Pack(function), .arity = 0};
}
template <class F>
    requires requires(F f)
    {
        +f;
    } && std::is_class_v<F> Member MakeFunction(F lambda)
    {
        return MakeFunction(+lambda);
    }

// The bytes of the target hold a distance within the object here, packed by ClassRecord::Field as
// a std::size_t.
template <class V>
void ReadField(const Member& member, Arguments& in, Results& out)
{
    Marshal<V>::Push(
        out, *reinterpret_cast<const V*>(static_cast<std::byte*>(in.Self(member)) + Unpack<std::size_t>(member)));
}

template <class V>
void WriteField(const Member& member, Arguments& in, Results&)
{
    // The object takes position 1, so the new value is at 2. A variable without an object, as in
    // WriteVariable, has it at 1.
    std::byte* self = static_cast<std::byte*>(in.Self(member));
    *reinterpret_cast<V*>(self + Unpack<std::size_t>(member)) = Marshal<V>::Read(in, 2);
}

template <class V>
void ReadVariable(const Member& member, Arguments&, Results& out)
{
    Marshal<V>::Push(out, *Unpack<const V*>(member));
}

template <class V>
void WriteVariable(const Member& member, Arguments& in, Results&)
{
    *Unpack<V*>(member) = Marshal<V>::Read(in, 1);
}

/// The name of a C++ type without its namespaces, taken from the compiler.
template <class T>
std::string TypeName()
{
    // The signature text is cut in three steps. For "[with T = engine::Component; ...]" the first
    // leaves "engine::Component; ...]", the second "engine::Component" and the last "Component".
    // The cut at ; or ] covers both ways in which compilers end the type.
    std::string_view name = __PRETTY_FUNCTION__;   // "... [with T = engine::Component; ...]"
    name.remove_prefix(name.find("T = ") + 4);
    name = name.substr(0, name.find_first_of(";]"));
    std::size_t colon = name.rfind("::");
    return std::string(colon == std::string_view::npos ? name : name.substr(colon + 2));
}

// This declaration is enough for the is_base_of tests in Begin, where just the derived class has
// to be complete.
class Component;

/// Fills the record of T. Every call adds to it, so a folder above may extend a class from below.
template <class T>
class ClassRecord
{
public:
    explicit ClassRecord(ClassInfo& info) : m_info(info) {}

    /// Where the name that scripts and files use is not the C++ type's. The full name defaults to the short one.
    ClassRecord& Name(std::string name, std::string fullName = {})
    {
        // The full name is settled first because the next line moves the short one away. Call Name
        // before a Constructor without a name, which copies the class name as it stands at that
        // moment.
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
        // Thunks cast an untyped address straight to the class that described the member, without
        // any adjustment. If P were the second base and lay 8 bytes into T, its members would work
        // on the wrong bytes, so the description fails instead.
        if (static_cast<void*>(static_cast<P*>(object)) != object)
            throw std::logic_error(m_info.m_name + ": its parent class must come first among its bases");
        // Replaces the parent that Begin may have derived from the C++ type.
        m_info.m_parent = &ClassOf<P>();
        return *this;
    }

    /// Passed as copies: a colour, a rotation, a small record.
    ClassRecord& Value()
    {
        // Has to come before Constructor, which looks at the ownership while it is being
        // described, not when a script calls it.
        m_info.m_ownership = Ownership::Value;
        return *this;
    }

    /// Makes an object from script arguments; scripts call it by the class's name unless it is given another.
    template <class... A>
    ClassRecord& Constructor(std::string name = {})
    {
        // A value class returns a T, which its Marshal passes as a copy. Otherwise the new object
        // is returned in a shared_ptr. The outer test is made at compile time so that no copy is
        // demanded of a class that can't be copied.
        if constexpr (std::is_copy_constructible_v<T> && !IsEngineObject<T>) {
            if (m_info.m_ownership == Ownership::Value)
                return Static(name.empty() ? m_info.m_name : std::move(name), [](A... a) { return T(a...); });
        }
        return Static(name.empty() ? m_info.m_name : std::move(name), [](A... a) { return std::make_shared<T>(a...); });
    }

    /// `function`: a member function, or a function or lambda that takes the object as its first argument.
    template <class F>
    ClassRecord& Method(std::string name, F function, Self self = Self::Object)
    {
        Member member = [&] {
            if constexpr (std::is_member_function_pointer_v<F>)
                return MakeMethod(OnThisClass(function));
            else
                return MakeMethod(function);
        }();
        // The name must be set before Add, which compares it with the members already there and
        // throws on a duplicate.
        member.name = std::move(name);
        member.self = self;
        m_info.Add(std::move(member));
        return *this;
    }

    template <class F>
    ClassRecord& Static(std::string name, F function)
    {
        Member member = MakeFunction(function);
        member.name = std::move(name);
        m_info.Add(std::move(member));
        return *this;
    }

    /// A value stored in files; scripts read and write it as a property.
    template <class V, class C>
    ClassRecord& Field(std::string name, V C::*field)
    {
        static_assert(std::is_base_of_v<C, T>);
        T* object = Anywhere();
        // Measured on a made-up address: with the object at 1048576 and the field at 1048592, the
        // offset is 16.
        std::size_t offset = static_cast<std::size_t>(reinterpret_cast<std::byte*>(&(object->*field)) -
                                                      reinterpret_cast<std::byte*>(object));

        engine::Field record{.name = name, .kind = Marshal<V>::kind, .offset = offset};
        // The size is given only for values that are plain bytes. For a std::string, a vector or
        // an object pointer it keeps its default.
        if constexpr (std::is_trivially_copyable_v<V> && Marshal<V>::kind != ValueKind::Object)
            record.size = sizeof(V);
        // Taken before Add, this is the index that the next member will get. With four members
        // present the getter becomes 4 and the setter 5, so nothing may be added between this line
        // and its Add.
        record.getter = m_info.m_members.size();
        m_info.Add(
            {.name = "get_" + name, .call = ReadField<V>, .target = Pack(offset), .self = Self::Object, .arity = 1});
        record.setter = m_info.m_members.size();
        m_info.Add(
            {.name = "set_" + name, .call = WriteField<V>, .target = Pack(offset), .self = Self::Object, .arity = 2});
        m_info.m_fields.push_back(std::move(record));
        return *this;
    }

    /// A value that all objects of the class share; stored in files like a field.
    template <class V>
    ClassRecord& StaticField(const std::string& name, V* variable)
    {
        // Leaves offset and size at their defaults, as the value lies outside the object. The
        // getter and setter hold the variable's address, so it must exist for as long as the class
        // is in use.
        engine::Field record{.name = name, .kind = Marshal<V>::kind};
        record.getter = m_info.m_members.size();
        m_info.Add({.name = "get_" + name, .call = ReadVariable<V>, .target = Pack(variable)});
        record.setter = m_info.m_members.size();
        m_info.Add({.name = "set_" + name, .call = WriteVariable<V>, .target = Pack(variable), .arity = 1});
        m_info.m_fields.push_back(std::move(record));
        return *this;
    }

    /// A property behind functions. With both of them it is stored in files like a field.
    template <class G, class S>
    ClassRecord& Property(const std::string& name, G getter, S setter, Self self = Self::Object)
    {
        // The kind follows from what the getter returns. With no offset to go by, the value is
        // reached only through the two members whose indexes are kept here.
        engine::Field record{.name = name, .kind = KindOfResult(getter)};
        record.getter = m_info.m_members.size();
        Method("get_" + name, getter, self);
        record.setter = m_info.m_members.size();
        Method("set_" + name, setter, self);
        m_info.m_fields.push_back(std::move(record));
        return *this;
    }
    template <class G>
    ClassRecord& Property(const std::string& name, G getter, Self self = Self::Object)
    {
        // Adds a getter but no field record, so FindField and ForEachField don't see it. A Self
        // given as the third argument picks this overload, because it is more specialized than the
        // one with a setter.
        return Method("get_" + name, getter, self);
    }

    ClassRecord& Order(Step step, int number)
    {
        m_info.m_order[static_cast<std::size_t>(step)] = number;
        return *this;
    }

    ClassRecord& AfterLoad(void (*hook)(T&))
    {
        // A lambda without captures can still use a static, so the typed hook is reached from an
        // untyped address. Each T has its own static. It is initialized on the first call alone,
        // so a class gives this hook once.
        static void (*call)(T&) = hook;
        m_info.m_afterLoad = [](void* object) { call(*static_cast<T*>(object)); };
        return *this;
    }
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
        // Assets are engine objects too, so they have to be tested first or they would be held
        // weakly.
        if constexpr (IsAsset<T>)
            m_info.m_ownership = Ownership::Counted;
        else if constexpr (IsEngineObject<T>)
            m_info.m_ownership = Ownership::Weak;
        // Component itself fails the first test and gets EngineObject as its parent, while
        // EngineObject gets none. A description that names another Parent overrides this.
        if constexpr (std::is_base_of_v<Component, T> && !std::is_same_v<Component, T>)
            m_info.m_parent = &ClassOf<Component>();
        else if constexpr (IsEngineObject<T> && !std::is_same_v<EngineObject, T>)
            m_info.m_parent = &ClassOf<EngineObject>();
        if constexpr (std::is_default_constructible_v<T> && !std::is_abstract_v<T>) {
            m_info.m_new = []() -> void* {
                T* object = new T();
                // Stamped before anyone else sees the object. The caller receives a bare pointer
                // and with it the ownership.
                if constexpr (IsEngineObject<T>)
                    ClassOf<T>().Stamp(*object);
                return object;
            };
            // Engine objects get no shared maker, as their references are counted or weak.
            if constexpr (!IsEngineObject<T>)
                m_info.m_newShared = []() -> std::shared_ptr<void> { return std::make_shared<T>(); };
        }
    }

private:
    /// For measuring distances inside a T; nothing is read there.
    static T* Anywhere() { return reinterpret_cast<T*>(std::uintptr_t(1) << 20); }

    // Functions inherited from a base that has no record of its own are called on this class.
    template <class R, class C, class... A>
    static auto OnThisClass(R (C::*f)(A...))
    {
        // For an inherited function, &T::F has the type of the base that declares it. Left so, the
        // thunk would cast the object's address to that base unadjusted. Converting the pointer to
        // T makes the compiler account for the base's place inside T.
        return static_cast<R (T::*)(A...)>(f);
    }
    template <class R, class C, class... A>
    static auto OnThisClass(R (C::*f)(A...) const)
    {
        return static_cast<R (T::*)(A...) const>(f);
    }

    template <class R, class C, class... A>
    static ValueKind KindOfResult(R (C::*)(A...))
    {
        return Marshal<std::decay_t<R>>::kind;
    }
    template <class R, class C, class... A>
    static ValueKind KindOfResult(R (C::*)(A...) const)
    {
        return Marshal<std::decay_t<R>>::kind;
    }
    template <class R, class... A>
    static ValueKind KindOfResult(R (*)(A...))
    {
        return Marshal<std::decay_t<R>>::kind;
    }
    // Only the signature is looked at; the getter is not called while the class is being
    // described.
    template <class F>
        requires std::is_class_v<F>
    static ValueKind KindOfResult(F lambda) { return KindOfResult(+lambda); }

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
    ClassRecord<T> record(info);
    // Begin comes first so that the description can override its defaults. Enter comes last
    // because it files the class under the names that are final by then. If the description
    // throws, the class is not entered.
    record.Begin();
    describe(record);
    Enter(info, typeid(T));
    return *this;
}

template <class T, class F>
Registry& Registry::Extend(F describe)
{
    // Neither Begin nor Enter runs again, so the names, parent and ownership from the first
    // description stay unless this one changes them.
    ClassRecord<T> record(classInfoOf<T>);
    describe(record);
    return *this;
}

/// Makes an engine object of a described class: `Make<Texture>(64, 64)`.
template <IsAsset T, class... A>
AssetRef<T> Make(A&&... arguments)
{
    T* asset = new T(std::forward<A>(arguments)...);
    // The stamp follows construction, so T's constructor can't rely on it. The returned AssetRef
    // takes over the bare pointer.
    ClassOf<T>().Stamp(*asset);
    return asset;
}

}   // namespace engine
