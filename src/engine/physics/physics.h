#pragma once

#include "engine/core/classes/class_record.h"

namespace engine {

void DescribePhysics(Registry& registry);

}   // namespace engine
