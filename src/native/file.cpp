/*
 * Wraps the descriptor of a regular file for positioned reads and writes that move all their bytes
 * or fail. A File owns its descriptor, with -1 for none, and a move hands it over so that it is
 * closed once. Reads and writes run through TransferAll, which passes the offset with each call
 * and so shares no file position between threads. The size is taken at opening; WriteAt and
 * Truncate don't update it.
 */
#include "native/file.h"

#include <algorithm>
#include <cerrno>
#include <fcntl.h>
#include <set>
#include <sys/stat.h>
#include <system_error>
#include <unistd.h>
#include <utility>

namespace native {
namespace {

/// Repeats pread or pwrite until all bytes are through. False on an error and at the end of the file.
template <class Transfer, class Byte>
bool TransferAll(Transfer transfer, int descriptor, Byte* bytes, std::size_t size, std::uint64_t offset)
{
    while (size > 0) {
        const ssize_t count = transfer(descriptor, bytes, size, static_cast<off_t>(offset));
        // A signal came before any byte was moved, so the same call is simply repeated.
        if (count < 0 && errno == EINTR)
            continue;
        if (count <= 0)
            return false;
        // One call may move less than was asked: if 10 bytes at offset 100 yield 4, the next round
        // asks for 6 at 104.
        bytes += count;
        offset += static_cast<std::uint64_t>(count);
        size -= static_cast<std::size_t>(count);
    }
    return true;
}

}   // namespace

FileBuffer AllocateBuffer(std::size_t size)
{
    // malloc(0) may return null, which would look like a failure; hence one byte for an empty
    // file.
    return FileBuffer(static_cast<char*>(std::malloc(size > 0 ? size : 1)));
}

File::File(const std::string& path, int flags) : m_descriptor(open(path.c_str(), flags | O_CLOEXEC, 0666))
{
    if (m_descriptor < 0)
        return;
    struct stat status;
    if (fstat(m_descriptor, &status) != 0 || !S_ISREG(status.st_mode)) {
        close(std::exchange(m_descriptor, -1));
        // Set after close(), which may change errno itself.
        errno = EISDIR;
        return;
    }
    m_size = static_cast<std::uint64_t>(status.st_size);
}

File::File(File&& other) noexcept : m_descriptor(std::exchange(other.m_descriptor, -1)), m_size(other.m_size) {}

File& File::operator=(File&& other) noexcept
{
    // The old descriptor goes to `other` and is closed when that is destroyed, not at once.
    std::swap(m_descriptor, other.m_descriptor);
    std::swap(m_size, other.m_size);
    return *this;
}

File::~File()
{
    if (m_descriptor >= 0)
        close(m_descriptor);
}

bool File::ReadAt(std::uint64_t offset, void* to, std::size_t size) const
{
    return TransferAll(pread, m_descriptor, static_cast<char*>(to), size, offset);
}

FileBuffer File::ReadAt(std::uint64_t offset, std::size_t size) const
{
    FileBuffer buffer = AllocateBuffer(size);
    if (buffer && !ReadAt(offset, buffer.get(), size))
        buffer.reset();
    return buffer;
}

void File::ReadInPieces(std::uint64_t offset, std::size_t size,
                        const std::function<void(std::string_view)>& piece) const
{
    // 600 KB arrive as pieces of 256, 256 and 88 KB. They share one buffer, so a piece holds only
    // until its call returns.
    const std::size_t most = std::min<std::size_t>(size, 256 * 1024);
    const std::unique_ptr<char[]> buffer(new char[most]);
    for (std::size_t done = 0; done < size; done += most) {
        const std::size_t count = std::min(most, size - done);
        if (!ReadAt(offset + done, buffer.get(), count))
            throw std::system_error(EIO, std::generic_category(), "read");
        piece({buffer.get(), count});
    }
}

bool File::WriteAt(std::uint64_t offset, const void* from, std::size_t size)
{
    return TransferAll(pwrite, m_descriptor, static_cast<const char*>(from), size, offset);
}

bool File::Truncate(std::uint64_t size)
{
    return ftruncate(m_descriptor, static_cast<off_t>(size)) == 0;
}

bool File::Sync()
{
    return fdatasync(m_descriptor) == 0;
}

void SyncFoldersOf(const std::string& base, const std::vector<std::string>& files)
{
    // A set, so that a folder with many of the files is synced once.
    std::set<std::string> folders;
    for (const std::string& file : files) {
        const std::string path = base + "/" + file;
        folders.insert(path.substr(0, path.rfind('/')));
    }
    for (const std::string& folder : folders) {
        const int descriptor = open(folder.c_str(), O_RDONLY | O_DIRECTORY | O_CLOEXEC);
        if (descriptor >= 0) {
            fsync(descriptor);
            close(descriptor);
        }
    }
}

}   // namespace native
