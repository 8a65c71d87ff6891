#pragma once

#include "engine/toolkit/controls/ui_toggle.h"

namespace ui {

using namespace engine;

/// A toolkit toggle with a second sprite for when it is off. Its groups are apart from those of UIToggle.
class UIToggleEx final : public ToggleClass<UIToggleEx>
{
public:
    static void Describe(ClassRecord<UIToggleEx>& c);

    Handle<UIWidget> inactiveSprite;
    Handle<Animation> inactiveAnimation;   // only stored

    // Of older templates.
    bool startsChecked = false;         // becomes `startsActive`
    Handle<GameObject> eventReceiver;   // gets the message with the new state, while `onChange` has no live callback
    std::string functionName = "OnActivate";
    Handle<UIWidget> checkSprite;       // only stored
    Handle<Animation> checkAnimation;   // only stored

private:
    void Start() override;
    void ShowSprites(bool state, bool atOnce) override;
    void RunCallbacks() override;
};

}   // namespace ui
