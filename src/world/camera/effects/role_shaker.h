#pragma once

#include "engine/core/scene/game_object.h"
#include "script/script_registry.h"

namespace world {

using namespace engine;

/// The jolt of a model that is hit: it swells a little, and runs round a shrinking horizontal circle.
class RoleShakeMotion
{
public:
    float _duration = 0.3f;          // seconds
    float _scaleStrength = 0.01f;    // the extra size at the start, as a share; half of it is left at the end
    float _offsetStrength = 0.05f;   // the radius at the start, in the world's units
    float _rotateTimes = 3;          // turns round the circle

protected:
    void Restart(float duration, float scaleStrength, float offsetStrength, float rotateTimes);
    void RememberRest(const engine::Transform& model);
    void PutToRest(engine::Transform& model) const;
    /// Gives the model the pose of `_time`. At the duration that is the resting pose, and it returns false.
    bool Pose(engine::Transform& model);

    float _time = 0;     // seconds
    Vector3 _oriScale;   // local, as the next
    Vector3 _oriPos;
};

/// Jolts its object, a model below a character's root, while its child "hud" stays in place. The resting pose is that at
/// its creation. Disabled while it rests; without a parent it destroys itself.
class RoleShaker final : public Component, public RoleShakeMotion
{
public:
    static void Describe(ClassRecord<RoleShaker>& c);

    /// Starts anew during a shake.
    void Play(float duration, float scaleStrength, float offsetStrength, float rotateTimes);

private:
    void Created() override;
    void Update(float dt) override;
    void PlaceHud();

    Handle<engine::Transform> _hud;
    Vector3 _hudRePos;     // from the parent, in the world,
    float _hudScale = 1;   // while the parent had this scale along y
};

/// The same motion at any time, for an editor that scrubs a timeline.
class RoleShakerEditorMgr final : public RoleShakeMotion
{
public:
    static RoleShakerEditorMgr& Instance();

    /// Takes the player's present pose as its resting pose.
    void SetData(GameObject* player, float duration, float scaleStrength, float offsetStrength, float rotateTimes);
    /// Seconds; from the duration on, the resting pose.
    void SetTimeAt(float nowTimeVal);
    /// Applies the pose of the time that was set last; it doesn't advance.
    void Update(float deltaTime);

private:
    void Prepare();

    inline static std::unique_ptr<RoleShakerEditorMgr> m_pInstance;

    Handle<GameObject> _player;
    Handle<Transform> transform;
};

void DescribeRoleShake(script::ScriptRegistry& r);

}   // namespace world
