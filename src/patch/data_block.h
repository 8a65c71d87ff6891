#pragma once

#include "native/package.h"

#include <functional>

// A file as it travels in a patch: compressed as a package keeps it, so that installing it is a copy.
//
//     offset  size
//          0     8  "FILEBLOK"
//          8     4  size of the content
//         12     4  CRC32 of the content
//         16     4  method, a native::PackageMethod
//         20        the data, up to the end of the file
namespace patch {

/// Replaces the file at `path`, whose content is given, by its data block. A file that already is one stays.
/// Returns 0, or -1 when it can't be written.
int AFilePackage_Compress(const std::string& path, const char* data, int dataSize) noexcept;

/// A block file, open for reading. What is wrong with it throws BadArchive, with `name` in the text.
class DataBlock
{
public:
    DataBlock(const std::string& path, std::string name);

    /// Passes the content on piece by piece, then checks its size and CRC.
    void Unpack(const std::function<void(std::string_view)>& piece) const;

    /// For native::PackageWriter::PutStored.
    const native::File& Source() const { return m_file; }
    const native::PackageEntry& Entry() const { return m_entry; }

private:
    [[noreturn]] void Refuse(const char* reason) const;

    std::string m_name;
    native::File m_file;
    native::PackageEntry m_entry;
};

}   // namespace patch
