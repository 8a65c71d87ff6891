/*
 * Collects the renderers inside a map's box and switches them on or off on request. Start leaves
 * the collecting to a job, SetupVars builds the list, and Switch gets it through HandOut. A
 * rebuilt list replaces the old one and never alters it, so whoever still holds the old one can
 * finish with it.
 */
#include "world/render/culling_area_auto.h"

#include "engine/core/scene/scene.h"
#include "engine/render/overlays/gizmos.h"
#include "world/render/instancing/normal_instancing.h"

namespace world {

void CullingAreaSettings_Auto::Describe(ClassRecord<CullingAreaSettings_Auto>& c)
{
    c.Value().Constructor<>();
    c.Field("script", &CullingAreaSettings_Auto::script);
    c.Field("cullingOptions", &CullingAreaSettings_Auto::cullingOptions);
}

void CullingArea_Auto::Describe(ClassRecord<CullingArea_Auto>& c)
{
    c.Field("areaList", &CullingArea_Auto::areaList);
    c.Field("gizmoColor", &CullingArea_Auto::gizmoColor);
}

void CullingArea_Auto::Start()
{
    StartJob(CollectInNextFrame());
}

Job CullingArea_Auto::CollectInNextFrame()
{
    co_await NextFrame();
    SetupVars(true);
}

void CullingArea_Auto::SetupVars(bool forceRecalculate)
{
    const GameObject* root = Scene::Find("CullingObjects");
    if (!root)
        return;
    const std::vector<Renderer*> all = root->GetAllInChildren<Renderer>();
    // Only the number is compared, so one renderer swapped for another goes unnoticed unless
    // forced.
    if (!forceRecalculate && myRenderers && all.size() == lastTotalRenderers)
        return;
    lastTotalRenderers = all.size();

    // Bounds take half sizes: a scale of (10, 4, 6) gives extents of (5, 2, 3).
    const Bounds box{Transform().Position(), Transform().LocalScale() / 2};
    Renderers inside;
    for (Renderer* renderer : all) {
        if (box.Contains(renderer->Bounds().center))
            inside.push_back(renderer);
    }
    myRenderers = std::make_shared<const Renderers>(std::move(inside));
}

bool CullingArea_Auto::Contains(const Vector3& point) const
{
    const Matrix toLocal = Transform().WorldToLocal();
    const bool isFlat = toLocal(3, 3) == 0;   // a scale of 0 has no inverse
    // In local space the box reaches from -0.5 to 0.5 on each axis, whatever the object's scale.
    return !isFlat && Bounds{{}, Vector3::One() / 2}.Contains(toLocal.TransformPoint(point));
}

bool CullingArea_Auto::BoundsHitSomeWhere(const Bounds& b1, const Bounds& b2)
{
    // Growing one box by the other's extents leaves a test of a single point. Extents of 2 and 3
    // with centres 5 apart just touch.
    return Bounds{b1.center, b1.extents + b2.extents}.Contains(b2.center);
}

// Static and given a handle because the area can vanish during the wait; the handle is therefore
// tested again afterwards, and the output is null if it is gone.
Job CullingArea_Auto::HandOut(Handle<CullingArea_Auto> area, std::shared_ptr<Output> output)
{
    if (area && !area->myRenderers)
        co_await NextFrame();
    output->SetOutput(area ? area->myRenderers : nullptr);
}

Job CullingArea_Auto::Switch(Handle<CullingArea_Auto> area, bool on)
{
    const auto output = std::make_shared<Output>();
    co_await HandOut(area, output);
    if (!output->GetOutput())
        co_return;
    for (const Handle<Renderer>& renderer : *output->GetOutput()) {
        // A renderer may have been destroyed since it was collected.
        if (renderer)
            NormalInstancing::ShownBy(*renderer).SetEnabled(on);
    }
}

void CullingArea_Auto::DrawGizmos()
{
    Gizmos::color = gizmoColor;
    Gizmos::matrix = {};
    // Drawn unturned, as SetupVars collects; Contains follows the object's rotation as well.
    Gizmos::DrawWireBox(Transform().Position(), Transform().LocalScale());
}

}   // namespace world
