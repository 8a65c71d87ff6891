// Projectors and lines, in pictures with known pixels.

#include "engine/render/facing/line_renderer.h"
#include "engine/render/meshes/combine.h"
#include "engine/render/projectors/projector.h"
#include "engine/render/skinning/skinned_mesh_renderer.h"
#include "render_test.h"

namespace engine {
namespace {

/// Adds red in the right half of the box and green in the upper one, and half blue all over it.
constexpr const char* quarters = R"(
#pragma shader Test/Quarters
#pragma value _DstBlend 1
#include "engine/render/projectors/projected.glsl"
#ifdef VERTEX
out vec3 place;
void main() { vec3 world = ToWorld(position); place = InProjector(world); Place(world); }
#else
in vec3 place;
void main() { result = IsInProjector(place) ? vec4(step(0.5, place.xy), 0.4, 1) : vec4(0); }
#endif
)";
// The shader's 0.4 of blue on a black ground, 0.4 * 255 = 102; left of and below the middle
// neither red nor green joins it.
constexpr Color32 lowerLeft{0, 0, 102, 255};

// Puts a projector with known edges into the scene of RenderTest. The tests place black things in
// its box and look for the colours of `quarters`.
class ProjectorTest : public RenderTest
{
protected:
    /// From (120, 70) to (200, 110) in the picture, and from z -9.9 to 10.
    void SetUp() override
    {
        RenderTest::SetUp();
        // SetUp runs before each test, but the shader outlives the scene and is added only once.
        if (!Shader::Find("Test/Quarters"))
            Shader::Add(quarters);
        GameObject& object = GameObject::Create("projector");
        object.SetPosition({160, 90, -10});
        // The scale must not widen the box: its half height stays 20 and its half width 20 * 2 =
        // 40, which gives x 120 to 200 and y 70 to 110.
        object.Transform().SetLocalScale({3, 3, 3});
        projector = &object.Add<Projector>();
        projector->material = Make<Material>(Shader::Find("Test/Quarters"));
        projector->orthographicSize = 20;
        projector->aspectRatio = 2;
        projector->farPlane = 20;
    }

    Projector* projector = nullptr;
};

TEST_F(ProjectorTest, ItDrawsOnceOnWhatLiesInItsBoxAlsoOnASlope)
{
    MeshRenderer& ground = AddSquare({160, 90, 0}, 170, Color::Black());
    // With two materials the ground is drawn twice, but the projector may add its light only once;
    // a second time would make the blue 204.
    ground.SetSharedMaterials({ground.SharedMaterial(), ground.SharedMaterial()});
    for (float slope : {0.0f, 10.0f}) {
        ground.Transform().SetRotation(Quaternion::Euler({slope, slope / 2, 0}));
        EXPECT_EQ(PixelAt(120, 70), lowerLeft);
        EXPECT_EQ(Display::Pixel(199, 70), (Color32{255, 0, 102, 255}));
        EXPECT_EQ(Display::Pixel(120, 109), (Color32{0, 255, 102, 255}));
        for (auto [x, y] : {std::pair{119, 90}, {200, 90}, {160, 69}, {160, 110}})
            EXPECT_EQ(Display::Pixel(x, y), black) << x << ", " << y;
    }
    // The ground keeps its last slope, yet at this pixel its z stays within 3 of -16 or 16,
    // outside the box.
    for (float z : {-16.0f, 16.0f}) {
        ground.Transform().SetPosition({160, 90, z});
        EXPECT_EQ(PixelAt(150, 80), black) << z;
    }
}

TEST_F(ProjectorTest, ItReachesBatchedRenderersAndLiesBelowTransparentOnes)
{
    GameObject& root = GameObject::Create("root");
    auto material = Make<Material>(Shader::Find("Unlit"));
    material->SetMainColor(Color::Black());
    // The square at 20 lies outside the box and the other three inside it, though StaticBatch
    // joins all four.
    for (float x : {20.0f, 125.0f, 140.0f, 155.0f}) {
        MeshRenderer& square = AddSquare({x, 80, 0}, 10, {});
        square.SetSharedMaterial(material);
        square.Transform().SetParent(&root.Transform());
    }
    StaticBatch(root);
    MakeTransparent(AddSquare({140, 80, -1}, 10, Color{1, 0, 0}));
    // Outside the box and drawn after the projector, this one would be missing if drawing were
    // still limited to the box.
    MakeTransparent(AddSquare({300, 170, 0}, 10, Color{1, 0, 0}));
    EXPECT_EQ(PixelAt(125, 80), lowerLeft);
    EXPECT_EQ(Display::Pixel(155, 80), lowerLeft);
    EXPECT_EQ(Display::Pixel(140, 80), red);
    EXPECT_EQ(Display::Pixel(300, 170), red) << "the whole picture is open again";
}

TEST_F(ProjectorTest, ItReachesASkinnedRendererWhereItsBoneHasTakenIt)
{
    MeshRenderer& square = AddSquare({20, 20, 0}, 10, Color::Black());
    // The disabled square serves only as the bone. Its scale of 10 sizes the skinned mesh and its
    // position carries it into the box, while the skin's own object stays where it is.
    square.SetEnabled(false);
    auto mesh = Make<Mesh>();
    mesh->SetVertices(square.SharedMesh()->Vertices());
    mesh->SetTriangles(square.SharedMesh()->SubMeshes().front().indices);
    mesh->SetBonesOfVertices(std::vector(4, BoneIndices{}));
    mesh->SetBoneWeights(std::vector(4, Vector4{1, 0, 0, 0}));
    mesh->SetBindPoses(std::vector(1, Matrix::Identity()));
    auto& skin = GameObject::Create("skin").Add<SkinnedMeshRenderer>();
    skin.SetSharedMesh(mesh);
    skin.SetSharedMaterial(square.SharedMaterial());
    skin.bones = {&square.Transform()};
    EXPECT_EQ(PixelAt(140, 80), black);
    square.Transform().SetPosition({140, 80, 0});
    EXPECT_EQ(PixelAt(140, 80), lowerLeft);
    EXPECT_EQ(Display::Pixel(150, 80), black);
}

TEST_F(ProjectorTest, WhatSwitchesItOff)
{
    AddSquare({160, 90, 0}, 170, Color::Black()).Object().SetLayer(4);
    // Sets the value and expects black, then restores it and expects the light again, so that
    // black for another reason does not pass. type_identity_t lets T follow from the setting
    // alone, which allows nullptr for the material.
    auto isOffWith = [&]<class T>(T& setting, std::type_identity_t<T> value) {
        const T before = std::exchange(setting, value);
        const bool isOff = PixelAt(150, 80) == black;
        setting = before;
        return isOff && PixelAt(150, 80) == lowerLeft;
    };
    EXPECT_TRUE(isOffWith(projector->ignoreLayers, 1u << 4));
    // The ground on layer 4 stays visible; it is the projector's own object that the mask leaves
    // out.
    EXPECT_TRUE(isOffWith(camera->layerMask, 1u << 4));
    EXPECT_TRUE(isOffWith(projector->material, nullptr));
    for (float bad : {0.0f, -1.0f, NAN, INFINITY}) {
        EXPECT_TRUE(isOffWith(projector->orthographicSize, bad)) << bad;
        EXPECT_TRUE(isOffWith(projector->aspectRatio, bad)) << bad;
    }

    camera->target = Make<RenderTexture>(320, 180, 24);
    camera->Render(Shader::Find("Test/Quarters").Get(), {});
    auto seen = Make<Texture2D>(1, 1);
    camera->target->Read(*seen, 150, 80);
    EXPECT_EQ(ToColor32(seen->Pixel(0, 0)).b, 0) << "a replacement shader";
}

using LineRendererTest = RenderTest;

TEST_F(LineRendererTest, ABandThroughItsPointsWithoutGapsAtRepeatedOnes)
{
    GameObject& object = GameObject::Create("line");
    // The points are places in the world, so this position must not shift the band.
    object.SetPosition({-500, 0, 0});
    auto& line = object.Add<LineRenderer>();
    line.color = {0, 1, 0};
    line.startWidth = 20;
    line.endWidth = 4;
    line.positions = {{20, 50, 0}};
    EXPECT_EQ(PixelAt(20, 50), black);

    // Repeated and NAN points must leave no gap. The width falls from 20 to 4 over a length of
    // 200, so at x 22 the band reaches almost 10 above y 50: 58 is inside, 61 outside. At the far
    // end it reaches about 2 to either side of x 120.
    line.positions = {{20, 50, 0}, {20, 50, 0}, {120, 50, 0}, {120, 50, 0}, {NAN, 0, 0}, {120, 150, 0}};
    EXPECT_EQ(PixelAt(22, 58), green);
    EXPECT_EQ(Display::Pixel(22, 61), black);
    EXPECT_EQ(Display::Pixel(122, 48), green) << "the outside of the corner";
    EXPECT_EQ(Display::Pixel(120, 148), green);
    EXPECT_EQ(Display::Pixel(123, 148), black);

    line.SetSharedMaterial(Make<Material>(Shader::Find("Unlit")));
    line.SharedMaterial()->SetMainColor({0, 0.4f, 0});
    EXPECT_EQ(PixelAt(22, 58), (Color32{0, 102, 0, 255}));
}

}   // namespace
}   // namespace engine
