#pragma once

#include "engine/core/scene/component.h"

#include <array>
#include <map>
#include <vector>

namespace engine {

/// Visits every element of a list that `visit` may change. It begins again when an element has left its place: `visit`
/// must pass over what is done.
template <class T, class F>
void VisitChanging(const std::vector<T*>& list, F visit)
{
    for (std::size_t i = 0; i < list.size();) {
        T* element = list[i];
        visit(*element);
        i = i < list.size() && list[i] == element ? i + 1 : 0;
    }
}

/// The running components, by frame step and order number. Private to the core.
///
/// A component that leaves in the middle of a pass leaves a hole, closed when the pass is over; one that comes in is
/// passed over until the next. Nothing runs before its Start.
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
        std::uint64_t since;   // the pass in which it came in, 0 between passes, notStarted until its Start
    };
    struct List
    {
        std::vector<Entry> entries;
        bool hasHoles = false;
    };

    static constexpr std::uint64_t notStarted = ~std::uint64_t(0);

    static int StepsOf(const Component& component);
    List& ListOf(const Component& component, std::size_t step);
    static void Close(List& list, std::size_t step);

    std::array<std::map<int, List>, StepCount> m_lists;
    std::vector<Handle<Component>> m_starts;
    std::uint64_t m_pass = 0;
    bool m_running = false;
};

}   // namespace engine
