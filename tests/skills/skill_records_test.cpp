/*
 * Checks how a skill looks up its move and jump windows, by time or by perform, with a null entry
 * in the list that must be skipped.
 */
#include "skills/tables/skill_records.h"

#include <gtest/gtest.h>

namespace skills {
namespace {

TEST(Skill, FindsItsWindowsByTimeAndByPerform)
{
    using enum e_SkillMoveJumpInfo_Type;
    // After type and perform come start and end: the move lasts from 1 until just before 2, and an
    // end of 0 leaves the jump open.
    const auto move = std::make_shared<ECSkillMoveJumpInfo>(ECSkillMoveJumpInfo{Move, 0, 1, 2});
    const auto endlessJump = std::make_shared<ECSkillMoveJumpInfo>(ECSkillMoveJumpInfo{Jump, 1, 3, 0});
    ECSkill skill;
    skill.SkillMoveJumpInfoList = {nullptr, move, endlessJump};

    EXPECT_EQ(skill.GetMoveJumpInfo(1, true), move);
    EXPECT_EQ(skill.GetMoveJumpInfo(2, true), nullptr);
    EXPECT_EQ(skill.GetMoveJumpInfo(99, true), endlessJump);
    EXPECT_EQ(skill.GetMoveJumpInfo(0.5f, false), move);
    EXPECT_EQ(skill.GetMoveJumpInfo(1, false), endlessJump);

    // Here -1 stands for any perform.
    EXPECT_TRUE(skill.HasMoveJumpInfo(-1, Jump));
    EXPECT_TRUE(skill.HasMoveJumpInfo(0, Any));
    EXPECT_FALSE(skill.HasMoveJumpInfo(0, Jump));
    EXPECT_FALSE(skill.HasMoveJumpInfo(2, Any));
}

}   // namespace
}   // namespace skills
