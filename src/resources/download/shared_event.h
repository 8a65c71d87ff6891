#pragma once

#include <cstdint>
#include <functional>
#include <map>
#include <memory>
#include <mutex>

namespace resources {

/// Handlers that any thread may add, remove and call; engine::EventList is for one thread. They run without a lock, in
/// order of subscription, so a handler may still be called once after another thread has removed it.
template <class... A>
class SharedEvent
{
public:
    using Token = std::uint64_t;

    Token Add(std::function<void(A...)> handler)
    {
        const std::lock_guard lock(m_mutex);
        Change().emplace(++m_lastToken, std::move(handler));
        return m_lastToken;
    }
    void Remove(Token token)
    {
        const std::lock_guard lock(m_mutex);
        Change().erase(token);
    }

    void operator()(A... arguments) const
    {
        std::unique_lock lock(m_mutex);
        const std::shared_ptr<const Handlers> handlers = m_handlers;
        lock.unlock();
        for (const auto& [token, handler] : *handlers)
            handler(arguments...);
    }

private:
    using Handlers = std::map<Token, std::function<void(A...)>>;

    Handlers& Change() { return *(m_handlers = std::make_shared<Handlers>(*m_handlers)); }

    mutable std::mutex m_mutex;
    std::shared_ptr<Handlers> m_handlers = std::make_shared<Handlers>();
    Token m_lastToken = 0;
};

}   // namespace resources
