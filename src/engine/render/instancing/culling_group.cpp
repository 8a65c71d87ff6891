/*
 * Keeps a frustum verdict for each sphere in use of each living group and reports those that flip.
 * A group enters a shared list when it is constructed and leaves it when it is destroyed. JudgeAll
 * walks that list; a group with a camera builds one SphereTest from it and runs its spheres
 * through.
 */
#include "engine/render/instancing/culling_group.h"

#include "engine/core/log.h"

namespace engine {

namespace {

std::vector<CullingGroup*>& CullingGroups()
{
    // Not freed, so that a group destroyed during static destruction still finds the list.
    static auto& groups = *new std::vector<CullingGroup*>;
    return groups;
}

/// Frustum::Touches for thousands in a row. The planes are stored by coordinate, so that the compiler vectorizes the test.
class SphereTest
{
public:
    explicit SphereTest(const Frustum& frustum)
    {
        for (std::size_t i = 0; i < Lanes; ++i) {
            const Plane& plane = frustum.planes[i % std::size(frustum.planes)];
            m_x[i] = plane.normal.x;
            m_y[i] = plane.normal.y;
            m_z[i] = plane.normal.z;
            m_distance[i] = plane.distance;
        }
    }

    bool operator()(const Sphere& sphere) const
    {
        const Vector3& c = sphere.center;
        // No early exit: a branch in each lane would keep the loop from running as one vector
        // operation.
        int isOutside = 0;
        for (std::size_t i = 0; i < Lanes; ++i)
            isOutside |= m_x[i] * c.x + m_y[i] * c.y + m_z[i] * c.z + m_distance[i] < -sphere.radius;
        return !isOutside;
    }

private:
    static constexpr std::size_t Lanes = 8;   // two planes come twice
    float m_x[Lanes], m_y[Lanes], m_z[Lanes], m_distance[Lanes];
};

}   // namespace

CullingGroup::CullingGroup(const std::vector<Sphere>& spheres) : m_spheres(spheres)
{
    CullingGroups().push_back(this);
}

CullingGroup::~CullingGroup()
{
    std::erase(CullingGroups(), this);
}

void CullingGroup::JudgeAll()
{
    // A callback may construct a group, which can reallocate the list, so size and element are
    // read afresh each round.
    for (std::size_t i = 0; i < CullingGroups().size(); ++i)
        CullingGroups()[i]->Judge();
}

void CullingGroup::Judge()
{
    if (!targetCamera)
        return;
    const SphereTest touches(Frustum(targetCamera->Projection() * targetCamera->View()));
    // Verdicts beyond the last sphere stay as they are.
    for (std::size_t i = 0; i < std::min(m_verdicts.size(), m_spheres.size()); ++i) {
        const bool isVisible = touches(m_spheres[i]);
        if (isVisible == IsVisible(i))
            continue;
        // Stored before the callback runs, which may already ask IsVisible.
        m_verdicts[i] = isVisible;
        if (onStateChanged)
            RunLogged([&] { onStateChanged({i, isVisible}); });
    }
}

}   // namespace engine
