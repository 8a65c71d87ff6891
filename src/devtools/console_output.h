#pragma once

#include "engine/core/log.h"

#include <optional>
#include <vector>

namespace devtools {

/// For runs without a screen: sends the log, and all that is written to the standard output and error streams, as lines
/// of text to the server that "--consoleoutput HOST:PORT" names. A server that is slow or gone costs lines, never time.
/// Main thread only, but for `HandleLog`.
class ConsoleOutput
{
public:
    struct Address
    {
        std::string host;
        int port = 0;
    };

    static void SetCommandLine(std::vector<std::string> arguments);
    /// The argument behind the first one of this name; none when there is no such.
    static std::optional<std::string> GetCommandLineArg(std::string_view paramName);
    /// Of "HOST:PORT". Throws std::invalid_argument.
    static Address ReadAddress(const std::string& text);

    /// `Initialize` when the command line has "-batchmode".
    static void InitializeInBatchMode();
    /// Connects and redirects both streams, unless that is done. A missing address and a server that can't be reached
    /// are logged as warnings; a malformed address throws like `ReadAddress`.
    static void Initialize();
    /// Gives the streams back, and sends the rest for at most a second.
    static void Shutdown();

    /// Writes "[log] text", or "[warning] text" or "[error] text" with the stack as a second line.
    static void HandleLog(std::string_view message, std::string_view stackTrace, engine::LogKind kind);
};

}   // namespace devtools
