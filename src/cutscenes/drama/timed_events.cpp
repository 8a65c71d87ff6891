/*
 * Runs the events that can end without the script. OnStart sends the table through CGLuaEvent;
 * after that OnUpdate watches a countdown, a curve, a tween or adopted events, and calls Finish.
 * In some kinds the script first supplies what OnUpdate works on, such as the sprite to tint or
 * the object to shake.
 */
#include "cutscenes/drama/timed_events.h"

#include "engine/maths/random.h"
#include "engine/toolkit/tweens/transform_tweens.h"

namespace cutscenes {

namespace {

/// Returns whether no time is left.
bool CountDown(float& remaining, float dt)
{
    if (remaining > 0)
        remaining -= dt;
    // Negated so that NaN counts as run out. With 0.25 s left and a dt of 0.5, remaining becomes
    // -0.25 and the result is true.
    return !(remaining > 0);
}

}   // namespace

void CGLuaEventContinue::OnUpdate(float dt)
{
    m_elapsed += dt;
    if (!(m_elapsed < continueTime))
        Finish();
}

void CGLuaEventMove::OnStart()
{
    // Looked up before the base's start, which calls PushDataToLua and AddEventToLua; both use
    // m_move.
    m_move = Object().Get<WEventMove>();
    if (!m_move)
        throw std::runtime_error("Could't not find WEventMove Component");
    CGLuaEvent::OnStart();
}

void CGLuaEventMove::AddEventToLua(lua_State* L)
{
    script::Push(L, m_move);
}

void CGLuaEventMove::PushDataToLua(lua_State* L)
{
    LuaEventKind::PushDataToLua(L);
    SetData(L, "driverType", m_move->mDriverType);
}

void CGLuaEventPlayAni::Describe(ClassRecord<CGLuaEventPlayAni>& c)
{
    LuaEventKind::Describe(c);
    c.Method("SetEndTime", &CGLuaEventPlayAni::SetEndTime);
}

void CGLuaEventPlayAni::OnStart()
{
    // Set before the base call, in which the script may already call SetEndTime; afterwards it
    // would overwrite that value.
    m_remaining = 10;
    CGLuaEvent::OnStart();
}

void CGLuaEventPlayAni::OnUpdate(float dt)
{
    if (CountDown(m_remaining, dt))
        Finish();
}

void CGLuaEventPlayFx::OnUpdate(float dt)
{
    // The first test is needed because CountDown returns true for the default of -1, which would
    // end the event at once.
    if (duration > 0 && CountDown(duration, dt))
        Finish();
}

void CGLuaEventPlayOther::Describe(ClassRecord<CGLuaEventPlayOther>& c)
{
    LuaEventKind::Describe(c);
    c.Method("SetEvent", &CGLuaEventPlayOther::SetEvent);
}

void CGLuaEventPlayOther::OnUpdate(float)
{
    // Stays false until the script has called SetEvent, so the event waits for that as well.
    if (m_events.AreFinished())
        Finish();
}

void CGLuaEventScale::Describe(ClassRecord<CGLuaEventScale>& c)
{
    LuaEventKind::Describe(c);
    c.Method("Scale", &CGLuaEventScale::Scale);
}

void CGLuaEventScale::Scale(GameObject& obj, float to, float seconds)
{
    TweenScale::Begin(obj, seconds, Vector3::One() * to);
}

void CGLuaEventScale::OnStart()
{
    if (id.empty())
        Log::Error("not set EventScale id," + Object().Name());
    else
        CGLuaEvent::OnStart();
}

void CGLuaEventScale::OnUpdate(float dt)
{
    if (CountDown(time, dt))
        Finish();
}

void CGLuaEventScreenTint::Describe(ClassRecord<CGLuaEventScreenTint>& c)
{
    LuaEventKind::Describe(c);
    c.Field("alphaCurve", &CGLuaEventScreenTint::alphaCurve);
    c.Method("SetUISprite", &CGLuaEventScreenTint::SetUISprite);
}

void CGLuaEventScreenTint::OnUpdate(float)
{
    // The sprite is optional: without one the event still lasts as long as the curve.
    if (m_sprite)
        m_sprite->SetAlpha(alphaCurve.Evaluate(mTotalTime));
    if (!(mTotalTime < alphaCurve.EndTime()))
        Finish();
}

void CGLuaEventShake::Describe(ClassRecord<CGLuaEventShake>& c)
{
    LuaEventKind::Describe(c);
    c.Field("id", &CGLuaEventShake::id);
    c.Field("target", &CGLuaEventShake::target);
    c.Method("Shake", &CGLuaEventShake::Shake);
}

void CGLuaEventShake::Shake(GameObject* obj, const Vector3& amplitude, float seconds)
{
    m_shaken = obj;
    m_amplitude = amplitude;
    // Both are set, as OnUpdate divides one by the other to get the fade.
    time = m_remaining = seconds;
}

void CGLuaEventShake::PushDataToLua(lua_State* L)
{
    if (id.empty())
        SetData(L, "target", target ? target.Get() : &Object());
    else
        SetData(L, "id", id);
    LuaEventKind::PushDataToLua(L);
}

void CGLuaEventShake::OnStart()
{
    CGLuaEvent::OnStart();
    // Follows the base call, in which the script may call Shake and change time; the countdown
    // then starts from the new value.
    m_remaining = time;
}

void CGLuaEventShake::OnUpdate(float dt)
{
    m_remaining -= dt;
    if (!(m_remaining >= 0)) {
        m_shaken = nullptr;
        return Finish();
    }
    if (!m_shaken || !(time > 0))
        return;
    // Fades in a straight line: with an amplitude of 2, a time of 4 and 1 s left, offsets lie
    // between -0.5 and 0.5.
    const Vector3 most = m_amplitude * (m_remaining / time);
    Random& random = GlobalRandom();
    const Vector3 offset{random.Float(-most.x, most.x), random.Float(-most.y, most.y), random.Float(-most.z, most.z)};
    if (IsFinite(offset))
        m_shaken->Transform().Translate(offset, true);
}

void CGLuaEventShowText::OnUpdate(float dt)
{
    if (time > 0 && CountDown(time, dt))
        Finish();
}

void CGLuaEventShowText::OnFinish()
{
    if (IsFinish())
        return;
    CGLuaEvent::OnFinish();
    // Passes the table without taking it out of the member, so ReleaseResource still has it for
    // the second release.
    CallGlobalWithEvent("DramaEvent_Release", mLuaDataTable);
}

void CGLuaEventUITween::Describe(ClassRecord<CGLuaEventUITween>& c)
{
    LuaEventKind::Describe(c);
    c.Field("tween", &CGLuaEventUITween::tween);
    c.Method("SetTweenTransform", &CGLuaEventUITween::SetTweenTransform);
}

void CGLuaEventUITween::SetTweenTransform(engine::Transform* moved)
{
    if (auto* moving = dynamic_cast<TransformTween*>(tween.Get()))
        moving->SetCachedTransform(moved);
}

void CGLuaEventUITween::OnStartImmediate()
{
    if (!tween)
        tween = Object().Get<UITweener>();
    if (!tween)
        return;
    // Saved before the rate is set to 0, for OnStart to restore.
    m_rate = tween->ProgressPerSecond();
    tween->SetProgressPerSecond(0);
}

void CGLuaEventUITween::OnStart()
{
    if (tween) {
        tween->SetProgressPerSecond(m_rate);
        tween->SetEnabled(true);
    }
    CGLuaEvent::OnStart();
}

void CGLuaEventUITween::OnUpdate(float)
{
    // A disabled tween counts as done. OnStart enables it first, so one that was disabled
    // beforehand doesn't end the event early.
    if (!tween || !tween->IsEnabled())
        Finish();
}

}   // namespace cutscenes
