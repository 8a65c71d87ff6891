/*
 * Converts and filters UTF-8 texts byte by byte, and reads numbers with 0 in place of a failure.
 */
#include "foundation/string_util.h"

#include "engine/maths/numbers.h"

#include <algorithm>

namespace foundation {

namespace {

/// Of the four bytes of a character beyond U+FFFF.
bool IsFirstOfFour(char byte)
{
    // Where char is signed, such bytes are negative and would never reach 0xF0 without the cast.
    return static_cast<unsigned char>(byte) >= 0xF0;
}

}   // namespace

void StringUtil::Describe(ClassRecord<StringUtil>& c)
{
    c.Static("ConverString", &ConverString).Static("StringToInt", &StringToInt);
    c.Static("HasEmoji", &HasEmoji).Static("RemoveEmoji", &RemoveEmoji);
}

std::string StringUtil::ConverString(std::string_view src)
{
    std::string text(src);
    // Erasing the backslash moves the "n" to `at`, where the line end overwrites it.
    for (std::size_t at = 0; (at = text.find("\\n", at)) != std::string::npos;)
        text.erase(at, 1)[at] = '\n';
    return text;
}

int StringUtil::StringToInt(std::string_view str)
{
    return ParseInt(str).value_or(0);
}

bool StringUtil::HasEmoji(std::string_view oriStr)
{
    return std::any_of(oriStr.begin(), oriStr.end(), IsFirstOfFour);
}

std::string StringUtil::RemoveEmoji(std::string_view oriStr)
{
    std::string text;
    bool isInside = false;
    for (char byte : oriStr) {
        const bool isContinued = (byte & 0xC0) == 0x80;
        // A first byte opens a character to drop and its continuation bytes (10xxxxxx) keep it
        // open; any other byte closes it. Continuation bytes of shorter characters come while
        // nothing is open, so they stay.
        isInside = IsFirstOfFour(byte) || (isInside && isContinued);
        if (!isInside)
            text += byte;
    }
    return text;
}

float XParse::Parse(std::string_view str)
{
    return ParseFloat(str).value_or(0);
}

}   // namespace foundation
