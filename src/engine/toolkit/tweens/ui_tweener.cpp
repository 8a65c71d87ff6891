/*
 * Moves the enabled tweens on by a frame and turns their progress into an eased factor for the
 * derived class. StepAll calls Advance, which runs the delay, moves the progress at the current
 * rate, applies the style and hands the result to Sample, or to Finish at the end. The sign of the
 * rate is the direction, so playing, resetting and ping-pong all work on m_rate. Enabling puts a
 * tween on a shared list, which StepAll prunes after its loop.
 */
#include "engine/toolkit/tweens/ui_tweener.h"

#include "engine/core/frame.h"
#include "engine/core/log.h"

namespace engine {

namespace {

/// In the order in which they were enabled. One that no longer is leaves at the end of the next step.
std::vector<Handle<UITweener>>& ListedTweeners()
{
    // Never deleted, so that the list can still be used while other statics are destroyed at exit.
    static auto& tweeners = *new std::vector<Handle<UITweener>>;
    return tweeners;
}

float EasedBy(UITweener::Method method, float t)
{
    switch (method) {
    case UITweener::Method::EaseIn:
        return t * t;
    case UITweener::Method::EaseOut:
        return t * (2 - t);
    case UITweener::Method::EaseInOut:
        return t * t * (3 - 2 * t);
    default:
        return t;
    }
}

}   // namespace

void UITweener::Describe(ClassRecord<UITweener>& c)
{
    c.Field("duration", &UITweener::duration);
    c.Field("delay", &UITweener::delay);
    c.Field("style", &UITweener::style);
    c.Field("method", &UITweener::method);
    c.Field("curve", &UITweener::curve);
    c.Field("ignoreTimeScale", &UITweener::ignoreTimeScale);
    c.Field("identity", &UITweener::identity);
    c.Field("tweenGroup", &UITweener::tweenGroup);
    c.Field("onFinished", &UITweener::onFinished);
    c.Property("progress", &UITweener::Progress);
    c.Computed("progressPerSecond", &UITweener::ProgressPerSecond, &UITweener::SetProgressPerSecond);
    c.StaticProperty("current", &UITweener::Current);
    c.Method("Play", &UITweener::Play);
    c.Method("PlayForward", &UITweener::PlayForward);
    c.Method("PlayReverse", &UITweener::PlayReverse);
    c.Method("ResetToBeginning", &UITweener::ResetToBeginning);
    c.Method("Sample", &UITweener::Sample);
    c.Method("SetStartToCurrentValue", &UITweener::SetStartToCurrentValue);
    c.Method("SetEndToCurrentValue", &UITweener::SetEndToCurrentValue);
    c.Method("AddOnFinished", [](UITweener& self, std::function<void()> callback) {
        if (callback)
            self.AddOnFinished(std::move(callback));
    });
}

void UITweener::Enabled()
{
    // The flag keeps a tween that is disabled and enabled again between two steps from being
    // listed, and so stepped, twice.
    if (!std::exchange(m_isListed, true))
        ListedTweeners().push_back(this);
}

void UITweener::Disabled()
{
    m_waited = 0;
}

void UITweener::StepAll()
{
    // By index: a callback may enable others, which then step from the next frame on.
    std::vector<Handle<UITweener>>& all = ListedTweeners();
    for (std::size_t i = 0, count = all.size(); i < count; ++i) {
        UITweener* tween = all[i].Get();
        if (tween && tween->IsActiveAndEnabled())
            RunLogged([&] { tween->Advance(tween->ignoreTimeScale ? Time::UnscaledDelta() : Time::Delta()); });
    }
    // The assignment clears m_isListed of a tween that leaves, so that Enabled can list it again.
    std::erase_if(all, [](const Handle<UITweener>& tween) {
        return !tween || !(tween->m_isListed = tween->IsActiveAndEnabled());
    });
}

void UITweener::Advance(float dt)
{
    if (!std::exchange(m_hasStarted, true)) {
        OnStart();
        if (IsDestroyed() || !IsActiveAndEnabled())
            return;
    }
    const float rate = ProgressPerSecond();
    if (rate == 0)
        return;
    // The part of the step that outlasts the delay counts: with 0.4 of 0.5 seconds waited and a dt
    // of 0.2, 0.1 goes into the progress.
    if (m_waited < delay) {
        m_waited += dt;
        dt = m_waited - delay;
        if (dt < 0)
            return;
    }

    float progress = m_progress + rate * dt;
    const bool isInstant = !(duration > 0) || !IsFinite(progress);
    if (style == Style::Loop && !isInstant) {
        progress = progress == 1 ? 1 : progress - std::floor(progress);
    } else if (style == Style::PingPong && !isInstant) {
        // 1.2 turns into 0.8 and the rate goes negative; in reverse, -0.2 wraps to 1.8, turns into
        // 0.2, and the rate is positive again.
        progress -= 2 * std::floor(progress / 2);
        if (progress > 1) {
            progress = 2 - progress;
            SetProgressPerSecond(-rate);
        }
    } else if (isInstant || (rate > 0 ? progress >= 1 : progress <= 0)) {
        m_progress = rate > 0 ? 1 : 0;
        return Finish();
    }
    Sample(m_progress = progress, false);
}

void UITweener::Finish()
{
    // Disabled first, so that a callback which enables it again has the last word. Sample may end
    // in its destruction, hence the check below.
    SetEnabled(false);
    Sample(m_progress, true);
    if (!IsDestroyed())
        Notify(onFinished);
}

void UITweener::Restart(float newDuration)
{
    duration = newDuration;
    // Stands for a rate of 1 at a duration of 1, forward. ProgressPerSecond derives the others
    // from it: 0.25 seconds give 4.
    m_rate = m_durationOfRate = 1;
    m_progress = m_waited = 0;
    SetEnabled(true);
}

void UITweener::Play(bool forward)
{
    SetProgressPerSecond(std::copysign(ProgressPerSecond(), forward ? 1.0f : -1.0f));
    SetEnabled(true);
}

void UITweener::ResetToBeginning()
{
    m_waited = 0;
    // signbit also sees the -0 that Play(false) makes of a rate of 0.
    m_progress = std::signbit(m_rate) ? 1 : 0;
    Sample(m_progress, false);
}

void UITweener::Sample(float factor, bool isFinished)
{
    const float eased = EasedBy(method, Clamp01(factor));
    OnUpdate(curve.Keys().empty() ? eased : curve.Evaluate(eased), isFinished);
}

float UITweener::ProgressPerSecond() const
{
    constexpr float instantRate = 1000;   // any but 0 would do
    return duration == m_durationOfRate ? m_rate : std::copysign(duration > 0 ? 1 / duration : instantRate, m_rate);
}

void UITweener::SetProgressPerSecond(float rate)
{
    m_rate = rate;
    m_durationOfRate = duration;
}

}   // namespace engine
