/*
 * Checks that QXVScreenGain hands the picture of the opaque objects to shaders drawn later in the
 * same frame, as the global `_ScreenTex`. A square with a mirroring shader makes that texture
 * visible at the right of the picture.
 */
#include "described.h"
#include "effects/image/passes/render_pass_effects.h"
#include "engine/render/render_test.h"

namespace effects {
namespace {

struct ScreenGain : RenderTest
{
    static void SetUpTestSuite() { DescribeOnce(); }
};

TEST_F(ScreenGain, GivesTransparentThingsTheOpaquePictureOfTheSameFrame)
{
    Shader::Add(R"(
        #pragma shader Test/Mirror
        #pragma queue 3000
        #ifdef VERTEX
        void main() { Place(ToWorld(position)); }
        #else
        uniform sampler2D _ScreenTex;
        void main() { result = texture(_ScreenTex, vec2(1.0 - gl_FragCoord.x / 320.0, 0.5)); }
        #endif)");
    auto& opaque = AddSquare({60, 90, 0}, 40, {1, 0, 0});
    AddSquare({260, 90, 0}, 80, {}, "Test/Mirror");
    Component& gain = camera->Object().Add(ClassOf<QXVScreenGain>(),
                                           [](Component& c) { static_cast<QXVScreenGain&>(c).downSample = 2; });
    // At x 260 the mirror reads 1 - 260 / 320, which is x 60, the middle of the opaque square; x
    // 290 reads 30, left of that square's edge at 40.
    EXPECT_EQ(PixelAt(260, 90), red);
    EXPECT_EQ(PixelAt(290, 90), black);
    EXPECT_EQ(Shader::Globals().GetTexture("_ScreenTex")->Width(), 160);
    opaque.SharedMaterial()->SetMainColor({0, 1, 0});
    EXPECT_EQ(PixelAt(260, 90), green);
    gain.SetEnabled(false);
    EXPECT_EQ(PixelAt(260, 90), white) << "as any missing texture";
}

}   // namespace
}   // namespace effects
