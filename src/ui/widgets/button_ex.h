#pragma once

#include "engine/canvas/controls/selectable.h"

namespace engine {
class Text;
}

namespace ui {

using namespace engine;

/// A button that also tells of long clicks, presses, releases, and pointers that come and go.
class ButtonEx final : public Selectable, public PointerClickHandler, public SubmitHandler
{
public:
    static void Describe(ClassRecord<ButtonEx>& c);

    using ButtonClickedEvent = EventRef<>;

    float onLongWaitTime = 1.5f;   // seconds of game time that a press lasts before a long click
    bool onLongContinue = false;   // another long click after each such time

    // Never null.
    ButtonClickedEvent onClick = MakeEvent<>();
    ButtonClickedEvent onLongClick = MakeEvent<>();
    ButtonClickedEvent onDown = MakeEvent<>();
    ButtonClickedEvent onUp = MakeEvent<>();
    ButtonClickedEvent onEnter = MakeEvent<>();   // this and the next also while it isn't interactable
    ButtonClickedEvent onExit = MakeEvent<>();

    /// On the child "Text"; null when there is none.
    Text* Label() const;

    void OnPointerClick(PointerEventData& data) override;
    void OnPointerDown(PointerEventData& data) override;
    void OnPointerUp(PointerEventData& data) override;
    void OnPointerEnter(PointerEventData& data) override;
    void OnPointerExit(PointerEventData& data) override;
    /// Clicks, and shows as pressed for the time of a fade.
    void OnSubmit(BaseEventData& data) override;

private:
    template <ButtonClickedEvent ButtonEx::*Which>
    static void DescribeEvent(ClassRecord<ButtonEx>& c, const char* name);

    void Disabled() override;

    Job WaitForLongClick(unsigned press);
    Job EndSubmit();

    bool isPointerDown = false;
    bool isPointerInside = false;
    unsigned m_presses = 0;   // only the latest one waits for a long click
};

}   // namespace ui
