/*
 * Turns sizes, patterns and version numbers into the texts and values that the update works with.
 */
#include "startup/update_texts.h"

#include "engine/files/text_pieces.h"
#include "engine/maths/numbers.h"

namespace startup {

std::string FormatFileSize(std::int64_t bytes)
{
    constexpr const char* units[] = {"B", "KB", "MB", "GB"};
    auto value = static_cast<double>(bytes);
    std::size_t unit = 0;
    // 1536 bytes become 1.5 KB. The division stops at the last unit, so 5 TB come out as 5120.0
    // GB.
    for (; value >= 1024 && unit + 1 < std::size(units); ++unit)
        value /= 1024;
    return engine::FormatNumber(value, "0.0") + " " + units[unit];
}

std::string FormatProgressSize(std::int64_t current, std::int64_t total)
{
    return FormatFileSize(current) + "/" + FormatFileSize(total);
}

std::string FillText(std::string pattern, std::string_view value)
{
    constexpr std::string_view mark = "{0}";
    // The search goes on behind the inserted value. A value that itself holds "{0}" would
    // otherwise be replaced without end.
    for (std::size_t at = 0; (at = pattern.find(mark, at)) != std::string::npos; at += value.size())
        pattern.replace(at, mark.size(), value);
    return pattern;
}

std::optional<patch::VersionInfo> ParseVersion(std::string_view text)
{
    std::vector<std::string_view> parts = engine::SplitText(text, '.');
    parts.resize(3);
    const std::optional<int> ver0 = engine::ParseInt(parts[0]);
    const std::optional<int> ver1 = engine::ParseInt(parts[1]);
    const std::optional<int> ver2 = engine::ParseInt(parts[2]);
    if (!ver0 || !ver1 || !ver2)
        return std::nullopt;
    return patch::VersionInfo{*ver0, *ver1, *ver2};
}

}   // namespace startup
