/*
 * Copies a mesh asset into the graphic's vertex list, tinted with the graphic's colour. SetMesh
 * only marks the vertices; Graphic's rebuild calls OnPopulateMesh later.
 */
#include "engine/canvas/graphics/canvas_renderer.h"

namespace engine {

void CanvasRenderer::Describe(ClassRecord<CanvasRenderer>& c)
{
    c.Parent<Graphic>();
    c.Property("mesh", &CanvasRenderer::GetMesh, &CanvasRenderer::SetMesh);
}

void CanvasRenderer::SetMesh(AssetRef<Mesh> mesh)
{
    m_mesh = std::move(mesh);
    SetVerticesDirty();
}

Texture* CanvasRenderer::MainTexture() const
{
    Texture* texture = GetMaterial()->MainTexture();
    return texture ? texture : Graphic::MainTexture();
}

void CanvasRenderer::OnPopulateMesh(VertexList& list)
{
    if (!m_mesh)
        return;
    const std::vector<Vector3>& positions = m_mesh->Vertices();
    const std::vector<Color32>& colors = m_mesh->Colors();
    const std::vector<Vector4> uv = m_mesh->Uv(0), uv2 = m_mesh->Uv(1);
    const Color& tint = GetColor();
    for (std::size_t i = 0; i < positions.size(); ++i) {
        auto flat = [&](const std::vector<Vector4>& channel) {
            // A channel counts only with one entry for each vertex, which keeps the index in
            // range; otherwise the coordinates are zero.
            return channel.size() == positions.size() ? Vector2{channel[i].x, channel[i].y} : Vector2();
        };
        // White leaves the tint as it is. An own red of 0.5 under a tint of 0.5 gives 0.25.
        const Color own = colors.size() == positions.size() ? ToColor(colors[i]) : Color::White();
        const Color32 color = ToColor32({own.r * tint.r, own.g * tint.g, own.b * tint.b, own.a * tint.a});
        list.vertices.push_back({positions[i], color, flat(uv), flat(uv2)});
    }
    for (const SubMesh& part : m_mesh->SubMeshes()) {
        // Line parts are skipped, and an incomplete last triangle is dropped: 7 indices give two
        // triangles.
        for (std::size_t i = 0; !part.lines && i + 2 < part.indices.size(); i += 3)
            list.AddTriangle(part.indices[i], part.indices[i + 1], part.indices[i + 2]);
    }
}

}   // namespace engine
