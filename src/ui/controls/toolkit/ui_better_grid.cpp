/*
 * Places rows edge to edge along the axis of the scroll view on the nearest panel above, and can
 * switch off those outside the panel's clip region. Reposition looks up the panel, walks the list
 * from the origin, takes the cull margins from the row sizes and ends in Cull, which also runs
 * whenever the panel's clip region moves. AddChild and InsertChild set the position of one row
 * from its neighbour, so that a whole batch needs only one layout at its end. Objects are held by
 * handles and tested again after calls that may run other code.
 */
#include "ui/controls/toolkit/ui_better_grid.h"

#include "engine/core/frame.h"
#include "engine/core/log.h"
#include "engine/toolkit/events/ui_camera.h"

namespace ui {

void UIBetterGrid::Describe(ClassRecord<UIBetterGrid>& c)
{
    c.Field("cullContent", &UIBetterGrid::cullContent);
    c.Method("AddChild", &UIBetterGrid::AddChild);
    c.Method("InsertChild", &UIBetterGrid::InsertChild);
    c.Method("AddChildList", &UIBetterGrid::AddChildList);
    c.Method("Remove", &UIBetterGrid::Remove);
    c.Method("RemoveAt", &UIBetterGrid::RemoveAt);
    c.Method("RemoveAll", &UIBetterGrid::RemoveAll);
    c.Method("GetChild", &UIBetterGrid::GetChild);
    c.Method("GetChildListCount", &UIBetterGrid::GetChildListCount);
    c.Method("GetIndex", &UIBetterGrid::GetIndex);
    c.Method("GetChildList", &UIBetterGrid::GetChildList);
    c.Method("DragToMakeVisible", &UIBetterGrid::DragToMakeVisible);
    c.Method("Reposition", &UIBetterGrid::Reposition);
    c.Method("AutoScrollDown", &UIBetterGrid::AutoScrollDown);
}

void UIBetterGrid::Created()
{
    // Cull hands rows to UpdateItem while m_firstTime is set, so the flag is cleared only after
    // this layout.
    Reposition();
    if (m_scroll)
        m_scroll->restrictWithinPanel = true;
    m_firstTime = false;
}

void UIBetterGrid::Destroyed()
{
    m_children.clear();
    if (m_panel)
        m_panel->onClipMove.Remove(m_listening);
}

bool UIBetterGrid::FindScrollView()
{
    UIPanel* panel = UIPanel::Above(&Object());
    // The listener moves only when the panel is another one, so repeated calls never leave two on
    // the same panel.
    if (panel != m_panel.Get()) {
        if (m_panel)
            m_panel->onClipMove.Remove(m_listening);
        m_panel = panel;
        if (panel) {
            // The callback holds a handle, not a bare pointer, so an event that comes after the
            // grid is gone does nothing.
            m_listening = panel->onClipMove.Add([self = Handle(this)](UIPanel& moved) {
                if (self)
                    self->OnMove(moved);
            });
        }
    }
    m_scroll = panel ? panel->Object().Get<UIScrollView>() : nullptr;
    m_horizontal = m_scroll && m_scroll->movement == UIMovement::Horizontal;
    return m_scroll && (m_horizontal || m_scroll->movement == UIMovement::Vertical);
}

Vector3 UIBetterGrid::StepOver(const engine::Transform* row) const
{
    UIWidget* widget = row ? row->Object().Get<UIWidget>() : nullptr;
    if (!widget)
        return {};
    // Vertical rows run downwards, as y points up: a row 40 high steps by (0, -40, 0).
    return m_horizontal ? Vector3{float(widget->Width()), 0, 0} : Vector3{0, -float(widget->Height()), 0};
}

void UIBetterGrid::CheckRow(const engine::Transform* row) const
{
    // The grid itself, or an object above it, would close a loop in the hierarchy once it became a
    // child here. Callers check before they touch the list, so a refused row changes nothing.
    if (!row || !row->Object().Get<UIWidget>() || row == &Transform() || Transform().IsChildOf(*row))
        throw std::invalid_argument("UIBetterGrid: a row with a widget expected, found " + ToText(row));
}

void UIBetterGrid::AddChild(engine::Transform& child, bool fresh)
{
    CheckRow(&child);
    FindScrollView();
    // A row that is already listed moves to the end instead of being listed twice. It must go
    // before the last row is looked up, or it could be placed behind itself.
    std::erase(m_children, Handle(&child));
    const engine::Transform* last = GetChild(GetChildListCount() - 1);
    // With the last row at y -80 and 40 high, the new one goes to -120. In an empty list the index
    // is -1, the lookup gives null, and the row starts at the origin.
    const Vector3 place = last ? last->LocalPosition() + StepOver(last) : Vector3();
    const Handle<engine::Transform> row = m_children.emplace_back(&child);
    child.SetParent(&Transform(), false);
    if (row)
        row->SetLocalPosition(place);
    if (fresh && !IsDestroyed())
        Reposition();
}

void UIBetterGrid::InsertChild(engine::Transform& child, int pos)
{
    CheckRow(&child);
    // The comparison counts as 1 for a row that is already listed, since it is taken out first:
    // with 5 rows, a new one may go to 0 to 5, a listed one to 0 to 4.
    if (pos < 0 || pos > GetChildListCount() - (GetIndex(&child) >= 0))
        throw std::out_of_range("UIBetterGrid.InsertChild: 0 to " + ToText(GetChildListCount()) + " expected, found " +
                                ToText(pos));
    FindScrollView();
    std::erase(m_children, Handle(&child));
    // One step of its own size before the first row: with that at y 0, a row 40 high goes to 40.
    // The first row is looked up before the new one enters the list.
    const Vector3 place = GetChild(0) ? GetChild(0)->LocalPosition() - StepOver(&child) : Vector3();
    const Handle<engine::Transform> row = *m_children.emplace(m_children.begin() + pos, &child);
    child.SetParent(&Transform(), false);
    if (row)
        row->SetLocalPosition(place);
}

void UIBetterGrid::AddChildList(const std::vector<Handle<engine::Transform>>& childs)
{
    // All are checked before the first is added, so one bad entry leaves the grid as it was.
    for (const Handle<engine::Transform>& child : childs)
        CheckRow(child.Get());
    Log::Message("AddChildList begTime:" + ToText(float(Time::SinceStartup())));
    for (const Handle<engine::Transform>& child : childs) {
        // Adding one row may destroy a later one or the grid itself, hence the test in each round.
        if (child && !IsDestroyed())
            AddChild(*child, false);
    }
    if (!IsDestroyed())
        Reposition();
    Log::Message("AddChildList endTime:" + ToText(float(Time::SinceStartup())));
}

void UIBetterGrid::RemoveAt(int index)
{
    // An unknown index, such as the -1 that Remove passes for a row that is not listed, ends here
    // without a change.
    if (engine::Transform* row = GetChild(index)) {
        // It leaves the list before it is destroyed, so the layout closes the gap whenever the
        // object really goes.
        m_children.erase(m_children.begin() + index);
        Destroy(&row->Object());
        Reposition();
    }
}

void UIBetterGrid::RemoveAll()
{
    // The list is emptied first: code that runs during the destruction finds no rows, and the loop
    // walks a list that nobody else can change.
    for (const Handle<engine::Transform>& row : std::exchange(m_children, {}))
        Destroy(row ? &row->Object() : nullptr);
    Reposition();
}

engine::Transform* UIBetterGrid::GetChild(int index) const
{
    return index >= 0 && index < GetChildListCount() ? m_children[index].Get() : nullptr;
}

int UIBetterGrid::GetIndex(engine::Transform* trans) const
{
    // Null needs its own test below, because the handle of a destroyed row also equals null and
    // would be found.
    const auto found = std::ranges::find(m_children, Handle(trans));
    return trans && found != m_children.end() ? static_cast<int>(found - m_children.begin()) : -1;
}

void UIBetterGrid::Reposition()
{
    // Without this the loop below would use handles of destroyed rows.
    std::erase(m_children, nullptr);
    if (!FindScrollView())
        return;
    Vector3 place;
    // The lower margin is at most 20: rows of 30 and 50 give 20 and 50, rows of 12 and 50 give 12
    // and 50.
    float smallest = 20, largest = 0;
    for (const Handle<engine::Transform>& row : m_children) {
        row->SetLocalPosition(place);
        const Vector3 step = StepOver(row.Get());
        place += step;
        smallest = std::min(smallest, step.Length());
        largest = std::max(largest, step.Length());
    }
    if (cullContent) {
        m_smallestRow = smallest;
        m_largestRow = largest;
    }
    Cull();
}

void UIBetterGrid::OnMove(UIPanel&)
{
    Cull();
}

void UIBetterGrid::Cull()
{
    if (!m_panel || !cullContent)
        return;
    if (m_scroll)
        m_scroll->culledRows = &Transform();
    auto along = [&](const Vector3& point) { return m_horizontal ? point.x : point.y; };
    const Corners corners = m_panel->WorldCorners();
    // Both ends of the clip region are brought into the grid's own space, where the rows' local
    // positions can be compared with them.
    const float low = along(Transform().InverseTransformPoint(corners[0]));
    const float high = along(Transform().InverseTransformPoint(corners[2]));
    // Switching a row or updating it may run code that changes the list or destroys the grid, so
    // both are tested in every round.
    for (int index = 0; !IsDestroyed() && index < GetChildListCount(); ++index) {
        const Handle<engine::Transform> row = m_children[index];
        if (row && m_firstTime)
            UpdateItem(*row, index);
        // A pressed row keeps its state, so a drag that began on it is not cut off when it leaves
        // the view.
        if (!row || UICamera::IsPressed(row->Object()))
            continue;
        const float place = along(row->LocalPosition());
        // The lower margin is small: by its pivot, a row may reach into view from beyond it.
        auto reachesIn = [&] {
            UIWidget* widget = row->Object().Get<UIWidget>();
            return widget && place + (m_horizontal ? widget->LocalBox().max.x : widget->LocalBox().max.y) > low;
        };
        // With a view from -400 to 0 and margins of 20 and 40, a row at -410 is on, and one at
        // -430 only if its box reaches more than 30 above its position. A row at 40 is off.
        row->Object().SetActive(place < high + m_largestRow && (place > low - m_smallestRow || reachesIn()));
    }
}

void UIBetterGrid::DragToMakeVisible(int index, float strength)
{
    if (m_scroll && GetChild(index))
        m_scroll->DragToMakeVisible(*GetChild(index), strength);
}

void UIBetterGrid::AutoScrollDown()
{
    // The job is started only while the object is active; otherwise the request is dropped.
    if (m_scroll && Object().IsActive())
        StartJob(UIScrollView::ResetAtFrameEnds(&Object(), UIPivot::BottomLeft));
}

}   // namespace ui
