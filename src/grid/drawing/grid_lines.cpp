/*
 * Turns cell sides and territory frontiers into pairs of points that follow the ground, and draws
 * them as layers of mesh pieces under the grid's object. The draw methods fetch the points through
 * `cellMeshBorders()` and `territoryMeshes()`, which generate them once and keep them. After a
 * change to what the lines show, `CellsChanged()` or `TerritoriesChanged()` must therefore come
 * before the next drawing, or the old points are drawn again. Thin lines become line meshes; thick
 * ones become quads when geometry shaders cannot be used.
 */
#include "grid/drawing/grid_lines.h"

#include "engine/render/facing/line_renderer.h"

#include <numeric>

namespace grid {

namespace {

constexpr const char* CELLS_LAYER_NAME = "Cells";
constexpr const char* TERRITORIES_LAYER_NAME = "Territories";
// Must be even, and so must its quarter, 16376: chunks are cut at these counts, and an odd one
// would part the two points of a line.
constexpr std::size_t mostLinePoints = 65504;   // in one mesh

}   // namespace

void GridLines::SurfaceSegmentForMesh(int side, std::vector<Vector3>& points) const
{
    const CellSide& corners = m_cells.Mesh().Layout().sides[side];
    const Vector2 from = m_cells.Mesh().ScaledCorner(corners.start), to = m_cells.Mesh().ScaledCorner(corners.end);
    points.push_back(m_ground.VertexAt(from, m_ground.HeightAt(from)));
    if (m_ground.terrain()) {
        const double meshStep = (2 - m_settings.gridRoughness) / GridGround::MIN_VERTEX_DISTANCE;
        m_ground.FindBends(from, to, Distance(from, to) * meshStep, [&](double share, float height) {
            // A bend ends one line and starts the next, so it is added twice: one bend M between A
            // and B gives A, M, M, B, which is two lines.
            points.insert(points.end(), 2, m_ground.VertexAt(Lerp(from, to, float(share)), height));
        });
    }
    points.push_back(m_ground.VertexAt(to, m_ground.HeightAt(to)));
}

TerritoryMesh GridLines::InChunks(int territoryIndex, std::vector<Vector3>& points, bool isExploded) const
{
    m_ground.ClampAltitudes(points);
    TerritoryMesh mesh{territoryIndex};
    // Each point of an exploded line becomes two vertices, so a chunk of 16376 points makes 8188
    // lines and 32752 vertices.
    const std::size_t size = isExploded ? mostLinePoints / 4 : mostLinePoints;
    for (std::size_t first = 0; first < points.size(); first += size)
        mesh.territoryMeshBorders.emplace_back(&points[first], &points[first] + std::min(size, points.size() - first));
    return mesh;
}

void GridLines::GenerateCellsMesh(std::span<const int> indices)
{
    const CellLayout& layout = m_cells.Mesh().Layout();
    std::vector<bool> segmentHit(layout.sides.size());
    std::vector<Vector3> points;
    for (int index : indices) {
        // A skipped cell does not mark its sides as hit, so a visible neighbour still draws the
        // side they share.
        if (!m_cells.CellIsVisible(index) || !m_cells.CellHasBorderVisible(index))
            continue;
        for (int side : layout.SidesOf(index)) {
            if (!segmentHit[side])
                SurfaceSegmentForMesh(side, points);
            segmentHit[side] = true;
        }
    }
    m_cellMesh = InChunks(-1, points, isUsingVertexDispForVertexThickness());
}

void GridLines::GenerateTerritoriesMesh()
{
    // By owner; the disputed ones last.
    std::vector<std::vector<Vector3>> lines(m_territories.Count() + 1);
    const std::vector<Frontier>& frontiers = m_territories.territoryFrontiers();
    for (std::size_t i = 0; i < frontiers.size(); ++i) {
        // Both lists run in parallel: entry i of the owners belongs to frontier i. A frontier
        // without an owner is disputed and has no `borderVisible` to obey, but the setting for
        // outer borders still applies to it.
        const Territory* owner = m_territories.Get(m_territories.FrontierOwners()[i]);
        const bool isOuter = m_cells.Mesh().Layout().sides[frontiers[i].side].border;
        if ((!owner || owner->borderVisible) && (!isOuter || m_settings.showTerritoriesOuterBorders))
            SurfaceSegmentForMesh(frontiers[i].side, owner ? lines[owner->index] : lines.back());
    }
    m_territoryMeshes.emplace();
    for (int index = 0; index < std::ssize(lines); ++index) {
        if (!lines[index].empty()) {
            // The last list lies one past the territories, so no territory is found for it and it
            // is marked as disputed.
            m_territoryMeshes->push_back(InChunks(m_territories.Get(index) ? index : GridTerritories::Disputed,
                                                  lines[index], isUsingVertexDispForTerritoryThickness()));
        }
    }
}

const TerritoryMesh& GridLines::cellMeshBorders()
{
    if (!m_cellMesh) {
        std::vector<int> all(m_cells.Count());
        std::iota(all.begin(), all.end(), 0);
        GenerateCellsMesh(all);
    }
    return *m_cellMesh;
}

const std::vector<TerritoryMesh>& GridLines::territoryMeshes()
{
    if (!m_territoryMeshes)
        GenerateTerritoriesMesh();
    return *m_territoryMeshes;
}

void GridLines::CellsChanged()
{
    m_cellMesh.reset();
    DestroyCellLayer();
}

void GridLines::TerritoriesChanged()
{
    m_territoryMeshes.reset();
    DestroyTerritoryLayer();
}

GameObject& GridLines::NewLayer(const std::string& name)
{
    // Looks by name and not through the layer handles, so a child that neither of them points to
    // is replaced too.
    if (Transform* old = m_ground.Object().Transform().Find(name))
        DestroyNow(&old->Object());
    GameObject& layer = Drawing::CreateChild(name, m_ground.Object(), 0.001f * m_settings.gridMinElevationMultiplier);
    m_materials.disposalManager.MarkForDisposal(&layer);
    return layer;
}

void GridLines::AddPiece(GameObject& layer, std::string name, AssetRef<Mesh> mesh, AssetRef<Material> material,
                         bool isLifted)
{
    // Added as doubles, because the sum of two ints could overflow before it is narrowed.
    m_lastVertexCount = Narrow<int>(double(m_lastVertexCount) + double(mesh->Vertices().size()));
    GameObject& piece =
        Drawing::CreateChild(std::move(name), layer, isLifted ? 0.001f * m_settings.gridMinElevationMultiplier : 0);
    Drawing::AddRenderer(piece, std::move(mesh), std::move(material), m_settings.sortingOrder);
}

AssetRef<Mesh> GridLines::MakeLineMesh(std::span<const Vector3> points, bool isExploded)
{
    AssetRef<Mesh> mesh = Make<Mesh>();
    if (isExploded) {
        ComputeExplodedVertices(*mesh, points);
        return mesh;
    }
    std::vector<std::uint32_t> indices(points.size());
    // The points already come in pairs, so the indices simply count up: 0 and 1 are the first
    // line, 2 and 3 the second.
    std::iota(indices.begin(), indices.end(), 0);
    mesh->SetVertices(points);
    mesh->SetLines(indices);
    return mesh;
}

void GridLines::ComputeExplodedVertices(Mesh& mesh, std::span<const Vector3> points)
{
    std::vector<std::uint32_t> indices;
    std::vector<Vector3> vertices;
    std::vector<Vector4> otherEnds;
    // Takes two points at a time; a last one without a partner is left out.
    for (std::size_t i = 0; i + 1 < points.size(); i += 2) {
        const Vector3 &a = points[i], &b = points[i + 1];
        const auto first = static_cast<std::uint32_t>(vertices.size());
        vertices.insert(vertices.end(), {a, a, b, b});
        // Seen from b the way to the other end is reversed, so the sign of the side is reversed
        // too. Vertices 0 and 2 thus lie on one side of the line and 1 and 3 on the other, and the
        // two triangles share the edge from 1 to 2.
        otherEnds.insert(otherEnds.end(),
                         {{b.x, b.y, b.z, -1}, {b.x, b.y, b.z, 1}, {a.x, a.y, a.z, 1}, {a.x, a.y, a.z, -1}});
        indices.insert(indices.end(), {first, first + 1, first + 2, first + 1, first + 3, first + 2});
    }
    mesh.SetVertices(vertices);
    mesh.SetUv(0, otherEnds);
    mesh.SetTriangles(indices);
}

void GridLines::DrawCellBorders()
{
    DestroyCellLayer();
    if (!m_settings.showCells || m_cells.Count() == 0)
        return;
    m_cellLayer = &NewLayer(CELLS_LAYER_NAME);
    for (const std::vector<Vector3>& chunk : cellMeshBorders().territoryMeshBorders) {
        AddPiece(*m_cellLayer, "flayer", MakeLineMesh(chunk, isUsingVertexDispForVertexThickness()),
                 &m_materials.LineMaterial(LineKind::Cells), false);
    }
}

void GridLines::DrawTerritoryFrontiers()
{
    DestroyTerritoryLayer();
    if (!m_settings.showTerritories || m_territories.Count() == 0)
        return;
    // Has to come before the materials are fetched below: `GetFrontierColorMaterial()` compares a
    // territory's colour with that of the shared line material, which must be current by then.
    m_materials.UpdateColors();
    m_territoryLayer = &NewLayer(TERRITORIES_LAYER_NAME);
    for (const TerritoryMesh& mesh : territoryMeshes()) {
        const Territory* owner = m_territories.Get(mesh.territoryIndex);
        AssetRef<Material> material = &m_materials.LineMaterial(owner ? LineKind::Territories : LineKind::Disputed);
        // A default colour means that the territory has none of its own and uses the shared
        // material.
        if (owner && owner->frontierColor != Color())
            material = m_materials.GetFrontierColorMaterial(owner->frontierColor);
        for (const std::vector<Vector3>& chunk : mesh.territoryMeshBorders)
            AddPiece(*m_territoryLayer, "flayer", MakeLineMesh(chunk, isUsingVertexDispForTerritoryThickness()),
                     material, true);
    }
}

void GridLines::RedrawCells(std::span<const int> indices)
{
    // Puts only these cells' lines in the cache, which `DrawCellBorders()` then finds filled.
    // `cellMeshBorders()` also returns this part until `CellsChanged()` empties the cache.
    GenerateCellsMesh(indices);
    DrawCellBorders();
}

void GridLines::TerritorySetFrontierColor(int index, const Color& color)
{
    if (Territory* territory = m_territories.Get(index); territory && territory->frontierColor != color) {
        territory->frontierColor = color;
        DrawTerritoryFrontiers();
    }
}

GameObject& GridLines::DrawLine(int cellIndex, CELL_SIDE side, const Color& color, float width)
{
    // Sides 1 to 5 start at corners 4 down to 0, and any other value at corner 5. Side 2 runs from
    // corner 3 to 4; side 0 runs from 5 to 0, where the modulo wraps round.
    const int number = static_cast<int>(side), first = number >= 1 && number <= 5 ? 5 - number : 5;
    return DrawLineBetween(m_cells.CellGetVertexPosition(cellIndex, first),
                           m_cells.CellGetVertexPosition(cellIndex, (first + 1) % 6), color, width);
}

GameObject& GridLines::DrawLine(int cellIndex1, int cellIndex2, const Color& color, float width)
{
    return DrawLineBetween(m_cells.CellGetPosition(cellIndex1), m_cells.CellGetPosition(cellIndex2), color, width);
}

GameObject& GridLines::DrawLineBetween(const Vector3& from, const Vector3& to, const Color& color, float width)
{
    GameObject& object = GameObject::Create("Line");
    auto& line = object.Add<LineRenderer>();
    line.sortingOrder = m_settings.sortingOrder;
    // This material is made for the one line and marked for disposal, so it ends with the grid at
    // the latest even if the caller keeps the object.
    line.SetSharedMaterial(m_materials.MakeCellLineMaterial(color));
    line.startWidth = line.endWidth = width;
    const Vector3 lift = m_ground.Object().Transform().Forward() * -0.05f;
    line.positions = {from + lift, to + lift};
    return object;
}

}   // namespace grid
