#pragma once

#include "engine/toolkit/tweens/ui_tweener.h"

namespace engine {

class Animation;

/// Plays a group of tweeners together, forward on a click.
class UIPlayTween final : public Component, public CurrentSender<UIPlayTween>
{
public:
    static void Describe(ClassRecord<UIPlayTween>& c);

    Handle<GameObject> tweenTarget;   // has the tweeners; none: its own object
    int tweenGroup = 0;
    EventDelegates onFinished;   // once, when all of the last Play have ended

    /// The tweeners go on from where they are.
    void Play(bool forward);

private:
    void OnClick();
    void OnTweenEnded();

    std::vector<Handle<UITweener>> m_playing;
};

/// Plays an animation's default clip forward or back: on from where it is while it plays, else from the end at which
/// that direction begins. `finishAtOnce` shows the last pose now.
void PlayClip(Animation& animation, bool forward, bool finishAtOnce = false);

}   // namespace engine
