#pragma once

#include <cstdint>
#include <functional>
#include <memory>
#include <mutex>
#include <vector>

namespace grid {

class Velmorant;

/// Handlers that get the grid and further arguments, in order of subscription. Raised on the main thread; any thread may
/// add and remove handlers, and that takes effect from the next raising on.
template <class Result, class... A>
class GridEvent
{
public:
    using Handler = std::function<Result(Velmorant&, A...)>;
    using Token = std::uint64_t;

    Token Add(Handler handler)
    {
        const std::lock_guard lock(m_mutex);
        auto entries = m_entries ? std::make_shared<Entries>(*m_entries) : std::make_shared<Entries>();
        entries->emplace_back(++m_lastToken, std::move(handler));
        m_entries = std::move(entries);
        return m_lastToken;
    }

    void Remove(Token token)
    {
        const std::lock_guard lock(m_mutex);
        if (!m_entries)
            return;
        auto entries = std::make_shared<Entries>(*m_entries);
        std::erase_if(*entries, [&](const auto& entry) { return entry.first == token; });
        m_entries = entries->empty() ? nullptr : std::move(entries);
    }

    bool IsEmpty() const { return !Current(); }

    /// The last handler's result counts.
    Result operator()(Velmorant& sender, A... arguments) const
    {
        const std::shared_ptr<const Entries> entries = Current();
        if (!entries)
            return Result();
        for (std::size_t i = 0; i + 1 < entries->size(); ++i)
            (*entries)[i].second(sender, arguments...);
        return entries->back().second(sender, arguments...);
    }

private:
    using Entries = std::vector<std::pair<Token, Handler>>;

    std::shared_ptr<const Entries> Current() const
    {
        const std::lock_guard lock(m_mutex);
        return m_entries;
    }

    mutable std::mutex m_mutex;
    std::shared_ptr<const Entries> m_entries;   // null: none
    Token m_lastToken = 0;
};

}   // namespace grid
