/*
 * Turns a triangle mesh into two kinds of map data: layers of walkable cells with a bitmap drawn
 * from them, and a regular grid of floor heights. Both start with the same check of indices and
 * extents, whose bounds fix the grids. For the layers, triangles are sorted into square tiles,
 * each tile goes through Recast's voxel steps on its own, and the bitmap comes last because it
 * reads the finished layers. The height grid does without Recast and interpolates straight from
 * the triangles. A faulty mesh or a failing Recast step ends in std::runtime_error.
 */
#include "native/navigation/bake.h"

#include "native/navigation/bytes.h"

#include <recastnavigation/Recast.h>

#include <algorithm>
#include <cmath>
#include <map>
#include <memory>

namespace native {

namespace {

constexpr float maxSlope = 45;                 // degrees
// Must be at least the walker's radius, as a wall just outside a tile still narrows the ground
// inside it. The 2 + 3 = 5 cells of 0.25 reach 1.25 units beyond each side.
constexpr int tileBorder = WalkerRadius + 3;   // cells around a tile that decide what is walkable in it
constexpr float maxExtent = 4096;              // along x and z
/// No more than the walker's radius: wherever it can stand, the samples around it are of its own floor.
constexpr float floorSpacing = WalkerRadius * CellSize;

struct MeshBounds
{
    Point min;
    Point max;

    explicit MeshBounds(const Point& first) : min(first), max(first) {}
    void Add(const Point& p)
    {
        for (int i = 0; i < 3; ++i) {
            min[i] = std::min(min[i], p[i]);
            max[i] = std::max(max[i], p[i]);
        }
    }
};

/// The number of the interval of this size in which the value lies.
int IntervalOf(float value, float size)
{
    // Rounds down below zero too: with a size of 12, -0.5 lies in interval -1, where a plain cast
    // would give 0 and merge the intervals on both sides of the origin.
    return static_cast<int>(std::floor(value / size));
}

MeshBounds CheckedBounds(const GroundMesh& mesh)
{
    if (mesh.indices.empty() || mesh.indices.size() % 3 != 0)
        throw std::runtime_error("triangles expected, found " + std::to_string(mesh.indices.size()) + " indices");
    // Must come before the bounds, which use the indices unchecked. Vertices that no triangle uses
    // are not looked at.
    for (int index : mesh.indices) {
        if (index < 0 || index >= std::ssize(mesh.vertices))
            throw std::runtime_error("there is no vertex " + std::to_string(index));
    }
    MeshBounds bounds(mesh.vertices[mesh.indices[0]]);
    for (int index : mesh.indices) {
        const Point& p = mesh.vertices[index];
        // A NaN fails this comparison too. The limit of 4095 * 12 = 49140 units leaves a tile to
        // spare, so that a triangle with its border stays within the tile numbers -4096 to 4096
        // that MapFile::Parse accepts.
        if (!std::ranges::all_of(p, [](float v) { return std::abs(v) < (MapFile::MaxTile - 1) * TileSize; }))
            throw std::runtime_error("vertex " + std::to_string(index) + " is too far from the origin");
        bounds.Add(p);
    }
    // 1000 units are 8000 height steps of 0.125, which fit the 13 bits that Recast has for the
    // height of a span.
    if (bounds.max[0] - bounds.min[0] > maxExtent || bounds.max[2] - bounds.min[2] > maxExtent ||
        bounds.max[1] - bounds.min[1] > 1000)
        throw std::runtime_error("a map is at most 4096 units wide and 1000 high");
    return bounds;
}

MeshBounds TriangleBounds(const GroundMesh& mesh, const int* corners)
{
    MeshBounds bounds(mesh.vertices[corners[0]]);
    bounds.Add(mesh.vertices[corners[1]]);
    bounds.Add(mesh.vertices[corners[2]]);
    return bounds;
}

/// For each tile (x, z), the indices of the triangles that may reach into it or its border.
std::map<std::pair<int, int>, std::vector<int>> SortIntoTiles(const GroundMesh& mesh)
{
    constexpr float border = tileBorder * CellSize;
    // Ordered by x, then z, so that the same mesh gives its layers in the same order each time.
    std::map<std::pair<int, int>, std::vector<int>> tiles;
    for (std::size_t i = 0; i < mesh.indices.size(); i += 3) {
        const int* corners = &mesh.indices[i];
        const MeshBounds b = TriangleBounds(mesh, corners);
        // Goes by the bounding box, so a slanted triangle can land in tiles that it misses. One
        // from x = 1 to 11 spans -0.25 to 12.25 with the border and goes into tiles -1, 0 and 1.
        for (int x = IntervalOf(b.min[0] - border, TileSize); x <= IntervalOf(b.max[0] + border, TileSize); ++x) {
            for (int z = IntervalOf(b.min[2] - border, TileSize); z <= IntervalOf(b.max[2] + border, TileSize); ++z) {
                std::vector<int>& indices = tiles[{x, z}];
                indices.insert(indices.end(), corners, corners + 3);
            }
        }
    }
    return tiles;
}

// Appends the layers of one tile, none when nothing in it is walkable. `indices` holds the tile's
// own triangles but counts into the vertices of the whole mesh. `bounds` is that of the whole mesh
// too, so that heights in all tiles count from the same level.
void BakeTile(const GroundMesh& mesh, const MeshBounds& bounds, int x, int z, const std::vector<int>& indices,
              std::vector<TileLayer>& layers)
{
    auto check = [&](bool succeeded) {
        if (!succeeded)
            throw std::runtime_error("the ground at x " + std::to_string(x * int(TileSize)) + ", z " +
                                     std::to_string(z * int(TileSize)) + " is too intricate");
    };
    constexpr int cells = TileCells + 2 * tileBorder;
    // A whole number of steps, so that heights in the grid become world heights by adding an
    // integer.
    const int lowest = IntervalOf(bounds.min[1], HeightStep) - 1;
    const Point min{x * TileSize - tileBorder * CellSize, lowest * HeightStep, z * TileSize - tileBorder * CellSize};
    const Point max{min[0] + cells * CellSize, bounds.max[1] + 1, min[2] + cells * CellSize};
    const auto* vertices = reinterpret_cast<const float*>(mesh.vertices.data());
    const int vertexCount = static_cast<int>(mesh.vertices.size());
    const int triangles = static_cast<int>(indices.size() / 3);

    rcContext context(false);
    rcHeightfield solid;
    std::vector<unsigned char> areas(triangles, RC_NULL_AREA);
    check(rcCreateHeightfield(&context, solid, cells, cells, min.data(), max.data(), CellSize, HeightStep));
    // Triangles that are too steep or face down keep RC_NULL_AREA but are rasterized all the same,
    // since they stand in the way.
    rcMarkWalkableTriangles(&context, maxSlope, vertices, vertexCount, indices.data(), triangles, areas.data());
    check(rcRasterizeTriangles(&context, vertices, vertexCount, indices.data(), areas.data(), triangles, solid,
                               WalkerClimb));
    // Makes obstacles walkable that rise no more than the climb above walkable ground. It has to
    // run before the ledge filter, whose effect it would otherwise undo.
    rcFilterLowHangingWalkableObstacles(&context, WalkerClimb, solid);
    rcFilterLedgeSpans(&context, WalkerHeight, WalkerClimb, solid);
    rcFilterWalkableLowHeightSpans(&context, WalkerHeight, solid);

    rcCompactHeightfield open;
    rcHeightfieldLayerSet set;
    check(rcBuildCompactHeightfield(&context, WalkerHeight, WalkerClimb, solid, open));
    // Works on the grid with its border, which the next call cuts off. The other way round, walls
    // outside the tile would not count.
    check(rcErodeWalkableArea(&context, WalkerRadius, open));
    check(rcBuildHeightfieldLayers(&context, open, tileBorder, WalkerHeight, set));
    for (int i = 0; i < set.nlayers; ++i) {
        // With the lowest ground of the mesh flat at y = 0, `lowest` is -1, the ground fills the
        // span from 1 to 2, hmin is 2, and the base becomes -1 + 2 - 1 = 0.
        const rcHeightfieldLayer& from = set.layers[i];
        // Less a step: the top of a solid span is the step above the ground.
        TileLayer& layer = layers.emplace_back(TileLayer{x, z, lowest + from.hmin - 1});
        for (std::size_t cell = 0; cell < layer.heights.size(); ++cell) {
            // Recast's layers come without the border, 48 by 48 cells in the same order as here,
            // so one index serves both.
            layer.heights[cell] = from.areas[cell] == RC_NULL_AREA ? TileLayer::Hole : from.heights[cell];
            layer.links[cell] = from.cons[cell];
        }
    }
}

void DrawBitmap(const MeshBounds& bounds, MapFile& map)
{
    constexpr int cellsAUnit = static_cast<int>(1 / CellSize);
    constexpr int unitsATile = TileCells / cellsAUnit;
    map.bitmapX = IntervalOf(bounds.min[0], 1);
    map.bitmapZ = IntervalOf(bounds.min[2], 1);
    map.bitmap = {IntervalOf(bounds.max[0], 1) - map.bitmapX + 1, IntervalOf(bounds.max[2], 1) - map.bitmapZ + 1};
    for (const TileLayer& layer : map.layers) {
        for (int v = 0; v < unitsATile; ++v) {
            for (int u = 0; u < unitsATile; ++u) {
                // With 4 cells to a unit, u = 1 and v = 0 give cell 6, which begins 1.5 units into
                // the tile.
                const int middle = (u * cellsAUnit + cellsAUnit / 2) + (v * cellsAUnit + cellsAUnit / 2) * TileCells;
                // Pixels are only set here, not cleared, so one walkable floor of several is
                // enough. Tiles can stick out of the mesh's bounds; Set ignores what lies outside.
                if (layer.heights[middle] != TileLayer::Hole)
                    map.bitmap.Set(layer.x * unitsATile + u - map.bitmapX, layer.z * unitsATile + v - map.bitmapZ,
                                   true);
            }
        }
    }
}

/// Calls `visit(column, row, height)` for each floor sample that a triangle covers with its upper side.
template <class Visit>
void SampleTriangle(const GroundMesh& mesh, const int* corners, Visit visit)
{
    const Point &a = mesh.vertices[corners[0]], &b = mesh.vertices[corners[1]], &c = mesh.vertices[corners[2]];
    // Twice the signed area of the triangle p, q, (x, z) seen from above, positive when it runs
    // clockwise.
    auto area = [](const Point& p, const Point& q, double x, double z) {
        return (double(q[2]) - p[2]) * (x - p[0]) - (double(q[0]) - p[0]) * (z - p[2]);
    };
    const double whole = area(a, b, c[0], c[2]);
    // Drops walls, which have no area from above, and triangles that show their underside, whose
    // area is negative.
    if (whole < 1e-6)
        return;
    const MeshBounds bounds = TriangleBounds(mesh, corners);
    for (int i = IntervalOf(bounds.min[0], floorSpacing); i <= IntervalOf(bounds.max[0], floorSpacing); ++i) {
        for (int j = IntervalOf(bounds.min[2], floorSpacing); j <= IntervalOf(bounds.max[2], floorSpacing); ++j) {
            // A corner's weight is the share of the area opposite it. With corners (0, 0), (0, 1)
            // and (1, 0) in x and z and heights 0, 2 and 4, the sample at (0.5, 0.5) has the
            // weights 0, 0.5 and 0.5, and so the height 3.
            const double ofA = area(b, c, i * floorSpacing, j * floorSpacing) / whole;
            const double ofB = area(c, a, i * floorSpacing, j * floorSpacing) / whole;
            const double ofC = 1 - ofA - ofB;
            // The tolerance keeps a sample on the edge between two triangles from slipping through
            // both by rounding.
            if (std::min({ofA, ofB, ofC}) >= -1e-7)
                visit(i, j, static_cast<float>(a[1] + ofB * (b[1] - a[1]) + ofC * (c[1] - a[1])));
        }
    }
}

}   // namespace

MapFile BakeMap(const GroundMesh& mesh)
{
    const MeshBounds bounds = CheckedBounds(mesh);
    MapFile map;
    for (const auto& [tile, indices] : SortIntoTiles(mesh))
        BakeTile(mesh, bounds, tile.first, tile.second, indices, map.layers);
    if (map.layers.empty())
        throw std::runtime_error("nothing is walkable: ground runs clockwise, seen from above");
    // MapFile::Parse would refuse a map with more.
    if (map.layers.size() > MapFile::MaxLayers)
        throw std::runtime_error("the map has too much walkable ground");
    DrawBitmap(bounds, map);
    return map;
}

std::string BakeFloors(const GroundMesh& mesh)
{
    const MeshBounds bounds = CheckedBounds(mesh);
    const int firstX = IntervalOf(bounds.min[0], floorSpacing), firstZ = IntervalOf(bounds.min[2], floorSpacing);
    const std::int32_t columns = IntervalOf(bounds.max[0], floorSpacing) - firstX + 1;
    const std::int32_t rows = IntervalOf(bounds.max[2], floorSpacing) - firstZ + 1;

    // NAN marks samples without ground. fmin and fmax pass over it, so the first height found
    // replaces it in both grids.
    std::vector<float> lowest(columns * rows, NAN), highest = lowest;
    bool hasTwoFloors = false;
    for (std::size_t i = 0; i < mesh.indices.size(); i += 3) {
        SampleTriangle(mesh, &mesh.indices[i], [&](int column, int row, float height) {
            // Neighbours in z lie side by side. The index stays within the grid because a
            // triangle's bounds lie within the mesh's.
            const int index = (column - firstX) * rows + row - firstZ;
            lowest[index] = std::fmin(lowest[index], height);
            highest[index] = std::fmax(highest[index], height);
            // The margin keeps rounding, where two triangles share an edge, from counting as a
            // second floor.
            hasTwoFloors |= highest[index] - lowest[index] > 0.01f;
        });
    }

    std::string bytes;
    auto appendFloor = [&](const std::vector<float>& heights) {
        const bool useHalfFloat = false;
        // The types of the values decide the layout: four floats, two 32-bit integers, one byte
        // for the bool and a 32-bit count, 29 bytes before the heights.
        AppendValues(bytes, firstX * floorSpacing, firstZ * floorSpacing, floorSpacing, floorSpacing, columns, rows,
                     useHalfFloat, columns * rows);
        for (float height : heights)
            AppendValues(bytes, std::isnan(height) ? 0.0f : height);
    };
    AppendValues(bytes, std::int32_t(hasTwoFloors ? 2 : 1));
    // Where there is just one ground, both floors hold its height.
    appendFloor(lowest);
    if (hasTwoFloors)
        appendFloor(highest);
    return bytes;
}

}   // namespace native
