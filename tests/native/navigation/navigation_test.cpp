/*
 * Bakes triangle meshes into map files and checks the point, walk and path queries of
 * NavigationMap on them, then the same through the library's functions, which work on one current
 * map loaded from a folder. Most tests share the field that Field() bakes once and give it to a
 * map of their own, as Rebuild changes a map. The random tests hold queries against each other
 * instead of fixed results: a walk must end where IsOnMesh does, and the legs of a path must be
 * walkable. Through the library, added or removed obstacles count for point and path queries after
 * updateobstacle.
 */
#include "fuzz.h"
#include "native/file_packages.h"
#include "native/navigation/bake.h"
#include "native/navigation/navigation.h"
#include "native/navigation/navigation_map.h"

#include <gmock/gmock.h>

#include <filesystem>
#include <fstream>

namespace native {
namespace {

// Splits the quad into the triangles 0, 1, 2 and 0, 2, 3. The order of the corners decides which
// side is up: ground has to go from x0, z0 along z first, as a triangle turned the other way is
// refused by BakeMap.
void AddQuad(GroundMesh& mesh, std::array<Point, 4> corners)
{
    const int first = static_cast<int>(mesh.vertices.size());
    mesh.vertices.insert(mesh.vertices.end(), corners.begin(), corners.end());
    for (int corner : {0, 1, 2, 0, 2, 3})
        mesh.indices.push_back(first + corner);
}

/// Ground from x0 to x1 and z0 to z1, at height y0 for x0 and y1 for x1.
void AddGround(GroundMesh& mesh, float x0, float z0, float x1, float z1, float y0 = 0, float y1 = 0)
{
    AddQuad(mesh, {{{x0, y0, z0}, {x0, y0, z1}, {x1, y1, z1}, {x1, y1, z0}}});
}

// An upright quad 3 high and without thickness. Walkable ground ends some way before it on either
// side.
void AddWall(GroundMesh& mesh, float x0, float z0, float x1, float z1)
{
    AddQuad(mesh, {{{x0, 0, z0}, {x0, 3, z0}, {x1, 3, z1}, {x1, 0, z1}}});
}

// 4 high in the middle and falling off quickly: at a distance of 10 it is 4 * exp(-100 / 30),
// about 0.14.
float HillHeight(float x, float z)
{
    return 4 * std::exp(-((x - 18) * (x - 18) + (z + 18) * (z + 18)) / 30);
}

//   z  30 +-----------------+
//         | ramp==deck==ramp|    the deck: x -5 to 5, z 14 to 20, 5 high
//         |  /       |      |    walls: x 10 from z -5 to 5; slanted from -20, -10 to -10, 5
//         |            hill |    the hill: around 18, -18, 4 high
//     -30 +-----------------+
//       x -30              30
const MapFile& Field()
{
    static const MapFile field = [] {
        GroundMesh mesh;
        for (float x = -30; x < 30; ++x) {
            for (float z = -30; z < 30; ++z) {
                // Rounding down to 64ths makes the ground exactly 0 away from the hill, where the
                // formula still gives tiny heights.
                auto at = [](float x, float z) { return Point{x, std::floor(HillHeight(x, z) * 64) / 64, z}; };
                AddQuad(mesh, {at(x, z), at(x, z + 1), at(x + 1, z + 1), at(x + 1, z)});
            }
        }
        AddWall(mesh, 10, -5, 10, 5);
        AddWall(mesh, -20, -10, -10, 5);
        // The ramps rise 5 over a length of 10 and meet the deck at x -5 and 5, while the ground
        // below goes on, so one x and z can have two heights.
        AddGround(mesh, -15, 14, -5, 20, 0, 5);
        AddGround(mesh, -5, 14, 5, 20, 5, 5);
        AddGround(mesh, 5, 14, 15, 20, 5, 0);
        return BakeMap(mesh);
    }();
    return field;
}

Point Anywhere(Fuzz& fuzz)
{
    // Quarters, so that many lie exactly on edges and corners.
    const float x = fuzz.Below(240) / 4.0f - 30, z = fuzz.Below(240) / 4.0f - 30;
    // The height is that of the ground, so a point within the bridge's outline lies below it and
    // not on the deck. The mesh is rounded, but differs by far less than the unit that IsOnMesh
    // allows.
    return {x, HillHeight(x, z), z};
}

TEST(NavigationMap, APointIsOnTheMeshWithinAUnitOfItsGround)
{
    const NavigationMap map(Field());
    // At 0, 17 the ground is at 0 and the deck at 5, so 2.5 is too far from both, while the same
    // height is right on the middle of the ramp at x -10. Near the wall at x 10 and the border at
    // 30 the mesh ends early, so 9.7 and 29.8 are off it.
    const std::pair<Point, bool> cases[] = {{{0, 0, 0}, true},      {{0, 1, 0}, true},      {{0, -1, 0}, true},
                                            {{0, 1.1f, 0}, false},  {{9, 0, 0}, true},      {{9.7f, 0, 0}, false},
                                            {{29, 0, 0}, true},     {{29.8f, 0, 0}, false}, {{0, 0, 17}, true},
                                            {{0, 2.5f, 17}, false}, {{0, 5, 17}, true},     {{-10, 2.5f, 17}, true},
                                            {{18, 4, -18}, true},   {{18, 2, -18}, false},  {{NAN, 0, 0}, false},
                                            {{0, NAN, 0}, false},   {{1e30f, 0, 0}, false}, {{0, 0, -INFINITY}, false}};
    for (const auto& [point, expected] : cases)
        EXPECT_EQ(map.IsOnMesh(point), expected) << testing::PrintToString(point);
    EXPECT_TRUE(map.IsFree(8.2f, 0) && map.IsFree(-0.5f, -0.5f));
    EXPECT_FALSE(map.IsFree(10.2f, 0) && map.IsFree(9.8f, 0));
    EXPECT_FALSE(map.IsFree(31, 0) || map.IsFree(NAN, 0) || map.IsFree(0, -1e20f));
}

TEST(NavigationMap, AWalkEndsBeforeAWallAndTellsItsNormal)
{
    const NavigationMap map(Field());
    const WalkEnd east = map.Walk({0, 0, 0}, {20, 0, 2});
    EXPECT_NEAR(east.position[0], 9.35f, 0.15f);
    EXPECT_THAT(east.normal, testing::Pointwise(testing::FloatNear(0.05f), Point{-1, 0, 0}));
    EXPECT_GT(map.Walk({20, 7, 0}, {0, 0, 0}).normal[0], 0.99f) << "from the air, on the other side";
    // A target far beyond the field must stop at the same wall and not overflow on the way.
    EXPECT_NEAR(map.Walk({0, 0, 0}, {1e30f, 0, 0}).position[0], 9.35f, 0.15f);

    EXPECT_TRUE(map.Walk({0, 0, 10}, {0, 0, 25}).arrived) << "below the bridge";
    EXPECT_TRUE(map.Walk({-20, 0, 17}, {20, 0, 17}).arrived) << "over it";
    // The deck ends at z 20 and the walk must not drop to the ground below: its height stays
    // exactly 5.
    const WalkEnd onDeck = map.Walk({0, 5, 17}, {0, 5, 25});
    EXPECT_TRUE(!onDeck.arrived && onDeck.position[1] == 5 && onDeck.position[2] < 19.6f);

    // One start is inside the wall and one outside the field; a walk from such a place stays where
    // it is.
    for (const Point& start : {Point{10, 0, 0}, Point{99, 0, 0}})
        EXPECT_EQ(map.Walk(start, {0, 0, 0}).position, start);
    EXPECT_EQ(map.Walk({1, 0, 1}, {NAN, 0, 0}).position, (Point{1, 0, 1}));
}

TEST(NavigationMap, WalksAgreeWithThePointsAlongThem)
{
    const NavigationMap map(Field());
    Fuzz fuzz(3000);
    while (fuzz.NextRound()) {
        const Point start = Anywhere(fuzz), end = Anywhere(fuzz);
        if (!map.IsOnMesh(start))
            continue;
        SCOPED_TRACE(testing::PrintToString(start) + " to " + testing::PrintToString(end));
        const WalkEnd walk = map.Walk(start, end);
        if (walk.arrived)
            continue;
        EXPECT_TRUE(map.IsOnMesh(walk.position));
        const float length = std::hypot(end[0] - start[0], end[2] - start[2]);
        bool groundEnds = false;
        // A walk that did not arrive must have been stopped by the end of the mesh, so going on in
        // its direction by less than 0.2 has to leave it. Small steps keep a thin gap from being
        // missed.
        for (float further = 0.001f; further < 0.2f; further += 0.001f) {
            groundEnds |= !map.IsOnMesh({walk.position[0] + (end[0] - start[0]) / length * further, walk.position[1],
                                         walk.position[2] + (end[2] - start[2]) / length * further});
        }
        EXPECT_TRUE(groundEnds) << "stopped at " << testing::PrintToString(walk.position);
    }
}

TEST(NavigationMap, EveryLegOfAPathCanBeWalked)
{
    const NavigationMap map(Field());
    EXPECT_EQ(map.FindPath({-28, 0, -25}, {5, 0, -3}).size(), 2u) << "straight across the open field";
    // Start and end differ only in height, so the path has to leave the bridge's shadow, go round
    // to a ramp and come back over the deck.
    const std::vector<Point> up = map.FindPath({0, 0, 17}, {0, 5, 17});
    EXPECT_GT(up.size(), 3u);
    EXPECT_EQ(up.back(), (Point{0, 5, 17}));
    EXPECT_TRUE(map.FindPath({0, 0, 0}, {50, 0, 0}).empty());
    EXPECT_TRUE(map.FindPath({NAN, 0, 0}, {0, 0, 0}).empty());

    Fuzz fuzz(1000);
    while (fuzz.NextRound()) {
        const Point start = Anywhere(fuzz), end = Anywhere(fuzz);
        if (!map.IsOnMesh(start) || !map.IsOnMesh(end))
            continue;
        const std::vector<Point> path = map.FindPath(start, end);
        SCOPED_TRACE(testing::PrintToString(path));
        ASSERT_FALSE(path.empty());
        EXPECT_LT(std::hypot(path.back()[0] - end[0], path.back()[2] - end[2]), 1e-3f);
        // Walk takes straight lines only, so a path that cut a corner would fail on that leg. The
        // points also need the right height, or a leg below the deck could start on top of it.
        for (std::size_t i = 1; i < path.size(); ++i)
            EXPECT_TRUE(map.Walk(path[i - 1], path[i]).arrived) << "leg " << i;
    }
}

TEST(MapFile, ADamagedOneIsRefusedOrAnswersQueries)
{
    GroundMesh mesh;
    AddGround(mesh, 1, 1, 23, 11);
    AddGround(mesh, 3, 3, 13, 8, 0, 5);
    const std::string good = BakeMap(mesh).Bytes();
    for (std::size_t size = 0; size < good.size(); size += 7)
        EXPECT_THROW(MapFile::Parse(good.substr(0, size)), std::runtime_error) << size;

    Fuzz fuzz(2000);
    while (fuzz.NextRound()) {
        std::string bytes = fuzz.Damaged(good);
        // Up to 199 further bytes are overwritten; the test for empty bytes keeps Below from being
        // asked for a number below 0.
        for (std::size_t faults = fuzz.Below(200); faults > 0 && !bytes.empty(); --faults)
            bytes[fuzz.Below(bytes.size())] = static_cast<char>(fuzz.Below(256));
        // Refusing with a runtime_error is a valid outcome; another exception fails the test. A
        // map that is accepted must answer the queries, whatever its contents.
        try {
            const NavigationMap map(MapFile::Parse(bytes));
            for (int i = 0; i < 20; ++i) {
                const Point a{fuzz.Below(96) / 4.0f, 0, fuzz.Below(48) / 4.0f};
                const Point b{fuzz.Below(96) / 4.0f, 0, fuzz.Below(48) / 4.0f};
                map.IsFree(a[0], a[2]);
                map.FindPath(a, b);
                // The starts lie between 0 and 23.75, and a walk has to end between about 0 and 24
                // as well. A NaN would fail here too.
                EXPECT_LT(std::abs(map.Walk(a, b).position[0] - 12), 12.01f);
            }
        } catch (const std::runtime_error&) {}
    }
}

TEST(MapFile, LinksThatNoBakeSetsChangeNothing)
{
    MapFile file = Field();
    Fuzz fuzz(0);
    for (TileLayer& layer : file.layers) {
        // The high four bits stay as baked and the low four become random. Equal triangles then
        // show that the map does not rely on the low ones from the file.
        for (std::uint8_t& links : layer.links)
            links = static_cast<std::uint8_t>((links & 0xf0) | fuzz.Below(16));
    }
    EXPECT_EQ(NavigationMap(std::move(file)).Triangles(), NavigationMap(Field()).Triangles());
}

TEST(NavigationMap, GapsBetweenManyPostsStayFree)
{
    // In one tile: four fences, so that the strips between them have 24 gaps on either side; and 12 rows of 12 posts.
    struct Posts
    {
        float width, length;
        float apartX, apartZ;   // from middle to middle
    };
    // The first set is 24 posts in each of 4 rows, with gaps of 0.25; the second is 12 by 12, with
    // gaps of 0.5.
    for (const Posts& all : {Posts{0.25f, 2, 0.5f, 3}, Posts{0.5f, 0.5f, 1, 1}}) {
        NavigationMap map(Field());
        std::vector<Obstacle> posts;
        for (float x = 12; x < 24; x += all.apartX) {
            for (float z = 0.25f; z + all.length < 12; z += all.apartZ)
                posts.push_back(
                    Obstacle::MakeBox(Point{x, 0, z}.data(), Point{x + all.width, 1, z + all.length}.data()));
        }
        map.Rebuild(posts, posts);
        for (const Obstacle& post : posts) {
            // For the first fence post, from 12 to 12.25, the middle is 12.125 and the gap 12.375,
            // halfway to the next post at 12.5.
            const float x = post.Middle(0), gap = x + all.apartX / 2;
            EXPECT_FALSE(map.IsOnMesh({x, 0, post.Middle(2)})) << x << ' ' << post.min[2];
            EXPECT_TRUE(map.Walk({gap, 0, post.min[2] - 0.2f}, {gap, 0, post.max[2] + 0.2f}).arrived)
                << gap << ' ' << post.min[2];
        }
    }
}

TEST(NavigationMap, ATileWithMorePostsThanItCanHoldKeepsItsGround)
{
    NavigationMap map(Field());
    const Obstacle wall = Obstacle::MakeBox(Point{12, 0, 5}.data(), Point{24, 1, 7}.data());
    // The first list tells where to rebuild and the second what stands there afterwards.
    map.Rebuild({&wall, 1}, {&wall, 1});
    std::vector<Obstacle> obstacles{Obstacle::MakeBox(Point{-8, 0, 5}.data(), Point{-6, 1, 7}.data())};
    // These are 24 * 24 = 576 posts in one tile. It keeps its earlier state, in which the wall
    // still stands: 18, 4 is free though a post begins there, and 18, 6 is not.
    for (float x = 12; x < 24; x += 0.5f) {
        for (float z = 0; z < 12; z += 0.5f)
            obstacles.push_back(Obstacle::MakeBox(Point{x, 0, z}.data(), Point{x + 0.25f, 1, z + 0.25f}.data()));
    }
    map.Rebuild(obstacles, obstacles);
    EXPECT_TRUE(map.IsOnMesh({18, 0, 4}) && !map.IsOnMesh({18, 0, 6})) << "as before";
    EXPECT_FALSE(map.IsOnMesh({-7, 0, 6})) << "in another tile";
    // With nothing left standing, the tile can be built again and loses even the wall, which is
    // not in the first list.
    map.Rebuild(obstacles, {});
    EXPECT_TRUE(map.IsOnMesh({18, 0, 6}) && map.IsOnMesh({-7, 0, 6}));
}

TEST(Bake, RefusesWhatIsNoGround)
{
    const std::vector<Point> corners{{0, 0, 0}, {0, 0, 9}, {9, 0, 9}, {NAN, 0, 0}, {9000, 0, 0}};
    // The NaN and the far corner do no harm as long as no triangle uses them.
    EXPECT_NO_THROW(BakeMap({corners, {0, 1, 2}}));
    // In turn: no triangle, an incomplete one, an index past the end, a NaN corner, one too far
    // away, and a triangle that faces down.
    for (const std::vector<int>& indices : {std::vector<int>{}, {0, 1}, {0, 1, 5}, {0, 1, 3}, {0, 1, 4}, {0, 2, 1}})
        EXPECT_THROW(BakeMap({corners, indices}), std::runtime_error) << testing::PrintToString(indices);
}

/// The library's own functions, on the field in a folder of plain files.
class CurrentField : public testing::Test
{
protected:
    void SetUp() override
    {
        folder = testing::TempDir() + "navigation_XXXXXX";
        // mkdtemp writes the final name over the Xs in place, so the string must be writable and
        // is the real folder afterwards.
        ASSERT_TRUE(mkdtemp(folder.data()));
        exp_af_Initialize();
        exp_af_InitPackageLayer(0, folder.c_str(), true);
        Load(Field());
    }
    void TearDown() override { std::filesystem::remove_all(folder); }

    void Load(const MapFile& map)
    {
        // The stream is a temporary that closes at the end of this statement, so the file is
        // complete before the library reads it.
        std::ofstream(folder + "/field.nav") << map.Bytes();
        ASSERT_TRUE(mapload_bin("field.nav"));
    }
    std::string Contents(const std::string& name)
    {
        return (std::stringstream() << std::ifstream(folder + "/" + name).rdbuf()).str();
    }

    std::string folder;
};

TEST_F(CurrentField, APathIsCutWhereTheRoomEnds)
{
    std::vector<float> path(9, -1);
    // Goes in as the room in points and comes back as the number written. The way round the wall
    // needs at least three points, so the second is a corner near the wall's end and the last
    // three floats stay untouched.
    int count = 2;
    findPath(Point{5, 0, 0}.data(), Point{15, 0, 0}.data(), path.data(), &count);
    EXPECT_EQ(count, 2);
    EXPECT_THAT(path, testing::ElementsAre(5, 0, 0, testing::Lt(10), 0, testing::Ne(0), -1, -1, -1));
}

TEST_F(CurrentField, ObstaclesOfAnySizeAndNumberComeAndGo)
{
    // One across all tiles cuts the field in two: a path ends before it.
    const Point low{-99, 0, -13}, high{99, 1, -11};
    // The corners are given here as high, low and for the removal as low, high: their order must
    // not matter.
    addboxobstacle(high.data(), low.data());
    for (int i = 0; i < 100; ++i)
        addobstacle(Point{-25.0f + i % 10 * 2, 0, -28.0f + i / 10}.data(), 0.4f, 2);
    addobstacle(Point{0, 5, 17}.data(), 1, 2);
    // A radius that is NaN or negative must leave no obstacle, so 0, 0, 0 stays valid below.
    addobstacle(Point{0, 0, 0}.data(), NAN, 2);
    addobstacle(Point{0, 0, 0}.data(), -3, 2);
    EXPECT_TRUE(is_valid_point(0, 0, -12));
    updateobstacle();
    EXPECT_FALSE(is_valid_point(0, 0, -12) || is_valid_point(-7, 0, -19) || is_valid_point(0, 5, 17));
    EXPECT_TRUE(is_valid_point(0, 0, 17) && is_valid_point(0, 0, 0));
    Point path[8];
    int count = 8;
    findPath(Point{3, 0, 0}.data(), Point{3, 0, -20}.data(), path[0].data(), &count);
    EXPECT_NEAR(path[count - 1][2], -11, 0.3f);

    // The nearest corner is 0.6 away in x and in z, about 0.85 from the axis and within the radius
    // of 1. With 0.8 it is about 1.13 away, though still inside the square around the cylinder.
    EXPECT_TRUE(HitTestObstacle(Point{0.6f, 5, 17.6f}.data(), Point{2, 6, 19}.data()));
    EXPECT_FALSE(HitTestObstacle(Point{0.8f, 5, 17.8f}.data(), Point{2, 6, 19}.data())) << "a cylinder is round";

    saveObstaclesAll((folder + "/saved.ob").c_str());
    clearAllTempObstacles();
    updateobstacle();
    EXPECT_TRUE(is_valid_point(0, 0, -12) && is_valid_point(0, 5, 17));
    ASSERT_TRUE(maploadob_bin("saved.ob"));
    // A cut file is refused and leaves the obstacles loaded before in place, as the one on the
    // deck shows at the end.
    std::ofstream(folder + "/cut.ob") << Contents("saved.ob").substr(0, 100);
    EXPECT_FALSE(maploadob_bin("cut.ob"));
    removeboxobstacle(low.data(), high.data());
    updateobstacle();
    EXPECT_TRUE(is_valid_point(0, 0, -12) && !is_valid_point(0, 5, 17));

    Load(Field());
    EXPECT_FALSE(HitTestObstacle(Point{-99, -99, -99}.data(), Point{99, 99, 99}.data())) << "they go with their map";
}

TEST_F(CurrentField, IncludeFlagsHideTheMesh)
{
    setincludeflags(2);
    EXPECT_TRUE(getincludeflags() == 2 && !is_valid_point(0, 0, 0));
    setincludeflags(0xffff);
    EXPECT_TRUE(is_valid_point(0, 0, 0));
}

TEST_F(CurrentField, TrianglesCoverTheWalkableGround)
{
    GroundMesh square;
    AddGround(square, 0, 0, 20, 20);
    Load(BakeMap(square));
    std::vector<float> v(get_vb_size());
    // The buffer has the size counted for the small square, so writing the triangles of the larger
    // field would run past its end.
    Load(Field());   // what was counted is what is written
    ASSERT_TRUE(get_vb(v.data()));
    float area = 0;
    for (std::size_t i = 0; i < v.size(); i += 9)
        area += ((v[i + 5] - v[i + 2]) * (v[i + 6] - v[i]) - (v[i + 3] - v[i]) * (v[i + 8] - v[i + 2])) / 2;
    // The mesh keeps about 0.7 from each border, which leaves 20 - 1.4 = 18.6 a side.
    EXPECT_NEAR(area, 18.6f * 18.6f, 16);
    EXPECT_GT(get_vb_size(), std::ssize(v));
    release_explorer();
    EXPECT_FALSE(get_vb(v.data()));
}

TEST_F(CurrentField, ABitmapIsSavedAsAPicture)
{
    EXPECT_FALSE(exp_CreateBitImage(0, 5) || exp_CreateBitImage(1 << 30, 1 << 30));
    void* image = exp_CreateBitImage(9, 2);
    // The last three lie outside the 9 by 2 pixels and must change nothing.
    for (auto [u, v] : {std::pair{0, 0}, {1, 0}, {7, 0}, {8, 0}, {2, 1}, {8, 1}, {9, 1}, {-1, 0}, {0, 2}})
        exp_SetBitImagePixel(image, u, v, true);
    exp_SetBitImagePixel(image, 1, 0, false);
    EXPECT_TRUE(exp_SaveBitImage(image, (folder + "/bits.pbm").c_str()));
    // A row takes whole bytes, with the leftmost pixel in the highest bit. Pixels 0 and 7 give
    // 0x81 once pixel 1 is cleared, and pixel 8 starts a second byte with 0x80; in the next row
    // pixel 2 gives 0x20.
    EXPECT_EQ(Contents("bits.pbm"), "P4\n9 2\n\x81\x80\x20\x80");
    EXPECT_FALSE(exp_SaveBitImage(image, (folder + "/none/bits.pbm").c_str()));
    exp_ReleaseBitImage(image);
}

}   // namespace
}   // namespace native
