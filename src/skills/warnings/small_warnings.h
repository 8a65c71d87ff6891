#pragma once

#include "engine/render/renderer.h"
#include "skills/warnings/fade_and_spin.h"

namespace skills {

/// A circle under a unit that fades and spins. The mesh of its MeshRenderer is 10 units across.
class UnitAreawarningComponent final : public Component
{
public:
    static void Describe(ClassRecord<UnitAreawarningComponent>& c);

    /// Of the renderer's own material, over `fadeTime` seconds.
    void FadeColorAlpha(float alphaVal, float fadeTime);
    /// Degrees a second.
    void SetRotate(float rotateDegSpeed) { m_motion.m_fRotateDegSpeed = rotateDegSpeed; }
    void SetRadius(float radius);

private:
    void Update(float dt) override;
    Material* FadedMaterial() const { return m_stCircleRenderer ? m_stCircleRenderer->OwnMaterial() : nullptr; }

    Handle<MeshRenderer> m_stCircleRenderer;   // found by the first fade
    FadeAndSpin m_motion;
};

/// Outlines a monster's attack range before its object, with a LineRenderer there.
class MonsterWarningArea final : public Component
{
public:
    static void Describe(ClassRecord<MonsterWarningArea>& c);

    void Init(int rangeType, float rangePara1, float rangePara2);
    /// Switches the line and this component.
    void Show(bool show);

    int m_rangeType = 0;   // an EAreaType, which tells what the parameters are; others draw nothing
    float m_rangePara1 = 0;
    float m_rangePara2 = 0;

private:
    void Update(float dt) override;
};

/// Shows one effect while a target is within the alert radius, and another in its place within the attack radius. It
/// checks every 0.2 s of real time, up to every second while the target is far. Without a target it disables itself.
class AlertRange final : public Component
{
public:
    enum class AlertState
    {
        Null = 0,
        Out = 1,
        Alert = 2,
        Attack = 3
    };

    static void Describe(ClassRecord<AlertRange>& c);

    /// The effects may be null.
    void Init(engine::Transform* target, float alertRadius, float attackRadius, GameObject* alertFx,
              GameObject* attackFx);

    Handle<engine::Transform> m_target;
    float m_alertRadius = 0;   // these three are squared
    float m_attackRadius = 0;
    float m_maxIntervalRadius = 0;   // from there on the checks are rarest
    Handle<GameObject> m_alertFx;
    Handle<GameObject> m_attackFx;

    // Stored objects have them; nothing reads them.
    float m_minInterval = 0;
    float m_maxInterval = 0;
    float m_speed = 0;

private:
    void Update(float dt) override;

    AlertState m_curState = AlertState::Null;
    double m_checkTime = 0;         // of the next check, in seconds since the start
    float m_checkInterval = 0.2f;   // seconds
};

}   // namespace skills
