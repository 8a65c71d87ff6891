#pragma once

#include "native/file.h"

#include <string>
#include <string_view>

// Path rules of the package layers. A clean path has one "/" before each component ("/lua/types/vector2.lua") and no
// component "." or "..", so that a folder and a path below it are joined by writing one after the other.
namespace native {

/// Adds the components of `path`, which may be written with either slash, to the clean path `folder`. ".." takes one
/// component away; at the top there is none left to take.
void AppendPath(std::string& folder, std::string_view path);

/// Puts the letters A to Z into lower case; other letters keep their case.
void LowerCase(std::string& text);

/// Whether the clean path lies below the clean folder. Case doesn't count.
bool IsBelow(std::string_view path, std::string_view folder);

/// Joins the folder and the clean path below it. Each component of the path is spelled as it is on the disk when case
/// doesn't count; one that isn't there keeps its spelling.
std::string SpelledAsOnDisk(std::string folder, std::string_view path);

/// Opens the file at a clean path below the folder: the one of exactly this name, else the one that a walk down the
/// components finds when case doesn't count.
File OpenPlainFile(const std::string& folder, std::string_view path);

}   // namespace native
