/*
 * Keeps the current session and passes events to one callback. The mutex is released before the
 * callback runs, so that it may call Attach or GetSession itself.
 */
#include "net/sessions/net_client.h"

namespace net {

void NetClient::Attach(callback_t callback)
{
    std::lock_guard lock(m_mutex);
    // The old callback moves into the parameter, which outlives the lock: its destructor runs
    // without it.
    m_callback.swap(callback);
}

std::shared_ptr<Session> NetClient::GetSession()
{
    std::lock_guard lock(m_mutex);
    return m_session;
}

void NetClient::OnAddSession(Session& session)
{
    {
        std::lock_guard lock(m_mutex);
        m_session = session.shared_from_this();
    }
    Raise({}, &session, EVENT_ADDSESSION);
}

void NetClient::OnDelSession(Session& session)
{
    {
        std::lock_guard lock(m_mutex);
        if (m_session.get() == &session)   // an earlier one may end after the next has opened
            m_session = nullptr;
    }
    Raise({}, &session, EVENT_DELSESSION);
}

void NetClient::Raise(const std::any& data, Session* session, int event)
{
    std::unique_lock lock(m_mutex);
    // A copy, since Attach may replace the member during the call.
    const callback_t callback = m_callback;
    lock.unlock();
    if (callback)
        callback(data, session, event);
}

}   // namespace net
