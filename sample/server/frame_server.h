#pragma once

#include <chrono>
#include <cstdint>
#include <functional>
#include <map>
#include <optional>
#include <string>
#include <string_view>

/// What real networks do to a client. None of it unless it is switched on.
struct Faults
{
    /// Takes the options that are meant; false for any other option.
    bool ReadOption(const std::string& option, const std::string& value);

    std::optional<int> closeAfter;         // --close-after N    hangs up when it has got N frames; 0: at once
    bool isSilent = false;                 // --silent 1         sends nothing
    int readPause = 0;                     // --read-pause MS    rests after each 4096 bytes that it reads
    std::size_t pieces = 0;                // --pieces N         sends N bytes at a time, a millisecond apart
    std::optional<std::uint32_t> length;   // --length N         writes N into the length word of all it sends
};

/// Accepts clients on a port of this machine and exchanges frames with them: a little-endian length word, then as many
/// bytes. All calls and callbacks belong to one thread; a callback may send and close as it likes.
class FrameServer
{
public:
    /// 0: any free port.
    explicit FrameServer(int port = 0, Faults faults = {});
    FrameServer(const FrameServer&) = delete;
    ~FrameServer();

    int Port() const { return m_port; }

    // Clients are numbered from 1; frames are whole, from the length word on.
    std::function<void(int client)> opened = [](int) {};
    std::function<void(int client, std::string_view frame)> received = [](int, std::string_view) {};
    std::function<void(int client)> closed = [](int) {};

    void Send(int client, std::string_view frame);
    /// What wasn't sent yet is lost.
    void Close(int client);

    /// Does what there is to do, and waits for more until the time is over.
    void Serve(std::chrono::milliseconds time);

private:
    struct Client
    {
        int socket;
        std::string in;
        std::string out;
        int frames = 0;
        bool isClosing = false;
    };

    void Accept();
    void Read(int number, Client& client);
    void Write(Client& client);
    void CloseAfterFault(Client& client) const;
    void RemoveClosed();

    const Faults m_faults;
    int m_socket;
    int m_port = 0;
    int m_lastClient = 0;
    std::map<int, Client> m_clients;
};
