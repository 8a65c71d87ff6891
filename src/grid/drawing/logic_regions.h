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
    // The two groups of cells that the rim parts.
    static constexpr int Crossable = 0, Blocked = 1;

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

    const std::unordered_map<int, int>& MapTIDToLID() const { return m_mapTIDToLID; }
    /// In the order in which the regions got their colours.
    const std::vector<std::pair<int, Color>>& MapLIDToColor() const { return m_mapLIDToColor; }
    /// The LID of each of GetLIDMeshes, by its place; empty from ClearLIDMap until they are built again.
    const std::vector<int>& MapTMToLID() const { return m_mapTMToLID; }

    /// One for each region with a colour. Their `territoryIndex` is the LID.
    const std::vector<TerritoryMesh>& GetLIDMeshes() const { return m_LIDMeshes; }
    /// None for an outline from before the last ClearLIDMap.
    std::optional<Color> ColorOf(const TerritoryMesh& mesh) const;

    /// The measure of a cell, in local units, by which outlines are moved; 0 without cells.
    float MaxOffset();
    /// Takes that measure, unless it is known for the present cells.
    void EnsureOffset();
    void ClearOffset() { m_measure.reset(); }

    /// Rebuilds the outlines, each a little inside its region, so that neighbours give a double line.
    void DrawQ7FrontierDoubleLines();
    /// These two rebuild the rim while their switch is on. The band is opaque red inside and fades outwards.
    void DrawQ7FrontierCrossOrNot();
    void DrawQ7FrontierCrossOrNot_TriangleMesh();
    /// After the frontiers' thickness has changed.
    void Redraw();

    // The three steps of each of those forms: find the frontiers, build their meshes, replace their objects.

    void FindTerritoryFrontiers_InQ7_DoubleLinesVersion();
    void GenerateTerritoriesMesh_InQ7_DoubleLinesVersion();
    void DrawTerritoryFrontiers_InQ7_DoubleLinesVersion();

    void FindTerritoryFrontiers_InQ7_CrossOrNotVersion();
    void GenerateTerritoriesMesh_InQ7_CrossOrNotVersion();
    void DrawTerritoryFrontiers_InQ7_CrossOrNotVersion();

    void FindTerritoryFrontiers_InQ7_CrossOrNotVersion_TriangleMesh()
    {
        FindTerritoryFrontiers_InQ7_CrossOrNotVersion();
    }
    void GenerateTerritoriesMesh_InQ7_CrossOrNotVersion_TriangleMesh();
    void DrawTerritoryFrontiers_InQ7_CrossOrNotVersion_TriangleMesh();

    // One mesh from the frontiers last found, in place of what it held: a piece for each closed outline.

    /// Without the flag the line lies on the frontier itself.
    void Q7TestMeshGen_DoubleLinesVersion(TerritoryMesh& mesh, int LID, bool goAwayBehindFromNormalLine);
    /// `LID` is Crossable or Blocked.
    void Q7TestMeshGen_CrossOrNotVersion(TerritoryMesh& mesh, int LID);
    void Q7TestMeshGen_CrossOrNotVersion_TriangleMesh(TerritoryMesh& mesh, int LID);

private:
    struct CellMeasure
    {
        std::uint32_t generation;   // of the cells on which it was taken
        Placement placement;
        float offset;
    };

    static int GetLocalLID(const Cell& cell) { return cell.canCross ? Crossable : Blocked; }
    /// The closed ones, in local space; none for a group that the pass doesn't have.
    std::vector<std::vector<Vector2>> OutlinesOf(FrontierPass& pass, int group) const;
    Vector3 OnGround(Vector2 point) const { return {point.x, point.y, -m_ground.HeightAt(point)}; }
    std::vector<Vector3> LineList(std::span<const Vector2> outline) const;
    void AddBand(TerritoryMesh& mesh, std::span<const Vector2> outline, float offset) const;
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
    std::vector<int> m_mapTMToLID;
    std::optional<CellMeasure> m_measure;
    TerritoryMesh m_stCrossOrNotTM;
    FrontierPass m_regionPass;
    FrontierPass m_crossOrNotPass;
};

}   // namespace grid
