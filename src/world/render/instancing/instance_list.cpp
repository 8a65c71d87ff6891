/*
 * Keeps a manager's instances, their spheres and the culling group's count in step, so that one
 * index means the same instance in all three. Remove leaves a gap at its index, which the next
 * ForEachVisible closes before it shrinks the list through Resize. Between such passes the culling
 * group's events keep `visible` current.
 */
#include "world/render/instancing/instance_list.h"

namespace world {

float InstancedObject::RadiusAround(std::span<const Bounds> boxes)
{
    // Starting from edges of 1 keeps the result at 1 or more, even without boxes. A box from y 0
    // to 4 makes y run from -0.5 to 4, which gives 4.5.
    Bounds all{{}, {0.5f, 0.5f, 0.5f}};
    for (const Bounds& box : boxes) {
        if (IsFinite(box.center) && IsFinite(box.extents))
            all.Grow(box);
    }
    const Vector3 size = all.Size();
    return std::max({size.x, size.y, size.z});
}

void InstancedObject::CopySettingsTo(VertexCache& cache) const
{
    cache.shadowcastingMode = shadowCastingMode;
    cache.receiveShadow = receiveShadow;
    cache.layer = layer;
}

InstanceList::InstanceList()
{
    m_cullingGroup.onStateChanged = [this](CullingGroup::Event event) { CullingStateChanged(event); };
}

void InstanceList::Add(InstancedObject& instance)
{
    m_instances.push_back({&instance, &instance.Transform()});
    m_spheres.push_back(instance.boundingSpere());
    m_cullingGroup.SetCount(m_spheres.size());
}

void InstanceList::Remove(InstancedObject& instance)
{
    for (Entry& entry : m_instances) {
        if (entry.instance.Get() == &instance)
            entry.instance = nullptr;
    }
}

void InstanceList::Clear()
{
    Resize(0);
}

std::optional<Vector3> InstanceList::FollowMainCamera()
{
    Camera* camera = Camera::Main();
    m_cullingGroup.targetCamera = camera;
    return camera ? std::optional(camera->Transform().Position()) : std::nullopt;
}

void InstanceList::Resize(std::size_t count)
{
    m_instances.resize(count);
    m_spheres.resize(count);
    m_cullingGroup.SetCount(count);
}

void InstanceList::CullingStateChanged(CullingGroup::Event event)
{
    // A removed instance keeps its index until the next pass, so the handle may be empty here.
    if (InstancedObject* instance = m_instances[event.index].instance.Get())
        instance->visible = event.isVisible && instance->m_isRunning;
}

}   // namespace world
