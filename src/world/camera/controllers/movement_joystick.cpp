#include "world/camera/controllers/movement_joystick.h"

#include "ui/controls/virtual_joystick.h"

namespace world {

Component* MovementJoystick::Get()
{
    if (!m_found)
        m_found = ui::VirtualJoystick::Main();
    return m_found.Get();
}

bool MovementJoystick::IsPressed()
{
    const auto* joystick = static_cast<const ui::VirtualJoystick*>(Get());
    return joystick && joystick->IsPressed();
}

}   // namespace world
