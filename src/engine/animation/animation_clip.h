#pragma once

#include "engine/core/classes/class_record.h"
#include "engine/maths/curve.h"

#include <memory>

namespace engine {

class ClipTracks;
class GameObject;

/// What happens at the end of a clip. The numbers are stored in files.
enum class WrapMode
{
    Default = 0,   // as the player says, else once
    Once = 1,
    Loop = 2,
    PingPong = 4,
    ClampForever = 8   // stays at its end, and counts as playing
};

/// One number over time.
struct ClipCurve
{
    static void Describe(ClassRecord<ClipCurve>& c);

    /// Names joined by "/", from the player's object down; empty for that object itself.
    std::string path;
    /// "localPosition.x", and so for "localScale", "localEulerAngles" (degrees) and "localRotation" (x to w). Any other
    /// name is a field of the first component there that has it: "intensity", "color.r". "rootMotion.x" is the way
    /// that the player's object has gone, see Animator::applyRootMotion.
    std::string field;
    Curve curve;
};

/// A message to the components beside the player, sent when the clip passes its time.
struct ClipEvent
{
    static void Describe(ClassRecord<ClipEvent>& c);

    float time = 0;   // seconds
    std::string method;
    /// The argument: the number where there is one, else the text.
    std::string text;
    std::optional<float> number;
};

/// A movement of an object and of what lies below it. Any number of players share one.
class AnimationClip final : public Asset
{
public:
    static void Describe(ClassRecord<AnimationClip>& c);

    AnimationClip();
    ~AnimationClip() override;

    /// Seconds: the time of the last key or event.
    float Length() const { return m_length; }

    const std::vector<ClipCurve>& Curves() const { return m_curves; }
    void SetCurves(std::vector<ClipCurve> curves);
    const std::vector<ClipEvent>& Events() const { return m_events; }
    void SetEvents(std::vector<ClipEvent> events);

    /// Poses an object as at `time` seconds, without a player and without events. An Animator there writes its own pose
    /// again in the next frame; see Animator::ShowClip for that.
    void SampleAnimation(GameObject& object, float time) const;

    /// The curves in the form that is fast to sample. Private to this module.
    const ClipTracks& Tracks() const;

    WrapMode wrapMode = WrapMode::Default;

private:
    void Measure();

    std::vector<ClipCurve> m_curves;
    std::vector<ClipEvent> m_events;
    float m_length = 0;
    mutable std::unique_ptr<ClipTracks> m_tracks;   // made when first asked for
};

}   // namespace engine
