#pragma once

#include "native/package.h"

#include <map>
#include <string>
#include <string_view>

namespace native {

/// Packs all files below the folder, with their paths relative to it, into a new package. The package takes the place of
/// a file of this name once it is complete. Raises when something can't be read or written, and when two files have
/// names that differ in case only.
void WritePackage(const std::string& folder, const std::string& packageFile);

/// The same with no file in it: the package that only patches will fill.
void WriteEmptyPackage(const std::string& packageFile);

/// Changes a package. Whatever happens before Commit returns, the file has either the content it had before or all
/// changes since then; who reads it meanwhile goes on reading what it opened. A package has one writer at a time.
class PackageWriter
{
public:
    enum class Begin
    {
        WithContent,   // of the package at this path, which must be one
        Empty          // in a new file, which takes the place of any file at this path with the first Commit
    };

    /// All operations raise when they fail; what was committed before stays.
    PackageWriter(const std::string& path, Begin begin);
    PackageWriter(const PackageWriter&) = delete;
    PackageWriter& operator=(const PackageWriter&) = delete;
    ~PackageWriter();

    /// Adds a file or replaces it. The path is relative to the package's folder.
    void Put(std::string_view path, std::string_view content);
    /// False when there is no such file.
    bool Remove(std::string_view path);
    void Commit();

private:
    std::uint64_t Append(const void* bytes, std::size_t size);

    std::string m_path;
    std::string m_newPath;   // of a new package until its first Commit, else ""
    File m_file;
    PackageHeader m_header;
    int m_slotInUse = 0;
    std::uint64_t m_end = PackageContentOffset;
    std::map<std::string, PackageEntry, std::less<>> m_entries;
};

}   // namespace native
