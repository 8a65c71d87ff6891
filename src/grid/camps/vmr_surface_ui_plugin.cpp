/*
 * Turns the grid's territories and logic regions into flat meshes on a canvas.
 * CreateColoredSurfaceForMap makes the hidden surfaces and, through Init, subscribes to the
 * manager; until then UpdateSurfaceColor has nothing to show. A surface's place in the list is its
 * territory's index, so one is added for each territory in order. The manager's event then has the
 * outlines redrawn. Surfaces and outlines both pass through AddMesh, which flattens them and takes
 * their material from MaterialOf.
 */
#include "grid/camps/vmr_surface_ui_plugin.h"

#include "engine/canvas/rect_transform.h"
#include "engine/core/scene/layers.h"

namespace grid {

namespace {

/// Along a line of points, widened away from their centroid; its ends are not joined.
SurfaceMesh MakeStrip(std::span<const Vector3> points)
{
    constexpr float width = 0.002f;   // of the map's
    Vector2 centroid;
    for (const Vector3& point : points)
        centroid += Vector2{point.x, point.y} / float(points.size());

    // Each point gives two vertices, itself at 2i and the widened one at 2i + 1, and from the
    // second point on two triangles join them to the pair before. For i = 1 these are 0, 1, 2 and
    // 1, 3, 2; a line of 3 points gives 6 vertices and 12 indices, a single point no triangle.
    SurfaceMesh strip;
    for (std::uint32_t i = 0; i < points.size(); ++i) {
        const Vector2 outward = (Vector2{points[i].x, points[i].y} - centroid).Normalized() * width;
        strip.points.insert(strip.points.end(), {points[i], points[i] + Vector3{outward.x, outward.y, 0}});
        if (i > 0)
            strip.indices.insert(strip.indices.end(), {2 * i - 2, 2 * i - 1, 2 * i, 2 * i - 1, 2 * i + 1, 2 * i});
    }
    return strip;
}

}   // namespace

void VMRSurfaceUIPlugin::Describe(ClassRecord<VMRSurfaceUIPlugin>& c)
{
    c.Field("scaleSize", &VMRSurfaceUIPlugin::scaleSize);
    c.Method("SetScale", &VMRSurfaceUIPlugin::SetScale);
    c.Method("GetScaleSize", &VMRSurfaceUIPlugin::GetScaleSize);
    c.Method("CreateColoredSurfaceForMap", &VMRSurfaceUIPlugin::CreateColoredSurfaceForMap);
    c.Method("UpdateSurfaceColor", &VMRSurfaceUIPlugin::UpdateSurfaceColor);
    c.Method("OnEndDrawTerritories", &VMRSurfaceUIPlugin::OnEndDrawTerritories);
    c.Method("CreateColoredFrontierLine", &VMRSurfaceUIPlugin::CreateColoredFrontierLine);
    c.Method("DrawTerritoryFrontiers", &VMRSurfaceUIPlugin::DrawTerritoryFrontiers);
}

void VMRSurfaceUIPlugin::Init()
{
    // The list is emptied before the first object is destroyed, so nothing that runs meanwhile
    // finds an old surface in it.
    for (const Handle<CanvasRenderer>& surface : std::exchange(surfaceList, {}))
        DestroyNow(surface ? &surface->Object() : nullptr);
    // A later call finds the handle set and doesn't subscribe again; a second subscription would
    // redraw the outlines twice for each event.
    if (!mVmrHandle && (mVmrHandle = VMRAdapterMgr::Instance())) {
        // By handle: a plugin that was never active isn't told of its end.
        m_subscription = mVmrHandle->DrawMiniMapTerritoriesFrontierDoubleLinesCallBack.Add([self = Handle(this)] {
            if (self)
                self->OnEndDrawTerritories();
        });
    }
}

void VMRSurfaceUIPlugin::Destroyed()
{
    if (mVmrHandle)
        mVmrHandle->DrawMiniMapTerritoriesFrontierDoubleLinesCallBack.Remove(m_subscription);
}

AssetRef<Material> VMRSurfaceUIPlugin::MaterialOf(const Color& color)
{
    // The base is set up once, at the first use, because the tinted materials are taken from it.
    if (!mColoredMatGroundTerritory) {
        mColoredMatGroundTerritory = CopyOfResource("Materials/ColorizedRegionGroundUI");
        mColoredMatGroundTerritory->SetFloat("_ZWrite", 0);
        mColoredMatGroundTerritory->SetRenderQueue(3000);
    }
    return mColorMaterialDict.Get(*mColoredMatGroundTerritory, color);
}

CanvasRenderer& VMRSurfaceUIPlugin::AddMesh(std::string name, GameObject& parent, SurfaceMesh mesh, const Color& color,
                                            float lift)
{
    for (Vector3& point : mesh.points)
        point.z = 0;
    GameObject& object = Drawing::CreateChild(std::move(name), parent, lift);
    object.SetLayer(Layers::UI);
    auto& renderer = object.Add<CanvasRenderer>();
    renderer.SetMesh(Drawing::CreateMesh(mesh));
    renderer.SetMaterial(MaterialOf(color));
    return renderer;
}

void VMRSurfaceUIPlugin::CreateColoredSurfaceForMap()
{
    const Handle<Velmorant> grid = VMRAdapterMgr::GetVMR();
    if (!grid)
        return;
    // Has to come before the loop, which needs an empty list and the manager's handle.
    Init();
    if (IsDestroyed())
        return;
    scaleSize = GetScaleSize();
    SetScale(scaleSize);
    for (int territory = 0; grid && territory < grid->Territories().Count(); ++territory) {
        SurfaceMesh mesh = grid->Surfaces().GetSurfMeshPointAndindices(territory);
        // Checked in each round, as the grid is, so that the loop doesn't go on with an object
        // that is gone. Stopping early leaves a shorter list, which UpdateSurfaceColor allows for.
        if (IsDestroyed() || !mVmrHandle)
            return;
        Color color = mVmrHandle->GetColorByTerritoryId(territory);
        color.a = 0;
        CanvasRenderer& surface = AddMesh(std::to_string(territory), Object(), std::move(mesh), color);
        surface.Object().SetActive(false);
        surfaceList.emplace_back(&surface);
    }
}

void VMRSurfaceUIPlugin::UpdateSurfaceColor(int territoryIndex, int campID)
{
    const VMRAdapterMgr* manager = VMRAdapterMgr::Instance();
    if (!manager)
        return;
    const Color color = manager->GetColorByCamp(campID);
    // An index outside the list, or a surface that has been destroyed since, changes nothing.
    const bool isListed = territoryIndex >= 0 && territoryIndex < std::ssize(surfaceList);
    CanvasRenderer* surface = isListed ? surfaceList[territoryIndex].Get() : nullptr;
    if (!surface || (surface->GetMaterial() && surface->GetMaterial()->MainColor() == color))
        return;
    // The opacity is 0.4 whatever the camp's own is: (1, 0, 0, 1) becomes (1, 0, 0, 0.4).
    surface->SetMaterial(MaterialOf({color.r, color.g, color.b, 0.4f}));
    surface->Object().SetActive(campID != 0);
}

void VMRSurfaceUIPlugin::DrawTerritoryFrontiers()
{
    Velmorant* grid = VMRAdapterMgr::GetVMR();
    if (!grid)
        return;
    constexpr const char* name = "territoryFrontiersLine";
    // The old outlines are found by the name of their holder, so the search and the new holder
    // must use the same one.
    if (engine::Transform* old = Transform().Find(name))
        DestroyNow(&old->Object());
    if (IsDestroyed())
        return;
    const float lift = 0.001f * grid->Settings().gridMinElevationMultiplier;
    // Surfaces have a lift of 0, the holder of the lines has 1 more than its lines: with a
    // multiplier of 2 that is 1.002 and 0.002.
    GameObject& lines = Drawing::CreateChild(name, Object(), 1 + lift);
    lines.Add<RectTransform>();

    for (const TerritoryMesh& mesh : grid->Regions().GetLIDMeshes()) {
        // A mesh without a colour gets the transparent default and is skipped, like one whose
        // colour is hidden.
        const Color color = grid->Regions().ColorOf(mesh).value_or(Color());
        if (color.a == 0)
            continue;
        for (const std::vector<Vector3>& border : mesh.territoryMeshBorders)
            AddMesh("flayer_inQ7_outLine", lines, MakeStrip(border), color, lift);
    }
}

void VMRSurfaceUIPlugin::SetScale(const Vector3& scale)
{
    // A scale with an infinite or undefined part is ignored, and the former one stays.
    if (IsFinite(scale))
        Transform().SetLocalScale(scale);
}

Vector3 VMRSurfaceUIPlugin::GetScaleSize() const
{
    Velmorant* grid = VMRAdapterMgr::GetVMR();
    if (!grid)
        return Transform().LossyScale();
    const Vector2 scale = grid->Ground().WorldScale();
    return {scale.x, scale.y, grid->Transform().TransformVector(Vector3::Forward()).Length()};
}

}   // namespace grid
