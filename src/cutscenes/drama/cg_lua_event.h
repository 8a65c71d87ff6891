#pragma once

#include "cutscenes/drama/w_drama.h"
#include "script/lua_callback.h"

// Dramas that scripts carry out. The scripts' globals are called in this order:
//
//     Drama_Init(drama, identity)
//     DramaEvent_Start(data, kind, identity, event)       each event, with a table of its fields
//     DramaEvent_Update(data, kind, identity, event)      every frame of a trigger
//     Drama_Finish(identity, drama)                       the script then calls drama:ReleaseResource()
//     DramaEvent_Release(data, kind, identity, event)     from the last started to the first
namespace cutscenes {

class CGLuaDrama final : public WDrama
{
public:
    static void Describe(ClassRecord<CGLuaDrama>& c);

    /// Reports the end now, unless it was reported before.
    void Stop();

private:
    void Enabled() override;
    void OnUpdate() override;

    bool started = false;
};

/// An event that a script carries out. Unless its kind has a rule of its own, it runs until the script calls Finish.
class CGLuaEvent : public WEvent
{
public:
    static void Describe(ClassRecord<CGLuaEvent>& c) { c.Parent<WEvent>(); }

    std::string_view GetEventType() const final { return Class().Name(); }
    void ReleaseResource() override;

protected:
    /// Pushes the object that scripts get as the event.
    virtual void AddEventToLua(lua_State* L);
    /// Sets the kind's fields in the table on top of the stack.
    virtual void PushDataToLua(lua_State* L) = 0;

    void OnStart() override;
    /// Calls one of the scripts' event functions, if there is a table.
    void CallGlobalWithEvent(const char* function, const script::LuaReference& table);

    /// A reference to nothing leaves the key out.
    template <class V>
    static void SetData(lua_State* L, const char* key, const V& value)
    {
        script::Push(L, value);
        lua_setfield(L, -2, key);
    }

    script::LuaReference mLuaDataTable;   // from the start to the release
};

/// An event that scripts hear of in every frame.
class CGLuaEventTrigger : public CGLuaEvent
{
public:
    static void Describe(ClassRecord<CGLuaEventTrigger>& c) { c.Parent<CGLuaEvent>(); }

protected:
    void OnUpdate(float) override { CallGlobalWithEvent("DramaEvent_Update", mLuaDataTable); }
};

/// A field that scripts find in the event's table.
template <class Kind, class V>
struct SentField
{
    SentField(const char* key, V Kind::*field, const char* name = nullptr)
        : key(key), field(field), name(name ? name : key)
    {}

    const char* key;
    V Kind::*field;
    const char* name;   // in templates
};

/// The base of a kind of event. `Kind::Data()` returns a tuple of its SentFields, from which both its description and
/// its table are made.
template <class Kind, class Base = CGLuaEvent>
class LuaEventKind : public Base
{
public:
    static void Describe(ClassRecord<Kind>& c)
    {
        c.template Parent<Base>();
        std::apply([&](const auto&... sent) { (c.Field(sent.name, sent.field), ...); }, Kind::Data());
    }

protected:
    void PushDataToLua(lua_State* L) override
    {
        if constexpr (!std::is_abstract_v<Base>)
            Base::PushDataToLua(L);
        const Kind& self = static_cast<const Kind&>(*this);
        std::apply([&](const auto&... sent) { (CGLuaEvent::SetData(L, sent.key, self.*sent.field), ...); },
                   Kind::Data());
    }
};

}   // namespace cutscenes
