/*
 * Registers the five component classes of the update's screens with the script registry, where
 * each describes its own members.
 */
#include "startup/screens/screens.h"

#include "startup/screens/sleep_control.h"
#include "startup/screens/update_message_box.h"
#include "startup/screens/update_panels.h"

namespace startup {

void DescribeUpdateScreens(script::ScriptRegistry& r)
{
    r.Class<UIPanelUpdate>().Class<UIPanelMaintenanceInfo>().Class<UIPanelUpdateMessageBox>();
    r.Class<UpdateMsgBoxSleepControl>().Class<RecoveryClient>();
}

}   // namespace startup
