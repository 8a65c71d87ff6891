#pragma once

#include "engine/core/scene/component.h"
#include "engine/render/meshes/mesh.h"
#include "engine/render/shaders/material.h"

namespace engine {

class Camera;
class LodGroup;

/// Draws its object: a mesh, and a material for each of its sub-meshes. Materials beyond them draw the last one again.
///
/// A material may be had in three ways. The shared one is the very asset that others use too; reading it never copies.
/// The renderer's own is a copy of that, made when it is first asked for and kept. Both come as lists by slot as well.
/// Temporary changes go through a MaterialLoan.
class Renderer : public Component
{
public:
    static void Describe(ClassRecord<Renderer>& c);
    ~Renderer() override;

    /// The first one; null when there is none.
    Material* SharedMaterial() const { return m_materials.empty() ? nullptr : m_materials.front().Get(); }
    void SetSharedMaterial(AssetRef<Material> material);
    const std::vector<AssetRef<Material>>& SharedMaterials() const { return m_materials; }
    void SetSharedMaterials(const std::vector<AssetRef<Material>>& materials);
    Material* OwnMaterial();
    const std::vector<AssetRef<Material>>& OwnMaterials();

    /// The box around it in the world.
    const engine::Bounds& Bounds() const { return UpToDate().bounds; }
    /// Whether its mesh was joined with others, see StaticBatch; another mesh ends that.
    bool IsStaticBatch() const { return GetShape().isBatch; }

    /// Before anything else these decide what is drawn later and so lies on top, where depth doesn't.
    int sortingLayer = 0;
    int sortingOrder = 0;

    /// A slot of SceneSettings::lightmaps, whose texture then lights it in place of ambient light and lights; -1: none.
    int lightmap = -1;
    /// Its part of that texture: the mesh's `uv2`, or `uv` without those, times x, y plus z, w.
    Vector4 lightmapPlacement{1, 1, 0, 0};

    /// While it is set, it is drawn in place of each material. Those stay what they are. Not stored.
    AssetRef<Material> overrideMaterial;

    // Kept for scenes and scripts; they don't change the picture.
    bool castsShadows = true;
    bool receivesShadows = true;
    bool usesProbes = true;

protected:
    /// What to draw: sub-meshes of a mesh, as they stand in the space of a transform.
    struct Shape
    {
        engine::Mesh* mesh = nullptr;               // null: nothing
        const engine::Transform* space = nullptr;   // null: the world, and the mesh is made by Face
        const engine::Bounds* bounds = nullptr;     // around them, in that space
        int firstSubMesh = 0;
        int subMeshCount = 0;
        bool isBatch = false;             // others have the sub-meshes before and behind
        std::span<const Matrix> skin{};   // by bone, what bends the mesh within that space; empty for a stiff one
    };
    virtual Shape GetShape() const = 0;
    /// Before a camera draws a shape without a space.
    virtual void Face(const Camera&) const {}
    /// What it draws with while it has no material; null: nothing.
    virtual Material* DefaultMaterial() const { return nullptr; }

    void Enabled() override;
    void Disabled() override;

private:
    friend class CameraPass;
    friend class CameraView;
    friend class LodGroup;
    friend class MaterialLoan;
    friend class RenderWorld;

    /// What follows from the shape's place; made anew only when that has changed.
    struct Place
    {
        std::uint32_t spaceId = 0;
        std::uint32_t spaceVersion = 0;
        engine::Bounds localBounds;
        engine::Bounds bounds;
        std::array<Vector4, 3> rows;   // of the matrix into the world
        bool mirrored = false;
    };
    const Place& UpToDate() const;

    /// What a slot showed before a loan put another material there.
    struct Covered
    {
        const MaterialLoan* by;
        std::size_t slot;
        AssetRef<Material> material;
        bool isOwn;
    };

    Material* OwnMaterial(std::size_t slot);
    /// The only place that changes a slot's material. Values that are lent to the old one move to the new one.
    void Show(std::size_t slot, AssetRef<Material> material, bool isOwn);

    std::vector<AssetRef<Material>> m_materials;
    std::vector<bool> m_isOwn;        // which of them are its own copies
    std::vector<Covered> m_covered;   // in the order in which the loans began
    mutable Place m_place;
    Handle<LodGroup> m_lodGroup;
    std::uint32_t m_lodLevels = 0;   // a bit for each level of that group that lists it
    std::size_t m_index = 0;         // in the list of enabled renderers
};

/// Draws a mesh where its object stands.
///
/// A mesh too may be the shared one or the renderer's own copy.
class MeshRenderer final : public Renderer
{
public:
    static void Describe(ClassRecord<MeshRenderer>& c);

    engine::Mesh* SharedMesh() const { return m_mesh.Get(); }
    void SetSharedMesh(AssetRef<engine::Mesh> mesh);
    /// The renderer's own: a copy of the shared one, made when it is first asked for and kept. Null when there is none.
    engine::Mesh* OwnMesh();

private:
    friend void StaticBatch(std::span<GameObject* const> objects, GameObject& root);

    Shape GetShape() const override;

    AssetRef<engine::Mesh> m_mesh;
    bool m_isOwn = false;
    /// Its part of a mesh that it shares with others.
    struct Batch
    {
        AssetRef<engine::Mesh> mesh;
        Handle<engine::Transform> space;
        engine::Bounds bounds;
        int firstSubMesh = 0;
        int subMeshCount = 0;
    } m_batch;
};

}   // namespace engine
