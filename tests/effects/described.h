#pragma once

#include "effects/effects.h"
#include "script/engine/engine_classes.h"

namespace effects {

/// For every suite of this program.
inline void DescribeOnce()
{
    static bool isDescribed = false;
    if (std::exchange(isDescribed, true))
        return;
    script::DescribeEngine(script::ScriptRegistry::Instance());
    DescribeEffects(script::ScriptRegistry::Instance());
}

}   // namespace effects
