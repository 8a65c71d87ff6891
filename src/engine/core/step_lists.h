#pragma once

#include "engine/core/component.h"

#include <array>
#include <map>
#include <vector>

namespace engine {

/// The running components, by frame step and order number. Private to the core.
///
/// A component that leaves in the middle of a pass leaves a hole, closed when the pass is over; one that comes in is
/// passed over until the next.
class StepLists
{
public:
    static StepLists& Instance();

    void Add(Component& component);
    void Remove(Component& component);
    void Run(Step step, float dt);
    /// The Start steps that are due: of all new components, or of those with a Late step.
    void RunStarts(bool onlyWithLate);

private:
    struct Entry
    {
        Component* component;
        std::uint64_t since;   // the pass in which it came in, 0 between passes
    };
    struct List
    {
        std::vector<Entry> entries;
        bool hasHoles = false;
    };

    static int StepsOf(const Component& component);
    static void Close(List& list, std::size_t step);

    std::array<std::map<int, List>, StepCount> m_lists;
    std::vector<Handle<Component>> m_starts;
    std::uint64_t m_pass = 0;
    bool m_running = false;
};

}   // namespace engine
