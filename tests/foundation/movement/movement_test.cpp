/*
 * Checks the helpers that turn directions, speeds and times into small numbers, and those that
 * decide where a unit may go and what it touches. ECUtility asks static neighbours for floors,
 * colliders and navigation, so the tests put small fakes there through InPlace, which takes them
 * out again at the end of the scope. The fakes have simple shapes, so that the expected positions
 * can be worked out by hand. Tolerant comparison, regions and curves are tested without them.
 */
#include "foundation/maths/curves.h"
#include "foundation/maths/vector_extension.h"
#include "foundation/movement/ec_utility.h"
#include "foundation/movement/region_list.h"
#include "foundation/movement/x_physics_config.h"
#include "foundation/scene_fixture.h"

#include <array>
#include <limits>

namespace foundation {
namespace {

constexpr float notANumber = std::numeric_limits<float>::quiet_NaN();

/// Puts a neighbour in place for as long as a test runs.
template <class T, void (*Set)(const T*)>
struct InPlace
{
    // The neighbour is kept by address, so it has to outlive this object and is declared before
    // it. The end sets none rather than the one before: of two nested ones the inner takes the
    // outer's away as well.
    explicit InPlace(const T& neighbour) { Set(&neighbour); }
    ~InPlace() { Set(nullptr); }
};
using WithFloors = InPlace<FloorMap, ECUtility::SetFloorMap>;
using WithColliders = InPlace<GroundColliders, ECUtility::SetGroundColliders>;
using WithNavigation = InPlace<Navigation, ECUtility::SetNavigation>;

TEST(MoveCodes, DirectionsAndSpeedsBecomeSmallNumbers)
{
    // A full turn is 65536 steps in dirH2 and 256 in dirH, from x towards z. The first is signed,
    // and a z of -0.0 makes the half turn -32768 instead of 32768. The second is brought into 0 to
    // 255, so -32 becomes 224.
    struct
    {
        float x, z;
        int dirH2;
        int dirH;
    } directions[] = {{1, 0, 0, 0},         {0, 1, 16384, 64},        {1, 1, 8192, 32},         {-1, 0, 32768, 128},
                      {0, -1, -16384, 192}, {-1, -0.0f, -32768, 128}, {1, -1, -8192, 256 - 32}, {0, 0, 0, 192}};
    for (auto [x, z, dirH2, dirH] : directions) {
        EXPECT_EQ(ECUtility::CompressDirH2(x, z), dirH2) << x << ", " << z;
        EXPECT_EQ(ECUtility::CompressDirH(x, z), dirH) << x << ", " << z;
    }
    const Vector3 diagonal = Vector3(1, 0, -1).Normalized();
    EXPECT_LT(Distance(ECUtility::DecompressDirH2(-8192), diagonal), 1e-5f);
    EXPECT_LT(Distance(ECUtility::DecompressDirH(256 - 32), diagonal), 1e-5f);
    // A quarter turn on the ground and a third of the way from straight up to straight down.
    EXPECT_LT(Distance(ECUtility::DecompressDir(16384, 65536 / 6), {0, 0.5f, 0.8660254f}), 1e-4f);

    // The results fit multiplying by 256, adding a half and cutting towards zero: -1 gives -255.5
    // and so -255, which comes back as -255 / 256. 128 gives 32768, one more than a signed 16-bit
    // number holds, and turns negative.
    for (auto [value, code] : {std::pair{1.0f, 256}, {-1.0f, -255}, {0.001f, 0}, {3.5f, 896}, {128.0f, -32768}})
        EXPECT_EQ(ECUtility::FLOATTOFIX8(value), code) << value;
    EXPECT_EQ(ECUtility::FIX8TOFLOAT(-255), -0.99609375f);
}

TEST(Angles, YawIsMeasuredFromForwardToTheRight)
{
    struct
    {
        Vector3 direction;
        float yaw;
    } cases[] = {{{1, 0, 0}, 90}, {{-1, 0, 0}, -90}, {{0, 0, -1}, -180}, {{0, 0, 2}, 0}, {{1, 0, 1}, 45}};
    for (const auto& [direction, yaw] : cases) {
        EXPECT_NEAR(ECUtility::AngleToFloat(direction), yaw, 1e-3f);
        EXPECT_LT(Distance(ECUtility::FloatToAngle(yaw), direction.Normalized()), 1e-5f);
    }
    EXPECT_TRUE(ECUtility::Clockwise(Vector3(0, 0, 1), Vector3(1, 0, 0)));
    EXPECT_FALSE(ECUtility::Clockwise(Vector2(1, 0), Vector2(0, 1)));
    // Heights are left out and the rest is brought to length 1. When one point lies straight above
    // the other no direction is left, and the third argument is the answer.
    EXPECT_EQ(ECUtility::DirH({1, 5, 1}, {1, 0, 4}), Vector3(0, 0, 1));
    EXPECT_EQ(ECUtility::DirH({1, 5, 1}, {1, 0, 1}, {1, 0, 0}), Vector3(1, 0, 0));
    EXPECT_EQ(ECUtility::GetBeHitFxScaleRateByAABB({1, 1, 1}), 1);
    EXPECT_EQ(ECUtility::GetBeHitFxScaleRateByAABB({300, 300, 300}), 5);
    EXPECT_EQ(ECUtility::GetBeHitFxScaleRateByAABB({36, 36, 36}), 3);
}

/// Three columns and rows that begin at world (10, 20), 2 apart along x and 4 along z.
struct TestFloor final : Floor
{
    explicit TestFloor(std::array<float, 9> heights) : heights(heights)
    {
        initPos = {10, 20};
        gridSize = {2, 4};
        widthLength = heightLength = 3;
    }
    float GetContentAt(int index) const override { return index >= 0 && index < 9 ? heights[index] : 0; }
    std::array<float, 9> heights;
};

struct TestMap final : FloorMap
{
    explicit TestMap(std::vector<TestFloor> floors) : floors(std::move(floors))
    {
        // The base list points into the member, not into the parameter, which has been moved from.
        // The pointers hold as long as the vector doesn't change.
        for (const TestFloor& floor : this->floors)
            push_back(&floor);
    }
    std::vector<TestFloor> floors;
};

TEST(FloorHeight, IsBlendedBetweenTheSamplesAndGoesOnAtTheBorder)
{
    EXPECT_EQ(ECUtility::GetNavMeshHeightInQ7({12, 0, 24}), 0) << "no map";
    const TestMap empty({});
    WithFloors none(empty);
    EXPECT_EQ(ECUtility::GetNavMeshHeightInQ7({12, 0, 24}), 0) << "a map without floors";

    // Height 10 a column and 1 a row.
    const TestMap slope({TestFloor({0, 1, 2, 10, 11, 12, 20, 21, 22})});
    WithFloors floors(slope);
    // With (x - 10) / 2 as column and (z - 20) / 4 as row, (11, 26) is column 0.5 and row 1.5, so
    // 5 + 1.5 = 6.5. Past the last sample the height stays: (14, 30) is row 2.5 and still gets 22.
    // Before the first it goes on falling: x 9 is column -0.5 and gives -5. At column or row -1
    // and 3 the answer is 0.
    struct
    {
        float x, z;
        float height;
    } cases[] = {
        {10, 20, 0},         {12, 24, 11},    {11, 26, 6.5f},    // on samples and between them
        {13, 28, 17},        {14, 30, 22},    {15.9f, 20, 20},   // past the last row, past both, past the last column
        {9, 20, -5},         {10, 18, -0.5f},                    // less than a cell before the first: the slope goes on
        {8, 20, 0},          {16, 20, 0},     {10, 16, 0},     {10, 32, 0},   // outside
        {notANumber, 20, 0}, {1e30f, 20, 0},
    };
    for (auto [x, z, height] : cases)
        EXPECT_NEAR(ECUtility::GetNavMeshHeightInQ7({x, 99, z}), height, 1e-4f) << x << ", " << z;
}

/// A bridge 5 above a terrain of the given height, and a raft at 1 on layer 3.
struct Bridge final : GroundColliders
{
    std::optional<float> TerrainBelow(const Vector3& from, float reach) const override
    {
        const float height = from.y >= 5 ? 5 : ground;
        return from.y - height <= reach ? std::optional(height) : std::nullopt;
    }
    std::optional<float> SupportBelow(const Vector3& from, float radius, float reach, int layerMask) const override
    {
        // Mask 8 is the bit of layer 3, 1 << 3. The sphere gets down to its centre less radius and
        // reach, and finds the raft if that is at 1 or below.
        return layerMask == 8 && from.y - radius - reach <= 1 ? std::optional(1.0f) : std::nullopt;
    }
    float ground = 0.5f;
};

TEST(FloorHeight, OfTwoFloorsTheTerrainDecides)
{
    const TestFloor ground({0, 0, 0, 0, 0, 0, 0, 0, 0});
    const TestFloor bridge({0, 0, 0, 5, 5, 5, 5, 5, 5});   // begins at x 12
    const TestMap two({ground, bridge});
    WithFloors floors(two);
    Bridge colliders;
    WithColliders terrain(colliders);
    // At x 13 the floors are at 0 and 5, so the terrain decides, searched from 4 above the point.
    // From y 4 that meets the bridge; from y 0 it starts below it, and the answer is the terrain's
    // 0.5, not the floor's 0. At x 10 the floors agree and the terrain isn't used.
    EXPECT_EQ(ECUtility::GetNavMeshHeightInQ7({13, 4, 20}), 5);
    EXPECT_EQ(ECUtility::GetNavMeshHeightInQ7({13, 0, 20}), 0.5f) << "below the bridge";
    EXPECT_EQ(ECUtility::GetNavMeshHeightInQ7({13, 0, 20}, true), 5);
    EXPECT_EQ(ECUtility::GetNavMeshHeightInQ7({10, 0, 20}), 0) << "both floors are the same there";

    const TestMap three({ground, ground, bridge});
    WithFloors more(three);
    EXPECT_EQ(ECUtility::GetNavMeshHeightInQ7({13, 0, 20}), 5);
}

TEST(TerrainHeight, IsThatOfTheFirstColliderBelow)
{
    EXPECT_EQ(ECUtility::GetNavMeshHeight({0, 10, 0}), 0) << "no colliders";
    Bridge colliders;
    WithColliders terrain(colliders);
    // The search begins 4 above the point: 1 + 4 reaches the bridge at 5, while 0.9 + 4 stays
    // below it.
    EXPECT_EQ(ECUtility::GetNavMeshHeight({0, 1, 0}), 5);
    EXPECT_EQ(ECUtility::GetNavMeshHeight({0, 0.9f, 0}), 0.5f);
    EXPECT_EQ(ECUtility::GetTerrainHeight({0, 0.9f, 0}, 0, 20), 5);
    EXPECT_EQ(ECUtility::GetNavMeshHeight({0, 402, 0}), 0) << "out of reach";
    // The ground lies at -3 now, but a height below zero comes back as 0.
    colliders.ground = -3;
    EXPECT_EQ(ECUtility::GetNavMeshHeight({0, 0, 0}), 0);

    EXPECT_EQ(ECUtility::GetSupportPlaneHeight({0, 60, 0}), 0) << "no layers yet";
    // The mask is static and goes back to 0 at the end, or later tests would find layer 3 too.
    ECUtility::SupportPlaneRaycastMask = 8;
    EXPECT_EQ(ECUtility::GetSupportPlaneHeight({0, 60, 0}), 1);
    EXPECT_EQ(ECUtility::GetSupportPlaneHeight({0, 60, 0}, 0.5f), 1);
    ECUtility::SupportPlaneRaycastMask = 0;
}

/// Walkable up to a wall across x, and nowhere on low ground.
struct Yard final : Navigation
{
    bool is_valid_point(float x, float y, float) const override { return x <= wall && y >= lowest; }
    // The hit point lies where x reaches the wall: from 2.5 to 3.3 that is 0.5 / 0.8 = 0.625 of
    // the way. A free ray ends at its target and leaves normal as the caller had it.
    void raynormaltest(const Vector3& start, const Vector3& end, Vector3& pos, Vector3& normal) const override
    {
        pos = end;
        if (end.x > wall && stopsRays) {
            pos = start + (end - start) * ((wall - start.x) / (end.x - start.x));
            normal = {-1, 0, 0};
        }
    }
    float wall = 3;
    float lowest = -1;
    bool stopsRays = true;
};

struct Unit final : GroundedEntity
{
    bool IsCharging() const override { return charges; }
    bool charges = false;
};

class GroundingTest : public testing::Test
{
protected:
    GroundingTest() { Log::Received().Add(this, &GroundingTest::Hear); }
    ~GroundingTest() override { Log::Received().Remove(this, &GroundingTest::Hear); }
    void Hear(const std::string& text, const std::string&, LogKind) { heard += text; }

    Yard yard;
    Unit unit;
    std::string heard;

private:
    // Declared after yard, so yard exists before its address is handed over and is destroyed after
    // it has been taken back.
    WithNavigation m_navigation{yard};
};

TEST_F(GroundingTest, AMoveEndsAtWallsAndNearTheFloor)
{
    // Without a floor map the floor is at 0, so a fall to -3 ends there, and a jump from it is cut
    // at 12. At a wall a plain move stops at the hit point, while sliding keeps the way along z
    // and stands 0.05 off in x. A long move ends with the step that meets the wall: sliding, the
    // sixth step adds 0.8 to z 4, and the rest up to 8 is dropped.
    struct
    {
        const char* what;
        Vector3 from, to, reached;
        bool corrected;
        Vector3 reachedSliding;
    } cases[] = {
        {"a free step", {0, 0, 0}, {1, 0, 0}, {1, 0, 0}, false, {1, 0, 0}},
        {"a fall through the floor", {0, 0, 0}, {0.5f, -3, 0}, {0.5f, 0, 0}, false, {0.5f, 0, 0}},
        {"a jump", {0, 0, 0}, {0, 11, 0}, {0, 11, 0}, false, {0, 11, 0}},
        {"a jump too high", {0, 0, 0}, {0, 20, 0}, {0, 12, 0}, false, {0, 12, 0}},
        // Five of the eight tenths of the way to x 3.3 lead to the wall; then 0.05 off it.
        {"a wall", {2.5f, 2, 0}, {3.3f, 2, 0.4f}, {3, 2, 0.25f}, true, {2.95f, 2, 0.4f}},
        {"a wall ahead", {2.5f, 0, 0}, {3.5f, 0, 0}, {3, 0, 0}, true, {2.95f, 0, 0}},
        {"a long free way", {-50, 0, 7}, {2, 0, 7}, {2, 0, 7}, false, {2, 0, 7}},
        // Steps of (0.6, 0, 0.8): the fifth, from (2.4, 0, 3.2) to (3, 0, 4), just reaches the wall, the next leaves.
        {"a long way into the wall", {0, 0, 0}, {6, 0, 8}, {3, 0, 4}, true, {2.95f, 0, 4.8f}},
    };
    for (const auto& c : cases) {
        CorrectedPosition got = ECUtility::ApplyToCorrectPosition(&unit, c.from, c.to);
        EXPECT_LT(Distance(got.position, c.reached), 1e-4f) << c.what << ": " << ToText(got.position);
        EXPECT_EQ(got.beCorrected, c.corrected) << c.what;
        got = ECUtility::ApplyToCorrectPosition(&unit, c.from, c.to, true);
        EXPECT_LT(Distance(got.position, c.reachedSliding), 1e-4f) << c.what << ", sliding: " << ToText(got.position);
    }

    yard.stopsRays = false;
    // Only x and z fall back to the start; the height is that of the target, 2.
    EXPECT_EQ(ECUtility::ApplyToCorrectPosition(&unit, {2.5f, 0, 1}, {3.5f, 2, 1}).position, Vector3(2.5f, 2, 1))
        << "where not even the ray's end is walkable, it stays";
    EXPECT_EQ(heard, "");
}

TEST_F(GroundingTest, AMoveFollowsTheFloorAndEndsAtAPit)
{
    // Up from 0 at x 10 to 4 at x 12, then down to -6 at x 14: low ground begins at x 13.
    const TestMap map({TestFloor({0, 0, 0, 4, 4, 4, -6, -6, -6})});
    WithFloors floors(map);
    yard.wall = 13;
    auto reached = [&](const Vector3& from, const Vector3& to) {
        return ECUtility::ApplyToCorrectPosition(&unit, from, to).position;
    };
    // The floor climbs 2 for each unit of x up to 12, then falls 5 for each. At 10.5 it is at 1
    // and lifts the unit; at 12.4 it is at 2, and the unit stays at 4. The last move passes x 12,
    // where the floor is at 4, yet ends at 0: the lift of one step isn't carried into the next.
    EXPECT_LT(Distance(reached({10, 0, 20}, {10.5f, 0, 20}), {10.5f, 1, 20}), 1e-4f);
    EXPECT_LT(Distance(reached({12, 4, 20}, {12.4f, 4, 20}), {12.4f, 4, 20}), 1e-4f) << "it doesn't fall by itself";
    EXPECT_LT(Distance(reached({12.6f, 1, 20}, {13.4f, 1, 20}), {13, 1, 20}), 1e-4f);
    EXPECT_LT(Distance(reached({10, 0, 20}, {14, 0, 20}), {13, 0, 20}), 1e-4f) << "three steps, and the pit";
}

TEST_F(GroundingTest, BossesHaveALimitOfTheirOwn)
{
    using foundation::XPhysicsConfig;
    // For a boss the limit becomes 12 * 1.5 = 18. The rate is static and is set to 1 at the end
    // for the tests that follow.
    XPhysicsConfig::boss_max_height_rate = 1.5f;
    EXPECT_EQ(ECUtility::ApplyToCorrectPosition(&unit, {}, {0, 20, 0}).position.y, 12);
    unit.IsBoss = true;
    EXPECT_EQ(ECUtility::ApplyToCorrectPosition(&unit, {}, {0, 20, 0}).position.y, 18);
    XPhysicsConfig::boss_max_height_rate = 1;
}

TEST_F(GroundingTest, WhatCantBeIsLogged)
{
    // The move gets 99 steps of length 1 far, from -300 to -201. The exchange empties heard, so
    // that the next check sees just the text of its own call.
    EXPECT_EQ(ECUtility::ApplyToCorrectPosition(&unit, {-300, 0, 0}, {-100, 0, 0}).position, Vector3(-201, 0, 0));
    EXPECT_EQ(std::exchange(heard, ""), "有单位尝试在一帧内移动超过 100 的距离，请检查逻辑！");
    EXPECT_EQ(ECUtility::ApplyToCorrectPosition(nullptr, {1, 5, 0}, {2, 0, 0}).position, Vector3(1, 5, 0));
    EXPECT_EQ(std::exchange(heard, ""), "On ApplyToCorrectPosition: 有一个单位不存在ECObjectComponent组件!");
    EXPECT_EQ(ECUtility::ToGround(nullptr, {1, 5, 0}).position, Vector3(1, 5, 0));
    EXPECT_EQ(heard, "On ToGround: 有一个单位不存在ECObjectComponent组件!");
}

TEST_F(GroundingTest, AnEntityIsPutOnTheFloor)
{
    const TestMap map({TestFloor({2, 2, 2, 2, 2, 2, 2, 2, 2})});
    WithFloors floors(map);
    yard.wall = 20;
    yard.lowest = 1;
    auto expect = [](CorrectedPosition got, const Vector3& position, bool corrected) {
        EXPECT_EQ(got.position, position) << ToText(got.position);
        EXPECT_EQ(got.beCorrected, corrected);
    };
    // x 0 is outside the map, where the floor counts as 0, below the lowest walkable 1; the last
    // argument turns that check off. Inside the map the floor is at 2, and the third argument is
    // added to it: 2 + 1 = 3.
    expect(ECUtility::ToGround(&unit, {0, 7, 0}), {0, 7, 0}, false);   // no floor there, and 0 is too low
    expect(ECUtility::ToGround(&unit, {0, 7, 0}, 0, false), {0, 0, 0}, true);
    expect(ECUtility::ToGround(&unit, {12, 7, 24}), {12, 2, 24}, true);
    expect(ECUtility::ToGround(&unit, {12, 7, 24}, 1), {12, 3, 24}, true);
    unit.charges = true;
    expect(ECUtility::ToGround(&unit, {12, 7, 24}), {12, 7, 24}, false);
}

/// Cells of a map: row z, column x, "#" is blocked. All around is free.
struct Bitmap final : Navigation
{
    explicit Bitmap(std::vector<std::string> rows) : rows(std::move(rows)) {}
    bool exp_GetPixel(float x, float z) const override
    {
        const int column = static_cast<int>(x), row = static_cast<int>(z);
        return row < 0 || row >= static_cast<int>(rows.size()) || column < 0 ||
               column >= static_cast<int>(rows[row].size()) || rows[row][column] != '#';
    }
    std::vector<std::string> rows;
};

TEST(Walkability, ALineIsFreeWhenItsCellsAndThoseBesideItAre)
{
    const Vector3 untouched{9, 9, 9};
    // Heights play no part. A line shorter than 1 is free without a look at the map and leaves
    // stop alone. Otherwise samples follow every 0.5, and stop is the last one that passed: with
    // column 2 blocked, 1 and 1.5 pass and 2 does not. If the first one fails, stop keeps its old
    // value. The last line is 2.12 long and its third sample is the final one: 0.4 + 3 * 0.35355 =
    // 1.46066.
    struct
    {
        const char* what;
        std::vector<std::string> map;
        Vector3 from, to;
        bool free;
        Vector3 stop;
    } cases[] = {
        {"free", {"....", "....", "...."}, {0.5f, 7, 1.5f}, {3.5f, 1, 1.5f}, true, {3, 0, 1.5f}},
        {"short", {"##"}, {0.5f, 0, 0.5f}, {1.4f, 9, 0.5f}, true, untouched},
        {"in the way", {"....", "..#.", "...."}, {0.5f, 0, 1.5f}, {3.5f, 0, 1.5f}, false, {1.5f, 0, 1.5f}},
        {"at once", {"....", ".#..", "...."}, {0.5f, 0, 1.5f}, {3.5f, 0, 1.5f}, false, untouched},
        {"beside it", {"....", "....", "..#."}, {0.5f, 0, 1.5f}, {3.5f, 0, 1.5f}, false, {1.5f, 0, 1.5f}},
        {"beside it, along z", {"...", "...", "#.."}, {1.5f, 0, 0.5f}, {1.5f, 0, 3.5f}, false, {1.5f, 0, 1.5f}},
        // Samples every half unit of the diagonal: (1.1, 1.1) is the first in another cell.
        {"past a corner", {".#.", "...", "..."}, {0.4f, 0, 0.4f}, {2.5f, 0, 2.5f}, false, {0.75355f, 0, 0.75355f}},
        {"past nothing", {"..#", "...", "#.."}, {0.4f, 0, 0.4f}, {1.9f, 0, 1.9f}, true, {1.46066f, 0, 1.46066f}},
    };
    for (const auto& c : cases) {
        const Bitmap bitmap(c.map);
        WithNavigation navigation(bitmap);
        Vector3 stop = untouched;
        EXPECT_EQ(ECUtility::CheckLinePointAvailable(c.from, c.to, stop), c.free) << c.what;
        EXPECT_LT(Distance(stop, c.stop), 1e-4f) << c.what << ": " << ToText(stop);
    }
}

TEST(Walkability, AnArcIsTestedOnItsShorterSide)
{
    // A quarter of a circle of radius 5 around (1, 1), from (6, 1) to (1, 6), passes (4.5, 4.5).
    auto isFree = [](std::vector<std::string> map, Vector3 end) {
        const Bitmap bitmap(std::move(map));
        WithNavigation navigation(bitmap);
        return ECUtility::CheckArcPointAvailable({6, 0, 1}, end, {1, 3, 1});
    };
    EXPECT_TRUE(isFree({"...", ".#.", "..#"}, {1, 0, 6})) << "the straight way would be blocked";
    // The longer way round has nothing in its way, so a false here shows that the quarter was
    // tested. With the end on the start's own ray the angle is 0, and no arc is left that could
    // meet the blocked cell.
    EXPECT_FALSE(isFree({"", "", "", "", "....#"}, {1, 0, 6}));
    EXPECT_TRUE(isFree({"", "", "", "", "....#"}, {9, 0, 1})) << "on the same ray from the axis";
}

class CollisionTest : public SceneFixture
{};

TEST_F(CollisionTest, ACircleTouchesCirclesAndTurnedRectangles)
{
    Transform& self = GameObject::Create("self").Transform();
    Transform& target = GameObject::Create("target").Transform();
    target.SetPosition({10, 5, 0});
    target.SetEulerAngles({0, 90, 0});
    target.SetLocalScale({2, 2, 2});
    const UnitShape circle{.radius = 1};
    // In the world 8 long along x and 2 wide along z.
    const UnitShape rectangle{.shapeType = ShapeType::Rect, .length = 4, .width = 1};
    // The circle's radius isn't scaled: 1 + 2 just covers the distance of 3 from x 7, but not
    // 3.01. The target's height of 5 is left out. For the rectangle the gap is measured in the
    // target's own scale: from x 5 it is 1 to the edge at x 6, halved to 0.5, which lies between
    // the radii 0.4 and 0.6.
    struct
    {
        const UnitShape& shape;
        Vector3 position;
        float radius;
        bool touches;
    } cases[] = {
        {circle, {7, 0, 0}, 2, true},        {circle, {6.99f, 0, 0}, 2, false},   {rectangle, {10, 0, 0}, 0.1f, true},
        {rectangle, {5, 0, 0}, 0.6f, true},   // a unit away, which is half a unit as the target is scaled
        {rectangle, {5, 0, 0}, 0.4f, false}, {rectangle, {13, 0, 2}, 0.6f, true}, {rectangle, {13, 0, 2}, 0.4f, false},
    };
    for (const auto& c : cases) {
        self.SetPosition(c.position);
        EXPECT_EQ(ECUtility::QueryCollideWithTargetInRange(self, target, c.shape, c.radius), c.touches)
            << ToText(c.position) << ", radius " << c.radius;
    }
}

TEST(Tolerance, NumbersThatAreNearlyEqualAre)
{
    using F = FloatExtension;
    struct
    {
        float a, b;
        bool equal, less, greater;
    } cases[] = {{1, 1.00005f, true, false, false}, {1, 1.0002f, false, true, false}, {2, 1, false, false, true}};
    for (auto [a, b, equal, less, greater] : cases) {
        EXPECT_EQ(F::IsEqual(a, b), equal);
        EXPECT_EQ(F::IsLess(a, b), less);
        EXPECT_EQ(F::IsGreater(a, b), greater);
        // Each or-equal comparison is the opposite of the strict one in the other direction, which
        // is why it holds for a number that isn't one.
        EXPECT_EQ(F::IsLessOrEqual(a, b), !greater);
        EXPECT_EQ(F::IsGreaterOrEqual(a, b), !less);
    }
    EXPECT_TRUE(F::IsLessOrEqual(notANumber, 1) && F::IsGreaterOrEqual(1, notANumber));
    EXPECT_FALSE(F::IsEqual(notANumber, 1) || F::IsLess(notANumber, 1) || F::IsGreater(1, notANumber));
    EXPECT_TRUE(F::IsEqual(1, 1.009f, EPS::SLIGHT));

    // A value just past a bound is returned unchanged, as it equals the bound within the
    // tolerance. With the bounds reversed, 3 lies below the lower one, 5, and gets it.
    EXPECT_EQ(F::ClampBetween(5.00005f, 0, 5), 5.00005f);
    EXPECT_EQ(F::ClampBetween(7, 0, 5), 5);
    EXPECT_EQ(F::ClampBetween(-7, 0, 5), 0);
    EXPECT_EQ(F::ClampBetween(3, 5, 0), 5);
    EXPECT_EQ(F::Div(1, 1e-7f), 0);
    EXPECT_FLOAT_EQ(F::Div(1, 2e-6f), 5e5f);
    EXPECT_EQ(F::Sign(0), 1);

    EXPECT_TRUE(Vector3Extension::IsZero(Vector3(1e-5f, 0, -1e-5f)));
    EXPECT_FALSE(Vector3Extension::IsZero(Vector2(0, 0.001f)));
    EXPECT_EQ(Vector3Extension::Div({1, 2, 3}, 0), Vector3());
    EXPECT_EQ(Vector3Extension::Div({1, 2, 3}, 2), Vector3(0.5f, 1, 1.5f));
}

TEST(SkillTime, CountsInThirtiethsOfASecond)
{
    // -1.5 is cut towards zero to -1, but 2.9999997 counts as 3: a tick missed only by rounding
    // isn't lost.
    for (auto [time, tick] : {std::pair{0.1f, 3}, {1 / 30.0f, 1}, {-0.05f, -1}, {2.9999997f / 30, 3}})
        EXPECT_EQ(SkillBasicHelper::TimeToTick(time), tick) << time;
    EXPECT_EQ(SkillBasicHelper::TickToTime(45), 1.5f);
}

TEST(Regions, AChangeIsToldOnce)
{
    RegionList regions;
    EXPECT_FALSE(regions.Tick({1, 1}));
    regions.AddRegion(7, 0, 0, 2, 2);
    regions.AddRegion(8, 1, 0, 4, 2);
    regions.AddRegion(9, 5, 2, 6, 0);   // upside down: contains nothing
    // A region contains its lower borders but not its upper ones, so x 2 leaves region 7. Where
    // two overlap the one added first wins, also on the way back from 8. Outside them all the
    // region is -1, and moving about there is no change.
    struct
    {
        Vector2 position;
        bool changes;
        int region;
    } way[] = {{{0, 0}, true, 7}, {{1.5f, 1}, false, 7}, {{2, 1}, true, 8},
               {{1, 1}, true, 7}, {{4, 1}, true, -1},    {{5.5f, 1}, false, -1}};
    for (auto [position, changes, region] : way) {
        EXPECT_EQ(regions.Tick(position), changes) << ToText(position);
        EXPECT_EQ(regions.CurRegion(), region) << ToText(position);
    }
}

class CurveTest : public SceneFixture
{};

TEST_F(CurveTest, AnAuthoredCurveAnswersScripts)
{
    const ClassInfo& type = *Registry::Instance().Find("SCurve");
    AssetRef<SCurve> curve(static_cast<SCurve*>(type.New()));
    // Calls by name, as a script would. The number has to come back as a double, or std::get
    // throws.
    auto call = [&](const char* method, std::vector<Value> values = {}) {
        Value result;
        EXPECT_TRUE(CallMethodByName(type, curve.Get(), method, values, &result)) << method;
        return std::get<double>(result.data);
    };
    EXPECT_EQ(call("get_length"), 0);

    const Value keys(Value::List{Value::List{0, 1}, Value::List{2, 5, 0, 0}});
    const Value file(Value::Record{{"Max_Value", 5}, {"Land_Value", 0.5f}, {"Curve", Value::Record{{"keys", keys}}}});
    EXPECT_EQ(SetFields(type, curve.Get(), file), "");
    EXPECT_EQ(call("get_length"), 2);
    // GetTime and GetValue take the index of a key, Evaluate a time: at 1, halfway from 0 to 2,
    // the curve is halfway from 1 to 5. With two keys index 2 is out of range, and the exception
    // gets through the call by name.
    EXPECT_EQ(call("GetTime", {1}), 2);
    EXPECT_EQ(call("GetValue", {1}), 5);
    EXPECT_EQ(call("Evaluate", {1}), 3);
    EXPECT_EQ(call("GetMaxValue"), 5);
    EXPECT_EQ(call("GetLandValue"), 0.5);
    EXPECT_THROW(call("GetValue", {2}), std::out_of_range);
}

}   // namespace
}   // namespace foundation
