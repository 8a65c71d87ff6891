/*
 * Moves rain and splashes along with a target. At its start each box takes the next mesh in turn
 * from the manager on its parent. From then on the rain layers fall by themselves and wrap upward,
 * while RainManager carries them along in x and z. The splash areas are placed by their manager,
 * which lays out all nine anew when the target is no longer in the middle one.
 */
#include "world/render/weather/rain.h"

#include "engine/core/log.h"
#include "engine/render/renderer.h"

namespace world {

namespace {

/// Gives the box the next mesh of the manager on its parent, and returns that manager; null when there is none.
template <class Manager>
Handle<Manager> TakeMesh(Component& box)
{
    const GameObject* parent = box.Object().Parent();
    const Handle<Manager> manager = parent ? parent->Get<Manager>() : nullptr;
    auto* renderer = box.Object().Get<MeshRenderer>();
    if (manager && renderer) {
        renderer->SetSharedMesh(manager->GetPreGennedMesh());
    } else {
        Log::Error(box.Class().Name() + ": a MeshRenderer on " + box.Object().Name() + " and a " +
                   ClassOf<Manager>().Name() + " on its parent expected");
    }
    // Returned even when the renderer is missing, so such a rain box still falls.
    return manager;
}

}   // namespace

void RainArea::Describe(ClassRecord<RainArea>& c)
{
    c.Field("numberOfParticles", &RainArea::numberOfParticles);
    c.Field("areaSize", &RainArea::areaSize);
    c.Field("flakeRandom", &RainArea::flakeRandom);
    c.Field("preGennedMeshes", &RainArea::preGennedMeshes);
    c.Field("basePath", &RainArea::basePath);
    c.Field("followTarget", &RainArea::followTarget);
}

Mesh* RainArea::GetPreGennedMesh()
{
    // Empty is tested first, because a remainder by 0 is undefined. With 3 meshes the callers get
    // 0, 1, 2, 0 and so on.
    return preGennedMeshes.empty() ? nullptr : preGennedMeshes[_preGennedIndex++ % preGennedMeshes.size()].Get();
}

void RainManager::Describe(ClassRecord<RainManager>& c)
{
    c.Parent<RainArea>();
    c.Field("posOffset", &RainManager::posOffset);
    c.Field("minYPosition", &RainManager::minYPosition);
    c.Field("areaHeight", &RainManager::areaHeight);
    c.Field("fallingSpeed", &RainManager::fallingSpeed);
    c.Field("particleSize", &RainManager::particleSize);
}

void RainManager::Enabled()
{
    float height = followTarget ? followTarget->Position().y : 0;
    for (RainBox* box : Object().GetAllInChildren<RainBox>()) {
        const Vector3 place = box->Object().Position();
        box->Object().SetPosition({place.x, height, place.z});
        // With the target at 10 and an areaHeight of 40, two boxes go to 10 and 50.
        height += areaHeight;
    }
}

void RainManager::Update(float)
{
    // The height stays 0 whatever the target's is, so a climbing target does not lift the falling
    // boxes.
    if (followTarget)
        Object().SetPosition({followTarget->Position().x, 0, followTarget->Position().z});
}

void RainBox::Start()
{
    manager = TakeMesh<RainManager>(*this);
    cachedAreaHeight = manager ? manager->areaHeight : 0;
}

void RainBox::Update(float dt)
{
    if (!manager)
        return;
    Vector3 place = Object().Position();
    place.y -= manager->fallingSpeed * dt;
    // At a height of 40, a box at -80.2 goes to -0.2. Adding a distance, not setting a height,
    // keeps the overshoot and so the spacing of the two layers.
    if (place.y + cachedAreaHeight < -40)
        place.y += 2 * cachedAreaHeight;
    Object().SetPosition(place);
}

void RainSplashManager::Describe(ClassRecord<RainSplashManager>& c)
{
    c.Parent<RainArea>();
    c.Field("isUsedDynamicUpdate", &RainSplashManager::isUsedDynamicUpdate);
    c.Field("flakeWidth", &RainSplashManager::flakeWidth);
}

void RainSplashManager::Start()
{
    // Read only here: with the list left empty, Update returns at its size check, and switching
    // this on later changes nothing.
    if (!isUsedDynamicUpdate)
        return;
    for (MeshRenderer* renderer : Object().GetAllInChildren<MeshRenderer>())
        _splashAreasTrans.push_back(&renderer->Transform());
}

void RainSplashManager::Update(float)
{
    constexpr std::size_t count = 9, middle = 4;
    if (!followTarget || _splashAreasTrans.size() < count)
        return;
    const auto areas = std::span(_splashAreasTrans).first(count);
    const Vector3 target = followTarget->Position();
    // A NaN target would lie in no area and then become the centre of all nine.
    if (!IsFinite(target) || std::ranges::any_of(areas, [](const auto& area) { return !area; }))
        return;

    const auto found = std::ranges::find_if(areas, [&](const auto& area) {
        const Vector3 way = target - area->Position();
        return std::abs(way.x) < areaSize / 2 && std::abs(way.z) < areaSize / 2;
    });
    if (found == areas.begin() + middle)
        return;
    // With areas of 40 around 0, a target at x 21 lies in area 5, whose centre at 40 becomes the
    // new middle. A target in no area, or exactly on a border, is the centre itself. The position
    // is copied, as the loop moves that area too.
    const Vector3 center = found != areas.end() ? (*found)->Position() : target;
    for (std::size_t k = 0; k < count; ++k) {
        const auto column = static_cast<float>(k % 3) - 1, row = static_cast<float>(k / 3) - 1;
        areas[k]->SetPosition({center.x + column * areaSize, target.y + 0.1f, center.z + row * areaSize});
    }
}

void RainsplashBox::Start()
{
    Transform().SetLocalRotation(Quaternion::Identity());
    TakeMesh<RainSplashManager>(*this);
}

}   // namespace world
