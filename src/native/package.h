#pragma once

#include "native/file.h"

#include <cstdint>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

// The package file
// ================
// A package holds all files of one folder ("lua", "configs", ...) in one file. It only ever grows: a change is written
// behind everything that is there, and counts from the moment in which a single small record, the slot, names it. A
// program killed at any moment therefore leaves the old content or the new, and whoever has the package open goes on
// reading the content it opened.
//
//     offset  size
//          0    16  PackageHeader up to its slots: "FILEPACK", format 1, algorithm id 161
//         16    32  slot 0
//         48    32  slot 1
//       4096        the contents of files and the directories, in the order in which they were written
//
// All numbers are unsigned and little-endian, all records as tight as they are declared below, all CRCs those of zlib
// and PNG.
//
// To read:
//  1. Check the name, the format and the algorithm id.
//  2. Of the two slots take the one with the higher sequence number. It names the place and size of a directory. Its
//     CRC is that of the slot's own first 28 bytes followed by the directory. Where that doesn't hold, or the directory
//     is not whole, take the other slot: the newer change didn't get through. With neither, the file is damaged.
//     A slot whose update doesn't count yet is skipped in the same way: see commits.h.
//  3. The directory is a row of PackageEntry records, each followed by its name, sorted by the bytes of the names. There
//     is no count: it ends where its size ends. A name is a path relative to the folder, in lower case (A to Z only; the
//     text is UTF-8), with "/" between components and none of them empty, "." or "..".
//  4. A file's content lies at its entry's offset, always before the directory that names it: as it is (method 0), or
//     as a zlib stream (method 1). The CRC is that of the content itself; reading doesn't need it, a full check does.
//
// To change:
//  1. Write contents, then a new and complete directory, from the end of the directory in use on. What lies there is
//     the rest of a change that didn't get through. Contents that stay are named again where they are.
//  2. Have it all reach the disk; then write the slot that is not in use, with the next sequence number; then have that
//     reach the disk. Disks write whole blocks: the header has one to itself, so that no content is at risk.
//
// Bytes that no directory names any more stay until the package is written anew.
namespace native {

/// Which kind of package this is. A package of another kind doesn't open.
inline constexpr std::uint32_t PackageAlgorithmId = 161;

/// As the last commit of a folder: every slot counts, whatever its `patchNumber`.
inline constexpr std::uint64_t AnyCommit = UINT64_MAX;

struct PackageSlot
{
    std::uint64_t offset = 0;        // of the directory
    std::uint64_t sequence = 0;      // counts the changes; the slot in use has the higher one
    std::uint64_t patchNumber = 0;   // of the update that wrote it; other writers carry it on
    std::uint32_t size = 0;          // of the directory, in bytes
    std::uint32_t crc = 0;
};

struct PackageHeader
{
    char name[8] = {'F', 'I', 'L', 'E', 'P', 'A', 'C', 'K'};
    std::uint32_t format = 1;
    std::uint32_t algorithmId = PackageAlgorithmId;
    PackageSlot slots[2];
};

enum class PackageMethod : std::uint16_t
{
    Stored = 0,
    Zlib = 1
};

struct PackageEntry
{
    std::uint64_t offset = 0;
    std::uint32_t storedSize = 0;   // bytes in the package
    std::uint32_t size = 0;         // bytes of the file itself, at most 2^31 - 1
    std::uint32_t crc = 0;
    PackageMethod method = PackageMethod::Stored;
    std::uint16_t nameLength = 0;
};

static_assert(sizeof(PackageSlot) == 32 && sizeof(PackageHeader) == 80 && sizeof(PackageEntry) == 24);

inline constexpr std::uint64_t PackageContentOffset = 4096;

/// The largest file that a package holds and that a read returns: lengths are 32-bit integers to the callers.
inline constexpr std::uint32_t MaxFileSize = 0x7fffffff;

/// The name under which a package keeps the file at this path relative to its folder. "" for a path without any name.
std::string PackageName(std::string_view path);

std::uint32_t SlotCrc(const PackageSlot& slot, const std::vector<char>& directory);

/// A package opened for reading, with the content that it had then. Any number of threads may read at once.
class Package
{
public:
    struct Item
    {
        std::string_view name;
        PackageEntry entry;
    };

    /// Raises when the file is no whole package or needs another algorithm. Skips a slot above `lastCommit`.
    explicit Package(const std::string& path, std::uint32_t algorithmId = PackageAlgorithmId,
                     std::uint64_t lastCommit = AnyCommit);

    /// Names are as PackageName gives them.
    std::optional<PackageEntry> Find(std::string_view name) const;
    /// The whole content, or null when it is damaged. CRCs are left to the full check.
    FileBuffer Read(const PackageEntry& entry) const;
    /// Reads every file and returns the names of the damaged ones.
    std::vector<std::string> FullCheck() const;

    std::size_t Count() const { return m_items.size(); }
    /// The files in the order of their names.
    Item At(std::size_t index) const { return ItemAt(m_items[index]); }

    const PackageHeader& Header() const { return m_header; }
    int SlotInUse() const { return m_slotInUse; }
    const PackageSlot& Slot() const { return m_header.slots[m_slotInUse]; }
    /// Whether a newer slot counts but is damaged, so that this is the content from before its change.
    bool HasLostAChange() const { return m_hasLostAChange; }
    /// The file that entries point into.
    const File& Source() const { return m_file; }

private:
    bool LoadDirectory(const PackageSlot& slot);
    Item ItemAt(std::uint32_t place) const;

    File m_file;
    PackageHeader m_header;
    int m_slotInUse = 0;
    bool m_hasLostAChange = false;
    std::vector<char> m_directory;
    std::vector<std::uint32_t> m_items;   // where in the directory each entry begins
};

}   // namespace native
