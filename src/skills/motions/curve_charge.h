#pragma once

#include "engine/core/scene/game_object.h"
#include "foundation/maths/curves.h"

#include <optional>

// Charges along authored curves: how far the unit has come forward, to its right and upwards, over seconds.
namespace skills {

using namespace engine;

/// What a curve charge is started with.
struct ChargeCurves
{
    Handle<GameObject> host;                      // what moves, in its own axes
    AssetRef<foundation::SCurve> curve_forward;   // its last key ends the charge; without it nothing starts
    AssetRef<foundation::SCurve> curve_side;      // may be missing, like the next
    AssetRef<foundation::SCurve> curve_up;
    bool using_up = false;
    bool standon = false;   // also sinks by the host's height, over the up curve's `Land_Value` seconds
};

/// Turns the curves into displacements, step by step.
class CurveSteps
{
public:
    /// Returns false when nothing starts: without a forward curve, or when `time_offset` lies past its end, which also
    /// ends what is running.
    bool Prepare(const ChargeCurves& curves, float time_offset);
    /// The displacement in the world during the next `dt` seconds; none once it is over.
    std::optional<Vector3> Step(float dt);
    /// Lets the next step start from the curves' zero.
    void ClearOffsets() { _last_offset_forward = _last_offset_side = _last_offset_up = 0; }

    GameObject* Host() const { return m_curves.host.Get(); }
    float Span() const { return _span; }

    float _timeElapsed = 0;   // seconds into the curves

private:
    ChargeCurves m_curves;
    float _span = 0;        // seconds
    float _land_time = 0;   // seconds
    float _height_drop = 0;
    float _last_offset_forward = 0;
    float _last_offset_side = 0;
    float _last_offset_up = 0;
};

/// On an entity's object: a curve charge that walls and, with the legacy collider list, opposing units hold up.
class CurveChargeComponent final : public Component
{
public:
    static void Describe(ClassRecord<CurveChargeComponent>&) {}

    /// Starts, and catches up `time_offset` seconds.
    void SetData(const ChargeCurves& curves, float time_offset);
    /// The first step after a pause covers the paused time, too.
    void Pause(bool isPause) { m_pause = isPause; }
    void Stop() { m_bIsOver = true; }
    /// Nothing for an object without one.
    static void StopOn(const GameObject& object);
    bool IsOver() const { return m_bIsOver; }

private:
    void Update(float dt) override;
    void Step(float dt);

    CurveSteps m_steps;
    double m_fInnerTime = 0;   // real seconds since the start of the client, at the last step
    bool m_bIsOver = true;
    bool m_pause = false;
};

/// The same through anything in its way, stepped by hand.
class XSkillCharge
{
public:
    static XSkillCharge& Instance();
    static std::unique_ptr<XSkillCharge> CreateNewInstance() { return std::make_unique<XSkillCharge>(); }

    /// Starts `time_offset` seconds into the curves; the first step makes up for them.
    void SetData(const ChargeCurves& curves, float time_offset);
    /// Moves by the curves' whole values, `nowTimeVal` seconds further on. Nothing for a time past their end.
    void SetTimeAt(float nowTimeVal);
    /// Returns true once it is over.
    bool UpdateInner(float deltaTime);

private:
    CurveSteps m_steps;
};

}   // namespace skills
