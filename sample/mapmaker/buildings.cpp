/*
 * Builds houses and caves out of coloured boxes and faces, which the helpers append to a Shape. A
 * house is put together from a front, a back and one side that is added twice, the second time
 * turned by 180 degrees. A cave is a chain of rough arches along its points, an inner and an outer
 * one at each, and every new arch is joined to the one before. Its jitter and shades come from a
 * single random sequence, so another draw anywhere changes all that follows it.
 */
#include "buildings.h"

#include "engine/maths/random.h"

#include <utility>

namespace mapmaker {

namespace {

constexpr Color timber{0.33f, 0.22f, 0.15f};

void AddBox(const Vector3& min, const Vector3& max, const Color& color, Shape& shape)
{
    // AddBlock gets the box as a line along the middle of its top, with a width and a bottom.
    const float z = (min.z + max.z) / 2;
    shape.AddBlock({min.x, max.y, z}, {max.x, max.y, z}, max.z - min.z, min.y, color);
}

/// Beams, windows and perhaps a door, on a wall that faces -z at the distance `front`.
Shape MakeFacade(float half, float front, float height, int bays, bool hasDoor)
{
    Shape shape;
    // Each part starts at the wall's face and stands out by its depth, so of two parts that
    // overlap the deeper one is seen.
    auto add = [&](float x, float halfWidth, float bottom, float top, float depth, const Color& color) {
        AddBox({x - halfWidth, bottom, -front - depth}, {x + halfWidth, top, -front}, color, shape);
    };
    add(0, half, 0.6f, 0.76f, 0.05f, timber);
    add(0, half, height - 0.18f, height, 0.05f, timber);
    // There is one post more than there are bays. With half = 3 and 3 bays, a bay is 2 wide, the
    // posts stand at -3, -1, 1 and 3, and the middles of the bays are -2, 0 and 2.
    const float bay = 2 * half / bays;
    for (int i = 0; i <= bays; ++i)
        add(-half + i * bay, 0.09f, 0.6f, height, 0.07f, timber);
    for (int i = 0; i < bays; ++i) {
        const float x = -half + (i + 0.5f) * bay;
        if (hasDoor && i == bays / 2) {
            // Frame and door stand out further than the 0.1 of the house's stone base, which would
            // otherwise cover their lower part.
            add(x, 0.62f, 0, 2.3f, 0.12f, timber);
            add(x, 0.5f, 0, 2.18f, 0.14f, {0.55f, 0.33f, 0.18f});
            continue;
        }
        add(x, 0.44f, 1.3f, 2.3f, 0.05f, timber);
        // The gaps between the four panes, 0.06 each way, leave the timber behind them visible as
        // a cross.
        for (float side : {-0.19f, 0.19f}) {
            add(x + side, 0.16f, 1.39f, 1.77f, 0.07f, {0.45f, 0.62f, 0.75f});
            add(x + side, 0.16f, 1.83f, 2.21f, 0.07f, {0.55f, 0.72f, 0.85f});
        }
        add(x, 0.5f, 1.14f, 1.3f, 0.22f, {0.75f, 0.25f, 0.25f});
    }
    return shape;
}

/// Rows of tiles from the eaves at -z up to the ridge.
Shape MakeRoofSide(float half, const Vector3& eaves, const Vector3& ridge, const Color& color)
{
    constexpr int rows = 7;
    Shape shape;
    const Vector3 x{half, 0, 0}, lift{0, 0.12f, 0};
    for (int row = 0; row < rows; ++row) {
        // A row is lifted at its lower edge only, so it ends 0.12 below the start of the next one.
        // The second, darker face closes that step.
        const Vector3 low = Lerp(eaves, ridge, float(row) / rows), high = Lerp(eaves, ridge, float(row + 1) / rows);
        shape.AddFace({low + lift - x, high - x, high + x, low + lift + x}, Dimmed(color, row % 2 ? 0.93f : 1));
        shape.AddFace({low - x, low + lift - x, low + lift + x, low + x}, Dimmed(color, 0.6f));
    }
    shape.AddFace({eaves - x, eaves + x, ridge + x, ridge - x}, timber);
    // The boards at both ends reach from 0.24 below the slope to 0.12 above it, which hides the
    // open ends of the steps.
    for (const Vector3& end : {x, -x})
        shape.AddBand({{eaves + end - lift * 2, ridge + end - lift * 2}}, {{eaves + end + lift, ridge + end + lift}},
                      timber);
    return shape;
}

/// A rough half circle across a passage, from its left foot to its right one.
std::vector<Vector3> Arch(const Vector3& center, const Vector3& right, float width, float height, Random& random)
{
    constexpr int corners = 9;
    std::vector<Vector3> arch;
    for (int i = 0; i < corners; ++i) {
        const float angle = 180.0f * i / (corners - 1) * DegToRad;
        // The feet go below the ground so that no gap shows. They also skip the power: rounding
        // can make the last sine slightly negative, and its power would be NaN.
        const bool isFoot = i == 0 || i == corners - 1;
        Vector3 corner = center - right * (std::cos(angle) * width) + random.InUnitSphere() * (0.11f * width);
        // The power makes the arch fuller than a half circle: at 22.5 degrees it has 0.51 of its
        // height instead of 0.38.
        corner.y = isFoot ? -0.3f : corner.y + std::pow(std::sin(angle), 0.7f) * height;
        arch.push_back(corner);
    }
    return arch;
}

/// Triangles between two arches; they face outwards when `b` lies further along the passage.
void Join(const std::vector<Vector3>& a, const std::vector<Vector3>& b, const Color& color, Random& random,
          Shape& shape)
{
    // Both arches need the same number of corners, as one index serves both.
    for (std::size_t i = 1; i < a.size(); ++i) {
        shape.AddFace({a[i - 1], b[i - 1], b[i]}, Dimmed(color, random.Float(0.8f, 1.1f)));
        shape.AddFace({a[i - 1], b[i], a[i]}, Dimmed(color, random.Float(0.8f, 1.1f)));
    }
}

void AddCrystals(const Vector3& foot, Random& random, Shape& shape)
{
    for (const Vector3& base : Ring(foot, 0.3f, 4, random.Float(0, 360))) {
        const std::vector<Vector3> rim = Ring(base, 0.22f, 5);
        // The tip lies 2.5 times as far from the foot as the base does, so the crystals lean
        // apart.
        const Vector3 tip = base + (base - foot) * 1.5f + Vector3::Up() * random.Float(0.7f, 1.8f);
        for (std::size_t i = 0; i < rim.size(); ++i)
            shape.AddFace({rim[i], rim[(i + 1) % rim.size()], tip}, Dimmed({0.5f, 0.9f, 1}, random.Float(0.65f, 1)));
    }
}

}   // namespace

Shape MakeHouse(int style)
{
    const struct
    {
        float x, z, height;   // half its length and depth; of its walls
        Color plaster, roof;
    } styles[] = {{3, 2.2f, 3, {0.98f, 0.92f, 0.78f}, {0.72f, 0.3f, 0.2f}},
                  {2.5f, 2, 2.8f, {0.95f, 0.93f, 0.9f}, {0.3f, 0.4f, 0.55f}},
                  {3.4f, 2.3f, 2.9f, {0.96f, 0.84f, 0.68f}, {0.72f, 0.58f, 0.3f}}};
    const auto& [x, z, height, plaster, roof] = styles[style];
    const float ridge = height + z * 0.95f;

    // The eaves hang 0.5 out and 0.42 down. As the roof falls by about 0.95 per unit, it passes
    // some 0.05 above the top of the wall.
    Shape side = MakeRoofSide(x + 0.45f, {0, height - 0.42f, -z - 0.5f}, {0, ridge + 0.05f, 0}, roof);
    side.AddFace({{x, height, -z}, {x, ridge, 0}, {x, height, z}}, plaster);
    AddBox({x, height, -0.08f}, {x + 0.05f, ridge - 0.1f, 0.08f}, timber, side);
    // Half length and distance swap places here, because the end wall is 2 * z long and x from the
    // middle.
    side.Add(MakeFacade(z, x, height, 2, false), {}, 90);

    Shape house = MakeFacade(x, z, height, 3, true);
    house.Add(MakeFacade(x, z, height, 3, false), {}, 180);
    house.Add(side);
    house.Add(side, {}, 180);
    AddBox({-x, 0, -z}, {x, height, z}, plaster, house);
    // The base goes 1 below the ground, so a house on a slope doesn't float.
    AddBox({-x - 0.1f, -1, -z - 0.1f}, {x + 0.1f, 0.6f, z + 0.1f}, {0.58f, 0.56f, 0.53f}, house);
    AddBox({x - 1.5f, height, 0.3f}, {x - 0.8f, ridge + 0.6f, 1}, {0.6f, 0.55f, 0.5f}, house);
    return house;
}

void AddCave(const Description::Cave& cave, Shape& outside, Shape& inside)
{
    constexpr Color rock{0.55f, 0.53f, 0.5f}, gloom{0.17f, 0.22f, 0.32f};
    Random random(3);
    std::vector<Vector3> inner, outer;
    const std::vector<Vector2>& points = cave.points;
    for (std::size_t i = 0; i < points.size(); ++i) {
        // The direction is taken from the point before to the point after, or from the only
        // neighbour at either end, so an arch at a bend stands midway between both pieces.
        const Vector2 way = points[std::min(i + 1, points.size() - 1)] - points[i > 0 ? i - 1 : 0];
        const Vector3 center{points[i].x, 0, points[i].y}, right = RightOf({way.x, 0, way.y});
        // The mouth is a little narrower, and at the last point the passage shrinks to nothing,
        // which closes it.
        const float size = i == 0 ? 0.8f : i + 1 == points.size() ? 0 : 1;
        const float width = cave.width / 2 * size, height = cave.height * size;
        // The outer rock closes 4 further on, so that it still covers the end of the passage.
        const Vector3 behind = size == 0 ? Vector3{way.x, 0, way.y}.Normalized() * 4 : Vector3();
        const auto lastInner = std::exchange(inner, Arch(center, right, width, height, random));
        const auto lastOuter = std::exchange(outer, Arch(center + behind, right, width * 1.7f, height * 1.5f, random));
        if (i == 0) {
            // At the mouth there is no earlier arch yet; the inner and outer ones are joined to
            // each other as the rim of the entrance.
            Join(inner, outer, rock, random, outside);
            continue;
        }
        Join(lastOuter, outer, rock, random, outside);
        // The arches are swapped so that the faces look into the passage. The share of rock colour
        // falls from 0.4 to 0.2 and 0.13, so it gets darker further in.
        Join(inner, lastInner, Lerp(gloom, rock, 0.4f / i), random, inside);
        if (i > 1 && size > 0)
            AddCrystals(center + right * (width * (i % 2 ? 0.72f : -0.72f)), random, inside);
    }
}

}   // namespace mapmaker
