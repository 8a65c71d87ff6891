// The fog of war with the buffers that the client never makes.

#include "engine/files/file.h"
#include "screen_test.h"
#include "script/entry_point_settings.h"
#include "temporary_folder.h"
#include "world/render/fog_of_war/fow_logic.h"
#include "world/render/fog_of_war/fow_system.h"
#include "world_test.h"

#include <gmock/gmock.h>

namespace world {
namespace {

/// One channel of a row of the picture.
std::vector<int> Row(const FogGrid& grid, int y, std::uint8_t Color32::*channel)
{
    std::vector<int> row;
    for (int x = 0; x < grid.Side(); ++x)
        row.push_back(grid.Picture()[x + y * grid.Side()].*channel);
    return row;
}

TEST(FogGrid, ACircleIsRevealedBlurredAndStaysExplored)
{
    using testing::ElementsAre;
    FogGrid grid(7);
    // The diagonal neighbours are 1.41 away and inside. The circle at NaN and the one wholly
    // outside the grid must leave no trace.
    grid.Update({.circles = {{3, 3, 2}, {NAN, 1, 1}, {-9, -9, 1}}});   // 3 by 3: a distance of 2 is outside
    EXPECT_THAT(Row(grid, 2, &Color32::b), ElementsAre(0, 0, 255, 255, 255, 0, 0));
    EXPECT_THAT(Row(grid, 1, &Color32::b), testing::Each(0));

    // Without a circle b drops to 0 at once, while r is halfway from 255 to 0 and a keeps what was
    // explored. The centre still counts as visible after this update, but no longer after the
    // next.
    grid.Update({.blend = 0.5f});
    EXPECT_THAT(Row(grid, 3, &Color32::b), testing::Each(0));
    EXPECT_THAT(Row(grid, 3, &Color32::r), ElementsAre(0, 0, 127, 127, 127, 0, 0));
    EXPECT_THAT(Row(grid, 3, &Color32::a), ElementsAre(0, 0, 255, 255, 255, 0, 0));
    EXPECT_TRUE(grid.IsVisible(3, 3));
    grid.Update({});
    EXPECT_FALSE(grid.IsVisible(3, 3));
    // Positions go to the nearest texel: 4.4 to column 4, the last one explored, and 4.6 to column
    // 5.
    EXPECT_TRUE(grid.IsExplored(4.4f, 3));
    EXPECT_FALSE(grid.IsExplored(4.6f, 3));

    grid.Update({.circles = {{3, 3, 2}}, .blurIterations = 1});
    // Each texel becomes the mean of the 3 by 3 around it. At column 1 three of the nine are lit,
    // 3 * 255 / 9 = 85, and at column 2 six are, which gives 170.
    EXPECT_THAT(Row(grid, 3, &Color32::b), ElementsAre(0, 85, 170, 255, 170, 85, 0));
    // The square of this radius is beyond a float, yet the circle has to cover the grid. The blur
    // must not darken the border either, as it would if texels outside counted as 0.
    grid.Update({.circles = {{0, 0, 1e30f}}, .blurIterations = 2});
    EXPECT_THAT(Row(grid, 6, &Color32::b), testing::Each(255));
}

TEST(FogGrid, ADamagedTextKeepsTheTexelsBeforeTheFault)
{
    // Fields after the fourth are ignored, and a line with fewer than four ends the reading
    // quietly. A last line without a line break, a number over 255 and an empty field throw. What
    // was read before stays in the grid in all cases.
    for (const auto& [text, throws] : {std::pair("1,2,3,4\n", false),
                                       {"1, 2,3,4,x\r\n5,6,7\n8,8,8,8", false},
                                       {"1,2,3,4", true},
                                       {"1,2,3,4\n5,6,256,8\n", true},
                                       {"1,2,3,4\n5,,7,8\n", true}}) {
        FogGrid grid(2);
        if (throws)
            EXPECT_THROW(grid.Parse(text), std::invalid_argument) << text;
        else
            grid.Parse(text);
        EXPECT_EQ(grid.ToText(), "1,2,3,4\n0,0,0,0\n0,0,0,0\n0,0,0,0\n") << text;
    }
}

/// 64 texels over 128 units, around the origin.
class FogOfWar : public WorldTest
{
protected:
    // A texel is 128 / 64 = 2 units wide. The assets path points to a folder of the test's own,
    // where the saved fog is written.
    FogOfWar()
    {
        script::EntryPointSettings::AssetsPath = folder.Path();
        system.textureSize = 64;
        system.SetRenderSize(128);
        system.CreateBuffers();
    }
    // The release comes first because clearing the scene destroys the object that init is on. The
    // folder is a member, so it outlasts this body and is still there when the fog shuts down.
    ~FogOfWar() override
    {
        init.Release();
        Scene::Clear();
        Frame::Run(0);
    }

    /// The queries wait for the worker, so each frame gets on.
    void Run(int frames)
    {
        for (int i = 0; i < frames; ++i) {
            Frame::Run(0.125);
            system.IsVisible({});
        }
    }

    TemporaryFolder folder;
    FOWSystem& system = *FOWSystem::instance();
    FOWInit& init = GameObject::Create("fog").Add<FOWInit>();
    GameObject& scout = GameObject::Create("scout");
};

// The second AddCharactor for the number 7 doesn't widen the circle to 60, since (20, 0) stays
// dark. Once the scout is destroyed, its revealer remains where the scout last was. The temporary
// one lasts 1000 milliseconds: it is there after 4 frames of 0.125 seconds and gone after 17,
// leaving explored ground.
TEST_F(FogOfWar, TheWorkerFollowsRevealersAsTheyComeAndGo)
{
    // Without a blend time a result shows as soon as the worker has delivered it.
    system.textureBlendTime = 0;
    FOWLogic& logic = FOWLogic::Instance();
    logic.AddCharactor(&scout, 7, 10);
    logic.AddCharactor(&scout, 7, 60);
    logic.AddTempRevealer({40, 0, 40}, 10, 1000);
    Run(4);
    EXPECT_TRUE(system.IsVisible({8, 0, 0}));
    EXPECT_FALSE(system.IsVisible({20, 0, 0}));
    EXPECT_TRUE(system.IsVisible({40, 0, 40}));

    scout.SetPosition({-40, 0, 0});
    Run(1);
    DestroyNow(&scout);
    Run(12);
    EXPECT_TRUE(system.IsVisible({-40, 0, 0}));
    EXPECT_FALSE(system.IsVisible({40, 0, 40}));
    EXPECT_TRUE(system.IsExplored({40, 0, 40}));

    // Its revealer goes to the pool and comes out again within a frame.
    logic.RemoveRevealer(7);
    // Called by hand so that the removal takes effect before the next line asks for a revealer
    // under the same number. Nothing of the old place may cling to it: the new circle is at the
    // origin.
    logic.UpdateRevealers(0);
    logic.AddCharactor(&GameObject::Create("other"), 7, 10);
    Run(6);
    EXPECT_FALSE(system.IsVisible({-40, 0, 0}));
    EXPECT_TRUE(system.IsVisible({}));

    // No query holds up these frames, so they may overtake the worker. Each revealer lasts 100
    // milliseconds and a frame 125, so revealers are given back while others are handed out.
    for (int i = 0; i < 200; ++i) {   // without waiting for the worker
        logic.AddTempRevealer({}, 5, 100);
        Frame::Run(0.125);
    }
}

TEST_F(FogOfWar, ExploredGroundComesBackFromTheFile)
{
    const std::string path = folder.Path() + "/localfow.sv";
    // Longer than any fog of this size: 64 * 64 lines of at most 16 characters are 65536. Saving
    // writes over the beginning and leaves the length alone, so the loader meets a tail that isn't
    // part of the text.
    File::Write(path, std::string(99999, 'x'));
    FOWLogic::Instance().AddCharactor(&scout, 7, 10);
    system.RenderImmediately();
    system.SaveFogOfWarTex();
    EXPECT_EQ(File::Size(path), 99999);

    // New buffers, so that the explored ground can be put back from the file.
    system.CreateBuffers();
    system.SetFogOfWarTex();
    system.RenderImmediately();
    EXPECT_TRUE(system.IsExplored({}));
    EXPECT_FALSE(system.IsExplored({30, 0, 0}));
}

TEST_F(FogOfWar, ThePictureShowsUnexploredExploredAndClear)
{
    auto& camera = GameObject::Create("eye").Add<Camera>();
    camera.Transform().SetPosition({0, 0, -5});
    camera.orthographic = true;
    camera.orthographicSize = 0.5f;
    camera.aspect = 1;
    camera.clear = CameraClear::Color;
    camera.background = {0, 0, 1, 1};
    const auto mesh = Make<Mesh>();   // one triangle over the whole view
    // The long side passes through the upper right corner of the view, so texture coordinates run
    // from 0 to 1 across the picture, and the picture shows the whole fog.
    mesh->SetVertices(std::vector<Vector3>{{-0.5f, -0.5f, 0}, {-0.5f, 1.5f, 0}, {1.5f, -0.5f, 0}});
    mesh->SetUv(0, std::vector<Vector2>{{0, 0}, {0, 2}, {2, 0}});
    mesh->SetTriangles(std::vector<std::uint32_t>{0, 1, 2});
    GameObject& sheet = GameObject::Create("sheet");
    sheet.Add<MeshRenderer>().SetSharedMesh(mesh);
    sheet.Get<MeshRenderer>()->SetSharedMaterial(Make<Material>(Shader::Find("FogOfWar")));
    auto& render = sheet.Add<FOWRender>();
    render.unexploredColor = {1, 0, 0, 1};
    render.exploredColor = {0, 1, 0, 1};

    system.textureBlendTime = 0;
    FOWLogic::Instance().AddCharactor(&scout, 7, 12);
    // Lasts half a second of the 1.5 that the frames below take, so its ground is explored but no
    // longer visible.
    FOWLogic::Instance().AddTempRevealer({32, 0, 0}, 12, 500);
    Run(12);
    // The quarters lie at x = -32, 0 and 32 in the world, on the line z = 0: not explored, in the
    // scout's circle, and explored only. In the circle the sheet is clear and the camera's blue
    // shows through.
    const auto at = [](int quarter) { return Display::Pixel(Screen::Width() * quarter / 4, Screen::Height() / 2); };
    EXPECT_EQ(at(1), red);
    EXPECT_EQ(at(2), blue);
    EXPECT_EQ(at(3), green);
    system.enableFog = false;
    Run(1);
    // With the fog off, ground that was not explored takes the explored colour too.
    EXPECT_EQ(at(1), green);
}

TEST_F(FogOfWar, TheMinimapsWidgetShowsWhatItsCameraDraws)
{
    // Made as a child of the scout, so that the missing parent further down shows that the minimap
    // took the camera out.
    auto& camera = GameObject::Create("eye", &scout).Add<Camera>();
    auto& widget = GameObject::Create("map").Add<UITexture>();
    MiniMapFOWRender minimap(scout.Transform(), camera, widget);
    ASSERT_TRUE(camera.target);
    EXPECT_EQ(widget.MainTexture(), camera.target.Get());
    EXPECT_EQ(camera.target->Width(), widget.Width());
    EXPECT_EQ(camera.Object().Parent(), nullptr);
    minimap.SetActive(false);
    EXPECT_FALSE(widget.Object().IsActive());
}

}   // namespace
}   // namespace world
