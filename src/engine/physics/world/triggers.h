#pragma once

#include "engine/core/scene/component.h"

#include <vector>

namespace engine {

/// Which colliders are inside which triggers, from one step to the next.
class Triggers
{
public:
    /// Finds the pairs that overlap now, and raises TriggerEvents for those that have left, then for the new ones.
    void Update();

private:
    /// Two colliders or two flat ones; the older comes first.
    struct Pair
    {
        Handle<Component> a;
        Handle<Component> b;

        std::uint64_t Key() const { return std::uint64_t{a.InstanceId()} << 32 | b.InstanceId(); }
    };

    void FindOverlaps();
    void FindFlatOverlaps();
    void Found(Component& a, Component& b);
    static void Raise(const Pair& pair, bool entered);

    std::vector<Pair> m_inside;   // in order of entering

    // Kept for their memory.
    std::vector<Pair> m_found;
    std::vector<Pair> m_left;
    std::vector<bool> m_isKnown;
};

}   // namespace engine
