// What a crowd in the middle of a cross-fade costs, beside a plain loop that blends the same poses out of tables of
// frames and computes the same world matrices.

#include "bench.h"
#include "engine/animation/animator.h"
#include "engine/core/core.h"
#include "engine/core/frame.h"
#include "engine/core/scene/game_object.h"

namespace engine {
namespace {

// Frames 0 to 30 lie a thirtieth of a second apart, so 31 of them span the second with both its
// ends.
constexpr int characterCount = 200, boneCount = 40, frameCount = 31;
constexpr float frameTime = 1.0f / 60;

/// Five chains below the first bone.
int ParentOf(int bone)
{
    // Bone 0 gives -1 for no parent, 1 to 5 give 0, and 11 gives 6. A parent's index is lower than
    // its child's, so one pass upwards can create or compute all bones.
    return bone <= 5 ? std::min(bone - 1, 0) : bone - 5;
}

// Joins the names from the first bone down: 11 gives "0/1/6/11". Run names its objects by the same
// numbers, which the curves' paths have to match.
std::string PathOf(int bone)
{
    return (bone > 0 ? PathOf(ParentOf(bone)) + "/" : "") + std::to_string(bone);
}

struct BonePose
{
    Vector3 position;
    Quaternion rotation;
};
/// One second.
using Frames = std::array<std::array<BonePose, boneCount>, frameCount>;

Frames MakeFrames(float degrees)
{
    Frames frames;
    for (int frame = 0; frame < frameCount; ++frame) {
        for (int bone = 0; bone < boneCount; ++bone) {
            // Twelve degrees a frame make a full turn in 30, so the last frame repeats the first
            // and the loop has no jump.
            const float swing = std::sin(static_cast<float>(frame) * 12 * DegToRad + static_cast<float>(bone));
            frames[frame][bone] = {{0, 0.2f + swing / 100, 0}, Quaternion::Euler(swing * degrees, swing * 5, 0)};
        }
    }
    return frames;
}

AssetRef<AnimationClip> MakeClip(const Frames& frames)
{
    // In the same order as the array below, out of which `field` picks the key's value.
    static const char* fields[] = {"localPosition.x", "localPosition.y", "localPosition.z", "localRotation.x",
                                   "localRotation.y", "localRotation.z", "localRotation.w"};
    std::vector<ClipCurve> curves;
    for (int bone = 0; bone < boneCount; ++bone) {
        for (int field = 0; field < 7; ++field) {
            std::vector<Curve::Key> keys;
            for (int frame = 0; frame < frameCount; ++frame) {
                const auto& [p, q] = frames[frame][bone];
                keys.push_back({static_cast<float>(frame) / 30, std::array{p.x, p.y, p.z, q.x, q.y, q.z, q.w}[field]});
            }
            curves.push_back({PathOf(bone), fields[field], Curve::Linear(keys)});
        }
    }
    auto clip = Make<AnimationClip>();
    clip->SetCurves(curves);
    clip->wrapMode = WrapMode::Loop;
    return clip;
}

// As q and -q are the same rotation, b's weight changes sign when the dot product is negative,
// which takes the shorter way round. The result is not of unit length; Run normalizes once, after
// the last mix.
Quaternion Mix(const Quaternion& a, const Quaternion& b, float t)
{
    const float s = 1 - t, u = Dot(a, b) < 0 ? -t : t;
    return {a.x * s + b.x * u, a.y * s + b.y * u, a.z * s + b.z * u, a.w * s + b.w * u};
}

BonePose Mix(const BonePose& a, const BonePose& b, float t)
{
    return {a.position + (b.position - a.position) * t, Mix(a.rotation, b.rotation, t)};
}

void Run()
{
    const Frames walk = MakeFrames(20), run = MakeFrames(45);
    auto controller = Make<AnimatorController>();
    controller->layers.emplace_back().states = {{"walk", MakeClip(walk)}, {"run", MakeClip(run)}};

    std::vector<Transform*> bones;
    std::vector<float> times;
    for (int i = 0; i < characterCount; ++i) {
        GameObject& character = GameObject::Create("character");
        for (int bone = 0; bone < boneCount; ++bone) {
            // All characters share one flat list: bone 6 of character 2 is at 86, and its parent,
            // already created, at 81.
            GameObject* parent = bone == 0 ? &character : &bones[i * boneCount + ParentOf(bone)]->Object();
            bones.push_back(&GameObject::Create(std::to_string(bone), parent).Transform());
        }
        times.push_back(static_cast<float>(i) / characterCount);
        auto& animator = character.Add<Animator>();
        animator.SetController(controller);
        animator.Play("walk", 0, times.back());
        // So long a fade is still under way when measuring ends, which keeps both clips in the
        // mix.
        animator.CrossFade("run", 1000, 0, times.back());
    }
    auto frame = [&] {
        Frame::Run(frameTime);
        for (const Transform* bone : bones)
            bench::Use(bone->LocalToWorld());
    };

    std::vector<Matrix> roots(characterCount), matrices(bones.size());
    auto plainLoop = [&] {
        for (int i = 0; i < characterCount; ++i) {
            times[i] = std::fmod(times[i] + frameTime, 1.0f);
            // A time of 0.55 gives 16.5, so frame 16 and half of the way to 17. The cap at 29
            // keeps `at + 1` within the table.
            const int at = std::min(static_cast<int>(times[i] * 30), 29);
            const float between = times[i] * 30 - static_cast<float>(at);
            Matrix* world = &matrices[i * boneCount];
            for (int bone = 0; bone < boneCount; ++bone) {
                // Blends neighbouring frames within each clip first, then the two clips. The
                // weight is fixed, as the work here does not depend on it.
                const auto [position, q] = Mix(Mix(walk[at][bone], walk[at + 1][bone], between),
                                               Mix(run[at][bone], run[at + 1][bone], between), 0.4f);
                const float s = 1 / std::sqrt(Dot(q, q));
                world[bone] = (bone == 0 ? roots[i] : world[ParentOf(bone)]) *
                              Matrix::TRS(position, {q.x * s, q.y * s, q.z * s, q.w * s}, Vector3::One());
            }
        }
        // One matrix is enough: Use makes the compiler assume that memory is read, so the others
        // have to be written too.
        bench::Use(matrices.front());
    };
    bench::Report("200 characters of 40 bones in a cross-fade", bench::BestTimes(frame, plainLoop),
                  "a loop over arrays", {.times = 3});
}

}   // namespace
}   // namespace engine

int main()
{
    engine::DescribeCore(engine::Registry::Instance());
    engine::DescribeAnimation(engine::Registry::Instance());
    engine::Run();
}
