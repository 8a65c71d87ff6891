/*
 * Lets a grammar be written as a C++ expression, with operators that call Peg to make the nodes. A
 * Patt is one bare pointer to such a node: copying it shares the node, which has to outlive it.
 * C++ precedence applies: `!` and `~` bind first, then `*`, `/` and `%`, then `&`, then `|`, so `a
 * & b / f` captures only what `b` matches. One operand must already be a Patt, because `2 | 3` is
 * plain arithmetic and gives 3; P() starts such a formula.
 */
#pragma once

#include "richtext/peg/peg.h"

#include <concepts>

/// Grammars as formulas. A text stands for itself and a number for so many units, wherever a Patt is wanted.
///
///     a & b     a, then b                 a * 2      two or more       a / captor     captured
///     a | b     a, or else b              a * -2     two at most       a % captor     captured at match time
///     !a        a doesn't follow          ~a         a follows
namespace richtext::CsPeg {

using CaptorPreProcessFunc = std::function<std::any(ICaptorState&)>;
using CaptorPostProcessFunc = std::function<void(ICaptorState&, const std::any& childEnvironment)>;
using MatchTimeJudgerFunc = std::function<bool(ICaptorState&)>;

/// Without `pre` the captures inside it see the environment that it sees itself.
class SimpleCaptor final : public ICaptor
{
public:
    explicit SimpleCaptor(CaptorPreProcessFunc pre, CaptorPostProcessFunc post = {})
        : m_pre(std::move(pre)), m_post(std::move(post))
    {}
    std::any PreProcess(ICaptorState& state) override { return m_pre ? m_pre(state) : state.Environment(); }
    void PostProcess(ICaptorState& state, const std::any& childEnvironment) override
    {
        if (m_post)
            m_post(state, childEnvironment);
    }

private:
    CaptorPreProcessFunc m_pre;
    CaptorPostProcessFunc m_post;
};

class SimpleMatchTimeJudger final : public IMatchTimeJudger
{
public:
    // The function must not be empty, as IsMatch calls it unchecked; a master that needs no
    // verdict takes a null JudgerRef instead.
    explicit SimpleMatchTimeJudger(MatchTimeJudgerFunc judger) : m_judger(std::move(judger)) {}
    bool IsMatch(ICaptorState& state) override { return m_judger(state); }

private:
    MatchTimeJudgerFunc m_judger;
};

class Patt
{
public:
    Patt() : m_value(Peg::Empty()) {}
    Patt(Pattern* pattern) : m_value(pattern) {}
    Patt(std::u16string_view text) : m_value(Peg::Plain(text)) {}
    Patt(const std::u16string& text) : Patt(std::u16string_view(text)) {}
    Patt(const char16_t* text) : Patt(text ? std::u16string_view(text) : std::u16string_view()) {}
    // A single char16_t ends up here by promotion: u'a' asks for 97 units, while u"a" is the
    // letter.
    Patt(int count) : m_value(Peg::Any(count)) {}

    Pattern* Value() const { return m_value; }
    /// A template, so that the operators below needn't compete with those of pointers.
    template <class T>
        requires std::same_as<const T, const Pattern>
    operator T*() const
    {
        return m_value;
    }

    // Matches from the start of the text and may stop before its end. None means no match; a view
    // without data is refused.
    std::optional<MatchResult> Match(std::u16string_view subject, const std::any& matchTimeProcessParam = {}) const
    {
        return m_value->Match(subject, matchTimeProcessParam);
    }

    Patt Repeat(int count) const { return Peg::Repeat(m_value, count); }
    Patt RepeatInRange(int min, int max) const { return Peg::RepeatInRange(m_value, min, max); }
    // Both functions run in MatchResult::ProcessCapture, after the whole match, so alternatives
    // that failed never call them.
    Patt Capture(CaptorPreProcessFunc pre, CaptorPostProcessFunc post = {}) const
    {
        return Peg::Identity(m_value, std::make_shared<SimpleCaptor>(std::move(pre), std::move(post)));
    }
    Patt MatchTime(CaptorPreProcessFunc pre, CaptorPostProcessFunc post = {}) const
    {
        return Peg::MatchTime(m_value, std::make_shared<SimpleCaptor>(std::move(pre), std::move(post)));
    }

private:
    Pattern* m_value;
};

inline Patt operator&(Patt a, Patt b)
{
    return Peg::Sequence(a, b);
}
// The first match is final: `P(u"a") | u"ab"` on "ab" takes "a" and does not try the second, so
// the longer text belongs first.
inline Patt operator|(Patt a, Patt b)
{
    return Peg::OrderedChoice(a, b);
}
inline Patt operator!(Patt a)
{
    return Peg::Not(a);
}
// Like `!`, it leaves the position where it was, and ordinary captures inside it are not recorded.
inline Patt operator~(Patt a)
{
    return Peg::Predict(a);
}
inline Patt operator*(Patt a, int n)
{
    // `a * 0` is any number, none included. The body of an unbounded repetition has to consume
    // something, or the match throws.
    return n >= 0 ? Peg::RepeatAtLeast(a, n) : Peg::RepeatAtMost(a, -n);
}
inline Patt operator/(Patt a, CaptorRef captor)
{
    return Peg::Identity(a, std::move(captor));
}
inline Patt operator/(Patt a, CaptorPreProcessFunc pre)
{
    return a.Capture(std::move(pre));
}
inline Patt operator%(Patt a, CaptorRef captor)
{
    return Peg::MatchTime(a, std::move(captor));
}
inline Patt operator%(Patt a, CaptorPreProcessFunc pre)
{
    return a.MatchTime(std::move(pre));
}

inline Patt P(Patt pattern = {})
{
    return pattern;
}
inline Patt R(char16_t min, char16_t max)
{
    return Peg::CharRange(min, max);
}
inline Patt S(std::u16string_view set)
{
    return Peg::CharSet(set);
}
inline Patt Terminal(TerminalPatternMatchFunc isMatch)
{
    return Peg::CustomTerminal(std::move(isMatch));
}
// The matcher looks the node up by its address, so the Patt returned here must be the one passed
// to SetMatchTimeDynamicPattern, and that before the match reaches it.
inline Patt Dynamic()
{
    return Peg::Dynamic();
}

struct PattBranchThen
{
    Patt control;
    Patt then;
    // Only this makes a node, so the formula has to end with Else, even without an argument.
    Patt Else(Patt otherwise = {}) const { return Peg::Branch(control, then, otherwise); }
};
struct PattBranchIf
{
    Patt control;
    PattBranchThen Then(Patt then = {}) const { return {control, then}; }
};
/// `If(a).Then(b).Else(c)`: what `a` matches is consumed, and `c` is not tried when `b` fails.
inline PattBranchIf If(Patt control)
{
    return {control};
}

// Allows a rule to use itself: From() goes into the formula first, and SetTo() closes the circle
// once the rule is complete.
class PattProxy
{
public:
    explicit PattProxy(IPatternProxy* proxy) : m_proxy(proxy) {}
    Patt From() const { return m_proxy->From(); }
    operator Patt() const { return From(); }
    Patt To() const { return m_proxy->To(); }
    void SetTo(Patt target) const { m_proxy->SetTo(target); }

private:
    IPatternProxy* m_proxy;
};
inline PattProxy Proxy()
{
    return PattProxy(Peg::Proxy());
}

// A null judger agrees, so the master then only runs the match-time captors inside it.
inline Patt MatchTimeMaster(Patt inner, JudgerRef judger = nullptr)
{
    return Peg::MatchTimeMaster(inner, std::move(judger));
}
inline Patt MatchTimeMaster(Patt inner, MatchTimeJudgerFunc judger)
{
    return Peg::MatchTimeMaster(inner, std::make_shared<SimpleMatchTimeJudger>(std::move(judger)));
}
inline Patt MatchTimeMaster(Patt inner, CaptorRef captor, JudgerRef judger)
{
    return Peg::MatchTimeMaster(inner, std::move(captor), std::move(judger));
}
inline Patt MatchTimeMaster(Patt inner, CaptorPreProcessFunc pre, CaptorPostProcessFunc post,
                            MatchTimeJudgerFunc judger)
{
    return Peg::MatchTimeMaster(inner, std::make_shared<SimpleCaptor>(std::move(pre), std::move(post)),
                                std::make_shared<SimpleMatchTimeJudger>(std::move(judger)));
}
inline Patt MatchTimeMaster(Patt inner, CaptorPreProcessFunc pre, MatchTimeJudgerFunc judger)
{
    // The empty braces stand for no `post`, which SimpleCaptor accepts.
    return MatchTimeMaster(inner, std::move(pre), {}, std::move(judger));
}

/// Joins lists for Peg::MultiSequence and Peg::MultiOrderedChoice.
struct ConcatHelper
{
    using Patterns = std::vector<Pattern*>;
    static Patterns Concat(Patterns first, const Patterns& second)
    {
        first.insert(first.end(), second.begin(), second.end());
        return first;
    }
    static Patterns Concat(Patterns first, Pattern* last) { return Concat(std::move(first), Patterns{last}); }
    static Patterns Concat(Pattern* first, const Patterns& rest) { return Concat(Patterns{first}, rest); }
};

}   // namespace richtext::CsPeg
