#pragma once

#include <cstddef>
#include <cstdint>
#include <cstdlib>
#include <functional>
#include <memory>
#include <string>
#include <string_view>
#include <vector>

namespace native {

struct FreeMemory
{
    void operator()(char* memory) const { std::free(memory); }
};

/// The bytes of a whole file, from malloc. Null when the file could not be read; never null for an empty file.
using FileBuffer = std::unique_ptr<char, FreeMemory>;

/// Room for a file of `size` bytes, or null.
FileBuffer AllocateBuffer(std::size_t size);

/// An open regular file, closed with its owner and not passed on to processes that the client starts. Reads are
/// positioned: any number of threads may read at once.
class File
{
public:
    File() = default;
    /// Flags as for open(). False in a test, with errno set, when there is no such file or it is no regular one.
    File(const std::string& path, int flags);
    File(File&& other) noexcept;
    File& operator=(File&& other) noexcept;
    ~File();

    explicit operator bool() const { return m_descriptor >= 0; }
    /// In bytes, at the time of opening.
    std::uint64_t Size() const { return m_size; }

    /// False unless all bytes could be read.
    bool ReadAt(std::uint64_t offset, void* to, std::size_t size) const;
    FileBuffer ReadAt(std::uint64_t offset, std::size_t size) const;
    /// In pieces of at most 256 KB. Throws std::system_error unless all bytes could be read.
    void ReadInPieces(std::uint64_t offset, std::size_t size, const std::function<void(std::string_view)>& piece) const;

    /// These answer false, with errno set, when they fail.
    bool WriteAt(std::uint64_t offset, const void* from, std::size_t size);
    bool Truncate(std::uint64_t size);
    /// Returns once everything written is on the disk.
    bool Sync();

private:
    int m_descriptor = -1;
    std::uint64_t m_size = 0;
};

/// Has the folders of these files, given relative to `base`, reach the disk: only then does a new name or a rename
/// outlast a loss of power. A file system that can't do that is left alone.
void SyncFoldersOf(const std::string& base, const std::vector<std::string>& files);

}   // namespace native
