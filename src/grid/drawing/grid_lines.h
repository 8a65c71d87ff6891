#pragma once

#include "grid/drawing/drawing.h"
#include "grid/drawing/grid_materials.h"
#include "grid/model/grid_territories.h"

namespace grid {

/// Lines in the grid's local space, in pieces of one mesh each; or a band of triangles.
struct TerritoryMesh
{
    int territoryIndex = -1;
    std::vector<std::vector<Vector3>> territoryMeshBorders;   // two points a line
    // For each piece of a band.
    std::vector<std::vector<std::uint32_t>> territoryTriangleIndices;
    std::vector<std::vector<Color32>> territoryMeshColors;
};

/// The borders of cells and the frontiers of territories, as lines that follow the ground. Their points are computed only
/// when they are shown or asked for.
class GridLines
{
public:
    GridLines(const GridSettings& settings, const GridGround& ground, const GridCells& cells,
              GridTerritories& territories, GridMaterials& materials, int& lastVertexCount)
        : m_settings(settings), m_ground(ground), m_cells(cells), m_territories(territories), m_materials(materials),
          m_lastVertexCount(lastVertexCount)
    {}

    /// Each side of a visible cell once.
    const TerritoryMesh& cellMeshBorders();
    /// For each territory that has lines of its own, and last, with index -1, for the disputed ones.
    const std::vector<TerritoryMesh>& territoryMeshes();
    /// These two also end the layer.
    void CellsChanged();
    void TerritoriesChanged();

    /// Replace the children "Cells" and "Territories"; while those lines are not shown they only end them.
    void DrawCellBorders();
    void DrawTerritoryFrontiers();
    /// Shows the borders of only these cells, until the next full redraw.
    void RedrawCells(std::span<const int> indices);
    void TerritorySetFrontierColor(int index, const Color& color);
    GameObject* cellLayer() const { return m_cellLayer.Get(); }
    GameObject* territoryLayer() const { return m_territoryLayer.Get(); }

    /// A line of the scene, which the caller owns, along a hexagon's side or between two centres.
    GameObject& DrawLine(int cellIndex, CELL_SIDE side, const Color& color, float width);
    GameObject& DrawLine(int cellIndex1, int cellIndex2, const Color& color, float width);

    /// Whether thick lines are made of quads that the vertex shader widens.
    bool isUsingVertexDispForVertexThickness() const { return IsExploded(m_settings.cellBorderThickness); }
    bool isUsingVertexDispForTerritoryThickness() const { return IsExploded(m_settings.territoryFrontiersThickness); }

    /// Replaces the grid's child of that name by an empty one, just above the ground.
    GameObject& NewLayer(const std::string& name);
    /// A child of a layer that draws the mesh.
    void AddPiece(GameObject& layer, std::string name, AssetRef<Mesh> mesh, AssetRef<Material> material, bool isLifted);
    /// From two points a line.
    static AssetRef<Mesh> MakeLineMesh(std::span<const Vector3> points, bool isExploded);

private:
    bool IsExploded(float thickness) const { return thickness > 1 && !m_materials.canUseGeometryShaders(); }
    /// Four vertices a line, each with the line's other end and its own side as texture coordinates.
    static void ComputeExplodedVertices(Mesh& mesh, std::span<const Vector3> points);
    void DestroyCellLayer() { DestroyNow(m_cellLayer.Get()); }
    void DestroyTerritoryLayer() { DestroyNow(m_territoryLayer.Get()); }
    void SurfaceSegmentForMesh(int side, std::vector<Vector3>& points) const;
    TerritoryMesh InChunks(int territoryIndex, std::vector<Vector3>& points, bool isExploded) const;
    void GenerateCellsMesh(std::span<const int> indices);
    void GenerateTerritoriesMesh();
    GameObject& DrawLineBetween(const Vector3& from, const Vector3& to, const Color& color, float width);

    const GridSettings& m_settings;
    const GridGround& m_ground;
    const GridCells& m_cells;
    GridTerritories& m_territories;
    GridMaterials& m_materials;
    int& m_lastVertexCount;
    std::optional<TerritoryMesh> m_cellMesh;
    std::optional<std::vector<TerritoryMesh>> m_territoryMeshes;
    Handle<GameObject> m_cellLayer;
    Handle<GameObject> m_territoryLayer;
};

}   // namespace grid
