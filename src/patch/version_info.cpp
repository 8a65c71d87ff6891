/*
 * Converts versions between text and three numbers, with one invalid value standing for text that
 * can't be read.
 */
#include "patch/version_info.h"

#include "engine/maths/numbers.h"

#include <algorithm>

namespace patch {

VersionInfo VersionInfo::FromString(std::string_view text)
{
    // Exactly two dots ensure that first and second differ. In "1.5.3" they are 1 and 3, so the
    // middle part is substr(2, 1), "5".
    if (std::ranges::count(text, '.') != 2)
        return MakeInvalid();
    const std::size_t first = text.find('.');
    const std::size_t second = text.rfind('.');
    const std::optional<int> ver0 = engine::ParseInt(text.substr(0, first));
    const std::optional<int> ver1 = engine::ParseInt(text.substr(first + 1, second - first - 1));
    const std::optional<int> ver2 = engine::ParseInt(text.substr(second + 1));
    return ver0 && ver1 && ver2 ? VersionInfo{*ver0, *ver1, *ver2} : MakeInvalid();
}

std::string VersionInfo::ToString() const
{
    return IsValid() ? std::to_string(ver0) + "." + std::to_string(ver1) + "." + std::to_string(ver2) : "--";
}

}   // namespace patch
