// GridCells: hiding cells by hand and by rules.
#include "engine/core/log.h"
#include "engine/physics/colliders.h"
#include "engine/render/renderer.h"
#include "grid/model/grid_cells.h"

namespace grid {

// Callers set the flags first, so a listener to cellHidden finds the new state. The event is
// raised for showing as well as hiding, and an index of -1 stands for a whole area.
void GridCells::VisibilityChanged(int index)
{
    m_changes.refreshCellMesh = true;
    m_changes.Request(RedrawType::Full);
    m_changes.cellHidden(index);
}

void GridCells::CellSetVisible(int index, bool visible)
{
    // The request is compared with visible() and not with visibleSelf alone; when they already
    // agree, no event is raised and no redraw requested.
    if (Cell* cell = Get(index); cell && cell->visible() != visible) {
        cell->visibleSelf = visible;
        VisibilityChanged(index);
    }
}

// In a regular grid the cells under two opposite corners span a block of rows and columns, so
// cells that the rectangle only partly covers are included. Irregular cells have no such order and
// are chosen by their centres.
bool GridCells::CellSetVisible(Rect rect, bool visible, bool worldSpace)
{
    Vector3 low{rect.x, rect.y, 0}, high{rect.x + rect.width, rect.y + rect.height, 0};
    // The call replaces its argument with the local hit, so from here on both corners are in local
    // space.
    if (worldSpace && !(m_ground.GetLocalHitFromWorldPosition(low) && m_ground.GetLocalHitFromWorldPosition(high)))
        return false;
    // Pulls the corners just inside the unit square, so that a rectangle reaching past the grid
    // still finds cells: x from -0.7 to -0.3 becomes -0.4999 to -0.3. One that lies wholly beyond
    // an edge keeps a corner outside.
    constexpr float edge = 0.4999f;
    low = {std::max(low.x, -edge), std::max(low.y, -edge), 0};
    high = {std::min(high.x, edge), std::min(high.y, edge), 0};
    const Cell *first = CellGetAtPosition(low), *last = CellGetAtPosition(high);
    if (m_mesh.IsIrregular() ? Count() == 0 : !first || !last)
        return false;

    // Takes its limits in either order, since the first corner's cell may have the higher row or
    // column. Columns 5 and 3 admit 3 to 5.
    auto isBetween = [](auto value, auto a, auto b) { return value >= std::min(a, b) && value <= std::max(a, b); };
    for (Cell& cell : All()) {
        if (m_mesh.IsIrregular()
                ? PointInBox({low.x, low.y, high.x - low.x, high.y - low.y}, cell.scaledCenter)
                : isBetween(cell.row, first->row, last->row) && isBetween(cell.column, first->column, last->column))
            cell.visibleSelf = visible;
    }
    // One event serves the whole area, even if no flag has changed.
    VisibilityChanged(-1);
    return true;
}

bool GridCells::CellSetVisible(const Bounds& world, bool visible)
{
    // Both corners are turned into local hits in place before the rectangle is built from them,
    // hence the order of the conditions below.
    Vector3 low = world.Min(), high = world.Max();
    return m_ground.GetLocalHitFromWorldPosition(low) && m_ground.GetLocalHitFromWorldPosition(high) &&
           CellSetVisible(Rect{low.x, low.y, high.x - low.x, high.y - low.y}, visible);
}

bool GridCells::CellSetVisible(const GameObject* object, bool visible)
{
    if (!object)
        return false;
    const Collider* collider = object->Get<Collider>();
    return collider ? CellSetVisible(collider, visible) : CellSetVisible(object->Get<Renderer>(), visible);
}

bool GridCells::CellSetVisible(const Renderer* renderer, bool visible)
{
    return renderer && CellSetVisible(renderer->Bounds(), visible);
}

bool GridCells::CellSetVisible(const Collider* collider, bool visible)
{
    return collider && CellSetVisible(collider->Bounds(), visible);
}

void GridCells::ReadMaskContents()
{
    // Emptied first, so a missing or unreadable mask leaves no old pixels for
    // CellsApplyVisibilityFilters to use.
    m_mask.clear();
    if (m_settings.gridMask && m_settings.gridMask->IsReadable())
        m_mask = m_settings.gridMask->Pixels();
    else if (m_settings.gridMask)
        Log::Message("Mask texture is not readable. Check import settings.");
}

// One corner on a pixel that isn't fully transparent is enough. Needs a mask whose pixels have
// been read; the caller checks that.
bool GridCells::IsOnMask(int index) const
{
    const int width = m_settings.gridMask->Width(), height = m_settings.gridMask->Height();
    return std::ranges::any_of(m_mesh.Layout().OutlineOf(index), [&](int corner) {
        // Unscaled corners make the mask stretch and move with the grid; scaled ones keep it fixed
        // to the unit square.
        const Vector2 point =
            m_settings.gridMaskUseScale ? m_mesh.Layout().corners[corner].vector2() : m_mesh.ScaledCorner(corner);
        // Local space runs from -0.5 to 0.5: at a width of 256, x = 0.25 gives column 192, while x
        // = 0.5 gives 256 and counts as outside.
        const auto column = Narrow<std::int64_t>((point.x + 0.5f) * float(width));
        const auto row = Narrow<std::int64_t>((point.y + 0.5f) * float(height));
        return column >= 0 && column < width && row >= 0 && row < height && m_mask[row * width + column].a > 0;
    });
}

bool GridCells::IsOnAllowedGround(const Cell& cell) const
{
    const bool isOnTerrain = GridGround::IsInUnitSquare(cell.scaledCenter);
    // The slope is 1 less the normal's y: 0 on level ground, 1 on a wall. A limit of 0.3 needs a y
    // of about 0.7 or more, and a limit of 1 turns the test off.
    if (m_settings.cellsMaxSlope < 1 && isOnTerrain &&
        m_settings.cellsMaxSlope < 1.00001f - std::abs(CellGetNormal(cell.index).y))
        return false;
    // A limit of 0 means none: with 10 and 0, an altitude of 12 passes and 8 fails.
    const float lowest = m_settings.cellsMinimumAltitude, highest = m_settings.cellsMaximumAltitude;
    if (lowest == 0 && highest == 0)
        return true;
    const float altitude = CellGetPosition(cell.index).y;
    return (lowest == 0 || altitude >= lowest) && (highest == 0 || altitude <= highest);
}

void GridCells::CellsApplyVisibilityFilters(std::span<const Territory> territories)
{
    const Texture2D* mask = m_settings.gridMask.Get();
    // IsOnMask indexes the pixels without checking their number, so they must match the mask's
    // present size.
    const bool hasPixels = mask && std::ssize(m_mask) == mask->Width() * mask->Height();
    const bool byTerritory = m_settings.territoriesHideNeutralCells && !territories.empty();
    const bool hasTerrain = m_ground.terrain() != nullptr;
    for (Cell& cell : All()) {
        // With a mask whose pixels are missing, the earlier visibleByRules stays. Otherwise it is
        // set afresh here, before the later rules, which only look at cells still visible.
        if (!mask || hasPixels)
            cell.visibleByRules = !mask || IsOnMask(cell.index);
        if (byTerritory && cell.visible() && cell.territoryIndex >= 0) {
            // A territory index past the end of the list counts as hidden.
            cell.visibleByRules =
                cell.territoryIndex < std::ssize(territories) && territories[cell.territoryIndex].visible;
        }
        if (hasTerrain && cell.visible())
            cell.visibleByRules = IsOnAllowedGround(cell);
    }
}

}   // namespace grid
