/*
 * Builds the dotted path by recursing to the topmost parent before appending names.
 */
#include "foundation/ozmic_debug_helper.h"

namespace foundation {

std::string OzmicDebugHelper::FormatGameObjectPath(const GameObject& obj)
{
    return obj.Parent() ? FormatGameObjectPath(*obj.Parent()) + "." + obj.Name() : obj.Name();
}

}   // namespace foundation
