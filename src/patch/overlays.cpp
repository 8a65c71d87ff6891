/*
 * Changes a folder of patched files so that an update counts as a whole or not at all. Files under
 * the game's folders go into packages, others wait beside their places under a special ending, and
 * both carry the number of their update. They count once the version file names that number, which
 * is why Finish writes it before it moves the plain files. The order is constructor, Put for each
 * path, Prepare, Finish. Settling clears away what an update left unfinished, and runs both before
 * a Commit starts its work and when it is destroyed.
 */
#include "patch/overlays.h"

#include "engine/files/file.h"
#include "engine/files/safe_path.h"
#include "native/game_packages.h"
#include "native/log.h"
#include "native/paths.h"
#include "patch/bad_archive.h"

#include <algorithm>
#include <fcntl.h>
#include <filesystem>
#include <system_error>

namespace patch {
namespace {

using native::GamePackages;

/// Every plain file that a patch has written, one relative path a line.
constexpr const char* PlainListPath = "/patcher/config/plain_files";

std::string OverlayPath(const std::string& folder, const std::string& name)
{
    return folder + "/package/" + name + ".png";
}

/// "lua" of "Lua/game.lua"; "" for a file at the top.
std::string TopFolder(const std::string& path)
{
    const std::size_t slash = path.find('/');
    return slash == std::string::npos ? "" : native::PackageName(path.substr(0, slash));
}

bool IsPackaged(const std::string& path)
{
    return std::ranges::find(GamePackages, TopFolder(path)) != std::end(GamePackages);
}

// Takes a vector or a set. The last line gets its line break too.
template <class Lines>
std::string JoinLines(const Lines& lines)
{
    std::string text;
    for (const std::string& line : lines)
        text.append(line).append("\n");
    return text;
}

/// Deletes the files that a list names, from its line `first` on, and then the list.
void DeleteListed(const std::string& folder, const char* listPath, std::size_t first, const char* ending)
{
    const std::vector<std::string> lines = native::ReadLines(folder + listPath);
    for (std::size_t i = first; i < lines.size(); ++i) {
        const std::string path = folder + "/" + lines[i] + ending;
        // The lines come from a file on the disk, so each is checked again before it may name
        // something to delete.
        if (engine::IsSafePath(lines[i]) && engine::File::Exists(path))
            engine::File::Delete(path);
    }
    // The list goes last: after a kill in the loop the next call finds it again, and skips the
    // files that are already gone.
    engine::File::Delete(folder + listPath);
}

/// Afterwards no plain file waits: those of an update that counts are in place, all others gone.
void SettlePlainFiles(const std::string& folder)
{
    native::FinishPlainFiles(folder);
    DeleteListed(folder, native::WaitingListPath, 1, native::WaitingEnding);
}

// Unpack finds a wrong CRC only after the last piece, when the content is already in the file. So
// `path` must be a waiting name, never the final place.
void WriteUnpacked(const DataBlock& block, const std::string& path)
{
    native::File file(path, O_WRONLY | O_CREAT | O_TRUNC);
    const auto check = [&](bool success) {
        if (!success)
            throw std::system_error(errno, std::generic_category(), path);
    };
    check(static_cast<bool>(file));
    // Pieces come in order, so the bytes written so far are also the offset of the next piece.
    std::uint64_t size = 0;
    block.Unpack([&](std::string_view piece) {
        check(file.WriteAt(size, piece.data(), piece.size()));
        size += piece.size();
    });
    check(file.Sync());
}

// What the package would take up if it were written anew: the part before the content, the slot's
// size, and each entry as stored. Whatever the file has beyond that is dead.
std::uint64_t LiveBytes(const native::Package& package)
{
    std::uint64_t bytes = native::PackageContentOffset + package.Slot().size;
    for (std::size_t i = 0; i < package.Count(); ++i)
        bytes += package.At(i).entry.storedSize;
    return bytes;
}

// `count` may have a fraction: with four packages, one done and the second halfway, 1.5 gives
// 0.375.
double ShareOfPackages(double count)
{
    return count / static_cast<double>(std::size(GamePackages));
}

}   // namespace

void WriteEmptyOverlays(const std::string& folder, bool replace)
{
    engine::Folder::Create(folder + "/package");
    for (const char* name : GamePackages) {
        if (replace || !engine::File::Exists(OverlayPath(folder, name)))
            native::WriteEmptyPackage(OverlayPath(folder, name));
    }
}

bool AreOverlaysDamaged(const std::string& folder, bool checkCrcs, const std::function<void(double)>& progress)
{
    const std::uint64_t lastCommit = native::LastCommit(folder);
    int done = 0;
    for (const char* name : GamePackages) {
        try {
            const native::Package package(OverlayPath(folder, name), native::PackageAlgorithmId, lastCommit);
            // Thrown so that a lost change or a wrong CRC takes the same way as a package that
            // doesn't open: one log line, and true. FullCheck, which goes through the files, runs
            // only when asked for.
            if (package.HasLostAChange() || (checkCrcs && !package.FullCheck().empty()))
                throw std::runtime_error(OverlayPath(folder, name) + ": the package is damaged");
        } catch (const std::runtime_error& error) {
            native::WriteLog(2, error.what());
            return true;
        }
        // Outside the try, so an exception from the callback reaches the caller and isn't taken
        // for damage.
        progress(ShareOfPackages(++done));
    }
    return false;
}

void ClearOverlays(const std::string& folder)
{
    engine::Folder::Create(folder + native::PatcherConfigFolder);
    // The version file goes first, and its folder is synced before anything else is deleted. A
    // kill in between then leaves a folder without a version, not a version whose packages are
    // gone.
    engine::File::Delete(folder + native::VersionFilePath);
    native::SyncFoldersOf(folder, {native::VersionFilePath});
    engine::Folder::Delete(folder + "/package");   // first: the disk may have no room for even an empty package
    WriteEmptyOverlays(folder, true);
    native::SyncFoldersOf(folder, {"package/"});
    SettlePlainFiles(folder);
    DeleteListed(folder, PlainListPath, 0, "");
}

void WriteVersionFile(const std::string& folder, const native::VersionFile& file)
{
    engine::File::Write(folder + native::VersionFilePath, file.Text());
    native::SyncFoldersOf(folder, {native::VersionFilePath});
}

void SettleOverlays(const std::string& folder)
{
    SettlePlainFiles(folder);
    const std::uint64_t lastCommit = native::LastCommit(folder);
    for (const char* name : GamePackages) {
        engine::File::Delete(OverlayPath(folder, name) + ".new");
        native::DropUnfinishedChange(OverlayPath(folder, name), lastCommit);
    }
}

void DefragOverlays(const std::string& folder, const std::function<void(double)>& progress)
{
    const std::uint64_t lastCommit = native::LastCommit(folder);
    int done = 0;
    for (const char* name : GamePackages) {
        const std::string path = OverlayPath(folder, name);
        const native::Package package(path, native::PackageAlgorithmId, lastCommit);
        const std::uint64_t live = LiveBytes(package);
        // With 30 MB live, a file of 70 MB is rewritten if more than 30 MB are free, and one of
        // exactly 60 MB stays. The old package is still being read while the new one is written,
        // so both need room.
        if (package.Source().Size() > 2 * live &&
            static_cast<std::uint64_t>(engine::Folder::FreeBytes(folder)) > live) {
            native::PackageWriter writer(path, native::PackageWriter::Begin::Empty);
            for (std::size_t i = 0; i < package.Count(); ++i) {
                writer.PutStored(package.At(i).name, package.At(i).entry, package.Source());
                // An empty package never gets here, so Count() isn't zero in the division.
                progress(ShareOfPackages(done + static_cast<double>(i) / static_cast<double>(package.Count())));
            }
            // The content is the same, so the number stays. A number above the version file's
            // commit would mark an update that doesn't count yet.
            writer.Commit(package.Slot().patchNumber);
        }
        progress(ShareOfPackages(++done));
    }
}

void CheckPatchPath(const std::string& path)
{
    // With the slash added, a plain file called "package" is refused too; without it, TopFolder
    // would give "".
    const std::string top = TopFolder(path + "/");
    if (top == "package" || top == "patcher" || top == "cache" || top == "expack" ||
        (!IsPackaged(path) && path.ends_with(native::WaitingEnding)))
        throw BadArchive("inc: the path \"" + path + "\" belongs to the client");
}

// If this throws, the destructor doesn't run. A refused path comes before the waiting list is
// written, so only new folders may be left behind.
Commit::Commit(std::string folder, const std::vector<std::string>& paths) : m_folder(std::move(folder))
{
    const std::optional<native::VersionFile> before = native::VersionFile::Read(m_folder);
    if (!before)
        throw std::runtime_error(m_folder + native::VersionFilePath + " is missing");
    m_before = *before;

    // A version file without a number gets the highest one found in the packages, so that all they
    // hold counts: 3, 0 and 5 give 5, and this update becomes 6. It is written before
    // SettleOverlays, which goes by the last commit.
    if (!m_before.commit) {
        m_before.commit = 0;
        for (const char* name : GamePackages) {
            const native::Package package(OverlayPath(m_folder, name));
            m_before.commit = std::max(*m_before.commit, package.Slot().patchNumber);
        }
        WriteVersionFile(m_folder, m_before);
    }
    // An update that didn't get through had this number too, and may have changed other packages than this one will.
    m_number = *m_before.commit + 1;
    SettleOverlays(m_folder);

    for (const std::string& path : paths) {
        CheckPatchPath(path);
        if (IsPackaged(path))
            continue;
        // In another spelling it would lie beside the file that it replaces. The next path may be in the same new folder.
        const std::string target = native::SpelledAsOnDisk(m_folder, "/" + path);
        engine::Folder::Create(std::filesystem::path(target).parent_path());
        // Cuts off the folder and its slash: "/data/a/b.txt" in "/data" loses 5 + 1 characters and
        // becomes "a/b.txt".
        m_plainPaths.push_back(target.substr(m_folder.size() + 1));
        m_spelling[path] = m_plainPaths.back();
    }
    // Written before the first Put, so that after a kill SettlePlainFiles knows each file that may
    // be waiting. The number in its first line tells which update they belong to.
    if (!m_plainPaths.empty())
        engine::File::Write(m_folder + native::WaitingListPath,
                            std::to_string(m_number) + "\n" + JoinLines(m_plainPaths));
}

Commit::~Commit()
{
    // After Finish this finds little to do; without it, it takes the update back. An exception
    // must not leave a destructor.
    try {
        SettleOverlays(m_folder);
    } catch (const std::exception& exception) {
        native::WriteException(exception);   // the next opening or update tries again
    }
}

void Commit::Put(const std::string& path, const DataBlock& block)
{
    // `at` throws for a path that the constructor wasn't given.
    if (!IsPackaged(path))
        return WriteUnpacked(block, m_folder + "/" + m_spelling.at(path) + native::WaitingEnding);

    // PutStored takes the packed bytes as they are, so the content is unpacked into nothing here
    // to find a wrong size or CRC before the package gets it.
    block.Unpack([](std::string_view) {});
    const std::string name = TopFolder(path);
    // The writer is made at the first path of its folder and shared by the later ones. Inside the
    // package the folder's name is dropped: "lua/game.lua" is put as "game.lua".
    const auto [package, isNew] = m_packages.try_emplace(name, OverlayPath(m_folder, name),
                                                         native::PackageWriter::Begin::WithContent, *m_before.commit);
    package->second.PutStored(path.substr(name.size() + 1), block.Entry(), block.Source());
}

void Commit::Prepare()
{
    // Nothing may stand in the way of the renames, which come after the point of no return.
    for (const std::string& path : m_plainPaths) {
        if (engine::Folder::Exists(m_folder + "/" + path))
            throw BadArchive("inc: \"" + path + "\" is a folder");
    }
    // The packages now hold the new number, but readers go by the version file, which still names
    // the old one.
    for (auto& [name, package] : m_packages)
        package.Commit(m_number);
    if (m_plainPaths.empty())
        return;

    const std::vector<std::string> earlier = native::ReadLines(m_folder + PlainListPath);
    // The set keeps a file that several updates bring on one line. The list is written before any
    // file moves into place, so ClearOverlays can find each of them; a name whose file never
    // arrived does no harm there.
    std::set<std::string> all(earlier.begin(), earlier.end());
    all.insert(m_plainPaths.begin(), m_plainPaths.end());
    engine::File::Write(m_folder + PlainListPath, JoinLines(all));
    native::SyncFoldersOf(m_folder, m_plainPaths);
    native::SyncFoldersOf(m_folder, {PlainListPath});
}

void Commit::Finish(const std::string& version)
{
    // From this write on the update counts. If the process is killed before the next line is
    // through, SettlePlainFiles moves the files later.
    WriteVersionFile(m_folder, {m_before.project, version, m_number});
    native::FinishPlainFiles(m_folder);
}

}   // namespace patch
