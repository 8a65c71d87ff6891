/*
 * Checks how objects, cameras, materials, meshes, textures and gizmos behave from the outside, by
 * pixels, returned values and recorded callbacks. Witness components append what they hear to one
 * shared list, and TakeHeard hands it over and empties it, so a test compares just the events
 * since its last look. The fixture registers Witness once and clears the list before a test
 * begins. The later tests need no Witness: they set up a small scene, or a bare asset, and compare
 * it with numbers worked out by hand.
 */
#include "render_test.h"

#include "engine/core/log.h"
#include "engine/render/cameras/draw_events.h"
#include "engine/render/meshes/combine.h"
#include "engine/render/output/graphics.h"
#include "engine/render/overlays/gizmos.h"

namespace engine {
namespace {

// Shared by all witnesses, so the order of entries is the order of events across objects and
// cameras.
std::vector<std::string> heard;

std::vector<std::string> TakeHeard()
{
    return std::exchange(heard, {});
}

/// Writes down what it hears of drawing.
struct Witness final : Component, DrawEvents
{
    static void Describe(ClassRecord<Witness>&) {}

    void BecameVisible() override { heard.push_back("visible"); }
    void BecameInvisible() override { heard.push_back("invisible"); }
    void AboutToBeDrawn(Camera& camera) override { heard.push_back("drawn by " + camera.Name()); }
    void BeforeCulling(Camera&) override { heard.push_back("before culling"); }
    void BeforeDrawing(Camera&) override { heard.push_back("before drawing"); }
    // The entry is written before the callback runs, so it is there even if the callback throws.
    void AfterDrawing(Camera& camera) override
    {
        heard.push_back("after drawing");
        if (duringDrawing)
            duringDrawing(camera);
    }
    void DrawGizmos() override
    {
        // Colour and matrix are static, shared by whoever draws gizmos, so they are set before the
        // box is drawn.
        Gizmos::color = {1, 0, 0};
        Gizmos::matrix = Transform().LocalToWorld();
        Gizmos::DrawWireBox({}, {2, 2, 2});
    }

    // May be empty. What it captures by reference must live as long as pictures are drawn.
    std::function<void(Camera&)> duringDrawing;
};

class RenderObjects : public RenderTest
{
protected:
    static void SetUpTestSuite()
    {
        // This function hides the one of the base class, and the test framework calls only this
        // one, so the base has to be called by hand.
        RenderTest::SetUpTestSuite();
        // The suite may be set up more than once in a process, but the class is to be registered a
        // single time.
        static bool described = false;
        if (!std::exchange(described, true))
            Registry::Instance().Class<Witness>();
    }
    void SetUp() override
    {
        RenderTest::SetUp();
        // Drops what a former test left behind or the base's SetUp caused.
        heard.clear();
    }
};

using List = std::vector<std::string>;

TEST_F(RenderObjects, TheyHearOfDrawingWhileNobodyLooks)
{
    camera->SetName("first");
    MeshRenderer& square = AddSquare({100, 50, 0}, 40, {1, 0, 0});
    auto& witness = square.Object().Add<Witness>();
    Frame::Run(0);
    EXPECT_EQ(TakeHeard(), (List{"visible", "drawn by first"}));

    Camera& second = AddCamera();
    second.SetName("second");
    // The lower depth draws first. The square was visible already, so no second "visible" is
    // reported.
    second.depth = -1;
    Frame::Run(0);
    EXPECT_EQ(TakeHeard(), (List{"drawn by second", "drawn by first"}));

    // The first camera now draws no layer. The square stays visible through the second one, and
    // only moving it out of both views makes it invisible.
    camera->layerMask = 0;
    Frame::Run(0);
    EXPECT_EQ(TakeHeard(), (List{"drawn by second"})) << "one that sees it is enough";
    square.Object().SetPosition({-100, 50, 0});
    Frame::Run(0);
    EXPECT_EQ(TakeHeard(), (List{"invisible"}));
    square.Object().SetPosition({100, 50, 0});
    // The square is back in view, but a disabled witness hears nothing of it.
    witness.SetEnabled(false);
    Frame::Run(0);
    EXPECT_EQ(TakeHeard(), List{});

    // On a camera's object the witness hears that camera's own events, in this order.
    second.Object().Add<Witness>();
    Frame::Run(0);
    EXPECT_EQ(TakeHeard(), (List{"before culling", "before drawing", "after drawing"}));
}

TEST_F(RenderObjects, ACameraDrawsInsideAnotherOnesEvents)
{
    AddSquare({100, 50, 0}, 1000, {1, 0, 0});
    Camera& mirror = AddCamera();
    // Disabled, the mirror draws only when Render is called in the callback below.
    mirror.SetEnabled(false);
    mirror.target = Make<RenderTexture>(32, 16, 16);
    auto read = Make<Texture2D>(32, 16);

    // The mirror's picture is there when the call returns, and its own drawing goes on top of the screen's.
    camera->background = {0, 1, 0};
    camera->layerMask = 0;
    // Runs in the middle of the main camera's frame. Both calls of Render must put Camera::Current
    // back to the outer camera, or the rest of its frame would go on under the wrong one.
    camera->Object().Add<Witness>().duringDrawing = [&](Camera& drawing) {
        EXPECT_EQ(Camera::Current(), &drawing);
        mirror.Render();
        mirror.target.Get()->Read(*read);
        // Without a target the mirror draws on the screen, here on the left half. Target and
        // viewport are put back afterwards, so the callback finds the same state if another
        // picture is drawn.
        auto texture = std::exchange(mirror.target, nullptr);
        mirror.viewport = {0, 0, 0.5f, 1};
        mirror.Render();
        mirror.viewport = {0, 0, 1, 1};
        mirror.target = texture;
        EXPECT_EQ(Camera::Current(), &drawing);
        throw std::runtime_error("a failing callback ends only itself");
    };
    EXPECT_EQ(PixelAt(10, 10), red);
    // The right half keeps the main camera's green, as its layer mask of 0 leaves nothing but the
    // background.
    EXPECT_EQ(Display::Pixel(300, 10), green);
    EXPECT_EQ(ToColor32(read->Pixel(16, 8)), red);
    // Even after the exception no camera is left as the current one.
    EXPECT_EQ(Camera::Current(), nullptr);
}

TEST_F(RenderObjects, MaterialsMayBeSwappedForOneCamera)
{
    MeshRenderer& square = AddSquare({100, 50, 0}, 40, {1, 0, 0});
    AssetRef<Material> before = square.SharedMaterial(), silhouette = Make<Material>(*before);
    silhouette->SetMainColor({0, 0, 1});
    // These events are raised for any camera. The material is swapped before drawing and restored
    // after it, so the square looks unchanged to code outside the frame.
    auto swap = Camera::BeforeDrawing().Add([&](Camera&) { square.SetSharedMaterial(silhouette); });
    auto restore = Camera::AfterDrawing().Add([&](Camera&) { square.SetSharedMaterial(before); });
    EXPECT_EQ(PixelAt(100, 50), blue);
    EXPECT_EQ(square.SharedMaterial(), before.Get());
    // The handlers refer to local variables and must be gone before the test returns.
    Camera::BeforeDrawing().Remove(swap);
    Camera::AfterDrawing().Remove(restore);
}

TEST_F(RenderObjects, AReplacementDrawsWhatHasItsTagAndFloatsCanBeRead)
{
    Shader::Add(R"(
        #pragma shader Distance
        #pragma tag Kind Solid
        #ifdef VERTEX
        out float way;
        void main() { vec3 p = ToWorld(position); Place(p); way = p.z - cameraPosition.z; }
        #else
        uniform float _Level;
        in float way;
        void main() { result = vec4(way, _Level, 0.0, 1.0); }
        #endif)");
    // Set for all shaders, as the replacement reads no value from the squares' materials here.
    Shader::Globals().SetFloat("_Level", -2.5f);
    AddSquare({100, 50, 0.25f}, 40, {1, 0, 0}).SharedMaterial()->SetTag("Kind", "Solid");
    AddSquare({200, 50, 0}, 40, {1, 0, 0});
    camera->SetEnabled(false);
    // Float channels keep what eight bits would clamp: a distance of 100.25 and a level of -2.5.
    camera->target = Make<RenderTexture>(320, 180, 24, RenderFormat::Float4);
    camera->Render(Shader::Find("Distance").Get(), "Kind");

    auto picture = Make<Texture2D>(320, 180, TextureFormat::RGBAFloat);
    camera->target->Read(*picture);
    EXPECT_EQ(picture->Pixel(100, 50), Color(100.25f, -2.5f, 0));
    EXPECT_EQ(picture->Pixel(200, 50), Color::Black()) << "has no such tag";
    EXPECT_THROW(Make<RenderTexture>(0, 16), std::invalid_argument);
}

TEST_F(RenderObjects, GizmosComeAnewInEveryFrame)
{
    GameObject& object = GameObject::Create("witness");
    object.SetPosition({5, 0, 0});
    auto& witness = object.Add<Witness>();
    // Two frames, to show that the lines of the first do not pile up: a box has 12 edges, and 24
    // would mean old ones were kept.
    Frame::Run(0);
    Frame::Run(0);

    EXPECT_EQ(Gizmos::Collect().size(), 12u);
    // Collecting a second time gives the same lines and not twice as many.
    const std::vector<Gizmos::Line>& lines = Gizmos::Collect();
    ASSERT_EQ(lines.size(), 12u);
    // The box of size 2 stands around x = 5, so its first edge runs from 4 to 6.
    EXPECT_EQ(lines[0].from, Vector3(4, -1, -1));
    EXPECT_EQ(lines[0].to, Vector3(6, -1, -1));
    EXPECT_EQ(lines[0].color, Color(1, 0, 0));

    witness.SetEnabled(false);
    Frame::Run(0);
    EXPECT_TRUE(Gizmos::Collect().empty());
}

TEST_F(RenderObjects, PointsGoToThePictureAndBack)
{
    // Half the height is 5, so the orthographic view is 10 high and, with aspect 2, 20 wide. At 90
    // degrees the perspective view is 20 high and 40 wide at distance 10.
    camera->orthographicSize = 5;
    camera->fieldOfView = 90;
    camera->aspect = 2;
    // The right half of a screen of 320 by 180: pixels start at x = 160 and the view is 160 wide.
    camera->viewport = {0.5f, 0, 0.5f, 1};
    // The turn makes the camera's axes differ from the world's, so mixing them up would show.
    camera->Transform().SetEulerAngles({0, 90, 0});
    // 10 in front of the camera, 3 to the right and 2 above its middle.
    Vector3 point = camera->Transform().TransformPoint({3, 2, 10});
    for (auto [orthographic, x, y] :
         {std::tuple(true, 3 / 20.0f, 2 / 10.0f), std::tuple(false, 3 / 40.0f, 2 / 20.0f)}) {
        camera->orthographic = orthographic;
        Vector3 seen = camera->WorldToViewport(point);
        EXPECT_LT(Distance(seen, {0.5f + x, 0.5f + y, 10}), 1e-3f);
        Vector3 pixel = camera->WorldToScreen(point);
        // In the orthographic case the point is seen at (0.65, 0.7), which is pixel (264, 126).
        // The third number remains the distance, and ScreenToWorld needs it for the way back.
        EXPECT_LT(Distance(pixel, {160 + seen.x * 160, seen.y * 180, 10}), 0.01f);
        EXPECT_LT(Distance(camera->ScreenToWorld(pixel), point), 0.01f);
        Ray ray = camera->ScreenRay({pixel.x, pixel.y});
        // The dot product is the distance along the ray to the place nearest to the point,
        // provided the direction has length 1.
        EXPECT_LT(Distance(ray.PointAt(Dot(point - ray.origin, ray.direction)), point), 0.01f) << "the ray meets it";
        EXPECT_GT(Dot(ray.direction, camera->Transform().Forward()), 0.5f);
    }
}

TEST_F(RenderObjects, CamerasLiveWithAnyNumbers)
{
    AddSquare({160, 90, 0}, 100, {1, 0, 0}).Object().Add<Witness>();
    camera->orthographic = false;
    // No picture is expected for these angles; drawing and making a ray just have to come to an
    // end without failing.
    for (float fieldOfView : {0.0f, -60.0f, 180.0f, 1e30f, std::nanf("")}) {
        camera->fieldOfView = fieldOfView;
        PixelAt(0, 0);
        camera->ScreenRay({0, 0});
    }
    camera->fieldOfView = 60;
    // An empty depth range and a viewport of negative width and no height, both at once.
    camera->nearPlane = camera->farPlane = 0;
    camera->viewport = {0.5f, 0.5f, -1, 0};
    PixelAt(0, 0);
    camera->farPlane = 1000;
    camera->viewport = {0, 0, 1, 1};
    for (float nearPlane : {-1000.0f, 0.0f}) {   // as an orthographic one may have
        camera->nearPlane = nearPlane;
        EXPECT_EQ(PixelAt(160, 90), red) << nearPlane;
        EXPECT_GT(camera->ScreenRay({160, 90}).direction.z, 0.99f) << nearPlane;
    }
    // A point in the camera itself has depth 0, and dividing by that must not yield NaN.
    Vector3 nowhere = camera->WorldToViewport(camera->Transform().Position());
    EXPECT_FALSE(std::isnan(nowhere.x) || std::isnan(nowhere.y));
    // With a screen of no size, reading a pixel still answers, with black.
    Screen::Resize(0, 0);
    EXPECT_EQ(PixelAt(0, 0), black);
}

TEST_F(RenderObjects, TheMainCameraIsTheFirstEnabledOneWithTheTag)
{
    EXPECT_EQ(Camera::Main(), nullptr);
    Camera& second = AddCamera();
    second.Object().SetTag("MainCamera");
    EXPECT_EQ(Camera::Main(), &second);
    // With both tagged, the camera that was there earlier wins; switching its object off lets the
    // second one take over.
    camera->Object().SetTag("MainCamera");
    EXPECT_EQ(Camera::Main(), camera);
    camera->Object().SetActive(false);
    EXPECT_EQ(Camera::Main(), &second);
}

TEST_F(RenderObjects, ARendererCopiesItsMaterialWhenItsOwnIsAskedFor)
{
    MeshRenderer& one = AddSquare({100, 50, 0}, 40, {1, 0, 0});
    MeshRenderer& other = AddSquare({200, 50, 0}, 40, {1, 0, 0});
    AssetRef<Material> shared = one.SharedMaterial();
    shared->SetName("Stone");
    other.SetSharedMaterial(shared);
    EXPECT_EQ(one.SharedMaterial(), shared.Get());

    // The first call makes the copy and puts it into the renderer, later calls return the same
    // one. From then on changes no longer reach the square that still uses the shared material.
    Material* own = one.OwnMaterial();
    EXPECT_NE(own, shared.Get());
    EXPECT_EQ(own->Name(), "Stone");
    EXPECT_EQ(one.OwnMaterial(), own) << "kept";
    EXPECT_EQ(one.SharedMaterial(), own);
    own->SetMainColor({0, 1, 0});
    EXPECT_EQ(PixelAt(100, 50), green);
    EXPECT_EQ(Display::Pixel(200, 50), red) << "the others keep the shared one";

    // A copy of the object begins with what its source shows, and makes a copy of its own in turn.
    GameObject& copy = Instantiate(one.Object());
    EXPECT_EQ(copy.Get<MeshRenderer>()->SharedMaterial(), own);
    EXPECT_NE(copy.Get<MeshRenderer>()->OwnMaterial(), own);
}

TEST_F(RenderObjects, MaterialsKeepValuesThatTheShaderDoesNotKnow)
{
    auto material = Make<Material>(Shader::Find("Colored"));
    EXPECT_FALSE(material->HasProperty("_MainTex"));
    EXPECT_EQ(material->MainColor(), Color::White()) << "the shader's default";
    EXPECT_EQ(material->RenderQueue(), 2000);
    auto texture = Make<Texture2D>(1, 1);
    texture->SetPixel(0, 0, {0, 0, 1});
    // This shader has no texture, so the picture stays white. The value is kept nevertheless and
    // shows as soon as a shader that knows the name is set.
    material->SetMainTexture(texture);
    material->SetTextureScale("_MainTex", {2, 3});
    material->SetTextureOffset("_MainTex", {0.5f, 0});
    MeshRenderer& square = AddSquare({100, 50, 0}, 40, Color::White());
    square.SetSharedMaterial(material);
    EXPECT_EQ(PixelAt(100, 50), white);
    material->SetShader(Shader::Find("Unlit"));
    EXPECT_TRUE(material->HasProperty("_MainTex"));
    EXPECT_EQ(PixelAt(100, 50), blue);
    EXPECT_EQ(material->GetTextureScale("_MainTex"), Vector2(2, 3));
    // Scale and offset are one vector: scale in the first two numbers, offset in the last two.
    EXPECT_EQ(material->GetVector("_MainTex_ST"), Vector4(2, 3, 0.5f, 0));
    // Equal names get the same number, so a name may be built anew wherever it is needed.
    EXPECT_EQ(ShaderName("_MainTex").Number(), ShaderName("_MainTex").Number());
    EXPECT_EQ(Shader::Find("nobody's"), nullptr);
}

Value Floats(std::initializer_list<double> numbers)
{
    return Value(Value::List(numbers.begin(), numbers.end()));
}

/// What a loader does: fields by name, then AfterLoad.
template <class T>
AssetRef<T> Load(const Value& fields)
{
    AssetRef<T> asset = static_cast<T*>(ClassOf<T>().New());
    // The fields come first, since AfterLoad works on what they hold; wrong data is reported by an
    // exception, as the last lines of the next test show.
    SetFields(ClassOf<T>(), asset.Get(), fields);
    ClassOf<T>().AfterLoad(asset.Get());
    return asset;
}

TEST_F(RenderObjects, AssetsComeOutOfFilesByTheirFields)
{
    // The length is given explicitly because the pixel data begins with a zero byte, which would
    // otherwise end the string.
    auto texture = Load<Texture2D>(
        Value::Record{{"width", 1}, {"height", 1}, {"format", 3}, {"pixels", std::string("\0\xff\0", 3)}});
    auto material = Load<Material>(Value::Record{
        {"shader", "Unlit"},
        {"values",
         Value::List{Value::Record{{"name", "_Color"}, {"value", Floats({1, 0.5, 1, 1})}},
                     Value::Record{{"name", "_MainTex"}, {"texture", ObjectRef::Counted(AssetRef<Asset>(texture))}}}},
        {"renderQueue", 2450}});
    // The three corners cover the half of the square above its diagonal, so (90, 70) is inside and
    // (110, 40) is not.
    auto mesh = Load<Mesh>(
        Value::Record{{"vertices", Value::List{Floats({-1, -1, 0}), Floats({-1, 1, 0}), Floats({1, 1, 0})}},
                      {"uv", Value::List{Floats({0, 0}), Floats({0, 1}), Floats({1, 1})}},
                      {"colors", Value::List{Floats({1, 1, 1, 1}), Floats({1, 1, 1, 1}), Floats({1, 1, 1, 1})}},
                      {"subMeshes", Value::List{Value::Record{{"indices", Floats({0, 1, 2})}}}}});
    MeshRenderer& renderer = AddSquare({100, 50, 0}, 40, Color::White());
    renderer.SetSharedMesh(mesh);
    renderer.SetSharedMaterial(material);
    Color32 seen = PixelAt(90, 70);
    // The texture's full green times the material's 0.5 gives 128.
    EXPECT_NEAR(seen.g, 128, 1);
    EXPECT_EQ(seen.r, 0);
    EXPECT_EQ(PixelAt(110, 40), black) << "the other half of the square";
    EXPECT_EQ(material->RenderQueue(), 2450);

    // Three bytes are too few for 2 by 2 pixels, so loading must refuse them.
    Value tooShort = Value::Record{{"width", 2}, {"height", 2}, {"pixels", "abc"}};
    EXPECT_THROW(Load<Texture2D>(tooShort), std::invalid_argument);
}

TEST_F(RenderObjects, MeshesAreCombinedWithTheirPlaces)
{
    auto target = Make<Mesh>();
    auto plane = PrimitiveMesh(Primitive::Plane);
    // The middle part has no mesh and is skipped, hence twice the plane's vertices. The first
    // plane lies level at y = 5, the last stands upright at x = 0, and together they span 5 to
    // each side on every axis. The scale of -2 mirrors the last one.
    const MeshPart parts[] = {
        {plane, 0, Matrix::TRS({0, 5, 0}, Quaternion::Identity(), {1, 1, 1})},
        {},
        {plane, 0, Matrix::TRS({0, 0, 0}, Quaternion::AngleAxis(90, Vector3::Forward()), {1, -2, 1})},
    };
    CombineMeshes(parts, *target);
    ASSERT_EQ(target->SubMeshes().size(), 1u);
    EXPECT_EQ(target->Vertices().size(), 2 * plane->Vertices().size());
    EXPECT_EQ(target->Bounds(), Bounds::FromMinMax({-5, -5, -5}, {5, 5, 5}));

    // Mirrored parts keep their outside: triangles and normals still agree.
    std::vector<Vector3> normals = target->Normals();
    // Derives the normals from the order of the triangles' corners. If mirroring had not turned
    // that order round as well, they would point the other way.
    target->RecalculateNormals();
    for (std::size_t i = 0; i < normals.size(); ++i)
        ASSERT_EQ(normals[i], target->Normals()[i]) << i;
}

TEST_F(RenderObjects, TexturesAreSampledBetweenTheirPixels)
{
    auto texture = Make<Texture2D>(2, 1, TextureFormat::Alpha8);
    // The pixel centres are at u = 0.25 and 0.75, with alpha 0 and 1, so 0.5 lies exactly between
    // them and gives 0.5.
    texture->SetPixel(1, 0, {0, 0, 0, 1});
    EXPECT_EQ(texture->Sample(0.25f, 0.5f).a, 0);
    EXPECT_EQ(texture->Sample(0.5f, 0.5f).a, 0.5f);
    // The left edge lies between the last pixel and the first, 1 and 0. Clamped, it sees the first
    // one alone.
    EXPECT_EQ(texture->Sample(0, 0.5f).a, 0.5f) << "it repeats";
    texture->wrap = TextureWrap::Clamp;
    EXPECT_EQ(texture->Sample(0, 0.5f).a, 0);
    // Two pixels from x = 1 would reach past the width of 2.
    EXPECT_THROW(texture->Pixels(1, 0, 2, 1), std::out_of_range);
    texture->MakeUnreadable();
    EXPECT_THROW(texture->Pixel(0, 0), std::logic_error);
}

}   // namespace
}   // namespace engine
