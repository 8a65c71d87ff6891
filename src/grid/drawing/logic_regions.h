#pragma once

#include "grid/drawing/grid_lines.h"

namespace grid {

/// What the game draws above the territories: an outline for each *logic region*, a group of territories that is known
/// by the index of one of them (its LID), and a rim around the ground that can't be crossed.
class LogicRegions
{
public:
    // What is drawn over the terrain: the regions' outlines, and the rim as a line or as a band.
    inline static bool DRAW_Q7_DOUBLE_LINES = false;
    inline static bool DRAW_Q7_CROSS_OR_NOT_LINES = false;
    inline static bool DRAW_Q7_CROSS_OR_NOT_LINES_TRIANGLE_MESH = true;

    LogicRegions(const GridSettings& settings, const GridGround& ground, const GridCells& cells,
                 const GridTerritories& territories, GridMaterials& materials, GridLines& lines)
        : m_settings(settings), m_ground(ground), m_cells(cells), m_territories(territories), m_materials(materials),
          m_lines(lines)
    {}

    /// A territory that was given none is a region of its own.
    int GetLIDByTID(int territoryIndex) const;
    void SetLIDByTID(int territoryIndex, int LID) { m_mapTIDToLID[territoryIndex] = LID; }
    /// Only regions with a colour get an outline.
    void SetLIDColor(int LID, const Color& color);
    /// The outlines stay, without colours.
    void ClearLIDMap();

    /// In the order in which the regions got their colours. Their `territoryIndex` is the LID.
    const std::vector<TerritoryMesh>& GetLIDMeshes() const { return m_LIDMeshes; }
    /// None for an outline from before the last ClearLIDMap.
    std::optional<Color> ColorOf(const TerritoryMesh& mesh) const;
    /// The measure of a cell, in local units, by which outlines are moved; 0 without cells.
    float MaxOffset() const;

    /// Rebuilds the outlines, each a little inside its region, so that neighbours give a double line.
    void DrawQ7FrontierDoubleLines();
    /// These two rebuild the rim while their switch is on. The band is opaque red inside and fades outwards.
    void DrawQ7FrontierCrossOrNot();
    void DrawQ7FrontierCrossOrNot_TriangleMesh();
    /// After the frontiers' thickness has changed.
    void Redraw();

private:
    /// In local space.
    std::vector<std::vector<Vector2>> BlockedOutlines();
    Vector3 OnGround(Vector2 point) const { return {point.x, point.y, -m_ground.HeightAt(point)}; }
    std::vector<Vector3> LineList(std::span<const Vector2> outline) const;
    void AddBand(std::span<const Vector2> outline, float offset);
    void ShowDoubleLines();
    void ShowRimLines();
    void ShowLines(GameObject& layer, const TerritoryMesh& mesh, const AssetRef<Material>& material);

    const GridSettings& m_settings;
    const GridGround& m_ground;
    const GridCells& m_cells;
    const GridTerritories& m_territories;
    GridMaterials& m_materials;
    GridLines& m_lines;

    std::unordered_map<int, int> m_mapTIDToLID;
    std::vector<std::pair<int, Color>> m_mapLIDToColor;
    std::vector<TerritoryMesh> m_LIDMeshes;
    bool m_meshesHaveColors = false;
    TerritoryMesh m_stCrossOrNotTM;
    FrontierPass m_regionPass;
    FrontierPass m_crossOrNotPass;
};

}   // namespace grid
