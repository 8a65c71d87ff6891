// Opening patched packages, and installing a patch of 100 MB, beside the least that either must do.

#include "bench.h"
#include "engine/files/digest.h"
#include "engine/files/file.h"
#include "native/file_packages.h"
#include "native/game_packages.h"
#include "patch/overlays.h"
#include "patch/patch_engine.h"
#include "patch/patch_lists.h"

#include <archive.h>
#include <archive_entry.h>
#include <fcntl.h>
#include <filesystem>
#include <malloc.h>
#include <random>
#include <unistd.h>
#include <zlib.h>

namespace {

namespace fs = std::filesystem;
using engine::File;
using engine::Folder;

void Check(bool success, const char* what)
{
    if (!success)
        throw std::runtime_error(what);
}

// Large blocks are mapped on their own and are missing from uordblks, so hblkhd is added. A
// megabyte is a million bytes here.
double HeapMegabytes()
{
    return static_cast<double>(mallinfo2().uordblks + mallinfo2().hblkhd) / 1e6;
}

// Writes the packages once, then times opening them against reading and checking their
// directories, and finally measures the memory that open packages hold.
void MeasureOpening(const std::string& folder)
{
    constexpr int fileCount = 100'000;
    patch::ClearOverlays(folder);
    for (const std::string name : native::GamePackages) {
        native::PackageWriter writer(folder + "/package/" + name + ".png", native::PackageWriter::Begin::WithContent);
        // The division rounds down to 5,882 and the loop includes its end, so 17 packages get
        // 5,883 files each, 100,011 in all. A folder holds 100 of them: number 1234 becomes
        // characters/set_12/part_1234.
        for (int i = 0; i <= fileCount / std::ssize(native::GamePackages); ++i)
            writer.Put("characters/set_" + std::to_string(i / 100) + "/part_" + std::to_string(i) + ".prefab.z3kext",
                       "x");
        writer.Commit(1);
    }
    patch::WriteVersionFile(folder, {"bench", "1.0.2", 1});

    const auto openPackages = [&] {
        native::exp_af_SetAlgorithmID(161);
        native::exp_af_InitPackageLayer(2, folder.c_str(), false);
        // The packages' paths are relative to the folder given to the layer above, and their
        // lengths are passed along with the texts.
        for (const std::string name : native::GamePackages) {
            const std::string file = "package/" + name + ".png";
            Check(native::exp_af_OpenFilePackage(2, file.c_str(), int(file.size()), name.c_str(), int(name.size())),
                  "a package doesn't open");
        }
    };
    const auto readDirectories = [&] {
        // Keeps every directory until the last one is read, so the buffers aren't given back and
        // reused in between.
        std::vector<native::FileBuffer> directories;
        for (const std::string name : native::GamePackages) {
            const native::File file(folder + "/package/" + name + ".png", O_RDONLY);
            native::PackageHeader header;
            file.ReadAt(0, &header, sizeof header);
            // The comparison serves as the index: the slot with the higher sequence is taken, and
            // the first one if they are equal. Sequences 4 and 5 give slot 1.
            const native::PackageSlot& slot = header.slots[header.slots[1].sequence > header.slots[0].sequence];
            directories.push_back(file.ReadAt(slot.offset, slot.size));
            bench::Use(crc32_z(0, reinterpret_cast<const Bytef*>(directories.back().get()), slot.size));
        }
    };
    // The lambda at the end closes the packages again, so that repeated runs don't pile up open
    // ones.
    bench::Report("opening 17 patched packages, 100,000 files",
                  bench::BestTimes(openPackages, readDirectories, 1.5, [] { native::exp_af_Finalize(); }),
                  "reading their directories, with the CRC", {.times = 3});

    // Taken while no package is open; the growth until after the opening is what the packages
    // hold.
    const double before = HeapMegabytes();
    openPackages();
    // The amount comes to 100 bytes a file, 10 MB for 100,000 files.
    bench::Report("their memory", {HeapMegabytes() - before}, "", {.amount = 100.0 * fileCount / 1e6},
                  bench::Unit::Megabytes);
    // Only after the report, which reads the heap while the packages are still open.
    native::exp_af_Finalize();
}

/// Files of 100 KB that compress to about half, until their blocks are 100 MB. Returns the archive's path.
std::string MakePatch(const std::string& folder)
{
    const std::string archive = folder + "/patch.7z";
    patch::FileList list{{{1, 0, 1}, {1, 0, 2}}, "bench"};
    std::minstd_rand random;
    std::string content(100'000, '\0');
    // Adds up the sizes of the compressed blocks on disk, not of the contents. At about 50 KB
    // each, some 2,000 files are made.
    for (std::int64_t size = 0; size < 100'000'000;) {
        // The number of paths so far makes each name unique and deals the files out to the
        // packages in turn: file 20 goes to the package with index 3.
        const std::size_t index = list.paths.size();
        list.paths.push_back(std::string(native::GamePackages[index % 17]) + "/" + std::to_string(index));
        const std::string path = folder + "/source/element/" + list.paths.back();
        Folder::Create(fs::path(path).parent_path());
        // The shift binds before the mask, so each byte carries four random bits of eight. That is
        // why a block shrinks to about half and no further.
        std::ranges::generate(content, [&] { return static_cast<char>(random() >> 8 & 15); });
        patch::AFilePackage_Compress(path, content.data(), int(content.size()));
        size += File::Size(path);
    }
    // The list is complete only after the loop, so it is written last, beside the files and before
    // both are packed.
    File::Write(folder + "/source/inc", list.Text());
    // Packs the folder itself, so the paths in the archive begin with source/. The blocks are
    // compressed already, and the lowest level saves time.
    Check(std::system(("7z a -bso0 -bsp0 -mx1 " + archive + " " + folder + "/source").c_str()) == 0, "7z fails");
    return archive;
}

// The least that an installation has to do with the archive: read it for its MD5, unpack it,
// inflate each block and bring the files to the disk.
void UnpackAndInflate(const std::string& archivePath, const std::string& folder)
{
    bench::Use(engine::Md5OfFile(archivePath));
    archive* reader = archive_read_new();
    archive_read_support_format_7zip(reader);
    archive_read_open_filename(reader, archivePath.c_str(), 256 * 1024);
    for (archive_entry* entry = nullptr; archive_read_next_header(reader, &entry) == ARCHIVE_OK;) {
        // Extraction writes to the entry's own path, which is relative; the folder is put before
        // it so that nothing lands in the working directory.
        archive_entry_copy_pathname(entry, (folder + "/" + archive_entry_pathname(entry)).c_str());
        Check(archive_read_extract(reader, entry, 0) == ARCHIVE_OK, "the archive can't be unpacked");
    }
    archive_read_free(reader);

    // The zlib stream of a block begins after this many bytes, so they are skipped at its start
    // and taken off its length.
    constexpr std::size_t blockHeader = 20;
    // One buffer serves all blocks, as MakePatch gives each file exactly 100,000 bytes.
    std::vector<Bytef> content(100'000);
    for (const std::string& path : Folder::Files(folder + "/source/element", true)) {
        const std::string block = File::ReadAll(path);
        // uncompress reads the room from this variable and overwrites it with the length it
        // produced, so it is set anew for each block.
        uLongf size = content.size();
        Check(uncompress(content.data(), &size, reinterpret_cast<const Bytef*>(block.data()) + blockHeader,
                         block.size() - blockHeader) == Z_OK,
              "a block can't be inflated");
    }
    // syncfs takes any descriptor on the file system and waits until its data is written. Without
    // it the baseline would leave that cost to the system's cache.
    const int descriptor = open(folder.c_str(), O_RDONLY);
    syncfs(descriptor);
    close(descriptor);
}

void MeasureInstalling(const std::string& folder)
{
    const std::string archive = MakePatch(folder);
    patch::PatchIndex index{{1, 0, 2}, {1, 0, 1}, "bench"};
    // Digest and size come from the archive just made, so the index describes the very file that
    // the download delivers.
    index.archives.push_back({{{1, 0, 1}, {1, 0, 2}}, engine::Md5OfFile(archive).UpperCase(), File::Size(archive)});

    // The download is a link to the archive.
    patch::Patcher_init_callbacks(
        {.setTotalProgress = [](double) {},
         .setCurrentProgress = [](double) {},
         .setStatusText = [](auto&) {},
         .setErrorText = [](const std::string& text) { std::fputs(text.c_str(), stderr); },
         .forEachFile = [](auto&, void*, patch::FileVisitor) {},
         .deleteDirectory = Folder::Delete,
         .downloadFileResumable =
             [](const std::string& url, auto& path, auto&, void*, auto) {
                 // Cuts the address at its last /patches/ to find the archive: /tmp/u/patches/x
                 // becomes /tmp/u/patch.7z. A hard link copies nothing, so the download adds next
                 // to no time. link fails if the target exists, which is why the cache has to be
                 // emptied between runs.
                 return link((url.substr(0, url.rfind("/patches/")) + "/patch.7z").c_str(), path.c_str()) == 0;
             },
         .checkDiskFreeSpace = [](auto&, std::uint64_t) { return true; },
         .needConfirmWirelessDownloading = [](bool& canDownload) { return !(canDownload = true); },
         .clearInstalledExpansionPack = [] { return true; }});
    // The resources and the cache both lie below the client folder, so deleting that one folder
    // undoes an installation. The address is a plain path, which the download callback above
    // relies on.
    patch::Patcher_init({.resBaseVersion = {1, 0, 1},
                         .resBasePath = "assets://res_base",
                         .resourcePath = folder + "/client",
                         .cachePath = folder + "/client/cache",
                         .project = "bench",
                         .address = folder,
                         .newVersionFromDirInfo = index.Text()});
    // Takes both sides back to their start: without the deletions a second run would find its work
    // already done. It needs the patcher to be initialised.
    const auto reset = [&] {
        Folder::Delete(folder + "/client");
        Folder::Delete(folder + "/baseline");
        Check(patch::Patcher_initresource() == patch::ErrorCode::OK, "the client can't be reset");
    };
    // Gives the first run a fresh client, too.
    reset();
    bench::Report(
        "installing a patch of 100 MB, with all checks",
        bench::BestTimes([] { Check(patch::Patcher_autoupdate() == patch::ErrorCode::OK, "the update fails"); },
                         [&] { UnpackAndInflate(archive, folder + "/baseline"); }, 10, reset),
        "its MD5, unpacking, inflating and syncing", {.times = 2});
}

}   // namespace

int main()
{
    // mkdtemp replaces the six X in place, so the string must be writable and holds the real path
    // afterwards.
    std::string folder = fs::temp_directory_path() / "updates.XXXXXX";
    Check(mkdtemp(folder.data()), "no temporary folder");
    // Gets a folder of its own, so its packages stay apart from the client that is installed next.
    MeasureOpening(folder + "/opened");
    MeasureInstalling(folder);
    fs::remove_all(folder);
}
