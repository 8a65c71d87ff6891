#pragma once

#include "engine/core/scene/game_object.h"
#include "foundation/platform/sleep_timeout_manager.h"

#include <functional>

namespace startup {

using namespace engine;

/// Calls the action after so many seconds of game time.
Job DelayCall(float seconds, std::function<void()> action);

/// Registers a controller with the SleepTimeoutManager and sets it. Returns its id.
int AddSleepController(int priority, int setting);

/// Keeps the screen on while its dialog is new. After that it lets it sleep as the system says, though an update with a
/// lower priority is under way: nobody answers.
class UpdateMsgBoxSleepControl final : public Component
{
public:
    static void Describe(ClassRecord<UpdateMsgBoxSleepControl>& c);

    // Of all the update's dialogs.
    static constexpr int WakeTime = 30;   // seconds
    static constexpr int Priority = foundation::SleepTimeoutManager::MessageBox;

    /// The dialog must be active.
    static void AddSleepControl(GameObject& dialog, int wakeTime, int wakePriority, int sleepPriority);
    static void AddSleepControl(GameObject& dialog, int wakeTime = WakeTime, int priority = Priority)
    {
        AddSleepControl(dialog, wakeTime, priority, priority);
    }

private:
    void Destroyed() override;

    int m_wakeSleepId = 0;   // 0: none
    int m_sleepSleepId = 0;
};

}   // namespace startup
