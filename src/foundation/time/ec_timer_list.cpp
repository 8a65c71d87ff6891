/*
 * Runs script callbacks when their time has come, and reports on all registered lists. A list
 * keeps end times and timers in two parallel vectors; AddTimer appends to both, and a timer that
 * is over is only emptied by Take, so that places stay valid while Tick calls scripts. Tick first
 * closes gaps, then goes from one due timer to the next with FindDue. The vectors are held by a
 * shared pointer, which Tick and GetDebugInfo copy, so that they outlive a list that a script
 * ends.
 */
#include "foundation/time/ec_timer_list.h"

#include "engine/core/frame.h"
#include "foundation/scene/ozmic_debug_helper.h"
#include "foundation/start_up_object.h"

#include <algorithm>
#include <limits>

namespace foundation {

namespace {

// The plain pointer stays valid because the list's destructor unregisters it. The owner may go
// earlier, so its handle is tested before use.
struct RegisteredList
{
    const ECTimerList* list;
    Handle<GameObject> owner;
};

std::vector<RegisteredList>& RegisteredLists()
{
    // Allocated and never freed, so that a list destroyed while the program ends can still
    // unregister itself.
    static std::vector<RegisteredList>& lists = *new std::vector<RegisteredList>;
    return lists;
}

/// A one-shot timer has left its list when it is called, and counts until its callback has returned.
struct StillCounted
{
    StillCounted() { ++ECTimerList::total_count; }
    ~StillCounted() { --ECTimerList::total_count; }
};

/// Without a branch for each, so that the compiler compares several at once.
template <int Count>
bool IsAnyDue(const float* endTimes, float now)
{
    int due = 0;
    for (int i = 0; i < Count; ++i)
        due += endTimes[i] <= now;
    return due != 0;
}

}   // namespace

std::size_t ECTimerList::Timers::Find(int id) const
{
    // The binary search relies on ascending ids: AddTimer appends growing ones and CloseGaps keeps
    // the order. A gap still has its id, hence the look at the callback.
    auto found = std::ranges::lower_bound(list, id, {}, &Timer::id);
    bool isThere = found != list.end() && found->id == id && found->callback;
    return isThere ? static_cast<std::size_t>(found - list.begin()) : list.size();
}

std::size_t ECTimerList::Timers::FindDue(std::size_t from, std::size_t end, float now) const
{
    // Nearly all timers of a long list wait: pass them by in blocks.
    while (from + 32 <= end && !IsAnyDue<32>(&endTimes[from], now))
        from += 32;
    // 45 waiting timers take one block of 32, one of 8 and five single steps. A block with
    // something due is searched by the finer steps after it.
    while (from + 8 <= end && !IsAnyDue<8>(&endTimes[from], now))
        from += 8;
    while (from < end && !(endTimes[from] <= now))
        ++from;
    return from;
}

ECTimerList::Timer ECTimerList::Timers::Take(std::size_t place)
{
    // Infinity is never due, so FindDue passes the gap without looking at the timer itself.
    endTimes[place] = std::numeric_limits<float>::infinity();
    ++gaps;
    --total_count;
    return std::move(list[place]);
}

void ECTimerList::Timers::CloseGaps()
{
    // Closing waits until at least half of the places are gaps: of 10 places, 4 gaps are left
    // alone and 5 are closed. This spares most Ticks the moving. Places change here, so it must
    // come before Tick's search.
    if (gaps * 2 < list.size())
        return;
    std::size_t end = 0;
    for (std::size_t i = 0; i < list.size(); ++i) {
        if (!list[i].callback)
            continue;
        endTimes[end] = endTimes[i];
        list[end++] = std::move(list[i]);
    }
    endTimes.resize(end);
    list.erase(list.begin() + static_cast<std::ptrdiff_t>(end), list.end());
    gaps = 0;
}

ECTimerList::~ECTimerList()
{
    // Takes the remaining timers out of total_count. A Tick that is still running on the shared
    // vectors then finds only gaps and calls nothing more.
    Clear();
    UnregisterTimerList(*this);
}

int ECTimerList::AddTimer(float ttl, bool bOnce, script::LuaReference cb, script::LuaReference cbparam)
{
    if (!cb)
        throw script::LuaException("AddTimer, cb is wrong");
    // Both vectors grow together, as one place stands for the same timer in each.
    m_timers->endTimes.push_back(Time::Now() + ttl);
    m_timers->list.push_back({_uniqueid, ttl, script::LUACALLBACKFUNC(std::move(cb)), std::move(cbparam), bOnce});
    ++total_count;
    return _uniqueid++;
}

void ECTimerList::RemoveTimer(int id)
{
    std::size_t place = m_timers->Find(id);
    if (place < m_timers->list.size())
        m_timers->Take(place);
}

void ECTimerList::ResetTimer(int id)
{
    std::size_t place = m_timers->Find(id);
    if (place < m_timers->list.size())
        m_timers->endTimes[place] = Time::Now() + m_timers->list[place].ttl;
}

void ECTimerList::Clear()
{
    for (std::size_t i = 0; i < m_timers->list.size(); ++i) {
        if (m_timers->list[i].callback)
            m_timers->Take(i);
    }
}

void ECTimerList::Tick()
{
    if (m_timers->list.empty())
        return;
    std::shared_ptr<Timers> timers = m_timers;   // a callback may end this list
    timers->CloseGaps();

    const float now = StartUpObject::CurTime;
    const std::size_t end = timers->list.size();   // what callbacks add waits for the next Tick
    // The search goes on behind the timer just called, so even a ttl of 0 cannot make a timer run
    // twice in one Tick.
    for (std::size_t i = timers->FindDue(0, end, now); i < end; i = timers->FindDue(i + 1, end, now)) {
        const Timer& timer = timers->list[i];
        if (timer.bOnce) {
            // The timer is moved out before the call, so its callback already finds it gone:
            // removing its own id does nothing, and the function lives on in the local until it
            // has returned.
            Timer last = timers->Take(i);
            const StillCounted counted;
            last.callback.CallNamed(last.cbparam);
        } else {
            // Counted from this Tick and not from the old end time, so missed calls are not made
            // up for: with ttl 1, a timer due at 5.0 but called at 5.3 is next due at 6.3.
            timers->endTimes[i] = now + timer.ttl;   // first: the callback may end the timer
            timer.callback.CallNamed(timer.cbparam);
        }
    }
}

void ECTimerList::RegisterTimerList(const ECTimerList& timerList, GameObject& obj)
{
    // Keeps one entry for a list; registering again replaces the owner.
    UnregisterTimerList(timerList);
    RegisteredLists().push_back({&timerList, &obj});
}

void ECTimerList::UnregisterTimerList(const ECTimerList& timerList)
{
    std::erase_if(RegisteredLists(), [&](const RegisteredList& registered) { return registered.list == &timerList; });
}

std::string ECTimerList::GetDebugInfo(const GameObject& obj, std::map<std::string, int>& callbackCountMap) const
{
    std::string text = OzmicDebugHelper::FormatGameObjectPath(obj) + ": \n";
    const std::shared_ptr<Timers> timers = m_timers;
    for (std::size_t i = 0; i < timers->list.size(); ++i) {
        if (!timers->list[i].callback)
            continue;
        // A script describes the callback, and may add timers or end this list.
        std::string callback = script::wLua::L->GetRegistryFunctionInfo(timers->list[i].callback.ref);
        // Taken only after the script has run, since a timer added by it may have moved the
        // vector's contents.
        const Timer& timer = timers->list[i];
        text += "  id: " + ToText(timer.id) + ", ttl: " + ToText(timer.ttl) +
                ", end_time: " + ToText(timers->endTimes[i]) + ", once: " + ToText(timer.bOnce) +
                ", cb: " + callback + "\n";
        ++callbackCountMap[callback];
    }
    return text;
}

std::string ECTimerList::GetAllDebugInfo()
{
    std::string text;
    std::map<std::string, int> callbackCountMap;
    // By index and with a copied entry, because the scripts that describe callbacks may register
    // or unregister lists meanwhile.
    for (std::size_t i = 0; i < RegisteredLists().size(); ++i) {
        RegisteredList registered = RegisteredLists()[i];
        if (registered.owner)
            text += registered.list->GetDebugInfo(*registered.owner, callbackCountMap);
    }
    text += "------------------------------\n-- duplicated callbacks: \n";
    for (const auto& [callback, count] : callbackCountMap) {
        if (count >= 2)
            text += "  " + callback + " = " + ToText(count) + "\n";
    }
    return text;
}

}   // namespace foundation
