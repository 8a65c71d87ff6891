/*
 * Gives scripts the screen's size, density and sleep timeout as static properties, of which only
 * the timeout has a setter, and registers three enumerations about the device and its network.
 */
#include "engine/device/device.h"
#include "engine/device/screen.h"
#include "script/engine/engine_classes.h"

namespace script {

namespace {

void DescribeScreen(ClassRecord<Screen>& c)
{
    c.StaticProperty("width", &Screen::Width).StaticProperty("height", &Screen::Height);
    c.StaticProperty("density", &Screen::Density);
    c.StaticProperty("sleepTimeout", &Screen::SleepTimeout, &Screen::SetSleepTimeout);
}

}   // namespace

void DescribeDeviceClasses(ScriptRegistry& r)
{
    r.Class<Screen>(DescribeScreen);
    r.Enumeration<PlatformKind>().Enumeration<DeviceType>().Enumeration<NetworkReach>();
}

}   // namespace script
