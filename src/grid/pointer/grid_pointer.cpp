/*
 * Turns the pointer's position into a territory and a cell, and reports changes as events and
 * highlights. Update first decides whether the pointer counts in this frame, then CheckMousePos
 * casts the ray and moves the two tracks, and TriggerEvents raises the button events for whatever
 * the tracks hold by then. The territory is moved before the cell, because the cell search takes
 * the territory's index. Handlers run in the middle of all this, so the tracks are updated before
 * an event is raised and read again after it.
 */
#include "grid/pointer/grid_pointer.h"

#include "engine/device/device.h"
#include "engine/device/screen.h"
#include "engine/input/input.h"
#include "engine/physics/colliders.h"
#include "engine/physics/physics.h"

namespace grid {

void GridPointer::Update()
{
    const bool isMobile = Device::type == DeviceType::Handheld;
    const std::span<const Touch> touches = Input::Touches();
    // A highlight may still be showing in mode None, and it needs the fade at the end of this
    // method.
    if (m_settings.highlightMode == HIGHLIGHT_MODE::None && !m_surfaces.highlightedObj())
        return;
    if (isMobile && !m_settings.allowHighlightWhileDragging && touches.size() != 1)
        return;
    const bool touchBegan = !touches.empty() && touches[0].phase == TouchPhase::Began;
    if (m_settings.respectOtherUI && !MayInteract(isMobile, touchBegan))
        return;

    // Unless highlighting while dragging is allowed, the tracks stand still while the left button
    // is held or a finger moves on after its first frame.
    if (m_settings.allowHighlightWhileDragging || touchBegan || (!isMobile && !Input::IsHeld(MouseButton::Left)))
        CheckMousePos();
    TriggerEvents();
    m_surfaces.UpdateHighlightFade();
}

bool GridPointer::MayInteract(bool isMobile, bool touchBegan)
{
    // A finger that came down on the interface stays there.
    if (!m_canInteract && isMobile && !touchBegan)
        return false;
    const std::span<const Touch> touches = Input::Touches();
    m_canInteract = !(isMobile && !touches.empty() && Input::IsOverUi(touches[0].fingerId)) && !Input::IsOverUi(-1);
    // Only the highlight goes. The tracks keep their lastOver, and no exit event is raised.
    if (!m_canInteract)
        HideHighlightedRegions();
    return m_canInteract;
}

std::optional<Vector3> GridPointer::GetLocalHitFromMousePos() const
{
    const Vector2 pointer = Input::MousePosition();
    if (!m_settings.cameraMain || !PointInBox({0, 0, float(Screen::Width()), float(Screen::Height())}, pointer))
        return std::nullopt;
    const Ray ray = m_settings.cameraMain->ScreenRay(pointer);
    // A collider's hit lies on the surface itself, so it is preferred. The flat plane serves when
    // no collider qualifies.
    if (mouseIsOver || Device::type == DeviceType::Handheld) {
        if (const std::optional<Vector3> hit = FindColliderHit(ray))
            return hit;
    }
    return GetBaseLocalHitFromMousePos(ray);
}

std::optional<Vector3> GridPointer::GetBaseLocalHitFromMousePos(const Ray& ray) const
{
    const std::optional<Vector3> onPlane = m_ground.terrain() ? m_ground.RaycastPlane(ray) : std::nullopt;
    return onPlane && GridGround::IsInUnitSquare({onPlane->x, onPlane->y}) ? onPlane : std::nullopt;
}

std::optional<Vector3> GridPointer::FindColliderHit(const Ray& ray) const
{
    std::array<RaycastHit, 100> hits;
    const ITerrainWrapper* terrain = m_ground.terrain();
    // At most 100 hits are looked at, and only the filled part of the array is read. A terrain hit
    // no farther away than the minimum distance is passed over, and the next one gets its chance.
    for (const RaycastHit& hit : std::span(hits).first(Physics::RaycastAll(ray.origin, ray.direction, hits))) {
        const GameObject& object = hit.collider->Object();
        if (terrain && terrain->Contains(object) && hit.distance > m_settings.highlightMinimumTerrainDistance)
            return terrain->GetLocalPoint(hit.point);
        if (!terrain && &object == &m_ground.Object())
            return object.Transform().InverseTransformPoint(hit.point);
    }
    return std::nullopt;
}

int GridPointer::TerritoryAt(Vector2 point) const
{
    // The smallest first, so that one inside another is found.
    for (int index : m_territories.sortedTerritories()) {
        const Territory& territory = *m_territories.Get(index);
        if (territory.visible && !territory.cells.empty() && territory.region.Contains(point))
            return index;
    }
    return -1;
}

// Going from 5 to 7 sets lastOver to -1, raises the exit for 5, sets lastOver to 7 and raises the
// enter. If 7 doesn't exist, or the exit handler has changed the cells' generation, the track
// stays at -1. The result is true even then, since 5 was left.
bool GridPointer::MoveTo(Track& track, int index)
{
    if (index == track.lastOver)
        return false;
    const std::uint32_t generation = m_cells.Generation();
    // Reset before the event, so that a handler which clears the track again doesn't raise a
    // second exit for the same index.
    if (const int left = std::exchange(track.lastOver, -1); left >= 0)
        track.exit(m_sender, left);
    const bool isThere = track.type == SurfaceType::Cell ? bool(m_cells.Get(index)) : bool(m_territories.Get(index));
    if (isThere && generation == m_cells.Generation()) {
        track.lastOver = index;
        track.enter(m_sender, index);
    }
    return true;
}

// The tracks keep their lastOver, so a later ClearLastOver raises these exits again.
void GridPointer::NotifyExitingEntities()
{
    for (const Track* track : {&m_territory, &m_cell}) {
        if (track->lastOver >= 0)
            track->exit(m_sender, track->lastOver);
    }
}

void GridPointer::ClearLastOver()
{
    MoveTo(m_territory, -1);
    MoveTo(m_cell, -1);
}

bool GridPointer::CheckMousePos()
{
    if (m_settings.highlightMode == HIGHLIGHT_MODE::None)
        return false;
    const std::optional<Vector3> hit = GetLocalHitFromMousePos();
    if (!hit) {
        ClearLastOver();
        HideHighlightedRegions();
        return false;
    }

    const bool territoryChanged = MoveTo(m_territory, TerritoryAt({hit->x, hit->y}));
    if (m_settings.highlightMode == HIGHLIGHT_MODE::Territories && territoryChanged)
        Highlight(m_territory, m_territory.lastOver, false);

    // Still within the same cell, so the search is spared and neither event nor highlight is
    // repeated.
    if (m_cells.Get(m_cell.lastOver) && m_cells.Mesh().Contains(m_cell.lastOver, {hit->x, hit->y}))
        return true;
    const bool followsCells = m_settings.highlightMode == HIGHLIGHT_MODE::Cells;
    // Outside mode Cells this is null, which makes MoveTo leave the last cell without entering
    // another.
    const Cell* cell = followsCells ? m_territories.GetCellAtPoint(*hit, false, m_territory.lastOver) : nullptr;
    if (MoveTo(m_cell, cell ? cell->index : -1) && m_settings.highlightMode == HIGHLIGHT_MODE::Cells) {
        const bool shows = m_settings.cellHighlightNonVisible || m_cells.CellIsVisible(m_cell.lastOver);
        Highlight(m_cell, shows ? m_cell.lastOver : -1, false);
    }
    return true;
}

bool GridPointer::CheckRay(const Ray& ray)
{
    useEditorRay = true;
    editorRay = ray;
    return CheckMousePos();
}

// The old highlight is hidden first, so it is gone even when the index doesn't exist or a handler
// cancels. Callers pass -1 to do just that.
GameObject* GridPointer::Highlight(Track& track, int index, bool refreshGeometry)
{
    m_surfaces.HideHighlight(track.type);
    if (track.type == SurfaceType::Cell ? !m_cells.Get(index) : !m_territories.Get(index))
        return nullptr;
    bool cancel = false;
    if (m_settings.highlightEffect != HIGHLIGHT_EFFECT::None)
        track.highlight(m_sender, index, cancel);
    return cancel ? nullptr : m_surfaces.Highlight({track.type, index}, refreshGeometry);
}

void GridPointer::HideHighlightedObject(const GameObject* object)
{
    if (object && object == m_surfaces.highlightedObj()) {
        m_surfaces.ForgetHighlight();
        // With this already at -1, ClearLastOver sees no change for the territory and raises only
        // the cell's exit.
        m_territory.lastOver = -1;
        ClearLastOver();
    }
}

void GridPointer::TriggerEvents()
{
    auto changed = [](MouseButton button) { return Input::WentDown(button) || Input::WentUp(button); };
    const int button = changed(MouseButton::Left) ? 0 : 1;
    if (Input::WentDown(MouseButton::Left) || Input::WentDown(MouseButton::Right)) {
        m_territory.lastClicked = m_territory.lastOver;
        m_cell.lastClicked = m_cell.lastOver;
        for (Track* track : {&m_territory, &m_cell}) {
            if (track->lastOver >= 0)
                track->mouseDown(m_sender, track->lastOver, button);
        }
    } else if (Input::WentUp(MouseButton::Left) || Input::WentUp(MouseButton::Right)) {
        // Pressed on cell 5 and released over 7, this raises a mouse-up for 7 but no click. Each
        // step reads lastOver anew, because the click handler may have changed it.
        for (Track* track : {&m_territory, &m_cell}) {
            if (track->lastOver >= 0 && track->lastOver == track->lastClicked)
                track->click(m_sender, track->lastOver, button);
            if (track->lastOver >= 0)
                track->mouseUp(m_sender, track->lastOver, button);
        }
    }
}

}   // namespace grid
