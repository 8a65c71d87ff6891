#pragma once

#include "engine/core/scene/game_object.h"
#include "script/lua_callback.h"

#include <map>

namespace foundation {

using namespace engine;

/// Script functions that are called after a time, once or again and again, in the order in which they were added.
///
/// A callback may do anything to its own list: add, remove and reset timers, clear the list, even end its owner.
class ECTimerList
{
public:
    ECTimerList() : m_timers(std::make_shared<Timers>()) {}
    ECTimerList(const ECTimerList&) = delete;
    ECTimerList& operator=(const ECTimerList&) = delete;
    ~ECTimerList();

    /// Calls `cb` with `cbparam` after `ttl` seconds of game time, at the earliest in the next Tick; then every `ttl`
    /// seconds unless `bOnce`. Throws when there is no function. The answer is the timer's id, which no other timer of
    /// any list has.
    int AddTimer(float ttl, bool bOnce, script::LuaReference cb, script::LuaReference cbparam = {});
    /// An id that names no timer of this list is ignored, here and in ResetTimer.
    void RemoveTimer(int id);
    /// The timer's time begins anew.
    void ResetTimer(int id);
    void Clear();

    /// Calls what is due by the start-up object's clock, each timer once at most.
    void Tick();

    /// Whose timers these are, for the report. Forgotten with the list at the latest.
    static void RegisterTimerList(const ECTimerList& timerList, GameObject& obj);
    static void UnregisterTimerList(const ECTimerList& timerList);

    /// The list's timers as text; counts how often each callback was met.
    std::string GetDebugInfo(const GameObject& obj, std::map<std::string, int>& callbackCountMap) const;
    /// Of all registered lists, with the callbacks that several timers share.
    static std::string GetAllDebugInfo();

    /// Timers of all lists.
    inline static int total_count = 0;

private:
    struct Timer
    {
        int id;
        float ttl;
        script::LUACALLBACKFUNC callback;   // none once the timer is over
        script::LuaReference cbparam;
        bool bOnce;
    };

    /// The timers by ascending id, which is the order of adding. One that is over leaves a gap, which a later Tick
    /// closes: so a running Tick finds every timer in its place whatever its callbacks do.
    struct Timers
    {
        std::vector<float> endTimes;   // apart from the rest, since Tick looks at all of them; infinite in a gap
        std::vector<Timer> list;
        std::size_t gaps = 0;

        std::size_t Find(int id) const;   // the list's size when there is none
        std::size_t FindDue(std::size_t from, std::size_t end, float now) const;
        /// Ends the timer there and hands out what it held.
        Timer Take(std::size_t place);
        void CloseGaps();
    };

    std::shared_ptr<Timers> m_timers;   // a running Tick or report holds them too
    inline static int _uniqueid = 1;
};

}   // namespace foundation
