// Props in pictures with known pixels, and the older files of baked animations.

#include "colors.h"
#include "engine/device/screen.h"
#include "engine/maths/hash.h"
#include "engine/render/lod_group.h"
#include "engine/render/meshes/primitives.h"
#include "engine/render/output/display.h"
#include "world/render/crowds/baked_files.h"
#include "world/render/instancing/grass.h"
#include "world/render/instancing/normal_instancing.h"
#include "world_test.h"

namespace world {
namespace {

/// A picture of 320 x 180 on black, one unit a pixel, with the world's origin in its lower left corner.
class PropsTest : public WorldTest
{
protected:
    void SetUp() override
    {
        Scene::Clear();
        // Removes the manager with all the props that earlier tests left in it. The next
        // Instance() call provides a fresh one.
        DestroyNow(&NormalInstancingMgr::Instance()->Object());
        Screen::Resize(320, 180);
        eye = &GameObject::Create("camera");
        eye->SetTag("MainCamera");
        eye->SetPosition({160, 90, -100});
        auto& camera = eye->Add<Camera>();
        camera.orthographic = true;
        // Half of the 180 pixels of height. Together with the eye at (160, 90) it makes world
        // coordinates equal to pixel coordinates.
        camera.orthographicSize = 90;
        camera.clear = CameraClear::Color;
        camera.background = Color::Black();
    }

    static MeshRenderer& Cube(const char* name, Color32 color, GameObject* parent = nullptr)
    {
        auto& renderer = GameObject::Create(name, parent).Add<MeshRenderer>();
        renderer.SetSharedMesh(PrimitiveMesh(Primitive::Cube));
        renderer.SetSharedMaterial(Make<Material>(Shader::Find("Unlit")));
        renderer.SharedMaterial()->SetMainColor(ToColor(color));
        // Each cube has a material object of its own, but those of one colour share a name. They
        // are still expected to be drawn together.
        renderer.SharedMaterial()->SetName(testing::PrintToString(color));
        return renderer;
    }
    // Six pixels wide, so props 10 apart leave black between them. The position is set after the
    // component is added, so the manager has to pick up later moves.
    static GameObject& Prop(float x, Color32 color = red)
    {
        GameObject& object = Cube("rock", color).Object();
        object.Transform().SetLocalScale({6, 6, 6});
        object.Add<NormalInstancing>();
        object.SetPosition({x, 90, 0});
        return object;
    }
    /// The next frame's colours at x = 10, 20, ...
    static std::vector<Color32> Row(int count)
    {
        // Row(0) reads no pixel and just lets a frame pass, which the tests use before they look
        // at the result of a change.
        Frame::Run(0.1);
        std::vector<Color32> colors;
        for (int i = 1; i <= count; ++i)
            colors.push_back(Display::Pixel(10 * i, 90));
        return colors;
    }

    GameObject* eye = nullptr;
};

// The same scene is drawn three ways, by the renderers, by instancing and by the manager without
// instancing, and must match pixel for pixel.
TEST_F(PropsTest, LookAsTheirRenderersDo)
{
    std::vector<GameObject*> props;
    for (int i = 0; i < 20; ++i) {
        MeshRenderer& cube = Cube("rock", i % 2 ? red : green);
        cube.SharedMaterial()->SetShader(Shader::Find("Lit"));
        cube.Transform().SetPositionAndRotation({15.0f * i, 8.0f * i, 0}, Quaternion::Euler(10.0f * i, 25.0f * i, 0));
        // Each third cube is mirrored by its negative x scale. That reverses its triangles, so
        // faces culled on the wrong side or false normals would change the lit picture.
        cube.Transform().SetLocalScale({i % 3 ? 9.0f : -9.0f, 14, 5});
        props.push_back(&cube.Object());
    }
    auto picture = [] {
        Frame::Run(0.1);
        auto texture = Make<Texture2D>(320, 180);
        Display::Read(*texture);
        return texture->Pixels();
    };
    const std::vector<Color32> before = picture();
    // At least 1000 pixels must be lit, or else three empty pictures would pass as equal.
    ASSERT_LT(std::ranges::count(before, black), 320 * 180 - 1000);
    for (GameObject* prop : props)
        prop->Add<NormalInstancing>();
    // Adding the component turns the renderer off, so that a prop isn't drawn twice.
    EXPECT_FALSE(props[0]->Get<MeshRenderer>()->IsEnabled());
    EXPECT_TRUE(picture() == before);
    NormalInstancingMgr::Instance()->SetUseInstancing(false);
    EXPECT_TRUE(picture() == before);
    // One draw for each prop now that instancing is off.
    EXPECT_EQ(DrawQueue::Count(), 20u);
}

TEST_F(PropsTest, APackageHolds300AndFurtherOnesKeepTheirMaterials)
{
    Prop(10);
    for (int i = 0; i < 300; ++i)
        Prop(20, green);
    Frame::Run(0.1);
    // One draw for the red prop and one for the 300 green ones, which just fill a package. The
    // green one after that needs a third draw.
    EXPECT_EQ(DrawQueue::Count(), 2u);
    Prop(30, green);
    EXPECT_EQ(Row(3), (std::vector{red, green, green}));
    EXPECT_EQ(DrawQueue::Count(), 3u);

    // With these the red props number 5002, enough for 17 packages of 300. Only the two in view
    // are drawn, and they fit in one.
    for (int i = 0; i < 5000; ++i)
        Prop(-100);
    Prop(40);
    Frame::Run(0.1);
    EXPECT_EQ(Row(4), (std::vector{red, green, green, red}));
    EXPECT_EQ(DrawQueue::Count(), 3u) << "those out of view are left out";
}

TEST_F(PropsTest, DestroyingDisablingAndTurningAwayTouchNoOther)
{
    // Registered in an order in which visible and hidden props alternate, so that removing one
    // would show up if it shifted the place of another.
    GameObject &outside = Prop(-100), &first = Prop(10), &late = Prop(-100), &third = Prop(30);
    Row(0);
    DestroyNow(&outside);
    EXPECT_EQ(Row(3), (std::vector{red, black, red}));
    first.SetActive(false);
    late.SetPosition({20, 90, 0});
    Row(0);
    EXPECT_EQ(Row(3), (std::vector{black, red, red}));

    // Turned away, the camera sees no prop. One comes back and another is destroyed in the
    // meantime, and both changes must show when it turns around again.
    eye->Transform().SetEulerAngles({0, 180, 0});
    Row(0);
    first.SetActive(true);
    Row(0);
    EXPECT_EQ(DrawQueue::Count(), 0u);
    DestroyNow(&third);
    eye->Transform().SetEulerAngles({});
    Row(0);
    EXPECT_EQ(Row(3), (std::vector{red, red, black}));

    // Props that were registered before are no longer drawn, and their own renderers are off, so
    // only the new one appears.
    NormalInstancingMgr::Instance()->Clear();
    Prop(30, green);
    EXPECT_EQ(Row(3), (std::vector{black, black, green}));
    // The manager can go while props still exist. The next prop gets a new manager, which knows
    // nothing of the green one.
    DestroyNow(&NormalInstancingMgr::Instance()->Object());
    Prop(20, blue);
    EXPECT_EQ(Row(3), (std::vector{black, blue, black}));
}

TEST_F(PropsTest, TheLevelFollowsTheDistanceTwiceASecond)
{
    GameObject& house = GameObject::Create("house");
    house.Transform().SetLocalScale({4, 4, 4});
    MeshRenderer &fine = Cube("fine", red, &house), &coarse = Cube("coarse", green, &house);
    MeshRenderer& broken = Cube("broken", white, &house);
    // A renderer without a material is passed over, and the one after it in the same level is
    // still drawn.
    broken.SetSharedMaterial(nullptr);
    // Squares of 50 and 500 are the limits, and each already belongs to the coarser level: 49 is
    // red, 50 green, 499.4 green and 500 blue.
    house.Add<LodGroup>().SetLevels({{0.5f, {&fine}}, {0.2f, {&broken, &coarse}}, {0, {&Cube("far", blue, &house)}}});
    house.Add<NormalInstancing>();

    // The squares of the distances: 49, 50, 499.4, 500.
    const std::pair<Vector3, Color32> cases[] = {
        {{0, 0, 7}, red}, {{1, 0, 7}, green}, {{0, 0, 22.348f}, green}, {{0, 10, 20}, blue}};
    for (const auto& [way, color] : cases) {
        house.SetPosition(eye->Position() + way);
        const int before = house.Get<NormalInstancing>()->lodLevel;
        Frame::Run(0.25);
        Frame::Run(0.25);
        // Two frames make exactly 0.5 seconds, which isn't enough yet; the third passes it. The
        // clock then starts from 0 again: with 0.25 carried over, the next case would change its
        // level a frame too early.
        EXPECT_EQ(house.Get<NormalInstancing>()->lodLevel, before);
        Frame::Run(0.25);
        EXPECT_EQ(Display::Pixel(160 + int(way.x), 90 + int(way.y)), color);
    }
}

TEST_F(PropsTest, GrassBendsAwayFromTheObstacle)
{
    auto& grass = GameObject::Create("grass").Add<GrassInstancing>();
    grass.mesh = PrimitiveMesh(Primitive::Cube);
    grass.material = Make<Material>(Shader::Find("Foliage"));
    grass.material->instancing = grass.initialized = true;
    grass.material->SetFloat("_Yield", 16);
    // Blades 4 wide and 40 high around y = 85 reach from 65 to 105, so the row of pixels at 90
    // cuts through them.
    for (float x : {10.0f, 30.0f, 50.0f})
        grass.matrix4X4s.push_back(Matrix::TRS({x, 85, 0}, Quaternion::Identity(), {4, 40, 4}));
    // Only the first two of the three matrices are drawn, which is why nothing appears at x = 50.
    grass.count = 2;
    auto isGrass = [&] {
        std::string found;
        for (Color32 color : Row(5))
            found += color == black ? '.' : 'x';
        return found;
    };
    EXPECT_EQ(isGrass(), "x.x..");
    // Stands just left of the first blade, which therefore leans to the right, from the pixel at
    // 10 to the one at 20. The blade at 30 is out of its reach.
    Shader::Globals().SetVector("_Obstacle", {9.8f, 85, 0, 1});
    EXPECT_EQ(isGrass(), ".xx..");
    Shader::Globals().SetVector("_Obstacle", {});
    // A count larger than the number of matrices draws nothing at all.
    grass.count = 4;
    EXPECT_EQ(isGrass(), ".....");
}

class BakedFilesTest : public WorldTest
{
protected:
    // Copies each value as it lies in memory, so the type of an argument decides the layout: true
    // takes one byte, 2 and 0.5f take four.
    template <class... T>
    void Put(const T&... values)
    {
        (bytes.append(reinterpret_cast<const char*>(&values), sizeof(values)), ...);
    }
    // The length is a single byte, which is enough for the short texts used here.
    void PutText(const std::string& text) { bytes += static_cast<char>(text.size()) + text; }

    std::string bytes;
};

TEST_F(BakedFilesTest, AreReadWholeAndRefusedWhenCutOff)
{
    Put(2);
    PutText("walk");
    // The true stands for root motion, so a velocity and an angular velocity follow for each of
    // the two frames, in turn: that is why velocity 1 is (7, 8, 9). The last number announces one
    // event.
    Put(5, 0, 2, 10, true, 2, Vector3{1, 2, 3}, Vector3{4, 5, 6}, Vector3{7, 8, 9}, Vector3{0, 90, 0}, 1);
    PutText("Step");
    Put(0.5f, 3);
    PutText("left");
    Put(0.25f);
    PutText("dust");
    PutText("idle");
    // Without root motion no velocities follow the flag, and the final 0 means no events.
    Put(0, 0, 5, 10, false, 4, 0);
    Put(true, 1);
    PutText("hand");
    Put(Matrix::TRS({1, 2, 3}, Quaternion::Identity(), Vector3::One()));
    // Sixteen half floats make the 32 bytes announced before them, one matrix in four texels.
    // 0x3c00 is 1, 0xc100 is -2.5 and 0x0001 the smallest half float, 2^-24.
    Put(1, 4, 1, 4, 1, 32, std::array<std::uint16_t, 16>{0x3c00, 0, 0, 0xc100, 0, 0x0001});

    // One reader serves all three calls, each of which goes on where the one before stopped, so
    // they must keep the order of the file.
    ByteReader in(bytes);
    const std::vector<AnimationInfo> list = ReadAnimationInfo(in);
    ASSERT_EQ(list.size(), 2u);
    // The list is ordered by the hashes of the names and not as in the file, so the place of walk
    // has to be worked out.
    const AnimationInfo& walk = list[HashText("walk") < HashText("idle") ? 0 : 1];
    EXPECT_EQ(std::tuple(walk.animationName, walk.animationIndex, walk.wrapMode),
              std::tuple("walk", 5, WrapMode::Loop));
    EXPECT_EQ(walk.velocity.at(1), (Vector3{7, 8, 9}));
    const BakedAnimationEvent& step = walk.eventList.at(0);
    EXPECT_EQ(std::tuple(step.intParameter, step.time, step.objectParameter), std::tuple(3, 0.25f, "dust"));
    EXPECT_EQ(ReadExtraBoneInfo(in).extraBindPose.at(0).Position(), (Vector3{1, 2, 3}));
    const Matrix bone = ReadTexture(in).BoneMatrix(0, 0, 0);
    EXPECT_EQ(std::tuple(bone(0, 0), bone(0, 3), bone(1, 1)), std::tuple(1.0f, -2.5f, 0x1p-24f));

    auto readAll = [](std::string_view file) {
        ByteReader in(file);
        ReadAnimationInfo(in);
        ReadExtraBoneInfo(in);
        ReadTexture(in);
    };
    // A cut at any byte has to be noticed, which also means that the readers need the file to its
    // very end.
    for (std::size_t length = 0; length < bytes.size(); ++length)
        EXPECT_THROW(readAll(bytes.substr(0, length)), std::runtime_error) << length;
    // Announces 0x7fffffff animations. The reader must find that the bytes don't suffice: an
    // attempt to make room for so many could fail with another type of exception.
    EXPECT_THROW(readAll("\xff\xff\xff\x7f" + bytes), std::runtime_error);
}

}   // namespace
}   // namespace world
