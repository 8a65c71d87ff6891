/*
 * Tweens a target's local scale to the pressed size on pointer down, and back to the rest scale on
 * pointer up or exit. The rest scale is read at creation and can be replaced later. Each change of
 * scale first kills the tween before it, so that two don't write the same scale.
 */
#include "ui/widgets/animation/button_scale.h"

#include "ui/widgets/animation/do_swing_utils.h"

namespace ui {

void ButtonScale::Describe(ClassRecord<ButtonScale>& c)
{
    c.Field("tweenTarget", &ButtonScale::tweenTarget);
    c.Field("hover", &ButtonScale::hover);
    c.Field("pressed", &ButtonScale::pressed);
    c.Field("duration", &ButtonScale::duration);
    c.Field("pressToHover", &ButtonScale::pressToHover);
    c.Method("SetDefaultScale", &ButtonScale::SetDefaultScale);
    // Scripts may leave the event's data out.
    c.Method("OnPointerDown", &ButtonScale::Press);
    c.Method("OnPointerUp", &ButtonScale::Release);
    c.Method("OnPointerEnter", [](ButtonScale&) {});
    c.Method("OnPointerExit", &ButtonScale::Release);
}

void ButtonScale::Created()
{
    if (!tweenTarget)
        tweenTarget = &Transform();
    m_restScale = tweenTarget->LocalScale();
}

void ButtonScale::Press()
{
    if (IsEnabled())
        TweenTo(pressed);
}

void ButtonScale::Release()
{
    // While disabled, the rest scale is set without a tween, as it is when the component becomes
    // disabled.
    if (IsEnabled() && m_restScale)
        TweenTo(*m_restScale);
    else
        ScaleAtOnce();
}

void ButtonScale::TweenTo(const Vector3& scale)
{
    KillTween();
    if (tweenTarget)
        m_tween = DOSwingUtils::Scale(*tweenTarget, scale, duration);
}

void ButtonScale::ScaleAtOnce()
{
    KillTween();
    if (tweenTarget && m_restScale && Tweens::IsNumber(*m_restScale))
        tweenTarget->SetLocalScale(*m_restScale);
}

void ButtonScale::KillTween()
{
    // The tween is held weakly, so one that has already gone is skipped.
    if (const std::shared_ptr<Tween> tween = m_tween.lock())
        tween->Kill();
}

}   // namespace ui
