#pragma once

#include "client/program.h"
#include "engine/files/app_folders.h"

#include <cstdlib>
#include <filesystem>
#include <stdexcept>
#include <string>
#include <unistd.h>
#include <vector>

namespace bench {

/// A new folder for the data of RunSampleClient, which removes it.
inline std::filesystem::path SampleScratch()
{
    return std::filesystem::temp_directory_path() / ("bench-sample-" + std::to_string(getpid()));
}

/// Makes that folder, for clients that this program runs or starts.
inline void MakeSampleScratch()
{
    std::filesystem::create_directories(SampleScratch());
    setenv("XDG_DATA_HOME", SampleScratch().c_str(), true);
    if (std::system(BUILD "/pack overlays") != 0)
        throw std::runtime_error("pack has failed");
}

/// Runs the whole client in this process, on the sample's content in the folder BUILD. Returns its exit code.
inline int RunSampleClient(std::vector<std::string> options)
{
    MakeSampleScratch();
    engine::AppFolders::Instance().assets = BUILD "/assets";

    options.insert(options.begin(), {"client", "--data", BUILD});
    std::vector<char*> arguments;
    for (std::string& option : options)
        arguments.push_back(option.data());
    const int exitCode = client::RunClient(static_cast<int>(arguments.size()), arguments.data());
    std::filesystem::remove_all(SampleScratch());
    return exitCode;
}

}   // namespace bench
