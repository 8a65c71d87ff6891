/*
 * Opens a package for reading and gives out its files. The constructor checks the header, picks
 * the newer of two slots that is acceptable and whole, and loads that slot's directory into
 * memory. LoadDirectory checks each entry and notes in m_items where it starts; Find and Read rely
 * on those checks and do not repeat them. Content is read from the file only on demand, and its
 * CRC is compared only by FullCheck.
 */
#include "native/package.h"

#include "native/paths.h"
#include "native/zlib_uncompress.h"

#include <algorithm>
#include <bit>
#include <cerrno>
#include <cstring>
#include <fcntl.h>
#include <stdexcept>
#include <system_error>
#include <zlib.h>

namespace native {

static_assert(std::endian::native == std::endian::little, "records are read as they lie in the file");

namespace {

/// Asked for every entry when a package opens: the usual name passes without being built anew.
bool IsPackageName(std::string_view name)
{
    // The name must not be empty, because of front() and back(). LoadDirectory sees to that: an
    // empty name is not greater than `last`.
    unsigned char isUnusual = name.front() == '/' || name.front() == '.' || name.back() == '/';
    // One comparison finds A to Z, since smaller characters wrap around: '@' gives 255 and 'a'
    // gives 32.
    for (const char letter : name)
        isUnusual |= (static_cast<unsigned char>(letter - 'A') < 26) | (letter == '\\');
    // Finds "//" and "/.". Reading slash + 1 stays inside the name, because one that ends in a
    // slash is unusual already and skips the loop.
    for (std::size_t slash = 0; !isUnusual && (slash = name.find('/', slash + 1)) != std::string_view::npos;)
        isUnusual = name[slash + 1] == '/' || name[slash + 1] == '.';
    return !isUnusual || name == PackageName(name);
}

}   // namespace

std::string PackageName(std::string_view path)
{
    std::string name;
    AppendPath(name, path);
    LowerCase(name);
    return name.erase(0, 1);
}

// Covers the slot's fields that lie before `crc` as well as the directory, so damage to either
// shows.
std::uint32_t SlotCrc(const PackageSlot& slot, const std::vector<char>& directory)
{
    uLong crc = crc32_z(0, reinterpret_cast<const Bytef*>(&slot), offsetof(PackageSlot, crc));
    if (!directory.empty())   // zlib takes a null pointer for the start of a new CRC
        crc = crc32_z(crc, reinterpret_cast<const Bytef*>(directory.data()), directory.size());
    return static_cast<std::uint32_t>(crc);
}

Package::Package(const std::string& path, std::uint32_t algorithmId, std::uint64_t lastCommit)
    : m_file(path, O_RDONLY)
{
    if (!m_file)
        throw std::system_error(errno, std::generic_category(), path);

    const PackageHeader expected;
    if (!m_file.ReadAt(0, &m_header, sizeof m_header) ||
        std::memcmp(m_header.name, expected.name, sizeof expected.name) != 0)
        throw std::runtime_error(path + ": this is no package");
    if (m_header.format != expected.format)
        throw std::runtime_error(path + ": package format 1 expected, found " + std::to_string(m_header.format));
    if (m_header.algorithmId != algorithmId)
        throw std::runtime_error(path + ": package algorithm " + std::to_string(algorithmId) + " expected, found " +
                                 std::to_string(m_header.algorithmId));

    // With equal sequences the first slot is taken.
    m_slotInUse = m_header.slots[1].sequence > m_header.slots[0].sequence ? 1 : 0;
    if (Slot().patchNumber > lastCommit || !LoadDirectory(Slot())) {
        // Only a slot within lastCommit that fails to load counts as a loss. With lastCommit 7, a
        // newer slot of patch 8 is passed over silently, while a damaged one of patch 7 sets the
        // flag. It has to be worked out before m_slotInUse changes.
        m_hasLostAChange = Slot().patchNumber <= lastCommit;
        m_slotInUse = 1 - m_slotInUse;
        if (Slot().patchNumber > lastCommit || !LoadDirectory(Slot()))
            throw std::runtime_error(path + ": the package has no whole directory");
    }
}

bool Package::LoadDirectory(const PackageSlot& slot)
{
    // Subtracting after the first test can't wrap, whereas offset + size could. It also bounds the
    // resize below by the size of the file.
    if (slot.offset > m_file.Size() || slot.size > m_file.Size() - slot.offset)
        return false;
    m_directory.resize(slot.size);
    if (!m_file.ReadAt(slot.offset, m_directory.data(), slot.size) || SlotCrc(slot, m_directory) != slot.crc)
        return false;

    // A CRC is no proof against a package made to do harm: nothing below may be trusted before it is checked.
    m_items.clear();
    std::string_view last;
    for (std::size_t place = 0; place < slot.size;) {
        if (slot.size - place < sizeof(PackageEntry))
            return false;
        const auto [name, entry] = ItemAt(static_cast<std::uint32_t>(place));
        // The length is tested before any character of the name is read. Names must rise strictly,
        // which rules out duplicates and gives Find the order for its binary search.
        if (name.size() > slot.size - place - sizeof(PackageEntry) || name <= last || !IsPackageName(name))
            return false;
        // Content must end where the directory starts or before: with the directory at 1000 and an
        // entry at 900, 100 stored bytes pass and 101 don't. MaxFileSize bounds what Read
        // allocates.
        if (entry.offset > slot.offset || entry.storedSize > slot.offset - entry.offset || entry.size > MaxFileSize)
            return false;
        // Read returns stored bytes as they are, and FullCheck goes through entry.size of them, so
        // both sizes must agree.
        if (entry.method != PackageMethod::Zlib &&
            (entry.method != PackageMethod::Stored || entry.size != entry.storedSize))
            return false;
        m_items.push_back(static_cast<std::uint32_t>(place));
        place += sizeof(PackageEntry) + name.size();
        last = name;
    }
    return true;
}

Package::Item Package::ItemAt(std::uint32_t place) const
{
    // Entries follow each other without padding and may start at any byte, hence the copy. The
    // name is a view into m_directory and lasts only as long as that is unchanged.
    Item item;
    std::memcpy(&item.entry, m_directory.data() + place, sizeof item.entry);
    item.name = {m_directory.data() + place + sizeof item.entry, item.entry.nameLength};
    return item;
}

std::optional<PackageEntry> Package::Find(std::string_view name) const
{
    // The name is compared byte by byte and must already have the form that PackageName gives.
    const auto found =
        std::ranges::lower_bound(m_items, name, {}, [this](std::uint32_t place) { return ItemAt(place).name; });
    if (found == m_items.end())
        return std::nullopt;
    // The search yields the first name that is not smaller, which may be a different one.
    const Item item = ItemAt(*found);
    return item.name == name ? std::optional(item.entry) : std::nullopt;
}

// Returns null when reading, allocating or unpacking fails. A wrong CRC goes unnoticed here.
FileBuffer Package::Read(const PackageEntry& entry) const
{
    FileBuffer stored = m_file.ReadAt(entry.offset, entry.storedSize);
    if (!stored || entry.method == PackageMethod::Stored)
        return stored;

    FileBuffer content = AllocateBuffer(entry.size);
    if (content && !exp_zlib_uncompress(stored.get(), entry.storedSize, content.get(), entry.size))
        content.reset();
    return content;
}

std::vector<std::string> Package::FullCheck() const
{
    std::vector<std::string> damaged;
    for (std::size_t i = 0; i < Count(); ++i) {
        const auto [name, entry] = At(i);
        const FileBuffer content = Read(entry);
        // The CRC is that of the unpacked content; an entry that can't be read counts as damaged
        // too.
        if (!content || crc32_z(0, reinterpret_cast<const Bytef*>(content.get()), entry.size) != entry.crc)
            damaged.emplace_back(name);
    }
    return damaged;
}

}   // namespace native
