/*
 * Ties the members of every act record to the names under which scripts and skill-act files know
 * them. Each Describe receives the ClassRecord of its own type and registers one entry per field;
 * it runs no act and changes no record. The quoted names are therefore the data format: a member
 * can be renamed freely, its string cannot without touching the stored data. A field left out here
 * keeps its default from act_records.h as far as this description goes.
 */
#include "skills/authoring/acts/act_records.h"

namespace skills {

void SkillActPauseData::Describe(ClassRecord<SkillActPauseData>& c)
{
    c.Field("LifeTime", &SkillActPauseData::LifeTime);
}

void SkillActActorEffectData::Describe(ClassRecord<SkillActActorEffectData>& c)
{
    c.Field("EffectData", &SkillActActorEffectData::EffectData);
    c.Field("AttachToActor", &SkillActActorEffectData::AttachToActor);
    c.Field("SyncDestroy", &SkillActActorEffectData::SyncDestroy);
}

void SkillActScreenEffectData::Describe(ClassRecord<SkillActScreenEffectData>& c)
{
    c.Field("EffectData", &SkillActScreenEffectData::EffectData);
    c.Field("SyncDestroy", &SkillActScreenEffectData::SyncDestroy);
}

void SkillActFlyEffectData::Describe(ClassRecord<SkillActFlyEffectData>& c)
{
    c.Field("EffectData", &SkillActFlyEffectData::EffectData);
    c.Field("DefaultPoint", &SkillActFlyEffectData::DefaultPoint);
    // The fly act drops points that IsUsable rejects, so the flight may bend fewer times than this
    // list is long.
    c.Field("ReferencePoints", &SkillActFlyEffectData::ReferencePoints);
    c.Field("Pow", &SkillActFlyEffectData::Pow);
    // Counted from 1: 1 is the first target. 0 or a number past the last target finds none, and
    // the flight ends at DefaultPoint.
    c.Field("AttackIndex", &SkillActFlyEffectData::AttackIndex);
    c.Field("TargetPoint", &SkillActFlyEffectData::TargetPoint);
}

void SkillActLineData::Describe(ClassRecord<SkillActLineData>& c)
{
    c.Field("EffectData", &SkillActLineData::EffectData);
    c.Field("TargetPoint", &SkillActLineData::TargetPoint);
    c.Field("SyncDestroy", &SkillActLineData::SyncDestroy);
    // A number outside None to Chain makes the act draw nothing at all, not even the first line.
    c.Field("LineType", &SkillActLineData::LineType);
}

void SkillActAreaWarningData::Describe(ClassRecord<SkillActAreaWarningData>& c)
{
    c.Field("Offset", &SkillActAreaWarningData::Offset);
    c.Field("Rotation", &SkillActAreaWarningData::Rotation);
    c.Field("Scale", &SkillActAreaWarningData::Scale);
    // Also the index into the template names in SkillActAreaWarning::LoadPrefab, so the enum and
    // that table must keep the same order.
    c.Field("AreaWarningType", &SkillActAreaWarningData::AreaWarningType);
    c.Field("Time", &SkillActAreaWarningData::Time);
}

void SkillActFollowingEffectData::Describe(ClassRecord<SkillActFollowingEffectData>& c)
{
    c.Field("EffectName", &SkillActFollowingEffectData::EffectName);
    c.Field("Distance", &SkillActFollowingEffectData::Distance);
    c.Field("Speed", &SkillActFollowingEffectData::Speed);
    // The act writes this one back: on Trigger and on saving it becomes the bind point's present
    // local position.
    c.Field("Offset", &SkillActFollowingEffectData::Offset);
}

void SkillActAnimationData::Describe(ClassRecord<SkillActAnimationData>& c)
{
    c.Field("Animation", &SkillActAnimationData::Animation);
}

void SkillActShaderEffectData::Describe(ClassRecord<SkillActShaderEffectData>& c)
{
    c.Field("Hit", &SkillActShaderEffectData::Hit);
    c.Field("MainColor", &SkillActShaderEffectData::MainColor);
    c.Field("FresnelPower", &SkillActShaderEffectData::FresnelPower);
    c.Field("FresnelColor", &SkillActShaderEffectData::FresnelColor);
    // A preset replaces the colours but not the times. With 7, Hit and the colours above are
    // ignored, while LifeTime and TweenDuration still count.
    c.Field("ColorId", &SkillActShaderEffectData::ColorId);
    c.Field("LifeTime", &SkillActShaderEffectData::LifeTime);
    c.Field("TweenDuration", &SkillActShaderEffectData::TweenDuration);
    c.Field("SyncDestroy", &SkillActShaderEffectData::SyncDestroy);
}

void ChangeMaterialData::Describe(ClassRecord<ChangeMaterialData>& c)
{
    // Not an act record: it has no kind and lives by value inside the list of
    // SkillActChangeMaterialData.
    c.Value();
    c.Field("Render", &ChangeMaterialData::Render);
    c.Field("Material", &ChangeMaterialData::Material);
}

void SkillActChangeMaterialData::Describe(ClassRecord<SkillActChangeMaterialData>& c)
{
    c.Field("LifeTime", &SkillActChangeMaterialData::LifeTime);
    c.Field("MaterialDatas", &SkillActChangeMaterialData::MaterialDatas);
}

void SkillActChangeFaceData::Describe(ClassRecord<SkillActChangeFaceData>& c)
{
    c.Field("FaceConfig", &SkillActChangeFaceData::FaceConfig);
}

void SkillActScaleData::Describe(ClassRecord<SkillActScaleData>& c)
{
    c.Field("Scale", &SkillActScaleData::Scale);
    // The three times follow one another as change, hold, revert. With the defaults of 1 each, the
    // way back begins 2 seconds after the trigger and ends after 3.
    c.Field("ChangeTime", &SkillActScaleData::ChangeTime);
    c.Field("RevertTime", &SkillActScaleData::RevertTime);
    c.Field("LifeTime", &SkillActScaleData::LifeTime);
}

void SkillActShadowData::Describe(ClassRecord<SkillActShadowData>& c)
{
    c.Field("Interval", &SkillActShadowData::Interval);
    c.Field("LifeCycle", &SkillActShadowData::LifeCycle);
    c.Field("FadeSpeed", &SkillActShadowData::FadeSpeed);
    c.Field("LifeTime", &SkillActShadowData::LifeTime);
}

void SkillActMoveData::Describe(ClassRecord<SkillActMoveData>& c)
{
    // At 0 the actor is at the far end at once.
    c.Field("LifeTime", &SkillActMoveData::LifeTime);
    c.Field("Distance", &SkillActMoveData::Distance);
}

void SkillActCameraAnimationData::Describe(ClassRecord<SkillActCameraAnimationData>& c)
{
    c.Field("ShakeType", &SkillActCameraAnimationData::ShakeType);
    c.Field("CameraAnimation", &SkillActCameraAnimationData::CameraAnimation);
    c.Field("ShakeTime", &SkillActCameraAnimationData::ShakeTime);
    c.Field("ShakeAmount", &SkillActCameraAnimationData::ShakeAmount);
    c.Field("Reduction", &SkillActCameraAnimationData::Reduction);
    c.Field("Increase", &SkillActCameraAnimationData::Increase);
    c.Field("ReductionTime", &SkillActCameraAnimationData::ReductionTime);
    c.Field("IncreaseTime", &SkillActCameraAnimationData::IncreaseTime);
}

void SkillActImageEffectData::Describe(ClassRecord<SkillActImageEffectData>& c)
{
    c.Field("ImageEffectType", &SkillActImageEffectData::ImageEffectType);
    // Read by position, and the positions depend on ImageEffectType. The default suits RadialBlur:
    // time 2, speed 0.01, strength 0.14; a vignette has seven values.
    c.Field("Para", &SkillActImageEffectData::Para);
}

void SkillActAudioData::Describe(ClassRecord<SkillActAudioData>& c)
{
    c.Field("AudioName", &SkillActAudioData::AudioName);
    c.Field("FadeInLength", &SkillActAudioData::FadeInLength);
    c.Field("FadeOutLength", &SkillActAudioData::FadeOutLength);
    c.Field("Volume", &SkillActAudioData::Volume);
    c.Field("AudioType", &SkillActAudioData::AudioType);
}

}   // namespace skills
