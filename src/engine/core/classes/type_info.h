#pragma once

#include "engine/core/classes/marshal.h"

#include <concepts>

// One constant description for each C++ type that a field has, for tools that walk through values of any type.
namespace engine {

enum class TypeKind
{
    Integer,   // also a flag or a character
    Float,
    Enumeration,
    EngineObject,   // a reference to one: Handle, AssetRef, StoredObject
    Record,         // made of fields
    Pointer,        // std::shared_ptr: no element or one
    Optional,       // the same, held by value
    List,           // std::vector
    Array,          // std::array
    Dictionary,     // std::map
    Other           // known only as a whole: a text, a vector, a Value
};

/// Functions take the addresses of values of the type. Those that a type doesn't have are null.
struct TypeInfo
{
    /// Lie in a row.
    struct Elements
    {
        std::byte* first = nullptr;
        std::size_t count = 0;
    };
    using Comparison = bool (*)(const void* a, const void* b);
    using FieldVisitor = void (*)(void* context, std::size_t offset, const TypeInfo& type);
    using PairVisitor = bool (*)(void* context, void* a, const void* b);

    TypeKind kind = TypeKind::Other;
    std::size_t size = 0;

    Comparison equalOperator = nullptr;   // operator==; references are equal when they read as the same object
    Comparison ownEquals = nullptr;       // a member `Equals(const T&) const`
    /// Of what is copied as a whole: Other, EngineObject, what has an operator, a pointer to a constant.
    void (*assign)(void* target, const void* source) = nullptr;
    /// Other without a comparison: gives the value as scripts see it.
    void (*push)(Results& out, const void* value) = nullptr;

    // A record has one of these two.
    const ClassInfo* record = nullptr;
    void (*forEachField)(FieldVisitor visit, void* context) = nullptr;

    // From Pointer to Dictionary.
    const TypeInfo* element = nullptr;
    Elements (*elements)(const void* value) = nullptr;
    /// Removes elements at the end, or adds default ones. False when none can be made without arguments.
    bool (*resize)(void* value, std::size_t count) = nullptr;
    /// Gives a dictionary the keys of another; the values of keys that it had stay.
    void (*takeKeys)(void* target, const void* source) = nullptr;
    /// Whether two dictionaries have the same keys, and `visit` returns true for the two values of each.
    bool (*everyPair)(void* a, const void* b, PairVisitor visit, void* context) = nullptr;
};

namespace type_details {

template <class T>
constexpr TypeInfo Make();
template <class T>
inline constexpr TypeInfo of = Make<T>();

template <class T>
const T& At(const void* value)
{
    return *static_cast<const T*>(value);
}
template <class T>
TypeInfo::Elements Row(const T* first, std::size_t count)
{
    return {reinterpret_cast<std::byte*>(const_cast<T*>(first)), count};
}
template <class T>
void Assign(void* target, const void* source)
{
    *static_cast<T*>(target) = At<T>(source);
}

// Containers, and what is derived from them. T is the type itself.

template <class T, class E>
    requires(!std::is_same_v<E, bool>)
constexpr TypeInfo Container(const std::vector<E>*)
{
    return {.kind = TypeKind::List,
            .element = &of<E>,
            .elements = [](const void* list) { return Row(At<T>(list).data(), At<T>(list).size()); },
            .resize =
                [](void* value, std::size_t count) {
                    T& list = *static_cast<T*>(value);
                    while (list.size() > count)
                        list.pop_back();
                    // One by one, as reading a list does: that code is there already.
                    list.reserve(count);
                    if constexpr (std::is_default_constructible_v<E>) {
                        while (list.size() < count)
                            list.push_back(E());
                    }
                    return list.size() == count;
                }};
}

template <class T, class E, std::size_t N>
constexpr TypeInfo Container(const std::array<E, N>*)
{
    return {.kind = TypeKind::Array, .element = &of<E>, .elements = [](const void* array) {
                return Row(At<T>(array).data(), N);
            }};
}

template <class T, class E>
constexpr TypeInfo Container(const std::shared_ptr<E>*)
{
    return {.kind = TypeKind::Pointer,
            .assign = std::is_const_v<E> ? Assign<T> : nullptr,
            .element = &of<std::remove_const_t<E>>,
            .elements = [](const void* pointer) { return Row(At<T>(pointer).get(), At<T>(pointer) ? 1 : 0); },
            .resize =
                [](void* value, std::size_t count) {
                    T& pointer = *static_cast<T*>(value);
                    if (count == 0)
                        pointer.reset();
                    else if constexpr (std::is_default_constructible_v<E>)
                        pointer = pointer ? pointer : std::make_shared<std::remove_const_t<E>>();
                    return count == 0 || pointer;
                }};
}

template <class T, class E>
constexpr TypeInfo Container(const std::optional<E>*)
{
    return {.kind = TypeKind::Optional,
            .element = &of<E>,
            .elements = [](const void* value) { return At<T>(value) ? Row(&*At<T>(value), 1) : TypeInfo::Elements(); },
            .resize =
                [](void* value, std::size_t count) {
                    T& optional = *static_cast<T*>(value);
                    if (count == 0) {
                        optional.reset();
                    } else if constexpr (std::is_default_constructible_v<E>) {
                        if (!optional)
                            optional.emplace();
                    }
                    return count == 0 || optional;
                }};
}

template <class T, class K, class E>
constexpr TypeInfo Container(const std::map<K, E>*)
{
    return {.kind = TypeKind::Dictionary,
            .element = &of<E>,
            .takeKeys =
                [](void* target, const void* source) {
                    std::map<K, E>& dictionary = *static_cast<T*>(target);
                    std::erase_if(dictionary, [&](const auto& entry) { return !At<T>(source).contains(entry.first); });
                    for (const auto& entry : At<T>(source))
                        dictionary.try_emplace(entry.first);
                },
            .everyPair =
                [](void* a, const void* b, TypeInfo::PairVisitor visit, void* context) {
                    if (At<T>(a).size() != At<T>(b).size())
                        return false;
                    auto other = At<T>(b).begin();
                    for (auto& [key, value] : *static_cast<T*>(a)) {
                        if (key < other->first || other->first < key || !visit(context, &value, &other->second))
                            return false;
                        ++other;
                    }
                    return true;
                }};
}

template <class T>
void ForEachMarshalField(TypeInfo::FieldVisitor visit, void* context)
{
    const T record{};
    auto one = [&]<class V>(const NamedField<T, V>& f) {
        visit(context, Row(&(record.*f.field), 1).first - Row(&record, 1).first, of<V>);
    };
    std::apply([&](const auto&... each) { (one(each), ...); }, Marshal<T>::fields);
}

/// A class that is no container.
template <class T>
constexpr TypeInfo Whole()
{
    TypeInfo info;
    if constexpr (IsEngineObject<T>) {
        info = {.kind = TypeKind::Record, .record = &classInfoOf<T>};
    } else if constexpr (Marshal<T>::kind == ValueKind::Object) {
        info = {.kind = TypeKind::EngineObject, .assign = Assign<T>};
        info.equalOperator = [](const void* a, const void* b) {
            if constexpr (std::is_pointer_v<T>)
                return At<T>(a) == At<T>(b);
            else
                return At<T>(a).Get() == At<T>(b).Get();
        };
    } else {
        constexpr bool hasOperator = requires(const T& value)
        {
            bool(value == value);
        };
        if constexpr (IsDescribed<T>)
            info = {.kind = TypeKind::Record, .record = &classInfoOf<T>};
        else if constexpr (std::is_base_of_v<MarshalFields<T>, Marshal<T>>)
            info = {.kind = TypeKind::Record, .forEachField = ForEachMarshalField<T>};
        else if constexpr (!hasOperator)
            info = {.assign = Assign<T>, .push = [](Results& out, const void* v) { Marshal<T>::Push(out, At<T>(v)); }};

        if constexpr (hasOperator && std::is_copy_assignable_v<T>) {
            info.equalOperator = [](const void* a, const void* b) { return bool(At<T>(a) == At<T>(b)); };
            info.assign = Assign<T>;
        }
        if constexpr (requires { static_cast<bool (T::*)(const T&) const>(&T::Equals); })
            info.ownEquals = [](const void* a, const void* b) { return At<T>(a).Equals(At<T>(b)); };
    }
    return info;
}

template <class T>
constexpr TypeInfo Make()
{
    TypeInfo info;
    if constexpr (std::is_floating_point_v<T>)
        info.kind = TypeKind::Float;
    else if constexpr (std::is_integral_v<T>)
        info.kind = TypeKind::Integer;
    else if constexpr (std::is_enum_v<T>)
        info.kind = TypeKind::Enumeration;
    else if constexpr (requires(const T* value) { Container<T>(value); })
        info = Container<T>(static_cast<const T*>(nullptr));
    else
        info = Whole<T>();
    info.size = sizeof(T);
    return info;
}

}   // namespace type_details

template <class T>
constexpr const TypeInfo& TypeOf()
{
    return type_details::of<std::remove_cv_t<T>>;
}

}   // namespace engine
