#pragma once

#include "client/lua/script_registry.h"

namespace client {

/// Adds to the engine's classes what only scripts need, and the enumerations whose numbers scripts and files rely on.
/// The engine's modules have described their classes before.
void DescribeEngineClasses(ScriptRegistry& r);
/// The same for textures and meshes.
void DescribePictureClasses(ScriptRegistry& r);

}   // namespace client
