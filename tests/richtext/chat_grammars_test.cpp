/*
 * Compares each chat grammar with itself, built once with and once without remembering failed
 * matches. Random texts of tags, braces and escapes run through both, and the output must be the
 * same, so remembering can change only the speed.
 */
#include "richtext/chat/chat_grammars.h"

#include "engine/text/utf16.h"
#include "fuzz.h"

namespace richtext {
namespace {

std::string Converted(const Grammar& grammar, const std::u16string& text)
{
    std::u16string output;
    const MatchResult match = grammar.Root().Match(text).value();
    // A match that stops early would leave text out of the output, so the whole input has to be
    // consumed.
    EXPECT_EQ(match.EndPosition(), std::ssize(text));
    match.ProcessCapture(ReplaceCaptor::Sink(output));
    return engine::ToUtf8(output);
}

TEST(ChatGrammars, RememberedFailuresChangeNoOutput)
{
    constexpr std::u16string_view pieces[] = {u"[ff0000]", u"[-]", u"[-]", u"[", u"]", u"{a:", u":", u"}", u"\\", u"x"};
    for (const auto build : {BuildRichTextPattern, BuildPlainTextPattern}) {
        const Grammar remembering([&] { return build(true); }), forgetting([&] { return build(false); });
        for (Fuzz fuzz(3000); fuzz.NextRound();) {
            std::u16string text;
            for (std::size_t count = fuzz.Below(16); count > 0; --count)
                text += pieces[fuzz.Below(std::size(pieces))];
            EXPECT_EQ(Converted(remembering, text), Converted(forgetting, text)) << engine::ToUtf8(text);
        }
    }
}

}   // namespace
}   // namespace richtext
