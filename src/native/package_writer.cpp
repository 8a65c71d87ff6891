/*
 * Builds packages and changes them by appending: contents are written as they are put, while the
 * table of names stays in memory until Commit writes it out as the new directory. Put compresses
 * and checksums, PutStored copies bytes already in stored form, and both write through Append,
 * which alone moves m_end. An existing package is changed in place; a new one grows under a second
 * name until its first Commit renames it. Dropping an unfinished change works on the file
 * directly, with no writer.
 */
#include "native/package_writer.h"

#include <cassert>
#include <cerrno>
#include <cstdio>
#include <cstring>
#include <fcntl.h>
#include <filesystem>
#include <stdexcept>
#include <system_error>
#include <unistd.h>
#include <zlib.h>

namespace native {
namespace {

/// Compressed content must be this much shorter: to read a few kilobytes more costs less than to unpack them.
constexpr std::size_t WorthCompressing = 4096;

// Reads errno, so nothing that may change it can stand between the failed call and this one.
[[noreturn]] void RaiseSystemError(const std::string& path)
{
    throw std::system_error(errno, std::generic_category(), path);
}

/// For an assertion: whether the file still has the header that its writer knows.
[[maybe_unused]] bool HasHeader(const File& file, const PackageHeader& known)
{
    PackageHeader header;
    // A header that can't be read passes, so the assertion fails only on one that really differs.
    return !file.ReadAt(0, &header, sizeof header) || std::memcmp(&header, &known, sizeof header) == 0;
}

}   // namespace

std::string CompressContent(std::string_view content)
{
    // Content of 4096 bytes or fewer could never save 4096, so the attempt is spared.
    if (content.size() <= WorthCompressing)
        return {};
    std::string packed(compressBound(content.size()), '\0');
    // Goes in as the room in the buffer and comes back as the length of the stream. Of 10000
    // bytes, a stream of 5904 is kept and one of 5905 is not.
    uLongf size = packed.size();
    if (compress(reinterpret_cast<Bytef*>(packed.data()), &size, reinterpret_cast<const Bytef*>(content.data()),
                 content.size()) != Z_OK ||
        size + WorthCompressing > content.size())
        return {};
    packed.resize(size);
    return packed;
}

void DropUnfinishedChange(const std::string& packageFile, std::uint64_t lastCommit)
{
    File file(packageFile, O_RDWR);
    PackageHeader header;
    if (!file || !file.ReadAt(0, &header, sizeof header))
        RaiseSystemError(packageFile);
    for (const std::size_t index : {0, 1}) {
        const PackageSlot none;
        // With 7 as the last commit, a slot of patch 7 stays and one of patch 8 is blanked.
        // AnyCommit blanks none, as no number is above it. The sync comes before the truncation
        // below, so that no slot on the disk still names a directory that has been cut off.
        if (header.slots[index].patchNumber > lastCommit &&
            (!file.WriteAt(offsetof(PackageHeader, slots) + index * sizeof none, &none, sizeof none) || !file.Sync()))
            RaiseSystemError(packageFile);
    }
    // Raises when no slot holds, and then nothing is cut off.
    const Package package(packageFile, PackageAlgorithmId, lastCommit);
    const std::uint64_t end = package.Slot().offset + package.Slot().size;
    if (file.Size() > end && !file.Truncate(end))
        RaiseSystemError(packageFile);
}

PackageWriter::PackageWriter(const std::string& path, Begin begin, std::uint64_t lastCommit) : m_path(path)
{
    if (begin == Begin::WithContent) {
        const Package package(path, PackageAlgorithmId, lastCommit);
        m_header = package.Header();
        m_slotInUse = package.SlotInUse();
        m_end = m_header.slots[m_slotInUse].offset + m_header.slots[m_slotInUse].size;
        for (std::size_t i = 0; i < package.Count(); ++i) {
            const auto [name, entry] = package.At(i);
            // The names arrive sorted, so the end is the right hint and each insertion is cheap.
            // The map makes its own strings, since the package and its views are gone after this
            // block.
            m_entries.emplace_hint(m_entries.end(), name, entry);
        }
        m_file = File(path, O_RDWR);
    } else {
        // In the same folder as the target, so that the rename in Commit stays within one file
        // system. A leftover of that name is emptied.
        m_newPath = path + ".new";
        m_file = File(m_newPath, O_RDWR | O_CREAT | O_TRUNC);
        if (!m_file || !m_file.WriteAt(0, &m_header, sizeof m_header))
            RaiseSystemError(m_newPath);
    }
    // What a change that didn't get through has left behind the directory goes now.
    if (!m_file || !m_file.Truncate(m_end))
        RaiseSystemError(path);
}

PackageWriter::~PackageWriter()
{
    // The name is still set only if no Commit has finished, so an abandoned new package goes and a
    // finished one stays.
    if (!m_newPath.empty())
        unlink(m_newPath.c_str());
}

std::uint64_t PackageWriter::Append(const void* bytes, std::size_t size)
{
    if (!m_file.WriteAt(m_end, bytes, size))
        RaiseSystemError(m_path);
    const std::uint64_t offset = m_end;
    // Moves only after the write has succeeded; what a failed write left is overwritten by the
    // next. From 4096, 100 bytes return 4096 and leave the end at 4196.
    m_end += size;
    return offset;
}

std::string PackageWriter::CheckedName(std::string_view path) const
{
    std::string name = PackageName(path);
    // The upper limit is that of the 16-bit nameLength in the entry.
    if (name.empty() || name.size() > UINT16_MAX)
        throw std::invalid_argument(m_path + ": a name of 1 to 65535 bytes expected, found \"" + name + "\"");
    return name;
}

void PackageWriter::PutStored(std::string_view path, PackageEntry entry, const File& source)
{
    const std::string name = CheckedName(path);
    // Taken before the copy moves the end: the pieces follow each other without a gap, so the
    // first one's place is that of the whole. Method, sizes and CRC stay as they came.
    const std::uint64_t offset = m_end;
    source.ReadInPieces(entry.offset, entry.storedSize,
                        [this](std::string_view piece) { Append(piece.data(), piece.size()); });
    entry.offset = offset;
    entry.nameLength = static_cast<std::uint16_t>(name.size());
    m_entries[name] = entry;
}

void PackageWriter::Put(std::string_view path, std::string_view content)
{
    const std::string name = CheckedName(path);
    if (content.size() > MaxFileSize)
        throw std::length_error(m_path + ": \"" + name + "\" is longer than 2 GB");

    const std::string packed = CompressContent(content);
    const std::string_view stored = packed.empty() ? content : packed;
    PackageEntry entry;
    entry.method = packed.empty() ? PackageMethod::Stored : PackageMethod::Zlib;
    entry.size = static_cast<std::uint32_t>(content.size());
    entry.storedSize = static_cast<std::uint32_t>(stored.size());
    // Over the unpacked content, whichever method is used.
    entry.crc = static_cast<std::uint32_t>(crc32_z(0, reinterpret_cast<const Bytef*>(content.data()), content.size()));
    entry.nameLength = static_cast<std::uint16_t>(name.size());
    entry.offset = Append(stored.data(), stored.size());
    m_entries[name] = entry;
}

bool PackageWriter::Remove(std::string_view path)
{
    // Takes out the name alone, and the file keeps it until the next Commit. An unusable name is
    // merely not found.
    return m_entries.erase(PackageName(path)) > 0;
}

void PackageWriter::Commit(std::optional<std::uint64_t> patchNumber)
{
    assert(HasHeader(m_file, m_header) && "a package has one writer at a time");
    std::vector<char> directory;
    for (const auto& [name, entry] : m_entries) {
        const auto* record = reinterpret_cast<const char*>(&entry);
        // The record goes out as it lies in memory, without padding: "a.lua" takes 24 + 5 = 29
        // bytes. The map's order is already the byte order that the directory needs.
        directory.insert(directory.end(), record, record + sizeof entry);
        directory.insert(directory.end(), name.begin(), name.end());
    }

    // Starts from the slot in use, to carry on its patch number and count up its sequence. In a
    // new package that is the blank slot 0, so the first Commit writes slot 1 with sequence 1.
    PackageSlot slot = m_header.slots[m_slotInUse];
    slot.sequence += 1;
    slot.patchNumber = patchNumber.value_or(slot.patchNumber);
    slot.size = static_cast<std::uint32_t>(directory.size());
    slot.offset = Append(directory.data(), directory.size());
    // Comes last because it covers the size and offset set above.
    slot.crc = SlotCrc(slot, directory);
    // Without this sync the slot could reach the disk before the directory it names.
    if (!m_file.Sync())
        RaiseSystemError(m_path);

    // The one write that makes the change count.
    const int other = 1 - m_slotInUse;
    if (!m_file.WriteAt(offsetof(PackageHeader, slots) + other * sizeof slot, &slot, sizeof slot) || !m_file.Sync())
        RaiseSystemError(m_path);
    m_header.slots[other] = slot;
    m_slotInUse = other;

    if (!m_newPath.empty()) {
        // The open file stays the same under its new name, so further changes go on through
        // m_file.
        if (std::rename(m_newPath.c_str(), m_path.c_str()) != 0)
            RaiseSystemError(m_path);
        m_newPath.clear();
    }
}

void WritePackage(const std::string& folder, const std::string& packageFile)
{
    // Sorted, so that the same files always make the same package.
    std::map<std::string, std::string> files;
    const auto options = std::filesystem::directory_options::follow_directory_symlink;
    for (const auto& found : std::filesystem::recursive_directory_iterator(folder, options)) {
        if (!found.is_regular_file())
            continue;
        const std::string path = found.path().string();
        // Two paths that give one name collide here, before the writer has created anything.
        const auto [other, isNew] = files.emplace(PackageName(path.substr(folder.size())), path);
        if (!isNew)
            throw std::runtime_error(path + ": its name differs from " + other->second + " in case only");
    }

    PackageWriter writer(packageFile, PackageWriter::Begin::Empty);
    for (const auto& [name, path] : files) {
        const File file(path, O_RDONLY);
        const FileBuffer content = file ? file.ReadAt(0, file.Size()) : nullptr;
        if (!content)
            RaiseSystemError(path);
        writer.Put(name, {content.get(), file.Size()});
    }
    writer.Commit();
}

void WriteEmptyPackage(const std::string& packageFile)
{
    // The directory is empty: slot 1 names offset 4096 with size 0.
    PackageWriter(packageFile, PackageWriter::Begin::Empty).Commit();
}

}   // namespace native
