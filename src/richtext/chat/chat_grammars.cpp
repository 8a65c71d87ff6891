/*
 * Builds the four grammars of the chat markup and the captors that write what replaces an item. A
 * build function only puts nodes together; output arises later, when a match's captures are
 * replayed with a process parameter. During that replay an item's parts go into numbered slots,
 * and ItemCaptor hands them to Write once the item is complete. Alternatives are tried in order,
 * so escapes and markup come before the single unit that takes what is left.
 */
#include "richtext/chat/chat_grammars.h"

#include "richtext/peg/builder.h"

namespace richtext {

using namespace CsPeg;
using namespace ReplaceCaptor;
using SimpleSink::SetArray;

namespace {

/// Collects the parts of an item, then writes its replacement.
class ItemCaptor : public CustomCaptor
{
protected:
    virtual void Write(IStringSink& sink, ICaptorState& state, const std::vector<Substring>& parts) = 0;

private:
    // Slot 0 takes the type, the later ones the parameters or the text. A part that the item lacks
    // keeps its default value.
    std::any OnPreProcess(IStringSink&, ICaptorState&) final { return std::make_shared<std::vector<Substring>>(4); }
    void OnPostProcess(IStringSink& sink, ICaptorState& state, const std::any& childEnvironment) final
    {
        Write(sink, state, *std::any_cast<const SimpleSink::Slots&>(childEnvironment));
    }
};

ChatItemPatternState& ConversionOf(const ICaptorState& state)
{
    return *std::any_cast<ChatItemPatternState*>(state.ProcessParam());
}

class InputChatItemReplaceCaptor final : public ItemCaptor
{
    void Write(IStringSink& sink, ICaptorState& state, const std::vector<Substring>& parts) override
    {
        ChatItemPatternState& conversion = ConversionOf(state);
        const std::u16string_view item = state.Capture().Value();
        // No hook is asked here. For the type "item", "[item 42]" vanishes and "[pet 7]" is
        // written back whole. A clearType of none equals no type, so then every item stays.
        if (conversion.destType == ChatItemPatternState::DestType::ClearByType) {
            if (parts[0].Value() != conversion.clearType)
                sink.Append(item);
            return;
        }
        const auto [text, data] =
            ChatHooks::ChatItemFormatter(item, parts[0].Value(), parts[1].Value(), parts[2].Value(),
                                         conversion.sourceType == ChatItemPatternState::SourceType::Input);
        // Runs before the text is looked at, so an item whose text was declined still adds its
        // data.
        conversion.GenerateItemHelper(data);
        sink.Append(text ? std::u16string_view(*text) : item);
    }
};

class TextItemReplaceCaptor final : public ItemCaptor
{
    void Write(IStringSink& sink, ICaptorState&, const std::vector<Substring>& parts) override
    {
        sink.Append(ChatHooks::FormatHtmlText(parts[0].Value(), parts[1].Value(), parts[2].Value()));
    }
};

/// The rules that the grammars share.
///
/// Loops that can run far and then fail are written as marked self-references. A failure is thereby remembered for
/// every position that the loop has passed, and the next attempt ends where it meets one: any text takes linear time.
struct MarkupRules
{
    Patt Marked(Patt rule) const
    {
        if (rememberFailures)
            rule.Value()->RememberFailures();
        return rule;
    }
    /// step* last
    Patt Loop(Patt step, Patt last) const
    {
        // The proxy stands for the loop inside its own definition and gets its target once the
        // rule exists. The loop fails when `last` doesn't match where the steps end.
        const PattProxy again = Proxy();
        again.SetTo(Marked(If(step).Then(again).Else(last)));
        return again.To();
    }
    /// Any units up to `end`, which must follow.
    Patt UpTo(Patt end) const { return Loop((!end) & 1, ~end); }

    bool rememberFailures = true;
    Patt letter = R('a', 'z') | R('A', 'Z') | u"_";
    Patt ident = letter & (letter | R('0', '9')) * 0;
    Patt rgb = (R('0', '9') | R('a', 'f') | R('A', 'F')).Repeat(6);
    Patt reset = u"[-]";
    Patt escape = P(u"\\") & 1;
    // May be empty and runs to the next colon, so a parameter can't contain one, while an item's
    // text can.
    Patt itemParam = ((!P(u":")) & 1) * 0;
};

}   // namespace

ChatItemPatternState ChatItemPatternState::MakeInput(DestType destType, SinkRef sink)
{
    return {SourceType::Input, destType, std::move(sink)};
}

ChatItemPatternState ChatItemPatternState::MakeClearByTypeInput(std::optional<std::u16string> clearType, SinkRef sink)
{
    return {SourceType::Server, DestType::ClearByType, std::move(sink), std::move(clearType)};
}

ChatItemPatternState ChatItemPatternState::MakeServer(DestType destType, SinkRef sink,
                                                      ChatHooks::ContentList serverItemContentList)
{
    ChatItemPatternState state{SourceType::Server, destType, std::move(sink)};
    state.serverItemContentList = std::move(serverItemContentList);
    return state;
}

void ChatItemPatternState::GenerateItemHelper(const std::optional<std::string>& data)
{
    // Even empty data creates the buffer and counts; only none leaves both as they are.
    if (!data)
        return;
    if (!inputItemData)
        inputItemData = std::make_shared<net::Octets>();
    inputItemData->push_back(std::string_view(*data));
    ++inputItemIndex;
}

std::optional<std::u16string> ChatItemPatternState::GetServerItemContent(int index) const
{
    return index >= 0 && index < std::ssize(serverItemContentList) ? serverItemContentList[index] : std::nullopt;
}

Pattern* BuildRemoveColorCodePattern()
{
    const MarkupRules rules;
    const Patt colour = u"[" & rules.rgb & u"]";
    // "[ff8000]orange[-]" becomes "orange", and a reset is removed even without a span before it.
    // An escape has no captor, so its backslash stays in the output.
    return (rules.escape | colour / Remove() | rules.reset / Remove() | 1) * 0 / RemainByDefault() / Root();
}

Pattern* BuildChatItemPattern()
{
    const MarkupRules rules;
    const Patt separator = S(u" ,:");
    const Patt unit = (!S(u" ,:[]")) & 1;
    const Patt end = separator * 0 & u"]";
    auto endOr = [&](Patt more) { return If(end).Then().Else(more); };
    auto param = [&](int slot) { return unit * 1 / SetArray(slot); };

    // After a separator the first parameter has any length. Directly behind the type it has 1 to 4
    // units: "[item42]" gives "item" and "42", while "[item12345]" is no item and stays text.
    const Patt first = If(separator * 1).Then(param(1)).Else(unit.RepeatInRange(1, 4) / SetArray(1));
    const Patt params = endOr(first & endOr(separator * 1 & param(2) & endOr(separator * 1 & param(3) & end)));
    const Patt item = u"[" & separator * 0 & rules.letter.RepeatInRange(1, 5) / SetArray(0) & params;
    const Patt text = (rules.escape | item / std::make_shared<InputChatItemReplaceCaptor>() | 1) * 0;
    // The process parameter is the conversion here, so the root fetches the sink out of it.
    return text / RemainByDefault() / [](ICaptorState& state) -> std::any { return ConversionOf(state).sink; };
}

Pattern* BuildRichTextPattern(bool rememberFailures)
{
    const MarkupRules rules{rememberFailures};
    const Patt escaped = P(1);
    escaped.Value()->SetCaptor(
        Replace([](const Substring& unit, const std::any&) { return ChatHooks::HtmlEscape(unit.Value()); }));
    const Patt escape = P(u"\\") / Remove() & escaped;
    const Patt itemText = rules.Loop(rules.escape | ((!P(u"}")) & 1), ~P(u"}"));
    const Patt item = rules.Marked((u"{" & rules.ident / SetArray(0) & u":" & rules.itemParam / SetArray(1) & u":" &
                                    itemText / SetArray(2) & u"}") /
                                   std::make_shared<TextItemReplaceCaptor>());
    const PattProxy inner = Proxy();
    const Patt span = rules.Marked(P(u"[") / Replace(u"<font color=#") & rules.rgb & P(u"]") / Replace(u">") & inner);
    // Most units begin no markup; this spares them all attempts.
    const Patt unit = If(~S(u"\\[{")).Then(escape | span | item | escaped).Else(escaped);
    // The optional reset is replaced even where it matches nothing, so a span still open at the
    // end of the text gets its closing tag: "[ff8000]orange" yields the same as
    // "[ff8000]orange[-]".
    inner.SetTo(rules.Loop((!rules.reset) & unit, rules.reset * -1 / Replace(u"</font>")));
    return unit * 0 / RemainByDefault() / Root();
}

Pattern* BuildPlainTextPattern(bool rememberFailures)
{
    const MarkupRules rules{rememberFailures};
    const Patt bracket = rules.Marked((u"[" & rules.UpTo(u"]") & u"]") / Remove());
    const Patt item = rules.Marked((u"{" & rules.ident & u":" & rules.itemParam & u":") / Remove() & rules.UpTo(u"}") &
                                   P(u"}") / Remove());
    const PattProxy inner = Proxy();
    const Patt span = rules.Marked(u"[" & rules.rgb & u"]" & inner);
    // Span comes before bracket, which would match "[ff8000]" too and remove it.
    const Patt unit = If(~S(u"\\[{")).Then(rules.escape | span | bracket | item | 1).Else(1);
    // Without the check for a reset, bracket would take "[-]" inside a span and remove it; here it
    // is passed over and stays. Outside a span it does go, as an ordinary bracket.
    inner.SetTo(rules.Loop((!rules.reset) & unit, rules.reset * -1));
    return unit * 0 / RemainByDefault() / Root();
}

}   // namespace richtext
