#pragma once

#include "devtools/types/plan.h"

namespace devtools {

/// Compares, copies and makes values of any described type in depth:
///
///     const auto& isSame = TypeUtility::GetTypeCmp<Route>();
///     if (!isSame(edited, saved))
///         TypeUtility::GetTypeClone<Route>()(saved, edited);
///
/// Of a record, each `Field` of its class record counts, inherited ones included; other members are neither compared
/// nor changed. What lies behind a std::shared_ptr is taken as the pointer's own type. A type with `operator==` is
/// compared by it and copied by assignment; one with `Equals(const T&)` is compared by that. Numbers are compared
/// exactly. Engine objects are compared as the same object, a destroyed one equal to none, and a copy shares them.
///
/// A type's function is made at the first request, and is the same from then on. It throws std::runtime_error for
/// objects that form a circle, and where it needs a new object of a type that can't be made without arguments. The
/// source of a copy must not lie inside its target.
class TypeUtility
{
public:
    template <class T>
    static const std::function<bool(const T& a, const T& b)>& GetTypeCmp()
    {
        static const std::function<bool(const T&, const T&)> function =
            [&plan = ILGeneratorExtension::ComparePlan(engine::TypeOf<T>())](const T& a, const T& b) {
                return RunCompare(plan, &a, &b);
            };
        return function;
    }

    /// Numbers and enumerations are passed as copies: the returning clones serve them.
    template <class T>
    using Target = std::conditional_t<std::is_arithmetic_v<T> || std::is_enum_v<T>, T, T&>;

    /// Copies into what the target has, and makes only what it lacks. When T is a std::shared_ptr and just one of the
    /// two is null, that is logged and nothing is copied.
    template <class T>
    static const std::function<void(Target<T> target, const T& source)>& GetTypeClone()
    {
        static const std::function<void(Target<T>, const T&)> function =
            [&plan = ILGeneratorExtension::ClonePlan(engine::TypeOf<T>())](Target<T> target, const T& source) {
                if (CheckRoots(engine::TypeOf<T>(), &target, &source))
                    RunClone(plan, &target, &source);
            };
        return function;
    }

    /// Returns a new copy; null for null.
    template <class T>
    static const std::function<T(const T& source)>& GetTypeCloneWithReturn()
    {
        static const std::function<T(const T&)> function =
            [&fill = GetTypeCloneWithReturnAndTwoParms<T>()](const T& source) -> T {
            if constexpr (std::is_copy_constructible_v<T>) {
                if (IsCopiedWhole(engine::TypeOf<T>()))
                    return source;
            }
            return fill(Default<T>(), source);
        };
        return function;
    }

    /// Returns the target filled from the source. Of a std::shared_ptr: the target's own object, or a new one when it
    /// has none; null for a null source.
    template <class T>
    static const std::function<T(T target, const T& source)>& GetTypeCloneWithReturnAndTwoParms()
    {
        static const std::function<T(T, const T&)> function =
            [&plan = ILGeneratorExtension::ClonePlan(engine::TypeOf<T>())](T target, const T& source) {
                RunClone(plan, &target, &source);
                return target;
            };
        return function;
    }

    /// Returns a default value; a std::shared_ptr has a new object.
    template <class T>
    static const std::function<T()>& GetTypeCreateNewObj()
    {
        static const std::function<T()> function = [] {
            T value = Default<T>();
            const TypeInfo& type = engine::TypeOf<T>();
            if (type.kind == engine::TypeKind::Pointer && !type.resize(&value, 1))
                ThrowCannotMake(*type.element);
            return value;
        };
        return function;
    }

private:
    template <class T>
    static T Default()
    {
        if constexpr (std::is_default_constructible_v<T>)
            return T();
        else
            ThrowCannotMake(engine::TypeOf<T>());
    }

    static bool IsCopiedWhole(const TypeInfo& type) { return type.assign; }
    /// False, with an error in the log, for two pointers of which one is null.
    static bool CheckRoots(const TypeInfo& type, const void* target, const void* source);
};

}   // namespace devtools
