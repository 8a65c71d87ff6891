/*
 * Shows a long list with cells for just the visible indices. Scrolling, jumps and rebuilds move
 * the view's edges and mark the table dirty; the Late step then finds the visible range, parks the
 * cells that left it, and asks the cell source for the new ones, which can reuse those just
 * parked. The count callback and the cell source may rebuild, clear or destroy the table while
 * they run, so the steps after them ask again whether the parts exist and whether `m_resets` has
 * changed.
 */
#include "ui/controls/ui_table_view.h"

namespace ui {

namespace {

/// The first index below `count` for which `holds` does, or `count`. It holds for all that follow, too.
template <class F>
int FirstIndexWhere(int count, F holds)
{
    // All indices below `low` fail, and all from `high` on hold. For 10 indices that hold from 7
    // on, the middles are 5, 8, 7 and 6, and the result is 7.
    int low = 0;
    for (int high = count; low < high;) {
        const int middle = low + (high - low) / 2;
        if (holds(middle))
            high = middle;
        else
            low = middle + 1;
    }
    return low;
}

}   // namespace

void UITableView::Describe(ClassRecord<UITableView>& c)
{
    c.Field("scroll", &UITableView::scroll).Hidden();
    c.Field("scrollMinDis", &UITableView::scrollMinDis).Hidden();
}

void UITableView::Late(float)
{
    // Also false before Init, as the content and the viewport are unset until then.
    if (!HasParts())
        return;
    // Cleared before the call, so a request that the count callback makes meanwhile stays for the
    // next Late step.
    if (std::exchange(isNeedReload, false))
        Reload();
    // Cleared before Apply for the same reason. The parts are asked for again because the count
    // callback may have destroyed them.
    if (!std::exchange(isDirty, false) || !HasParts())
        return;
    FindView();   // the content may have moved on since the request
    if (const VisibleRange range = FindVisibleRange(); !range.IsEmpty())
        Apply(range);
}

void UITableView::Destroyed()
{
    if (m_scrolled)
        m_scrolled->Remove(m_listener);
}

void UITableView::Init()
{
    if (isInited)
        return;
    ScrollView* view = scroll ? scroll.Get() : Object().Get<ScrollView>();
    auto* gridConfig = view && view->content ? view->content->Object().Get<GridLayoutGroup>() : nullptr;
    if (!gridConfig)
        throw std::runtime_error("UITableView: " + Object().Name() +
                                 " needs a ScrollView with a GridLayoutGroup on its content");
    // Set only after the check above, so a call that threw can be repeated once the parts are
    // there.
    isInited = true;
    scroll = view;
    // The event is held itself, so Destroyed removes the listener from the one that it was added
    // to.
    m_scrolled = view->onValueChanged;
    m_listener = m_scrolled->Add([self = Handle(this)](Vector2 position) {
        if (self)
            self->OnScrolling(position);
    });
    isHorizontal = view->horizontal;
    contentRT = view->content;
    viewRT = &view->Viewport();
    scaleFactor = contentRT->Transform().LocalScale();
    padding = gridConfig->padding;
    cellSize = gridConfig->cellSize;
    spacing = gridConfig->spacing;
    // At least 1, because the layout divides by it.
    numPerRowOrCol = std::max(gridConfig->constraintCount, 1);
    cellAlign = gridConfig->childAlignment == TextAnchor::UpperLeft ? CellAlign::LeftOrTop : CellAlign::Center;
    // Switched off after its measures are read; left on, it would place the cells as well.
    gridConfig->SetEnabled(false);
}

void UITableView::RequireParts()
{
    Init();
    if (!HasParts())
        throw std::runtime_error("UITableView: the scroll view of " + Object().Name() + " was destroyed");
}

void UITableView::SetCellByIndexCallback(std::function<UITableViewCell*(int)> callback)
{
    cellByIndexCallback = callback ? std::make_shared<decltype(callback)>(std::move(callback)) : nullptr;
}

void UITableView::Reload(int totalCount, bool stayThere)
{
    RequireParts();
    // The new count is stored at once, but the shown cells stay until the Late step.
    cellTotal = std::max(totalCount, 0);
    isNeedReload = true;
    if (!stayThere)
        SetToTop();
}

void UITableView::Reload()
{
    RequireParts();
    InitTableData(CountCells());
    isDirty = true;
}

void UITableView::Clear()
{
    // An Apply that is calling the cell source sees this number change and stops.
    ++m_resets;
    cellTotal = 0;
    curVisibleRange = {};
    reUseCells.clear();
    inUseCells.clear();
}

int UITableView::CountCells() const
{
    const std::function<int()> count = totalCellCallback;   // it may replace itself
    return count ? std::max(count(), 0) : cellTotal;
}

UITableViewCell* UITableView::GetReUseCell()
{
    // Cells that were destroyed while parked are dropped on the way.
    while (!reUseCells.empty()) {
        const Handle<UITableViewCell> cell = reUseCells.front();
        reUseCells.erase(reUseCells.begin());
        if (cell)
            return cell.Get();
    }
    return nullptr;
}

UITableViewCell* UITableView::GetCellWithIndex(int index) const
{
    return index >= 0 && index < std::ssize(inUseCells) ? inUseCells[static_cast<std::size_t>(index)].Get() : nullptr;
}

void UITableView::SetToTop()
{
    RequireParts();
    Vector2 position = contentRT->AnchoredPosition();
    Along(position, ScrollAxis()) = 0;
    JumpTo(position, false);
}

void UITableView::SetToBot()
{
    RequireParts();
    if (std::exchange(isNeedReload, false))
        Reload();   // the end is that of the new count
    // The count callback may have destroyed the scroll view.
    RequireParts();
    // Growing indices lie to the right or below, so the content moves left or up: 1000 units of
    // content in a view of 300 end at x = -700 or y = 700.
    const Vector2 overflow = contentRT->Size() - viewRT->Size(), position = contentRT->AnchoredPosition();
    JumpTo(isHorizontal ? Vector2{-overflow.x, position.y} : Vector2{position.x, overflow.y}, true);
}

void UITableView::GoTo(int index)
{
    RequireParts();
    // Counted and checked before anything is rebuilt, so a bad index leaves the table as it was.
    const int count = CountCells();
    if (index < 0 || index >= count)
        throw std::out_of_range("UITableView: no cell " + ToText(index) + " among " + ToText(count));
    RequireParts();
    InitTableData(count);
    // Read after the rebuild, which sets the alignment offset that the position uses.
    const Vector2 cell = CellPosition(index), before = contentRT->AnchoredPosition();
    if (isHorizontal)
        JumpTo({-cell.x, 0}, -cell.x < before.x);
    else
        JumpTo({0, -cell.y}, -cell.y > before.y);
}

void UITableView::JumpTo(Vector2 contentPosition, bool increases)
{
    // Otherwise the movement under way would carry the content on from the new place.
    scroll->StopMovement();
    contentRT->SetAnchoredPosition(contentPosition);
    isIncreased = increases;
    FindView();
    isDirty = true;
}

void UITableView::InitTableData(int count)
{
    ++m_resets;
    // Parked before the list is cleared, since Park looks the cells up there.
    for (int index = curVisibleRange.from; index <= curVisibleRange.to; ++index)
        Park(index);
    inUseCells.clear();
    curVisibleRange = {};
    cellTotal = count;
    if (HasParts())
        SizeContent();
}

void UITableView::SizeContent()
{
    const Axis along = ScrollAxis(), across = isHorizontal ? Axis::Vertical : Axis::Horizontal;
    const Vector2 step = cellSize + spacing;
    // Rounded up: 10 cells, 3 to a line, make 9 / 3 + 1 = 4 lines.
    const int lines = cellTotal > 0 ? (cellTotal - 1) / numPerRowOrCol + 1 : 0;
    Vector2 size = viewRT->Size();
    // The spacing after the last line counts too. Four lines of 90 + 10 without padding in a view
    // of 300 overflow by 100. Without overflow the content gets the size of the view.
    const float overflow = float(lines) * Along(step, along) + padding.Total(along) - Along(size, along);
    isOverflow = overflow > 0;
    Along(size, along) += std::max(overflow, 0.f);
    for (Axis axis : BothAxes)
        contentRT->SetSizeWithCurrentAnchors(axis, Along(size, axis));
    // Turns units into a part of the scroll range: 20 units of an overflow of 100 are 0.2.
    scrollMinRate = isOverflow ? scrollMinDis / overflow : 0;

    // Here the last spacing is left out: 3 * 100 - 10 = 290 in a view of 300 is centred with an
    // offset of 5. A wider grid starts at the edge.
    const float extent = float(numPerRowOrCol) * Along(step, across) - Along(spacing, across) + padding.Total(across);
    cellAlignOffset = cellAlign == CellAlign::Center ? std::max((Along(size, across) - extent) / 2, 0.f) : 0;
}

float UITableView::CellStart(int index) const
{
    const Vector2 step = cellSize + spacing;
    return Along(step, ScrollAxis()) * float(index / numPerRowOrCol) + padding.Start(ScrollAxis());
}

Vector2 UITableView::CellPosition(int index) const
{
    const auto place = float(index % numPerRowOrCol);
    if (isHorizontal)
        return {CellStart(index), -(cellAlignOffset + padding.top + (cellSize.y + spacing.y) * place)};
    return {cellAlignOffset + padding.left + (cellSize.x + spacing.x) * place, -CellStart(index)};
}

void UITableView::FindView()
{
    const Vector2 position = contentRT->AnchoredPosition(), size = viewRT->Size(), rate = scroll->NormalizedPosition();
    // Dividing by the content's scale gives the units of CellStart: at 0.5, a position of 100 is
    // 200.
    const float scale = Along(scaleFactor, ScrollAxis());
    // A content that fits is never refreshed by scrolling: it shows what it does at rest.
    viewStartPos = !isOverflow ? 0 : (isHorizontal ? -position.x : position.y) / scale;
    viewEndPos = viewStartPos + Along(size, ScrollAxis()) / scale;
    lastDirtyRate = Along(rate, ScrollAxis());
}

void UITableView::OnScrolling(Vector2 position)
{
    const float rate = Along(position, ScrollAxis());
    // The last rate changes only in FindView, so small movements add up until they reach the
    // minimum.
    if (isDirty || !isOverflow || !HasParts() || std::abs(lastDirtyRate - rate) < scrollMinRate)
        return;
    // The vertical rate falls from 1 at the top to 0 at the bottom, so a falling one means growing
    // indices.
    isIncreased = isHorizontal ? lastDirtyRate < rate : rate <= lastDirtyRate;
    FindView();
    const auto [first, last] = curVisibleRange;
    // It is enough that the outermost shown cell reaches into the view, so the next one is fetched
    // before a gap opens.
    isDirty = curVisibleRange.IsEmpty() || (isIncreased ? last != cellTotal - 1 && CellStart(last) < viewEndPos
                                                        : first != 0 && viewStartPos < CellEnd(first));
}

VisibleRange UITableView::FindVisibleRange() const
{
    constexpr float least = 0.01f;
    // Written as a negation so that not-a-number fails too.
    if (!(cellSize.x >= least && cellSize.y >= least))
        return {};
    // By halving, so that a jump of any length and direction costs the same.
    const float slack = isHorizontal ? 0 : least;
    // With cells of 90, a spacing of 10 and a view from 150 to 450, cell 1 is the first to end
    // after 150 and cell 5 the first to start beyond the view, which gives 1 to 4.
    return {FirstIndexWhere(cellTotal, [&](int index) { return CellEnd(index) > viewStartPos + slack; }),
            FirstIndexWhere(cellTotal, [&](int index) { return !(CellStart(index) < viewEndPos - slack); }) - 1};
}

void UITableView::Apply(VisibleRange range)
{
    // Stored before the source is called, so a rebuild from inside it parks the cells of the new
    // range.
    const VisibleRange before = std::exchange(curVisibleRange, range);
    for (int index = before.from; index <= before.to; ++index) {
        if (!range.Contains(index))
            Park(index);
    }
    const unsigned resets = m_resets;
    for (int index = range.from; index <= range.to && HasParts() && resets == m_resets; ++index) {
        // What stays in view isn't asked for again, not even an index for which the source gave
        // null.
        if (before.Contains(index))
            continue;
        Handle<UITableViewCell> cell;
        if (const auto source = cellByIndexCallback)
            RunLogged([&] { cell = (*source)(index); });
        if (!cell)
            Log::Message("cell by index cell == null" + ToText(index));
        else if (HasParts())
            Show(index, *cell);
        // The cell was shown in a table that has been reset meanwhile; parked, it is free for the
        // next pass.
        if (resets != m_resets)
            Park(index);
    }
}

void UITableView::Show(int index, UITableViewCell& cell)
{
    auto& rect = cell.Object().GetOrAdd<RectTransform>();
    // A reused cell is already below the content with the right anchors and size, and only moves.
    if (cell.Transform().Parent() != &contentRT->Transform()) {
        cell.Transform().SetParent(&contentRT->Transform(), false);
        cell.Transform().SetLocalScale(Vector3::One());
        rect.SetAnchors({0, 1}, {0, 1});
        rect.SetPivot({0, 1});
        rect.SetSizeDelta(cellSize);
    }
    rect.SetAnchoredPosition(CellPosition(index));
    const auto place = static_cast<std::size_t>(index);
    if (place >= inUseCells.size())
        inUseCells.resize(place + 1);
    inUseCells[place] = &cell;
}

void UITableView::Park(int index)
{
    UITableViewCell* cell = GetCellWithIndex(index);
    if (!cell)
        return;
    // Emptied first, so parking an index twice can't list its cell twice.
    inUseCells[static_cast<std::size_t>(index)] = nullptr;
    reUseCells.push_back(cell);
    // The cell stays active and below the content; just its position takes it away.
    cell->Object().GetOrAdd<RectTransform>().SetAnchoredPosition({1000, 1000});
}

}   // namespace ui
