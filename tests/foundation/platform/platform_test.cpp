/*
 * Checks the platform helpers by calling them and comparing what they return with expected values.
 * The configuration test writes XML into a temporary folder that takes the place of the
 * application's assets, and switches static settings to steer which file is read. Its steps build
 * on each other, as each call sees what earlier calls left in PlatformConfig. The other tests run
 * tables of cases through functions that format sizes, pick a graphics rank, settle the screen's
 * sleep timeout and compare free disk space.
 */
#include "engine/device/device.h"
#include "engine/files/app_folders.h"
#include "engine/files/file.h"
#include "foundation/platform/ec_platform_info.h"
#include "foundation/platform/performance.h"
#include "foundation/platform/platform_config.h"
#include "foundation/platform/sleep_timeout_manager.h"
#include "foundation/platform/sys_info.h"
#include "script/entry_point_settings.h"

#include <gmock/gmock.h>

#include <cstdlib>
#include <filesystem>

namespace foundation {
namespace {

using Settings = script::EntryPointSettings;

class PlatformConfigTest : public testing::Test
{
protected:
    PlatformConfigTest()
    {
        // mkdtemp replaces the X's in the buffer it is given, so the path has to be a string that
        // may be written to, not a literal.
        std::string name = std::filesystem::temp_directory_path() / "platform-XXXXXX";
        m_folder = mkdtemp(name.data());
        AppFolders::Instance().assets = m_folder;
        Folder::Create(m_folder + "/config");
    }
    ~PlatformConfigTest() override { Folder::Delete(m_folder); }

    void Write(const std::string& name, const std::string& text) { File::Write(m_folder + "/config/" + name, text); }

    std::string m_folder;
};

// In one piece, since what has been read holds for the process.
TEST_F(PlatformConfigTest, EachFileIsReadWhereItsModeSaysAndKept)
{
    // Without a file the platform is empty, and that answer is kept: the file written next changes
    // nothing while the game counts as online. The region has no such empty answer and throws.
    EXPECT_EQ(PlatformConfig::GetPlatForm(), "") << "no file";
    EXPECT_THROW(PlatformConfig::GetSpecialRegion(), std::runtime_error);
    Write("platform.xml", "<platform value='default'/>");
    EXPECT_EQ(PlatformConfig::GetPlatForm(), "") << "read once";
    // Offline, the file is read again at a call, so the text written above now counts. Its value
    // 'default' comes out as "android", while 'handheld' is passed on as it stands.
    Settings::IsOffline = true;
    EXPECT_EQ(PlatformConfig::GetPlatForm(), "android");
    Write("platform.xml", "<platform value='handheld' special_region='tw'/>");
    EXPECT_EQ(PlatformConfig::GetPlatForm(), "handheld") << "offline it may change";
    EXPECT_EQ(PlatformConfig::GetSpecialRegion(), "tw");
    // The element has no value attribute. Both the platform and the region keep what the last good
    // file gave them.
    Write("platform.xml", "<platform/>");
    EXPECT_EQ(PlatformConfig::GetPlatForm(), "handheld") << "a bad file changes nothing";
    EXPECT_EQ(PlatformConfig::GetSpecialRegion(), "tw");
    Settings::IsOffline = false;

    // This failure is not kept, unlike the missing platform file above: later calls in the same
    // process do load a configuration.
    EXPECT_THROW(PlatformConfig::GetAllConfig(), std::runtime_error) << "no file";
    // The platform is "handheld" by now, so that section is looked up. There are two of them, and
    // the checks below find the content of the first. The XML comment between the packs must not
    // become a pack, and empty attributes are accepted.
    Write("all_platform_config.xml", "<all><handheld><resource_update address='1'/>"
                                     "<expansion_pack><a id='x' name='X' url='u' md5='m'/><!-- --><b id='y' name='' "
                                     "url='' md5=''/></expansion_pack></handheld><handheld/></all>");
    Settings::platform_config_path_by_web = m_folder + "/web.xml";
    // Section names are compared with their case, so "Handheld" does not serve "handheld". Loading
    // then answers false, and asking for a section throws.
    File::Write(m_folder + "/web.xml", "<all><Handheld/></all>");
    EXPECT_FALSE(PlatformConfig::GetAllConfig()) << "a downloaded file is used, without a section for us";
    EXPECT_THROW(PlatformConfig::GetConfig("dir_server"), std::runtime_error);
    // The web path is still set here, so this flag alone leads back to the shipped file. Both
    // settings are static and are put back for whatever runs next.
    Settings::NoResourceUpdate = true;
    EXPECT_TRUE(PlatformConfig::GetAllConfig()) << "the shipped one";
    Settings::NoResourceUpdate = false;
    Settings::platform_config_path_by_web.clear();

    // Once a configuration is loaded, a section it lacks gives an empty result, where the same
    // call threw before.
    EXPECT_FALSE(PlatformConfig::GetConfig("dir_server"));
    EXPECT_EQ(RequireAttribute(PlatformConfig::GetResourceUpdateConfig(), "address"), "1");
    EXPECT_THROW(RequireAttribute(PlatformConfig::GetResourceUpdateConfig(), "project"), XmlError);
    const std::vector<ExpansionPackInfo> packs = PlatformConfig::GetExpansionPackInfoList();
    ASSERT_EQ(packs.size(), 2u);
    EXPECT_EQ(packs[0].id + packs[0].name + packs[0].url + packs[0].md5, "xXum");
    EXPECT_EQ(packs[1].id, "y");
    {
        // The document dies at the end of this block, and its nodes with it. The value read
        // afterwards must therefore come from a copy, not from a handle into this document.
        pugi::xml_document other;
        PlatformConfig::SetResourceUpdateConfig(ParseXml(other, "<u address='2'/>"));
    }
    EXPECT_STREQ(PlatformConfig::GetResourceUpdateConfig().attribute("address").value(), "2");
}

TEST(SysInfo, SizesAndNumbersInTexts)
{
    // A larger unit is taken above 1024, not at it: 1024 stays "1024B", while 1025 / 1024 is
    // rounded to "1K". Two decimals are kept at most, so 1152 / 1024 = 1.125 gives "1.13K". M is
    // the last unit here, which leaves 3 * 1024 * 1024 * 1024 at "3072M".
    const std::pair<std::int64_t, const char*> sizes[] = {
        {0, "0B"},      {512, "512B"},          {1024, "1024B"},         {1025, "1K"},         {1152, "1.13K"},
        {1536, "1.5K"}, {1024 * 1024, "1024K"}, {1024 * 1024 + 1, "1M"}, {3221225472, "3072M"}};
    for (auto [size, text] : sizes)
        EXPECT_EQ(SysInfo::size2string(size), text);

    using Found = std::tuple<int, int>;
    // The result is the first number at or after the start and the position behind its last digit:
    // the digits of 640 stand at 12 to 14, hence 15. Without digits it is 0 and the text's length.
    // A number too large for an int throws.
    EXPECT_EQ(SysInfo::transferString2IntFrom("adreno (tm) 640", 6), Found(640, 15));
    EXPECT_EQ(SysInfo::transferString2IntFrom("mali-g76 mp10", 4), Found(76, 8));
    EXPECT_EQ(SysInfo::transferString2IntFrom("tegra", 5), Found(0, 5));
    EXPECT_THROW(SysInfo::transferString2IntFrom("gpu 99999999999", 0), std::out_of_range);
}

TEST(Performance, TheGpusNumberLeadsToItsRow)
{
    const Performance::Rows rows = {{.GPUName = "Adreno 640", .RankLevel = 3},
                                    {.GPUName = "Mali-G64", .RankLevel = 4},
                                    {.GPUName = "Mali-G76", .RankLevel = 5},
                                    {.GPUName = "PowerVR GE8320", .RankLevel = 6}};
    // A row is chosen by the number in the renderer's text, not by the whole name. When no row
    // holds the number, the Adreno, Tegra and GeForce cases get 1. A Tegra without a number gets
    // 5000, and the last two cases get fixed ranks of their own.
    const struct
    {
        const char* renderer;
        int rank;
    } cases[] = {{"Adreno (TM) 640", 3},
                 {"Adreno (TM) 999", 1},
                 {"Mali-G64", 3},   // the first row that holds "64"
                 {"Mali-G76 MP10", 5},
                 {"Mali or Adreno 640", 3},
                 {"PowerVR Rogue GE8320", 6},
                 {"NVIDIA Tegra", 5000},
                 {"NVIDIA Tegra 99", 1},
                 {"GeForce GTX 1050", 1},
                 {"Vivante GC1000", -1},
                 {"llvmpipe", 0}};
    for (const auto& c : cases)
        EXPECT_EQ(Performance::estimateRankForRenderer(c.renderer, rows), c.rank) << c.renderer;
}

TEST(SleepTimeoutManager, TheHighestPriorityDecidesAndThenTheLongestTime)
{
    using Controller = std::pair<int, int>;   // priority and setting
    // Settings are compared among the controllers of the highest priority. There -1 counts as
    // longer than 600 and -2 as shorter than 60, in either order. A controller with a negative
    // priority has no say, so {-1, -1} ends as if there were none.
    const struct
    {
        std::vector<Controller> controllers;
        int timeout;
    } cases[] = {{{{10000, 600}, {20000, -2}}, -2},
                 {{{20000, 300}, {20000, 600}}, 600},
                 {{{20000, -1}, {20000, 600}}, -1},
                 {{{20000, 600}, {20000, -1}}, -1},
                 {{{0, -1}}, -1},
                 {{{0, 60}}, 60},
                 {{{20000, -2}, {20000, 60}}, 60},
                 {{{20000, 60}, {20000, -2}}, 60},
                 {{{-1, -1}}, -2},
                 {{{10000, 5}, {20000, 7}, {0, -1}}, 7}};
    SleepTimeoutManager& manager = SleepTimeoutManager::Instance();
    for (const auto& c : cases) {
        std::vector<int> ids;
        for (auto [priority, setting] : c.controllers) {
            ids.push_back(manager.addController());
            manager.setController(ids.back(), priority, setting);
        }
        EXPECT_EQ(Screen::SleepTimeout(), c.timeout) << testing::PrintToString(c.controllers);
        // The manager is shared by the cases, so a controller left behind would take part in the
        // next one.
        for (int id : ids)
            manager.removeController(id);
        // Setting an id that was removed must not bring it back, or the timeout would now be 1.
        manager.setController(ids[0], 1, 1);
        EXPECT_EQ(Screen::SleepTimeout(), Screen::SleepsAsTheSystemSays) << "nobody is left";
    }
}

TEST(ECPlatformInfo, UnknownSpaceCountsAsEnough)
{
    // The largest 64-bit number is more than a disk can have free, so "/" fails with it. The same
    // request passes for a path that does not exist, as its free space can't be found out.
    EXPECT_TRUE(ECPlatformInfo::checkDiskFreeSpace("/", 1));
    EXPECT_FALSE(ECPlatformInfo::checkDiskFreeSpace("/", ~std::uint64_t(0)));
    EXPECT_TRUE(ECPlatformInfo::checkDiskFreeSpace("/nowhere", ~std::uint64_t(0)));
}

}   // namespace
}   // namespace foundation
