/*
 * Runs the simulation in explicit steps and checks trigger events, falling bodies, hinges and how
 * steps cope with extreme values. Handlers append the events to one static text shared by all
 * TriggerLog components; Step simulates once, returns that text and empties it. Run only
 * simulates, so events pile up until the next Step takes them.
 */
#include "engine/physics/collider_events.h"
#include "engine/physics/colliders_2d.h"
#include "engine/physics/rigidbody.h"
#include "engine/render/meshes/primitives.h"
#include "physics_test.h"

#include <random>

namespace engine {
namespace {

struct TriggerLog final : Component, TriggerEvents
{
    static void Describe(ClassRecord<TriggerLog>&) {}
    void TriggerEntered(Collider& other) override { Note("+", other); }
    void TriggerLeft(Collider& other) override { Note("-", other); }
    void TriggerEntered2D(Collider2D& other) override { Note("+", other); }
    void TriggerLeft2D(Collider2D& other) override { Note("-", other); }
    void Note(const char* sign, Component& other)
    {
        // The entry reads like "box+w ", with the listener first. It has to be written before the
        // other object is destroyed, since it needs that object's name.
        heard += Object().Name() + sign + other.Object().Name() + " ";
        if (destroysOther)
            DestroyNow(&other.Object());
    }

    bool destroysOther = false;
    inline static std::string heard;
};

class SimulationTest : public PhysicsTest
{
protected:
    static void SetUpTestSuite()
    {
        PhysicsTest::SetUpTestSuite();
        Registry::Instance().Class<TriggerLog>();
    }
    static std::string Step()
    {
        Physics::Simulate(0.02f);
        return std::exchange(TriggerLog::heard, "");
    }
    static void Run(float seconds, float dt = 0.02f)
    {
        // Starting at half a step keeps rounding errors from adding or losing one: 0.5 s in steps
        // of 0.25 s passes 0.125 and 0.375, which makes two.
        for (float time = dt / 2; time < seconds; time += dt)
            Physics::Simulate(dt);
    }
    template <class T>
    static T& Trigger(const Vector3& position, std::string name)
    {
        T& collider = Place<T>(position, std::move(name));
        collider.isTrigger = true;
        collider.Object().template Add<TriggerLog>();
        return collider;
    }
    // The body lets triggers notice the walker, as two plain colliders without one don't hear of
    // each other. Being kinematic, it stays where the test puts it instead of falling.
    static GameObject& Walker(const Vector3& position, std::string name)
    {
        GameObject& walker = Place<SphereCollider>(position, std::move(name)).Object();
        walker.Get<SphereCollider>()->SetRadius(0.01f);
        walker.Add<Rigidbody>().isKinematic = true;
        return walker;
    }
    static float Yaw(const Component& component)
    {
        // Brings an angle such as 350 to -10, so that it can be compared with signed limits.
        return std::remainder(component.Transform().EulerAngles().y, 360.f);
    }
};

TEST_F(SimulationTest, TriggersTellBothObjectsOnlyInAStepAndInOrderOfEntering)
{
    auto& ball = Trigger<SphereCollider>({0, 0, 0}, "ball");
    Trigger<BoxCollider>({0, 0, 0}, "box");   // neither has a body: they don't hear of each other
    // This is 0.64 from the centre: beyond the ball's radius of 0.5, but within the box's half
    // width of 0.5 on both axes.
    GameObject& walker = Walker({0.45f, 0.45f, 0}, "w");
    walker.Add<TriggerLog>();
    Frame::Run(0.1);
    EXPECT_EQ(TriggerLog::heard, "");
    EXPECT_EQ(Step(), "box+w w+box ") << "in the ball's bounds, but not in the ball";
    walker.SetPosition({});
    EXPECT_EQ(Step(), "ball+w w+ball ");
    EXPECT_EQ(Step(), "");
    walker.SetPosition({5, 0, 0});
    EXPECT_EQ(Step(), "box-w w-box ball-w w-ball ");

    walker.SetPosition({});
    Step();
    // A collider that is switched off counts as having left, but its own object, now inactive,
    // hears nothing.
    ball.Object().SetActive(false);
    EXPECT_EQ(Step(), "w-ball ");
}

TEST_F(SimulationTest, AHandlerMayDestroyWhatEnters)
{
    Trigger<BoxCollider>({}, "first").Object().Get<TriggerLog>()->destroysOther = true;
    Trigger<BoxCollider>({}, "second");
    Walker({}, "w").Add<TriggerLog>();
    // Once "first" has destroyed w, the events still due must be dropped: neither w nor "second"
    // hears of the meeting, and no leaving follows in the next step.
    EXPECT_EQ(Step(), "first+w ");
    EXPECT_EQ(Step(), "");
}

TEST_F(SimulationTest, ATinyCircleSetsOffFlatTriggers)
{
    Trigger<BoxCollider2D>({}, "zone");
    // The probe reaches to x = 0.495, just inside the zone's edge at 0.5, and after the move only
    // to 0.51. Its z of 30 doesn't count, and neither object needs a body.
    auto& probe = Place<CircleCollider2D>({0.505f, 0, 30}, "probe");
    probe.radius = 0.01f;
    EXPECT_EQ(Step(), "zone+probe ");
    probe.Object().SetPosition({0.52f, 0, 0});
    EXPECT_EQ(Step(), "zone-probe ");
}

TEST_F(SimulationTest, ABodyFallsThroughTriggersAndRestsOnScenery)
{
    CreatePrimitive(Primitive::Plane).Transform().SetLocalScale({2, 1, 2});
    Trigger<BoxCollider>({0.3f, 2, 0.2f}, "zone");
    auto& body = CreatePrimitive(Primitive::Cube).Add<Rigidbody>();
    body.Object().SetPosition({0.3f, 6, 0.2f});
    auto& floating = Place<Rigidbody>({0, 6, 9});
    floating.useGravity = false;

    Run(0.5f, 0.25f);
    // Half of g times t squared is 1.23 for t = 0.5 s. A single update of speed and then position
    // per 0.25 s call would fall 1.84, far outside the tolerance.
    EXPECT_NEAR(body.Object().Position().y, 6 - 9.81 * 0.25 / 2, 0.06);
    Run(3);
    EXPECT_NEAR(body.Object().Position().y, 0.5, 0.03);
    EXPECT_EQ(floating.Object().Position(), (Vector3{0, 6, 9}));
    // Both events are left over from the runs. At rest the cube's top is at 1, below the zone's
    // bottom at 1.5.
    EXPECT_EQ(Step(), "zone+Cube zone-Cube ");
}

TEST_F(SimulationTest, ADoorIsPushedOpenUpToItsLimitAndItsSpringTakesItToTheTarget)
{
    // Seen from above: the hinge at the origin, the leaf along +x. Pushing it towards -z is a positive yaw.
    auto& leaf = Place<BoxCollider>({});
    leaf.SetCenter({1, 0, 0});
    leaf.SetSize({2, 2, 0.2f});
    auto& joint = leaf.Object().Add<HingeJoint>();
    joint.axis = Vector3::Up();
    joint.useLimits = true;
    joint.minLimit = -20;
    joint.maxLimit = 50;

    GameObject& walker = Walker({1, 0, 1}, "w");
    walker.Get<SphereCollider>()->SetRadius(0.3f);
    float widest = 0;
    for (int i = 0; i < 100; ++i) {
        // The walker stops at z = 0. Its radius and half the leaf's thickness, 0.4 together, reach
        // the leaf only up to about 24 degrees; the leaf's own swing has to take it on to 50.
        if (i < 25)
            walker.Transform().Translate({0, 0, -0.04f});
        Step();
        widest = std::max(widest, Yaw(joint));
        ASSERT_LT(leaf.Object().Position().Length(), 0.02f);
    }
    EXPECT_NEAR(widest, 50, 1);

    // The walker would otherwise block the way to -10.
    DestroyNow(&walker);
    joint.useSpring = true;
    joint.spring = 20;
    joint.damper = 5;
    joint.targetPosition = -10;
    Run(6, 0.3f);
    EXPECT_NEAR(Yaw(joint), -10, 0.5);
}

TEST_F(SimulationTest, ACopyOfAJointHangsOnTheCopyOfItsBody)
{
    auto& post = Place<Rigidbody>({});
    post.isKinematic = true;
    GameObject& sign = GameObject::Create("sign", &post.Object());
    sign.SetPosition({2, 0, 0});
    sign.Add<HingeJoint>().SetConnectedBody(&post);

    // The yaw of 90 degrees turns the sign's offset from (2, 0, 0) to (0, 0, -2). A joint still
    // tied to the original post would pull the copied sign away from there.
    GameObject& copy = Instantiate(post.Object(), {10, 5, 0}, Quaternion::Euler(0, 90, 0));
    Run(1);
    EXPECT_LT(Distance(copy.Transform().Child(0)->Position(), Vector3{10, 5, -2}), 0.01f);
}

TEST_F(SimulationTest, StepsSurviveAnyValuesAndAnyDestruction)
{
    std::mt19937 random(2);
    const float values[] = {0, 1, -1, 0.3f, 2, 1e-30f, 1e8f, 1e30f, INFINITY, NAN};
    // Three times in four the choice is among the first five, ordinary values, otherwise among all
    // ten. An extreme value thus comes up about once in eight, and objects stay in plausible
    // states between them.
    const auto number = [&] { return values[random() % (random() % 4 ? 5 : std::size(values))]; };
    const auto vector = [&] { return Vector3{number(), number(), number()}; };
    Rigidbody& bystander = Place<Rigidbody>({-500, 0, 0});
    bystander.useGravity = false;
    bystander.velocity = {0, 1, 0};

    // Handles become empty when their object is destroyed, which is how a round knows that it has
    // to create a new one.
    std::vector<Handle<GameObject>> objects(8);
    for (int round = 0; round < 1500; ++round) {
        Handle<GameObject>& object = objects[random() % objects.size()];
        const Handle<GameObject>& other = objects[random() % objects.size()];
        if (!object)
            object = &CreatePrimitive(static_cast<Primitive>(random() % 5));
        const std::function<void()> changes[] = {
            [&] { DestroyNow(object.Get()); },
            [&] { DestroyNow(object->Get<Rigidbody>()); },
            [&] { object->SetActive(random() % 4); },
            [&] { object->SetPosition(vector()); },
            [&] { object->Transform().SetLocalScale(vector()); },
            [&] { object->Transform().SetEulerAngles(vector()); },
            [&] { object->Get<Collider>()->isTrigger = random() % 2; },
            [&] {
                auto& body = object->GetOrAdd<Rigidbody>();
                body.mass = number();
                body.velocity = vector();
                body.isKinematic = random() % 3 == 0;
            },
            [&] {
                auto& joint = object->GetOrAdd<HingeJoint>();
                // The other object may be gone, have no body or be this very object, so joints
                // without a partner and joints to themselves occur too.
                joint.SetConnectedBody(other ? other->Get<Rigidbody>() : nullptr);
                joint.axis = vector();
                joint.anchor = vector();
                joint.useSpring = joint.useLimits = true;
                joint.spring = number();
                joint.maxLimit = number();
            },
        };
        changes[random() % std::size(changes)]();
        Step();
    }
    for (float seconds : {NAN, -1.f, 0.f, INFINITY})
        Physics::Simulate(seconds);
    // 1500 steps of 0.02 s at speed 1 make 30. The four odd calls may add just 1 in all, so an
    // infinite time must be cut short and the others must not move it. The bystander has no
    // collider, so nothing can push it.
    EXPECT_NEAR(bystander.Object().Position().y, 31, 0.01);
}

}   // namespace
}   // namespace engine
