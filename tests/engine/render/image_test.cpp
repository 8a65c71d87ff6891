/*
 * Renders small scenes of coloured squares and compares single pixels, to check image effects,
 * Blit, captures, bloom, command buffers and replacement shaders. TestEffect hands its pass number
 * to Blit, and the Test/Image shader turns that number into a change of the picture that can be
 * worked out by hand. The fixture registers both before the first test that needs them. The tests
 * then change fields of effects and cameras between two pixel reads, so an expectation often rests
 * on the state left by the lines above it.
 */
#include "engine/core/log.h"
#include "engine/render/image/bloom.h"
#include "engine/render/image/command_buffer.h"
#include "render_test.h"

namespace engine {
namespace {

// The values are pass numbers of Test/Image, so their order must match the PASS comparisons in the
// shader. Unwritten is no pass: it makes Apply return without touching the destination.
enum TestPass
{
    Rotate,   // red to green, green to blue, blue to red
    DropRed,
    Quarter,
    ShowDepth,
    ShowCorner,
    AlphaOnly,
    Unwritten = -1
};

class TestEffect final : public ImageEffect
{
public:
    static void Describe(ClassRecord<TestEffect>&) {}
    TestEffect() : ImageEffect("Test/Image") {}

    int pass = Rotate;
    bool highRange = false;
    int capturesWanted = 0;
    Color captured;

private:
    void Apply(RenderTexture& source, const ImageTarget& destination, Material& material) override
    {
        if (pass != Unwritten)
            Blit(source, destination, &material, pass);
    }
    bool WantsHighRange() const override { return highRange; }
    bool WantsCapture() const override { return capturesWanted > 0; }
    // Reads the picture as it arrives at this effect, before its own pass. The count goes down
    // here, so WantsCapture turns false by itself after the wanted number.
    void Capture(RenderTexture& source) override
    {
        auto pixel = Make<Texture2D>(1, 1);
        source.Read(*pixel, 100, 50);
        captured = pixel->Pixel(0, 0);
        --capturesWanted;
    }
};

class ImageEffects : public RenderTest
{
protected:
    void SetUp() override
    {
        RenderTest::SetUp();
        // The shader outlives a single test, so finding it means that the class and the shader are
        // already registered.
        if (Shader::Find("Test/Image"))
            return;
        Registry::Instance().Class<TestEffect>();
        // Six passes share one program and differ by PASS. The vertex part hands position.z on as
        // the corner number, which pass 4 divides by 3 to fit 0 to 1.
        Shader::Add(R"(
            #pragma shader Test/Image
            #pragma pass
            #pragma pass
            #pragma pass
            #pragma pass
            #pragma pass
            #pragma pass _AlphaOnly 1
            #define OWN_VERTEX
            #include "engine/render/image/blit.glsl"
            #include "engine/render/image/depth.glsl"
            #ifdef VERTEX
            out float corner;
            void main() { PlaceImage(); corner = position.z; }
            #else
            in float corner;
            void main() {
                result = PASS == 0 ? Source().brga : PASS == 1 ? Source() * vec4(0, 1, 1, 1) : PASS == 2 ? Source() / 4.0
                       : PASS == 3 ? vec4(Depth01(imageUv)) : PASS == 4 ? vec4(corner / 3.0) : vec4(0.2);
            }
            #endif)");
    }

    static TestEffect& AddEffect(Camera& to, int pass)
    {
        auto& effect = to.Object().Add<TestEffect>();
        effect.pass = pass;
        return effect;
    }
    static Color32 Read(RenderTexture& texture, int x, int y)
    {
        auto pixel = Make<Texture2D>(1, 1);
        texture.Read(*pixel, x, y);
        return ToColor32(pixel->Pixel(0, 0));
    }
};

TEST_F(ImageEffects, ApplyInTheOrderOfTheComponentsOnScreenViewportAndTarget)
{
    AddSquare({160, 90, 0}, 40, {1, 0, 0});
    AddEffect(*camera, Rotate);
    // The order shows in the result: red turned to green survives the loss of red, while dropping
    // red first would leave black.
    auto& second = AddEffect(*camera, DropRed);
    EXPECT_EQ(PixelAt(160, 90), green);
    second.pass = Rotate;
    Screen::Resize(200, 100);
    EXPECT_EQ(PixelAt(100, 50), blue);

    // With one Rotate left, the red square turns green and the green background blue. The viewport
    // is the upper right quarter of 200 by 100, so (101, 51) lies just inside and (99, 49) just
    // outside, where neither camera nor effect may write.
    second.SetEnabled(false);
    camera->background = {0, 1, 0};
    camera->viewport = {0.5f, 0.5f, 0.5f, 0.5f};
    EXPECT_EQ(PixelAt(150, 75), green);
    EXPECT_EQ(PixelAt(101, 51), blue);
    EXPECT_EQ(PixelAt(99, 49), black);

    // The viewport still covers the upper right quarter, so the square's middle is at 48 of 64
    // both ways.
    camera->target = Make<RenderTexture>(64, 64);
    camera->Render();
    EXPECT_EQ(Read(*camera->target, 48, 48), green);
}

TEST_F(ImageEffects, ALaterCameraBeginsWithTheEarlierPictureAndItsDepth)
{
    // The squares span x from 80 to 120 and from 100 to 140. Thus 90 shows red alone, 130 green
    // alone, and at 110 the red one is in front.
    AddSquare({100, 50, 0}, 40, {1, 0, 0});
    AddSquare({120, 50, 10}, 40, {0, 1, 0}).Object().SetLayer(1);
    camera->layerMask = 1;
    Camera& later = AddCamera();
    later.depth = 1;
    later.layerMask = 2;
    later.clear = CameraClear::Nothing;
    AddEffect(*camera, Rotate);
    auto& effect = AddEffect(later, Rotate);
    EXPECT_EQ(PixelAt(90, 50), blue) << "red, turned by both";
    EXPECT_EQ(PixelAt(130, 50), blue) << "green, turned once";
    // At 110 the first camera leaves a quarter of red, which DropRed turns black. Had the earlier
    // depth been lost, the green square would show there.
    effect.pass = DropRed;
    camera->Object().Get<TestEffect>()->pass = Quarter;
    EXPECT_EQ(PixelAt(110, 50), black) << "the green one lies behind";

    effect.pass = Unwritten;
    EXPECT_EQ(PixelAt(130, 50), black);
    // The skipped effect leaves the first camera's quartered red, 64, in its destination, and the
    // new Rotate moves it to green.
    AddEffect(later, Rotate);
    EXPECT_NEAR(PixelAt(90, 50).g, 64, 1) << "what follows gets the earlier camera's picture";
}

TEST_F(ImageEffects, GetDepthAndValuesAboveOne)
{
    AddSquare({100, 50, 400}, 40, {3, 0, 0});
    auto& effect = AddEffect(*camera, ShowDepth);
    // The square lies halfway through the depth range, which gives 128, and empty background
    // counts as the far end, 255.
    EXPECT_NEAR(PixelAt(100, 50).r, 128, 1);
    EXPECT_EQ(PixelAt(200, 50).r, 255);
    camera->orthographic = false;
    // Perspective draws the distant square smaller and nearer to the middle of the screen, so its
    // centre moves from (100, 50) to about (141, 78). Its depth must stay the same.
    EXPECT_NEAR(PixelAt(141, 78).r, 128, 1);
    camera->orthographic = true;

    effect.pass = Rotate;
    auto& last = AddEffect(*camera, Quarter);
    EXPECT_NEAR(PixelAt(100, 50).g, 64, 1);
    // One effect asking for high range is enough for the chain: red 3 passes through Rotate
    // unclamped and 3 / 4 gives 191. Clamped to 1 first, it gives 64, also when the camera forbids
    // high range.
    last.highRange = true;
    EXPECT_NEAR(PixelAt(100, 50).g, 191, 1);
    camera->highRange = false;
    EXPECT_NEAR(PixelAt(100, 50).g, 64, 1);
}

TEST_F(ImageEffects, ACaptureIsTakenByTheFrameAndNeverByALook)
{
    AddSquare({100, 50, 0}, 40, {1, 0, 0});
    auto& effect = AddEffect(*camera, Rotate);
    Frame::Run(0);
    effect.capturesWanted = 2;
    // Looking at the display must not use up a capture; the next frame takes exactly one. The
    // captured colour is red, though the screen shows green, because it is the effect's input.
    EXPECT_EQ(Display::Pixel(100, 50), green);
    EXPECT_EQ(effect.capturesWanted, 2);
    Frame::Run(0);
    EXPECT_EQ(effect.captured, Color(1, 0, 0));
    EXPECT_EQ(Display::Pixel(100, 50), green);
    EXPECT_EQ(effect.capturesWanted, 1);
}

TEST_F(ImageEffects, BlitKnowsCornersAlphaOnlyAndMissingPasses)
{
    auto material = Make<Material>(Shader::Find("Test/Image"));
    auto source = Make<Texture2D>(1, 1);
    source->Fill({1, 0, 0});
    const BorrowedTexture target(256, 256);
    // Corners count clockwise from the upper left: 0, 1 and 2 divided by 3 give 0, 85 and 170.
    Blit(*source, target, material.Get(), ShowCorner);
    EXPECT_NEAR(Read(*target, 0, 255).r, 0, 2);
    EXPECT_NEAR(Read(*target, 255, 255).r, 85, 2);
    EXPECT_NEAR(Read(*target, 255, 0).r, 170, 2);

    std::string logged;
    auto listener = Log::Received().Add([&](const std::string& text, const std::string&, LogKind) { logged = text; });
    // Valid numbers end at 5. The call is logged and still copies the source unchanged, which is
    // where the red in the next picture comes from.
    Blit(*source, target, material.Get(), 6);
    Frame::Run(0);
    Log::Received().Remove(listener);
    EXPECT_EQ(logged, "shader Test/Image has 6 passes, none of number 6");
    // This pass writes 0.2 to alpha, 51 of 255, and must leave the red below it alone.
    Blit(*target, target, material.Get(), AlphaOnly);
    EXPECT_EQ(Read(*target, 9, 9), (Color32{255, 0, 0, 51}));

    auto plain = Make<Material>(Shader::Find("Unlit"));
    // The source takes the place of the main texture: red times (0.2, 1, 1) leaves 51 in red.
    plain->SetMainColor({0.2f, 1, 1});
    Blit(*source, target, plain.Get());
    EXPECT_EQ(Read(*target, 250, 250), (Color32{51, 0, 0, 255})) << "a shader of meshes";
}

TEST_F(ImageEffects, BloomGivesABrightSpotAHaloAndADimOneNone)
{
    AddSquare({80, 90, 0}, 20, {1, 1, 1});
    AddSquare({240, 90, 0}, 20, {0.4f, 0.4f, 0.4f});
    auto& bloom = camera->Object().Add<CameraBloom>();
    bloom.threshold = 0.7f;
    // The bright square ends at x = 90, so 92 holds nothing but halo. The dim one ends at 250 and
    // lies below the threshold, so 252 stays black.
    const int halo = PixelAt(92, 90).r;
    EXPECT_GT(halo, 15);
    EXPECT_EQ(PixelAt(252, 90), black);
    EXPECT_NEAR(PixelAt(240, 90).r, 102, 1);
    EXPECT_EQ(PixelAt(108, 90), black);
    bloom.intensity *= 2;
    EXPECT_NEAR(PixelAt(92, 90).r, 2 * halo, 3);
    // 108 is 18 pixels past the edge, out of reach until the radius grows.
    bloom.radius = 5;
    EXPECT_GT(PixelAt(108, 90).r, 2);
}

TEST_F(ImageEffects, CommandsRunAtTheirPointAndTheCameraGoesOn)
{
    AddSquare({100, 50, 0}, 40, {1, 0, 0});
    MakeTransparent(AddSquare({200, 50, 0}, 40, {0, 0, 1}));
    auto& hidden = AddSquare({120, 50, 10}, 40, {1, 1, 1});
    hidden.SetEnabled(false);
    const BorrowedTexture copy(160, 90), mask(320, 180);
    CommandBuffer copying, masking;
    // Empty names stand for the camera's picture. The copy has half the screen's size, so screen
    // pixel (100, 50) is found at (50, 25).
    copying.Blit({}, *copy);
    copying.Attach(*camera, CameraEvent::AfterOpaque);
    EXPECT_EQ(PixelAt(200, 50), blue);
    EXPECT_EQ(Read(*copy, 50, 25), red);
    EXPECT_EQ(Read(*copy, 100, 25), black) << "the transparent square came later";

    masking.SetTargetWithCameraDepth(*mask);
    // Only colour is cleared. The camera's depth has to stay, since it hides the white square
    // where the red one is in front, at x = 110.
    masking.ClearTarget(false, Color(0, 1, 0));
    masking.DrawRenderer(hidden, *hidden.SharedMaterial());
    masking.Attach(*camera, CameraEvent::AfterTransparent);
    // Black here means that the camera went back to its own picture after drawing into the mask.
    EXPECT_EQ(PixelAt(130, 50), black);
    EXPECT_EQ(Read(*mask, 130, 50), white);
    EXPECT_EQ(Read(*mask, 110, 50), green) << "behind the red square";
    masking.Detach();

    auto material = Make<Material>(Shader::Find("Test/Image"));
    const ShaderName temporary = "_Temporary";
    // Clearing empties the list but leaves it attached, so the new commands run at the same point.
    // The transparent square is drawn later and stays blue.
    copying.Clear();
    copying.GetTemporary(temporary, 0, 0);
    copying.Blit({}, temporary, material.Get(), Rotate);
    copying.Blit(temporary, {});
    copying.SetGlobalTexture("_Kept", *copy);
    copying.ReleaseTemporary(temporary);
    EXPECT_EQ(PixelAt(100, 50), green);
    EXPECT_EQ(PixelAt(200, 50), blue);
    EXPECT_EQ(Shader::Globals().GetTexture("_Kept"), copy.Get());

    copying.Clear();
    copying.Blit({}, {}, material.Get(), ShowDepth);
    copying.Attach(*camera, CameraEvent::AfterDepth);
    // The square at z = 0 lies a tenth into the depth range: 0.1 * 255 is about 26.
    EXPECT_NEAR(PixelAt(100, 50).g, 26, 1);
    copying.Detach();
    EXPECT_EQ(PixelAt(100, 50), red);
}

TEST_F(ImageEffects, AReplacementServesSeveralValuesAndACameraDrawsDepthOnly)
{
    Shader::Add(R"(
        #pragma shader Test/White
        #pragma tag Kind Wood,Stone
        #ifdef VERTEX
        void main() { Place(ToWorld(position)); }
        #else
        void main() { result = vec4(1.0); }
        #endif)");
    float x = 0;
    // The squares stand at x = 80, 160 and 240. "Woo" is only the beginning of a listed value and
    // must not match, so its place keeps the far depth, 255.
    for (const char* kind : {"Wood", "Stone", "Woo"})
        AddSquare({x += 80, 50, 400}, 40, {1, 0, 0}).SharedMaterial()->SetTag("Kind", kind);
    camera->SetEnabled(false);
    camera->target = Make<RenderTexture>(320, 180, 24, RenderFormat::Depth);
    camera->Render(Shader::Find("Test/White").Get(), "Kind");
    const BorrowedTexture shown(320, 180);
    Blit(*camera->target, shown);
    EXPECT_NEAR(Read(*shown, 80, 50).r, 128, 1);
    EXPECT_NEAR(Read(*shown, 160, 50).r, 128, 1);
    EXPECT_EQ(Read(*shown, 240, 50).r, 255);
}

}   // namespace
}   // namespace engine
