/*
 * Exercises whole-file reads and writes, folder operations, a store of named floats, MD5, text
 * encodings, Base64, XML parsing and the app's folders. The tests on FilesTest work on real files:
 * they build their paths with Path(), so what they create lies in one temporary folder that the
 * destructor removes, also after a failed expectation. Several provoke real trouble, such as rival
 * writers, a device that refuses data and a limit on file size, and then check what is left on
 * disk. The tests of text, XML and app folders need no fixture and compare fixed inputs with fixed
 * results.
 */
#include "engine/files/app_folders.h"
#include "engine/files/digest.h"
#include "engine/files/file.h"
#include "engine/files/preferences.h"
#include "engine/files/text.h"
#include "engine/files/xml.h"

#include <csignal>
#include <filesystem>
#include <gmock/gmock.h>
#include <sys/resource.h>
#include <thread>

using namespace engine;
using testing::ElementsAre;
using testing::HasSubstr;

namespace {

/// A folder of its own for each test, gone afterwards.
class FilesTest : public testing::Test
{
protected:
    FilesTest()
    {
        // mkdtemp overwrites the six X in place, so the pattern has to be a writable string that
        // ends with them.
        std::string pattern = testing::TempDir() + "files-XXXXXX";
        m_folder = mkdtemp(pattern.data());
    }
    // Runs after the test body, when its local objects, such as an open Preferences, are already
    // gone.
    ~FilesTest() override { Folder::Delete(m_folder); }

    std::string Path(const std::string& name) const { return m_folder + "/" + name; }

    std::string m_folder;
};

TEST_F(FilesTest, AReaderNeverSeesAHalfWrittenFile)
{
    const std::string path = Path("save");
    // Length and letter both differ, so a cut or mixed file equals neither: 200,000 b followed by
    // 100,000 a would be caught.
    const std::string contents[] = {std::string(300'000, 'a'), std::string(200'000, 'b')};
    // The file has to exist before the loop below, or the first read could come before either
    // writer has finished and throw.
    File::Write(path, contents[0]);
    std::atomic<bool> done = false;
    std::thread writers[2];
    for (int i = 0; i < 2; ++i) {
        // The index is captured by value because the loop goes on changing it; the rest is shared
        // by reference and outlives the threads, which are joined below.
        writers[i] = std::thread([&, i] {
            while (!done)
                File::Write(path, contents[i]);
        });
    }
    for (int i = 0; i < 200; ++i) {
        const std::string read = File::ReadAll(path);
        // Compared by hand rather than with EXPECT_EQ, so that a failure prints the size and not
        // hundreds of thousands of letters.
        EXPECT_TRUE(read == contents[0] || read == contents[1]) << read.size();
    }
    // Must come before the joins, since the writers loop until they see it.
    done = true;
    for (std::thread& writer : writers)
        writer.join();
    // Checked after the joins: while a writer is still at work, a file of its own may rightly lie
    // beside the real one.
    EXPECT_THAT(Folder::Files(m_folder), ElementsAre(path)) << "no temporary file is left";
}

TEST_F(FilesTest, ADeviceIsWrittenToAndStays)
{
    const std::string device = Path("device");
    // Every write to /dev/full fails with "no space left". The link gives the device a name inside
    // the test's folder.
    std::filesystem::create_symlink("/dev/full", device);
    EXPECT_THROW(File::Write(device, "abc"), std::system_error);
    // This follows the link, so it also fails if the write had put an ordinary file in the link's
    // place.
    EXPECT_TRUE(std::filesystem::is_character_file(device));
}

TEST_F(FilesTest, WholeFilesAndFolders)
{
    File::Append(Path("log"), "one\n");
    // The length keeps the zero byte and what follows it; without it the string would end after
    // "t". Four bytes and four more give the 8 checked below.
    File::Append(Path("log"), std::string("t\0wo", 4));
    EXPECT_EQ(File::ReadAll(Path("log")), std::string("one\nt\0wo", 8));
    EXPECT_EQ(File::Size(Path("log")), 8);
    EXPECT_FALSE(File::ReadAll("/proc/meminfo").empty()) << "its size is said to be 0";

    // Makes b and b/c in one call.
    Folder::Create(Path("b/c"));
    File::Write(Path("b/c/x"), "deep");
    File::Write(Path("b/a"), "");
    EXPECT_THAT(Folder::Files(m_folder), ElementsAre(Path("log")));
    // ElementsAre checks the order too: the deep listing is sorted by path and names files, not
    // the folders on the way.
    EXPECT_THAT(Folder::Files(m_folder, true), ElementsAre(Path("b/a"), Path("b/c/x"), Path("log")));
    EXPECT_THAT(Folder::Folders(m_folder), ElementsAre(Path("b")));
    EXPECT_TRUE(Folder::Exists(Path("b")) && !File::Exists(Path("b")) && !Folder::Exists(Path("log")));

    // The parents copy/of don't exist yet, and the subfolder c has to come along.
    Folder::Copy(Path("b"), Path("copy/of/b"));
    EXPECT_EQ(File::ReadAll(Path("copy/of/b/c/x")), "deep");

    std::filesystem::create_directory_symlink(Path("b"), Path("copy/link"));
    Folder::Delete(Path("copy"));
    EXPECT_TRUE(!Folder::Exists(Path("copy")) && File::Exists(Path("b/a"))) << "what a link leads to stays";
    // Deleting what is already gone is no error, for folders as for files.
    Folder::Delete(Path("copy"));
    File::Delete(Path("log"));
    File::Delete(Path("log"));

    EXPECT_GT(Folder::FreeBytes(m_folder), 0);
    // An unknown folder is reported as -1, not as an exception.
    EXPECT_EQ(Folder::FreeBytes(Path("missing")), -1);
}

TEST_F(FilesTest, FailuresNameThePathAndTheReason)
{
    // Each of these fails on the same missing entry, so one error code and one piece of text fit
    // them all. The path missing/x contains the path of missing; it also shows that Write doesn't
    // create a parent folder.
    const std::function<void()> failing[] = {
        [&] { File::ReadAll(Path("missing")); },
        [&] { File::Write(Path("missing/x"), ""); },
        [&] { Folder::Files(Path("missing")); },
        [&] { Md5OfFile(Path("missing")); },
    };
    for (const auto& attempt : failing) {
        try {
            attempt();
            ADD_FAILURE() << "no exception";
        } catch (const std::system_error& error) {
            EXPECT_EQ(error.code(), std::errc::no_such_file_or_directory);
            EXPECT_THAT(error.what(), HasSubstr(Path("missing")));
        }
    }
    // The folder exists, so the reason is a different one and just the type of the exception is
    // checked.
    EXPECT_THROW(File::ReadAll(m_folder), std::system_error);
}

TEST_F(FilesTest, PreferencesOutliveTheRun)
{
    // The folder settings isn't there yet: the store has to create it.
    const std::string file = Path("settings/preferences");
    {
        Preferences first(file);
        first.Set("volume", 0.5f);
        // The name holds a real line end as well as a backslash followed by n. Both must come back
        // as they were, though the file keeps one entry a line. The tiny value must survive its
        // way through text.
        first.Set("two\nlines \\n", -1e-30f);
        first.Set("volume", 0.1f);
        EXPECT_EQ(first.Get("missing"), 0);
    }
    File::Append(file, "7 cut o");   // killed in the middle of a line
    {
        Preferences second(file);
        EXPECT_EQ(second.Get("volume"), 0.1f);
        EXPECT_EQ(second.Get("two\nlines \\n"), -1e-30f);
        // A last line without a line end doesn't count, so its name reads as 0 like an unknown
        // one.
        EXPECT_EQ(second.Get("cut o"), 0);
        for (int i = 0; i < 500; ++i)
            second.Set("slider", static_cast<float>(i));
    }
    // Opening the file again is what shrinks it, so this line has to come before the size is
    // checked. Five hundred lines for the slider would take thousands of bytes.
    EXPECT_EQ(Preferences(file).Get("slider"), 499);
    EXPECT_LT(File::Size(file), 100) << "old values are dropped at the start";
    EXPECT_EQ(Preferences(file).Get("volume"), 0.1f);

    // A name so long that there can't be a new file beside it, as on a full disk.
    const std::string alone = Path(std::string(250, 'x'));
    // The name takes 250 of the 255 bytes common file systems allow, which leaves no room for a
    // longer one. The values must load all the same, without the unfinished last line.
    File::Append(alone, "0.5 volume\n7 cut o");
    EXPECT_EQ(Preferences(alone).Get("volume"), 0.5f);
}

TEST_F(FilesTest, PreferencesGetOverAFullDisk)
{
    const std::string file = Path("preferences");
    Preferences first(file);
    first.Set("volume", 0.5f);

    // Going over the limit on file size sends this signal, which would end the process. Ignored,
    // the write itself fails and can be reported.
    std::signal(SIGXFSZ, SIG_IGN);
    rlimit unlimited;
    getrlimit(RLIMIT_FSIZE, &unlimited);
    // The hard limit stays as it is, because an ordinary process couldn't raise it again. With 8
    // bytes of room, a line such as "0.25 volumes" breaks off after "0.25 vol".
    const rlimit full{static_cast<rlim_t>(File::Size(file) + 8), unlimited.rlim_max};   // in the middle of the line
    setrlimit(RLIMIT_FSIZE, &full);
    EXPECT_THROW(first.Set("volumes", 0.25f), std::system_error);
    // The limit holds for the whole process, so it is lifted before anything else is written.
    setrlimit(RLIMIT_FSIZE, &unlimited);

    // Simply appended, this entry would run into the broken line and spoil both. The value that
    // failed before must reach the file now as well.
    first.Set("sharpness", 3);
    // Opened while the first store is still alive, so the values must be in the file by the time
    // Set returns.
    const Preferences second(file);
    EXPECT_EQ(second.Get("volume"), 0.5f);
    EXPECT_EQ(second.Get("volumes"), 0.25f);
    EXPECT_EQ(second.Get("sharpness"), 3);
}

TEST_F(FilesTest, Md5OfTextsAndFiles)
{
    EXPECT_EQ(Md5("abc").UpperCase(), "900150983CD24FB0D6963F7D28E17F72");
    EXPECT_EQ(Md5("").LowerCase(), "d41d8cd98f00b204e9800998ecf8427e");
    // MD5 works on blocks of 64 bytes: 200,001 is 3125 blocks and one byte over, so the last block
    // is a partial one.
    const std::string large(200'001, 'x');
    File::Write(Path("large"), large);
    EXPECT_EQ(Md5OfFile(Path("large")), Md5(large));
}

TEST(Text, EncodingsByName)
{
    // One ASCII letter and two Chinese characters: 5 bytes in GBK, 6 in UTF-16. U+4F60 is written
    // low byte first, as 60 4f.
    const std::string both = "A\u4f60\u597d";
    EXPECT_EQ(EncodeText(both, "GBK"), "A\xc4\xe3\xba\xc3");
    EXPECT_EQ(DecodeText("A\xc4\xe3\xba\xc3", "gbk"), both);
    EXPECT_EQ(EncodeText(both, "UTF-16LE"), std::string("A\0\x60\x4f\x7d\x59", 6));
    EXPECT_EQ(DecodeText(std::string("A\0\x60\x4f\x7d\x59", 6), "utf-16le"), both);
    // Encoding puts a question mark for a character the target lacks; decoding, tested below, uses
    // U+FFFD.
    EXPECT_EQ(EncodeText("\U0001F600 is none", "GBK"), "? is none");
    const std::string large(5000, 'x');
    EXPECT_EQ(DecodeText(EncodeText(large, "UTF-16LE"), "UTF-16LE"), large);
    // To iconv the ending //IGNORE means that unconvertible characters are dropped. Here it makes
    // the name an unknown one, like the empty name.
    for (const char* unknown : {"nonsense", "", "GBK//IGNORE"})
        EXPECT_THROW(DecodeText("x", unknown), std::invalid_argument) << unknown;
}

TEST(Text, WhatCannotBeReadBecomesAReplacementCharacter)
{
    // A sequence that began well and broke off gives one replacement: e4 bd before "!" is one.
    // Bytes that can't belong together give one each: c0 80 is two, ed a0 80 is three, and f4 90
    // is two because at most 8f may follow f4.
    const struct
    {
        // A std::string, since the UTF-16 case has a zero byte inside; none of the expected texts
        // has one.
        std::string bytes;
        const char* encoding;
        const char* text;
    } cases[] = {
        {"caf\xc3\xa9", "UTF-8", "caf\u00e9"},
        {"a\xff z", "UTF-8", "a\ufffd z"},
        {"\xe4\xbd", "UTF-8", "\ufffd"},                                    // cut off
        {"\xe4\xbd!\x80", "UTF-8", "\ufffd!\ufffd"},                        //
        {"\xc0\x80", "UTF-8", "\ufffd\ufffd"},                              // written too long
        {"\xed\xa0\x80", "UTF-8", "\ufffd\ufffd\ufffd"},                    // half of a pair
        {"\xf0\x9f\x98\x80\xf4\x90", "UTF-8", "\U0001F600\ufffd\ufffd"},    // above the last character
        {std::string("\x3d\xd8!\0\x41", 5), "UTF-16LE", "\ufffd!\ufffd"},   // half of a pair, half of a character
        {"\xc4", "GBK", "\ufffd"},
    };
    for (const auto& c : cases)
        EXPECT_EQ(DecodeText(c.bytes, c.encoding), c.text);
}

TEST(Text, Base64)
{
    // Lengths 0 to 4 go through each kind of padding. The last case reaches both special signs: 00
    // ff fe splits into the six-bit values 0, 15, 63, 62, which are A, P, / and +.
    const std::pair<std::string, const char*> cases[] = {
        {"", ""}, {"f", "Zg=="}, {"fo", "Zm8="}, {"foo", "Zm9v"}, {std::string("\0\xff\xfe\xfd", 4), "AP/+/Q=="}};
    for (const auto& [bytes, text] : cases) {
        EXPECT_EQ(EncodeBase64(bytes), text);
        EXPECT_EQ(DecodeBase64(text), bytes);
    }
    EXPECT_EQ(DecodeBase64(" Zm\r\n9v\n"), "foo");
    // Padding must fill up a group of four and end the text; a group left short, a stray sign or
    // anything after the padding is refused.
    for (const char* broken : {"Zg", "Zg=", "Z===", "Zg==Zg==", "Z!==", "=", "Zg=a", "Zm9v="})
        EXPECT_THROW(DecodeBase64(broken), std::invalid_argument) << broken;
}

TEST(Xml, RootsAndFaults)
{
    pugi::xml_document document;
    // The byte order mark, the declaration and the comment are passed over to reach the root.
    // Names differ by case, so b and B are two children.
    pugi::xml_node root =
        ParseXml(document, "\ufeff<?xml version=\"1.0\"?>\n<!-- x -->\n<a><b k='1'/>\n<B>text</B></a>\n");
    EXPECT_STREQ(root.name(), "a");
    EXPECT_STREQ(root.child("b").attribute("k").value(), "1");
    EXPECT_STREQ(root.child("B").child_value(), "text");
    // Parses into the same document again, so root from above isn't used after this point.
    EXPECT_EQ(ParseXml(document, "<a t=\"" + EscapeXml("<&'\">") + "\"/>").attribute("t").value(),
              std::string("<&'\">"));

    // The flag tells a text without any element from a malformed one. Text or a second element
    // beside the root counts as malformed.
    const std::pair<const char*, bool> faults[] = {{"", true},     {"  <!-- only -->", true}, {"text", false},
                                                   {"<a>", false}, {"<a/>x", false},          {"<a/><b/>", false},
                                                   {"<a", false}};
    for (auto [text, isRootMissing] : faults) {
        try {
            ParseXml(document, text);
            ADD_FAILURE() << text;
        } catch (const XmlError& error) {
            EXPECT_EQ(error.isRootMissing, isRootMissing) << text << ": " << error.what();
        }
    }

    try {
        ParseXml(document, "<list>\n<item id='1'/>\n<item id='2'/>\n</lisp>");
        ADD_FAILURE();
    } catch (const XmlError& error) {
        EXPECT_THAT(error.what(), HasSubstr("line 4"));
        EXPECT_STREQ(document.first_child().last_child().attribute("id").value(), "2") << "what came before stays";
    }
}

TEST(AppFolders, ThePersistentFolderIsTheClientsOwn)
{
    const AppFolders& folders = AppFolders::Instance();
    EXPECT_THAT(folders.persistent, testing::EndsWith("/game_client/files"));
    EXPECT_THAT(folders.persistent, testing::StartsWith(folders.settings + "/"));
    EXPECT_EQ(PathOf("assets://config/x.xml"), folders.assets + "/config/x.xml");
    EXPECT_EQ(PathOf("file:///tmp/a b#1"), "/tmp/a b#1");
    EXPECT_EQ(PathOf("/tmp/x"), "/tmp/x");
}

}   // namespace
