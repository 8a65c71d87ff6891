/*
 * Flies an object to a point or after a moving target, for scripts. Fly stores the flight and its
 * callback; Update then spends the duration and has OnMove do the moving until it reports arrival
 * or the time runs out. At the end the children are sent "Stop" before the callback runs.
 * LinearMotor supplies a straight-line OnMove.
 */
#include "skills/motions/motor.h"

#include "entities/movement/motion.h"

namespace skills {

namespace {

/// (motor, start, point or scene object, speed, duration, tolerance, function)
void FlyFromScript(Motor& motor, Arguments& in, Results&)
{
    const ObjectRef* object = in.Find(3);
    const bool isPoint = in.Kind(3) == ValueKind::Record;
    if (!isPoint && !(object && object->Class()->IsA(ClassOf<GameObject>())))
        throw std::invalid_argument("Motor.Fly #3 must be EC.Vector3 or " + ClassOf<GameObject>().FullName());
    if (in.Kind(7) != ValueKind::Function)
        throw std::invalid_argument("Motor.Fly #7 must be function");

    const Motor::Flight flight{in.Read<Vector3>(2), in.Read<entities::Finite<float>>(4), in.Read<float>(5),
                               in.Read<float>(6)};
    auto onEnd = in.Read<script::LUACALLBACKFUNC>(7);
    if (isPoint)
        return motor.Fly(flight, in.Read<entities::Finite<Vector3>>(3), std::move(onEnd));
    // A null here still goes to the overload for transforms, which logs the error.
    GameObject* target = object->As<GameObject>();
    motor.Fly(flight, target ? &target->Transform() : nullptr, std::move(onEnd));
}

}   // namespace

void Motor::Describe(ClassRecord<Motor>& c)
{
    c.Method("Fly", FlyFromScript);
}

void Motor::Begin(const Flight& flight, engine::Transform* destination, script::LUACALLBACKFUNC onEnd)
{
    m_flight = flight;
    dest = destination;
    callbackRef = std::move(onEnd);
    arrived = false;
}

void Motor::Fly(const Flight& flight, const Vector3& destPos, script::LUACALLBACKFUNC onEnd)
{
    Begin(flight, nullptr, std::move(onEnd));
    lastDestPos = destPos;
    OnParamReady();
}

void Motor::Fly(const Flight& flight, engine::Transform* destination, script::LUACALLBACKFUNC onEnd)
{
    Begin(flight, destination, std::move(onEnd));
    if (!destination)
        return Log::Error("Fly dest must be non-null or EC.Vector3");
    lastDestPos = destination->Position();
    OnParamReady();
}

Vector3 Motor::GetDestPos()
{
    // Once the target is gone, the flight goes on to its last known position.
    if (dest)
        lastDestPos = dest->Position();
    return lastDestPos;
}

void Motor::Update(float dt)
{
    if (arrived)
        return;
    m_flight.duration -= dt;
    // Moves before the time is checked, so the frame that uses up the duration still moves.
    // `moving` stays true if time ended the flight, and the callback receives it to tell this from
    // an arrival.
    const bool moving = OnMove(dt);
    if (moving && m_flight.duration > 0)
        return;

    // Set before anything is notified: a flight started from there clears it again, and setting it
    // later would halt that flight.
    arrived = true;
    script::LUACALLBACKFUNC onEnd = std::move(callbackRef);   // a child may start the next flight
    const std::vector<engine::Transform*>& children = Transform().Children();
    // A copy made of handles, since a "Stop" may destroy children or change the list during the
    // loop.
    for (const auto& child : std::vector<Handle<engine::Transform>>(children.begin(), children.end())) {
        if (child)
            child->Object().SendMessage("Stop");
    }
    onEnd.CallOnce(&Object(), moving);
}

bool LinearMotor::OnMove(float dt)
{
    const Vector3 destination = GetDestPos();
    const Vector3 way = destination - Object().Position();
    const float step = m_flight.speed * dt;
    foundation::Place(Transform(), Object().Position() + way.Normalized() * step);
    // The double cross product is perpendicular to the way and leans towards world up: a way of
    // (0, 0, 2) gives (0, 4, 0).
    const Vector3 up = way == Vector3::Up() ? Vector3::Up() : Cross(way, Cross(Vector3::Up(), way));
    if (IsFinite(up))
        Transform().LookAt(destination, up);
    // `way` was measured before the move, so the step is taken off. At speed 10, a frame of 0.1 s
    // and tolerance 0.5, a distance of 5 leaves 4 and goes on, while 1.2 leaves 0.2 and arrives.
    return way.Length() - step >= m_flight.tolerance;
}

}   // namespace skills
