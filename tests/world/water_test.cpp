// What scripts don't reach of sea and mirrors; the rest is in tests/drive/water.

#include "colors.h"
#include "engine/core/frame.h"
#include "engine/core/scene/scene.h"
#include "engine/device/screen.h"
#include "engine/render/instancing/draw_queue.h"
#include "engine/render/meshes/primitives.h"
#include "engine/render/output/display.h"
#include "engine/render/overlays/gizmos.h"
#include "world/render/water/mirror_reflection.h"
#include "world/render/water/ocean.h"
#include "world_test.h"

namespace world {
namespace {

class Water : public WorldTest
{
protected:
    void SetUp() override
    {
        Screen::Resize(100, 100);
        camera.Object().SetTag("MainCamera");
        // Looking down at 45 degrees from here, the centre of the picture falls on the origin.
        camera.Transform().SetPositionAndRotation({0, 5, -5}, Quaternion::Euler(45, 0, 0));
        camera.clear = CameraClear::Color;
        camera.background = Color::Black();
    }
    void TearDown() override
    {
        // The flag is static and outlives the scene, so it would leak into later tests.
        Ocean::DebugMode = false;
        Scene::Clear();
    }

    // Created with the fixture, before SetUp, which already configures it.
    Camera& camera = GameObject::Create("eye").Add<Camera>();
};

TEST_F(Water, AMirrorShowsQueuedDrawsAndCostsNothingOutOfViewOrWithoutAPicture)
{
    GameObject& pond = CreatePrimitive(Primitive::Cube);
    pond.Transform().SetLocalScale({8, 0.01f, 8});
    pond.Get<MeshRenderer>()->SetSharedMaterial(Make<Material>(Shader::Find("Mirror")));
    pond.Add<MirrorReflectionCSystem>();
    auto paint = Make<Material>(Shader::Find("Unlit"));
    paint->SetMainColor({1, 0, 0, 1});
    paint->instancing = true;
    int passes = 0;
    // Counts drawing by cameras other than the test's own, which here means the mirror's passes.
    const auto token = Camera::BeforeDrawing().Add([&](Camera& drawing) { passes += &drawing != &camera; });

    Frame::Run(0);
    // A frame alone draws no picture. Reading a pixel does, and the second read below reuses that
    // picture, so the count ends at 1.
    EXPECT_EQ(passes, 0);
    // The centre ray comes down along (0, -1, 1), meets the pond at the origin and leaves along
    // (0, 1, 1), straight to this cube at (0, 4, 4). Pixel 70 reflects the black background beside
    // it.
    const Matrix places[] = {Matrix::TRS({0, 4, 4}, Quaternion::Identity(), Vector3::One())};
    DrawQueue::Instanced(*PrimitiveMesh(Primitive::Cube), 0, *paint, places);
    EXPECT_EQ(Display::Pixel(50, 50), red);
    EXPECT_EQ(Display::Pixel(70, 50), black);
    EXPECT_EQ(passes, 1);

    // Now the camera looks up and the pond is out of view, so drawing the picture must not add a
    // pass.
    camera.Transform().SetEulerAngles({-45, 0, 0});
    Frame::Run(0);
    Display::Pixel(50, 50);
    EXPECT_EQ(passes, 1);
    // The handler refers to local variables and must be gone before they are.
    Camera::BeforeDrawing().Remove(token);
}

TEST_F(Water, NoMaterialSamplesTheTextureThatIsDrawnInto)
{
    camera.target = Make<RenderTexture>(16, 16);
    camera.background = {0, 0, 1, 1};
    auto paint = Make<Material>(Shader::Find("Unlit"));
    // The cube wears the very texture that the camera draws into. The expected white, not the blue
    // background, shows that white is sampled in its place.
    paint->SetMainTexture(camera.target);
    GameObject& cube = CreatePrimitive(Primitive::Cube);
    cube.Transform().SetLocalScale({3, 3, 3});
    cube.Get<MeshRenderer>()->SetSharedMaterial(paint);
    // Disabled, the camera draws just when Render is called.
    camera.SetEnabled(false);
    camera.Render();
    auto pixel = Make<Texture2D>(1, 1);
    camera.target->Read(*pixel, 8, 6);
    EXPECT_EQ(ToColor32(pixel->Pixel(0, 0)), white);
}

TEST_F(Water, TheSeaPublishesNothingOutOfViewAndMarksItsCornersForDebugging)
{
    GameObject& sea = GameObject::Create("sea");
    sea.Add<MeshRenderer>();
    sea.Add<Ocean>().mat = Make<Material>(Shader::Find("Ocean"));
    Frame::Run(0);
    EXPECT_TRUE(Gizmos::Collect().empty());
    // No new frame is needed: the lines are made when they are collected. Four of them, one for
    // each corner, start from a point 7.5 above the camera.
    Ocean::DebugMode = true;
    const auto fromProjector = [](const Gizmos::Line& line) { return line.from == Vector3{0, 12.5f, -5}; };
    EXPECT_EQ(std::ranges::count_if(Gizmos::Collect(), fromProjector), 4);
    EXPECT_GT(Gizmos::Collect().size(), 4u);

    // Remembered before the camera turns up and away from the sea; an equal value after the next
    // frame shows that the corner wasn't published anew.
    const Vector4 corner = Shader::Globals().GetVector("ot_ViewCorner2");
    camera.Transform().SetEulerAngles({-60, 0, 0});
    Frame::Run(0);
    EXPECT_EQ(Shader::Globals().GetVector("ot_ViewCorner2"), corner);
    EXPECT_TRUE(Gizmos::Collect().empty());
}

}   // namespace
}   // namespace world
