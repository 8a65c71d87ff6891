// What a ray costs on a full map, beside a look at the box of every collider.

#include "engine/physics/physics.h"
#include "bench.h"
#include "engine/assets/assets.h"
#include "engine/core/core.h"
#include "engine/render/meshes/primitives.h"
#include "engine/render/render.h"

namespace engine {
namespace {

constexpr int rayCount = 1000;

void Run()
{
    // 2,000 things in rows on a ground of 100 meshes, 500 by 500.
    std::vector<Bounds> boxes;
    // The box is taken last, because it has to be that of the collider where it finally stands and
    // in its final size.
    const auto place = [&](Primitive primitive, int x, int z, float scale) {
        GameObject& object = CreatePrimitive(primitive);
        object.SetPosition({static_cast<float>(x), 0, static_cast<float>(z)});
        object.Transform().SetLocalScale(Vector3::One() * scale);
        boxes.push_back(object.Get<Collider>()->Bounds());
    };
    // Centers run from 25 to 475 in steps of 50 both ways: number 37 is at x 375, z 175.
    for (int i = 0; i < 100; ++i)
        place(Primitive::Plane, 25 + i % 10 * 50, 25 + i / 10 * 50, 5);
    // The rows have 50 things 10 apart, and 40 rows lie 12 apart. The remainder goes through the
    // first four primitives in turn.
    for (int i = 0; i < 2000; ++i)
        place(static_cast<Primitive>(i % 4), i % 50 * 10, i / 50 * 12, 3);

    // Spreads the starts over the map, the same in every run: ray 14 starts at x 19.3, z 300.6. As
    // 499 and 487 are different primes, no start comes twice among 1,000.
    const auto origin = [](int i) {
        return Vector3{static_cast<float>(i * 37 % 499) + 0.3f, 8, static_cast<float>(i * 91 % 487) + 0.6f};
    };
    // Compares only x and z and never stops early, so its cost doesn't depend on what is hit.
    const auto lookAtAll = [&] {
        for (int i = 0; i < rayCount; ++i) {
            const Vector3 from = origin(i);
            bench::Use(std::ranges::count_if(boxes, [&](const Bounds& box) {
                return std::abs(box.center.x - from.x) <= box.extents.x &&
                       std::abs(box.center.z - from.z) <= box.extents.z;
            }));
        }
    };
    const auto measure = [&](const char* what, float radius, const Vector3& direction, double times) {
        const auto cast = [&] {
            for (int i = 0; i < rayCount; ++i)
                bench::Use(Physics::SphereCast(origin(i), radius, direction, 400));
        };
        bench::Report(what, bench::BestTimes(cast, lookAtAll, 0.5) / rayCount, "every box under the point",
                      {.times = times});
    };
    measure("a ray down among 2,100 colliders", 0, -Vector3::Up(), 1);
    // From height 8 the center of the ball gets down to 0 after 16 in x and 8 in z.
    measure("a slanting ball cast among them", 0.3f, {2, -1, 1}, 2);
}

}   // namespace
}   // namespace engine

int main()
{
    engine::Registry& registry = engine::Registry::Instance();
    engine::DescribeCore(registry);
    engine::DescribeAssets(registry);
    engine::DescribeRender(registry);
    engine::DescribePhysics(registry);
    engine::Run();
}
