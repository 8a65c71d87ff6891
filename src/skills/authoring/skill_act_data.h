#pragma once

#include "engine/core/classes/class_record.h"

namespace skills {

using namespace engine;

/// The kinds of acts. Files store the numbers.
enum class SkillActType
{
    None = 0,
    ActorEffect = 1,
    AnimationQueue = 2,
    CameraAnimation = 3,
    Audio = 4,
    ShaderEffect = 5,
    ImageEffect = 6,
    ScreenEffect = 7,
    FlyEffect = 8,
    Line = 9,
    AreaWarning = 10,
    ChangeMaterial = 11,
    ChangeFace = 12,
    Pause = 13,
    FollowingEffect = 14,
    Scale = 15,
    Shadow = 16,
    Move = 999
};

/// What a file says about one act. The records of the kinds are in acts/act_records.h.
struct SkillActDataBase
{
    static void Describe(ClassRecord<SkillActDataBase>& c);

    explicit SkillActDataBase(SkillActType type) : ActType(type) {}
    virtual ~SkillActDataBase() = default;

    /// The names of the effect template and the audio clip that it uses; empty for none.
    virtual std::string GetFx() const { return {}; }
    virtual std::string GetAudio() const { return {}; }

    float TriggerTime = 0;   // seconds on the timeline
    const SkillActType ActType;
};

using SkillActRecord = std::shared_ptr<SkillActDataBase>;

/// One timeline, as a skill-act file holds it: the life time, then for each act its kind and its record. No line feed
/// follows the last line.
///
///     1.5
///     13
///     {"TriggerTime":0.4,"LifeTime":0.1}
struct SkillActEntityData
{
    static void Describe(ClassRecord<SkillActEntityData>& c);

    /// Skips records of unknown kinds. Throws, naming the line, for a kind that is no number and for a record that is
    /// missing or no JSON.
    static std::shared_ptr<SkillActEntityData> Parse(std::string_view text);
    std::string ToString() const;

    float LifeTime = 3;       // seconds; 0 or less: endless
    float Acceleration = 1;   // PauseCompensation, as of Parse
    std::vector<SkillActRecord> SkillActDatas;
};

/// The speed at which all that plays outside the freezes fits into the life time; 1 when they take all of it.
float PauseCompensation(float lifeTime, float pauseTotal);

}   // namespace skills
