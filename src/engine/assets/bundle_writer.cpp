/*
 * Turns plain assets into the bytes of one bundle file. ValueWriter encodes the fields of each
 * asset into a common buffer and, while doing so, collects the names of fields and classes in a
 * list that all assets share. The directory holds that list ahead of the entries, so it can be put
 * together only after the last value is written; until then the entries wait in a buffer of their
 * own.
 */
#include "engine/assets/bundle_writer.h"

#include "engine/assets/bundle_file.h"

#include <algorithm>
#include <cmath>
#include <cstring>
#include <limits>

namespace engine {

namespace {

class ByteWriter
{
public:
    const std::string& Bytes() const { return m_bytes; }

    void Raw(std::string_view bytes) { m_bytes += bytes; }
    template <class T>
    void Number(T number)
    {
        Raw({reinterpret_cast<const char*>(&number), sizeof(number)});
    }
    // The cast drops the bits above the lowest eight: 300 gives AC, then 300 >> 7 = 2 gives 02.
    void Count(std::uint64_t count)
    {
        for (; count >= 0x80; count >>= 7)
            Number(static_cast<std::uint8_t>(count | 0x80));
        Number(static_cast<std::uint8_t>(count));
    }
    void Text(std::string_view text)
    {
        Count(text.size());
        Raw(text);
    }

private:
    std::string m_bytes;
};

bool IsWhole(double number, double limit)
{
    return std::trunc(number) == number && std::abs(number) < limit;
}

class ValueWriter
{
public:
    const std::vector<std::string>& Names() const { return m_names; }

    std::size_t Name(const std::string& name)
    {
        // Names are only added at the end, so places already written into values stay right.
        // insert gives a new iterator because growing the list makes the old one invalid.
        auto known = std::find(m_names.begin(), m_names.end(), name);
        if (known == m_names.end())
            known = m_names.insert(known, name);
        return static_cast<std::size_t>(known - m_names.begin());
    }

    void Write(ByteWriter& out, const Value& value)
    {
        switch (value.Kind()) {
        case ValueKind::Nil:
            return out.Number(StoredKind::Nothing);
        case ValueKind::Flag:
            return out.Number(std::get<bool>(value.data) ? StoredKind::True : StoredKind::False);
        case ValueKind::Number:
            return WriteNumber(out, std::get<double>(value.data));
        case ValueKind::Text:
            out.Number(StoredKind::Text);
            return out.Text(std::get<std::string>(value.data));
        case ValueKind::List:
            return WriteList(out, std::get<Value::List>(value.data));
        case ValueKind::Record:
            return WriteRecord(out, std::get<Value::Record>(value.data));
        default:
            throw std::invalid_argument("a bundle holds texts, numbers, flags, lists and records only");
        }
    }

    void WriteRecord(ByteWriter& out, const Value::Record& record)
    {
        // Just these two names in this order make a reference, and they don't enter the list of
        // names. Both values must be texts, or std::get raises.
        if (record.size() == 2 && record[0].name == "bundle" && record[1].name == "asset") {
            out.Number(StoredKind::Reference);
            out.Text(std::get<std::string>(record[0].value.data));
            out.Text(std::get<std::string>(record[1].value.data));
            return;
        }
        // The count of bytes goes before the contents and its own length varies, so the contents
        // are written apart first.
        ByteWriter inside;
        inside.Count(record.size());
        for (const Value::Entry& entry : record) {
            inside.Count(Name(entry.name));
            Write(inside, entry.value);
        }
        Contain(out, StoredKind::Record, inside);
    }

private:
    static void WriteNumber(ByteWriter& out, double number)
    {
        // Below 2^53 a double holds whole numbers exactly, so the cast loses nothing. The sign is
        // folded into the lowest bit: -2 gives -4 ^ -1 = 3, and 1 gives 2 ^ 0 = 2. Of the rest,
        // 0.5 fits 4 bytes exactly, while 0.1 needs 8.
        if (IsWhole(number, 0x1p53)) {
            auto whole = static_cast<std::int64_t>(number);
            out.Number(StoredKind::Whole);
            out.Count(static_cast<std::uint64_t>(whole) << 1 ^ static_cast<std::uint64_t>(whole >> 63));
        } else if (static_cast<float>(number) == number) {
            out.Number(StoredKind::Float);
            out.Number(static_cast<float>(number));
        } else {
            out.Number(StoredKind::Double);
            out.Number(number);
        }
    }

    /// The numbers of a list of numbers, or of a list of lists of `size` numbers; none when it is neither.
    static std::vector<double> Numbers(const Value::List& list, std::size_t& size)
    {
        // The first element sets `size`, and the others must match it; a bare number counts as a
        // row of one. An empty result can leave `size` set, so the caller has to look at the
        // numbers first.
        std::vector<double> numbers;
        for (const Value& element : list) {
            const auto* inner = std::get_if<Value::List>(&element.data);
            std::span<const Value> row = inner ? std::span(*inner) : std::span(&element, 1);
            if (&element == &list.front())
                size = row.size();
            // A list of one number is not a number.
            if (row.size() != size || (inner && size < 2))
                return {};
            for (const Value& value : row) {
                const auto* number = std::get_if<double>(&value.data);
                if (!number)
                    return {};
                numbers.push_back(*number);
            }
        }
        return numbers;
    }

    void WriteList(ByteWriter& out, const Value::List& list)
    {
        std::size_t size = 0;
        std::vector<double> numbers = Numbers(list, size);
        // Vectors are floating even where all their numbers happen to be whole.
        bool areWhole = size == 1 && std::ranges::all_of(numbers, [](double n) { return IsWhole(n, 0x1p31); });
        // Above 2^24 a float can't hold every whole number: 16777217 would become 16777216. So
        // {1.5, 16777217} is written as a plain list, whereas {1, 16777217} fits the list of whole
        // numbers.
        bool fitFloats =
            std::ranges::none_of(numbers, [](double n) { return std::abs(n) > 0x1p24 && IsWhole(n, 0x1p53); });

        // An empty list comes here as well, since there is no row to take a size from.
        if (numbers.empty() || !(areWhole || fitFloats)) {
            ByteWriter inside;
            inside.Count(list.size());
            for (const Value& element : list)
                Write(inside, element);
            return Contain(out, StoredKind::List, inside);
        }
        out.Number(areWhole ? StoredKind::WholeNumbers : StoredKind::Numbers);
        out.Count(size);
        out.Count(list.size());
        for (double number : numbers) {
            if (areWhole)
                out.Number(static_cast<std::int32_t>(number));
            else
                out.Number(static_cast<float>(number));
        }
    }

    static void Contain(ByteWriter& out, StoredKind kind, const ByteWriter& inside)
    {
        out.Number(kind);
        out.Count(inside.Bytes().size());
        out.Raw(inside.Bytes());
    }

    std::vector<std::string> m_names;
};

}   // namespace

std::string WriteBundle(std::string_view path, std::span<const PlainAsset> assets)
{
    ValueWriter values;
    ByteWriter data;
    ByteWriter entries;
    entries.Count(assets.size());
    for (const PlainAsset& asset : assets) {
        // Only the size of each value is stored. The reader adds the sizes up to find where a
        // value begins, so values and entries must be in the same order.
        std::size_t begin = data.Bytes().size();
        values.WriteRecord(data, asset.fields);
        entries.Text(asset.name);
        entries.Count(values.Name(asset.className));
        entries.Count(data.Bytes().size() - begin);
    }

    ByteWriter directory;
    directory.Text(path);
    directory.Count(values.Names().size());
    for (const std::string& name : values.Names())
        directory.Text(name);
    directory.Raw(entries.Bytes());

    ByteWriter file;
    file.Raw(BundleMark);
    // Exactly 4 bytes, which with the 8 of the mark make up the fixed header that the reader takes
    // first.
    file.Number(static_cast<std::uint32_t>(directory.Bytes().size()));
    file.Raw(directory.Bytes());
    file.Raw(data.Bytes());
    return file.Bytes();
}

}   // namespace engine
