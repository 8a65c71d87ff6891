/*
 * Turns a value between two limits into a stretched, filled or moved foreground and a thumb, and
 * turns presses and drags back into a value. Changes of the value and its limits pass through
 * ChangeNumber, which redraws by ForceUpdate and then notifies. Since the foreground itself is cut
 * to size, the full track is stored nowhere: GetTrack works it out from the widget's present box
 * and the cut that ShowForeground noted last. The slider adds input, and the scroll bar only a
 * handle size, which the shared arithmetic takes as 0 for the others.
 */
#include "engine/toolkit/controls/ui_progress_bar.h"

#include "engine/physics/colliders.h"
#include "engine/toolkit/events/ui_camera.h"
#include "engine/toolkit/events/ui_event_listener.h"
#include "engine/toolkit/widgets/ui_sprite.h"

namespace engine {

namespace {

bool IsVertical(BarDirection direction)
{
    return direction == BarDirection::BottomToTop || direction == BarDirection::TopToBottom;
}

bool IsReversed(BarDirection direction)
{
    return direction == BarDirection::RightToLeft || direction == BarDirection::TopToBottom;
}

}   // namespace

void UIProgressBar::Describe(ClassRecord<UIProgressBar>& c)
{
    c.Property("MinValue", &UIProgressBar::MinValue, &UIProgressBar::SetMinValue);
    c.Property("MaxValue", &UIProgressBar::MaxValue, &UIProgressBar::SetMaxValue);
    c.Property("value", &UIProgressBar::GetValue, &UIProgressBar::SetValue);
    c.Property("foregroundWidget", &UIProgressBar::ForegroundWidget, &UIProgressBar::SetForegroundWidget);
    // A foreground that is stored while cut can be traced back to its full track only with these
    // two.
    c.Field("foregroundCut", &UIProgressBar::m_cut).Hidden();
    c.Field("foregroundSize", &UIProgressBar::m_shownSize).Hidden();
    c.Field("thumb", &UIProgressBar::thumb);
    c.Field("fillDirection", &UIProgressBar::fillDirection);
    c.Field("onChange", &UIProgressBar::onChange);
    c.StaticProperty("current", &UIProgressBar::Current);
    c.Method("AutoProgress", &UIProgressBar::AutoProgress);
    c.Method("ForceUpdate", &UIProgressBar::ForceUpdate);
}

void UIProgressBar::Update(float dt)
{
    if (!(m_autoTime > 0))
        return;
    const bool arrives = dt >= m_autoTime;
    m_autoTime -= dt;
    // The last step sets the end itself, so rounding errors of the steps don't remain. The time is
    // counted down before this call, because a callback may start a new run that must keep its
    // full time.
    SetValue(arrives ? m_autoEnd : GetValue() + dt * m_autoRate);
}

void UIProgressBar::AutoProgress(bool isAuto, float start, float end, float time)
{
    m_autoEnd = end;
    m_autoTime = isAuto ? time : 0;
    if (time > 0)
        m_autoRate = (end - start) / time;
    SetValue(start);
}

float UIProgressBar::Factor() const
{
    return m_max > m_min ? (GetValue() - m_min) / (m_max - m_min) : 0;
}

void UIProgressBar::ChangeNumber(float& member, float value)
{
    if (!IsFinite(value) || member == value)
        return;
    const float before = GetValue();
    member = value;
    if (!m_isLoaded)
        return;
    // Clamped for good only once loaded: until then a value of 8 must survive until its maximum of
    // 10 arrives. Later, lowering the maximum from 10 to 5 makes it 5, and raising it again
    // doesn't bring back 8.
    m_value = GetValue();
    ForceUpdate();
    if (m_value != before)
        Notify(onChange);
}

void UIProgressBar::SetForegroundWidget(UIWidget* widget)
{
    if (widget == m_foreground.Get())
        return;
    // Gives the old foreground its full track back before letting go of it.
    if (m_isLoaded && m_foreground)
        ShowForeground(*GetTrack(), 0, 1);
    m_foreground = widget;
    if (!m_isLoaded)
        return;
    // With no cut, the new widget's rectangle as it stands is the whole track.
    m_cut = {};
    ForceUpdate();
}

std::optional<UIProgressBar::Track> UIProgressBar::GetTrack() const
{
    const engine::Transform* parent = m_foreground ? m_foreground->Transform().Parent() : nullptr;
    UIWidget* widget = m_foreground ? m_foreground.Get() : Object().Get<UIWidget>();
    if (!widget)
        return {};
    const Box2 box = widget->LocalBox();
    if (!parent)
        return Track{&widget->Transform(), box};
    const Vector3& at = widget->Transform().LocalPosition();
    const Vector2 before{m_cut.x, m_cut.y}, after{m_cut.z, m_cut.w};
    Box2 track{box.min + Vector2{at.x, at.y}, box.max + Vector2{at.x, at.y}};
    for (auto axis : {&Vector2::x, &Vector2::y}) {
        // A size that somebody else has set since is that of the whole track, whose pivot stays where it was. Anchors
        // are no such case: they keep the cut in their offsets.
        const bool isResized = box.Size().*axis != m_shownSize.*axis && !widget->IsAnchored();
        // A track from 0 to 100 shown to 40 has a cut of 0 and 60, which leads back from 40 to
        // 100. If the widget, with its pivot in the middle, is then set to a width of 200, it
        // spans -80 to 120; the shift of 30 makes the track -50 to 150, still centred on 50.
        const float toPivot = Lerp(-(before.*axis), after.*axis, PivotOffset(widget->Pivot()).*axis);
        track.min.*axis += isResized ? toPivot : -(before.*axis);
        track.max.*axis += isResized ? toPivot : after.*axis;
    }
    return Track{parent, track};
}

float UIProgressBar::AlongTrack(const Track& track, Vector2 point) const
{
    const Vector2 way = point - track.box.min, size = track.box.Size();
    const float part = IsVertical(fillDirection) ? way.y / size.y : way.x / size.x;
    return IsReversed(fillDirection) ? 1 - part : part;
}

Box2 UIProgressBar::Stretch(const Box2& box, float from, float to) const
{
    // From the far end, 0 to 0.3 becomes 0.7 to 1. The pair holds both results before either
    // variable is overwritten.
    if (IsReversed(fillDirection))
        std::tie(from, to) = std::pair(1 - to, 1 - from);
    return IsVertical(fillDirection) ? Box2{box.At({0, from}), box.At({1, to})}
                                     : Box2{box.At({from, 0}), box.At({to, 1})};
}

void UIProgressBar::ForceUpdate()
{
    const std::optional<Track> track = m_isLoaded ? GetTrack() : std::nullopt;
    if (!track)
        return;
    // A handle travels only over what it leaves free: with size 0.2 and factor 0.5 it covers 0.4
    // to 0.6. Without a handle the bar fills from 0 to the factor.
    const float size = HandleSize().value_or(0), start = Factor() * (1 - size);
    if (m_foreground)
        ShowForeground(*track, HandleSize() ? start : 0, start + size);
    if (thumb) {
        const Vector2 place = Stretch(track->box, start, start + size).At({0.5f, 0.5f});
        thumb->SetPosition(track->space->TransformPoint({place.x, place.y, 0}));
    }
}

void UIProgressBar::ShowForeground(const Track& track, float from, float to)
{
    auto* sprite = dynamic_cast<UISprite*>(m_foreground.Get());
    if (sprite && sprite->Type() == UISpriteType::Filled && !HandleSize())
        return sprite->SetFillAmount(to);
    if (!m_foreground->Transform().Parent())
        return;

    // In whole units, so that the track can be told from the widget again.
    const Box2 shown = Stretch(track.box, from, to);
    const Vector2 full = track.box.Size(), size{std::round(shown.Size().x), std::round(shown.Size().y)};
    // The limit keeps rounding from pushing the widget past the track. The last half of a track of
    // 101 rounds to a start of 51 and a size of 51, so the start is held at 50.
    const Vector2 before{std::min(std::round(shown.min.x - track.box.min.x), full.x - size.x),
                         std::min(std::round(shown.min.y - track.box.min.y), full.y - size.y)};
    m_cut = {before.x, before.y, full.x - size.x - before.x, full.y - size.y - before.y};
    m_foreground->SetRect(track.box.min.x + before.x, track.box.min.y + before.y, size.x, size.y);
    // Read back from the widget, so that a size it adjusted itself isn't taken for a resize by
    // somebody else.
    m_shownSize = m_foreground->LocalBox().Size();
}

void UISlider::Describe(ClassRecord<UISlider>& c)
{
    c.Parent<UIProgressBar>();
    c.Method("OnPress", [](UISlider& self, bool isPressed) { self.OnPress(isPressed, false); });
    c.Method("OnDrag", &UISlider::OnDrag);
}

void UISlider::Start()
{
    UIProgressBar::Start();
    if (ForegroundWidget())
        ListenTo(ForegroundWidget()->Object(), false);
    if (thumb)
        ListenTo(thumb->Object(), true);
}

void UISlider::ListenTo(GameObject& part, bool isThumb)
{
    // Events on the slider's own object already arrive through its OnPress and OnDrag methods; a
    // listener there would handle them twice.
    if (&part == &Object() || !part.Get<Collider>())
        return;
    UIEventListener& listener = UIEventListener::Get(part);
    listener.onPress.Add([self = Handle(this), isThumb](GameObject&, bool isPressed) {
        if (self)
            self->OnPress(isPressed, isThumb);
    });
    listener.onDrag.Add([self = Handle(this)](GameObject&, Vector2) {
        if (self)
            self->OnDrag();
    });
}

std::optional<float> UISlider::EventPlace() const
{
    const std::optional<Track> track = IsEnabled() && !UICamera::IsSideButton() ? GetTrack() : std::nullopt;
    const std::optional<Vector2> point = track ? UICamera::LastEventPositionIn(*track->space) : std::nullopt;
    return point ? std::optional(AlongTrack(*track, *point)) : std::nullopt;
}

void UISlider::OnPress(bool isPressed, bool isOnThumb)
{
    const std::optional<float> place = isPressed ? EventPlace() : std::nullopt;
    if (!place)
        return;
    const float size = HandleSize().value_or(0);
    // With size 0.2 and factor 0.5 the handle's middle is at 0.5. A press at 0.55 holds it 0.05
    // off the middle and leaves the value alone; one at 0.9 is beside it and moves it to factor
    // (0.9 - 0.1) / 0.8 = 1.
    m_grab = *place - (Factor() * (1 - size) + size / 2);
    if (isOnThumb || std::abs(m_grab) <= size / 2)
        return;
    m_grab = 0;   // beside the handle: its middle jumps there
    OnDrag();
}

void UISlider::OnDrag()
{
    const float size = HandleSize().value_or(0);
    // A handle as long as the track has nowhere to go, and would make the divisor 0. A place
    // beyond the ends needs no check, as the value is clamped.
    if (const std::optional<float> place = EventPlace(); place && size < 1)
        SetFactor((*place - m_grab - size / 2) / (1 - size));
}

void UIScrollBar::Describe(ClassRecord<UIScrollBar>& c)
{
    c.Parent<UISlider>();
    c.Property("barSize", &UIScrollBar::BarSize, &UIScrollBar::SetBarSize);
}

void UIScrollBar::SetBarSize(float size)
{
    if (IsFinite(size) && std::exchange(m_barSize, Clamp01(size)) != Clamp01(size))
        ForceUpdate();
}

}   // namespace engine
