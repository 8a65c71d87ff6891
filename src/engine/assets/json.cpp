/*
 * Turns JSON text into a Value tree and back, and does the same for records through their class
 * descriptions. Reading is event-driven: the parser calls ValueBuilder for each token, which keeps
 * a stack of open containers and hands a finished one to its parent. Writing goes the other way,
 * with JsonWriter walking a Value or a described record and appending to one string.
 * RecordFromJson joins both worlds by parsing first and then setting fields from the tree.
 */
#include "engine/assets/json.h"

#include "engine/assets/json_error.h"
#include "engine/core/classes/type_info.h"

#include <charconv>
#include <cmath>
#include <nlohmann/json.hpp>

namespace engine {

namespace {

/// Builds values while the text is being read.
class ValueBuilder final : public nlohmann::json_sax<nlohmann::json>
{
public:
    explicit ValueBuilder(LongNumbers longNumbers) : m_longNumbers(longNumbers) {}

    Value Take() { return std::move(m_result); }

    bool null() override { return Add({}); }
    bool boolean(bool value) override { return Add(value); }
    bool number_integer(number_integer_t value) override { return AddWhole(value); }
    bool number_unsigned(number_unsigned_t value) override { return AddWhole(value); }
    bool number_float(number_float_t value, const string_t& text) override
    {
        // A whole number of more than 64 bits comes here, too.
        const bool isWhole = text.find_first_not_of("-0123456789") == std::string::npos;
        // The text decides, not the value: 123456789012345678901 can be kept as text with all its
        // digits, while 1e20 has an "e" and stays a number.
        return isWhole && m_longNumbers == LongNumbers::AsTexts ? Add(text) : Add(value);
    }
    bool string(string_t& value) override { return Add(std::move(value)); }
    bool binary(binary_t&) override { return false; }
    bool start_object(std::size_t) override { return Open(Value::Record()); }
    bool start_array(std::size_t) override { return Open(Value::List()); }
    bool key(string_t& name) override
    {
        // The name waits in the innermost open object's slot until its value is complete;
        // containers opened meanwhile use slots of their own.
        m_names.back() = std::move(name);
        return true;
    }
    bool end_object() override { return Close(); }
    bool end_array() override { return Close(); }
    bool parse_error(std::size_t position, const std::string&, const nlohmann::json::exception& error) override
    {
        // "[json.exception.parse_error.101] parse error at line 1, column 2: ..."
        std::string_view text = error.what();
        // Cuts off the library's bracketed prefix. Throwing here, instead of returning false, is
        // what lets ParseJson ignore the parser's result.
        throw JsonError("JSON: " + std::string(text.substr(text.find("] ") + 2)), position);
    }

private:
    bool Open(Value container)
    {
        // Bounds the nesting, and with it the recursion of whoever walks the tree later: the 200th
        // container still opens, the next one throws.
        if (m_open.size() == 200)
            throw std::invalid_argument("JSON: more than 200 lists and objects inside each other");
        m_open.push_back(std::move(container));
        // Lists get an unused name as well, so that both stacks stay equally long and Close can
        // pop them together.
        m_names.emplace_back();
        return true;
    }
    bool Close()
    {
        // The container must leave the stack before Add runs, or it would be added to itself. For
        // {"a":[1]}, closing the list uncovers the record and its waiting name "a", under which
        // Add stores the list.
        Value closed = std::move(m_open.back());
        m_open.pop_back();
        m_names.pop_back();
        return Add(std::move(closed));
    }
    template <std::integral T>
    bool AddWhole(T value)
    {
        const auto number = static_cast<double>(value);
        // The limit lies below 2^53, up to which a double holds all whole numbers: 999999999999999
        // stays a number, 1000000000000000 becomes text. The digits come from the integer, not
        // from the rounded double.
        const bool isLong = m_longNumbers == LongNumbers::AsTexts && std::abs(number) >= 1e15;
        return isLong ? Add(std::to_string(value)) : Add(number);
    }
    bool Add(Value value)
    {
        // With nothing open this is the outermost value, and so the result.
        if (m_open.empty())
            m_result = std::move(value);
        else if (auto* list = std::get_if<Value::List>(&m_open.back().data))
            list->push_back(std::move(value));
        else
            std::get<Value::Record>(m_open.back().data).push_back({std::move(m_names.back()), std::move(value)});
        return true;
    }

    LongNumbers m_longNumbers;
    Value m_result;
    std::vector<Value> m_open;
    std::vector<std::string> m_names;   // of the field that is being read in each open object
};

// Appends to a single text that Take moves out at the end, so a writer serves for one document.
class JsonWriter
{
public:
    std::string Take() { return std::move(m_text); }

    void Write(const Value& value)
    {
        std::visit([this](const auto& content) { Write(content); }, value.data);
    }

    void WriteRecord(const ClassInfo& type, void* record)
    {
        // Must come before the fields are read, so that they show what the hook has prepared.
        type.BeforeStore(record);
        // Doubles as a flag: it turns into a comma at the first field, so a brace left at the end
        // means that there were none and "{}" is still to be written.
        char separator = '{';
        type.ForEachField([&](const ClassInfo& owner, const Field& field) {
            Name(std::exchange(separator, ','), field.name);
            // For a list the type of its elements counts, as those are the numbers that get
            // written.
            const TypeInfo* number = field.type && field.type->element ? field.type->element : field.type;
            m_areFloats = number && number->kind == TypeKind::Float && number->size == sizeof(float);
            Write(GetField(owner, field, record));
            m_areFloats = false;
        });
        m_text += separator == '{' ? "{}" : "}";
    }

private:
    void Write(std::monostate) { m_text += "null"; }
    void Write(bool flag) { m_text += flag ? "true" : "false"; }
    // A float field of 0.1 arrives as the double 0.10000000149011612; narrowed again, it is
    // written as 0.1.
    void Write(double number) { m_areFloats ? Number(static_cast<float>(number)) : Number(number); }
    void Write(const std::string& text)
    {
        // Lets the library quote and escape. Bytes that aren't valid UTF-8 become replacement
        // characters, where the default would throw.
        m_text += nlohmann::json(text).dump(-1, ' ', false, nlohmann::json::error_handler_t::replace);
    }
    // Reads onwards from x, so the components must lie next to each other in memory, in the order
    // of the names.
    void Write(const Value::Components& vector) { Numbers({"x", "y", "z", "w"}, &vector.value.x, vector.size); }
    void Write(const Rect& rect) { Numbers({"x", "y", "width", "height"}, &rect.x, 4); }
    void Write(const ObjectRef& object)
    {
        // Relies on the order of the Ownership values: from Shared upwards the content is written
        // in place, below it null.
        bool isRecord = object && object.Class()->Held() >= Ownership::Shared;
        isRecord ? WriteRecord(*object.Class(), object.Get()) : Write(std::monostate());
    }
    void Write(const Value::List& list)
    {
        char separator = '[';
        for (const Value& element : list) {
            m_text += std::exchange(separator, ',');
            Write(element);
        }
        m_text += separator == '[' ? "[]" : "]";
    }
    void Write(const Value::Record& record)
    {
        char separator = '{';
        for (const Value::Entry& entry : record) {
            Name(std::exchange(separator, ','), entry.name);
            Write(entry.value);
        }
        m_text += separator == '{' ? "{}" : "}";
    }

    void Name(char separator, const std::string& name)
    {
        m_text += separator;
        Write(name);
        m_text += ':';
    }

    void Numbers(std::array<std::string, 4> names, const float* numbers, int count)
    {
        for (std::size_t i = 0; i < static_cast<std::size_t>(count); ++i) {
            Name(i == 0 ? '{' : ',', names[i]);
            Number(numbers[i]);
        }
        m_text += '}';
    }

    template <class T>
    void Number(T number)
    {
        // JSON has no notation for infinity or NaN. The cast to an integer below needs a finite
        // number, too.
        if (!std::isfinite(number))
            return Write(std::monostate());
        char text[32];
        char* const end = text + sizeof(text);
        // Ids and other whole numbers in all their digits: not every reader takes 3e+07 for one.
        const bool isWhole = std::trunc(number) == number && std::abs(number) < 1e15f;
        const std::to_chars_result written =
            isWhole ? std::to_chars(text, end, static_cast<std::int64_t>(number)) : std::to_chars(text, end, number);
        m_text.append(text, written.ptr);
    }

    std::string m_text;
    // Whether the present field holds floats, also in a list. The shortest text that gives the same float is longer for
    // the double that crossed over.
    bool m_areFloats = false;
};

}   // namespace

Value ParseJson(std::string_view text, LongNumbers longNumbers)
{
    ValueBuilder builder(longNumbers);
    nlohmann::json::sax_parse(text, &builder);
    return builder.Take();
}

std::string WriteJson(const Value& value)
{
    JsonWriter writer;
    writer.Write(value);
    return writer.Take();
}

std::string RecordToJson(const ClassInfo& type, void* record)
{
    JsonWriter writer;
    writer.WriteRecord(type, record);
    return writer.Take();
}

void RecordFromJson(const ClassInfo& type, void* record, std::string_view text)
{
    // Parsed as a whole before the record is touched, so malformed text leaves the record
    // unchanged.
    Value fields = ParseJson(text);
    if (fields.Kind() != ValueKind::Record)
        throw std::invalid_argument("JSON: an object with the fields of a " + type.Name() + " was expected");
    SetFields(type, record, fields);
    // Not reached when setting a field throws; the hook then doesn't run on a partly filled
    // record.
    type.AfterLoad(record);
}

}   // namespace engine
