// What a frame of 5,000 running tweens costs.

#include "allocations.h"
#include "engine/core/core.h"
#include "engine/core/scene/game_object.h"
#include "engine/tweens/transform_tweens.h"

using namespace engine;

int main()
{
    DescribeCore(Registry::Instance());
    DescribeTweens(Registry::Instance());
    constexpr float dt = 1.0f / 60;
    constexpr int frames = 30;

    struct Plain
    {
        Transform* transform;
        Ease ease;
        Vector3 start, end;
        float duration;
        float elapsed = 0;
    };
    std::vector<Plain> plain;
    for (int i = 0; i < 5000; ++i) {
        // Each ease gets 1,000 of the tweens, with durations from 1 to 7 seconds: number 8 takes
        // OutBack and 2 seconds.
        static constexpr Ease eases[] = {Ease::Unset, Ease::Linear, Ease::InOutQuad, Ease::OutBack, Ease::InOutSine};
        const Plain p{&GameObject::Create("moved").Transform(), eases[i % 5], {}, {float(i), 1, 0}, 1 + float(i % 7)};
        auto tween = TweenLocalPosition(*p.transform, p.end, p.duration);
        tween->ease = p.ease;
        // Without endless loops the tweens would finish during the repeated runs, and later frames
        // would have less to do.
        tween->SetLoops(Tween::Endless);
        tween->OnComplete([] {});
        plain.push_back(p);
    }

    auto ours = [] {
        for (int frame = 0; frame < frames; ++frame)
            Tweens::Step(dt, dt);
    };
    auto baseline = [&] {
        for (int frame = 0; frame < frames; ++frame) {
            for (Plain& p : plain) {
                // Wraps around at the end of the duration. With 0.99 of 1 second elapsed, a step
                // of 0.0167 leads to 0.0067, so the quotient below stays under 1.
                p.elapsed += p.elapsed + dt < p.duration ? dt : dt - p.duration;
                p.transform->SetLocalPosition(p.start + (p.end - p.start) * EaseAt(p.ease, p.elapsed / p.duration));
            }
        }
    };
    // A run takes 30 frames, hence the division.
    bench::Report("frame of 5,000 running tweens", bench::BestTimes(ours, baseline) / frames,
                  "a plain loop with the same eases and setters", {.times = 3});

    bench::ReportAllocations("allocations in 30 such frames", ours);
}
