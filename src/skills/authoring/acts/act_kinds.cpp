/*
 * Ties each type of act to the functions that make its record, make the act from a record and
 * describe the record to scripts. FindActKind searches this table, and DescribeActs walks it to
 * register the records, so one entry serves both.
 */
#include "skills/authoring/acts/act_kinds.h"

#include "skills/authoring/acts/actor_acts.h"
#include "skills/authoring/acts/animation_act.h"
#include "skills/authoring/acts/effect_acts.h"
#include "skills/authoring/acts/pause_act.h"
#include "skills/authoring/acts/stage_acts.h"

namespace skills {

namespace {

// The lambdas capture nothing, which lets an entry be a compile-time constant.
template <class Act, class Record = typename Act::Record>
constexpr ActKind KindOf()
{
    return {Record::kind, classInfoOf<Record>, []() -> SkillActRecord { return std::make_shared<Record>(); },
            [](const SkillActRecord& record, const Actor& actor) -> std::shared_ptr<SkillActComponent> {
                // The cast checks nothing: the record must be of this entry's Record type, as the
                // function before it makes them.
                return std::make_shared<Act>(std::static_pointer_cast<Record>(record), actor);
            },
            [](script::ScriptRegistry& r) {
                // Parent and default constructor are given here for each kind, before the record's
                // own Describe adds to them.
                r.Class<Record>([](ClassRecord<Record>& c) {
                    c.template Parent<SkillActDataBase>().template Constructor<>();
                    Record::Describe(c);
                });
            }};
}

// clang-format off
constexpr ActKind actKinds[] = {
    KindOf<SkillActActorEffect>(),
    KindOf<SkillActAnimation>(),
    KindOf<SkillActCameraAnimation>(),
    KindOf<SkillActAudio>(),
    KindOf<SkillActShaderEffect>(),
    KindOf<SkillActImageEffect>(),
    KindOf<SkillActScreenEffect>(),
    KindOf<SkillActFlyEffect>(),
    KindOf<SkillActLine>(),
    KindOf<SkillActAreaWarning>(),
    KindOf<SkillActChangeMaterial>(),
    KindOf<SkillActChangeFace>(),
    KindOf<SkillActPause>(),
    KindOf<SkillActFollowingEffect>(),
    KindOf<SkillActScale>(),
    KindOf<SkillActShadow>(),
    KindOf<SkillActMove>(),
};
// clang-format on

}   // namespace

const ActKind* FindActKind(SkillActType type)
{
    const auto found = std::ranges::find(actKinds, type, &ActKind::type);
    // A type without an entry gives null, which callers must expect.
    return found == std::end(actKinds) ? nullptr : found;
}

void DescribeActs(script::ScriptRegistry& r)
{
    r.Class<SkillEffectData>().Class<SkillEffect>().Class<TimedEffect>().Class<FlyEffect>().Class<LineEffect>();
    r.Class<ChangeMaterialData>();
    // Covers the records of all kinds. The act classes are listed by hand below, and only some of
    // them are.
    for (const ActKind& kind : actKinds)
        kind.describeRecord(r);
    r.Class<ActorEffect>().Class<PlaceholderAct>();
    r.Class<SkillActActorEffect>().Class<SkillActScreenEffect>().Class<SkillActFlyEffect>().Class<SkillActLine>();
    r.Class<SkillActAreaWarning>();
}

}   // namespace skills
