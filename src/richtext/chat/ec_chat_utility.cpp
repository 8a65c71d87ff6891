/*
 * Runs chat text through the grammars and offers the conversions to scripts. Each conversion
 * matches the whole text first and then replays the captures into a fresh string, so hooks run
 * only during the replay. The item conversions share one grammar and differ in the
 * ChatItemPatternState that they pass; the others pass just the sink. The wrappers for scripts
 * translate between UTF-8 and UTF-16 around them.
 */
#include "richtext/chat/ec_chat_utility.h"

#include "engine/text/utf16.h"
#include "richtext/chat/chat_grammars.h"
#include "richtext/peg/parameter_checker.h"
#include "script/lua_static.h"

namespace richtext {

using namespace script;

namespace {

using DestType = ChatItemPatternState::DestType;

/// `replay` gets the match and a sink over the output.
template <class F>
std::u16string Convert(const char* conversion, const Pattern& pattern, std::u16string_view text, F replay)
{
    const std::optional<MatchResult> match = pattern.Match(text);
    // A failed match is logged and gives the text back unchanged; `replay` isn't called then.
    if (!match) {
        Log::Error(std::string(conversion) + " failed to match");
        return std::u16string(text);
    }
    std::u16string output;
    output.reserve(text.size());
    replay(*match, ReplaceCaptor::Sink(output));
    return output;
}

void ReplayIntoSink(const MatchResult& match, const ReplaceCaptor::SinkRef& sink)
{
    match.ProcessCapture(sink);
}

/// Returns the items' data.
std::shared_ptr<net::Octets> ReplayItems(const MatchResult& match, ChatItemPatternState state)
{
    // ConversionOf casts to exactly this pointer type, so `state` must not become const. It
    // belongs to this call alone, so a conversion started by a hook can't mix its data with it.
    match.ProcessCapture(&state);
    return state.inputItemData;
}

using ScriptText = std::optional<std::string_view>;

std::u16string Subject(ScriptText text)
{
    // This must not return for a missing text, as the next line reads it.
    ParameterChecker::CheckNotNull(text, 1);
    return ToUtf16(*text);
}

template <std::u16string (*Conversion)(std::u16string_view)>
std::string ConvertForScripts(ScriptText text)
{
    return ToUtf8(Conversion(Subject(text)));
}

std::tuple<std::string, std::shared_ptr<net::Octets>> InputToClientForScripts(ScriptText text)
{
    std::shared_ptr<net::Octets> data;
    const std::u16string sent = ECChatUtility::InputToClient(Subject(text), data);
    return {ToUtf8(sent), data};
}

void ServerToTextForScripts(Arguments& in, Results& out)
{
    const ObjectRef* data = LuaStatic::Find(StateOf(in), 2);
    if (!data || !data->Class()->IsA(ClassOf<net::Octets>()))
        throw LuaException("Lua traceback:");
    // The call works on its own copy of the reference, not on the one that Find points to.
    out.Text(ToUtf8(ECChatUtility::ServerToText(Subject(in.Text(1)), ObjectRef(*data))));
}

std::string ClearItemByTypeForScripts(ScriptText text, ScriptText type)
{
    // A missing type is allowed and removes nothing.
    return ToUtf8(ECChatUtility::ClearItemByType(Subject(text), type ? std::optional(ToUtf16(*type)) : std::nullopt));
}

void SetMsgTableForScripts(Arguments& in, Results&)
{
    // Both arguments are checked before either is stored, so a bad second one leaves the earlier
    // pair in force.
    for (const int position : {1, 2}) {
        if (in.Kind(position) != ValueKind::Record)
            throw LuaException("SetMsgTable #" + std::to_string(position + 1) + " must be a table");
    }
    ECChatUtility::SetMsgTable(in.Read<LuaReference>(1), in.Read<LuaReference>(2));
}

}   // namespace

const Pattern& ECChatUtility::GetChatItemPattern()
{
    // Built on the first call and kept until the process ends; all four item conversions share it.
    static const Grammar ms_inputChatItemPattern(BuildChatItemPattern);
    return ms_inputChatItemPattern.Root();
}

std::u16string ECChatUtility::PreProcessChatInput(std::u16string_view userInputString)
{
    static const Grammar ms_RemoveColorCodePattern(BuildRemoveColorCodePattern);
    return Convert("PreProcessChatInput", ms_RemoveColorCodePattern.Root(), userInputString, ReplayIntoSink);
}

std::u16string ECChatUtility::InputToClient(std::u16string_view inputStr, std::shared_ptr<net::Octets>& data)
{
    // Cleared first, so a caller's old data doesn't outlast a failed match.
    data = nullptr;
    return Convert("InputToClient", GetChatItemPattern(), inputStr, [&](auto& match, auto sink) {
        data = ReplayItems(match, ChatItemPatternState::MakeInput(DestType::Client, sink));
    });
}

std::u16string ECChatUtility::ClearItem(std::u16string_view oldStr)
{
    return Convert("ClearItem", GetChatItemPattern(), oldStr, [](auto& match, auto sink) {
        ReplayItems(match, ChatItemPatternState::MakeInput(DestType::Clear, sink));
    });
}

std::u16string ECChatUtility::ClearItemByType(std::u16string_view oldStr, std::optional<std::u16string> itemType)
{
    return Convert("ClearItemByType", GetChatItemPattern(), oldStr, [&](auto& match, auto sink) {
        // The type can be moved because Convert calls `replay` at most once.
        ReplayItems(match, ChatItemPatternState::MakeClearByTypeInput(std::move(itemType), sink));
    });
}

std::u16string ECChatUtility::ServerToText(std::u16string_view serverStr, const ObjectRef& data)
{
    return Convert("ServerToText", GetChatItemPattern(), serverStr, [&](auto& match, auto sink) {
        // The hook parses `data` only after the text has matched, and before the first item is
        // replaced. Its exception for a result that is no table reaches the caller. The items then
        // go to the formatter with isInput false.
        ReplayItems(match, ChatItemPatternState::MakeServer(DestType::Text, sink, S2CItem_ParseData(data)));
    });
}

std::u16string ECChatUtility::GenerateRichText(std::u16string_view textWithItem)
{
    // The lambda supplies the default argument, which a plain function pointer would lose.
    static const Grammar ms_richTextPattern([] { return BuildRichTextPattern(); });
    return Convert("GenerateRichText", ms_richTextPattern.Root(), textWithItem, ReplayIntoSink);
}

std::u16string ECChatUtility::GeneratePlainText(std::u16string_view textWithItem)
{
    static const Grammar ms_plainTextPattern([] { return BuildPlainTextPattern(); });
    return Convert("GeneratePlainText", ms_plainTextPattern.Root(), textWithItem, ReplayIntoSink);
}

void LuaChatItemUtility::Describe(ScriptRegistry& r)
{
    r.Table("ECChatUtility")
        .Function("PreProcessChatInput", ConvertForScripts<ECChatUtility::PreProcessChatInput>)
        .Function("InputToClient", InputToClientForScripts)
        .Function("ServerToText", ServerToTextForScripts)
        .Function("GenerateRichText", ConvertForScripts<ECChatUtility::GenerateRichText>)
        .Function("GeneratePlainText", ConvertForScripts<ECChatUtility::GeneratePlainText>)
        .Function("ClearItem", ConvertForScripts<ECChatUtility::ClearItem>)
        .Function("ClearItemByType", ClearItemByTypeForScripts)
        .Function("SetMsgTable", SetMsgTableForScripts);
}

void LuaChatItemUtility::Register(lua_State* L)
{
    // The name must be the one under which Describe made the table.
    ScriptRegistry::Instance().RegisterTable(L, "ECChatUtility");
}

}   // namespace richtext
