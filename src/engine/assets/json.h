#pragma once

#include "engine/core/classes/value.h"

#include <string>
#include <string_view>

namespace engine {

/// What becomes of whole numbers from 10^15 on. They are ids, and have more digits than a number keeps.
enum class LongNumbers
{
    AsNumbers,
    AsTexts   // of all their digits
};

/// Objects become records, in the order of the text. Raises when it is malformed, and tells the place.
Value ParseJson(std::string_view text, LongNumbers longNumbers = LongNumbers::AsNumbers);

/// Compact, without blanks. Vectors are objects with x, y, z, w; a record of a described class is one with its fields,
/// the base class's first; references to scene objects and assets are null.
std::string WriteJson(const Value& value);

// Plain records through their classes' descriptions. The hooks before storing and after loading are called, those of
// records inside them too.

std::string RecordToJson(const ClassInfo& type, void* record);
template <class T>
std::string RecordToJson(T& record)
{
    return RecordToJson(ClassOf<T>(), &record);
}

/// Sets the fields that the text names; absent ones keep their values, unknown names are ignored. Raises when the text
/// is malformed.
void RecordFromJson(const ClassInfo& type, void* record, std::string_view text);
template <class T>
T RecordFromJson(std::string_view text)
{
    T record;
    RecordFromJson(ClassOf<T>(), &record, text);
    return record;
}

}   // namespace engine
