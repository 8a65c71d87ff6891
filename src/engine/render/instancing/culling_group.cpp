#include "engine/render/instancing/culling_group.h"

#include "engine/core/log.h"

namespace engine {

namespace {

std::vector<CullingGroup*>& CullingGroups()
{
    static auto& groups = *new std::vector<CullingGroup*>;
    return groups;
}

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
    for (std::size_t i = 0; i < CullingGroups().size(); ++i)
        CullingGroups()[i]->Judge();
}

void CullingGroup::Judge()
{
    if (!targetCamera)
        return;
    const Frustum frustum(targetCamera->Projection() * targetCamera->View());
    for (std::size_t i = 0; i < std::min(m_verdicts.size(), m_spheres.size()); ++i) {
        const bool isVisible = frustum.Touches(m_spheres[i]);
        if (isVisible == IsVisible(i))
            continue;
        m_verdicts[i] = isVisible;
        if (onStateChanged)
            RunLogged([&] { onStateChanged({i, isVisible}); });
    }
}

}   // namespace engine
