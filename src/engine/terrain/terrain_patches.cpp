/*
 * Builds the whole quadtree of a terrain once, from its heights, and then lets cameras descend it.
 * The nodes stand in one vector and name their children by index; after construction only their
 * meshes and sub-meshes change, as patches are first asked for. Drawing and edge matching rest on
 * the same split rule, whose outcome depends on nothing but the node and the detail. That lets two
 * neighboring patches agree about their common edge without asking each other.
 */
#include "engine/terrain/terrain_patches.h"

#include <bit>

namespace engine {

namespace {

constexpr int mostPatchCells = 32;
/// Coarser patches always split: an edge can't be snapped further than to its two ends.
constexpr int coarsestLevel = 5;

}   // namespace

// The cells along a side must be those of a patch times a power of two, or the root wouldn't span
// the field. A field of 513 points has 512 cells and patches of 32, so the root gets level
// countr_zero(16) = 4; one of 17 points is a single patch of level 0.
TerrainPatches::TerrainPatches(const HeightField& field)
    : m_field(field), m_patchCells(std::min(field.Resolution() - 1, mostPatchCells)),
      m_cells(static_cast<float>(field.Resolution() - 1)), m_nodes(1)
{
    m_nodes.front().level = std::countr_zero(static_cast<unsigned>((field.Resolution() - 1) / m_patchCells));
    // The size is read anew each round, as Build appends four children for a node above level 0.
    for (std::size_t index = 0; index < m_nodes.size(); ++index)
        Build(index);
}

void TerrainPatches::Build(std::size_t index)
{
    Measure(m_nodes[index]);
    const int level = m_nodes[index].level - 1;
    if (level < 0)
        return;
    m_nodes[index].firstChild = m_nodes.size();
    for (int child = 0; child < 4; ++child) {
        // This may move all nodes, so the parent is reached by its index and not through a
        // reference.
        Node& node = m_nodes.emplace_back();
        node.x = m_nodes[index].x + (child % 2 * m_patchCells << level);
        node.z = m_nodes[index].z + (child / 2 * m_patchCells << level);
        node.level = level;
    }
}

// The two triangles of a cell meet along the diagonal between its +x and +z corners, as in
// MakeTriangles; the two must change together. Edges count as unsnapped here.
void TerrainPatches::Measure(Node& node) const
{
    const int stride = 1 << node.level, side = m_patchCells * stride;
    const float share = 1 / static_cast<float>(stride);
    float lowest = 1, highest = 0, error = 0;
    for (int z = node.z; z < node.z + side; z += stride) {
        for (int x = node.x; x < node.x + side; x += stride) {
            const float first = m_field.Fraction(x, z);
            const float alongX = m_field.Fraction(x + stride, z) - first;
            const float alongZ = m_field.Fraction(x, z + stride) - first;
            const float twist = m_field.Fraction(x + stride, z + stride) - first - alongX - alongZ;
            for (int j = 0; j <= stride; ++j) {
                for (int i = 0; i <= stride; ++i) {
                    const float s = static_cast<float>(i) * share, t = static_cast<float>(j) * share;
                    // Up to the diagonal, where s + t = 1, the plane through three corners holds;
                    // beyond it the twist comes in, in full at the fourth corner. With corners 0,
                    // 0, 0 and 1, s = t = 0.75 gives 0.5.
                    const float drawn = first + alongX * s + alongZ * t + twist * std::max(s + t - 1, 0.f);
                    const float height = m_field.Fraction(x + i, z + j);
                    error = std::max(error, std::abs(height - drawn));
                    lowest = std::min(lowest, height);
                    highest = std::max(highest, height);
                }
            }
        }
    }
    const float height = m_field.Size().y;
    const Vector3 low = m_field.Point(node.x, node.z), high = m_field.Point(node.x + side, node.z + side);
    node.error = error * height;
    node.bounds = Bounds::FromMinMax({low.x, lowest * height, low.z}, {high.x, highest * height, high.z});
}

bool TerrainPatches::Splits(const Node& node, const Detail& detail) const
{
    if (node.level > coarsestLevel)
        return true;
    // A node of level 0 has no children and its firstChild is 0, the root. The max keeps a
    // negative finestLevel from sending the descent back there.
    if (node.level <= std::max(detail.finestLevel, 0))
        return false;
    if (detail.orthographic)
        return node.error > detail.errorAllowed;
    const Vector3 way = detail.eye - node.bounds.center, &half = node.bounds.extents;
    const auto beyond = [](float along, float extent) { return std::max(std::abs(along) - extent, 0.f); };
    const Vector3 outside{beyond(way.x, half.x), beyond(way.y, half.y), beyond(way.z, half.z)};
    // The length is that to the nearest point of the box, 0 inside it. With 0.01 allowed and the
    // box 100 away, a node splits when its error is above 1.
    return node.error > detail.errorAllowed * outside.Length();
}

float TerrainPatches::SpacingAt(Vector2 place, const Detail& detail) const
{
    const Node* node = &m_nodes.front();
    while (Splits(*node, detail)) {
        // The low corner of the last child is the middle of its parent, so it decides both halves.
        const Node& last = m_nodes[node->firstChild + 3];
        const bool isRight = place.x * m_cells >= static_cast<float>(last.x);
        const bool isAhead = place.y * m_cells >= static_cast<float>(last.z);
        node = &m_nodes[node->firstChild + isRight + 2 * isAhead];
    }
    return static_cast<float>(1 << node->level) / m_cells;
}

TerrainPatches::Snaps TerrainPatches::SnapsOf(const Node& node, const Detail& detail,
                                              const BySide<Seen>& neighbors) const
{
    static constexpr BySide<Vector2> outwards{{{-1, 0}, {1, 0}, {0, -1}, {0, 1}}};
    const float spacing = static_cast<float>(1 << node.level) / m_cells;
    const float half = spacing * static_cast<float>(m_patchCells) / 2;
    const Vector2 middle{static_cast<float>(node.x) / m_cells + half, static_cast<float>(node.z) / m_cells + half};
    Snaps snaps;
    for (std::size_t side = 0; side < snaps.size(); ++side) {
        // A coarser patch lies along the whole edge, so one place just across it tells.
        const Vector2 across = middle + outwards[side] * (half + 0.5f / m_cells);
        float other = spacing;
        if (Rect{0, 0, 1, 1}.Contains(across))
            other = SpacingAt(across, detail);
        else if (const Seen& neighbor = neighbors[side]; neighbor.patches)
            other = neighbor.patches->SpacingAt(across - outwards[side], neighbor.detail);
        // A finer neighbor gives less than 1, which becomes 1: snapping is its task. Level 1
        // beside level 3 of the same terrain gives 8 / 2 = 4, so every fourth vertex stays.
        snaps[side] = std::clamp(static_cast<int>(other / spacing), 1, m_patchCells);
    }
    return snaps;
}

PatchedSurface::Patch TerrainPatches::PatchOf(Node& node, const Snaps& snaps) const
{
    if (!node.mesh)
        node.mesh = MakeVertices(node);
    // The position in the list is the number of the sub-mesh, so entries must keep their order. A
    // new one gets the number after the last.
    const auto subMesh = static_cast<int>(std::ranges::find(node.subMeshes, snaps) - node.subMeshes.begin());
    if (subMesh == std::ssize(node.subMeshes)) {
        node.subMeshes.push_back(snaps);
        node.mesh->SetTriangles(MakeTriangles(snaps), subMesh);
    }
    return {node.mesh.Get(), subMesh, node.bounds};
}

AssetRef<Mesh> TerrainPatches::MakeVertices(const Node& node) const
{
    std::vector<Vector3> points, normals;
    std::vector<Vector2> uv;
    // MakeTriangles counts on this order: row by row, each along x.
    for (int row = 0; row <= m_patchCells; ++row) {
        for (int column = 0; column <= m_patchCells; ++column) {
            const int x = node.x + (column << node.level), z = node.z + (row << node.level);
            points.push_back(m_field.Point(x, z));
            normals.push_back(m_field.Normal(x, z));
            uv.push_back({static_cast<float>(x) / m_cells, static_cast<float>(z) / m_cells});
        }
    }
    AssetRef<Mesh> mesh = Make<Mesh>();
    mesh->SetVertices(points);
    mesh->SetNormals(normals);
    mesh->SetUv(0, uv);
    return mesh;
}

std::vector<std::uint32_t> TerrainPatches::MakeTriangles(const Snaps& snaps) const
{
    const int last = m_patchCells;
    // Half way it goes toward the nearer corner, whose triangle would fold over otherwise.
    const auto snap = [&](int along, int step) { return (along + (step - (2 * along < last)) / 2) / step * step; };
    const auto vertex = [&](int x, int z) {
        const int column = z == 0 ? snap(x, snaps[2]) : z == last ? snap(x, snaps[3]) : x;
        const int row = x == 0 ? snap(z, snaps[0]) : x == last ? snap(z, snaps[1]) : z;
        return static_cast<std::uint32_t>(row * (last + 1) + column);
    };
    std::vector<std::uint32_t> indices;
    const auto add = [&](std::uint32_t a, std::uint32_t b, std::uint32_t c) {
        // Snapping can bring two corners together; such a triangle has no area.
        if (a != b && b != c && c != a)
            indices.insert(indices.end(), {a, b, c});
    };
    for (int z = 0; z < last; ++z) {
        for (int x = 0; x < last; ++x) {
            add(vertex(x, z), vertex(x, z + 1), vertex(x + 1, z));
            add(vertex(x + 1, z + 1), vertex(x + 1, z), vertex(x, z + 1));
        }
    }
    return indices;
}

}   // namespace engine
