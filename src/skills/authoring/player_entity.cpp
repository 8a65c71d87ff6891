/*
 * Turns a template's name into a model in the scene and carries out an actor's commands on it:
 * placing, animation, timelines, sounds and tints. The constructor looks up the model and its
 * ActionComponent once, and later calls go through those two handles. Timelines are components
 * added to the model, and each is given a shared pointer to the actor, so an actor that plays them
 * must itself be owned by a std::shared_ptr. Update drives only the sounds. After Destroy the
 * handles are empty, and the calls find no model to work on.
 */
#include "skills/authoring/player_entity.h"

#include "effects/materials/tween_shader_effect.h"
#include "engine/assets/template.h"
#include "engine/core/log.h"
#include "entities/animation/action_component.h"
#include "foundation/scene/ec_ozmic_helper.h"
#include "foundation/scene/transform_extension.h"
#include "skills/authoring/skill_act_entity.h"
#include "skills/authoring/skill_helper.h"
#include "skills/authoring/usable_numbers.h"

namespace skills {

// The strings are the names under which the record offers the members. They are separate from the
// C++ names, so a renamed member keeps its old name here until the string is changed too.
void PlayerEntity::Describe(ClassRecord<PlayerEntity>& c)
{
    c.Constructor<std::string>();
    c.Property("m_player", &PlayerEntity::Model);
    c.Property("m_actionComponent", &PlayerEntity::m_actionComponent);
    c.Property("m_skillAct", &PlayerEntity::m_skillAct);
    c.Property("m_touchAct", &PlayerEntity::m_touchAct);
    c.Property("m_colorId", &PlayerEntity::m_colorId);
    c.Field("PrefabName", &PlayerEntity::PrefabName);
    c.Method("Update", &PlayerEntity::Update);
    c.Method("Destroy", &PlayerEntity::Destroy);
    c.Method("GetPos", &PlayerEntity::GetPos);
    c.Method("GetForward", &PlayerEntity::GetForward);
    c.Method("GetRight", &PlayerEntity::GetRight);
    c.Method("GetUp", &PlayerEntity::GetUp);
    c.Method("SetPosition", &PlayerEntity::SetPosition);
    c.Method("SetRotate", &PlayerEntity::SetRotate);
    c.Method("Reset", &PlayerEntity::Reset);
    c.Method("SetCurSkillAct", &PlayerEntity::SetCurSkillAct);
    c.Method("GetCurSkillAct", &PlayerEntity::GetCurSkillAct);
    c.Method("PlayCurSkill", &PlayerEntity::PlayCurSkill);
    c.Method("StopCurSkill", &PlayerEntity::StopCurSkill);
    c.Method("PlayTouchSkill", &PlayerEntity::PlayTouchSkill);
    c.Method("GetPlayerBindPoint", &PlayerEntity::GetPlayerBindPoint).FixedTable();
    c.Method("GetAllBindPoint", &PlayerEntity::GetAllBindPoint);
    c.Method("PlayAnimation", &PlayerEntity::PlayAnimation);
    c.Method("PlayAnimationByClipName", &PlayerEntity::PlayAnimationByClipName);
    c.Method("SetAnimationSpeed", &PlayerEntity::SetAnimationSpeed);
    c.Method("StopAnimation", &PlayerEntity::StopAnimation);
    c.Method("SetCurrentClipPosition", &PlayerEntity::SetCurrentClipPosition);
    c.Method("GetClipByName", &PlayerEntity::GetClipByName).FixedTable();
    c.Method("GetActionNameByAnimationName", &PlayerEntity::GetActionNameByAnimationName);
    // Ignores the actor: the new source does not go through its m_voices.
    c.Method("CreateAudioSource", [](PlayerEntity&) { return ActorVoices::CreateAudioSource().AudioSource; });
    c.Method("PlayAudio", &PlayerEntity::PlayAudio);
    c.Method("PlayShaderEffect", &PlayerEntity::PlayShaderEffect);
}

// Attaches no timeline, because shared_from_this works only once a std::shared_ptr owns the actor,
// which is after the constructor.
PlayerEntity::PlayerEntity(std::string name) : PrefabName(std::move(name))
{
    const AssetRef<Template> model = SkillHelper::Load<Template>(PrefabName);
    if (model && model->Root()) {
        m_player = &Instantiate(*model->Root());
    } else {
        // The empty object takes the model's place, so that placing and timelines still work. It
        // is created without an ActionComponent being added.
        Log::Error("PlayerEntity: there is no template \"skill_assets/" + PrefabName + '"');
        m_player = &GameObject::Create(PrefabName);
    }
    if (m_player)
        m_actionComponent = m_player->Get<entities::ActionComponent>();
}

void PlayerEntity::Update()
{
    m_voices.Update();
}

// The current timeline ends first, while the model it sits on is still there. A second call finds
// empty handles and passes over the timeline and the model.
void PlayerEntity::Destroy()
{
    SetCurSkillAct(nullptr);
    m_voices.Destroy();
    m_actionComponent = nullptr;
    m_touchAct = nullptr;
    // The member is emptied before the object is destroyed, so whatever calls back into the actor
    // meanwhile already finds it gone. The object is still used after engine::Destroy, which
    // therefore must not free it at once; switching it off takes it out of the scene without
    // waiting.
    if (GameObject* model = std::exchange(m_player, nullptr).Get()) {
        engine::Destroy(model);
        model->SetActive(false);
    }
}

Vector3 PlayerEntity::GetPos() const
{
    return m_player ? m_player->Position() : Vector3();
}

Quaternion PlayerEntity::GetRotation() const
{
    return m_player ? m_player->Transform().Rotation() : Quaternion::Identity();
}

// A position that IsUsable rejects is dropped, and the model stays where it was. SetRotate treats
// its angles the same way.
void PlayerEntity::SetPosition(const Vector3& position)
{
    if (m_player && IsUsable(position))
        m_player->SetPosition(position);
}

void PlayerEntity::SetRotate(const Vector3& degrees)
{
    if (m_player && IsUsable(degrees))
        m_player->Transform().SetEulerAngles(degrees);
}

// Works in the parent's space, unlike SetPosition: below a parent that stands at (5, 0, 0) the
// model ends at (5, 0, 0) in the world, turned as the parent is.
void PlayerEntity::Reset()
{
    if (!m_player)
        return;
    m_player->Transform().SetLocalPosition({});
    m_player->Transform().SetLocalRotation(Quaternion::Identity());
}

// The test for the model comes before shared_from_this, which throws std::bad_weak_ptr when no
// std::shared_ptr owns the actor.
SkillActEntity* PlayerEntity::AttachTimeline(const SkillActEntityData& data)
{
    if (!m_player)
        return nullptr;
    const Handle<SkillActEntity> timeline = &m_player->Add<SkillActEntity>();
    timeline->Init(data, shared_from_this());
    return timeline.Get();
}

void PlayerEntity::SetCurSkillAct(const SkillActEntityData* data)
{
    // Empties the member before the old timeline is destroyed, so GetCurSkillAct cannot return it
    // while it ends. The old one is gone before the new one is attached.
    if (SkillActEntity* before = std::exchange(m_skillAct, nullptr).Get())
        before->Destroy();
    if (data)
        m_skillAct = AttachTimeline(*data);
}

SkillActEntity* PlayerEntity::GetCurSkillAct() const
{
    return m_skillAct.Get();
}

// Without a current timeline this leaves a touch timeline playing. With one, both are stopped
// first, so a second call starts the current timeline afresh.
void PlayerEntity::PlayCurSkill(float delay, int effectLevel)
{
    if (m_skillAct && m_touchAct)
        m_touchAct->Stop();
    StopCurSkill();
    if (m_skillAct)
        m_skillAct->Play(delay, effectLevel);
}

void PlayerEntity::StopCurSkill()
{
    if (m_skillAct)
        m_skillAct->Stop();
}

// Stops both timelines before anything new is set up, since the touch timeline may be the very
// component that is about to be filled again.
void PlayerEntity::PlayTouchSkill(const SkillActEntityData& data)
{
    StopCurSkill();
    if (m_touchAct)
        m_touchAct->Stop();
    // The first call adds a component, and later calls give the same one new data, so repeated
    // touches do not pile up components on the model. SetCurSkillAct destroys and adds instead.
    if (m_touchAct)
        m_touchAct->Init(data, shared_from_this());
    else
        m_touchAct = AttachTimeline(data);
    // No delay, and effect level 3. The handle is still empty here when the actor has no model.
    if (m_touchAct)
        m_touchAct->Play(0, 3);
}

Transform* PlayerEntity::GetPlayerBindPoint(std::string_view name) const
{
    GameObject* found = foundation::ECOzmicHelper::FindChildRecursively(Model(), name);
    return found ? &found->Transform() : nullptr;
}

std::vector<std::string> PlayerEntity::GetAllBindPoint() const
{
    std::vector<std::string> names = foundation::TransformExtension::GetAllBindPointName(Model());
    // Compares exactly and by case: "pa_hand" and "weaponbone_l" stay, while "Pa_hand" and
    // "weaponbone_left" go.
    std::erase_if(names, [](const std::string& name) {
        return !name.starts_with("pa_") && name != "weaponbone_l" && name != "weaponbone_r";
    });
    std::ranges::sort(names);
    return names;
}

entities::ActionComponent* PlayerEntity::Actions() const
{
    return m_actionComponent.Get();
}

void PlayerEntity::PlayAnimation(const std::string& action)
{
    if (m_actionComponent)
        m_actionComponent->PlayAnimation(action);
}

void PlayerEntity::PlayAnimationByClipName(const std::string& clipName)
{
    if (m_actionComponent)
        m_actionComponent->PlayAnimationByClipName(clipName);
}

// A speed that is infinite or not a number is ignored, and the previous speed stays.
void PlayerEntity::SetAnimationSpeed(float speed)
{
    if (m_actionComponent && IsFinite(speed))
        m_actionComponent->SetSpeed(speed);
}

void PlayerEntity::StopAnimation()
{
    if (m_actionComponent)
        m_actionComponent->StopAnimation();
}

void PlayerEntity::SetCurrentClipPosition(float normalizedTime)
{
    if (m_actionComponent)
        m_actionComponent->SetCurrentClipPosition(normalizedTime);
}

// The search goes through the entries in their order and reads Action through each pointer, so no
// entry may be null. The result still belongs to the component's entries: use it at once rather
// than keep it.
const entities::MotiqanAnimationData* PlayerEntity::FindAction(std::string_view action) const
{
    if (!m_actionComponent)
        return nullptr;
    const entities::AnimationEntries& entries = m_actionComponent->animations;
    const auto found = std::ranges::find(entries, action, &entities::MotiqanAnimationData::Action);
    return found == entries.end() ? nullptr : found->get();
}

// Takes the name of an action, not of a clip. Null can mean that there is no such action or that
// its entry has no clip.
AnimationClip* PlayerEntity::GetClipByName(std::string_view action) const
{
    const entities::MotiqanAnimationData* entry = FindAction(action);
    return entry ? entry->clip.Get() : nullptr;
}

// The opposite direction to GetClipByName. The action's name is copied into the result, so it
// stays valid whatever becomes of the entry.
std::optional<std::string> PlayerEntity::GetActionNameByAnimationName(std::string_view clipName) const
{
    const entities::AnimationEntry entry = m_actionComponent ? m_actionComponent->GetAnimationData(clipName) : nullptr;
    return entry ? std::optional(entry->Action) : std::nullopt;
}

void PlayerEntity::PlayAudio(AudioClip* clip, float fadeInLength, float fadeOutLength, float length, float volume,
                             SkillActAudioType type)
{
    // The position is read once, so the call passes on where the model is now, not the model
    // itself. The braces fill the settings by order, and swapped floats would still compile.
    if (m_player)
        m_voices.Play(clip, GetPos(), type, {fadeInLength, fadeOutLength, length, volume});
}

void PlayerEntity::PlayShaderEffect(float hit, const Color& mainColor, float fresnelPower, const Color& fresnelColor,
                                    float length, float tweenDuartion)
{
    // Each call takes the next id, so effects that overlap on one model have different ones. A
    // length of 1.5 and a tween of 0.5 give a total of 2 seconds.
    effects::TweenShaderEffect::Begin(Model(), m_colorId++, 0, length + tweenDuartion, hit, mainColor, fresnelPower,
                                      fresnelColor);
}

}   // namespace skills
