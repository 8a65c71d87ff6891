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

/// The content as a zlib stream, or "" when it is better stored as it is.
std::string CompressContent(std::string_view content);

/// Erases a slot above `lastCommit`, which would else come to count with the next update of that number, and frees the
/// space of all that lies behind the directory in use.
void DropUnfinishedChange(const std::string& packageFile, std::uint64_t lastCommit);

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

    /// All operations raise when they fail; what was committed before stays. A slot above `lastCommit` is reused.
    PackageWriter(const std::string& path, Begin begin, std::uint64_t lastCommit = AnyCommit);
    PackageWriter(const PackageWriter&) = delete;
    PackageWriter& operator=(const PackageWriter&) = delete;
    ~PackageWriter();

    /// Adds a file or replaces it. The path is relative to the package's folder.
    void Put(std::string_view path, std::string_view content);
    /// The same for content that lies in `source` as `entry` tells: it is copied unchanged and unchecked.
    void PutStored(std::string_view path, PackageEntry entry, const File& source);
    /// False when there is no such file.
    bool Remove(std::string_view path);
    /// With a number, as part of that update: see commits.h.
    void Commit(std::optional<std::uint64_t> patchNumber = {});

private:
    std::string CheckedName(std::string_view path) const;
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
