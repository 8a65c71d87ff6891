/*
 * Calls Fixed, Update and Late on the running components, by ascending order number, after their
 * Start. Add enters a component in the lists of those steps that its class overrides and, before
 * its Start, among the starts that are due. RunStarts opens an entry to the passes by setting its
 * number to 0; Run then goes through the lists of one step and closes the holes that Remove has
 * left.
 */
#include "engine/core/scene/step_lists.h"

#include "engine/core/log.h"

#include <cassert>
#include <cstring>

namespace engine {

namespace {

/// What a pointer to a virtual function consists of, in the C++ ABI of all our platforms: the function's place in the
/// table of virtual functions (with the lowest bit as a mark on some), and an adjustment of the object's address.
struct VirtualPointer
{
    std::uintptr_t place;
    std::ptrdiff_t adjustment;
};

template <class F>
const void* Implementation(const Component& component, F function)
{
    // Copied as bytes because the language has no cast from a member function pointer to a struct.
    VirtualPointer pointer;
    static_assert(sizeof(pointer) == sizeof(function));
    std::memcpy(&pointer, &function, sizeof(function));
    const char* table;
    std::memcpy(&table, static_cast<const void*>(&component), sizeof(table));
    const void* implementation;
    // The place is a byte offset: 17 loses its mark and gives 16, the third entry where pointers
    // have 8 bytes.
    std::memcpy(&implementation, table + (pointer.place & ~std::uintptr_t(1)), sizeof(implementation));
    return implementation;
}

}   // namespace

StepLists& StepLists::Instance()
{
    static StepLists& lists = *new StepLists;
    return lists;
}

int StepLists::StepsOf(const Component& component)
{
    int& steps = component.Class().m_steps;
    // Worked out once for a class and kept there; a negative number means not yet.
    if (steps < 0) {
        static const Component& plain = *new Component;
        auto overrides = [&](void (Component::*step)(float)) {
            return Implementation(component, step) != Implementation(plain, step);
        };
        // One bit for each step that differs from the plain Component. With the numbers 0, 1 and
        // 2, as the table in Run has them, overriding Update and Late gives 2 + 4 = 6.
        steps = overrides(&Component::Fixed) << static_cast<int>(Step::Fixed) |
                overrides(&Component::Update) << static_cast<int>(Step::Update) |
                overrides(&Component::Late) << static_cast<int>(Step::Late);
    }
    return steps;
}

void StepLists::Add(Component& component)
{
    int steps = StepsOf(component);
    for (std::size_t step = 0; step < StepCount; ++step) {
        if (!(steps >> step & 1))
            continue;
        std::vector<Entry>& entries = ListOf(component, step).entries;
        // A started component that comes in during pass 7 gets 7 and first runs in pass 8.
        entries.push_back({&component, !component.m_started ? notStarted : m_running ? m_pass : 0});
        // The index plus one, so that 0 can mean "not in this list".
        component.m_place[step] = static_cast<std::uint32_t>(entries.size());
    }
    if (!component.m_started)
        m_starts.push_back(&component);
}

StepLists::List& StepLists::ListOf(const Component& component, std::size_t step)
{
    // The map makes a list for a new order number and leaves references to its other lists valid,
    // which Run relies on when components come in during a pass.
    return m_lists[step][component.Class().Order(static_cast<Step>(step))];
}

void StepLists::Remove(Component& component)
{
    for (std::size_t step = 0; step < StepCount; ++step) {
        if (component.m_place[step] == 0)
            continue;
        List& list = ListOf(component, step);
        // The entry itself stays, so the indexes of a pass under way don't shift.
        list.entries[component.m_place[step] - 1].component = nullptr;
        list.hasHoles = true;
        component.m_place[step] = 0;
    }
}

void StepLists::Close(List& list, std::size_t step)
{
    std::size_t end = 0;
    // Entries move up and keep their order: of A, hole, C, the last goes from place 3 to 2.
    for (const Entry& entry : list.entries) {
        if (entry.component) {
            entry.component->m_place[step] = static_cast<std::uint32_t>(end) + 1;
            list.entries[end++] = entry;
        }
    }
    list.entries.resize(end);
    list.hasHoles = false;
}

void StepLists::Run(Step step, float dt)
{
    static constexpr void (Component::*steps[])(float) = {&Component::Fixed, &Component::Update, &Component::Late};
    auto run = steps[static_cast<std::size_t>(step)];
    assert(!m_running && "a component's step runs a frame");
    m_running = true;
    ++m_pass;
    for (auto& [order, list] : m_lists[static_cast<std::size_t>(step)]) {
        // By index: components come and go meanwhile.
        for (std::size_t i = 0; i < list.entries.size(); ++i) {
            // A copy, because a step may add entries and so move the vector's memory.
            Entry entry = list.entries[i];
            if (!entry.component || entry.since >= m_pass)
                continue;
            RunLogged([&] { (entry.component->*run)(dt); });
        }
        if (list.hasHoles)
            Close(list, static_cast<std::size_t>(step));
    }
    m_running = false;
}

void StepLists::RunStarts(bool onlyWithLate)
{
    if (m_starts.empty())
        return;
    std::vector<Handle<Component>> due;
    // Components that come in during a Start go into the emptied list and wait for the next call.
    due.swap(m_starts);
    std::vector<Handle<Component>> later;
    for (const Handle<Component>& handle : due) {
        Component* component = handle.Get();
        // One that was switched off meanwhile is due again when it is switched on.
        if (!component || !component->m_running || component->m_started)
            continue;
        if (onlyWithLate && !(StepsOf(*component) >> static_cast<int>(Step::Late) & 1)) {
            later.push_back(handle);
            continue;
        }
        // Set before Start, so a component switched off and on inside it comes back as started. It
        // also makes the loop pass over a second handle to the same component.
        component->m_started = true;
        for (std::size_t step = 0; step < StepCount; ++step) {
            if (std::uint32_t place = component->m_place[step])
                ListOf(*component, step).entries[place - 1].since = 0;
        }
        RunLogged([&] { component->Start(); });
    }
    // Those held back go before the newcomers, which keeps the order of arrival.
    m_starts.insert(m_starts.begin(), later.begin(), later.end());
}

}   // namespace engine
