#include "native/file_packages.h"
#include "native/package_writer.h"

#include <gtest/gtest.h>

#include <cstdlib>
#include <filesystem>
#include <fstream>

namespace native {
namespace {

namespace fs = std::filesystem;

class PackagesTest : public testing::Test
{
protected:
    void SetUp() override
    {
        std::string name = fs::temp_directory_path() / "packages-XXXXXX";
        m_folder = mkdtemp(name.data());
        fs::create_directories(m_folder / "assets/package");
        fs::create_directories(m_folder / "shipped/package");
    }
    void TearDown() override
    {
        exp_af_Finalize();
        fs::remove_all(m_folder);
    }

    void Plain(const std::string& path, const std::string& text)
    {
        fs::create_directories((m_folder / path).parent_path());
        std::ofstream(m_folder / path) << text;
    }

    static std::string Read(const std::string& path)
    {
        char* data = nullptr;
        int length = 0;
        bool isRead = exp_af_ReadFileAllBytes(path.c_str(), static_cast<int>(path.size()) + 1, &data, &length);
        std::string text = isRead ? std::string(data, static_cast<std::size_t>(length)) : "(none)";
        exp_af_ReleaseFileBuffer(data);
        return text;
    }

    fs::path m_folder;
};

TEST_F(PackagesTest, TheWritableFolderLiesOverWhatWasShipped)
{
    std::string assets = m_folder / "assets";
    std::string shipped = m_folder / "shipped";
    {
        PackageWriter base(shipped + "/package/lua.png", PackageWriter::Begin::Empty);
        base.Put("Main.lua", "shipped");
        base.Put("types/Vector3.lua", std::string(100000, 'v'));
        base.Put("empty.lua", "");
        base.Commit();
        PackageWriter patch(assets + "/package/lua.png", PackageWriter::Begin::Empty);
        patch.Put("patched.lua", "patched");
        patch.Commit();
    }
    exp_af_SetAlgorithmID(161);
    exp_af_InitPackageLayer(2, assets.c_str(), false);
    exp_af_InitPackageLayer(3, shipped.c_str(), true);
    exp_af_InitPackageLayer(4, assets.c_str(), true);
    for (int layer : {2, 3})
        ASSERT_TRUE(exp_af_OpenFilePackage(layer, "package/lua.png", 15, "lua", 3));
    Plain("assets/configs/Server.xml", "plain");
    Plain("assets/lua/loose.lua", "loose");

    const std::pair<std::string, std::string> cases[] = {
        {"lua/main.lua", "shipped"},
        {"LUA\\.\\x//../Main.LUA", "shipped"},
        {assets + "/./lua/patched.lua", "patched"},
        {"lua/loose.lua", "loose"},
        {"lua/Types/Vector3.lua", std::string(100000, 'v')},
        {"lua/empty.lua", ""},
        {"Configs/server.xml", "plain"},
        {"lua/../../../secret", "(none)"},
        {"lua/missing.lua", "(none)"},
    };
    for (const auto& [path, text] : cases)
        EXPECT_EQ(Read(path), text) << path;
}

TEST_F(PackagesTest, AChangeCutShortLeavesTheOldContent)
{
    std::string path = m_folder / "a.png";
    {
        PackageWriter writer(path, PackageWriter::Begin::Empty);
        writer.Put("kept", "old");
        writer.Commit();
    }
    std::string old;
    {
        std::ifstream file(path, std::ios::binary);
        old.assign(std::istreambuf_iterator<char>(file), {});
    }
    {
        PackageWriter writer(path, PackageWriter::Begin::WithContent);
        writer.Put("kept", "new");
        writer.Commit();
    }
    std::string whole;
    {
        std::ifstream file(path, std::ios::binary);
        whole.assign(std::istreambuf_iterator<char>(file), {});
    }
    auto contentOf = [&](const std::string& bytes) {
        std::ofstream(path, std::ios::binary | std::ios::trunc) << bytes;
        Package package(path);
        auto entry = package.Find("kept");
        return std::string(package.Read(*entry).get(), entry->size);
    };
    EXPECT_EQ(contentOf(whole), "new");
    // The slot is written last, so any part of what follows the old content may be there with the old slots.
    std::string header = old.substr(0, sizeof(PackageHeader));
    for (std::size_t length = old.size(); length <= whole.size(); ++length)
        EXPECT_EQ(contentOf(header + whole.substr(header.size(), length - header.size())), "old") << length;
    // A new slot whose directory didn't reach the disk.
    for (std::size_t length = old.size(); length < whole.size(); ++length)
        EXPECT_EQ(contentOf(whole.substr(0, length)), "old") << length;
}

TEST_F(PackagesTest, DamagedPackagesAreRefusedOrReadAsDamaged)
{
    std::string path = m_folder / "a.png";
    PackageWriter writer(path, PackageWriter::Begin::Empty);
    writer.Put("name", std::string(20000, 'x'));
    writer.Commit();
    std::ifstream file(path, std::ios::binary);
    std::string whole((std::istreambuf_iterator<char>(file)), {});
    for (std::size_t i = 0; i < whole.size(); ++i) {
        std::string damaged = whole;
        damaged[i] = static_cast<char>(damaged[i] ^ 0xff);
        std::ofstream(path, std::ios::binary | std::ios::trunc) << damaged;
        try {
            Package package(path);
            EXPECT_LE(package.FullCheck().size(), 1u);
        } catch (const std::exception&) {
            // refused
        }
    }
}

}   // namespace
}   // namespace native
