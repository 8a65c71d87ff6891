/*
 * Reads, replaces and lists files and folders, partly by system calls and partly by
 * std::filesystem. The system calls on an open file go through OpenFile, which repeats interrupted
 * ones and closes the descriptor when it leaves scope, also on an exception. Reading first passes
 * OpenRegular; writing goes to a temporary file that is then renamed over the old one. Errors
 * become a std::system_error, from Fail or from the library, except where a question such as
 * Exists answers false instead.
 */
#include "engine/files/file.h"

#include "engine/files/descriptor.h"

#include <algorithm>
#include <atomic>
#include <cerrno>
#include <fcntl.h>
#include <filesystem>
#include <sys/statvfs.h>
#include <system_error>
#include <unistd.h>

namespace engine {

namespace fs = std::filesystem;

namespace {

// The default `code` is evaluated at the call, so building the message can't change errno first.
[[noreturn]] void Fail(const char* action, const std::string& path, int code = errno)
{
    throw std::system_error(code, std::generic_category(), std::string(action) + " \"" + path + '"');
}

class OpenFile
{
public:
    OpenFile(const std::string& path, int flags) : m_path(path), m_file(open(path.c_str(), flags | O_CLOEXEC, 0666))
    {
        if (!m_file)
            Fail("open", path);
    }

    int Number() const { return m_file.Get(); }

    /// 0 at the end of the file.
    std::size_t Read(char* to, std::size_t size)
    {
        for (;;) {
            const ssize_t count = read(Number(), to, size);
            if (count >= 0)
                return static_cast<std::size_t>(count);
            // A signal came before any byte was read; the same read is tried again.
            if (errno != EINTR)
                Fail("read", m_path);
        }
    }

    void Write(std::string_view bytes)
    {
        // The system may take only a part of the bytes, so the rest is offered until none is left.
        while (!bytes.empty()) {
            const ssize_t written = write(Number(), bytes.data(), bytes.size());
            if (written >= 0)
                bytes.remove_prefix(static_cast<std::size_t>(written));
            else if (errno != EINTR)
                Fail("write", m_path);
        }
    }

private:
    // Only a reference: the caller's string must outlive this object.
    const std::string& m_path;
    Descriptor m_file;
};

/// Folders can't be read, and reading a pipe or a device may never end.
OpenFile OpenRegular(const std::string& path)
{
    if (!fs::is_regular_file(path))
        Fail("read", path, fs::exists(path) ? EINVAL : ENOENT);
    return {path, O_RDONLY};
}

std::vector<std::string> Sorted(std::vector<std::string> paths)
{
    std::sort(paths.begin(), paths.end());
    return paths;
}

}   // namespace

bool File::Exists(const std::string& path)
{
    std::error_code ignored;
    return fs::exists(path, ignored) && !fs::is_directory(path, ignored);
}

std::int64_t File::Size(const std::string& path)
{
    return static_cast<std::int64_t>(fs::file_size(path));
}

std::string File::ReadAll(const std::string& path)
{
    OpenFile file = OpenRegular(path);
    // The byte more saves a larger buffer for the read that finds the end. Files that the system makes up tell no size.
    std::string bytes(static_cast<std::size_t>(Size(path)) + 1, 0);
    std::size_t length = 0;
    // For a file of 10 bytes the buffer has 11: the first read gets 10, the second finds the end.
    // With a told size of 0 it grows from 1 to 4096, then doubles. It is never full at a read,
    // since a read of 0 bytes would look like the end.
    while (const std::size_t count = file.Read(bytes.data() + length, bytes.size() - length)) {
        length += count;
        if (length == bytes.size())
            bytes.resize(std::max<std::size_t>(4096, length * 2));
    }
    bytes.resize(length);
    return bytes;
}

void File::Read(const std::string& path, const std::function<void(std::string_view)>& piece)
{
    OpenFile file = OpenRegular(path);
    std::vector<char> buffer(64 * 1024);
    while (const std::size_t count = file.Read(buffer.data(), buffer.size()))
        piece({buffer.data(), count});
}

void File::Write(const std::string& path, std::string_view bytes)
{
    if (std::error_code ignored; fs::is_character_file(path, ignored)) {
        OpenFile(path, O_WRONLY | O_NOCTTY).Write(bytes);   // a device such as /dev/null must stay one
        return;
    }
    static std::atomic<unsigned> count = 0;
    // In the same folder, since a rename can't cross file systems. The process number and the
    // counter keep writers in other processes and threads from sharing a name.
    const std::string temporary = path + ".new" + std::to_string(getpid()) + "-" + std::to_string(++count);
    try {
        OpenFile file(temporary, O_WRONLY | O_CREAT | O_EXCL);
        file.Write(bytes);
        // Before the rename, or a power cut could leave the new name on content that never reached
        // the disk.
        if (fsync(file.Number()) != 0)
            Fail("write", path);
        if (rename(temporary.c_str(), path.c_str()) != 0)
            Fail("replace", path);
    } catch (const std::system_error&) {
        // The exception already carries its error code, so a failure here doesn't hide the cause.
        unlink(temporary.c_str());
        throw;
    }
}

void File::Append(const std::string& path, std::string_view bytes)
{
    OpenFile(path, O_WRONLY | O_CREAT | O_APPEND).Write(bytes);
}

void File::Delete(const std::string& path)
{
    if (unlink(path.c_str()) != 0 && errno != ENOENT)
        Fail("delete", path);
}

bool Folder::Exists(const std::string& path)
{
    std::error_code ignored;
    return fs::is_directory(path, ignored);
}

void Folder::Create(const std::string& path)
{
    fs::create_directories(path);
}

void Folder::Delete(const std::string& path)
{
    fs::remove_all(path);
}

void Folder::Copy(const std::string& source, const std::string& target)
{
    // Also makes missing folders above the target, which the copy itself wouldn't.
    fs::create_directories(target);
    fs::copy(source, target, fs::copy_options::recursive | fs::copy_options::overwrite_existing);
}

std::vector<std::string> Folder::Files(const std::string& path, bool below)
{
    std::vector<std::string> found;
    auto take = [&](const fs::directory_entry& entry) {
        // A link to a folder counts as a folder here, and the recursive walk doesn't enter it, so
        // neither it nor its content is listed.
        if (!entry.is_directory())
            found.push_back(entry.path().string());
    };
    // The `{}` is a default-made iterator, which stands for the end.
    if (below)
        std::for_each(fs::recursive_directory_iterator(path), {}, take);
    else
        std::for_each(fs::directory_iterator(path), {}, take);
    return Sorted(std::move(found));
}

std::vector<std::string> Folder::Folders(const std::string& path)
{
    std::vector<std::string> found;
    for (const fs::directory_entry& entry : fs::directory_iterator(path)) {
        if (entry.is_directory())
            found.push_back(entry.path().string());
    }
    return Sorted(std::move(found));
}

std::int64_t Folder::FreeBytes(const std::string& path)
{
    struct statvfs info;
    if (statvfs(path.c_str(), &info) != 0)
        return -1;
    // Blocks open to ordinary users times the block size: 1000 blocks of 4096 give 4096000.
    // Widened before the product, so that it isn't computed in a narrower type.
    return static_cast<std::int64_t>(info.f_bavail) * static_cast<std::int64_t>(info.f_frsize);
}

}   // namespace engine
