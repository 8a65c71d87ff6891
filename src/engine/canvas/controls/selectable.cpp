/*
 * Turns pointer and selection events into one state, shown as a tint on a graphic. The handlers
 * update two counts and a flag, then call ShowState, which derives the state afresh. The selection
 * itself belongs to the EventSystem: Select only asks for it, and m_isSelected follows through
 * OnSelect and OnDeselect. Enabled objects also stand in one shared list, which FindSelectable
 * searches for the neighbour in the direction of a move.
 */
#include "engine/canvas/controls/selectable.h"

#include "engine/canvas/canvas.h"
#include "engine/canvas/events/event_system.h"

namespace engine {

namespace {

std::vector<Selectable*>& EnabledSelectables()
{
    // Never freed, so that objects disabled while the program exits still find the list.
    static auto& all = *new std::vector<Selectable*>;
    return all;
}

// Objects under a disabled canvas can still be in the list of enabled ones, so the search has to
// look at each canvas above them.
bool IsHiddenByCanvas(const GameObject& object)
{
    for (const GameObject* above = &object; above; above = above->Parent()) {
        if (const auto* canvas = above->Get<Canvas>(); canvas && !canvas->IsEnabled())
            return true;
    }
    return false;
}

}   // namespace

void Selectable::Describe(ClassRecord<Selectable>& c)
{
    c.Parent<CanvasBehaviour>();
    c.Property("interactable", &Selectable::IsInteractable, &Selectable::SetInteractable);
    c.Property("targetGraphic", &Selectable::TargetGraphic, &Selectable::SetTargetGraphic);
    c.Field("transition", &Selectable::transition);
    c.Field("normalColor", &Selectable::normalColor);
    c.Field("highlightedColor", &Selectable::highlightedColor);
    c.Field("pressedColor", &Selectable::pressedColor);
    c.Field("disabledColor", &Selectable::disabledColor);
    c.Field("fadeDuration", &Selectable::fadeDuration);
    c.Property("state", &Selectable::State);
    c.Method("DoStateTransition", &Selectable::DoStateTransition);
    c.Method("Select", &Selectable::Select);
}

void Selectable::Created()
{
    CanvasBehaviour::Created();
    if (!m_target)
        m_target = Object().Get<Graphic>();
}

void Selectable::Enabled()
{
    // Each object knows its index in the list, which lets Disabled remove it without a search.
    m_place = EnabledSelectables().size();
    EnabledSelectables().push_back(this);
    // The object may have been selected while it was disabled, so the flag is read from the
    // EventSystem.
    m_isSelected = EventSystem::Current() && EventSystem::Current()->Selected() == &Object();
    ShowState(true);
}

void Selectable::Disabled()
{
    std::vector<Selectable*>& all = EnabledSelectables();
    // The last entry takes the free place: removing A from A, B, C leaves C, B, with C's place now
    // 0. SIZE_MAX marks an object that is not in the list, so a second call removes nothing.
    if (m_place < all.size()) {
        all.back()->m_place = m_place;
        all[m_place] = all.back();
        all.pop_back();
        m_place = SIZE_MAX;
    }
    // The matching up and exit events may not arrive while it is disabled, and a count left over
    // would keep it pressed or highlighted.
    m_pointersInside = m_pointersDown = 0;
    m_isSelected = false;
    if (m_target && transition == SelectableTransition::ColorTint)
        m_target->CrossFadeColor(Color::White(), 0);
}

void Selectable::SetInteractable(bool interactable)
{
    if (!Assign(m_interactable, interactable))
        return;
    ShowState();
    if (!interactable && m_isSelected && EventSystem::Current())
        EventSystem::Current()->SetSelected(nullptr);
}

void Selectable::SetTargetGraphic(Graphic* graphic)
{
    // The old graphic would otherwise keep the tint of the last state.
    if (m_target && m_target.Get() != graphic && transition == SelectableTransition::ColorTint)
        m_target->CrossFadeColor(Color::White(), 0);
    m_target = graphic;
    ShowState(true);
}

// The order decides: disabled hides everything else, and a press shows only while a pointer is
// inside. Dragged off, a pressed object that is selected becomes highlighted.
SelectionState Selectable::State() const
{
    if (!m_interactable)
        return SelectionState::Disabled;
    if (m_pointersDown > 0 && m_pointersInside > 0)
        return SelectionState::Pressed;
    return m_pointersInside > 0 || m_isSelected ? SelectionState::Highlighted : SelectionState::Normal;
}

void Selectable::ShowState(bool instant)
{
    if (IsActiveAndEnabled())
        DoStateTransition(State(), instant);
}

void Selectable::DoStateTransition(SelectionState state, bool instant)
{
    if (!m_target || transition != SelectableTransition::ColorTint)
        return;
    // Indexed by SelectionState, so the order must be that of the enumeration; the mask keeps the
    // index within the four.
    const Color colors[] = {normalColor, highlightedColor, pressedColor, disabledColor};
    m_target->CrossFadeColor(colors[static_cast<int>(state) & 3], instant ? 0 : fadeDuration);
}

void Selectable::Select()
{
    if (EventSystem* system = EventSystem::Current())
        system->SetSelected(&Object());
}

Vector2 Selectable::ScreenCenter() const
{
    // The middle of the rectangle is used, since the pivot may lie at an edge and would distort
    // the directions.
    const Vector2 center = GetRectTransform().LocalRect().Center();
    Vector3 point = Transform().TransformPoint({center.x, center.y, 0});
    const Canvas* canvas = Canvas::RootAbove(Object());
    if (const Camera* camera = canvas ? canvas->GetCamera() : nullptr)
        point = camera->WorldToScreen(point);
    return {point.x, point.y};
}

Selectable* Selectable::FindSelectable(Vector2 direction) const
{
    const Vector2 from = ScreenCenter();
    Selectable* best = nullptr;
    float bestScore = 0;
    for (Selectable* other : EnabledSelectables()) {
        if (other == this || !other->m_interactable || IsHiddenByCanvas(other->Object()))
            continue;
        if (navigationScope && !other->Transform().IsChildOf(navigationScope->Transform()))
            continue;
        // Greater for what is nearer, and for what lies more exactly that way.
        const Vector2 way = other->ScreenCenter() - from;
        // This is the cosine of the angle divided by the distance. To the right, an object at
        // (100, 0) scores 0.01 and one at (100, 100) scores 0.005.
        const float ahead = Dot(way, direction), score = ahead / way.SquaredLength();
        // Rejects what lies behind or at the same spot, where the score is 0 divided by 0. Of
        // equal scores the first in the list wins.
        if (ahead > 0.5f && score > bestScore) {
            bestScore = score;
            best = other;
        }
    }
    return best;
}

void Selectable::OnPointerDown(PointerEventData& data)
{
    if (data.button != MouseButton::Left)
        return;
    // Counted even if the object can't be used, so that the later release has its counterpart.
    ++m_pointersDown;
    ShowState();
    if (IsUsable())
        Select();
}

void Selectable::OnPointerUp(PointerEventData& data)
{
    if (data.button != MouseButton::Left)
        return;
    // A release can follow after Disabled has set the count to 0, which must not become negative.
    m_pointersDown = std::max(m_pointersDown - 1, 0);
    ShowState();
}

void Selectable::OnPointerEnter(PointerEventData&)
{
    ++m_pointersInside;
    ShowState();
}

void Selectable::OnPointerExit(PointerEventData&)
{
    m_pointersInside = std::max(m_pointersInside - 1, 0);
    ShowState();
}

void Selectable::OnSelect(BaseEventData&)
{
    m_isSelected = true;
    ShowState();
}

void Selectable::OnDeselect(BaseEventData&)
{
    m_isSelected = false;
    ShowState();
}

void Selectable::OnMove(AxisEventData& data)
{
    // Indexed by the move direction: left, up, right, down. Other values select nothing.
    static constexpr Vector2 directions[] = {{-1, 0}, {0, 1}, {1, 0}, {0, -1}};
    const auto index = static_cast<std::size_t>(data.moveDir);
    if (Selectable* next = index < 4 ? FindSelectable(directions[index]) : nullptr)
        next->Select();
}

}   // namespace engine
