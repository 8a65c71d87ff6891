/*
 * Moves an entity to a destination without physics, either straight (climb) or over a peak (jump).
 * SetData fixes the course, and Tick then advances it until it returns true. The jump runs through
 * two phases, each with its own clock and acceleration.
 */
#include "entities/movement/climb_and_jump.h"

#include "entities/movement/motion.h"

namespace entities {

void ECClimbBehavior::SetData(const Vector3& dest, float speed)
{
    m_stDest = dest;
    m_fSpeed = speed;
}

bool ECClimbBehavior::Tick(float dt)
{
    const Vector3 way = m_stDest - Position();
    const float step = m_fSpeed * dt;
    // A step that covers the remaining way lands exactly on the destination.
    const bool arrives = FloatExtension::IsLessOrEqual(way.Length(), step);
    Place(*m_Trans, arrives ? m_stDest : Position() + way.Normalized() * step);
    return arrives;
}

void ECJumpBehavior::SetData(const Vector3& dest, float height, float last_time, float up_ratio)
{
    // Written as a negation so that NaN is refused too.
    if (!(up_ratio > 0 && up_ratio < 1 && last_time > 0))
        return;
    const float rise = up_ratio * last_time;
    const float fall = last_time - rise;
    _Destination = OnTerrain(dest);
    _StartHeight = Position().y;
    _MaxHeight = _StartHeight + height;
    // Speed and acceleration are chosen to reach zero speed at the peak: height 2 in 0.5 s gives 8
    // and 16, and 8 * 0.5 - 0.5 * 16 * 0.25 = 2.
    _StartYVelocity = 2 * height / rise;
    _UpAcceleration = 2 * height / (rise * rise);
    _DownAcceleration = 2 * (_MaxHeight - _Destination.y) / (fall * fall);
    _HoriVelocity = (_Destination - Position()) / last_time;
    _LastScecond = 0;
    _CurPhase = JUMP_PHASE::JP_UPWARD;
}

bool ECJumpBehavior::Tick(float dt)
{
    if (_CurPhase == JUMP_PHASE::JP_END)
        return true;
    const float t = _LastScecond += dt;
    Vector3 next = Position() + _HoriVelocity * dt;
    if (_CurPhase == JUMP_PHASE::JP_DOWNWARD) {
        next.y = _MaxHeight - 0.5f * _DownAcceleration * t * t;
        if (next.y <= _Destination.y) {
            next = _Destination;
            _CurPhase = JUMP_PHASE::JP_END;
        }
    } else if (_StartYVelocity - t * _UpAcceleration > 0) {
        next.y = _StartHeight + _StartYVelocity * t - 0.5f * _UpAcceleration * t * t;
    } else {
        // The fall is computed from the peak at time zero, so height and clock are reset together.
        next.y = _MaxHeight;
        _LastScecond = 0;
        _CurPhase = JUMP_PHASE::JP_DOWNWARD;
    }
    Place(*m_Trans, next);
    return _CurPhase == JUMP_PHASE::JP_END;
}

}   // namespace entities
