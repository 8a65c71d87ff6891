/*
 * Reads and writes the two text lists of an update: the index of archives, each leading from one
 * version to another, and the list of files in one archive. Both parsers cut the text into lines
 * and fields, ignore empty ones, and stop at the first thing that doesn't fit, the index with
 * std::runtime_error and the file list with BadArchive. WayFrom then chains archives of the index
 * up to its newest version. The pieces are views into the text, which must outlive them.
 */
#include "patch/patch_lists.h"

#include "engine/files/safe_path.h"
#include "engine/files/text_pieces.h"
#include "native/package.h"
#include "native/paths.h"
#include "patch/bad_archive.h"

#include <algorithm>
#include <unordered_set>

namespace patch {
namespace {

using Pieces = std::vector<std::string_view>;

/// The pieces between separators that aren't empty.
Pieces SplitAtAny(std::string_view text, const char* separators)
{
    Pieces pieces;
    // For "a  b" the first round takes "a" and moves to 1, the second finds "b" at 3 and moves to
    // 4, where nothing is left. Behind the last piece find_first_of gives npos, and substr cuts
    // the huge length down to the rest.
    for (std::size_t start = 0; (start = text.find_first_not_of(separators, start)) != std::string_view::npos;) {
        pieces.push_back(text.substr(start, text.find_first_of(separators, start) - start));
        start += pieces.back().size();
    }
    return pieces;
}

Pieces LinesOf(std::string_view text)
{
    // Empty lines vanish here, so the line numbers in error messages don't count them.
    return SplitAtAny(engine::WithoutByteOrderMark(text), "\r\n");
}

Pieces FieldsOf(std::string_view line)
{
    return SplitAtAny(line, " \t");
}

/// -1 unless the text is a number from 0 on.
std::int64_t ParseCount(std::string_view text)
{
    // The maximum turns any negative number into -1 too, so callers need just one test.
    return std::max<std::int64_t>(engine::ParseDigits<std::int64_t>(text).value_or(-1), -1);
}

/// Newest as `to`, oldest as `from`.
VersionRange ParseVersionLine(std::string_view line)
{
    const Pieces fields = SplitAtAny(line, " \t/");
    if (fields.size() != 3 || fields[0] != "Version:")
        return {};
    // The line names the newest version first, but a range starts with `from`: "Version:
    // 1.2.0/1.0.0" becomes 1.0.0 to 1.2.0.
    return {VersionInfo::FromString(fields[2]), VersionInfo::FromString(fields[1])};
}

[[noreturn]] void RefuseIndex(const std::string& expected, std::size_t line, std::string_view found)
{
    // `line` counts from 0, the message from 1. The quote is cut to 100 characters, which keeps
    // the message short when the text is no index at all.
    throw std::runtime_error("patch index: " + expected + " expected in line " + std::to_string(line + 1) +
                             ", found \"" + std::string(found.substr(0, 100)) + '"');
}

PatchIndex::Archive ParseArchiveLine(std::string_view line, std::size_t number)
{
    const Pieces fields = FieldsOf(line);
    if (fields.size() != 3)
        RefuseIndex("versions, MD5 and length", number, line);
    // Built first and checked afterwards, as bad parts show in the values: a length that is no
    // number is -1, and a range without a hyphen is left at its default.
    PatchIndex::Archive archive{VersionRange::FromString(fields[0]), std::string(fields[1]), ParseCount(fields[2])};
    if (!archive.range.IsValid())
        RefuseIndex("two versions", number, fields[0]);
    if (archive.md5.size() != 32 || archive.md5.find_first_not_of("0123456789abcdefABCDEF") != std::string::npos)
        RefuseIndex("an MD5", number, fields[1]);
    if (archive.length < 0)
        RefuseIndex("a length", number, fields[2]);
    return archive;
}

}   // namespace

VersionRange VersionRange::FromString(std::string_view text)
{
    const std::size_t hyphen = text.find('-');
    if (hyphen == std::string_view::npos)
        return {};
    // Split at the first hyphen: "1.0.0-1.1.0" leads from 1.0.0 to 1.1.0.
    return {VersionInfo::FromString(text.substr(0, hyphen)), VersionInfo::FromString(text.substr(hyphen + 1))};
}

VersionInfo PatchIndex::ParseNewest(std::string_view text)
{
    const Pieces lines = LinesOf(text);
    // Looks at nothing but the first line, so damage further down goes unnoticed here, unlike in
    // Parse.
    return lines.empty() ? VersionInfo::MakeInvalid() : ParseVersionLine(lines[0]).to;
}

PatchIndex PatchIndex::Parse(std::string_view text)
{
    Pieces lines = LinesOf(text);
    // Missing lines become empty ones, so a text that is too short fails the checks below with a
    // normal message and isn't read past its end.
    lines.resize(std::max<std::size_t>(lines.size(), 2));
    const VersionRange covered = ParseVersionLine(lines[0]);
    if (!covered.IsValid())
        RefuseIndex("\"Version:\" and two versions", 0, lines[0]);
    const Pieces project = FieldsOf(lines[1]);
    if (project.size() != 2 || project[0] != "Project:")
        RefuseIndex("\"Project:\" and a name", 1, lines[1]);

    PatchIndex index{covered.to, covered.from, std::string(project[1])};
    for (std::size_t i = 2; i < lines.size(); ++i)
        index.archives.push_back(ParseArchiveLine(lines[i], i));
    return index;
}

// Parse reads this back: the newest version comes first, and the run of spaces counts as one
// separator.
std::string PatchIndex::Text() const
{
    std::string text = "Version:    " + newest.ToString() + "/" + oldest.ToString() + "\nProject:    " + project + "\n";
    for (const Archive& archive : archives)
        text += archive.range.ToString() + "    " + archive.md5 + "    " + std::to_string(archive.length) + "\n";
    return text;
}

// Takes the archive that leads furthest at each step: from 1.0.0, one to 1.3.0 wins over one to
// 1.1.0, and the search goes on from 1.3.0. The way is empty when `local` is the newest version or
// above it. The loop relies on Fits to accept only archives that lead beyond `local`; otherwise it
// would not advance.
std::vector<PatchIndex::Archive> PatchIndex::WayFrom(VersionInfo local) const
{
    std::vector<Archive> way;
    for (; local < newest; local = way.back().range.to) {
        const Archive* best = nullptr;
        for (const Archive& each : archives) {
            // Of two archives with the same end, the one with the later start wins, as it spans
            // fewer versions.
            if (each.range.Fits(local) &&
                (!best || std::pair(each.range.to, each.range.from) > std::pair(best->range.to, best->range.from)))
                best = &each;
        }
        if (!best)
            throw std::runtime_error("patch index: no archive leads from version " + local.ToString() + " to " +
                                     newest.ToString());
        way.push_back(*best);
    }
    return way;
}

FileList FileList::Parse(std::string_view text)
{
    const Pieces lines = LinesOf(text);
    // An empty text gets an empty header, which the next check refuses.
    const Pieces header = lines.empty() ? Pieces() : FieldsOf(lines[0]);
    if (header.size() != 5 || header[0] != "#")
        throw BadArchive("inc: \"# from to project count\" expected in line 1");
    // "# 1.0.0 1.1.0 game 2" must be followed by exactly two lines, so a list that was cut short
    // is noticed. A count that is no number is -1 and never matches, because the right side is at
    // least 0.
    if (ParseCount(header[4]) != std::ssize(lines) - 1)
        throw BadArchive("inc: " + std::string(header[4]) + " files expected, found " +
                         std::to_string(lines.size() - 1));

    FileList list{{VersionInfo::FromString(header[1]), VersionInfo::FromString(header[2])}, std::string(header[3])};
    std::unordered_set<std::string> names;
    for (std::size_t i = 1; i < lines.size(); ++i) {
        // Stays empty when the line lacks its "+ " or the path isn't safe, so one test below
        // covers both. AppendPath puts a slash in front, which substr(1) takes off again.
        std::string path;
        if (lines[i].starts_with("+ ") && engine::IsSafePath(lines[i].substr(2)))
            native::AppendPath(path, lines[i].substr(2));
        if (path.empty())
            throw BadArchive("inc: \"+ \" and a path inside the folder expected, found \"" + std::string(lines[i]) +
                             '"');
        // The set holds the names as PackageName gives them, so two spellings that differ only in
        // case collide; the list itself keeps the spelling of the line.
        if (!names.insert(native::PackageName(path)).second)
            throw BadArchive("inc: \"" + path.substr(1) + "\" is listed twice (case doesn't count)");
        list.paths.push_back(path.substr(1));
    }
    return list;
}

std::string FileList::Text() const
{
    // The count is taken from `paths` itself, so it agrees with the lines that follow, as Parse
    // demands.
    std::string text = "# " + range.from.ToString() + " " + range.to.ToString() + " " + project + " " +
                       std::to_string(paths.size()) + "\n";
    for (const std::string& path : paths)
        text += "+ " + path + "\n";
    return text;
}

}   // namespace patch
