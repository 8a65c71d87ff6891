// How the adventurer moves: postures at times, joined by smooth curves.
//
// Angles are degrees. x above 0 leans the back forward and swings a hanging limb back; y turns to the right; z swings a
// hanging limb to the right.

#include "figure.h"

#include <functional>
#include <map>

namespace figure {

namespace {

using Angles = std::map<std::string, Vector3>;   // by bone

// Builds the adventurer's animation clips from postures. Cycle samples a function of the phase for
// what loops, and Once takes a list of postures set by hand; both end in MakeAction, which asks
// AddCurve for a curve for each bone and axis and one for the height of the hips. A posture names
// only the bones that differ from `standing`, and AnglesOf fills in the others. Heights aren't set
// by hand: HipsHeight derives them from the bend of the legs, and `lift` is added to that.
struct Posture
{
    // The posture functions leave this at 0, and Cycle sets it; the lists for Once must give it in
    // rising order, from 0.
    float time = 0;   // seconds
    Angles angles;    // a bone that isn't named is as in `standing`
    float lift = 0;   // of the lower foot over the ground
};

// clang-format off
const Angles standing = {
    {"arm_l", {0, 0, -10}}, {"forearm_l", {-28, 0, 0}},
    {"arm_r", {4, 8, 10}},  {"forearm_r", {-24, 0, 0}}, {"hand_r", {38, 0, 0}},
    {"thigh_l", {-5, -6, -3}}, {"calf_l", {7, 0, 0}}, {"foot_l", {-2, 0, 3}},
    {"thigh_r", {0, 6, 3}},    {"calf_r", {7, 0, 0}}, {"foot_r", {-7, 0, -3}}};
// clang-format on

Vector3 AnglesOf(const Posture& posture, const std::string& bone)
{
    // The posture's own entry wins as a whole: naming a bone replaces all three of its angles, and
    // none is mixed in from `standing`. A bone in neither map gets zeros.
    for (const Angles* angles : {&posture.angles, &standing}) {
        if (auto found = angles->find(bone); found != angles->end())
            return found->second;
    }
    return {};
}

/// Where the hips must be for the lower foot to stand on the ground.
float HipsHeight(const Posture& posture)
{
    constexpr float limb = 0.37f;   // of thigh and calf alike
    float reach = 0;
    for (const std::string side : {"_l", "_r"}) {
        const float thigh = AnglesOf(posture, "thigh" + side).x, knee = AnglesOf(posture, "calf" + side).x;
        // The calf's angle adds to the thigh's, so both cosines together give how far the ankle
        // hangs below the hip. The longer reach belongs to the lower foot, the one that stands.
        // For thighs at -42 and calves at 84 it is 0.37 * 2 * cos 42, or 0.55.
        reach = std::max(reach, limb * (std::cos(thigh * DegToRad) + std::cos((thigh + knee) * DegToRad)));
    }
    // The skeleton's own height goes with straight legs, a reach of 0.74. A crouch of 42 degrees
    // thus lowers the hips by 0.19.
    return Skeleton()[BoneIndex("hips")].position.y - 2 * limb + reach + posture.lift;
}

// Climbs to the bone without a parent and joins the names on the way back, so c under b under a
// gives "a/b/c".
std::string PathOf(const Bone& bone)
{
    return bone.parent.empty() ? bone.name : PathOf(Skeleton()[BoneIndex(bone.parent)]) + "/" + bone.name;
}

/// A key for each posture, whose slope is that between its neighbours.
void AddCurve(Value::List& curves, const Bone& bone, const std::string& field, const std::vector<Posture>& postures,
              bool loops, const std::function<float(const Posture&)>& value)
{
    Value::List keys;
    bool isUsed = bone.name == "neck";   // the head look bends it from where the clip puts it, in every frame
    // At least two postures are needed: the ends look at the places last - 1 and 1.
    const std::size_t last = postures.size() - 1;
    for (std::size_t i = 0; i <= last; ++i) {
        const bool isEnd = i == 0 || i == last;
        // Both ends take their neighbours across the seam, the last but one and the second, since
        // in a loop the first and last postures are the same moment.
        const Posture &before = postures[isEnd ? last - 1 : i - 1], &after = postures[isEnd ? 1 : i + 1];
        // Across the seam a whole period is added. With 16 steps in one second that is 0.0625 -
        // 0.9375 + 1 = 0.125, the same span as between inner keys. This holds only while the first
        // time is 0.
        const float seconds = after.time - before.time + (isEnd ? postures[last].time : 0);
        // What doesn't loop starts and ends at rest. Elsewhere the slope follows the neighbours:
        // in Wave, the forearm at 0.85 has -17 on either side, so it turns there without a jerk.
        const float slope = isEnd && !loops ? 0 : (value(after) - value(before)) / seconds;
        // The same slope goes in and out of the key, so the curve has no kink.
        keys.push_back(Value::List{postures[i].time, value(postures[i]), slope, slope});
        isUsed = isUsed || value(postures[i]) != 0;
    }
    // A curve that is zero at each key is left out, which keeps the clip small.
    if (isUsed)
        curves.push_back(
            Value::Record{{"path", PathOf(bone)}, {"field", field}, {"curve", Value::Record{{"keys", keys}}}});
}

Value Event(float time, const char* text)
{
    return Value::Record{{"time", time}, {"method", "Event_Common"}, {"text", text}};
}

Action MakeAction(const std::string& name, bool loops, const std::vector<Posture>& postures, const Value::List& events)
{
    Value::List curves;
    // The hips are the only bone that gets a position, and only its height: the clips don't carry
    // the figure along the ground.
    AddCurve(curves, Skeleton()[BoneIndex("hips")], "localPosition.y", postures, loops, HipsHeight);
    for (const Bone& bone : Skeleton()) {
        for (auto [field, axis] : {std::pair{"localEulerAngles.x", &Vector3::x},
                                   {"localEulerAngles.y", &Vector3::y},
                                   {"localEulerAngles.z", &Vector3::z}}) {
            // AddCurve calls the lambda before it returns, so holding the bone by reference is
            // enough.
            AddCurve(curves, bone, field, postures, loops,
                     [&bone, along = axis](const Posture& p) { return AnglesOf(p, bone.name).*along; });
        }
    }
    return {name, loops, Value::Record{{"class", "AnimationClip"}, {"curves", curves}, {"events", events}}};
}

/// `posture` gets the phase, 0 to 2 pi.
Action Cycle(const std::string& name, float seconds, Posture (*posture)(float), const Value::List& events = {})
{
    constexpr int steps = 16;
    std::vector<Posture> postures;
    // Sixteen steps make 17 postures: the last, at a full turn, repeats the first, and AddCurve
    // relies on that to close the loop.
    for (int i = 0; i <= steps; ++i) {
        const float share = static_cast<float>(i) / steps;
        postures.push_back(posture(share * 360 * DegToRad));
        postures.back().time = share * seconds;
    }
    return MakeAction(name, true, postures, events);
}

/// A cycle of two steps; it tells "step" where a leg is furthest forward.
Action Gait(const std::string& name, float seconds, Posture (*posture)(float))
{
    // At a quarter of the cycle sin(phase) is 1 and the left thigh is furthest forward, at three
    // quarters the right one. For a run of 0.64 seconds that is at 0.16 and 0.48.
    return Cycle(name, seconds, posture, {Event(seconds / 4, "step"), Event(seconds * 3 / 4, "step")});
}

/// It tells "done" just before its end, in time for a fade to what follows.
Action Once(const std::string& name, const std::vector<Posture>& postures, Value::List events = {})
{
    // The list must not be empty, and must last longer than 0.12 seconds. Jump ends at 1, so it
    // tells "done" at 0.88. Appending after the given events keeps them in order of time.
    events.push_back(Event(postures.back().time - 0.12f, "done"));
    return MakeAction(name, false, postures, events);
}

// clang-format off
Posture Idle(float phase)
{
    // Breath goes twice as fast as sway: in the idle cycle of 5 seconds, a breath takes 2.5.
    const float breath = std::sin(2 * phase), sway = std::sin(phase);
    // The arms repeat the figures of `standing` and add the breath to them, as an entry here hides
    // the one there.
    return {0, {{"spine", {1 + breath, 0, sway}}, {"chest", {-2 * breath, 2 * sway, 0}},
                {"head", {breath, 9 * sway, 0}}, {"ponytail", {3 * breath, 0, 5 * sway}},
                {"cape", {3 + 2 * breath, 0, 0}}, {"cape_hem", {3 + 3 * std::cos(2 * phase), 0, 0}},
                {"arm_l", {0, 0, -10 - 2 * breath}}, {"arm_r", {4, 8, 10 + 2 * breath}}}};
}

/// Walking at an effort of 0, running at 1.
Posture Stride(float phase, float effort)
{
    auto by = [effort](float walking, float running) { return Lerp(walking, running, effort); };
    const float swing = std::sin(phase), bounce = std::cos(2 * phase);
    // The last member is the lift. It is greatest, 0.11 in a run, where the legs are furthest
    // apart, and 0 as they pass each other; a walk has none, so a foot stays down.
    Posture posture{0, {{"hips", {0, by(5, 8) * swing, 0}}, {"spine", {by(3, 13), 0, 0}},
                        {"chest", {0, by(-11, -22) * swing, 0}}, {"head", {by(-2, -10), by(6, 14) * swing, 0}},
                        {"ponytail", {by(6, 35) + by(6, 14) * bounce, 0, 12 * swing}},
                        {"cape", {by(9, 30) + 4 * bounce, 0, 3 * swing}},
                        {"cape_hem", {by(8, 24) + by(6, 14) * std::sin(2 * phase), 0, 0}},
                        {"hand_r", {by(36, 45), 0, 0}}},
                    by(0, 0.11f) * swing * swing};
    // The sign of x mirrors the sides: -1 is left, 1 is right, and the legs swing half a cycle
    // apart.
    for (const auto& [side, x] : {std::pair<std::string, float>{"_l", -1}, {"_r", 1}}) {
        // The knee bends most while its leg comes forward.
        const float comes = std::max(0.0f, -x * std::cos(phase + by(0.45f, 0.6f)));
        // The square lets the bend start and end gently. It is 0 while the leg goes back, which
        // leaves the knee at 6 walking and 20 running, and at its peak gives 58 and 110.
        const float thigh = by(-6, -14) + by(25, 42) * swing * x, knee = by(6, 20) + by(52, 90) * comes * comes;
        posture.angles["thigh" + side] = {thigh, 0, 0};
        posture.angles["calf" + side] = {knee, 0, 0};
        // Undoes a part of the leg's tilt, 55 percent in a walk and 30 in a run; the whole of it
        // would keep the sole level.
        posture.angles["foot" + side] = {-(thigh + knee) * by(0.55f, 0.3f), 0, 0};
        // The minus sets the arm against the leg of its side: where the left thigh is at -31 in a
        // walk, forward, the left arm is at 20, back.
        posture.angles["arm" + side] = {by(0, 8) - by(20, 40) * swing * x, 8 * x, 11 * x};
        posture.angles["forearm" + side] = {by(-26, -72) - 10 * swing * x, 0, 0};
    }
    return posture;
}

/// Astride, with the reins in hand.
Posture Ride(float phase)
{
    const float bounce = std::sin(2 * phase);
    // The head takes back what the spine bounces: 6 + 3b and -5 - 3b add up to 1, so the gaze
    // stays steady.
    Posture posture{0, {{"spine", {6 + 3 * bounce, 0, 0}}, {"head", {-5 - 3 * bounce, 0, 0}},
                        {"ponytail", {25 + 12 * bounce, 0, 0}}, {"cape", {34 + 5 * bounce, 0, 0}},
                        {"cape_hem", {26 + 10 * std::cos(2 * phase), 0, 0}}, {"hand_r", {25, 0, 0}}}};
    for (const auto& [side, x] : {std::pair<std::string, float>{"_l", -1}, {"_r", 1}}) {
        posture.angles["thigh" + side] = {-52, 52 * x, 0};
        posture.angles["calf" + side] = {56, 0, 0};
        posture.angles["arm" + side] = {-22, -8 * x, 8 * x};
        posture.angles["forearm" + side] = {-58 + 5 * bounce, 0, 0};
    }
    return posture;
}

/// The right fist before the chest, where it can hold a flag upright.
Posture Watch(float phase)
{
    Posture posture = Idle(phase);
    posture.angles["arm_r"] = {-25, 0, 12};
    posture.angles["forearm_r"] = {-65 + 6 * std::sin(2 * phase), 0, 0};
    // The empty entry is needed: without it, or with the entry erased, AnglesOf would return the
    // 38 degrees of `standing`.
    posture.angles["hand_r"] = {};
    return posture;
}

/// Both arms in the air, from side to side, with two hops.
Posture Cheer(float phase)
{
    // Both arms add the same swing, so they lean to one side together, while its square in the
    // lift peaks twice a cycle and makes the two hops.
    const float swing = std::sin(phase);
    return {0, {{"spine", {-3, 0, 6 * swing}}, {"head", {-10, 0, 0}},
                {"arm_l", {-155, 0, -22 + 16 * swing}}, {"forearm_l", {-15, 0, 0}},
                {"arm_r", {-150, 0, 16 + 16 * swing}}, {"forearm_r", {-12, 0, 0}}, {"hand_r", {70, 0, 0}}},
            0.14f * swing * swing};
}

/// Both knees bent, the soles level.
Angles Crouch(float degrees, Angles angles)
{
    // -d, 2d and -d add up to 0, which levels the sole at any depth. These entries overwrite leg
    // angles that the caller has passed.
    for (const std::string side : {"_l", "_r"}) {
        angles["thigh" + side] = {-degrees, 0, 0};
        angles["calf" + side] = {2 * degrees, 0, 0};
        angles["foot" + side] = {-degrees, 0, 0};
    }
    return angles;
}

/// The right foot forward.
Angles Lunge(Angles angles)
{
    // Unlike Crouch, insert keeps an entry that the caller has already given. The right leg adds
    // up to 0, a flat sole, the left one to 14. Their reaches, 0.617 and 0.609, are so close that
    // both feet are near the ground.
    angles.insert({{"thigh_r", {-48, 0, 4}}, {"calf_r", {52, 0, 0}}, {"foot_r", {-4, 0, 0}},
                   {"thigh_l", {22, 0, -4}}, {"calf_l", {22, 0, 0}}, {"foot_l", {-30, 0, 0}}});
    return angles;
}

Action Jump()
{
    // Empty postures at both ends are plain standing, from which and to which it can fade. Where
    // the third member is left out the lift is 0 and a foot is down: until 0.14 and again from
    // 0.74. At the top the legs are drawn up, so a lift of 0.75 raises the hips by only 0.59.
    return Once("jump", {
        {0, {}},
        {0.14f, Crouch(42, {{"spine", {24, 0, 0}}, {"arm_l", {35, 0, -14}}, {"arm_r", {35, 0, 14}}})},
        {0.27f, Crouch(3, {{"spine", {-4, 0, 0}}, {"arm_l", {-70, 0, -30}}, {"arm_r", {-70, 0, 30}}}), 0.3f},
        {0.44f, {{"thigh_l", {-75, 0, 0}}, {"calf_l", {100, 0, 0}}, {"thigh_r", {-10, 0, 0}}, {"calf_r", {65, 0, 0}},
                 {"arm_l", {-30, 0, -65}}, {"arm_r", {-30, 0, 65}}, {"cape", {25, 0, 0}}}, 0.75f},
        {0.62f, Crouch(12, {{"arm_l", {-10, 0, -55}}, {"arm_r", {-10, 0, 55}}, {"cape", {60, 0, 0}},
                            {"cape_hem", {35, 0, 0}}, {"ponytail", {70, 0, 0}}}), 0.2f},
        {0.74f, Crouch(40, {{"spine", {22, 0, 0}}, {"arm_l", {-20, 0, -25}}, {"arm_r", {-20, 0, 25}}, {"cape", {15, 0, 0}}})},
        {1, {}}});
}

Action Attack()
{
    // The "hit" below falls on the posture at 0.38, where the arm has come down into the lunge; a
    // change to one time needs the other.
    return Once("attack", {
        {0, {}},
        {0.24f, Crouch(14, {{"spine", {-8, 12, 0}}, {"chest", {-4, 26, 0}}, {"head", {6, -32, 0}},
                            {"arm_r", {-150, 0, -18}}, {"forearm_r", {-50, 0, 0}}, {"hand_r", {10, 0, 0}},
                            {"arm_l", {-45, 20, -10}}, {"forearm_l", {-70, 0, 0}}})},
        {0.38f, Lunge({{"spine", {16, -12, 0}}, {"chest", {6, -22, 0}}, {"head", {-16, 28, 0}}, {"cape", {22, 0, 0}},
                       {"arm_r", {-85, 20, 0}}, {"forearm_r", {-8, 0, 0}}, {"hand_r", {62, 0, 0}},
                       {"arm_l", {25, 0, -24}}, {"forearm_l", {-60, 0, 0}}})},
        {0.52f, Lunge({{"spine", {20, -14, 0}}, {"chest", {6, -26, 0}}, {"head", {-18, 32, 0}}, {"cape", {10, 0, 0}},
                       {"arm_r", {-58, 10, 0}}, {"forearm_r", {-6, 0, 0}}, {"hand_r", {66, 0, 0}},
                       {"arm_l", {30, 0, -26}}, {"forearm_l", {-55, 0, 0}}})},
        {0.9f, {}}},
        {Event(0.38f, "hit")});
}

Action Cast()
{
    // Used for two keys to hold the pose from 0.55 to 0.95. The hold isn't rigid: slopes follow
    // the neighbours, so the right arm leaves the first key at about -192 degrees a second, goes
    // somewhat beyond -160 and comes back.
    const Angles raised = {{"spine", {-7, 0, 0}}, {"head", {-22, 0, 0}}, {"cape", {32, 0, 0}}, {"cape_hem", {22, 0, 0}},
                           {"arm_r", {-160, 0, -8}}, {"forearm_r", {-8, 0, 0}}, {"hand_r", {75, 0, 0}},
                           {"arm_l", {10, 0, -42}}};
    return Once("cast", {
        {0, {}},
        {0.3f, Crouch(22, {{"spine", {12, 0, 0}}, {"head", {10, 0, 0}},
                           {"arm_r", {-35, -35, 0}}, {"forearm_r", {-75, 0, 0}}, {"hand_r", {10, 0, 0}}})},
        {0.55f, raised},
        {0.95f, raised},
        {1.4f, {}}},
        {Event(0.55f, "spell")});
}

Action Wave()
{
    // Only the forearm swings, about -45: 28 gives -17 and -20 gives -65, changing each quarter of
    // a second.
    auto raised = [](float swing) -> Angles {
        return {{"head", {0, 0, -6}}, {"arm_l", {0, 0, -125}}, {"forearm_l", {0, 0, -45 + swing}}};
    };
    return Once("wave", {
        {0, {}},
        {0.35f, raised(0)},
        {0.6f, raised(28)},
        {0.85f, raised(-20)},
        {1.1f, raised(28)},
        {1.35f, raised(-20)},
        {1.6f, raised(28)},
        {2, {}}},
        {});
}
// clang-format on

}   // namespace

std::vector<Action> Actions()
{
    // Cycle and Gait take plain function pointers, so the lambdas for walk and run can't capture
    // anything; the effort is written into each.
    return {Cycle("idle", 5, Idle),
            Gait("walk", 1, [](float phase) { return Stride(phase, 0); }),
            Gait("run", 0.64f, [](float phase) { return Stride(phase, 1); }),
            Cycle("watch", 3, Watch),
            Cycle("cheer", 1.1f, Cheer),
            Cycle("ride@run02", trotSeconds, Ride),
            Jump(),
            Attack(),
            Cast(),
            Wave()};
}

}   // namespace figure
