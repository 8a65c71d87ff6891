/*
 * Judges a path by its text alone, without asking the disk. IsSafeName builds on IsSafePath and
 * allows no separator.
 */
#include "engine/files/safe_path.h"

#include <algorithm>

namespace engine {

bool IsSafePath(std::string_view path)
{
    if (path.empty() || path[0] == '/' || path[0] == '\\' || (path.size() > 1 && path[1] == ':'))
        return false;
    if (std::ranges::any_of(path, [](unsigned char letter) { return letter < ' '; }))
        return false;
    for (std::size_t start = 0; start < path.size();) {
        const std::size_t end = std::min(path.find_first_of("/\\", start), path.size());
        // Only a whole component counts: "a/../b" is refused, "a/..b" is not. Empty components, as
        // in "a//b", pass.
        if (path.substr(start, end - start) == "..")
            return false;
        start = end + 1;
    }
    return true;
}

bool IsSafeName(std::string_view name)
{
    return IsSafePath(name) && name != "." && name.find_first_of("/\\") == std::string_view::npos;
}

}   // namespace engine
