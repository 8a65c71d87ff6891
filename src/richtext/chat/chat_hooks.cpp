/*
 * Calls the scripts' chat hooks through one object per call. CallLuaBegin finds the hook and
 * leaves it on the stack with the instance on top, the caller pushes its arguments, CallLuaEnd
 * runs it protected, and the results are read by negative index before the object ends. What a
 * hook answers is copied into C++ strings, since the stack is cut back on leaving.
 */
#include "richtext/chat/chat_hooks.h"

#include "engine/text/utf16.h"
#include "script/lua_name.h"
#include "script/lua_static.h"

namespace richtext {

using namespace script;

namespace {

struct ChatMessageTable
{
    LuaReference m_luaTableRef;
    LuaReference m_luaInstanceRef;

    static ChatMessageTable& Instance()
    {
        // Never deleted, so no destructor touches the Lua references while the process shuts down.
        static auto& table = *new ChatMessageTable;
        return table;
    }
};

/// One call of a hook. The stack is as before when it ends, on whatever road.
class HookCall
{
public:
    HookCall() = default;
    HookCall(const HookCall&) = delete;
    ~HookCall()
    {
        // L stays null until something is about to be pushed, so before that there is nothing to
        // undo.
        if (L)
            lua_settop(L, m_top);
    }

    /// Pushes the hook and the instance; false when the hook is absent.
    template <Literal Name>
    bool CallLuaBegin()
    {
        const ChatMessageTable& table = ChatMessageTable::Instance();
        if (!wLua::L || !table.m_luaTableRef || !table.m_luaInstanceRef)
            return false;
        L = wLua::L->L();
        m_top = lua_gettop(L);
        // The deepest use is ChatItemFormatter with an inherited hook: table, nil, metatable,
        // hook, instance and five arguments make ten slots.
        luaL_checkstack(L, 12, Name.text);
        table.m_luaTableRef.PushValue(L);
        PushName<Name>(L);
        // Raw access runs no script, so it needs no protection; only a nil here leads to the look
        // through the metatable.
        lua_rawget(L, -2);
        if (lua_isnil(L, -1) && !LookUpInherited<Name>())
            return false;
        table.m_luaInstanceRef.PushValue(L);
        return true;
    }

    /// Calls it with the arguments pushed since; false after an error.
    bool CallLuaEnd(int arguments, int results) { return Call(1 + arguments, results); }

    void PushText(std::u16string_view text)
    {
        // The text may hold half a surrogate pair, as HtmlEscape gets single units; Keep lets it
        // survive the way to Lua and back.
        const std::string bytes = ToUtf8(text, Halves::Keep);
        lua_pushlstring(L, bytes.data(), bytes.size());
    }
    std::optional<std::u16string> ReadText(int index) const
    {
        std::size_t size = 0;
        // Lua turns a number into text here, so a number counts as text; other types give null.
        const char* text = lua_tolstring(L, index, &size);
        return text ? std::optional(ToUtf16({text, size}, Halves::Keep)) : std::nullopt;
    }

    lua_State* L = nullptr;

private:
    bool Call(int arguments, int results)
    {
        if (lua_pcall(L, arguments, results, 0) == 0)
            return true;
        Log::Error(LuaState::ErrorText(L));
        return false;
    }

    /// Protected: the table's metatable is script code, and a click has no script around it to take an error.
    template <Literal Name>
    bool LookUpInherited()
    {
        if (!lua_getmetatable(L, m_top + 1))
            return false;
        lua_pushcfunction(L, [](lua_State* state) {
            lua_gettable(state, 1);
            return 1;
        });
        lua_pushvalue(L, m_top + 1);
        PushName<Name>(L);
        // On success the hook lies on top, where CallLuaBegin expects it before it pushes the
        // instance.
        return Call(2, 1) && !lua_isnil(L, -1);
    }

    int m_top = 0;
};

}   // namespace

void ChatHooks::SetMsgTable(LuaReference msgTable, LuaReference instance)
{
    if (wLua::L)
        ChatMessageTable::Instance() = {std::move(msgTable), std::move(instance)};
}

ChatHooks::FormattedItem ChatHooks::ChatItemFormatter(std::u16string_view item, std::u16string_view type,
                                                      std::u16string_view param1, std::u16string_view param2,
                                                      bool isInput)
{
    HookCall call;
    if (!call.CallLuaBegin<"ChatItemFormatter">())
        return {};
    for (const std::u16string_view text : {item, type, param1, param2})
        call.PushText(text);
    lua_pushboolean(call.L, isInput);
    // The results are the text, the data, and whether the text counts. The data is taken even when
    // the text doesn't count.
    if (!call.CallLuaEnd(5, 3))
        return {};
    FormattedItem formatted;
    if (lua_toboolean(call.L, -1))
        formatted.text = call.ReadText(-3);
    if (const ObjectRef* data = LuaStatic::Find(call.L, -2); data && data->Class()->IsA(ClassOf<net::Octets>()))
        formatted.data = static_cast<const net::Octets*>(data->Get())->View();
    return formatted;
}

ChatHooks::ContentList ChatHooks::S2CItem_ParseData(const ObjectRef& data)
{
    HookCall call;
    if (!call.CallLuaBegin<"S2CItem_ParseData">())
        return {};
    LuaStatic::addGameObject2Lua(call.L, data);
    if (!call.CallLuaEnd(1, 1))
        return {};
    // Unlike an error inside the hook, a wrong result throws; unwinding still restores the stack.
    if (!lua_istable(call.L, -1))
        throw LuaException("S2CItem_ParseData: #1 must be table");
    ContentList contents;
    for (int i = 1, count = static_cast<int>(lua_objlen(call.L, -1)); i <= count; ++i) {
        lua_rawgeti(call.L, -1, i);
        // An entry that is no text keeps its place as none, so Lua's entry i is contents[i - 1].
        contents.push_back(call.ReadText(-1));
        lua_pop(call.L, 1);
    }
    return contents;
}

std::u16string ChatHooks::FormatHtmlText(std::u16string_view type, std::u16string_view param, std::u16string_view text)
{
    HookCall call;
    if (!call.CallLuaBegin<"FormatHtmlText">())
        return std::u16string(u"(None:").append(type).append(u",").append(param).append(u",").append(text) + u")";
    for (const std::u16string_view part : {type, param, text})
        call.PushText(part);
    // After an error, or a result that is no text, the answer is empty and the item leaves nothing
    // in the output.
    return call.CallLuaEnd(3, 1) ? call.ReadText(-1).value_or(u"") : u"";
}

std::u16string ChatHooks::HtmlEscape(std::u16string_view text)
{
    HookCall call;
    if (text.size() != 1 || !call.CallLuaBegin<"HtmlEscape">())
        return std::u16string(text);
    call.PushText(text);
    return call.CallLuaEnd(1, 1) ? call.ReadText(-1).value_or(u"") : u"";
}

void ChatHooks::OnClickHTML(GameObject& link, std::string_view param)
{
    HookCall call;
    if (!call.CallLuaBegin<"OnClickHTML">())
        return;
    Push(call.L, &link);
    Push(call.L, param);
    call.CallLuaEnd(2, 0);
}

}   // namespace richtext
