#pragma once

#include "engine/core/scene/game_object.h"
#include "entities/movement/motion.h"
#include "script/lua_callback.h"

namespace skills {

using namespace engine;

/// An arrow, bolt or thrown thing: flies to a point or after an object, straight or on an arc, stays where it landed for
/// a while, and then calls the script once. Its object stays. It runs on real time, times the time scale.
class SkillEasyBulletUpdater final : public Component
{
public:
    using Number = entities::Finite<float>;
    using Point = entities::Finite<Vector3>;

    static void Describe(ClassRecord<SkillEasyBulletUpdater>& c);

    // What the next Build starts. Ticks are the server's, 30 a second.

    SkillEasyBulletUpdater& SetInitPos(Point initPos) { return Set(m_stFlyCtx.initPos, initPos); }
    /// Arc and flight time are planned for this point, also when there is a target object.
    SkillEasyBulletUpdater& SetTargetPos(Point targetPos) { return Set(m_stFlyCtx.endPos, targetPos); }
    /// The object to follow, or null. When it is destroyed, the bullet flies to where it was last.
    SkillEasyBulletUpdater& SetTarget(GameObject* target);
    /// Units a tick. It flies faster when it would be late.
    SkillEasyBulletUpdater& SetLineSpeed(Number lineSpeed) { return Set(m_stFlyCtx.lineSpeed, lineSpeed); }
    /// The arc's height for each unit of its length.
    SkillEasyBulletUpdater& SetAspectRatio(Number aspectRatio) { return Set(m_stFlyCtx.aspectRatio, aspectRatio); }
    SkillEasyBulletUpdater& SetRemainTick(Number remainTick) { return Set(m_stFlyCtx.remainTick, remainTick); }
    /// How far a bullet that is aimed downwards may sink below its target.
    SkillEasyBulletUpdater& SetRemainDepth(Number remainDepth) { return Set(m_stFlyCtx.remainDepth, remainDepth); }
    /// Seconds of the flight that are over already.
    SkillEasyBulletUpdater& SetPassedTime(Number passedTime) { return Set(m_stFlyCtx.passedTime, passedTime); }
    /// Whether its nose follows the arc.
    SkillEasyBulletUpdater& SetIsBallisticFlight(bool isOn) { return Set(m_stFlyCtx.ballisticFlight, isOn); }
    /// For PlaceOnPath only. A vector without length is ignored.
    SkillEasyBulletUpdater& SetInitForward(Point initForward);
    SkillEasyBulletUpdater& SetEndLuaCallback(script::LUACALLBACKFUNC callback);

    /// Starts anew and catches up the passed time; the script may be called in here.
    void Build();
    /// Ends the flight and calls the script.
    void FinishAll();

    Vector3 GetTargetPos();
    void LookAtTarget();
    /// Puts the bullet where the built arc is after `s` seconds, when it leaves along the start facing.
    void PlaceOnPath(float s);

private:
    enum class BulletState
    {
        InFly,
        InRenain,   // landed
        IsFinish
    };
    struct Context
    {
        float Speed() const { return lineSpeed * 30; }
        /// After `s` seconds: how far the arc stands off the line from start to target, and how far above the start.
        float ArcAt(float s) const { return s * vy0 - s * s * a / 2; }
        float HeightAt(float s) const { return -sin * s * Speed() + ArcAt(s) * cos; }

        float lineSpeed = 0;
        float aspectRatio = 0;
        float remainTick = 0;
        float remainDepth = 0;
        float passedTime = 0;
        Vector3 initPos;
        Vector3 endPos;   // follows the target object
        Vector3 initForward;
        bool ballisticFlight = false;
        Handle<engine::Transform> targetTransform;

        // Planned by Build.
        float sin = 0;   // of the angle by which the line from start to target falls
        float cos = 1;
        float initRotOffset = 0;   // that angle in degrees
        float t = 0;               // seconds of flight
        float vy0 = 0;             // the start speed across the line
        float a = 0;               // and its deceleration
        float da = 0;              // the arc's bend over distance, for the nose
        float remainTime = 0;      // seconds

        BulletState state = BulletState::InFly;
        bool _haveAssignInGroud = false;   // the time of the landing is known
        float posMaxTimeT = 0;             // that time, in seconds of the flight
    };

    template <class T>
    SkillEasyBulletUpdater& Set(T& field, const std::type_identity_t<T>& value)
    {
        field = value;
        return *this;
    }

    void Update(float dt) override;
    void Plan();
    void CatchUp(float seconds);
    void Step(float dt);
    /// Returns how far along the arc it is, in seconds.
    float Fly(float dt, float flown);
    void LandOnHeight(float flown);
    void TiltNose(float s);

    Context m_stFlyCtx;
    bool m_bInit = false;
    std::uint32_t m_builds = 0;   // tells a flight from the one that its end function started
    double m_fInnerTime = 0;      // real seconds since the start of the client, at the last step
    float m_fPassedTime = 0;      // seconds of the flight
    script::LUACALLBACKFUNC m_fcLuaCallback;
};

}   // namespace skills
