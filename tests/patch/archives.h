#pragma once

#include "engine/files/digest.h"
#include "native/file_packages.h"
#include "native/game_packages.h"
#include "patch/data_block.h"
#include "patch/patch_lists.h"
#include "temporary_folder.h"

#include <archive.h>
#include <archive_entry.h>
#include <map>

// Patches made in memory, good and bad, and a look at a patched folder through the package layers.
namespace patch {

using Files = std::map<std::string, std::string>;

/// A content that begins with "-> " makes a link. Unless `compression` is another, the data can be found in it.
inline std::string SevenZip(const Files& files, const char* compression = "copy")
{
    std::string bytes;
    archive* writer = archive_write_new();
    archive_write_set_format_7zip(writer);
    archive_write_set_format_option(writer, "7zip", "compression", compression);
    archive_write_set_bytes_per_block(writer, 0);
    const auto append = [](archive*, void* to, const void* data, std::size_t size) {
        static_cast<std::string*>(to)->append(static_cast<const char*>(data), size);
        return static_cast<la_ssize_t>(size);
    };
    archive_write_open(writer, &bytes, nullptr, append, nullptr);
    for (const auto& [name, content] : files) {
        archive_entry* entry = archive_entry_new();
        archive_entry_set_pathname(entry, name.c_str());
        const bool isLink = content.starts_with("-> ");
        archive_entry_set_mode(entry, (isLink ? AE_IFLNK : AE_IFREG) | 0644);
        if (isLink)
            archive_entry_set_symlink(entry, content.c_str() + 3);
        else
            archive_entry_set_size(entry, std::ssize(content));
        archive_write_header(writer, entry);
        if (!isLink)
            archive_write_data(writer, content.data(), content.size());
        archive_entry_free(entry);
    }
    archive_write_free(writer);
    return bytes;
}

inline std::string BlockOf(const std::string& content)
{
    const TemporaryFolder folder;
    AFilePackage_Compress(folder / "block", content.data(), static_cast<int>(content.size()));
    return folder.Read("block");
}

/// What the archive of a patch holds.
inline Files PatchOf(const std::string& range, const Files& changed)
{
    FileList list{VersionRange::FromString(range), "game"};
    Files files;
    for (const auto& [path, content] : changed) {
        list.paths.push_back(path);
        files["top/element/" + path] = BlockOf(content);
    }
    files["top/inc"] = list.Text();
    return files;
}

/// Of archives by their ranges.
inline std::string IndexOf(const Files& archives)
{
    PatchIndex index{.project = "game"};
    for (const auto& [range, bytes] : archives) {
        index.archives.push_back({VersionRange::FromString(range), engine::Md5(bytes).UpperCase(), std::ssize(bytes)});
        index.newest = std::max(index.newest, index.archives.back().range.to);
    }
    return index.Text();
}

/// Those of the files named in `wanted` that a client finds when it opens the folder now.
inline Files ClientSees(const std::string& folder, const Files& wanted)
{
    using namespace native;
    exp_af_SetAlgorithmID(161);
    exp_af_InitPackageLayer(2, folder.c_str(), false);
    exp_af_InitPackageLayer(4, folder.c_str(), true);
    Files found;
    for (const std::string name : GamePackages) {
        const std::string file = "package/" + name + ".png";
        if (!exp_af_OpenFilePackage(2, file.c_str(), int(file.size()), name.c_str(), int(name.size())))
            found[file] = "(doesn't open)";
    }
    for (const auto& [path, content] : wanted) {
        char* data = nullptr;
        int size = 0;
        if (exp_af_ReadFileAllBytes(path.c_str(), int(path.size()), &data, &size))
            found[path].assign(data, static_cast<std::size_t>(size));
        exp_af_ReleaseFileBuffer(data);
    }
    exp_af_Finalize();
    return found;
}

}   // namespace patch
