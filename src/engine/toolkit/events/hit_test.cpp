/*
 * Finds what a screen point touches by casting a ray through the colliders that the camera can see
 * and ranking the hits. Box colliders below a panel compete by panel order, then by depth; an
 * object without such a panel is a fallback, used when no shown box was hit. Hits arrive nearest
 * first, and both the fallback and the tie-breaking rest on that order.
 */
#include "engine/toolkit/events/hit_test.h"

#include "engine/physics/physics.h"
#include "engine/toolkit/widgets/ui_panel.h"
#include "engine/toolkit/widgets/ui_tools.h"

namespace engine {

namespace {

/// Every collider between the camera's planes, nearest first. Valid until the next call.
std::span<const RaycastHit> CollidersUnder(const Camera& camera, Vector2 screenPoint)
{
    static auto& hits = *new std::vector<RaycastHit>(32);
    const Ray ray = camera.ScreenRay(screenPoint);
    // The planes are measured along the view axis, so a slanted ray has to go further: with planes
    // 100 apart and a cosine of 0.5 it reaches 200.
    const float reach = (camera.farPlane - camera.nearPlane) / Dot(ray.direction, camera.Transform().Forward());
    for (;; hits.resize(hits.size() * 2)) {
        const int count = Physics::RaycastAll(ray.origin, ray.direction, hits, reach, camera.layerMask);
        // A full buffer may have cut hits off, so it is doubled and the cast repeated.
        if (count < std::ssize(hits))
            return std::span(hits).first(static_cast<std::size_t>(count));
    }
}

bool IsShown(const GameObject& object, const UIPanel& panel, const Vector3& point)
{
    if (!panel.IsEnabled() || !panel.IsVisible(point))
        return false;
    if (const auto* widget = object.Get<UIWidget>())
        return widget->IsVisible();
    const auto* above = static_cast<const UIRect*>(object.GetInParents(ClassOf<UIRect>()));
    return !above || above->FinalAlpha() > 0;
}

int HitDepth(const GameObject& object)
{
    constexpr int none = std::numeric_limits<int>::min();
    if (const auto* widget = object.Get<UIWidget>())
        return widget->Depth();
    const int below = UITools::MaxDepth(object, none);
    return below == none ? std::numeric_limits<int>::max() : below;
}

}   // namespace

GameObject* HitTest(const Camera& camera, Vector2 screenPoint)
{
    if (camera.target || !camera.PixelRect().Contains(screenPoint))
        return nullptr;
    GameObject* inWorld = nullptr;
    GameObject* top = nullptr;
    const UIPanel* topPanel = nullptr;
    int topDepth = 0;
    for (const RaycastHit& hit : CollidersUnder(camera, screenPoint)) {
        GameObject& object = hit.collider->Object();
        const UIPanel* panel = hit.collider->Class().IsA(ClassOf<BoxCollider>()) ? UIPanel::Above(&object) : nullptr;
        // A hidden box below a panel does not become the fallback either.
        if (!panel && !inWorld)
            inWorld = &object;
        if (!panel || !IsShown(object, *panel, hit.point))
            continue;
        const int depth = HitDepth(object);
        // The strict comparison leaves equal depths in one panel to the earlier, nearer hit.
        if (!top || (panel == topPanel ? depth > topDepth : topPanel->IsDrawnBefore(*panel))) {
            top = &object;
            topPanel = panel;
            topDepth = depth;
        }
    }
    return top ? top : inWorld;
}

}   // namespace engine
