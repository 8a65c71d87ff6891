/*
 * Turns the keys of a jump into one linear curve for each axis, then samples them every frame to
 * place and turn the object. Update also reports the keys that have been passed and ends the
 * motion at the last one. A callback may call StartMotion again, so Update compares the run's
 * number after each report before it touches the state further.
 */
#include "skills/motions/jump_motion.h"

#include "engine/core/frame.h"
#include "entities/animation/action_component.h"
#include "foundation/movement/placing.h"

namespace skills {

void JumpMotion::Describe(ClassRecord<JumpMotion>& c)
{
    c.Method("StartMotion", &JumpMotion::StartMotion);
    c.Method("RegisterOnMotionEnd", &JumpMotion::RegisterOnMotionEnd);
    c.Method("RegisterOnFallGround", &JumpMotion::RegisterOnFallGround);
}

void JumpMotion::CheckKeys(const std::vector<Vector3>& locations, const std::vector<float>& times)
{
    // Surplus positions are allowed and ignored.
    if (times.empty() || locations.size() < times.size())
        throw std::invalid_argument("a jump needs a time and a position for each, found " + ToText(times.size()) +
                                    " times and " + ToText(locations.size()) + " positions");
    for (std::size_t i = 0; i < times.size(); ++i) {
        if (!IsFinite(times[i]) || !IsFinite(locations[i]))
            throw std::invalid_argument("key " + ToText(i + 1) + " of the jump is not finite");
    }
}

void JumpMotion::StartMotion(const std::vector<Vector3>& locations, const std::vector<float>& times)
{
    // Comes first, so a bad list throws before a running motion is changed.
    CheckKeys(locations, times);
    // The object's present position becomes the key at time 0. From x = 1 with a key of x = 5 at 2
    // s, x is 3 after 1 s.
    auto curveOf = [&, start = Object().Position()](float Vector3::*axis) {
        std::vector<Curve::Key> keys{{0, start.*axis}};
        for (std::size_t i = 0; i < times.size(); ++i)
            keys.push_back({times[i], locations[i].*axis});
        return Curve::Linear(std::move(keys));
    };
    _curveX = curveOf(&Vector3::x);
    _curveY = curveOf(&Vector3::y);
    _curveZ = curveOf(&Vector3::z);
    _times = times;
    _duration = times.back();
    _past = 0;
    m_nextKey = 0;
    ++m_run;
    m_startTime = Time::Now();
    const auto* action = Object().GetInChildren<entities::ActionComponent>();
    _rotationTrans = action ? &action->Transform() : nullptr;
    SetEnabled(true);
}

Vector3 JumpMotion::PositionAt(float time) const
{
    return {_curveX.Evaluate(time), _curveY.Evaluate(time), _curveZ.Evaluate(time)};
}

void JumpMotion::MoveTo(float time)
{
    const Vector3 position = PositionAt(time);
    foundation::Place(Transform(), position);
    // The way is taken from a point 0.1 s further along the curves. Where that is the same
    // position, the object keeps its facing.
    if (const Vector3 ahead = PositionAt(time + 0.1f); _rotationTrans && ahead != position) {
        foundation::Face(Transform(), foundation::Horizontal(ahead - position));
        // Clears the model's own turn so that it follows the object. If the model sits on the
        // object itself, this would undo the facing just set.
        if (_rotationTrans.Get() != &Transform())
            _rotationTrans->SetLocalRotation(Quaternion::Identity());
    }
}

void JumpMotion::Update(float dt)
{
    if (_times.empty())
        return;
    // `_past` may be a frame ahead of the game's clock, so the last frame goes to the last key by itself.
    _past += dt;
    MoveTo(_past >= _duration ? _duration : Time::Now() - m_startTime);

    const std::uint32_t run = m_run;
    // One long frame can pass several keys: with keys at 0.2 and 0.4, a jump to 0.5 reports 0 and
    // then 1.
    while (m_nextKey < _times.size() && _past >= _times[m_nextKey]) {
        _OnFallGround.Call(++m_nextKey == _times.size() ? 1 : 0);
        // After a restart, `_times` and `m_nextKey` belong to the new motion, and going on would
        // report its keys or end it with this frame's state.
        if (IsDestroyed() || m_run != run)
            return;
    }
    if (_past < _duration)
        return;
    SetEnabled(false);
    _OnMotionEnd.CallOnce();
    Destroy(this);
}

}   // namespace skills
