/*
 * Serves its clients from one thread around poll. Send and Close merely fill a buffer or set a
 * flag; the sockets are read and written within Serve, which calls the callbacks as things happen.
 * Clients leave the map in RemoveClosed alone, between rounds, so a callback may close the very
 * client whose data is being read. The faults are built into these same steps: in what is queued,
 * how much is sent, and when a client is hung up on.
 */
#include "frame_server.h"

#include <algorithm>
#include <arpa/inet.h>
#include <cerrno>
#include <cstring>
#include <netinet/in.h>
#include <poll.h>
#include <sys/socket.h>
#include <system_error>
#include <thread>
#include <unistd.h>
#include <vector>

namespace {

constexpr std::size_t readSize = 4096;
constexpr std::size_t wordSize = 4;
constexpr std::uint32_t maxLength = 1 << 20;   // of a frame; who sends more is hung up on

}   // namespace

// A value that is no number throws, as std::stoi and std::stoul do.
bool Faults::ReadOption(const std::string& option, const std::string& value)
{
    if (option == "--close-after")
        closeAfter = std::stoi(value);
    else if (option == "--silent")
        isSilent = std::stoi(value) != 0;
    else if (option == "--read-pause")
        readPause = std::stoi(value);
    else if (option == "--pieces")
        pieces = std::stoul(value);
    else if (option == "--length")
        length = static_cast<std::uint32_t>(std::stoul(value));
    else
        return false;
    return true;
}

FrameServer::FrameServer(int port, Faults faults)
    : m_faults(faults), m_socket(socket(AF_INET, SOCK_STREAM | SOCK_NONBLOCK | SOCK_CLOEXEC, 0))
{
    const int on = 1;
    // Lets the port be bound again while connections of an earlier run are still timing out.
    setsockopt(m_socket, SOL_SOCKET, SO_REUSEADDR, &on, sizeof on);
    sockaddr_in address{};
    address.sin_family = AF_INET;
    address.sin_port = htons(static_cast<std::uint16_t>(port));
    address.sin_addr.s_addr = htonl(INADDR_LOOPBACK);
    socklen_t size = sizeof address;
    // Port 0 lets the system choose, so the address is read back for the real number.
    if (bind(m_socket, reinterpret_cast<sockaddr*>(&address), size) != 0 || listen(m_socket, SOMAXCONN) != 0 ||
        getsockname(m_socket, reinterpret_cast<sockaddr*>(&address), &size) != 0)
        throw std::system_error(errno, std::generic_category(), "port " + std::to_string(port));
    m_port = ntohs(address.sin_port);
}

FrameServer::~FrameServer()
{
    // The callback `closed` isn't called for these.
    for (const auto& [number, client] : m_clients)
        close(client.socket);
    close(m_socket);
}

void FrameServer::Send(int client, std::string_view frame)
{
    auto found = m_clients.find(client);
    // A client that has gone is no error: a late answer to it is dropped.
    if (found == m_clients.end() || m_faults.isSilent)
        return;
    const std::size_t start = found->second.out.size();
    found->second.out += frame;
    // Changes the queued copy. The frame must hold its length word, since four bytes are written
    // over its start.
    if (m_faults.length)
        std::memcpy(found->second.out.data() + start, &*m_faults.length, wordSize);
}

void FrameServer::Close(int client)
{
    auto found = m_clients.find(client);
    // Erasing it here would pull the client away from under Read, which may be running the
    // callback that called this.
    if (found != m_clients.end())
        found->second.isClosing = true;
}

void FrameServer::Serve(std::chrono::milliseconds time)
{
    const auto end = std::chrono::steady_clock::now() + time;
    // One round is done even with a time of 0, which then handles what is ready without waiting.
    do {
        RemoveClosed();
        std::vector<pollfd> waiting{{.fd = m_socket, .events = POLLIN}};
        std::vector<int> numbers;
        for (const auto& [number, client] : m_clients) {
            // Asks for POLLOUT just when something is queued. A socket can nearly always be
            // written to, so poll would otherwise return at once and the loop would spin.
            waiting.push_back(
                {.fd = client.socket, .events = static_cast<short>(client.out.empty() ? POLLIN : POLLIN | POLLOUT)});
            numbers.push_back(number);
        }
        // Rounded up, or the last part of a millisecond would become 0 and be spent spinning. It
        // is kept from going negative below, which would make poll wait without end.
        const auto left = std::chrono::ceil<std::chrono::milliseconds>(end - std::chrono::steady_clock::now());
        if (poll(waiting.data(), waiting.size(), std::max(0, static_cast<int>(left.count()))) <= 0)
            continue;
        if (waiting[0].revents != 0)
            Accept();
        // Goes by the numbers noted before poll, as Accept may have added a client that has no
        // entry in `waiting`. Entry i belongs to `waiting[i + 1]`, behind the listening socket.
        for (std::size_t i = 0; i < numbers.size(); ++i) {
            Client& client = m_clients.at(numbers[i]);
            if (waiting[i + 1].revents & POLLOUT)
                Write(client);
            // Errors and hang-ups go to Read as well, where recv tells what happened.
            if (waiting[i + 1].revents & ~POLLOUT)
                Read(numbers[i], client);
        }
    } while (std::chrono::steady_clock::now() < end);
    RemoveClosed();
}

void FrameServer::Accept()
{
    const int socket = accept4(m_socket, nullptr, nullptr, SOCK_NONBLOCK | SOCK_CLOEXEC);
    if (socket < 0)
        return;
    const int number = ++m_lastClient;
    // With `closeAfter` at 0 the client is marked before it has sent anything. It still gets
    // `opened`, and `closed` in the next clean-up.
    CloseAfterFault(m_clients[number] = {.socket = socket});
    opened(number);
}

void FrameServer::Read(int number, Client& client)
{
    char buffer[readSize];
    const ssize_t size = recv(client.socket, buffer, sizeof buffer, 0);
    if (size <= 0) {
        // Size 0 means that the other side has finished. EAGAIN and EINTR only mean that there is
        // nothing to read now.
        client.isClosing = size == 0 || (errno != EAGAIN && errno != EINTR);
        return;
    }
    client.in.append(buffer, static_cast<std::size_t>(size));
    std::size_t start = 0;
    // Takes every whole frame and leaves the rest for the next read. With 9 bytes, of which the
    // first frame has 4 + 3, `start` becomes 7 and 2 bytes remain. A length over the limit closes
    // at once, before its bytes are gathered.
    while (client.in.size() - start >= wordSize && !client.isClosing) {
        std::uint32_t length;
        std::memcpy(&length, client.in.data() + start, wordSize);
        client.isClosing = length > maxLength;
        if (client.isClosing || client.in.size() - start - wordSize < length)
            break;
        // The frame points into `client.in`, so it is good until the callback returns; the erase
        // below moves the bytes.
        received(number, {client.in.data() + start, wordSize + length});
        start += wordSize + length;
        ++client.frames;
        CloseAfterFault(client);
    }
    client.in.erase(0, start);
    // This holds up the thread, and with it the other clients.
    std::this_thread::sleep_for(std::chrono::milliseconds(m_faults.readPause));
}

void FrameServer::Write(Client& client)
{
    // What isn't sent stays queued for the next round: 10 bytes in pieces of 4 go out as 4, 4 and
    // 2.
    const std::size_t size = m_faults.pieces ? std::min(m_faults.pieces, client.out.size()) : client.out.size();
    // Without MSG_NOSIGNAL, writing to a closed connection would end the process by SIGPIPE.
    const ssize_t sent = send(client.socket, client.out.data(), size, MSG_NOSIGNAL);
    if (sent > 0)
        client.out.erase(0, static_cast<std::size_t>(sent));
    if (m_faults.pieces)
        std::this_thread::sleep_for(std::chrono::milliseconds(1));
}

void FrameServer::CloseAfterFault(Client& client) const
{
    // An empty `closeAfter` equals no number, so nothing happens without the option. An earlier
    // mark is kept.
    client.isClosing = client.isClosing || client.frames == m_faults.closeAfter;
}

void FrameServer::RemoveClosed()
{
    for (auto client = m_clients.begin(); client != m_clients.end();) {
        if (!client->second.isClosing) {
            ++client;
            continue;
        }
        const int number = client->first;
        close(client->second.socket);
        client = m_clients.erase(client);
        // Called after the erase, so a Send to this number from the callback finds nobody.
        closed(number);
    }
}
