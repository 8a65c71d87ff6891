/*
 * Makes a patch archive out of a folder of changed files and brings the index of the patch server
 * up to date. StartPack checks the settings, lists the files, turns each into its data block,
 * archives the version's folder under a temporary name and builds a new index from all archives.
 * CreateConfig fills mIncStrList, which PackUpdateFile then goes through, so it has to run first.
 * Archive and index get their final names only after the new index has passed its checks.
 */
#include "pack_file.h"

#include "engine/core/log.h"
#include "engine/device/device.h"
#include "engine/files/digest.h"
#include "engine/files/file.h"
#include "engine/files/safe_path.h"
#include "patch/overlays.h"

#include <algorithm>
#include <filesystem>

using engine::File;
using engine::Folder;
using patch::PatchIndex;
using patch::VersionRange;

void PackFile::StartPack()
{
    // The settings are checked before CreateConfig starts, so a wrong version or name stops the
    // job before anything is written.
    CreateConfig(CheckSettings());
    // The archive stays beside the version's folder until the new index is known to hold.
    const std::string made = std::filesystem::absolute(GetCurVersionDir()).lexically_normal().string() + ".new.7z";
    try {
        PackUpdateFile(made);
        CreateServerVersionTxt(made);
    } catch (...) {
        File::Delete(made);
        throw;
    }
}

VersionRange PackFile::CheckSettings() const
{
    const std::string text = version_from + "-" + version_to;
    const VersionRange range = VersionRange::FromString(text);
    // Going to a range and back to text must give the same text, because it becomes part of the
    // folder's and the archive's name, and CreateServerVersionTxt compares archive names with
    // ToString() again.
    if (!range.IsValid() || range.ToString() != text || range.from >= range.to)
        throw std::invalid_argument("two ascending versions such as 1.0.1 and 1.0.2 expected, found " + version_from +
                                    " and " + version_to);
    if (range.from.ver1 != range.to.ver1)
        throw std::invalid_argument("two versions of one program (with the same middle number) expected, found " +
                                    version_from + " and " + version_to);
    if (projectName.empty() || projectName.find_first_of(" \t\r\n") != std::string::npos)
        throw std::invalid_argument("a project name without blanks expected, found \"" + projectName + '"');
    // The ending is put straight behind the versions, so it has to bring its own dot.
    if (!fileFormat.starts_with('.') || !engine::IsSafeName(fileFormat))
        throw std::invalid_argument("an ending such as .QHVZP expected, found \"" + fileFormat + '"');
    return range;
}

void PackFile::CreateConfig(const VersionRange& range)
{
    const std::string element = GetCurVersionDir() + "/element";
    Folder::Create(element);
    // A second StartPack on the same object must not keep the files of the first.
    mIncStrList.clear();
    for (const std::string& file : Folder::Files(element, true)) {
        // A file named "inc" in any folder is left out of the list and isn't made a data block.
        // The others are kept relative to "element", so element/a/b.txt becomes a/b.txt.
        if (!file.ends_with("/inc"))
            mIncStrList.push_back(file.substr(element.size() + 1));
    }
    if (mIncStrList.empty())   // mostly a mistyped version
        throw std::runtime_error("the changed files are expected in " + element + ", which is empty");

    // What no client would install is refused here.
    const std::string list = patch::FileList{range, projectName, mIncStrList}.Text();
    // The paths are checked as they read back from the list's text. One that comes back changed no
    // longer names a file in "element", and the job stops before "inc" is written.
    for (const std::string& path : patch::FileList::Parse(list).paths) {
        patch::CheckPatchPath(path);
        if (!File::Exists(element + "/" + path))
            throw std::runtime_error("a file name may have no backslash: " + path);
    }
    File::Write(GetCurVersionDir() + "/inc", list);
}

void PackFile::PackUpdateFile(const std::string& made) const
{
    for (const std::string& path : mIncStrList)
        PackOneFile(GetCurVersionDir() + "/element/" + path);
    ExecZipFile(made);
}

void PackFile::PackOneFile(const std::string& filePath)
{
    // Checked before the file is read, as its size is passed on as an int below.
    if (File::Size(filePath) > native::MaxFileSize)
        throw std::length_error(filePath + " is longer than 2 GB");
    const std::string bytes = File::ReadAll(filePath);
    if (patch::AFilePackage_Compress(filePath, bytes.data(), static_cast<int>(bytes.size())) != 0)
        throw std::runtime_error(filePath + " can't be replaced by its data block");
}

void PackFile::ExecZipFile(const std::string& made) const
{
    // A new file: the archiver would add to an old archive, and a server must not hand out half of one.
    File::Delete(made);
    const std::string source = std::filesystem::absolute(GetCurVersionDir()).lexically_normal();
    // "a" adds to an archive, and the two -bs switches silence 7z's messages and progress. The
    // archive lies beside the folder that it packs, so it can't take itself in. 7z also returns 1
    // for mere warnings, such as a file it couldn't open, and that fails here too.
    const int code = engine::RunProgram({archiver, "a", "-t7z", "-bso0", "-bsp0", made, source});
    if (code != 0 || !File::Exists(made))
        throw std::runtime_error("the archiver \"" + archiver + "\" failed with exit code " + std::to_string(code));
}

void PackFile::CreateServerVersionTxt(const std::string& made) const
{
    const std::string folderOfArchives = GetRootDir() + "/patches";
    const std::string published = folderOfArchives + "/" + GetVersionName() + fileFormat;
    Folder::Create(folderOfArchives);
    std::vector<std::string> paths = Folder::Files(folderOfArchives);
    // An archive of the same versions may be there from an earlier run. Taking its path out and
    // adding it again lists it exactly once in either case.
    std::erase(paths, published);
    paths.push_back(published);

    PatchIndex index{.project = projectName};
    for (const std::string& path : paths) {
        const std::string name = std::filesystem::path(path).filename();
        const std::size_t ending = name.rfind(fileFormat);
        // Files without the ending, or with nothing before it, are passed over.
        if (ending == std::string::npos || ending == 0)
            continue;
        // A name shorter than the prefix would otherwise put the start behind the ending, and the
        // length would wrap around.
        const std::size_t start = std::min(patch::PatchNamePrefix.size(), ending);
        const VersionRange range = VersionRange::FromString(name.substr(start, ending - start));
        // The name is put together again to catch anything extra: Q7-1.0.1-1.0.2.QHVZP.bak
        // contains the ending, but differs from the rebuilt name and stops the job.
        if (!range.IsValid() || name != std::string(patch::PatchNamePrefix) + range.ToString() + fileFormat)
            throw std::runtime_error(path + ": a name such as Q7-1.0.1-1.0.2" + fileFormat + " expected");
        // The new archive still has its temporary name, so its digest and size are taken from
        // there.
        const std::string& file = path == published ? made : path;
        index.archives.push_back({range, engine::Md5OfFile(file).UpperCase(), File::Size(file)});
        index.newest = std::max(index.newest, range.to);
    }
    std::ranges::sort(index.archives, {}, &PatchIndex::Archive::range);
    // There is at least one archive, since the published name passes the test above: CheckSettings
    // has fixed its spelling.
    index.oldest = index.archives.front().range.from;
    index.WayFrom(index.oldest);   // throws where a gap would stop the clients
    CheckLastIndex(index);

    // Both are whole before either is published: the disk may be full.
    File::Write(GetIndexPath() + ".new", index.Text());
    // The archive goes first, so that the new index doesn't name an archive that isn't in place
    // yet.
    std::filesystem::rename(made, published);
    std::filesystem::rename(GetIndexPath() + ".new", GetIndexPath());
    engine::Log::Warning("CreateServerVersionTxt end");
}

/// Clients that know only the last index must find their way in the new one, too, though archives may be lost here.
void PackFile::CheckLastIndex(const PatchIndex& index) const
{
    if (!File::Exists(GetIndexPath()))
        return;
    try {
        const PatchIndex last = PatchIndex::Parse(File::ReadAll(GetIndexPath()));
        if (last.project != projectName)
            throw std::runtime_error("it is of the project \"" + last.project + "\", not \"" + projectName + '"');
        index.WayFrom(last.oldest);
    } catch (const std::runtime_error& error) {
        throw std::runtime_error(
            GetIndexPath() + ": " + error.what() +
            ". If you delete this file, the archives alone make the new index, and players whom they "
            "can't update are locked out");
    }
}
