/*
 * Manages a renderer's materials by slot, its cached place in the world, and the mesh of a
 * MeshRenderer. Materials and meshes are shared until an own copy is asked for, which then
 * replaces the shared one in its slot. Changes of a slot go through Show, which carries lent
 * values along, except for the first copy, which OwnMaterial makes itself. UpToDate gets its input
 * from the virtual GetShape and recomputes bounds and matrix rows when that input has changed.
 */
#include "engine/render/renderer.h"

#include "engine/core/scene/game_object.h"
#include "engine/render/cameras/render_world.h"

namespace engine {

void Renderer::Describe(ClassRecord<Renderer>& c)
{
    c.Property("sharedMaterials", &Renderer::SharedMaterials, &Renderer::SetSharedMaterials);
    c.Computed("sharedMaterial", &Renderer::SharedMaterial, &Renderer::SetSharedMaterial);
    c.Property("material", Overload<>(&Renderer::OwnMaterial));
    c.Field("sortingLayer", &Renderer::sortingLayer).Field("sortingOrder", &Renderer::sortingOrder);
    c.Field("lightmap", &Renderer::lightmap).Field("lightmapPlacement", &Renderer::lightmapPlacement);
    c.Field("castsShadows", &Renderer::castsShadows).Field("receivesShadows", &Renderer::receivesShadows);
    c.Field("usesProbes", &Renderer::usesProbes);
}

// With no new material, Show takes the lent values off an own material and finds no other to put
// them on, so they are dropped.
Renderer::~Renderer()
{
    // Scripts and copies of the object may go on using its own materials: what is lent to them ends here.
    for (std::size_t slot = 0; slot < m_materials.size(); ++slot)
        Show(slot, nullptr, false);
}

void Renderer::SetSharedMaterial(AssetRef<Material> material)
{
    if (m_materials.empty()) {
        m_materials.emplace_back();
        m_isOwn.push_back(false);
    }
    // Must be compared before Show, which moves the material into the slot. A real change makes
    // the records of what loans covered in slot 0 out of date.
    if (material != m_materials.front())
        std::erase_if(m_covered, [](const Covered& covered) { return covered.slot == 0; });
    Show(0, std::move(material), false);
}

void Renderer::SetSharedMaterials(const std::vector<AssetRef<Material>>& materials)
{
    // True for a slot that has the same material before and after. Such a slot is left alone, with
    // its own copy and its loans.
    const auto stays = [&](std::size_t slot) {
        return slot < materials.size() && slot < m_materials.size() && materials[slot] == m_materials[slot];
    };
    std::erase_if(m_covered, [&](const Covered& covered) { return !stays(covered.slot); });
    // Has to run before the resize, which would drop the surplus slots without taking lent values
    // off their own materials. Going from 3 slots to 1 clears slots 1 and 2 here.
    for (std::size_t slot = materials.size(); slot < m_materials.size(); ++slot)
        Show(slot, nullptr, false);
    m_materials.resize(materials.size());
    m_isOwn.resize(materials.size());
    for (std::size_t slot = 0; slot < materials.size(); ++slot) {
        // Slots added by the resize are empty, so they count as staying when the new list has
        // nothing there either.
        if (!stays(slot))
            Show(slot, materials[slot], false);
    }
}

void Renderer::Show(std::size_t slot, AssetRef<Material> material, bool isOwn)
{
    std::vector<ShaderValues::Lent> lent;
    // Lent values are taken off before the assignment below, which may release the old material.
    // Both materials get a new version, as the values of both change.
    if (Material* shown = m_materials[slot].Get(); shown && m_isOwn[slot] && !shown->m_lent.empty()) {
        lent.swap(shown->m_lent);
        ++shown->m_version;
    }
    m_materials[slot] = std::move(material);
    m_isOwn[slot] = isOwn;
    // Lent values go onto an own copy and not into a shared asset, which others would see too.
    // OwnMaterial reads the flag set just above, so a material passed in as own isn't copied
    // again.
    if (Material* next = lent.empty() ? nullptr : OwnMaterial(slot)) {
        next->m_lent = std::move(lent);
        ++next->m_version;
    }
}

Material* Renderer::OwnMaterial(std::size_t slot)
{
    AssetRef<Material>& material = m_materials[slot];
    // An empty slot stays empty, and a copy is made once: later calls return the same one until
    // Show replaces it.
    if (material && !m_isOwn[slot]) {
        material = Make<Material>(*material);
        m_isOwn[slot] = true;
    }
    return material.Get();
}

Material* Renderer::OwnMaterial()
{
    return m_materials.empty() ? nullptr : OwnMaterial(0);
}

const std::vector<AssetRef<Material>>& Renderer::OwnMaterials()
{
    for (std::size_t slot = 0; slot < m_materials.size(); ++slot)
        OwnMaterial(slot);
    return m_materials;
}

// The result lives in `m_place` and is overwritten by later calls. GetShape must always give
// bounds, even for nothing to draw, since they are read without a test.
const Renderer::Place& Renderer::UpToDate() const
{
    Shape shape = GetShape();
    if (!shape.space) {
        m_place.bounds = *shape.bounds;
        m_place.rows = {{{1, 0, 0, 0}, {0, 1, 0, 0}, {0, 0, 1, 0}}};
        return m_place;
    }
    std::uint32_t version = shape.space->Version();
    // All three are needed: two transforms may have equal versions, and the mesh's bounds can
    // change while the transform stands still.
    if (version == m_place.spaceVersion && shape.space->InstanceId() == m_place.spaceId &&
        *shape.bounds == m_place.localBounds)
        return m_place;

    const Matrix& matrix = shape.space->LocalToWorld();
    m_place.spaceId = shape.space->InstanceId();
    m_place.spaceVersion = version;
    m_place.localBounds = *shape.bounds;
    m_place.bounds = shape.bounds->Transformed(matrix);
    for (int row = 0; row < 3; ++row)
        m_place.rows[row] = {matrix(row, 0), matrix(row, 1), matrix(row, 2), matrix(row, 3)};
    m_place.mirrored = matrix.IsMirrored();
    return m_place;
}

void Renderer::Enabled()
{
    RenderWorld::Add(*this);
}

void Renderer::Disabled()
{
    RenderWorld::Remove(*this);
}

void MeshRenderer::Describe(ClassRecord<MeshRenderer>& c)
{
    c.Parent<Renderer>();
    c.Property("sharedMesh", &MeshRenderer::SharedMesh, &MeshRenderer::SetSharedMesh);
}

void MeshRenderer::SetSharedMesh(AssetRef<engine::Mesh> mesh)
{
    // Also ends a static batch, so GetShape goes back to the whole mesh in the object's own space.
    m_mesh = std::move(mesh);
    m_isOwn = false;
    m_batch = {};
}

Mesh* MeshRenderer::OwnMesh()
{
    if (m_mesh && !m_isOwn) {
        m_mesh = Make<engine::Mesh>(*m_mesh);
        m_isOwn = true;
        // The joined mesh doesn't contain changes made to the copy, so the renderer leaves the
        // batch when the copy is made.
        m_batch = {};
    }
    return m_mesh.Get();
}

Renderer::Shape MeshRenderer::GetShape() const
{
    // Static, because the shape keeps only a pointer to the bounds after the return.
    static const engine::Bounds nothing;
    engine::Mesh* mesh = m_mesh.Get();
    if (!mesh)
        return {.space = &Transform(), .bounds = &nothing};
    // In a batch the renderer draws its range of sub-meshes from the joined mesh, in the space and
    // with the bounds stored for it, and not with its own transform.
    if (m_batch.space) {
        return {m_batch.mesh.Get(),   m_batch.space.Get(),  &m_batch.bounds,
                m_batch.firstSubMesh, m_batch.subMeshCount, true};
    }
    return {mesh, &Transform(), &mesh->Bounds(), 0, static_cast<int>(mesh->SubMeshes().size()), false};
}

}   // namespace engine
