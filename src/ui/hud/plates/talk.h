#pragma once

#include "engine/core/scene/game_object.h"

namespace ui {

using namespace engine;

/// On the text of a talk bubble: sizes the parent's rectangle for one to four lines. A higher text leaves it as it is.
class TopTalkSizeScale final : public Component
{
public:
    static void Describe(ClassRecord<TopTalkSizeScale>&) {}

private:
    void Update(float) override;
};

/// On a message that a QGUITweenPosition scrolls to the left: puts it back to its start, and stops the tween, once it
/// has left the screen.
class BarrageResetTween final : public Component
{
public:
    static void Describe(ClassRecord<BarrageResetTween>&) {}

private:
    void Update(float) override;
};

}   // namespace ui
