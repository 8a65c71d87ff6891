// What an event costs on its way from a control's listener into the panel's message table.

#include "engine/canvas/controls/button.h"
#include "script/engine/engine_classes.h"
#include "scripts.h"
#include "ui/routing/qgui_msg_handler.h"
#include "ui/ui.h"

namespace ui {
namespace {

// Compares an event that goes from a button's listener through the router into a Lua method with
// the same call written directly on Lua's C interface. Both sides end in the same Shop table, so
// they differ only in the way there. Each timing covers a batch of this many events and is divided
// by it afterwards.
constexpr int events = 1000;

// Keeps the value on top of the stack as a reference. On an error that value is the message, which
// becomes the exception's text.
script::LuaReference Evaluate(lua_State* L, const char* chunk)
{
    if (luaL_dostring(L, chunk))
        throw std::runtime_error(lua_tostring(L, -1));
    return script::LuaReference::Take(L);
}

/// The same look-ups, pushes and protected call.
struct ByHand
{
    lua_State* L;
    script::LuaReference onError, messages, instance;

    void Send(const char* objectName, const char* name, const std::string& widget, std::span<const float> numbers) const
    {
        // Counts on an empty stack: the error handler lands at index 1 and the message table at 2,
        // and the calls below use these numbers.
        onError.PushValue(L);
        messages.PushValue(L);
        // A handler for the particular object comes first, then the general one. Shop has only
        // general ones, so both look-ups are made and timed.
        lua_getfield(L, 2, objectName);
        if (lua_isnil(L, -1)) {
            lua_pop(L, 1);
            lua_getfield(L, 2, name);
        }
        instance.PushValue(L);
        lua_pushlstring(L, widget.data(), widget.size());
        for (float number : numbers)
            lua_pushnumber(L, number);
        // The two fixed arguments are the instance and the widget's name; a drag with four numbers
        // passes 6. Handler 1 is the function pushed first.
        lua_pcall(L, 2 + static_cast<int>(numbers.size()), 0, 1);
        // Also drops an error message that the call may have left, so the next Send finds the
        // stack empty.
        lua_settop(L, 0);
    }
};

template <class Ours, class Baseline>
void Compare(const char* what, Ours ours, Baseline baseline)
{
    auto many = [](auto send) {
        return [send] {
            for (int i = 0; i < events; ++i)
                send();
        };
    };
    bench::Report(bench::lua + what, bench::BestTimes(many(ours), many(baseline)) / events, "the same call by hand",
                  {.times = 2});
}

void Events(lua_State* L)
{
    // The counters make the methods do a little work. A drag adds its dx, which is 0 here.
    Evaluate(L, "Shop = { count = 0 } function Shop:onEnter() self.count = self.count + 1 end "
                "function Shop:onDrag(_, dx) self.count = self.count + dx end return Shop");
    const ByHand byHand{L, Evaluate(L, "return debug.traceback"), Evaluate(L, "return Shop"),
                        Evaluate(L, "return Shop")};

    GameObject& button = GameObject::Create("button_buy");
    button.Add<Button>();
    QGUIMsgHandler& router = button.Add<QGUIMsgHandler>();
    router.setMsgTable(Evaluate(L, "return Shop"), Evaluate(L, "return Shop"));
    router.Touch(button);
    // Get must find the listener, as its result is dereferenced at once; keep this after Touch.
    QGUIDragEventListenner& listener = *button.Get<QGUIDragEventListenner>();

    PointerEventData data;
    const float numbers[4]{};
    Compare(
        "an event from the router into a script", [&] { listener.OnPointerEnter(data); },
        [&] { byHand.Send("onEnterObj", "onEnter", button.Name(), {}); });
    Compare(
        "the same with four numbers", [&] { listener.OnDrag(data); },
        [&] { byHand.Send("onDragObj", "onDrag", button.Name(), numbers); });
}

}   // namespace
}   // namespace ui

int main()
{
    script::ScriptRegistry& r = script::ScriptRegistry::Instance();
    script::DescribeEngine(r);
    ui::DescribeUi(r);
    ui::Events(bench::StartScripts());
}
