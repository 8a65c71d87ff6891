// The ground as ECUtility finds it among the engine's colliders.

#include "engine/physics/physics.h"
#include "entities/entities_test.h"
#include "foundation/movement/ec_utility.h"

namespace entities {
namespace {

using foundation::ECUtility;

//   7           ===       a roof, layer Building, x from -1 to 1
//   5         =======     a bridge, layer Terrain, x from -2 to 2
//   1   ===================   the ground, layer Terrain, x from -10 to 10
class GroundCollidersTest : public EntitiesTest
{
protected:
    void SetUp() override
    {
        AddSlab(1, 20, Layers::Terrain);
        bridge = &AddSlab(5, 4, Layers::Terrain);
        AddSlab(7, 2, Layers::Building);
    }
    void TearDown() override
    {
        ECUtility::SupportPlaneRaycastMask = 0;
        EntitiesTest::TearDown();
    }

    static GameObject& AddSlab(float top, float width, int layer)
    {
        GameObject& slab = GameObject::Create("slab");
        slab.SetLayer(layer);
        slab.Transform().SetPosition({0, top - 0.25f, 0});
        slab.Add<BoxCollider>().SetSize({width, 0.5f, width});
        return slab;
    }

    GameObject* bridge = nullptr;
};

TEST_F(GroundCollidersTest, TheTerrainHeightIsTheHighestTerrainUpToFourAbove)
{
    const struct
    {
        Vector3 from;
        float height;
    } cases[] = {
        {{0, 20, 0}, 5},     // through the roof
        {{0, 1.5f, 0}, 5},   // the bridge is within 4
        {{0, 0, 0}, 1},      // under the bridge
        {{5, 20, 0}, 1},     // beside it
        {{15, 20, 0}, 0},    // beside everything
        {{5, 398, 0}, 0},    // beyond the reach of 400
        {{NAN, 20, 0}, 0},   // no number
    };
    for (const auto& [from, height] : cases)
        EXPECT_NEAR(ECUtility::GetTerrainHeight(from), height, 1e-4f) << from.x << ", " << from.y;

    bridge->Transform().Translate({5, 0, 0});
    EXPECT_NEAR(ECUtility::GetTerrainHeight({5, 20, 0}), 5, 1e-4f) << "no step is needed";
}

TEST_F(GroundCollidersTest, ABallRestsOnEdgesThatARayMisses)
{
    const struct
    {
        std::uint32_t mask;
        float x, radius, height;
    } cases[] = {
        {0, 0, 0, 0},                               // no layers
        {LayerMask(Layers::Terrain), 0, 0.5f, 5},   // through the roof
        {~0u, 0, 0, 7},                             // on the roof
        {~0u, 2.3f, 0, 1},                          // a ray passes the bridge
        {~0u, 2.3f, 0.5f, 5},                       // the height of the edge, not of the ball
    };
    for (const auto& [mask, x, radius, height] : cases) {
        ECUtility::SupportPlaneRaycastMask = static_cast<int>(mask);
        EXPECT_NEAR(ECUtility::GetSupportPlaneHeight({x, 20, 0}, radius), height, 1e-3f) << x << ", radius " << radius;
    }
}

}   // namespace
}   // namespace entities
