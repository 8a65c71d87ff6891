#pragma once

#include "engine/canvas/controls/selectable.h"

namespace engine {

/// The way in which a control's value grows.
enum class TrackDirection
{
    LeftToRight,
    RightToLeft,
    BottomToTop,
    TopToBottom
};

/// The base of Slider and ScrollBar: a handle that travels along its parent's rectangle.
///
/// A press on the handle takes hold of it; a press beside it brings it there first. Arrow keys along the track move it by
/// a tenth.
class TrackControl : public Selectable, public InitializePotentialDragHandler, public DragHandler
{
public:
    static void Describe(ClassRecord<TrackControl>& c);

    /// Optional. Its anchors are set for it.
    RectTransform* GetHandle() const { return m_handle.Get(); }
    void SetHandle(RectTransform* handle);
    TrackDirection Direction() const { return m_direction; }
    void SetDirection(TrackDirection direction);

    /// 0 at the start of the track, 1 at its end.
    virtual float NormalizedValue() const = 0;
    virtual void SetNormalizedValue(float part) = 0;

    EventRef<float> onValueChanged = MakeEvent<float>();

    void OnPointerDown(PointerEventData& data) override;
    void OnInitializePotentialDrag(PointerEventData& data) override { data.useDragThreshold = false; }
    void OnDrag(PointerEventData& data) override;
    void OnMove(AxisEventData& data) override;

protected:
    void Enabled() override;
    void Start() override { ShowValue(); }

    /// The part of the track between the handle's anchors.
    virtual float HandleLength() const { return 0; }
    /// The rectangle that the values are spread over.
    virtual RectTransform& Track() const;
    /// Places the parts, while the control is enabled.
    virtual void ShowValue();
    /// Anchors a rectangle over that stretch of the track, and across all its breadth.
    void AnchorBetween(RectTransform& rect, float from, float to) const;

private:
    Axis TrackAxis() const { return m_direction < TrackDirection::BottomToTop ? Axis::Horizontal : Axis::Vertical; }
    bool IsReversed() const;
    /// Where the pointer is along the track; beyond its ends less than 0 or more than 1.
    std::optional<float> PartAt(const PointerEventData& data) const;

    Handle<RectTransform> m_handle;
    TrackDirection m_direction = TrackDirection::LeftToRight;
    float m_grip = 0;   // from the handle's start to the pointer, as a part of the track
};

}   // namespace engine
