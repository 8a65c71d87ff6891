// What scene objects cost that C++ moves every frame, beside a plain loop over arrays that computes the same matrices.

#include "bench.h"
#include "engine/core/core.h"
#include "engine/core/scene/game_object.h"

namespace engine {
namespace {

// Measures what it costs to move many scene objects from C++ and to switch them off and on. Moving
// is set beside a loop over plain arrays that computes the same kind of matrix. Switching is set
// beside itself, before and after many waiting jobs exist.
constexpr std::size_t objectCount = 5000;

void Run()
{
    std::vector<GameObject*> objects(objectCount);
    for (GameObject*& object : objects)
        object = &GameObject::Create("object");
    // Asks for the world matrix right after each move, so its computation falls within the
    // measured time.
    auto move = [&] {
        for (GameObject* object : objects) {
            Transform& transform = object->Transform();
            transform.SetLocalPosition(transform.LocalPosition() + Vector3{0.1f, 0, 0});
            bench::Use(transform.LocalToWorld());
        }
    };

    std::vector<Matrix> matrices(objectCount);
    std::vector<Vector3> positions(objectCount);
    std::vector<Quaternion> rotations(objectCount, Quaternion::Identity());
    std::vector<Vector3> scales(objectCount, Vector3::One());
    auto moveArrays = [&] {
        for (std::size_t i = 0; i < objectCount; ++i) {
            positions[i] += {0.1f, 0, 0};
            matrices[i] = Matrix::TRS(positions[i], rotations[i], scales[i]);
        }
        bench::Use(matrices.front());
    };
    bench::Report("5,000 objects moved by C++, with world matrices", bench::BestTimes(move, moveArrays),
                  "a loop over arrays", {.times = 3});

    // Ends with true, so each run leaves the objects active for the next. One run makes 10,000
    // calls of SetActive.
    auto switchOffAndOn = [&] {
        for (bool isActive : {false, true}) {
            for (GameObject* object : objects)
                object->SetActive(isActive);
        }
    };
    // Must be measured before the jobs start, as it is the baseline for the second figure. The
    // empty function only fills the place of the other side.
    const double alone = bench::BestTimes(switchOffAndOn, [] {}).ours;
    auto& host = GameObject::Create("host").Transform();
    // These jobs never finish, so all 500 are still waiting while the switching is timed again.
    for (int i = 0; i < 500; ++i)
        host.StartJob([]() -> Job { co_await Forever(); }());
    bench::Report("5,000 objects off and on beside 500 jobs", {bench::BestTimes(switchOffAndOn, [] {}).ours, alone},
                  "the same without jobs", {.times = 2});
}

}   // namespace
}   // namespace engine

int main()
{
    engine::DescribeCore(engine::Registry::Instance());
    engine::Run();
}
