/*
 * Ties the grid's settings to their names in files, their limits and what follows from a change,
 * in one constant table. Velmorant::Describe walks the rows through All and registers a property
 * for each. Velmorant::Set asks Of for the row of a member, lets the row's Store limit and write
 * the value, and hands the row to SettingChanged when Store reports a change. A value that comes
 * in through a property passes Limited alone, so it sets off no effect.
 */
#include "grid/component/settings_table.h"

namespace grid {

namespace {

using S = GridSettings;
using enum SettingEffect;

// The same bounds as the defaults in SettingRow, spelled out for rows that need a rule, which
// comes after them. Change both places together.
constexpr float lowest = -1e30f, highest = 1e30f;

// A positional row gives field, member, effect, least, most and rule, in that order; a designated
// one skips what keeps its default. By default a number is clamped: for `_numCells`, 1 becomes 2
// and 50000 becomes 20000. Under NotBelowLeast, -1 for `_gridMinElevationMultiplier` leaves the
// old value instead of storing 0. Under Coarse, Store ignores a step of `_cellNormalOffsetRate`
// from 0.5 to 0.505 but takes one to 0.52. The field is the name in files and may differ from the
// member's, as `_cellRowCount` does from `rowCount`, so renaming a member doesn't call for
// renaming its field.
constexpr SettingRow settingRows[] = {
    {"_gridTopology", &S::gridTopology, Regenerate},
    {"_cellRowCount", &S::rowCount, RegenerateNow, 2, MAX_ROWS_OR_COLUMNS},
    {"_cellColumnCount", &S::columnCount, RegenerateNow, 2, MAX_ROWS_OR_COLUMNS},
    {"_numCells", &S::numCells, Regenerate, 2, 20000},
    {"_seed", &S::seed, Regenerate},
    {"_evenLayout", &S::evenLayout, Regenerate},
    {"_regularHexagons", &S::regularHexagons, Place},
    {"_hexSize", &S::hexSize},
    {"_regularHexagonsWidth", &S::regularHexagonsWidth, Place},
    {"_gridRelaxation", &S::gridRelaxation, Regenerate},
    {"_gridCurvature", &S::gridCurvature, Regenerate},
    {"_voronoiSites", &S::voronoiSites, Regenerate},
    {"_voronoiSerializationData", &S::voronoiSerializationData},
    {"_cellSize", &S::cellSize, CellSize},

    {"_gridMask", &S::gridMask, Mask},
    {"_gridMaskUseScale", &S::gridMaskUseScale, RedrawNow},
    {"_cellsMaxSlope", &S::cellsMaxSlope, Slope},
    {"_cellsMinimumAltitude", &S::cellsMinimumAltitude, Altitude},
    {"_cellsMaximumAltitude", &S::cellsMaximumAltitude, Altitude},
    {"_cellsMinimumAltitudeClampVertices", &S::cellsMinimumAltitudeClampVertices, Altitude},
    {"_cellsMaximumAltitudeClampVertices", &S::cellsMaximumAltitudeClampVertices, Altitude},
    {"territoriesHideNeutralCells", &S::territoriesHideNeutralCells},

    {"_numTerritories", &S::numTerritories, Regenerate, 1, MAX_TERRITORIES},
    {"territoriesTexture", &S::territoriesTexture},
    {"territoriesTextureNeutralColor", &S::territoriesTextureNeutralColor},
    {"_allowTerritoriesInsideTerritories", &S::allowTerritoriesInsideTerritories},

    {"_terrainObject", &S::terrainObject, Terrain},
    {"_terrain", &S::terrain, Terrain},
    {"_terrainObjectsPrefix", &S::terrainObjectsPrefix, Terrain},
    {.field = "_terrainMeshPivot", .member = &S::terrainMeshPivot, .effect = Pivot, .marksDirty = false},
    {.field = "_heightmapSize", .member = &S::heightmapSize, .rule = SettingRow::Fitted},
    {"_gridCenter", &S::gridCenter, Place},
    {"_gridScale", &S::gridScale, Place},
    {"_gridElevation", &S::gridElevation, Refit},
    {"_gridElevationBase", &S::gridElevationBase, Refit},
    {"_gridMinElevationMultiplier", &S::gridMinElevationMultiplier, RedrawNow, 0, highest, SettingRow::NotBelowLeast},
    {"_gridCameraOffset", &S::gridCameraOffset, Refit},
    {"_gridNormalOffset", &S::gridNormalOffset, Redraw},
    {"_gridRoughness", &S::gridRoughness, Redraw},
    {"cameraMain", &S::cameraMain},

    {"_showCells", &S::showCells, ShowCells},
    {"_cellBorderColor", &S::cellBorderColor, Colors},
    {"_cellBorderThickness", &S::cellBorderThickness, CellThickness},
    {"_showTerritories", &S::showTerritories, ShowTerritories},
    {"_showTerritoriesOuterBorder", &S::showTerritoriesOuterBorders, Redraw},
    {"_territoryFrontierColor", &S::territoryFrontiersColor, Colors},
    {"_territoryDisputedFrontierColor", &S::territoryDisputedFrontierColor, Colors},
    {"_territoryFrontiersThickness", &S::territoryFrontiersThickness, FrontierThickness},
    {"_cellNormalOffsetRate", &S::CellNormalOffsetRate, RegionOffset, lowest, highest, SettingRow::Coarse},
    {"_useGeometryShaders", &S::useGeometryShaders, GeometryShaders},
    {"_nearClipFadeEnabled", &S::nearClipFadeEnabled, Materials},
    {"_nearClipFade", &S::nearClipFade, Materials, 0},
    {"_nearClipFadeFallOff", &S::nearClipFadeFallOff, Materials, 0.001f},
    {"_farFadeEnabled", &S::farFadeEnabled, Materials},
    {"_farFadeDistance", &S::farFadeDistance, Materials, 0},
    {"_farFadeFallOff", &S::farFadeFallOff, Materials, 0.001f},

    {"_colorizeTerritories", &S::colorizeTerritories, Colorize},
    {"_colorizedTerritoriesAlpha", &S::colorizedTerritoriesAlpha, ColorizedAlpha},
    {"_transparentBackground", &S::transparentBackground, RedrawNow},
    {.field = "_sortingOrder", .member = &S::sortingOrder, .effect = RedrawNow, .marksDirty = false},
    {"_gridMeshDepthOffset", &S::gridMeshDepthOffset, Materials},
    {"_gridSurfaceDepthOffset", &S::gridSurfaceDepthOffset, Materials},
    {"_gridSurfaceDepthOffsetTerritory", &S::gridSurfaceDepthOffsetTerritory, Materials},
    {"canvasTexture", &S::canvasTexture},
    {"textures", &S::textures},

    {"_highlightMode", &S::highlightMode, HighlightMode},
    {"_highlightEffect", &S::highlightEffect, Materials},
    {"_overlayMode", &S::overlayMode},
    {"_cellHighlightColor", &S::cellHighlightColor, Colors},
    {"_cellHighlightColor2", &S::cellHighlightColor2, Colors},
    {"_territoryHighlightColor", &S::territoryHighlightColor, Colors},
    {"_territoryHighlightColor2", &S::territoryHighlightColor2, Colors},
    {"_cellHighlightNonVisible", &S::cellHighlightNonVisible},
    {"_allowHighlightWhileDragging", &S::allowHighlightWhileDragging},
    {"_highlightFadeMin", &S::highlightFadeMin},
    {"_highlightFadeAmount", &S::highlightFadeAmount},
    {"_highlightScaleMin", &S::highlightScaleMin},
    {"_highlightScaleMax", &S::highlightScaleMax},
    {"_highlightFadeSpeed", &S::highlightFadeSpeed},
    {"_highlightMinimumTerrainDistance", &S::highlightMinimumTerrainDistance},
    {"_respectOtherUI", &S::respectOtherUI},
    {"_enableRectangleSelection", &S::enableRectangleSelection, RectangleSelection},

    {"_pathFindingHeuristicFormula", &S::pathFindingHeuristicFormula},
    {"_pathFindingMaxSteps", &S::pathFindingMaxSteps},
    {"_pathFindingMaxCost", &S::pathFindingMaxCost},
    {"_pathFindingUseDiagonals", &S::pathFindingUseDiagonals},
    {"_pathFindingHeavyDiagonalsCost", &S::pathFindingHeavyDiagonalsCost},

    {"_enableGridEditor", &S::enableGridEditor},
    {"m_bGoBrush", &S::m_bGoBrush},
    {"m_iBrushRadius", &S::m_iBrushRadius},
    {"m_iBrushTerritoryID", &S::m_iBrushTerritoryID},
};

}   // namespace

// The span points into a static table, so the addresses of its rows stay valid for the whole run.
// The property setters made in Velmorant::Describe keep such addresses.
std::span<const SettingRow> SettingRow::All()
{
    return settingRows;
}

// Looks a row up by member pointer, one row after the other, and returns a reference into the
// table rather than a copy.
const SettingRow& SettingRow::Of(Member member)
{
    // Two variants are equal only when they hold the same alternative and equal pointers, so an
    // int member can't match a float one. The first match wins, so a second row for the same
    // member would never be found here.
    const auto row = std::ranges::find(settingRows, member, &SettingRow::member);
    // Reached by a member of GridSettings that was given no row. Set asks for the row before it
    // writes, so the setting keeps its value when this throws.
    if (row == std::end(settingRows))
        throw std::logic_error("a setting of the grid has no row in the settings table");
    return *row;
}

}   // namespace grid
