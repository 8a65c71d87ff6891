/*
 * Checks the reading side of patches (versions, translations, the index of archives, 7z files and
 * compressed blocks) and the packing program that writes them. The parsers get small fixed inputs,
 * then damaged copies of valid ones, which they may refuse only with a std::runtime_error. The
 * packing tests run the program as a separate process in a temporary folder and read its output
 * back with Unpack7z, so both sides must agree on one format.
 */
#include "archives.h"
#include "engine/files/file.h"
#include "engine/files/xml.h"
#include "fuzz.h"
#include "patch/bad_archive.h"
#include "patch/seven_zip.h"
#include "patch/string_table.h"

#include <gmock/gmock.h>

namespace patch {
namespace {

using testing::HasSubstr;

TEST(VersionInfo, IsThreeNumbersThatCompareAsNumbers)
{
    for (const auto& [text, written] : Files{{"1.2.3", "1.2.3"}, {" +1.02.3 ", "1.2.3"}, {"0.0.0", "0.0.0"}})
        EXPECT_EQ(VersionInfo::FromString(text).ToString(), written);
    // 2147483648 is one more than a 32-bit int holds: a part that overflows makes the whole
    // version invalid instead of wrapping round.
    for (const char* text : {"", "1.2", "1.2.3.4", "1..3", "1.2.x", "1.2.2147483648"})
        EXPECT_EQ(VersionInfo::FromString(text), VersionInfo::MakeInvalid()) << text;
    EXPECT_EQ(VersionInfo::FromString("-1.2.3"), (VersionInfo{-1, 2, 3}));
    EXPECT_EQ(VersionInfo::FromString("1.2.-3").ToString(), "--");
    EXPECT_LT((VersionInfo{1, 9, 9}), (VersionInfo{1, 10, 0}));
    EXPECT_LT(VersionInfo::MakeInvalid(), VersionInfo{});
}

TEST(StringTable, TranslatesWhatItKnows)
{
    StringTable table;
    // The byte order mark and the XML comment are skipped. The second entry for a replaces the
    // first; b has no translation and comes back as its own key, and so does A, since keys are
    // case-sensitive.
    EXPECT_TRUE(table.LoadText("\xEF\xBB\xBF<t><a origin='a' translation='1'/><b origin='b'/><!-- -->"
                               "<c origin='a' translation='2'/></t>"));
    EXPECT_EQ(table["a"] + table["b"] + table["A"], "2bA");
    // A load drops the old entries, so a is unknown again. Reading ends at the element without an
    // origin: the entry for b before it is kept, the one for c behind it is not.
    EXPECT_FALSE(table.LoadText("<t><a origin='b' translation='1'/><a/><a origin='c' translation='2'/></t>"));
    EXPECT_EQ(table["a"] + table["b"] + table["c"], "a1c");
    EXPECT_FALSE(table.LoadText("\xEF\xBB\xBF"));
    EXPECT_THROW(table.LoadText("<t><a></t>"), engine::XmlError);

    EXPECT_THAT(Utility::AddRandomParamToUrl("u"), testing::MatchesRegex("u\\?r=[0-9]+"));
    EXPECT_THAT(Utility::AddRandomParamToUrl("u?a"), testing::MatchesRegex("u\\?a&r=[0-9]+"));
}

TEST(PatchIndex, TheWayTakesTheLongestStepsAndAmongThemTheSmallestArchive)
{
    const PatchIndex index = PatchIndex::Parse(IndexOf(
        {{"1.0.1-1.0.2", ""}, {"1.0.1-1.0.5", ""}, {"1.0.3-1.0.5", ""}, {"1.0.5-1.0.10", ""}, {"1.0.6-1.0.7", ""}}));
    // An archive serves versions inside its range, not only the first one. From 1.0.4 two archives
    // reach 1.0.5, and the one with the narrower range wins. Past the newest version the way is
    // empty; below the oldest start no archive applies, which is an error.
    const auto way = [&](int from) {
        std::string text;
        for (const PatchIndex::Archive& archive : index.WayFrom({1, 0, from}))
            text += archive.range.ToString() + " ";
        return text;
    };
    EXPECT_EQ(way(2), "1.0.1-1.0.5 1.0.5-1.0.10 ");
    EXPECT_EQ(way(4), "1.0.3-1.0.5 1.0.5-1.0.10 ");
    EXPECT_EQ(way(6), "1.0.5-1.0.10 ");
    EXPECT_EQ(way(11), "");
    EXPECT_THROW(way(0), std::runtime_error);
}

TEST(DamagedInput, IsRefusedOrHarmless)
{
    const std::string content = std::string(20'000, 'c') + "end";
    const std::string blocks[] = {BlockOf(content), BlockOf("stored")};
    const Files files = PatchOf("1.0.1-1.0.2", {{"lua/a.lua", content}, {"ui/b", "b"}});
    const std::string archives[] = {SevenZip(files), SevenZip(files, "lzma2")};
    const std::string index = IndexOf({{"1.0.1-1.0.2", "a"}, {"1.0.2-1.0.3", "b"}});
    const TemporaryFolder folder;
    // Swallows std::runtime_error alone. Another exception, such as std::out_of_range from
    // files.at() for a name that was never packed, escapes and fails the test.
    const auto mayRefuse = [](auto read) {
        try {
            read();
        } catch (const std::runtime_error&) {}
    };

    Fuzz fuzz(400);
    while (fuzz.NextRound()) {
        const std::size_t kind = fuzz.Below(2);
        folder.Write("block", fuzz.Damaged(blocks[kind]));
        mayRefuse([&] {
            std::string unpacked;
            DataBlock(folder / "block", "block").Unpack([&](std::string_view piece) { unpacked += piece; });
            // Reached only when Unpack did not throw, so pieces handed out before a refusal are
            // not judged.
            EXPECT_TRUE(unpacked == (kind == 0 ? content : "stored"));
        });
        folder.Write("archive", fuzz.Damaged(archives[kind]));
        mayRefuse([&] {
            for (const std::string& name : Unpack7z(folder / "archive", folder / "out"))
                EXPECT_EQ(folder.Read("out/" + name), files.at(name));
        });
        mayRefuse([&] { PatchIndex::Parse(fuzz.Damaged(index)).WayFrom({1, 0, 1}); });
        mayRefuse([&] { FileList::Parse(fuzz.Damaged(files.at("top/inc"))); });
    }
}

TEST(SevenZip, WritesNothingOutsideItsFolder)
{
    const TemporaryFolder folder;
    // Seen from out, b/../../outside/file ends in the folder beside it; the others try
    // backslashes, an absolute path and a link. The harmless entry a comes first, so the check for
    // out below also shows that a refused archive leaves no partial output.
    const Files hostile[] = {{{"a", "a"}, {"b/../../outside/file", "x"}},
                             {{"a", "a"}, {"b\\..\\..\\outside\\file", "x"}},
                             {{"a", "a"}, {folder / "outside/file", "x"}},
                             {{"a", "-> " + folder / "outside"}, {"a/file", "x"}}};
    folder.Write("outside/other", "");
    for (const Files& files : hostile) {
        folder.Write("archive", SevenZip(files));
        EXPECT_THROW(Unpack7z(folder / "archive", folder / "out"), BadArchive);
        EXPECT_FALSE(folder.Has("out") || folder.Has("outside/file"));
    }

    // Nor through a link that was there before.
    folder.Write("archive", SevenZip({{"link/file", "x"}}));
    // The archive unpacks while link is a real folder, so the later refusal comes from the
    // symbolic link put in its place.
    EXPECT_TRUE(Launcher_unpack7zPack(folder / "archive", folder / "out"));
    std::filesystem::remove_all(folder / "out/link");
    std::filesystem::create_directory_symlink(folder / "outside", folder / "out/link");
    EXPECT_FALSE(Launcher_unpack7zPack(folder / "archive", folder / "out"));
    EXPECT_FALSE(folder.Has("outside/file"));
}

class PackPatch : public testing::Test
{
protected:
    // Runs the program through the shell; true only for exit code 0. The arguments are not quoted,
    // so one string can carry several, and each run overwrites the file errors.
    bool Pack(const std::string& arguments) const
    {
        return std::system((PACK " patch " + folder.Path() + " " + arguments + " 2>" + folder / "errors").c_str()) == 0;
    }
    TemporaryFolder folder;
};

TEST_F(PackPatch, WritesArchivesAndTheirIndex)
{
    const std::string text(10'000, 't');
    folder.Write("Q7-0.0.1-0.0.2/element/models/element_fire.png", text);
    folder.Write("Q7-0.0.1-0.0.2/element/ui/火.png", "");
    folder.Write("Q7-0.0.1-0.0.2/element/gone", "");
    folder.Write("Q7-0.0.2-0.0.10/element/new", "");
    // The later range is packed first and the earlier one twice, yet the index must hold one line
    // for each range, sorted by number, with 0.0.10 after 0.0.2.
    ASSERT_TRUE(Pack("0.0.2 0.0.10 game"));
    ASSERT_TRUE(Pack("0.0.1 0.0.2 game"));
    std::filesystem::remove(folder / "Q7-0.0.1-0.0.2/element/gone");
    ASSERT_TRUE(Pack("0.0.1 0.0.2 game"));

    const auto line = [&](const std::string& range) {
        const std::string archive = folder.Read("Patch/patches/Q7-" + range + ".QHVZP");
        return range + "    " + engine::Md5(archive).UpperCase() + "    " + std::to_string(archive.size()) + "\n";
    };
    EXPECT_EQ(folder.Read("Patch/version.txt"),
              "Version:    0.0.10/0.0.1\nProject:    game\n" + line("0.0.1-0.0.2") + line("0.0.2-0.0.10"));
    // The list inc and two files: gone was deleted before the second run and must not linger from
    // the first archive.
    EXPECT_EQ(Unpack7z(folder / "Patch/patches/Q7-0.0.1-0.0.2.QHVZP", folder / "out").size(), 3u);
    EXPECT_EQ(folder.Read("out/Q7-0.0.1-0.0.2/inc"), "# 0.0.1 0.0.2 game 2\n+ models/element_fire.png\n+ ui/火.png\n");
    EXPECT_EQ(folder.Read("out/Q7-0.0.1-0.0.2/element/ui/火.png"), BlockOf(""));
    EXPECT_EQ(folder.Read("out/Q7-0.0.1-0.0.2/element/models/element_fire.png"), BlockOf(text)) << "compressed once";
    EXPECT_LT(BlockOf(text).size(), 100u);
}

TEST_F(PackPatch, FailsWithTheReasonAndLeavesTheIndex)
{
    folder.Write("Q7-1.0.1-1.0.2/element/new", "");
    ASSERT_TRUE(Pack("1.0.1 1.0.2 game --extension .zp"));
    const std::string index = folder.Read("Patch/version.txt");
    for (const char* file :
         {"1.0.2-1.0.4/element/package/lua.png", "1.0.2-1.0.3/element/new", "1.0.3-1.0.4/element/new"})
        folder.Write(std::string("Q7-") + file, "");
    folder.Write("Patch/patches/Q7-old.bad", "");
    for (const auto& [arguments, reason] : Files{{"1.0.2 1.0.3 game --archiver false", "failed with exit code 1"},
                                                 {"1.0.2 1.0.3 game --archiver no_such_program", "no_such_program"},
                                                 {"1.0.2 1.0.3 game --extension .bad", "Q7-old.bad"},
                                                 {"1.0.2 1.0.4 game", "belongs to the client"},
                                                 {"1.0.2 1.0.5 game --extension .zp", "changed files are expected"},
                                                 {"1.0.2 1.0.3 gaem --extension .zp", "of the project \"game\""},
                                                 {"1.0.2 1.0.3 game --extension .new", "leads from version 1.0.1"},
                                                 {"1.0.3 1.0.4 game --extension .zp", "leads from version 1.0.2"},
                                                 {"1.0.2 1.1.0 game", "of one program"},
                                                 {"1.0.2 1.0.1 game", "ascending"}}) {
        EXPECT_FALSE(Pack(arguments));
        EXPECT_THAT(folder.Read("errors"), HasSubstr(reason));
        EXPECT_EQ(folder.Read("Patch/version.txt"), index);
        // These two are the archive of the first run and Q7-old.bad, so a failed run leaves no
        // file of its own.
        EXPECT_EQ(engine::Folder::Files(folder / "Patch/patches").size(), 2u) << "a later index would list the archive";
    }

    // An empty index is refused, while without one the same command succeeds.
    folder.Write("Patch/version.txt", "");
    EXPECT_FALSE(Pack("1.0.2 1.0.3 game --extension .zp"));
    EXPECT_THAT(folder.Read("errors"), HasSubstr("If you delete this file"));
    std::filesystem::remove(folder / "Patch/version.txt");
    EXPECT_TRUE(Pack("1.0.2 1.0.3 game --extension .zp"));
}

}   // namespace
}   // namespace patch
