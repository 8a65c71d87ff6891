#pragma once

#include <stdexcept>
#include <string>
#include <system_error>

// How failed downloads are told in the log.
namespace startup {

inline bool IsAccessDenied(const std::exception& error)
{
    const auto* system = dynamic_cast<const std::system_error*>(&error);
    return system &&
           (system->code() == std::errc::permission_denied || system->code() == std::errc::operation_not_permitted);
}

/// For what isn't the network's fault.
inline const char* LocalErrorKind(const std::exception& error)
{
    if (dynamic_cast<const std::invalid_argument*>(&error))
        return "ArgumentException";
    return IsAccessDenied(error) ? "UnauthorizedAccessException" : "Exception";
}

inline std::string DownloadErrorText(const char* kind, const std::string& url, const std::exception& error)
{
    return std::string(kind) + " occurs when downloading " + url + ": " + error.what();
}

}   // namespace startup
