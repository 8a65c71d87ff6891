#pragma once

#include "engine/canvas/events/handlers.h"
#include "engine/tweens/tween.h"

namespace ui {

using namespace engine;

/// Scales a button while it is pressed.
class ButtonScale final : public Component,
                          public PointerDownHandler,
                          public PointerUpHandler,
                          public PointerEnterHandler,
                          public PointerExitHandler
{
public:
    static void Describe(ClassRecord<ButtonScale>& c);

    /// Replaces the scale at rest, which at first is the one that the target had when this was created.
    void SetDefaultScale(const Vector3& scale) { m_restScale = scale; }

    void OnPointerDown(PointerEventData&) override { Press(); }
    void OnPointerUp(PointerEventData&) override { Release(); }
    void OnPointerEnter(PointerEventData&) override {}
    void OnPointerExit(PointerEventData&) override { Release(); }

    Handle<engine::Transform> tweenTarget;   // none: its own
    Vector3 pressed{1.05f, 1.05f, 1.05f};    // the local scale under the finger
    float duration = 0.2f;                   // seconds, each way
    // Panels set these two, but a pointer that enters never counts as hovering.
    Vector3 hover{1.1f, 1.1f, 1.1f};
    bool pressToHover = false;

private:
    void Created() override;
    void Disabled() override { ScaleAtOnce(); }

    void Press();
    void Release();
    void TweenTo(const Vector3& scale);
    void ScaleAtOnce();
    void KillTween();

    std::optional<Vector3> m_restScale;   // none until it is created
    std::weak_ptr<Tween> m_tween;
};

}   // namespace ui
