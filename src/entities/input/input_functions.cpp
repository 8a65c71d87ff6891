/*
 * Registers the input classes with the script registry and exposes the shake settings to scripts
 * as GameUtil.SetShakeDetectorParam.
 */
#include "entities/input/input_functions.h"

#include "entities/input/id_filter.h"
#include "entities/input/shake_detector.h"

namespace entities {

void DescribeEntityInput(script::ScriptRegistry& r)
{
    r.Class<ShakeDetector>().Class<ID_FILTER>();
    r.Table("GameUtil").Function("SetShakeDetectorParam", ShakeDetector::SetParam);
}

}   // namespace entities
