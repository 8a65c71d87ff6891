/*
 * Turns changes of value or range into a clamped number, a moved fill and handle, and at most one
 * event. All three setters end in Change; drags and arrow keys get there through
 * SetNormalizedValue.
 */
#include "engine/canvas/controls/slider.h"

#include "engine/canvas/graphics/image.h"

namespace engine {

void Slider::Describe(ClassRecord<Slider>& c)
{
    c.Parent<TrackControl>();
    c.Property("minValue", &Slider::MinValue, &Slider::SetMinValue);
    c.Property("maxValue", &Slider::MaxValue, &Slider::SetMaxValue);
    c.Property("value", &Slider::Value, &Slider::SetValue);
    c.Property("fill", &Slider::GetFill, &Slider::SetFill);
}

void Slider::Created()
{
    TrackControl::Created();
    m_isCreated = true;
    m_value = Value();
}

void Slider::Change(float& field, float value)
{
    const float before = Value();
    if (!std::isfinite(value) || !Assign(field, value))
        return;
    // Until Created the raw number stays: a value of 5 loaded before its maxValue of 10 reads as
    // 1, then as 5. Afterwards it is stored clamped, so widening the range doesn't bring an old
    // value back.
    if (m_isCreated)
        m_value = Value();
    ShowValue();
    if (Value() != before)
        onValueChanged->Invoke(Value());
}

void Slider::SetFill(RectTransform* fill)
{
    m_fill = fill;
    ShowValue();
}

RectTransform& Slider::Track() const
{
    // Without a handle, the pointer is measured against the fill's parent.
    return !GetHandle() && m_fill && m_fill->Parent() ? *m_fill->Parent() : TrackControl::Track();
}

void Slider::ShowValue()
{
    TrackControl::ShowValue();
    if (!m_fill || !IsActiveAndEnabled())
        return;
    if (auto* image = m_fill->Object().Get<Image>(); image && image->Type() == ImageType::Filled)
        image->SetFillAmount(NormalizedValue());
    else
        AnchorBetween(*m_fill, 0, NormalizedValue());
}

}   // namespace engine
