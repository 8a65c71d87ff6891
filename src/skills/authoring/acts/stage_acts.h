#pragma once

#include "skills/authoring/acts/act_records.h"
#include "skills/authoring/skill_act_component.h"

// Acts on camera and sound. They start something, which then runs by itself.
namespace skills {

/// Plays a clip on the camera, shakes it, or pushes it along its view.
class SkillActCameraAnimation final : public ActOf<SkillActCameraAnimationData>
{
public:
    SkillActCameraAnimation(std::shared_ptr<Record> record, Actor player);

    void Trigger() override;
    SkillActRecord GetActDataBase() override;

private:
    AssetRef<AnimationClip> m_animation;
};

/// A radial blur or a vignette. With too few numbers it warns, and does nothing.
class SkillActImageEffect final : public ActOf<SkillActImageEffectData>
{
public:
    using ActOf::ActOf;

    void Trigger() override;
};

/// Plays a clip once, where the actor stands.
class SkillActAudio final : public ActOf<SkillActAudioData>
{
public:
    SkillActAudio(std::shared_ptr<Record> record, Actor player);

    void Trigger() override;
    SkillActRecord GetActDataBase() override { return m_audio ? Saved(Data) : nullptr; }

private:
    AssetRef<AudioClip> m_audio;
};

}   // namespace skills
