#pragma once

#include "engine/web/web_error.h"

#include <cstdint>
#include <functional>
#include <memory>

namespace engine {

struct WebStreamOptions
{
    int timeout = 0;            // milliseconds until the answer's headers are there; 0 for 100 s
    std::int64_t start = 0;     // first byte wanted; over FTP all are sent
    std::string proxy;          // "" for the system's
    bool staysSecure = false;   // as in WebGetOptions
    /// Asked ten times a second while the server is silent; true ends the wait with WebFailure::Canceled.
    std::function<bool()> isCanceled;
};

bool IsFtpAddress(const std::string& url);

/// An answer over HTTP, HTTPS or FTP, read piece by piece on the thread that asked for it:
///
///     WebStream answer(url, {.timeout = 10'000});
///     while (std::size_t count = answer.Read(buffer, sizeof(buffer)))
///         Use(buffer, count);
///
/// As a whole it has no time limit, but no piece may take longer than 10 s. What fails throws a WebError, and so does
/// an answer with status 400 and up; an address that is none throws std::invalid_argument. Dropping an unread answer
/// closes its connection; after one that was read to its end the next stream, of whatever thread, goes on with it.
class WebStream
{
public:
    /// Returns once the answer's headers are there.
    explicit WebStream(const std::string& url, const WebStreamOptions& options = {});
    ~WebStream();

    /// 206 when the server sends the bytes from `start` on, 200 when it sends them all. Over FTP its last reply.
    int Status() const;
    /// Bytes that this answer brings, -1 when the server doesn't tell.
    std::int64_t Length() const;
    /// As the server writes it, "" when it doesn't.
    const std::string& LastModified() const;

    /// 0 at the end of the answer.
    std::size_t Read(char* to, std::size_t size);

private:
    struct State;
    std::unique_ptr<State> m_state;
};

}   // namespace engine
