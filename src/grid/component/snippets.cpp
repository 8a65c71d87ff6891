/*
 * Runs a snippet when it is pinged in Immediate mode, and pings the snippets of an object when a
 * late step finds it moved.
 */
#include "grid/component/snippets.h"

namespace grid {

void VMRSnippetBase::Describe(ClassRecord<VMRSnippetBase>& c)
{
    c.Field("execute", &VMRSnippetBase::execute);
    c.Method("RunIfImmediate", &VMRSnippetBase::RunIfImmediate);
}

void VMRSnippetBase::RunIfImmediate()
{
    if (execute == ExecutionMode::Immediate && IsEnabled())
        Execute();
}

void VMRDetectMovement::Configure()
{
    instructions = "Awakes other snippets when this gameobject moves.";
    hideOptions = true;
    // Taken at each enabling, so a move made while disabled wakes nothing.
    m_oldPosition = Object().Position();
}

void VMRDetectMovement::Late(float)
{
    execute = ExecutionMode::Immediate;
    if (Object().Position() != m_oldPosition) {
        m_oldPosition = Object().Position();
        PingSnippets();
    }
}

}   // namespace grid
