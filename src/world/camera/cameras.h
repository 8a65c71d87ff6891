#pragma once

#include "script/script_registry.h"

namespace world {

/// The rig, its controllers, the shakes and the camera functions of `GameUtil`.
void DescribeCameras(script::ScriptRegistry& r);

}   // namespace world
