/*
 * Holds a clamped value and size and redraws the handle when either changes; only the value is
 * reported.
 */
#include "engine/canvas/controls/scroll_bar.h"

namespace engine {

void ScrollBar::Describe(ClassRecord<ScrollBar>& c)
{
    c.Parent<TrackControl>();
    c.Property("value", &ScrollBar::Value, &ScrollBar::SetValue);
    c.Property("size", &ScrollBar::Size, &ScrollBar::SetSize);
}

void ScrollBar::SetValue(float value)
{
    // NaN is refused, and an unchanged value ends here without an event.
    if (std::isnan(value) || !Assign(m_value, Clamp01(value)))
        return;
    ShowValue();
    onValueChanged->Invoke(m_value);
}

void ScrollBar::SetSize(float size)
{
    if (Assign(m_size, Clamp01(size)))
        ShowValue();
}

}   // namespace engine
