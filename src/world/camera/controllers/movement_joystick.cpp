/*
 * Looks up the main on-screen joystick on demand and keeps a handle, so the search repeats only
 * while that is empty.
 */
#include "world/camera/controllers/movement_joystick.h"

#include "ui/controls/virtual_joystick.h"

namespace world {

ui::VirtualJoystick* MovementJoystick::Get()
{
    if (!m_found)
        m_found = ui::VirtualJoystick::Main();
    return m_found.Get();
}

bool MovementJoystick::IsPressed()
{
    const ui::VirtualJoystick* joystick = Get();
    return joystick && joystick->IsPressed();
}

}   // namespace world
