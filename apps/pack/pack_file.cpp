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
    CreateConfig(CheckSettings());
    PackUpdateFile();
    CreateServerVersionTxt();
}

VersionRange PackFile::CheckSettings() const
{
    const std::string text = version_from + "-" + version_to;
    const VersionRange range = VersionRange::FromString(text);
    if (!range.IsValid() || range.ToString() != text || range.from >= range.to)
        throw std::invalid_argument("two ascending versions such as 1.0.1 and 1.0.2 expected, found " + version_from +
                                    " and " + version_to);
    if (projectName.empty() || projectName.find_first_of(" \t\r\n") != std::string::npos)
        throw std::invalid_argument("a project name without blanks expected, found \"" + projectName + '"');
    if (!fileFormat.starts_with('.') || !engine::IsSafeName(fileFormat))
        throw std::invalid_argument("an ending such as .QHVZP expected, found \"" + fileFormat + '"');
    return range;
}

void PackFile::CreateConfig(const VersionRange& range)
{
    const std::string element = GetCurVersionDir() + "/element";
    Folder::Create(element);
    mIncStrList.clear();
    for (const std::string& file : Folder::Files(element, true)) {
        if (!file.ends_with("/inc"))
            mIncStrList.push_back(file.substr(element.size() + 1));
    }

    // What no client would install is refused here.
    const std::string list = patch::FileList{range, projectName, mIncStrList}.Text();
    for (const std::string& path : patch::FileList::Parse(list).paths) {
        patch::CheckPatchPath(path);
        if (!File::Exists(element + "/" + path))
            throw std::runtime_error("a file name may have no backslash: " + path);
    }
    File::Write(GetCurVersionDir() + "/inc", list);
}

void PackFile::PackUpdateFile() const
{
    for (const std::string& path : mIncStrList)
        PackOneFile(GetCurVersionDir() + "/element/" + path);
    ExecZipFile();
}

void PackFile::PackOneFile(const std::string& filePath)
{
    if (File::Size(filePath) > native::MaxFileSize)
        throw std::length_error(filePath + " is longer than 2 GB");
    const std::string bytes = File::ReadAll(filePath);
    if (patch::AFilePackage_Compress(filePath, bytes.data(), static_cast<int>(bytes.size())) != 0)
        throw std::runtime_error(filePath + " can't be replaced by its data block");
}

void PackFile::ExecZipFile() const
{
    // A new file: the archiver would add to an old archive, and a server must not hand out half of one.
    const std::string source = std::filesystem::absolute(GetCurVersionDir()).lexically_normal();
    const std::string made = source + ".new.7z";
    File::Delete(made);
    const int code = engine::RunProgram({archiver, "a", "-t7z", "-bso0", "-bsp0", made, source});
    if (code != 0 || !File::Exists(made)) {
        File::Delete(made);
        throw std::runtime_error("the archiver \"" + archiver + "\" failed with exit code " + std::to_string(code));
    }
    Folder::Create(GetRootDir() + "/patches");
    std::filesystem::rename(made, GetRootDir() + "/patches/" + GetVersionName() + fileFormat);
}

void PackFile::CreateServerVersionTxt() const
{
    PatchIndex index{.project = projectName};
    for (const std::string& path : Folder::Files(GetRootDir() + "/patches")) {
        const std::string name = std::filesystem::path(path).filename();
        const std::size_t ending = name.rfind(fileFormat);
        if (ending == std::string::npos || ending == 0)
            continue;
        const std::size_t start = std::min(patch::PatchNamePrefix.size(), ending);
        const VersionRange range = VersionRange::FromString(name.substr(start, ending - start));
        if (!range.IsValid() || name != std::string(patch::PatchNamePrefix) + range.ToString() + fileFormat)
            throw std::runtime_error(path + ": a name such as Q7-1.0.1-1.0.2" + fileFormat + " expected");
        index.archives.push_back({range, engine::Md5OfFile(path).UpperCase(), File::Size(path)});
        index.newest = std::max(index.newest, range.to);
    }
    std::ranges::sort(index.archives, {}, &PatchIndex::Archive::range);
    if (!index.archives.empty())
        index.oldest = index.archives.front().range.from;
    File::Write(GetRootDir() + "/version.txt", index.Text());
    engine::Log::Warning("CreateServerVersionTxt end");
}
