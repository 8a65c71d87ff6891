/*
 * Gathers coloured lines in world space and paints them over a camera's picture. Collect empties
 * the list and has the components draw; each shape comes down to DrawLine, which puts both ends
 * through the matrix of the moment and keeps them with the colour. Paint makes a mesh of whatever
 * was collected last.
 */
#include "engine/render/overlays/gizmos.h"

#include "engine/render/cameras/camera_pass.h"

#include <numeric>

namespace engine {

namespace {

// Never deleted, so it can still be used while other statics are destroyed at exit.
std::vector<Gizmos::Line>& Lines()
{
    static auto& lines = *new std::vector<Gizmos::Line>;
    return lines;
}

/// The lines as a mesh; its lists are kept for their memory.
struct GizmoPainting
{
    AssetRef<Mesh> mesh = Make<Mesh>();
    AssetRef<Material> material = Make<Material>(Shader::Find("Sprites/Default"));
    std::vector<Vector3> ends;
    std::vector<Color32> colors;
    std::vector<std::uint32_t> indices;
};

}   // namespace

Color Gizmos::color = Color::White();
Matrix Gizmos::matrix;
bool Gizmos::arePainted = false;

void Gizmos::DrawLine(const Vector3& from, const Vector3& to)
{
    Lines().push_back({matrix.TransformPoint(from), matrix.TransformPoint(to), color});
}

void Gizmos::DrawWireBox(const Vector3& center, const Vector3& size)
{
    // The corners' bits say on which side they lie; an edge joins two that differ in one.
    auto corner = [&](int bits) {
        // Corner 5 has bits 1 and 4, so it lies at (x, -y, z) / 2 from the center.
        return center +
               Vector3{bits & 1 ? size.x : -size.x, bits & 2 ? size.y : -size.y, bits & 4 ? size.z : -size.z} / 2;
    };
    for (int from = 0; from < 8; ++from) {
        for (int axis = 1; axis < 8; axis *= 2) {
            // Only from the side where the bit is 0, or each of the 12 edges would be drawn twice.
            if (!(from & axis))
                DrawLine(corner(from), corner(from | axis));
        }
    }
}

void Gizmos::DrawWireSphere(const Vector3& center, float radius)
{
    constexpr int segments = 24;
    const Vector3 axes[] = {Vector3::Right(), Vector3::Up(), Vector3::Forward()};
    for (int circle = 0; circle < 3; ++circle) {
        auto point = [&](int step) {
            const float angle = static_cast<float>(step) * (360.0f / segments) * DegToRad;
            // The circles span right and up, up and forward, forward and right. A step is 15
            // degrees, so step 24 meets step 0 again.
            return center + (axes[circle] * std::cos(angle) + axes[(circle + 1) % 3] * std::sin(angle)) * radius;
        };
        for (int step = 0; step < segments; ++step)
            DrawLine(point(step), point(step + 1));
    }
}

const std::vector<Gizmos::Line>& Gizmos::Collect()
{
    Lines().clear();
    color = Color::White();
    matrix = {};
    RenderWorld::TellAll(&DrawEvents::DrawGizmos);
    return Lines();
}

void Gizmos::Paint(const Camera& camera, const DrawTarget& target)
{
    if (Lines().empty())
        return;
    static auto& painting = *new GizmoPainting;
    auto& [mesh, material, ends, colors, indices] = painting;
    ends.clear();
    colors.clear();
    for (const Line& line : Lines()) {
        // The whole line is left out, so that ends and colours stay in pairs.
        if (!IsFinite(line.from) || !IsFinite(line.to))
            continue;
        ends.insert(ends.end(), {line.from, line.to});
        colors.insert(colors.end(), 2, ToColor32(line.color));
    }
    indices.resize(ends.size());
    // Lines share no ends, so the indices just count: 0 and 1 are the first line, 2 and 3 the
    // second.
    std::iota(indices.begin(), indices.end(), 0u);
    mesh->SetVertices(ends);
    mesh->SetColors(colors);
    mesh->SetLines(indices);
    CameraPass::DrawOverlay(*mesh, *material, camera.Projection() * camera.View(), target, camera.PixelRect());
}

}   // namespace engine
