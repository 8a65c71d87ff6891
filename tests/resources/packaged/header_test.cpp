/*
 * Checks the dependency header that stands before a packaged bundle, first as bytes and then as
 * the packing tool writes it. The BundleHeader tests save and load headers in memory, with exact
 * bytes, cut or malformed input and random damage. The PackBundlesTest cases put sources into an
 * "in" folder, run the tool as a process of its own, and read the headers under "out" or the
 * errors it left in "said".
 */
#include "fuzz.h"
#include "resources/resources_fixture.h"

using namespace std::string_literals;

namespace resources {
namespace {

ECAssetBundleHeader Loaded(std::string_view bytes)
{
    ECAssetBundleHeader header;
    // Load moves the view it is given past the header. Here that is the local copy, so bytes
    // behind the header are ignored.
    header.Load(bytes);
    return header;
}

TEST(BundleHeader, LiesInTheFileAsTheFormatSays)
{
    const std::string name(127, 'n'), path(200, 'p');
    const ECAssetBundleHeader header{BundleSpecialType::Material, 12, {{name, path}}};
    std::string file;
    header.Save(file);
    // Numbers take four bytes, lowest first. Lengths take seven bits a byte: 127 still fits into
    // 0x7f, while 200 becomes 0xc8 (72 and the continuation bit) and 1 (for 128).
    EXPECT_EQ(file, "\1\0\0\0\1\0\0\0\x0c\0\0\0\1\0\0\0\x7f"s + name + "\xc8\1" + path);

    file[0] = 7;   // any version will do
    file += "bundle";
    std::string_view stream = file;
    ECAssetBundleHeader read;
    read.Load(stream);
    EXPECT_EQ(read, header);
    EXPECT_EQ(stream, "bundle");
}

TEST(BundleHeader, CountsAndLengthsAreNotBelieved)
{
    // Fills version, type and option, so that each case below starts at the dependency count.
    const std::string start(12, '\0');
    // The second case announces 0x7fffffff entries, but its two bytes hold just one empty name and
    // path, so the next entry meets the end.
    for (const std::string& cut :
         {"\0\0\0"s, "\xff\xff\xff\x7f\0\0"s, "\1\0\0\0\xff\xff\xff\xff\7"s, "\1\0\0\0\0\x80"s})
        EXPECT_THROW(Loaded(start + cut), EndOfDataError);
    // A count of -1, and a length whose fifth byte still announces another, are errors of form and
    // must not be reported as a cut file.
    for (const std::string& malformed : {"\xff\xff\xff\xff"s, "\1\0\0\0\x80\x80\x80\x80\x80\0\0"s}) {
        EXPECT_THAT([&] { Loaded(start + malformed); },
                    testing::ThrowsMessage<std::runtime_error>(Not(HasSubstr("more bytes expected"))));
    }
}

TEST(BundleHeader, ADamagedOneIsRefusedOrCanBeWrittenAgain)
{
    std::string good;
    // The path of 130 characters needs a length of two bytes, so damage can also hit a
    // continuation bit.
    ECAssetBundleHeader{{}, 4, {{"_MainTex", "textures/a.png"}, {"", std::string(130, 'x')}}}.Save(good);
    Fuzz fuzz(5000);
    while (fuzz.NextRound()) {
        const std::string damaged = fuzz.Damaged(good);
        std::string again;
        try {
            Loaded(damaged).Save(again);
        } catch (const std::runtime_error&) {
            continue;
        }
        EXPECT_LE(again.size(), damaged.size());
        EXPECT_EQ(Loaded(again), Loaded(damaged));
    }
}

class PackBundlesTest : public ResourcesFixture
{
protected:
    /// What the tool says when it fails.
    std::string Pack() const
    {
        const std::string command = PACK " bundles " + folder + "/in " + folder + "/out 2>" + folder + "/said";
        return std::system(command.c_str()) == 0 ? "" : File::ReadAll(folder + "/said");
    }
    ECAssetBundleHeader HeaderOf(const std::string& path) const
    {
        return Loaded(File::ReadAll(folder + "/out/" + path));
    }
};

TEST_F(PackBundlesTest, ReferencesBecomeDependenciesAndAMaterialsTexturesNamedOnes)
{
    Put("in/Maps/Floor.bytes", "\1\2");
    Put("in/Maps/Floor.bytes.json", R"({"bundleOptions": ["SepFile", "DelayRelease"]})");
    Put("in/t.json", R"({"class": "Texture2D"})");
    Put("in/m.mat.json",
        R"({"class": "Material", "other": [{"asset": "Maps/Floor.bytes"}, {"asset": "Maps/Floor.bytes"}],
        "values": [{"name": "_A", "texture": {"asset": "t.json"}}, {"name": "_B", "texture": {"asset": "t.json"}}]})");
    Put("in/Plain.xml", "<a/>");
    ASSERT_EQ(Pack(), "");
    // Textures come first, once for each name, though "other" stands earlier in the source. The
    // floor is referenced twice but listed once, without a name.
    EXPECT_EQ(HeaderOf("m.mat.z3kext"),
              (ECAssetBundleHeader{BundleSpecialType::Material,
                                   0,
                                   {{"_A", "t.z3kext"}, {"_B", "t.z3kext"}, {"", "maps/floor.bytes.z3kext"}}}));
    EXPECT_EQ(HeaderOf("t.z3kext").specialType, BundleSpecialType::Texture);
    EXPECT_EQ(HeaderOf("maps/floor.bytes.z3kext").option, 12);
    EXPECT_EQ(File::ReadAll(folder + "/out/Plain.xml"), "<a/>");
    EXPECT_EQ(Folder::Files(folder + "/out", true).size(), 4u);
}

TEST_F(PackBundlesTest, MistakesAreExplained)
{
    Put("in/a.json", R"({"class": "X", "next": {"asset": "b.json"}})");
    Put("in/plain.xml", "");
    const std::pair<const char*, const char*> cases[] = {
        {R"({"class": "X", "next": {"asset": "a.json"}})", "circle: a.z3kext -> b.z3kext -> a.z3kext"},
        {R"({"class": "X", "next": {"asset": "plain.xml"}})", "b.json: there is no asset plain.xml"},
        {R"({"class": "X", "bundleOptions": ["Keep"]})", "expected, found Keep"}};
    for (auto [source, error] : cases) {
        Put("in/b.json", source);
        EXPECT_THAT(Pack(), HasSubstr(error));
    }
    // Makes the earlier mistake good, so that the clash of the two lower-cased names is the one
    // left to report.
    Put("in/b.json", R"({"class": "X"})");
    Put("in/B.json", R"({"class": "X"})");
    EXPECT_THAT(Pack(), HasSubstr("another source also becomes b.z3kext"));
}

}   // namespace
}   // namespace resources
