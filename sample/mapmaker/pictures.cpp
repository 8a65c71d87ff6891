#include "pictures.h"

#include "engine/maths/quaternion.h"
#include "engine/maths/random.h"

#include <algorithm>
#include <cfloat>

namespace mapmaker {

namespace {

/// `paint` returns the colour at texture coordinates from 0 to 1.
template <class Paint>
Picture MakePicture(int size, Paint paint)
{
    Picture picture{size, size, 3};
    for (int y = 0; y < size; ++y) {
        for (int x = 0; x < size; ++x) {
            const Color32 color = ToColor32(paint(Vector2{x + 0.5f, y + 0.5f} / size));
            picture.pixels.insert(picture.pixels.end(), {color.r, color.g, color.b});
        }
    }
    return picture;
}

/// For each of the sun's rays, told apart by where they meet height 0: the height at which it first hits a triangle.
class Shadows
{
public:
    Shadows(const Shape& casters, Vector2 sun, float reach)
        : m_light(Quaternion::Euler({sun.x, sun.y, 0}) * Vector3::Forward()), m_reach(reach)
    {
        for (std::size_t i = 0; i < casters.indices.size(); i += 3) {
            auto corner = [&](int k) { return ToGrid(casters.vertices[casters.indices[i + k]].position); };
            Draw(corner(0), corner(1), corner(2));
        }
    }

    /// From 0 in full sun to 1, with soft edges.
    float At(const Vector3& point) const
    {
        const Vector3 p = ToGrid(point);
        int hits = 0;
        for (int x = int(p.x) - 2; x <= int(p.x) + 2; ++x) {
            for (int z = int(p.z) - 2; z <= int(p.z) + 2; ++z)
                hits += std::min(x, z) >= 0 && std::max(x, z) < size && m_heights[x * size + z] > p.y + 0.05f;
        }
        return hits / 25.0f;
    }

private:
    static constexpr int size = 2048;

    Vector3 ToGrid(const Vector3& p) const
    {
        const Vector3 onGround = p - m_light * (p.y / m_light.y);
        return {(onGround.x / m_reach + 1) * size / 2, p.y, (onGround.z / m_reach + 1) * size / 2};
    }

    void Draw(const Vector3& a, const Vector3& b, const Vector3& c)
    {
        const float area = Cross(b - a, c - a).y;
        const auto [minX, maxX] = std::minmax({a.x, b.x, c.x});
        const auto [minZ, maxZ] = std::minmax({a.z, b.z, c.z});
        for (int x = std::max(int(minX), 0); x <= maxX && x < size; ++x) {
            for (int z = std::max(int(minZ), 0); z <= maxZ && z < size; ++z) {
                const Vector3 p{x + 0.5f, 0, z + 0.5f};
                const float ofA = Cross(b - p, c - p).y / area, ofB = Cross(c - p, a - p).y / area;
                if (float& height = m_heights[x * size + z]; ofA >= 0 && ofB >= 0 && ofA + ofB <= 1)
                    height = std::max(height, ofA * a.y + ofB * b.y + (1 - ofA - ofB) * c.y);
            }
        }
    }

    Vector3 m_light;
    float m_reach;
    std::vector<float> m_heights = std::vector<float>(size * size, -FLT_MAX);
};

}   // namespace

Picture PaintLand(const Land& land, const Shape& casters, Vector2 sun)
{
    const Shadows shadows(casters, sun, land.Reach() * 1.2f);
    return MakePicture(1024, [&](Vector2 uv) {
        const Vector2 at = (uv * 2 - Vector2::One()) * land.Reach();
        const Color lit = land.ColorAt(at);
        return Lerp(lit, Color{lit.r * 0.54f, lit.g * 0.6f, lit.b * 0.74f}, shadows.At(land.PointAt(at)));
    });
}

Picture PaintStone()
{
    constexpr int courses = 6, blocks = 3;
    return MakePicture(128, [](Vector2 uv) {
        const int course = static_cast<int>(uv.y * courses);
        const float along = uv.x * blocks + course * 0.37f + course % 2 * 0.2f;
        Random block(course * 16 + static_cast<int>(along) % blocks);
        auto toJoint = [](float v) { return std::abs(v - std::round(v)); };
        const float joint = std::min(toJoint(along) / blocks, toJoint(uv.y * courses) / courses);
        const float light = block.Float(0.66f, 0.82f) + 0.1f * (Noise(uv.x * 32, uv.y * 32) - 0.5f);
        return Dimmed({1, block.Float(0.96f, 1), 0.95f}, Lerp(0.5f, light, SmoothStep(0.002f, 0.012f, joint)));
    });
}

}   // namespace mapmaker
