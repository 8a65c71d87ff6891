/*
 * Keeps as many copies of a template as itemCount asks for among the children of a table, and lays
 * them out. The children that were there first, the template included, stay hidden at the front;
 * m_resizeHiddenItems counts them and so marks where the copies begin. Reposition has
 * ResizeInternal add or remove copies and fill m_children, then passes these to Arrange; calls
 * that come during a resize are put off.
 */
#include "ui/controls/toolkit/ui_list.h"

#include "engine/core/meanwhile.h"
#include "engine/toolkit/scrolling/ui_scroll_view.h"
#include "ui/controls/toolkit/copy_count.h"

namespace ui {

namespace {

void SuffixDescendants(GameObject& object, const std::string& suffix)
{
    // Every level gets the suffix: "icon" anywhere inside the third copy becomes "icon_3".
    for (Transform* child : object.Transform().Children()) {
        child->Object().SetName(child->Object().Name() + suffix);
        SuffixDescendants(child->Object(), suffix);
    }
}

std::vector<Handle<GameObject>> ChildrenFrom(const Transform& parent, int first)
{
    // Handles, because callers switch and destroy objects while they walk the result, which may
    // take others with it.
    std::vector<Handle<GameObject>> children;
    for (int i = first; i < parent.ChildCount(); ++i)
        children.emplace_back(&parent.Child(i)->Object());
    return children;
}

}   // namespace

void UIList::Describe(ClassRecord<UIList>& c)
{
    c.Parent<UITableLayout>();
    c.Field("template", &UIList::itemTemplate);
    c.Field("itemCount", &UIList::itemCount);
    c.Field("renameControl", &UIList::renameControl);
    c.Property("children", &UIList::children);
    c.Method("Resize", &UIList::Resize);
    c.Method("DragToMakeVisible", &UIList::DragToMakeVisible);
}

void UIList::Resize()
{
    // An active list that has not started makes its copies at once, so callers can use them; only
    // the layout waits.
    if (!m_hasStarted && Object().IsActive() && !m_isResizing)
        ResizeInternal();
    if (!IsDestroyed())
        Reposition();
}

void UIList::Reposition()
{
    // Later: before the start, which a disabled copy would never reach, or from a script that an item has called.
    if (m_isResizing || (!m_hasStarted && Object().IsActive()))
        return SetRepositionNow(true);
    m_hasStarted = true;
    m_isDue = false;
    ResizeInternal();
    if (!IsDestroyed() && !m_children.empty())
        Object().SetActive(true);
    // Arrange gets its own copy of the list, so a change to m_children meanwhile does not disturb
    // it.
    if (!IsDestroyed())
        Arrange(std::vector(m_children));
}

void UIList::HideChildren()
{
    m_resizeHiddenItems = Transform().ChildCount();
    for (const Handle<GameObject>& child : ChildrenFrom(Transform(), 0)) {
        // The template keeps its name, since AddCopy may build the copies' names from it.
        if (child && child != itemTemplate)
            child->SetName("_hidden");
        if (child)
            child->SetActive(false);
    }
}

void UIList::AddCopy(int number)
{
    const std::string suffix = '_' + std::to_string(number);
    GameObject& copy = Instantiate(*itemTemplate, &Object());
    copy.SetName((renameControl ? itemTemplate->Name() : "item") + suffix);
    if (renameControl)
        SuffixDescendants(copy, suffix);
}

void UIList::ResizeInternal()
{
    CheckCopyCount("UIList.itemCount", itemCount);
    // Copying the list itself, or an object above it, would put a list inside the list with each
    // copy.
    if (itemTemplate && (itemTemplate.Get() == &Object() || Transform().IsChildOf(itemTemplate->Transform())))
        throw std::invalid_argument("UIList.template: a child of the list expected, found the list or what holds it");
    const Meanwhile resizing(m_isResizing, true);
    m_children.clear();
    if (m_resizeHiddenItems < 0)
        HideChildren();
    if (itemTemplate)
        itemTemplate->SetActive(false);
    if (!itemTemplate || IsDestroyed())
        return;

    const int count = std::max(itemCount, 0);
    // Hidden children may have been removed since; without the limit the number of copies below
    // could become negative.
    m_resizeHiddenItems = std::min(m_resizeHiddenItems, Transform().ChildCount());
    // With 1 hidden child, 3 copies and a count of 5, this adds numbers 4 and 5. Names count from
    // 1, indices from 0.
    for (int made = Transform().ChildCount() - m_resizeHiddenItems; made < count; ++made)
        AddCopy(made + 1);

    std::vector<Handle<GameObject>> copies = ChildrenFrom(Transform(), m_resizeHiddenItems);
    m_children.assign(copies.begin(), copies.begin() + count);
    for (int i = 0; i < std::ssize(copies); ++i) {
        if (copies[i])
            copies[i]->SetActive(i < count);
        if (copies[i] && i >= count) {
            // Surplus copies are detached first, so the next count of children leaves them out
            // even if they are destroyed later.
            copies[i]->Transform().SetParent(nullptr);
            Destroy(copies[i].Get());
        }
    }
}

void UIList::DragToMakeVisible(int itemIndex, float strength)
{
    const UIPanel* panel = UIPanel::Above(&Object());
    auto* view = panel ? panel->Object().Get<UIScrollView>() : nullptr;
    if (view && itemIndex >= 0 && itemIndex < std::ssize(m_children) && m_children[itemIndex])
        view->DragToMakeVisible(m_children[itemIndex]->Transform(), strength);
}

}   // namespace ui
