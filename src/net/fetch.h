#pragma once

#include "engine/core/jobs/job.h"
#include "engine/web/web_request.h"

#include <functional>

namespace net {

/// To append to an address: makes every request differ from the one before, so that no cache on the way answers it.
std::string TimeQuery();

/// Gets an address and passes the answer to `take`; a failure is only logged. What updates and configures
/// the client comes this way, so an https address leads to no plain one.
engine::Job Fetch(std::string url, std::function<void(const engine::WebRequest&)> take);

}   // namespace net
