/*
 * Binds the table records to scripts and answers questions about a skill's course: how long it
 * lasts, which perform follows another, how far into an animation a perform begins and which move
 * window applies. The Describe functions tie script names to fields and methods. The queries work
 * from the lists at each call, since scripts may have changed them, and test entries for null.
 * GetNextPerform and GetGfxAddonDelayTime fetch performs through GetPerform, which logs an index
 * outside the list.
 */
#include "skills/tables/skill_records.h"

#include "engine/core/log.h"
#include "script/script_values.h"

#include <algorithm>

namespace skills {

namespace {

/// The five values of the first window of a perform, or nil.
void PushMoveJumpInfo(ECSkill& skill, Arguments& in, Results& out)
{
    const int index = in.Read<int>(2);
    for (const auto& info : skill.SkillMoveJumpInfoList) {
        // The first match in the list wins; further windows of the same perform are not reported.
        if (info && info->PerformIdx == index)
            return out.Push(
                std::tuple(info->Type, info->BeginTime, info->EndTime, info->UpTimeRatio, info->UpDisplace));
    }
    out.Nil();
}

void PushForceParams(ECSkill& skill, Arguments& in, Results& out)
{
    // Lua promises a C function only 20 free stack slots, and each parameter takes one.
    // luaL_checkstack makes room or raises a Lua error with this name in its text.
    if (lua_State* L = script::StateOf(in))
        luaL_checkstack(L, static_cast<int>(skill.ForceParams.size()), "GetForceParams");
    for (const std::string& parameter : skill.ForceParams)
        out.Text(parameter);
}

}   // namespace

void ECPerform::Describe(ClassRecord<ECPerform>& c)
{
    c.Field("Type", &ECPerform::Type);
    c.Field("Type2", &ECPerform::Type2);
    c.Field("ID", &ECPerform::ID);
    c.Field("TTL", &ECPerform::TTL);
    c.Field("AnmName", &ECPerform::AnmName);
    c.Field("CtrlType", &ECPerform::CtrlType);
    c.Field("CtrlArg", &ECPerform::CtrlArg);
    c.Field("Grab", &ECPerform::Grab);
    c.Field("SkillGfxIDs", &ECPerform::SkillGfxIDs);
    c.Field("SkillSfxIDs", &ECPerform::SkillSfxIDs);
    c.Field("Weak", &ECPerform::Weak);
    c.Field("AttackType", &ECPerform::AttackType);
    c.Field("Att", &ECPerform::Att);
    c.Field("HitGfxID", &ECPerform::HitGfxID);
    c.Field("HitSfxID", &ECPerform::HitSfxID);
    c.Field("ShoutOdds", &ECPerform::ShoutOdds);
    c.StaticProperty("FxIDNum", [] { return FxIDNum; });
    c.Method("GetHitGfxID", &ECPerform::HitGfxID);
    c.Method("GetAttID", &ECPerform::Att);
    c.Method("get_type", [](ECPerform& perform) { return std::tuple(perform.Type, perform.Type2); });
    c.Method("get_id", &ECPerform::ID);
    c.Method("get_ttl", &ECPerform::TTL);
    c.Method("get_anm_name", &ECPerform::AnmName);
    c.Method("get_skill_gfx_ids", [](ECPerform& perform) {
        // A script may have stored a shorter list, so a missing slot reads as 0 and the script
        // still gets four results: a list of 7 and 8 gives 7, 8, 0, 0.
        auto id = [&ids = perform.SkillGfxIDs](std::size_t i) { return i < ids.size() ? ids[i] : 0; };
        return std::tuple(id(0), id(1), id(2), id(3));
    });
}

void ECSkillMoveJumpInfo::Describe(ClassRecord<ECSkillMoveJumpInfo>& c)
{
    c.Field("Type", &ECSkillMoveJumpInfo::Type);
    c.Field("PerformIdx", &ECSkillMoveJumpInfo::PerformIdx);
    c.Field("BeginTime", &ECSkillMoveJumpInfo::BeginTime);
    c.Field("EndTime", &ECSkillMoveJumpInfo::EndTime);
    c.Field("UpTimeRatio", &ECSkillMoveJumpInfo::UpTimeRatio);
    c.Field("UpDisplace", &ECSkillMoveJumpInfo::UpDisplace);
}

// ID, AutoPosRot, SkillTargetPos and AnmScope are loaded from the table but not registered here.
void ECSkillGfx::Describe(ClassRecord<ECSkillGfx>& c)
{
    c.Field("FilePath", &ECSkillGfx::FilePath);
    c.Field("BornTime", &ECSkillGfx::BornTime);
    c.Field("RefBone", &ECSkillGfx::RefBone);
    c.Field("Pos", &ECSkillGfx::Pos);
    c.Field("Rot", &ECSkillGfx::Rot);
    c.Field("AsChild", &ECSkillGfx::AsChild);
}

void ECSubObjSkill::Describe(ClassRecord<ECSubObjSkill>& c)
{
    c.Field("ID", &ECSubObjSkill::ID);
    c.Field("PerformList", &ECSubObjSkill::PerformList);
}

void ECSkill::Describe(ClassRecord<ECSkill>& c)
{
    c.Field("Type", &ECSkill::Type);
    c.Field("ID", &ECSkill::ID);
    c.Field("Name", &ECSkill::Name);
    c.Field("Rank", &ECSkill::Rank);
    c.Field("CtrlRank", &ECSkill::CtrlRank);
    c.Field("CastInCtrl", &ECSkill::CastInCtrl);
    c.Field("CanPushMove", &ECSkill::CanPushMove);
    c.Field("PerformList", &ECSkill::PerformList);
    c.Field("PerformCount", &ECSkill::PerformCount);
    c.Field("SkillMoveJumpInfoList", &ECSkill::SkillMoveJumpInfoList);
    c.Field("ChangeSelfPos", &ECSkill::ChangeSelfPos);
    c.Field("ChangeSelfPosPerformIdx", &ECSkill::ChangeSelfPosPerformIdx);
    c.Field("ChangeSelfPosType", &ECSkill::ChangeSelfPosType);
    c.Field("DistToDestRatio", &ECSkill::DistToDestRatio);
    c.Field("MinDisplace", &ECSkill::MinDisplace);
    c.Field("MaxDisplace", &ECSkill::MaxDisplace);
    c.Field("CooldownID", &ECSkill::CooldownID);
    c.Field("CooldownTime", &ECSkill::CooldownTime);
    c.Field("Passable", &ECSkill::Passable);
    c.Field("ServerMove", &ECSkill::ServerMove);
    c.Field("MultiMove", &ECSkill::MultiMove);
    c.Field("TTL", &ECSkill::TTL);
    c.Field("ForceParams", &ECSkill::ForceParams);
    // These three follow from Type. For Client all are true; for Mix only StartByClient is.
    c.Property("StartByClient", &ECSkill::StartByClient);
    c.Property("UpdateByClient", &ECSkill::UpdateByClient);
    c.Property("StopByClient", &ECSkill::StopByClient);
    c.Method("GetSkillType", &ECSkill::Type);
    c.Method("GetID", &ECSkill::ID);
    c.Method("GetName", &ECSkill::Name);
    c.Method("GetRank", &ECSkill::Rank);
    // Counts the list as it is now, gaps included, while the field PerformCount keeps the number
    // from loading. After a script appends to a list of 3, this gives 4 and the field still 3.
    c.Method("GetPerformCount", [](ECSkill& skill) { return static_cast<int>(skill.PerformList.size()); });
    c.Method("GetLifeTime", &ECSkill::GetLifeTime);
    c.Method("GetPerform", &ECSkill::GetPerform);
    c.Method("ContainsPerform", &ECSkill::ContainsPerform);
    c.Method("GetNextPerform", &ECSkill::GetNextPerform);
    c.Method("GetDistanceRange", [](ECSkill& skill) { return std::tuple(skill.MinDisplace, skill.MaxDisplace); });
    c.Method("GetForceParams", PushForceParams);
    // Scripts get the search by perform index under this name. The C++ method GetMoveJumpInfo
    // searches by time instead, so the two are not interchangeable.
    c.Method("GetMoveJumpInfo", PushMoveJumpInfo);
    c.Method("GetGfxAddonDelayTime", &ECSkill::GetGfxAddonDelayTime);
}

float ECSkill::GetLifeTime() const
{
    float seconds = 0;
    // A gap adds nothing: 0.5, a gap and 1.2 make 1.7.
    for (const auto& perform : PerformList)
        seconds += perform ? perform->TTL : 0;
    return seconds;
}

std::shared_ptr<ECPerform> ECSkill::GetPerform(int iPerformIdx) const
{
    // Only the range is tested, so a gap inside the list returns null without a log entry. With
    // three entries, 0 to 2 pass, and -1 and 3 are logged.
    if (iPerformIdx >= 0 && iPerformIdx < std::ssize(PerformList))
        return PerformList[static_cast<std::size_t>(iPerformIdx)];
    Log::Message("Failed to get perform, skill ID: " + ToText(ID) + ", perform index: " + ToText(iPerformIdx));
    return nullptr;
}

int ECSkill::LastIndexOf(int performId) const
{
    // Searches from the back, because a skill may list the same perform more than once and the
    // last entry counts.
    const auto last = std::find_if(PerformList.rbegin(), PerformList.rend(),
                                   [&](const auto& perform) { return perform && perform->ID == performId; });
    // The distance to rend is the index plus one, and 0 if nothing was found, which gives -1. For
    // the ids 5, 7, 5, 9 and a search for 5, the distance is 3 and the index 2.
    return static_cast<int>(PerformList.rend() - last) - 1;
}

std::shared_ptr<ECPerform> ECSkill::GetNextPerform(int performId) const
{
    int index = LastIndexOf(performId);
    // An unknown id leaves -1, which GetPerform logs and answers with null. Otherwise the loop
    // moves on by at least one entry and past any gaps. In the ids 5, 7, a gap, 9, the perform
    // after 7 is 9; after 9 the index becomes 4, outside the list, and GetPerform logs that too.
    if (index >= 0) {
        do
            ++index;
        while (index < std::ssize(PerformList) && !PerformList[static_cast<std::size_t>(index)]);
    }
    return GetPerform(index);
}

float ECSkill::GetGfxAddonDelayTime(int iPerformIdx) const
{
    const auto own = GetPerform(iPerformIdx);
    // A gap ends here as well as an index outside the list, though GetPerform logs only the
    // latter.
    if (!own)
        throw std::out_of_range("GetGfxAddonDelayTime: skill " + ToText(ID) + " has no perform " + ToText(iPerformIdx));
    float delay = 0;
    bool isAnimated = own->HasAnimation();
    // A perform without an animation of its own runs on under an earlier one, so this walks back
    // and adds up times until it has included the perform that has the animation. If perform 0 is
    // animated and lasts 1.5, and performs 1 and 2 are not and 1 lasts 0.5, the delay for 2 is 0.5
    // + 1.5 = 2. An animated perform gets 0. If none is animated, the result is the time of all
    // the earlier performs.
    for (int index = iPerformIdx - 1; index >= 0 && !isAnimated; --index) {
        if (const auto earlier = GetPerform(index)) {
            delay += earlier->TTL;
            isAnimated = earlier->HasAnimation();
        } else {
            // A gap has no time to add, and the walk goes on past it.
            Log::Warning("Can not find perform of index " + ToText(index) + " in Skill " + ToText(ID));
        }
    }
    return delay;
}

bool ECSkill::HasMoveJumpInfo(int iPerformIdx, e_SkillMoveJumpInfo_Type eType) const
{
    return std::ranges::any_of(SkillMoveJumpInfoList, [&](const auto& info) {
        // A negative index and the type Any each switch off their own test, so -1 with Any asks
        // whether the skill has a window at all.
        return info && (iPerformIdx < 0 || info->PerformIdx == iPerformIdx) &&
               (eType == e_SkillMoveJumpInfo_Type::Any || info->Type == eType);
    });
}

std::shared_ptr<ECSkillMoveJumpInfo> ECSkill::GetMoveJumpInfo(float fTime, bool bStarted) const
{
    for (const auto& info : SkillMoveJumpInfoList) {
        if (!info)
            continue;
        // The begin belongs to the window and the end does not: one from 0.5 to 1.2 is open at 0.5
        // and closed at 1.2. An EndTime of 0 leaves it open for good.
        const bool isOpen = info->BeginTime <= fTime && (info->EndTime == 0 || fTime < info->EndTime);
        // With bStarted only an open window matches, without it only one that has yet to begin.
        // For the window from 0.5 to 1.2, a time of 0.3 matches without bStarted, and 0.8 matches
        // with it. The list's order decides between several matches, not the earliest begin.
        if (bStarted ? isOpen : fTime < info->BeginTime)
            return info;
    }
    return nullptr;
}

}   // namespace skills
