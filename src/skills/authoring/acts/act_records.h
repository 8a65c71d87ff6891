#pragma once

#include "engine/maths/color.h"
#include "skills/animation_data.h"
#include "skills/authoring/actor_voices.h"
#include "skills/authoring/acts/skill_effect.h"
#include "skills/authoring/skill_act_data.h"

// The records of the kinds of acts, field for field as skill-act files hold them. Times are seconds, angles degrees.
// Templates, clips and materials are named as SkillHelper::Load finds them.
namespace skills {

template <SkillActType Kind>
struct ActRecord : SkillActDataBase
{
    static constexpr SkillActType kind = Kind;

    ActRecord() : SkillActDataBase(Kind) {}
};

/// A freeze of the actor's animation and effects.
struct SkillActPauseData final : ActRecord<SkillActType::Pause>
{
    static void Describe(ClassRecord<SkillActPauseData>& c);

    float LifeTime = 0.1f;
};

// Acts that make effect objects.

struct SkillActActorEffectData final : ActRecord<SkillActType::ActorEffect>
{
    static void Describe(ClassRecord<SkillActActorEffectData>& c);
    std::string GetFx() const override { return EffectData.EffectName; }

    SkillEffectData EffectData;
    bool AttachToActor = false;   // else it stays where it appeared
    bool SyncDestroy = true;      // it ends with the timeline, not by its own life time
};

struct SkillActScreenEffectData final : ActRecord<SkillActType::ScreenEffect>
{
    static void Describe(ClassRecord<SkillActScreenEffectData>& c);

    SkillEffectData EffectData;
    bool SyncDestroy = true;   // it doesn't end by its own life time; the timeline's end takes it in any case
};

struct SkillActFlyEffectData final : ActRecord<SkillActType::FlyEffect>
{
    static void Describe(ClassRecord<SkillActFlyEffectData>& c);
    std::string GetFx() const override { return EffectData.EffectName; }

    SkillEffectData EffectData;             // its life time is that of the flight
    Vector3 DefaultPoint;                   // the end without a target, in the actor's axes
    std::vector<Vector3> ReferencePoints;   // bend the way; in the same axes
    float Pow = 1;                          // above 1 it starts slowly
    int AttackIndex = 1;                    // which target of the timeline, from 1
    std::string TargetPoint = "pa_position";
};

struct SkillActLineData final : ActRecord<SkillActType::Line>
{
    static void Describe(ClassRecord<SkillActLineData>& c);
    std::string GetFx() const override { return EffectData.EffectName; }

    /// The first line always runs from the actor to the first target.
    enum class SkillLineType
    {
        None,
        Ejection,   // and one from there to each other target
        Chain       // and on from target to target
    };

    SkillEffectData EffectData;
    std::string TargetPoint;
    bool SyncDestroy = true;   // not read
    SkillLineType LineType = SkillLineType::None;
};

struct SkillActAreaWarningData final : ActRecord<SkillActType::AreaWarning>
{
    static void Describe(ClassRecord<SkillActAreaWarningData>& c);

    enum class SkillActAreaWarningType
    {
        Null,
        Rect,
        Circle,
        Fan45,
        Fan90,
        Fan135,
        Fan180
    };

    Vector3 Offset;     // x to the actor's right, z ahead
    Vector3 Rotation;   // on top of the actor's
    Vector3 Scale;      // x and y: a rectangle's width and length; x: the radius of the others
    SkillActAreaWarningType AreaWarningType = SkillActAreaWarningType::Null;
    float Time = 1;
};

/// An effect on the bind point "pa_follow", which trails the actor as an FxFollowingTarget does.
struct SkillActFollowingEffectData final : ActRecord<SkillActType::FollowingEffect>
{
    static void Describe(ClassRecord<SkillActFollowingEffectData>& c);

    std::string EffectName;
    float Distance = 0.2f;
    float Speed = 5.5f;
    Vector3 Offset;
};

// Acts on the actor.

struct SkillActAnimationData final : ActRecord<SkillActType::AnimationQueue>
{
    static void Describe(ClassRecord<SkillActAnimationData>& c);

    std::vector<AnimationData> Animation;
};

struct SkillActShaderEffectData final : ActRecord<SkillActType::ShaderEffect>
{
    static void Describe(ClassRecord<SkillActShaderEffectData>& c);

    float Hit = 0;
    Color MainColor;
    float FresnelPower = 0;
    Color FresnelColor;
    int ColorId = 0;   // 1 to 12: a preset in place of the four above
    float LifeTime = 0;
    float TweenDuration = 0;
    bool SyncDestroy = true;   // not read
};

struct ChangeMaterialData
{
    static void Describe(ClassRecord<ChangeMaterialData>& c);

    std::string Render;   // the object of a skinned renderer in the model
    std::string Material;
};

struct SkillActChangeMaterialData final : ActRecord<SkillActType::ChangeMaterial>
{
    static void Describe(ClassRecord<SkillActChangeMaterialData>& c);

    float LifeTime = 0;
    std::vector<ChangeMaterialData> MaterialDatas;
};

struct SkillActChangeFaceData final : ActRecord<SkillActType::ChangeFace>
{
    static void Describe(ClassRecord<SkillActChangeFaceData>& c);

    std::string FaceConfig;   // a preset of PlayerFace
};

struct SkillActScaleData final : ActRecord<SkillActType::Scale>
{
    static void Describe(ClassRecord<SkillActScaleData>& c);

    float Scale = 1;
    float ChangeTime = 1;
    float RevertTime = 1;
    float LifeTime = 1;   // between the two
};

/// Afterimages.
struct SkillActShadowData final : ActRecord<SkillActType::Shadow>
{
    static void Describe(ClassRecord<SkillActShadowData>& c);

    float Interval = 0.1f;
    float LifeCycle = 2;   // of each
    float FadeSpeed = 10;
    float LifeTime = 0;   // how long new ones come
};

struct SkillActMoveData final : ActRecord<SkillActType::Move>
{
    static void Describe(ClassRecord<SkillActMoveData>& c);

    float LifeTime = 0;
    float Distance = 0;   // ahead
};

// Acts on camera and sound.

enum class SkillActCameraShakeType
{
    Animation,
    Shake,
    Push
};

struct SkillActCameraAnimationData final : ActRecord<SkillActType::CameraAnimation>
{
    static void Describe(ClassRecord<SkillActCameraAnimationData>& c);

    SkillActCameraShakeType ShakeType = SkillActCameraShakeType::Animation;
    std::string CameraAnimation;   // a clip
    float ShakeTime = 1;           // of a push: how long it stays
    float ShakeAmount = 0.7f;      // units
    float Reduction = 0.01f;       // of a shake: units lost a frame; of a push: the exponent of its way back
    float Increase = 1;            // the exponent of its way there
    float ReductionTime = 1;
    float IncreaseTime = 1;
};

struct SkillActImageEffectData final : ActRecord<SkillActType::ImageEffect>
{
    static void Describe(ClassRecord<SkillActImageEffectData>& c);

    enum class ActImageEffectType
    {
        RadialBlur,   // time, speed, strength
        Vignette,     // time, speed, red, green, blue, alpha, darkness
        Vignette2     // the same
    };

    ActImageEffectType ImageEffectType = ActImageEffectType::RadialBlur;
    std::vector<float> Para{2, 0.01f, 0.14f};
};

struct SkillActAudioData final : ActRecord<SkillActType::Audio>
{
    static void Describe(ClassRecord<SkillActAudioData>& c);
    std::string GetAudio() const override { return AudioName; }

    std::string AudioName;
    float FadeInLength = 0;
    float FadeOutLength = 0;
    float Volume = 1;   // 0 to 1
    SkillActAudioType AudioType = SkillActAudioType::_3D;
};

}   // namespace skills
