/*
 * Runs a web download as a coroutine and hands on the answer only on success.
 */
#include "net/fetch.h"

#include "engine/core/frame.h"
#include "engine/core/log.h"

namespace net {

using namespace engine;

std::string TimeQuery()
{
    return "?time=" + std::to_string(Time::WallClock() / 1000);
}

Job Fetch(std::string url, std::function<void(const WebRequest&)> take)
{
    // Held by the coroutine's frame, so it outlives the wait.
    const std::shared_ptr<WebRequest> request = WebRequest::Get(url, {.staysSecure = true});
    co_await Done(*request);
    if (request->HasFailed())
        Log::Message(request->Error());
    else
        take(*request);
}

}   // namespace net
