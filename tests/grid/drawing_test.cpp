/*
 * Checks what the grid puts on screen: the colours of cell surfaces during and after animations,
 * the band round blocked ground, and the outlines of regions. The tests change cells or settings
 * and then read back a colour, or the vertices of a mesh. Where blocked ground is drawn, Rim
 * fetches the mesh by its place below the grid, so the drawing has to come first.
 */
#include "engine/core/meanwhile.h"
#include "grid_test.h"

namespace grid {
namespace {

class Drawn : public GridTest
{
protected:
    LogicRegions& Regions() const { return grid->Regions(); }

    /// The mesh of the only outline of blocked ground.
    const Mesh& Rim() const
    {
        // The path is followed without a test for null, so call this only once blocked ground has
        // been drawn, and call it again after a redraw.
        return *grid->Transform()
                    .Find("Territories_inQ7_canCrossOrNot/flayer_inQ7")
                    ->Object()
                    .Get<MeshRenderer>()
                    ->SharedMesh();
    }
};

TEST_F(Drawn, HidingASurfaceEndsItsAnimation)
{
    grid->Set(&S::colorizeTerritories, true);
    Surfaces().TerritoryHideRegionSurfaces();
    const int cell = At(3, 2), territory = Cells().CellGetTerritoryIndex(cell);
    Surfaces().TerritoryToggleRegionSurface(territory, true, {0, 0, 1});
    Surfaces().TerritoryBlink(territory, {1, 0, 0}, 0.4f, 2);
    EXPECT_EQ(CellColor(cell, 0.2f), red);
    Surfaces().TerritoryHideRegionSurface(territory);
    // Read over several frames, as an animation still running might show its colour in only some
    // of them.
    for (int frame = 0; frame < 5; ++frame)
        EXPECT_EQ(CellColor(cell, 0.2f), black);
}

TEST_F(Drawn, TheHighlightOutlastsAnAnimation)
{
    grid->Set(&S::highlightMode, HIGHLIGHT_MODE::Cells);
    grid->Set(&S::cellHighlightColor, {0, 1, 0});
    const int cell = At(3, 2);
    grid->Pointer().HighlightCellRegion(cell);
    Surfaces().CellFlash({cell, At(5, 5)}, {1, 0, 0}, 0.2f, 1, {0, 0, 1});
    // Half of the 0.2 has passed, so the colour is midway between red and blue, 127.5 rounded to
    // 128.
    EXPECT_THAT(CellColor(At(5, 5), 0.1f), IsAbout(128, 0, 128));
    EXPECT_EQ(CellColor(cell, 0.2f), green);
}

TEST_F(Drawn, CellsFollowTheScaleWhileNothingIsShown)
{
    grid->Set(&S::gridScale, {0.5f, 0.5f});
    // Scaling goes about the ground's centre. Cell 0 is at (50, 100) on ground of 625 by 850:
    // 312.5 - 262.5 / 2 = 181.25 and 425 - 325 / 2 = 262.5.
    EXPECT_LT(Distance(Cells().CellGetPosition(0), {181.25f, 0, 262.5f}), 0.1f);
}

TEST_F(Drawn, ANiceWayJumpsNoWallOnAScaledGrid)
{
    grid->Set(&S::gridScale, {0.1f, 0.1f});
    // The wall fills rows 0 to 6 of column 3. Row 7 is the only opening, so a way that misses (7,
    // 3) has jumped the wall.
    for (int row = 0; row < 7; ++row)
        Cells().CellSetCanCross(At(row, 3), false);
    EXPECT_THAT(Paths().FindNicePath(At(0, 0), At(0, 6)).value(), testing::Contains(At(7, 3)));
}

TEST_F(Drawn, TheBandIsOpaqueInsideBlockedGroundAndFadesOutwards)
{
    grid->Set(&S::colorizeTerritories, true);
    grid->Set(&S::useGeometryShaders, false);
    for (GRID_TOPOLOGY topology : {GRID_TOPOLOGY::Hexagonal, GRID_TOPOLOGY::Box}) {
        Generate(topology, 8, 8, 1);
        grid->Set(&S::gridScale, {0.6f, 0.5f});
        grid->Set(&S::gridCenter, {0.1f, -0.2f});
        // Four joined cells. As boxes they have an outline of 10 corners, as hexagons one of 16,
        // and the band has an inner and an outer vertex at each: 20 and 32.
        for (int cell : {At(3, 2), At(4, 2), At(5, 2), At(4, 3)})
            Cells().CellSetCanCross(cell, false);
        grid->Set(&S::territoryFrontiersThickness, topology == GRID_TOPOLOGY::Box ? 3 : 4);

        const Mesh& band = Rim();
        ASSERT_EQ(band.Vertices().size(), topology == GRID_TOPOLOGY::Box ? 20u : 32u);
        // The cell under each vertex tells which side of the rim it is on: opaque over blocked
        // ground, transparent over ground that can be crossed.
        for (std::size_t i = 0; i < band.Vertices().size(); ++i)
            EXPECT_EQ(band.Colors()[i].a, Cells().CellGetAtPosition(band.Vertices()[i])->canCross ? 0 : 255);
    }

    // The boxes of the last round are still there. Drawn as lines, each of the ten sides has its
    // own four vertices instead of sharing corners.
    const Meanwhile asLine(LogicRegions::DRAW_Q7_CROSS_OR_NOT_LINES, true);
    Regions().DrawQ7FrontierCrossOrNot();
    EXPECT_EQ(Rim().Vertices().size(), 40u) << "ten thick lines of four vertices";
    TerritoryMesh crossable;
    Regions().Q7TestMeshGen_CrossOrNotVersion(crossable, LogicRegions::Crossable);
    EXPECT_EQ(crossable.territoryMeshBorders.size(), 2u) << "the grid's edge, and the rim";
}

TEST_F(Drawn, ARegionHasOneOutlineRoundItsTerritories)
{
    grid->Set(&S::colorizeTerritories, true);
    Generate(GRID_TOPOLOGY::Box, 2, 3);
    Paint({"012", "012"});
    // Puts territory 1 into region 0, which then covers the first two of the three columns.
    Regions().SetLIDByTID(1, 0);
    for (int LID : {2, 0, 7})
        Regions().SetLIDColor(LID, Color::White());
    Regions().DrawQ7FrontierDoubleLines();
    // The meshes follow the order in which the colours were set. Region 7 has a colour but no
    // territories, and so no mesh.
    ASSERT_THAT(Regions().MapTMToLID(), ElementsAre(2, 0));
    const std::vector<Vector3>& outline = Regions().GetLIDMeshes()[1].territoryMeshBorders.at(0);
    // Two by two cells have 8 outer sides with two points each; the line between the joined
    // territories is not drawn.
    EXPECT_EQ(outline.size(), 16u);
    for (const Vector3& point : outline)
        EXPECT_TRUE(point.x > -0.49f && point.x < 0.16f && std::abs(point.y) < 0.49f);

    // The smaller side of a cell: a third of the width here, as a row takes half the height.
    EXPECT_FLOAT_EQ(Regions().MaxOffset(), 1.0f / 3);
    Generate(GRID_TOPOLOGY::Box, 8, 8);
    EXPECT_FLOAT_EQ(Regions().MaxOffset(), 1.0f / 8);
}

}   // namespace
}   // namespace grid
