/*
 * Checks before a clone whether exactly one of two shared pointers is null, and logs which one.
 */
#include "devtools/types/type_utility.h"

#include "devtools/types/type_extension.h"
#include "engine/core/log.h"

namespace devtools {

bool TypeUtility::CheckRoots(const TypeInfo& type, const void* target, const void* source)
{
    // A pointer counts one element, or none when null. Two nulls have equal counts and go on to
    // the clone.
    if (type.kind != engine::TypeKind::Pointer || type.elements(target).count == type.elements(source).count)
        return true;
    const bool hasTarget = type.elements(target).count > 0;
    if (TypeExtension::IsList(type))
        engine::Log::Error(hasTarget ? "第二个参数是null，clone没有意义！" : "第一个参数是null，clone没有意义！");
    else if (hasTarget)
        engine::Log::Error("第一个参数为class，不为null，而第二个参数为null，没法为其拷贝。");
    else
        engine::Log::Error("第一个参数为class，为null，而第二个参数不为null，没法为其拷贝。");
    return false;
}

}   // namespace devtools
