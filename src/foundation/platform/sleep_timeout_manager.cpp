/*
 * Keeps one setting per controller and passes the winning one to the screen. Setting a known
 * controller or removing one runs the choice again over all entries, so no earlier winner needs to
 * be remembered. Nothing here locks the map.
 */
#include "foundation/platform/sleep_timeout_manager.h"

#include "engine/core/log.h"

#include <limits>
#include <string>

namespace foundation {

SleepTimeoutManager& SleepTimeoutManager::Instance()
{
    static SleepTimeoutManager& manager = *new SleepTimeoutManager;
    return manager;
}

int SleepTimeoutManager::addController()
{
    // The entry starts with Default priority and the system's setting, which ties with the
    // starting point of RefreshSystemSetting; hence no refresh is needed.
    m_settingMap[++m_currentId] = {};
    return m_currentId;
}

void SleepTimeoutManager::setController(int id, int priority, int sleepTimeoutType)
{
    const auto found = m_settingMap.find(id);
    if (found == m_settingMap.end())
        return;
    found->second = {priority, sleepTimeoutType};
    RefreshSystemSetting();
}

void SleepTimeoutManager::removeController(int id)
{
    if (m_settingMap.erase(id))
        RefreshSystemSetting();
}

int SleepTimeoutManager::compareSleepTimeoutType(int left, int right)
{
    // As a number the system's own setting is less than any seconds: whoever names a time is heard.
    auto length = [](int setting) {
        return setting == Screen::NeverSleeps ? std::numeric_limits<int>::max() : setting;
    };
    // Subtracting the two comparisons gives 1, 0 or -1 without the overflow that a difference of
    // the lengths could have. NeverSleeps against 300 gives 1.
    return (length(left) > length(right)) - (length(left) < length(right));
}

void SleepTimeoutManager::RefreshSystemSetting() const
{
    // Starts from Default with the system's setting, so the screen returns to that once the last
    // controller is gone. Priorities below Default can't beat it.
    SettingItem best;
    for (const auto& [id, item] : m_settingMap) {
        if (item.priority > best.priority ||
            (item.priority == best.priority &&
             compareSleepTimeoutType(item.sleepTimeoutType, best.sleepTimeoutType) > 0))
            best = item;
    }
    Log::Message("RefreshSystemSetting set sleepTimeout: " + std::to_string(best.sleepTimeoutType) + " on pr " +
                 std::to_string(best.priority));
    Screen::SetSleepTimeout(best.sleepTimeoutType);
}

}   // namespace foundation
