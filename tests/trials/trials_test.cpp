// What scripts can't see of the test scenes' components; the rest is in tests/drive/trials.

#include "devtools/trials/attributes.h"
#include "devtools/trials/render_trials.h"
#include "engine/assets/picture.h"
#include "engine/core/scene/scene.h"
#include "engine/render/meshes/primitives.h"
#include "screen_test.h"
#include "script/engine/engine_classes.h"

namespace devtools {
namespace {

// Each test starts with an empty scene, a screen of 64 x 32 and one camera that clears to blue, so
// a pixel tells the red cube from the background.
class RenderTrials : public ScreenTest
{
protected:
    static void SetUpTestSuite()
    {
        // Sets the thread count of Mesa's software rasterizer llvmpipe; the last argument, 0,
        // keeps a value that the environment already has.
        setenv("LP_NUM_THREADS", "2", 0);
        auto& registry = script::ScriptRegistry::Instance();
        script::DescribeEngine(registry);
        registry.Class<TestDepth>().Class<TestGrass>().Class<TextAssetExample>();
    }
    void SetUp() override
    {
        Scene::Clear();
        Screen::Resize(64, 32);
        camera = &GameObject::Create("camera").Add<Camera>();
        camera->clear = CameraClear::Color;
        camera->background = {0, 0, 1, 1};
    }

    /// Red, in the picture's middle.
    static Renderer& AddCube()
    {
        GameObject& cube = CreatePrimitive(Primitive::Cube);
        cube.SetPosition({0, 0, 3});
        Renderer& renderer = *cube.Get<Renderer>();
        renderer.SetSharedMaterial(Make<Material>(Shader::Find("Colored")));
        renderer.SharedMaterial()->SetMainColor({1, 0, 0, 1});
        return renderer;
    }

    Camera* camera = nullptr;
};

TEST_F(RenderTrials, TheDepthTrialCopiesThePictureWhileItIsEnabled)
{
    AddCube();
    auto& trial = camera->Object().Add<TestDepth>();
    // The second round shows that disabling leaves nothing behind that would keep the textures
    // from being set up again.
    for (int round = 0; round < 2; ++round) {
        trial.SetEnabled(true);
        EXPECT_EQ(PixelAt(32, 16), (Color32{255, 0, 0, 255}));
        auto* copy = dynamic_cast<RenderTexture*>(Shader::Globals().GetTexture("_DepthBuffer"));
        auto* temporary = dynamic_cast<RenderTexture*>(Shader::Globals().GetTexture("_DepthCopyTexture"));
        ASSERT_TRUE(copy && temporary);
        EXPECT_EQ(std::tuple(copy->Width(), copy->Height(), temporary->Width(), temporary->Format()),
                  std::tuple(64, 32, 64, RenderFormat::Float));
        const auto read = Make<Texture2D>(64, 32);
        copy->Read(*read);
        // Red in the middle and blue near the corner: despite its name the global _DepthBuffer
        // holds the picture's colours.
        EXPECT_EQ(read->Pixel(32, 16).r, 1);
        EXPECT_EQ(read->Pixel(2, 2).b, 1);

        trial.SetEnabled(false);
        Picture();
        EXPECT_FALSE(Shader::Globals().GetTexture("_DepthBuffer") || Shader::Globals().GetTexture("_DepthCopyTexture"));
    }
}

TEST_F(RenderTrials, GrassBendsAwayFromTheBodyOnceThereIsOne)
{
    GameObject::Create("grass").Add<TestGrass>();
    Step();
    // Without a body the vector keeps its default. The body is made only after the grass has run a
    // step, so the grass has to notice it later than at its start.
    EXPECT_EQ(Shader::Globals().GetVector("_Obstacle"), Vector4());
    GameObject::Create("body").SetPosition({2, 3, 4});
    Step();
    EXPECT_EQ(Shader::Globals().GetVector("_Obstacle"), (Vector4{2, 3, 4, 1}));
}

TEST_F(RenderTrials, APictureFileBecomesTheMainTextureAndOtherBytesLeaveItSmall)
{
    const std::string png = EncodePng({1, 2, 3, {255, 0, 0, 0, 255, 0}});
    // The whole file holds one column of two pixels, red and then green, so y = 1 must be green.
    // Its first 20 bytes end inside the PNG header, after the width, and can't be decoded: the
    // texture then has a height of 4 and a clear pixel at the top.
    for (const auto& [file, height, top] :
         {std::tuple(png, 2, Color32{0, 255, 0, 255}), std::tuple(png.substr(0, 20), 4, Color32{0, 0, 0, 0})}) {
        Renderer& renderer = AddCube();
        auto& example = renderer.Object().Add<TextAssetExample>();
        example.imageTA = Make<TextAsset>();
        example.imageTA->text = file;
        Step();
        const auto* texture = dynamic_cast<Texture2D*>(renderer.SharedMaterial()->MainTexture());
        ASSERT_TRUE(texture);
        EXPECT_EQ(texture->Height(), height);
        EXPECT_EQ(ToColor32(texture->Pixel(0, height - 1)), top);
    }
}

// Combining writes to both sides. Expanded ends up equal in the two, and the other's declared
// value beats the own one: true and false give false. HasDefinedExpanded is passed on to own only,
// so for {true, {}} the other shows true and still counts as undeclared.
TEST(Attributes, TwoDeclarationsOfAGroupAgreeOnItsExpandedState)
{
    const auto declare = [](std::optional<bool> expanded) {
        return expanded ? MyFoldoutGroupAttribute("looks", *expanded, "", "", 0, 0)
                        : MyFoldoutGroupAttribute("looks", "", "", 0, 0);
    };
    struct Case
    {
        std::optional<bool> own, other;
        bool expanded;
    };
    for (const Case& c : {Case{{}, {}, false}, {true, {}, true}, {{}, true, true}, {true, false, false}}) {
        MyFoldoutGroupAttribute own = declare(c.own), other = declare(c.other);
        own.CombineValuesWith(other);
        EXPECT_EQ(std::pair(own.Expanded, other.Expanded), std::pair(c.expanded, c.expanded));
        EXPECT_EQ(own.HasDefinedExpanded, c.own || c.other);
        EXPECT_EQ(other.HasDefinedExpanded, c.other.has_value());
    }
}

}   // namespace
}   // namespace devtools
