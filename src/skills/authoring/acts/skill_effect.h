#pragma once

#include "skills/authoring/skill_helper.h"
#include "skills/flight/skill_fly_fx.h"
#include "skills/flight/skill_line_fx.h"

// The effects that skill acts own.
namespace skills {

/// An effect as skill-act records describe it.
struct SkillEffectData
{
    static void Describe(ClassRecord<SkillEffectData>& c);

    std::string EffectName;   // of its template
    std::string BindPoint = "pa_position";
    // Below the bind point.
    Vector3 Position;
    Vector3 Rotation;   // degrees
    Vector3 Scale = Vector3::One();
    float LifeTime = 3;   // seconds
};

/// Counts an effect's age.
class SkillEffect : public Component
{
public:
    static void Describe(ClassRecord<SkillEffect>& c);

    /// Called in every frame.
    virtual void OnUpdate();
    virtual void Reset();
    virtual void Stop() { LifeOver = true; }
    virtual void Destroy() {}

    template <class T>
    static AssetRef<T> Load(const std::string& name)
    {
        return SkillHelper::Load<T>(name);
    }

    bool LifeOver = false;   // stopped: it no longer ends by its age

protected:
    float m_time = 0;   // seconds since it was made or reset

private:
    void Update(float) final { OnUpdate(); }
};

/// Destroys its scene object at the end of its life time, if that is above 0.
class TimedEffect : public SkillEffect
{
public:
    static void Describe(ClassRecord<TimedEffect>& c) { c.Parent<SkillEffect>(); }

    void OnUpdate() override;
    void Destroy() override { engine::Destroy(&Object()); }

protected:
    float m_lifeTime = 0;   // seconds
};

/// Flies as a SkillFlyFx does.
class FlyEffect final : public TimedEffect
{
public:
    static void Describe(ClassRecord<FlyEffect>& c);

    void Init(GameObject& player, GameObject* target, const Vector3& defaultPoint,
              const std::vector<Vector3>& referencePoint, float lifeTime, float pow);
};

/// Stretches as a SkillLineFx does.
class LineEffect final : public TimedEffect
{
public:
    static void Describe(ClassRecord<LineEffect>& c);

    void Init(engine::Transform* start, engine::Transform* end, float lifeTime, const Vector3& offset);

    Handle<SkillLineFx> m_lineFx;   // the one that Init added
};

}   // namespace skills
