#pragma once

#include "engine/canvas/controls/scroll_view.h"
#include "engine/canvas/layout/layout_groups.h"

namespace ui {

using namespace engine;

/// On every cell of a UITableView.
class UITableViewCell : public Component
{
public:
    static void Describe(ClassRecord<UITableViewCell>&) {}

    int index = 0;   // free for the cell source
    Handle<RectTransform> cacheTransform;

protected:
    void Created() override { cacheTransform = &Object().GetOrAdd<RectTransform>(); }
};

/// Indices of cells, both ends included.
struct VisibleRange
{
    int from = 0;
    int to = -1;

    bool IsEmpty() const { return to < from; }
    bool Contains(int index) const { return index >= from && index <= to; }
    bool operator==(const VisibleRange&) const = default;
};

enum class CellAlign
{
    LeftOrTop,
    Center
};

/// A long list or grid of equal cells in a ScrollView, of which only the visible ones exist.
///
/// It takes its measures from the GridLayoutGroup of the content, switches that off, and places the cells itself. Cells
/// that leave the view are parked, never destroyed; the cell source takes them back with GetReUseCell. What is shown
/// changes in the Late step.
class UITableView final : public Component
{
public:
    static void Describe(ClassRecord<UITableView>& c);

    Handle<ScrollView> scroll;   // none: that of its own object

    /// Once. Throws without a scroll view, or a grid layout on its content.
    void Init();
    /// Optional; its result replaces the count at every rebuild.
    void SetTotalCellCallback(std::function<int()> callback) { totalCellCallback = std::move(callback); }
    /// The cell source: called whenever an index comes into view. Null leaves a gap.
    void SetCellByIndexCallback(std::function<UITableViewCell*(int)> callback);
    /// Units that must be scrolled before the cells follow; counts from the next rebuild.
    void SetScrollMinDis(float minDis) { scrollMinDis = minDis; }

    /// Rebuilds in the Late step.
    void Reload(int totalCount, bool stayThere);
    /// Rebuilds now.
    void Reload();
    /// Forgets all cells, and leaves them where they are.
    void Clear();

    /// Takes the cell that has been parked longest; null when there is none.
    UITableViewCell* GetReUseCell();
    /// Null when none is shown there.
    UITableViewCell* GetCellWithIndex(int index) const;

    void SetToTop();
    void SetToBot();
    /// Rebuilds, and brings the cell to the start of the view. Throws for an index that the table doesn't have.
    void GoTo(int index);

private:
    void Late(float dt) override;
    void Destroyed() override;

    Axis ScrollAxis() const { return isHorizontal ? Axis::Horizontal : Axis::Vertical; }
    bool HasParts() const { return !IsDestroyed() && scroll && contentRT && viewRT; }
    /// Init, and throws when a part has been destroyed since.
    void RequireParts();
    int CountCells() const;

    void InitTableData(int count);
    void SizeContent();
    /// The upper left corner, in the content.
    Vector2 CellPosition(int index) const;
    // Along the scroll axis, growing with the index.
    float CellStart(int index) const;
    float CellEnd(int index) const { return CellStart(index) + Along(cellSize, ScrollAxis()); }

    void JumpTo(Vector2 contentPosition, bool increases);
    void OnScrolling(Vector2 position);
    /// Takes the view's edges and `lastDirtyRate` from where the content is.
    void FindView();
    VisibleRange FindVisibleRange() const;
    void Apply(VisibleRange range);
    void Show(int index, UITableViewCell& cell);
    void Park(int index);

    bool isHorizontal = false;
    Vector3 scaleFactor = Vector3::One();
    RectOffset padding;
    Vector2 cellSize;
    Vector2 spacing;
    int numPerRowOrCol = 1;
    Handle<RectTransform> contentRT;
    Handle<RectTransform> viewRT;
    CellAlign cellAlign = CellAlign::LeftOrTop;
    int cellTotal = 0;
    VisibleRange curVisibleRange;
    float cellAlignOffset = 0;
    float lastDirtyRate = 1;
    bool isInited = false;
    bool isDirty = false;
    bool isNeedReload = false;
    bool isOverflow = false;
    bool isIncreased = true;
    float scrollMinDis = 20;
    float scrollMinRate = 0;
    float viewStartPos = 0;   // as CellStart
    float viewEndPos = 0;
    std::vector<Handle<UITableViewCell>> reUseCells;
    std::vector<Handle<UITableViewCell>> inUseCells;   // by index
    std::function<int()> totalCellCallback;
    std::shared_ptr<std::function<UITableViewCell*(int)>> cellByIndexCallback;   // shared: it may replace itself

    EventRef<Vector2> m_scrolled;
    EventBase::Token m_listener = 0;
    unsigned m_resets = 0;   // tells Apply that the cell source has rebuilt or cleared the table
};

}   // namespace ui
