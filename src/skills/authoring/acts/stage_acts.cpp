#include "skills/authoring/acts/stage_acts.h"

#include "engine/core/log.h"
#include "skills/authoring/skill_helper.h"

namespace skills {

SkillActCameraAnimation::SkillActCameraAnimation(std::shared_ptr<Record> record, Actor player)
    : ActOf(std::move(record), std::move(player)), m_animation(SkillHelper::Load<AnimationClip>(Data->CameraAnimation))
{}

void SkillActCameraAnimation::Trigger()
{
    // Waits for CameraMgr.
}

SkillActRecord SkillActCameraAnimation::GetActDataBase()
{
    if (!m_animation && Data->ShakeType == SkillActCameraShakeType::Animation)
        return nullptr;
    if (!m_animation)
        Data->CameraAnimation.clear();
    return Saved(Data);
}

void SkillActImageEffect::Trigger()
{
    using Type = Record::ActImageEffectType;
    const Type type = Data->ImageEffectType;
    const std::size_t needed = type == Type::RadialBlur ? 3 : type == Type::Vignette || type == Type::Vignette2 ? 7 : 0;
    if (Data->Para.size() < needed) {
        return Log::Warning("SkillActImageEffect: " + ToText(needed) + " numbers expected in Para, found " +
                            ToText(Data->Para.size()));
    }
    // Waits for CameraMgr.
}

SkillActAudio::SkillActAudio(std::shared_ptr<Record> record, Actor player)
    : ActOf(std::move(record), std::move(player)), m_audio(SkillHelper::Load<AudioClip>(Data->AudioName))
{}

void SkillActAudio::Trigger()
{
    if (m_audio) {
        m_player->PlayAudio(m_audio.Get(), Data->FadeInLength, Data->FadeOutLength, m_audio->Length(), Data->Volume,
                            Data->AudioType);
    }
}

}   // namespace skills
