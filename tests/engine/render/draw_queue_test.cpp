// Instanced draws and property blocks, in pictures with known pixels.

#include "engine/render/instancing/draw_queue.h"
#include "render_test.h"

namespace engine {
namespace {

// The colour is _Tint plus _Red and _Blue, so a pixel tells which values its instance got. The
// numbers after a name apply when neither the block nor the material sets it.
constexpr const char* tintedByInstance = R"(
#pragma shader Test/TintedByInstance
#pragma instanced _Red 0
#pragma instanced _Tint 0 0 0 1
#pragma instanced _Blue 0
#ifdef VERTEX
out vec4 shade;
void main() { shade = _Tint + vec4(_Red, 0, _Blue, 0); Place(ToWorld(position)); }
#else
in vec4 shade;
void main() { result = shade; }
#endif
)";

class DrawQueueTest : public RenderTest
{
protected:
    void SetUp() override
    {
        RenderTest::SetUp();
        // SetUp runs before each test, but the shader stays known, so it is added only the first
        // time.
        if (!Shader::Find("Test/TintedByInstance"))
            Shader::Add(tintedByInstance);
        // Stands outside the picture and only lends its mesh to the draws.
        MeshRenderer& square = AddSquare({-100, 0, 0}, 1, {});
        mesh = square.SharedMesh();
        material = Make<Material>(Shader::Find("Test/TintedByInstance"));
        material->instancing = true;
        Frame::Run(0);
    }

    static Matrix At(float x, float y, float z = 0, Vector3 size = {10, 10, 10})
    {
        return Matrix::TRS({x, y, z}, Quaternion::Identity(), size);
    }

    AssetRef<Mesh> mesh;
    AssetRef<Material> material;
    PropertyBlock block;
};

TEST_F(DrawQueueTest, EachInstanceHasItsValuesAsTheyWereAtTheCallAndElseThoseOfTheMaterial)
{
    // Only the first two and the last instance are moved into the picture. The last one shows
    // whether values still match their instances at the end of a large draw.
    std::vector<Matrix> matrices(3000, At(-50, 0));
    matrices[0] = At(20, 20);
    matrices[1] = At(40, 20, 0, {-10, 10, 10});   // mirrored
    matrices.back() = At(60, 20);
    std::vector<float> reds(matrices.size());
    reds[0] = 1;
    material->SetFloat("_Blue", 1);
    block.SetFloatArray("_Red", std::vector<float>(3000, 0.5f));
    // Setting an array again replaces it; a leftover 0.5 would show in the pixels.
    block.SetFloatArray("_Red", reds);
    // Just two values for 3000 instances: those past the end take the material's _Blue of 1, which
    // makes the last instance blue.
    block.SetFloatArray("_Blue", std::vector<float>{0, 0});
    block.SetVectorArray("_Tint", std::vector<Vector4>{{0, 0, 0, 1}, {0, 1, 0, 1}});
    DrawQueue::Instanced(*mesh, 0, *material, matrices, {.properties = &block});

    // Block and matrices are changed right after the call, so the queue must have taken copies of
    // both.
    block.Clear();
    block.SetFloatArray("_Red", std::vector<float>{1});
    matrices.assign(1, At(80, 20));
    DrawQueue::Instanced(*mesh, 0, *material, matrices, {.properties = &block});
    DrawQueue::Plain(*mesh, 0, *material, At(100, 20));
    AddSquare({120, 20, 0}, 10, {}).SetSharedMaterial(material);

    // The fourth gets _Red from the refilled block and _Blue from the material. The plain draw and
    // the renderer have no block and are blue; nothing is drawn at the seventh place.
    const Color32 expected[] = {red, green, blue, {255, 0, 255, 255}, blue, blue, black};
    for (int i = 0; i < std::ssize(expected); ++i)
        EXPECT_EQ(Display::Pixel(20 + 20 * i, 20), expected[i]) << i;
    EXPECT_EQ(PixelAt(20, 20), black) << "the next frame has dropped it";
}

TEST_F(DrawQueueTest, OnlyAPlainDrawShowsWithoutInstancingAndOnlyOnALayerOfTheCamera)
{
    auto lit = Make<Material>(Shader::Find("Lit"));
    auto cube = PrimitiveMesh(Primitive::Cube);
    SceneSettings::Current().ambientLight = {0, 1, 0};
    camera->layerMask = ~(1u << 3);
    // Instancing is still off here and counts as it is at the call: turning it on two lines later
    // doesn't make this draw appear.
    DrawQueue::Instanced(*cube, 0, *lit, std::array{At(20, 20)});
    DrawQueue::Plain(*cube, 0, *lit, At(40, 20));
    lit->instancing = true;
    DrawQueue::Instanced(*cube, 0, *lit, std::array{At(60, 20)}, {.layer = 3});
    DrawQueue::Instanced(*cube, 0, *lit, std::array{At(80, 20)}, {.layer = 4});
    // The cube has just submesh 0, and layers end at 31; both mistakes are reported at the call
    // and not when the frame is drawn.
    EXPECT_THROW(DrawQueue::Plain(*cube, 1, *lit, {}), std::out_of_range);
    EXPECT_THROW(DrawQueue::Plain(*cube, 0, *lit, {}, {.layer = 32}), std::out_of_range);
    lit = nullptr;   // the queue holds it

    const Color32 expected[] = {black, green, black, green};
    for (int i = 0; i < std::ssize(expected); ++i)
        EXPECT_EQ(Display::Pixel(20 + 20 * i, 20), expected[i]) << i;
}

TEST_F(DrawQueueTest, ItIsSortedAmongRenderersByItsQueueAlsoForACameraRenderedByHand)
{
    MakeTransparent(AddSquare({20, 20, -5}, 10, Color{0, 1, 0}));
    material->SetFloat("_Red", 1);
    material->SetFloat("_ZTest", 8);
    AddSquare({40, 20, -5}, 10, Color{0, 1, 0});
    // This must fall between the queues of the two squares. The instance at x = 20 is then covered
    // by the transparent square, while the one at x = 40 is drawn over the opaque square, though
    // that is nearer.
    material->SetRenderQueue(2900);
    DrawQueue::Instanced(*mesh, 0, *material, std::array{At(20, 20), At(40, 20)});

    camera->target = Make<RenderTexture>(320, 180, 24);
    // Renders at once, without a frame, so the draws queued above must already be available to it.
    camera->Render();
    auto seen = Make<Texture2D>(320, 180);
    camera->target->Read(*seen, 0, 0);
    EXPECT_EQ(ToColor32(seen->Pixel(20, 20)), green) << "a later queue";
    EXPECT_EQ(ToColor32(seen->Pixel(40, 20)), red) << "an earlier one, which is nearer";
}

}   // namespace
}   // namespace engine
