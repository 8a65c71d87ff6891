/*
 * Downloads a file as a job that looks at its request once a frame and leaves either the body or
 * an error text in the caller's state.
 */
#include "startup/web_client.h"

#include "engine/core/frame.h"
#include "engine/web/web_request.h"

#include <stdexcept>

namespace startup {

using namespace engine;

Job WebClientWithTimeout::Download(std::string url, DownloadState& state) const
{
    state = {};
    std::shared_ptr<WebRequest> request;
    try {
        request = WebRequest::Get(url, {.staysSecure = true});
    } catch (const std::invalid_argument& error) {
        state.exception = error.what();
    }
    double lastNews = Time::SinceStartup();
    // An address that was refused waits for this frame too, with its error already in the state.
    co_await NextFrame();
    if (!request)
        co_return;

    for (float progress = 0; !request->IsDone();) {
        // Only a change of progress moves lastNews. A download may therefore take far longer than
        // Timeout, as long as no single pause exceeds it.
        if (const float now = request->Progress(); now != std::exchange(progress, now))
            lastNews = Time::SinceStartup();
        if ((Time::SinceStartup() - lastNews) * 1000 > Timeout) {
            state.exception = "no answer from " + url + " for " + std::to_string(Timeout) + " ms";
            co_return;
        }
        co_await NextFrame();
    }
    if (request->HasFailed())
        state.exception = request->Error();
    else
        state.result = request->Body();
}

}   // namespace startup
