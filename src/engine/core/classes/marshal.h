#pragma once

#include "engine/core/classes/class_info.h"
#include "engine/maths/numbers.h"

#include <cstring>
#include <map>
#include <tuple>
#include <type_traits>

// What a C++ type looks like to scripts, messages and files:
//
//     bool, numbers, enumerations       flag, number
//     std::string, std::string_view     text, or raw bytes
//     Vector2 to Vector4, Rect          a vector or rectangle of the scripts' own
//     std::vector<T>, std::array<T, N>  a list
//     std::map<K, V>                    a list of records with `key` and `value`; the first one of a key counts
//     std::optional<T>                  nil for none; a flag only where a flag was passed
//     std::function<void(...)>          a function, to be called later
//     Color, Quaternion, ...            a copy; nil reads as all defaults
//     a struct with MarshalFields       a table of its fields
//     Value                             any of them (value.h)
//
// Objects, as parameters:
//
//     T&                                the object itself, which must be there
//     T*                                the same, null for nil and for a destroyed one
//     Handle, AssetRef, shared_ptr      to keep it
//     On<T>                             component T of the scene object that is passed (game_object.h)
//
// and as results: T* (nil for null), Handle, AssetRef, shared_ptr, and T&, which for a plain object must live as long as
// the object that was called, or for ever. Results that are not one value:
//
//     std::tuple<...>                   several
//     OrNothing<T>                      none at all, not even nil, when it is empty
namespace engine {

template <class T>
concept IsEngineObject = std::is_base_of_v<EngineObject, T>;
template <class T>
concept IsAsset = std::is_base_of_v<Asset, T>;

/// How a C++ type is read from Arguments and given to Results; a type of your own gets one like those below.
/// The general case is an object of a described class, passed as a copy.
template <class T>
struct Marshal
{
    static_assert(!IsEngineObject<T>, "scene objects, components and assets are passed as T& or T*");
    static constexpr bool isDescribed = true;
    static constexpr ValueKind kind = ValueKind::Record;
    static T Read(Arguments& in, int position)
    {
        const ObjectRef* object = in.Object(position, ClassOf<T>());
        return object ? *static_cast<const T*>(object->Get()) : T{};
    }
    static void Push(Results& out, const T& value)
    {
        out.Object(ObjectRef::Shared(ClassOf<T>(), std::make_shared<T>(value)));
    }
};

template <class T>
T Arguments::Read(int position)
{
    return Marshal<T>::Read(*this, position);
}
template <class T>
void Results::Push(const T& value)
{
    Marshal<std::decay_t<T>>::Push(*this, value);
}

/// Types of the general case.
template <class T>
concept IsDescribed = requires
{
    Marshal<T>::isDescribed;
};

template <class T>
    requires(std::is_arithmetic_v<T> || std::is_enum_v<T>)
struct Marshal<T>
{
    static constexpr ValueKind kind = ValueKind::Number;
    static T Read(Arguments& in, int position)
    {
        if constexpr (std::is_enum_v<T>)
            return static_cast<T>(Narrow<std::underlying_type_t<T>>(in.Number(position)));
        else if constexpr (std::is_floating_point_v<T>)
            return static_cast<T>(in.Number(position));
        else
            return Narrow<T>(in.Number(position));
    }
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

/// Valid until the call ends.
template <>
struct Marshal<std::string_view>
{
    static constexpr ValueKind kind = ValueKind::Text;
    static std::string_view Read(Arguments& in, int position) { return in.Text(position).value_or(""); }
    static void Push(Results& out, std::string_view value) { out.Text(value); }
};

template <>
struct Marshal<const char*>
{
    static constexpr ValueKind kind = ValueKind::Text;
    static void Push(Results& out, const char* value) { out.Text(value); }
};

template <class T>
struct Marshal<std::optional<T>>
{
    static constexpr ValueKind kind = Marshal<T>::kind;
    static std::optional<T> Read(Arguments& in, int position)
    {
        if constexpr (kind == ValueKind::Text) {
            std::optional<std::string_view> text = in.Text(position);
            return text ? std::optional<T>(*text) : std::nullopt;
        } else {
            ValueKind given = in.Kind(position);
            bool isThere = kind == ValueKind::Flag ? given == ValueKind::Flag : given > ValueKind::Nil;
            return isThere ? std::optional<T>(Marshal<T>::Read(in, position)) : std::nullopt;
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
        Vector4 v = in.Vector(position, 2);
        return {v.x, v.y};
    }
    static void Push(Results& out, Vector2 v) { out.Vector({v.x, v.y, 0, 0}, 2); }
};

template <>
struct Marshal<Vector3>
{
    static constexpr ValueKind kind = ValueKind::Vector;
    static Vector3 Read(Arguments& in, int position)
    {
        Vector4 v = in.Vector(position, 3);
        return {v.x, v.y, v.z};
    }
    static void Push(Results& out, const Vector3& v) { out.Vector({v.x, v.y, v.z, 0}, 3); }
};

template <>
struct Marshal<Vector4>
{
    static constexpr ValueKind kind = ValueKind::Vector;
    static Vector4 Read(Arguments& in, int position) { return in.Vector(position, 4); }
    static void Push(Results& out, const Vector4& v) { out.Vector(v, 4); }
};

template <>
struct Marshal<Rect>
{
    static constexpr ValueKind kind = ValueKind::Vector;
    static Rect Read(Arguments& in, int position) { return in.Rectangle(position); }
    static void Push(Results& out, const Rect& value) { out.Rectangle(value); }
};

template <class T>
    requires(std::is_class_v<T>)
struct Marshal<T*>
{
    static constexpr ValueKind kind = ValueKind::Object;
    static T* Read(Arguments& in, int position)
    {
        const ObjectRef* object = in.Object(position, ClassOf<T>());
        return object ? static_cast<T*>(object->Get()) : nullptr;
    }
    static void Push(Results& out, T* value)
    {
        static_assert(IsEngineObject<T>, "who owns it? Return a std::shared_ptr, or a T& that outlives the call");
        if (!value || value->IsDestroyed())
            return out.Nil();
        // The EngineObject part comes first in every class; its address is the object's identity.
        EngineObject* object = const_cast<std::remove_const_t<T>*>(value);
        if (out.Known(object, ClassOf<EngineObject>()))
            return;
        if constexpr (IsAsset<T>)
            out.Object(ObjectRef::Counted(static_cast<Asset*>(object)));
        else
            out.Object(ObjectRef::Weak(object));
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

template <class T>
struct Marshal<std::shared_ptr<T>>
{
    static constexpr ValueKind kind = ValueKind::Object;
    static std::shared_ptr<T> Read(Arguments& in, int position)
    {
        const ObjectRef* object = in.Object(position, ClassOf<T>());
        const std::shared_ptr<void>* owner = object ? object->Owner() : nullptr;
        return owner ? std::shared_ptr<T>(*owner, static_cast<T*>(object->Get())) : nullptr;
    }
    static void Push(Results& out, const std::shared_ptr<T>& value)
    {
        if (!value)
            return out.Nil();
        if (out.Known(value.get(), ClassOf<T>().Root()))
            return;
        const ClassInfo* type = nullptr;
        if constexpr (std::is_polymorphic_v<T>)
            type = Registry::Instance().Find(std::type_index(typeid(*value)));
        out.Object(
            ObjectRef::Shared(type ? *type : ClassOf<T>(), std::const_pointer_cast<std::remove_const_t<T>>(value)));
    }
};

/// For a plain object that lives as long as the process.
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
        if (!value)
            out.Nil();
        else if (!out.Known(value.Identity(), value.Class()->Root()))
            out.Object(value);
    }
};

template <class... A>
struct Marshal<std::function<void(A...)>>
{
    static constexpr ValueKind kind = ValueKind::Function;
    static std::function<void(A...)> Read(Arguments& in, int position)
    {
        std::shared_ptr<Callable> function = in.Function(position);
        if (!function)
            return {};
        return [function](A... arguments) {
            function->Call([&](Results& out) { (Marshal<std::decay_t<A>>::Push(out, arguments), ...); });
        };
    }
};

/// The numbers that a T consists of; size 0 where a list of them can't be copied as a whole.
struct PackedNumbers
{
    NumberType type = NumberType::Float;
    int size = 0;
};
template <class T>
constexpr PackedNumbers PackedNumbersOf()
{
    if constexpr (std::is_same_v<T, float> || AnyVector<T>)
        return {NumberType::Float, sizeof(T) / sizeof(float)};
    else if constexpr (std::is_integral_v<T> && !std::is_same_v<T, bool> && (sizeof(T) == 1 || sizeof(T) == 4))
        return {sizeof(T) == 1 ? NumberType::Byte : NumberType::Integer, 1};
    else
        return {};
}

template <class T>
struct Marshal<std::vector<T>>
{
    static constexpr ValueKind kind = ValueKind::List;
    static std::vector<T> Read(Arguments& in, int position)
    {
        if constexpr (constexpr PackedNumbers numbers = PackedNumbersOf<T>(); numbers.size > 0) {
            std::string_view bytes = in.Packed(position, numbers.type, numbers.size);
            if (!bytes.empty())
                return Unpacked(bytes);
        }
        std::vector<T> list;
        int length = in.Length(position);
        list.reserve(static_cast<std::size_t>(length));
        for (int i = 1; i <= length; ++i) {
            list.push_back(Marshal<T>::Read(in, in.Enter(position, i)));
            in.Leave();
        }
        return list;
    }
    static void Push(Results& out, const std::vector<T>& list)
    {
        out.Open(static_cast<int>(list.size()));
        int index = 0;
        for (const auto& element : list) {
            Marshal<T>::Push(out, element);
            out.Put(++index);
        }
        out.Close();
    }

private:
    static std::vector<T> Unpacked(std::string_view bytes)
    {
        if constexpr (sizeof(T) == 1)
            return {bytes.begin(), bytes.end()};
        std::vector<T> list(bytes.size() / sizeof(T));
        std::memcpy(static_cast<void*>(list.data()), bytes.data(), bytes.size());
        return list;
    }
};

/// Of a longer list the first N count; what a shorter one lacks has default values.
template <class T, std::size_t N>
struct Marshal<std::array<T, N>>
{
    static constexpr ValueKind kind = ValueKind::List;
    static std::array<T, N> Read(Arguments& in, int position)
    {
        std::vector<T> list = Marshal<std::vector<T>>::Read(in, position);
        std::array<T, N> array{};
        for (std::size_t i = 0; i < N && i < list.size(); ++i)
            array[i] = std::move(list[i]);
        return array;
    }
    static void Push(Results& out, const std::array<T, N>& array)
    {
        Marshal<std::vector<T>>::Push(out, std::vector<T>(array.begin(), array.end()));
    }
};

template <class T, class V>
struct NamedField
{
    const char* name;
    V T::*field;
};

/// For a plain struct that is a table to scripts, rather than an object of a class:
///
///     template <>
///     struct engine::Marshal<Hit> : engine::MarshalFields<Hit>
///     {
///         static constexpr auto fields = std::tuple(NamedField{"point", &Hit::point}, NamedField{"normal", &Hit::normal});
///     };
template <class T>
struct MarshalFields
{
    static constexpr ValueKind kind = ValueKind::Record;
    static T Read(Arguments& in, int position)
    {
        T record{};
        auto read = [&]<class V>(const NamedField<T, V>& f) {
            record.*f.field = Marshal<V>::Read(in, in.Enter(position, f.name));
            in.Leave();
        };
        std::apply([&](const auto&... each) { (read(each), ...); }, Marshal<T>::fields);
        return record;
    }
    static void Push(Results& out, const T& record)
    {
        out.Open(0);
        auto push = [&]<class V>(const NamedField<T, V>& f) {
            Marshal<V>::Push(out, record.*f.field);
            out.Put(f.name);
        };
        std::apply([&](const auto&... each) { (push(each), ...); }, Marshal<T>::fields);
        out.Close();
    }
};

template <class K, class V>
struct DictionaryEntry
{
    K key;
    V value;
};

template <class K, class V>
struct Marshal<DictionaryEntry<K, V>> : MarshalFields<DictionaryEntry<K, V>>
{
    using Entry = DictionaryEntry<K, V>;
    static constexpr auto fields = std::tuple(NamedField{"key", &Entry::key}, NamedField{"value", &Entry::value});
};

template <class K, class V>
struct Marshal<std::map<K, V>>
{
    using Entries = std::vector<DictionaryEntry<K, V>>;
    static constexpr ValueKind kind = ValueKind::List;
    static std::map<K, V> Read(Arguments& in, int position)
    {
        std::map<K, V> dictionary;
        for (auto& entry : Marshal<Entries>::Read(in, position))
            dictionary.emplace(std::move(entry.key), std::move(entry.value));
        return dictionary;
    }
    static void Push(Results& out, const std::map<K, V>& dictionary)
    {
        Entries entries;
        for (const auto& [key, value] : dictionary)
            entries.push_back({key, value});
        Marshal<Entries>::Push(out, entries);
    }
};

template <class... T>
struct Marshal<std::tuple<T...>>
{
    static void Push(Results& out, const std::tuple<T...>& values)
    {
        std::apply([&](const T&... each) { (Marshal<T>::Push(out, each), ...); }, values);
    }
};

/// A result that may be no value at all. A null pointer is none, too.
template <class T>
struct OrNothing : std::optional<T>
{
    using std::optional<T>::optional;
};

template <class T>
struct Marshal<OrNothing<T>>
{
    static void Push(Results& out, const OrNothing<T>& value)
    {
        if constexpr (std::is_pointer_v<T>) {
            if (value && !*value)
                return;
        }
        if (value)
            Marshal<T>::Push(out, *value);
    }
};

/// Whether a value of the type may be a counted holder of assets, or have one inside.
template <class T>
inline constexpr bool MayHoldAssets = false;
template <IsDescribed T>
inline constexpr bool MayHoldAssets<T> = !std::is_trivially_copyable_v<T>;
template <IsAsset T>
inline constexpr bool MayHoldAssets<T*> = true;
template <class T>
inline constexpr bool MayHoldAssets<AssetRef<T>> = true;
template <>
inline constexpr bool MayHoldAssets<ObjectRef> = true;
template <class T>
inline constexpr bool MayHoldAssets<std::vector<T>> = MayHoldAssets<T>;
template <class T, std::size_t N>
inline constexpr bool MayHoldAssets<std::array<T, N>> = MayHoldAssets<T>;
template <class K, class V>
inline constexpr bool MayHoldAssets<std::map<K, V>> = MayHoldAssets<K> || MayHoldAssets<V>;
template <class T>
inline constexpr bool MayHoldAssets<std::optional<T>> = MayHoldAssets<T>;

}   // namespace engine
