#pragma once

#include "engine/core/scene/game_object.h"
#include "script/lua_callback.h"

namespace skills {

using namespace engine;

/// Flies its object to a point or to a moving object, within a time limit. At the end its children get the message
/// "Stop", and the script's function gets the object and whether the time ran out before the arrival.
class Motor : public Component
{
public:
    static void Describe(ClassRecord<Motor>& c);

    struct Flight
    {
        Vector3 from;             // as the caller tells it; the object starts where it is
        float speed = 3;          // units a second
        float duration = 4;       // seconds left
        float tolerance = 0.2f;   // so near counts as arrived
    };

    void Fly(const Flight& flight, const Vector3& destPos, script::LUACALLBACKFUNC onEnd);
    /// Null logs an error; it then flies to the last point it knows, as it does when the object is destroyed.
    void Fly(const Flight& flight, engine::Transform* destination, script::LUACALLBACKFUNC onEnd);
    Vector3 GetDestPos();

protected:
    /// Returns true while it is still on its way.
    virtual bool OnMove(float dt) = 0;
    virtual void OnStart() {}
    virtual void OnParamReady() {}

    Flight m_flight;

private:
    void Start() final { OnStart(); }
    void Update(float dt) final;
    void Begin(const Flight& flight, engine::Transform* destination, script::LUACALLBACKFUNC onEnd);

    Handle<engine::Transform> dest;
    Vector3 lastDestPos;
    bool arrived = true;   // also before the first flight
    script::LUACALLBACKFUNC callbackRef;
};

/// Straight, at a constant speed, looking at the destination. Its last step may pass it.
class LinearMotor final : public Motor
{
public:
    static void Describe(ClassRecord<LinearMotor>& c) { c.Parent<Motor>(); }

private:
    bool OnMove(float dt) override;
    void OnParamReady() override { OnMove(0); }
};

}   // namespace skills
