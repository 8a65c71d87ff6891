#pragma once

#include "engine/core/scene/game_object.h"
#include "engine/maths/color.h"
#include "engine/toolkit/current_sender.h"

namespace engine {

/// Tints an object while its own is pressed or under the mouse. The target returns to the colour that it had before.
class UIButtonColor : public Component
{
public:
    static void Describe(ClassRecord<UIButtonColor>& c);

    Handle<GameObject> tweenTarget;   // gets a TweenColor; none: its own object
    Color hover{0.9f, 0.9f, 0.9f, 1};
    Color pressed{0.7f, 0.7f, 0.7f, 1};
    float duration = 0.2f;   // seconds

protected:
    /// None: the target's own colour.
    virtual std::optional<Color> Tint() const;
    /// Tweens to what Tint says now.
    void ShowTint(float seconds);

    void Disabled() override;

private:
    void OnPress(bool isPressed);
    /// The dragged object has come over this one, or left it.
    void OnDragCross(const GameObject* dragged, bool isOver);
    GameObject& Target() const { return tweenTarget ? *tweenTarget : Object(); }

    bool m_isPressed = false;   // and not dragged off
    bool m_isTinted = false;
    std::optional<Color> m_ownColor;   // as it was before the last tint
};

class UIButton final : public UIButtonColor, public CurrentSender<UIButton>
{
public:
    static void Describe(ClassRecord<UIButton>& c);

    Color disabledColor{0.5f, 0.5f, 0.5f, 1};
    EventDelegates onClick;

    /// The scripts' `isEnabled`. Off, it shows `disabledColor`, and its object's collider is disabled.
    bool IsInteractable() const { return m_isInteractable; }
    void SetInteractable(bool isInteractable);

private:
    void Enabled() override;
    std::optional<Color> Tint() const override;
    void OnClick();
    void ShowInteractable(float seconds);

    bool m_isInteractable = true;
};

}   // namespace engine
