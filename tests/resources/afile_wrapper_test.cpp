/*
 * Reads files below a base folder as raw bytes, as text and as a stream, and checks what a missing
 * file does in each style. The fixture gives each test a fresh folder, which has to be set as base
 * before the first read.
 */
#include "resources/afile_wrapper.h"

#include <gtest/gtest.h>

#include <cstdlib>
#include <filesystem>
#include <fstream>

namespace resources {
namespace {

class AFileWrapperTest : public testing::Test
{
protected:
    void SetUp() override
    {
        // mkdtemp overwrites the X characters in place, so name must be a writable string.
        std::string name = std::filesystem::temp_directory_path() / "resources-XXXXXX";
        m_folder = mkdtemp(name.data());
        std::ofstream(m_folder / "text.txt") << "\xE4\xBD\xA0\xFF!";
        std::ofstream(m_folder / "empty.txt");
        AFileWrapper::af_SetBaseDir(m_folder);
    }
    void TearDown() override
    {
        native::exp_af_Finalize();
        std::filesystem::remove_all(m_folder);
    }

    std::filesystem::path m_folder;
};

TEST_F(AFileWrapperTest, FilesComeAsBytesTextOrStream)
{
    EXPECT_EQ(AFileWrapper::af_ReadFileAllBytes("text.txt"), "\xE4\xBD\xA0\xFF!");
    // As text, the invalid byte FF becomes the replacement character EF BF BD; the raw bytes keep
    // it.
    EXPECT_EQ(AFileWrapper::af_ReadAllText("text.txt"), "\xE4\xBD\xA0\xEF\xBF\xBD!");
    EXPECT_EQ(AFileWrapper::af_ReadFileAllBytes("empty.txt"), "");

    AFileMemoryStream first = AFileWrapper::af_OpenRead("text.txt");
    char bytes[8] = {};
    EXPECT_EQ(first.Read(bytes, 3), 3);
    AFileMemoryStream stream = std::move(first);
    // The position moves along with the stream: 3 of 5 bytes are read, so 2 remain.
    EXPECT_EQ(stream.Read(bytes, 8), 2);
    EXPECT_EQ(bytes[1], '!');
    EXPECT_EQ(stream.Read(bytes, 8), 0);
    stream.SetPosition(4);
    EXPECT_EQ(stream.Read(bytes, 1), 1);
    EXPECT_EQ(bytes[0], '!');
}

TEST_F(AFileWrapperTest, MissingFilesAreNoneOrRaise)
{
    EXPECT_FALSE(AFileWrapper::af_ReadFileAllBytes("missing.txt"));
    try {
        AFileWrapper::af_OpenRead("missing.txt");
        FAIL();
    } catch (const std::exception& error) {
        EXPECT_STREQ(error.what(), "failed to read file: missing.txt");
    }
}

}   // namespace
}   // namespace resources
