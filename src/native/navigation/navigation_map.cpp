/*
 * Builds a Detour mesh out of a map's layers and answers where a point lies on it, how far a
 * straight walk gets and which corners a path has. Each layer becomes a mesh tile whose userId is
 * the layer's index, so that ground heights can be read from the layer's cells. Locate carries
 * most of the rest: walks go from place to place with it, while FindPath leaves the search to
 * Detour and then drops needless corners by trying direct walks. Rebuild remakes single tiles from
 * their unchanged layers and the present obstacles.
 */
#include "native/navigation/navigation_map.h"

#include "native/log.h"
#include "native/navigation/tile_polygons.h"

#include <atomic>
#include <bit>
#include <cfloat>
#include <future>
#include <map>
#include <stdexcept>

namespace native {

namespace {

constexpr int maxLevels = 32;           // layers of one tile; the library links no more
constexpr int maxSearchNodes = 65535;   // the library's limit
constexpr int maxPolygonsOnWay = 4096;
constexpr float worldReach = (MapFile::MaxTile + 1) * TileSize;
constexpr float hair = 0.002f;   // more than rounding, less than anybody sees

bool IsInWorld(const Point& p)
{
    // The comparisons are false for NaN. This keeps such points, and those too far off for an int,
    // away from the casts to tile and cell numbers.
    return std::abs(p[0]) <= worldReach && std::abs(p[2]) <= worldReach && std::abs(p[1]) <= 1e6f;
}

/// Seen from above, edges included.
bool Covers(const dtMeshTile& tile, const dtPoly& polygon, const Point& p)
{
    // Begins with the edge from the last corner to the first. As corners run clockwise, the term
    // below is positive inside: the distance from the edge times the edge's length.
    const float* a = &tile.verts[polygon.verts[polygon.vertCount - 1] * 3];
    for (int i = 0; i < polygon.vertCount; ++i) {
        const float* b = &tile.verts[polygon.verts[i] * 3];
        if ((b[2] - a[2]) * (p[0] - a[0]) - (b[0] - a[0]) * (p[2] - a[2]) < -1e-5f)
            return false;
        a = b;
    }
    return true;
}

/// Where a ray along the ground leaves a polygon.
struct Exit
{
    // Counted from the ray's origin, not from where the ray enters the polygon.
    float distance = 0;
    Point normal;   // of that edge, inwards
};

Exit FindExit(const dtNavMesh& mesh, dtPolyRef reference, const Point& origin, const Point& direction)
{
    const dtMeshTile* tile = nullptr;
    const dtPoly* polygon = nullptr;
    // Doesn't check the reference, which must come from the mesh as it is now.
    mesh.getTileAndPolyByRefUnsafe(reference, &tile, &polygon);
    std::optional<Exit> first;
    const float* a = &tile->verts[polygon->verts[polygon->vertCount - 1] * 3];
    for (int i = 0; i < polygon->vertCount; ++i) {
        const float* b = &tile->verts[polygon->verts[i] * 3];
        // The edge turned by a right angle, so that it points into the polygon.
        const float inX = b[2] - a[2], inZ = a[0] - b[0], size = std::hypot(inX, inZ);
        // An edge that the ray runs along doesn't stop it.
        if (const float towards = -(inX * direction[0] + inZ * direction[2]); towards > 1e-5f * size) {
            // The distance from the edge divided by the speed of approach: from x = 1 straight
            // along +x, an edge at x = 4 is reached after 3. The nearest edge ahead is where a
            // convex polygon is left.
            const float distance = (inX * (origin[0] - a[0]) + inZ * (origin[2] - a[2])) / towards;
            if (!first || distance < first->distance)
                first = {distance, {inX / size, 0, inZ / size}};
        }
        a = b;
    }
    // No edge lies ahead, as in a polygon without area. It counts as left at once, with a normal
    // straight against the ray.
    return first.value_or(Exit{0, {-direction[0], 0, -direction[2]}});
}

/// The height of the walkable cell at the point or, as edges are straighter than the cells' outline, near it.
std::optional<float> GroundHeight(const TileLayer& layer, const Point& p)
{
    const int cellX = static_cast<int>((p[0] - layer.x * TileSize) / CellSize);
    const int cellZ = static_cast<int>((p[2] - layer.z * TileSize) / CellSize);
    // Widens the square up to 3 cells, or 0.75 units. A point on the far side of its tile gets
    // cell 48, outside the layer; ring 1 then reaches back to cell 47.
    for (int ring = 0; ring <= 3; ++ring) {
        for (int z = std::max(cellZ - ring, 0); z <= std::min(cellZ + ring, TileCells - 1); ++z) {
            for (int x = std::max(cellX - ring, 0); x <= std::min(cellX + ring, TileCells - 1); ++x) {
                if (const int height = layer.heights[x + z * TileCells]; height != TileLayer::Hole)
                    return (layer.base + height) * HeightStep;
            }
        }
    }
    return {};
}

float GroundDistance(const Point& a, const Point& b)
{
    return std::hypot(b[0] - a[0], b[2] - a[2]);
}

/// `distance` further along the ground in a direction of length 1.
Point Ahead(const Point& p, const Point& direction, float distance)
{
    return {p[0] + direction[0] * distance, p[1], p[2] + direction[2] * distance};
}

/// Of all layers, in their order: most of the work of loading a map, shared among a few threads.
std::vector<TileData> MakeTiles(const std::vector<TileLayer>& layers, const std::vector<int>& levels)
{
    std::vector<TileData> tiles(layers.size());
    // Each thread draws the next index, so a tile has just one writer, and a thread with easy
    // tiles takes on more.
    std::atomic<std::size_t> next = 0;
    auto makeTiles = [&] {
        for (std::size_t i; (i = next++) < tiles.size();)
            tiles[i] = MakeTile(layers[i], levels[i], static_cast<int>(i), {});
    };
    // What one of them throws leaves this function only when all have ended: a future waits in its destructor.
    std::vector<std::future<void>> helpers;
    // At most three helpers beside the calling thread, and no more threads than tiles.
    while (helpers.size() < 3 && helpers.size() + 1 < tiles.size())
        helpers.push_back(std::async(makeTiles));
    makeTiles();
    // Passes on what a helper threw. A helper whose start std::async put off runs here.
    for (std::future<void>& helper : helpers)
        helper.get();
    return tiles;
}

}   // namespace

NavigationMap::NavigationMap(MapFile file) : m_file(std::move(file))
{
    // A polygon's reference has 22 bits for its tile and itself.
    const int most = static_cast<int>(std::bit_ceil(std::max<std::size_t>(m_file.layers.size(), 64)));
    // 100 layers give room for 128 tiles of 32768 polygons each. The other 10 bits of a 32-bit
    // reference are for the salt, by which Detour tells a tile from its predecessor in the same
    // slot; it accepts no fewer.
    const dtNavMeshParams layout{{0, 0, 0}, TileSize, TileSize, most, (1 << 22) / most};
    // The query keeps a pointer to the mesh, so the two must stay together and in place.
    if (dtStatusFailed(m_mesh.init(&layout)) || dtStatusFailed(m_query.init(&m_mesh, maxSearchNodes)))
        throw std::bad_alloc();

    std::map<std::pair<int, int>, int> levels;
    for (const TileLayer& layer : m_file.layers) {
        // Counts the layers of the same tile in file order: 0, 1, 2 and so on. Rebuild needs the
        // same number again to replace the right one.
        const int level = levels[{layer.x, layer.z}]++;
        if (level == maxLevels)
            throw std::runtime_error("a tile has more than " + std::to_string(maxLevels) + " layers");
        m_levels.push_back(level);
    }
    std::vector<TileData> tiles = MakeTiles(m_file.layers, m_levels);
    // PutTile changes the shared mesh, unlike MakeTile, and so runs on this thread alone.
    for (std::size_t i = 0; i < tiles.size(); ++i)
        PutTile(m_file.layers[i], m_levels[i], std::move(tiles[i]), m_mesh);
}

bool NavigationMap::IsFree(float x, float z) const
{
    // Rounds down, so that x = -0.5 belongs to the unit that begins at -1. Nothing outside the
    // bitmap is free.
    return IsInWorld({x, 0, z}) && m_file.bitmap.Get(static_cast<int>(std::floor(x)) - m_file.bitmapX,
                                                     static_cast<int>(std::floor(z)) - m_file.bitmapZ);
}

std::optional<NavigationMap::Place> NavigationMap::Locate(const Point& point, float reach) const
{
    // Every polygon has WalkableFlag, so this one test takes the place of asking the filter about
    // each polygon.
    if (!IsInWorld(point) || !(m_filter.getIncludeFlags() & WalkableFlag))
        return {};
    std::optional<Place> best;
    auto searchTile = [&](int x, int z) {
        const dtMeshTile* tiles[maxLevels];
        for (const dtMeshTile* tile : std::span(tiles, m_mesh.getTilesAt(x, z, tiles, maxLevels))) {
            // The height comes from the cells, which also spares a look at the polygons of floors
            // out of reach.
            const std::optional<float> height = GroundHeight(m_file.layers[tile->header->userId], point);
            if (!height || std::abs(*height - point[1]) > reach)
                continue;
            for (int i = 0; i < tile->header->polyCount; ++i) {
                if (Covers(*tile, tile->polys[i], point)) {
                    best = {m_mesh.getPolyRefBase(tile) | i, {point[0], *height, point[2]}};
                    // From here on only a floor at least as near counts. For a point at height 1
                    // between floors at 0 and 3, the lower wins, whichever comes first.
                    reach = std::abs(*height - point[1]);
                    break;
                }
            }
        }
    };
    const int x = static_cast<int>(std::floor(point[0] / TileSize));
    const int z = static_cast<int>(std::floor(point[2] / TileSize));
    searchTile(x, z);
    // A point on the line between tiles belongs to both.
    const bool onLineX = point[0] == x * TileSize, onLineZ = point[2] == z * TileSize;
    if (!best && onLineX)
        searchTile(x - 1, z);
    if (!best && onLineZ)
        searchTile(x, z - 1);
    if (!best && onLineX && onLineZ)
        searchTile(x - 1, z - 1);
    return best;
}

std::optional<NavigationMap::Place> NavigationMap::LocateNear(const Point& point) const
{
    if (std::optional<Place> place = Locate(point, 1); place || !IsInWorld(point))
        return place;
    // Half the size of the box to search: 2 units to each side, 4 up and down.
    constexpr float reach[] = {2, 4, 2};
    Place near{};
    // Leaves the polygon 0 when there is none in the box.
    m_query.findNearestPoly(point.data(), reach, &m_filter, &near.polygon, near.point.data());
    if (!near.polygon)
        return {};
    // Detour's point has the height of the polygon; taken from the cells, it agrees with what
    // Locate returns.
    return Place{near.polygon, OnGround(near.polygon, near.point)};
}

Point NavigationMap::OnGround(dtPolyRef polygon, const Point& point) const
{
    // The polygon must belong to the present mesh. Where no walkable cell is near, the point keeps
    // its own height.
    const dtMeshTile* tile = m_mesh.getTile(static_cast<int>(m_mesh.decodePolyIdTile(polygon)));
    return {point[0], GroundHeight(m_file.layers[tile->header->userId], point).value_or(point[1]), point[2]};
}

WalkEnd NavigationMap::Walk(const Point& start, const Point& end) const
{
    // Walkers may be in the air, or asked for at a height that is only roughly right.
    const std::optional<Place> from = Locate(start, FLT_MAX);
    const double length = std::hypot(double(end[0]) - start[0], double(end[2]) - start[2]);
    if (!from || !std::isfinite(length))
        return {start};

    Point goal = end;
    // Two points of the world are at most 2 * sqrt(2), about 2.83, times worldReach apart. A goal
    // cut to 4 times that still lies outside, so the walk ends where it would have, and the
    // numbers stay small enough for floats.
    if (const double longest = 4 * worldReach; length > longest) {
        for (int axis : {0, 2})
            goal[axis] = static_cast<float>(start[axis] + (end[axis] - double(start[axis])) * (longest / length));
    }
    WalkEnd result = WalkFrom(*from, goal);
    // Returns the caller's own point, height included, so that arrival shows as exact equality.
    if (result.arrived)
        result.position = end;
    return result;
}

WalkEnd NavigationMap::WalkFrom(Place from, const Point& end) const
{
    const Place start = from;
    const float length = GroundDistance(start.point, end);
    if (length == 0)
        return {start.point, {}, true};
    const Point direction{(end[0] - start.point[0]) / length, 0, (end[2] - start.point[2]) / length};
    // One step more than the walker climbs, 0.75 units, so that a full climb of 5 steps still
    // passes.
    constexpr float step = (WalkerClimb + 1) * HeightStep;

    // From polygon to polygon, as long as the ground goes on just behind the edge. The library's own ray stops where
    // it runs exactly through a corner, and circles for ever among the polygons of a damaged map.
    for (float walked = 0;;) {
        // Measured from the start each time, so that errors don't add up from polygon to polygon.
        const Exit exit = FindExit(m_mesh, from.polygon, start.point, direction);
        if (exit.distance >= length)
            return {OnGround(from.polygon, {end[0], from.point[1], end[2]}), {}, true};

        // Never goes back, even if the next polygon claims an earlier exit. So each round gets
        // further, and the loop ends at `length` at the latest.
        walked = std::max(walked, exit.distance);
        const Point stop = OnGround(from.polygon, Ahead(start.point, direction, walked));
        // About 0.01 past the edge. The share that grows with the way stays ahead of float
        // rounding, which far from the origin exceeds a fixed margin: after 50000 units it adds
        // 0.05.
        const float beyond = std::min(walked + 5 * hair + walked * 1e-6f, length);
        const Point probe = beyond == length ? Point{end[0], stop[1], end[2]} : Ahead(stop, direction, beyond - walked);
        // Looks the place up by position instead of following the mesh's links, so it may lie in
        // another tile or layer.
        if (const std::optional<Place> next = Locate(probe, step)) {
            if (beyond == length)
                return {next->point, {}, true};
            from = *next;
            walked = beyond;
            continue;
        }

        // No ground goes on behind the edge. Tries 0.002, 0.008, 0.032 and so on before it until a
        // point is on the mesh, so that a later walk can begin there; failing that, the start
        // remains.
        WalkEnd result{start.point, exit.normal};
        for (float back = hair; back < walked; back *= 4) {
            if (const std::optional<Place> place = Locate(Ahead(stop, direction, -back), step)) {
                result.position = place->point;
                break;
            }
        }
        return result;
    }
}

std::vector<Point> NavigationMap::FindPath(const Point& start, const Point& end) const
{
    const std::optional<Place> from = LocateNear(start);
    std::optional<Place> to = LocateNear(end);
    if (!from || !to)
        return {};
    dtPolyRef corridor[maxPolygonsOnWay];
    int polygons = 0;
    m_query.findPath(from->polygon, to->polygon, from->point.data(), to->point.data(), &m_filter, corridor, &polygons,
                     maxPolygonsOnWay);
    if (polygons == 0)
        return {};
    // When the goal can't be reached, or the corridor is full, Detour's corridor ends elsewhere.
    // The end then moves onto its last polygon, as the corners are sought inside the corridor.
    if (const dtPolyRef last = corridor[polygons - 1]; last != to->polygon) {
        Point nearest;
        m_query.closestPointOnPoly(last, to->point.data(), nearest.data(), nullptr);
        to = {last, OnGround(last, nearest)};
    }

    // Room for the start, the end and a corner for each polygon.
    std::vector<Point> path(polygons + 2);
    int points = 0;
    m_query.findStraightPath(from->point.data(), to->point.data(), corridor, polygons,
                             reinterpret_cast<float*>(path.data()), nullptr, nullptr, &points,
                             static_cast<int>(path.size()));
    path.resize(points);
    CutCorners(path);
    return path;
}

/// The search runs from polygon to polygon, and so leaves corners at those of tiles in the open field.
void NavigationMap::CutCorners(std::vector<Point>& path) const
{
    if (path.size() < 3)
        return;
    // The last point that stays. It is always behind `i`, so writing in place destroys nothing
    // that is still to be read.
    std::size_t kept = 0;
    for (std::size_t i = 1; i + 1 < path.size(); ++i) {
        const std::optional<Place> from = Locate(path[kept], 1);
        // Tries to pass by corner `i`. For the points S, A, B and E, a free walk from S to B drops
        // A; then S to E is tried, and if that is blocked, B stays.
        const WalkEnd direct = from ? WalkFrom(*from, path[i + 1]) : WalkEnd{};
        // Arriving in x and z is not enough: the walk may have come out on a floor above or below
        // the one that the path means.
        if (!direct.arrived || std::abs(direct.position[1] - path[i + 1][1]) > 1)
            path[++kept] = path[i];
    }
    path[++kept] = path.back();
    path.resize(kept + 1);
}

void NavigationMap::Rebuild(std::span<const Obstacle> changed, std::span<const Obstacle> present)
{
    for (int i = 0; i < std::ssize(m_file.layers); ++i) {
        const TileLayer& layer = m_file.layers[i];
        if (std::ranges::none_of(changed, [&](const Obstacle& obstacle) { return Touches(obstacle, layer); }))
            continue;
        try {
            // The tile is made anew from its layer, so it needs all present obstacles, not just
            // the changed ones. Index and level are those of the constructor, as heights are
            // looked up by that index.
            PutTile(layer, m_levels[i], MakeTile(layer, m_levels[i], i, present), m_mesh);
        } catch (const std::runtime_error& error) {
            // MakeTile has finished before PutTile begins, so when it throws, the former tile
            // stays in the mesh. The other tiles are still rebuilt.
            WriteLog(0, std::string("obstacles: ") + error.what());
        }
    }
}

std::vector<Point> NavigationMap::Triangles() const
{
    std::vector<Point> corners;
    for (int t = 0; t < m_mesh.getMaxTiles(); ++t) {
        const dtMeshTile& tile = *m_mesh.getTile(t);
        // Unused slots have no header and give an empty span.
        for (const dtPoly& polygon : std::span(tile.polys, tile.header ? tile.header->polyCount : 0)) {
            // A fan around corner 0: five corners give 0 1 2, 0 2 3 and 0 3 4.
            for (int i = 2; i < polygon.vertCount; ++i) {
                for (int corner : {0, i - 1, i}) {
                    const float* v = &tile.verts[polygon.verts[corner] * 3];
                    corners.push_back({v[0], v[1], v[2]});
                }
            }
        }
    }
    return corners;
}

}   // namespace native
