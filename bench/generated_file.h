/*
 * Has ffmpeg write a file in the constructor and removes it in the destructor, so the file lives
 * as long as the object.
 */
#pragma once

#include <cstdlib>
#include <filesystem>
#include <string>
#include <unistd.h>

namespace bench {

/// A temporary sound or movie out of ffmpeg's generators.
struct GeneratedFile
{
    GeneratedFile(const std::string& name, const std::string& graph, const std::string& options = "")
        : path(std::filesystem::temp_directory_path() / ("bench-" + std::to_string(getpid()) + "-" + name))
    {
        const std::string command =
            FFMPEG " -v error -nostdin -y -filter_complex '" + graph + "' " + options + " '" + path + "'";
        if (std::system(command.c_str()) != 0)
            throw std::runtime_error("failed: " + command);
    }
    // A copy would remove the file while the other object still names it.
    GeneratedFile(const GeneratedFile&) = delete;
    ~GeneratedFile() { std::filesystem::remove(path); }

    std::string path;
};

}   // namespace bench
