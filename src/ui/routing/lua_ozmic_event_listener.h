#pragma once

#include "engine/canvas/events/event.h"
#include "script/lua_callback.h"

namespace ui {

using namespace engine;

/// Script functions as listeners of events, for as long as a scene object lives:
///
///     panel:AddOzmicEventListener(slider.onValueChanged, function(value) ... end)
///
/// The functions of an event are called in their order; one that fails is logged and the next is called. One that is
/// added during a pass waits for the next, one that is removed is not called. A nested pass ends the outer one.
class LuaOzmicEventListener final : public Component
{
public:
    static void Describe(ClassRecord<LuaOzmicEventListener>&) {}
    /// The five members by which scripts reach it.
    static void DescribeObjectMembers(ClassRecord<GameObject>& c);

    ~LuaOzmicEventListener() override { RemoveAllHandlers(); }

    /// Throws for an event whose arguments are of none of the kinds that scripts know.
    void AddHandler(const std::shared_ptr<EventBase>& event, script::LUACALLBACKFUNC handler);
    /// Removes the first occurrence of that function; false when there is none.
    bool RemoveHandler(const EventBase& event, const script::LUACALLBACKFUNC& handler);
    void RemoveAllHandlers();
    /// The handlers of all the source's events become those of this one event, in place of all that were here.
    void CopyListener(const LuaOzmicEventListener& source, const std::shared_ptr<EventBase>& event);

private:
    class CallbackListInfo;
    struct Entry
    {
        std::shared_ptr<EventBase> ozmicEvent;
        EventBase::Token eventListener;
        std::shared_ptr<CallbackListInfo> callbacks;   // also held by the event, during a pass even once removed
    };

    void Destroyed() override { RemoveAllHandlers(); }

    CallbackListInfo* getCallbackListInfo(const EventBase& event) const;
    CallbackListInfo& requireCallbackListInfo(const std::shared_ptr<EventBase>& event);

    std::vector<Entry> m_callbackMap;   // one for each event, in the order of their first handlers
};

}   // namespace ui
