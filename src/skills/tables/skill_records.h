#pragma once

#include "engine/core/classes/class_record.h"
#include "skills/tables/skill_types.h"

// The records of the skill tables. All holders share them, and scripts may write any field: a list may then have gaps,
// which every walk skips.
namespace skills {

using namespace engine;

/// One timed phase of a skill.
struct ECPerform
{
    static void Describe(ClassRecord<ECPerform>& c);

    static constexpr int FxIDNum = 4;

    bool HasAnimation() const { return AnmName && !AnmName->empty(); }

    e_Perform_Type Type{};
    e_Perform_Type2 Type2{};
    int ID = 0;
    float TTL = 0;   // seconds
    std::optional<std::string> AnmName;
    e_Ctrl_Type CtrlType{};
    e_Ctrl_Arg CtrlArg{};
    bool Grab = false;
    std::vector<int> SkillGfxIDs = std::vector<int>(FxIDNum);   // effects; 0 is none
    std::vector<int> SkillSfxIDs = std::vector<int>(FxIDNum);   // sounds; 0 is none
    bool Weak = false;
    EXP_ATTACK_TYPE AttackType{};
    int Att = 0;   // the attack's id
    int HitGfxID = 0;
    int HitSfxID = 0;
    float ShoutOdds = 0;
};

/// A window of time in which the caster moves or jumps.
struct ECSkillMoveJumpInfo
{
    static void Describe(ClassRecord<ECSkillMoveJumpInfo>& c);

    e_SkillMoveJumpInfo_Type Type{};
    int PerformIdx = 0;    // in the skill's list, from 0
    float BeginTime = 0;   // seconds
    float EndTime = 0;     // 0: open-ended
    float UpTimeRatio = 0;
    float UpDisplace = 0;
};

struct ECSkill
{
    static void Describe(ClassRecord<ECSkill>& c);

    bool StartByClient() const { return Type == e_Skill_Type::Client || Type == e_Skill_Type::Mix; }
    bool UpdateByClient() const { return Type == e_Skill_Type::Client; }
    bool StopByClient() const { return Type == e_Skill_Type::Client; }

    /// Seconds of all its performs, as they are now.
    float GetLifeTime() const;
    /// By its index from 0. Logs one that is outside the list, and returns null.
    std::shared_ptr<ECPerform> GetPerform(int iPerformIdx) const;
    bool ContainsPerform(int performId) const { return LastIndexOf(performId) >= 0; }
    /// The one after the last entry with that id; null, and logged, when there is none.
    std::shared_ptr<ECPerform> GetNextPerform(int performId) const;
    /// Seconds from the start of the animation that plays during a perform to the perform's own start. Throws for an
    /// index without a perform.
    float GetGfxAddonDelayTime(int iPerformIdx) const;

    /// A negative index stands for any perform.
    bool HasMoveJumpInfo(int iPerformIdx, e_SkillMoveJumpInfo_Type eType) const;
    /// The first window that is open at that time or, without `bStarted`, still to come. Null when there is none.
    std::shared_ptr<ECSkillMoveJumpInfo> GetMoveJumpInfo(float fTime, bool bStarted) const;

    e_Skill_Type Type{};
    int ID = 0;
    std::optional<std::string> Name;
    int Rank = 0;
    int CtrlRank = 0;
    bool CastInCtrl = false;
    bool CanPushMove = false;
    std::vector<std::shared_ptr<ECPerform>> PerformList;   // a perform may be in several skills
    int PerformCount = 0;                                  // as loaded
    std::vector<std::shared_ptr<ECSkillMoveJumpInfo>> SkillMoveJumpInfoList;
    bool ChangeSelfPos = false;   // the skill changes the caster's position
    int ChangeSelfPosPerformIdx = 0;
    e_ChangeSelfPos_Type ChangeSelfPosType{};
    float DistToDestRatio = 0;
    float MinDisplace = 0;   // units
    float MaxDisplace = 0;
    int CooldownID = 0;   // only scripts set these two
    float CooldownTime = 0;
    bool Passable = false;
    bool ServerMove = false;
    bool MultiMove = false;
    float TTL = 0;   // seconds of all its performs, as loaded
    std::vector<std::string> ForceParams;

private:
    /// -1 when the list has no such perform.
    int LastIndexOf(int performId) const;
};

/// An effect that performs show.
struct ECSkillGfx
{
    static void Describe(ClassRecord<ECSkillGfx>& c);

    int ID = 0;
    std::optional<std::string> FilePath;   // of its template
    float BornTime = 0;                    // seconds
    std::optional<std::string> RefBone;
    Vector3 Pos;   // an offset, in units
    Vector3 Rot;   // degrees
    e_SkillGfxAutoPosRot AutoPosRot{};
    bool AsChild = false;
    bool SkillTargetPos = false;
    bool AnmScope = false;
};

/// The skill of an object that a skill creates, such as a projectile.
struct ECSubObjSkill
{
    static void Describe(ClassRecord<ECSubObjSkill>& c);

    int ID = 0;
    std::vector<std::shared_ptr<ECPerform>> PerformList;
};

/// A control effect at work. No table holds any.
struct ECCtrlInfo
{
    e_Ctrl_Type Type{};
    float TTL = 0;
    float Displace = 0;
    int PostType = 0;
    int JudgeMask = 0;
};

}   // namespace skills
