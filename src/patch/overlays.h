#pragma once

#include "native/commits.h"
#include "native/package_writer.h"
#include "patch/data_block.h"

#include <set>

// What patches have put into the writable asset folder, on top of the shipped resources: one package for each of the
// game's folders, plain files, and the version file. native/commits.h tells how a change to them counts at once.
namespace patch {

/// Writes an empty package for each of the game's folders into `folder`/package. Existing ones stay unless `replace`.
void WriteEmptyOverlays(const std::string& folder, bool replace);

/// Whether a package is missing, doesn't open or has lost its last change; with `checkCrcs`, also whether any of its
/// files is damaged. `progress` is called with 0 to 1.
bool AreOverlaysDamaged(const std::string& folder, bool checkCrcs, const std::function<void(double)>& progress);

/// Deletes the version file, and then all that patches have brought. WriteVersionFile makes the folder valid again.
void ClearOverlays(const std::string& folder);
void WriteVersionFile(const std::string& folder, const native::VersionFile& file);

/// Finishes an update that counts, and frees the space of one that was cut short. All packages must be whole.
void SettleOverlays(const std::string& folder);

/// Rewrites the packages of which more than half is dead, where the disk has room for that.
void DefragOverlays(const std::string& folder, const std::function<void(double)>& progress);

/// Throws BadArchive for a path that would replace what the update itself keeps in the folder.
void CheckPatchPath(const std::string& path);

/// One update of the folder. Readers see nothing of it until Finish has replaced the version file, and all of it from
/// then on, whenever the process is killed. A folder has one writer at a time.
class Commit
{
public:
    /// `paths` are all files that will be put, as FileList has them. The folder must have a version file.
    Commit(std::string folder, const std::vector<std::string>& paths);
    Commit(const Commit&) = delete;
    ~Commit();

    /// Checks the block, and writes it into its package, or unpacked beside its place.
    void Put(const std::string& path, const DataBlock& block);
    /// Has everything reach the disk.
    void Prepare();
    /// After Prepare. `version` is that of the version file from now on.
    void Finish(const std::string& version);

private:
    std::string m_folder;
    native::VersionFile m_before;
    std::uint64_t m_number = 0;
    std::vector<std::string> m_plainPaths;           // spelled as on the disk
    std::map<std::string, std::string> m_spelling;   // of plain paths on the disk, by how the update spells them
    std::map<std::string, native::PackageWriter> m_packages;   // by the folder that they stand for
};

}   // namespace patch
