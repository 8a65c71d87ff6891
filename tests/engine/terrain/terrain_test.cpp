// The terrain's three forms agree: sampled heights, the collider and the picture.

#include "engine/terrain/terrain.h"

#include "engine/physics/physics.h"
#include "engine/physics/rigidbody.h"
#include "engine/render/projectors/projector.h"
#include "engine/render/render_test.h"

#include <random>

namespace engine {
namespace {

/// The height in the world, in fortieths, as red.
constexpr const char* heightShader = R"(
#pragma shader Test/Height
#pragma tag RenderType Opaque
#ifdef VERTEX
out float height;
void main() { vec3 world = ToWorld(position); height = world.y; Place(world); }
#else
in float height;
void main() { result = vec4(height / 40.0, 1, 0, 1); }
#endif
)";

// Adds 0.4 * 255 = 102 of red inside the projector's box and nothing outside it.
constexpr const char* redBoxShader = R"(
#pragma shader Test/RedBox
#pragma value _DstBlend 1
#include "engine/render/projectors/projected.glsl"
#ifdef VERTEX
out vec3 place;
void main() { vec3 world = ToWorld(position); place = InProjector(world); Place(world); }
#else
in vec3 place;
void main() { result = IsInProjector(place) ? vec4(0.4, 0, 0, 0) : vec4(0); }
#endif
)";

// Makes terrains whose heights come from a function, and draws random numbers from a fixed seed,
// so that a failure can be repeated.
class TerrainTest : public RenderTest
{
protected:
    static void SetUpTestSuite()
    {
        // This function hides the one of RenderTest, which therefore has to be called here for the
        // core and render types.
        RenderTest::SetUpTestSuite();
        DescribePhysics(Registry::Instance());
        DescribeTerrain(Registry::Instance());
        Shader::Add(heightShader);
        Shader::Add(redBoxShader);
    }

    /// Green. `fraction` gets the x and z in the world.
    template <class F>
    static Terrain& AddTerrain(const Vector3& corner, const Vector3& size, int resolution, F fraction)
    {
        // The resolution is set first, because the places of the points and the number of heights
        // depend on it. Heights are parts of size.y from 0 to 1, row by row along x.
        auto data = Make<TerrainData>();
        data->SetResolution(resolution);
        data->SetSize(size);
        std::vector<float> heights;
        for (int z = 0; z < resolution; ++z) {
            for (int x = 0; x < resolution; ++x) {
                // Asking by place in the world gives two terrains the same heights along a common
                // edge.
                const Vector3 point = corner + data->Field().Point(x, z);
                heights.push_back(fraction(point.x, point.z));
            }
        }
        data->SetHeights(heights);
        GameObject& object = GameObject::Create("terrain");
        object.SetPosition(corner);
        object.Add<TerrainCollider>();
        auto& terrain = object.Add<Terrain>();
        terrain.SetData(data);
        terrain.material = Make<Material>(Shader::Find("Unlit"));
        terrain.material->SetMainColor({0, 1, 0, 1});
        return terrain;
    }

    /// A pixel shows the x and z of its middle.
    void LookDown() { camera->Transform().SetPositionAndRotation({160, 100, 90}, Quaternion::Euler({90, 0, 0})); }

    // The pixel at (x, y) is at index y * 320 + x, counted from the lower left.
    static std::vector<Color32> Picture()
    {
        Frame::Run(0);
        auto picture = Make<Texture2D>(320, 180);
        Display::Read(*picture);
        return picture->Pixels();
    }

    float Random(float least, float most) { return std::uniform_real_distribution<float>(least, most)(m_random); }

    std::mt19937 m_random{7};
};

TEST_F(TerrainTest, HeightsRaysAndThePictureAgreeOnAMovedTerrain)
{
    // Rough, so that a cell split the other way shows.
    Terrain& terrain = AddTerrain({}, {300, 30, 160}, 65, [&](float, float) { return Random(0, 1); });
    // Asks the collider once at its old place, so that it has to follow the move below.
    Physics::Raycast({}, Vector3::Up(), 1);
    terrain.Transform().SetPositionAndRotation({10, 5, 10}, Quaternion::Euler({20, 30, 0}));
    terrain.Transform().SetLocalScale({2, 2, 2});
    terrain.material->SetShader(Shader::Find("Test/Height"));
    // Allows no error, so that the picture shows the finest level.
    terrain.pixelError = 0;
    LookDown();
    const std::vector<Color32> picture = Picture();
    for (int i = 0; i < 500; ++i) {
        const auto x = static_cast<std::size_t>(Random(10, 310)), z = static_cast<std::size_t>(Random(10, 170));
        const Vector3 above{static_cast<float>(x) + 0.5f, 100, static_cast<float>(z) + 0.5f};
        // SampleHeight counts from the terrain's own height, which is 5. The rotation and the
        // scale set above must have no effect on it, on the collider or on the picture.
        const float height = terrain.SampleHeight(above) + 5;
        // One step of red stands for 40 / 255 = 0.16 of height, hence the tolerance of 0.2.
        ASSERT_NEAR(picture[z * 320 + x].r * 40 / 255.f, height, 0.2f);
        const auto down = Physics::Raycast(above, -Vector3::Up(), 200);
        ASSERT_TRUE(down);
        ASSERT_NEAR(down->point.y, height, 0.01f);

        // A slanted ray stops at the first surface on its way.
        const Ray ray{{Random(10, 310), 40, Random(10, 170)}, {}};
        // Aims one unit below the surface, so that the ray surely crosses the ground. It starts at
        // 40, above the highest possible point of 35.
        const Vector3 way = (down->point - Vector3::Up() - ray.origin).Normalized();
        const auto hit = Physics::Raycast(ray.origin, way, 1000);
        ASSERT_TRUE(hit);
        ASSERT_NEAR(hit->point.y, terrain.SampleHeight(hit->point) + 5, 0.02f);
        // Walks along the ray up to the hit: if the ground rose above it earlier, the collider
        // would have missed that surface. The 0.02 below 5 is for rounding.
        for (float along = 0; along < hit->distance - 0.1f; along += 0.5f)
            ASSERT_GT(ray.origin.y + way.y * along, terrain.SampleHeight(ray.origin + way * along) + 4.98f);
    }
    // Places beyond the terrain get the height of the nearest edge, here x 10, even when they are
    // extremely far away.
    EXPECT_FLOAT_EQ(terrain.SampleHeight({-1e30f, 0, 50}), terrain.SampleHeight({10, 0, 50}));
    EXPECT_NEAR(terrain.SampleHeight({1e30f, 0, 1e30f}), terrain.Data()->Heights().back() * 30, 1e-4f);
    EXPECT_TRUE(std::isfinite(terrain.SampleHeight({NAN, 0, NAN})));
    // Rays from below pass through the ground.
    EXPECT_FALSE(Physics::Raycast({100, -10, 100}, Vector3::Up(), 200));
}

TEST_F(TerrainTest, BallsStopOnASlopeAndBodiesOnTheGround)
{
    // The height is max(x - 32, 8): flat at 8 up to x 40, then rising by one per unit, and 3
    // higher in the world. The rotation below has no effect.
    Terrain& terrain =
        AddTerrain({0, 3, 0}, {64, 32, 64}, 65, [](float x, float) { return std::max(x - 32, 8.f) / 32; });
    terrain.Transform().SetEulerAngles({0, 0, 40});
    const auto hit = Physics::SphereCast({50, 50, 30}, 2, -Vector3::Up(), 100);
    ASSERT_TRUE(hit);
    // At x 50 the slope is at 3 + 18 = 21. On 45 degrees the centre of a ball with radius 2 is 2 *
    // sqrt(2) straight above the surface when they touch.
    EXPECT_NEAR(50 - hit->distance, 3 + 18 + 2 * std::sqrt(2.f), 1e-3f);
    EXPECT_LT(Distance(hit->normal, Vector3{-1, 1, 0}.Normalized()), 1e-3f);
    EXPECT_LT(Distance(terrain.Data()->GetInterpolatedNormal(0.8f, 0.3f), hit->normal), 1e-3f);

    GameObject& crate = GameObject::Create("crate");
    crate.SetPosition({20, 13, 20});
    crate.Add<BoxCollider>();
    crate.Add<Rigidbody>();
    for (int step = 0; step < 100; ++step)
        Physics::Simulate(0.02f);
    // The flat part lies at 3 + 8 = 11, and half the crate adds 0.5.
    EXPECT_NEAR(crate.Position().y, 11.5f, 0.1f);
}

TEST_F(TerrainTest, NoSkyShinesThroughBetweenPatchesOrNeighbors)
{
    // Smooth and rough squares in turn put very different levels side by side.
    const auto hills = [](float x, float z) {
        // Above 0 only where both sines have the same sign; there the fine waves of the next line
        // appear. The sum stays between 0.1 and 0.9, inside the range of heights.
        const float rough = std::max(std::sin(x * 0.05f + 1) * std::sin(z * 0.045f), 0.f);
        return 0.5f + 0.3f * std::sin(x * 0.03f) * std::cos(z * 0.04f) + 0.1f * rough * std::sin(x * 0.9f + z * 0.7f);
    };
    Terrain& left = AddTerrain({-256, 0, 0}, {256, 30, 256}, 257, hills);
    Terrain& right = AddTerrain({0, 0, 0}, {256, 30, 256}, 257, hills);
    camera->orthographic = false;
    camera->fieldOfView = 40;
    // Seen from around `seam`, a point of the common edge.
    const auto holes = [&](Terrain& first, Terrain& second, Vector2 seam) {
        // The same seed gives the same views in each count, so that only the neighbors make the
        // difference.
        m_random.seed(3);
        std::ptrdiff_t count = 0;
        for (float error : {0.2f, 1.f, 3.f, 5.f, 10.f, 20.f, 200.f}) {
            for (int view = 0; view < 4; ++view) {
                first.pixelError = error;
                // In even views the second terrain keeps 5, so the two sides of the seam work with
                // different errors.
                second.pixelError = view % 2 ? error : 5;
                const Quaternion look = Quaternion::Euler({60, Random(0, 360), 0});
                const Vector3 eye{seam.x + Random(-18, 18), 70, seam.y + Random(-18, 18)};
                camera->Transform().SetPositionAndRotation(eye, look);
                count += std::ranges::count(Picture(), black);
            }
        }
        return count;
    };
    // Shows that these views do find gaps; without it the 0 further down would prove little.
    EXPECT_GT(holes(left, right, {0, 128}), 20);
    left.rightNeighbor = &right;
    right.leftNeighbor = &left;
    EXPECT_EQ(holes(left, right, {0, 128}), 0);

    // Along z, and with half as many heights.
    Terrain& ahead = AddTerrain({0, 0, 256}, {256, 30, 256}, 129, hills);
    // The terrain ahead has a point every 2 units, the right one every unit, so their edges do not
    // meet until both are told of each other.
    EXPECT_GT(holes(right, ahead, {128, 256}), 20);
    right.topNeighbor = &ahead;
    ahead.bottomNeighbor = &right;
    EXPECT_EQ(holes(right, ahead, {128, 256}), 0);
}

TEST_F(TerrainTest, WrittenHeightsShowAndCoarseLevelsLoseThem)
{
    Terrain& terrain = AddTerrain({}, {256, 40, 256}, 129, [](float, float) { return 0.f; });
    terrain.material->SetShader(Shader::Find("Test/Height"));
    LookDown();
    EXPECT_EQ(PixelAt(102, 42), green);
    // A ray of 90 from height 100 ends at 10 and misses the flat ground, but will meet the peak
    // written below.
    EXPECT_FALSE(Physics::Raycast({102, 100, 42}, -Vector3::Up(), 90));

    // Points are 256 / 128 = 2 apart, so point (51, 21) lies at x 102, z 42. This is one row of
    // two heights; 7 is limited to 1, which makes the peak 40 high.
    terrain.Data()->SetHeights(51, 21, {1, 2, {7, 0.5f}});
    EXPECT_EQ(terrain.Data()->GetHeights(50, 21, 3, 1).values, (std::vector{0.f, 1.f, 0.5f}));
    EXPECT_NEAR(Physics::Raycast({102, 100, 42}, -Vector3::Up(), 90).value().point.y, 40, 1e-3f);
    EXPECT_GT(PixelAt(102, 42).r, 100);
    // An error of 41 is more than the peak's 40, so a level without the peak may be drawn.
    terrain.pixelError = 41;
    EXPECT_EQ(PixelAt(102, 42), green);
    terrain.pixelError = 0;
    // Level 1 keeps every second point. Row 21 is odd, so the peak is lost even though no error is
    // allowed.
    terrain.maximumLod = 1;
    EXPECT_EQ(PixelAt(102, 42), green);
    terrain.drawHeightmap = false;
    EXPECT_EQ(PixelAt(102, 42), black);

    // The last column is 128, so two columns from there reach past the edge.
    EXPECT_THROW(terrain.Data()->GetHeights(128, 0, 2, 1), std::invalid_argument);
    EXPECT_THROW(terrain.Data()->SetHeights({0, 0, 0, 0}), std::invalid_argument);
    EXPECT_THROW(terrain.Data()->SetResolution(100), std::invalid_argument);
    EXPECT_THROW(terrain.Data()->SetSize({NAN, 1, 1}), std::invalid_argument);
    EXPECT_THROW(terrain.Data()->SetSize({1, 1, 0}), std::invalid_argument);
    // Destroys the component, not its object; the collider left on the object must then find no
    // ground.
    DestroyNow(&terrain);
    EXPECT_FALSE(Physics::Raycast({102, 100, 42}, -Vector3::Up(), 200));
    EXPECT_EQ(Terrain::Active(), nullptr);
}

TEST_F(TerrainTest, ProjectorsLightmapsAndReplacementShadersDrawOnIt)
{
    Terrain& terrain = AddTerrain({}, {320, 40, 180}, 129, [](float x, float) { return x / 320; });
    terrain.Object().SetLayer(8);
    LookDown();
    GameObject& object = GameObject::Create("projector");
    object.Transform().SetPositionAndRotation({160, 50, 90}, Quaternion::Euler({90, 0, 0}));
    auto& projector = object.Add<Projector>();
    projector.material = Make<Material>(Shader::Find("Test/RedBox"));
    projector.orthographicSize = 20;
    projector.farPlane = 60;
    // x 150 lies within 20 of the projector's centre at 160, and 130 does not. The box's red of
    // 102 is added to the terrain's green.
    EXPECT_EQ(PixelAt(150, 100), (Color32{102, 255, 0, 255}));
    EXPECT_EQ(PixelAt(130, 100), green);
    projector.ignoreLayers = 1 << 8;
    EXPECT_EQ(PixelAt(150, 100), green);

    auto light = Make<Texture2D>(1, 1);
    light->SetPixel(0, 0, {0.2f, 0.2f, 0.2f, 1});
    SceneSettings::Current().lightmaps = {{light, {}, {}}};
    terrain.material->SetShader(Shader::Find("Lit"));
    terrain.lightmap = 0;
    // The lightmap's 0.2 counts twice: 2 * 0.2 * 255 = 102, and the material's green lets only
    // that channel through.
    EXPECT_EQ(PixelAt(150, 100), (Color32{0, 102, 0, 255}));

    camera->target = Make<RenderTexture>(320, 180, 16);
    // Disabled, the camera draws only through the call of Render below.
    camera->SetEnabled(false);
    camera->Render(Shader::Find("Test/Height").Get(), "RenderType");
    auto pixel = Make<Texture2D>(1, 1);
    camera->target->Read(*pixel, 160, 90);
    // The height is x / 8, so about 20 at x 160, and the shader divides it by 40.
    EXPECT_NEAR(pixel->Pixel(0, 0).r, 0.5f, 0.01f);
}

}   // namespace
}   // namespace engine
