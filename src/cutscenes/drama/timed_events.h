#pragma once

#include "cutscenes/drama/adopted_events.h"
#include "cutscenes/drama/cg_lua_event.h"
#include "cutscenes/drama/w_event_move.h"
#include "engine/toolkit/tweens/ui_tweener.h"
#include "engine/toolkit/widgets/ui_sprite.h"

// The kinds of event that end by a rule of their own, unless the script ends them before. Times are seconds.
namespace cutscenes {

/// Ends when it has run for `continueTime`, all its runs together.
class CGLuaEventContinue final : public LuaEventKind<CGLuaEventContinue>
{
public:
    static auto Data()
    {
        using Self = CGLuaEventContinue;
        return std::tuple(SentField("action", &Self::action), SentField("continueTime", &Self::continueTime));
    }

    int action = 0;
    float continueTime = 0;

private:
    void OnUpdate(float dt) override;

    float m_elapsed = 0;
};

/// Hands the script the WEventMove beside it, and is finished when that is.
class CGLuaEventMove final : public LuaEventKind<CGLuaEventMove>
{
public:
    static auto Data()
    {
        using Self = CGLuaEventMove;
        return std::tuple(SentField("id", &Self::id), SentField("targetid", &Self::targetid));
    }

    bool IsFinish() const override { return m_move && m_move->IsFinish(); }

    std::string id;
    std::string targetid;

private:
    void OnStart() override;
    void AddEventToLua(lua_State* L) override;
    void PushDataToLua(lua_State* L) override;

    Handle<WEventMove> m_move;
};

/// Ends after 10 s, or when the script says.
class CGLuaEventPlayAni final : public LuaEventKind<CGLuaEventPlayAni>
{
public:
    enum class ANIMATIONMODE
    {
        ONCE = 1,
        LOOP = 2
    };
    enum class ANIMATIONTYPE
    {
        ANIMATION = 0,
        ANIMATOR = 1
    };

    static void Describe(ClassRecord<CGLuaEventPlayAni>& c);
    static auto Data()
    {
        using Self = CGLuaEventPlayAni;
        return std::tuple(SentField("id", &Self::id), SentField("extraAni", &Self::extraAniClip, "extraAniClip"),
                          SentField("resourceID", &Self::resourceID),
                          SentField("animation", &Self::animationName, "animationName"), SentField("loop", &Self::loop),
                          SentField("speed", &Self::speed), SentField("starttime", &Self::start, "start"),
                          SentField("endtime", &Self::end, "end"), SentField("type", &Self::type));
    }

    /// From now.
    void SetEndTime(float seconds) { m_remaining = seconds; }

    std::string id;
    bool extraAniClip = false;
    int resourceID = 0;
    std::string animationName;
    ANIMATIONMODE loop = ANIMATIONMODE::ONCE;
    float speed = 1;
    float start = 0;
    float end = 1;
    ANIMATIONTYPE type = ANIMATIONTYPE::ANIMATOR;

private:
    void OnStart() override;
    void OnUpdate(float dt) override;

    float m_remaining = 0;
};

class CGLuaEventPlayFx final : public LuaEventKind<CGLuaEventPlayFx>
{
public:
    static auto Data()
    {
        using Self = CGLuaEventPlayFx;
        return std::tuple(SentField("id", &Self::id), SentField("resourceID", &Self::resourceID),
                          SentField("time", &Self::duration, "duration"));
    }

    std::string id;
    int resourceID = 0;
    float duration = -1;   // counted down; 0 or less: the script ends it

private:
    void OnUpdate(float dt) override;
};

/// Waits for a tree of events that the script brings.
class CGLuaEventPlayOther final : public LuaEventKind<CGLuaEventPlayOther>
{
public:
    enum class EVENTTYPE
    {
        GUI = 0,
        OTHER = 1
    };

    static void Describe(ClassRecord<CGLuaEventPlayOther>& c);
    static auto Data()
    {
        using Self = CGLuaEventPlayOther;
        return std::tuple(SentField("event", &Self::mEventName, "mEventName"),
                          SentField("type", &Self::mEventType, "mEventType"));
    }

    void SetEvent(GameObject& obj) { m_events.Collect(obj, mDrama.Get()); }

    std::string mEventName;
    EVENTTYPE mEventType = EVENTTYPE::GUI;

private:
    void OnUpdate(float dt) override;

    AdoptedEvents m_events;
};

class CGLuaEventScale final : public LuaEventKind<CGLuaEventScale>
{
public:
    static void Describe(ClassRecord<CGLuaEventScale>& c);
    static auto Data()
    {
        using Self = CGLuaEventScale;
        return std::tuple(SentField("id", &Self::id), SentField("time", &Self::time), SentField("scale", &Self::scale));
    }

    /// Starts a tween to the same scale on all axes.
    void Scale(GameObject& obj, float to, float seconds);

    std::string id;   // required
    float time = 1;   // counted down
    float scale = 1;

private:
    void OnStart() override;
    void OnUpdate(float dt) override;
};

/// Gives the script's sprite the alpha of a curve, and ends with the curve.
class CGLuaEventScreenTint final : public LuaEventKind<CGLuaEventScreenTint>
{
public:
    static void Describe(ClassRecord<CGLuaEventScreenTint>& c);
    static auto Data()
    {
        using Self = CGLuaEventScreenTint;
        return std::tuple(SentField("color", &Self::tint, "tint"));
    }

    void SetUISprite(UISprite* sprite) { m_sprite = sprite; }

    Curve alphaCurve;   // over the time since the start
    Color tint;

private:
    void OnUpdate(float dt) override;

    Handle<UISprite> m_sprite;
};

/// Moves the script's object by random offsets that fade out. They add up.
class CGLuaEventShake final : public LuaEventKind<CGLuaEventShake>
{
public:
    static void Describe(ClassRecord<CGLuaEventShake>& c);
    static auto Data()
    {
        using Self = CGLuaEventShake;
        return std::tuple(SentField("amount", &Self::amount), SentField("time", &Self::time));
    }

    /// `amplitude`: the largest offset along each axis of the world.
    void Shake(GameObject* obj, const Vector3& amplitude, float seconds);

    std::string id;              // of what the script shall shake
    Handle<GameObject> target;   // sent where there is no id; none: its own object
    Vector3 amount;
    float time = 0;

private:
    void OnStart() override;
    void OnUpdate(float dt) override;
    void PushDataToLua(lua_State* L) override;

    Handle<GameObject> m_shaken;
    Vector3 m_amplitude;
    float m_remaining = 0;
};

/// The script gets a release when it finishes, and another with the drama's.
class CGLuaEventShowText final : public LuaEventKind<CGLuaEventShowText>
{
public:
    static auto Data()
    {
        using Self = CGLuaEventShowText;
        return std::tuple(SentField("time", &Self::time), SentField("resourceID", &Self::resourceID));
    }

    float time = 3;   // counted down; 0 or less: the script ends it
    int resourceID = 0;

private:
    void OnUpdate(float dt) override;
    void OnFinish() override;
};

/// Holds a tween still until its own start, and ends with it.
class CGLuaEventUITween final : public LuaEventKind<CGLuaEventUITween>
{
public:
    static void Describe(ClassRecord<CGLuaEventUITween>& c);
    static auto Data()
    {
        using Self = CGLuaEventUITween;
        return std::tuple(SentField("id", &Self::id));
    }

    /// For tweens of position, rotation and scale.
    void SetTweenTransform(engine::Transform* moved);

    Handle<UITweener> tween;   // none: the one on its own object
    std::string id;

private:
    void OnStartImmediate() override;
    void OnStart() override;
    void OnUpdate(float dt) override;

    float m_rate = 0;   // the tween's progress a second
};

}   // namespace cutscenes
