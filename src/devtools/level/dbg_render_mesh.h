#pragma once

#include "engine/canvas/graphics/text.h"
#include "engine/render/renderer.h"

namespace devtools {

using namespace engine;

struct DbgRenderTriangle
{
    static constexpr Color32 White{255, 255, 255, 255};

    std::array<Vector3, 3> m_Verts;   // clockwise as seen from the front
    std::array<Color32, 3> m_Colors{White, White, White};
};

/// Collects coloured triangles and shows them as one mesh on a scene object of its own.
///
///     mesh.CreateGameObject("route", material);
///     mesh.AddPath(corners, count, 0.5f, red, white);
///     mesh.Rebuild();
///
/// The picture changes only in Rebuild. Counts and indices that lead outside their lists throw std::out_of_range, and
/// nothing is added then.
class DbgRenderMesh
{
public:
    static void Describe(ClassRecord<DbgRenderMesh>& c);

    using Triangles = std::span<const DbgRenderTriangle>;

    /// Makes the scene object at the origin, or renames the one that it has; then gives it the material.
    GameObject& CreateGameObject(std::string name, AssetRef<Material> material);
    /// Takes `target` as the scene object, and gives it a new, empty mesh.
    void Setup(GameObject& target);
    /// Also drops triangles and labels. Nothing else ends the scene object, not even the destructor.
    void DestroyGameObject();
    /// Null while there is no scene object.
    Mesh* GetMesh() const { return m_Mesh.Get(); }

    void AddTriangle(const DbgRenderTriangle& tri)
    {
        m_Triangles.push_back(tri);
        m_BoundsComputed = false;
    }
    /// Three corners for each triangle, as x, y, z; numbers that are left over are ignored.
    void AddTriangles(std::span<const float> corners, const Color& color);
    void AddQuad(const Vector3& a, const Vector3& b, const Vector3& c, const Vector3& d, bool twoSided,
                 const Color& color);
    void AddQuad(const Vector3& a, const Vector3& b, const Vector3& c, const Vector3& d, bool twoSided,
                 const Color& colora, const Color& colorb, const Color& colorc, const Color& colord);
    /// A two-sided ribbon that stands on the segment, `size` high.
    void AddVerticalQuad(const Vector3& start, const Vector3& end, float size, const Color& col);
    void AddVerticalQuad(const Vector3& start, const Vector3& end, float size, const Color& colstart,
                         const Color& colend);
    /// Such ribbons through the first `vertCount` points, in both colours by turns.
    void AddPath(std::span<const Vector3> path, int vertCount, float size, const Color& col1, const Color& col2);
    void AddPath(std::span<const float> path, int vertCount, float size, const Color& col1, const Color& col2);
    /// A fan around the first vertex.
    void AddConvexPolygon(std::span<const Vector3> vertices, const Color& color);
    /// `tris`: three indices for each triangle.
    void AddMesh(std::span<const Vector3> verts, std::span<const int> tris, const Color& col);
    void AddMesh(std::span<const float> verts, std::span<const int> tris, const Color& col);
    int GetTriangleCount() const { return static_cast<int>(m_Triangles.size()); }

    /// Drops triangles and labels, and keeps the memory.
    void Clear();
    /// Shows the triangles. Allocates only when there are more than ever before.
    void Rebuild();
    /// Replaces all that the mesh holds. Triangles share no vertices.
    void RenderTo(Mesh& mesh);

    void ComputeBounds();
    /// As they were last computed.
    Bounds GetBounds() const { return {m_BBCenter, (m_Max - m_Min) / 2}; }

    // Of the triangles from the first index up to, not including, the last. All zero when there are none.
    static Vector3 GetBoundingBoxCenter(Triangles tris);
    static Vector3 GetBoundingBoxCenter(Triangles tris, int startIndex, int endIndex);
    static Vector3 GetBoundingBoxCenter(Triangles tris, int firstIndex, int lastIndex, Vector3& min, Vector3& max);
    Vector3 GetBoundingBoxCenter(int startIndex, int endIndex) const;
    /// The middle of the box's upper face.
    Vector3 GetBoundingBoxTop(int startIndex, int endIndex) const;

    void SetLabelTemplate(Text* text) { m_LabelTemplate = text; }
    /// A copy of the template, beside it in the hierarchy, at a place of the world. Logs an error without a template.
    void AddLabel(const Vector3& pos, std::string_view textString);
    void LabelCenter(std::string_view textString);
    void LabelBoundingBoxTop(std::string_view textString);

private:
    void Fill(Mesh& mesh);

    std::vector<DbgRenderTriangle> m_Triangles;
    Handle<GameObject> m_GameObject;
    Handle<MeshRenderer> m_MeshRenderer;
    AssetRef<Mesh> m_Mesh;
    Handle<Text> m_LabelTemplate;
    std::vector<Handle<Text>> m_Labels;
    bool m_BoundsComputed = false;
    Vector3 m_Min;
    Vector3 m_Max;
    Vector3 m_BBCenter;

    // What Fill hands to the mesh; kept for their memory.
    std::vector<Vector3> m_vertices;
    std::vector<Color32> m_colors;
    std::vector<std::uint32_t> m_indices;   // 0, 1, 2, ...
};

}   // namespace devtools
