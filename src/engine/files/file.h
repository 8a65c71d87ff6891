#pragma once

#include <cstdint>
#include <functional>
#include <string>
#include <string_view>
#include <vector>

// Whole files and folders by path. What fails throws a std::system_error: its text names the path, its code tells a
// missing file from a refused one.
namespace engine {

class File
{
public:
    /// Whether there is a file, not a folder, of this name.
    static bool Exists(const std::string& path);
    static std::int64_t Size(const std::string& path);
    static std::string ReadAll(const std::string& path);
    /// The whole file in pieces of at most 64 KB.
    static void Read(const std::string& path, const std::function<void(std::string_view)>& piece);

    /// Replaces the whole content. Whoever reads meanwhile, and a process killed meanwhile, finds the old file or the
    /// new one. The folder must be there.
    static void Write(const std::string& path, std::string_view bytes);
    static void Append(const std::string& path, std::string_view bytes);
    /// A file that isn't there is no error.
    static void Delete(const std::string& path);
};

class Folder
{
public:
    static bool Exists(const std::string& path);
    /// With the folders above it.
    static void Create(const std::string& path);
    /// With everything below it. A folder that isn't there is no error.
    static void Delete(const std::string& path);
    /// Everything below `source` into `target`, which is created; files of the same names are replaced.
    static void Copy(const std::string& source, const std::string& target);

    /// Paths of the files in the folder, sorted; with those of its subfolders when `below` is set.
    static std::vector<std::string> Files(const std::string& path, bool below = false);
    static std::vector<std::string> Folders(const std::string& path);

    /// That the client may still write to the disk of `path`; -1 when the system doesn't say.
    static std::int64_t FreeBytes(const std::string& path);
};

}   // namespace engine
