/*
 * Watches each frame's acceleration events for a sudden change and then calls the script function
 * OnShake. Update hands the events one by one to Take, which compares each with a queue of recent
 * ones. The limits are static, so SetParam needs no detector, while the queue and the quiet time
 * belong to the object.
 */
#include "entities/input/shake_detector.h"

#include "engine/core/log.h"
#include "engine/core/scene/game_object.h"
#include "script/lua_state.h"

#include <algorithm>

namespace entities {

void ShakeDetector::Init()
{
    GameObject& object = GameObject::Create("ShakeDetector");
    object.KeepOverSceneLoads();
    object.Add<ShakeDetector>();
}

void ShakeDetector::SetParam(float accelerationThreshold, float timeThreshold, float interval)
{
    m_shakeAccelerationThreshold = accelerationThreshold;
    m_shakeTimeThreshold = timeThreshold;
    m_shakeInterval = interval;
}

void ShakeDetector::Update(float)
{
    for (const AccelerationEvent& event : Input::AccelerationEvents())
        Take(event);
}

void ShakeDetector::Take(const AccelerationEvent& event)
{
    constexpr std::size_t longestQueue = 1024;   // for events without a time, or a window without an end

    float span = event.deltaTime;
    for (const AccelerationEvent& queued : m_eventQueue)
        span += queued.deltaTime;
    // The time limit stops at one queued event, so events spaced wider than the window are still
    // compared with their predecessor.
    while ((span > m_shakeTimeThreshold && m_eventQueue.size() > 1) || m_eventQueue.size() >= longestQueue)
        span -= DropOldest();

    const auto far = std::ranges::find_if(m_eventQueue, [&](const AccelerationEvent& queued) {
        return (event.acceleration - queued.acceleration).SquaredLength() >=
               m_shakeAccelerationThreshold * m_shakeAccelerationThreshold;
    });
    if (far != m_eventQueue.end()) {
        m_eventQueue.erase(m_eventQueue.begin(), far + 1);
        m_leftShakeInterval = m_shakeInterval;
        RaiseShake();
    }

    m_eventQueue.push_back(event);
    // During the quiet time events are dropped at once, each paying off its own duration, so
    // nothing stays to compare with: 0.18 s at 0.05 s an event uses up four, the shaking one
    // included.
    while (m_leftShakeInterval > 0 && !m_eventQueue.empty())
        m_leftShakeInterval -= DropOldest();
}

float ShakeDetector::DropOldest()
{
    const float seconds = m_eventQueue.front().deltaTime;
    m_eventQueue.erase(m_eventQueue.begin());
    return seconds;
}

void ShakeDetector::RaiseShake()
{
    using script::LuaState;
    LuaState& scripts = *script::wLua::L;
    lua_State* L = scripts.L();
    const int top = lua_gettop(L);
    LuaState::PushGlobal(L, "OnShake");
    if (!lua_isnil(L, -1) && !scripts.PCall(0, 0))
        Log::Error("failed to call OnShake: " + LuaState::ErrorText(L));
    // Removes whatever the lookup or a failed call left on the stack.
    lua_settop(L, top);
}

}   // namespace entities
