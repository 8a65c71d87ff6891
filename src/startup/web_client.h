#pragma once

#include "engine/core/jobs/job.h"

#include <optional>
#include <string>

namespace startup {

struct DownloadState
{
    std::optional<std::string> exception;   // why it has failed
    std::string result;                     // the bytes
};

/// Fetches small files into memory, and gives up on a silent server. They say what to install, so an https address
/// leads to no plain one. Main thread only.
struct WebClientWithTimeout
{
    int Timeout = 100'000;   // milliseconds without progress

    /// Takes at least a frame. The client and `state` must outlive the job.
    engine::Job Download(std::string url, DownloadState& state) const;
};

}   // namespace startup
