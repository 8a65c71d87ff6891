/*
 * Turns presses, drags and arrow keys into a normalized value, and that value into the handle's
 * anchors. PartAt measures the pointer along the track, OnPointerDown keeps in m_grip how far into
 * the handle it holds, and OnDrag takes that off before it calls SetNormalizedValue. The number
 * itself lies in the derived class.
 */
#include "engine/canvas/controls/track_control.h"

namespace engine {

void TrackControl::Describe(ClassRecord<TrackControl>& c)
{
    c.Parent<Selectable>();
    c.Property("handle", &TrackControl::GetHandle, &TrackControl::SetHandle);
    c.Property("direction", &TrackControl::Direction, &TrackControl::SetDirection);
    c.Computed("normalizedValue", &TrackControl::NormalizedValue, &TrackControl::SetNormalizedValue);
    c.Property("onValueChanged", &TrackControl::onValueChanged);
}

void TrackControl::Enabled()
{
    Selectable::Enabled();
    ShowValue();
}

void TrackControl::SetHandle(RectTransform* handle)
{
    m_handle = handle;
    ShowValue();
}

void TrackControl::SetDirection(TrackDirection direction)
{
    m_direction = direction;
    ShowValue();
}

bool TrackControl::IsReversed() const
{
    return m_direction == TrackDirection::RightToLeft || m_direction == TrackDirection::TopToBottom;
}

RectTransform& TrackControl::Track() const
{
    RectTransform* parent = m_handle ? m_handle->Parent() : nullptr;
    return parent ? *parent : GetRectTransform();
}

void TrackControl::ShowValue()
{
    if (!m_handle || !IsActiveAndEnabled())
        return;
    // The start travels only over what the handle's length leaves free: at a length of 0.2, a
    // value of 0.5 spans 0.4 to 0.6, and a value of 1 spans 0.8 to 1.
    const float start = NormalizedValue() * (1 - HandleLength());
    AnchorBetween(*m_handle, start, start + HandleLength());
}

void TrackControl::AnchorBetween(RectTransform& rect, float from, float to) const
{
    Vector2 min = Vector2::Zero(), max = Vector2::One();
    // A reversed track mirrors the stretch: 0 to 0.3 becomes 0.7 to 1.
    Along(min, TrackAxis()) = IsReversed() ? 1 - to : from;
    Along(max, TrackAxis()) = IsReversed() ? 1 - from : to;
    rect.SetAnchors(min, max);
}

std::optional<float> TrackControl::PartAt(const PointerEventData& data) const
{
    const RectTransform& track = Track();
    const Vector2 size = track.Size();
    Vector2 point;
    // Written as a negation so that a NaN size is turned away like a zero one, before the division
    // below.
    if (!(Along(size, TrackAxis()) > 0) || !track.ScreenToLocal(data.position, data.pressEventCamera.Get(), point))
        return {};
    point -= Box2::Of(track.LocalRect()).min;
    const float part = Along(point, TrackAxis()) / Along(size, TrackAxis());
    return IsReversed() ? 1 - part : part;
}

void TrackControl::OnPointerDown(PointerEventData& data)
{
    Selectable::OnPointerDown(data);
    if (data.button != MouseButton::Left || !IsUsable())
        return;
    const std::optional<float> part = PartAt(data);
    if (part && m_handle && m_handle->ContainsScreenPoint(data.position, data.pressEventCamera.Get())) {
        // Remembers the offset instead of moving, so the handle doesn't jump to the pointer when
        // the drag begins.
        m_grip = *part - NormalizedValue() * (1 - HandleLength());
        return;
    }
    m_grip = HandleLength() / 2;
    OnDrag(data);
}

void TrackControl::OnDrag(PointerEventData& data)
{
    if (data.button != MouseButton::Left || !IsUsable() || HandleLength() >= 1)
        return;
    // Inverts the sum in ShowValue: with a length of 0.2 and a grip of 0.1, a pointer at 0.5 gives
    // 0.4 / 0.8 = 0.5. A length of 1 would divide by zero, hence the test above.
    if (const std::optional<float> part = PartAt(data))
        SetNormalizedValue((*part - m_grip) / (1 - HandleLength()));
}

void TrackControl::OnMove(AxisEventData& data)
{
    const bool isSideways = data.moveDir == MoveDirection::Left || data.moveDir == MoveDirection::Right;
    if (!IsUsable() || data.moveDir == MoveDirection::None || isSideways != (TrackAxis() == Axis::Horizontal))
        return Selectable::OnMove(data);
    // The comparison flips the sense on a reversed track: Right lowers a RightToLeft value.
    const bool isForward = (data.moveDir == MoveDirection::Right || data.moveDir == MoveDirection::Up) != IsReversed();
    SetNormalizedValue(NormalizedValue() + (isForward ? 0.1f : -0.1f));
}

}   // namespace engine
