/*
 * Breaks debug shapes down into coloured triangles and shows them as one mesh. The Add methods for
 * shapes end up in m_Triangles and mark the bounds as outdated; Fill later copies the list into
 * flat arrays and hands them to a mesh, either the object's own in Rebuild or a foreign one in
 * RenderTo. Labels are separate text objects, placed at once, whose positions may come from bounds
 * that are computed on demand. The first part of the code fits all this to scripts, which may
 * leave out colours and give points as plain numbers.
 */
#include "devtools/level/dbg_render_mesh.h"

#include "engine/core/log.h"
#include "engine/core/scene/game_object.h"
#include "engine/maths/limits.h"

namespace devtools {

namespace {

/// What a script gives as a list of points: vectors, or three numbers for each.
struct PointsOrNumbers
{
    std::vector<Vector3> points;
    std::vector<float> numbers;
};

}   // namespace

}   // namespace devtools

// The first element decides for the whole list: a number means x, y, z in a row, anything else a
// list of vectors. One of the two members stays empty, and callers choose the overload by whether
// `numbers` is empty; an empty list therefore goes the way of the points.
template <>
struct engine::Marshal<devtools::PointsOrNumbers>
{
    [[maybe_unused]] static constexpr ValueKind kind = ValueKind::List;
    static devtools::PointsOrNumbers Read(Arguments& in, int position)
    {
        if (in.Length(position) == 0)
            return {};
        const bool areNumbers = in.Kind(in.Enter(position, 1)) == ValueKind::Number;
        // Undoes Enter, so that the list can be read from its own position again.
        in.Leave();
        if (areNumbers)
            return {{}, in.Read<std::vector<float>>(position)};
        return {in.Read<std::vector<Vector3>>(position), {}};
    }
};

namespace devtools {

namespace {

std::vector<Vector3> ToPoints(std::span<const float> numbers)
{
    std::vector<Vector3> points;
    // Written as i + 2 < size because size - 2 would wrap around for short lists. Seven numbers
    // give two points, and the seventh is ignored.
    for (std::size_t i = 0; i + 2 < numbers.size(); i += 3)
        points.push_back({numbers[i], numbers[i + 1], numbers[i + 2]});
    return points;
}

DbgRenderTriangle PlainTriangle(const Vector3& a, const Vector3& b, const Vector3& c, Color32 color)
{
    return {{a, b, c}, {color, color, color}};
}

/// For scripts, further colours are optional: those left out are the first.
void DescribeShapes(ClassRecord<DbgRenderMesh>& c)
{
    using Further = std::optional<Color>;
    c.Method("AddTriangle", [](DbgRenderMesh& m, Vector3 p, Vector3 q, Vector3 r, Further cp, Further cq, Further cr) {
        // With no colours the triangle is white; with one it has that colour throughout. If just
        // the second is given, the corners are white, that colour, white.
        const Color first = cp.value_or(Color::White());
        m.AddTriangle({{p, q, r}, {ToColor32(first), ToColor32(cq.value_or(first)), ToColor32(cr.value_or(first))}});
    });
    c.Method("AddQuad", [](DbgRenderMesh& m, Vector3 p, Vector3 q, Vector3 r, Vector3 s, bool twoSided, Color cp,
                           Further cq, Further cr, Further cs) {
        m.AddQuad(p, q, r, s, twoSided, cp, cq.value_or(cp), cr.value_or(cp), cs.value_or(cp));
    });
    c.Method("AddVerticalQuad", [](DbgRenderMesh& m, Vector3 start, Vector3 end, float size, Color col, Further last) {
        m.AddVerticalQuad(start, end, size, col, last.value_or(col));
    });
    c.Method("AddPath", [](DbgRenderMesh& m, const PointsOrNumbers& path, int count, float size, Color a, Color b) {
        // `count` is a number of points in both cases: nine numbers go with a count of 3.
        path.numbers.empty() ? m.AddPath(path.points, count, size, a, b) : m.AddPath(path.numbers, count, size, a, b);
    });
    c.Method("AddConvexPolygon", [](DbgRenderMesh& m, const std::vector<Vector3>& vertices, Color color) {
        m.AddConvexPolygon(vertices, color);
    });
    c.Method("AddMesh", [](DbgRenderMesh& m, const PointsOrNumbers& verts, const std::vector<int>& tris, Color col) {
        verts.numbers.empty() ? m.AddMesh(verts.points, tris, col) : m.AddMesh(verts.numbers, tris, col);
    });
}

}   // namespace

void DbgRenderMesh::Describe(ClassRecord<DbgRenderMesh>& c)
{
    c.Constructor<>();
    c.Method("CreateGameObject", [](DbgRenderMesh& m, std::string name, AssetRef<Material> material) {
        return &m.CreateGameObject(std::move(name), std::move(material));
    });
    c.Method("Setup", &DbgRenderMesh::Setup);
    c.Method("DestroyGameObject", &DbgRenderMesh::DestroyGameObject);
    DescribeShapes(c);
    c.Method("GetTriangleCount", &DbgRenderMesh::GetTriangleCount);
    c.Method("Clear", &DbgRenderMesh::Clear);
    c.Method("Rebuild", &DbgRenderMesh::Rebuild);
    c.Method("RenderTo", &DbgRenderMesh::RenderTo);
    c.Method("ComputeBounds", &DbgRenderMesh::ComputeBounds);
    // Picks the member for two indices among several functions of this name; the static ones take
    // a list of triangles, which scripts don't pass.
    c.Method("GetBoundingBoxCenter", Overload<int, int>(&DbgRenderMesh::GetBoundingBoxCenter));
    c.Method("GetBoundingBoxTop", &DbgRenderMesh::GetBoundingBoxTop);
    c.Method("SetLabelTemplate", &DbgRenderMesh::SetLabelTemplate);
    c.Method("AddLabel", &DbgRenderMesh::AddLabel);
    c.Method("LabelCenter", &DbgRenderMesh::LabelCenter);
    c.Method("LabelBoundingBoxTop", &DbgRenderMesh::LabelBoundingBoxTop);
}

// Keeps object, renderer and mesh where they exist. If just the renderer is missing, Setup gives
// the same object a new one, since the material is set through it below.
GameObject& DbgRenderMesh::CreateGameObject(std::string name, AssetRef<Material> material)
{
    if (!m_GameObject)
        Setup(GameObject::Create({}));
    else if (!m_MeshRenderer)
        Setup(*m_GameObject);
    m_GameObject->SetName(std::move(name));
    m_MeshRenderer->SetSharedMaterial(std::move(material));
    return *m_GameObject;
}

// Uses a renderer that the target already has. Triangles collected earlier stay in the list, and
// the next Rebuild shows them in the new mesh.
void DbgRenderMesh::Setup(GameObject& target)
{
    m_GameObject = &target;
    m_MeshRenderer = &target.GetOrAdd<MeshRenderer>();
    m_Mesh = Make<Mesh>();
    m_MeshRenderer->SetSharedMesh(m_Mesh);
    m_BoundsComputed = false;
}

// Without a scene object nothing happens, and collected triangles stay. Otherwise the mesh is
// emptied first, while m_Mesh still leads to it, so that another holder of the mesh is left with
// an empty one.
void DbgRenderMesh::DestroyGameObject()
{
    if (!m_GameObject)
        return;
    Clear();
    Rebuild();
    Destroy(m_GameObject.Get());
    m_GameObject = nullptr;
    m_MeshRenderer = nullptr;
    m_Mesh = nullptr;
}

void DbgRenderMesh::AddTriangles(std::span<const float> corners, const Color& color)
{
    const Color32 shade = ToColor32(color);
    const float* v = corners.data();
    // Whole triangles only: 20 numbers give 20 / 9 = 2 triangles, and the last two numbers are
    // never read.
    for (std::size_t left = corners.size() / 9; left > 0; --left, v += 9)
        m_Triangles.push_back(PlainTriangle({v[0], v[1], v[2]}, {v[3], v[4], v[5]}, {v[6], v[7], v[8]}, shade));
    m_BoundsComputed = false;
}

void DbgRenderMesh::AddQuad(const Vector3& a, const Vector3& b, const Vector3& c, const Vector3& d, bool twoSided,
                            const Color& color)
{
    AddQuad(a, b, c, d, twoSided, color, color, color, color);
}

// The corners go round the edge, clockwise as seen from the front. The front is split along a-c.
// The back has the opposite winding and is split along b-d, so the two sides of a quad that isn't
// flat differ slightly. Each colour goes with its corner.
void DbgRenderMesh::AddQuad(const Vector3& a, const Vector3& b, const Vector3& c, const Vector3& d, bool twoSided,
                            const Color& colora, const Color& colorb, const Color& colorc, const Color& colord)
{
    const Color32 ca = ToColor32(colora), cb = ToColor32(colorb), cc = ToColor32(colorc), cd = ToColor32(colord);
    AddTriangle({{a, b, c}, {ca, cb, cc}});
    AddTriangle({{a, c, d}, {ca, cc, cd}});
    if (!twoSided)
        return;
    AddTriangle({{b, a, d}, {cb, ca, cd}});
    AddTriangle({{b, d, c}, {cb, cd, cc}});
}

void DbgRenderMesh::AddVerticalQuad(const Vector3& start, const Vector3& end, float size, const Color& col)
{
    AddVerticalQuad(start, end, size, col, col);
}

void DbgRenderMesh::AddVerticalQuad(const Vector3& start, const Vector3& end, float size, const Color& colstart,
                                    const Color& colend)
{
    // From (0, 0, 0) to (4, 0, 0) with size 0.5 the corners are (0, 0.5, 0), (4, 0.5, 0), (4, 0,
    // 0) and (0, 0, 0), which is why the colours go start, end, end, start.
    const Vector3 up = Vector3::Up() * size;
    AddQuad(start + up, end + up, end, start, true, colstart, colend, colend, colstart);
}

void DbgRenderMesh::AddPath(std::span<const Vector3> path, int vertCount, float size, const Color& col1,
                            const Color& col2)
{
    // An empty path is let through quietly whatever the count says; a path with some points but
    // fewer than the count throws below, before the first ribbon is added.
    if (vertCount < 2 || path.empty())
        return;
    if (vertCount > std::ssize(path))
        throw std::out_of_range("AddPath: " + ToText(vertCount) + " points expected, found " + ToText(path.size()));
    // A count of 4 gives three ribbons, coloured col1, col2, col1.
    for (std::size_t i = 1; i < static_cast<std::size_t>(vertCount); ++i)
        AddVerticalQuad(path[i - 1], path[i], size, i % 2 == 1 ? col1 : col2);
}

void DbgRenderMesh::AddPath(std::span<const float> path, int vertCount, float size, const Color& col1,
                            const Color& col2)
{
    // Three numbers make a single point, so up to there nothing is added and the count isn't
    // checked.
    if (path.size() >= 4)
        AddPath(ToPoints(path), vertCount, size, col1, col2);
}

void DbgRenderMesh::AddConvexPolygon(std::span<const Vector3> vertices, const Color& color)
{
    // Five vertices give the triangles 0-1-2, 0-2-3 and 0-3-4; fewer than three vertices give
    // none. The fan covers the shape properly only if it is convex, which isn't checked.
    for (std::size_t i = 2; i < vertices.size(); ++i)
        AddTriangle(PlainTriangle(vertices[0], vertices[i - 1], vertices[i], ToColor32(color)));
}

void DbgRenderMesh::AddMesh(std::span<const Vector3> verts, std::span<const int> tris, const Color& col)
{
    if (tris.size() % 3 != 0)
        throw std::out_of_range("AddMesh: three indices for each triangle expected, found " + ToText(tris.size()));
    // All indices are checked before the first triangle is added, so a bad list leaves the
    // collection as it was. They count from 0, for scripts too.
    for (int index : tris) {
        if (index < 0 || index >= std::ssize(verts))
            throw std::out_of_range("AddMesh: no vertex " + ToText(index) + " among " + ToText(verts.size()));
    }
    const Color32 shade = ToColor32(col);
    auto corner = [&](std::size_t i) { return verts[static_cast<std::size_t>(tris[i])]; };
    for (std::size_t i = 0; i < tris.size(); i += 3)
        AddTriangle(PlainTriangle(corner(i), corner(i + 1), corner(i + 2), shade));
}

void DbgRenderMesh::AddMesh(std::span<const float> verts, std::span<const int> tris, const Color& col)
{
    AddMesh(ToPoints(verts), tris, col);
}

// The mesh on show keeps its old triangles until Rebuild, whereas the labels are destroyed here. A
// label that is already gone has an empty handle and is skipped.
void DbgRenderMesh::Clear()
{
    m_Triangles.clear();
    for (const Handle<Text>& label : m_Labels) {
        if (label)
            Destroy(&label->Object());
    }
    m_Labels.clear();
    m_BoundsComputed = false;
}

void DbgRenderMesh::Rebuild()
{
    // Not RenderTo: clearing a mesh frees its indices, and this one holds nothing that Fill wouldn't replace.
    if (m_Mesh)
        Fill(*m_Mesh);
}

// A foreign mesh may hold more than vertices, colours and triangles, and Fill wouldn't replace
// that.
void DbgRenderMesh::RenderTo(Mesh& mesh)
{
    mesh.Clear();
    Fill(mesh);
}

void DbgRenderMesh::Fill(Mesh& mesh)
{
    // Each triangle brings its own three vertices, so that neighbours can differ in colour: two
    // triangles make six vertices with the indices 0 to 5.
    const std::size_t count = 3 * m_Triangles.size();
    m_vertices.resize(count);
    m_colors.resize(count);
    Vector3* vertex = m_vertices.data();
    Color32* color = m_colors.data();
    for (const DbgRenderTriangle& triangle : m_Triangles) {
        std::memcpy(vertex, triangle.m_Verts.data(), sizeof(triangle.m_Verts));
        std::memcpy(color, triangle.m_Colors.data(), sizeof(triangle.m_Colors));
        vertex += 3;
        color += 3;
    }
    // This list only grows, since its beginning fits any smaller count. After 100 triangles it
    // holds 300 indices, and a later picture of two triangles hands over just the first six.
    while (m_indices.size() < count)
        m_indices.push_back(static_cast<std::uint32_t>(m_indices.size()));
    mesh.SetVertices(m_vertices);
    mesh.SetColors(m_colors);
    mesh.SetTriangles({m_indices.data(), count});
}

// Sets corners and centre together; without triangles all are zero. GetBounds doesn't call this by
// itself, so after a change it has to be called first.
void DbgRenderMesh::ComputeBounds()
{
    m_BBCenter = GetBoundingBoxCenter(m_Triangles, 0, GetTriangleCount(), m_Min, m_Max);
    m_BoundsComputed = true;
}

Vector3 DbgRenderMesh::GetBoundingBoxCenter(Triangles tris)
{
    return GetBoundingBoxCenter(tris, 0, static_cast<int>(tris.size()));
}

Vector3 DbgRenderMesh::GetBoundingBoxCenter(Triangles tris, int startIndex, int endIndex)
{
    Vector3 min, max;
    return GetBoundingBoxCenter(tris, startIndex, endIndex, min, max);
}

Vector3 DbgRenderMesh::GetBoundingBoxCenter(Triangles tris, int firstIndex, int lastIndex, Vector3& min, Vector3& max)
{
    // Comes before the range check, so an empty range gives zeros even when its indices lie
    // outside the list.
    if (tris.empty() || firstIndex >= lastIndex)
        return min = max = {};
    if (firstIndex < 0 || lastIndex > std::ssize(tris))
        throw std::out_of_range("no triangles " + ToText(firstIndex) + " to " + ToText(lastIndex) + " among " +
                                ToText(tris.size()));
    // Starts inside out, so that the first corner replaces both ends. The lower end of the range
    // is -max, as numeric_limits<float>::min() is the smallest positive normal number.
    Vector3 low = Vector3::One() * std::numeric_limits<float>::max(), high = -low;
    for (const DbgRenderTriangle& triangle : Triangles(tris.begin() + firstIndex, tris.begin() + lastIndex)) {
        const auto& [a, b, c] = triangle.m_Verts;
        low = Lowest(low, Lowest(a, Lowest(b, c)));
        high = Highest(high, Highest(a, Highest(b, c)));
    }
    min = low;
    max = high;
    // For x from 2 to 6 this is 2 + 4 * 0.5 = 4.
    return low + (high - low) * 0.5f;
}

Vector3 DbgRenderMesh::GetBoundingBoxCenter(int startIndex, int endIndex) const
{
    return GetBoundingBoxCenter(m_Triangles, startIndex, endIndex);
}

// Goes through the triangles on each call, and neither uses nor changes the stored bounds.
Vector3 DbgRenderMesh::GetBoundingBoxTop(int startIndex, int endIndex) const
{
    Vector3 min, max;
    const Vector3 center = GetBoundingBoxCenter(m_Triangles, startIndex, endIndex, min, max);
    return {center.x, max.y, center.z};
}

void DbgRenderMesh::AddLabel(const Vector3& pos, std::string_view textString)
{
    if (!m_LabelTemplate)
        return Log::Error("Error");
    GameObject& label = Instantiate(m_LabelTemplate->Object(), m_LabelTemplate->Object().Parent());
    label.SetPosition(pos);
    // The copy is shown even if the template itself is switched off.
    label.SetActive(true);
    if (Text* text = label.Get<Text>()) {
        text->SetText(textString);
        // Remembered so that Clear can destroy the copy.
        m_Labels.push_back(text);
    }
}

void DbgRenderMesh::LabelCenter(std::string_view textString)
{
    // Several labels in a row cost one computation; adding triangles, Clear and Setup make the
    // next one compute again. Without triangles the label lands at the origin.
    if (!m_BoundsComputed)
        ComputeBounds();
    AddLabel(m_BBCenter, textString);
}

void DbgRenderMesh::LabelBoundingBoxTop(std::string_view textString)
{
    if (!m_BoundsComputed)
        ComputeBounds();
    // m_Max belongs to the same computation as m_BBCenter, so the check above covers both.
    AddLabel({m_BBCenter.x, m_Max.y, m_BBCenter.z}, textString);
}

}   // namespace devtools
