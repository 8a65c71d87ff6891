#pragma once

#include "engine/core/object_ref.h"
#include "engine/maths/geometry.h"
#include "engine/maths/vector.h"

#include <optional>
#include <string_view>

namespace engine {

struct Member;

/// What a value is, as its reader sees it.
enum class ValueKind
{
    Missing,
    Nil,
    Flag,
    Number,
    Text,
    Vector,
    List,
    Record,
    Object,
    Function,
    Other
};

/// The values that a member function or a field is given, by position from 1: a script's stack, the plain values of a
/// message, or what a file holds. Reading converts as scripts do: what is missing or of another kind reads as 0, false
/// or none.
class Arguments
{
public:
    virtual int Count() const = 0;
    virtual ValueKind Kind(int position) = 0;

    virtual double Number(int position) = 0;
    virtual bool Flag(int position) = 0;
    /// None when the value is neither a text nor a number. Valid until the call ends.
    virtual std::optional<std::string_view> Text(int position) = 0;
    /// The fields x, y, z, w.
    virtual Vector4 Vector(int position) = 0;
    /// The fields x, y, width, height.
    virtual Rect Rectangle(int position) = 0;
    /// Null for nil. Raises when the value is no object, or one of another class than `wanted`. A destroyed object is
    /// returned all the same and reads as none. Valid until the call ends.
    virtual const ObjectRef* Object(int position, const ClassInfo& wanted) = 0;
    /// The object that `member` is called on, tested the way the member asks for.
    virtual void* Self(const Member& member) = 0;

    /// The elements of a list, or 0.
    virtual int Length(int position) = 0;
    /// Opens element `index` (from 1) of the list, or field `name` of the record, at `position`: the result is the
    /// position to read it at, until Leave. What is opened last is left first.
    virtual int Enter(int position, int index) = 0;
    virtual int Enter(int position, const char* name) = 0;
    virtual void Leave() = 0;

    /// The script state behind the values, for what only scripts can pass (functions); null for plain values.
    virtual void* Script() { return nullptr; }

protected:
    ~Arguments() = default;
};

/// Takes the results of a member function or the value of a field, in order. None, one or several.
class Results
{
public:
    virtual void Nil() = 0;
    virtual void Flag(bool value) = 0;
    virtual void Number(double value) = 0;
    virtual void Text(std::string_view value) = 0;
    /// The first `size` (2 to 4) components.
    virtual void Vector(const Vector4& value, int size) = 0;
    virtual void Rectangle(const Rect& value) = 0;
    /// Takes an object that the receiver already holds; false when it doesn't, then Object must follow. Saves the
    /// common case the making of a reference.
    virtual bool Known(const void* /*identity*/) { return false; }
    virtual void Object(const ObjectRef& value) = 0;

    /// Opens a list or record; each value given next is put into it with Put.
    virtual void Open(int expectedSize) = 0;
    virtual void Put(int index) = 0;
    virtual void Put(const char* name) = 0;
    /// Ends the list or record opened last.
    virtual void Close() {}

    virtual void* Script() { return nullptr; }

protected:
    ~Results() = default;
};

}   // namespace engine
