#pragma once

#include <stdexcept>
#include <string>

namespace engine {

/// Why a transfer failed. The native library is told the numbers.
enum class WebFailure
{
    None = 0,
    NameResolution = 1,
    Connect = 2,
    Receive = 3,
    Send = 4,
    Canceled = 6,
    Protocol = 7,   // the answer is an error, whose status says more
    ConnectionClosed = 8,
    Trust = 9,   // the server's certificate
    SecureChannel = 10,
    ServerProtocol = 11,
    Timeout = 14,
    ProxyNameResolution = 15,
    Unknown = 16
};

class WebError : public std::runtime_error
{
public:
    WebError(const std::string& text, WebFailure failure, int status = 0)
        : std::runtime_error(text), failure(failure), status(status)
    {}

    const WebFailure failure;
    const int status;   // 0 without an answer
};

}   // namespace engine
