// A hilly terrain of 513 by 513: how much of it is drawn, and what a height and a ray cost.

#include "engine/terrain/terrain.h"

#include "bench.h"
#include "draw_calls.h"
#include "engine/core/core.h"
#include "engine/core/frame.h"
#include "engine/device/screen.h"
#include "engine/physics/physics.h"
#include "engine/render/cameras/camera.h"
#include "engine/render/render.h"

#include <random>

using namespace engine;
using namespace bench;

namespace {

// Builds a hilly terrain from sine waves and measures three things on it: how much is drawn from
// the ground, the cost of a height and the cost of a ray. The sizes belong together: 513 heights
// along a side of 512 put neighbours exactly one unit apart. Interpolate relies on this when it
// turns a position directly into an index, and it serves as the baseline for the heights.
constexpr int resolution = 513;
constexpr float side = 512, highest = 60;

// Fills the heights row by row, with x running fastest, 263,169 in all. Interpolate reads them in
// the same order.
Terrain& AddHills()
{
    std::vector<float> heights;
    for (float z = 0; z <= side; ++z) {
        for (float x = 0; x <= side; ++x) {
            // The waves add up to at most 0.39 around the middle, so the heights stay between 0.11
            // and 0.89 of the highest.
            heights.push_back(0.5f + 0.3f * std::sin(x * 0.021f) * std::cos(z * 0.027f) +
                              0.08f * std::sin(x * 0.083f + z * 0.051f) + 0.01f * std::sin(x * 0.31f - z * 0.27f));
        }
    }
    auto data = Make<TerrainData>();
    data->SetSize({side, highest, side});
    data->SetHeights(heights);
    GameObject& object = GameObject::Create("hills");
    auto& terrain = object.Add<Terrain>();
    terrain.SetData(data);
    terrain.material = Make<Material>(Shader::Find("Lit"));
    object.Add<TerrainCollider>();
    return terrain;
}

/// Between the four heights around the point.
float Interpolate(const float* heights, const Vector3& point)
{
    const float x = std::min(std::max(0.f, point.x), side), z = std::min(std::max(0.f, point.z), side);
    // Stops one short of the last height, so that a right and a next neighbour exist. A point at x
    // = 512 gets column 511 and s = 1, which is the last height itself.
    const int column = std::min(static_cast<int>(x), resolution - 2),
              row = std::min(static_cast<int>(z), resolution - 2);
    const float s = x - static_cast<float>(column), t = z - static_cast<float>(row);
    const float *a = heights + row * resolution + column, *b = a + resolution;
    return ((a[0] + (a[1] - a[0]) * s) * (1 - t) + (b[0] + (b[1] - b[0]) * s) * t) * highest;
}

// Takes the worst of 24 views, three places with eight directions each. The most calls and the
// most triangles may come from different views.
void MeasureDrawing(const Terrain& terrain)
{
    Screen::Resize(1280, 720);
    auto& camera = GameObject::Create("camera").Add<Camera>();
    std::size_t mostCalls = 0, mostTriangles = 0;
    for (const Vector3& place : {Vector3{256, 0, 256}, Vector3{40, 0, 40}, Vector3{400, 0, 130}}) {
        for (float yaw = 0; yaw < 360; yaw += 45) {
            // The eye is 2 above the ground, where near hills can hide what lies behind them.
            camera.Transform().SetPositionAndRotation(place + Vector3::Up() * (terrain.SampleHeight(place) + 2),
                                                      Quaternion::Euler({0, yaw, 0}));
            Frame::Run(0);
            mostCalls = std::max(mostCalls, DrawCallsOfThePicture());
            mostTriangles = std::max(mostTriangles, drawnIndices / 3);
        }
    }
    // The whole terrain has two triangles for each of its 512 by 512 cells, about 524 thousand.
    Report("terrain from the ground: thousand triangles",
           {static_cast<double>(mostTriangles) / 1000, 2 * side * side / 1000}, "all that it has", {.times = 0.1},
           Unit::Pieces);
    Report("terrain from the ground: draw calls", {static_cast<double>(mostCalls)}, "", {.amount = 40}, Unit::Pieces);
}

}   // namespace

int main()
{
    for (auto describe : {DescribeCore, DescribeRender, DescribePhysics, DescribeTerrain})
        describe(Registry::Instance());
    const Terrain& terrain = AddHills();
    MeasureDrawing(terrain);

    constexpr int count = 4000;
    // Has the default seed, so the points are the same in each run.
    std::mt19937 random;
    std::uniform_real_distribution<float> anywhere(0, side);
    std::vector<Vector3> points(count);
    for (Vector3& point : points)
        point = {anywhere(random), 100, anywhere(random)};
    const float* heights = terrain.Data()->Heights().data();
    // Makes a run over all 4,000 points out of work for one point. The times are divided by count
    // to give the cost of a single call.
    const auto forAll = [&](auto work) {
        return [&points, work] {
            for (const Vector3& point : points)
                Use(work(point));
        };
    };
    const auto plain = forAll([&](const Vector3& point) { return Interpolate(heights, point); });
    Report("SampleHeight",
           BestTimes(forAll([&](const Vector3& point) { return terrain.SampleHeight(point); }), plain) / count,
           "interpolating in the same array", {.times = 1.5});
    // The rays start at 100, above the highest possible hill at 60, and reach down to -100, so
    // they cross the ground at any height.
    Report("a ray down onto the terrain",
           BestTimes(forAll([](const Vector3& from) { return Physics::Raycast(from, -Vector3::Up(), 200); }), plain) /
               count,
           "", {.amount = 1e-6});
}
