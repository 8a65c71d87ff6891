/*
 * Runs the package code and the layered file lookup against real files in a temporary folder that
 * each fixture test gets for itself. Change writes packages through PackageWriter and ContentOf
 * reads them back through Package, while Open and Read go through the exp_af_ functions, which
 * search the layers. Those functions take no handle, so layers, assets folder and algorithm ID are
 * shared by the whole process: a test sets layers up before it opens packages in them, and
 * TearDown ends them. The later fixtures cut, mix or damage a package's bytes, or lay them out by
 * hand, to see what Package accepts. One last test covers the text of IPv6 addresses.
 */
#include "native/file_packages.h"
#include "native/ipv6_address.h"
#include "native/package_writer.h"

#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include <cstdlib>
#include <filesystem>
#include <fstream>
#include <functional>
#include <thread>
#include <zlib.h>

namespace native {
namespace {

namespace fs = std::filesystem;

void Write(const fs::path& path, std::string_view bytes)
{
    // A stream doesn't create folders, so a nested path would otherwise write nothing.
    fs::create_directories(path.parent_path());
    std::ofstream(path, std::ios::binary | std::ios::trunc) << bytes;
}

std::string BytesOf(const fs::path& path)
{
    std::ifstream file(path, std::ios::binary);
    // The empty braces are the end iterator. A file that doesn't open gives an empty string.
    return {std::istreambuf_iterator<char>(file), {}};
}

using Files = std::map<std::string, std::string>;

/// Names and contents; what can't be read is "(damaged)".
Files ContentOf(const fs::path& path)
{
    // The constructor throws on a package it doesn't accept; ContentWith turns that into an empty
    // optional.
    const Package package(path);
    Files files;
    for (std::size_t i = 0; i < package.Count(); ++i) {
        const auto [name, entry] = package.At(i);
        const FileBuffer content = package.Read(entry);
        // The length comes from the entry, so empty files and zero bytes survive. A null buffer is
        // a failed read, which spoils this one file and not the whole result.
        files.emplace(name, content ? std::string(content.get(), entry.size) : "(damaged)");
    }
    return files;
}

// With Begin::WithContent the entries that aren't named in files stay as they are; with
// Begin::Empty they are gone.
void Change(const fs::path& path, PackageWriter::Begin begin, const Files& files)
{
    PackageWriter writer(path, begin);
    for (const auto& [name, content] : files)
        writer.Put(name, content);
    // Nothing replaces the old package before this call; a writer destroyed without it leaves the
    // old content in place.
    writer.Commit();
}

class PackagesTest : public testing::Test
{
protected:
    void SetUp() override
    {
        // mkdtemp writes the final name over the six X, so it needs a string of its own that it
        // may change.
        std::string name = fs::temp_directory_path() / "Packages-XXXXXX";
        m_folder = mkdtemp(name.data());
    }
    void TearDown() override
    {
        // Comes before the folder is removed, so that no layer of this test reaches into the next
        // one.
        exp_af_Finalize();
        fs::remove_all(m_folder);
    }

    /// The client's layers, on the folder "writable" and, for what was shipped, "assets/shipped".
    void SetUpLayers()
    {
        // The folders "pck" and "preview" of layers 0 and 1 are left missing;
        // LayersOpenOnlyWhatSuitsThem depends on that.
        fs::create_directories(m_folder / "writable/package");
        fs::create_directories(m_folder / "assets/shipped/package");
        SetAssetsFolder(m_folder / "assets");
        // A layer refuses a package written for another ID: after a switch to 162 the same Open
        // fails.
        exp_af_SetAlgorithmID(161);
        const std::string writable = m_folder / "writable";
        // The last argument says whether the layer's plain files are searched too. Layers 2 and 4
        // share one folder, the first for its packages and the second also for its plain files.
        exp_af_InitPackageLayer(0, (writable + "/pck").c_str(), true);
        exp_af_InitPackageLayer(1, (writable + "/preview").c_str(), false);
        exp_af_InitPackageLayer(2, writable.c_str(), false);
        exp_af_InitPackageLayer(3, "assets://shipped", true);
        exp_af_InitPackageLayer(4, writable.c_str(), true);
    }

    static int Open(int layer, const std::string& file, const std::string& folder)
    {
        // The lengths passed count the terminating zero, hence the + 1.
        return exp_af_OpenFilePackage(layer, file.c_str(), static_cast<int>(file.size()) + 1, folder.c_str(),
                                      static_cast<int>(folder.size()) + 1);
    }

    static std::string Read(const std::string& path, decltype(&exp_af_ReadFileAllBytes) read = exp_af_ReadFileAllBytes)
    {
        char* data = nullptr;
        int length = 0;
        const bool isRead = read(path.c_str(), static_cast<int>(path.size()) + 1, &data, &length);
        // Success and a buffer must go together, also for an empty file, which is how "" is told
        // from "(none)".
        EXPECT_EQ(isRead, data != nullptr) << path;
        const std::string text = isRead ? std::string(data, static_cast<std::size_t>(length)) : "(none)";
        // The buffer belongs to the caller and has to be copied before it is given back.
        exp_af_ReleaseFileBuffer(data);
        return text;
    }

    fs::path m_folder;
};

TEST_F(PackagesTest, PathsFindFilesHoweverTheyAreWritten)
{
    const std::string writable = m_folder / "writable";
    SetUpLayers();
    const std::string longText(100000, 'v');
    Change(writable + "/package/lua.png", PackageWriter::Begin::Empty,
           {{"Main.lua", "main"}, {"types/Vector3.lua", longText}, {"empty.lua", ""}, {"both.lua", "packed"}});
    // The package's entries appear below the folder given here: "Main.lua" answers to
    // "lua/main.lua".
    ASSERT_TRUE(Open(2, "package/lua.png", "Lua"));
    // Present in the package as well. Layer 2's packages are searched before layer 4's plain
    // files, so "packed" wins until the packages are closed.
    Write(writable + "/lua/both.lua", "loose");
    Write(writable + "/lua/loose.lua", "loose");
    // Two folders that differ only in case. A lookup that settled for the first match of "icons"
    // would miss one of the two files.
    Write(writable + "/UI/Icons/Sword.png", "sword");
    Write(writable + "/UI/icons/shield.png", "shield");
    Write(m_folder / "assets/config/platform.xml", "platform");
    Write(m_folder / "beside.txt", "beside");

    const std::pair<std::string, std::string> cases[] = {
        {"lua/main.lua", "main"},
        {"LUA\\.\\types//../Main.LUA", "main"},
        {writable + "/./lua/main.lua", "main"},
        {"assets://shipped/lua/main.lua", "main"},
        {"lua/Types/Vector3.lua", longText},
        {"lua/empty.lua", ""},
        {"lua/both.lua", "packed"},
        {"lua/loose.lua", "loose"},
        {"UI/Icons/Sword.png", "sword"},
        {"ui/ICONS/sword.PNG", "sword"},
        {"UI/icons/shield.png", "shield"},
        {"assets://Config/platform.xml", "platform"},
        {m_folder / "beside.txt", "beside"},
        {m_folder / "Beside.TXT", "beside"},
        {"../beside.txt", "(none)"},   // no way out of the layers
        {"lua/missing.lua", "(none)"},
        {"lua/main.lua/more", "(none)"},
        {"lua", "(none)"},
        {"", "(none)"},
        {"/", "(none)"},
    };
    for (const auto& [path, text] : cases) {
        EXPECT_EQ(Read(path), text) << path;
        EXPECT_EQ(exp_af_IsFileExist(path.c_str()), text != "(none)") << path;
    }
    // This variant passes packages by and sees plain files only.
    EXPECT_EQ(Read("lua/both.lua", exp_af_ReadSepFileAllBytes), "loose");
    EXPECT_EQ(Read("lua/main.lua", exp_af_ReadSepFileAllBytes), "(none)");

    exp_af_CloseAllFilePackages();
    EXPECT_EQ(Read("lua/main.lua"), "(none)");
    EXPECT_EQ(Read("lua/both.lua"), "loose");
}

// Every place that may hold the file has it; taken away one after the other, they come up in the order of the search.
TEST_F(PackagesTest, DebugFilesComeBeforePatchedOnesAndTheseBeforeShippedOnes)
{
    // The index is the layer's number. Each content ends in that digit, from which the loop below
    // learns where a file came from.
    const std::string folders[] = {"pck", "preview", "patched", "shipped", "writable"};
    exp_af_SetAlgorithmID(161);
    for (int layer = 0; layer < 5; ++layer) {
        const fs::path base = m_folder / folders[layer];
        Write(base / "lua/x.lua", "plain " + std::to_string(layer));
        Change(base / "lua.png", PackageWriter::Begin::Empty, {{"x.lua", "packed " + std::to_string(layer)}});
        // Layers 1 and 2 are set up without plain files, so "plain 1" and "plain 2" never come up
        // although they exist on disk.
        ASSERT_TRUE(exp_af_InitPackageLayer(layer, base.c_str(), layer != 1 && layer != 2));
        ASSERT_TRUE(Open(layer, "lua.png", "lua"));
    }

    std::vector<std::string> found;
    // Each round removes the file that was just found, so the next read falls through to the next
    // place. The loop ends once no place is left.
    for (std::string text = Read("lua/x.lua"); text != "(none)"; text = Read("lua/x.lua")) {
        found.push_back(text);
        const int layer = text.back() - '0';
        const fs::path base = m_folder / folders[layer];
        if (text.starts_with("plain")) {
            fs::remove(base / "lua/x.lua");
        } else {
            // A package can't lose its file by deletion on disk alone, so an empty one takes its
            // place and is opened again under the same folder.
            WriteEmptyPackage(base / "lua.png");
            ASSERT_TRUE(Open(layer, "lua.png", "lua"));
        }
    }
    EXPECT_THAT(found, testing::ElementsAre("plain 0", "packed 0", "packed 1", "packed 2", "plain 4", "packed 4",
                                            "plain 3", "packed 3"));
}

TEST_F(PackagesTest, LayersOpenOnlyWhatSuitsThem)
{
    SetUpLayers();
    const fs::path writable = m_folder / "writable";
    // Both entries can answer to "lua/x.lua", depending on whether the folder is cut off before
    // the package is searched.
    Change(writable / "package/lua.png", PackageWriter::Begin::Empty, {{"lua/x.lua", "full"}, {"x.lua", "short"}});

    // The causes differ: no such file, a layer that was never set up, and a folder of more than
    // one part.
    EXPECT_FALSE(Open(2, "package/missing.png", "lua"));
    EXPECT_FALSE(Open(5, "package/lua.png", "lua"));
    EXPECT_FALSE(Open(2, "package/lua.png", "lua/types"));
    exp_af_SetAlgorithmID(162);
    EXPECT_FALSE(Open(2, "package/lua.png", "lua"));
    exp_af_SetAlgorithmID(161);
    EXPECT_TRUE(Open(2, "package/lua.png", "lua"));
    EXPECT_EQ(Read("lua/x.lua"), "short");
    // Takes effect on the package that is already open: the name looked up changes from "x.lua" to
    // "lua/x.lua".
    exp_af_SetKeepFullPath(2, true);
    EXPECT_EQ(Read("lua/x.lua"), "full");

    // The folder of layer 0 was missing when the layer was set up.
    Write(writable / "pck/lua/x.lua", "late");
    // Layer 0 is searched first, so "late" would win here if its folder were looked for again.
    EXPECT_EQ(Read("lua/x.lua"), "full");
}

TEST_F(PackagesTest, PlainFilesThatAppearLaterAreFound)
{
    SetUpLayers();
    for (const char* name : {"new", "New2", "new3"}) {
        const std::string path = std::string("Folder_") + name + "/File.txt";
        // The miss has to come first: a remembered miss or folder listing would make the read
        // after the write fail.
        EXPECT_EQ(Read(path), "(none)");
        Write(m_folder / "writable" / path, name);
        EXPECT_EQ(Read(path), name);
        EXPECT_EQ(Read("folder_" + std::string(name) + "/file.txt"), name);
    }
}

TEST_F(PackagesTest, ThreadsReadAtOnce)
{
    SetUpLayers();
    Files files;
    // Sizes run from 0 for file0 to 19800 for file99, and neighbours differ in their digit, so
    // mixed-up buffers show.
    for (int i = 0; i < 100; ++i)
        files["file" + std::to_string(i)] =
            std::string(static_cast<std::size_t>(i) * 200, static_cast<char>('0' + i % 10));
    Change(m_folder / "assets/shipped/package/data.png", PackageWriter::Begin::Empty, files);
    ASSERT_TRUE(Open(3, "package/data.png", "data"));
    Write(m_folder / "writable/ui/plain.txt", "plain");

    // Declared after files, so the threads are joined before the map they refer to is destroyed,
    // and before TearDown ends the layers.
    std::vector<std::jthread> threads;
    for (int thread = 0; thread < 4; ++thread) {
        threads.emplace_back([&files] {
            for (const auto& [name, content] : files) {
                EXPECT_EQ(Read("data/" + name), content);
                EXPECT_EQ(Read("UI/plain.txt"), "plain");
            }
        });
    }
}

TEST_F(PackagesTest, AFolderBecomesAPackage)
{
    const fs::path folder = m_folder / "Sources";
    const fs::path package = m_folder / "lua.png";
    Write(folder / "Main.lua", "main");
    Write(folder / "Types/Vector2.lua", std::string(50000, 'x'));
    Write(folder / "empty", "");
    WritePackage(folder, package);
    // Entry names are relative to the folder and in lower case.
    EXPECT_EQ(ContentOf(package),
              (Files{{"main.lua", "main"}, {"types/vector2.lua", std::string(50000, 'x')}, {"empty", ""}}));
    EXPECT_LT(fs::file_size(package), 10000) << "long texts are compressed";
    EXPECT_TRUE(Package(package).FullCheck().empty());

    // A package that can't be made leaves the old one and nothing else.
    Write(folder / "main.LUA", "second");
    // "Main.lua" and "main.LUA" become the same entry name, which a package can't hold twice.
    EXPECT_THROW(WritePackage(folder, package), std::exception);
    EXPECT_THROW(PackageWriter(package, PackageWriter::Begin::Empty).Put("..", "no name"), std::exception);
    EXPECT_EQ(ContentOf(package).size(), 3u);
    // Just "Sources" and "lua.png": the failed attempts left no temporary file behind.
    EXPECT_EQ(std::distance(fs::directory_iterator(m_folder), {}), 2);

    WriteEmptyPackage(package);
    EXPECT_EQ(ContentOf(package), Files());
}

/// A package before and after a change, and the file's bytes then.
class PackageChange : public PackagesTest
{
protected:
    void SetUp() override
    {
        // Comes first, since m_folder is made there.
        PackagesTest::SetUp();
        path = m_folder / "a.png";
        Change(path, PackageWriter::Begin::Empty, before);
        bytesBefore = BytesOf(path);
        PackageWriter writer(path, PackageWriter::Begin::WithContent);
        writer.Put("changed", "new");
        // Names are matched without regard to case, and the result says whether there was such an
        // entry.
        EXPECT_TRUE(writer.Remove("REMOVED"));
        EXPECT_FALSE(writer.Remove("missing"));
        writer.Commit();
        bytesAfter = BytesOf(path);
    }

    /// The content, or none when the package doesn't open.
    std::optional<Files> ContentWith(const std::string& bytes) const
    {
        // The bytes stay at path after the call; tests go on to change or check that file.
        Write(path, bytes);
        try {
            return ContentOf(path);
        } catch (const std::exception&) {
            return std::nullopt;
        }
    }

    // Has to be declared before the two maps, which are initialised from it in order of
    // declaration.
    const std::string text = std::string(9000, 't');   // compressed
    const Files before = {{"changed", "old"}, {"kept", text}, {"removed", "old"}};
    const Files after = {{"changed", "new"}, {"kept", text}};
    fs::path path;
    std::string bytesBefore;
    std::string bytesAfter;
};

TEST_F(PackageChange, AKillLeavesTheOldContentOrTheNew)
{
    ASSERT_EQ(ContentWith(bytesBefore), before);
    ASSERT_EQ(ContentWith(bytesAfter), after);

    // Killed while it appended: the header is still the old one.
    const std::string oldHeader = bytesBefore.substr(0, sizeof(PackageHeader));
    // A change appends content and directory behind the old ones and writes the header last. The
    // old header still points to the old directory, so whatever lies behind that is ignored.
    const std::string appended = oldHeader + bytesAfter.substr(oldHeader.size());
    for (std::size_t size = bytesBefore.size(); size <= appended.size(); ++size) {
        ASSERT_EQ(ContentWith(appended.substr(0, size)), before) << size;
        // The next change goes on from there.
        Change(path, PackageWriter::Begin::WithContent, {{"removed", "again"}});
        // Leftovers of the broken change must not get into the next one, wherever the cut was.
        ASSERT_EQ(ContentOf(path), (Files{{"changed", "old"}, {"kept", text}, {"removed", "again"}})) << size;
    }
    // Killed, or the power gone, while it wrote the slot.
    for (std::size_t size = 0; size <= sizeof(PackageHeader); ++size) {
        // The first size bytes of the header are new and the rest old: 0 gives the old header, the
        // full size the new one. A half-written slot must not pass, and the older one has to take
        // over.
        const auto content = ContentWith(bytesAfter.substr(0, size) + appended.substr(size));
        ASSERT_TRUE(content == before || content == after) << size;
    }
    // A copy that was cut short.
    for (std::size_t size = PackageContentOffset; size < bytesAfter.size(); ++size) {
        const auto content = ContentWith(bytesAfter.substr(0, size));
        // Below the old length no directory is whole, so nothing opens. From there on the new
        // header refers to a directory that is cut off, and the old content is used.
        ASSERT_TRUE(size < bytesBefore.size() ? !content : content == before) << size;
    }
}

TEST_F(PackageChange, WhoReadsMeanwhileKeepsTheOldContent)
{
    Write(path, bytesBefore);
    const Package open(path);
    Change(path, PackageWriter::Begin::WithContent, {{"removed", "new"}, {"kept", "new"}});
    // The change leaves the old bytes where they were, so the open package can still read and
    // check all of them.
    EXPECT_TRUE(open.FullCheck().empty());
    const auto entry = open.Find("removed");
    EXPECT_EQ(std::string(open.Read(*entry).get(), entry->size), "old");
}

TEST_F(PackageChange, NoDamageGoesUnseen)
{
    // Behind the header only the first byte of the gap is tried, then the loop jumps to the
    // content.
    for (std::size_t at = 0; at < bytesAfter.size(); at = at == sizeof(PackageHeader) ? PackageContentOffset : at + 1) {
        std::string damaged = bytesAfter;
        // The XOR flips four of the eight bits, so the byte is sure to differ.
        damaged[at] = static_cast<char>(damaged[at] ^ 0x55);
        const auto content = ContentWith(damaged);
        // Opens the package again only when it has just opened. Content that reads as "(damaged)"
        // equals neither map, so FullCheck has to report it.
        EXPECT_TRUE(!content || content == before || content == after || !Package(path).FullCheck().empty()) << at;
    }
}

// Packages laid out by hand, with right CRCs throughout: the format stays readable, and contents that would lead a
// reader astray don't open.
class HandMadePackage : public PackagesTest
{
protected:
    // The defaults describe one valid entry for the five bytes "hello" at 4096, so a case names
    // only the fields in which it departs from that.
    struct Entry
    {
        std::string name = "name";
        std::uint64_t offset = 4096;
        std::uint32_t storedSize = 5;
        std::uint32_t size = 5;
        std::uint16_t method = 0;
        int nameLength = -1;   // that of the name
    };

    // Lowest byte first: Number(4101, 8) is 05 10 and six zero bytes.
    static std::string Number(std::uint64_t value, int bytes)
    {
        std::string text;
        for (int i = 0; i < bytes; ++i)
            text += static_cast<char>(value >> (8 * i));
        return text;
    }

    static std::uint32_t Crc(const std::string& bytes)
    {
        return static_cast<std::uint32_t>(
            crc32(0, reinterpret_cast<const Bytef*>(bytes.data()), static_cast<uInt>(bytes.size())));
    }

    // The bytes in behind follow the last entry and count in the directory's size and CRC, so a
    // refusal is due to the layout and not to a wrong sum.
    bool Opens(const std::vector<Entry>& entries, const std::string& behind = "") const
    {
        std::string directory;
        for (const Entry& entry : entries) {
            const std::size_t length = entry.nameLength < 0 ? entry.name.size() : std::size_t(entry.nameLength);
            directory += Number(entry.offset, 8) + Number(entry.storedSize, 4) + Number(entry.size, 4) +
                         Number(Crc(entry.size == 0 ? "" : "hello"), 4) + Number(entry.method, 2) + Number(length, 2) +
                         entry.name;
        }
        directory += behind;
        // The directory starts at 4101, which is 4096 plus the five bytes of "hello". With its CRC
        // the slot takes 8 + 8 + 8 + 4 + 4 = 32 bytes, as many as the zero bytes put before it.
        std::string slot = Number(4101, 8) + Number(1, 8) + Number(0, 8) + Number(directory.size(), 4);
        // Covers the slot so far and the directory, so neither can change without the other
        // noticing.
        slot += Number(Crc(slot + directory), 4);
        std::string file = "FILEPACK" + Number(1, 4) + Number(161, 4) + std::string(32, '\0') + slot;
        // Fills up with zeros to where the content starts, the default offset of an entry.
        file.resize(4096);
        Write(m_folder / "a.png", file + "hello" + directory);
        try {
            const Package package(m_folder / "a.png");
            return true;
        } catch (const std::exception&) {
            return false;
        }
    }
};

TEST_F(HandMadePackage, OpensWhenItFollowsTheFormat)
{
    // Entries must be sorted by name, as "a/b" and "empty" are.
    ASSERT_TRUE(Opens({{.name = "a/b"}, {.name = "empty", .storedSize = 0, .size = 0}}));
    EXPECT_EQ(ContentOf(m_folder / "a.png"), (Files{{"a/b", "hello"}, {"empty", ""}}));
    EXPECT_TRUE(Package(m_folder / "a.png").FullCheck().empty());
    // Zlib is told only while reading.
    ASSERT_TRUE(Opens({{.size = 0x7fffffff, .method = 1}}));
    // 0x7fffffff is the largest size allowed, so the package opens. "hello" is no zlib data, so
    // the read fails.
    EXPECT_EQ(ContentOf(m_folder / "a.png"), (Files{{"name", "(damaged)"}}));
}

TEST_F(HandMadePackage, DoesNotOpenWhenItLeadsAstray)
{
    // Content of 6 bytes would end at 4102, past the directory's start at 4101. The offset ~0 - 2
    // plus 5 wraps around to 2, which a check of the bare sum would let through.
    const std::pair<const char*, std::vector<Entry>> cases[] = {
        {"content that runs into the directory", {{.storedSize = 6, .size = 6}}},
        {"content behind the end", {{.offset = 1 << 20}}},
        {"offset and size that wrap around", {{.offset = ~0ull - 2}}},
        {"a size that callers can't hold", {{.size = 0x80000000, .method = 1}}},
        {"a stored file of two sizes", {{.size = 500}}},
        {"an unknown method", {{.method = 2}}},
        {"a name longer than the directory", {{.nameLength = 500}}},
        {"no name", {{.name = ""}}},
        {"a way out of the folder", {{.name = "../name"}}},
        {"an absolute name", {{.name = "/name"}}},
        {"the wrong slash", {{.name = "a\\b"}}},
        {"capitals", {{.name = "Name"}}},
        {"no order", {{.name = "b"}, {.name = "a"}}},
        {"one name twice", {{.name = "a"}, {.name = "a"}}},
    };
    for (const auto& [fault, entries] : cases)
        EXPECT_FALSE(Opens(entries)) << fault;
    // 13 bytes are left over, fewer than the 24 that an entry has before its name.
    EXPECT_FALSE(Opens({{}}, "half an entry"));
}

TEST(Ipv6Address, FillsTheBufferOrLeavesItEmpty)
{
    // 32 bytes for the function and one behind them that must stay "x".
    std::string buffer(33, 'x');
    EXPECT_EQ(ex_get_ipv6_addr("::1", buffer.data()), 0);
    EXPECT_EQ(buffer, "::1" + std::string(29, '\0') + "x");
    // The address has 38 characters; the failed call still has to clear all 32 bytes.
    EXPECT_NE(ex_get_ipv6_addr("2001:db8:1111:2222:3333:4444:5555:6666", buffer.data()), 0) << "too long for it";
    EXPECT_EQ(buffer, std::string(32, '\0') + "x");
}

}   // namespace
}   // namespace native
