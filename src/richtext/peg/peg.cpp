/*
 * Implements the node kinds and the factories that check arguments before making them. A terminal
 * answers in one call with the end of its match or -1. A node with children is driven step by
 * step: StartMatchChildren names the first child, then MatchNextChild turns the last index and
 * result into the next index, or into -1 and the node's result. Progress travels in that index, so
 * these nodes keep no match state. Children are plain pointers, and apart from the shared Empty
 * node the grammar in scope owns what is made here.
 */
#include "richtext/peg/peg.h"

#include "richtext/peg/parameter_checker.h"

#include <string>

namespace richtext {

namespace {

using Checker = ParameterChecker;

class Pattern_TerminalBase : public Pattern
{
protected:
    Pattern_TerminalBase() : Pattern(PatternStyle::Normal, true) {}
    // Units from offset to the end; terminals test this before indexing the subject.
    static int Left(std::u16string_view subject, int offset) { return static_cast<int>(subject.size()) - offset; }
};

class Pattern_Empty final : public Pattern_TerminalBase
{
public:
    int MatchTerminal(std::u16string_view, int offset) const override { return offset; }
};

class Pattern_Plain final : public Pattern_TerminalBase
{
public:
    explicit Pattern_Plain(std::u16string_view plainString) : m_plainString(plainString) {}
    int MatchTerminal(std::u16string_view subject, int offset) const override
    {
        // Keeps the loop inside the subject: three units wanted at offset 3 of a five-unit subject
        // leave only 2, so the result is -1.
        if (Left(subject, offset) < static_cast<int>(m_plainString.size()))
            return -1;
        for (const char16_t unit : m_plainString) {
            if (subject[offset++] != unit)
                return -1;
        }
        return offset;
    }

private:
    std::u16string m_plainString;
};

class Pattern_Any final : public Pattern_TerminalBase
{
public:
    explicit Pattern_Any(int characterCount) : m_characterCount(characterCount) {}
    int MatchTerminal(std::u16string_view subject, int offset) const override
    {
        return Left(subject, offset) >= m_characterCount ? offset + m_characterCount : -1;
    }

private:
    int m_characterCount;
};

class Pattern_CharRange final : public Pattern_TerminalBase
{
public:
    Pattern_CharRange(char16_t min, char16_t max) : m_min(min), m_max(max) {}
    int MatchTerminal(std::u16string_view subject, int offset) const override
    {
        // Both bounds are inclusive. The length test comes first because it guards the reads; with
        // min above max nothing matches.
        return Left(subject, offset) > 0 && subject[offset] >= m_min && subject[offset] <= m_max ? offset + 1 : -1;
    }

private:
    char16_t m_min;
    char16_t m_max;
};

class Pattern_CharSet final : public Pattern_TerminalBase
{
public:
    explicit Pattern_CharSet(std::u16string_view charSet) : m_charSet(charSet) {}
    int MatchTerminal(std::u16string_view subject, int offset) const override
    {
        // Compares single UTF-16 units, so a surrogate pair in the set acts as two separate
        // members.
        return Left(subject, offset) > 0 && m_charSet.find(subject[offset]) != m_charSet.npos ? offset + 1 : -1;
    }

private:
    std::u16string m_charSet;
};

class Pattern_CustomTerminal final : public Pattern_TerminalBase
{
public:
    explicit Pattern_CustomTerminal(TerminalPatternMatchFunc isMatchFunc) : m_isMatchFunc(std::move(isMatchFunc)) {}
    int MatchTerminal(std::u16string_view subject, int offset) const override
    {
        const int end = m_isMatchFunc(subject, offset);
        // From offset 4, a returned 3 throws, 4 is an empty match, and -7 becomes -1, the failure
        // value MatchTerminal promises.
        if (end >= 0 && end < offset)
            throw PatternException("reading cursor must not move backward");
        return std::max(end, -1);
    }

private:
    TerminalPatternMatchFunc m_isMatchFunc;
};

class Pattern_NoneTerminalBase : public Pattern
{
public:
    // The first child isn't a tail by default: Branch, Not and the repetitions still have to
    // interpret its result.
    int StartMatchChildren(bool& isTailChild) const override
    {
        isTailChild = false;
        return 0;
    }

protected:
    explicit Pattern_NoneTerminalBase(PatternStyle style = PatternStyle::Normal, bool isUnbounded = false)
        : Pattern(style, false, isUnbounded)
    {}
    /// What MatchNextChild returns when the node is done.
    static int Done(bool& isMatch, bool result)
    {
        isMatch = result;
        return -1;
    }
};

/// Goes on to the next of its children while the last one's result is `GoesOnAfter`.
template <bool GoesOnAfter>
class Pattern_List final : public Pattern_NoneTerminalBase
{
public:
    explicit Pattern_List(std::vector<Pattern*> patterns)
        : m_subPatterns(std::move(patterns)), m_last(static_cast<int>(m_subPatterns.size()) - 1)
    {}
    int StartMatchChildren(bool& isTailChild) const override
    {
        isTailChild = m_last == 0;
        return 0;
    }
    const Pattern* GetChild(int index) const override { return m_subPatterns[index]; }
    int MatchNextChild(int previous, bool ok, bool& isMatch, bool& isTailChild) const override
    {
        // The deciding child's result is the answer in both variants. In a sequence of three, two
        // successes lead to indexes 1 and 2, and a failure ends it with false; in a choice,
        // failures lead on and the first success ends it.
        if (ok != GoesOnAfter || previous == m_last)
            return Done(isMatch, ok);
        isTailChild = previous + 1 == m_last;
        return previous + 1;
    }

private:
    std::vector<Pattern*> m_subPatterns;
    // Must be declared after m_subPatterns, since its initializer reads the size of the vector
    // already moved there.
    int m_last;
};
using Pattern_Sequence = Pattern_List<true>;
using Pattern_OrderedChoice = Pattern_List<false>;

class Pattern_Branch final : public Pattern_NoneTerminalBase
{
public:
    Pattern_Branch(Pattern* control, Pattern* then, Pattern* otherwise) : m_children{control, then, otherwise} {}
    const Pattern* GetChild(int index) const override { return m_children[index]; }
    int MatchNextChild(int previous, bool ok, bool& isMatch, bool&) const override
    {
        // Child 0 is the control, whose result picks child 1 or 2; that child's result is the
        // answer. isTailChild is true on entry and stays so, which suits either branch.
        return previous > 0 ? Done(isMatch, ok) : ok ? 1 : 2;
    }

private:
    Pattern* m_children[3];
};

/// A node around one other. The index of a repetition's child is the number of attempts that were made.
class Pattern_Around : public Pattern_NoneTerminalBase
{
public:
    explicit Pattern_Around(Pattern* inner, PatternStyle style = PatternStyle::Normal, bool isUnbounded = false)
        : Pattern_NoneTerminalBase(style, isUnbounded), m_innerPattern(inner)
    {}
    const Pattern* GetChild(int) const override { return m_innerPattern; }

protected:
    Pattern* m_innerPattern;
};

class Pattern_Repeat final : public Pattern_Around
{
public:
    Pattern_Repeat(Pattern* inner, int count) : Pattern_Around(inner), m_count(count) {}
    int MatchNextChild(int previous, bool ok, bool& isMatch, bool& isTailChild) const override
    {
        isTailChild = false;
        // After a success, previous + 1 is the number of matches so far. With a count of 3,
        // successes at 0 and 1 lead to index 2, and a success there ends with true. A count of 0
        // would never be reached, hence the shortcut in Peg::Repeat.
        return ok && previous + 1 != m_count ? previous + 1 : Done(isMatch, ok);
    }

private:
    int m_count;
};

class Pattern_RepeatAtLeast final : public Pattern_Around
{
public:
    Pattern_RepeatAtLeast(Pattern* inner, int leastCount)
        : Pattern_Around(inner, PatternStyle::Normal, true), m_leastCount(leastCount)
    {}
    int MatchNextChild(int previous, bool ok, bool& isMatch, bool& isTailChild) const override
    {
        isTailChild = false;
        // A failure at index n means that n matches came before it. With a least count of 2,
        // failing at index 2 gives true, at index 1 false. A success asks for another attempt.
        return ok ? previous + 1 : Done(isMatch, previous >= m_leastCount);
    }

private:
    int m_leastCount;
};

class Pattern_RepeatInRange final : public Pattern_Around
{
public:
    Pattern_RepeatInRange(Pattern* inner, int minCount, int maxCount)
        : Pattern_Around(inner), m_minCount(minCount), m_maxCount(maxCount)
    {}
    int MatchNextChild(int previous, bool ok, bool& isMatch, bool& isTailChild) const override
    {
        isTailChild = false;
        // Makes one attempt beyond the maximum, and a match there fails the whole node instead of
        // stopping at the maximum. For 1 to 2, a failure at index 0 gives false, at 1 or 2 true; a
        // success at 2 gives false.
        return ok && previous < m_maxCount ? previous + 1 : Done(isMatch, !ok && previous >= m_minCount);
    }

private:
    int m_minCount;
    int m_maxCount;
};

/// Its result is its child's. By its style it is also the and-predicate, the master and the match-time capture.
class Pattern_Identity : public Pattern_Around
{
public:
    using Pattern_Around::Pattern_Around;
    int StartMatchChildren(bool& isTailChild) const override
    {
        isTailChild = true;
        return 0;
    }
    int MatchNextChild(int, bool ok, bool& isMatch, bool&) const override { return Done(isMatch, ok); }
};

// Derives from Pattern_Around, not Pattern_Identity, because a child whose result gets inverted
// can't be a tail.
class Pattern_Not final : public Pattern_Around
{
public:
    explicit Pattern_Not(Pattern* inner) : Pattern_Around(inner, PatternStyle::Rewind) {}
    int MatchNextChild(int, bool ok, bool& isMatch, bool&) const override { return Done(isMatch, !ok); }
};

class Pattern_Proxy final : public Pattern_Identity, public IPatternProxy
{
public:
    Pattern_Proxy() : Pattern_Identity(nullptr) {}
    int StartMatchChildren(bool& isTailChild) const override
    {
        // Checked at match time, because a circular grammar has to refer to the proxy before its
        // target exists.
        if (!m_innerPattern)
            throw PatternException("can not use before set value");
        return Pattern_Identity::StartMatchChildren(isTailChild);
    }
    Pattern* From() override { return this; }
    Pattern* To() const override { return m_innerPattern; }
    void SetTo(Pattern* target) override { m_innerPattern = target; }
};

// Overrides none of the matching methods, so asking it for a terminal match or a child throws.
class Pattern_Dynamic final : public Pattern
{
public:
    Pattern_Dynamic() : Pattern(PatternStyle::Dynamic, false) {}
};

// Returns the concrete type so that Proxy can convert it to IPatternProxy. The plain pointer is
// taken before ownership moves to Adopt, which throws outside a scope.
template <class T, class... A>
T* MakePattern(A&&... arguments)
{
    auto node = std::make_unique<T>(std::forward<A>(arguments)...);
    T* made = node.get();
    Grammar::Adopt(std::move(node));
    return made;
}

// inner is the first parameter of each factory that calls this, so the reported position fits
// them; captor may be null.
Pattern* MakeIdentity(Pattern* inner, PatternStyle style, CaptorRef captor)
{
    Checker::CheckNotNull(inner, 1);
    Pattern* node = MakePattern<Pattern_Identity>(inner, style);
    node->SetCaptor(std::move(captor));
    return node;
}

template <class List>
Pattern* MakePair(Pattern* first, Pattern* second)
{
    Checker::CheckNotNull(first, 1);
    Checker::CheckNotNull(second, 2);
    // Braces make a vector of two elements; parentheses would take the pointers as an iterator
    // range.
    return MakePattern<List>(std::vector{first, second});
}

template <class List>
Pattern* MakeList(std::vector<Pattern*> patterns)
{
    Checker::CheckArrayNotNull(patterns, 1);
    Checker::CheckArrayNotEmpty(patterns, 1);
    return MakePattern<List>(std::move(patterns));
}

}   // namespace

// One node shared by all callers and owned by no grammar, so it needs no scope. Wrap it with
// Identity to attach a captor for one place.
Pattern* Peg::Empty()
{
    static Pattern_Empty instance;
    return &instance;
}

Pattern* Peg::Plain(std::u16string_view plainString)
{
    // A default view has null data and throws; an empty literal has an address and passes.
    Checker::CheckNotNull(plainString.data(), 1);
    return MakePattern<Pattern_Plain>(plainString);
}

Pattern* Peg::Any(int characterCount)
{
    Checker::CheckNotLessThanZero(characterCount, 1);
    return MakePattern<Pattern_Any>(characterCount);
}

Pattern* Peg::CharRange(char16_t min, char16_t max)
{
    return MakePattern<Pattern_CharRange>(min, max);
}

Pattern* Peg::CharSet(std::u16string_view charSet)
{
    Checker::CheckNotNull(charSet.data(), 1);
    return MakePattern<Pattern_CharSet>(charSet);
}

Pattern* Peg::CustomTerminal(TerminalPatternMatchFunc isMatchFunc)
{
    Checker::CheckNotNull(isMatchFunc, 1);
    return MakePattern<Pattern_CustomTerminal>(std::move(isMatchFunc));
}

Pattern* Peg::Identity(Pattern* inner, CaptorRef captor)
{
    return MakeIdentity(inner, PatternStyle::Normal, std::move(captor));
}

Pattern* Peg::Repeat(Pattern* inner, int count)
{
    // Precedes the checks, so a count of 0 accepts even a null inner; a negative count goes on and
    // throws.
    if (count == 0)
        return Empty();
    Checker::CheckNotNull(inner, 1);
    Checker::CheckGreaterThanZero(count, 2);
    return MakePattern<Pattern_Repeat>(inner, count);
}

Pattern* Peg::RepeatAtLeast(Pattern* inner, int leastCount)
{
    Checker::CheckNotNull(inner, 1);
    Checker::CheckNotLessThanZero(leastCount, 2);
    return MakePattern<Pattern_RepeatAtLeast>(inner, leastCount);
}

Pattern* Peg::RepeatInRange(Pattern* inner, int minCount, int maxCount)
{
    Checker::CheckNotNull(inner, 1);
    Checker::CheckNotLessThanZero(minCount, 2);
    // As minCount is at least 0 here, this also rules out a negative maxCount. Equal bounds are
    // allowed.
    Checker::CheckNotLessThan(maxCount, 3, minCount, 2);
    return MakePattern<Pattern_RepeatInRange>(inner, minCount, maxCount);
}

Pattern* Peg::Sequence(Pattern* first, Pattern* second)
{
    return MakePair<Pattern_Sequence>(first, second);
}

Pattern* Peg::MultiSequence(std::vector<Pattern*> patterns)
{
    return MakeList<Pattern_Sequence>(std::move(patterns));
}

Pattern* Peg::OrderedChoice(Pattern* first, Pattern* second)
{
    return MakePair<Pattern_OrderedChoice>(first, second);
}

Pattern* Peg::MultiOrderedChoice(std::vector<Pattern*> patterns)
{
    return MakeList<Pattern_OrderedChoice>(std::move(patterns));
}

Pattern* Peg::Predict(Pattern* inner)
{
    // The Rewind style alone makes the identity a predicate; its result stays the child's.
    return MakeIdentity(inner, PatternStyle::Rewind, nullptr);
}

Pattern* Peg::Not(Pattern* inner)
{
    Checker::CheckNotNull(inner, 1);
    return MakePattern<Pattern_Not>(inner);
}

Pattern* Peg::Branch(Pattern* control, Pattern* then, Pattern* otherwise)
{
    Checker::CheckNotNull(control, 1);
    Checker::CheckNotNull(then, 2);
    Checker::CheckNotNull(otherwise, 3);
    return MakePattern<Pattern_Branch>(control, then, otherwise);
}

IPatternProxy* Peg::Proxy()
{
    // The interface's protected destructor keeps callers from deleting a node that the grammar
    // owns.
    return MakePattern<Pattern_Proxy>();
}

Pattern* Peg::MatchTimeMaster(Pattern* inner, JudgerRef judger)
{
    return MatchTimeMaster(inner, nullptr, std::move(judger));
}

Pattern* Peg::MatchTimeMaster(Pattern* inner, CaptorRef captor, JudgerRef judger)
{
    Pattern* node = MakeIdentity(inner, PatternStyle::MatchTimeMaster, std::move(captor));
    node->SetMatchTimeJudger(std::move(judger));
    return node;
}

Pattern* Peg::MatchTime(Pattern* inner, CaptorRef captor)
{
    return MakeIdentity(inner, PatternStyle::MatchTime, std::move(captor));
}

// Makes a new placeholder each time, so that each can be bound separately through
// SetMatchTimeDynamicPattern.
Pattern* Peg::Dynamic()
{
    return MakePattern<Pattern_Dynamic>();
}

}   // namespace richtext
