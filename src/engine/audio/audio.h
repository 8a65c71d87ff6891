/*
 * Declares a single function that is handed the class registry.
 */
#pragma once

#include "engine/core/classes/class_record.h"

namespace engine {

void DescribeAudio(Registry& registry);

}   // namespace engine
