// Crowd figures out of hand-made bone textures: what the baker doesn't write, and what scripts don't reach.

#include "colors.h"
#include "engine/core/frame.h"
#include "engine/core/scene/scene.h"
#include "engine/device/screen.h"
#include "engine/maths/hash.h"
#include "engine/render/meshes/primitives.h"
#include "engine/render/output/display.h"
#include "world/render/crowds/animation_instancing.h"
#include "world/render/crowds/animation_instancing_mgr.h"
#include "world/render/crowds/audience.h"
#include "world_test.h"

#include <set>

namespace world {
namespace {

/// A picture of 20 x 20 units, 10 pixels each, around the origin. A figure is a unit cube on a single bone.
class Crowds : public WorldTest
{
protected:
    void SetUp() override
    {
        // The manager comes from Instance() and is not made anew for a test, so what earlier
        // figures left in it has to go before new ones arrive.
        Scene::Clear();
        manager.Clear();
        Screen::Resize(200, 200);
        eye = &GameObject::Create("camera");
        eye->SetTag("MainCamera");
        eye->SetPosition({0, 0, -5});
        auto& camera = eye->Add<Camera>();
        camera.orthographic = true;
        // Half the height of the view: 200 pixels show 20 units, hence 10 pixels a unit.
        camera.orthographicSize = 10;
        camera.clear = CameraClear::Color;
        camera.background = Color::Black();

        data->prototype = "cube";
        // One hash fills both lists, so the bone that moves the cube is also one that things can
        // be attached to.
        data->allBonesNameHash = data->attachBoneNameHashes = {HashText("bone")};
        data->attachBoneIndexes = {0};
        data->animationTextureData.blockHeight = 1;
        data->animationInfo.emplace();
        // The order matters to the tests: animation 0 runs at height 0 out of texture 0, animation
        // 1 at height 4 out of texture 1.
        AddAnimation(0);
        AddAnimation(4);
    }
    void TearDown() override { Scene::Clear(); }

    /// In a bone texture of its own: four frames, one a second, in which the bone is at x = 0, 2, 4, 6 and this height.
    void AddAnimation(float y)
    {
        // A frame takes four texels side by side, one for each row of the bone's matrix, and two
        // frames fit in a row of the texture. Frame 3 thus begins at texel 3 % 2 * 4 = 4 of row 3
        // / 2 = 1.
        auto texture = Make<Texture2D>(8, 2, TextureFormat::RGBAFloat, false, true);
        for (int frame = 0; frame < 4; ++frame) {
            // The fourth component of each row is the translation, so alpha holds x, y and z.
            const Color rows[] = {{1, 0, 0, 2.0f * frame}, {0, 1, 0, y}, {0, 0, 1, 0}, {0, 0, 0, 1}};
            for (int row = 0; row < 4; ++row)
                texture->SetPixel(frame % 2 * 4 + row, frame / 2, rows[row]);
        }
        AnimationInfo& info = data->animationInfo->listAniInfo.emplace_back();
        info.totalFrame = 4;
        info.fps = 1;
        // Has to be taken before the push_back below, while the size is still the index that the
        // new texture will get.
        info.textureIndex = static_cast<int>(data->animationTextureData.boneTexture.size());
        data->animationTextureData.boneTexture.push_back(texture);
    }
    static CrowdLodInfo Level(Color32 color)
    {
        SkinnedMeshRendererInfo cube;
        // The colour serves as the name. This hash is part of the key of a vertex cache, so red
        // and green figures end up in different caches.
        cube.nameHashCode = HashText(testing::PrintToString(color));
        cube.renderParentNameHashCode = HashText("bone");
        cube.sharedMesh = Make<Mesh>(*PrimitiveMesh(Primitive::Cube));
        cube.sharedMaterials = {Make<Material>(Shader::Find("Crowd"))};
        cube.sharedMaterials[0]->SetMainColor(ToColor(color));
        return {0, {cube}, {}};
    }
    static AnimationInstancing& Figure(AssetRef<InstanceAnimationData> animations, std::vector<CrowdLodInfo> levels)
    {
        GameObject& object = GameObject::Create("figure");
        // Data and levels go in through the callback, so the component has them by the time Add
        // returns.
        object.Add(ClassOf<AnimationInstancing>(), [&](Component& added) {
            static_cast<AnimationInstancing&>(added).animationData = animations;
            static_cast<AnimationInstancing&>(added).lodInfo = levels;
        });
        return *object.Get<AnimationInstancing>();
    }
    /// The channels that are lit there, in a frame that takes no time.
    static std::string Seen(int x, int y)
    {
        Frame::Run(0);
        // The origin is at pixel 100, 100: Seen(4, 6) reads pixel 140, 160.
        const Color32 pixel = Display::Pixel(100 + 10 * x, 100 + 10 * y);
        return std::string(pixel.r ? "r" : "") + (pixel.g ? "g" : "") + (pixel.b ? "b" : "");
    }

    AnimationInstancingMgr& manager = *AnimationInstancingMgr::Instance();
    AssetRef<InstanceAnimationData> data = Make<InstanceAnimationData>();
    GameObject* eye = nullptr;
};

// A time of 0.5 in four frames is frame 2, where x is 4, and animation 1 lies at y = 4. The time 9
// is past the end and shows the last frame, at x = 6. Both figures share their data, so a mixed up
// bone texture would put one of them at the other's height.
TEST_F(Crowds, EachAnimationIsDrawnWithItsOwnBoneTextureAndSoIsWhatTheFigureCarries)
{
    AnimationInstancing &low = Figure(data, {Level(red)}), &high = Figure(data, {Level(red)});
    high.CrossFadeNormalizedTime(1, 1, 0.5f);
    low.CrossFadeNormalizedTime(0, 0, 9);
    EXPECT_EQ(Seen(4, 4), "r");
    EXPECT_EQ(Seen(6, 0), "r");

    // The bind pose is undone when the hat is drawn: its -2 lifts the hat 2 above the bone, from
    // (4, 4) to (4, 6). With animation 0 at its first frame the bone is at (0, 0) and the hat at
    // (0, 2).
    data->animationInfo->extraBoneInfo.extraBindPose = {Matrix::TRS({0, -2, 0}, {}, Vector3::One())};
    AnimationInstancing& hat = Figure({}, {Level(blue)});
    high.Attach("bone", hat);
    EXPECT_EQ(Seen(4, 6), "b");
    high.Reattach();
    high.PlayAnimation(0);
    EXPECT_EQ(Seen(0, 2), "b");
    EXPECT_EQ(Seen(4, 6), "");
}

// The eye is 5 away at first and 50 later. The figure is paused because its bone would otherwise
// leave x = 0 while the time for the change of level goes by.
TEST_F(Crowds, TheLevelFollowsTheDistanceAndTheSphereTheScale)
{
    AnimationInstancing& figure = Figure(data, {Level(red), Level(green)});
    figure.Pause();
    EXPECT_EQ(Seen(0, 0), "r");
    eye->SetPosition({0, 0, -50});
    // Seen lets no time pass, so the 0.6 seconds until the level is looked at again must come from
    // these frames.
    Frame::Run(0.3);
    Frame::Run(0.3);
    EXPECT_EQ(Seen(0, 0), "g");

    // Its origin is out of view, its edge is in it.
    figure.Object().SetPosition({12, 0, 0});
    // The cube now reaches from x = 8 to 16 and the view ends at 10. The figure is still culled by
    // its old sphere until OnScaleChanged tells it of the scale.
    figure.Transform().SetLocalScale({8, 8, 8});
    Frame::Run(0);
    EXPECT_EQ(Seen(9, 0), "");
    figure.OnScaleChanged(8);
    Frame::Run(0);
    EXPECT_EQ(Seen(9, 0), "g");
}

TEST_F(Crowds, RootMotionGoesByTheFiguresOwnAxes)
{
    AnimationInfo& walk = data->animationInfo->listAniInfo[0];
    walk.rootMotion = true;
    walk.velocity = {{}, {0, 0, 8}, {}, {}};
    walk.angularVelocity = {{}, {0, 40, 0}, {}, {}};
    AnimationInstancing& figure = Figure(data, {Level(red)});
    figure.Transform().SetEulerAngles({0, 90, 0});
    figure.SetCurFrame(1);
    Frame::Run(0.25);
    AnimationInstancingMgr::ApplyRootMotion(figure);
    EXPECT_LT(Distance(figure.Object().Position(), {2, 0, 0}), 1e-4f);
    EXPECT_NEAR(figure.Transform().EulerAngles().y, 100, 1e-2f);
}

TEST_F(Crowds, APackageIsTransparentUntilAllHaveTakenThatBackAndGetsItsTextureAgain)
{
    const CrowdLodInfo level = Level(red);
    // Stands behind the red figure and shows through only while that one is blended, or once it
    // has moved away.
    Figure(data, {Level(green)}).Object().SetPosition({0, 0, 3});
    Figure(data, {level}).mainColor.w = 0.5f;
    VertexCache* cache =
        manager.FindVertexCache(AddHashes(HashText("cube"), level.skinnedMeshRenderer[0].nameHashCode));
    ASSERT_TRUE(cache);
    // The red figure is the only one under this key, so the first package of the first block is
    // its own.
    InstancingPackage& package = cache->instanceBlockList.begin()->second.packageList[0].Packages()[0];
    package.AddTransparent();
    package.AddTransparent();
    package.RemoveTransparent();
    // Two were added and one taken back, so the package still blends: half red over green.
    EXPECT_EQ(Seen(0, 0), "rg");
    package.RemoveTransparent();
    EXPECT_EQ(Seen(0, 0), "r");

    package.material[0]->SetTexture("_boneTexture", data->animationTextureData.boneTexture[1]);
    // With the texture of animation 1 the red cube is drawn at y = 4 and uncovers the green one,
    // until RefreshMaterial sets the right texture again.
    EXPECT_EQ(Seen(0, 0), "g");
    manager.RefreshMaterial();
    EXPECT_EQ(Seen(0, 0), "r");
}

TEST_F(Crowds, FlagsDoNotWaveInStep)
{
    std::vector<AnimationInstancing*> flags;
    for (int i = 0; i < 20; ++i)
        flags.emplace_back(&Figure(data, {Level(red)}))->Object().Add<SceneFlagAnimationStartRadomly>();
    Frame::Run(0);
    std::set<float> frames;
    for (const AnimationInstancing* flag : flags)
        frames.insert(flag->CurFrame());
    // The set drops equal frames and sorts the rest, so its size tells how many starts differ and
    // its last element is the latest, which may not pass frame 3.
    EXPECT_GT(frames.size(), 3u);
    EXPECT_LE(*frames.rbegin(), 3);
}

}   // namespace
}   // namespace world
