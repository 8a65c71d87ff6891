#include "resources/resources.h"

namespace resources {

void DescribeResources(script::ScriptRegistry&) {}

}   // namespace resources
