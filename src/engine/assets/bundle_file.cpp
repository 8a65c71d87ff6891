/*
 * Opens bundle files and gives access to the values in them without unpacking them first.
 * ByteReader cuts views off the front of some bytes; BundleFile uses it while opening to turn the
 * directory into names and entries, and later hands out the bytes of one entry at a time.
 * StoredValues walks such bytes as a stack of opened values: entering pushes one, leaving pops it.
 * Views point into the bytes that were read, so these must be kept as long as the views are used.
 */
#include "engine/assets/bundle_file.h"

#include "engine/core/log.h"

#include <cerrno>
#include <cstring>
#include <fcntl.h>
#include <stdexcept>
#include <sys/stat.h>
#include <unistd.h>

namespace engine {

namespace {

Descriptor OpenToRead(const std::string& path)
{
    return Descriptor(open(path.c_str(), O_RDONLY | O_CLOEXEC));
}

}   // namespace

std::string_view ByteReader::Take(std::uint64_t size)
{
    if (size > m_left.size())
        throw std::runtime_error("damaged: " + std::to_string(size) + " bytes expected, " +
                                 std::to_string(m_left.size()) + " are left");
    std::string_view taken = m_left.substr(0, size);
    m_left.remove_prefix(size);
    return taken;
}

// Each byte adds seven bits, the lowest first: AC 02 gives 44, then 2 << 7 = 256, together 300. At
// most ten bytes are read, as an eleventh would shift past 64 bits.
std::uint64_t ByteReader::Count()
{
    std::uint64_t count = 0;
    for (int shift = 0; shift < 64; shift += 7) {
        auto group = Number<std::uint8_t>();
        count |= static_cast<std::uint64_t>(group & 0x7f) << shift;
        if (group < 0x80)
            return count;
    }
    throw std::runtime_error("damaged: a count has no end");
}

std::string_view ByteReader::Text()
{
    return Take(Count());
}

BundleFile::Data BundleFile::Data::Of(std::string bytes)
{
    // The view is taken from the string in its final place. A short string can keep its characters
    // inside the object, so a view made before the move would point at the wrong one.
    auto owner = std::make_shared<std::string>(std::move(bytes));
    return {owner, *owner};
}

std::shared_ptr<const BundleFile> BundleFile::InMemory(Data data)
{
    auto bundle = std::make_shared<BundleFile>();
    // Read checks ranges against the size and takes an owner as the sign that the bundle lies in
    // memory, so both are set before the directory is read.
    bundle->m_size = data.bytes.size();
    bundle->m_memory = std::move(data);
    bundle->ReadDirectory();
    return bundle;
}

std::shared_ptr<const BundleFile> BundleFile::OnDisk(const std::string& path, Access access)
{
    auto bundle = std::make_shared<BundleFile>();
    bundle->m_diskPath = path;
    bundle->m_file = OpenToRead(path);
    struct stat status;
    // The size comes from the open descriptor, so it belongs to the very file whose directory is
    // read next.
    if (!bundle->m_file || fstat(bundle->m_file.Get(), &status) != 0 || !S_ISREG(status.st_mode))
        throw std::runtime_error("there is no such file");
    bundle->m_size = static_cast<std::uint64_t>(status.st_size);
    bundle->ReadDirectory();
    if (access == Access::OpenForEachRead)
        bundle->m_file = Descriptor();
    return bundle;
}

BundleFile::Data BundleFile::Read(std::uint64_t offset, std::uint64_t size) const
{
    // Subtracting instead of adding keeps a huge size from wrapping round; the first test makes
    // sure that the difference isn't negative.
    if (offset > m_size || size > m_size - offset)
        throw std::runtime_error("damaged: " + std::to_string(size) + " bytes expected at " + std::to_string(offset) +
                                 ", the file has " + std::to_string(m_size));
    if (m_memory.owner)
        return {m_memory.owner, m_memory.bytes.substr(offset, size)};

    const Descriptor reopened = m_file ? Descriptor() : OpenToRead(m_diskPath);
    const int file = (m_file ? m_file : reopened).Get();
    auto read = std::make_shared<std::string>(size, '\0');
    // pread leaves the descriptor's position alone, so threads can share one. It may give fewer
    // bytes than asked for: after 6 of 10, the next round asks for 4 at offset + 6. Zero means the
    // end of the file, and going on would loop forever.
    for (std::size_t done = 0; done < size;) {
        ssize_t got = pread(file, read->data() + done, size - done, static_cast<off_t>(offset + done));
        if (got < 0 && errno == EINTR)
            continue;
        if (got <= 0)
            throw std::runtime_error("the file can't be read at " + std::to_string(offset + done));
        done += static_cast<std::size_t>(got);
    }
    return {read, *read};
}

void BundleFile::ReadDirectory()
{
    Data header = Read(0, BundleHeaderSize);
    ByteReader in(header.bytes);
    if (in.Take(BundleMark.size()) != BundleMark)
        throw std::runtime_error("no bundle of format 1");
    auto directorySize = in.Number<std::uint32_t>();

    Data directory = Read(BundleHeaderSize, directorySize);
    in = ByteReader(directory.bytes);
    m_path = in.Text();
    for (std::uint64_t names = in.Count(); names > 0; --names)
        m_names.emplace_back(in.Text());
    std::uint64_t offset = BundleHeaderSize + directorySize;
    for (std::uint64_t assets = in.Count(); assets > 0; --assets) {
        Entry& entry = m_entries.emplace_back();
        entry.name = in.Text();
        entry.className = in.Count();
        entry.offset = offset;
        entry.size = in.Count();
        // `offset` is at most `m_size` here, at first by the read of the directory and then by
        // this test, so the difference can't wrap. With a directory of 100 bytes the first value
        // begins at 112; if it has 20 bytes, the next begins at 132.
        if (entry.className >= m_names.size() || entry.size > m_size - offset)
            throw std::runtime_error("damaged: the directory is wrong about " + entry.name);
        offset += entry.size;
    }
}

StoredValues::StoredValues(std::string_view value, const std::vector<std::string>& names, const Finder& find)
    : m_names(names), m_find(find)
{
    ByteReader in(value);
    Open(Read(in));
}

// Moves the reader past the whole value, which Place relies on to skip elements. A list or record
// is taken as one block, its elements still undecoded.
StoredValues::Value StoredValues::Read(ByteReader& in)
{
    Value value;
    value.kind = in.Number<StoredKind>();
    switch (value.kind) {
    case StoredKind::Nothing:
    case StoredKind::False:
        break;
    case StoredKind::True:
        value.number = 1;
        break;
    case StoredKind::Whole: {
        std::uint64_t folded = in.Count();
        // The lowest bit becomes a mask of all ones or all zeros: 3 gives 1 ^ -1 = -2, and 4 gives
        // 2 ^ 0 = 2.
        value.number = static_cast<double>(static_cast<std::int64_t>(folded >> 1 ^ (~(folded & 1) + 1)));
        break;
    }
    case StoredKind::Float:
        value.number = in.Number<float>();
        break;
    case StoredKind::Double:
        value.number = in.Number<double>();
        break;
    case StoredKind::Text:
        value.data = in.Take(in.Count());
        value.count = value.data.size();
        break;
    case StoredKind::Reference:
        value.data = in.Take(in.Count());
        value.asset = in.Text();
        break;
    case StoredKind::List:
    case StoredKind::Record: {
        ByteReader inside(in.Take(in.Count()));
        value.count = inside.Count();
        value.data = value.place = inside.Left();
        if (value.count > value.data.size())
            throw std::runtime_error("damaged: a list or record is longer than its bytes");
        break;
    }
    case StoredKind::WholeNumbers:
    case StoredKind::Numbers:
        value.size = in.Count();
        value.count = in.Count();
        // Dividing avoids a product that could wrap, and zero is refused before the division. Take
        // then checks that there are four bytes for each number.
        if (value.size == 0 || value.size > in.Left().size() || value.count > in.Left().size() / value.size)
            throw std::runtime_error("damaged: a list of numbers is longer than its bytes");
        value.data = in.Take(value.size * value.count * sizeof(float));
        break;
    default:
        throw std::runtime_error("damaged: there is no value of kind " + std::to_string(static_cast<int>(value.kind)));
    }
    return value;
}

// Gives the position of the new value, counted from 1. The push may move the values opened before,
// so a reference from At must not be used after it.
int StoredValues::Open(const Value& value)
{
    m_opened.push_back(value);
    return static_cast<int>(m_opened.size());
}

// The container remembers where the last lookup ended. From element 5, a lookup of 7 passes over 5
// and 6 only, while one of 2 starts again from the front.
ByteReader StoredValues::Place(Value& container, std::size_t index)
{
    if (index < container.index) {
        container.index = 0;
        container.place = container.data;
    }
    ByteReader in(container.place);
    for (; container.index < index; ++container.index) {
        if (container.kind == StoredKind::Record)
            in.Count();
        Read(in);
    }
    container.place = in.Left();
    return in;
}

const std::string& StoredValues::ReadName(ByteReader& in) const
{
    std::uint64_t name = in.Count();
    if (name >= m_names.size())
        throw std::runtime_error("damaged: there is no name " + std::to_string(name));
    return m_names[name];
}

ValueKind StoredValues::Kind(int position)
{
    static constexpr ValueKind kinds[] = {ValueKind::Nil,    ValueKind::Flag,   ValueKind::Flag, ValueKind::Number,
                                          ValueKind::Number, ValueKind::Number, ValueKind::Text, ValueKind::Object,
                                          ValueKind::List,   ValueKind::Record, ValueKind::List, ValueKind::List};
    return kinds[static_cast<std::size_t>(At(position).kind)];
}

std::optional<std::string_view> StoredValues::Text(int position)
{
    const Value& value = At(position);
    return value.kind == StoredKind::Text ? std::optional(value.data) : std::nullopt;
}

Vector4 StoredValues::Vector(int position, int size)
{
    const Value& value = At(position);
    // Up to four floats in one row are copied as they lie, whatever `size` says. A row of a list
    // of vectors comes here too, as Enter opens it with a `size` of 1.
    if (value.kind != StoredKind::Numbers || value.size > 1 || value.count > 4)
        return PlainArguments::Vector(position, size);
    Vector4 vector;
    std::memcpy(&vector, value.data.data(), value.data.size());
    return vector;
}

const ObjectRef* StoredValues::Find(int position)
{
    return At(position).kind == StoredKind::Reference ? Object(position, AnyClass()) : nullptr;
}

// A wrong class is logged and gives null, as do an empty value and a reference that leads nowhere.
// A text raises instead.
const ObjectRef* StoredValues::Object(int position, const ClassInfo& wanted)
{
    const Value& value = At(position);
    switch (value.kind) {
    case StoredKind::Nothing:
        return nullptr;
    case StoredKind::Reference: {
        AssetRef<Asset> asset = m_find(value.data, value.asset);
        if (!asset)
            return nullptr;
        const ObjectRef* serving = Keep(ObjectRef::Counted(asset))->Serving(wanted);
        if (!serving) {
            Log::Error("a " + wanted.Name() + " was expected, the asset " + asset->Name() + " is a " +
                       asset->Class().Name());
        }
        return serving;
    }
    case StoredKind::Text:
        throw std::invalid_argument("a " + wanted.Name() + " was expected, a text came");
    default:
        return MakeValue(position, wanted);
    }
}

int StoredValues::Length(int position)
{
    const Value& value = At(position);
    return value.kind == StoredKind::Record ? 0 : static_cast<int>(value.count);
}

std::string_view StoredValues::Packed(int position, NumberType type, int size)
{
    const Value& value = At(position);
    StoredKind wanted = type == NumberType::Byte      ? StoredKind::Text
                        : type == NumberType::Integer ? StoredKind::WholeNumbers
                                                      : StoredKind::Numbers;
    // The bytes are not converted, so whole numbers don't pass for floating ones, nor rows of 3
    // for rows of 4.
    bool isPacked = value.kind == wanted && value.size == static_cast<std::size_t>(size);
    return isPacked ? value.data : std::string_view();
}

int StoredValues::Enter(int position, int index)
{
    Value& container = At(position);
    // Index 0 wraps round to the highest number and so counts as beyond the end. An empty value is
    // opened then, so that one Leave still fits each Enter.
    std::size_t place = static_cast<std::size_t>(index) - 1;
    if (place >= container.count)
        return Open({});

    Value value;
    if (container.kind == StoredKind::List || container.kind == StoredKind::Record) {
        ByteReader in = Place(container, place);
        if (container.kind == StoredKind::Record)
            in.Count();
        value = Read(in);
    } else if (container.size > 1) {
        // One row becomes a flat list: with 3 numbers in each, place 1 is the bytes 12 to 23.
        value.kind = container.kind;
        value.count = container.size;
        value.data = container.data.substr(place * container.size * sizeof(float), container.size * sizeof(float));
    } else {
        value.kind = StoredKind::Double;
        ByteReader in(container.data.substr(container.kind == StoredKind::Text ? place : place * sizeof(float)));
        value.number = container.kind == StoredKind::Text           ? in.Number<std::uint8_t>()
                       : container.kind == StoredKind::WholeNumbers ? in.Number<std::int32_t>()
                                                                    : in.Number<float>();
    }
    return Open(value);
}

int StoredValues::Enter(int position, const char* name)
{
    // FieldName leaves the lookup at field i, so Enter finds it without passing over the earlier
    // ones again. Beyond the last field, or when the value is no record, the name is empty, which
    // ends the search with an empty value.
    for (int i = 1;; ++i) {
        std::string_view field = FieldName(position, i);
        if (field == name)
            return Enter(position, i);
        if (field.empty())
            return Open({});
    }
}

std::string_view StoredValues::FieldName(int position, int index)
{
    Value& record = At(position);
    std::size_t place = static_cast<std::size_t>(index) - 1;
    if (record.kind != StoredKind::Record || place >= record.count)
        return {};
    ByteReader in = Place(record, place);
    // `in` is a copy, so the record's own place stays before the name and Enter can still pass
    // over it.
    return ReadName(in);
}

}   // namespace engine
