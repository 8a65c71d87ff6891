#pragma once

#include "engine/core/classes/value.h"
#include "engine/files/descriptor.h"

#include <bit>
#include <cstdint>
#include <cstring>
#include <functional>
#include <memory>
#include <string>
#include <string_view>
#include <vector>

// The bundle file
// ===============
// A bundle holds assets by name, each as its class's name and the values of its described fields. All numbers are
// little-endian. Where this text says
//   count    it is a whole number from 0 up in groups of 7 bits, the lowest first; bytes that another follows have the
//            highest bit set;
//   text     it is a count of bytes and then these bytes, UTF-8 where they are words.
//
//     offset  size
//          0     7  "ASSETS" and a zero
//          7     1  the format, 1
//          8     4  size of the directory
//         12        the directory, then the assets' values, one after the other
//
// The directory:
//     text   the path of the bundle itself: by it other bundles refer to its assets
//     count  and so many texts: the names of classes and fields that the bundle uses. Elsewhere a name is a count, its
//            place in this list from 0
//     count  and so many assets in the bundle's own order, each:
//              text   its name
//              name   its class
//              count  bytes of its value, which begins where that of the asset before it ends
//
// An asset's value is the record of its fields. A value is a byte that tells its kind, then
//      0  nothing
//      1  false
//      2  true
//      3  whole number: a count; its lowest bit is the sign (0, -1, 1, -2, ... are 0, 1, 2, 3, ...)
//      4  number: 4 bytes, floating
//      5  number: 8 bytes, floating
//      6  text, or any bytes
//      7  reference to an asset: text, the bundle's path, "" for the same bundle; text, the asset's name
//      8  list: count of all bytes that follow it; count of the elements; the elements
//      9  record: count of all bytes that follow it; count of the fields; the fields: name, value
//     10  list of whole numbers: count n; count of the elements; n times as many numbers of 4 bytes. With n above 1
//         each element is a list of n numbers
//     11  list of numbers: the same with floating numbers of 4 bytes
//
// So whoever reads a list or record can pass over what he doesn't want, and long lists are copied as they lie.
//
// References are resolved when the object that has them is loaded, against the bundles that are open at that moment;
// built-in resources always count as open. One that leads nowhere stays empty.
namespace engine {

static_assert(std::endian::native == std::endian::little, "bundles are read as they lie");

enum class StoredKind : std::uint8_t
{
    Nothing = 0,
    False = 1,
    True = 2,
    Whole = 3,
    Float = 4,
    Double = 5,
    Text = 6,
    Reference = 7,
    List = 8,
    Record = 9,
    WholeNumbers = 10,
    Numbers = 11
};

inline constexpr std::string_view BundleMark("ASSETS\0\1", 8);
inline constexpr std::size_t BundleHeaderSize = 12;
/// Of the names of bundle files.
inline constexpr std::string_view BundleEnding = ".asset";

/// Reads bytes in order; raises before it would pass their end.
class ByteReader
{
public:
    explicit ByteReader(std::string_view bytes) : m_left(bytes) {}

    std::string_view Left() const { return m_left; }
    std::string_view Take(std::uint64_t size);
    std::uint64_t Count();
    std::string_view Text();
    template <class T>
    T Number()
    {
        T number;
        std::memcpy(&number, Take(sizeof(T)).data(), sizeof(T));
        return number;
    }

private:
    std::string_view m_left;
};

/// The open file of a bundle, in memory or on disk. Any number of threads may read at once.
class BundleFile
{
public:
    struct Entry
    {
        std::string name;
        std::size_t className = 0;   // in Names()
        std::uint64_t offset = 0;
        std::uint64_t size = 0;
    };

    /// Bytes, and what keeps them in memory.
    struct Data
    {
        static Data Of(std::string bytes);

        std::shared_ptr<const void> owner;
        std::string_view bytes;
    };

    /// A file that may be replaced or deleted meanwhile is kept open. One that never changes needs no descriptor between
    /// its reads, so there can be any number of those.
    enum class Access
    {
        KeepOpen,
        OpenForEachRead
    };

    /// Both raise when it is no whole bundle.
    static std::shared_ptr<const BundleFile> InMemory(Data data);
    /// A plain file, of which only the directory is read now.
    static std::shared_ptr<const BundleFile> OnDisk(const std::string& path, Access access);

    /// How references name this bundle.
    const std::string& Path() const { return m_path; }
    const std::vector<std::string>& Names() const { return m_names; }
    const std::vector<Entry>& Entries() const { return m_entries; }

    /// An asset's value.
    Data Read(const Entry& entry) const { return Read(entry.offset, entry.size); }

private:
    void ReadDirectory();
    Data Read(std::uint64_t offset, std::uint64_t size) const;

    Data m_memory;            // without an owner when the bundle stays on disk
    std::string m_diskPath;   // then
    Descriptor m_file;        // if it is kept open
    std::uint64_t m_size = 0;
    std::string m_path;
    std::vector<std::string> m_names;
    std::vector<Entry> m_entries;
};

/// An asset's value as arguments, straight over the bytes; it stands at position 1.
class StoredValues final : public PlainArguments
{
public:
    /// Finds the asset that a reference names; null when there is none.
    using Finder = std::function<AssetRef<Asset>(std::string_view bundle, std::string_view name)>;

    /// All three must outlive this.
    StoredValues(std::string_view value, const std::vector<std::string>& names, const Finder& find);

    int Count() const override { return 1; }
    ValueKind Kind(int position) override;
    double Number(int position) override { return At(position).number; }
    bool Flag(int position) override { return At(position).kind > StoredKind::False; }
    std::optional<std::string_view> Text(int position) override;
    Vector4 Vector(int position, int size) override;
    const ObjectRef* Find(int position) override;
    const ObjectRef* Object(int position, const ClassInfo& wanted) override;
    void* Self(const Member&) override { return nullptr; }
    /// A text is the list of its bytes, too.
    int Length(int position) override;
    std::string_view Packed(int position, NumberType type, int size) override;
    int Enter(int position, int index) override;
    int Enter(int position, const char* name) override;
    void Leave() override { m_opened.pop_back(); }
    std::string_view FieldName(int position, int index) override;

private:
    struct Value
    {
        StoredKind kind = StoredKind::Nothing;
        double number = 0;
        std::size_t count = 0;    // of elements, fields or bytes
        std::size_t size = 1;     // numbers in each element of a list of numbers
        std::string_view data;    // the elements, fields or bytes
        std::string_view asset;   // of a reference, whose `data` is the bundle's path
        // The element or field that was looked up last: most are read in order.
        std::size_t index = 0;
        std::string_view place;
    };

    static Value Read(ByteReader& in);
    Value& At(int position) { return m_opened[static_cast<std::size_t>(position) - 1]; }
    int Open(const Value& value);
    /// The bytes of a list or record from the element or field on (from 0), which must be there.
    static ByteReader Place(Value& container, std::size_t index);
    const std::string& ReadName(ByteReader& in) const;

    const std::vector<std::string>& m_names;
    const Finder& m_find;
    std::vector<Value> m_opened;
};

}   // namespace engine
