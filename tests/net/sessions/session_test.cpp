/*
 * Runs sessions through their whole life over local sockets: connecting or giving up, filtering,
 * changing filters in the middle, failing to write, and closing. The poll thread calls the
 * managers, and the test thread waits on their atomic counters. Plain members of a manager are
 * read only after CloseIO has ended that thread, which also has to come before the manager goes
 * out of scope.
 */
#include "engine/core/log.h"
#include "frame_server.h"
#include "net/game/ec_game_session.h"
#include "net/loopback.h"
#include "net/unused/passive_io.h"

#include <gtest/gtest.h>

#include <atomic>
#include <unistd.h>

// The linker sends every call of socket() here. A real limit on descriptors would starve the sanitizers too.
static std::atomic<bool> socketsRunOut = false;
// With the linker's wrap option, this name leads to the system's own socket function.
extern "C" int __real_socket(int domain, int type, int protocol);
extern "C" int __wrap_socket(int domain, int type, int protocol)
{
    if (!socketsRunOut)
        return __real_socket(domain, type, protocol);
    // What the system reports when a process has no descriptor left; callers look at errno, so the
    // return value alone would not do.
    errno = EMFILE;
    return -1;
}

namespace net {
namespace {

// Tells a session that never connected, which is aborted, from one that was added and later ended.
// It also gathers the bytes of the frames in the order they come in.
struct CountingManager final : Manager
{
    std::string Identification() const override { return "counting"; }
    void OnAddSession(Session&) override { ++added; }
    void OnDelSession(Session&) override { ++ended; }
    void OnAbortSession(Session&) override { ++aborted; }
    void OnRecvProtocol(Session&, Protocol& protocol) override
    {
        received += dynamic_cast<CommonData&>(protocol).m_os->View();   // the poll thread has ended when this is read
        ++frameCount;
    }

    std::atomic<int> aborted = 0;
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
    // These fill the queue and stay open to the end of the test. They are nonblocking, so that
    // they do not get stuck in the very wait that is tested.
    for (int i = 0; i < 4; ++i) {
        queue.push_back(server.MakeSocket(SOCK_NONBLOCK));
        connect(queue.back().Get(), server.Address(), server.size);
    }

    CountingManager manager;
    PollIO::Open(std::make_shared<Session>(manager, "127.0.0.1", server.Port(), 50ms));
    EXPECT_TRUE(WaitFor([&] { return manager.aborted == 1; }));
    PollIO::CloseIO();
    EXPECT_EQ(manager.added + manager.ended, 0);
    EXPECT_EQ(manager.aborted, 1);
}

TEST(Session, EndsWhenThereIsNoSocketForIt)
{
    Log::SetEcho(false);
    CountingManager manager;
    socketsRunOut = true;
    // Nothing needs to listen on port 1, since no socket is ever made. The limit of an hour is far
    // beyond WaitFor's ten seconds, so an abort seen here does not come from the time limit.
    PollIO::Open(std::make_shared<Session>(manager, "127.0.0.1", 1, 1h));
    EXPECT_TRUE(WaitFor([&] { return manager.aborted == 1; }));
    // Reset before anything else asks for a socket; the flag holds for the whole process.
    socketsRunOut = false;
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
    // Nobody accepts: the system completes the connection while it waits in the queue, and that is
    // enough for the session.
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
    // Both directions have the same key. The session's own output, sent back, is thus just what
    // its input filter can read.
    session->SetOSecurity("COMPRESSARCFOURSECURITY", "key");
    session->SetISecurity("DECOMPRESSARCFOURSECURITY", "key");
    // The length 0x0384 is 900, so the frame has 904 bytes: length, id 7 and 896 times x.
    std::string frame("\x84\3\0\0\7\0\0\0", 8);
    frame.resize(4 + 900, 'x');
    // Sent before there is a connection; the frames wait in the session until it is open.
    session->Send(frame);
    session->Send(frame);
    PollIO::Open(session);

    // The peer returns what it gets: the session reads what it has written.
    const Descriptor peer(accept(server.socket.Get(), nullptr, nullptr));
    std::string wire;
    EXPECT_TRUE(WaitFor([&] {
        // Small pieces tear codes and frames apart on the way back. The call does not wait for
        // data, so that WaitFor can look at the clock in between.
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
    // Unpacked, the two frames have 1808 bytes; far fewer on the wire show that they were
    // compressed before they were encrypted.
    EXPECT_LT(wire.size(), 200u);
}

/// The server's side: greets with a key in the clear, encrypts from the next byte on, and returns what it gets.
struct KeyServer final : Manager
{
    std::string Identification() const override { return "server"; }
    void OnAddSession(Session& session) override
    {
        peer = session.getPeerAddress();
        // The order matters: this frame must go out before the output filter is set, or the client
        // could not read the key. The next one follows at once and is encrypted already.
        session.Send(MakeFrame(PROTOCOL_KEYEXCHANGE, "key"));
        SetOSecurity(&session, "COMPRESSARCFOURSECURITY", "key");
        SetISecurity(&session, "ARCFOURSECURITY", "key");
        session.Send(MakeFrame(7, "right behind the key"));
    }
    void OnDelSession(Session&) override { ++ended; }
    void OnRecvProtocol(Session& session, Protocol& protocol) override { Send(&session, protocol); }

    std::string peer;
    std::atomic<int> ended = 0;
};

// Reads the first frame in the clear and takes its body as the key for both directions, matching
// the server's filters: its input is unpacked and decrypted, its output only encrypted. Then it
// sends a frame that the server returns.
struct KeyClient final : Manager
{
    std::string Identification() const override { return "client"; }
    void OnAddSession(Session&) override {}
    void OnDelSession(Session&) override {}
    void OnRecvProtocol(Session& session, Protocol& protocol) override
    {
        const std::string body(dynamic_cast<CommonData&>(protocol).m_os->View().substr(CommonData::HeaderSize));
        if (protocol.proto_id == PROTOCOL_KEYEXCHANGE) {
            // Holds from the next byte on. Encrypted bytes may have come in together with the key
            // frame, and they have to pass through this filter as well.
            SetISecurity(&session, "DECOMPRESSARCFOURSECURITY", body);
            SetOSecurity(&session, "ARCFOURSECURITY", body);
            session.Send(MakeFrame(8, "secret"));
        }
        bodies += body + '|';
        // Counted last, so that a full count means that the bodies are complete.
        ++count;
    }

    std::string bodies;
    std::atomic<int> count = 0;
};

TEST(PassiveIO, AcceptsASessionThatSwitchesItsFiltersOnInTheMiddle)
{
    Log::SetEcho(false);
    Listener listener("127.0.0.1", 4);
    ASSERT_TRUE(listener.isOpen);
    KeyServer server;
    // No listening session comes from this call here, so one is put together by hand below.
    EXPECT_EQ(Protocol::Server(server), nullptr);
    const auto listening = std::make_shared<Session>(server, "", 0, Session::NoTimeout);
    // The socket moves into the poll object. The listener keeps its copy of the address, which
    // Port and the later connects still use.
    PollIO::Register(std::make_shared<PassiveIO>(std::move(listener.socket), listening));

    KeyClient client;
    client.HostName = "127.0.0.1";
    client.Port = listener.Port();
    const std::shared_ptr<Session> session = Protocol::Client(client);
    EXPECT_GT(session->ID, listening->ID);
    // The three are the key, the frame right behind it and the returned secret. The session must
    // also have nothing left to send before it is closed.
    EXPECT_TRUE(WaitFor([&] { return client.count == 3 && session->NoMoreData(); }));
    EXPECT_EQ(session->getPeerAddress(), "127.0.0.1:" + std::to_string(listener.Port()));
    EXPECT_FALSE(server.Close(session.get())) << "it is another manager's";
    EXPECT_TRUE(client.Close(session.get()));
    // Once the session is gone, closing it again reports false.
    EXPECT_TRUE(WaitFor([&] { return server.ended == 1 && !client.Close(session.get()); }));

    listening->Close();
    // Closing takes effect on the poll thread, so new connections are tried until one is refused.
    EXPECT_TRUE(WaitFor([&] { return connect(listener.MakeSocket(0).Get(), listener.Address(), listener.size) != 0; }));
    PollIO::CloseIO();
    EXPECT_EQ(client.bodies, "key|right behind the key|secret|");
    EXPECT_TRUE(server.peer.starts_with("127.0.0.1:"));
}

TEST(Session, AFailedWriteIsNoError)
{
    Log::SetEcho(false);
    // Static, because the recorder captures nothing and can reach only such variables.
    static std::vector<LogKind> kinds;
    Log::SetRecorder([](LogKind kind, std::string_view text) {
        if (text.starts_with("127.0.0.1: "))
            kinds.push_back(kind);
    });
    // The server resets the connection before the first write.
    struct Resetting final : Manager
    {
        std::string Identification() const override { return {}; }
        void OnAddSession(Session& session) override
        {
            const Descriptor peer(accept(server.socket.Get(), nullptr, nullptr));
            // With a linger time of zero, closing sends a reset instead of a regular end. The peer
            // closes when this callback returns, and the bytes handed to Send are written after
            // that.
            const linger atOnce{.l_onoff = 1, .l_linger = 0};
            setsockopt(peer.Get(), SOL_SOCKET, SO_LINGER, &atOnce, sizeof atOnce);
            session.Send("bytes");
        }
        void OnDelSession(Session&) override { hasEnded = true; }

        Listener server{"127.0.0.1", 1};
        std::atomic<bool> hasEnded = false;
    } manager;
    PollIO::Open(std::make_shared<Session>(manager, "127.0.0.1", manager.server.Port(), 10s));
    EXPECT_TRUE(WaitFor([&] { return manager.hasEnded.load(); }));
    PollIO::CloseIO();
    // Taken off once the poll thread has ended and before the list is read. The list must then
    // hold one warning and no error.
    Log::SetRecorder(nullptr);
    EXPECT_EQ(kinds, std::vector{LogKind::Warning});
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
    // The second round shows that the repetition, set up once, also serves the connection made
    // after Close. The count is never reset, so each round waits for three more.
    for (int round = 1; round <= 2; ++round) {
        hub.ConnectToServer("127.0.0.1", server.Port());
        if (round == 1)
            PollIO::Repeat(5ms, [&] { hub.SendKeepAlive(); });   // rather than every 14 s, from now on
        EXPECT_TRUE(WaitFor([&] { return received >= 3 * round; }));
        hub.Close();
    }
    // The serving thread writes the frame, so it has to end before the frame is compared.
    isOver = true;
    thread.join();
    EXPECT_EQ(frame, std::string("\x08\0\0\0\0\0\0\0\x10\0\0\0", 12));
}

}   // namespace
}   // namespace net
