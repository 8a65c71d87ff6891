/*
 * Checks how the height of the floor is stored, loaded, baked and looked up. Bytes, written by
 * hand or by the baker, go through a text asset into the height map manager, and ECUtility then
 * answers from the map that is loaded there. A load that throws must leave the earlier map in use,
 * which damaged files of many kinds put to the test. The manager also keeps areas, and tells
 * whether a way crosses one of them. Both maps and areas live in one shared manager, so its object
 * is destroyed after each test on it.
 */
#include "foundation/movement/ec_utility.h"
#include "fuzz.h"
#include "native/navigation/bake.h"
#include "native/navigation/bytes.h"
#include "world/scene/scene_terrain_height_mgr.h"
#include "world_test.h"

namespace world {
namespace {

using foundation::ECUtility;

class FloorHeights : public WorldTest
{
protected:
    void TearDown() override { DestroyNow(&manager.Object()); }

    void Load(std::string bytes)
    {
        AssetRef<TextAsset> file = Make<TextAsset>();
        file->text = std::move(bytes);
        manager.SetHeightMap(file.Get());
    }

    /// One floor of 2 x 2 samples, 2 apart, from x 10 and z 20.
    static std::string File(bool halfFloats, const std::vector<float>& heights, int count = 4)
    {
        std::string bytes;
        // The leading int is the number of floors, and the last value the number of heights that
        // follow. The count is separate from the list so that a test can announce more or fewer
        // heights than it writes.
        native::AppendValues(bytes, 1, 10.0f, 20.0f, 2.0f, 2.0f, 2, 2, halfFloats, count);
        for (float height : heights)
            native::AppendValues(bytes, height);
        return bytes;
    }

    SceneTerrainHeightMgr& manager = *SceneTerrainHeightMgr::Instance();
};

// The left byte holds the whole part, with 0x80 added for numbers that aren't negative, and the
// right byte the fraction in 256ths. So 2.75 is 0x82 and 0xc0 (192 / 256), while -0.5 is 0 and
// 0x80. The whole part stops at 127 but the fraction stays, which makes 127.5 of 200.5. NaN
// becomes 0.
TEST(HalfFloat, KeepsStepsOfA256thUpTo128)
{
    struct
    {
        float value;
        int left, right;
        float back;
    } cases[] = {{0, 0x80, 0, 0},
                 {2.75f, 0x82, 0xc0, 2.75f},
                 {-0.5f, 0, 0x80, -0.5f},
                 {-0.00005f, 0x80, 0, 0},
                 {1.0f / 3, 0x80, 85, 0.33203125f},
                 {0.49995f, 0x80, 0x80, 0.5f},
                 {200.5f, 0xff, 0x80, 127.5f},
                 {-INFINITY, 0x7f, 0, -127},
                 {NAN, 0x80, 0, 0}};
    for (auto [value, left, right, back] : cases) {
        const HalfFloat half = value;
        EXPECT_EQ(std::tuple(half.m_LeftPart, half.m_RightPart, half.Value()), std::tuple(left, right, back)) << value;
    }
}

TEST_F(FloorHeights, AFileGivesTheHeightsUntilItIsReleased)
{
    Load(File(false, {1, 2, 3, 200.1f}));
    // Halfway between the first two heights: z runs fastest in the file, so 1 and 2 are at x = 10
    // and 3 and 200.1 at x = 12.
    EXPECT_EQ(ECUtility::GetNavMeshHeightInQ7({10, 0, 21}), 1.5f);
    EXPECT_EQ(ECUtility::GetNavMeshHeightInQ7({12, 0, 22}), 200.1f);
    Load(File(true, {1, 2, 3, 200.1f}));
    // As a half float 200.1 keeps 127 of its whole part, and 0.1 * 256 = 25.6 is cut to 25.
    EXPECT_EQ(ECUtility::GetNavMeshHeightInQ7({12, 0, 22}), 127 + 25 / 256.0f);
    Load(File(false, {8, 8, 8}, 3));
    // In the middle all four samples weigh the same: (8 + 8 + 8 + 0) / 4.
    EXPECT_EQ(ECUtility::GetNavMeshHeightInQ7({11, 0, 21}), 6) << "a missing height is 0";
    Load(std::string(4, '\0'));
    EXPECT_EQ(ECUtility::GetNavMeshHeightInQ7({11, 0, 21}), 0) << "no floors";
    Load(File(false, {1, 2, 3, 4}));
    manager.ReleaseHeightMap();
    EXPECT_EQ(ECUtility::GetNavMeshHeightInQ7({11, 0, 21}), 0);
}

TEST_F(FloorHeights, ADamagedFileLeavesTheOldMap)
{
    const std::string good = File(false, {1, 1, 1, 1});
    Load(good);
    for (std::size_t size = 0; size < good.size(); ++size)
        EXPECT_THROW(Load(good.substr(0, size)), std::runtime_error) << size;
    // Four bytes each, 0x40000000 heights come to 2^32 bytes, a size that is 0 in 32 bits.
    for (int count : {-1, 5, 0x40000000, 0x7fffffff})
        EXPECT_THROW(Load(File(false, {2, 2, 2, 2}, count)), std::runtime_error) << count;
    EXPECT_EQ(ECUtility::GetNavMeshHeightInQ7({11, 0, 21}), 1);

    // Joins two files into one with two floors: the lowest byte of the first count becomes 2, and
    // the second file loses its four bytes of count.
    const std::string twoFloors = '\2' + good.substr(1) + File(true, {1, 1, 1, 1}).substr(4);
    Fuzz fuzz(5000);
    while (fuzz.NextRound()) {
        // Loaded again in each round, so that after a refused file the expected height is known to
        // be 1.
        Load(good);
        try {
            Load(fuzz.Damaged(twoFloors));
            // A file that passes may have any origin and step, so lookups near and far, even past
            // the range of an int, have to come back.
            for (float at : {10.5f, 21.0f, 1e6f, 4e9f})
                ECUtility::GetNavMeshHeightInQ7({at, 0, at + 10});
        } catch (const std::runtime_error&) {
            EXPECT_EQ(ECUtility::GetNavMeshHeightInQ7({11, 0, 21}), 1);
        }
    }
}

TEST_F(FloorHeights, ABakeHasASecondFloorOnlyWhereGroundLiesOverGround)
{
    // The slope rises by 1 in 4, so its height is (x + 4) / 4, or 1.325 at x = 1.3. The triangle
    // 4, 6, 5 is wound the other way round and faces down, so it doesn't count as ground.
    native::GroundMesh mesh{{{-4, 0, -2}, {-4, 0, 2}, {4, 2, 2}, {4, 2, -2}, {0, 7, 0}, {0, 7, 2}, {2, 7, 2}},
                            {0, 1, 2, 0, 2, 3, 4, 6, 5}};   // a slope, and a ceiling over it
    Load(native::BakeFloors(mesh));
    EXPECT_EQ(manager.HeightMap()->listOfFloorData.size(), 1u);
    EXPECT_NEAR(ECUtility::GetNavMeshHeightInQ7({1.3f, 0, -0.7f}), 1.325f, 1e-5f);

    // The same triangle facing up is ground, and so makes a second floor.
    mesh.indices.insert(mesh.indices.end(), {4, 5, 6});
    Load(native::BakeFloors(mesh));
    EXPECT_EQ(manager.HeightMap()->listOfFloorData.size(), 2u);
    EXPECT_EQ(ECUtility::GetNavMeshHeightInQ7({0.5f, 0, 1.5f}, true), 7);
    // Outside the upper triangle the second floor gives the height of the slope, (-2 + 4) / 4.
    EXPECT_EQ(ECUtility::GetNavMeshHeightInQ7({-2, 0, 0}, true), 0.5f);
}

// The area spans x and z from 0 to 4. Only the edges at z = 0 and z = 4 count: a way in and out
// through the sides, or along an edge, is no crossing. Heights play no part, as the corners are at
// 9 and the ways at 0 to 5.
TEST_F(FloorHeights, AWayCrossesAnAreaAtItsTopOrBottomEdge)
{
    EXPECT_EQ(manager.AddSRA({0, 9, 4}, {0, 9, 0}, {4, 9, 4}, {4, 9, 0}), 0);
    struct
    {
        Vector3 from, to;
        bool crosses;
    } cases[] = {{{2, 0, -1}, {2, 5, 1}, true},   {{1, 0, 5}, {3, 0, 3}, true},    {{-1, 0, 2}, {5, 0, 2}, false},
                 {{2, 0, -3}, {2, 0, -1}, false}, {{2, 0, -1}, {2, 0, -3}, false}, {{5, 0, -1}, {5, 0, 5}, false},
                 {{-1, 0, 0}, {5, 0, 0}, false}};
    for (auto [from, to, crosses] : cases)
        EXPECT_EQ(manager.CrossWithAnyRect(from, to), crosses) << ToText(from) << " to " << ToText(to);
    // An unknown number removes nothing.
    manager.RemoveSRA(-1);
    EXPECT_TRUE(manager.CrossWithAnyRect({2, 0, -1}, {2, 0, 1}));
    manager.RemoveSRA(0);
    EXPECT_FALSE(manager.CrossWithAnyRect({2, 0, -1}, {2, 0, 1}));
    // The number 0 isn't given out again after its area has gone.
    EXPECT_EQ(manager.AddSRA({}, {}, {}, {}), 1);
}

}   // namespace
}   // namespace world
