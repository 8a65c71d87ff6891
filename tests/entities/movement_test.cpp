// What scripts can't reach of entities and their moves; the rest is in tests/drive/entities.

#include "engine/animation/animation.h"
#include "engine/core/frame.h"
#include "engine/core/scene/scene.h"
#include "entities/collision/detour_proximity_grid_mgr.h"
#include "entities/movement/climb_and_jump.h"
#include "entities/movement/ec_charge_behavior.h"
#include "entities/movement/ec_host_component_info.h"
#include "entities/movement/host_moves.h"
#include "entities/movement/motion.h"
#include "entities/movement/server_moves.h"
#include "entities/script_callbacks.h"
#include "entities_test.h"
#include "foundation/start_up_object.h"
#include "skills/motions/curve_charge.h"
#include "skills/motions/motor.h"

#include <gmock/gmock.h>

namespace entities {
namespace {

// An eighth has an exact float value, so sums of frames have no rounding error.
constexpr float dt = 0.125f;

MATCHER_P3(IsNear, x, y, z, "")
{
    *result_listener << arg.x << ", " << arg.y << ", " << arg.z;
    // The parameters may be of different number types, hence the conversions.
    return Distance(arg, Vector3{float(x), float(y), float(z)}) < 1e-3f;
}

class Moves : public EntitiesTest
{
protected:
    // Hides the base's function of the same name, so it has to call it. The step is set by hand
    // because no start-up object is in the scene to do so.
    static void SetUpTestSuite()
    {
        EntitiesTest::SetUpTestSuite();
        Time::FollowFrames();
        foundation::StartUpObject::DeltaTime = dt;
    }
    void TearDown() override
    {
        Scene::Clear();
        // One test below switches this global off, and the others must not inherit that.
        CustomColliderComponent::USE_Q7_COLLIDER = true;
    }

    static void Wait(int frames)
    {
        while (frames-- > 0)
            Frame::Run(dt);
    }
    static ECObjectComponent& NewEntity(const Vector3& position = {})
    {
        GameObject& object = GameObject::Create("unit");
        object.SetPosition(position);
        return ECObjectComponent::Bind(object, {}, false);
    }
    /// Of radius 1.
    static CustomColliderComponent& NewUnit(const Vector3& position, int camp)
    {
        // A unit is found by others only after AddNPCInner has listed it under its instance id, so
        // camp and radius are set first.
        auto& collider = NewEntity(position).Object().Add<CustomColliderComponent>();
        collider.radius = 1;
        collider.ECCom()->CampMask = camp;
        CustomColliderComponent::AddNPCInner(collider.InstanceId(), collider);
        return collider;
    }
    /// Evenly from 0 to `end` in a second.
    static AssetRef<foundation::SCurve> Ramp(float end)
    {
        auto curve = Make<foundation::SCurve>();
        // The value grows with time: Ramp(8) is 2 after 0.25 s.
        curve->Curve = Curve::Linear({{0, 0}, {1, end}});
        return curve;
    }
};

/// Does in its tick what a script might that it reports to.
struct Joystick final : ECBehavior
{
    static constexpr BehaviorType type = BehaviorType::HPJoystickMove;
    Joystick() : ECBehavior(type) {}
    // Without an argument it drops the function of an earlier use, which matters because behaviors
    // are reused.
    void SetData(std::function<bool(Joystick&)> tick = {}) { m_tick = std::move(tick); }
    bool Tick(float) override { return m_tick && m_tick(*this); }
    std::function<bool(Joystick&)> m_tick;
};

TEST_F(Moves, AnEntityStartsItsModelsDefaultClip)
{
    GameObject& object = GameObject::Create("unit");
    auto& animation = GameObject::Create("model", &object).Add<Animation>();
    animation.clip = Make<AnimationClip>();
    animation.clip->SetName("idle");
    // Shows that neither the component nor its clip starts by itself, so it is Bind that does it.
    ASSERT_FALSE(animation.IsPlaying());
    ECObjectComponent::Bind(object, {}, false);
    EXPECT_TRUE(animation.IsPlaying("idle"));
}

TEST_F(Moves, AMotorStopsItsChildrenAtTheEnd)
{
    auto& motor = GameObject::Create("arrow").Add<skills::LinearMotor>();
    auto& trail = GameObject::Create("trail", &motor.Object()).Add<Animation>();
    trail.clip = Make<AnimationClip>();
    trail.clip->SetName("glow");
    // A looping clip never ends on its own, so only the motor can stop it.
    trail.clip->wrapMode = WrapMode::Loop;
    trail.Play();
    // 2 units at speed 8 take 0.25 s, which is two frames.
    motor.Fly({.speed = 8}, Vector3{2, 0, 0}, {});
    Wait(1);
    EXPECT_TRUE(trail.IsPlaying());
    Wait(1);
    EXPECT_FALSE(trail.IsPlaying());
}

TEST_F(Moves, AJoystickThatTheServerDrivesRunsBesideAnotherMove)
{
    for (bool byServer : {true, false}) {
        ECHostComponentInfo::MOVE_BY_SERVER = byServer;
        ECObjectComponent& host = NewEntity();
        host.AddBehavior<ECClimbBehavior>({}, Vector3::Up(), 1.0f);
        host.AddBehavior<Joystick>({});
        // A joystick move normally ends the climb; driven by the server it leaves it running.
        EXPECT_EQ(host.CheckExistTypeOf(BehaviorType::Climb), byServer);
        host.AddBehavior<ECMoveBehavior>({}, Vector3::Right(), 1.0f);
        // The move ends the climb in both cases, but the joystick only when the server does not
        // drive it.
        EXPECT_EQ(host.CheckExistTypeOf(BehaviorType::HPJoystickMove), byServer);
        EXPECT_FALSE(host.CheckExistTypeOf(BehaviorType::Climb));
    }
}

TEST_F(Moves, ABehaviorRemovedInItsTickIsReusedOnlyAfterwards)
{
    ECObjectComponent& host = NewEntity();
    const Joystick* first = nullptr;
    host.AddBehavior<Joystick>({}, [&](Joystick& self) {
        first = &self;
        // The behavior leaves the entity while its own tick still runs, so the one added next must
        // be another object. Only after the tick may the first be handed out again, as Create does
        // below.
        host.RemoveBehavior(Joystick::type);
        host.AddBehavior<Joystick>({});
        return true;
    });
    Wait(1);
    EXPECT_THAT(host.GetBehavior<Joystick>(), testing::AllOf(testing::NotNull(), testing::Ne(first)));
    EXPECT_EQ(BehaviorRef::Create<Joystick>().Get(), first);
}

TEST_F(Moves, TheCacheKeepsNoMoreThanItsCapacity)
{
    std::vector<BehaviorRef> used(301);
    std::ranges::generate(used, BehaviorRef::Create<ECHPMoveBehavior>);
    // Dropping the references gives all 301 back to the cache, one more than it keeps.
    used.clear();
    int cached = 0;
    // Each call takes one out of the cache, so the loop counts them and ends when it is empty.
    while (ECBehaviorCache::Instance().GetBehavior(BehaviorType::HPMove))
        ++cached;
    EXPECT_EQ(cached, 300);
}

TEST_F(Moves, TheArcKeepsTheReportTimerUnlessReportsAreSilenced)
{
    float& timer = ECHostComponentInfo::m_fSyncPushMoveTimer;
    timer = 0.0835f;
    // 83.5 milliseconds are reported as 84.
    EXPECT_EQ(ECHostComponentInfo::PackagedDeltaTime(), 84);
    ECObjectComponent& host = NewEntity({10, 0, 0});
    host.AddBehavior<ECHPArcMoveBehavior>({}, Vector3{0, 0, 10}, Vector3(), 0.1f);
    // 84 taken from 83.5 leaves half a millisecond of debt, so rounding does not add up over many
    // reports.
    EXPECT_NEAR(timer, -0.0005f, 1e-6f);

    foundation::ECDebug::IsClientMove = true;
    // With the reports silenced, 600 frames collect 75 s, and 16 bits hold 65.536 s in
    // milliseconds.
    Wait(600);
    EXPECT_GT(timer, 65.536f);
    foundation::ECDebug::IsClientMove = false;
    Wait(1);
    EXPECT_NEAR(timer, 0, 0.002f) << "more milliseconds than 16 bits hold";

    timer = 0.05f;
    // The end of the arc sets the timer to 0 and drops the 0.05.
    host.RemoveBehavior(BehaviorType::HPArcMove);
    EXPECT_EQ(timer, 0);
}

TEST_F(Moves, AJumpRisesAndFallsToTheTerrain)
{
    ECObjectComponent& frog = NewEntity({0, 1, 0});
    // The rise would take 1 s and the whole jump only 0.75 s, so the entity does not leave its
    // place.
    frog.AddBehavior<ECJumpBehavior>({}, Vector3{6, 9, 0}, 4.0f, 0.75f, 1.0f);
    Wait(1);
    EXPECT_THAT(frog.Object().Position(), IsNear(0, 1, 0)) << "it would never fall";

    frog.AddBehavior<ECJumpBehavior>({}, Vector3{8, 9, 0}, 4.0f, 1.0f, 0.5f);
    int x = 0;
    // It rises by 4 from 1 to 5 in the first 0.5 s, then falls to the terrain at 0 and not to the
    // target's height of 9. After one frame 1 + 4 * (1 - 0.75²) is 2.75; one frame past the top 5
    // - 5 * 0.25² is 4.6875.
    for (float y : {2.75f, 4.0f, 4.75f, 5.0f, 4.6875f, 3.75f, 2.1875f, 0.0f}) {
        Wait(1);
        EXPECT_THAT(frog.Object().Position(), IsNear(++x, y, 0));
    }
    EXPECT_FALSE(frog.CheckExistTypeOf(BehaviorType::Jump));
}

TEST_F(Moves, AWalkHurriesByHowFarItLagsBehindTheServer)
{
    ECMoveBehavior walk;
    walk.SetTrans(&GameObject::Create("walker").Transform());
    walk.SetData({10, 0, 0}, 2);
    // The walker is at 0 with 10 to go at speed 2. Without a lag it gets 10 / 5.1, slightly less
    // than its own speed; a lag of 7 doubles the speed, and one of 10 gives no more.
    for (auto [serverX, speed] : {std::pair(10.0f, 4.0f), {7.0f, 4.0f}, {2.0f, 2.2f}, {0.0f, 10 / 5.1f}})
        EXPECT_NEAR(walk.GetRealMoveSpeed({serverX, 0, 0}, 2), speed, 1e-4f) << serverX;
}

TEST_F(Moves, ACurveChargeCatchesUpPausesAndYieldsToACharge)
{
    ECObjectComponent& entity = NewEntity();
    GameObject& object = entity.Object();
    // Looking along x, the right side is -z, so the three curves move the entity along x, -z and
    // y.
    object.Transform().SetForward(Vector3::Right());
    auto& charge = object.Add<skills::CurveChargeComponent>();
    const skills::ChargeCurves curves{&object, Ramp(8), Ramp(4), Ramp(2), true};
    // The time already passed is the whole second, so the charge is over at once.
    charge.SetData(curves, 1);
    EXPECT_TRUE(charge.IsOver());

    charge.SetData(curves, 0.25f);
    // A quarter of 8, 4 and 2: forward 2, sideways 1 and up 0.5.
    EXPECT_THAT(object.Position(), IsNear(2, 0.5, -1));
    charge.Pause(true);
    Wait(1);
    EXPECT_THAT(object.Position(), IsNear(2, 0.5, -1));
    charge.Pause(false);
    Wait(1);
    // The frame spent in the pause is made up for: 0.25 s and two frames are 0.5 s, half of each
    // curve.
    EXPECT_THAT(object.Position(), IsNear(4, 1, -2));
    Wait(7);
    EXPECT_THAT(object.Position(), IsNear(8, 2, -4));
    EXPECT_TRUE(charge.IsOver());

    charge.SetData(curves, 0);
    entity.AddBehavior<ECChargeBehavior>({}, 8.0f, 0.0f, 1.0f, 0.0f);
    Wait(1);
    // Only the new charge moves the entity, by 8 * 0.125 along z; the curves would have moved it
    // along x.
    EXPECT_THAT(object.Position(), IsNear(8, 2, -3));
    // While the charge runs, the height is left alone; the same call corrects it once the charge
    // is removed.
    EXPECT_FALSE(ECUtility::ToGround(&entity, object.Position()).beCorrected);
    entity.RemoveBehavior(BehaviorType::Charge);
    EXPECT_TRUE(ECUtility::ToGround(&entity, object.Position()).beCorrected);
}

TEST_F(Moves, ACurveChargeFollowsOnlyItsHeightIntoAnOpponent)
{
    CustomColliderComponent::USE_Q7_COLLIDER = false;
    GameObject& object = NewUnit({}, 1).Object();
    NewUnit({0, 0, 4.5f}, 2).ECCom()->IsPlayer = true;
    object.Add<skills::CurveChargeComponent>().SetData({&object, Ramp(8), nullptr, Ramp(2), true}, 0);
    Wait(10);
    // The units have radius 1, so they touch at z = 2.5. Steps of 1 lead to 2, the next one to 3
    // is refused, and the height still follows its curve to 2.
    EXPECT_THAT(object.Position(), IsNear(0, 2, 2));
}

TEST_F(Moves, APlainCurveChargeSinksOverItsLandingTime)
{
    GameObject& object = GameObject::Create("actor");
    object.SetPosition({0, 4, 0});
    auto up = Ramp(0);
    up->Land_Value = 2;
    skills::XSkillCharge charge;
    charge.SetData({&object, Ramp(8), nullptr, up, true, true}, 0);
    charge.SetTimeAt(0.5f);
    // The 4 units of height go in 2 s: after 0.5 s one of them is lost, and the forward curve is
    // at half of 8.
    EXPECT_THAT(object.Position(), IsNear(0, 3, 4));
    EXPECT_FALSE(charge.UpdateInner(1));
    // This update passes the 2 s and ends the charge. The height stays that of 1.5 s, 4 - 3 = 1.
    EXPECT_TRUE(charge.UpdateInner(1));
    EXPECT_THAT(object.Position(), IsNear(0, 1, 8));
}

TEST_F(Moves, TheHostIsPulledBackOutOfOtherCamps)
{
    CustomColliderComponent& host = NewUnit({}, 1);
    NewUnit({0, 0, 1}, 1);
    NewUnit({1.5f, 0, 0}, 2);
    // Both checks are for the host alone, so the overlap has no effect yet.
    EXPECT_FALSE(host.Q7HeroHitEnemy({}) || host.TestPullbackInQ7(false, false)) << "not the host yet";
    host.ECCom()->IsHost = true;
    EXPECT_TRUE(host.Q7HeroHitEnemy({}));
    EXPECT_TRUE(host.TestPullbackInQ7(false, true));
    // The radii add up to 2 and the distance is 1.5, so the host goes back by 0.5. The nearer unit
    // of its own camp does not push it.
    EXPECT_THAT(host.Object().Position(), IsNear(-0.5, 0, 0));
    // Units that only just touch do not hit each other.
    EXPECT_FALSE(host.Q7HeroHitEnemy(host.Object().Position()));
}

TEST_F(Moves, UnitsAreFoundByTypeAndSide)
{
    CustomColliderComponent& finder = NewUnit({}, 1);
    for (int camp : {0, 1, 2})
        NewUnit({3, 0, 0}, camp).ECCom()->UnitType = camp;
    DetourProximityGridMgr& grid = DetourProximityGridMgr::Instance();
    // The queries read the grid, so it has to take in the units after they are placed.
    grid.Update(1);

    constexpr int friends = 1 << 28, enemies = 1 << 29;
    // Bit n of the mask stands for unit type n, which is also the camp here, and the finder is of
    // camp 1. Camp 0 is neither friend nor enemy. The enemy query ignores the two side flags,
    // while the unit query wants the flag that fits the unit's side.
    for (auto [mask, isEnemy, isUnit] : {std::tuple(1 | friends | enemies, false, false),
                                         {2 | friends, false, true},
                                         {2 | enemies, false, false},
                                         {4 | friends, true, false},
                                         {4 | enemies, true, true}}) {
        EXPECT_EQ(grid.QueryIfExistEnemyWithUnitTypeFlag(finder, 5, mask), isEnemy) << mask;
        EXPECT_EQ(grid.QueryIfExistUnitWithUnitTypeFlag(finder, 5, mask), isUnit) << mask;
    }
}

TEST_F(Moves, ScriptCallbacksEndWithTheirLastCall)
{
    lua_State* L = script::wLua::L->L();
    ASSERT_EQ(luaL_dostring(L, "calls = 0 return function() calls = calls + 1 return calls == 2 end"), 0);
    const OnBehaviorTick tick = SetBehaviorOnTickCallback(L, -1);
    const OnEntryDisappear disappear = SetEntryDisappearCallback(L, -1);
    // The callbacks keep the function themselves, so it may leave the stack before they are
    // called.
    lua_pop(L, 1);
    // A braced list is evaluated from left to right, so the ticks come in this order. The script
    // returns true on its second call, and the tick marked as the last, like the one after it,
    // yields false.
    EXPECT_THAT((std::array{tick(false), tick(false), tick(true), tick(false)}),
                testing::ElementsAre(false, true, false, false));
    disappear({});
    disappear({});
    // The first two ticks reached the function; of the four calls after them only one does.
    EXPECT_TRUE(script::wLua::L->DoString("assert(calls == 3)"));
}

}   // namespace
}   // namespace entities
