#pragma once

#include "engine/core/scene/game_object.h"
#include "engine/maths/curve.h"
#include "engine/toolkit/current_sender.h"

namespace engine {

/// The base of the tweens that are components. While it is enabled, its progress runs from 0 to 1 in the Tweens phase,
/// and OnUpdate gets the eased factor. Most derive from ValueTween.
///
/// A class that overrides Enabled or Disabled calls the one of this class.
class UITweener : public Component, public CurrentSender<UITweener>
{
public:
    enum class Style
    {
        Once = 0,   // at the end it disables itself, then calls `onFinished`, which may start it again
        Loop = 1,
        PingPong = 2
    };
    enum class Method
    {
        Linear = 0,
        EaseIn = 1,
        EaseOut = 2,
        EaseInOut = 3
    };

    static void Describe(ClassRecord<UITweener>& c);

    /// Gets or adds a T on the object, and lets it run forward from its beginning. Nothing is sampled yet.
    template <std::derived_from<UITweener> T>
    static T& Begin(GameObject& go, float duration)
    {
        T& tween = go.GetOrAdd<T>();
        static_cast<UITweener&>(tween).Restart(duration);
        return tween;
    }
    /// One frame of all that are enabled.
    static void StepAll();

    /// Enables it; it goes on from where it is.
    void Play(bool forward);
    void PlayForward() { Play(true); }
    void PlayReverse() { Play(false); }
    /// Samples the end that it starts from in its present direction. The delay begins anew.
    void ResetToBeginning();
    /// Applies a progress from 0 to 1, through `method` and `curve`. Its own progress stays.
    void Sample(float factor, bool isFinished);
    void AddOnFinished(EventDelegate callback) { onFinished.Add(std::move(callback)); }

    /// From 0 to 1, before the easing.
    float Progress() const { return m_progress; }
    /// Negative in reverse; 0 stands still. It is 1 / `duration` again when that changes.
    float ProgressPerSecond() const;
    void SetProgressPerSecond(float rate);

    virtual void SetStartToCurrentValue() {}
    virtual void SetEndToCurrentValue() {}

    float duration = 1;   // seconds; 0 or less: the end at its first step
    float delay = 0;      // seconds, whenever it is enabled or reset
    Style style = Style::Once;
    Method method = Method::Linear;
    Curve curve;   // from the eased progress to the factor, which may overshoot; without keys it changes nothing
    bool ignoreTimeScale = true;
    std::string identity;   // names it to scripts
    int tweenGroup = 0;     // players choose tweens by it
    EventDelegates onFinished;

protected:
    virtual void OnUpdate(float factor, bool isFinished) = 0;
    /// Once, before its first step.
    virtual void OnStart() {}

    void Enabled() override;
    void Disabled() override;

private:
    void Restart(float newDuration);
    void Advance(float dt);
    void Finish();

    float m_progress = 0;
    float m_waited = 0;           // seconds of the delay
    float m_rate = 1;             // progress a second,
    float m_durationOfRate = 1;   // while `duration` is this
    bool m_hasStarted = false;
    bool m_isListed = false;
};

}   // namespace engine
