/*
 * Connects terrain data to the scene, for cameras to draw and for physics to hit. For each view a
 * terrain hands out patches made from its data, while a collider looks up the data through the
 * Terrain on its own object whenever it needs it. Two lists hold the enabled terrains and the
 * created colliders, and a change of data reaches the colliders by a walk over the second. Patches
 * and height fields count from the terrain's corner, so positions are shifted on the way in and
 * back out.
 */
#include "engine/terrain/terrain.h"

#include "engine/render/cameras/camera_pass.h"
#include "engine/terrain/terrain_patches.h"

namespace engine {

namespace {

std::vector<Terrain*>& EnabledTerrains()
{
    // Never freed, so a terrain that goes away while the program exits still finds a list to
    // leave.
    static auto& terrains = *new std::vector<Terrain*>;
    return terrains;
}

std::vector<TerrainCollider*>& TerrainColliders()
{
    static auto& colliders = *new std::vector<TerrainCollider*>;
    return colliders;
}

// Null patches mean not drawn, which covers an unset neighbour too. The eye is measured from that
// terrain's own corner. A `pixelError` of 5 at 500 pixels per unit allows an error of 0.01; a
// negative one counts as 0.
TerrainPatches::Seen AsSeen(const Terrain* terrain, const PatchView& view)
{
    if (!terrain || !terrain->Data() || !terrain->drawHeightmap || !terrain->IsActiveAndEnabled())
        return {};
    return {&terrain->Data()->Patches(),
            {.eye = view.position - terrain->Object().Position(),
             .errorAllowed = std::max(0.f, terrain->pixelError) / view.pixelsPerUnit,
             .orthographic = view.orthographic,
             .finestLevel = terrain->maximumLod}};
}

}   // namespace

void Terrain::Describe(ClassRecord<Terrain>& c)
{
    c.StaticProperty("active", &Terrain::Active);
    c.Property(
        "terrainData", [](Terrain& terrain) { return terrain.m_data; }, &Terrain::SetData);
    c.Field("material", &Terrain::material);
    c.Field("lightmap", &Terrain::lightmap);
    c.Field("lightmapPlacement", &Terrain::lightmapPlacement);
    c.Field("drawHeightmap", &Terrain::drawHeightmap);
    c.Field("drawTrees", &Terrain::drawTrees);
    c.Field("pixelError", &Terrain::pixelError);
    c.Field("maximumLod", &Terrain::maximumLod);
    c.Field("leftNeighbor", &Terrain::leftNeighbor);
    c.Field("topNeighbor", &Terrain::topNeighbor);
    c.Field("rightNeighbor", &Terrain::rightNeighbor);
    c.Field("bottomNeighbor", &Terrain::bottomNeighbor);
    c.Method("SampleHeight", &Terrain::SampleHeight);
}

Terrain* Terrain::Active()
{
    // The list is in the order of enabling, so a terrain that is disabled and enabled again goes
    // to the back.
    return EnabledTerrains().empty() ? nullptr : EnabledTerrains().front();
}

// The data is stored before the refresh, because colliders are matched by the data they find now.
// Setting null refreshes those that find none.
void Terrain::SetData(AssetRef<TerrainData> data)
{
    m_data = std::move(data);
    TerrainCollider::Refresh(Data());
}

// A collider on this object may have been created first, when there was no terrain to read.
void Terrain::Created()
{
    TerrainCollider::Refresh(Data());
}

void Terrain::Enabled()
{
    EnabledTerrains().push_back(this);
    Show(*this);
}

void Terrain::Disabled()
{
    std::erase(EnabledTerrains(), this);
    Hide();
}

void Terrain::Destroyed()
{
    SetData({});
}

void Terrain::CollectPatches(const PatchView& view, std::vector<Patch>& patches) const
{
    const TerrainPatches::Seen seen = AsSeen(this, view);
    const Vector3 corner = Object().Position();
    if (!seen.patches || !IsFinite(corner))
        return;
    const auto inWorld = [&](const Bounds& box) { return Bounds{box.center + corner, box.extents}; };
    // The neighbours go in as -x, +x, -z, +z, which is not the order of the fields. They are
    // judged for the same view, so that the detail on both sides of an edge can agree.
    seen.patches->Visit(
        seen.detail,
        {AsSeen(leftNeighbor.Get(), view), AsSeen(rightNeighbor.Get(), view), AsSeen(bottomNeighbor.Get(), view),
         AsSeen(topNeighbor.Get(), view)},
        [&](const Bounds& box) { return view.camera.Sees(inWorld(box), Object().Layer()); },
        [&](const Patch& patch) {
            patches.push_back({patch.mesh, patch.subMesh, inWorld(patch.bounds)});
        });
}

void TerrainCollider::Describe(ClassRecord<TerrainCollider>& c)
{
    c.Parent<Collider>();
}

void TerrainCollider::Created()
{
    TerrainColliders().push_back(this);
}

void TerrainCollider::Destroyed()
{
    std::erase(TerrainColliders(), this);
}

void TerrainCollider::Refresh(const TerrainData* data)
{
    for (TerrainCollider* collider : TerrainColliders()) {
        if (collider->Data() == data)
            collider->ShapeChanged();
    }
}

const TerrainData* TerrainCollider::Data() const
{
    const Terrain* terrain = Object().Get<Terrain>();
    return terrain ? terrain->Data() : nullptr;
}

Bounds TerrainCollider::Bounds() const
{
    const engine::Bounds box = Data() ? Data()->Bounds() : engine::Bounds();
    return {box.center + Object().Position(), box.extents};
}

// The middle of the full box, whatever heights are in use: a size of 32, 1, 32 at the origin gives
// 16, 0.5, 16.
Vector3 TerrainCollider::WorldCenter() const
{
    return Object().Position() + (Data() ? Data()->Size() / 2 : Vector3());
}

std::optional<RaycastHit> TerrainCollider::Sweep(const Ray& ray, float radius, float reach) const
{
    const TerrainData* data = Data();
    const Vector3 corner = Object().Position();
    if (!data || !IsFinite(corner))
        return {};
    // Only the hit's point needs shifting back; a shift leaves directions and distances as they
    // are.
    std::optional<RaycastHit> hit = data->Field().Sweep({ray.origin - corner, ray.direction}, radius, reach);
    if (hit)
        hit->point += corner;
    return hit;
}

std::shared_ptr<btCollisionShape> TerrainCollider::MakeShape() const
{
    return Data() ? Data()->Field().MakeShape() : nullptr;
}

void DescribeTerrain(Registry& registry)
{
    registry.Class<TerrainData>().Class<Terrain>().Class<TerrainCollider>();
}

}   // namespace engine
