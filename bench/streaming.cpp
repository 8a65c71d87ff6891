// What it costs to cross into another leaf of a map of 2,000 by 2,000 with 100,000 objects.

#include "bench.h"
#include "engine/maths/random.h"
#include "world/scene/quadtree.h"

// Moves a focus across a quadtree full of objects and times the updates. The baseline tests each
// object's centre against a square around the same focus. Both sides make the same 50 steps, and
// the time is divided by them.
int main()
{
    using namespace world;
    constexpr int crossings = 50;
    Random random(1);
    Quadtree tree({-1000, -1000, 2000, 2000});
    std::vector<Vector2> centers;
    for (int i = 1; i <= 100000; ++i) {
        const Vector2 at = centers.emplace_back(Vector2{random.Float(-1000, 1000), random.Float(-1000, 1000)});
        tree.Receive(std::make_shared<SceneQtreeeUserData>(SceneQtreeeUserData{i, 0, {{at.x, 0, at.y}, {1, 1, 1}}}));
    }
    // Runs from -800 to 768, so the focus stays inside the map.
    auto focus = [](int step) { return Vector2{-800 + 32.0f * step, 0}; };

    float now = 0;
    auto update = [&] {
        for (int step = 0; step < crossings; ++step) {
            // The time lives outside the lambda and keeps growing over repeated runs, though the
            // focus returns to its start.
            tree.Update(focus(step), now += 6);
            tree.ClearAll();
        }
    };
    auto testEach = [&] {
        for (int step = 0; step < crossings; ++step) {
            int inside = 0;
            // The single & evaluates both tests and avoids a branch for each object.
            for (Vector2 center : centers)
                inside += (std::abs(center.x - focus(step).x) <= 150) & (std::abs(center.y - focus(step).y) <= 150);
            bench::Use(inside);
        }
    };
    bench::Report("streaming 100,000 objects: into another leaf", bench::BestTimes(update, testEach) / crossings,
                  "a loop that tests each object", {.times = 0.2});
}
