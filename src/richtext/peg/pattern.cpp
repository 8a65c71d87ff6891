/*
 * Gives Pattern its refusing defaults and ties new nodes to the grammar being built. The Grammar
 * constructor opens a Scope and runs the build function; meanwhile Adopt moves each new node into
 * the grammar that the scope pointer names. The default matching methods throw, so a node
 * overrides just those that suit its kind.
 */
#include "richtext/peg/pattern.h"

#include "richtext/peg/parameter_checker.h"

#include <utility>

namespace richtext {

namespace {

// Per thread, so several threads can build grammars at once.
thread_local Grammar* grammarInScope = nullptr;

}   // namespace

void Pattern::SetCaptor(CaptorRef captor)
{
    if (captor && IsDynamic())
        throw PatternException("a dynamic pattern can not have a captor");
    m_captor = std::move(captor);
}

void Pattern::RefuseCall() const
{
    throw PatternImplementException(IsDynamic() ? "should not call this method on Dynamic style pattern"
                                                : "should not call this function");
}

int Pattern::MatchTerminal(std::u16string_view, int) const
{
    throw PatternImplementException("should not call this function");
}

int Pattern::StartMatchChildren(bool&) const
{
    RefuseCall();
}

const Pattern* Pattern::GetChild(int) const
{
    RefuseCall();
}

int Pattern::MatchNextChild(int, bool, bool&, bool&) const
{
    RefuseCall();
}

Grammar::Grammar(const std::function<Pattern*()>& build)
{
    // Must precede build, as Adopt throws without a scope. Its destructor restores the previous
    // one even when build throws.
    const Scope scope(*this);
    m_root = build();
    ParameterChecker::CheckNotNull(m_root, 1);
}

Grammar::Scope::Scope(Grammar& grammar) : m_before(std::exchange(grammarInScope, &grammar)) {}

Grammar::Scope::~Scope()
{
    grammarInScope = m_before;
}

void Grammar::Adopt(std::unique_ptr<Pattern> node)
{
    // On this throw the parameter still owns the node and frees it.
    if (!grammarInScope)
        throw PatternException("a pattern must be made while a grammar is built");
    grammarInScope->m_nodes.push_back(std::move(node));
}

}   // namespace richtext
