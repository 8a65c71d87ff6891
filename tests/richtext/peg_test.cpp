/*
 * Builds small patterns from operators and checks where they end, which captors they call and what
 * text they produce. A match and its captures are separate steps: Match finds the end and keeps
 * the captures, and ProcessCapture then calls the ordinary captors, while match time captors and
 * judgers run inside Match. End needs only the first step; Output and the notes in `calls` need
 * both. The long bracket test compares the patterns with a real Lua state.
 */
#include "richtext/peg/builder.h"
#include "richtext/peg/replace_captor.h"

#include "engine/text/utf16.h"
#include "fuzz.h"

#include <gmock/gmock.h>
#include <lua.hpp>

namespace richtext::CsPeg {
namespace {

using namespace ReplaceCaptor;
using engine::ToUtf16;
using engine::ToUtf8;

class PatternTest : public testing::Test
{
protected:
    // Gives -1 for no match, so that a match of nothing, which ends at 0, stays distinct from a
    // failure.
    static int End(Patt pattern, std::u16string_view subject)
    {
        const auto match = pattern.Match(subject);
        return match ? match->EndPosition() : -1;
    }
    static std::string Output(Patt pattern, std::u16string_view subject)
    {
        // Root hands the sink to the captors below it, and they write into this string. Unlike End
        // this expects a match, so callers pass subjects that the pattern accepts.
        std::u16string output;
        (pattern / Root()).Match(subject).value().ProcessCapture(Sink(output));
        return ToUtf8(output);
    }
    /// Notes "name(capture in environment " and ")name".
    Patt Noted(Patt pattern, std::string name)
    {
        // The first captor opens the note and returns the name as the environment of the captures
        // inside; the second gets that name back when it closes. The pointer form of any_cast
        // gives null where the environment is no string, so an outermost note has no " in ".
        return pattern.Capture(
            [=, this](ICaptorState& state) {
                const auto* around = std::any_cast<std::string>(&state.Environment());
                calls += name + "(" + ToUtf8(state.Capture().Value()) + (around ? " in " + *around : "") + " ";
                return name;
            },
            [this](ICaptorState&, const std::any& own) { calls += ")" + std::any_cast<std::string>(own) + " "; });
    }

    Grammar grammar;
    // Declared after the grammar, because members are initialised in this order and the scope
    // needs it. As a member it lasts for the whole test body.
    Grammar::Scope scope{grammar};
    std::string calls;
};

TEST_F(PatternTest, EndsWhereItsRulesSay)
{
    const Patt letter = R('a', 'z');
    // Pattern, subject and expected end. Repeats never give back what they took: `a` * 0 eats all
    // of "aaa", so the next "a" fails. An upper limit is a demand and not a stop: six letters fail
    // a range of 1 to 5. Once the condition of If holds, Else is out of reach, which is why "ac"
    // fails.
    const std::tuple<Patt, std::u16string_view, int> cases[] = {
        {P(u"ab") & u"c", u"abcd", 3},
        {P(u"ab") & u"c", u"abd", -1},
        {(P(u"ab") | u"a") & u"c", u"ac", 2},
        {P(u"a") * 0 & u"a", u"aaa", -1},
        {letter.RepeatInRange(1, 5), u"abcde1", 5},
        {letter.RepeatInRange(1, 5), u"abcdef", -1},
        {letter.RepeatInRange(1, 5), u"", -1},
        {P(u"[-]") * -1, u"x", 0},
        {P(u"[-]") * -1, u"[-][-]", -1},
        {letter * 2, u"a1", -1},
        {letter.Repeat(2), u"abc", 2},
        {letter.Repeat(0) & 0 & u"", u"", 0},
        {R('z', 'a'), u"m", -1},
        {S(u"xy") & 2, u"yab", 3},
        {~P(u"ab") & 1, u"ab", 1},
        {(P(u"a") & (!P(u"b"))) | u"ab", u"ab", 2},   // a predicate that fails in tail position
        {If(u"a").Then(u"b").Else(u"ac"), u"ac", -1},
        {If(u"a").Then().Else(2), u"bc", 2},
        {Peg::MultiSequence(ConcatHelper::Concat(letter.Value(), {letter, S(u"1")})), u"ab1", 3},
        {Peg::MultiOrderedChoice({P(u"x"), P(u"y"), letter * 1}), u"ab", 2},
        {Terminal([](auto subject, int) { return int(subject.find('!')); }), u"ab!", 2},
    };
    // The pointer difference is the row's index in the table, as the patterns themselves have no
    // readable form.
    for (const auto& each : cases)
        EXPECT_EQ(End(std::get<0>(each), std::get<1>(each)), std::get<2>(each)) << "case " << &each - cases;
}

TEST_F(PatternTest, ReplaysOnlyTheCapturesOfTheMatchInOrder)
{
    // X matches "b" but the "!" after it fails, and Y matches "c" only as a lookahead. Both
    // captures must be dropped, leaving B and C inside A.
    const Patt failing = Noted(u"b", "X") & u"!", hidden = ~Noted(u"c", "Y");
    Noted(u"a" & (failing | Noted(u"b", "B")) & hidden & Noted(u"c", "C"), "A").Match(u"abc")->ProcessCapture();
    EXPECT_EQ(calls, "A(abc B(b in A )B C(c in A )C )A ");
}

TEST_F(PatternTest, WrongUseIsNamed)
{
    const Patt placeholder = Dynamic();
    auto marked = [](Patt pattern) { return pattern.Value()->RememberFailures(), pattern; };
    // The terminal returning 1 starts at 2, hence the backward cursor. The optional "a" inside a
    // loop matches nothing at "b" and would repeat there without end.
    const std::pair<std::function<void()>, std::string> cases[] = {
        {[] { P(1).Repeat(-1); }, "bad param #2 (must be greater then zero)"},
        {[] { P(-1); }, "bad param #1 (must not be less then zero)"},
        {[] { P(1).RepeatInRange(3, 2); }, "bad param #3 (must not be less then param #2)"},
        {[] { Peg::MultiSequence({}); }, "bad param #1 (must not be empty)"},
        {[] {
             // The null is the third item: items count from zero in the message, parameters from
             // one.
             Peg::MultiSequence({P(), P(), nullptr});
         },
         "bad param #1 at index 2 (any item must not be null)"},
        {[] { Peg::Branch(P(), P(), nullptr); }, "bad param #3 (must not be null)"},
        {[] { P().Match({}); }, "bad param #1 (must not be null)"},
        {[] { Proxy().From().Match(u""); }, "can not use before set value"},
        {[] { (2 & Terminal([](auto, int) { return 1; })).Match(u"ab"); }, "reading cursor must not move backward"},
        {[&] { placeholder.Match(u""); }, "fail to get real value of dynamic pattern"},
        {[&] { placeholder.Value()->SetCaptor(Root()); }, "can not have a captor"},
        {[] { (P(u"a") * -1 * 0).Match(u"ab"); }, "must not match the empty text"},
        {[] { (P(1) / Remain()).Match(u"a")->ProcessCapture(); }, "no sink"},
        {[] { (P() / [](ICaptorState& s) -> std::any { return s.StackDepth(); }).Match(u"")->ProcessCapture(); },
         "only match time captor can call this method"},
        {[&] { marked(P() & MatchTimeMaster(P(), [](ICaptorState&) { return true; })).Match(u""); },
         "must not depend on a judger"},
    };
    for (const auto& [use, message] : cases)
        EXPECT_THAT(use, testing::ThrowsMessage<PatternException>(testing::HasSubstr(message)));
}

TEST_F(PatternTest, ALoopInTailPositionKeepsTheStackFlat)
{
    int depth = 0;
    const PattProxy loop = Proxy();
    // The judger runs after the last "a", at the far end of the recursion, so the depth it sees is
    // the one that a million rounds have left. The initial 0 would betray a judger that never ran.
    loop.SetTo(If(u"a").Then(loop).Else(MatchTimeMaster(P(), [&](ICaptorState& state) {
        depth = state.StackDepth();
        return true;
    })));
    EXPECT_EQ(End(loop, std::u16string(1'000'000, 'a')), 1'000'000);
    EXPECT_EQ(depth, 1);
}

TEST_F(PatternTest, ReadsLongBracketsAsLuaDoes)
{
    const Patt close = Dynamic();
    // The captor must run during the match, because the closing bracket depends on what was just
    // read: for "[==[" the capture is "==" and `close` becomes "]==]".
    const Patt level = P(u"=") * 0 % [&](ICaptorState& state) {
        state.SetMatchTimeDynamicPattern(close, P(u"]" + std::u16string(state.Capture().Value()) + u"]"));
        return std::any();
    };
    // Lua 5.1 refuses "[[" inside a bracket of level 0, so the judger asks for a level.
    const Patt open = MatchTimeMaster(u"[" & level & u"[", [](ICaptorState& s) { return s.Capture().Length() > 0; });
    // The body advances one character at a time while `close` doesn't start there. Remain keeps
    // the body, CleanByDefault drops the brackets, and !P(1) refuses text after the end, as Lua
    // would.
    const Patt bracket = (open & ((!close) & 1) * 0 / Remain() & close & !P(1)) / CleanByDefault();
    EXPECT_EQ(End(bracket, u"[[a]]"), -1);

    const std::unique_ptr<lua_State, void (*)(lua_State*)> L(luaL_newstate(), lua_close);
    int accepted = 0;
    // Clearing the stack in the loop header removes the string or the error message that each
    // round leaves.
    for (Fuzz fuzz(2000); fuzz.NextRound(); lua_settop(L.get(), 0)) {
        std::string text = "[" + std::string(1 + fuzz.Below(2), '=') + "[";
        // The opening and closing levels are drawn separately, so many texts are refused by both
        // sides. No newline is drawn; Lua would drop one right after the opening.
        for (std::size_t count = fuzz.Below(6); count > 0; --count)
            text += "]=a"[fuzz.Below(3)];
        text += fuzz.Below(2) ? "]=]" : "]==]";
        const bool isString = !luaL_dostring(L.get(), ("return " + text).c_str());
        ASSERT_EQ(End(bracket, ToUtf16(text)) >= 0, isString) << text;
        if (isString && ++accepted) {
            EXPECT_EQ(Output(bracket, ToUtf16(text)), lua_tostring(L.get(), -1));
        }
    }
    // Guards against a run in which nearly all texts are refused and the outputs are hardly
    // compared.
    EXPECT_GT(accepted, 100);
}

TEST_F(PatternTest, CaptorsRewriteTheText)
{
    auto around = [](CaptorRef captor) { return (P(u"[b]") / captor | 1) * 0; };
    // Index 1 of "[b]" is the "b", so the result is "bb".
    auto twice = [](const Substring& capture, const std::any&) { return std::u16string(2, capture.At(1)); };
    EXPECT_EQ(Output(around(Remove()) / RemainByDefault(), u"a[b]c"), "ac");
    EXPECT_EQ(Output(around(Replace(u"x")) / RemainByDefault(), u"a[b]c"), "axc");
    EXPECT_EQ(Output(around(Remain()) / RemainByDefault(), u"a[b]c"), "a[b]c");
    EXPECT_EQ(Output(around(Replace(twice)) / CleanByDefault(), u"a[b]c"), "bb");
    // The outer default keeps "p", the empty capture becomes "-", and the inner default drops "q"
    // and "r" around the kept "[b]".
    EXPECT_EQ(Output((1 & P() / Replace(u"-") & around(Remain()) / CleanByDefault()) / RemainByDefault(), u"pq[b]r"),
              "p-[b]");
    // Root looks for a sink in the environment and finds an int.
    EXPECT_THROW((P(1) / Remain() / Root()).Match(u"a")->ProcessCapture(7), std::bad_any_cast);
}

}   // namespace
}   // namespace richtext::CsPeg
