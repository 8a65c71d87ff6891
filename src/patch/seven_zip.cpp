#include "patch/seven_zip.h"

#include "engine/files/file.h"
#include "engine/files/safe_path.h"
#include "native/log.h"
#include "patch/bad_archive.h"

#include <archive.h>
#include <archive_entry.h>
#include <clocale>
#include <filesystem>
#include <memory>
#include <system_error>

namespace patch {
namespace {

constexpr std::size_t MaxEntryName = 1024;   // bytes

/// The library converts names to the character set of the thread's locale, and loses those that don't fit.
class Utf8Locale
{
public:
    Utf8Locale() : m_locale(newlocale(LC_CTYPE_MASK, "C.UTF-8", locale_t{})), m_before(uselocale(m_locale)) {}
    Utf8Locale(const Utf8Locale&) = delete;
    ~Utf8Locale()
    {
        uselocale(m_before);
        if (m_locale)
            freelocale(m_locale);
    }

private:
    locale_t m_locale;
    locale_t m_before;
};

std::string ErrorTextOf(archive* handle)
{
    const char* text = archive_error_string(handle);
    return text ? text : "it ends too early";
}

class ArchiveReader
{
public:
    explicit ArchiveReader(const std::string& path)
    {
        archive_read_support_format_7zip(m_archive.get());
        Check(archive_read_open_filename(m_archive.get(), path.c_str(), 256 * 1024));
    }

    /// The next entry, checked; null after the last.
    archive_entry* Next()
    {
        archive_entry* entry = nullptr;
        if (!Check(archive_read_next_header(m_archive.get(), &entry)))
            return nullptr;
        const std::string name = archive_entry_pathname(entry) ? archive_entry_pathname(entry) : "";
        if (!engine::IsSafePath(name) || name.size() > MaxEntryName)
            throw BadArchive("7z archive: the name \"" + name.substr(0, MaxEntryName) + "\" is not allowed");
        const auto type = archive_entry_filetype(entry);
        if ((type != AE_IFREG && type != AE_IFDIR) || archive_entry_symlink(entry) || archive_entry_hardlink(entry))
            throw BadArchive("7z archive: \"" + name + "\" is neither a file nor a folder");
        return entry;
    }

    /// The next piece of the entry; false at its end.
    bool Read(std::string_view& piece)
    {
        const void* bytes = nullptr;
        std::size_t size = 0;
        la_int64_t offset = 0;
        const bool hasMore = Check(archive_read_data_block(m_archive.get(), &bytes, &size, &offset));
        piece = {static_cast<const char*>(bytes), size};
        return hasMore;
    }

private:
    /// False at the end of the data. A wrong CRC is a mere warning to the library.
    bool Check(int result) const
    {
        if (result != ARCHIVE_OK && result != ARCHIVE_EOF)
            throw BadArchive("7z archive: " + ErrorTextOf(m_archive.get()));
        return result == ARCHIVE_OK;
    }

    std::unique_ptr<archive, decltype(&archive_read_free)> m_archive{archive_read_new(), archive_read_free};
};

class DiskWriter
{
public:
    explicit DiskWriter(const std::string& folder) : m_folder(std::filesystem::canonical(folder).string())
    {
        archive_write_disk_set_options(m_disk.get(), ARCHIVE_EXTRACT_SECURE_NODOTDOT | ARCHIVE_EXTRACT_SECURE_SYMLINKS);
    }

    /// Owner, times and permissions are not the archive's to choose.
    void Begin(archive_entry* source)
    {
        const std::unique_ptr<archive_entry, decltype(&archive_entry_free)> entry(archive_entry_new(),
                                                                                  archive_entry_free);
        const auto type = archive_entry_filetype(source);
        archive_entry_copy_pathname(entry.get(), (m_folder + "/" + archive_entry_pathname(source)).c_str());
        archive_entry_set_mode(entry.get(), type | (type == AE_IFDIR ? 0755 : 0644));
        Check(archive_write_header(m_disk.get(), entry.get()) == ARCHIVE_OK);
    }
    void Write(std::string_view piece)
    {
        Check(piece.empty() ||
              archive_write_data(m_disk.get(), piece.data(), piece.size()) == static_cast<la_ssize_t>(piece.size()));
    }
    void End() { Check(archive_write_finish_entry(m_disk.get()) == ARCHIVE_OK); }

private:
    void Check(bool success) const
    {
        const int code = success ? 0 : archive_errno(m_disk.get());
        if (!success)
            throw std::system_error(code > 0 ? code : EIO, std::generic_category(), ErrorTextOf(m_disk.get()));
    }

    std::string m_folder;
    std::unique_ptr<archive, decltype(&archive_write_free)> m_disk{archive_write_disk_new(), archive_write_free};
};

}   // namespace

std::vector<std::string> Unpack7z(const std::string& archivePath, const std::string& folder,
                                  const std::function<void(double)>& progress)
{
    const Utf8Locale locale;

    // Listing unpacks nothing.
    std::vector<std::string> files;
    double total = 0;
    for (ArchiveReader list(archivePath); archive_entry* entry = list.Next();) {
        if (archive_entry_filetype(entry) == AE_IFREG)
            files.emplace_back(archive_entry_pathname(entry));
        total += static_cast<double>(static_cast<std::uint64_t>(archive_entry_size(entry)));
    }
    engine::Folder::Create(folder);
    RequireFreeSpace(folder, total);

    DiskWriter disk(folder);
    double done = 0;
    for (ArchiveReader reader(archivePath); archive_entry* entry = reader.Next();) {
        disk.Begin(entry);
        for (std::string_view piece; reader.Read(piece);) {
            disk.Write(piece);
            done += static_cast<double>(piece.size());
            if (progress && done > 0)
                progress(done / total);
        }
        disk.End();
    }
    return files;
}

bool Launcher_unpack7zPack(const std::string& packPath, const std::string& destDir) noexcept
{
    try {
        Unpack7z(packPath, destDir);
        return true;
    } catch (const std::exception& exception) {
        native::WriteException(exception);
        return false;
    }
}

void RequireFreeSpace(const std::string& folder, double bytes)
{
    const std::int64_t free = engine::Folder::FreeBytes(folder);
    if (free >= 0 && static_cast<double>(free) < bytes)
        throw std::system_error(ENOSPC, std::generic_category(), folder);
}

}   // namespace patch
