// The territory grid: 200 by 200 hexagons in 300 territories of 8 camps, over hills of 513 by 513.
#include "allocations.h"
#include "engine/assets/assets.h"
#include "engine/assets/resources.h"
#include "engine/core/core.h"
#include "engine/physics/physics.h"
#include "engine/render/render.h"
#include "engine/terrain/terrain.h"
#include "grid/camps/vmr_adapter_mgr.h"

#include <poly2tri.h>

#include <queue>

using namespace bench;
using namespace grid;

namespace {

constexpr int side = 200, territoryCount = 300;
constexpr float mapSize = 1000;

GameObject& MakeHills()
{
    auto& terrain = GameObject::Create("hills").Add<Terrain>();
    terrain.SetData(Make<TerrainData>());
    terrain.Data()->SetResolution(513);
    terrain.Data()->SetSize({mapSize, 80, mapSize});
    std::vector<float> heights;
    for (int i = 0; i < 513 * 513; ++i)
        heights.push_back(0.8f * Noise(float(i % 513) / 60, float(i / 513) / 60) +
                          0.2f * Noise(float(i % 513) / 11, float(i / 513) / 11));
    terrain.Data()->SetHeights(heights);
    terrain.Object().SetActive(false);
    return terrain.Object();
}

/// What the scripts do, and the rest of that frame.
void Load(VMRAdapterMgr& camps, Velmorant& grid, int size, const std::vector<int>& owners)
{
    camps.Init();
    grid.SetDimensions(size, size);
    grid.Set(&GridSettings::numTerritories, territoryCount);
    grid.WithoutDrawing([&] { grid.CheckChanges(); });
    // With no owners, the cells keep the territories that the grid grows itself and no camp is
    // given land here; main uses this to collect owners, and QuietFrames to shrink the grid.
    for (int cell = 0; cell < std::ssize(owners); ++cell) {
        camps.CellInitTerritory(cell, owners[cell]);
        grid.Territories().CellSetTerritory(cell, owners[cell]);
    }
    for (int camp = 1; camp <= 8; ++camp)
        camps.CampInitColor(camp, {float(camp) / 8, 0, 0});
    camps.NotifyDataIsInit();
    for (int territory = 0; !owners.empty() && territory < territoryCount; ++territory) {
        // Camps count from 1: territory 0 goes to camp 1, 7 to camp 8, and 8 to camp 1 again.
        // Territories 7, 27 and so on up to 287 cannot be walked, 15 of 300.
        camps.SetTerritoryToCamp(territory, 1 + territory % 8);
        camps.SetTerritoryWalkable(territory, territory % 20 != 7);
    }
    Frame::Run(0.016);
}

void FirstLoad(VMRAdapterMgr& camps, Velmorant& grid, const std::vector<int>& owners)
{
    const std::uint64_t before = TriangulationCount();
    Load(camps, grid, side, owners);
    Report("grid: triangulations of a first load", {double(TriangulationCount() - before), territoryCount},
           "one a territory", {.times = 1}, Unit::Pieces);

    // Collected ahead of the timing, so the baseline pays for triangulation and heights but not
    // for finding the outlines.
    std::vector<Area> areas;
    SurfaceBuilder builder(grid.Settings(), grid.Ground());
    for (const Territory& territory : grid.Territories().All()) {
        builder.BuildWhole(territory.region);
        Area& area = areas.emplace_back(builder.LastArea());
        // poly2tri takes extra points only inside the outline.
        std::erase_if(area.interior, [&](Point point) { return !area.outline.Contains(point); });
    }
    const Terrain& terrain = *Terrain::Active();
    auto library = [&] {
        Random scatter(1);
        for (const Area& area : areas) {
            std::vector<p2t::Point> points;
            // poly2tri keeps pointers to the points, and add hands out the address of each new
            // one. The room for all of them must exist from the start, as a growing vector would
            // move them.
            points.reserve(area.outline.points.size() + area.interior.size());
            // Local coordinates run from -0.5 to 0.5; adding a half and multiplying by 1000 gives
            // those of the world, so 0.25 lands at 750.
            auto add = [&](Point point, int samples) {
                for (int i = 0; i < samples; ++i)
                    Use(terrain.SampleHeight(Vector3{float(point.x) + 0.5f, 0, float(point.y) + 0.5f} * mapSize +
                                             Vector3::One() * float(i)));
                // Grid points often lie on one line, which poly2tri does not always accept, so
                // each moves by up to a millionth. The generator starts anew in each run, which
                // keeps the runs equal.
                return &points.emplace_back(point.x + scatter.Float(-1e-6f, 1e-6f),
                                            point.y + scatter.Float(-1e-6f, 1e-6f));
            };
            std::vector<p2t::Point*> outline;
            for (Point point : area.outline.points)
                outline.push_back(add(point, 1));
            p2t::CDT triangulation(outline);
            for (Point point : area.interior)
                triangulation.AddPoint(add(point, 5));
            triangulation.Triangulate();
            Use(triangulation.GetTriangles());
        }
    };
    Report("grid: a first load", BestTimes([&] { Load(camps, grid, side, owners); }, library, 3),
           "poly2tri on the same points, with their heights", {.times = 3});
}

/// The cell under a point, among hexagons that fill the unit square.
int HexagonAt(const Vector3& local)
{
    // One unit is a quarter of a hexagon's width and half its height. Columns are 3 apart, odd
    // ones lie 1 lower, and the center of a cell is at 3 * column + 2 and 2 * row + 2 - column %
    // 2.
    const float x = (local.x + 0.5f) * (3 * side + 1), y = (local.y + 0.5f) * (2 * side + 1);
    int column = int(x / 3), row = int((y - float(1 - column % 2)) / 2);
    // The first guess takes in two corners at the left that belong to the column before; on the
    // slanted sides both distances add up to 2. For x = 3.2 and y = 1.9 the guess is column 1, row
    // 0, with its center at (5, 1). The sum 1.8 + 0.9 = 2.7 is too far, so the cell is column 0,
    // row 0.
    if (std::abs(x - float(3 * column + 2)) + std::abs(y - float(2 * row + 2 - column % 2)) > 2) {
        --column;
        // The column may be -1 here, for which % 2 would give -1, while & 1 gives 1.
        row = int((y - float(1 - (column & 1))) / 2);
    }
    return column >= 0 && column < side && row >= 0 && row < side ? row * side + column : -1;
}

void ChangeOfOwner(VMRAdapterMgr& camps, Velmorant& grid)
{
    const CellMesh& mesh = grid.Cells().Mesh();
    const Terrain& terrain = *Terrain::Active();
    int camp = 0;
    auto ours = [&] {
        // The camp goes 2, 3 and on to 8, then 1, so a call never repeats the owner of the call
        // before and there is a change to handle each time.
        camps.SetTerritoryToCamp(5, 1 + ++camp % 8);
        Frame::Run(0.016);
    };
    auto walk = [&](auto groupOf) {
        for (const Cell& cell : mesh.Cells()) {
            for (int i = 0; i < 6; ++i) {
                const int other = mesh.Across(cell.index)[i];
                // Keeps the sides where a group ends, at another group or at the rim of the grid,
                // where there is no neighbour. Cells with a negative group are left out.
                if (groupOf(cell) < 0 || (other >= 0 && groupOf(mesh.Cells()[other]) == groupOf(cell)))
                    continue;
                const Vector2 point = mesh.ScaledCorner(mesh.Layout().OutlineOf(cell.index)[i]);
                // A corner is shared by neighbouring cells; 5 percent towards the center makes the
                // look-up fall inside this one.
                Use(mesh.Find(Lerp(point, cell.scaledCenter, 0.05f)));
                Use(terrain.SampleHeight(Vector3{point.x + 0.5f, 0, point.y + 0.5f} * mapSize));
            }
        }
    };
    auto plain = [&] {
        // The first walk follows the borders of camps, by the same remainder that Load uses, and
        // the second the borders of cells that cannot be crossed.
        walk([](const Cell& cell) { return cell.territoryIndex % 8; });
        walk([](const Cell& cell) { return cell.canCross ? -1 : 0; });
    };
    const std::uint64_t before = TriangulationCount();
    Report("grid: a change of owner", BestTimes(ours, plain),
           "two walks over all sides, a look-up and a height a point", {.times = 3});
    Report("grid: triangulations of these changes", {.ours = double(TriangulationCount() - before)}, "", {},
           Unit::Pieces);
}

void LookUp(Velmorant& grid)
{
    Random random(1);
    std::vector<Vector3> places(10000);
    for (Vector3& place : places)
        place = {random.Float(0, mapSize), 0, random.Float(0, mapSize)};
    const Matrix toLocal = grid.Transform().WorldToLocal();
    auto ours = [&] {
        for (const Vector3& place : places)
            Use(grid.Cells().CellGetAtPosition(place, true));
    };
    auto formula = [&] {
        for (const Vector3& place : places)
            Use(HexagonAt(toLocal.TransformPoint(place)));
    };
    Report("grid: from the world to a cell", BestTimes(ours, formula) / 10000, "the closed formula", {.times = 5});
    ReportAllocations("grid: allocations of look-ups", ours);
}

struct TextbookSearch
{
    std::vector<char> isOpen;
    std::vector<float> costs;
    std::vector<int> parents, way;

    // Searches from cell 0 to end. The loop stops when end comes to the front of the queue and
    // does not test for an empty one, so there must be a way.
    void Run(int end)
    {
        costs.assign(side * side, 1e30f);
        parents.resize(side * side);
        std::priority_queue<std::pair<float, int>, std::vector<std::pair<float, int>>, std::greater<>> queue;
        auto estimate = [&](int x, int y) {
            return float((end % side - x) * (end % side - x) + (end / side - y) * (end / side - y));
        };
        costs[0] = 0;
        for (queue.push({estimate(0, 0), 0}); queue.top().second != end;) {
            const auto [rank, at] = queue.top();
            queue.pop();
            // A cell that was reached again more cheaply has an older entry left in the queue; its
            // rank is now too high and it is passed over.
            if (rank > costs[at] + estimate(at % side, at / side))
                continue;
            for (int i = 0; i < 6; ++i) {
                const CellStep step = (at % side % 2 ? LowHexagonSteps : HighHexagonSteps)[i];
                const int x = at % side + step.column, y = at / side + step.row, next = y * side + x;
                // The tests for the rim come first, since next is no valid index beyond it.
                if (x < 0 || x >= side || y < 0 || y >= side || !isOpen[next] || costs[next] <= costs[at] + 1)
                    continue;
                costs[next] = costs[at] + 1;
                parents[next] = at;
                queue.push({costs[next] + estimate(x, y), next});
            }
        }
        way.clear();
        // Follows the parents backwards, so the way begins with end and leaves out cell 0.
        for (int at = end; at != 0; at = parents[at])
            way.push_back(at);
    }
};

void Maze(Velmorant& grid)
{
    // Every second column is a wall, with its door at the top and the bottom in turns.
    TextbookSearch textbook;
    for (Cell& cell : grid.Cells().All()) {
        // Column 1 has its door in row 199, column 3 in row 0. The last column is odd too but
        // stays open, since the goal is its cell in row 199.
        cell.canCross =
            cell.column % 2 == 0 || cell.row == (cell.column % 4 == 1 ? side - 1 : 0) || cell.column == side - 1;
        textbook.isOpen.push_back(cell.canCross);
    }
    std::vector<int> way;
    float cost = 0;
    auto ours = [&] {
        // Cell 1 is row 0 of column 1, a wall already, so the maze stays as it is.
        grid.Cells().CellSetCanCross(1, false);
        // A search that finds nothing must not pass for a fast one.
        if (grid.Paths().FindPath(0, side * side - 1, way, cost, {1e9f, 1000000}) == 0)
            std::abort();
    };
    Report("grid: a way through a maze", BestTimes(ours, [&] { textbook.Run(side * side - 1); }),
           "a textbook A* over flat arrays", {.times = 2});
    ReportAllocations("grid: allocations of that search", ours);
}

void QuietFrames(VMRAdapterMgr& camps, Velmorant& grid)
{
    auto frames = [] {
        for (int i = 0; i < 1000; ++i)
            Frame::Run(0.016);
    };
    // The empty baseline is not used: the two numbers compared are both times of the grid, with
    // 200 by 200 and with 8 by 8 cells. The large one is measured first because Load then replaces
    // it, so nothing that needs it can run after this function.
    auto best = [&] {
        return BestTimes(
                   frames, [] {}, 0.5)
                   .ours /
               1000;
    };
    const double large = best();
    ReportAllocations("grid: allocations of frames without change", frames);
    Load(camps, grid, 8, {});
    Report("grid: a frame without change", {large, best()}, "the same with 8 by 8 cells", {.times = 1.5});
}

}   // namespace

int main()
{
    Registry& registry = Registry::Instance();
    for (auto describe : {DescribeCore, DescribeAssets, DescribeRender, DescribePhysics, DescribeTerrain})
        describe(registry);
    registry.Class<TerrainTrigger>().Class<Velmorant>().Class<VMRAdapterMgr>();
    Resources::SetFolder(RESOURCES);
    GameObject::Create("camera").Add<Camera>();

    VMRAdapterMgr& camps = *VMRAdapterMgr::Instance();
    camps.BuildTerrain(&MakeHills());
    camps.SwitchEnable(true);
    Velmorant& grid = *Velmorant::instance();
    grid.Settings().cameraMain->SetEnabled(false);

    // The territories that the grid grows from another seed.
    grid.Set(&GridSettings::seed, 2);
    Load(camps, grid, side, {});
    std::vector<int> owners;
    for (const Cell& cell : grid.Cells().All())
        owners.push_back(cell.territoryIndex);
    grid.Set(&GridSettings::seed, 1);

    FirstLoad(camps, grid, owners);
    ChangeOfOwner(camps, grid);
    LookUp(grid);
    Maze(grid);
    QuietFrames(camps, grid);
}
