#pragma once

#include "devtools/console/frames.h"
#include "devtools/sockets.h"

#include <mutex>

namespace devtools {

/// An accepted connection as other threads than its listener's see it. The socket stays with the listener, so nothing
/// here waits for the peer.
class TcpClient
{
public:
    /// A peer that leaves more than this unread is dropped.
    static constexpr std::size_t MaxUnsent = 16 << 20;
    /// Nothing more is read while so much waits for the main thread.
    static constexpr std::size_t MaxUnconsumed = MaxChunkSize + FrameHeadSize;

    explicit TcpClient(std::shared_ptr<Wakeup> listener) : m_listener(std::move(listener)) {}

    /// Queues the bytes. False when the connection is closed, which too many unsent bytes bring about.
    bool Write(std::string_view bytes);
    /// What was written before is still sent.
    void Close();
    /// Until our side closes it. What a peer has sent counts also when the peer is gone.
    bool IsOpen() const;
    /// Tells that so many of the received bytes are dealt with.
    void Consume(std::size_t count);

    // For the listener.

    /// What to poll the socket for: POLLIN while it is open and not too much waits for the main thread, POLLOUT while
    /// bytes are unsent.
    short WantedEvents() const;
    void CountReceived(std::size_t count);
    /// What was written since the last call.
    std::string TakeWritten();
    /// Of the taken bytes, also those that never will be.
    void CountSent(std::size_t count);
    /// Whether our side has closed it and everything is sent.
    bool IsFinished() const;
    /// At once: what is unsent is lost.
    void Drop();

private:
    enum class State
    {
        Open,
        Closing,
        Closed
    };

    const std::shared_ptr<Wakeup> m_listener;
    mutable std::mutex m_mutex;
    State m_state = State::Open;
    std::string m_written;      // until the listener takes it
    std::size_t m_unsent = 0;   // that, and what the listener has taken and not sent
    std::size_t m_unconsumed = 0;
};

/// Received bytes, with the ways to answer them in text.
struct Message
{
    /// Without white space at both ends when `autoTrim` is set.
    std::string MessageString() const;

    void ReplyBytes(std::string_view bytes) const { client->Write(bytes); }
    void Reply(std::string_view text) const;
    /// Ends with the delimiter. An empty text writes nothing.
    void ReplyLine(std::string_view text) const;

    std::string Data;
    std::shared_ptr<TcpClient> client;
    std::string encoding = "UTF-8";
    char delimiter = 0x13;
    bool autoTrim = false;
};

/// The text with the delimiter at its end, once; "" stays as it is.
std::string AsLine(std::string_view text, char delimiter);

}   // namespace devtools
