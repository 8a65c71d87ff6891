#pragma once

#include "engine/physics/colliders.h"

namespace engine {

/// A square grid of heights over a box whose low corner is the origin. A cell is two triangles, split from (x + 1, z)
/// to (x, z + 1).
class HeightField
{
public:
    /// Flat. `resolution`: heights along each side, 2 at least. `size`: above 0 along x and z.
    HeightField(int resolution, const Vector3& size);

    int Resolution() const { return m_cells + 1; }
    const Vector3& Size() const { return m_size; }
    void SetSize(const Vector3& size);
    /// Fractions of the size's y, from 0 to 1; row by row, a row running along x.
    const std::vector<float>& Heights() const { return m_heights; }
    /// Overwrites heights from a grid point on; they are kept within 0 to 1.
    void Write(int x, int z, std::span<const float> fractions);

    float Fraction(int x, int z) const { return m_heights[static_cast<std::size_t>(z * (m_cells + 1) + x)]; }
    Vector3 Point(int x, int z) const
    {
        return {static_cast<float>(x) * m_cell.x, Fraction(x, z) * m_size.y, static_cast<float>(z) * m_cell.y};
    }
    /// From the slopes between a grid point's neighbours.
    Vector3 Normal(int x, int z) const;
    /// Around the surface.
    const engine::Bounds& Bounds() const;

    /// Of the triangle there; beyond an edge, of that edge.
    float HeightAt(float x, float z) const
    {
        // In this order of arguments, not-a-number becomes 0.
        const float u = std::min(std::max(0.f, x * m_perUnit.x), m_end);
        const float v = std::min(std::max(0.f, z * m_perUnit.y), m_end);
        const int column = std::min(static_cast<int>(u), m_cells - 1), row = std::min(static_cast<int>(v), m_cells - 1);
        const float s = u - static_cast<float>(column), t = v - static_cast<float>(row);
        const float* near = m_heights.data() + row * (m_cells + 1) + column;
        const float* far = near + m_cells + 1;
        // Past the diagonal the far corner takes over from the near one; no branch, which would be mispredicted.
        const float twist = (near[0] + far[1] - near[1] - far[0]) * std::max(s + t - 1, 0.f);
        return (near[0] + (near[1] - near[0]) * s + (far[0] - near[0]) * t + twist) * m_size.y;
    }

    /// A ray, or a moving ball, against the upper side.
    std::optional<RaycastHit> Sweep(const Ray& ray, float radius, float reach) const;
    /// For a collider: a copy of the surface around the middle of the box.
    std::shared_ptr<btCollisionShape> MakeShape() const;

private:
    /// Replaces `nearest` by a hit on this cell that is nearer.
    void SweepCell(int x, int z, const Ray& ray, float radius, float reach, std::optional<RaycastHit>& nearest) const;

    std::vector<float> m_heights;
    int m_cells;         // along each side
    float m_end;         // the same
    Vector2 m_perUnit;   // cells, along x and z
    Vector2 m_cell;      // the size of one
    Vector3 m_size;
    mutable std::optional<engine::Bounds> m_bounds;
};

}   // namespace engine
