#include "devtools/console/tcp_client.h"

#include "engine/files/text.h"
#include "engine/files/text_pieces.h"

#include <poll.h>

namespace devtools {

bool TcpClient::Write(std::string_view bytes)
{
    std::lock_guard lock(m_mutex);
    if (m_state != State::Open)
        return false;
    if (m_written.empty() || m_unsent + bytes.size() > MaxUnsent)
        m_listener->Signal();
    m_unsent += bytes.size();
    if (m_unsent > MaxUnsent)
        m_state = State::Closed;
    else
        m_written += bytes;
    return m_state == State::Open;
}

void TcpClient::Close()
{
    std::lock_guard lock(m_mutex);
    if (m_state == State::Open)
        m_state = State::Closing;
    m_listener->Signal();
}

bool TcpClient::IsOpen() const
{
    std::lock_guard lock(m_mutex);
    return m_state == State::Open;
}

void TcpClient::Consume(std::size_t count)
{
    std::lock_guard lock(m_mutex);
    if (m_unconsumed >= MaxUnconsumed)
        m_listener->Signal();
    m_unconsumed -= count;
}

short TcpClient::WantedEvents() const
{
    std::lock_guard lock(m_mutex);
    const bool reads = m_state == State::Open && m_unconsumed < MaxUnconsumed;
    return static_cast<short>((reads ? POLLIN : 0) | (m_unsent > 0 ? POLLOUT : 0));
}

void TcpClient::CountReceived(std::size_t count)
{
    std::lock_guard lock(m_mutex);
    m_unconsumed += count;
}

std::string TcpClient::TakeWritten()
{
    std::lock_guard lock(m_mutex);
    return std::exchange(m_written, {});
}

void TcpClient::CountSent(std::size_t count)
{
    std::lock_guard lock(m_mutex);
    m_unsent -= count;
}

bool TcpClient::IsFinished() const
{
    std::lock_guard lock(m_mutex);
    return m_state == State::Closed || (m_state == State::Closing && m_unsent == 0);
}

void TcpClient::Drop()
{
    std::lock_guard lock(m_mutex);
    m_state = State::Closed;
}

std::string Message::MessageString() const
{
    const std::string text = engine::DecodeText(Data, encoding);
    return autoTrim ? std::string(engine::Trim(text)) : text;
}

void Message::Reply(std::string_view text) const
{
    if (!text.empty())
        ReplyBytes(engine::EncodeText(text, encoding));
}

void Message::ReplyLine(std::string_view text) const
{
    Reply(AsLine(text, delimiter));
}

std::string AsLine(std::string_view text, char delimiter)
{
    std::string line(text);
    if (!line.empty() && line.back() != delimiter)
        line += delimiter;
    return line;
}

}   // namespace devtools
