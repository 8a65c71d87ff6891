/*
 * Each update raises the slider by the time gone by, up to a target kept as a part of a maximum,
 * and reports to a script callback once it is there.
 */
#include "ui/widgets/animation/slider_animation.h"

namespace ui {

void SliderAnimation::Describe(ClassRecord<SliderAnimation>& c)
{
    c.Field("m_maxValue", &SliderAnimation::m_maxValue).Hidden();
    c.Field("m_totalValue", &SliderAnimation::m_totalValue).Hidden();
    c.Field("m_toValue", &SliderAnimation::m_toValue).Hidden();
    c.Field("m_speed", &SliderAnimation::m_speed).Hidden();
    c.Method("SetSpeed", &SliderAnimation::SetSpeed);
    c.Method("SetMaxValue", &SliderAnimation::SetMaxValue);
    c.Method("SetTotalValue", &SliderAnimation::SetTotalValue);
    c.Method("SetOnFinish", &SliderAnimation::SetOnFinish);
}

void SliderAnimation::SetTotalValue(int total)
{
    m_totalValue = total;
    // Reads the maximum now, so that has to be set before: 30 of 40 gives 0.75.
    m_toValue = Clamp01(static_cast<float>(total) / static_cast<float>(m_maxValue));   // 0 of 0 is empty
}

void SliderAnimation::Update(float dt)
{
    if (!m_slider)
        return;
    // After `SetSpeed(2)` the pace is 0.5 a second, so 0 to 0.75 takes 1.5 seconds.
    const float value = std::min(m_toValue, m_slider->Value() + dt * m_speed);
    m_slider->SetValue(value);
    if (value >= m_toValue)
        m_luaPlayEndCB.Call();
}

}   // namespace ui
