/*
 * Divides the grid's cells into territories and keeps the data derived from that division. The
 * truth lies in each cell's territoryIndex, which is written by random growth, by sampling a
 * texture or by single edits. FindTerritoryFrontiers rebuilds lists, neighbours, frontiers and
 * outlines from those indices, then UpdateTerritoryBoundaries places them in local space. An edit
 * corrects the cell lists at once but only raises flags in m_changes for the rest, so outlines,
 * owners and the sorted order lag until the next rebuild.
 */
#include "grid/model/grid_territories.h"

#include "engine/core/log.h"

#include <numeric>
#include <unordered_set>

namespace grid {

namespace {

bool IsFree(const Cell& cell)
{
    return !cell.removed && cell.territoryIndex < 0 && cell.visible();
}

}   // namespace

void GridTerritories::Clear()
{
    m_territories.clear();
    m_sorted.clear();
    m_frontiers.clear();
    m_owners.clear();
}

// The index equals the position in m_territories, which Get relies on. The returned reference
// lasts only until the next Add, since the vector may move its elements.
Territory& GridTerritories::Add()
{
    Territory& territory = m_territories.emplace_back();
    territory.index = Count() - 1;
    territory.name = std::to_string(territory.index);
    return territory;
}

// Keeps the rule that cells[placeInTerritory] is the cell itself, which lets Unlist work without a
// search. It does not look for an earlier entry, so callers unlist the cell or clear the lists
// first.
void GridTerritories::List(Cell& cell, Territory& territory)
{
    cell.territoryIndex = territory.index;
    cell.placeInTerritory = static_cast<int>(territory.cells.size());
    territory.cells.push_back(cell.index);
}

// Leaves the cell's territoryIndex as it was; the caller changes it afterwards.
void GridTerritories::Unlist(int cellIndex)
{
    const Cell* cell = m_cells.Get(cellIndex);
    Territory* territory = cell ? Get(cell->territoryIndex) : nullptr;
    if (!territory)
        return;
    std::vector<int>& list = territory->cells;
    const int place = cell->placeInTerritory;
    // A cell can carry an index without being listed, as hidden cells do after
    // FindTerritoryFrontiers, so its stored place is checked against the list before use.
    if (place < 0 || place >= std::ssize(list) || list[place] != cellIndex)
        return;
    // The last cell fills the gap, so removal takes constant time but changes the order: taking 4
    // out of {4, 7, 9} leaves {9, 7}. When the cell is itself the last, it is written over itself
    // and then popped.
    list[place] = list.back();
    m_cells.All()[list[place]].placeInTerritory = place;
    list.pop_back();
    territory->isDirty = true;
}

void GridTerritories::CreateTerritories()
{
    Clear();
    m_changes.recreateTerritories = false;
    m_settings.numTerritories =
        std::clamp(m_settings.numTerritories, 1, std::min(m_settings.cellCount(), MAX_TERRITORIES));
    // Must come before Seed, because IsFree takes only cells with a negative index.
    for (Cell& cell : m_cells.All())
        cell.territoryIndex = -1;
    Seed();
    Grow();
    FindTerritoryFrontiers();
}

void GridTerritories::Seed()
{
    // Both generators begin in the same state but advance separately, so drawing colours does not
    // shift the choice of start cells.
    Random starts(static_cast<std::uint32_t>(m_settings.seed)), colors = starts;
    const std::span<Cell> cells = m_cells.All();
    while (Count() < m_settings.numTerritories) {
        const auto start = cells.begin() + starts.Int(0, m_cells.Count());
        // Searches from the random cell to the end, then from the beginning. With ten cells and a
        // start at 7, cells 7 to 9 are tried first, then 0 onwards. When no cell is free, fewer
        // territories than asked for remain.
        auto found = std::find_if(start, cells.end(), IsFree);
        if (found == cells.end())
            found = std::find_if(cells.begin(), cells.end(), IsFree);
        if (found == cells.end())
            return;
        Territory& territory = Add();
        territory.fillColor = Color{colors.Float(0, 0.5f), colors.Float(0, 0.5f), colors.Float(0, 0.5f)};
        territory.center = found->center;
        List(*found, territory);
    }
}

void GridTerritories::Grow()
{
    // In turns, a cell each; one that finds none never will.
    std::vector<std::size_t> cursors(m_territories.size());
    // Free cells only become fewer during growth, so a territory that fails once can leave the
    // rounds for good. If the second of three fails, the next round holds {0, 2}.
    std::vector<int> growing(m_territories.size()), still;
    std::iota(growing.begin(), growing.end(), 0);
    for (; !growing.empty(); growing.swap(still)) {
        still.clear();
        for (int index : growing) {
            if (GrowByOne(m_territories[index], cursors[index]))
                still.push_back(index);
        }
    }
}

bool GridTerritories::GrowByOne(Territory& territory, std::size_t& cursor)
{
    // The cursor stays on a cell after a success, as that cell may have more free neighbours, and
    // moves on once it has none. Cells behind it need no second look, because nothing is freed
    // while growing. Older cells are used up first, so a territory spreads evenly around its
    // start.
    for (; cursor < territory.cells.size(); ++cursor) {
        for (int neighbour : m_cells.Mesh().Neighbours(territory.cells[cursor])) {
            if (Cell& cell = m_cells.All()[neighbour]; IsFree(cell)) {
                List(cell, territory);
                return true;
            }
        }
    }
    return false;
}

bool GridTerritories::CreateTerritories(const Texture2D* texture, const Color& neutral)
{
    if (!texture || m_cells.Count() == 0)
        return false;
    if (!texture->IsReadable()) {
        Log::Message("Texture used to create territories is not readable. Check import settings.");
        return false;
    }

    const std::vector<Color32> pixels = texture->Pixels();
    std::vector<Color32> colors;
    for (Cell& cell : m_cells.All()) {
        // Centres lie in unit space around 0, so half is added before scaling to texels: a centre
        // at x = 0 on a texture 8 wide gives column 4.
        const auto column = Narrow<std::int64_t>((cell.center.x + 0.5f) * float(texture->Width()));
        const auto row = Narrow<std::int64_t>((cell.center.y + 0.5f) * float(texture->Height()));
        const std::int64_t pixel = row * texture->Width() + column;
        if (cell.removed || !cell.visible() || pixel < 0 || pixel >= std::ssize(pixels))
            continue;
        // The position of the colour becomes the territory index. With two colours known, a pixel
        // of the second gives 1, while a new one gives 2, the size of the list, and is then
        // appended at that position.
        cell.territoryIndex = static_cast<int>(std::ranges::find(colors, pixels[pixel]) - colors.begin());
        if (cell.territoryIndex == std::ssize(colors))
            colors.push_back(pixels[pixel]);
        if (colors.size() == MAX_TERRITORIES)
            break;
    }
    // No index has been written if no colour was found, so the old territories can stay as they
    // are.
    if (colors.empty())
        return false;

    // Clears the territories but not the cells' indices, which were just written. Adding one
    // territory per colour in list order makes those indices fit.
    Clear();
    for (Color32 color : colors) {
        Territory& territory = Add();
        // The neutral colour is given the pixel's own alpha before comparing, so only red, green
        // and blue decide whether the territory is hidden.
        territory.visible = ToColor32({neutral.r, neutral.g, neutral.b, ToColor(color).a}) != color;
        territory.fillColor = territory.visible ? ToColor(color) : Color();
    }
    for (Cell& cell : m_cells.All()) {
        if (Territory* territory = cell.removed ? nullptr : Get(cell.territoryIndex)) {
            List(cell, *territory);
            territory->center += cell.center;
        }
    }
    for (Territory& territory : m_territories) {
        // The sum of centres becomes their mean. The divisor is at least 1, since each colour came
        // from a cell that is not removed.
        territory.center /= float(territory.cells.size());
        // The mean of a ring or crescent can fall into a cell of another territory; the centre of
        // the first listed cell then replaces it. If no cell lies there, the mean is kept.
        const Cell* there = m_cells.Get(m_cells.Mesh().Find(m_ground.GetPlacement().GetScaledVector(territory.center)));
        if (there && there->territoryIndex != territory.index)
            territory.center = m_cells.All()[territory.cells[0]].center;
    }
    m_settings.numTerritories = Count();
    m_settings.showTerritories = true;
    m_changes.recreateTerritories = false;
    // Frontiers, neighbours and outlines are not made here; this flag asks for them.
    m_changes.needUpdateTerritories = m_changes.isDirty = true;
    return true;
}

void GridTerritories::SetCount(int count)
{
    m_settings.numTerritories = count;
    // A smaller count removes nothing. While a new map is pending nothing is added either, because
    // CreateTerritories starts by clearing them all.
    while (!m_changes.recreateTerritories && Count() < count)
        Add();
}

void GridTerritories::FindTerritoryFrontiers()
{
    m_changes.needUpdateTerritories = false;
    if (m_territories.empty())
        return;
    // List and Assign only append, so both lists must be emptied before a rebuild.
    for (Territory& territory : m_territories) {
        territory.cells.clear();
        territory.neighbours.clear();
    }
    for (Cell& cell : m_cells.All()) {
        if (!cell.removed && cell.visible() && Get(cell.territoryIndex))
            List(cell, m_territories[cell.territoryIndex]);
    }

    // Must run before Assign and the outlines, which read their groups and connectors from this
    // pass. m_owners then gets one entry per frontier, in the same order as m_frontiers.
    m_pass.Run(m_cells.Mesh(), Count(), Count(), [](const Cell& cell) { return cell.territoryIndex; });
    m_frontiers = m_pass.Frontiers();
    m_owners.clear();
    for (const Frontier& frontier : m_frontiers)
        m_owners.push_back(Assign(frontier));

    for (Territory& territory : m_territories) {
        Polygon outline = m_pass.ConnectorOf(territory.index).ToPolygonFromLargestLineStrip();
        // A territory without an outline gets an empty contour, so that none is left over from an
        // earlier division.
        territory.region.contour = outline.IsEmpty() ? Contour() : std::move(outline.contours[0]);
    }
    UpdateTerritoryBoundaries();
}

int GridTerritories::Assign(const Frontier& frontier)
{
    Territory *own = Get(m_pass.GroupOf(frontier.cell)), *other = Get(m_pass.GroupOf(frontier.other));
    // With a territory on one side only, that one owns the frontier; with none on either side it
    // counts as Disputed.
    if (!own || !other)
        return own ? own->index : other ? other->index : Disputed;
    // The side that is not neutral owns the frontier: between neutral 2 and ordinary 5 it is 5. If
    // both are neutral, own gets it. Returning here also keeps neutral territories out of the
    // neighbour lists.
    if (own->neutral || other->neutral)
        return other->neutral ? own->index : other->index;
    // Two territories can share many frontiers but are entered once. Both lists are always
    // extended together, so searching one is enough.
    if (std::ranges::find(own->neighbours, other->index) == own->neighbours.end()) {
        own->neighbours.push_back(other->index);
        other->neighbours.push_back(own->index);
    }
    return Disputed;
}

void GridTerritories::UpdateTerritoryBoundaries()
{
    const Placement placement = m_ground.GetPlacement();
    for (Territory& territory : m_territories) {
        territory.region.Place(placement);
        territory.scaledCenter = placement.GetScaledVector(territory.center);
    }
    m_sorted.resize(m_territories.size());
    std::iota(m_sorted.begin(), m_sorted.end(), 0);
    // Needs the rectangles that Place has just set. Equal areas stay in index order: areas 6, 2, 2
    // give {1, 2, 0}.
    std::ranges::stable_sort(m_sorted, {}, [&](int index) { return m_territories[index].region.rect2DArea(); });
}

bool GridTerritories::CellSetTerritory(int cellIndex, int territoryIndex)
{
    Cell* cell = m_cells.Get(cellIndex);
    if (!cell || territoryIndex >= Count())
        return false;
    if (cell->territoryIndex == territoryIndex)
        return true;
    // Must come before the new index is written, because Unlist finds the old list through the
    // cell's current one.
    Unlist(cellIndex);
    cell->territoryIndex = territoryIndex;
    if (Territory* territory = Get(territoryIndex)) {
        List(*cell, *territory);
        territory->isDirty = true;
    }
    m_changes.needUpdateTerritories = true;
    m_changes.Request(RedrawType::IncrementalTerritories);
    return true;
}

void GridTerritories::TerritorySetTerritory(int territoryID, int toID)
{
    if (!Get(territoryID) || !Get(toID))
        return;
    // Works on a copy, since CellSetTerritory takes each cell out of the very list being walked.
    // The emptied territory remains, so no index shifts.
    for (int cell : std::vector(Get(territoryID)->cells))
        CellSetTerritory(cell, toID);
}

void GridTerritories::TerritorySetBorderVisible(int index, bool visible)
{
    if (Territory* territory = Get(index))
        territory->borderVisible = visible;
}

void GridTerritories::TerritorySetVisible(int index, bool visible)
{
    if (Territory* territory = Get(index)) {
        territory->visible = visible;
        m_changes.territoryHidden(index);
    }
}

void GridTerritories::TerritorySetNeutral(int index, bool neutral)
{
    if (Territory* territory = Get(index)) {
        territory->neutral = neutral;
        // Assign lets neutrality decide owners and neighbours, so the frontiers have to be made
        // again.
        m_changes.needUpdateTerritories = true;
        m_changes.Request(RedrawType::Full);
    }
}

// The span views the territory's own list, so it must not be kept across a rebuild or an added
// territory.
std::span<const int> GridTerritories::TerritoryGetNeighbours(int index) const
{
    return Get(index) ? Get(index)->neighbours : std::span<const int>();
}

int GridTerritories::TerritoryGetFrontierCells(int index, int otherIndex, std::vector<int>& cellIndices) const
{
    if (!Get(index))
        return 0;
    cellIndices.clear();
    std::unordered_set<int> listed;
    auto consider = [&](int cell, int beyond) {
        // The insertion stands last so that a cell refused for one frontier can still be listed
        // for another. The set keeps a cell with several matching frontiers from appearing twice.
        if (m_cells.CellGetTerritoryIndex(cell) == index &&
            (otherIndex < 0 || m_cells.CellGetTerritoryIndex(beyond) == otherIndex) && listed.insert(cell).second)
            cellIndices.push_back(cell);
    };
    for (const Frontier& frontier : m_frontiers) {
        if (frontier.other >= 0) {
            consider(frontier.other, frontier.cell);
            consider(frontier.cell, frontier.other);
        }
    }
    return static_cast<int>(cellIndices.size());
}

const Territory* GridTerritories::TerritoryGetAtPosition(Vector3 position, bool worldSpace) const
{
    if (worldSpace && !m_ground.GetLocalHitFromWorldPosition(position))
        return nullptr;
    const auto found = std::ranges::find_if(m_territories, [&](const Territory& territory) {
        return territory.region.Contains({position.x, position.y});
    });
    return found == m_territories.end() ? nullptr : &*found;
}

const Cell* GridTerritories::GetCellAtPoint(Vector3 position, bool worldSpace, int territoryIndex) const
{
    // Without a territory to restrict to, or on a regular grid, the mesh's ordinary lookup answers
    // and the territory is ignored.
    if (territoryIndex < 0 || !m_cells.Mesh().IsIrregular())
        return m_cells.CellGetAtPosition(position, worldSpace);
    if (!Get(territoryIndex) || (worldSpace && !m_ground.GetLocalHitFromWorldPosition(position)))
        return nullptr;
    for (int cell : Get(territoryIndex)->cells) {
        if (m_cells.Mesh().Contains(cell, {position.x, position.y}))
            return m_cells.Get(cell);
    }
    return nullptr;
}

Vector3 GridTerritories::TerritoryGetPosition(int index) const
{
    return Get(index) ? m_ground.GetWorldSpacePosition(Get(index)->scaledCenter) : Vector3();
}

Bounds GridTerritories::TerritoryGetRectWorldSpace(int index) const
{
    return Get(index) ? m_ground.GetWorldSpaceBounds(Get(index)->region.rect2D) : Bounds();
}

int GridTerritories::TerritoryGetVertexCount(int index) const
{
    return Get(index) ? static_cast<int>(Get(index)->region.points.size()) : 0;
}

Vector3 GridTerritories::TerritoryGetVertexPosition(int index, int vertex) const
{
    // An unknown territory has a vertex count of 0, so this also refuses every vertex of it and
    // Get below cannot yield null.
    if (vertex < 0 || vertex >= TerritoryGetVertexCount(index))
        return {};
    return m_ground.GetWorldSpacePosition(Get(index)->region.points[vertex]);
}

}   // namespace grid
