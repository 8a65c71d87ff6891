/*
 * Checks a grid's cells, territories, paths, surfaces and settings through the calls of its parts.
 * The RandomGrids tests draw a new map in each round and compare a quick answer with one worked
 * out slowly: by testing outlines one by one, by flooding outwards from a cell, or by summing
 * triangles. The GridTest tests take a small fixed map, change it and compare with numbers that
 * can be worked out by hand. Some changes wait for the next frame, so several tests call
 * Frame::Run(0) before they read a result.
 */
#include "fuzz.h"
#include "grid_test.h"

#include <set>

namespace grid {
namespace {

using enum GRID_TOPOLOGY;
using enum CELL_SIDE;

/// Random maps of every topology and layout, some scaled, moved or curved.
class RandomGrids : public GridTest
{
protected:
    // The same grid serves all rounds of a test, so each setting is written whichever way the draw
    // falls; a value set only sometimes would leak into the next map. The draws come from `fuzz`,
    // so that its seed decides the map.
    void NextMap(Fuzz& fuzz)
    {
        constexpr GRID_TOPOLOGY topologies[] = {Hexagonal, Box, Irregular};
        // One draw decides both scale and centre: a map is either shrunk and shifted, or neither.
        const bool isMoved = fuzz.Below(2);
        grid->Set(&S::gridScale, isMoved ? Vector2{0.7f, 0.5f} : Vector2{1, 1});
        grid->Set(&S::gridCenter, isMoved ? Vector2{0.1f, -0.2f} : Vector2());
        grid->Set(&S::evenLayout, fuzz.Below(2));
        grid->Set(&S::seed, int(fuzz.Below(1000)));
        grid->Set(&S::gridRelaxation, 1 + int(fuzz.Below(3)));
        const GRID_TOPOLOGY topology = topologies[fuzz.Below(3)];
        // Irregular maps stay uncurved; of the others about one in four is curved.
        grid->Set(&S::gridCurvature, topology != Irregular && fuzz.Below(4) == 0 ? 0.1f : 0);
        grid->Set(&S::colorizeTerritories, true);
        // Both sizes run from 2 to 16 and the last argument from 1 to 4, so the smallest maps,
        // where nearly every cell lies on the border, come up too.
        Generate(topology, 2 + int(fuzz.Below(15)), 2 + int(fuzz.Below(15)), 1 + int(fuzz.Below(4)));
    }

    /// Steps from the start to each cell; -1 where there is no way.
    std::vector<int> FloodFill(int start)
    {
        // `queue` is never popped: the index in the loop below marks how far it has been worked
        // off. The start gets 0 steps without a test of whether it can be crossed.
        std::vector<int> steps(Cells().Count(), -1), queue{start};
        steps[start] = 0;
        // By index, because push_back in the body may move the vector's storage and would leave an
        // iterator dangling.
        for (std::size_t i = 0; i < queue.size(); ++i) {
            for (int next : Cells().CellGetNeighbours(queue[i])) {
                // A negative count means not reached yet, so a cell is queued at most once. Cells
                // leave the queue in order of their steps, which makes the first count a cell gets
                // its smallest.
                if (steps[next] < 0 && Cells().CellGetCanCross(next)) {
                    steps[next] = steps[queue[i]] + 1;
                    queue.push_back(next);
                }
            }
        }
        return steps;
    }
};

// The slow answer is the cell whose outline contains the point, or -1 if there is none, and then
// the look-up must return null.
TEST_F(RandomGrids, TheLookUpFindsWhatTestingEveryOutlineFinds)
{
    Fuzz fuzz(40);
    // A generator of its own with a fixed seed: FUZZ_SEED changes the maps but not the points
    // tried on them.
    Random random(5);
    while (fuzz.NextRound()) {
        NextMap(fuzz);
        for (int i = 0; i < 200; ++i) {
            const Vector2 local{random.Float(-0.5f, 0.5f), random.Float(-0.5f, 0.5f)};
            int expected = -1, nearest = 0;
            // Outlines and centres are compared with the point after scale and centre are undone,
            // while the look-up below gets the same point as a world position. An error in either
            // conversion shows up as a different cell.
            const Vector2 unit = grid->Ground().GetPlacement().GetUnscaledVector(local);
            for (const Cell& cell : Cells().All()) {
                expected = Cells().Mesh().ContourOf(cell.index).Contains({unit.x, unit.y}) ? cell.index : expected;
                nearest =
                    Distance(cell.center, unit) < Distance(Cells().All()[nearest].center, unit) ? cell.index : nearest;
            }
            const Cell* found = Cells().CellGetAtPosition(grid->Ground().GetWorldSpacePosition(local), true);
            ASSERT_EQ(found ? found->index : -1, expected);
            // In a Voronoi map the cell that contains a point is also the one with the nearest
            // centre, which gives a second check that does not depend on the outlines.
            if (found && grid->Settings().IsIrregular()) {
                ASSERT_EQ(found->index, nearest);
            }
        }
    }
}

// Compares three sources of neighbours: the mesh's sides, the look-up by named side, and the
// neighbour list. On hexagons the distance formula must also match the flood fill, which has no
// blocked cells to go round here.
TEST_F(RandomGrids, SidesSegmentsAndDistancesAgreeOnNeighbours)
{
    Fuzz fuzz(40);
    while (fuzz.NextRound()) {
        NextMap(fuzz);
        const GRID_TOPOLOGY topology = grid->Settings().gridTopology;
        const std::vector<int> steps = FloodFill(0);
        for (const Cell& cell : Cells().All()) {
            // `across` runs parallel to the cell's sides, entry i for side i. A negative entry
            // must stand exactly where the layout marks a border.
            const std::span<const int> across = Cells().Mesh().Across(cell.index);
            for (std::size_t i = 0; i < across.size(); ++i)
                ASSERT_EQ(across[i] < 0,
                          Cells().Mesh().Layout().sides[Cells().Mesh().Layout().SidesOf(cell.index)[i]].border);
            // The named sides below are tried for boxes and hexagons only.
            if (topology == Irregular)
                continue;
            // Both sets start with -1, the answer for a side without a neighbour. Otherwise a cell
            // on the border would have -1 in `bySide` alone, and the comparison would fail.
            std::set<int> bySide{-1}, bySegment{-1};
            // For hexagons Left is asked for besides the six sides. It may only give -1 or a cell
            // that the list has as well.
            for (CELL_SIDE side : topology == Box
                                      ? std::vector{Top, Bottom, Left, Right}
                                      : std::vector{TopLeft, Top, TopRight, BottomRight, Bottom, BottomLeft, Left})
                bySide.insert(Cells().CellGetNeighbour(cell.index, side));
            // Begin and end come from two separate calls, which works only as long as
            // CellGetNeighbours hands out the same stored list and not a fresh copy.
            bySegment.insert(Cells().CellGetNeighbours(cell.index).begin(),
                             Cells().CellGetNeighbours(cell.index).end());
            ASSERT_EQ(bySide, bySegment);
            if (topology == Hexagonal) {
                ASSERT_EQ(Cells().CellGetHexagonDistance(0, cell.index), steps[cell.index]);
            }
        }
    }
}

TEST_F(RandomGrids, AWayIsFoundExactlyWhenAFloodFillFindsOne)
{
    // The flood fill walks along CellGetNeighbours, so the finder must not take diagonal steps
    // that the fill does not know.
    grid->Set(&S::pathFindingUseDiagonals, false);
    Fuzz fuzz(60);
    while (fuzz.NextRound()) {
        NextMap(fuzz);
        // The cast takes 1 to 6. The formula may change which way is found, but not whether there
        // is one.
        grid->Set(&S::pathFindingHeuristicFormula, HeuristicFormula(1 + fuzz.Below(6)));
        // From 1, so that the start, cell 0, is left alone. About one in three of the others is
        // blocked, enough to cut some cells off.
        for (int cell = 1; cell < Cells().Count(); ++cell)
            Cells().CellSetCanCross(cell, fuzz.Below(3) > 0);
        const std::vector<int> steps = FloodFill(0);
        for (int end = 1; end < Cells().Count(); ++end) {   // more searches than the finder has marks
            // The last cell reached so far. The path leaves out its start, so the walk begins at
            // 0.
            int before = 0;
            for (int cell : Paths().FindPath(0, end)) {
                // std::exchange returns the old cell and stores the new one. For a path of 1, 2
                // this checks that 1 is a neighbour of 0, then that 2 is a neighbour of 1.
                ASSERT_THAT(Cells().CellGetNeighbours(std::exchange(before, cell)), testing::Contains(cell));
                ASSERT_TRUE(Cells().CellGetCanCross(cell));
            }
            // An empty path leaves `before` at 0, which is right only where the fill found no way.
            // The length of the path is not compared with the steps.
            ASSERT_EQ(before, steps[end] < 0 ? 0 : end);
        }
    }
}

// Gaps, overlaps and triangles turned the wrong way all change the signed sum, so one number per
// territory covers them.
TEST_F(RandomGrids, ASurfaceHasItsOutlinesArea)
{
    // The hills bend the surfaces, yet the expected area stays that of the flat outline, because
    // only x and y enter the sum below.
    MakeHills();
    Fuzz fuzz(25);
    while (fuzz.NextRound()) {
        NextMap(fuzz);
        for (const Territory& territory : Territories().All()) {
            const Mesh& mesh = *Surfaces().TerritoryGetGameObject(territory.index)->Get<MeshRenderer>()->SharedMesh();
            const std::vector<std::uint32_t>& corners = mesh.SubMeshes()[0].indices;
            double area = 0;
            for (std::size_t i = 0; i < corners.size(); i += 3) {
                const Vector3 first = mesh.Vertices()[corners[i]];
                // The z part of the cross product is twice the triangle's signed area seen along
                // z. It is subtracted because the surface winds against the outline: for (0,0),
                // (0,1), (1,0) it is -1, which adds 0.5.
                area -= Cross(mesh.Vertices()[corners[i + 1]] - first, mesh.Vertices()[corners[i + 2]] - first).z / 2;
            }
            // The contour is unscaled and the mesh scaled: at a scale of 0.7 by 0.5 the expected
            // area is 0.35 of the contour's.
            const Vector2 scale = grid->Settings().gridScale;
            ASSERT_NEAR(area, territory.region.contour.SignedArea() * scale.x * scale.y, 1e-4);
        }
    }
}

// The ground is 625 by 850 with 8 by 8 hexagons, 100 wide and 100 high. Columns are 75 apart and
// even ones sit 50 higher. Cell (2, 4) is thus at x = 1000 + 50 + 4 * 75 = 1350 and z = -200 + 50
// + 2 * 100 + 50 = 100.
TEST_F(GridTest, CellsLieWhereTheirRowAndColumnSay)
{
    terrain->Object().SetPosition({1000, 5, -200});
    grid->CheckChanges();
    EXPECT_LT(Distance(Cells().CellGetPosition(At(2, 4)), {1350, 5.01f, 100}), 0.01f);
    EXPECT_LT(Distance(Cells().CellGetPosition(At(0, 1)), {1125, 5.01f, -150}), 0.01f);
    EXPECT_LT(Distance(Cells().CellGetVertexPosition(At(2, 4), 0), {1300, 5.01f, 100}), 0.01f)
        << "from the left corner";
    EXPECT_LT(Distance(Cells().SnapToCell({1360, 0, 90}, true, true), {1350, 5.01f, 100}), 0.01f);
    EXPECT_LT(Distance(Cells().CellGetViewportSize(0), {100 / 625.0f, 100 / 850.0f}), 0.001f);
    std::vector<int> inArea;
    Cells().CellGetInArea(Bounds{{1350, 0, 100}, {10, 10, 110}}, &inArea);
    EXPECT_THAT(inArea, ElementsAre(At(1, 4), At(2, 4), At(3, 4)));

    grid->Set(&S::highlightMode, HIGHLIGHT_MODE::Cells);
    Generate(Box, 10, 10);
    // On 10 by 10 cells, with false, an index just below zero wraps: column -1 is 9, and row -1 is
    // row 9, cell 90. Column -11 is too far and gives -1. Without it the values are clamped, so
    // (12, -3) becomes row 9, column 0. The last call takes column before row and does not stop at
    // the row's end: 0 * 10 + 10 is cell 10.
    EXPECT_THAT((std::vector{Cells().CellGetIndex(0, -1, false), Cells().CellGetIndex(-1, 0, false),
                             Cells().CellGetIndex(0, -11, false), Cells().CellGetIndex(12, -3),
                             Cells().CellGetAtPosition(10, 0)->index}),
                ElementsAre(9, 90, -1, 90, 10));
    // Values that cannot be turned into a row or column number must give null.
    for (float far : {NAN, 1e30f, -INFINITY})
        EXPECT_FALSE(Cells().CellGetAtPosition({far, 0, far}, true));
}

TEST_F(GridTest, SettingsKeepTheirLimits)
{
    grid->Set(&S::highlightMode, HIGHLIGHT_MODE::Cells);
    // A count of 0 is raised to 2, and with eight rows that makes 16 cells.
    grid->Set(&S::columnCount, 0);
    EXPECT_EQ(Cells().Count(), 16) << "at once";
    // Unlike the count above, this waits for a frame. The limits then turn 1 and 5000 into 2 and
    // 1000, hence the 2000 cells below.
    grid->SetDimensions(1, 5000);
    EXPECT_EQ(Cells().Count(), 16) << "pending";
    grid->Set(&S::numTerritories, 600);
    grid->Set(&S::heightmapSize, 1000);
    grid->Set(&S::nearClipFadeFallOff, 0);
    grid->Set(&S::gridMinElevationMultiplier, -1);
    grid->Set(&S::CellNormalOffsetRate, 0.055f);
    grid->Set(&S::gridElevation, NAN);
    // Applies what is pending; the cell count read before this would still be 16.
    Frame::Run(0);
    const S& s = grid->Settings();
    // 600 territories are cut to 512. The height map's size becomes 513, a power of two plus one,
    // although 1000 was asked for.
    EXPECT_THAT((std::vector{Cells().Count(), s.numTerritories, s.heightmapSize}), ElementsAre(2000, 512, 513));
    EXPECT_THAT(
        (std::vector{s.nearClipFadeFallOff, s.gridMinElevationMultiplier, s.CellNormalOffsetRate, s.gridElevation}),
        ElementsAre(0.001f, 1, 0.05f, 0));

    Generate(Hexagonal, 10, 10);
    grid->Set(&S::regularHexagons, true);
    grid->Set(&S::regularHexagonsWidth, 40);
    // A regular hexagon 40 wide is 40 * sqrt(3) / 2 = 34.641 high.
    EXPECT_LT(Distance(Cells().CellGetRectWorldSpace(0).Size(), {40, 0, 34.641f}), 0.01f);
}

TEST_F(GridTest, RulesHideCells)
{
    grid->Set(&S::showCells, true);
    // One character per column of row 3, 'x' for visible. The frame comes first, so that rules
    // changed just before the call have taken effect.
    auto visibleInRow = [&] {
        Frame::Run(0);
        std::string row;
        for (int column = 0; column < 8; ++column)
            row += Cells().CellIsVisible(At(3, column)) ? 'x' : '.';
        return row;
    };
    // The ground rises between u = 0.5 and 0.625. The centre of column 4 is at 350 / 625 = 0.56,
    // on the slope; that of column 3 is at 0.44 and that of column 5 at 0.68, both on level
    // ground.
    Shape([](float u, float) { return Clamp01((u - 0.5f) * 8); });   // a cliff under column 4, high ground behind it
    grid->Set(&S::cellsMaxSlope, 0.1f);
    EXPECT_EQ(visibleInRow(), "xxxx.xxx");
    // The slope rule stays on, so column 4 remains hidden while the high columns 5 to 7 go as
    // well.
    grid->Set(&S::cellsMaximumAltitude, 90);
    EXPECT_EQ(visibleInRow(), "xxxx....");

    const AssetRef<Texture2D> mask = Make<Texture2D>(4, 1);
    mask->SetPixel(0, 0, Color::White());
    grid->Set(&S::gridMask, mask);
    EXPECT_EQ(visibleInRow(), "xxx.....");
    // The box reaches from the centre of column 0 at x = 50 to that of column 1 at 125. Column 2
    // starts at 150 and stays visible.
    EXPECT_TRUE(Cells().CellSetVisible(Bounds::FromMinMax({50, 0, 200}, {125, 0, 550}), false));
    EXPECT_EQ(visibleInRow(), "..x.....");
}

TEST_F(GridTest, FrontiersBelongToWhoIsNotNeutral)
{
    grid->Set(&S::showTerritories, true);
    Generate(Box, 2, 4, 4);
    // One string per row and one character per cell. The last column gets no territory, which
    // leaves territory 3 empty though it still exists.
    Paint({"012.", "012."});
    EXPECT_THAT(Territories().TerritoryGetNeighbours(1), ElementsAre(0, 2));
    EXPECT_EQ(Territories().TerritoryGetVertexCount(3), 0) << "it has lost all its cells";
    std::vector<int> cells;
    // Lists the cells of the first territory that touch the second: column 1 of both rows, 0 * 4 +
    // 1 and 1 * 4 + 1.
    Territories().TerritoryGetFrontierCells(1, 2, cells);
    EXPECT_THAT(cells, ElementsAre(1, 5));
    // Two points make a line, hence the halving.
    auto linesByOwner = [&] {
        std::map<int, std::size_t> lines;
        for (const TerritoryMesh& mesh : grid->Lines().territoryMeshes())
            lines[mesh.territoryIndex] = mesh.territoryMeshBorders[0].size() / 2;
        return lines;
    };
    // The frontiers 0-1 and 1-2, two lines each, are shared and go under -1. Territory 0 keeps its
    // left side, top and bottom, 2 + 1 + 1 lines. Territory 1 has only top and bottom, and 2 adds
    // its side toward the unowned column.
    EXPECT_EQ(linesByOwner(), (std::map<int, std::size_t>{{-1, 4}, {0, 4}, {1, 2}, {2, 4}}));

    // With 1 neutral, its frontiers are no longer shared: 0 and 2 own them alone. Without outer
    // borders 0 is left with those 2 lines, and 2 has 4, as its side toward the unowned column
    // still counts as a frontier.
    Territories().TerritorySetNeutral(1, true);
    grid->Set(&S::showTerritoriesOuterBorders, false);
    EXPECT_EQ(linesByOwner(), (std::map<int, std::size_t>{{0, 2}, {2, 4}}));
    EXPECT_THAT(Territories().TerritoryGetNeighbours(1), IsEmpty());
}

TEST_F(GridTest, ATerritoryHasNoOutlineOnlyWhileAllItsCellsAreHidden)
{
    grid->Set(&S::showTerritories, true);
    Generate(Box, 2, 4, 2);
    Paint({"0011", "0011"});
    // Runs a frame before counting, so that the outline has been rebuilt.
    auto cornersAfter = [&](int cell, bool visible) {
        Cells().CellSetVisible(cell, visible);
        Frame::Run(0);
        return Territories().TerritoryGetVertexCount(1);
    };
    const int whole = Territories().TerritoryGetVertexCount(1);
    // Cells 2, 3, 6 and 7 make up territory 1. While 7 is visible the outline stays whole, and
    // hidden cells still count for the frontier of territory 0.
    for (int cell : {2, 3, 6})
        EXPECT_EQ(cornersAfter(cell, false), whole);
    std::vector<int> cells;
    Territories().TerritoryGetFrontierCells(0, 1, cells);
    EXPECT_THAT(cells, ElementsAre(1, 5));
    EXPECT_EQ(cornersAfter(7, false), 0);
    EXPECT_EQ(cornersAfter(2, true), whole);
}

TEST_F(GridTest, ATextureMakesTerritories)
{
    const AssetRef<Texture2D> map = Make<Texture2D>(2, 1);
    map->SetPixels(std::vector{red, blue});
    // The second argument is blue like the right pixel, and the territory made from that pixel is
    // expected to be hidden, yet still counted and found by position.
    grid->CreateTerritories(map.Get(), {0, 0, 1, 0.5f});
    ASSERT_EQ(Territories().Count(), 2);
    EXPECT_EQ(Territories().Get(0)->fillColor, Color(1, 0, 0));
    EXPECT_FALSE(Territories().TerritoryIsVisible(1));
    // x = 500 of 625 lies in the right half, under the second pixel.
    EXPECT_EQ(Territories().TerritoryGetAtPosition({500, 0, 400}, true)->index, 1);
    EXPECT_EQ(Territories().Get(0)->cells.size(), 32u);
}

TEST_F(GridTest, MergedAndRemovedCellsLeaveNoTrace)
{
    grid->Set(&S::colorizeTerritories, true);
    for (GRID_TOPOLOGY topology : {Hexagonal, Box}) {
        Generate(topology, 8, 8, 1);
        // Taken before the merges, because these positions are needed after the cells there have
        // been merged or removed.
        const Vector3 far = Cells().CellGetPosition(At(5, 3)), beside = Cells().CellGetPosition(At(2, 4));
        Cells().CellSetTag(At(5, 3), 7);
        const Handle<GameObject> surface = Surfaces().CellGetGameObject(At(5, 3));
        // The two cells do not touch yet. The loop below works only in this order, as each merge
        // makes the grown cell touch the next row.
        EXPECT_FALSE(Cells().CellMerge(At(2, 3), At(5, 3)));
        for (int row : {3, 4, 5})
            ASSERT_TRUE(Cells().CellMerge(At(2, 3), At(row, 3)));
        EXPECT_EQ(Cells().CellGetAtPosition(far, true)->index, At(2, 3));
        EXPECT_EQ(Cells().CellGetAtPosition(beside, true)->index, At(2, 4));
        EXPECT_THAT(Cells().CellGetNeighbours(At(6, 3)), testing::Contains(At(2, 3)));
        // Both the tag and the surface belonged to a cell that is now merged, so neither may be
        // left.
        EXPECT_FALSE(Cells().CellGetWithTag(7) || surface);
        // 64 cells less the three merged ones. Indexes are not closed up: At(6, 3) and At(2, 4)
        // still mean the same cells.
        EXPECT_EQ(Territories().Get(0)->cells.size(), 61u);

        Cells().CellRemove(At(2, 4));
        EXPECT_FALSE(Cells().CellGetAtPosition(beside, true));
        EXPECT_THAT(Cells().CellGetNeighbours(At(2, 3)), testing::Not(testing::Contains(At(2, 4))));
        // (2, 4) lies straight between the two ends, so the way has to go round it.
        EXPECT_THAT(Paths().FindPath(At(1, 4), At(3, 4)),
                    testing::AllOf(testing::Contains(At(3, 4)), testing::Not(testing::Contains(At(2, 4)))));
    }
}

TEST_F(GridTest, BakedCellsComeBackAndBadOnesLeaveNone)
{
    grid->Set(&S::colorizeTerritories, true);
    Generate(Irregular, 3, 3);
    const Vector3 corner = Cells().CellGetVertexPosition(4, 1);
    Cells().VoronoiSerializeData();
    // A copy, as the setting itself is overwritten below.
    const std::vector<std::uint8_t> baked = grid->Settings().voronoiSerializationData;
    // A new seed would move the corners if the map were built afresh; an unchanged corner shows
    // that the baked cells were used.
    grid->Set(&S::seed, 99);
    grid->Set(&S::showCells, true);
    EXPECT_EQ(Cells().CellGetVertexPosition(4, 1), corner);

    // One byte short: the data must be refused as a whole, with one message and no cells.
    grid->Set(&S::voronoiSerializationData, {baked.begin(), baked.end() - 1});
    grid->GenerateMap();
    Frame::Run(0);
    EXPECT_EQ(Cells().Count(), 0);
    EXPECT_THAT(TakeLog(), ElementsAre(testing::StartsWith("baked cells: ")));

    Fuzz fuzz(300);
    while (fuzz.NextRound()) {
        // Some damage still leaves readable cells, so nothing is expected of the map itself. The
        // calls below must cope with anything from no cells to oddly joined ones, with one message
        // at most.
        const std::string damaged = fuzz.Damaged({baked.begin(), baked.end()});
        grid->Set(&S::voronoiSerializationData, {damaged.begin(), damaged.end()});
        grid->GenerateMap(true);
        Paths().FindPath(0, 5);
        Cells().CellMerge(0, Cells().CellGetNeighbours(0).empty() ? 1 : Cells().CellGetNeighbours(0)[0]);
        EXPECT_LE(TakeLog().size(), 1u);
    }
}

TEST_F(GridTest, TheConfigurationTextKeepsWhatAShortRecordLacks)
{
    grid->Set(&S::colorizeTerritories, true);
    Generate(Box, 2, 2, 4);
    // The fields of a record are visible, territory, alpha, red, green, blue, can be crossed, and
    // tag.
    const std::string text = "1,0,0.000,0.000,0.000,0.000,0,5;0,1,1.000,1.000,1.000,1.000,1,0;"
                             "1,3,0.500,1.000,0.000,0.250,1,-2;1,-1,0.000,0.000,0.000,0.000,0,0";
    CellSetConfigurationData(*grid, text);
    EXPECT_EQ(CellGetConfigurationData(*grid), text);
    EXPECT_EQ(Cells().CellGetWithTag(5)->index, 0);

    // Three records for four cells cause the message. The first changes only the visibility of
    // cell 0, the second also names a territory, and with the list {2} the third has no effect.
    CellSetConfigurationData(*grid, "0;1,2;0,1", std::vector{2});
    EXPECT_THAT(TakeLog(), ElementsAre("Vorls 2D Config component has different cell count than grid itself."));
    // The first record takes 32 characters with its semicolon and "0,1" three more, so from 35 on
    // the old text must be unchanged.
    EXPECT_EQ(CellGetConfigurationData(*grid), "0,0,0.000,0.000,0.000,0.000,0,5;1,2" + text.substr(35));

    Fuzz fuzz(300);
    while (fuzz.NextRound()) {
        CellSetConfigurationData(*grid, fuzz.Damaged(text));
        CellSetSettings(*grid, ParseConfigEntries(fuzz.Damaged(text)));
    }
    TakeLog();
}

TEST_F(GridTest, AConfigComponentSetsTheCellsOfEveryNewMap)
{
    grid->Set(&S::colorizeTerritories, true);
    // Four records of different length: what a record lacks keeps its default, such as the plain
    // Color() of cell 1.
    grid->Object().Add(ClassOf<VMRConfig>(), [](Component& added) {
        static_cast<VMRConfig&>(added).config = "1,7,0.5,1,0,0,2,9;0,2;1,1,1,0,0,1;1";
    });
    Generate(Box, 2, 2);
    const std::vector<VMRConfigEntry> cells = CellGetSettings(*grid);
    EXPECT_TRUE(cells[0].visible && cells[0].tag == 9 && cells[0].color == Color(1, 0, 0, 0.5f) && !cells[0].canCross);
    EXPECT_TRUE(!cells[1].visible && cells[1].territoryIndex == 2 && cells[1].color == Color());
    // The first record names territory 7, so there must be at least 8.
    EXPECT_EQ(grid->Settings().numTerritories, 8);
    EXPECT_THAT(Territories().Get(7)->cells, ElementsAre(0));
    // Letters are not refused: "1a" gives 1 * 10 + ('a' - '0') = 10 + 49 = 59. Too large a number
    // wraps: 4294967297 is 2^32 + 1 and gives 1.
    EXPECT_THAT((std::vector{Misc::FastConvertToInt("-12"), Misc::FastConvertToInt("1a"), Misc::FastConvertToInt(""),
                             Misc::FastConvertToInt("4294967297")}),
                ElementsAre(-12, 59, 0, 1));
}

TEST_F(GridTest, TheLookUpFollowsTheTerrainAtOnce)
{
    // The changes add up, each made on the terrain as the one before left it. Only the resizing
    // runs a frame; after a move or a turn the look-up must be right without one.
    const std::function<void()> changes[] = {
        [] {},
        [&] {
            terrain->Object().SetPosition({130, 5, -210});
        },
        [&] {
            terrain->Transform().SetEulerAngles({0, 30, 0});
        },
        [&] {
            terrain->Data()->SetSize({400, 100, 500});
            Frame::Run(0);
        },
    };
    grid->Set(&S::colorizeTerritories, true);
    for (const auto& change : changes) {
        change();
        for (int cell : {27, 0, 63})
            EXPECT_EQ(Cells().CellGetAtPosition(Cells().CellGetPosition(cell), true), Cells().Get(cell));
    }
}

TEST_F(GridTest, AGridDrawnTowardTheCameraComesToRest)
{
    const Vector3 flat = grid->Object().Position();
    grid->Set(&S::gridCameraOffset, 3);   // beyond the camera
    const Vector3 lifted = grid->Object().Position();
    // About 750, with a wide margin.
    EXPECT_NEAR(lifted.y - flat.y, 3 * 0.001f * 500 * 500, 150);
    // A further frame must not lift the grid again from where it already is, or it would creep
    // toward the camera.
    Frame::Run(0);
    EXPECT_EQ(grid->Object().Position(), lifted);
    grid->Set(&S::gridCameraOffset, 0);
    EXPECT_EQ(grid->Object().Position(), flat);
}

TEST_F(GridTest, AGridThatWasNeverActiveIsFoundAndTakesItsTemplatesMaterials)
{
    GameObject& copy = Scene::BuildDormant("copy");
    copy.SetActive(false);
    copy.Add<MeshRenderer>().SetSharedMesh(grid->Object().Get<MeshRenderer>()->SharedMesh());
    Velmorant& sleeper = copy.Add<Velmorant>();
    const AssetRef<Material> own = Unlit(Color::White());
    sleeper.Materials().supplied["coloredMatGroundCell"] = own;
    // The dormant grid is checked with no other grid around. `grid` must not be used from here on.
    DestroyNow(&grid->Object());
    EXPECT_EQ(Velmorant::instance(), nullptr) << "a template is no grid of the scene";

    Scene::Wake(copy);
    ASSERT_EQ(Velmorant::instance(), &sleeper);
    const GameObject* surface = sleeper.Surfaces().CellToggleRegionSurface(0, true, {1, 0, 0});
    ASSERT_NE(surface, nullptr);
    // The surface is red with the supplied shader, while the supplied material stays white: the
    // colour went into another material.
    EXPECT_EQ(surface->Get<MeshRenderer>()->SharedMaterial()->GetShader(), own->GetShader());
    EXPECT_EQ(own->MainColor(), Color::White());
}

TEST_F(GridTest, AMeshTerrainIsReadBack)
{
    // A ramp of 100 by 60 that rises by 20 toward +x, beside a mesh that is no part of it.
    Scene::Clear();
    GameObject::Create("camera").Add<Camera>();
    GameObject& land = GameObject::Create("land");
    land.SetPosition({10, 5, 20});
    for (const char* name : {"slope 1", "tower"}) {
        // The tower is far higher than the slope, so that reading it by mistake would spoil the
        // heights: 5 + 56 * 3 instead of 5 + 56 * 0.2.
        const float top = *name == 's' ? 20 : 300;
        const SurfaceMesh ramp{{{0, 0, 0}, {0, 0, 60}, {100, top, 60}, {100, top, 0}}, {0, 1, 2, 0, 2, 3}};
        Drawing::AddRenderer(GameObject::Create(name, &land), Drawing::CreateMesh(ramp), Unlit(Color::White()), 0);
    }
    // The land is inactive when the grid gets it, and is read only after it has been woken and a
    // frame has run.
    land.SetActive(false);
    grid = Velmorant::InstantiateTemplate();
    grid->Set(&S::heightmapSize, 64);
    grid->Set(&S::terrainObject, &land);
    land.SetActive(true);
    Frame::Run(0);

    EXPECT_EQ(grid->Settings().terrainObjectsPrefix, "slope");
    const Vector3 center = Cells().CellGetPosition(At(4, 4));
    // The centre of column 4 is at 350 / 625 = 0.56 of the width, which is 56 of 100.
    EXPECT_NEAR(center.x, 10 + 56, 0.01);
    EXPECT_NEAR(center.y, 5 + 56 * 0.2, 0.4);
    EXPECT_LT(Distance(Cells().CellGetNormal(At(4, 4)), Vector3{-0.2f, 1, 0}.Normalized()), 0.01f);
    EXPECT_EQ(Cells().CellGetAtPosition(center, true)->index, At(4, 4));
    const Vector3 corner = Cells().CellGetVertexPosition(At(7, 4), 4);
    EXPECT_NEAR(corner.y, 5 + (corner.x - 10) * 0.2, 0.4) << "on the far edge";
    const GameObject& piece = land.Transform().Child(0)->Object();
    EXPECT_TRUE(piece.Layer() == 0 && piece.Get<MeshCollider>() &&
                piece.Get<Renderer>()->SharedMaterial()->GetShader()->Name() == "Unlit");

    // Reading must also work with no material slot or an empty one. The land rises by 1 in each
    // pass, so heights are measured from it.
    for (std::size_t slots : {0, 1}) {
        piece.Get<Renderer>()->SetSharedMaterials(std::vector<AssetRef<Material>>(slots));
        land.SetPosition(land.Position() + Vector3::Up());   // so that it is read again
        Frame::Run(0);
        EXPECT_NEAR(Cells().CellGetPosition(At(4, 4)).y - land.Position().y, 56 * 0.2, 0.4) << slots << " empty slots";
    }
}

TEST_F(GridTest, FlatGroundNeedsFewPoints)
{
    RoughnessMap map;
    std::vector<float> heights(513 * 513);
    map.CalculateTerrainRoughness(heights, 513, 0.01f);
    // Blocks are 8 samples wide and numbered 0 to 63. On flat ground the spacing reaches to the
    // last block, 63 - 10 = 53, and is never less than 1.
    EXPECT_FLOAT_EQ(map.Spacing(5, 10) * 513 / 8, 53);
    EXPECT_FLOAT_EQ(map.Spacing(5, 63) * 513 / 8, 1);
    // Sample (44, 84) lies in block (5, 10). Its neighbours count as rough too, so the flat run
    // from block 7 ends at 9, a spacing of 2.
    heights[44 * 513 + 84] = 1;
    map.CalculateTerrainRoughness(heights, 513, 0.01f);
    EXPECT_FLOAT_EQ(map.Spacing(6, 11) * 513, 1) << "the rough block's neighbours too";
    EXPECT_FLOAT_EQ(map.Spacing(5, 7) * 513 / 8, 2) << "a flat run ends before it";
}

}   // namespace
}   // namespace grid
