#pragma once

#include "engine/core/scene/game_object.h"
#include "script/lua_callback.h"
#include "script/lua_name.h"

namespace ui {

using namespace engine;

/// The name of a function in message tables. Both forms lie ready in the script state: sending builds no text.
struct Message
{
    std::string_view name;
    void (*pushName)(lua_State*);
    void (*pushObjectName)(lua_State*);   // the name followed by "Obj"; null for a message without that form
};

template <script::Literal Name>
consteval auto WithObj()
{
    char text[sizeof(Name.text) + 3]{};
    std::copy_n("Obj", 3, std::copy_n(Name.text, sizeof(Name.text) - 1, text));
    return script::Literal(text);
}

template <script::Literal Name>
inline constexpr Message PlainMessage{Name.text, script::PushName<Name>, nullptr};
template <script::Literal Name>
inline constexpr Message ObjectMessage{Name.text, script::PushName<Name>, script::PushName<WithObj<Name>()>};

/// A panel's two script tables: the message table, whose functions are named after events, and the instance table,
/// which each of them gets first.
///
///     table.Send(ObjectMessage<"onClick">, button);   // onClickObj(instance, button), else onClick(instance, "name")
///
/// Functions are looked up at every call, through metatables too. A missing one is no error. What fails, in the look-up
/// or in the function, is logged and goes no further. Without tables or a script state nothing is called.
class MessageTable
{
public:
    /// Releases the tables before. Without arguments it holds none afterwards.
    void Set(script::LuaReference messages = {}, script::LuaReference instance = {});

    /// The function gets the instance table, the widget or its name, and the arguments.
    template <class... A>
    void Send(const Message& message, GameObject& widget, const A&... arguments) const
    {
        Run({.message = &message, .widget = &widget}, arguments...);
    }
    /// The function gets the instance table and the arguments only.
    template <class... A>
    void Call(std::string_view function, const A&... arguments) const
    {
        Run({.function = function}, arguments...);
    }
    /// Whether the message table has a function of that name now.
    bool HasFunction(std::string_view function) const
    {
        bool isFunction = false;
        Run({.function = function, .isFunction = &isFunction});
        return isFunction;
    }

private:
    struct Target
    {
        const Message* message = nullptr;   // or else `function`
        GameObject* widget = nullptr;
        std::string_view function{};
        bool* isFunction = nullptr;   // set in place of the call
    };

    template <class... A>
    void Run(const Target& target, const A&... arguments) const
    {
        if (!m_luaTableRef || !m_luaInstanceRef || !script::wLua::L)
            return;
        constexpr int count = sizeof...(A);
        [[maybe_unused]] lua_State* L = CallLuaBegin(target, count);
        (script::Push(L, arguments), ...);
        CallLuaEnd(count);
    }
    lua_State* CallLuaBegin(const Target& target, int argumentCount) const;
    static void CallLuaEnd(int argumentCount);
    static int LookUpAndCall(lua_State* L);

    script::LuaReference m_luaTableRef;
    script::LuaReference m_luaInstanceRef;
};

/// What both routers offer to scripts: "SetMsgTable", "UnSetMsgTable", "Touch" and "UnTouch".
template <class Router>
void DescribeRouter(ClassRecord<Router>& c, void (Router::*setTables)(script::LuaReference, script::LuaReference))
{
    c.Method("SetMsgTable", setTables)
        .Check(2, ValueKind::Record, "SetMsgTable #2 must be a table")
        .Check(3, ValueKind::Record, "SetMsgTable #3 must be a table");
    c.Method("UnSetMsgTable", [setTables](Router& self) { (self.*setTables)({}, {}); });
    c.Static("Touch", [](Arguments& in, Results&) {
        auto living = [&]<class T>(int position, const char* error) -> T& {
            const ObjectRef* object = in.Find(position);
            T* found = object && *object ? object->As<T>() : nullptr;
            return found ? *found : throw std::invalid_argument(error);
        };
        Router& router = living.template operator()<Router>(1, "Touch #1 must be GUIMsgHandler obj");
        router.Touch(living.template operator()<GameObject>(2, "Touch #2 must be GameObject obj"));
    });
    c.Method("UnTouch", &Router::UnTouch);
}

}   // namespace ui
