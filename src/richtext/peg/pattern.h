#pragma once

#include "richtext/peg/substring.h"

#include <any>
#include <functional>
#include <memory>
#include <vector>

// Parsing expression grammars over UTF-16 text; all positions count units. A grammar is a graph of Pattern nodes, made
// with Peg (peg.h) or the operators of CsPeg (builder.h). Choice takes the first alternative that matches, repetitions
// never give back, and a match begins at position 0 but needn't reach the end.
namespace richtext {

class Pattern;

/// What a captor or a judger is told.
class ICaptorState
{
public:
    virtual Substring Capture() const = 0;
    /// What the enclosing capture's PreProcess returned; empty at the outermost level.
    virtual const std::any& Environment() const = 0;
    /// What was given to ProcessCapture, or at match time to Match.
    virtual const std::any& ProcessParam() const = 0;

    // At match time only.

    /// Holds for the rest of the match; backtracking doesn't undo it. Nodes may be made for it: the match owns them.
    virtual void SetMatchTimeDynamicPattern(const Pattern* dynamicPattern, const Pattern* realPattern) = 0;
    virtual int StackDepth() const = 0;

protected:
    ~ICaptorState() = default;
};

/// Called for what its node has matched, in the order of the text. Shared by all matches: its state belongs into the
/// environments.
class ICaptor
{
public:
    virtual ~ICaptor() = default;
    /// Returns the environment of the captures inside this one.
    virtual std::any PreProcess(ICaptorState& state) = 0;
    virtual void PostProcess(ICaptorState& /*state*/, const std::any& /*childEnvironment*/) {}
};
using CaptorRef = std::shared_ptr<ICaptor>;

/// May reject what a match-time master has matched.
class IMatchTimeJudger
{
public:
    virtual ~IMatchTimeJudger() = default;
    virtual bool IsMatch(ICaptorState& state) = 0;
};
using JudgerRef = std::shared_ptr<IMatchTimeJudger>;

enum class CaptorType
{
    Invalid,
    PreProcess,
    PostProcess
};

/// The opening or closing record of a capture; both carry the whole slice.
struct CaptureItem
{
    ICaptor* captor = nullptr;
    CaptorType type = CaptorType::Invalid;
    int beginPos = 0;
    int endPos = 0;
};

class Grammar;

/// A successful match. The subject and the grammar must outlive it.
class MatchResult
{
public:
    int EndPosition() const { return m_endPosition; }
    /// Calls the captors; may be repeated.
    void ProcessCapture(const std::any& processParam = {}) const;
    std::string ToString() const { return "MatchResult {EndPosition = " + std::to_string(m_endPosition) + "}"; }

private:
    friend class MatchState;

    std::u16string_view m_subject;
    std::vector<CaptureItem> m_captorList;
    std::shared_ptr<Grammar> m_matchTimeNodes;
    int m_endPosition = 0;
};

/// How the matcher treats a node.
enum class PatternStyle
{
    Normal,            // its captor is called after the match
    Rewind,            // a predicate: consumes and captures nothing
    MatchTimeMaster,   // calls the match-time captors inside it as soon as it has matched, then its judger
    MatchTime,         // its captor is called by the nearest master around it
    Dynamic            // stands for the pattern that a match-time captor has bound to it
};

/// Returns the end of its match from `offset` on; a negative number when there is none.
using TerminalPatternMatchFunc = std::function<int(std::u16string_view subject, int offset)>;

/// A node of a grammar. It holds no state of a match, so a captor may start another match of the same grammar.
class Pattern
{
public:
    Pattern(const Pattern&) = delete;
    virtual ~Pattern() = default;

    /// None when the subject doesn't match. A subject without a text (a default view) throws.
    std::optional<MatchResult> Match(std::u16string_view subject, const std::any& matchTimeProcessParam = {}) const;

    ICaptor* Captor() const { return m_captor.get(); }
    /// Throws for a dynamic placeholder.
    void SetCaptor(CaptorRef captor);
    IMatchTimeJudger* MatchTimeJudger() const { return m_matchTimeJudger.get(); }
    void SetMatchTimeJudger(JudgerRef judger) { m_matchTimeJudger = std::move(judger); }

    /// Makes each match try this node at most once at a position where it fails, which keeps alternatives that read the
    /// same text again from taking exponential time. A match that meets a judger or a placeholder inside it throws.
    void RememberFailures() { m_remembersFailures = true; }
    bool RemembersFailures() const { return m_remembersFailures; }

    PatternStyle Style() const { return m_style; }
    bool IsNormal() const { return m_style == PatternStyle::Normal; }
    bool IsRewind() const { return m_style == PatternStyle::Rewind; }
    bool IsMatchTimeMaster() const { return m_style == PatternStyle::MatchTimeMaster; }
    bool IsMatchTime() const { return m_style == PatternStyle::MatchTime; }
    bool IsDynamic() const { return m_style == PatternStyle::Dynamic; }
    bool IsTerminal() const { return m_isTerminal; }
    /// A repetition without an upper limit.
    bool IsUnbounded() const { return m_isUnbounded; }

    // What the matcher asks: the first of a terminal, the others of any other node. The wrong ones throw. A tail child
    // is one whose result will be the node's own.

    /// The end of its match, or -1.
    virtual int MatchTerminal(std::u16string_view subject, int offset) const;
    /// The index of the first child to match.
    virtual int StartMatchChildren(bool& isTailChild) const;
    virtual const Pattern* GetChild(int index) const;
    /// The index of the next child; or -1, with the node's result in `isMatch`. Both flags are true when it is called.
    virtual int MatchNextChild(int previousChild, bool previousMatchResult, bool& isMatch, bool& isTailChild) const;

protected:
    Pattern(PatternStyle style, bool isTerminal, bool isUnbounded = false)
        : m_style(style), m_isTerminal(isTerminal), m_isUnbounded(isUnbounded)
    {}

private:
    [[noreturn]] void RefuseCall() const;

    PatternStyle m_style;
    bool m_isTerminal;
    bool m_isUnbounded;
    bool m_remembersFailures = false;
    CaptorRef m_captor;
    JudgerRef m_matchTimeJudger;
};

/// How a grammar refers to itself: use From in the grammar, and set the target when that is complete.
class IPatternProxy
{
public:
    virtual Pattern* From() = 0;
    virtual Pattern* To() const = 0;
    virtual void SetTo(Pattern* target) = 0;

protected:
    ~IPatternProxy() = default;
};

/// Owns nodes, which may refer to each other in circles.
///
///     const Grammar digits([] { return R('0', '9') * 1; });
///     digits.Root().Match(u"123");
class Grammar
{
public:
    /// `build` returns the root. All nodes that it makes belong to this grammar.
    explicit Grammar(const std::function<Pattern*()>& build);
    Grammar() = default;
    Grammar(const Grammar&) = delete;

    const Pattern& Root() const { return *m_root; }

    /// While one lives, new nodes belong to its grammar.
    class Scope
    {
    public:
        explicit Scope(Grammar& grammar);
        Scope(const Scope&) = delete;
        ~Scope();

    private:
        Grammar* m_before;
    };
    /// Gives a node to the grammar of the innermost scope; throws when there is none.
    static void Adopt(std::unique_ptr<Pattern> node);

private:
    std::vector<std::unique_ptr<Pattern>> m_nodes;
    const Pattern* m_root = nullptr;
};

}   // namespace richtext
