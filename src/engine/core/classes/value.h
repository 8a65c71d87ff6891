#pragma once

#include "engine/core/classes/marshal.h"

#include <span>
#include <string>
#include <variant>
#include <vector>

namespace engine {

/// A value without a script: what a message carries, what a file's field holds.
class Value
{
public:
    struct Entry;
    using List = std::vector<Value>;
    using Record = std::vector<Entry>;   // in the order of the file
    struct Components
    {
        Vector4 value;
        int size = 4;
    };

    Value();
    Value(bool flag);
    Value(double number);
    Value(int number);
    Value(float number);
    Value(std::string text);
    Value(const char* text);
    Value(ObjectRef object);
    Value(List list);
    Value(Record record);
    Value(Components vector);
    Value(Rect rect);

    ValueKind Kind() const;
    bool IsNil() const { return std::holds_alternative<std::monostate>(data); }
    /// The field of a record; null when there is none, or this is no record.
    const Value* Find(std::string_view name) const;

    std::variant<std::monostate, bool, double, std::string, Components, Rect, ObjectRef, List, Record> data;
};

struct Value::Entry
{
    std::string name;
    Value value;
};

// Only here is an Entry complete.
inline Value::Value() = default;
inline Value::Value(bool flag) : data(flag) {}
inline Value::Value(double number) : data(number) {}
inline Value::Value(int number) : data(double(number)) {}
inline Value::Value(float number) : data(double(number)) {}
inline Value::Value(std::string text) : data(std::move(text)) {}
inline Value::Value(const char* text) : data(std::string(text)) {}
inline Value::Value(ObjectRef object) : data(std::move(object)) {}
inline Value::Value(List list) : data(std::move(list)) {}
inline Value::Value(Record record) : data(std::move(record)) {}
inline Value::Value(Components vector) : data(vector) {}
inline Value::Value(Rect rect) : data(rect) {}

/// What all arguments without a script have in common: vectors may be lists or records of numbers, and where an object
/// of a value class is wanted, a record of its fields, or a list of them in order, does as well: a colour may be
/// written [1, 0, 0, 1].
class PlainArguments : public Arguments
{
public:
    Vector4 Vector(int position, int size) override;
    Rect Rectangle(int position) override;
    std::string MissingText(int position, const ClassInfo& wanted) override;

protected:
    ~PlainArguments() = default;
    /// The object of the class `wanted` that the record or list stands for. Raises when that is no value class.
    const ObjectRef* MakeValue(int position, const ClassInfo& wanted);
    /// Has the reference live as long as the arguments do.
    const ObjectRef* Keep(ObjectRef object);

private:
    float Coordinate(int position, int index, const char* name);

    std::vector<std::unique_ptr<ObjectRef>> m_kept;
};

/// Plain values as the arguments of a member called on `self`, or of a member of the class as a whole (null).
class ValueArguments final : public PlainArguments
{
public:
    ValueArguments(void* self, std::span<const Value> values) : m_self(self), m_first(self ? 2 : 1), m_values(values) {}

    int Count() const override { return static_cast<int>(m_values.size()) + m_first - 1; }
    ValueKind Kind(int position) override;
    double Number(int position) override;
    bool Flag(int position) override;
    std::optional<std::string_view> Text(int position) override;
    Vector4 Vector(int position, int size) override;
    Rect Rectangle(int position) override;
    const ObjectRef* Find(int position) override;
    const ObjectRef* Object(int position, const ClassInfo& wanted) override;
    void* Self(const Member& member) override { return static_cast<std::byte*>(m_self) + member.part; }
    int Length(int position) override;
    int Enter(int position, int index) override;
    int Enter(int position, const char* name) override;
    void Leave() override { m_opened.pop_back(); }
    std::string_view FieldName(int position, int index) override;

private:
    const Value& At(int position) const;
    int Open(const Value* value);

    void* m_self;
    int m_first;   // the position of the first value
    std::span<const Value> m_values;
    std::vector<const Value*> m_opened;   // at the positions behind them
};

/// Other arguments, passed on as they are, or one of their values as the only argument of a setter called on `self`.
/// A class of your own may read some of them in its way.
class RelayArguments : public PlainArguments
{
public:
    explicit RelayArguments(Arguments& in) : m_in(in) {}
    RelayArguments(Arguments& in, int position, void* self) : m_in(in), m_self(self), m_value(position) {}

    int Count() const override { return m_value == 0 ? m_in.Count() : m_self ? 2 : 1; }
    ValueKind Kind(int position) override { return m_in.Kind(At(position)); }
    double Number(int position) override { return m_in.Number(At(position)); }
    bool Flag(int position) override { return m_in.Flag(At(position)); }
    std::optional<std::string_view> Text(int position) override { return m_in.Text(At(position)); }
    Vector4 Vector(int position, int size) override { return m_in.Vector(At(position), size); }
    Rect Rectangle(int position) override { return m_in.Rectangle(At(position)); }
    const ObjectRef* Find(int position) override { return m_in.Find(At(position)); }
    const ObjectRef* Object(int position, const ClassInfo& wanted) override
    {
        return m_in.Object(At(position), wanted);
    }
    void* Self(const Member& member) override
    {
        return m_value == 0 ? m_in.Self(member) : static_cast<std::byte*>(m_self) + member.part;
    }
    int Length(int position) override { return m_in.Length(At(position)); }
    std::string_view Packed(int position, NumberType type, int size) override
    {
        return m_in.Packed(At(position), type, size);
    }
    int Enter(int position, int index) override { return m_in.Enter(At(position), index) + Shift(); }
    int Enter(int position, const char* name) override { return m_in.Enter(At(position), name) + Shift(); }
    void Leave() override { m_in.Leave(); }
    std::string_view FieldName(int position, int index) override { return m_in.FieldName(At(position), index); }

private:
    // What is opened lies behind the positions that the setter's object and argument take.
    int Shift() const { return m_value == 0 ? 0 : 2; }
    int At(int position) const { return m_value != 0 && position <= 2 ? m_value : position - Shift(); }

    Arguments& m_in;
    void* m_self = nullptr;
    int m_value = 0;   // its position; 0 when all are passed on
};

class ValueResults final : public Results
{
public:
    void Nil() override { m_values.emplace_back(); }
    void Flag(bool value) override { m_values.emplace_back(value); }
    void Number(double value) override { m_values.emplace_back(value); }
    void Text(std::string_view value) override { m_values.emplace_back(std::string(value)); }
    void Vector(const Vector4& value, int size) override { m_values.emplace_back(Value::Components{value, size}); }
    void Rectangle(const Rect& value) override { m_values.emplace_back(value); }
    void Object(const ObjectRef& value) override { m_values.emplace_back(value); }
    void Open(int expectedSize) override;
    void Put(int index) override;
    void Put(const char* name) override;

    /// The first result, nil when there was none.
    Value Take() { return m_values.empty() ? Value() : std::move(m_values.front()); }

private:
    std::vector<Value> m_values;
};

/// Any value: a list with elements stays one, any other table of a script's reads as a vector.
template <>
struct Marshal<Value>
{
    static constexpr ValueKind kind = ValueKind::Other;
    static Value Read(Arguments& in, int position);
    static void Push(Results& out, const Value& value);
};

/// The fields and methods of an object by name. `object` is of the class `type`.
Value GetField(const ClassInfo& type, const Field& field, void* object);
void SetField(const ClassInfo& type, const Field& field, void* object, const Value& value);
void SetField(const ClassInfo& type, const Field& field, void* object, Arguments& in, int position);
/// Sets the fields that the record names, in its order; absent ones keep their values. Without an object it sets those
/// of the class as a whole. Returns what is wrong, joined by commas, for whoever wants to complain: the names that there
/// are no fields for, and "height of that kind" where a number or a text was given something else.
std::string SetFields(const ClassInfo& type, void* object, Arguments& in, int position);
std::string SetFields(const ClassInfo& type, void* object, const Value& record);
/// Calls a method by name; false when the class has none. A method that takes fewer values ignores the rest.
bool CallMethodByName(const ClassInfo& type, void* object, std::string_view name, std::span<const Value> values,
                      Value* result = nullptr);

}   // namespace engine
