#pragma once

#include "engine/core/classes/class_record.h"

#include <string>

namespace foundation {

using namespace engine;

/// Texts as scripts want them. Emoji stand for all characters beyond U+FFFF.
struct StringUtil
{
    static void Describe(ClassRecord<StringUtil>& c);

    /// Each backslash with an "n" behind it becomes a line end.
    static std::string ConverString(std::string_view src);
    /// 0 for what is no 32-bit number.
    static int StringToInt(std::string_view str);
    static bool HasEmoji(std::string_view oriStr);
    static std::string RemoveEmoji(std::string_view oriStr);
};

struct XParse
{
    /// "1.5" in whatever language the device speaks; 0 for what is no number.
    static float Parse(std::string_view str);
};

}   // namespace foundation
