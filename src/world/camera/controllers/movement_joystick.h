#pragma once

#include "engine/core/scene/component.h"

namespace world {

using namespace engine;

/// The `VirtualJoystick` of the main screen that moves the host; looked for until it is found, and again when it is gone.
class MovementJoystick
{
public:
    /// Null while the screen isn't there.
    Component* Get();
    bool IsPressed();

private:
    Handle<Component> m_found;
};

}   // namespace world
