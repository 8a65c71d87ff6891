#pragma once

#include <compare>
#include <cstdint>
#include <string>
#include <string_view>

namespace patch {

/// A version in three parts, such as 1.5.3. Versions compare part by part; the invalid one is less than all valid ones.
struct VersionInfo
{
    std::int32_t ver0 = 0;
    std::int32_t ver1 = 0;
    std::int32_t ver2 = 0;

    static constexpr VersionInfo MakeInvalid() { return {-1, 0, 0}; }
    bool IsValid() const { return ver0 >= 0 && ver1 >= 0 && ver2 >= 0; }

    /// The invalid version unless the text is three integers joined by dots.
    static VersionInfo FromString(std::string_view text);
    /// "--" for an invalid version.
    std::string ToString() const;

    friend auto operator<=>(const VersionInfo&, const VersionInfo&) = default;
};

}   // namespace patch
