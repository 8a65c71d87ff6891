/*
 * Draws closed outlines around groups of cells and along the edge between crossable and blocked
 * ground. Each form takes three steps in a fixed order: a FrontierPass sorts the cells into
 * groups, a generate step turns a group's closed outlines into a TerritoryMesh, and a draw step
 * puts that mesh into a new layer. The regions have a pass and meshes of their own, while the
 * rim's line and band share one pass and one mesh, so the form generated last is the one held.
 * Outlines are moved by a cell measure that is cached until the cells change or frontiers are
 * searched again.
 */
#include "grid/drawing/logic_regions.h"

namespace grid {

namespace {

constexpr const char* doubleLinesLayer = "Territories_inQ7";
constexpr const char* rimLayer = "Territories_inQ7_canCrossOrNot";
constexpr const char* contourName = "flayer_inQ7";

/// For each point the sum of the directions to its two neighbours, which leads into its corner; on a straight run, the
/// normal. Times `length`.
std::vector<Vector2> IntoCorners(std::span<const Vector2> outline, float length)
{
    // A zero vector stays zero instead of being divided by its length, so two equal neighbouring
    // points give no direction.
    auto direction = [](Vector2 way) { return way.SquaredLength() > 0 ? way * (1 / way.Length()) : way; };
    std::vector<Vector2> ways(outline.size());
    // The way from the last point to the first closes the ring. The outline needs at least one
    // point, as both ends are read here.
    Vector2 in = direction(outline.front() - outline.back());
    for (std::size_t i = 0; i < outline.size(); ++i) {
        const Vector2 out = direction(outline[i + 1 < outline.size() ? i + 1 : 0] - outline[i]);
        // With neighbours at (0, 1) and (1, 0), the corner (0, 0) has in = (0, -1) and out = (1,
        // 0), which gives (1, 1) times `length`. On a straight run the two cancel out, so the left
        // normal of `out` stands in for a vector of nearly no length.
        ways[i] = ((out - in).SquaredLength() > 1e-4f ? out - in : Vector2{-out.y, out.x}) * length;
        in = out;
    }
    return ways;
}

}   // namespace

int LogicRegions::GetLIDByTID(int territoryIndex) const
{
    const auto found = m_mapTIDToLID.find(territoryIndex);
    return found == m_mapTIDToLID.end() ? territoryIndex : found->second;
}

void LogicRegions::SetLIDColor(int LID, const Color& color)
{
    // A known LID is overwritten in its place, which keeps the order of the regions; a new one
    // goes to the end.
    const auto found = std::ranges::find(m_mapLIDToColor, LID, &std::pair<int, Color>::first);
    (found == m_mapLIDToColor.end() ? m_mapLIDToColor.emplace_back() : *found) = {LID, color};
}

void LogicRegions::ClearLIDMap()
{
    m_mapTIDToLID.clear();
    m_mapLIDToColor.clear();
    // The meshes in m_LIDMeshes are kept, and this empty list is how ColorOf knows that they are
    // older than the colours, even if their LID is given a new one before the next build.
    m_mapTMToLID.clear();
}

std::optional<Color> LogicRegions::ColorOf(const TerritoryMesh& mesh) const
{
    const auto found = std::ranges::find(m_mapLIDToColor, mesh.territoryIndex, &std::pair<int, Color>::first);
    return !m_mapTMToLID.empty() && found != m_mapLIDToColor.end() ? std::optional(found->second) : std::nullopt;
}

float LogicRegions::MaxOffset()
{
    EnsureOffset();
    return m_measure ? m_measure->offset : 0;
}

void LogicRegions::EnsureOffset()
{
    const CellMesh& mesh = m_cells.Mesh();
    // Both are compared because the measure is in scaled units: the same cells under another
    // placement have another size.
    if (m_measure && m_measure->generation == m_cells.Generation() && m_measure->placement.IsSame(mesh.GetPlacement()))
        return;
    // Dropped before the search, so that a grid in which no cell has sides ends with no measure,
    // which MaxOffset reports as 0, and not with the old one.
    ClearOffset();
    const auto cell =
        std::ranges::find_if(mesh.Cells(), [&](const Cell& c) { return !mesh.Layout().SidesOf(c.index).empty(); });
    if (cell == mesh.Cells().end())
        return;
    // Of a regular cell: the length of its top side, or that side's height above its centre.
    const CellSide& side = mesh.Layout().sides[mesh.Layout().SidesOf(cell->index)[0]];
    const Vector2 start = mesh.ScaledCorner(side.start), end = mesh.ScaledCorner(side.end);
    // A side from (0, 0.05) to (0.1, 0.05) above a centre at height 0.025 gives max(0.1, 0.025) =
    // 0.1.
    m_measure = {m_cells.Generation(), mesh.GetPlacement(), std::max(end.x - start.x, end.y - cell->scaledCenter.y)};
}

std::vector<std::vector<Vector2>> LogicRegions::OutlinesOf(FrontierPass& pass, int group) const
{
    std::vector<std::vector<Vector2>> outlines;
    if (group < 0 || group >= pass.GroupCount())
        return outlines;
    const Placement& placement = m_cells.Mesh().GetPlacement();
    for (const Contour& contour : pass.ConnectorOf(group).ToPolygonFromAllClosedPolygons().contours) {
        std::vector<Vector2>& outline = outlines.emplace_back(contour.points.size());
        std::ranges::transform(contour.points, outline.begin(),
                               [&](Point p) { return placement.GetScaledPoint(p).vector2(); });
    }
    return outlines;
}

std::vector<Vector3> LogicRegions::LineList(std::span<const Vector2> outline) const
{
    // Two entries for each segment: every outline point ends one and starts the next, and the
    // first point also ends the last segment. The points A, B, C become A B, B C, C A.
    std::vector<Vector3> points(2 * outline.size());
    for (std::size_t i = 0; i < outline.size(); ++i)
        points[2 * i] = points[i > 0 ? 2 * i - 1 : points.size() - 1] = OnGround(outline[i]);
    return points;
}

void LogicRegions::DrawQ7FrontierDoubleLines()
{
    // These two steps run even with the switch off, so GetLIDMeshes is up to date and Redraw has
    // something to show once the switch is on.
    FindTerritoryFrontiers_InQ7_DoubleLinesVersion();
    GenerateTerritoriesMesh_InQ7_DoubleLinesVersion();
    if (DRAW_Q7_DOUBLE_LINES)
        DrawTerritoryFrontiers_InQ7_DoubleLinesVersion();
}

void LogicRegions::DrawQ7FrontierCrossOrNot()
{
    if (!DRAW_Q7_CROSS_OR_NOT_LINES)
        return;
    FindTerritoryFrontiers_InQ7_CrossOrNotVersion();
    GenerateTerritoriesMesh_InQ7_CrossOrNotVersion();
    DrawTerritoryFrontiers_InQ7_CrossOrNotVersion();
}

void LogicRegions::DrawQ7FrontierCrossOrNot_TriangleMesh()
{
    if (!DRAW_Q7_CROSS_OR_NOT_LINES_TRIANGLE_MESH)
        return;
    FindTerritoryFrontiers_InQ7_CrossOrNotVersion_TriangleMesh();
    GenerateTerritoriesMesh_InQ7_CrossOrNotVersion_TriangleMesh();
    DrawTerritoryFrontiers_InQ7_CrossOrNotVersion_TriangleMesh();
}

void LogicRegions::FindTerritoryFrontiers_InQ7_DoubleLinesVersion()
{
    ClearOffset();
    const int count = m_territories.Count();
    // Looked up once for each territory, since the grouping below asks for every cell. A cell's
    // territory index must be below `count`, as it is used here without a check.
    std::vector<int> LIDs(count);
    for (int territory = 0; territory < count; ++territory)
        LIDs[territory] = GetLIDByTID(territory);
    m_regionPass.Run(m_cells.Mesh(), count, count,
                     [&](const Cell& cell) { return cell.territoryIndex >= 0 ? LIDs[cell.territoryIndex] : -1; });
}

void LogicRegions::FindTerritoryFrontiers_InQ7_CrossOrNotVersion()
{
    ClearOffset();
    m_crossOrNotPass.Run(m_cells.Mesh(), m_territories.Count(), 2, [](const Cell& cell) { return GetLocalLID(cell); });
}

void LogicRegions::GenerateTerritoriesMesh_InQ7_DoubleLinesVersion()
{
    m_LIDMeshes.clear();
    m_mapTMToLID.clear();
    for (const auto& [LID, color] : m_mapLIDToColor) {
        // A colour may have been set for an index that is no territory; such an entry is skipped
        // in both lists, so that they stay parallel.
        if (m_territories.Get(LID)) {
            Q7TestMeshGen_DoubleLinesVersion(m_LIDMeshes.emplace_back(), LID, true);
            m_mapTMToLID.push_back(LID);
        }
    }
}

void LogicRegions::GenerateTerritoriesMesh_InQ7_CrossOrNotVersion()
{
    Q7TestMeshGen_CrossOrNotVersion(m_stCrossOrNotTM, Blocked);
}

void LogicRegions::GenerateTerritoriesMesh_InQ7_CrossOrNotVersion_TriangleMesh()
{
    Q7TestMeshGen_CrossOrNotVersion_TriangleMesh(m_stCrossOrNotTM, Blocked);
}

void LogicRegions::Q7TestMeshGen_DoubleLinesVersion(TerritoryMesh& mesh, int LID, bool goAwayBehindFromNormalLine)
{
    mesh = {LID};
    const float offset = m_settings.CellNormalOffsetRate * MaxOffset();
    for (std::vector<Vector2>& outline : OutlinesOf(m_regionPass, LID)) {
        // Worked out for the whole outline before the loop, because the loop moves the points in
        // place and each corner depends on its neighbours.
        const std::vector<Vector2> ways = IntoCorners(outline, goAwayBehindFromNormalLine ? offset : 0);
        for (std::size_t i = 0; i < outline.size(); ++i) {
            // The way into a corner leads out of the region where the region bends around that
            // corner. The cell found there decides: if it belongs to the region the point moves
            // that way, otherwise the opposite way.
            const int there = m_cells.Mesh().Find(outline[i] + ways[i]);
            outline[i] += ways[i] * (m_regionPass.GroupOf(there) == LID ? 1.0f : -1.0f);
        }
        mesh.territoryMeshBorders.push_back(LineList(outline));
    }
}

void LogicRegions::Q7TestMeshGen_CrossOrNotVersion(TerritoryMesh& mesh, int LID)
{
    // This also drops the triangles of a band. DrawTerritoryFrontiers_InQ7_CrossOrNotVersion takes
    // their presence as the sign that the mesh holds the band.
    mesh = {};
    for (const std::vector<Vector2>& outline : OutlinesOf(m_crossOrNotPass, LID))
        mesh.territoryMeshBorders.push_back(LineList(outline));
}

void LogicRegions::Q7TestMeshGen_CrossOrNotVersion_TriangleMesh(TerritoryMesh& mesh, int LID)
{
    mesh = {};
    for (const std::vector<Vector2>& outline : OutlinesOf(m_crossOrNotPass, LID))
        AddBand(mesh, outline, m_settings.CellNormalOffsetRate * MaxOffset());
}

void LogicRegions::AddBand(TerritoryMesh& mesh, std::span<const Vector2> outline, float offset) const
{
    std::vector<Vector3>& points = mesh.territoryMeshBorders.emplace_back();
    std::vector<Color32>& colors = mesh.territoryMeshColors.emplace_back();
    std::vector<std::uint32_t>& triangles = mesh.territoryTriangleIndices.emplace_back();
    points.reserve(2 * outline.size());
    colors.reserve(2 * outline.size());
    triangles.reserve(6 * outline.size());
    const std::vector<Vector2> ways = IntoCorners(outline, offset);
    for (std::uint32_t i = 0; i < outline.size(); ++i) {
        const Vector2 way = ways[i];
        // Tells which side is blocked. A place without a cell counts like crossable ground, so the
        // opposite side is then taken as the inner one.
        const Cell* there = m_cells.Get(m_cells.Mesh().Find(outline[i] + way));
        const Vector2 inward = (there && !there->canCross ? way : -way) * m_settings.territoryFrontiersThickness;
        points.insert(points.end(), {OnGround(outline[i] + inward), OnGround(outline[i] - inward)});
        colors.insert(colors.end(), {{255, 0, 0, 255}, {255, 0, 0, 0}});
        // Each outline point has two vertices, the opaque inner one at 2i and the transparent
        // outer one at 2i + 1. With 4 points the last step has own = 6 and next = 0, and its
        // triangles 6 0 7 and 7 0 1 close the ring.
        const std::uint32_t own = 2 * i, next = i + 1 < outline.size() ? own + 2 : 0;
        triangles.insert(triangles.end(), {own, next, own + 1, own + 1, next, next + 1});
    }
}

void LogicRegions::Redraw()
{
    // The lines are drawn again from their stored points. The band has the thickness in its
    // vertices, so it has to go through all three steps.
    if (DRAW_Q7_DOUBLE_LINES)
        DrawTerritoryFrontiers_InQ7_DoubleLinesVersion();
    if (DRAW_Q7_CROSS_OR_NOT_LINES)
        DrawTerritoryFrontiers_InQ7_CrossOrNotVersion();
    DrawQ7FrontierCrossOrNot_TriangleMesh();
}

void LogicRegions::DrawTerritoryFrontiers_InQ7_DoubleLinesVersion()
{
    if (m_territories.Count() == 0)
        return;
    GameObject& layer = m_lines.NewLayer(doubleLinesLayer);
    for (const TerritoryMesh& mesh : m_LIDMeshes) {
        // Color() stands for no colour here, so a region that was given exactly that value is also
        // drawn with the common territory material.
        const Color color = ColorOf(mesh).value_or(Color());
        ShowLines(layer, mesh,
                  color != Color() ? m_materials.GetFrontierColorMaterial(color)
                                   : &m_materials.LineMaterial(LineKind::Territories));
    }
}

void LogicRegions::DrawTerritoryFrontiers_InQ7_CrossOrNotVersion()
{
    // With triangles the shared mesh holds the band, whose points are not pairs of line ends.
    if (m_territories.Count() == 0 || !m_stCrossOrNotTM.territoryTriangleIndices.empty())
        return;
    // A copy of its own: its values are not those of the red frontiers.
    const AssetRef<Material> material = Make<Material>(*m_materials.GetFrontierColorMaterial({1, 0, 0}));
    material->SetFloat("_Thickness", 1.008f);
    material->SetFloat("_ClockWise", 1);
    material->SetFloat("_LinePointBackRate", -0.06f);
    material->SetFloat("_Offset", -0.01f);
    ShowLines(m_lines.NewLayer(rimLayer), m_stCrossOrNotTM, material);
}

void LogicRegions::DrawTerritoryFrontiers_InQ7_CrossOrNotVersion_TriangleMesh()
{
    if (m_territories.Count() == 0)
        return;
    // The layer is made even if the mesh has no triangles, as after the line form was generated;
    // it then gets no pieces.
    GameObject& layer = m_lines.NewLayer(rimLayer);
    for (std::size_t i = 0; i < m_stCrossOrNotTM.territoryTriangleIndices.size(); ++i) {
        AssetRef<Mesh> mesh = Make<Mesh>();
        mesh->SetVertices(m_stCrossOrNotTM.territoryMeshBorders[i]);
        mesh->SetColors(m_stCrossOrNotTM.territoryMeshColors[i]);
        mesh->SetTriangles(m_stCrossOrNotTM.territoryTriangleIndices[i]);
        m_lines.AddPiece(layer, contourName, std::move(mesh), &m_materials.TriangleMeshMat(), true);
    }
}

void LogicRegions::ShowLines(GameObject& layer, const TerritoryMesh& mesh, const AssetRef<Material>& material)
{
    for (const std::vector<Vector3>& points : mesh.territoryMeshBorders) {
        m_lines.AddPiece(layer, contourName,
                         GridLines::MakeLineMesh(points, m_lines.isUsingVertexDispForTerritoryThickness()), material,
                         true);
    }
}

}   // namespace grid
