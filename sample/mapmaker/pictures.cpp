/*
 * Paints the map's textures and bakes its lightmaps. Each painter hands Canvas a function from
 * texture coordinates to a colour; Canvas evaluates it at every pixel's centre on several threads
 * and converts to 8-bit pixels when returned as a Picture. The functions must therefore not change
 * shared state, and those that use Random make their own from a fixed seed, which gives the same
 * picture on each run.
 */
#include "pictures.h"

#include "engine/maths/quaternion.h"
#include "engine/maths/random.h"

#include <algorithm>
#include <thread>

namespace mapmaker {

namespace {

/// Colours over a square, painted on several threads.
class Canvas
{
public:
    /// `paint` returns the colour at texture coordinates from 0 to 1.
    template <class Paint>
    Canvas(int size, Paint paint) : m_size(size), m_colors(size * size)
    {
        // hardware_concurrency() may return 0 when it does not know, hence the lower limit. Thread
        // `first` takes every count-th row: of four threads, the second paints rows 1, 5, 9 and so
        // on, so no two write the same pixel. The jthreads join when the vector goes out of scope,
        // so the canvas is complete once constructed.
        const int count = std::clamp<int>(std::thread::hardware_concurrency(), 1, 8);
        std::vector<std::jthread> threads;
        for (int first = 0; first < count; ++first) {
            threads.emplace_back([&, first] {
                for (int y = first; y < size; y += count) {
                    for (int x = 0; x < size; ++x)
                        m_colors[y * size + x] = paint(Vector2{x + 0.5f, y + 0.5f} / size);
                }
            });
        }
    }

    /// The mean of the pixels nearby, the nearest weighing most.
    Color Blurred(Vector2 uv) const
    {
        // Weights fall off linearly and never go below 0. Along one axis, at 5.5, the centres 4.5,
        // 5.5 and 6.5 weigh 0.5, 1.5 and 0.5; at 5.0 they weigh 1, 1 and 0. The division by the
        // summed weight makes up for the changing total. Beyond the border the outermost pixels
        // are repeated.
        const Vector2 at = uv * m_size;
        Vector4 sum;
        for (int y = int(at.y) - 1; y <= int(at.y) + 1; ++y) {
            for (int x = int(at.x) - 1; x <= int(at.x) + 1; ++x) {
                const float weight = (1.5f - std::abs(x + 0.5f - at.x)) * (1.5f - std::abs(y + 0.5f - at.y));
                const Color& c = m_colors[std::clamp(y, 0, m_size - 1) * m_size + std::clamp(x, 0, m_size - 1)];
                sum += Vector4{c.r, c.g, c.b, 1} * weight;
            }
        }
        return {sum.x / sum.w, sum.y / sum.w, sum.z / sum.w};
    }

    operator Picture() const
    {
        Picture picture{m_size, m_size, 3};
        for (const Color& exact : m_colors) {
            const Color32 color = ToColor32(exact);
            picture.pixels.insert(picture.pixels.end(), {color.r, color.g, color.b});
        }
        return picture;
    }

private:
    int m_size;
    std::vector<Color> m_colors;
};

/// Of a sum of waves that fit the square a whole number of times: the height as y, the slopes as x and z.
Vector3 SeamlessWaves(Vector2 uv, int mostCrests)
{
    constexpr int count = 24;
    Random random(5);
    Vector3 sum;
    for (int i = 0; i < count; ++i) {
        // Whole numbers of crests make the phase at 0 and 1 differ by full turns, which hides the
        // seam. The second is at least 1, so the vector is never zero when normalised.
        const Vector2 crests{float(random.Int(-mostCrests, mostCrests + 1)), float(random.Int(1, mostCrests + 1))};
        const float phase = (Dot(crests, uv) + random.Fraction()) * 360 * DegToRad;
        const Vector2 slope = crests.Normalized() * std::cos(phase);
        sum += Vector3{slope.x, std::sin(phase), slope.y};
    }
    // Dividing by the root keeps the typical height about the same for whatever count of waves.
    return sum / std::sqrt(float(count));
}

}   // namespace

Vector3 TowardsSun(const Description::Daylight& light)
{
    // The rotation turns the forward axis to where the light shines; the minus points back at the
    // sun.
    return Quaternion::Euler({light.sun.x, light.sun.y, 0}) * -Vector3::Forward();
}

Picture PaintSquare(int size, const std::function<Color(Vector2)>& paint)
{
    return Canvas(size, paint);
}

Picture PaintLand(const Land& land)
{
    return Canvas(1536, [&](Vector2 uv) { return land.ColorAt(land.PlaceOf(uv)); });
}

Picture BakeLightmap(const Land& land, const Obstacles& casters, const Description::Daylight& light, int size)
{
    constexpr int skyRays = 12;
    const Vector3 sun = TowardsSun(light);
    // Lifted a little so that a ray does not hit the surface it starts from.
    auto above = [&](Vector2 uv) { return land.PointAt(land.PlaceOf(uv)) + Vector3{0, 0.05f, 0}; };

    const Canvas direct(size * 3 / 2, [&](Vector2 uv) {
        const bool isShaded = land.Shades(above(uv), sun) || casters.Blocks(above(uv), sun, 100);
        return Dimmed(light.sunlight, isShaded ? 0 : std::max(Dot(land.Normal(land.PlaceOf(uv)), sun), 0.0f));
    });
    // Ambient light varies slowly but costs twelve rays a pixel, so it is coarse: for a size of
    // 1024 it has 256 pixels a side, the sunlight 1536. Only things within 8 units close off the
    // sky.
    const Canvas ambient(size / 4, [&](Vector2 uv) {
        const Vector3 origin = above(uv);
        int open = 0;
        for (int i = 0; i < skyRays; ++i) {
            // A spiral over the sky, denser towards its top.
            const float out = std::sqrt((i + 0.5f) / skyRays), angle = 2.4f * i;
            // The first ray has out = 0.20 and rises 0.98, the last has them the other way round.
            const Vector3 way{out * std::cos(angle), std::sqrt(1 - out * out), out * std::sin(angle)};
            open += !casters.Blocks(origin, way, 8);
        }
        // Even with no ray open 0.55 of the ambient light remains; six of twelve give 0.775.
        return Dimmed(light.ambient, Lerp(0.55f, 1.0f, float(open) / skyRays));
    });
    // Shaders double what a lightmap holds.
    return Canvas(size, [&](Vector2 uv) { return Lerp(direct.Blurred(uv), ambient.Blurred(uv), 0.5f); });
}

Picture PaintSkyFace(const Description::Daylight& light, bool isSide)
{
    return Canvas(16, [&](Vector2 uv) {
        const Vector3 way = Vector3{uv.x * 2 - 1, uv.y * 2 - 1, 1}.Normalized();
        // On a side face y is the height above the horizon, on the others z points straight up or
        // down. At the middle of a shared edge both are 0.71, so the faces meet in the same
        // colour.
        return Lerp(light.haze, light.zenith, std::sqrt(std::abs(isSide ? way.y : way.z)));
    });
}

Picture PaintRipples()
{
    return Canvas(128, [](Vector2 uv) {
        const Vector3 waves = SeamlessWaves(uv, 7);
        return Color{0.5f + 0.3f * waves.x, 0.5f + 0.3f * waves.z, 1};
    });
}

Picture PaintFoam()
{
    // The limits are reversed: 1 where the waves cross height 0, falling to 0 at a height of 0.5
    // either way, which leaves thin streaks.
    return Canvas(
        128, [](Vector2 uv) { return Dimmed(Color::White(), SmoothStep(0.5f, 0, std::abs(SeamlessWaves(uv, 9).y))); });
}

Picture PaintStone()
{
    constexpr int courses = 6, blocks = 3;
    return Canvas(128, [](Vector2 uv) {
        const int course = static_cast<int>(uv.y * courses);
        // Shifts each course so that joints do not line up. The remainder below gives a block cut
        // by the right border the same seed as its other part on the left: in course 5, `along`
        // runs from 2.05 to 5.05, and 2 and 5 both leave 2.
        const float along = uv.x * blocks + course * 0.37f + course % 2 * 0.2f;
        Random block(course * 16 + static_cast<int>(along) % blocks);
        auto toJoint = [](float v) { return std::abs(v - std::round(v)); };
        // Dividing brings both distances to fractions of the picture, so upright and level joints
        // are equally wide.
        const float joint = std::min(toJoint(along) / blocks, toJoint(uv.y * courses) / courses);
        const float light = block.Float(0.66f, 0.82f) + 0.1f * (Noise(uv.x * 32, uv.y * 32) - 0.5f);
        return Dimmed({1, block.Float(0.96f, 1), 0.95f}, Lerp(0.5f, light, SmoothStep(0.002f, 0.012f, joint)));
    });
}

}   // namespace mapmaker
