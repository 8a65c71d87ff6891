/*
 * Turns laps into seconds of a clip, measures root motion between two moments, and gathers the
 * events passed on the way. Collect can run several times before Send, which delivers in the order
 * gathered.
 */
#include "engine/animation/playback.h"

#include "engine/animation/clip_tracks.h"
#include "engine/core/scene/game_object.h"

#include <algorithm>

namespace engine {

float SecondsAt(const AnimationClip& clip, WrapMode wrap, double laps)
{
    // A loop keeps the fraction. A ping-pong folds every second lap back: 1.25 becomes 1 - |1.25 -
    // 0 - 1| = 0.75. Other modes stop at the clip's ends.
    if (wrap == WrapMode::Loop)
        laps -= std::floor(laps);
    else if (wrap == WrapMode::PingPong)
        laps = 1 - std::abs(laps - 2 * std::floor(laps / 2) - 1);
    return Clamp01(static_cast<float>(laps)) * clip.Length();
}

Vector3 RootMotionBetween(const AnimationClip& clip, WrapMode wrap, double from, double to)
{
    const ClipTracks& tracks = clip.Tracks();
    Vector3 way = tracks.RootPosition(SecondsAt(clip, wrap, to)) - tracks.RootPosition(SecondsAt(clip, wrap, from));
    if (wrap == WrapMode::Loop) {
        // From 0.9 to 1.1, at 1 unit a lap, the positions differ by 0.1 - 0.9 = -0.8; the lap
        // crossed adds 1 and makes it 0.2.
        const Vector3 lap = tracks.RootPosition(clip.Length()) - tracks.RootPosition(0);
        way += lap * FiniteOrZero(static_cast<float>(std::floor(to) - std::floor(from)));
    }
    return way;
}

void PassedEvents::Collect(const AnimationClip& clip, WrapMode wrap, double from, double to)
{
    if (clip.Events().empty() || from == to)
        return;
    constexpr int mostLaps = 4;
    const bool repeats = wrap == WrapMode::Loop || wrap == WrapMode::PingPong;
    if (repeats)
        from = std::clamp(from, to - mostLaps, to + mostLaps);

    // Only what this call adds is sorted by laps; events of earlier calls stay in front.
    const auto before = std::ssize(m_passed);
    for (int i = 0; i < (repeats ? mostLaps + 2 : 1); ++i) {
        const double lap = repeats ? std::floor(std::min(from, to)) - 1 + i : 0;
        const bool isWayBack = wrap == WrapMode::PingPong && std::fmod(lap, 2) != 0;
        for (const ClipEvent& event : clip.Events()) {
            const double share = event.time / LapSeconds(&clip);
            if (isWayBack && (share == 0 || share == 1))
                continue;   // the turning points belong to the way out
            const double at = lap + (isWayBack ? 1 - share : share);
            // The clip's end is reached, not left: a loop that starts hasn't just ended.
            const bool isEnd = share == (from < to ? 1 : 0);
            // A step includes its beginning but not its end: an event at 0.5 is left out from 0.4
            // to 0.5 and found from 0.5 to 0.6. For the clip's end it is the other way round.
            if (at >= std::min(from, to) && at <= std::max(from, to) && at != (isEnd ? from : to)) {
                const double laps = std::abs(at - from);
                const auto later =
                    std::ranges::upper_bound(m_passed.begin() + before, m_passed.end(), laps, {}, &Passed::laps);
                m_passed.insert(later, {laps, event});
            }
        }
    }
}

void PassedEvents::Send(GameObject& object) const
{
    for (const auto& [laps, event] : m_passed) {
        // A receiver may have destroyed the object, so this is asked again before each event.
        if (object.IsDestroyed())
            return;
        const Value argument = event.number ? Value(*event.number) : Value(event.text);
        object.SendMessage(event.method, {&argument, 1});
    }
}

}   // namespace engine
