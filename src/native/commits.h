#pragma once

#include <cstdint>
#include <optional>
#include <string>
#include <vector>

// Commits that span packages
// ==========================
// An update changes several packages and plain files below one folder, and all of it counts from one moment on: the
// rename of the version file, whose line "commit:N" names the last update that got through.
//
//  - A package's slot carries the number of the update that wrote it. Readers skip a slot with a higher number than N,
//    and the next writer reuses it. Without a version file, or without that line, the newest slot counts.
//  - A plain file waits beside its target under a longer name. The waiting list names the update and its plain files.
//    Once that update counts they are renamed: by its writer or, if that was killed, when the folder is next opened.
//
// This is the reader's side; the writer is patch::Commit.
namespace native {

/// Paths below the folder of a layer.
inline constexpr const char* PatcherConfigFolder = "/patcher/config";
inline constexpr const char* VersionFilePath = "/patcher/config/game_ver.sw";
/// The update's number, then one relative path a line.
inline constexpr const char* WaitingListPath = "/patcher/config/waiting_files";
/// Appended to the path of a plain file while it waits.
inline constexpr const char* WaitingEnding = ".waiting";

/// The lines "project:NAME", "res:1.5.3" and "commit:N".
struct VersionFile
{
    std::string project;
    std::string version;
    std::optional<std::uint64_t> commit;

    /// None when the folder has no version file, or a malformed one.
    static std::optional<VersionFile> Read(const std::string& folder);
    std::string Text() const;
};

/// The highest update number that counts in the folder's packages.
std::uint64_t LastCommit(const std::string& folder);

/// Renames the waiting plain files if their update counts, and then deletes the list. Throws when a rename fails.
void FinishPlainFiles(const std::string& folder);

/// The lines of a text file without their ends; none when it can't be read.
std::vector<std::string> ReadLines(const std::string& path);

}   // namespace native
