// Levels of detail and lens flares, in pictures with known pixels.

#include "engine/render/flares/lens_flare.h"
#include "engine/render/lod_group.h"
#include "render_test.h"

namespace engine {
namespace {

constexpr Color32 fine{255, 0, 0, 255}, coarse{0, 255, 0, 255}, nothing{0, 0, 0, 255};

class LodTest : public RenderTest
{
protected:
    /// 20 units large: red from a fifth of the picture's height on, green from a tenth.
    void SetUp() override
    {
        RenderTest::SetUp();
        tree = &GameObject::Create("tree");
        tree->SetPosition({160, 90, 0});
        MeshRenderer& red = AddSquare({160, 90, 0}, 20, {1, 0, 0});
        // Half a unit further back than red, so red covers it wherever both are drawn.
        MeshRenderer& green = AddSquare({160, 90, 0.5f}, 20, {0, 1, 0});
        red.Transform().SetParent(&tree->Transform());
        green.Transform().SetParent(&tree->Transform());
        group = &tree->Add<LodGroup>();
        group->SetLevels({{0.2f, {&red}}, {0.1f, {&green}}});
    }

    GameObject* tree = nullptr;
    LodGroup* group = nullptr;
};

TEST_F(LodTest, TheLevelFollowsTheSizeInThePicture)
{
    // The orthographic size is half the height seen. At 49 the square takes 20 / 98 = 0.204 of the
    // picture and at 51 it takes 20 / 102 = 0.196, either side of 0.2; 99 and 101 do the same
    // around 0.1.
    for (auto [size, expected] : {std::pair(49.0f, fine), {51.0f, coarse}, {99.0f, coarse}, {101.0f, nothing}}) {
        camera->orthographic = true;
        camera->orthographicSize = size;
        EXPECT_EQ(PixelAt(160, 90), expected) << size;
        camera->orthographic = false;   // at 90 degrees, half the height is the distance
        camera->fieldOfView = 90;
        camera->Transform().SetPosition({160, 90, -size});
        EXPECT_EQ(PixelAt(160, 90), expected) << size;
    }
}

TEST_F(LodTest, EachCameraChoosesForItself)
{
    camera->viewport = {0, 0, 0.5f, 1};
    Camera& close = AddCamera();
    close.viewport = {0.5f, 0, 0.5f, 1};
    // This camera sees 40 units of height, so the tree fills half of its picture, while the first
    // camera still draws it coarse in the same frame.
    close.orthographicSize = 20;
    EXPECT_EQ(PixelAt(80, 90), coarse);
    EXPECT_EQ(PixelAt(240, 90), fine);
}

TEST_F(LodTest, LevelsAreForcedReplacedAndCopied)
{
    // A level past the end counts as the last one, and -1 gives the choice back to the size.
    for (auto [level, expected] : {std::pair(0, fine), {7, coarse}, {0, fine}, {-1, coarse}}) {
        group->ForceLevel(level);
        EXPECT_EQ(PixelAt(160, 90), expected) << level;
    }
    // The copy needs its own renderers and its own forced level, or the original would change
    // along with it.
    Instantiate(*tree, {60, 90, 0}, Quaternion::Identity()).Get<LodGroup>()->ForceLevel(0);
    EXPECT_EQ(PixelAt(60, 90), fine);
    EXPECT_EQ(PixelAt(160, 90), coarse);

    group->SetEnabled(false);
    EXPECT_EQ(PixelAt(160, 90), fine) << "all levels are drawn";
    group->SetEnabled(true);
    Destroy(group->Levels()[1].renderers[0].Get());
    // The size still selects the second level, which has no renderer left; it must not fall back
    // to the first.
    EXPECT_EQ(PixelAt(160, 90), nothing);
    group->SetLevels({group->Levels()[1]});
    EXPECT_EQ(PixelAt(160, 90), fine) << "what no level lists is drawn";
}

TEST_F(RenderTest, AFlareShowsWhereTheLightComesFromAndFadesBehindAWall)
{
    camera->orthographic = false;
    camera->fieldOfView = 90;
    GameObject& sun = GameObject::Create("sun");
    sun.Transform().SetForward({-1, 0, -1});   // it comes from the pixel 250, 90
    auto& flare = sun.Add<LensFlare>();
    flare.flare = Make<Texture2D>(1, 1);
    flare.flare->SetPixel(0, 0, {1, 0, 0});
    flare.brightness = 0.8f;
    flare.fadeSpeed = 2;
    // 0.8 x 255 = 204. The next pixel is 40 away from the source in x and y, the last one 50 away
    // in x, so the flare's edge lies between the two.
    EXPECT_EQ(PixelAt(250, 90).r, 204);
    EXPECT_EQ(PixelAt(210, 130).r, 204);
    EXPECT_EQ(PixelAt(200, 90).r, 0);

    MeshRenderer& wall = AddSquare({260, 90, 0}, 10, Color::Black());
    Frame::Run(0.25);
    // A fade speed of 2 takes away 0.5 in a quarter of a second, which leaves half of 204.
    EXPECT_NEAR(Display::Pixel(250, 90).r, 102, 1);
    EXPECT_NEAR(PixelAt(210, 130).r, 102, 1) << "looking doesn't advance it";
    // The remaining half is used up after 0.25 s; the surplus must not take the strength below
    // zero.
    Frame::Run(0.3);
    EXPECT_EQ(Display::Pixel(210, 130).r, 0);

    wall.SetEnabled(false);
    // With a speed of 0 the flare returns at full strength at once instead of fading in.
    flare.fadeSpeed = 0;
    EXPECT_EQ(PixelAt(250, 90).r, 204);
    camera->flares = false;
    EXPECT_EQ(PixelAt(250, 90).r, 0);
    camera->flares = true;
    sun.Transform().SetForward({1, 0, 1});
    EXPECT_EQ(PixelAt(250, 90).r, 0) << "behind the camera";
}

}   // namespace
}   // namespace engine
