#include "grid/drawing/logic_regions.h"

namespace grid {

namespace {

constexpr const char* doubleLinesLayer = "Territories_inQ7";
constexpr const char* rimLayer = "Territories_inQ7_canCrossOrNot";
constexpr const char* contourName = "flayer_inQ7";

std::vector<std::vector<Vector2>> ClosedOutlines(Connector& connector, const Placement& placement)
{
    std::vector<std::vector<Vector2>> outlines;
    for (const Contour& contour : connector.ToPolygonFromAllClosedPolygons().contours) {
        std::vector<Vector2>& outline = outlines.emplace_back(contour.points.size());
        std::ranges::transform(contour.points, outline.begin(),
                               [&](Point p) { return placement.GetScaledPoint(p).vector2(); });
    }
    return outlines;
}

/// The sum of the directions to a point's two neighbours, which leads into its corner. On a straight run, the normal.
Vector2 IntoCorner(std::span<const Vector2> outline, std::size_t i)
{
    auto toward = [&](std::size_t other) {
        const Vector2 way = outline[other] - outline[i];
        return way.SquaredLength() > 0 ? way / way.Length() : way;
    };
    const Vector2 back = toward(i > 0 ? i - 1 : outline.size() - 1), on = toward(i + 1 < outline.size() ? i + 1 : 0);
    return (back + on).SquaredLength() > 1e-4f ? back + on : Vector2{-on.y, on.x};
}

}   // namespace

int LogicRegions::GetLIDByTID(int territoryIndex) const
{
    const auto found = m_mapTIDToLID.find(territoryIndex);
    return found == m_mapTIDToLID.end() ? territoryIndex : found->second;
}

void LogicRegions::SetLIDColor(int LID, const Color& color)
{
    const auto found = std::ranges::find(m_mapLIDToColor, LID, &std::pair<int, Color>::first);
    (found == m_mapLIDToColor.end() ? m_mapLIDToColor.emplace_back() : *found) = {LID, color};
}

void LogicRegions::ClearLIDMap()
{
    m_mapTIDToLID.clear();
    m_mapLIDToColor.clear();
    m_meshesHaveColors = false;
}

std::optional<Color> LogicRegions::ColorOf(const TerritoryMesh& mesh) const
{
    const auto found = std::ranges::find(m_mapLIDToColor, mesh.territoryIndex, &std::pair<int, Color>::first);
    return m_meshesHaveColors && found != m_mapLIDToColor.end() ? std::optional(found->second) : std::nullopt;
}

float LogicRegions::MaxOffset() const
{
    // Of a regular cell: the length of its top side, or that side's height above its centre.
    const CellMesh& mesh = m_cells.Mesh();
    for (const Cell& cell : m_cells.All()) {
        for (int side : mesh.Layout().SidesOf(cell.index)) {
            const CellSide& corners = mesh.Layout().sides[side];
            const Vector2 start = mesh.ScaledCorner(corners.start), end = mesh.ScaledCorner(corners.end);
            return std::max(end.x - start.x, end.y - cell.scaledCenter.y);
        }
    }
    return 0;
}

std::vector<Vector3> LogicRegions::LineList(std::span<const Vector2> outline) const
{
    std::vector<Vector3> points(2 * outline.size());
    for (std::size_t i = 0; i < outline.size(); ++i)
        points[2 * i] = points[i > 0 ? 2 * i - 1 : points.size() - 1] = OnGround(outline[i]);
    return points;
}

void LogicRegions::DrawQ7FrontierDoubleLines()
{
    const int count = m_territories.Count();
    std::vector<int> LIDs(count);
    for (int territory = 0; territory < count; ++territory)
        LIDs[territory] = GetLIDByTID(territory);
    auto regionOf = [&](const Cell& cell) {
        return cell.territoryIndex >= 0 && cell.territoryIndex < count ? LIDs[cell.territoryIndex] : -1;
    };
    m_regionPass.Run(m_cells.Mesh(), count, count, regionOf);

    const float offset = m_settings.CellNormalOffsetRate * MaxOffset();
    m_LIDMeshes.clear();
    for (const auto& [LID, color] : m_mapLIDToColor) {
        if (!m_territories.Get(LID))
            continue;
        TerritoryMesh& mesh = m_LIDMeshes.emplace_back(TerritoryMesh{LID});
        for (const std::vector<Vector2>& outline :
             ClosedOutlines(m_regionPass.ConnectorOf(LID), m_cells.Mesh().GetPlacement())) {
            std::vector<Vector2> inset = outline;
            for (std::size_t i = 0; i < outline.size(); ++i) {
                const Vector2 way = IntoCorner(outline, i) * offset;
                const Cell* there = m_cells.Get(m_cells.Mesh().Find(outline[i] + way));
                inset[i] += there && regionOf(*there) == LID ? way : -way;
            }
            mesh.territoryMeshBorders.push_back(LineList(inset));
        }
    }
    m_meshesHaveColors = true;
    if (DRAW_Q7_DOUBLE_LINES)
        ShowDoubleLines();
}

std::vector<std::vector<Vector2>> LogicRegions::BlockedOutlines()
{
    m_crossOrNotPass.Run(m_cells.Mesh(), m_territories.Count(), 1,
                         [](const Cell& cell) { return cell.canCross ? -1 : 0; });
    return ClosedOutlines(m_crossOrNotPass.ConnectorOf(0), m_cells.Mesh().GetPlacement());
}

void LogicRegions::DrawQ7FrontierCrossOrNot()
{
    if (!DRAW_Q7_CROSS_OR_NOT_LINES)
        return;
    m_stCrossOrNotTM = {};
    for (const std::vector<Vector2>& outline : BlockedOutlines())
        m_stCrossOrNotTM.territoryMeshBorders.push_back(LineList(outline));
    ShowRimLines();
}

void LogicRegions::DrawQ7FrontierCrossOrNot_TriangleMesh()
{
    if (!DRAW_Q7_CROSS_OR_NOT_LINES_TRIANGLE_MESH || m_territories.Count() == 0)
        return;
    m_stCrossOrNotTM = {};
    for (const std::vector<Vector2>& outline : BlockedOutlines())
        AddBand(outline, m_settings.CellNormalOffsetRate * MaxOffset());

    GameObject& layer = m_lines.NewLayer(rimLayer);
    for (std::size_t i = 0; i < m_stCrossOrNotTM.territoryMeshBorders.size(); ++i) {
        AssetRef<Mesh> mesh = Make<Mesh>();
        mesh->SetVertices(m_stCrossOrNotTM.territoryMeshBorders[i]);
        mesh->SetColors(m_stCrossOrNotTM.territoryMeshColors[i]);
        mesh->SetTriangles(m_stCrossOrNotTM.territoryTriangleIndices[i]);
        m_lines.AddPiece(layer, contourName, std::move(mesh), &m_materials.TriangleMeshMat(), true);
    }
}

void LogicRegions::AddBand(std::span<const Vector2> outline, float offset)
{
    std::vector<Vector3>& points = m_stCrossOrNotTM.territoryMeshBorders.emplace_back();
    std::vector<Color32>& colors = m_stCrossOrNotTM.territoryMeshColors.emplace_back();
    std::vector<std::uint32_t>& triangles = m_stCrossOrNotTM.territoryTriangleIndices.emplace_back();
    for (std::uint32_t i = 0; i < outline.size(); ++i) {
        const Vector2 way = IntoCorner(outline, i) * offset;
        const Cell* there = m_cells.Get(m_cells.Mesh().Find(outline[i] + way));
        const Vector2 inward = (there && !there->canCross ? way : -way) * m_settings.territoryFrontiersThickness;
        points.insert(points.end(), {OnGround(outline[i] + inward), OnGround(outline[i] - inward)});
        colors.insert(colors.end(), {{255, 0, 0, 255}, {255, 0, 0, 0}});
        const std::uint32_t own = 2 * i, next = i + 1 < outline.size() ? own + 2 : 0;
        triangles.insert(triangles.end(), {own, next, own + 1, own + 1, next, next + 1});
    }
}

void LogicRegions::Redraw()
{
    if (DRAW_Q7_DOUBLE_LINES)
        ShowDoubleLines();
    if (DRAW_Q7_CROSS_OR_NOT_LINES && m_stCrossOrNotTM.territoryTriangleIndices.empty())
        ShowRimLines();
    DrawQ7FrontierCrossOrNot_TriangleMesh();
}

void LogicRegions::ShowDoubleLines()
{
    if (m_territories.Count() == 0)
        return;
    GameObject& layer = m_lines.NewLayer(doubleLinesLayer);
    for (const TerritoryMesh& mesh : m_LIDMeshes) {
        const Color color = ColorOf(mesh).value_or(Color());
        ShowLines(layer, mesh,
                  color != Color() ? m_materials.GetFrontierColorMaterial(color)
                                   : &m_materials.LineMaterial(LineKind::Territories));
    }
}

void LogicRegions::ShowRimLines()
{
    if (m_territories.Count() == 0)
        return;
    // A copy of its own: its values are not those of the red frontiers.
    const AssetRef<Material> material = Make<Material>(*m_materials.GetFrontierColorMaterial({1, 0, 0}));
    material->SetFloat("_Thickness", 1.008f);
    material->SetFloat("_ClockWise", 1);
    material->SetFloat("_LinePointBackRate", -0.06f);
    material->SetFloat("_Offset", -0.01f);
    ShowLines(m_lines.NewLayer(rimLayer), m_stCrossOrNotTM, material);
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
