#pragma once

#include "engine/device/screen.h"

#include <map>

namespace foundation {

using namespace engine;

/// Decides when the screen goes dark among all who want it awake. Each registers a controller with a priority and a
/// setting, which is one of Screen's two or seconds. The highest priority decides; among equal ones the longest time.
class SleepTimeoutManager
{
public:
    /// Those of the client; any other number will do. Below Default a controller has no say.
    enum Priority
    {
        Default = 0,
        Game = 10000,
        Update = 20000,
        MessageBox = 30000
    };

    static SleepTimeoutManager& Instance();

    /// The new controller's id, from 1 on. It changes nothing before it is set.
    int addController();
    // An unknown id is ignored.
    void setController(int id, int priority, int sleepTimeoutType);
    void removeController(int id);

    /// 1 when the screen stays on longer with the left setting, -1 with the right one, else 0.
    static int compareSleepTimeoutType(int left, int right);

private:
    struct SettingItem
    {
        int priority = Default;
        int sleepTimeoutType = Screen::SleepsAsTheSystemSays;
    };

    void RefreshSystemSetting() const;

    int m_currentId = 0;
    std::map<int, SettingItem> m_settingMap;
};

}   // namespace foundation
