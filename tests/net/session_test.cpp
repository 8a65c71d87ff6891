/*
 * Runs sessions against local sockets, once with a server that never answers and once with one
 * that counts keep-alive frames. Sessions work on the poll thread and report to their manager
 * there, while the test waits on atomic counters and closes the polling before its last checks.
 */
#include "engine/core/log.h"
#include "frame_server.h"
#include "net/ec_game_session.h"
#include "net/poll_io.h"

#include <gtest/gtest.h>

#include <atomic>
#include <functional>
#include <sys/socket.h>
#include <thread>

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

// Counts in atomics, because the poll thread calls it while the test thread reads. It must outlive
// the polling, which holds a reference to it through the session.
struct CountingManager final : Manager
{
    void OnAddSession(Session&) override { ++added; }
    void OnDelSession(Session&) override { ++ended; }
    void OnRecvProtocol(Session&, std::vector<CommonData>) override {}

    std::atomic<int> added = 0;
    std::atomic<int> ended = 0;
};

TEST(Session, GivesUpAServerThatDoesNotAnswer)
{
    Log::SetEcho(false);
    // A server whose queue is full lets further clients knock in vain.
    const Descriptor listener(socket(AF_INET, SOCK_STREAM, 0));
    sockaddr_in address{.sin_family = AF_INET, .sin_addr = {htonl(INADDR_LOOPBACK)}};
    socklen_t size = sizeof address;
    ASSERT_EQ(bind(listener.Get(), reinterpret_cast<sockaddr*>(&address), size), 0);
    ASSERT_EQ(listen(listener.Get(), 0), 0);
    getsockname(listener.Get(), reinterpret_cast<sockaddr*>(&address), &size);
    std::vector<Descriptor> queue;
    // Nonblocking, since a connect to a full queue would hang the test itself. The descriptors
    // stay in the vector, because closing them would take these clients away again.
    for (int i = 0; i < 4; ++i) {
        queue.emplace_back(socket(AF_INET, SOCK_STREAM | SOCK_NONBLOCK, 0));
        connect(queue.back().Get(), reinterpret_cast<const sockaddr*>(&address), size);
    }

    CountingManager manager;
    PollIO::Open(std::make_shared<Session>(manager, "127.0.0.1", ntohs(address.sin_port), 50ms));
    EXPECT_TRUE(WaitFor([&] { return manager.ended == 1; }));
    PollIO::CloseIO();
    EXPECT_EQ(manager.added, 0);
    EXPECT_EQ(manager.ended, 1);
}

TEST(ECGameSession, KeepsConnectionsAlive)
{
    Log::SetEcho(false);
    std::atomic<bool> isOver = false;
    std::atomic<int> received = 0;
    std::string frame;
    FrameServer server;
    server.received = [&](int, std::string_view bytes) {
        // A plain string: the serving thread writes it, and the test reads it only after the join.
        frame = bytes;
        ++received;
    };
    std::thread thread([&] {
        while (!isOver)
            server.Serve(1ms);
    });

    ECGameSession& hub = ECGameSession::Instance();
    // Set once for both rounds, so the second shows that the repetition outlasts Close. The count
    // runs on too, hence three more frames for each round.
    PollIO::Repeat(5ms, [&] { hub.SendKeepAlive(); });   // rather than every 14 s
    for (int round = 1; round <= 2; ++round) {
        hub.ConnectToServer("127.0.0.1", server.Port());
        EXPECT_TRUE(WaitFor([&] { return received >= 3 * round; }));
        hub.Close();
    }
    isOver = true;
    thread.join();
    // Length 8 without its own four bytes, then id 0 and the number 16, low bytes first.
    EXPECT_EQ(frame, std::string("\x08\0\0\0\0\0\0\0\x10\0\0\0", 12));
}

}   // namespace
}   // namespace net
