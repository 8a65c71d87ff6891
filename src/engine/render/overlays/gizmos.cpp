#include "engine/render/overlays/gizmos.h"

#include "engine/render/cameras/render_world.h"

namespace engine {

namespace {

std::vector<Gizmos::Line>& Lines()
{
    static auto& lines = *new std::vector<Gizmos::Line>;
    return lines;
}

}   // namespace

Color Gizmos::color = Color::White();
Matrix Gizmos::matrix;

void Gizmos::DrawLine(const Vector3& from, const Vector3& to)
{
    Lines().push_back({matrix.TransformPoint(from), matrix.TransformPoint(to), color});
}

void Gizmos::DrawWireBox(const Vector3& center, const Vector3& size)
{
    // The corners' bits say on which side they lie; an edge joins two that differ in one.
    auto corner = [&](int bits) {
        return center +
               Vector3{bits & 1 ? size.x : -size.x, bits & 2 ? size.y : -size.y, bits & 4 ? size.z : -size.z} / 2;
    };
    for (int from = 0; from < 8; ++from) {
        for (int axis = 1; axis < 8; axis *= 2) {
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

}   // namespace engine
