#pragma once

#include "engine/core/classes/class_info.h"

namespace engine {

/// Lets scripts and files pass a component of the class `given` where one of the class `wanted` belongs: it then stands
/// for the one on its own object.
void AllowStandIn(const ClassInfo& given, const ClassInfo& wanted);

/// What `object` stands for by such a rule; null when there is no rule or no such component. Valid until the call that
/// reads its arguments ends.
const ObjectRef* FindStandIn(const ObjectRef& object, const ClassInfo& wanted);

}   // namespace engine
