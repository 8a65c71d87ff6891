/*
 * Checks that a config table is read on the first request that succeeds and kept from then on,
 * while a failed read leaves the next request free to try again.
 */
#include "engine/files/file.h"
#include "resources/config_mgr.h"

#include <gtest/gtest.h>

namespace resources {
namespace {

/// Reads as a message does.
struct ItemConfig
{
    bool ParseFromString(const std::string& bytes)
    {
        text = bytes;
        // False here is what makes GetConfig throw for a file that exists.
        return bytes != "broken";
    }
    std::string text;
};

TEST(ConfigMgr, ATableIsReadOnce)
{
    const std::string folder = testing::TempDir() + "config-" + std::to_string(getpid());   // tests run side by side
    const std::string bins = folder + "/data/configbins/client";
    Folder::Create(bins);
    AFileWrapper::af_SetBaseDir(folder);

    EXPECT_THROW(ConfigMgr::instance().GetConfig<ItemConfig>(), std::runtime_error) << "missing";
    File::Write(bins + "/item.bin", "broken");
    EXPECT_THROW(ConfigMgr::instance().GetConfig<ItemConfig>(), std::runtime_error);
    File::Write(bins + "/item.bin", "table");
    const ItemConfig& table = ConfigMgr::instance().GetConfig<ItemConfig>();
    EXPECT_EQ(table.text, "table");
    File::Delete(bins + "/item.bin");
    // With the file gone, only the kept object can answer.
    EXPECT_EQ(&ConfigMgr::instance().GetConfig<ItemConfig>(), &table);
    Folder::Delete(folder);
}

}   // namespace
}   // namespace resources
