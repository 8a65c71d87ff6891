/*
 * Gives scripts a single spawner, which sends crowd figures to their manager and copies other
 * templates directly.
 */
#include "world/render/crowds/spawner.h"

#include "world/render/crowds/animation_instancing_mgr.h"

namespace world {

void Spawner::Describe(ClassRecord<Spawner>& c)
{
    c.Static("Init", &Spawner::Init);
    c.Method("CreateInstance", &Spawner::CreateInstance);
}

Spawner* Spawner::Init()
{
    // The handle is empty at first and again once its spawner is gone; searching the scene first
    // avoids adding a second one.
    if (!s_instance)
        s_instance = Scene::FindComponent<Spawner>();
    if (!s_instance) {
        GameObject& object = GameObject::Create("InstancingSpawner");
        object.KeepOverSceneLoads();
        s_instance = &object.Add<Spawner>();
    }
    return s_instance.Get();
}

GameObject* Spawner::CreateInstance(const GameObject& prefab)
{
    return prefab.Get<AnimationInstancing>() ? AnimationInstancingMgr::CreateInstance(prefab) : &Instantiate(prefab);
}

}   // namespace world
