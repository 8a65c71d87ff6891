// Small helpers of the scenery that scripts and pictures don't reach.

#include "engine/core/frame.h"
#include "engine/core/scene/scene.h"
#include "engine/physics/colliders.h"
#include "world/camera/effects/camera_cover.h"
#include "world/render/helpers/game_logic_draw_line.h"
#include "world/render/helpers/terrain_links.h"
#include "world/render/instancing/tree_painting.h"
#include "world/render/instancing/tree_records.h"
#include "world_test.h"

namespace world {
namespace {

class SceneryHelpers : public WorldTest
{
protected:
    void TearDown() override { Scene::Clear(); }

    // Made anew for each test, as the fixture is constructed again after TearDown has cleared the
    // scene.
    GameObject& object = GameObject::Create("thing");
};

TEST_F(SceneryHelpers, AnOverlayColoursWhatIsInItsBoxWithTheEdge)
{
    object.SetPosition({10, 0, 0});
    auto& box = object.Add<BoxCollider>();
    box.SetSize({4, 1, 2});
    box.SetCenter({0, 0, 1});
    auto& overlay = object.Add<TextureOverlay>();
    overlay.Color = {1, 0, 0, 1};
    overlay.Weight = 0.5f;
    // The box covers x from 8 to 12 and z from 0 to 2, edges included, and the height of 99 is
    // ignored. Colour and alpha are both scaled by the weight of 0.5; outside, the result is
    // white.
    EXPECT_EQ(overlay.GetColorByWorldPos({12, 99, 2}), (Color{0.5f, 0, 0, 0.5f}));
    EXPECT_EQ(overlay.GetColorByWorldPos({10, 0, -0.1f}), Color::White());

    overlay.ColorTexture = Make<Texture2D>(2, 1);
    overlay.ColorTexture->SetPixel(0, 0, {0, 1, 0, 1});
    overlay.ColorTexture->SetPixel(1, 0, {0, 0, 1, 1});
    // The texture takes the place of the red colour. At x = 9 the point is a quarter of the way
    // across, the middle of the green pixel; at x = 10 it lies between both, so each gives half,
    // times the weight: 0.25.
    EXPECT_EQ(overlay.GetColorByWorldPos({9, 0, 1}), (Color{0, 0.5f, 0, 0.5f}));
    EXPECT_EQ(overlay.GetColorByWorldPos({10, 0, 1}), (Color{0, 0.25f, 0.25f, 0.5f}));
}

TEST_F(SceneryHelpers, PrototypesAreEqualByTheirMeshes)
{
    const AssetRef<Mesh> trunk = Make<Mesh>(), crown = Make<Mesh>();
    // Oak and elm differ in their numbers but share the meshes in the same order. The swapped
    // order makes a different prototype despite equal numbers, and one without meshes doesn't even
    // equal itself.
    const TreeProtoTypeRendererInfos oak{1, {{1, {}, trunk}, {2, {}, crown}}}, elm{2, {{3, {}, trunk}, {4, {}, crown}}},
        upsideDown{1, {{1, {}, crown}, {2, {}, trunk}}}, none;
    EXPECT_TRUE(oak == elm && oak.GetHashCode() == elm.GetHashCode());
    EXPECT_FALSE(oak == upsideDown || none == none);
}

TEST_F(SceneryHelpers, AnArcCastsFromItsLastPointAndFromItsObjectAfterAHit)
{
    GameObject& wall = GameObject::Create("wall");
    wall.SetPosition({5, 0, 0});
    wall.Add<BoxCollider>();
    auto& arc = object.Add<GameLogicDrawLine>();
    // The first ray ends short of the wall, the second climbs past it from (4, 0, 0), and the
    // third drops through it from (5, 3, 0). After that hit the fourth starts at the object again
    // and passes below the wall; starting from (5, 3, 0) once more, it would hit.
    EXPECT_FALSE(arc.Cast({4, 0, 0}));
    EXPECT_FALSE(arc.Cast({5, 3, 0}));
    EXPECT_TRUE(arc.Cast({5, -3, 0}));
    EXPECT_FALSE(arc.Cast({5, -3, 0}));
    EXPECT_FALSE(arc.Cast({5, -3, 0})) << "a ray without length";
}

TEST_F(SceneryHelpers, ATerrainIsLinkedWithItsNeighborsAtTheStart)
{
    auto& terrain = object.Add<Terrain>();
    auto& links = object.Add<TerrainMger>();
    for (auto* side : {&links.terrainLeft, &links.terrainTop, &links.terrainRight, &links.terrainBottom})
        *side = &GameObject::Create("neighbor").Add<Terrain>();
    // The sides are assigned after the component was added, so they can only be passed on to the
    // terrain once a frame starts it.
    Frame::Run(0);
    EXPECT_TRUE(terrain.leftNeighbor == links.terrainLeft && terrain.topNeighbor == links.terrainTop);
    EXPECT_TRUE(terrain.rightNeighbor == links.terrainRight && terrain.bottomNeighbor == links.terrainBottom);
}

TEST_F(SceneryHelpers, OutlineShadersAreFoundBothWays)
{
    const auto& outline = object.Add<CameraCoverOutline>();
    const std::string glow = "E3D/Kel7P-Hero/Actor-CST-N-Spm-Glow";
    EXPECT_EQ(outline.GetOutLineShaderName(glow), glow + "-outline");
    EXPECT_EQ(outline.GetShaderName(glow + "-outline"), glow);
    // The way back accepts outline names; a plain name isn't handed back unchanged.
    EXPECT_EQ(outline.GetShaderName(glow), "");
}

}   // namespace
}   // namespace world
