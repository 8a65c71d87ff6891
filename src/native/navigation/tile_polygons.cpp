/*
 * Turns the cells of one tile layer into polygons and exchanges them in the Detour mesh. MakeTile
 * marks the walkable cells, clears those that obstacles cover, links the rest, parts them into
 * regions and has the library trace outlines and build polygons, which it packs into one block of
 * bytes. PutTile then puts that block where the mesh held the layer's earlier one. MakeTile
 * touches no mesh and keeps its scratch memory in an arena of its own.
 */
#include "native/navigation/tile_polygons.h"

#include "native/navigation/tile_regions.h"

#include <recastnavigation/DetourNavMesh.h>
#include <recastnavigation/DetourNavMeshBuilder.h>
#include <recastnavigation/DetourTileCacheBuilder.h>

#include <memory_resource>
#include <stdexcept>

namespace native {

namespace {

constexpr float maxBorderError = 0.95f;   // cells by which an edge may stray from the cells' outline

/// Everything that the making of one tile allocates goes with this.
class TileArena final : public dtTileCacheAlloc
{
public:
    void* alloc(std::size_t size) override { return m_memory.allocate(std::max<std::size_t>(size, 1)); }
    void free(void*) override {}

private:
    // The 32 KiB are the size of the first chunk, not a limit; larger needs are met with further
    // chunks.
    std::pmr::monotonic_buffer_resource m_memory{32 * 1024};
};

Point LowCorner(const TileLayer& layer)
{
    return {layer.x * TileSize, layer.base * HeightStep, layer.z * TileSize};
}

// WalkerHeight is added because ClearCovered also tests the room above a cell; without it Touches
// would miss an obstacle that hangs just over the topmost ground.
Point HighCorner(const TileLayer& layer)
{
    return {(layer.x + 1) * TileSize, (layer.base + TileLayer::Hole + WalkerHeight) * HeightStep,
            (layer.z + 1) * TileSize};
}

/// A cell is covered when the obstacle reaches into the room that a walker takes above it.
void ClearCovered(const TileLayer& layer, const Obstacle& obstacle, TileLayer::Cells& areas)
{
    constexpr float inset = 0.01f;   // a cell that is only touched stays free
    const Point corner = LowCorner(layer);
    for (int i = 0; i < TileCells * TileCells; ++i) {
        const float x = corner[0] + i % TileCells * CellSize;
        const float y = corner[1] + layer.heights[i] * HeightStep;
        const float z = corner[2] + i / TileCells * CellSize;
        // Overlaps counts shared faces, so without the inset a box that ends exactly at a cell's
        // edge would clear that cell too. Height has no inset: touching the ground or the top of
        // the walker's room is enough.
        if (obstacle.Overlaps({x + inset, y, z + inset},
                              {x + CellSize - inset, y + WalkerHeight * HeightStep, z + CellSize - inset}))
            areas[i] = DT_TILECACHE_NULL_AREA;
    }
}

/// Sets the steps within the tile as the bake has them: between any two neighbours that are walkable and no more than a
/// climb apart. A damaged file may have others, with which the library crashes.
void FindLinks(const TileLayer::Cells& heights, const TileLayer::Cells& areas, TileLayer::Cells& links)
{
    // A link is set at both ends, as FindRegions needs it: side 0, towards lower x, is side 2 for
    // the neighbour, and side 3, towards lower z, is (3 + 2) % 4 = 1.
    auto link = [&](int cell, int side, int neighbour) {
        if (areas[cell] != DT_TILECACHE_NULL_AREA && areas[neighbour] != DT_TILECACHE_NULL_AREA &&
            std::abs(heights[cell] - heights[neighbour]) <= WalkerClimb) {
            links[cell] |= 1 << side;
            links[neighbour] |= 1 << (side + 2) % 4;
        }
    };
    // The lower four bits are built from nothing below; the upper four stay as the layer has them.
    for (std::uint8_t& cell : links)
        cell &= 0xf0;
    // Looking only towards lower x and z meets each pair once. The first cell of a row has no
    // neighbour at cell - 1, which is the end of the row before.
    for (int cell = 0; cell < TileCells * TileCells; ++cell) {
        if (cell % TileCells > 0)
            link(cell, 0, cell - 1);
        if (cell >= TileCells)
            link(cell, 3, cell - TileCells);
    }
}

[[noreturn]] void RefuseTile(const TileLayer& layer)
{
    throw std::runtime_error("the ground of the tile at x " + std::to_string(layer.x * int(TileSize)) + ", z " +
                             std::to_string(layer.z * int(TileSize)) + " is too intricate");
}

// The arrays of the returned mesh lie in `arena`, which must outlive them.
dtTileCachePolyMesh MakePolygons(const TileLayer& layer, std::span<const Obstacle> obstacles, TileArena& arena)
{
    TileLayer::Cells heights = layer.heights, links = layer.links, areas, regions;
    std::ranges::transform(heights, areas.begin(), [](std::uint8_t height) {
        return height == TileLayer::Hole ? DT_TILECACHE_NULL_AREA : DT_TILECACHE_WALKABLE_AREA;
    });
    for (const Obstacle& obstacle : obstacles) {
        if (Touches(obstacle, layer))
            ClearCovered(layer, obstacle, areas);
    }
    // Must follow the obstacles, so that cleared cells lose their links and no region grows
    // through them.
    FindLinks(heights, areas, links);
    const std::optional<int> regionCount = FindRegions(areas, links, regions);
    if (!regionCount)
        RefuseTile(layer);

    dtTileCacheLayerHeader header{.width = TileCells, .height = TileCells};
    dtTileCacheLayer cells{&header, 0, heights.data(), areas.data(), links.data(), regions.data()};
    // Fits into the byte, as FindRegions returns at most 0xf8, which is 248.
    cells.regCount = static_cast<std::uint8_t>(*regionCount);
    dtTileCacheContourSet contours{};
    dtTileCachePolyMesh polygons{};
    if (dtStatusFailed(dtBuildTileCacheContours(&arena, cells, WalkerClimb, maxBorderError, contours)) ||
        dtStatusFailed(dtBuildTileCachePolyMesh(&arena, contours, polygons)))
        RefuseTile(layer);
    return polygons;
}

}   // namespace

bool Touches(const Obstacle& obstacle, const TileLayer& layer)
{
    return obstacle.Overlaps(LowCorner(layer), HighCorner(layer));
}

TileData MakeTile(const TileLayer& layer, int level, int id, std::span<const Obstacle> obstacles)
{
    TileArena arena;
    const dtTileCachePolyMesh polygons = MakePolygons(layer, obstacles, arena);
    // Null bytes make PutTile merely remove the old polygons. dtCreateNavMeshData fails without
    // vertices, so a fully blocked tile would otherwise be refused as too intricate.
    if (polygons.npolys == 0)
        return {};
    // A query filter passes only polygons that share a flag with it; with none set, queries would
    // not see them.
    std::fill_n(polygons.flags, polygons.npolys, WalkableFlag);

    // Detour's tile grid lies in x and z, hence z as tileY. The vertices are whole cells and
    // height steps counted from bmin.
    dtNavMeshCreateParams tile{.verts = polygons.verts,
                               .vertCount = polygons.nverts,
                               .polys = polygons.polys,
                               .polyFlags = polygons.flags,
                               .polyAreas = polygons.areas,
                               .polyCount = polygons.npolys,
                               .nvp = DT_VERTS_PER_POLYGON,
                               .userId = static_cast<unsigned>(id),
                               .tileX = layer.x,
                               .tileY = layer.z,
                               .tileLayer = level,
                               .walkableHeight = WalkerHeight * HeightStep,
                               .walkableRadius = WalkerRadius * CellSize,
                               .walkableClimb = WalkerClimb * HeightStep,
                               .cs = CellSize,
                               .ch = HeightStep};
    std::ranges::copy(LowCorner(layer), tile.bmin);
    std::ranges::copy(HighCorner(layer), tile.bmax);
    unsigned char* data = nullptr;
    int size = 0;
    if (!dtCreateNavMeshData(&tile, &data, &size))
        RefuseTile(layer);
    return {{data, dtFree}, size};
}

void PutTile(const TileLayer& layer, int level, TileData tile, dtNavMesh& mesh)
{
    unsigned char* const data = tile.bytes.get();
    // Polygon references have only as many bits for the index as maxPolys needs. This is tested
    // before the removal, so a tile refused here leaves the old polygons in place.
    if (data && reinterpret_cast<const dtMeshHeader*>(data)->polyCount > mesh.getParams()->maxPolys)
        RefuseTile(layer);
    // addTile refuses a place that is taken, so the old tile has to go first. Where there was
    // none, the reference is zero and removeTile does nothing.
    mesh.removeTile(mesh.getTileRefAt(layer.x, layer.z, level), nullptr, nullptr);
    if (data && dtStatusFailed(mesh.addTile(data, tile.size, DT_TILE_FREE_DATA, 0, nullptr)))
        RefuseTile(layer);
    // After addTile the mesh owns the bytes and frees them itself, so keeping them here would free
    // them twice.
    tile.bytes.release();
}

}   // namespace native
