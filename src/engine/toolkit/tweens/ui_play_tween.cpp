/*
 * Plays the tweeners of one group on an object, and separately an animation's default clip in
 * either direction. Play lists the matching tweeners in m_playing and subscribes to each;
 * OnTweenEnded strikes off those that have ended and notifies once the list runs empty.
 */
#include "engine/toolkit/tweens/ui_play_tween.h"

#include "engine/animation/animation.h"

namespace engine {

void UIPlayTween::Describe(ClassRecord<UIPlayTween>& c)
{
    c.Field("tweenTarget", &UIPlayTween::tweenTarget);
    c.Field("tweenGroup", &UIPlayTween::tweenGroup);
    c.Field("onFinished", &UIPlayTween::onFinished);
    c.StaticProperty("current", &UIPlayTween::Current);
    c.Method("Play", &UIPlayTween::Play);
    c.Method("OnClick", &UIPlayTween::OnClick);
}

void UIPlayTween::Play(bool forward)
{
    m_playing.clear();
    for (Component* component : (tweenTarget ? *tweenTarget : Object()).Components()) {
        auto* tweener = dynamic_cast<UITweener*>(component);
        if (tweener && tweener->tweenGroup == tweenGroup)
            m_playing.push_back(tweener);
    }
    // A copy: enabling a tweener may run anything.
    for (const Handle<UITweener>& tweener : std::vector(m_playing)) {
        if (tweener) {
            // Subscribed before it plays, so that an end reached during Play is heard too.
            tweener->AddOnFinished({*this, &UIPlayTween::OnTweenEnded});
            tweener->Play(forward);
        }
    }
}

void UIPlayTween::OnClick()
{
    if (IsEnabled())
        Play(true);
}

void UIPlayTween::OnTweenEnded()
{
    // A destroyed tweener counts as ended, or the list would never empty.
    auto hasEnded = [](const Handle<UITweener>& tweener) { return !tweener || !tweener->IsEnabled(); };
    if (std::erase_if(m_playing, hasEnded) > 0 && m_playing.empty())
        Notify(onFinished);
}

void PlayClip(Animation& animation, bool forward, bool finishAtOnce)
{
    const std::shared_ptr<AnimationState> state = animation.DefaultState();
    if (!state)
        return;
    // Forward starts at 0 and backward at the full length; finishing at once swaps the two. A clip
    // that is already running keeps its time, so it turns round where it is.
    if (finishAtOnce || !state->enabled)
        state->time = forward == finishAtOnce ? state->Length() : 0;
    // Only the sign changes: a speed of 2 played backward becomes -2.
    state->speed = std::copysign(state->speed, forward ? 1.0f : -1.0f);
    animation.Play(state->name);
    if (!finishAtOnce)
        return;
    const WrapMode wrapMode = std::exchange(state->wrapMode, WrapMode::Once);   // a loop's end is its beginning
    animation.Sample();
    state->wrapMode = wrapMode;
    animation.Stop(state->name);
}

}   // namespace engine
