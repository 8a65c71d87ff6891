#pragma once

#include "engine/canvas/controls/scroll_bar.h"

namespace engine {

/// What happens when the content is pulled beyond its end.
enum class ScrollMovement
{
    Elastic,   // it follows reluctantly, and springs back
    Clamped
};

/// Moves a content behind a viewport, by drags, the wheel and bars. It doesn't clip: a RectMask on the viewport does.
/// Without a content it does nothing.
class ScrollView : public CanvasBehaviour,
                   public InitializePotentialDragHandler,
                   public BeginDragHandler,
                   public DragHandler,
                   public EndDragHandler,
                   public ScrollHandler
{
public:
    static void Describe(ClassRecord<ScrollView>& c);

    Handle<RectTransform> content;
    Handle<RectTransform> viewport;   // none: its own rectangle
    bool horizontal = true;
    bool vertical = true;
    ScrollMovement movementType = ScrollMovement::Elastic;
    float elasticity = 0.1f;   // seconds that the spring takes, about
    bool inertia = true;
    float decelerationRate = 0.135f;   // the part of the speed that is left after a second
    float scrollSensitivity = 60;      // units for a notch of the wheel

    RectTransform& Viewport() const { return viewport ? *viewport : GetRectTransform(); }

    /// Optional. Its value is the normalised position, so a vertical one should run from bottom to top.
    ScrollBar* Bar(Axis axis) const { return m_bars[static_cast<int>(axis)].bar.Get(); }
    void SetBar(Axis axis, ScrollBar* bar);

    /// x is 0 at the left and y is 1 at the top, also for a content that fits; beyond 0 to 1 while it is pulled out.
    Vector2 NormalizedPosition() const;
    void SetNormalizedPosition(Vector2 position);
    void SetNormalizedPositionAlong(Axis axis, float position);
    void StopMovement() { m_velocity = {}; }

    /// With the normalised position: once in a frame in which the content has moved, before the other Late steps.
    EventRef<Vector2> onValueChanged = MakeEvent<Vector2>();

    void OnInitializePotentialDrag(PointerEventData& data) override;
    void OnBeginDrag(PointerEventData& data) override;
    void OnDrag(PointerEventData& data) override;
    void OnEndDrag(PointerEventData& data) override;
    void OnScroll(PointerEventData& data) override;

protected:
    void Enabled() override;
    void Disabled() override;
    void Destroyed() override;
    void Late(float dt) override;

private:
    /// Along one axis, in the viewport's units.
    struct Range
    {
        float view = 0;       // its length
        float hidden = 0;     // by how much the content is longer; at least 0
        float scrolled = 0;   // from the content's left or lower edge to the view's; at rest 0 to `hidden`

        /// The move that brings the content back within its ends, after it was moved by `way`.
        float WayBack(float way = 0) const { return scrolled - way - std::clamp(scrolled - way, 0.f, hidden); }
    };
    struct BarLink
    {
        Handle<ScrollBar> bar;
        EventBase::Token listener = 0;
    };
    struct Drag
    {
        int pointerId;
        Vector2 pointerStart;   // in the viewport
        Vector2 contentStart;
    };

    template <Axis Which>
    static void DescribeAxis(ClassRecord<ScrollView>& c, const std::string& name);

    bool Scrolls(Axis axis) const { return axis == Axis::Horizontal ? horizontal : vertical; }
    Range RangeAlong(Axis axis) const;
    void MoveContent(Axis axis, float way);
    void Coast(Axis axis, float seconds);
    void ShowOnBar(Axis axis);

    BarLink m_bars[2];
    std::optional<Drag> m_drag;
    Vector2 m_velocity;                // units a second
    std::optional<Vector2> m_before;   // the content's position in the last frame
    bool m_isSettingBar = false;
};

}   // namespace engine
