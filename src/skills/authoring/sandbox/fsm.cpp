/*
 * Passes events to the current state and then to the global one, and switches between states that
 * the machine owns, with Exit on the old before Enter on the new.
 */
#include "skills/authoring/sandbox/fsm.h"

#include "skills/authoring/sandbox/skill_player_entity.h"

namespace skills::sandbox {

void FsmEvent::Describe(ClassRecord<FsmEvent>& c)
{
    c.Constructor<FsmEventType>();
    c.Property("EventType", &FsmEvent::EventType);
}

// Checks the type after the change, because a machine without that state stays where it is, and
// the event could then be forwarded round and round.
void FsmState::Forward(const FsmEvent& event)
{
    m_player.ChangeState(event.EventType);
    if (m_player.GetCurSteteType() == event.EventType)
        m_player.OnFsmEvent(event);
}

void FsmSytem::AddState(std::unique_ptr<FsmState> state)
{
    std::unique_ptr<FsmState>& slot = m_fsmStates[state->GetFsmSteteType()];
    // Moves the pointer first, since the assignment below frees the old state.
    if (slot && slot.get() == m_curState)
        m_curState = state.get();
    slot = std::move(state);
}

void FsmSytem::SetCurState(FsmStateType type)
{
    if (const auto found = m_fsmStates.find(type); found != m_fsmStates.end())
        m_curState = found->second.get();
}

void FsmSytem::ChangeState(FsmStateType type)
{
    const auto found = m_fsmStates.find(type);
    if (found == m_fsmStates.end() || found->second.get() == m_curState)
        return;
    if (m_curState)
        m_curState->Exit();
    m_curState = found->second.get();
    m_curState->Enter();
}

void FsmSytem::Update()
{
    if (m_curState)
        m_curState->Update();
}

void FsmSytem::OnFsmEvent(const FsmEvent& event)
{
    if (m_curState)
        m_curState->OnEvent(event);
    if (m_globalState)
        m_globalState->OnEvent(event);
}

}   // namespace skills::sandbox
