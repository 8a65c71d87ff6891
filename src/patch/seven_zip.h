#pragma once

#include <functional>
#include <string>
#include <vector>

namespace patch {

/// Unpacks a 7z archive into a folder, which is created, and returns the relative paths of its files.
///
/// Throws BadArchive when it is damaged, and, before anything is written, when it has an entry that is no file or
/// folder, or whose name leads out of the folder. Other failures, such as a full disk, throw std::system_error.
/// `progress` is called with 0 to 1; what it throws ends the unpacking.
std::vector<std::string> Unpack7z(const std::string& archivePath, const std::string& folder,
                                  const std::function<void(double)>& progress = {});

/// The same; a failure is logged and returns false.
bool Launcher_unpack7zPack(const std::string& packPath, const std::string& destDir) noexcept;

/// Throws std::system_error when the disk of `folder` is known to have less room.
void RequireFreeSpace(const std::string& folder, double bytes);

}   // namespace patch
