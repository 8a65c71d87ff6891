/*
 * Answers questions about a type from its description alone, without a value at hand. IsList and
 * GetListElementType look behind a pointer first, while the other tests take the type as it
 * stands.
 */
#include "devtools/types/type_extension.h"

#include "engine/core/log.h"

namespace devtools {

using engine::TypeKind;

namespace {

const TypeInfo& BehindPointer(const TypeInfo& type)
{
    // One level only: a pointer to a pointer to a list doesn't count as a list.
    return type.kind == TypeKind::Pointer ? *type.element : type;
}

}   // namespace

bool TypeExtension::IsBasicType(const TypeInfo& type)
{
    return type.kind == TypeKind::Integer || type.kind == TypeKind::Float;
}

bool TypeExtension::IsFloatType(const TypeInfo& type)
{
    // Leaves out a long double wider than double, which IsBasicType accepts.
    return type.kind == TypeKind::Float && type.size <= sizeof(double);
}

bool TypeExtension::IsOzmicType(const TypeInfo& type)
{
    return type.kind == TypeKind::EngineObject;
}

bool TypeExtension::IsList(const TypeInfo& type)
{
    const TypeKind kind = BehindPointer(type).kind;
    return kind == TypeKind::List || kind == TypeKind::Array;
}

bool TypeExtension::IsStructClass(const TypeInfo& type)
{
    // Text is told apart by address, which relies on TypeOf giving the same TypeInfo each time.
    if (type.kind == TypeKind::Other)
        return &type != &engine::TypeOf<std::string>();
    return type.kind == TypeKind::Record || type.kind == TypeKind::Enumeration;
}

const TypeInfo* TypeExtension::GetListElementType(const TypeInfo& type)
{
    if (IsList(type))
        return BehindPointer(type).element;
    engine::Log::Error(" GetListElementType 中传入了一个不是数组类型的type：" + NameOf(type));
    return nullptr;
}

std::string TypeExtension::NameOf(const TypeInfo& type)
{
    // By TypeKind.
    static constexpr const char* names[] = {"integer",  "number",        "enumeration", "engine object",
                                            "record",   "pointer to",    "optional",    "list of",
                                            "array of", "dictionary of", "value"};
    if (type.record && type.record->IsDescribed())
        return type.record->Name();
    // The kind is the index, so names must follow the order of the enumerators. A list of pointers
    // to a described Waypoint reads "list of pointer to Waypoint".
    const std::string name = names[static_cast<int>(type.kind)];
    return type.element ? name + " " + NameOf(*type.element) : name;
}

}   // namespace devtools
