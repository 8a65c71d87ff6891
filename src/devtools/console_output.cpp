#include "devtools/console_output.h"

#include "devtools/line_sender.h"
#include "engine/files/text_pieces.h"

#include <algorithm>
#include <cstdio>
#include <fcntl.h>
#include <mutex>
#include <unistd.h>

namespace devtools {

using engine::Log;
using engine::LogKind;

namespace {

/// Leads a standard stream elsewhere for as long as it lives. Its file descriptor is replaced, so that scripts,
/// libraries and started programs follow.
class Redirection
{
public:
    Redirection(std::FILE* stream, int target) : m_stream(stream), m_old(fcntl(fileno(stream), F_DUPFD_CLOEXEC, 3))
    {
        std::fflush(stream);
        dup2(target, fileno(stream));
    }
    ~Redirection()
    {
        std::fflush(m_stream);
        dup2(m_old.Get(), fileno(m_stream));
    }

private:
    std::FILE* m_stream;
    Descriptor m_old;
};

struct LogStream
{
    explicit LogStream(const ConsoleOutput::Address& address) : sender(address.host, address.port) {}

    LineSender sender;
    Redirection s_oldOut{stdout, sender.Input()};
    Redirection s_oldError{stderr, sender.Input()};
};

std::vector<std::string> commandLine;
std::unique_ptr<LogStream> s_logStream;   // null while not initialised
std::mutex logLineMutex;                  // both streams lead into one pipe

}   // namespace

void ConsoleOutput::SetCommandLine(std::vector<std::string> arguments)
{
    commandLine = std::move(arguments);
}

std::optional<std::string> ConsoleOutput::GetCommandLineArg(std::string_view paramName)
{
    const auto found = std::ranges::find(commandLine, paramName);
    return commandLine.end() - found >= 2 ? std::optional(found[1]) : std::nullopt;
}

ConsoleOutput::Address ConsoleOutput::ReadAddress(const std::string& text)
{
    if (const std::size_t colon = text.find(':'); colon != std::string::npos) {
        if (const std::optional<int> port = engine::ParseDigits<int>(text.substr(colon + 1)))
            return {text.substr(0, colon), *port};
    }
    throw std::invalid_argument("ConsoleOutput: address is invalid: " + text);
}

void ConsoleOutput::InitializeInBatchMode()
{
    if (std::ranges::count(commandLine, std::string_view("-batchmode")))
        Initialize();
}

void ConsoleOutput::Initialize()
{
    if (s_logStream)
        return;
    Log::Message("ConsoleOutput: Initializing");
    const std::optional<std::string> argument = GetCommandLineArg("--consoleoutput");
    if (!argument)
        return Log::Warning("ConsoleOutput: Try to initialize, but --consoleoutput not given in command line");
    const Address address = ReadAddress(*argument);
    Log::Message("ConsoleOutput: connecting to " + address.host + ":" + std::to_string(address.port));
    try {
        s_logStream = std::make_unique<LogStream>(address);
    } catch (const std::exception& error) {
        return Log::Warning(std::string("ConsoleOutput: failed to connect remote log server: ") + error.what());
    }
    std::setvbuf(stdout, nullptr, _IONBF, 0);
    // In place of the echo, which would send every message a second time.
    Log::DivertEcho(HandleLog);
}

void ConsoleOutput::Shutdown()
{
    if (!s_logStream)
        return;
    Log::DivertEcho(nullptr);
    std::lock_guard lock(logLineMutex);
    s_logStream.reset();
}

void ConsoleOutput::HandleLog(std::string_view message, std::string_view stackTrace, LogKind kind)
{
    const bool isError = kind == LogKind::Error || kind == LogKind::Assert || kind == LogKind::Exception;
    std::string lines = isError ? "[error] " : kind == LogKind::Warning ? "[warning] " : "[log] ";
    lines.append(message).append("\n");
    if (isError || kind == LogKind::Warning)
        lines.append(stackTrace).append("\n");
    std::lock_guard lock(logLineMutex);
    std::fwrite(lines.data(), 1, lines.size(), isError ? stderr : stdout);
}

}   // namespace devtools
