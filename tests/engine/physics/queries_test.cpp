/*
 * Casts rays and balls at colliders and compares the answers with results worked out by hand or by
 * a plain loop over the colliders. The tests go from single shapes through ordered hits, random
 * changes and values that are no numbers to the pointer events that a frame derives from the
 * mouse. Objects stay until a test or the fixture's TearDown destroys them, so what was placed
 * earlier in a test still takes part in its later casts.
 */
#include "engine/physics/collider_events.h"
#include "engine/physics/colliders_2d.h"
#include "engine/render/cameras/camera.h"
#include "engine/render/meshes/primitives.h"
#include "physics_test.h"

#include <random>

namespace engine {
namespace {

constexpr Vector3 down{0, -1, 0};

MATCHER_P(IsAt, expected, ToText(expected))
{
    *result_listener << arg.x << ", " << arg.y << ", " << arg.z;
    // A NaN coordinate makes the distance NaN and the comparison false, so a broken result can't
    // pass.
    return Distance(arg, expected) < 1e-3f;
}

// For the ball of radius 0.5 at x = 11.3 the cube's edge is at (11, 1), 0.3 away sideways. The
// centre therefore stops 0.4 above it at y = 1.4, after 18.6 units, and the normal is (0.3, 0.4) /
// 0.5 = (0.6, 0.8).
TEST_F(PhysicsTest, EveryPrimitiveIsHitOnItsSurface)
{
    // Each stands at (10, 0, 0), twice as large; rays and balls fall from y = 20.
    const struct
    {
        Primitive primitive;
        float x, radius, distance;
        Vector3 point, normal;
    } cases[] = {
        {Primitive::Cube, 10.9f, 0, 19, {10.9f, 1, 0}, {0, 1, 0}},
        {Primitive::Cube, 11.3f, 0.5f, 18.6f, {11, 1, 0}, {0.6f, 0.8f, 0}},
        {Primitive::Sphere, 10.6f, 0, 19.2f, {10.6f, 0.8f, 0}, {0.6f, 0.8f, 0}},
        {Primitive::Sphere, 11.2f, 1, 18.4f, {10.6f, 0.8f, 0}, {0.6f, 0.8f, 0}},
        {Primitive::Capsule, 10.6f, 0, 18.2f, {10.6f, 1.8f, 0}, {0.6f, 0.8f, 0}},
        {Primitive::Cylinder, 10.5f, 0, 18, {10.5f, 2, 0}, {0, 1, 0}},
        {Primitive::Plane, 14, 0, 20, {14, 0, 0}, {0, 1, 0}},   // on a corner of its triangles
        {Primitive::Plane, 13, 2, 18, {13, 0, 0}, {0, 1, 0}},
        {Primitive::Plane, 20.3f, 0.5f, 19.6f, {20, 0, 0}, {0.6f, 0.8f, 0}},
    };
    for (const auto& c : cases) {
        GameObject& object = CreatePrimitive(c.primitive);
        SCOPED_TRACE(object.Name() + " at " + ToText(c.x));
        object.SetPosition({10, 0, 0});
        object.Transform().SetLocalScale({2, 2, 2});
        // The direction is 7 units long, yet the distance must come back in world units and not in
        // multiples of it.
        const auto hit = Physics::SphereCast({c.x, 20, 0}, c.radius, down * 7, 200000);
        ASSERT_TRUE(hit);
        EXPECT_EQ(hit->collider, object.Get<Collider>());
        EXPECT_NEAR(hit->distance, c.distance, 1e-3);
        EXPECT_THAT(hit->point, IsAt(c.point));
        EXPECT_THAT(hit->normal, IsAt(c.normal));

        EXPECT_FALSE(Physics::SphereCast({c.x, 20, 0}, c.radius, down, c.distance - 0.01f)) << "out of reach";
        EXPECT_FALSE(Physics::SphereCast({c.x, 20, 0}, c.radius, -down));
        EXPECT_FALSE(Physics::SphereCast({10, -0.1f, 0}, c.radius, -down)) << "from inside or behind";
        DestroyNow(&object);
    }
}

TEST_F(PhysicsTest, ATinyFlatBoxIsNoLargerThanItSays)
{
    auto& box = Place<BoxCollider>({});
    box.SetSize({10, 10, 0});
    box.isTrigger = true;
    // Half of 10 x 0.002 is 0.01, so the edge lies between the two rays; padding of more than
    // 0.0001 would let the second one hit.
    box.Transform().SetLocalScale(Vector3::One() * 0.002f);
    EXPECT_TRUE(Physics::Raycast({0.0099f, 0, -10}, Vector3::Forward()));
    EXPECT_FALSE(Physics::Raycast({0.0101f, 0, -10}, Vector3::Forward()));
}

TEST_F(PhysicsTest, AMeshTellsItsCoordinatesAlsoWhenMirroredAndSkipsBrokenTriangles)
{
    auto mesh = Make<Mesh>();
    mesh->SetVertices(std::vector<Vector3>{{0, 0, 0}, {0, 0, 1}, {1, 1, 0}, {NAN, 0, 0}});
    mesh->SetUv(0, std::vector<Vector2>{{0, 0}, {0, 2}, {4, 0}, {}});
    // Only 0, 1, 2 is usable: 0, 1, 3 has a NaN corner, 99 is no vertex, and 0, 0, 0 has no area.
    mesh->SetTriangles(std::vector<std::uint32_t>{0, 1, 3, 0, 1, 2, 0, 1, 99, 0, 0, 0});
    auto& collider = Place<MeshCollider>({});
    collider.SetSharedMesh(mesh);
    // This takes the corner (1, 1, 0) to (-4, 3, 0). Mirroring also turns the winding round, so a
    // normal taken from the scaled corners alone would point down.
    collider.Transform().SetLocalScale({-4, 3, 1});

    const auto hit = Physics::Raycast({-2, 10, 0.25f}, down);
    ASSERT_TRUE(hit);
    EXPECT_THAT(hit->point, IsAt(Vector3{-2, 1.5f, 0.25f}));
    EXPECT_THAT(hit->normal, IsAt(Vector3{0.6f, 0.8f, 0}));
    // The hit is half way to the last corner and a quarter along z, which gives these weights. The
    // texture coordinate is then 0.25 x (0, 2) + 0.5 x (4, 0) = (2, 0.5).
    EXPECT_THAT(hit->barycentricCoordinate, IsAt(Vector3{0.25f, 0.25f, 0.5f}));
    EXPECT_EQ(hit->textureCoordinate, (Vector2{2, 0.5f}));

    mesh->Clear();
    collider.SetSharedMesh(mesh);
    EXPECT_FALSE(Physics::Raycast({-2, 10, 0.25f}, down));
}

TEST_F(PhysicsTest, AllHitsComeNearestFirstAndAFullBufferKeepsTheNearest)
{
    for (float y : {3, 9, 1, 7, 5, 11})
        Place<BoxCollider>({0, y, 0}).Object().SetLayer(y == 11 ? Layers::IgnoreRaycast : Layers::Terrain);
    std::array<RaycastHit, 3> hits;
    // Five boxes match but three fit. The box at 11 would be the nearest, but the default mask
    // leaves its layer out. Each top lies half a unit above its centre, hence 9.5 for the box at
    // 9.
    ASSERT_EQ(Physics::RaycastAll({0, 20, 0}, down, hits), 3);
    EXPECT_THAT((std::array{hits[0].point.y, hits[1].point.y, hits[2].point.y}), testing::ElementsAre(9.5, 7.5, 5.5));
    EXPECT_EQ(Physics::RaycastAll({0, 20, 0}, down, hits, 100, LayerMask(Layers::IgnoreRaycast)), 1);
    EXPECT_EQ(Physics::RaycastAll({0, 20, 0}, down, hits, 100, 0), 0);
    EXPECT_EQ(Physics::RaycastAll({0, 20, 0}, down, {}), 0);
}

TEST_F(PhysicsTest, QueriesAgreeWithALookAtEveryColliderWhateverHasChanged)
{
    std::mt19937 random(1);
    const auto number = [&](float limit) { return std::uniform_real_distribution(-limit, limit)(random); };
    const auto vector = [&](float limit) { return Vector3{number(limit), number(limit), number(limit)}; };
    GameObject& parent = GameObject::Create("parent");
    std::vector<Collider*> all(60);
    const auto renew = [&](Collider*& collider) {
        DestroyNow(collider ? &collider->Object() : nullptr);
        collider = CreatePrimitive(static_cast<Primitive>(random() % 5)).Get<Collider>();
        collider->Transform().SetPositionAndRotation(vector(8), Quaternion::Euler(vector(180)));
    };
    std::ranges::for_each(all, renew);

    int hits = 0;
    for (int round = 0; round < 3000; ++round) {
        // This has to be a reference, so that renew puts the new collider into the list in place
        // of the destroyed one.
        Collider*& changed = all[random() % all.size()];
        const std::function<void()> changes[] = {
            [&] { renew(changed); },
            [&] { changed->Object().SetPosition(vector(8)); },
            [&] { changed->Transform().SetLocalScale(vector(3)); },
            [&] { changed->Transform().SetParent(&parent.Transform(), false); },
            [&] { changed->SetEnabled(!changed->IsEnabled()); },
            [&] { parent.Transform().SetPositionAndRotation(vector(2), Quaternion::Euler(vector(180))); },
        };
        // Moving the parent also moves the colliders put under it in earlier rounds, though none
        // of them is touched itself.
        changes[random() % std::size(changes)]();

        const Ray ray{vector(12), vector(1)};
        const float radius = round % 2 ? 0.4f : 0;
        float nearest = 30;
        for (Collider* collider : all) {
            // The reach shrinks to the best hit so far, so a later collider counts only when it is
            // nearer. Without a hit it stays 30, the reach of the query below, and two misses
            // compare as equal.
            if (auto hit = collider->IsEnabled() ? collider->Cast(ray, radius, nearest) : std::nullopt)
                nearest = hit->distance;
        }
        const auto hit = Physics::SphereCast(ray.origin, radius, ray.direction, 30);
        ASSERT_NEAR(hit ? hit->distance : 30, nearest, 1e-3) << round;
        if (hit) {
            ++hits;
            // The ball's centre at the moment of contact; the hit point plus the normal times the
            // radius must lead back to it. For a ray, with radius 0, it is the hit point itself.
            const Vector3 center = ray.origin + ray.direction.Normalized() * hit->distance;
            ASSERT_THAT(hit->point + hit->normal * radius, IsAt(center)) << round;
        }
    }
    // Rounds in which both sides miss prove little, so a fair share must hit.
    EXPECT_GT(hits, 300);
}

TEST_F(PhysicsTest, WhatIsNoNumberHitsNothingAndHidesNothing)
{
    GameObject& floor = CreatePrimitive(Primitive::Plane);
    for (float bad : {NAN, INFINITY, 1e30f}) {
        for (int kind = 0; kind < 5; ++kind) {
            // These objects stay in the scene, 30 of them by the end, and the last check must
            // still find the floor among them.
            CreatePrimitive(static_cast<Primitive>(kind)).SetPosition({0, bad, 0});
            CreatePrimitive(static_cast<Primitive>(kind)).Transform().SetLocalScale({bad, 1, 1});
        }
        EXPECT_FALSE(Physics::Raycast({0, bad, 0}, down));
        EXPECT_FALSE(Physics::Raycast({0, 5, 0}, {0, -bad, 0}));
        EXPECT_FALSE(Physics::SphereCast({0, 5, 0}, bad, down));
    }
    EXPECT_FALSE(Physics::Raycast({0, 5, 0}, {}));
    EXPECT_FALSE(Physics::Raycast({0, 5, 0}, down, NAN));
    EXPECT_EQ(Physics::Raycast({0, 5, 0}, down).value_or(RaycastHit()).collider, floor.Get<Collider>());
}

struct Hovered final : Component, ColliderPointerEvents
{
    static void Describe(ClassRecord<Hovered>&) {}
    void PointerEntered() override { heard += "+" + Object().Name(); }
    void PointerLeft() override { heard += "-" + Object().Name(); }
    inline static std::string heard;
};

TEST_F(PhysicsTest, ThePointerEntersAndLeavesTheNearestCollider)
{
    Registry::Instance().Class<Hovered>();
    Camera& camera = Place<Camera>({0, 0, -10});
    Place<BoxCollider>({0, 0, 0}, "box").Object().Add<Hovered>();
    auto& sheet = Place<BoxCollider2D>({0, 0, 2}, "sheet");
    sheet.size = {5, 5};
    sheet.Object().Add<Hovered>();
    // The box reaches to x = 0.5 and the sheet behind it to 2.5. The first two positions are on
    // the box, and the second adds no event; 1.5 is on the sheet alone, and 4 is beyond both.
    for (float x : {0.f, 0.1f, 1.5f, 4.f}) {
        const Vector3 pixel = camera.WorldToScreen({x, 0, 0});
        Input::Push(MouseMoveEvent{{pixel.x, pixel.y}});
        Frame::Run(0.01);
    }
    EXPECT_EQ(Hovered::heard, "+box-box+sheet-sheet");
}

}   // namespace
}   // namespace engine
