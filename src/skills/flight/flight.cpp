/*
 * Lets scripts start the flying effects through functions of the GameUtil table. Four of them
 * unpack their arguments by position, find or add the component on the effect's object, hand the
 * values over and start it last, since Build and Play work from what was set before.
 * AddDieFlyEffect takes typed parameters instead. An unusable first argument makes some of them
 * return quietly and others fail, so the order of the checks is part of what a script sees.
 * DescribeFlight registers the component classes along with the functions.
 */
#include "skills/flight/flight.h"

#include "foundation/scene/transform_extension.h"
#include "script/known_object.h"
#include "skills/flight/curve_bullet.h"
#include "skills/flight/die_fly_effect.h"
#include "skills/flight/easy_bullet.h"
#include "skills/flight/skill_beam_fx.h"
#include "skills/flight/skill_fly_fx.h"
#include "skills/flight/skill_line_fx.h"

namespace skills {

namespace {

using script::KnownObject;
using script::LUACALLBACKFUNC;

/// (bullet, target point, start point, speed, arc, ticks to remain, depth, start facing, seconds passed, [target object],
/// nose follows the arc, [end function])
void BulletUpdater(Arguments& in, Results&)
{
    GameObject* object = KnownObject<GameObject>(in, 1);
    // A missing or nil target is not looked up and becomes null. SetTarget is called with it all
    // the same, which drops the object that an earlier flight followed.
    GameObject* target = in.Kind(10) > ValueKind::Nil ? KnownObject<GameObject>(in, 10) : nullptr;
    auto* bullet = object ? object->Get<SkillEasyBulletUpdater>() : nullptr;
    if (!bullet)
        return;
    // All are read first: a bad one leaves a running flight as it is.
    auto point = [&](int position) { return in.Read<SkillEasyBulletUpdater::Point>(position); };
    auto number = [&](int position) { return in.Read<SkillEasyBulletUpdater::Number>(position); };
    const auto end = point(2), start = point(3), facing = point(8);
    const auto speed = number(4), arc = number(5), ticks = number(6), depth = number(7), passed = number(9);
    // A start facing without length is ignored by its setter, so the bullet keeps the one from an
    // earlier call.
    bullet->SetTargetPos(end).SetInitPos(start).SetInitForward(facing).SetLineSpeed(speed).SetAspectRatio(arc);
    bullet->SetRemainDepth(depth).SetPassedTime(passed).SetRemainTick(ticks).SetTarget(target);
    // Build comes last because it plans the arc from the fields set above, and it may already call
    // the end function when the passed time covers the whole flight.
    bullet->SetIsBallisticFlight(in.Flag(11)).SetEndLuaCallback(in.Read<LUACALLBACKFUNC>(12)).Build();
}

/// (bullet, owner, target, bind point, the forward, side and up curves of charge, flight, strike and return,
/// [end function])
void SetCurveBulletData(Arguments& in, Results&)
{
    // An argument that Find does not yield is an error with its own text, while an object that
    // ObjectIfAny gives as null is passed on as null.
    auto known = [&](int position, const char* error) {
        if (!in.Find(position))
            throw std::invalid_argument(error);
        return script::ObjectIfAny<GameObject>(in, position);
    };
    GameObject* object = known(1, "bullet's not exist");
    auto* bullet = object ? object->Get<SkillCurveBulletUpdater>() : nullptr;
    // Checked before owner and target are read, so a bullet without the component returns quietly
    // even if those two are missing.
    if (!bullet)
        return;
    GameObject* owner = known(2, "bullet's owner not exist");
    GameObject* target = known(3, "bullet's target not exist");
    auto text = [&](int position) { return in.Read<std::string_view>(position); };
    // Each group takes three names in a row, forward, side and up: charge is 5 to 7, flight 8 to
    // 10, strike 11 to 13 and return 14 to 16. The end function follows at 17.
    auto curves = [&](int first) {
        return SkillCurveBulletUpdater::CurveNames{text(first), text(first + 1), text(first + 2)};
    };
    bullet->SetCurves(curves(5), curves(8), curves(11), curves(14));
    bullet->SetChargeAnim("@curveBullet_charge").SetGoAnim("@curveBullet_fly").SetAttackAnim("@curveBullet_attack");
    bullet->SetBackAnim("@curveBullet_fly").SetBackToOwnerAnim("@curveBullet_backToOwner");
    bullet->SetOwner(owner).SetTarget(target);
    // The name in argument 4 is searched for below the owner. Without an owner there is nothing to
    // search and the bind point is null.
    bullet->SetBindPoint(owner ? foundation::TransformExtension::TransformFindFirstChildByName(*owner, text(4))
                               : nullptr);
    bullet->SetFinishCallBack(in.Read<LUACALLBACKFUNC>(17)).Build();
}

/// The values of a table with any keys, in the order of its traversal.
std::vector<Vector3> PointsOfTable(lua_State* L, int position)
{
    std::vector<Vector3> points;
    // The pop removes the value and leaves the key, which lua_next needs to find the next entry.
    // The position must count from the bottom of the stack, because the pushed key and value would
    // shift one counted from the top.
    for (lua_pushnil(L); lua_next(L, position); lua_pop(L, 1))
        points.push_back(script::Read<Vector3>(L, -1));
    return points;
}

/// (effect, caster, [target], end point without a target, reference points, seconds, exponent, [end function])
void PlayFlyFx(Arguments& in, Results&)
{
    GameObject* effect = KnownObject<GameObject>(in, 1);
    if (!effect)
        return;
    GameObject& caster = Required<GameObject>(in, 2);
    auto demand = [](bool isMet, const char* error) {
        if (!isMet)
            throw script::CheckError(error);
    };
    lua_State* L = script::StateOf(in);
    // The numbers in these messages are two lower than the positions: argument 4 is reported as
    // param 2, argument 8 as param 6. lua_isnumber also accepts a string that reads as a number.
    demand(lua_istable(L, 4), "PlayFlyFx: param 2 must be table");
    demand(lua_istable(L, 5), "PlayFlyFx: param 3 must be table");
    demand(lua_isnumber(L, 6), "PlayFlyFx: param 4 must be float");
    demand(lua_isnumber(L, 7), "PlayFlyFx: param 5 must be float");
    demand(lua_isnoneornil(L, 8) || lua_isfunction(L, 8), "PlayFlyFx: param 6 must be function");
    const Vector3 defaultPoint = in.Read<Vector3>(4);
    const std::vector<Vector3> referencePoints = PointsOfTable(L, 5);
    // Add makes a new component for each call, so several flights can run on one object. The
    // points are read before it, so a bad one leaves no idle component behind.
    effect->Add<SkillFlyFx>().Play(caster, script::ObjectIfAny<GameObject>(in, 3), defaultPoint, referencePoints,
                                   in.Read<float>(6), in.Read<float>(7), in.Read<LUACALLBACKFUNC>(8));
}

/// (beam, start, end, their bind points, their offsets, [end function])
void SetBeamFxData(Arguments& in, Results&)
{
    GameObject& object = Required<GameObject>(in, 1);
    GameObject* start = KnownObject<GameObject>(in, 2);
    GameObject* end = KnownObject<GameObject>(in, 3);
    using Name = std::optional<std::string>;
    // A live beam is used again and keeps what is not set here, such as its colour bands and its
    // state.
    SkillBeamFx& beam = SkillBeamFx::Of(object);
    beam.SetStart(start).SetEnd(end).SetStBindPoint(in.Read<Name>(4)).SetEdBindPoint(in.Read<Name>(5));
    beam.SetStOffset(in.Read<Vector3>(6)).SetEdOffset(in.Read<Vector3>(7));
    beam.SetLuaCallBack(in.Read<LUACALLBACKFUNC>(8)).Play();
}

void AddDieFlyEffect(GameObject& object, const Vector3& destination, std::string_view fallAnimation)
{
    // One component serves the object, so a second call redirects the slide and starts it again at
    // full MoveSpeed.
    object.GetOrAdd<DieFlyEffect>().Play(destination, fallAnimation);
}

}   // namespace

void DescribeFlight(script::ScriptRegistry& r)
{
    // Registers the classes themselves, so that scripts can also call the methods which each
    // Describe lists.
    r.Class<SkillEasyBulletUpdater>().Class<SkillCurveBulletUpdater>();
    r.Class<SkillFlyFx>().Class<SkillBeamFx>().Class<SkillLineFx>().Class<DieFlyEffect>();
    r.Table("GameUtil")
        .Function("BulletUpdater", BulletUpdater)
        .Function("SetCurveBulletData", SetCurveBulletData)
        .Function("PlayFlyFx", PlayFlyFx)
        .Function("SetBeamFxData", SetBeamFxData)
        .Function("AddDieFlyEffect", AddDieFlyEffect, {"gameobject", "vector3", "string"});
}

}   // namespace skills
