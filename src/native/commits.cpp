/*
 * Reads the small text files that tell which update of a folder counts, and completes that
 * update's plain files. LastCommit takes the number from the version file; FinishPlainFiles
 * compares it with the one that heads the waiting list and renames only when they are equal. A
 * text file that can't be read counts as one without lines, so it raises no error here.
 */
#include "native/commits.h"

#include "native/package.h"

#include <algorithm>
#include <cerrno>
#include <charconv>
#include <cstdio>
#include <fcntl.h>
#include <system_error>

namespace native {
namespace {

// Takes the whole text or nothing: "17" gives 17, while "", "17 ", "+17" and a number beyond 64
// bits give none.
std::optional<std::uint64_t> ParseCommitNumber(std::string_view text)
{
    std::uint64_t number = 0;
    const auto [end, error] = std::from_chars(text.data(), text.data() + text.size(), number);
    return error == std::errc() && end == text.data() + text.size() ? std::optional(number) : std::nullopt;
}

bool CutPrefix(std::string& line, std::string_view prefix)
{
    if (!line.starts_with(prefix))
        return false;
    line.erase(0, prefix.size());
    return true;
}

}   // namespace

std::vector<std::string> ReadLines(const std::string& path)
{
    std::vector<std::string> lines;
    const File file(path, O_RDONLY);
    const FileBuffer bytes = file ? file.ReadAt(0, file.Size()) : nullptr;
    for (std::string_view rest(bytes.get(), bytes ? file.Size() : 0); !rest.empty();) {
        std::string_view line = rest.substr(0, rest.find('\n'));
        // The last line may lack its '\n'. For a rest of "ab" the size plus 1 is 3, and the
        // minimum keeps the cut at 2.
        rest.remove_prefix(std::min(line.size() + 1, rest.size()));
        if (line.ends_with('\r'))
            line.remove_suffix(1);
        lines.emplace_back(line);
    }
    return lines;
}

std::optional<VersionFile> VersionFile::Read(const std::string& folder)
{
    std::vector<std::string> lines = ReadLines(folder + VersionFilePath);
    if (lines.size() < 2 || !CutPrefix(lines[0], "project:") || !CutPrefix(lines[1], "res:"))
        return std::nullopt;
    VersionFile file{lines[0], lines[1]};
    // A third line that begins otherwise is ignored, but "commit:" with a bad number makes the
    // whole file malformed.
    if (lines.size() > 2 && CutPrefix(lines[2], "commit:") && !(file.commit = ParseCommitNumber(lines[2])))
        return std::nullopt;
    return file;
}

std::string VersionFile::Text() const
{
    return "project:" + project + "\nres:" + version + "\n" +
           (commit ? "commit:" + std::to_string(*commit) + "\n" : "");
}

std::uint64_t LastCommit(const std::string& folder)
{
    const std::optional<VersionFile> file = VersionFile::Read(folder);
    return file ? file->commit.value_or(AnyCommit) : AnyCommit;
}

void FinishPlainFiles(const std::string& folder)
{
    const std::vector<std::string> lines = ReadLines(folder + WaitingListPath);
    if (lines.empty())
        return;
    const std::optional<std::uint64_t> number = ParseCommitNumber(lines[0]);
    if (!number || *number != LastCommit(folder))
        return;
    for (std::size_t i = 1; i < lines.size(); ++i) {
        const std::string target = folder + "/" + lines[i];
        // One that isn't there was renamed before a kill.
        if (std::rename((target + WaitingEnding).c_str(), target.c_str()) != 0 && errno != ENOENT)
            throw std::system_error(errno, std::generic_category(), target);
    }
    // The renames go to disk before the list is deleted. The other way round, a loss of power
    // could bring back the waiting names with no list left to finish them.
    SyncFoldersOf(folder, {lines.begin() + 1, lines.end()});
    std::remove((folder + WaitingListPath).c_str());
}

}   // namespace native
