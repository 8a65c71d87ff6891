#pragma once

#include "engine/toolkit/tweens/ui_tweener.h"

namespace ui {

using namespace engine;

/// Plays the tweens on and below an effect's object with the effect's duration, whenever the object is shown. Without
/// an effect above it, it plays only when it is told to.
class ECPlayTween final : public Component
{
public:
    static void Describe(ClassRecord<ECPlayTween>& c);

    /// Runs all from their beginning. Seconds; with 0 or less they end at their first step.
    void Play(float duration);

private:
    void Created() override;
    void Enabled() override;
    void Start() override;

    void PlayWithEffect();

    std::vector<Handle<UITweener>> m_tweeners;   // those that were active when it was created
    bool m_hasStarted = false;
};

}   // namespace ui
