/*
 * Checks point, touch and ray tests of flat colliders in world space, on objects that are moved,
 * scaled or turned, and the lookup between layer names, numbers and masks.
 */
#include "engine/physics/colliders_2d.h"
#include "physics_test.h"

namespace engine {
namespace {

TEST_F(PhysicsTest, AConcavePolygonContainsWhatLiesInsideItsOutline)
{
    // An L, twice as large and at x = 10.
    auto& polygon = Place<PolygonCollider2D>({10, 0, 5});
    // In the world the outline runs through (10, 0), (14, 0), (14, 2), (12, 2), (12, 4) and (10,
    // 4), so (13, 3) lies in the notch.
    polygon.points = {{0, 0}, {2, 0}, {2, 1}, {1, 1}, {1, 2}, {0, 2}};
    polygon.Transform().SetLocalScale({2, 2, 0});

    EXPECT_TRUE(polygon.Contains({13, 1}) && polygon.Contains({11, 3}) && polygon.Contains({11, 2}));
    EXPECT_FALSE(polygon.Contains({13, 3}) || polygon.Contains({9, 2}) || polygon.Contains({NAN, 1}));
    EXPECT_TRUE(polygon.Touches({12.005f, 3}, 0.01f));
    EXPECT_FALSE(polygon.Touches({12.02f, 3}, 0.01f));
    EXPECT_EQ(polygon.Raycast({{13, 1, 0}, Vector3::Forward()}, 10), 5);
    EXPECT_FALSE(polygon.Raycast({{13, 3, 0}, Vector3::Forward()}, 10));
}

TEST_F(PhysicsTest, AFlatBoxIsHitWhereItsObjectHasTurnedIt)
{
    auto& box = Place<BoxCollider2D>({0, 1, 0});
    box.size = {4, 2};
    box.offset = {1, 0};
    EXPECT_TRUE(box.Contains({2.9f, 1.9f}));
    EXPECT_FALSE(box.Contains({-1.1f, 1}));

    // The box's height now runs along z, from -1 to 1 at y = 1, so a ray falling from y = 4 needs
    // 3 units.
    box.Transform().SetEulerAngles({90, 0, 0});
    EXPECT_NEAR(box.Raycast({{2.9f, 4, 0.9f}, -Vector3::Up()}, 10).value_or(0), 3, 1e-5);
    EXPECT_FALSE(box.Raycast({{2.9f, 4, 1.1f}, -Vector3::Up()}, 10));
    EXPECT_FALSE(box.Raycast({{0, 4, 0}, -Vector3::Up()}, 2));
}

TEST(LayerNames, AssetsRelyOnTheNumbers)
{
    EXPECT_EQ(LayerByName("Invisible"), 31);
    EXPECT_EQ(LayerName(12), "UI_Camera");
    EXPECT_EQ(LayerName(3), "");
    // 256 is 1 << 8: Terrain is layer 8, and a name that no layer has must add no bit.
    EXPECT_EQ(LayerMask(LayerByName("Terrain"), LayerByName("nonsense"), LayerByName("")), 256u);
}

}   // namespace
}   // namespace engine
