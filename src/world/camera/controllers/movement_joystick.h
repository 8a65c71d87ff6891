#pragma once

#include "engine/core/scene/component.h"

namespace ui {
class VirtualJoystick;
}

namespace world {

using namespace engine;

/// The `VirtualJoystick` of the main screen that moves the host; looked for until it is found, and again when it is gone.
class MovementJoystick
{
public:
    /// Null while the screen isn't there.
    ui::VirtualJoystick* Get();
    bool IsPressed();

private:
    Handle<ui::VirtualJoystick> m_found;
};

}   // namespace world
