#pragma once

#include "patch/patch_lists.h"

#include <string>

/// Makes a patch out of a folder of changed files, and the index of a patch server:
///
///     FOLDER/Q7-FROM-TO/element/...           the changed files, as packages hold them; they become data blocks
///     FOLDER/Q7-FROM-TO/inc                   their list
///     FOLDER/Patch/patches/Q7-FROM-TO.QHVZP   both, as a 7z archive
///     FOLDER/Patch/version.txt                the index of all archives there
class PackFile
{
public:
    std::string folder;
    std::string version_from = "0.0.1";
    std::string version_to = "0.0.2";
    std::string projectName = "pelvora-pc";
    std::string fileFormat = ".QHVZP";   // ending of the archives
    std::string archiver = "7z";

    /// Throws when a step fails, when there are no changed files, and when the archives don't lead to the newest version
    /// from the oldest that they or the last index know; the archives and their index then stay as they were.
    void StartPack();

    std::string GetRootDir() const { return folder + "/Patch"; }
    std::string GetIndexPath() const { return GetRootDir() + "/version.txt"; }
    std::string GetVersionName() const { return std::string(patch::PatchNamePrefix) + version_from + "-" + version_to; }
    std::string GetCurVersionDir() const { return folder + "/" + GetVersionName(); }

private:
    patch::VersionRange CheckSettings() const;
    void CreateConfig(const patch::VersionRange& range);
    void PackUpdateFile(const std::string& made) const;
    static void PackOneFile(const std::string& filePath);
    void ExecZipFile(const std::string& made) const;
    void CreateServerVersionTxt(const std::string& made) const;
    void CheckLastIndex(const patch::PatchIndex& index) const;

    std::vector<std::string> mIncStrList;   // relative to "element"
};
