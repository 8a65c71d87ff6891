// Lightmaps, the ambient probe, the sky and reflections, in pictures with known pixels.

#include "engine/render/light.h"
#include "engine/render/meshes/combine.h"
#include "render_test.h"

namespace engine {
namespace {

// Pictures here are unfiltered and hold few, well separated colours, so a pixel tells which texel
// or cube face was read.
class LightingTest : public RenderTest
{
protected:
    /// Unfiltered, row by row from the bottom up.
    static AssetRef<Texture2D> Pixels(int width, std::vector<Color32> pixels)
    {
        // The height follows from the count, which must be a multiple of the width: four pixels of
        // width 2 make 2 by 2.
        auto texture = Make<Texture2D>(width, static_cast<int>(pixels.size()) / width);
        texture->SetPixels(pixels);
        texture->filter = TextureFilter::Point;
        return texture;
    }

    /// The upper left quarter of face n has the red n * 40; the rest is blue.
    static AssetRef<Cubemap> MarkedCube()
    {
        std::vector<AssetRef<Texture2D>> faces;
        for (std::uint8_t n = 0; n < 6; ++n)
            faces.push_back(Pixels(2, {blue, blue, {static_cast<std::uint8_t>(n * 40), 0, 0, 255}, blue}));
        auto cube = Make<Cubemap>();
        cube->SetFaces(faces);
        cube->filter = TextureFilter::Point;
        return cube;
    }

    // Refers to the current settings themselves, so an assignment in a test acts on the next
    // picture.
    SceneSettings& scene = SceneSettings::Current();
};

TEST_F(LightingTest, EachRendererShowsItsPartOfItsLightmapAlsoInAStaticBatch)
{
    scene.ambientLight = {0, 0, 1};
    // Slot 0 holds a red and a green texel, slot 1 a single one and slot 2 no texture. Slot 3 lies
    // past the end. The last two squares must therefore fall back to the blue ambient light.
    scene.lightmaps = {{Pixels(2, {{50, 0, 0, 255}, {0, 50, 0, 255}})}, {Pixels(1, {{10, 20, 30, 255}})}, {}};
    GameObject& root = GameObject::Create("root");
    auto material = Make<Material>(Shader::Find("Lit"));
    std::vector<MeshRenderer*> squares;
    for (int slot : {0, 0, 0, 1, 2, 3}) {
        MeshRenderer& square = AddSquare({20 + 40 * static_cast<float>(squares.size()), 50, 0}, 30, {});
        square.Transform().SetParent(&root.Transform());
        square.SetSharedMaterial(material);
        square.lightmap = slot;
        squares.push_back(&square);
    }
    // The first two numbers scale uv and the last two shift it: u from 0 to 1 becomes 0 to 0.5,
    // the left texel, or 0.5 to 1, the right one.
    squares[0]->lightmapPlacement = {0.5f, 1, 0, 0};
    squares[1]->lightmapPlacement = {0.5f, 1, 0.5f, 0};
    // A second uv set takes the place of the first for lightmaps; u = 0.75 at all corners picks
    // the right texel.
    squares[2]->OwnMesh()->SetUv(1, std::vector<Vector2>(4, {0.75f, 0.5f}));
    squares[4]->OwnMesh()->RecalculateNormals();
    squares[5]->OwnMesh()->RecalculateNormals();

    auto row = [] {
        std::vector<Color32> seen;
        // Squares are 30 wide and 40 apart, so each sample lies in the left half of its square, at
        // about u = 0.25.
        for (int x = 12; x < 240; x += 40)
            seen.push_back(PixelAt(x, 50));
        return seen;
    };
    // Lightmap values show doubled, 50 as 100.
    const Color32 left{100, 0, 0, 255}, right{0, 100, 0, 255};
    std::vector<Color32> expected{left, right, right, {20, 40, 60, 255}, blue, blue};
    EXPECT_EQ(row(), expected);

    // Now the whole lightmap covers the first square: x = 12 still reads the left texel, but x =
    // 28 the right one.
    squares[0]->lightmapPlacement = {1, 1, 0, 0};
    StaticBatch(root);
    EXPECT_EQ(row(), expected);
    EXPECT_EQ(PixelAt(28, 50), right) << "a part without uv2 is still read at uv";
    squares[1]->lightmapPlacement.z = 0;
    expected[1] = left;
    EXPECT_EQ(row(), expected) << "placed anew after joining";

    // Black fog that is full at 200 takes half of the red at the square's distance: 100 becomes
    // 50.
    scene.fog = true;
    scene.fogColor = Color::Black();
    scene.fogMode = FogMode::Linear;
    scene.fogEnd = 200;
    EXPECT_NEAR(PixelAt(12, 50).r, 50, 1);
}

TEST_F(LightingTest, TheProbeWeighsEachCoefficientByTheNormal)
{
    // The parts 2, 3 and 6 of 7 give a normal of length 1 (4 + 9 + 36 = 49) in which each
    // coefficient gets a weight of its own.
    const float x = 2 / 7.0f, y = 3 / 7.0f, z = -6 / 7.0f;
    AddSquare({100, 50, 0}, 40, Color::White(), "Lit").OwnMesh()->SetNormals(std::vector<Vector3>(4, {x, y, z}));
    const Color32 even = PixelAt(100, 50);
    scene.ambientMode = AmbientMode::Probe;
    EXPECT_EQ(PixelAt(100, 50), even) << "until it is set";

    scene.ambientIntensity = 0.5f;
    // Entry i is the factor for coefficient i. For 3 * z * z - 1 it is about 1.2, and half
    // intensity makes that 153. Blue gets the opposite coefficient, so a negative weight, clamped
    // to 0 in red, shows there.
    const float weights[] = {1, y, z, x, x * y, y * z, 3 * z * z - 1, x * z, x * x - y * y};
    for (std::size_t i = 0; i < 9; ++i) {
        scene.ambientProbe = {};
        scene.ambientProbe.channels[0][i] = 1;
        scene.ambientProbe.channels[2][i] = -1;
        EXPECT_NEAR(PixelAt(100, 50).r, std::max(weights[i], 0.0f) * 127.5f, 1) << i;
        EXPECT_NEAR(PixelAt(100, 50).b, std::max(-weights[i], 0.0f) * 127.5f, 1) << i;
    }
    scene.ambientProbe = AmbientProbe::Even({-1, 0, 0});
    GameObject::Create("sun").Add<Light>();
    EXPECT_NEAR(PixelAt(100, 50).r, -z * 255, 1) << "a negative sum takes nothing from the lights";
}

TEST_F(LightingTest, TheSkyShowsItsSixSidesUprightAndWithoutFog)
{
    camera->orthographic = false;
    camera->clear = CameraClear::Sky;
    scene.fog = true;
    scene.fogDensity = 1;
    scene.skyColor = {0, 1, 0};
    scene.sky = Make<Material>(Shader::Find("Sky"));
    EXPECT_EQ(PixelAt(10, 10), green) << "without a cube map";
    scene.sky->SetTexture("_Cube", Pixels(1, {red}));
    EXPECT_EQ(PixelAt(10, 10), green) << "a flat picture is none";

    scene.sky->SetTexture("_Cube", MarkedCube());
    // The views follow the order of the faces: right, left, up, down, ahead and behind. Around the
    // screen's middle at (160, 90), only (140, 110) is in the marked upper left quarter.
    const Vector3 looks[] = {{0, 90, 0}, {0, -90, 0}, {-90, 0, 0}, {90, 0, 0}, {0, 0, 0}, {0, 180, 0}};
    for (std::uint8_t n = 0; n < 6; ++n) {
        camera->Transform().SetEulerAngles(looks[n]);
        EXPECT_EQ(PixelAt(140, 110), (Color32{static_cast<std::uint8_t>(n * 40), 0, 0, 255}));
        EXPECT_EQ(PixelAt(180, 110), blue);
        EXPECT_EQ(PixelAt(140, 70), blue);
    }
    static_cast<Cubemap*>(scene.sky->GetTexture("_Cube"))->SetFaces({});   // as a sweep of assets does
    EXPECT_EQ(PixelAt(10, 10), green);
}

TEST_F(LightingTest, LitMixesTheReflectionIn)
{
    // The surface itself is black, so what shows is the reflection alone.
    MeshRenderer& mirror = AddSquare({160, 90, 0}, 100, Color::Black(), "Lit");
    mirror.OwnMesh()->RecalculateNormals();
    scene.skyColor = {0, 1, 0};
    scene.customReflection = MarkedCube();
    EXPECT_EQ(PixelAt(180, 110), black);
    mirror.SharedMaterial()->SetFloat("_Reflection", 1);
    // The cube is set but not yet chosen by the mode, so the sky's colour is reflected.
    EXPECT_EQ(PixelAt(180, 110), green);
    scene.reflectionMode = ReflectionMode::Custom;
    mirror.SharedMaterial()->SetFloat("_Reflection", 0.5f);
    // The square reflects face 5, red 200, and half of that is 100. Mirrored, the marked left
    // quarter appears on the right.
    EXPECT_NEAR(PixelAt(180, 110).r, 100, 1) << "what is behind the camera, mirrored";
    EXPECT_NEAR(PixelAt(140, 110).b, 127, 1);
}

}   // namespace
}   // namespace engine
