#pragma once

#include "engine/animation/animation_clip.h"
#include "engine/core/scene/game_object.h"
#include "engine/maths/color.h"
#include "skills/authoring/actor_voices.h"

namespace entities {
class ActionComponent;
struct MotiqanAnimationData;
}   // namespace entities

namespace skills {

using namespace engine;

class SkillActEntity;
struct SkillActEntityData;

/// The preview actor: a character outside the game world on which timelines are played.
///
///     auto actor = std::make_shared<PlayerEntity>("hero");
///     actor->SetCurSkillAct(SkillHelper::LoadFileFormDefaultPath("slash").get());
///     actor->PlayCurSkill(0, 3);
///
/// Its model lives until Destroy, or ends with the scene. Without a model every operation does nothing, and the actor
/// stands unturned at the origin.
class PlayerEntity : public std::enable_shared_from_this<PlayerEntity>
{
public:
    static void Describe(ClassRecord<PlayerEntity>& c);

    /// An actor without a model.
    PlayerEntity() = default;
    /// Copies the template `name` (SkillHelper::Load). Without one it logs an error, and the model is an empty object.
    explicit PlayerEntity(std::string name);
    PlayerEntity(const PlayerEntity&) = delete;
    PlayerEntity& operator=(const PlayerEntity&) = delete;
    virtual ~PlayerEntity() = default;

    /// The owner calls it every frame.
    virtual void Update();
    /// Ends its timelines, its model and its sounds.
    virtual void Destroy();

    GameObject* Model() const { return m_player.Get(); }
    bool IsGone() const { return !m_player; }

    // In the world.
    Vector3 GetPos() const;
    Quaternion GetRotation() const;
    Vector3 GetForward() const { return GetRotation() * Vector3::Forward(); }
    Vector3 GetRight() const { return GetRotation() * Vector3::Right(); }
    Vector3 GetUp() const { return GetRotation() * Vector3::Up(); }
    void SetPosition(const Vector3& position);
    void SetRotate(const Vector3& degrees);
    /// Puts the model unturned at its parent's origin.
    void Reset();

    // Its two timelines; playing one stops the other.

    /// Replaces the current timeline, without playing it. Null leaves none.
    void SetCurSkillAct(const SkillActEntityData* data);
    SkillActEntity* GetCurSkillAct() const;
    void PlayCurSkill(float delay, int effectLevel);
    void StopCurSkill();
    void PlayTouchSkill(const SkillActEntityData& data);
    /// A further timeline on the model, ready to be played; null without a model.
    SkillActEntity* AttachTimeline(const SkillActEntityData& data);

    /// The model or the first object below it with this name, active or not.
    Transform* GetPlayerBindPoint(std::string_view name) const;
    /// Sorted: the names that begin with "pa_", "weaponbone_l" and "weaponbone_r".
    std::vector<std::string> GetAllBindPoint() const;

    // Through the model's ActionComponent; without one they do nothing.
    void PlayAnimation(const std::string& action);
    void PlayAnimationByClipName(const std::string& clipName);
    void SetAnimationSpeed(float speed);
    void StopAnimation();
    void SetCurrentClipPosition(float normalizedTime);
    /// The first entry with exactly this action; null when there is none.
    const entities::MotiqanAnimationData* FindAction(std::string_view action) const;
    AnimationClip* GetClipByName(std::string_view action) const;
    std::optional<std::string> GetActionNameByAnimationName(std::string_view clipName) const;

    /// Loops the clip for `length` seconds where the model stands now.
    void PlayAudio(AudioClip* clip, float fadeInLength, float fadeOutLength, float length, float volume,
                   SkillActAudioType type);
    /// Tints the model and its rim for `length` + `tweenDuartion` seconds.
    void PlayShaderEffect(float hit, const Color& mainColor, float fresnelPower, const Color& fresnelColor,
                          float length, float tweenDuartion);

    std::string PrefabName;

protected:
    entities::ActionComponent* Actions() const;

private:
    Handle<GameObject> m_player;
    Handle<entities::ActionComponent> m_actionComponent;
    Handle<SkillActEntity> m_skillAct;
    Handle<SkillActEntity> m_touchAct;
    ActorVoices m_voices;
    int m_colorId = 0;   // of the next shader effect
};

using Actor = std::shared_ptr<PlayerEntity>;
using Actors = std::vector<Actor>;

}   // namespace skills
