#pragma once

#include "engine/assets/template.h"
#include "world/render/crowds/animation_instancing.h"

namespace world {

/// A spectator: the figure beside it fades to a random animation every 3 to 5 seconds. Needs a SceneAudienceMgr.
class SceneAudience final : public Component
{
public:
    static void Describe(ClassRecord<SceneAudience>& c);

    /// One that comes late changes in every frame until `playTime` has caught up.
    void RadomAction();
    void Tick() { RadomAction(); }

    StoredObject instancePrefab;   // for map tools
    float playTime = 0;            // the game time of the next change

private:
    void Start() override;

    Handle<AnimationInstancing> m_ani;
};

class SceneAudienceMgr final : public Component
{
public:
    static void Describe(ClassRecord<SceneAudienceMgr>&) {}

    /// The last one that was created; null when that is gone.
    static SceneAudienceMgr* Instance() { return s_instance.Get(); }
    void Add(SceneAudience& audience) { m_audiences.emplace_back(&audience); }

private:
    void Created() override { s_instance = this; }
    void Update(float dt) override;

    inline static Handle<SceneAudienceMgr> s_instance;
    std::vector<Handle<SceneAudience>> m_audiences;
};

/// Starts the figure beside it at a random frame, so that flags don't wave in step.
class SceneFlagAnimationStartRadomly final : public Component
{
public:
    static void Describe(ClassRecord<SceneFlagAnimationStartRadomly>&) {}

private:
    void Start() override;
};

}   // namespace world
