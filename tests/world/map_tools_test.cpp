// What only tools ask of a map and its culling areas; tests/drive/maps has the rest.

#include "engine/core/frame.h"
#include "engine/core/scene/scene.h"
#include "world/render/culling_area_auto.h"
#include "world/scene/map_dyn_load_saving_data.h"
#include "world/world_test.h"

namespace world {
namespace {

class MapToolsTest : public WorldTest
{
protected:
    // Objects live in the scene, not in the fixture, so without this they would still be there for
    // the next test.
    void TearDown() override { Scene::Clear(); }
};

TEST_F(MapToolsTest, AnAreaSwitchesItsOwnRenderersAndWaitsAFrameForTheirList)
{
    GameObject& root = GameObject::Create("CullingObjects");
    auto rendererAt = [&](float x) -> Renderer& {
        GameObject& object = GameObject::Create("thing", &root);
        object.SetPosition({x, 0, 0});
        return object.Add<MeshRenderer>();
    };
    Renderer &onItsFace = rendererAt(0.5f), &outside = rendererAt(0.6f), &doomed = rendererAt(0);
    auto& area = GameObject::Create("area").Add<CullingArea_Auto>();
    Frame::Run(0.1);
    ASSERT_EQ(area.GetObjectCount(), -1);

    // The first job gathers the list and waits a frame for it, so nothing is hidden at once. The
    // list then holds two: the renderer at 0.5, on the face of the area, and the doomed one at 0.
    area.StartJob(area.DoHideRenderers());
    EXPECT_TRUE(onItsFace.IsEnabled());
    Frame::Run(0.1);
    EXPECT_EQ(area.GetObjectCount(), 2);
    EXPECT_TRUE(!onItsFace.IsEnabled() && outside.IsEnabled());

    // The destroyed renderer was counted in the list, so showing has to cope with its absence.
    // This time no frame passes before the result.
    DestroyNow(&doomed.Object());
    area.StartJob(area.DoShowRenderers());
    EXPECT_TRUE(onItsFace.IsEnabled());
}

TEST_F(MapToolsTest, BoxesThatTouchHit)
{
    // The boxes are given by half sizes, so they touch at 1 + 2 = 3, 2 + 2 = 4 and 3 + 2 = 5; 3.1
    // and 5.1 leave a gap.
    const std::pair<Vector3, bool> cases[] = {
        {{}, true}, {{3, -4, 5}, true}, {{3.1f, 0, 0}, false}, {{0, 0, -5.1f}, false}};
    for (const auto& [center, hits] : cases)
        EXPECT_EQ(CullingArea_Auto::BoundsHitSomeWhere({{}, {1, 2, 3}}, {center, {2, 2, 2}}), hits) << ToText(center);
}

TEST_F(MapToolsTest, ALowMapIsExportedBesideItsFullOne)
{
    // With true the name is cut before _low to find the folder; with false the folder keeps the
    // full name.
    EXPECT_EQ(MapDynLoadSavingData::ExportTargets("bay_low_2", true)[0], "Assets/Maps/ClientMap/bay/once_prefab_low");
    EXPECT_EQ(MapDynLoadSavingData::ExportTargets("bay_low_2", false)[1], "Assets/Maps/CGMap/bay_low_2/once_prefab");
}

}   // namespace
}   // namespace world
