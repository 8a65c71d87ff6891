#pragma once

#include "devtools/sockets.h"

#include <thread>

namespace devtools {

/// Sends what is written into its pipe to a server, on a thread of its own. The pipe is always emptied, so its writers
/// never wait for the server: lines that find too much waiting before them are dropped, as are all once it is gone.
class LineSender
{
public:
    static constexpr std::size_t MaxWaiting = 4'000'000;   // bytes

    /// Connects, within some seconds. Throws std::system_error.
    LineSender(const std::string& host, int port);
    /// Sends the rest, for at most a second.
    ~LineSender();

    /// The pipe's end to write to.
    int Input() const { return m_input.Get(); }

private:
    void Run();
    void ReadPipe();
    void Queue(std::string_view bytes);
    void Send();
    std::size_t Waiting() const { return m_queued.size() - m_sent; }

    Descriptor m_socket;   // none once the server is gone
    Descriptor m_input;
    Descriptor m_output;
    Wakeup m_end;
    std::string m_queued;
    std::size_t m_sent = 0;      // of that
    bool m_isInLine = false;     // what was queued last has no line end yet
    bool m_isDropping = false;   // the rest of a line
    std::thread m_thread;
};

}   // namespace devtools
