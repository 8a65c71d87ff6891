#pragma once

#include "richtext/chat/chat_hooks.h"
#include "richtext/peg/pattern.h"
#include "script/script_registry.h"

namespace richtext {

/// Converts chat text between its forms; chat_grammars.h tells the markup. What an item means is up to the hooks.
///
///     typed -PreProcessChatInput-> -InputToClient-> sent -ServerToText-> display text -GenerateRichText-> HTML
///                                                                                     -GeneratePlainText-> a label's
class ECChatUtility : public ChatHooks
{
public:
    /// Removes colour codes.
    static std::u16string PreProcessChatInput(std::u16string_view userInputString);
    /// Replaces input items by what the formatter says. `data`: that of all items in a row; null when none gave any.
    static std::u16string InputToClient(std::u16string_view inputStr, std::shared_ptr<net::Octets>& data);
    /// The same without the data.
    static std::u16string ClearItem(std::u16string_view oldStr);
    /// Removes the input items of one type; calls no hook.
    static std::u16string ClearItemByType(std::u16string_view oldStr, std::optional<std::u16string> itemType);
    /// `data`: the Octets that came with the text.
    static std::u16string ServerToText(std::u16string_view serverStr, const engine::ObjectRef& data);
    static std::u16string GenerateRichText(std::u16string_view textWithItem);
    /// Keeps colour spans, removes other brackets, and reduces text items to their text.
    static std::u16string GeneratePlainText(std::u16string_view textWithItem);

    static const Pattern& GetChatItemPattern();
};

/// The scripts' table "ECChatUtility".
struct LuaChatItemUtility
{
    static void Describe(script::ScriptRegistry& r);
    static void Register(lua_State* L);
};

}   // namespace richtext
