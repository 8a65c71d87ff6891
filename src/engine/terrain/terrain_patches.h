#pragma once

#include "engine/physics/height_field.h"
#include "engine/render/cameras/patched_surface.h"

#include <array>

// A terrain is a quadtree of patches. Each has 32 by 32 cells; one of level n takes every 2^n-th height, and so covers
// its four children of level n - 1. A patch knows its error: how far its triangles are from the true heights at most.
// A camera descends from the top for as long as that error covers too many pixels, and draws the patches where it stops.
//
// Where a patch meets a coarser one, the vertices of that edge which the other lacks are snapped to the nearest that it
// has. Both then have the very same edges, and no crack opens. Which level lies across an edge is found by the same
// descent, which doesn't depend on the direction of view. A patch keeps a sub-mesh for each set of snapped edges that it
// has needed; its mesh is made when it is first drawn.
namespace engine {

class TerrainPatches
{
public:
    /// What decides the levels of one terrain for one camera.
    struct Detail
    {
        Vector3 eye;              // from the terrain's corner
        float errorAllowed = 0;   // in units: at the distance 1, or at any for an orthographic camera
        bool orthographic = false;
        int finestLevel = 0;
    };
    /// A terrain as one camera sees it.
    struct Seen
    {
        TerrainPatches* patches = nullptr;   // null: none
        Detail detail;
    };
    /// At -x, +x, -z, +z.
    template <class T>
    using BySide = std::array<T, 4>;

    /// The field must outlive this, and not change.
    explicit TerrainPatches(const HeightField& field);

    /// Calls `take` with each patch that `sees` accepts, by its box from the terrain's corner.
    template <class Sees, class Take>
    void Visit(const Detail& detail, const BySide<Seen>& neighbors, const Sees& sees, const Take& take)
    {
        const auto visit = [&](const auto& self, Node& node) -> void {
            if (!sees(node.bounds))
                return;
            if (!Splits(node, detail)) {
                take(PatchOf(node, SnapsOf(node, detail, neighbors)));
                return;
            }
            for (std::size_t child = 0; child < 4; ++child)
                self(self, m_nodes[node.firstChild + child]);
        };
        visit(visit, m_nodes.front());
    }

private:
    /// Along each edge only every so many vertices are used.
    using Snaps = BySide<int>;

    struct Node
    {
        int x = 0;   // the grid point at its low corner
        int z = 0;
        int level = 0;
        std::size_t firstChild = 0;   // of four: along x, then along z
        float error = 0;              // in units
        Bounds bounds;
        AssetRef<Mesh> mesh;
        std::vector<Snaps> subMeshes;
    };

    void Build(std::size_t index);
    void Measure(Node& node) const;
    bool Splits(const Node& node, const Detail& detail) const;
    /// How far apart the drawn vertices are at a place; both as fractions of the terrain's side.
    float SpacingAt(Vector2 place, const Detail& detail) const;
    Snaps SnapsOf(const Node& node, const Detail& detail, const BySide<Seen>& neighbors) const;
    PatchedSurface::Patch PatchOf(Node& node, const Snaps& snaps) const;
    AssetRef<Mesh> MakeVertices(const Node& node) const;
    std::vector<std::uint32_t> MakeTriangles(const Snaps& snaps) const;

    const HeightField& m_field;
    int m_patchCells;   // along a side: 32, or all that a small terrain has
    float m_cells;      // along a side of the terrain
    std::vector<Node> m_nodes;
};

}   // namespace engine
