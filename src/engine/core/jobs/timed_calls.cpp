/*
 * Holds each waiting call in a map ordered by time, with a second map from host id to its place
 * there. Whatever adds or removes a call must change both.
 */
#include "engine/core/jobs/timed_calls.h"

#include <algorithm>
#include <cmath>

namespace engine {

void TimedCalls::Add(Call call, float time)
{
    // A not-a-number key would break the strict order that the map relies on.
    if (std::isnan(time))
        return;
    const std::uint32_t host = call.host.InstanceId();
    m_byHost.emplace(host, m_byTime.emplace(time, std::move(call)));
}

void TimedCalls::Cancel(const Component& host)
{
    const auto [first, last] = m_byHost.equal_range(host.InstanceId());
    for (auto entry = first; entry != last; ++entry)
        m_byTime.erase(entry->second);
    m_byHost.erase(first, last);
}

std::optional<TimedCalls::Call> TimedCalls::TakeDue(float now, std::int64_t frame)
{
    for (auto due = m_byTime.begin(); due != m_byTime.end() && due->first <= now; ++due) {
        if (due->second.frame >= frame)
            continue;
        const auto [first, last] = m_byHost.equal_range(due->second.host.InstanceId());
        // The index entry goes first, while `due` is still valid to compare with.
        m_byHost.erase(std::find_if(first, last, [&](const auto& entry) { return entry.second == due; }));
        Call call = std::move(due->second);
        m_byTime.erase(due);
        return call;
    }
    return std::nullopt;
}

}   // namespace engine
