#pragma once

#include "ui/routing/event_listeners.h"
#include "ui/routing/message_table.h"

#include <map>
#include <unordered_map>

namespace ui {

/// The router of a canvas panel: turns the events of its controls into calls of the panel's message table, and calls
/// "tick" there in every frame. The events are listed at the top of qgui_msg_handler.cpp.
///
///     local router = panel:AddComponent("QGUIMsgHandler")
///     router:SetMsgTable(Shop, shop)        -- function Shop:onClick(name) ... end
///     router:Touch(panel)
class QGUIMsgHandler final : public Component
{
public:
    static void Describe(ClassRecord<QGUIMsgHandler>& c);

    /// See MessageTable::Set.
    void setMsgTable(script::LuaReference msgTable = {}, script::LuaReference instance = {});

    /// Hooks the controls and scroll views that are on and below `obj` now, inactive ones too, and the objects of
    /// active tweeners. A control of another router moves to this one. Touching again changes nothing for what is
    /// hooked.
    void Touch(GameObject& obj);
    /// Unhooks the controls, and forgets their overrides. Scroll views and tweeners stay hooked.
    void UnTouch(GameObject& obj);

    /// Sends this one event of `obj` to the function named `func`, which gets no widget; then touches `obj`.
    void AddLuaEventHandler(GameObject* obj, std::string eventName, std::string func);
    /// `func` takes the place of all that a click on `obj` called so far, routers included. It gets no arguments.
    void AddCustomClickEventHandler(GameObject* obj, script::LUACALLBACKFUNC func);

    /// Dispatches an event: to the widget's override when it has one, else by the message's name.
    template <class... A>
    void OprLuaCall(const Message& message, GameObject& widget, const A&... arguments) const
    {
        if (const std::string* function = FindOverride(widget, message.name))
            m_table.Call(*function, arguments...);
        else
            m_table.Send(message, widget, arguments...);
    }

private:
    void Update(float dt) override;
    void Destroyed() override { m_table.Set(); }

    void AddEventHandler(Selectable& control);
    void RemoveEventHandler(GameObject& object);
    const std::string* FindOverride(GameObject& widget, std::string_view eventName) const;

    MessageTable m_table;
    /// By widget and event name, the name of a function in the message table.
    std::unordered_map<Handle<GameObject>, std::map<std::string, std::string, std::less<>>> m_luaOprFuncDic;
};

}   // namespace ui
