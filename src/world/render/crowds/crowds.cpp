/*
 * Registers the crowd classes for scripts and offers them one function that clears the animation,
 * crowd and normal instancing managers.
 */
#include "world/render/crowds/crowds.h"

#include "world/render/crowds/animation_instancing_mgr.h"
#include "world/render/crowds/audience.h"
#include "world/render/crowds/instancing_bindpoint_effect.h"
#include "world/render/crowds/spawner.h"
#include "world/render/instancing/normal_instancing.h"

namespace world {

namespace {

template <class Manager>
void ClearManager()
{
    // A manager that doesn't exist is passed over, not created, so scripts may call the release at
    // any time, even before the first figure is made.
    if (Manager* manager = Manager::Instance())
        manager->Clear();
}

void ReleaseInstanceResource()
{
    ClearManager<AnimationManager>();
    ClearManager<AnimationInstancingMgr>();
    ClearManager<NormalInstancingMgr>();
}

}   // namespace

void DescribeCrowds(script::ScriptRegistry& r)
{
    // Records come before those that hold them: BakedAnimationEvent before AnimationInfo, and that
    // before InstanceAnimationInfo.
    r.Class<BakedAnimationEvent>().Class<AnimationInfo>().Class<ExtraBoneInfo>().Class<InstanceAnimationInfo>();
    r.Class<AnimationTexture>().Class<InstanceAnimationData>();
    r.Class<CrowdMeshRendererInfo>().Class<SkinnedMeshRendererInfo>().Class<CrowdLodInfo>();
    r.Class<AnimationInstancing>().Class<AnimationInstancingMgr>().Class<AnimationManager>().Class<Spawner>();
    r.Class<InstancingBindpointEffectData::BindPointInfos>().Class<InstancingBindpointEffectData>();
    r.Class<InstancingBindpointEffect>();
    r.Class<SceneAudience>().Class<SceneAudienceMgr>().Class<SceneFlagAnimationStartRadomly>();

    r.Table("GameUtil").Function("ReleaseInstanceResource", ReleaseInstanceResource);
}

}   // namespace world
