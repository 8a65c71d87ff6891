#pragma once

#include "richtext/peg/pattern.h"

namespace richtext {

/// Makes nodes for the Grammar that is being built. Bad arguments throw PatternException.
struct Peg
{
    /// The one node that all grammars share: give it no captor but through Identity.
    static Pattern* Empty();
    static Pattern* Plain(std::u16string_view plainString);
    static Pattern* Any(int characterCount);
    static Pattern* CharRange(char16_t min, char16_t max);
    static Pattern* CharSet(std::u16string_view charSet);
    static Pattern* CustomTerminal(TerminalPatternMatchFunc isMatchFunc);

    /// Matches what `inner` does; carries a captor.
    static Pattern* Identity(Pattern* inner, CaptorRef captor = nullptr);

    /// Exactly `count` times.
    static Pattern* Repeat(Pattern* inner, int count);
    /// A match in which `inner` succeeds without consuming throws.
    static Pattern* RepeatAtLeast(Pattern* inner, int leastCount);
    /// Fails when one more than `maxCount` follows; it doesn't stop there.
    static Pattern* RepeatInRange(Pattern* inner, int minCount, int maxCount);
    static Pattern* RepeatAtMost(Pattern* inner, int mostCount) { return RepeatInRange(inner, 0, mostCount); }

    static Pattern* Sequence(Pattern* first, Pattern* second);
    static Pattern* MultiSequence(std::vector<Pattern*> patterns);
    static Pattern* OrderedChoice(Pattern* first, Pattern* second);
    static Pattern* MultiOrderedChoice(std::vector<Pattern*> patterns);
    static Pattern* Predict(Pattern* inner);
    static Pattern* Not(Pattern* inner);
    /// `control` and then `then`; where `control` doesn't match, `otherwise`.
    static Pattern* Branch(Pattern* control, Pattern* then, Pattern* otherwise);
    static IPatternProxy* Proxy();

    static Pattern* MatchTimeMaster(Pattern* inner, JudgerRef judger = nullptr);
    static Pattern* MatchTimeMaster(Pattern* inner, CaptorRef captor, JudgerRef judger);
    static Pattern* MatchTime(Pattern* inner, CaptorRef captor = nullptr);
    static Pattern* Dynamic();

    static std::optional<MatchResult> Match(const Pattern& root, std::u16string_view subject,
                                            const std::any& matchTimeProcessParam = {});
};

}   // namespace richtext
