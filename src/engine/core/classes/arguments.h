#pragma once

#include "engine/core/classes/object_ref.h"
#include "engine/maths/geometry.h"
#include "engine/maths/vector.h"

#include <functional>
#include <memory>
#include <optional>
#include <string>
#include <string_view>

namespace engine {

class Results;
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

/// How the numbers of a list lie in memory.
enum class NumberType
{
    Byte,
    Integer,   // 32 bits
    Float
};

/// A function that was passed as an argument and is called later, any number of times. Released with its last holder.
/// An error inside it is logged and goes no further.
class Callable
{
public:
    virtual ~Callable() = default;
    virtual void Call(const std::function<void(Results&)>& giveArguments) = 0;
};

/// The values that a member function or a field is given, by position from 1: a script's stack, the plain values of a
/// message, or what a file holds. Reading converts as scripts do: what is missing or of another kind reads as 0, false
/// or none.
class Arguments
{
public:
    virtual int Count() const = 0;
    virtual ValueKind Kind(int position) = 0;

    /// Any type that a bound function could take.
    template <class T>
    T Read(int position);

    virtual double Number(int position) = 0;
    virtual bool Flag(int position) = 0;
    /// None when the value is neither a text nor a number. Valid until the call ends.
    virtual std::optional<std::string_view> Text(int position) = 0;
    /// The fields x, y, z, w, as many as `size` says.
    virtual Vector4 Vector(int position, int size) = 0;
    /// The fields x, y, width, height.
    virtual Rect Rectangle(int position) = 0;

    // Objects. What is returned is valid until the call ends; a destroyed object is returned all the same and reads as
    // none.

    /// The object at a position, of whatever class; null for a value that is none.
    virtual const ObjectRef* Find(int position) = 0;
    /// An object that may be missing: null for nil. Raises for any other value, and for an object of another class.
    virtual const ObjectRef* Object(int position, const ClassInfo& wanted) = 0;
    /// The text of the error for an object of this class that must be there and is not.
    virtual std::string MissingText(int position, const ClassInfo& wanted) = 0;
    /// The object that `member` is called on, tested the way the member asks for; null for a destroyed one where the
    /// member takes that.
    virtual void* Self(const Member& member) = 0;

    /// Null for whatever is no function.
    virtual std::shared_ptr<Callable> Function(int /*position*/) { return nullptr; }

    /// The elements of a list, or 0.
    virtual int Length(int position) = 0;
    /// The bytes of a whole list whose elements are `size` numbers of the type each, aligned or not. Empty when it
    /// doesn't lie in memory like that and must be read one by one.
    virtual std::string_view Packed(int /*position*/, NumberType /*type*/, int /*size*/) { return {}; }
    /// Opens element `index` (from 1) of the list, or field `name` of the record, at `position`: the result is the
    /// position to read it at, until Leave. What is opened last is left first.
    virtual int Enter(int position, int index) = 0;
    virtual int Enter(int position, const char* name) = 0;
    virtual void Leave() = 0;
    /// The name of the record's field that Enter opens under this index; "" behind the last. Scripts' tables have none.
    virtual std::string_view FieldName(int /*position*/, int /*index*/) { return {}; }

    /// The script state behind the values; null for plain values.
    virtual void* Script() { return nullptr; }

protected:
    ~Arguments() = default;
};

/// Takes the results of a member function or the value of a field, in order. None, one or several.
class Results
{
public:
    /// Any type that a bound function could return.
    template <class T>
    void Push(const T& value);

    virtual void Nil() = 0;
    virtual void Flag(bool value) = 0;
    virtual void Number(double value) = 0;
    virtual void Text(std::string_view value) = 0;
    /// The first `size` (2 to 4) components.
    virtual void Vector(const Vector4& value, int size) = 0;
    virtual void Rectangle(const Rect& value) = 0;
    /// Takes an object that the receiver already holds; false when it doesn't, then Object must follow. Saves the
    /// common case the making of a reference. `root`: the first ancestor of the object's class.
    virtual bool Known(const void* /*identity*/, const ClassInfo& /*root*/) { return false; }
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
