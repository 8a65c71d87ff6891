#pragma once

#include "script/script_registry.h"

namespace ui {

/// "ScreenShot" and "LoadTexture" of GameUtil.
void DescribePictureFunctions(script::FunctionTable& util);

}   // namespace ui
