/*
 * Keeps the screen on for a new dialog through one controller, and swaps that for one that follows
 * the system's setting after wakeTime seconds. With the defaults the swap comes after 30 seconds
 * and both have the priority of a message box.
 */
#include "startup/screens/sleep_control.h"

namespace startup {

using foundation::SleepTimeoutManager;

// The action is taken by value, so the coroutine's frame keeps it through the wait.
Job DelayCall(float seconds, std::function<void()> action)
{
    co_await Seconds(seconds);
    action();
}

int AddSleepController(int priority, int setting)
{
    const int id = SleepTimeoutManager::Instance().addController();
    SleepTimeoutManager::Instance().setController(id, priority, setting);
    return id;
}

void UpdateMsgBoxSleepControl::Describe(ClassRecord<UpdateMsgBoxSleepControl>& c)
{
    c.Property("m_wakeSleepId", [](UpdateMsgBoxSleepControl& self) { return self.m_wakeSleepId; });
    c.Property("m_sleepSleepId", [](UpdateMsgBoxSleepControl& self) { return self.m_sleepSleepId; });
}

void UpdateMsgBoxSleepControl::AddSleepControl(GameObject& dialog, int wakeTime, int wakePriority, int sleepPriority)
{
    auto& control = dialog.Add<UpdateMsgBoxSleepControl>();
    control.m_wakeSleepId = AddSleepController(wakePriority, Screen::NeverSleeps);
    // The lambda holds the component by reference, so this job must not run on after the component
    // has gone.
    control.StartJob(DelayCall(static_cast<float>(wakeTime), [&control, sleepPriority] {
        SleepTimeoutManager::Instance().removeController(control.m_wakeSleepId);
        control.m_sleepSleepId = AddSleepController(sleepPriority, Screen::SleepsAsTheSystemSays);
    }));
}

void UpdateMsgBoxSleepControl::Destroyed()
{
    SleepTimeoutManager::Instance().removeController(m_wakeSleepId);
    SleepTimeoutManager::Instance().removeController(m_sleepSleepId);
}

}   // namespace startup
