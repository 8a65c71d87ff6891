#pragma once

#include "engine/core/scene/game_object.h"
#include "net/bytes/octets.h"
#include "script/lua_callback.h"

namespace richtext {

/// The calls into the scripts' chat message table. Each hook is a field of that table and gets the instance first.
/// A hook's error is logged and counts as an empty answer. A hook may start a conversion, or replace the table.
class ChatHooks
{
public:
    /// Until then every hook is absent.
    static void SetMsgTable(script::LuaReference msgTable, script::LuaReference instance);

    struct FormattedItem
    {
        std::optional<std::u16string> text;   // none: declined
        std::optional<std::string> data;
    };
    static FormattedItem ChatItemFormatter(std::u16string_view item, std::u16string_view type,
                                           std::u16string_view param1, std::u16string_view param2, bool isInput);

    /// The contents of the items of a server's text; an entry that is no text is none. Throws when the hook returns no
    /// table.
    using ContentList = std::vector<std::optional<std::u16string>>;
    static ContentList S2CItem_ParseData(const engine::ObjectRef& data);

    /// Absent: "(None:type,param,text)".
    static std::u16string FormatHtmlText(std::u16string_view type, std::u16string_view param, std::u16string_view text);
    /// Of a single unit, which may be half a character. Absent, or for any other length: the text itself.
    static std::u16string HtmlEscape(std::u16string_view text);
    static void OnClickHTML(engine::GameObject& link, std::string_view param);
};

}   // namespace richtext
