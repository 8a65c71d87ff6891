#include "engine/core/log.h"
#include "frame_server.h"
#include "net/game/ec_game_session.h"
#include "net/sessions/poll_io.h"

#include <gtest/gtest.h>

#include <atomic>
#include <cstring>
#include <functional>
#include <netdb.h>
#include <sys/resource.h>
#include <sys/socket.h>
#include <thread>
#include <unistd.h>

namespace net {
namespace {

using namespace std::chrono_literals;

bool WaitFor(const std::function<bool()>& condition)
{
    const auto deadline = std::chrono::steady_clock::now() + 10s;
    while (!condition()) {
        if (std::chrono::steady_clock::now() > deadline)
            return false;
        std::this_thread::sleep_for(1ms);
    }
    return true;
}

/// Listens on a free port of one of this machine's addresses.
struct Listener
{
    Listener(const char* host, int queue)
    {
        const addrinfo wanted{.ai_flags = AI_NUMERICHOST, .ai_socktype = SOCK_STREAM};
        addrinfo* found = nullptr;
        getaddrinfo(host, "0", &wanted, &found);
        size = found->ai_addrlen;
        std::memcpy(&address, found->ai_addr, size);
        freeaddrinfo(found);
        socket = MakeSocket(0);
        isOpen = bind(socket.Get(), Address(), size) == 0 && listen(socket.Get(), queue) == 0 &&
                 getsockname(socket.Get(), Address(), &size) == 0;
    }

    Descriptor MakeSocket(int flags) const { return Descriptor(::socket(address.ss_family, SOCK_STREAM | flags, 0)); }
    sockaddr* Address() { return reinterpret_cast<sockaddr*>(&address); }
    /// Lies in the same place for both families.
    int Port() { return ntohs(reinterpret_cast<sockaddr_in*>(&address)->sin_port); }

    Descriptor socket;
    sockaddr_storage address{};
    socklen_t size = 0;
    bool isOpen = false;
};

struct CountingManager final : Manager
{
    void OnAddSession(Session&) override { ++added; }
    void OnDelSession(Session&) override { ++ended; }
    void OnRecvProtocol(Session&, std::vector<CommonData> frames) override
    {
        for (const CommonData& frame : frames)
            received += frame.m_os->View();   // the poll thread has ended when this is read
        frameCount += static_cast<int>(frames.size());
    }

    std::atomic<int> added = 0;
    std::atomic<int> ended = 0;
    std::atomic<int> frameCount = 0;
    std::string received;
};

TEST(Session, GivesUpAServerThatDoesNotAnswer)
{
    Log::SetEcho(false);
    // A server whose queue is full lets further clients knock in vain.
    Listener server("127.0.0.1", 0);
    ASSERT_TRUE(server.isOpen);
    std::vector<Descriptor> queue;
    for (int i = 0; i < 4; ++i) {
        queue.push_back(server.MakeSocket(SOCK_NONBLOCK));
        connect(queue.back().Get(), server.Address(), server.size);
    }

    CountingManager manager;
    PollIO::Open(std::make_shared<Session>(manager, "127.0.0.1", server.Port(), 50ms));
    EXPECT_TRUE(WaitFor([&] { return manager.ended == 1; }));
    PollIO::CloseIO();
    EXPECT_EQ(manager.added, 0);
    EXPECT_EQ(manager.ended, 1);
}

TEST(Session, EndsWhenThereIsNoSocketForIt)
{
    Log::SetEcho(false);
    PollIO::Wake();   // makes what the thread itself needs
    CountingManager manager;
    // Once with sockets to spare: a sanitizer needs a descriptor when it first meets a class.
    PollIO::Open(std::make_shared<Session>(manager, "127.0.0.1", 1, 1h));
    ASSERT_TRUE(WaitFor([&] { return manager.ended == 1; }));
    rlimit files;
    ASSERT_EQ(getrlimit(RLIMIT_NOFILE, &files), 0);
    const int nextFree = Descriptor(dup(STDOUT_FILENO)).Get();
    const rlimit noMore{.rlim_cur = static_cast<rlim_t>(nextFree), .rlim_max = files.rlim_max};
    ASSERT_EQ(setrlimit(RLIMIT_NOFILE, &noMore), 0);
    PollIO::Open(std::make_shared<Session>(manager, "127.0.0.1", 1, 1h));
    EXPECT_TRUE(WaitFor([&] { return manager.ended == 2; }));
    setrlimit(RLIMIT_NOFILE, &files);
    PollIO::CloseIO();
    EXPECT_EQ(manager.added, 0);
}

TEST(Session, ReachesAServerByItsIPv6Address)
{
    Log::SetEcho(false);
    Listener server("::1", 1);
    if (!server.isOpen)
        GTEST_SKIP() << "this machine has no IPv6";
    CountingManager manager;
    PollIO::Open(std::make_shared<Session>(manager, "::1", server.Port(), 10s));
    EXPECT_TRUE(WaitFor([&] { return manager.added == 1; }));
    PollIO::CloseIO();
}

TEST(Session, FiltersWhatItSendsAndReceives)
{
    Log::SetEcho(false);
    Listener server("127.0.0.1", 1);
    ASSERT_TRUE(server.isOpen);
    CountingManager manager;
    auto session = std::make_shared<Session>(manager, "127.0.0.1", server.Port(), 10s);
    session->SetOSecurity("COMPRESSARCFOURSECURITY", "key");
    session->SetISecurity("DECOMPRESSARCFOURSECURITY", "key");
    std::string frame("\x84\3\0\0\7\0\0\0", 8);
    frame.resize(4 + 900, 'x');
    session->Send(frame);
    session->Send(frame);
    PollIO::Open(session);

    // The peer returns what it gets: the session reads what it has written.
    const Descriptor peer(accept(server.socket.Get(), nullptr, nullptr));
    std::string wire;
    EXPECT_TRUE(WaitFor([&] {
        char bytes[16];
        const ssize_t size = recv(peer.Get(), bytes, sizeof bytes, MSG_DONTWAIT);
        if (size > 0) {
            wire.append(bytes, static_cast<std::size_t>(size));
            send(peer.Get(), bytes, static_cast<std::size_t>(size), 0);
        }
        return manager.frameCount == 2;
    }));
    PollIO::CloseIO();
    EXPECT_EQ(manager.received, frame + frame);
    EXPECT_LT(wire.size(), 200u);
}

TEST(ECGameSession, KeepsConnectionsAlive)
{
    Log::SetEcho(false);
    std::atomic<bool> isOver = false;
    std::atomic<int> received = 0;
    std::string frame;
    FrameServer server;
    server.received = [&](int, std::string_view bytes) {
        frame = bytes;
        ++received;
    };
    std::thread thread([&] {
        while (!isOver)
            server.Serve(1ms);
    });

    ECGameSession& hub = ECGameSession::Instance();
    for (int round = 1; round <= 2; ++round) {
        hub.ConnectToServer("127.0.0.1", server.Port());
        if (round == 1)
            PollIO::Repeat(5ms, [&] { hub.SendKeepAlive(); });   // rather than every 14 s, from now on
        EXPECT_TRUE(WaitFor([&] { return received >= 3 * round; }));
        hub.Close();
    }
    isOver = true;
    thread.join();
    EXPECT_EQ(frame, std::string("\x08\0\0\0\0\0\0\0\x10\0\0\0", 12));
}

}   // namespace
}   // namespace net
