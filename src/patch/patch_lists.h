#pragma once

#include "patch/version_info.h"

#include <vector>

// The two lists that the packing tool writes and the patch engine reads.
namespace patch {

/// What a patch leads from and to.
struct VersionRange
{
    VersionInfo from = VersionInfo::MakeInvalid();
    VersionInfo to = VersionInfo::MakeInvalid();

    /// From "1.0.1-1.0.2"; not valid for any other text.
    static VersionRange FromString(std::string_view text);
    std::string ToString() const { return from.ToString() + "-" + to.ToString(); }
    bool IsValid() const { return from.IsValid() && to.IsValid(); }
    /// Archives hold whole files, so one serves every version on its way.
    bool Fits(const VersionInfo& local) const { return from <= local && local < to; }

    friend auto operator<=>(const VersionRange&, const VersionRange&) = default;
};

/// Before the range in the name of a patch: "Q7-1.0.1-1.0.2".
inline constexpr std::string_view PatchNamePrefix = "Q7-";

/// The server's "version.txt":
///
///     Version:    1.0.3/1.0.1                                       newest, and oldest that can be patched
///     Project:    sample
///     1.0.1-1.0.2    0CC175B9C0F1B6A831C399E269772661    1480       an archive's range, MD5 and length
struct PatchIndex
{
    struct Archive
    {
        VersionRange range;
        std::string md5;
        std::int64_t length = 0;   // bytes
    };

    VersionInfo newest;
    VersionInfo oldest;
    std::string project;
    std::vector<Archive> archives;

    /// Throws std::runtime_error, which names the line.
    static PatchIndex Parse(std::string_view text);
    /// From the first line alone; invalid when that is malformed.
    static VersionInfo ParseNewest(std::string_view text);
    std::string Text() const;

    /// The archives that lead from `local` to the newest version, each as far as any goes. Throws when none fits.
    std::vector<Archive> WayFrom(VersionInfo local) const;
};

/// The file "inc" of an archive:
///
///     # 1.0.1 1.0.2 sample 1          from, to, project, number of files
///     + lua/game.lua                  relative to the folder "element" beside it
struct FileList
{
    VersionRange range;
    std::string project;
    std::vector<std::string> paths;

    /// Throws BadArchive, also for a wrong count, for paths that are not safe, and for two that differ in case only.
    static FileList Parse(std::string_view text);
    std::string Text() const;
};

}   // namespace patch
