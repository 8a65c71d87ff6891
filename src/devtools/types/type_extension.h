#pragma once

#include "engine/core/classes/type_info.h"

namespace devtools {

using engine::TypeInfo;

/// Tells the kinds of types apart: `TypeExtension::IsList(TypeOf<T>())`.
class TypeExtension
{
public:
    /// A number, a character or a flag; no text and no enumeration.
    static bool IsBasicType(const TypeInfo& type);
    /// float or double.
    static bool IsFloatType(const TypeInfo& type);
    /// A reference to a scene object, a component or an asset.
    static bool IsOzmicType(const TypeInfo& type);
    /// A std::vector or std::array, also behind a std::shared_ptr.
    static bool IsList(const TypeInfo& type);
    /// What is held by value and is no basic type, text or container: a record, a vector, an enumeration.
    static bool IsStructClass(const TypeInfo& type);

    /// The type's own `Equals`; null when it has none, or only inherits one.
    static TypeInfo::Comparison GetCurTypeEqualsMethodInfo(const TypeInfo& type) { return type.ownEquals; }
    /// Its equality operator, which may be inherited; null when it has none.
    static TypeInfo::Comparison GetCurTypeOpEqualMethodInfoIncludeParent(const TypeInfo& type)
    {
        return type.equalOperator;
    }
    /// Logs an error and returns null for what is no list.
    static const TypeInfo* GetListElementType(const TypeInfo& type);

    /// For messages: "list of Waypoint".
    static std::string NameOf(const TypeInfo& type);
};

}   // namespace devtools
