/*
 * Scrolls by changing the content's anchored position. Drags, the wheel and the bars measure the
 * room with RangeAlong and move through MoveContent. Late then runs once a frame: it lets the
 * content glide or spring, compares its position with that of the last frame, shows it on the bars
 * and reports it. While a drag lasts, Late derives m_velocity from the movement, and Coast uses it
 * up once m_drag is empty.
 */
#include "engine/canvas/controls/scroll_view.h"

#include "engine/core/frame.h"

namespace engine {

namespace {

/// Units: less than this is rounding, and no way to scroll.
constexpr float LeastScroll = 0.01f;

/// How far the content follows a pull beyond its end: about half at first, never more than the view's length.
float Stretch(float pull, float view)
{
    // In a view of 100, a pull of 10 gives about 5.2 and one of 100 about 35.5. copysign restores
    // the direction that abs removed.
    return view > 0 ? std::copysign(view - view / (0.55f * std::abs(pull) / view + 1), pull) : 0;
}

}   // namespace

template <Axis Which>
void ScrollView::DescribeAxis(ClassRecord<ScrollView>& c, const std::string& name)
{
    c.Property(
        name + "Bar", [](ScrollView& view) { return view.Bar(Which); },
        [](ScrollView& view, ScrollBar* bar) { view.SetBar(Which, bar); });
}

void ScrollView::Describe(ClassRecord<ScrollView>& c)
{
    c.Parent<CanvasBehaviour>();
    c.Order(Step::Late, -200);
    c.Field("content", &ScrollView::content);
    c.Field("viewport", &ScrollView::viewport);
    c.Field("horizontal", &ScrollView::horizontal);
    c.Field("vertical", &ScrollView::vertical);
    c.Field("movementType", &ScrollView::movementType);
    c.Field("elasticity", &ScrollView::elasticity);
    c.Field("inertia", &ScrollView::inertia);
    c.Field("decelerationRate", &ScrollView::decelerationRate);
    c.Field("scrollSensitivity", &ScrollView::scrollSensitivity);
    DescribeAxis<Axis::Horizontal>(c, "horizontal");
    DescribeAxis<Axis::Vertical>(c, "vertical");
    c.Computed("normalizedPosition", &ScrollView::NormalizedPosition, &ScrollView::SetNormalizedPosition);
    c.Property("onValueChanged", &ScrollView::onValueChanged);
    c.Method("StopMovement", &ScrollView::StopMovement);
}

void ScrollView::Enabled()
{
    // Taken anew so that a move made while the view was off is not reported as one of its first
    // frame.
    m_before = content ? std::optional(content->AnchoredPosition()) : std::nullopt;
}

void ScrollView::Disabled()
{
    // A drag left behind would keep Late from calling Coast after the view is enabled again.
    m_drag.reset();
    StopMovement();
}

void ScrollView::Destroyed()
{
    // The bars may outlive the view, so its listeners are taken off them.
    for (Axis axis : BothAxes)
        SetBar(axis, nullptr);
}

void ScrollView::Late(float)
{
    if (!content)
        return;
    Layout::RebuildMarked();   // the ends are those of what was added in this frame
    const float seconds = Time::UnscaledDelta();
    for (Axis axis : BothAxes) {
        if (content && !m_drag && Scrolls(axis) && seconds > 0)
            Coast(axis, seconds);
    }
    if (!content)
        return;
    const Vector2 position = content->AnchoredPosition();
    // Covers whatever moved the content since the last frame, code from outside included. Without
    // an earlier position the way is zero.
    const Vector2 way = position - std::exchange(m_before, position).value_or(position);
    // Smooths the speed over a few frames, so that one uneven frame doesn't decide the throw. At
    // 60 frames a second a third of the difference is taken: 10 units in a frame are 600 a second,
    // and raise a speed of 0 to 200.
    if (m_drag && inertia && seconds > 0)
        m_velocity += (way / seconds - m_velocity) * Clamp01(20 * seconds);
    for (Axis axis : BothAxes)
        ShowOnBar(axis);
    // The bars' listeners have run by now and may have destroyed this view.
    if (!Identical(way, {}) && !IsDestroyed())
        onValueChanged->Invoke(NormalizedPosition());
}

ScrollView::Range ScrollView::RangeAlong(Axis axis) const
{
    const RectTransform& view = Viewport();
    const Box2 window = Box2::Of(view.LocalRect());
    // By the local values where that is possible: the world's lose digits, and the content would never come to rest.
    const engine::Transform& t = content->Transform();
    const Matrix toView = t.Parent() == &view.Transform()
                              ? Matrix::TRS(t.LocalPosition(), t.LocalRotation(), t.LocalScale())
                              : view.Transform().WorldToLocal() * t.LocalToWorld();
    // All four corners are transformed, so a turned or scaled content counts with the box around
    // it.
    Box2 box = Box2::Empty();
    for (Vector2 part : {Vector2{0, 0}, {0, 1}, {1, 0}, {1, 1}}) {
        const Vector2 corner = Box2::Of(content->LocalRect()).At(part);
        const Vector3 point = toView.TransformPoint({corner.x, corner.y, 0});
        box.Grow({point.x, point.y});
    }
    const float length = Along(window.max, axis) - Along(window.min, axis);
    const float start = Along(box.min, axis), end = Along(box.max, axis);
    const Vector2 pivot = content->Pivot();
    // A content that is shorter than the view rests where its pivot says.
    const float spare = length - (end - start);
    // A view from 0 to 100 and a content from -30 to 170 give 100 hidden and 30 scrolled. A
    // content 40 long with its pivot at 1 has 60 to spare, and is at rest when it starts at 60.
    const Range range{length, spare < -LeastScroll ? -spare : 0,
                      Along(window.min, axis) - start + std::max(spare, 0.f) * Along(pivot, axis)};
    // A degenerate transform can give infinity or NaN, which must not get into the content's
    // position.
    return std::isfinite(range.hidden + range.scrolled) ? range : Range{length};
}

void ScrollView::MoveContent(Axis axis, float way)
{
    if (way == 0)
        return;
    Vector2 position = content->AnchoredPosition();
    Along(position, axis) += way;
    content->SetAnchoredPosition(position);
}

// Moves one axis for a frame: a content beyond its end is pulled back by the spring, otherwise it
// glides on with falling speed. An elastic glide may pass the end, and the spring takes over in
// the next frame.
void ScrollView::Coast(Axis axis, float seconds)
{
    const Range range = RangeAlong(axis);
    float& speed = Along(m_velocity, axis);
    // Positive when the content has to move right or up: with 100 hidden and 120 scrolled it is
    // 20.
    const float back = range.WayBack();
    // Far from the origin a float's steps are larger than LeastScroll.
    const float slack = LeastScroll + 1e-6f * range.hidden;
    if (movementType == ScrollMovement::Elastic && std::abs(back) > slack) {
        // A critically damped spring, solved exactly: right for frames of any length.
        const float rate = 2 / std::max(elasticity, 1e-3f), decay = std::exp(-rate * seconds);
        // `left` is the distance from the end after this frame, with the opposite sign of `back`.
        // At rest with `back` 20, elasticity 0.1 and a frame of 0.05 s, the rate is 20, the decay
        // 0.37 and `left` about -14.7, so the content moves 5.3.
        const float push = (speed - rate * back) * seconds, left = (push - back) * decay;
        // Near enough, or already across the end: it lands exactly there, since a spring only ever
        // comes closer.
        const bool arrives = std::abs(left) < 10 * slack || left * back > 0;
        speed = arrives ? 0 : (speed - rate * push) * decay;
        return MoveContent(axis, arrives ? back : back + left);
    }
    // A power of the time makes the loss independent of the frame rate: at 0.135, half a second
    // leaves about 0.37 of the speed.
    speed = inertia ? speed * std::pow(Clamp01(decelerationRate), seconds) : 0;
    // Ends the slow tail of a glide; written as a negation so that NaN stops too.
    if (!(std::abs(speed) >= 5))
        speed = 0;
    float way = speed * seconds;
    // At 90 of 100 hidden units a way of -30 would go 20 too far, so it becomes -10 and the glide
    // ends.
    if (movementType == ScrollMovement::Clamped && std::abs(range.WayBack(way)) > slack) {
        way += range.WayBack(way);
        speed = 0;
    }
    MoveContent(axis, way);
}

Vector2 ScrollView::NormalizedPosition() const
{
    Vector2 position{0, 1};
    for (Axis axis : BothAxes) {
        if (const Range range = content ? RangeAlong(axis) : Range(); range.hidden > 0)
            Along(position, axis) = range.scrolled / range.hidden;
    }
    return position;
}

void ScrollView::SetNormalizedPosition(Vector2 position)
{
    for (Axis axis : BothAxes)
        SetNormalizedPositionAlong(axis, Along(position, axis));
}

void ScrollView::SetNormalizedPositionAlong(Axis axis, float position)
{
    // The caller may have just added items, and the range must include them.
    Layout::RebuildMarked();
    if (!content)
        return;
    const Range range = RangeAlong(axis);
    // Moving the content forward lowers `scrolled`: from 30 to the middle of 100 hidden units the
    // way is -20.
    if (const float way = range.scrolled - position * range.hidden; std::abs(way) > LeastScroll)
        MoveContent(axis, way);
    // Otherwise an earlier glide would carry the content away from the position that was asked
    // for.
    Along(m_velocity, axis) = 0;
}

void ScrollView::SetBar(Axis axis, ScrollBar* bar)
{
    BarLink& link = m_bars[static_cast<int>(axis)];
    // The token is kept only in this link, so the old listener has to go before the link is
    // overwritten.
    if (link.bar)
        link.bar->onValueChanged->Remove(link.listener);
    link.bar = bar;
    if (!bar)
        return;
    // Holds a handle instead of a plain pointer, as the bar may call it after the view is gone.
    link.listener = bar->onValueChanged->Add([self = Handle(this), axis](float value) {
        if (self && self->IsActiveAndEnabled() && !self->m_isSettingBar)
            self->SetNormalizedPositionAlong(axis, value);
    });
}

void ScrollView::ShowOnBar(Axis axis)
{
    ScrollBar* bar = Bar(axis);
    if (!bar || !content || IsDestroyed())
        return;
    const Range range = RangeAlong(axis);
    // With 100 in view and 300 hidden the handle covers 0.25 of the track. Pulled 20 beyond the
    // end it shrinks to 0.2.
    bar->SetSize((range.view - std::abs(range.WayBack())) / (range.view + range.hidden));
    const Vector2 position = NormalizedPosition();
    const float value = Clamp01(Along(position, axis));
    // The bar's own value, come back with rounding, is no change.
    if (range.hidden > 0 && std::abs(value - bar->Value()) * range.hidden <= LeastScroll + 1e-6f * range.hidden)
        return;
    // Makes the listener from SetBar ignore this value. It would otherwise scroll to the clamped
    // position and set the speed to 0, which would end a glide or a pull.
    m_isSettingBar = true;
    RunLogged([&] { bar->SetValue(value); });
    m_isSettingBar = false;
}

void ScrollView::OnInitializePotentialDrag(PointerEventData& data)
{
    if (data.button == MouseButton::Left)
        StopMovement();
}

void ScrollView::OnBeginDrag(PointerEventData& data)
{
    Vector2 point;
    if (data.button == MouseButton::Left && content && IsActiveAndEnabled() &&
        Viewport().ScreenToLocal(data.position, data.pressEventCamera.Get(), point))
        m_drag = Drag{data.pointerId, point, content->AnchoredPosition()};
}

void ScrollView::OnDrag(PointerEventData& data)
{
    Vector2 point;
    if (!m_drag || m_drag->pointerId != data.pointerId || !content ||
        !Viewport().ScreenToLocal(data.position, data.pressEventCamera.Get(), point))
        return;
    // Reckoned from where the drag began, not from the last event, so that stretching and skipped
    // small moves don't add up to an offset from the pointer.
    const Vector2 wanted = m_drag->contentStart + point - m_drag->pointerStart - content->AnchoredPosition();
    for (Axis axis : BothAxes) {
        if (!Scrolls(axis))
            continue;
        const Range range = RangeAlong(axis);
        // With 80 of 100 scrolled in a view of 100, a wanted way of -50 goes 30 too far. Clamped
        // it becomes -20; elastic adds a stretch of about -14.2.
        const float back = range.WayBack(Along(wanted, axis));
        const float stretch = movementType == ScrollMovement::Elastic ? Stretch(-back, range.view) : 0;
        if (const float way = Along(wanted, axis) + back + stretch; std::abs(way) > LeastScroll)
            MoveContent(axis, way);
    }
}

void ScrollView::OnEndDrag(PointerEventData& data)
{
    // The speed is kept, and the next Late hands it to Coast.
    if (m_drag && m_drag->pointerId == data.pointerId)
        m_drag.reset();
}

void ScrollView::OnScroll(PointerEventData& data)
{
    if (!content || !IsActiveAndEnabled() || !(horizontal || vertical))
        return;
    // Turned away from the player it goes towards the start.
    const Axis axis = vertical ? Axis::Vertical : Axis::Horizontal;
    const float way = data.scrollDelta.y * (vertical ? -scrollSensitivity : scrollSensitivity);
    StopMovement();
    // Cut at the ends for elastic movement too, so the wheel doesn't stretch the content.
    if (const float allowed = way + RangeAlong(axis).WayBack(way); std::abs(allowed) > LeastScroll)
        MoveContent(axis, allowed);
}

}   // namespace engine
