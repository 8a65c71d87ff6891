#pragma once

#include <filesystem>

/// Makes a bundle of every JSON and PNG file below the folder and puts it at the same place below `out`, with the
/// ending ".asset"; other files are copied as they are. Raises at the first source that is wrong. See docs/assets.md.
void PackSources(const std::filesystem::path& folder, const std::filesystem::path& out);
