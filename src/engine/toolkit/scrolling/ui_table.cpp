/*
 * Places items in rows and columns by the measured bounds of their widgets, and runs layouts on
 * request. A request sets m_isDue and switches the component on; Late switches it off again and
 * calls Reposition, which collects the active children and hands them to Arrange. Arrange goes
 * over the items twice, since a cell can't be placed before its whole row and column are measured.
 */
#include "engine/toolkit/scrolling/ui_table.h"

#include "engine/toolkit/scrolling/ui_scroll_view.h"
#include "engine/toolkit/widgets/ui_tools.h"

namespace engine {

void UILayout::Describe(ClassRecord<UILayout>& c)
{
    c.Method("Reposition", &UILayout::Reposition);
    c.Method("set_repositionNow", &UILayout::SetRepositionNow);
}

UILayout* UILayout::Above(const GameObject& object)
{
    return static_cast<UILayout*>(object.GetInParents(ClassOf<UILayout>(), true));
}

void UILayout::SetRepositionNow(bool now)
{
    if (now) {
        m_isDue = true;
        SetEnabled(true);
    }
}

void UILayout::Start()
{
    m_hasStarted = m_isDue = true;
    Late(0);
}

void UILayout::Late(float)
{
    // Off first: a callback may ask for the next layout.
    SetEnabled(false);
    // Cleared before the call, so that a request made during the layout stands for the next Late.
    if (std::exchange(m_isDue, false))
        Reposition();
}

void UITableLayout::Describe(ClassRecord<UITableLayout>& c)
{
    c.Parent<UILayout>();
    c.Field("columns", &UITableLayout::columns);
    c.Field("direction", &UITableLayout::direction);
    c.Field("padding", &UITableLayout::padding);
    c.Field("keepWithinPanel", &UITableLayout::keepWithinPanel);
    c.Field("onReposition", &UITableLayout::onReposition);
}

void UITableLayout::Arrange(std::span<const Handle<GameObject>> items)
{
    // At least 1, because the divisions below need it even without items. With 3 columns, 7 items
    // get 7 / 3 + 1 = 3 rows.
    const std::size_t perRow = columns > 0 ? std::size_t(columns) : std::max<std::size_t>(items.size(), 1);
    std::vector<Bounds> cells(items.size()), columnBounds(std::min(perRow, items.size())),
        rowBounds(items.size() / perRow + 1);
    for (std::size_t i = 0; i < items.size(); ++i) {
        // An empty handle still takes up its slot in the table.
        if (!items[i])
            continue;
        const engine::Transform& item = items[i]->Transform();
        const Bounds own = UITools::CalculateRelativeWidgetBounds(&item, item, CountedWidgets::ActiveSelf);
        // Brings the bounds to the parent's scale; the item's rotation isn't counted.
        cells[i] = Bounds::FromMinMax(Scale(own.Min(), item.LocalScale()), Scale(own.Max(), item.LocalScale()));
        columnBounds[i % perRow].Grow(cells[i]);
        rowBounds[i / perRow].Grow(cells[i]);
    }

    Vector2 offset;
    for (std::size_t i = 0; i < items.size(); ++i) {
        const Bounds &cell = cells[i], &column = columnBounds[i % perRow], &row = rowBounds[i / perRow];
        // In a first row 40 high, a cell 20 high with padding 5 starts at 0 + 5 + 10 = 15.
        const float fromEdge = offset.y + padding.y + (row.Size().y - cell.Size().y) / 2;
        const Vector2 place{offset.x - column.Min().x + padding.x,
                            direction == UITableDirection::Up ? fromEdge - cell.Min().y : -fromEdge - cell.Max().y};
        if (items[i] && IsFinite(place))
            items[i]->Transform().SetLocalPosition({place.x, place.y, items[i]->Transform().LocalPosition().z});
        offset.x += column.Size().x + 2 * padding.x;
        if ((i + 1) % perRow == 0)
            offset = {0, offset.y + row.Size().y + 2 * padding.y};
    }

    if (UIPanel* panel = keepWithinPanel ? UIPanel::Above(&Object()) : nullptr) {
        panel->ConstrainTargetToBounds(Transform());
        // The view keeps its content's bounds, which the new places have changed, so it must
        // measure again.
        if (auto* view = panel->Object().Get<UIScrollView>())
            view->UpdateScrollbars(true);
    }
    if (!IsDestroyed())
        onReposition.Execute();
}

void UITable::Reposition()
{
    // A direct call settles a pending request too.
    m_isDue = false;
    std::vector<Handle<GameObject>> items;
    for (engine::Transform* child : Transform().Children()) {
        if (child->Object().IsActiveSelf())
            items.emplace_back(&child->Object());
    }
    Arrange(items);
}

}   // namespace engine
