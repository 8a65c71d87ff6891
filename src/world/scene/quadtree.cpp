/*
 * Divides a map's ground into a grid and tracks which cells are wanted around a moving focus.
 * Receive files entries under the leaf of their centre; Update queues near leaves and drops far
 * held ones when the focus changes cell, and promotes the queue at its own interval. The three
 * lists hold plain pointers into m_leaves, which stay valid while that map grows, so a leaf may be
 * erased only when no list needs it any more.
 */
#include "world/scene/quadtree.h"

#include <algorithm>
#include <cmath>

namespace world {

void SceneQtreeeUserData::Describe(ClassRecord<SceneQtreeeUserData>& c)
{
    c.Field("gridIndex", &SceneQtreeeUserData::gridIndex);
    c.Field("Type", &SceneQtreeeUserData::Type);
    c.Field("bounds", &SceneQtreeeUserData::bounds);
    c.Method("GetCenter", &SceneQtreeeUserData::GetCenter);
    c.Method("GetExtends", &SceneQtreeeUserData::GetExtends);
    c.Method("SwapIn", &SceneQtreeeUserData::SwapIn);
    c.Method("SwapOut", &SceneQtreeeUserData::SwapOut);
}

// The range is checked before the cast, since truncation would turn -0.5 into cell 0. An axis
// without length and a NaN position give -1 as well.
int Quadtree::Axis::CellAt(float position) const
{
    const double cell = cellSize > 0 ? (position - min) / cellSize : -1;
    return cell >= 0 && cell < cells ? static_cast<int>(cell) : -1;
}

bool Quadtree::Axis::Overlaps(int cell, float center, float extent) const
{
    const double edge = min + cell * cellSize;
    return center + extent > edge && edge + cellSize > center - extent;
}

// A cell k steps away begins k - 0.5 cells from the centre, hence the added half. With cells of
// 31.25 units, 150 gives floor(5.3) = 5 and 160 gives floor(5.62) = 5. A result of -1, from a
// negative size, selects no cell, not even the one in the middle.
int Quadtree::Axis::Reach(float halfSize) const
{
    const double reach = std::floor(halfSize / cellSize + 0.5);
    return reach < cells ? static_cast<int>(std::max(reach, -1.0)) : cells;
}

Quadtree::Quadtree(const Rect& bound) : m_bound(bound)
{
    // Negated so that NaN, which fails both comparisons, throws too.
    if (!(std::abs(bound.width) <= LargestSide && std::abs(bound.height) <= LargestSide)) {
        throw std::invalid_argument("a map's extent of at most 100000 units expected, found " + ToText(bound.width) +
                                    " x " + ToText(bound.height));
    }
    // Both axes get the same number of cells, set by the shorter side: 1000 x 2000 with a
    // threshold of 32 gives 32 cells each way, of 31.25 x 62.5 units.
    int cells = 2;
    while (std::min(bound.width, bound.height) / static_cast<float>(cells) >= SceneQtreeConfig::CellSizeThreshold)
        cells *= 2;
    m_x = {bound.x, double(bound.width) / cells, cells};
    m_y = {bound.y, double(bound.height) / cells, cells};
}

std::optional<Quadtree::Cell> Quadtree::CellAt(Vector2 point) const
{
    const Cell cell{m_x.CellAt(point.x), m_y.CellAt(point.y)};
    return cell.column >= 0 && cell.row >= 0 ? std::optional(cell) : std::nullopt;
}

bool Quadtree::Overlaps(Cell cell, const Bounds& bounds) const
{
    return m_x.Overlaps(cell.column, bounds.center.x, bounds.extents.x) &&
           m_y.Overlaps(cell.row, bounds.center.z, bounds.extents.z);
}

Quadtree::Leaf& Quadtree::LeafAt(Cell cell)
{
    Leaf& leaf = m_leaves[KeyOf(cell)];
    leaf.column = cell.column;
    leaf.row = cell.row;
    return leaf;
}

void Quadtree::Receive(UserData userData)
{
    const Bounds bounds = userData->bounds;
    const std::optional<Cell> cell = CellAt({bounds.center.x, bounds.center.z});
    // An entry of no width whose centre lies on the cell's lower edge only touches the cell, so no
    // leaf owns it. It still goes into m_filed.
    if (cell && Overlaps(*cell, bounds))
        LeafAt(*cell).OwnedObjects.push_back(userData);
    m_filed.push_back({std::move(userData), bounds});
}

void Quadtree::Update(Vector2 focus, float now)
{
    if (now - _lastSwapTriggeredTime > SceneQtreeConfig::SwapTriggerInterval) {
        _focusPoint = {focus.x, focus.y, 0};
        const std::optional<Cell> before = std::exchange(_focusLeaf, CellAt(focus));
        // Outside the map there is no focus leaf and the sets stay as they are. Coming back counts
        // as a change, even into the same cell.
        if (_focusLeaf && _focusLeaf != before) {
            SwapIn(*_focusLeaf);
            SwapOut(*_focusLeaf);
        }
        _lastSwapTriggeredTime = now;
    }
    if (now - _lastSwapProcessedTime > SceneQtreeConfig::SwapProcessInterval) {
        for (Leaf* leaf : _swapInQueue) {
            if (!std::exchange(leaf->isHeld, true))
                _holdingLeaves.push_back(leaf);
        }
        _lastSwapProcessedTime = now;
    }
}

void Quadtree::SwapIn(Cell focus)
{
    const int columns = m_x.Reach(SceneQtreeConfig::CellSwapInDist), rows = m_y.Reach(SceneQtreeConfig::CellSwapInDist);
    const int lastColumn = std::min(focus.column + columns, m_x.cells - 1);
    const int lastRow = std::min(focus.row + rows, m_y.cells - 1);
    for (int row = std::max(focus.row - rows, 0); row <= lastRow; ++row) {
        for (int column = std::max(focus.column - columns, 0); column <= lastColumn; ++column) {
            Leaf& leaf = LeafAt({column, row});
            if (!leaf.isHeld && !std::exchange(leaf.isSwappingIn, true))
                _swapInQueue.push_back(&leaf);
        }
    }
}

void Quadtree::SwapOut(Cell focus)
{
    const int columns = m_x.Reach(SceneQtreeConfig::CellSwapOutDist),
              rows = m_y.Reach(SceneQtreeConfig::CellSwapOutDist);
    for (Leaf* leaf : _holdingLeaves) {
        leaf->isHeld = std::abs(leaf->column - focus.column) <= columns && std::abs(leaf->row - focus.row) <= rows;
        if (!leaf->isHeld && !std::exchange(leaf->isSwappingOut, true))
            _swapOutQueue.push_back(leaf);
    }
    std::erase_if(_holdingLeaves, [](const Leaf* leaf) { return !leaf->isHeld; });
}

void Quadtree::ClearAll()
{
    for (Leaf* leaf : _swapInQueue)
        leaf->isSwappingIn = !leaf->isHeld;
    std::erase_if(_swapInQueue, [](const Leaf* leaf) { return !leaf->isSwappingIn; });

    for (Leaf* leaf : _swapOutQueue) {
        leaf->isSwappingOut = false;
        // The leaf's pointer stays in the queue until the clear below, but isn't followed again,
        // because isSwappingOut has kept duplicates out.
        if (leaf->OwnedObjects.empty() && !leaf->isSwappingIn && !leaf->isHeld)
            m_leaves.erase(KeyOf({leaf->column, leaf->row}));
    }
    _swapOutQueue.clear();
}

// The entry is found by its address, so an equal copy is not. Overlapping a held leaf other than
// its owner counts too.
bool Quadtree::IsHoldingUserData(const SceneQtreeeUserData& userData) const
{
    const auto filed = std::ranges::find(m_filed, &userData, [](const Filed& f) { return f.userData.get(); });
    return filed != m_filed.end() && std::ranges::any_of(_holdingLeaves, [&](const Leaf* leaf) {
               return Overlaps({leaf->column, leaf->row}, filed->bounds);
           });
}

}   // namespace world
