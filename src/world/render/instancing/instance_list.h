#pragma once

#include "engine/core/scene/game_object.h"
#include "engine/render/instancing/culling_group.h"
#include "world/render/instancing/packages.h"

namespace world {

/// What a prop and a crowd figure have in common: a sphere, a verdict on it, and a level of detail.
class InstancedObject : public Component
{
public:
    Sphere boundingSpere() const { return {Object().Position(), m_radius}; }

    /// Whether it is enabled, and the main camera saw its sphere in the last frame.
    bool visible = true;
    int lodLevel = 0;
    float lodFrequencyCount = 0;          // seconds since the level was chosen
    float lodCalculateFrequency = 0.5f;   // seconds between two choices

    // All instances of a mesh are drawn with these of the last one that was registered.
    ShadowCastingMode shadowCastingMode = ShadowCastingMode::Off;
    bool receiveShadow = false;
    int layer = 0;   // the object's, at its creation

protected:
    template <class T>
    static void DescribeInstance(ClassRecord<T>& c)
    {
        c.Field("shadowCastingMode", &T::shadowCastingMode);
        c.Field("receiveShadow", &T::receiveShadow);
        c.Field("lodCalculateFrequency", &T::lodCalculateFrequency);
        c.Property("lodLevel", &T::lodLevel);
        c.Property("visible", &T::visible);
    }

    void Enabled() override { visible = m_isRunning = true; }
    void Disabled() override { visible = m_isRunning = false; }

    /// Chooses among so many levels, one at least, when it is time to. Returns whether it was.
    bool UpdateLod(const Vector3& cameraPosition, const Vector3& position, std::size_t levels, float dt)
    {
        lodFrequencyCount += dt;
        if (!(lodFrequencyCount > lodCalculateFrequency))
            return false;
        const Vector3 way = position - cameraPosition;
        const float squared = Dot(way, way);
        lodLevel = std::min(squared < 50 ? 0 : squared < 500 ? 1 : 2, static_cast<int>(levels) - 1);
        lodFrequencyCount = 0;
        return true;
    }

    /// The longest edge of a box around these and the unit cube at the origin.
    static float RadiusAround(std::span<const Bounds> boxes);
    void CopySettingsTo(VertexCache& cache) const;
    /// Brings the sphere's radius up to date, in every frame.
    virtual void Measure(const engine::Transform& /*own*/) {}

    float m_radius = 1;

private:
    friend class InstanceList;

    bool m_isRunning = false;
};

/// A manager's instances in the order of their registration. Sphere k, and its verdict, are always those of the k-th.
class InstanceList
{
public:
    InstanceList();

    void Add(InstancedObject& instance);
    /// A destroyed instance leaves by itself.
    void Remove(InstancedObject& instance);
    void Clear();

    /// Has the main camera judge from now on, and returns its position; none without one.
    std::optional<Vector3> FollowMainCamera();

    /// Brings spheres and `visible` up to date, and calls `visit` for the visible ones. It must not change the list.
    template <class T, class Visit>
    void ForEachVisible(Visit&& visit)
    {
        std::size_t kept = 0;
        for (std::size_t k = 0, count = m_instances.size(); k < count; ++k) {
            InstancedObject* instance = m_instances[k].instance.Get();
            if (!instance)
                continue;
            if (kept != k) {
                m_instances[kept] = m_instances[k];
                m_cullingGroup.MoveVerdict(k, kept);
            }
            const Transform& transform = *m_instances[kept].transform;
            static_cast<T&>(*instance).Measure(transform);
            m_spheres[kept] = {transform.Position(), instance->m_radius};
            instance->visible = m_cullingGroup.IsVisible(kept++) && instance->m_isRunning;
            if (instance->visible)
                visit(static_cast<T&>(*instance));
            assert(m_instances.size() == count);
        }
        Resize(kept);
    }

private:
    struct Entry
    {
        Handle<InstancedObject> instance;
        const Transform* transform = nullptr;   // its own, which lives as long
    };

    void Resize(std::size_t count);
    void CullingStateChanged(CullingGroup::Event event);

    std::vector<Entry> m_instances;
    std::vector<Sphere> m_spheres;
    CullingGroup m_cullingGroup{m_spheres};
};

}   // namespace world
