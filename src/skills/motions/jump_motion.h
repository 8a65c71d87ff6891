#pragma once

#include "engine/core/scene/game_object.h"
#include "engine/maths/curve.h"
#include "script/lua_callback.h"

namespace skills {

using namespace engine;

/// Moves its object in straight lines through key positions at given times, then destroys itself. An object with an
/// animated model faces its way.
class JumpMotion final : public Component
{
public:
    static void Describe(ClassRecord<JumpMotion>& c);

    /// `times`: seconds from now, ascending. Throws what CheckKeys throws.
    void StartMotion(const std::vector<Vector3>& locations, const std::vector<float>& times);
    /// Throws unless there is a time, a location for each, and all of them are finite.
    static void CheckKeys(const std::vector<Vector3>& locations, const std::vector<float>& times);

    /// Called at each key: with 1 at the last, else with 0.
    void RegisterOnFallGround(script::LUACALLBACKFUNC callBack) { _OnFallGround = std::move(callBack); }
    void RegisterOnMotionEnd(script::LUACALLBACKFUNC callBack) { _OnMotionEnd = std::move(callBack); }

private:
    void Created() override { SetEnabled(!_times.empty()); }
    void Update(float dt) override;
    /// Both take seconds since the start.
    Vector3 PositionAt(float time) const;
    void MoveTo(float time);

    float m_startTime = 0;   // game time; the curves count from it
    float _duration = 0;     // seconds
    float _past = 0;
    std::vector<float> _times;
    std::size_t m_nextKey = 0;
    std::uint32_t m_run = 0;   // counts the starts: a callback may begin another motion
    Curve _curveX, _curveY, _curveZ;
    Handle<engine::Transform> _rotationTrans;   // of the model
    script::LUACALLBACKFUNC _OnFallGround;
    script::LUACALLBACKFUNC _OnMotionEnd;
};

}   // namespace skills
