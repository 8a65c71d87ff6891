/*
 * Fixes the numbers behind the names that describe a skill, such as who runs it, its phases and
 * its effects. There is no behaviour here, so the values are all that matters: renumbering an
 * entry changes what existing data means.
 */
#pragma once

// The skill files and the scripts use the numbers.
namespace skills {

/// Who runs a skill.
enum class e_Skill_Type
{
    // No entry is 0 or 2, so a zeroed value matches none of them.
    Client = 1,
    Server = 3,
    Mix = 4
};

enum class e_Perform_Type
{
    Cancelable = 1,
    Root = 2,
    Verbose = 3
};

/// The kind of phase.
enum class e_Perform_Type2
{
    // The numbers have gaps and don't follow the order of the lines, so they can't serve as dense
    // array indexes.
    Pray = 0,
    Perform = 1,
    PerformCharge = 11,
    PerformChannel = 12,
    Interval = 2,
    Cycle = 3,
    CycleMash = 31,
    MovableCycle = 4,
    MovableCharge = 41,
    MovablePerform = 42,
    StandHurtBreakCharge = 111,
    StandDodgeBreakCharge = 112,
    MoveHurtBreakCharge = 411,
    MoveDodgeBreak = 412
};

/// The control effect on the target.
enum class e_Ctrl_Type
{
    // Numbered by position from 0, with Hurt 1 and Bound 12; an entry added in the middle shifts
    // those after it.
    None,
    Hurt,
    Crash,
    Float,
    Float2,
    PostFall,
    Fall,
    Fall2,
    Fall3,
    PostStand,
    GrabToFloat,
    PostFloat,
    Bound
};

enum class e_Ctrl_Arg
{
    None,
    Push1,
    Pull1,
    Push2,
    Pull2,
    Pull3
};

enum class e_ChangeSelfPos_Type
{
    None,
    TurnToTarget,
    TurnToDir,
    Target,
    Dir
};

enum class e_SkillMoveJumpInfo_Type
{
    Any,
    Move,
    Jump
};

/// Flags.
enum class e_SkillGfxAutoPosRot
{
    // Both flags together make 3; an enum class has no `|` of its own, so combining them needs
    // casts.
    None = 0,
    AutoPos = 1,
    AutoRot = 2
};

/// The attack class: a school, or a material and its edge.
enum class EXP_ATTACK_TYPE
{
    EXPATKTYPE_NEWBIE = 0,
    EXPATKTYPE_SCHOOL_1,
    EXPATKTYPE_SCHOOL_2,
    EXPATKTYPE_SCHOOL_3,
    EXPATKTYPE_SCHOOL_4,
    EXPATKTYPE_SCHOOL_5,
    EXPATKTYPE_SCHOOL_6,
    EXPATKTYPE_SCHOOL_7,
    EXPATKTYPE_SCHOOL_8,
    EXPATKTYPE_SCHOOL_9,
    EXPATKTYPE_SCHOOL_10,
    EXPATKTYPE_MONSTER = 11,
    // From here a class is 12 + 4 * material + edge: STONE_KEEN is 12 + 4 * 2 + 2 = 22.
    EXPATKTYPE_METAL_SHARP = 12,
    EXPATKTYPE_METAL_BLUNT,
    EXPATKTYPE_METAL_KEEN,
    EXPATKTYPE_METAL_SOFT,
    EXPATKTYPE_WOOD_SHARP,
    EXPATKTYPE_WOOD_BLUNT,
    EXPATKTYPE_WOOD_KEEN,
    EXPATKTYPE_WOOD_SOFT,
    EXPATKTYPE_STONE_SHARP,
    EXPATKTYPE_STONE_BLUNT,
    EXPATKTYPE_STONE_KEEN,
    EXPATKTYPE_STONE_SOFT,
    EXPATKTYPE_FLESH_SHARP,
    EXPATKTYPE_FLESH_BLUNT,
    EXPATKTYPE_FLESH_KEEN,
    EXPATKTYPE_FLESH_SOFT,
    EXPATKTYPE_UNUSED_3 = 28,
    EXPATKTYPE_UNUSED_2,
    EXPATKTYPE_UNUSED_1,
    EXPATKTYPE_UNUSED_0,
    EXPATKTYPE_COUNT = 32,
    EXPATKTYPE_FORCE_INT = 2147483647
};

}   // namespace skills
