/*
 * Scrolls content behind a panel's window by touch, wheel, scroll bars or calls from scripts.
 * Positions are worked out as ways in the view's own space: WayToAmount and WayBackInside compare
 * the content's box with the window, and Move shifts the object and its clip offset in opposite
 * directions. UIScrollDragArea passes on Press, Drag and Release during events; Late turns the
 * dragged way into speed, glides and starts the way back. The content box is cached, so operations
 * refresh it with Content(true) before they rely on it. Moves and bar updates can destroy the
 * view, hence the checks after them.
 */
#include "engine/toolkit/scrolling/ui_scroll_view.h"

#include "engine/core/frame.h"
#include "engine/core/meanwhile.h"
#include "engine/toolkit/events/ui_camera.h"
#include "engine/toolkit/scrolling/spring_panel.h"

namespace engine {

namespace {

constexpr float springBackStrength = 13;
constexpr float glideDamping = 4;        // a second leaves e^-4 of the speed
constexpr float overshootDamping = 40;   // the same past an end
constexpr float slowestGlide = 10;       // units a second

/// Where the amount 0 lies at the left and top.
Vector2 AmountOfPivot(UIPivot pivot)
{
    return {PivotOffset(pivot).x, 1 - PivotOffset(pivot).y};
}

/// Grows the box by the widgets that show when `parent` does, and by those of the culled rows.
void GrowByContent(Box2& box, const Matrix& fromWorld, const Transform& parent, const Transform* culledRows)
{
    for (Component* component : parent.Object().Components()) {
        if (!component->IsEnabled() || !component->Class().IsA(ClassOf<UIWidget>()))
            continue;
        for (const Vector3& corner : static_cast<UIWidget*>(component)->WorldCorners()) {
            if (const Vector3 point = fromWorld.TransformPoint(corner); IsFinite(point))
                box.Grow({point.x, point.y});
        }
    }
    for (int i = 0; i < parent.ChildCount(); ++i) {
        // Direct children of culledRows count even when switched off, so the content keeps its
        // size while rows are hidden.
        if (&parent == culledRows || parent.Child(i)->Object().IsActiveSelf())
            GrowByContent(box, fromWorld, *parent.Child(i), culledRows);
    }
}

/// The same for one object, in the space of another. Without widgets, an empty box at zero.
Box2 ContentBox(const Transform& space, const Transform& content, const Transform* culledRows)
{
    Box2 box = Box2::Empty();
    GrowByContent(box, space.WorldToLocal(), content, culledRows);
    return box.min.x <= box.max.x ? box : Box2();
}

int RunningTouchId()
{
    return UICamera::CurrentTouch() ? UICamera::CurrentTouch()->id : 0;
}

}   // namespace

void UIScrollView::Describe(ClassRecord<UIScrollView>& c)
{
    c.Field("movement", &UIScrollView::movement);
    c.Field("contentPivot", &UIScrollView::contentPivot);
    c.Field("restrictWithinPanel", &UIScrollView::restrictWithinPanel);
    c.Field("momentumAmount", &UIScrollView::momentumAmount);
    c.Field("scrollWheelFactor", &UIScrollView::scrollWheelFactor);
    c.Field("horizontalScrollBar", &UIScrollView::horizontalScrollBar);
    c.Field("verticalScrollBar", &UIScrollView::verticalScrollBar);
    c.Method("ResetPosition", &UIScrollView::ResetPosition);
    c.Method("SetDragAmount", &UIScrollView::SetDragAmount);
    c.Method("SetDragDistance", &UIScrollView::SetDragDistance);
    c.Method("CalcPosByDragAmount", &UIScrollView::CalcPosByDragAmount);
    c.Method("CalcPosByDragDistance", &UIScrollView::CalcPosByDragDistance);
    c.Method("DragToMakeVisible", &UIScrollView::DragToMakeVisible);
    c.Method("RestrictWithinBounds", &UIScrollView::RestrictWithinBounds);
    c.Method("UpdateScrollbars", [](UIScrollView& self) { self.UpdateScrollbars(true); });
    c.Method("GetRealClip", &UIScrollView::GetRealClip);
    c.Method("GetClipBounds", &UIScrollView::GetClipBounds);
}

UIScrollView* UIScrollView::Above(const GameObject& object)
{
    return static_cast<UIScrollView*>(object.GetInParents(ClassOf<UIScrollView>(), true));
}

void UIScrollView::MovePanel(GameObject& object, const Vector3& way)
{
    engine::Transform& transform = object.Transform();
    // The way is given in the parent's space, but the clip offset lies in the panel's own. At a
    // scale of 2, a way of 10 lowers the offset by 5.
    const Vector3 turned = Inverse(transform.LocalRotation()) * way, scale = transform.LocalScale();
    const Vector2 ownWay{turned.x / scale.x, turned.y / scale.y};
    if (!IsFinite(way) || !IsFinite(ownWay) || Identical(way, {}))
        return;
    transform.SetLocalPosition(transform.LocalPosition() + way);
    if (auto* panel = object.Get<UIPanel>())
        panel->SetClipOffset(panel->ClipOffset() - ownWay);
}

void UIScrollView::Start()
{
    FollowBars();
}

void UIScrollView::Disabled()
{
    // Late brings the content back inside once the view runs again, since the release or glide
    // that would have done it was cut off.
    m_wasInterrupted |= m_isPressed || !Identical(m_velocity, {});
    m_isPressed = false;
    m_velocity = {};
}

void UIScrollView::FollowBars()
{
    const std::array bars{horizontalScrollBar, verticalScrollBar};
    if (bars == m_followedBars)
        return;
    // This delegate equals the one added earlier, because method delegates compare by component
    // and method. So Remove finds it.
    const EventDelegate callback(*this, &UIScrollView::OnScrollBar);
    for (const Handle<UIProgressBar>& bar : std::exchange(m_followedBars, bars)) {
        if (bar)
            bar->onChange.Remove(callback);
    }
    for (const Handle<UIProgressBar>& bar : bars) {
        if (bar)
            bar->onChange.Add(callback);
    }
    UpdateScrollbars(true);
}

Vector4 UIScrollView::GetRealClip() const
{
    return Panel() ? Panel()->FinalClipRegion() : Vector4();
}

Bounds UIScrollView::GetClipBounds() const
{
    const Vector4 clip = GetRealClip();
    return {{clip.x, clip.y, 0}, {clip.z / 2, clip.w / 2, 0}};
}

const Box2& UIScrollView::Content(bool recalculate)
{
    // The box is in the view's own space, where a move shifts the window and not the content; so
    // it stays valid across moves.
    if (recalculate)
        m_content = ContentBox(Transform(), Transform(), culledRows.Get());
    return m_content;
}

Box2 UIScrollView::Window() const
{
    UIPanel* panel = Panel();
    if (!panel)
        return m_content;
    const Vector2 margin = panel->clipping == UIClipping::SoftClip ? panel->clipSoftness : Vector2();
    return {panel->LocalBox().min + margin, panel->LocalBox().max - margin};
}

Vector2 UIScrollView::AlongMovement(Vector2 way) const
{
    return {movement == UIMovement::Vertical ? 0 : way.x, movement == UIMovement::Horizontal ? 0 : way.y};
}

Vector2 UIScrollView::WayToAmount(Vector2 amount)
{
    // The same part of the content and of the window come to lie on each other.
    const Vector2 part{Clamp01(amount.x), 1 - Clamp01(amount.y)};
    // With content from 0 to 300 and a window from 0 to 100, the amount 0.5 puts 150 on 50, a way
    // of -100. In y the part is turned over because the amount counts from the top.
    return AlongMovement(Window().At(part) - Content(false).At(part));
}

Vector2 UIScrollView::WayBackInside()
{
    const Vector2 overhang = Overhang(false), toRest = WayToAmount(AmountOfPivot(contentPivot));
    const Vector2 toStart = WayToAmount({0, 0}), toEnd = WayToAmount({1, 1});
    // Between the ways to both ends any place will do, and 0 means to stay. With content from 0 to
    // 300 and a window from -30 to 70 the ways are -30 and -230, so the nearest is -30.
    auto nearest = [](float a, float b) { return std::clamp(0.0f, std::min(a, b), std::max(a, b)); };
    return {overhang.x > 0 ? nearest(toStart.x, toEnd.x) : toRest.x,
            overhang.y > 0 ? nearest(toStart.y, toEnd.y) : toRest.y};
}

Vector2 UIScrollView::AmountsOf(float dx, float dy)
{
    const Vector2 overhang = Overhang(true);
    // A distance of 50 with an overhang of 200 is the amount 0.25; without overhang there is
    // nothing to divide by.
    return {overhang.x > 0 ? dx / overhang.x : 0, overhang.y > 0 ? dy / overhang.y : 0};
}

Vector3 UIScrollView::PositionAfter(Vector2 way) const
{
    const engine::Transform& own = Transform();
    return own.LocalPosition() + own.LocalRotation() * Scale({way.x, way.y, 0}, own.LocalScale());
}

void UIScrollView::Move(Vector2 way)
{
    // Drag reads m_moved to tell its own moves from those of others.
    m_moved += way;
    MovePanel(Object(), PositionAfter(way) - Transform().LocalPosition());
}

void UIScrollView::Stop()
{
    m_velocity = {};
    if (auto* spring = Object().Get<SpringPanel>())
        spring->SetEnabled(false);
}

void UIScrollView::ResetPosition()
{
    const Vector2 amount = AmountOfPivot(contentPivot);
    SetDragAmount(amount.x, amount.y, true);
}

Job UIScrollView::ResetAtFrameEnds(Handle<GameObject> object, UIPivot pivot)
{
    for (int frame = 0; frame < 2; ++frame) {
        co_await EndOfFrame();
        if (UIScrollView* view = object ? Above(*object) : nullptr) {
            view->contentPivot = pivot;
            view->ResetPosition();
        }
    }
}

void UIScrollView::SetDragAmount(float x, float y, bool updateScrollbars)
{
    // Stopped first, or a running spring would pull the content away from its new place.
    Stop();
    Content(true);
    Move(WayToAmount({x, y}));
    if (updateScrollbars && !IsDestroyed())
        UpdateScrollbars(false);
}

void UIScrollView::SetDragDistance(float dx, float dy, bool updateScrollbars)
{
    const Vector2 amount = AmountsOf(dx, dy);
    SetDragAmount(amount.x, amount.y, updateScrollbars);
}

Vector3 UIScrollView::CalcPosByDragAmount(float x, float y)
{
    Content(true);
    return PositionAfter(WayToAmount({x, y}));
}

Vector3 UIScrollView::CalcPosByDragDistance(float dx, float dy)
{
    return PositionAfter(WayToAmount(AmountsOf(dx, dy)));
}

void UIScrollView::DragToMakeVisible(const engine::Transform& target, float strength)
{
    if (!Panel())
        return;
    const Vector2 way = Panel()->CalculateConstrainOffset(ContentBox(Transform(), target, culledRows.Get()));
    // The spring updates the scroll bars from the cached box, so that is refreshed before the
    // start.
    Content(true);
    SpringPanel::Begin(Object(), PositionAfter(AlongMovement(way)), strength);
}

bool UIScrollView::RestrictWithinBounds(bool instant)
{
    Content(true);
    const Vector2 way = WayBackInside();
    // Less than 0.1 units counts as inside. The negated comparison makes a NaN end here too.
    if (!(way.SquaredLength() > 0.01f))
        return false;
    Stop();
    if (!instant) {
        SpringPanel::Begin(Object(), PositionAfter(way), springBackStrength);
        return true;
    }
    Move(way);
    if (!IsDestroyed())
        UpdateScrollbars(false);
    return true;
}

void UIScrollView::UpdateScrollbars(bool recalculateBounds)
{
    if (!horizontalScrollBar && !verticalScrollBar)
        return;
    // Overhang comes first because it can refresh m_content, which the next line reads. With an
    // overhang of 200, a window of 100 and 50 units passed, a bar gets the size 1/3 and the factor
    // 0.25.
    const Vector2 overhang = Overhang(recalculateBounds), window = Window().Size();
    const Vector2 passed{Window().min.x - m_content.min.x, m_content.max.y - Window().max.y};
    // OnScrollBar ignores changes made while this is set; otherwise showing the position could
    // move the content again.
    const Meanwhile setting(m_isSettingBars, true);
    auto show = [](UIProgressBar* bar, float beyond, float shown, float before) {
        if (auto* scrollBar = dynamic_cast<UIScrollBar*>(bar))
            scrollBar->SetBarSize(beyond > 0 ? shown / (shown + beyond) : 1);
        if (bar)
            bar->SetFactor(beyond > 0 ? Clamp01(before / beyond) : 0);
    };
    show(horizontalScrollBar.Get(), overhang.x, window.x, passed.x);
    show(verticalScrollBar.Get(), overhang.y, window.y, passed.y);
}

void UIScrollView::OnScrollBar()
{
    if (m_isSettingBars)
        return;
    Stop();
    Content(true);
    const UIProgressBar *across = horizontalScrollBar.Get(), *down = verticalScrollBar.Get();
    const Vector2 way = WayToAmount({across ? across->Factor() : 0, down ? down->Factor() : 0});
    Move({across ? way.x : 0, down ? way.y : 0});
}

bool UIScrollView::Press()
{
    // The first touch holds the view; a second one gets false and must not release it.
    if (std::exchange(m_isPressed, true))
        return false;
    Stop();
    Content(true);
    m_dragged = m_moved = {};
    m_grip = UICamera::LastEventPositionIn(Transform());
    return true;
}

void UIScrollView::Release()
{
    if (!IsActiveAndEnabled() || !std::exchange(m_isPressed, false))
        return;
    m_velocity *= momentumAmount;
    // A fast release glides on in Late, which brings the content back at the end. A slow one is
    // brought back here.
    if (!(m_velocity.Length() > slowestGlide) || !IsFinite(m_velocity)) {
        m_velocity = {};
        if (restrictWithinPanel)
            RestrictWithinBounds(false);
    }
}

void UIScrollView::Drag()
{
    const std::optional<Vector2> finger =
        m_isPressed && m_grip ? UICamera::LastEventPositionIn(Transform()) : std::nullopt;
    if (!finger)
        return;
    // Past an end the content follows only half the way, and the grip slips.
    Vector2 way = AlongMovement(*finger - *m_grip);
    if (const Vector2 back = restrictWithinPanel ? WayBackInside() : Vector2(); back.SquaredLength() > 0.01f)
        way = {back.x != 0 ? way.x / 2 : way.x, back.y != 0 ? way.y / 2 : way.y};
    // The view's space moves along with the content. If the finger is 10 past a grip at 0 and the
    // way is 10, it is back at 0 after the move; with half the way, 5, it lies at 5, and so does
    // the new grip.
    m_grip = *finger - way;
    // If others moved the view by 30, the finger lies 30 behind the grip: way is -30, and the sum
    // is 0.
    m_dragged += way + m_moved;   // taking back a move of others is no speed
    Move(way);
    m_moved = {};
    if (!IsDestroyed())
        UpdateScrollbars(false);
}

void UIScrollView::Scroll(float notches)
{
    Stop();
    Content(true);
    const float distance = notches * scrollWheelFactor;
    Move(movement == UIMovement::Horizontal ? Vector2{distance, 0} : Vector2{0, -distance});
    if (!IsDestroyed() && !(restrictWithinPanel && RestrictWithinBounds(true)))
        UpdateScrollbars(false);
}

void UIScrollView::Late(float)
{
    // Asked every frame, so a bar assigned later is taken up too.
    FollowBars();
    if (std::exchange(m_wasInterrupted, false) && restrictWithinPanel && !m_isPressed && !IsDestroyed())
        RestrictWithinBounds(true);
    if (IsDestroyed())
        return;

    const float dt = Time::UnscaledDelta();
    // With a frame of 0.05 seconds the new speed weighs 1 - e^-1, about 0.63. When dt is 0, the
    // dragged way is kept for the next frame.
    if (m_isPressed) {
        // The speed of about the last twentieth of a second.
        if (dt > 0)
            m_velocity = Lerp(m_velocity, std::exchange(m_dragged, {}) / dt, 1 - std::exp(-20 * dt));
        return;
    }
    if (Identical(m_velocity, {}))
        return;

    const bool isPastEnd = restrictWithinPanel && WayBackInside() != Vector2();
    const float damping = isPastEnd ? overshootDamping : glideDamping, left = std::exp(-damping * dt);
    // This is the exact way of a speed that decays during the frame, so the frame rate hardly
    // matters. From 400 units a second, a damping of 4 carries the content about (400 - 10) / 4 =
    // 97.5 units.
    const Vector2 way = m_velocity * ((1 - left) / damping);
    m_velocity = (m_velocity * left).Length() > slowestGlide ? m_velocity * left : Vector2();
    Move(way);
    if (!IsDestroyed())
        UpdateScrollbars(false);
    if (!IsDestroyed() && Identical(m_velocity, {}) && restrictWithinPanel)
        RestrictWithinBounds(false);
}

void UIScrollDragArea::Describe(ClassRecord<UIScrollDragArea>& c)
{
    c.Field("scrollView", &UIScrollDragArea::scrollView);
    c.Method("OnPress", &UIScrollDragArea::OnPress);
    c.Method("OnDrag", &UIScrollDragArea::OnDrag);
    c.Method("OnScroll", [](UIScrollDragArea& self, float notches) {
        if (UIScrollView* view = self.View())
            view->Scroll(notches);
    });
}

UIScrollView* UIScrollDragArea::View() const
{
    UIScrollView* view = scrollView ? scrollView.Get() : UIScrollView::Above(Object());
    return IsActiveAndEnabled() && view && view->IsActiveAndEnabled() ? view : nullptr;
}

void UIScrollDragArea::OnPress(bool isPressed)
{
    // The release counts only from the touch that pressed; another finger's release leaves the
    // view held.
    if (!isPressed && RunningTouchId() == m_touchId)
        return LetGo();
    UIScrollView* view = isPressed && !UICamera::IsSideButton() ? View() : nullptr;
    if (view && view->Press()) {
        m_pressed = view;
        m_touchId = RunningTouchId();
    }
}

void UIScrollDragArea::OnDrag()
{
    if (m_pressed && RunningTouchId() == m_touchId)
        m_pressed->Drag();
}

void UIScrollDragArea::LetGo()
{
    // Emptied first, so a second call releases nothing.
    if (const Handle<UIScrollView> view = std::exchange(m_pressed, nullptr))
        view->Release();
}

}   // namespace engine
