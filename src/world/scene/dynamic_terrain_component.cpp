/*
 * Offers a terrain's four corners and its release to scripts, and takes the area out of the height
 * manager by the id held here.
 */
#include "world/scene/dynamic_terrain_component.h"

#include "engine/core/scene/transform.h"
#include "world/scene/scene_terrain_height_mgr.h"

namespace world {

void DynamicTerrainComponent::Describe(ClassRecord<DynamicTerrainComponent>& c)
{
    c.Field("leftButtom", &DynamicTerrainComponent::leftButtom);
    c.Field("leftTop", &DynamicTerrainComponent::leftTop);
    c.Field("rightTop", &DynamicTerrainComponent::rightTop);
    c.Field("rightButtom", &DynamicTerrainComponent::rightButtom);
    c.Method("Build", &DynamicTerrainComponent::Build);
    c.Method("Release", &DynamicTerrainComponent::Release);
}

void DynamicTerrainComponent::Release()
{
    // Without a manager there is nothing to remove from; the id keeps its value either way.
    if (SceneTerrainHeightMgr* manager = SceneTerrainHeightMgr::Instance())
        manager->RemoveSRA(m_iRectID);
}

Vector3 DynamicTerrainComponent::WorldOffset(const Vector3& p) const
{
    // The height p.y is dropped: (2, 5, 3) gives 3 * Forward + 2 * Right.
    return p.z * Transform().Forward() + p.x * Transform().Right();
}

}   // namespace world
