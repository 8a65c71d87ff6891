#include "world/camera/controllers/movement_joystick.h"

namespace world {

Component* MovementJoystick::Get()
{
    return m_found.Get();
}

bool MovementJoystick::IsPressed()
{
    return false;
}

}   // namespace world
