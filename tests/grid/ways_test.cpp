/*
 * Tests finding ways, ranges and lines of sight between cells. Ways and ranges are mostly judged
 * by the cells they list and by their cost, with cells blocked, sides made dearer or handlers
 * adding to a step. Costs and counts follow from the layout: hexagons have six neighbours and
 * boxes eight. The finders are also tried with handlers that throw or replace the cells, on a
 * large map, and with sizes that don't fit.
 */
#include "grid_test.h"

namespace grid {
namespace {

using enum CELL_SIDE;

class Ways : public GridTest
{
protected:
    void SetUp() override
    {
        GridTest::SetUp();
        grid->Set(&S::colorizeTerritories, true);
    }
    // Leaves the cells in `way` and returns the cost. It starts at -1, so the 0 expected for a
    // failed search shows that FindPath has written it.
    float Cost(int start, int end, const PathOptions& options = {})
    {
        float cost = -1;
        Paths().FindPath(start, end, way, cost, options);
        return cost;
    }

    std::vector<int> way;
};

TEST_F(Ways, FollowLimitsGroupsAndCrossability)
{
    EXPECT_EQ(Cost(At(0, 2), At(3, 2)), 3);
    // The start isn't listed, the end is; here the cost equals the number of cells.
    EXPECT_THAT(way, ElementsAre(At(1, 2), At(2, 2), At(3, 2)));
    EXPECT_EQ(Cost(At(0, 2), At(3, 2), {.maxSteps = 2}), 0);
    EXPECT_EQ(Cost(At(0, 2), At(3, 2), {.maxSearchCost = 2.5f}), 0);
    EXPECT_EQ(Cost(At(0, 2), At(3, 2), {.cellGroupMask = 2}), 0);

    Cells().CellSetCanCross(At(1, 2), false);
    // Round the blocked cell by column 3: (1, 3), (2, 3), (3, 3), then (3, 2).
    EXPECT_EQ(Cost(At(0, 2), At(3, 2)), 4);
    EXPECT_EQ(Cost(At(0, 2), At(3, 2), {.canCrossCheckType = CanCrossCheckType::IgnoreCanCrossCheckOnAllCells}), 3);
    // Ignoring the check on all cells lets a way pass through a blocked cell but not end in one;
    // that takes the other option.
    EXPECT_EQ(Cost(At(0, 2), At(1, 2), {.canCrossCheckType = CanCrossCheckType::IgnoreCanCrossCheckOnAllCells}), 0);
    EXPECT_EQ(Cost(At(0, 2), At(1, 2), {.canCrossCheckType = CanCrossCheckType::ignoreCanCrossCheckOnStartAndEndCells}),
              1);
}

TEST_F(Ways, PayForSidesDiagonalsAndHandlers)
{
    // Counts in this direction only, and is found on the side by which cell (1, 2) is entered.
    Cells().CellSetCrossCost(At(0, 2), At(1, 2), 1.5f);
    EXPECT_EQ(Cost(At(0, 2), At(1, 2)), 1.5f);
    EXPECT_EQ(Cost(At(1, 2), At(0, 2)), 1);
    EXPECT_EQ(Cost(At(0, 2), At(1, 2), {.ignoreCellCosts = true}), 1);
    EXPECT_EQ(Cells().CellGetSideCrossCost(At(1, 2), Bottom), 1.5f);

    Generate(GRID_TOPOLOGY::Box, 5, 3);   // another width, so another finder
    // Two diagonal steps of 1.4 each.
    EXPECT_FLOAT_EQ(Cost(0, 8), 2.8f);
    Paths().OnPathFindingCrossCell.Add([](Velmorant&, int) { return 99; });
    // The answer of the handler added last counts, so the 99 is ignored. A step of 1 - 5 is held
    // at 0, and the way goes round cell 4, which would add 10. Once this handler is removed, a
    // step costs 1 + 99.
    const auto last = Paths().OnPathFindingCrossCell.Add([](Velmorant&, int cell) { return cell == 4 ? 10 : -5; });
    EXPECT_EQ(Cost(0, 8), 0) << "no step costs less";
    EXPECT_THAT(way, testing::AllOf(testing::Not(testing::Contains(4)), testing::Contains(8)));
    Paths().OnPathFindingCrossCell.Remove(last);
    EXPECT_EQ(Cost(0, 1), 100);
}

TEST_F(Ways, AHandlerMayThrowSearchOrReplaceTheCells)
{
    const std::function<void()> deeds[] = {[] { throw std::runtime_error("no"); },
                                           [&] { Generate(GRID_TOPOLOGY::Box, 2, 2); }};
    for (const auto& deed : deeds) {
        // A search begun inside a search finds nothing. Only then does the deed throw or replace
        // the cells, which also leaves the outer search without a way.
        const auto token = Paths().OnPathFindingCrossCell.Add([&](Velmorant&, int) {
            EXPECT_THAT(Paths().FindPath(0, 1), IsEmpty());
            return deed(), 0;
        });
        RunLogged([&] { EXPECT_THAT(Paths().FindPath(60, 3), IsEmpty()); });
        Paths().OnPathFindingCrossCell.Remove(token);
        // After the handler is gone the finder must work again, the second time on the new grid of
        // 2 by 2.
        EXPECT_THAT(Paths().FindPath(0, 1), ElementsAre(1));
    }
    EXPECT_EQ(TakeLog().size(), 1u);
}

TEST_F(Ways, OnALargeMapEachCellIsVisitedAFewTimesAtMost)
{
    constexpr int side = 400, goal = side * side - 1;
    Generate(GRID_TOPOLOGY::Hexagonal, side, side);
    // Blocks column 300 from bottom to top, so the goal can't be reached and the search runs
    // through all 300 columns before it.
    for (int row = 0; row < side; ++row)
        Cells().CellSetCanCross(row * side + 300, false);
    int asked = 0;
    Paths().OnPathFindingCrossCell.Add([&](Velmorant&, int) { return ++asked, 0; });
    EXPECT_THAT(Paths().FindPath(0, goal), IsEmpty());
    // These are 120000 cells and 720000 questions for one visit each, so the limit allows fewer
    // than three visits a cell.
    EXPECT_LT(asked, 2000000) << "six neighbours a visit";
    Cells().CellSetCanCross(300, true);
    // 300 steps along row 0 to the gap, then 99 columns more, which also climb 99 half rows. The
    // 349 rows left are climbed straight: 300 + 99 + 349 = 748.
    EXPECT_THAT(Paths().FindPath(0, goal), testing::SizeIs(748)) << "the shortest way round";
}

TEST_F(Ways, FindersRefuseCellsThatDontFit)
{
    EXPECT_THROW(PathFinderFastIrregular(nullptr), std::invalid_argument);
    PathFinderFast finder(&Cells(), 8, 8);
    finder.SetCalcMatrix(&Cells());
    Generate(GRID_TOPOLOGY::Box, 4, 6);
    EXPECT_THROW(finder.SetCalcMatrix(&Cells()), std::invalid_argument);
    // 6 by 4 makes the right number of cells, 24, and is still refused.
    EXPECT_THROW(PathFinderFast(&Cells(), 6, 4), std::invalid_argument);
}

TEST_F(Ways, ANiceWayTurnsOnlyWhereItMust)
{
    EXPECT_THAT(*Paths().FindNicePath(At(0, 0), At(7, 7)), ElementsAre(At(7, 7)));
    // The wall leaves rows 6 and 7 open, so the way must climb to its end and come down again.
    for (int row = 0; row < 6; ++row)
        Cells().CellSetCanCross(At(row, 4), false);
    const std::vector<int> turns = *Paths().FindNicePath(At(0, 0), At(0, 7));
    ASSERT_THAT(turns, testing::SizeIs(testing::AllOf(testing::Ge(2), testing::Le(4))));
    EXPECT_EQ(turns.back(), At(0, 7));
    EXPECT_GE(Cells().CellGetRow(turns[0]), 5) << "at the end of the wall";
    EXPECT_FALSE(Paths().FindNicePath(At(0, 4), At(0, 4)));

    // Among small irregular cells: round a wall of them.
    Generate(GRID_TOPOLOGY::Irregular, 8, 8);
    // Set after Generate, which makes this the product of rows and columns.
    grid->Set(&S::numCells, 4000);
    grid->CheckChanges();
    // Centres are in the grid's own space, from -0.5 to 0.5. The wall stands along x = 0 and is
    // open above 0.3, so the straight line between the two cells is barred.
    for (const Cell& cell : Cells().All())
        Cells().CellSetCanCross(cell.index, std::abs(cell.center.x) > 0.01f || cell.center.y > 0.3f);
    auto at = [&](float x) { return Cells().CellGetAtPosition({x, 0, 0}, false)->index; };
    int from = at(-0.2f);
    const std::vector<int> stops = *Paths().FindNicePath(from, at(0.2f));
    // The stops are joined by straight lines, so 100 points along each are tested for a blocked
    // cell.
    for (int to : stops) {
        const Vector3 start = Cells().CellGetPosition(from), end = Cells().CellGetPosition(to);
        for (float share = 0; share < 1; share += 0.01f)
            ASSERT_TRUE(Cells().CellGetAtPosition(Lerp(start, end, share), true)->canCross);
        from = to;
    }
}

TEST_F(Ways, RangesGoFromTheOutsideIn)
{
    // 6 cells in the first ring and 12 in the second. With INT_MAX steps it is all 64 cells but
    // the one in the middle, and the limit must not overflow.
    EXPECT_EQ(Paths().CellGetNeighbours(At(4, 4), way, {.maxSteps = 2}), 18);
    EXPECT_EQ(Paths().CellGetNeighbours(At(4, 4), way, {.maxSteps = INT_MAX}), 63);
    EXPECT_EQ(Paths().CellGetNeighboursWithinRange(At(4, 4), 2, 2)->size(), 12u);

    Generate(GRID_TOPOLOGY::Box, 8, 8);
    Cells().CellSetCanCross(At(3, 4), false);
    Paths().CellGetNeighbours(At(4, 4), way, {.maxSteps = 1}, 4);
    // The ring is walked from its lower right corner, left along the bottom and then up. The
    // blocked cell is skipped, and the walk stops at the 4 cells asked for, though 7 are open.
    EXPECT_THAT(way, ElementsAre(At(3, 5), At(3, 3), At(4, 3), At(5, 3)));

    Generate(GRID_TOPOLOGY::Irregular, 8, 8);
    Paths().CellGetNeighbours(20, way, {.maxSteps = 1});
    EXPECT_THAT(way, testing::UnorderedElementsAreArray(Cells().CellGetNeighbours(20)));
}

TEST_F(Ways, SightEndsAtBlockedCellsAndSides)
{
    GridSight& sight = grid->Sight();
    CellLine line;
    EXPECT_TRUE(sight.CellGetLineOfSight(At(0, 2), At(3, 2), line));
    EXPECT_THAT(line.cellIndices, ElementsAre(At(1, 2), At(2, 2), At(3, 2)));

    Cells().CellSetCanCross(At(3, 2), false);
    EXPECT_FALSE(sight.CellGetLineOfSight(At(0, 2), At(3, 2), line, {.checkLastCell = true}));
    std::vector<int> targets{At(5, 2), At(3, 2), -4, At(1, 2)};
    sight.CellTestLineOfSight(At(0, 2), targets);
    // The blocked cell itself is seen, as the last cell isn't checked here. What lies behind it is
    // dropped, and so is -4, which is no cell; the others keep their order.
    EXPECT_THAT(targets, ElementsAre(At(3, 2), At(1, 2)));

    // The top of (1, 2) and the bottom of (2, 2) are one side, so it blocks whichever cell it was
    // set from.
    sight.CellSetSideBlocksLOS(At(1, 2), Top, true);
    EXPECT_TRUE(sight.CellGetSideBlocksLOS(At(2, 2), Bottom));
    EXPECT_FALSE(sight.CellGetLineOfSight(At(2, 2), At(0, 2), line));

    // On boxes, past a post: a corner of the end is in sight, its centre is not.
    Generate(GRID_TOPOLOGY::Box, 8, 8);
    Cells().CellSetCanCross(At(1, 3), false);
    // From centre to centre the line crosses column 3 within row 1, right through the post.
    // Towards the lower corner of the end it stays in row 0.
    EXPECT_FALSE(sight.CellGetLineOfSight(At(0, 0), At(1, 4), line));
    EXPECT_TRUE(sight.CellGetLineOfSight(At(0, 0), At(1, 4), line, {.exhaustiveCheck = true}));
    sight.CellGetLine(0, 2, line);
    // The line is reused from the searches above, so its old points must be gone. Two steps give
    // two points each, plus the start.
    EXPECT_EQ(line.worldPositions.size(), 5u);
}

}   // namespace
}   // namespace grid
