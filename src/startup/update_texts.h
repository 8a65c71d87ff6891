#pragma once

#include "patch/version_info.h"

#include <optional>
#include <vector>

// What the steps of the update do with texts.
namespace startup {

/// "1.5 KB": one decimal digit, and a unit from "B" to "GB".
std::string FormatFileSize(std::int64_t bytes);
/// "1.5 KB/2.0 MB".
std::string FormatProgressSize(std::int64_t current, std::int64_t total);

/// Puts the value in place of every "{0}".
std::string FillText(std::string pattern, std::string_view value);

/// Of the first three parts between dots; none unless they are integers. White space around them doesn't count.
std::optional<patch::VersionInfo> ParseVersion(std::string_view text);

}   // namespace startup
