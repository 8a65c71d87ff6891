#pragma once

#include "engine/core/scene/component.h"

#include <map>
#include <memory_resource>
#include <optional>
#include <unordered_map>

namespace engine {

/// The calls that wait for their time. Private to the core, see Jobs.
///
/// Every playing effect has one, and every component that ends cancels its own: so no operation looks at the calls of
/// others, and none allocates once as many calls have waited before.
class TimedCalls
{
public:
    struct Call
    {
        Handle<Component> host;
        std::string method;
        std::int64_t frame;   // in which it was added
    };

    /// `time`: game time in seconds; not-a-number never comes.
    void Add(Call call, float time);
    void Cancel(const Component& host);
    /// Removes and returns the earliest call that is due and was added before this frame; of equal times, the oldest.
    std::optional<Call> TakeDue(float now, std::int64_t frame);

private:
    using ByTime = std::pmr::multimap<float, Call>;

    std::pmr::unsynchronized_pool_resource m_memory;
    ByTime m_byTime{&m_memory};
    std::pmr::unordered_multimap<std::uint32_t, ByTime::iterator> m_byHost{&m_memory};   // by instance id
};

}   // namespace engine
