/*
 * Lets any thread act on a session through a pointer that may be out of date. The set knows which
 * sessions are open, and a shared_ptr taken from it keeps the session alive during the call. The
 * lock covers just the look-up, so the session is called without it.
 */
#include "net/sessions/manager.h"

#include "engine/core/log.h"
#include "net/sessions/session.h"

namespace net {

std::shared_ptr<Session> Manager::FindOpen(Session* session)
{
    std::lock_guard lock(ilock);
    // The pointer is followed only if it is in the set; null never is.
    return set.contains(session) ? session->shared_from_this() : nullptr;
}

bool Manager::Send(Session* session, const Protocol& protocol)
{
    const auto open = FindOpen(session);
    return open && open->Send(protocol);
}

bool Manager::Close(Session* session)
{
    const auto open = FindOpen(session);
    if (open)
        open->Close();
    return open != nullptr;
}

bool Manager::ChangeState(Session* session, const std::string& name)
{
    const auto open = FindOpen(session);
    if (open)
        open->ChangeState(name);
    return open != nullptr;
}

bool Manager::SetISecurity(Session* session, const std::string& type, std::string_view key)
{
    const auto open = FindOpen(session);
    if (open)
        open->SetISecurity(type, key);
    return open != nullptr;
}

bool Manager::SetOSecurity(Session* session, const std::string& type, std::string_view key)
{
    const auto open = FindOpen(session);
    if (open)
        open->SetOSecurity(type, key);
    return open != nullptr;
}

int Manager::PriorPolicy(int type)
{
    const auto stub = Protocol::GetStub(type);
    return stub ? stub->PriorPolicy() : 1;
}

bool Manager::InputPolicy(int type, int size)
{
    const auto stub = Protocol::GetStub(type);
    return !stub || stub->SizePolicy(size);
}

void Manager::AddSession(Session& session)
{
    {
        // Added before the event, so OnAddSession can already send. The block ends the lock first,
        // because Send takes it again.
        std::lock_guard lock(ilock);
        set.insert(&session);
    }
    RunLogged([&] { OnAddSession(session); });
}

void Manager::DelSession(Session& session)
{
    // The session is still found during this call, and is erased even if the handler throws.
    RunLogged([&] { OnDelSession(session); });
    std::lock_guard lock(ilock);
    set.erase(&session);
}

void Manager::AbortSession(Session& session)
{
    RunLogged([&] { OnAbortSession(session); });
}

}   // namespace net
