/*
 * Carries plain values into and out of members that are called through class descriptions.
 * Arguments are numbered positions: the object at 1 if there is one, then the values, then
 * whatever Enter has opened, a stack that Leave pops. Results form a stack too, where Put moves
 * the newest value into the container below it. On top of these, fields are read and set and
 * methods called by name. Enter and Leave must be paired, or later positions shift.
 */
#include "engine/core/classes/value.h"

#include <charconv>

namespace engine {

namespace {

const Value nil;

/// A script's table may contain itself.
class ListDepth
{
public:
    ListDepth()
    {
        // Checked before counting: when a constructor throws, the destructor does not run, so a
        // refused level must leave the count as it was. With 200 levels held, the next one raises.
        if (s_depth == 200)
            throw std::invalid_argument("more than 200 lists inside each other");
        ++s_depth;
    }
    ~ListDepth() { --s_depth; }

private:
    inline static thread_local int s_depth = 0;
};

/// False for what a number or a text would silently read as 0 or "".
bool Suits(ValueKind field, ValueKind value)
{
    // Nil and whatever is ordered before it pass for every kind of field, so the order of the
    // enumerators matters here.
    if (value <= ValueKind::Nil)
        return true;
    if (field == ValueKind::Number)
        return value == ValueKind::Number || value == ValueKind::Flag;
    return field != ValueKind::Text || value == ValueKind::Text;
}

}   // namespace

ValueKind Value::Kind() const
{
    // Indexed by the variant's alternative, so the entries must keep the order of the types in
    // data. Components and Rect both count as Vector, which is why that kind stands twice.
    static constexpr ValueKind kinds[] = {ValueKind::Nil,    ValueKind::Flag,   ValueKind::Number,
                                          ValueKind::Text,   ValueKind::Vector, ValueKind::Vector,
                                          ValueKind::Object, ValueKind::List,   ValueKind::Record};
    return kinds[data.index()];
}

const Value* Value::Find(std::string_view name) const
{
    if (const Record* record = std::get_if<Record>(&data)) {
        for (const Entry& entry : *record) {
            if (entry.name == name)
                return &entry.value;
        }
    }
    return nullptr;
}

float PlainArguments::Coordinate(int position, int index, const char* name)
{
    bool isList = Kind(position) == ValueKind::List;
    // A list is entered by number, anything else by name. With ValueArguments an absent coordinate
    // opens as nil and reads as 0, so [1, 2] asked for four gives (1, 2, 0, 0).
    float coordinate = static_cast<float>(Number(isList ? Enter(position, index) : Enter(position, name)));
    Leave();
    return coordinate;
}

Vector4 PlainArguments::Vector(int position, int size)
{
    return {Coordinate(position, 1, "x"), Coordinate(position, 2, "y"), size > 2 ? Coordinate(position, 3, "z") : 0,
            size > 3 ? Coordinate(position, 4, "w") : 0};
}

Rect PlainArguments::Rectangle(int position)
{
    return {Coordinate(position, 1, "x"), Coordinate(position, 2, "y"), Coordinate(position, 3, "width"),
            Coordinate(position, 4, "height")};
}

std::string PlainArguments::MissingText(int position, const ClassInfo& wanted)
{
    return "a " + wanted.Name() + " is missing as argument " + std::to_string(position);
}

const ObjectRef* PlainArguments::MakeValue(int position, const ClassInfo& wanted)
{
    std::shared_ptr<void> made = wanted.Held() == Ownership::Value ? wanted.NewShared() : nullptr;
    if (!made)
        throw std::invalid_argument("a " + wanted.Name() + " was expected, a plain value came");
    if (int length = Length(position)) {
        int next = 0;
        wanted.ForEachField([&](const ClassInfo& type, const Field& field) {
            // Once the list is used up, the remaining calls do nothing and those fields keep what
            // the new object had: three elements for a class of four fields leave the fourth
            // alone.
            if (next == length)
                return;
            SetField(type, field, made.get(), *this, Enter(position, ++next));
            Leave();
        });
    } else {
        SetFields(wanted, made.get(), *this, position);
    }
    wanted.AfterLoad(made.get());
    return Keep(ObjectRef::Shared(wanted, std::move(made)));
}

const ObjectRef* PlainArguments::Keep(ObjectRef object)
{
    // Each reference gets its own allocation, so pointers handed out earlier stay valid when the
    // vector grows.
    return m_kept.emplace_back(std::make_unique<ObjectRef>(std::move(object))).get();
}

// Turns a position into a value. With an object and one value, position 2 is that value and 3 the
// first opened one: 3 - 2 = 1, less the one value, is index 0 of m_opened. Position 1 then reads
// as nil, as does anything past the end.
const Value& ValueArguments::At(int position) const
{
    if (position < m_first)
        return nil;
    std::size_t index = static_cast<std::size_t>(position - m_first);
    if (index < m_values.size())
        return m_values[index];
    index -= m_values.size();
    return index < m_opened.size() && m_opened[index] ? *m_opened[index] : nil;
}

ValueKind ValueArguments::Kind(int position)
{
    // An opened position that found nothing is Nil, since it has a place; positions past the last
    // opened one are Missing.
    int end = m_first + static_cast<int>(m_values.size() + m_opened.size());
    return position < end ? At(position).Kind() : ValueKind::Missing;
}

double ValueArguments::Number(int position)
{
    const Value& value = At(position);
    if (const double* number = std::get_if<double>(&value.data))
        return *number;
    // from_chars ignores the locale and reads as far as the text is a number: "12px" gives 12,
    // while "abc" leaves the 0.
    double number = 0;
    if (const std::string* text = std::get_if<std::string>(&value.data))
        std::from_chars(text->data(), text->data() + text->size(), number);
    return number;
}

bool ValueArguments::Flag(int position)
{
    const Value& value = At(position);
    const bool* flag = std::get_if<bool>(&value.data);
    // What is no flag counts as true unless it is nil, the number 0 and an empty text included.
    return flag ? *flag : !value.IsNil();
}

std::optional<std::string_view> ValueArguments::Text(int position)
{
    const std::string* text = std::get_if<std::string>(&At(position).data);
    return text ? std::optional<std::string_view>(*text) : std::nullopt;
}

Vector4 ValueArguments::Vector(int position, int size)
{
    const auto* vector = std::get_if<Value::Components>(&At(position).data);
    return vector ? vector->value : PlainArguments::Vector(position, size);
}

Rect ValueArguments::Rectangle(int position)
{
    const auto* rect = std::get_if<Rect>(&At(position).data);
    return rect ? *rect : PlainArguments::Rectangle(position);
}

const ObjectRef* ValueArguments::Find(int position)
{
    const ObjectRef* object = std::get_if<ObjectRef>(&At(position).data);
    return object && object->Class() ? object : nullptr;
}

const ObjectRef* ValueArguments::Object(int position, const ClassInfo& wanted)
{
    const Value& value = At(position);
    // Nil and a reference without a class come back as null; a value that is no object is built
    // into one; an object that cannot serve as the wanted class raises.
    if (value.IsNil())
        return nullptr;
    const ObjectRef* object = std::get_if<ObjectRef>(&value.data);
    if (!object)
        return MakeValue(position, wanted);
    if (!object->Class())
        return nullptr;
    if (const ObjectRef* serving = object->Serving(wanted))
        return serving;
    throw std::invalid_argument("a " + wanted.Name() + " was expected, a " + object->Class()->Name() + " came");
}

int ValueArguments::Length(int position)
{
    const auto* list = std::get_if<Value::List>(&At(position).data);
    return list ? static_cast<int>(list->size()) : 0;
}

int ValueArguments::Open(const Value* value)
{
    m_opened.push_back(value);
    // Computed after the push, so it names the new entry: first position 2, one value and one
    // opened give 2 - 1 + 2 = 3. A null is pushed as well, so that Leave has something to pop.
    return m_first - 1 + static_cast<int>(m_values.size() + m_opened.size());
}

int ValueArguments::Enter(int position, int index)
{
    // Indices start at 1. An index of 0 wraps to the largest size and fails the range checks
    // below, so it opens nil.
    std::size_t place = static_cast<std::size_t>(index) - 1;
    const Value& value = At(position);
    if (const auto* list = std::get_if<Value::List>(&value.data))
        return Open(place < list->size() ? &(*list)[place] : nullptr);
    const auto* record = std::get_if<Value::Record>(&value.data);
    return Open(record && place < record->size() ? &(*record)[place].value : nullptr);
}

int ValueArguments::Enter(int position, const char* name)
{
    return Open(At(position).Find(name));
}

std::string_view ValueArguments::FieldName(int position, int index)
{
    const auto* record = std::get_if<Value::Record>(&At(position).data);
    std::size_t place = static_cast<std::size_t>(index) - 1;
    return record && place < record->size() ? std::string_view((*record)[place].name) : std::string_view();
}

void ValueResults::Open(int expectedSize)
{
    Value::List list;
    list.reserve(static_cast<std::size_t>(expectedSize));
    m_values.emplace_back(std::move(list));
}

void ValueResults::Put(int index)
{
    Value value = std::move(m_values.back());
    m_values.pop_back();
    auto& list = std::get<Value::List>(m_values.back().data);
    // Grows but does not shrink: putting index 3 into an empty list makes three elements, the
    // first two nil.
    list.resize(std::max(list.size(), static_cast<std::size_t>(index)));
    list[static_cast<std::size_t>(index) - 1] = std::move(value);
}

void ValueResults::Put(const char* name)
{
    Value value = std::move(m_values.back());
    m_values.pop_back();
    Value& container = m_values.back();
    // Open starts with a list whatever is coming, and the first name turns it into a record. A
    // container that receives nothing therefore stays an empty list.
    if (container.Kind() == ValueKind::List)
        container = Value::Record();
    std::get<Value::Record>(container.data).push_back({name, std::move(value)});
}

Value Marshal<Value>::Read(Arguments& in, int position)
{
    switch (in.Kind(position)) {
    case ValueKind::Missing:
    case ValueKind::Nil:
        return {};
    case ValueKind::Flag:
        return in.Flag(position);
    case ValueKind::Number:
        return in.Number(position);
    case ValueKind::Text:
        return std::string(*in.Text(position));
    case ValueKind::Vector:
    case ValueKind::List:
    case ValueKind::Record:
        if (in.Length(position) > 0) {
            ListDepth deeper;
            return Marshal<Value::List>::Read(in, position);
        }
        return Value::Components{in.Vector(position, 4), 4};
    case ValueKind::Object:
        return Marshal<ObjectRef>::Read(in, position);
    default:
        throw std::invalid_argument("no plain value can hold argument " + std::to_string(position));
    }
}

void Marshal<Value>::Push(Results& out, const Value& value)
{
    if (auto* flag = std::get_if<bool>(&value.data)) {
        out.Flag(*flag);
    } else if (auto* number = std::get_if<double>(&value.data)) {
        out.Number(*number);
    } else if (auto* text = std::get_if<std::string>(&value.data)) {
        out.Text(*text);
    } else if (auto* vector = std::get_if<Value::Components>(&value.data)) {
        out.Vector(vector->value, vector->size);
    } else if (auto* rect = std::get_if<Rect>(&value.data)) {
        out.Rectangle(*rect);
    } else if (auto* object = std::get_if<ObjectRef>(&value.data)) {
        Marshal<ObjectRef>::Push(out, *object);
    } else if (auto* list = std::get_if<Value::List>(&value.data)) {
        Marshal<Value::List>::Push(out, *list);
    } else if (auto* record = std::get_if<Value::Record>(&value.data)) {
        out.Open(static_cast<int>(record->size()));
        for (const Value::Entry& entry : *record) {
            Push(out, entry.value);
            out.Put(entry.name.c_str());
        }
        out.Close();
    } else {
        out.Nil();
    }
}

Value GetField(const ClassInfo& type, const Field& field, void* object)
{
    const Member& getter = type.Members()[field.getter];
    ValueArguments in(getter.self == Self::None ? nullptr : object, {});
    ValueResults out;
    getter.call(getter, in, out);
    return out.Take();
}

void SetField(const ClassInfo& type, const Field& field, void* object, const Value& value)
{
    ValueArguments in(nullptr, {&value, 1});
    SetField(type, field, object, in, 1);
}

void SetField(const ClassInfo& type, const Field& field, void* object, Arguments& in, int position)
{
    const Member& setter = type.Members()[field.setter];
    // The relay shows the one value at positions 1 and 2 alike, so the setter finds it whether or
    // not an object comes first.
    RelayArguments argument(in, position, setter.self == Self::None ? nullptr : object);
    ValueResults out;
    setter.call(setter, argument, out);
}

std::string SetFields(const ClassInfo& type, void* object, Arguments& in, int position)
{
    std::string unknown;
    auto report = [&](std::string_view name) { unknown.append(unknown.empty() ? "" : ", ").append(name); };
    for (int i = 1;; ++i) {
        std::string_view name = in.FieldName(position, i);
        if (name.empty())
            return unknown;
        // The field's setter is an index into the members of owner, so owner and not type has to
        // go along with it.
        auto [owner, field] = type.FindField(name);
        // Without an object, a field whose setter needs one is reported like an unknown name.
        if (field && (object || owner->Members()[field->setter].self == Self::None)) {
            const int value = in.Enter(position, i);
            // A value of the wrong kind is still handed to the setter and reported afterwards.
            const bool isOfThatKind = Suits(field->kind, in.Kind(value));
            SetField(*owner, *field, object, in, value);
            in.Leave();
            if (!isOfThatKind)
                report(std::string(name) + " of that kind");
        } else {
            report(name);
        }
    }
}

std::string SetFields(const ClassInfo& type, void* object, const Value& record)
{
    ValueArguments in(nullptr, {&record, 1});
    return SetFields(type, object, in, 1);
}

bool CallMethodByName(const ClassInfo& type, void* object, std::string_view name, std::span<const Value> values,
                      Value* result)
{
    const Member* member = type.FindMember(name);
    // Members that work without an object are refused, even if the name matches.
    if (!member || member->self == Self::None)
        return false;
    ValueArguments in(object, values);
    ValueResults out;
    member->call(*member, in, out);
    if (result)
        *result = out.Take();
    return true;
}

}   // namespace engine
