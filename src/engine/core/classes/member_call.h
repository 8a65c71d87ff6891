#pragma once

#include "engine/core/classes/marshal.h"

#include <cstring>
#include <new>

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
    return *std::launder(reinterpret_cast<const F*>(member.target.data()));
}

/// The object at a position, which must be there.
template <class T>
T& Required(Arguments& in, int position)
{
    const ObjectRef* object = in.Find(position);
    if (object && *object) {
        if (T* found = object->As<T>())
            return *found;
        // Raises for another class, unless the object stands in for a T.
        const ObjectRef* standIn = in.Object(position, ClassOf<T>());
        if (T* found = standIn ? standIn->As<T>() : nullptr)
            return *found;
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
    Parameter(Arguments& in, int position) : value(Marshal<std::decay_t<A>>::Read(in, position)) {}
    A&& Give() { return static_cast<A&&>(value); }
    std::decay_t<A> value;
};

template <IsObjectReference A>
struct Parameter<A>
{
    Parameter(Arguments& in, int position) : object(Required<std::remove_reference_t<A>>(in, position)) {}
    A Give() { return object; }
    A object;
};

/// A plain object that a function returned by reference: scripts that keep it keep the object that was called.
template <class T>
void PushReference(Arguments& in, Results& out, T& object, bool isStatic)
{
    if (out.Known(&object, ClassOf<T>().Root()))
        return;
    std::shared_ptr<T> kept;
    const ObjectRef* self = isStatic ? nullptr : in.Find(1);
    if (isStatic)
        kept = Permanent(object);
    else if (self && self->Owner())
        kept = std::shared_ptr<T>(*self->Owner(), &object);
    out.Push(kept);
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

// T: the class that is described. C: where the function comes from, T itself or one of its bases.
template <class T, class C, class R, class... A, std::size_t... I>
void CallMethod(const Member& member, Arguments& in, Results& out, std::index_sequence<I...>)
{
    C* self = static_cast<T*>(in.Self(member));
    auto function = Unpack<R (C::*)(A...)>(member);
    auto call = [=](A... a) -> R { return (self->*function)(static_cast<A&&>(a)...); };
    Call<R>{member, in, out, call, Parameter<A>(in, static_cast<int>(I) + 2)...};
}

template <class T, class C, class R, class... A>
void CallMethod(const Member& member, Arguments& in, Results& out)
{
    static_assert(!IsEngineObject<T> || !IsObjectReference<R> || IsEngineObject<std::remove_cvref_t<R>>,
                  "scripts would keep it beyond the object's end: hold it in a std::shared_ptr, or return a copy");
    CallMethod<T, C, R, A...>(member, in, out, std::index_sequence_for<A...>());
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

// F: what is called, a pointer to a function or a small lambda with captures.
template <class F, class R, class T, class... A, std::size_t... I>
void CallWithSelf(const Member& member, Arguments& in, Results& out, std::index_sequence<I...>)
{
    using Object = std::remove_reference_t<std::remove_pointer_t<T>>;
    Call<R>{member,
            in,
            out,
            Unpack<F>(member),
            SelfParameter<T>{static_cast<Object*>(in.Self(member))},
            Parameter<A>(in, static_cast<int>(I) + 2)...};
}

template <class F, class R, class T, class... A>
void CallWithSelf(const Member& member, Arguments& in, Results& out)
{
    CallWithSelf<F, R, T, A...>(member, in, out, std::index_sequence_for<A...>());
}

template <class F, class R, class... A, std::size_t... I>
void CallFunction(const Member& member, Arguments& in, Results& out, std::index_sequence<I...>)
{
    Call<R>{member, in, out, Unpack<F>(member), Parameter<A>(in, static_cast<int>(I) + 1)...};
}

template <class F, class R, class... A>
void CallFunction(const Member& member, Arguments& in, Results& out)
{
    CallFunction<F, R, A...>(member, in, out, std::index_sequence_for<A...>());
}

template <class F, class T>
void CallRawWithSelf(const Member& member, Arguments& in, Results& out)
{
    Unpack<F>(member)(*static_cast<std::remove_reference_t<T>*>(in.Self(member)), in, out);
}

template <class F>
void CallRaw(const Member& member, Arguments& in, Results& out)
{
    Unpack<F>(member)(in, out);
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
    Marshal<V>::Push(out, *Unpack<const V*>(member));
}

template <class V>
void WriteVariable(const Member& member, Arguments& in, Results&)
{
    *Unpack<V*>(member) = Marshal<V>::Read(in, 1);
}

// Functions that read and answer by themselves take (Arguments&, Results&), after the object if they are methods.
template <class T, class C, class R, class... A>
Member MakeMethod(R (C::*function)(A...))
{
    return {.call = CallMethod<T, C, R, A...>, .target = Pack(function), .arity = sizeof...(A) + 1};
}
template <class T, class C, class R, class... A>
Member MakeMethod(R (C::*function)(A...) const)
{
    return MakeMethod<T>(reinterpret_cast<R (C::*)(A...)>(function));
}
template <class T, class C>
Member MakeMethod(void (C::*function)(Arguments&, Results&))
{
    auto call = [function](T& self, Arguments& in, Results& out) { (self.*function)(in, out); };
    return {.call = CallRawWithSelf<decltype(call), T&>, .target = Pack(call), .arity = -1};
}

template <class F, class R, class T, class... A>
Member MakeMethod(F function, R (*)(T, A...))
{
    return {.call = CallWithSelf<F, R, T, A...>,
            .target = Pack(function),
            .takesDestroyed = std::is_pointer_v<T>,
            .arity = sizeof...(A) + 1};
}
template <class F, class T>
Member MakeMethod(F function, void (*)(T, Arguments&, Results&))
{
    return {.call = CallRawWithSelf<F, T>, .target = Pack(function), .arity = -1};
}

template <class F, class R, class... A>
Member MakeFunction(F function, R (*)(A...))
{
    return {.call = CallFunction<F, R, A...>, .target = Pack(function), .arity = sizeof...(A)};
}
template <class F>
Member MakeFunction(F function, void (*)(Arguments&, Results&))
{
    return {.call = CallRaw<F>, .target = Pack(function), .arity = -1};
}

/// The signature of a function, a member function or a lambda, as a pointer type. For deduction only.
template <class R, class... A>
constexpr auto SignatureOf(R (*)(A...)) -> R (*)(A...)
{
    return nullptr;
}
template <class C, class R, class... A>
constexpr auto SignatureOf(R (C::*)(A...)) -> R (*)(A...)
{
    return nullptr;
}
template <class C, class R, class... A>
constexpr auto SignatureOf(R (C::*)(A...) const) -> R (*)(A...)
{
    return nullptr;
}
template <class F>
    requires(std::is_class_v<F>)
constexpr auto SignatureOf(const F&)
{
    return SignatureOf(&F::operator());
}

template <class F>
constexpr auto AsPointer(F function)
{
    if constexpr (requires { +function; })
        return +function;   // so that all functions of a signature share one
    else
        return function;
}

template <class F>
    requires(!std::is_member_function_pointer_v<F>)
Member MakeMethod(F function)
{
    return MakeMethod(AsPointer(function), SignatureOf(function));
}
template <class F>
Member MakeFunction(F function)
{
    return MakeFunction(AsPointer(function), SignatureOf(function));
}

/// What a getter of this signature tells of its field.
template <class R, class... A>
Field FieldBehind(R (*)(A...))
{
    return {.kind = Marshal<std::decay_t<R>>::kind, .mayHoldAssets = MayHoldAssets<std::decay_t<R>>};
}

}   // namespace engine
