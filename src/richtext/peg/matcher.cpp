/*
 * Matches a pattern against a text in one loop and replays the captures later. Pattern::Match
 * leads to a MatchState: Descend opens nodes down to a terminal, the loop in Match hands each
 * result to the node above, and FinishPattern closes a node and undoes it on failure. Ordinary
 * captures are only recorded, and MatchResult::ProcessCapture calls their captors afterwards.
 * Match-time captures are processed as soon as their master has matched, so a judger can still
 * refuse it and a captor can set what a dynamic pattern stands for. Storage passes between matches
 * of one thread through spareMatchMemory.
 */
#include "richtext/peg/parameter_checker.h"
#include "richtext/peg/peg.h"

#include <algorithm>
#include <cstdint>
#include <unordered_map>

// The matcher keeps its own stack of frames, one for each node that is being matched, and asks the top node which child
// comes next. A frame knows what to restore when it fails: the position, and the lengths of the two lists of capture
// records. Terminals need no frame.
//
// A tail child takes its parent's place and inherits what to restore, so a loop through a proxy in tail position runs
// at a constant depth. A frame stays when it has work left: a capture to close, a position to rewind, match-time
// records to process, or a failure to remember.
namespace richtext {

/// Hands capture records to their captors.
class CaptorState : public ICaptorState
{
public:
    // Keeps a view and a reference, so the text and the parameter must outlive the state.
    CaptorState(std::u16string_view subject, const std::any& processParam)
        : m_subject(subject), m_processParam(processParam)
    {}
    virtual ~CaptorState() = default;

    // Records have to come in nested pairs. For A around B the stack grows from the empty
    // environment to A's and then B's; B's PostProcess gets its own as the argument and sees A's
    // through Environment().
    void ProcessCaptor(std::span<const CaptureItem> records)
    {
        m_environments.resize(1);
        for (const CaptureItem& record : records) {
            m_record = record;
            if (record.type == CaptorType::PreProcess) {
                m_environments.push_back(record.captor->PreProcess(*this));
            } else {
                // Moved out and popped first, so that Environment() already is the enclosing one
                // while PostProcess runs.
                const std::any childEnvironment = std::move(m_environments.back());
                m_environments.pop_back();
                record.captor->PostProcess(*this, childEnvironment);
            }
        }
    }

    // Records are processed only after their capture has closed, so PreProcess too sees the whole
    // range.
    Substring Capture() const final { return {m_subject, m_record.beginPos, m_record.endPos - m_record.beginPos}; }
    const std::any& Environment() const final
    {
        static const std::any none;
        return m_environments.empty() ? none : m_environments.back();
    }
    const std::any& ProcessParam() const final { return m_processParam; }
    void SetMatchTimeDynamicPattern(const Pattern*, const Pattern*) override { RefuseAfterMatch(); }
    int StackDepth() const override { RefuseAfterMatch(); }

protected:
    std::u16string_view m_subject;

private:
    [[noreturn]] static void RefuseAfterMatch()
    {
        throw PatternException("only match time captor can call this method");
    }

    const std::any& m_processParam;
    CaptureItem m_record;
    std::vector<std::any> m_environments;   // an empty one, then those of the open captures
};

// The rewind fields belong to the place on the stack and stay when a tail child takes it over; the
// others are set anew for each pattern.
struct PatternStackItem
{
    const Pattern* pattern;
    int currentChild;
    int preCaptorIndex;   // of its opening record, or -1; a master's is where its match-time records begin
    int startPosition;    // an unbounded repetition's: of its latest attempt
    int rewindPosition;
    int rewindCaptorIndex;
    int rewindMatchTimeCaptorIndex;

    bool HasCapture() const { return preCaptorIndex >= 0; }
    bool CanRemovedAsTail() const { return !HasCapture() && !pattern->IsRewind() && !pattern->RemembersFailures(); }
};

/// One bit for each marked node and position.
class FailureMemory
{
public:
    void Reset(std::size_t subjectLength)
    {
        // The extra word gives the position at the text's end a bit as well: 64 units need two
        // words, since position 64 is bit 0 of the second.
        m_wordsPerNode = subjectLength / 64 + 1;
        m_nodes.clear();
        m_bits.clear();
    }
    bool Has(const Pattern* node, int position) { return Word(node, position) >> position % 64 & 1; }
    void Add(const Pattern* node, int position) { Word(node, position) |= std::uint64_t(1) << position % 64; }

private:
    // A node gets its row of words at its first use. With 100 units a row has 2 words, so position
    // 70 of the third node is in word 2 * 2 + 1 = 5. The reference holds only until the next call,
    // which may grow m_bits.
    std::uint64_t& Word(const Pattern* node, int position)
    {
        std::size_t index = 0;
        while (index < m_nodes.size() && m_nodes[index] != node)
            ++index;
        if (index == m_nodes.size()) {
            m_nodes.push_back(node);
            m_bits.resize(m_bits.size() + m_wordsPerNode);
        }
        return m_bits[index * m_wordsPerNode + static_cast<std::size_t>(position) / 64];
    }

    std::size_t m_wordsPerNode = 0;
    std::vector<const Pattern*> m_nodes;
    std::vector<std::uint64_t> m_bits;
};

/// Kept from match to match. A match takes it away while it runs, so one that a captor starts gets its own.
struct MatchMemory
{
    std::vector<PatternStackItem> patternStack;
    std::vector<CaptureItem> captureList;
    FailureMemory failures;
};
static thread_local MatchMemory spareMatchMemory;

/// One call of Match.
class MatchState final : CaptorState, MatchMemory
{
public:
    MatchState(std::u16string_view subject, const std::any& matchTimeProcessParam)
        : CaptorState(subject, matchTimeProcessParam), MatchMemory(std::move(spareMatchMemory))
    {
        patternStack.clear();
        captureList.clear();
        failures.Reset(subject.size());
    }
    // Also runs when a captor or a check throws. With nested matches the inner one gives its
    // memory back first, and the outer one then replaces it.
    ~MatchState() override { spareMatchMemory = std::move(static_cast<MatchMemory&>(*this)); }

    std::optional<MatchResult> Match(const Pattern& root);

private:
    void SetMatchTimeDynamicPattern(const Pattern* dynamicPattern, const Pattern* realPattern) override;
    int StackDepth() const override { return static_cast<int>(patternStack.size()); }

    /// Starts the pattern, its first child, and so on down to one whose result is known at once. Returns that result.
    bool Descend(const Pattern* pattern, bool isTail);
    bool MatchTerminal(const Pattern& pattern);
    const Pattern* RealPatternOf(const Pattern* placeholder) const;
    void PushNewPattern(const Pattern& pattern, bool isTail);
    /// Returns the frame's preCaptorIndex.
    int AddPreCaptor(const Pattern& pattern);
    void AddPostCaptor(const PatternStackItem& frame);
    /// Returns whether the master's judger agrees.
    bool ProcessMatchTime(const PatternStackItem& master);
    void FinishPattern(bool ok);
    void RefuseInsideMarkedNode() const;

    bool IsRewindingNow() const { return m_rewindLevel > 0; }
    // Only the innermost counts here: a master inside a predicate still needs its match-time
    // captures for its verdict, while ordinary captures are dropped inside any open predicate.
    bool IsMatchTimeRewindingNow() const
    {
        return !m_captorStatusStack.empty() && m_captorStatusStack.back() == PatternStyle::Rewind;
    }
    int GetCurrentCaptorIndex() const { return static_cast<int>(captureList.size()); }
    int GetCurrentMatchTimeCaptorIndex() const { return static_cast<int>(m_matchTimeCaptureList.size()); }

    int m_currentPosition = 0;
    int m_rewindLevel = 0;                           // open predicates
    int m_markedLevel = 0;                           // open nodes that remember failures
    std::vector<PatternStyle> m_captorStatusStack;   // open predicates and masters
    std::vector<CaptureItem> m_matchTimeCaptureList;
    // FinishPattern does not restore this: what a captor has set holds until it is set again, even
    // when the alternative around it fails later.
    std::unordered_map<const Pattern*, const Pattern*> m_dynamicPatternMap;
    std::shared_ptr<Grammar> m_matchTimeNodes;
};

std::optional<MatchResult> MatchState::Match(const Pattern& root)
{
    bool ok = Descend(&root, false);
    while (!patternStack.empty()) {
        PatternStackItem& frame = patternStack.back();
        const Pattern& pattern = *frame.pattern;
        bool isMatch = true, isTail = true;
        const int child = pattern.MatchNextChild(frame.currentChild, ok, isMatch, isTail);
        if (child >= 0) {
            if (pattern.IsUnbounded()) {
                // A body that matched nothing at position 3 would be tried there for ever.
                if (frame.startPosition == m_currentPosition)
                    throw PatternException("the body of an unbounded repetition must not match the empty text");
                frame.startPosition = m_currentPosition;
            }
            // Stored before Descend, which may grow the stack and leave `frame` dangling.
            frame.currentChild = child;
            ok = Descend(pattern.GetChild(child), isTail);
            continue;
        }
        if (isMatch && frame.HasCapture()) {
            // The closing record has to be there before ProcessMatchTime, which replays it with
            // the rest. A refusal is then handled like any other failure.
            AddPostCaptor(frame);
            isMatch = !pattern.IsMatchTimeMaster() || ProcessMatchTime(frame);
        }
        FinishPattern(isMatch);
        ok = isMatch;
    }
    if (!m_captorStatusStack.empty())
        throw PatternImplementException("capture status stack error");
    if (!ok)
        return std::nullopt;
    MatchResult result;
    result.m_subject = m_subject;
    result.m_captorList = captureList;
    // Recorded captors can belong to patterns made during the match, so the grammar that holds
    // these goes along.
    result.m_matchTimeNodes = std::move(m_matchTimeNodes);
    result.m_endPosition = m_currentPosition;
    return result;
}

inline bool MatchState::Descend(const Pattern* pattern, bool isTail)
{
    for (;;) {
        if (pattern->IsDynamic())
            pattern = RealPatternOf(pattern);
        if (pattern->IsTerminal())
            return MatchTerminal(*pattern);
        if (pattern->RemembersFailures()) {
            if (failures.Has(pattern, m_currentPosition))
                return false;
            // FinishPattern takes this back; the counts agree because such a frame is never given
            // to a tail child.
            ++m_markedLevel;
        }
        PushNewPattern(*pattern, isTail);
        const int child = pattern->StartMatchChildren(isTail);
        patternStack.back().currentChild = child;
        pattern = pattern->GetChild(child);
    }
}

inline bool MatchState::MatchTerminal(const Pattern& pattern)
{
    if (!pattern.IsNormal())
        throw PatternImplementException("terminal pattern must be Normal style");
    const int end = pattern.MatchTerminal(m_subject, m_currentPosition);
    if (end < 0)
        return false;
    if (pattern.Captor() && !IsRewindingNow()) {
        captureList.push_back({pattern.Captor(), CaptorType::PreProcess, m_currentPosition, end});
        captureList.push_back({pattern.Captor(), CaptorType::PostProcess, m_currentPosition, end});
    }
    m_currentPosition = end;
    return true;
}

const Pattern* MatchState::RealPatternOf(const Pattern* placeholder) const
{
    // Failures are remembered by node and position alone, so they would be wrong once the
    // placeholder stands for something else.
    RefuseInsideMarkedNode();
    const auto found = m_dynamicPatternMap.find(placeholder);
    if (found == m_dynamicPatternMap.end())
        throw PatternException("fail to get real value of dynamic pattern");
    if (found->second->IsDynamic())
        throw PatternImplementException("should not get dynamic pattern here");
    return found->second;
}

inline void MatchState::PushNewPattern(const Pattern& pattern, bool isTail)
{
    // In `a & b`, with `a` matching 0 to 2, `b` as a tail takes over the frame: it starts at 2,
    // but its failure goes back to 0, as that of the whole sequence would.
    if (!isTail || !patternStack.back().CanRemovedAsTail()) {
        PatternStackItem& added = patternStack.emplace_back();
        added.rewindPosition = m_currentPosition;
        added.rewindCaptorIndex = GetCurrentCaptorIndex();
        added.rewindMatchTimeCaptorIndex = GetCurrentMatchTimeCaptorIndex();
    }
    PatternStackItem& frame = patternStack.back();
    frame.pattern = &pattern;
    frame.startPosition = m_currentPosition;
    frame.preCaptorIndex = pattern.IsNormal() && !pattern.Captor() ? -1 : AddPreCaptor(pattern);
}

int MatchState::AddPreCaptor(const Pattern& pattern)
{
    // Pushed before the test below, so a master inside a predicate finds itself innermost and its
    // own captor is recorded.
    if (pattern.IsRewind() || pattern.IsMatchTimeMaster())
        m_captorStatusStack.push_back(pattern.Style());
    if (pattern.IsRewind()) {
        ++m_rewindLevel;
        return -1;
    }
    std::vector<CaptureItem>& list = pattern.IsNormal() ? captureList : m_matchTimeCaptureList;
    const int index = static_cast<int>(list.size());
    // A master needs an index even without a captor: it makes HasCapture true, without which Match
    // would not process it.
    if (!pattern.Captor() || (pattern.IsNormal() ? IsRewindingNow() : IsMatchTimeRewindingNow()))
        return pattern.IsMatchTimeMaster() ? index : -1;
    list.push_back({pattern.Captor(), CaptorType::PreProcess, m_currentPosition, 0});
    return index;
}

inline void MatchState::AddPostCaptor(const PatternStackItem& frame)
{
    if (!frame.pattern->Captor())
        return;
    std::vector<CaptureItem>& list = frame.pattern->IsNormal() ? captureList : m_matchTimeCaptureList;
    CaptureItem& opening = list[frame.preCaptorIndex];
    opening.endPos = m_currentPosition;
    // May reallocate the list, so `opening` must not be used after this.
    list.push_back({opening.captor, CaptorType::PostProcess, opening.beginPos, m_currentPosition});
}

bool MatchState::ProcessMatchTime(const PatternStackItem& master)
{
    if (!m_matchTimeNodes)
        m_matchTimeNodes = std::make_shared<Grammar>();
    const Grammar::Scope scope(*m_matchTimeNodes);
    // Masters inside this one have already processed and removed their records, so what follows
    // the index is its own. If it opened at 2 and the list now has 6, records 2 to 5 are processed
    // and 2 remain.
    ProcessCaptor(std::span(m_matchTimeCaptureList).subspan(master.preCaptorIndex));
    m_matchTimeCaptureList.resize(master.preCaptorIndex);
    IMatchTimeJudger* judger = master.pattern->MatchTimeJudger();
    // Returns before the check below, so a master without a judger may stand inside a marked node.
    if (!judger)
        return true;
    RefuseInsideMarkedNode();
    return judger->IsMatch(*this);
}

inline void MatchState::FinishPattern(bool ok)
{
    const PatternStackItem& frame = patternStack.back();
    const Pattern& pattern = *frame.pattern;
    if (pattern.RemembersFailures()) {
        --m_markedLevel;
        // A repetition no longer knows where it began.
        if (!ok && !pattern.IsUnbounded())
            failures.Add(&pattern, frame.startPosition);
    }
    if (!ok) {
        m_currentPosition = frame.rewindPosition;
        // What the children recorded before the failure goes too, or ProcessCapture would call
        // captors for text that is not part of the match.
        captureList.erase(captureList.begin() + frame.rewindCaptorIndex, captureList.end());
        m_matchTimeCaptureList.erase(m_matchTimeCaptureList.begin() + frame.rewindMatchTimeCaptorIndex,
                                     m_matchTimeCaptureList.end());
    }
    if (pattern.IsRewind() || pattern.IsMatchTimeMaster())
        m_captorStatusStack.pop_back();
    if (pattern.IsRewind()) {
        --m_rewindLevel;
        // One that fails as a tail must go back as far as the frame that it has replaced.
        if (ok)
            m_currentPosition = frame.startPosition;
    }
    patternStack.pop_back();
}

void MatchState::RefuseInsideMarkedNode() const
{
    if (m_markedLevel > 0)
        throw PatternException("a pattern that remembers failures must not depend on a judger or a dynamic pattern");
}

void MatchState::SetMatchTimeDynamicPattern(const Pattern* dynamicPattern, const Pattern* realPattern)
{
    ParameterChecker::CheckNotNull(dynamicPattern, 1);
    ParameterChecker::Check(dynamicPattern->IsDynamic(), 1, "(must be dynamic pattern)");
    ParameterChecker::CheckNotNull(realPattern, 2);
    ParameterChecker::Check(!realPattern->IsDynamic(), 2, "(must not be dynamic pattern)");
    m_dynamicPatternMap[dynamicPattern] = realPattern;
}

std::optional<MatchResult> Peg::Match(const Pattern& root, std::u16string_view subject,
                                      const std::any& matchTimeProcessParam)
{
    return MatchState(subject, matchTimeProcessParam).Match(root);
}

std::optional<MatchResult> Pattern::Match(std::u16string_view subject, const std::any& matchTimeProcessParam) const
{
    // A view without data is refused, while an empty text with data is matched.
    ParameterChecker::CheckNotNull(subject.data(), 1);
    return Peg::Match(*this, subject, matchTimeProcessParam);
}

void MatchResult::ProcessCapture(const std::any& processParam) const
{
    // Each call starts with new environments and leaves the records alone, so a result can be
    // processed again with another parameter.
    CaptorState(m_subject, processParam).ProcessCaptor(m_captorList);
}

}   // namespace richtext
