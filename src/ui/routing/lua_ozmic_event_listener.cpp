/*
 * Lets script functions listen to engine events and ties them to a component on a scene object.
 * For each event the component keeps one Entry, whose CallbackListInfo is the single listener
 * registered with that event and holds the functions in order. When the event fires, Call pushes
 * the arguments once and runs the functions one by one. The functions may add, remove or clear
 * handlers meanwhile, so the list and the two pass positions must change together, through Remove
 * and Clear. Scripts come in through the members that DescribeObjectMembers adds to GameObject.
 */
#include "ui/routing/lua_ozmic_event_listener.h"

#include "script/same_function.h"

#include <cxxabi.h>

namespace ui {

namespace {

template <class... A>
bool TakesOneOf(const EventBase& event)
{
    return (dynamic_cast<const Event<A>*>(&event) || ...);
}

// Throws before anything is registered, so an event of an unknown kind leaves the listener as it
// was.
void CheckEventKind(const EventBase& event)
{
    if (dynamic_cast<const Event<>*>(&event) ||
        TakesOneOf<bool, const std::string&, int, char16_t, std::uint8_t, float, double, Vector2, Vector3, Color,
                   PointerEventData&, AxisEventData&>(event))
        return;
    const char* mangled = typeid(event).name();
    // __cxa_demangle allocates its result with malloc, hence free. When it fails it returns null,
    // and the message shows the mangled name.
    const std::unique_ptr<char, void (*)(void*)> name(abi::__cxa_demangle(mangled, nullptr, nullptr, nullptr), free);
    throw std::invalid_argument(std::string("LuaOzmicEventHandler got unknown ozmicEvent type: ") +
                                (name ? name.get() : mangled));
}

// Takes a reference of its own to the same function, so the copy stays valid when the source lets
// go of its one.
script::LUACALLBACKFUNC HoldAgain(const script::LuaReference& function)
{
    lua_State* L = script::wLua::L->L();
    function.PushValue(L);
    return script::LUACALLBACKFUNC(script::LuaReference::Take(L));
}

}   // namespace

/// The functions of one event, and the one listener that the event has for them.
class LuaOzmicEventListener::CallbackListInfo final : public Callable
{
public:
    explicit CallbackListInfo(LuaOzmicEventListener& owner) : m_owner(&owner) {}

    std::vector<script::LUACALLBACKFUNC> callbackRefList;

    // Keeps a running pass in step. With A, B, C, D and B running, next is 2 and end is 4.
    // Removing A makes them 1 and 3, so C still follows; removing C leaves next at 2 and makes end
    // 3, so D follows. Outside a pass both are -1 and stay so.
    void Remove(int index)
    {
        callbackRefList.erase(callbackRefList.begin() + index);
        iCallNext -= index < iCallNext;
        iCallEnd -= index < iCallEnd;
    }
    void Clear()
    {
        // Ending the pass as well stops a loop in Call that is still running, as -1 < -1 is false.
        callbackRefList.clear();
        EndPass();
    }

    /// The arguments are pushed once; each function gets copies.
    void Call(const std::function<void(Results&)>& giveArguments) override
    {
        if (!script::wLua::L)
            return;
        lua_State* L = script::wLua::L->L();
        luaL_checkstack(L, LUA_MINSTACK, "event");
        script::LuaResults arguments(L);
        giveArguments(arguments);
        iCallNext = 0;
        // Fixed before the first call, so functions appended during the pass lie beyond it and
        // wait for the next.
        iCallEnd = static_cast<int>(callbackRefList.size());
        // Goes by index because a function may make the vector reallocate, and tests the owner
        // each time because a function may destroy it.
        while (iCallNext < iCallEnd && m_owner)
            CallOne(L, callbackRefList[static_cast<std::size_t>(iCallNext++)], arguments.Count());
        lua_pop(L, arguments.Count());
        // After a nested pass this leaves -1 in both positions, which is what ends the outer loop.
        EndPass();
    }

private:
    static void CallOne(lua_State* L, const script::LuaReference& function, int argumentCount)
    {
        // `function` is used only here, before the call. The call may remove it from the list or
        // move the list, which leaves the reference dangling.
        function.PushValue(L);
        // The same offset fits each round because the stack grows by one. With arguments a, b and
        // then the function, -3 is a; once a is pushed, -3 is b.
        for (int i = 0; i < argumentCount; ++i)
            lua_pushvalue(L, -argumentCount - 1);
        if (script::wLua::L->PCall(argumentCount, 0))
            return;
        const std::string error = script::LuaState::ErrorText(L);
        // A failed call leaves its error value, which must go so that the next function finds the
        // arguments at the expected offset.
        lua_pop(L, 1);
        Log::Error("LuaOzmicEventHandler failed to call callback: " + error);
    }
    void EndPass() { iCallNext = iCallEnd = -1; }

    Handle<LuaOzmicEventListener> m_owner;   // one that never was active has no Destroyed step
    int iCallNext = -1;                      // both -1 outside a pass
    int iCallEnd = -1;
};

void LuaOzmicEventListener::DescribeObjectMembers(ClassRecord<GameObject>& c)
{
    using Listener = LuaOzmicEventListener;
    using AnyEvent = std::shared_ptr<EventBase>;
    auto add = [](GameObject& object, AnyEvent event, script::LUACALLBACKFUNC handler) {
        object.GetOrAdd<Listener>().AddHandler(event, std::move(handler));
    };
    auto remove = [](GameObject& object, AnyEvent event, script::LUACALLBACKFUNC handler) {
        Listener* listener = object.Get<Listener>();
        return listener && listener->RemoveHandler(*event, handler);
    };
    // The target gets a listener in any case. If the source has none, the target's handlers stay
    // as they are.
    auto copy = [](GameObject& target, AnyEvent event, GameObject& source) {
        Listener& listener = target.GetOrAdd<Listener>();
        if (const Listener* from = source.Get<Listener>())
            listener.CopyListener(*from, event);
    };
    auto removeAll = [](GameObject& object) {
        // Visits all components, as an object may have more than one listener; the other members
        // use the one that Get finds.
        for (Component* component : object.Components()) {
            if (auto* listener = dynamic_cast<Listener*>(component))
                listener->RemoveAllHandlers();
        }
    };
    auto removeAllBelow = [](GameObject& object) {
        for (Listener* listener : object.GetAllInChildren<Listener>(true))
            listener->RemoveAllHandlers();
    };
    c.Method("AddOzmicEventListener", add, Self::Typed);
    c.Method("RemoveOzmicEventListener", remove, Self::Typed);
    c.Method("CopyOzmicEventListener", copy, Self::Typed);
    c.Method("RemoveOzmicEventListeners", removeAll, Self::Typed);
    c.Method("RemoveOzmicEventListenersInChildren", removeAllBelow, Self::Typed);
}

void LuaOzmicEventListener::AddHandler(const std::shared_ptr<EventBase>& event, script::LUACALLBACKFUNC handler)
{
    // Duplicates are kept: a function added twice is called twice and needs two removals.
    requireCallbackListInfo(event).callbackRefList.push_back(std::move(handler));
}

bool LuaOzmicEventListener::RemoveHandler(const EventBase& event, const script::LUACALLBACKFUNC& handler)
{
    CallbackListInfo* info = getCallbackListInfo(event);
    for (std::size_t i = 0; info && i < info->callbackRefList.size(); ++i) {
        if (IsSameFunction(info->callbackRefList[i], handler)) {
            // The entry stays even when its list is now empty, so the event keeps its listener
            // until RemoveAllHandlers.
            info->Remove(static_cast<int>(i));
            return true;
        }
    }
    return false;
}

void LuaOzmicEventListener::RemoveAllHandlers()
{
    // Empties the map before anything is released, so a further call, such as the destructor's
    // after Destroyed, finds nothing to do.
    for (const Entry& entry : std::exchange(m_callbackMap, {})) {
        // The event may still hold the callbacks during a pass, so they are cleared first to stop
        // it.
        entry.callbacks->Clear();
        entry.ozmicEvent->RemoveListener(entry.eventListener);
    }
}

void LuaOzmicEventListener::CopyListener(const LuaOzmicEventListener& source, const std::shared_ptr<EventBase>& event)
{
    // Comes first so that a throw leaves the present handlers in place.
    CheckEventKind(*event);
    std::vector<script::LUACALLBACKFUNC> handlers;   // taken first: the source may be this listener
    for (const Entry& entry : source.m_callbackMap)
        std::ranges::transform(entry.callbacks->callbackRefList, std::back_inserter(handlers), HoldAgain);
    RemoveAllHandlers();
    if (!handlers.empty())
        requireCallbackListInfo(event).callbackRefList = std::move(handlers);
}

LuaOzmicEventListener::CallbackListInfo* LuaOzmicEventListener::getCallbackListInfo(const EventBase& event) const
{
    // Events are told apart by address.
    const auto found = std::ranges::find(m_callbackMap, &event, [](const Entry& e) { return e.ozmicEvent.get(); });
    return found == m_callbackMap.end() ? nullptr : found->callbacks.get();
}

LuaOzmicEventListener::CallbackListInfo&
LuaOzmicEventListener::requireCallbackListInfo(const std::shared_ptr<EventBase>& event)
{
    if (CallbackListInfo* known = getCallbackListInfo(*event))
        return *known;
    CheckEventKind(*event);
    const auto callbacks = std::make_shared<CallbackListInfo>(*this);
    // The entry shares ownership of the event, so the event still exists when its token is handed
    // back.
    m_callbackMap.push_back({event, event->AddListener(callbacks), callbacks});
    return *callbacks;
}

}   // namespace ui
