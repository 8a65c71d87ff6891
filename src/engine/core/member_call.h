/*
 * Makes C++ functions callable through a Member, which holds the function's address and a pointer
 * to a calling function made from its signature. MakeMethod and MakeFunction pair the two when
 * binding. At call time the calling function unpacks the address, Parameter reads the arguments,
 * and Call invokes the function and pushes the result. The member doesn't record the type of the
 * address, so packing and unpacking must name the same one.
 */
#pragma once

#include "engine/core/marshal.h"

#include <cstring>

// From C++ signatures to members. There is one function for each signature, not one for each bound function: the
// function's address lies in the member.
namespace engine {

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

/// The object at a position, which must be there.
template <class T>
T& Required(Arguments& in, int position)
{
    const ObjectRef* object = in.Find(position);
    // Two failures get different messages: an object of another class, and none at all, which
    // includes a reference that tests false.
    if (object && *object) {
        if (T* found = object->As<T>())
            return *found;
        in.Object(position, ClassOf<T>());   // raises: it is of another class
    }
    throw std::invalid_argument(in.MissingText(position, ClassOf<T>()));
}

/// Whether a parameter or result `T&` means the object itself rather than a value.
template <class A>
concept IsObjectReference = std::is_lvalue_reference_v<A> &&
    (IsEngineObject<std::remove_cvref_t<A>> ||
     (!std::is_const_v<std::remove_reference_t<A>> && IsDescribed<std::remove_cvref_t<A>>));

/// A parameter between its reading and the call.
template <class A>
struct Parameter
{
    // The decayed value is kept until the call is over, so a parameter `const std::string&` refers
    // to this one and not to something already gone.
    Parameter(Arguments& in, int position) : value(Marshal<std::decay_t<A>>::Read(in, position)) {}
    // A parameter `std::string` is moved out of here, while `const std::string&` collapses to a
    // plain reference. So give each value once only.
    A&& Give() { return static_cast<A&&>(value); }
    std::decay_t<A> value;
};

// Refers to the caller's own object instead of a copy, so what the function changes in it stays
// changed.
template <IsObjectReference A>
struct Parameter<A>
{
    Parameter(Arguments& in, int position) : object(Required<std::remove_reference_t<A>>(in, position)) {}
    A Give() { return object; }
    A object;
};

// When Known answers true, nothing more is pushed. Otherwise the result of a method is a shared
// pointer that counts with the owner of the object at position 1 but points at `object`; without
// such an owner it is null.
template <class T>
void PushReference(Arguments& in, Results& out, T& object, bool isStatic)
{
    if (out.Known(&object, ClassOf<T>().Root()))
        return;
    if (isStatic)
        return Marshal<std::shared_ptr<T>>::Push(out, Permanent(object));
    // A part of the object that was called keeps the whole.
    const ObjectRef* self = in.Find(1);
    const std::shared_ptr<void>* owner = self ? self->Owner() : nullptr;
    Marshal<std::shared_ptr<T>>::Push(out, owner ? std::shared_ptr<T>(*owner, &object) : nullptr);
}

/// Calls, and hands over the result. A class, because braces, unlike parentheses, read the arguments from left to right:
/// `Call<R>{member, in, out, function, Parameter<A>(in, 1), ...}`.
template <class R>
struct Call
{
    template <class F, class... P>
    Call(const Member& member, Arguments& in, Results& out, F function, P&&... parameters)
    {
        (void)member, (void)in, (void)out;
        // The order of the tests matters: a reference to an engine object satisfies
        // IsObjectReference too, and must go out as a pointer before that branch could wrap it in
        // a shared one. A void function pushes nothing.
        if constexpr (std::is_void_v<R>)
            function(parameters.Give()...);
        else if constexpr (IsEngineObject<std::remove_cvref_t<R>>)
            Marshal<std::remove_reference_t<R>*>::Push(out, &function(parameters.Give()...));
        else if constexpr (IsObjectReference<R>)
            PushReference(in, out, function(parameters.Give()...), member.self == Self::None);
        else
            Marshal<std::decay_t<R>>::Push(out, function(parameters.Give()...));
    }
};

template <class T, class R, class... A, std::size_t... I>
void CallMethod(const Member& member, Arguments& in, Results& out, std::index_sequence<I...>)
{
    T* self = static_cast<T*>(in.Self(member));
    auto function = Unpack<R (T::*)(A...)>(member);
    // Lets Call use the member pointer like a plain function. The stated result type keeps a
    // returned reference a reference; a deduced one would decay to a copy.
    auto call = [=](A... a) -> R { return (self->*function)(static_cast<A&&>(a)...); };
    // Position 1 is the object, so a method taking (int, float) reads them, with I = 0 and 1, at
    // positions 2 and 3.
    Call<R>{member, in, out, call, Parameter<A>(in, static_cast<int>(I) + 2)...};
}

template <class T, class R, class... A>
void CallMethod(const Member& member, Arguments& in, Results& out)
{
    static_assert(!IsEngineObject<T> || !IsObjectReference<R> || IsEngineObject<std::remove_cvref_t<R>>,
                  "scripts would keep it beyond the object's end: hold it in a std::shared_ptr, or return a copy");
    CallMethod<T, R, A...>(member, in, out, std::index_sequence_for<A...>());
}

/// The object on which a function with a first argument `T` is called: a reference or, where the function takes destroyed
/// objects too, a pointer.
template <class T>
struct SelfParameter
{
    std::remove_reference_t<std::remove_pointer_t<T>>* object;
    T Give() const
    {
        if constexpr (std::is_pointer_v<T>)
            return object;
        else
            return *object;
    }
};

template <class T, class R, class... A, std::size_t... I>
void CallWithSelf(const Member& member, Arguments& in, Results& out, std::index_sequence<I...>)
{
    using Object = std::remove_reference_t<std::remove_pointer_t<T>>;
    Call<R>{member,
            in,
            out,
            Unpack<R (*)(T, A...)>(member),
            SelfParameter<T>{static_cast<Object*>(in.Self(member))},
            Parameter<A>(in, static_cast<int>(I) + 2)...};
}

template <class T, class R, class... A>
void CallWithSelf(const Member& member, Arguments& in, Results& out)
{
    CallWithSelf<T, R, A...>(member, in, out, std::index_sequence_for<A...>());
}

template <class R, class... A, std::size_t... I>
void CallFunction(const Member& member, Arguments& in, Results& out, std::index_sequence<I...>)
{
    // No object comes first here, so the parameters begin at position 1.
    Call<R>{member, in, out, Unpack<R (*)(A...)>(member), Parameter<A>(in, static_cast<int>(I) + 1)...};
}

template <class R, class... A>
void CallFunction(const Member& member, Arguments& in, Results& out)
{
    CallFunction<R, A...>(member, in, out, std::index_sequence_for<A...>());
}

template <class T>
void CallRawWithSelf(const Member& member, Arguments& in, Results& out)
{
    Unpack<void (*)(T&, Arguments&, Results&)>(member)(*static_cast<T*>(in.Self(member)), in, out);
}

inline void CallRaw(const Member& member, Arguments& in, Results& out)
{
    Unpack<void (*)(Arguments&, Results&)>(member)(in, out);
}

// Field members: their part is the field itself.
template <class V>
void ReadField(const Member& member, Arguments& in, Results& out)
{
    Marshal<V>::Push(out, *static_cast<const V*>(in.Self(member)));
}

template <class V>
void WriteField(const Member& member, Arguments& in, Results&)
{
    V& field = *static_cast<V*>(in.Self(member));
    field = Marshal<V>::Read(in, 2);
}

template <class V>
void ReadVariable(const Member& member, Arguments&, Results& out)
{
    // The target holds the address of a variable here, not of a function.
    Marshal<V>::Push(out, *Unpack<const V*>(member));
}

template <class V>
void WriteVariable(const Member& member, Arguments& in, Results&)
{
    *Unpack<V*>(member) = Marshal<V>::Read(in, 1);
}

// Functions that read and answer by themselves take (Arguments&, Results&), after the object if they are methods.
template <class T, class R, class... A>
Member MakeMethod(R (T::*function)(A...))
{
    // The object counts as an argument: a method with two parameters has arity 3.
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
// A pointer as first parameter marks the member as taking destroyed objects, so the function must
// be ready to be given one.
template <class T, class R, class... A>
Member MakeMethod(R (*function)(T*, A...))
{
    return {
        .call = CallWithSelf<T*, R, A...>, .target = Pack(function), .takesDestroyed = true, .arity = sizeof...(A) + 1};
}
// Chosen over the general T& overload because it is more specialized. The signature doesn't tell
// how many arguments the function reads, hence the arity of -1.
template <class T>
Member MakeMethod(void (*function)(T&, Arguments&, Results&))
{
    return {.call = CallRawWithSelf<T>, .target = Pack(function), .arity = -1};
}

template <class R, class... A>
Member MakeFunction(R (*function)(A...))
{
    return {.call = CallFunction<R, A...>, .target = Pack(function), .arity = sizeof...(A)};
}
// Being no template, this wins over the equally good template above, which would treat the two
// lists as ordinary parameters.
inline Member MakeFunction(void (*function)(Arguments&, Results&))
{
    return {.call = CallRaw, .target = Pack(function), .arity = -1};
}

// Unary plus turns a lambda into a function pointer only if it captures nothing. The member needs
// that, as it keeps an address and has no place for captures.
template <class F>
concept IsLambda = std::is_class_v<F> && requires(F f)
{
    +f;
};

template <IsLambda F>
Member MakeMethod(F lambda)
{
    return MakeMethod(+lambda);
}
template <IsLambda F>
Member MakeFunction(F lambda)
{
    return MakeFunction(+lambda);
}

/// What the function returns, as fields name their values.
template <class R, class... A>
constexpr ValueKind ResultKind(R (*)(A...))
{
    // The argument serves only to deduce R. Decayed, a result `const std::string&` has the kind of
    // std::string.
    return Marshal<std::decay_t<R>>::kind;
}
template <class C, class R, class... A>
constexpr ValueKind ResultKind(R (C::*)(A...))
{
    return Marshal<std::decay_t<R>>::kind;
}
template <class C, class R, class... A>
constexpr ValueKind ResultKind(R (C::*)(A...) const)
{
    return Marshal<std::decay_t<R>>::kind;
}
template <IsLambda F>
constexpr ValueKind ResultKind(F lambda)
{
    return ResultKind(+lambda);
}

}   // namespace engine
