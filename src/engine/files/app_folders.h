#pragma once

#include <string>
#include <string_view>

namespace engine {

/// Where the client's files lie. The program and tests may set each of them before it is used.
struct AppFolders
{
    static AppFolders& Instance();

    /// What the client downloads and writes: a folder of its own below $XDG_DATA_HOME, since recovery empties it.
    std::string persistent;
    /// Preferences and the like, which outlive a recovery.
    std::string settings;
    /// Beside the program.
    std::string data;
    /// Read-only; what "assets://" stands for.
    std::string assets;
    /// The address of the read-only assets for web requests and the resource packages.
    std::string streaming = "assets://";

private:
    AppFolders();
};

/// The path behind an address that begins with "assets://" or "file://"; another text is a path already.
std::string PathOf(std::string_view address);

}   // namespace engine
