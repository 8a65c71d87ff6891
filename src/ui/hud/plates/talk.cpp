/*
 * Two per-frame components that fix up rectangles after layout or movement: one fits a bubble to
 * its text, the other rewinds a message at x = -1950 or beyond.
 */
#include "ui/hud/plates/talk.h"

#include "engine/canvas/rect_transform.h"
#include "ui/widgets/animation/canvas_tweens.h"

namespace ui {

namespace {

// Units of the canvas.
constexpr float talkLineHeight = 19;
constexpr float talkBubbleWidth = 280;
constexpr float talkBubbleHeights[] = {50, 70, 90, 110};
constexpr float barrageEnd = -1950;

}   // namespace

void TopTalkSizeScale::Update(float)
{
    const auto* text = Object().Get<RectTransform>();
    RectTransform* bubble = text ? text->Parent() : nullptr;
    if (!bubble)
        return;
    // The first step that holds the text wins: a height of 38 fails at 19, fits at 38 and gives
    // 70. Above 76 nothing is set.
    float room = talkLineHeight;
    for (float height : talkBubbleHeights) {
        if (text->SizeDelta().y <= room)
            return bubble->SetSizeDelta({talkBubbleWidth, height});
        room += talkLineHeight;
    }
}

void BarrageResetTween::Update(float)
{
    auto* rectangle = Object().Get<RectTransform>();
    auto* tween = Object().Get<QGUITweenPosition>();
    if (!rectangle || !tween || rectangle->AnchoredPosition().x > barrageEnd)
        return;
    tween->PlayReverse();
    rectangle->SetAnchoredPosition({});
    tween->SetEnabled(false);
}

}   // namespace ui
