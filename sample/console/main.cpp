// build/console HOST PORT: types Lua into a running client. Each line of the input is a chunk; what it printed, or why
// it failed, is written to the output. See docs/tools.md.

#include "devtools/console/frames.h"

#include <cstdlib>
#include <cstring>
#include <iostream>
#include <netdb.h>
#include <unistd.h>

namespace {

// Connects to a client and passes it Lua, a line at a time, waiting for the reply to each before
// the next is read. Console owns the socket and turns text into frames and back; Talk sends the
// secret, if there is one, before any line. Failures travel as exceptions to main, which prints
// them and returns the exit code.
constexpr int failed = 1;
constexpr int wrongOptions = 64;

class Console
{
public:
    Console(const char* host, const char* port)
    {
        // The address family is left open, so IPv4 and IPv6 addresses are tried in turn until one
        // connects.
        const addrinfo wanted{.ai_socktype = SOCK_STREAM};
        addrinfo* found = nullptr;
        if (const int error = getaddrinfo(host, port, &wanted, &found))
            throw std::runtime_error(std::string(host) + " " + port + ": " + gai_strerror(error));
        int error = 0;
        for (const addrinfo* address = found; address && m_socket < 0; address = address->ai_next) {
            m_socket = socket(address->ai_family, SOCK_STREAM, 0);
            if (connect(m_socket, address->ai_addr, address->ai_addrlen) == 0)
                break;
            // Taken before close, which may itself change errno; the message below reports the
            // last address that failed.
            error = errno;
            close(m_socket);
            m_socket = -1;
        }
        freeaddrinfo(found);
        if (m_socket < 0)
            throw std::runtime_error(std::string("no client at ") + host + " " + port + ": " + std::strerror(error));
    }
    // A copy would close the same descriptor a second time.
    Console(const Console&) = delete;
    ~Console() { close(m_socket); }

    /// Sends a frame and returns the reply; none when the client has closed the connection.
    std::optional<std::string> Ask(std::string_view text)
    {
        const std::string frame = devtools::PackPackage(text);
        // send may take only a part of the frame, so the rest goes round again. MSG_NOSIGNAL turns
        // a broken connection into an error here, where SIGPIPE would end the program.
        for (std::string_view left = frame; !left.empty();) {
            const ssize_t count = send(m_socket, left.data(), left.size(), MSG_NOSIGNAL);
            if (count < 0)
                return {};
            left.remove_prefix(static_cast<std::size_t>(count));
        }
        for (std::string received;;) {
            // A reply can come in pieces, so unpacking starts over from the first byte after each
            // read. The buffer goes with the call: one request must get exactly one reply.
            std::string_view rest = received;
            if (const auto reply = devtools::UnpackPackage(rest))
                return std::string(*reply);
            char bytes[65536];
            const ssize_t count = recv(m_socket, bytes, sizeof(bytes), 0);
            if (count <= 0)
                return {};
            received.append(bytes, static_cast<std::size_t>(count));
        }
    }

private:
    int m_socket = -1;
};

void Talk(Console& console)
{
    const char* secret = std::getenv("LUA_CONSOLE_SECRET");
    // A variable that is set but empty counts as no secret.
    bool isAdmitted = secret && *secret;
    if (isAdmitted) {
        const std::optional<std::string> reply = console.Ask(secret);
        // A client without a secret takes it for a chunk, and its error text repeats it.
        if (!reply || !reply->empty())
            throw std::runtime_error(reply ? "the client has no secret: unset LUA_CONSOLE_SECRET"
                                           : "the client has refused the secret");
    }
    const bool prompts = isatty(STDIN_FILENO);
    // The prompt is part of the condition, so it is flushed before getline waits; piped input gets
    // none, which keeps the output to replies.
    for (std::string line; std::cout << (prompts ? "> " : "") << std::flush, std::getline(std::cin, line);) {
        const std::optional<std::string> reply = console.Ask(line);
        if (!reply)
            throw std::runtime_error(std::string("the client has closed the connection") +
                                     (isAdmitted ? "" : "; if it has a secret, set LUA_CONSOLE_SECRET"));
        // One reply proves that the client has let us in, so a later close no longer hints at the
        // secret.
        isAdmitted = true;
        std::cout << *reply << (reply->empty() || reply->ends_with('\n') ? "" : "\n");
    }
}

}   // namespace

int main(int argc, char** argv)
{
    if (argc != 3) {
        std::cerr << "console HOST PORT\n\nRuns each line of the input as Lua in the client that was started with\n"
                     "--set LuaConsolePort=PORT. Its secret, if it has one, is taken from LUA_CONSOLE_SECRET.\n";
        return wrongOptions;
    }
    try {
        Console console(argv[1], argv[2]);
        Talk(console);
    } catch (const std::exception& error) {
        std::cerr << "console: " << error.what() << '\n';
        return failed;
    }
}
