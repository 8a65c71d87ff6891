#pragma once

#include "skills/hits/skill_range.h"

// The rows of the design tables, by the tables' own names. Times are milliseconds, angles degrees.
namespace skills::sandbox {

using namespace engine;

constexpr float ToSeconds(float milliseconds)
{
    return milliseconds / 1000;
}
constexpr float ToSeconds(int milliseconds)
{
    return ToSeconds(static_cast<float>(milliseconds));
}

/// Where a skill's conditions place their ranges.
enum class EBaseAreaType
{
    EBaseAreaType_None,    // nowhere: they hit the target itself
    EBaseAreaType_Self,    // at the player
    EBaseAreaType_Pos,     // where the target stood when the skill was used
    EBaseAreaType_Entity   // where it stands
};

enum class ConditionTargetType
{
    ConditionTargetTypeMyself = 1,
    ConditionTargetTypeEnemy,
    ConditionTargetTypeFriend,
    ConditionTargetTypeGrowPoint,
    ConditionTargetTypeOrgan
};

/// What an editor tells about a field of the tables.
class SkillHelpAttribute
{
public:
    explicit SkillHelpAttribute(std::string descript) : m_descript(std::move(descript)) {}
    const std::string& Descript() const { return m_descript; }

private:
    std::string m_descript;
};

/// One move of a skill's caster, along its forward axis.
struct SkillMoveData
{
    static void Describe(ClassRecord<SkillMoveData>& c);

    int move_type = 0;           // 0 ends the list; 8, 25: the whole distance; 9, 26: at most up to the target
    int move_point = 0;          // the delay
    float adjust_distance = 0;   // added to the distance to the target
    float move_distance = 0;
    int move_time = 0;
};

/// Something that happens some time after a skill was used.
struct SkillLogicData
{
    static void Describe(ClassRecord<SkillLogicData>& c);

    static constexpr int Condition = 1;
    static constexpr int Summon = 2;

    int logic_type_ = 0;
    int logic_time_ = 0;   // the delay
    int logic_id_ = 0;     // of a SkillConditionData or SkillSummonedData; 0 ends the list
};

/// How the one who is hit reacts.
struct SkillHitData
{
    static void Describe(ClassRecord<SkillHitData>& c);

    ConditionTargetType effect_target{};   // auras hit only with "enemy"
    std::string am_beaten;                 // timelines: of the reaction, and of an effect that plays to its end
    std::string am_beaten_eff;
    float beaten_time = 0;
    int beat_back_type = 0;   // not read
    float beat_dis = 0;       // the knock-back
    int beat_back_move_time = 0;

    // Not read.
    int am_dead = 0;
    int dead_back_type = 0;
    float dead_dis = 0;
    int dead_back_move_time = 0;
};

struct SkillDataBase : std::enable_shared_from_this<SkillDataBase>
{
    static void Describe(ClassRecord<SkillDataBase>& c);

    virtual ~SkillDataBase() = default;

    /// Of a record that a std::shared_ptr holds.
    std::shared_ptr<SkillDataBase> Clone();

    int id = 0;
};

struct SkillData final : SkillDataBase
{
    static void Describe(ClassRecord<SkillData>& c);

    static constexpr int TargetsItself = 3;
    static constexpr std::size_t MoveCount = 8;
    static constexpr std::size_t LogicCount = 12;

    int next_skill = 0;          // the follow-up, for a second press of the same button; 0: none
    int next_change_skill = 0;   // used in this skill's place; 0: none
    int next_skill_time = 0;     // from the start until the follow-up is no longer offered
    EBaseAreaType base_pos{};
    int target_type = 0;
    float cast_distance = 0;   // not read

    // The search for targets: those in the range first, then others within the distance.
    EAreaType range_type{};
    float range_para1 = 0;
    float range_para2 = 0;
    float lock_target_distance = 0;
    int lock_max_count = 0;

    // From the start. Between the first two, moves are ignored and presses queued.
    int cast_swing_time = 0;
    int cast_stiff_time = 0;
    int cast_back_swing_time = 0;   // until the caster is idle again

    std::string magic_performance_id;   // its timeline
    std::vector<SkillMoveData> move_datas = std::vector<SkillMoveData>(MoveCount);
    std::vector<SkillLogicData> logic_datas = std::vector<SkillLogicData>(LogicCount);
};

/// A range, and what happens to the monsters in it.
struct SkillConditionData final : SkillDataBase
{
    static void Describe(ClassRecord<SkillConditionData>& c);

    static constexpr std::size_t HitCount = 3;

    EAreaType range_type{};
    float range_angle = 0;   // from the player's forward axis
    float range_offset_x = 0;
    float range_offset_z = 0;
    float range_para1 = 0;
    float range_para2 = 0;
    std::vector<int> hit_effect_ = std::vector<int>(HitCount);   // they react when any is not 0
    std::vector<int> hit_buff = std::vector<int>(HitCount);      // ids of the buffs that they get
    SkillHitData hit_data;
};

struct SkillBuffData final : SkillDataBase
{
    static void Describe(ClassRecord<SkillBuffData>& c);

    int exist_time = 0;   // the delay included; negative: endless
    int delay_time = 0;
    std::string buff_idle;   // actions in place of the actor's own; empty: none
    std::string buff_run;
    std::string buff_effect;           // a timeline that runs as long as it lasts
    std::string buff_trigger_effect;   // not read

    // With a radius it is an aura around its caster, which hits monsters and gives them buffs.
    int enter_buff = 0;         // for one that comes in; 0: that is no hit
    int period_buff = 0;        // for all inside, at every tick
    int period_tick_time = 0;   // between ticks, unless their number is given
    int period_num = 0;
    float radius = 0;
    SkillHitData hit_data;
};

struct SkillSummonedData final : SkillDataBase
{
    static void Describe(ClassRecord<SkillSummonedData>& c);

    int ring = 0;   // the buff that it carries

    // Where it appears: at a place of the scene; else beside and before the caster, when one offset is above 0; else at
    // random in a sector before the caster.
    bool is_scene_pos = false;
    float scene_x = 0;
    float scene_z = 0;
    float offset_x = 0;
    float offset_z = 0;
    float random_angle = 0;   // to each side
    float random_r = 0;

    int exist_time = 0;
    float move_dir = 0;   // from the direction away from the caster
    bool disappear_when_trigger = false;
    float speed = 0;        // times its first distance from the caster, a second
    std::string eff_keep;   // timelines: while it lasts, and when it goes
    std::string eff_destroy;
};

// The sandbox keeps these three, and doesn't read them.

struct SkillMonsterData final : SkillDataBase
{
    static void Describe(ClassRecord<SkillMonsterData>& c);

    std::string skills;
    int avatar = 0;
    float avatar_scale = 0;
    std::string act_dead;
};

struct ResPathData final : SkillDataBase
{
    static void Describe(ClassRecord<ResPathData>& c);

    std::string res_path;
};

struct PlayerSkillIdData final : SkillDataBase
{
    static void Describe(ClassRecord<PlayerSkillIdData>& c);

    std::string skill_id_array;
};

/// An actor to create.
struct PlayerData
{
    static void Describe(ClassRecord<PlayerData>& c);

    /// "101|102": appends the ids that it doesn't have yet.
    void AddSkill(std::string_view text);

    std::string Prefab;        // its template
    std::vector<int> Skills;   // ids, by button
    std::string Run = "@run01";
};

}   // namespace skills::sandbox
