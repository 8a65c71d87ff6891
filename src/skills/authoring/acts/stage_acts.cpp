/*
 * Starts camera motions, image effects and sounds when a timeline triggers them. The camera and
 * audio acts load their clip once, when built, and reuse it at each trigger, while the image
 * effect takes all it needs from the record. Camera work goes through the shared CameraMgr and is
 * skipped when there is none.
 */
#include "skills/authoring/acts/stage_acts.h"

#include "engine/core/log.h"
#include "skills/authoring/skill_helper.h"
#include "world/camera/effects/camera_mgr.h"

namespace skills {

SkillActCameraAnimation::SkillActCameraAnimation(std::shared_ptr<Record> record, Actor player)
    : ActOf(std::move(record), std::move(player)), m_animation(SkillHelper::Load<AnimationClip>(Data->CameraAnimation))
{}

void SkillActCameraAnimation::Trigger()
{
    world::CameraMgr* camera = world::CameraMgr::Instance();
    if (!camera)
        return;
    camera->Reset();
    if (Data->ShakeType == SkillActCameraShakeType::Animation) {
        camera->PlayCameraAnimation(m_animation);
    } else if (Data->ShakeType == SkillActCameraShakeType::Shake) {
        camera->PlayCameraShake(Data->ShakeTime, Data->Reduction, Data->ShakeAmount);
    } else {
        camera->PlayCameraPush(Data->ShakeTime, Data->IncreaseTime, Data->ReductionTime, Data->Increase,
                               Data->Reduction, Data->ShakeAmount);
    }
}

SkillActRecord SkillActCameraAnimation::GetActDataBase()
{
    // Only the Animation kind depends on the clip. A shake or push is saved without one, and its
    // clip name is cleared, so that the record doesn't keep a name that failed to load.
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
    // These counts must cover the indexes read below: p[2] is the last for a blur, p[6] for a
    // vignette. Any other type needs 0, passes the size check, and then ends at the null camera
    // without a warning.
    const std::size_t needed = type == Type::RadialBlur ? 3 : type == Type::Vignette || type == Type::Vignette2 ? 7 : 0;
    if (Data->Para.size() < needed) {
        return Log::Warning("SkillActImageEffect: " + ToText(needed) + " numbers expected in Para, found " +
                            ToText(Data->Para.size()));
    }
    world::CameraMgr* camera = needed > 0 ? world::CameraMgr::Instance() : nullptr;
    if (!camera)
        return;
    const std::vector<float>& p = Data->Para;
    if (type == Type::RadialBlur)
        camera->PlayRadialBlurExr(p[0], p[1], p[2]);
    else if (type == Type::Vignette)
        camera->PlayVignette(p[0], p[1], p[2], p[3], p[4], p[5], p[6]);
    else
        camera->PlayVignette2(p[0], p[1], p[2], p[3], p[4], p[5], p[6]);
}

SkillActAudio::SkillActAudio(std::shared_ptr<Record> record, Actor player)
    : ActOf(std::move(record), std::move(player)), m_audio(SkillHelper::Load<AudioClip>(Data->AudioName))
{}

void SkillActAudio::Trigger()
{
    if (m_audio) {
        // The clip's own length is passed along with the record's fades.
        m_player->PlayAudio(m_audio.Get(), Data->FadeInLength, Data->FadeOutLength, m_audio->Length(), Data->Volume,
                            Data->AudioType);
    }
}

}   // namespace skills
