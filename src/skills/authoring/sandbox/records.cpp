/*
 * Describes the records of the design tables to the registry field by field, each under a string
 * name, so that they can be loaded and copied without code of their own. Records with an id build
 * on SkillDataBase, whose Clone copies a record through that same description. Where a record has
 * lists of fixed length, an AfterLoad step restores the length after the data has come in.
 * PlayerData stands apart: it has no id, and takes its skills from a text.
 */
#include "skills/authoring/sandbox/records.h"

#include "skills/authoring/skill_helper.h"

namespace skills::sandbox {

void SkillMoveData::Describe(ClassRecord<SkillMoveData>& c)
{
    // The description carries this name and not the C++ one, so whatever looks the type up by name
    // has to use this string.
    c.Name("SkillPlayMoveData").Value();
    c.Field("move_type", &SkillMoveData::move_type);
    c.Field("move_point", &SkillMoveData::move_point);
    c.Field("adjust_distance", &SkillMoveData::adjust_distance);
    c.Field("move_distance", &SkillMoveData::move_distance);
    c.Field("move_time", &SkillMoveData::move_time);
}

// The trailing underscores are part of the field names. The type decides where the id is looked
// up: SkillLogic::Trigger takes logic_id_ as a condition for type 1 and as a summoned object for
// type 2.
void SkillLogicData::Describe(ClassRecord<SkillLogicData>& c)
{
    c.Value();
    c.Field("logic_type_", &SkillLogicData::logic_type_);
    c.Field("logic_time_", &SkillLogicData::logic_time_);
    c.Field("logic_id_", &SkillLogicData::logic_id_);
}

// Described apart because SkillConditionData and SkillBuffData both hold one by value as their
// field hit_data.
void SkillHitData::Describe(ClassRecord<SkillHitData>& c)
{
    c.Value();
    c.Field("effect_target", &SkillHitData::effect_target);
    c.Field("am_beaten", &SkillHitData::am_beaten);
    c.Field("am_beaten_eff", &SkillHitData::am_beaten_eff);
    c.Field("beaten_time", &SkillHitData::beaten_time);
    c.Field("beat_back_type", &SkillHitData::beat_back_type);
    c.Field("beat_dis", &SkillHitData::beat_dis);
    c.Field("beat_back_move_time", &SkillHitData::beat_back_move_time);
    c.Field("am_dead", &SkillHitData::am_dead);
    c.Field("dead_back_type", &SkillHitData::dead_back_type);
    c.Field("dead_dis", &SkillHitData::dead_dis);
    c.Field("dead_back_move_time", &SkillHitData::dead_back_move_time);
}

void SkillDataBase::Describe(ClassRecord<SkillDataBase>& c)
{
    c.Field("id", &SkillDataBase::id);
    c.Method("Clone", &SkillDataBase::Clone);
}

// Copies the whole record, whichever derived type it has, though it is called through the base.
// The copy is made from the registered description. The result is typed as the base, so a caller
// who needs the derived record has to cast it.
std::shared_ptr<SkillDataBase> SkillDataBase::Clone()
{
    // typeid of a polymorphic object gives its dynamic type, such as SkillData. The result of Find
    // is dereferenced at once, so that type must have been registered before.
    const ClassInfo& type = *Registry::Instance().Find(typeid(*this));
    const Value copy = SkillHelper::DeepCopy(ObjectRef::Shared(type, shared_from_this()));
    return std::static_pointer_cast<SkillDataBase>(*std::get<ObjectRef>(copy.data).Owner());
}

void SkillData::Describe(ClassRecord<SkillData>& c)
{
    c.Parent<SkillDataBase>();
    c.Field("next_skill", &SkillData::next_skill);
    c.Field("next_change_skill", &SkillData::next_change_skill);
    c.Field("next_skill_time", &SkillData::next_skill_time);
    c.Field("base_pos", &SkillData::base_pos);
    c.Field("target_type", &SkillData::target_type);
    c.Field("cast_distance", &SkillData::cast_distance);
    c.Field("range_type", &SkillData::range_type);
    c.Field("range_para1", &SkillData::range_para1);
    c.Field("range_para2", &SkillData::range_para2);
    c.Field("lock_target_distance", &SkillData::lock_target_distance);
    c.Field("lock_max_count", &SkillData::lock_max_count);
    c.Field("cast_swing_time", &SkillData::cast_swing_time);
    c.Field("cast_stiff_time", &SkillData::cast_stiff_time);
    c.Field("cast_back_swing_time", &SkillData::cast_back_swing_time);
    c.Field("magic_performance_id", &SkillData::magic_performance_id);
    c.Field("move_datas", &SkillData::move_datas);
    c.Field("logic_datas", &SkillData::logic_datas);
    // Brings both lists to their fixed lengths, whatever was loaded. Three loaded moves are
    // followed by five default ones, whose move_type 0 ends the list; of ten moves the last two
    // are dropped.
    c.AfterLoad([](SkillData& self) {
        self.move_datas.resize(MoveCount);
        self.logic_datas.resize(LogicCount);
    });
}

void SkillConditionData::Describe(ClassRecord<SkillConditionData>& c)
{
    c.Parent<SkillDataBase>();
    c.Field("range_type", &SkillConditionData::range_type);
    c.Field("range_angle", &SkillConditionData::range_angle);
    c.Field("range_offset_x", &SkillConditionData::range_offset_x);
    c.Field("range_offset_z", &SkillConditionData::range_offset_z);
    c.Field("range_para1", &SkillConditionData::range_para1);
    c.Field("range_para2", &SkillConditionData::range_para2);
    c.Field("hit_effect_", &SkillConditionData::hit_effect_);
    c.Field("hit_buff", &SkillConditionData::hit_buff);
    c.Field("hit_data", &SkillConditionData::hit_data);
    // Pads or cuts both lists to three entries: a loaded {5} becomes {5, 0, 0}. An added 0 in
    // hit_effect_ causes no reaction, since SkillLogic looks for values other than 0.
    c.AfterLoad([](SkillConditionData& self) {
        self.hit_effect_.resize(HitCount);
        self.hit_buff.resize(HitCount);
    });
}

void SkillBuffData::Describe(ClassRecord<SkillBuffData>& c)
{
    c.Parent<SkillDataBase>();
    c.Field("exist_time", &SkillBuffData::exist_time);
    c.Field("delay_time", &SkillBuffData::delay_time);
    c.Field("buff_idle", &SkillBuffData::buff_idle);
    c.Field("buff_run", &SkillBuffData::buff_run);
    c.Field("buff_effect", &SkillBuffData::buff_effect);
    c.Field("buff_trigger_effect", &SkillBuffData::buff_trigger_effect);
    c.Field("enter_buff", &SkillBuffData::enter_buff);
    c.Field("period_buff", &SkillBuffData::period_buff);
    c.Field("period_tick_time", &SkillBuffData::period_tick_time);
    // From 1 upwards this takes precedence over period_tick_time: SkillBuff then divides
    // exist_time by it.
    c.Field("period_num", &SkillBuffData::period_num);
    c.Field("radius", &SkillBuffData::radius);
    c.Field("hit_data", &SkillBuffData::hit_data);
}

void SkillSummonedData::Describe(ClassRecord<SkillSummonedData>& c)
{
    c.Parent<SkillDataBase>();
    c.Field("ring", &SkillSummonedData::ring);
    c.Field("is_scene_pos", &SkillSummonedData::is_scene_pos);
    c.Field("scene_x", &SkillSummonedData::scene_x);
    c.Field("scene_z", &SkillSummonedData::scene_z);
    c.Field("offset_x", &SkillSummonedData::offset_x);
    c.Field("offset_z", &SkillSummonedData::offset_z);
    c.Field("random_angle", &SkillSummonedData::random_angle);
    c.Field("random_r", &SkillSummonedData::random_r);
    c.Field("exist_time", &SkillSummonedData::exist_time);
    c.Field("move_dir", &SkillSummonedData::move_dir);
    c.Field("disappear_when_trigger", &SkillSummonedData::disappear_when_trigger);
    c.Field("speed", &SkillSummonedData::speed);
    c.Field("eff_keep", &SkillSummonedData::eff_keep);
    c.Field("eff_destroy", &SkillSummonedData::eff_destroy);
}

void SkillMonsterData::Describe(ClassRecord<SkillMonsterData>& c)
{
    c.Parent<SkillDataBase>();
    c.Field("skills", &SkillMonsterData::skills);
    c.Field("avatar", &SkillMonsterData::avatar);
    c.Field("avatar_scale", &SkillMonsterData::avatar_scale);
    c.Field("act_dead", &SkillMonsterData::act_dead);
}

void ResPathData::Describe(ClassRecord<ResPathData>& c)
{
    c.Parent<SkillDataBase>();
    c.Field("res_path", &ResPathData::res_path);
}

void PlayerSkillIdData::Describe(ClassRecord<PlayerSkillIdData>& c)
{
    c.Parent<SkillDataBase>();
    c.Field("skill_id_array", &PlayerSkillIdData::skill_id_array);
}

void PlayerData::Describe(ClassRecord<PlayerData>& c)
{
    c.Constructor<>();
    c.Field("Prefab", &PlayerData::Prefab);
    c.Field("Skills", &PlayerData::Skills);
    c.Field("Run", &PlayerData::Run);
    c.Method("AddSkill", &PlayerData::AddSkill);
}

// Cuts the text at each '|' and appends at the end, so ids that are already there keep their
// button. With Skills {101}, "101|102" first yields "101", which is skipped as known, then "102",
// which is appended.
void PlayerData::AddSkill(std::string_view text)
{
    while (!text.empty()) {
        const std::string_view piece = text.substr(0, text.find('|'));
        // A piece that ParseInt can't read is passed over and the rest still counts. The search
        // covers ids appended by this same call, so "7|7" adds 7 once.
        if (const std::optional<int> id = ParseInt(piece); id && std::ranges::count(Skills, *id) == 0)
            Skills.push_back(*id);
        // Drops the piece and its separator. The last piece has no separator: for "102" the sum is
        // 4 but only 3 characters are left, and remove_prefix must not go past the end.
        text.remove_prefix(std::min(piece.size() + 1, text.size()));
    }
}

}   // namespace skills::sandbox
