/*
 * Loads the skill effects table from a temporary folder and checks errors and parsed fields. One
 * manager serves the whole test, since the second load must fail midway and still leave its first
 * two records.
 */
#include "resources/afile_wrapper.h"
#include "skills/tables/ec_skill_manager.h"
#include "temporary_folder.h"

#include <gmock/gmock.h>

// What scripts can't see; the rest is in drive/skills/tables.lua.
namespace skills {
namespace {

using testing::HasSubstr;
using testing::ThrowsMessage;

TEST(SkillTables, EffectsKeepTheirHiddenFieldsAndBadFilesAreNamed)
{
    const TemporaryFolder folder;
    resources::AFileWrapper::af_SetBaseDir(folder.Path());
    ECSkillManager manager;
    auto load = [&] { manager.LoadSkillGfxData(); };
    EXPECT_THAT(load, ThrowsMessage<std::runtime_error>(HasSubstr("Configs/SkillGfxData.xml"))) << "missing";

    folder.Write("configs/skillgfxdata.xml", R"(<Root>
        <SkillGfx ID="1" SkillTargetPos="True" AutoPosRot="2"/>
        <SkillGfx ID="2" AnmScope="true"/>
        <SkillGfx ID="3" AsChild="1"/></Root>)");
    // Records are read in order, so 1 and 2 stay although 3 stops the load: "1" is no truth value,
    // while "True" and "true" are.
    EXPECT_THAT(load, ThrowsMessage<std::runtime_error>(HasSubstr(R"("AsChild" of <SkillGfx ID="3">)")));
    ASSERT_TRUE(manager.HasSkillGfx(1) && manager.HasSkillGfx(2));
    EXPECT_FALSE(manager.HasSkillGfx(3));

    auto hidden = [&](int id) {
        const auto gfx = manager.GetSkillGfx(id);
        return std::tuple(gfx->SkillTargetPos, gfx->AnmScope, gfx->AutoPosRot);
    };
    // A missing AutoPosRot gives None, and 2 gives AutoRot.
    EXPECT_EQ(hidden(1), std::tuple(true, false, e_SkillGfxAutoPosRot::AutoRot));
    EXPECT_EQ(hidden(2), std::tuple(false, true, e_SkillGfxAutoPosRot::None));
}

}   // namespace
}   // namespace skills
