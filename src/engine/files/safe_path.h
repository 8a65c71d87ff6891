#pragma once

#include <string_view>

// Names from outside (archives, indexes, configuration, scripts) pass one of these tests before they are joined to a
// folder. Both slashes count as separators.
namespace engine {

/// Whether the path stays below the folder that it is joined to: it isn't empty or absolute, and has no drive letter,
/// no component ".." and no control character.
bool IsSafePath(std::string_view path);

/// Whether the name is that of one file directly in the folder: a safe path without a separator, and not ".".
bool IsSafeName(std::string_view name);

}   // namespace engine
