#include "devtools/console/klar_tcp_server.h"
#include "engine/core/log.h"
#include "engine/device/network.h"
#include "fuzz.h"
#include "plain_socket.h"
#include "script/entry_point_settings.h"
#include "scripts.h"

#include <gmock/gmock.h>

using namespace devtools;
using namespace engine;
using script::RunChunk;
using testing::ElementsAre;
using testing::HasSubstr;
using testing::StrEq;
using testing::ThrowsMessage;

namespace {

const auto Framed = PlainSocket::Frame;
std::function<void()> onAct;

const bool actAdded =
    AddToScripts([](script::ScriptRegistry& r) { r.Table("GameUtil").Function("Act", [] { onAct(); }); });

class Console : public WithScripts
{
protected:
    explicit Console(std::string secret = {}) : server(std::move(secret))
    {
        Log::SetEcho(false);
        port = server.Start("127.0.0.1", 0).Listeners()[0]->Port();
    }
    ~Console() override
    {
        PretendNetworkInterfaces({});
        Log::SetEcho(true);
    }

    bool Serve(const std::function<bool()>& isDone)
    {
        return Eventually([&] {
            server.Update();
            return isDone();
        });
    }
    /// Takes what has come once it is so many bytes, or the connection is closed.
    std::string Receive(PlainSocket& peer, std::size_t size = SIZE_MAX)
    {
        EXPECT_TRUE(Serve([&] {
            peer.Read();
            return peer.received.size() >= size || peer.isClosed;
        }));
        return std::exchange(peer.received, {});
    }
    void ExpectReply(PlainSocket& peer, const std::string& chunk, const std::string& reply)
    {
        peer.Send(Framed(chunk));
        EXPECT_EQ(Receive(peer, 4 + reply.size()), Framed(reply)) << chunk;
    }

    KlarTcpServer server;
    int port = 0;
};

TEST_F(Console, RepliesWithWhatWasPrintedAndWhyItFailed)
{
    PlainSocket peer(port);
    const std::pair<std::string, std::string> cases[] = {
        {"", ""},
        {"x = 6 return x", ""},
        {"print(x * 7, nil) warn('not this') print()", "42\tnil\n\n"},
        {"print('héllo 世界', #'世')", "héllo 世界\t3\n"},
        {"print('a\\0b')", std::string("a\0b\n", 4)},
        {"coroutine.wrap(function() print('inside') end)()", "inside\n"},
        {"print(1) )", "[string \"chunk\"]:1: unexpected symbol near ')'"},
        {"error({})", "(the error value is a table)"},
    };
    const int top = lua_gettop(script::wLua::L->L());
    for (bool logsPrints : {false, true}) {
        script::EntryPointSettings::EnableLuaPrint = logsPrints;
        for (const auto& [chunk, reply] : cases)
            ExpectReply(peer, chunk, reply);
    }
    EXPECT_EQ(lua_gettop(script::wLua::L->L()), top);

    RunChunk("print('between two chunks')");
    peer.Send(Framed("print('before') error('broken')"));
    peer.EndSending();
    EXPECT_THAT(Receive(peer).substr(4), testing::StartsWith("before\n[string \"chunk\"]:1: broken\nstack traceback:"));
}

TEST_F(Console, FramesMayBeSplitAndJoinedAtEveryByte)
{
    PlainSocket peer(port), other(port);
    const std::string bytes = Framed("print('é')") + Framed("") + Framed("print(2)");
    const std::string replies = Framed("é\n") + Framed("") + Framed("2\n");
    for (std::size_t cut = 0; cut <= bytes.size(); ++cut) {
        peer.Send(bytes.substr(0, cut));
        ExpectReply(other, "print('meanwhile')", "meanwhile\n");
        peer.Send(bytes.substr(cut));
        ASSERT_EQ(Receive(peer, replies.size()), replies) << cut;
    }
    EXPECT_EQ(server.ConnectedClientsCount(), 2);
}

TEST_F(Console, WholeChunksOfAPeerThatClosesRunInTheNextFrame)
{
    const std::string chunk = Framed("runs = runs + 1");
    const std::string bytes = chunk + chunk;
    for (std::size_t cut = 0; cut <= bytes.size(); ++cut) {
        RunChunk("runs = 0");
        std::optional<PlainSocket> peer(port);
        ASSERT_TRUE(Eventually([&] { return server.ConnectedClientsCount() == 1; }));
        peer->Send(bytes.substr(0, cut));
        cut % 2 ? peer.reset() : peer->EndSending();
        ASSERT_TRUE(Eventually([&] { return server.ConnectedClientsCount() == 0; }));
        server.Update();
        const std::size_t whole = cut / chunk.size();
        ASSERT_EQ(RunChunk("return runs"), std::to_string(whole)) << cut;
        if (peer) {
            ASSERT_EQ(Receive(*peer), std::string(4 * whole, '\0')) << cut;
        }
    }
}

TEST_F(Console, APeerThatSendsNonsenseIsDroppedAlone)
{
    PlainSocket good(port);
    for (const std::string& nonsense : {PlainSocket::Length(-1), PlainSocket::Length(INT32_MIN),
                                        PlainSocket::Length((16 << 20) + 1), std::string("GET / HTTP/1.1\r\n\r\n")}) {
        PlainSocket bad(port);
        bad.Send(Framed("print(1)") + nonsense);
        EXPECT_EQ(Receive(bad), Framed("1\n"));
    }
    Fuzz fuzz(200);
    while (fuzz.NextRound()) {
        PlainSocket bad(port);
        bad.Send(fuzz.Below(2) ? fuzz.Bytes(fuzz.Below(100)) : fuzz.Damaged(Framed("local a = 1") + Framed("")));
        bad.EndSending();
        Receive(bad);
        ExpectReply(good, "print('served')", "served\n");
    }
    EXPECT_EQ(server.ConnectedClientsCount(), 1);
}

TEST_F(Console, TheLargestChunksRunAndAFloodTakesSeveralFrames)
{
    PlainSocket peer(port);
    std::string largest = "print('large') --";
    largest.resize(16 << 20, '-');
    std::jthread sender([&] { peer.Send(Framed(largest) + Framed(largest)); });
    EXPECT_EQ(Receive(peer, 20), Framed("large\n") + Framed("large\n"));
    sender.join();

    RunChunk("runs = 0");
    std::string flood;
    for (int i = 0; i < 2500; ++i)
        flood += Framed("runs = runs + 1");
    peer.Send(flood);
    peer.EndSending();
    ASSERT_TRUE(Eventually([&] { return server.ConnectedClientsCount() == 0; }));
    server.Update();
    EXPECT_NE(RunChunk("return runs"), "2500");
    EXPECT_EQ(Receive(peer), std::string(4 * 2500, '\0'));
}

TEST_F(Console, APeerThatNeverReadsWaitsAloneUntilItIsTooFarBehind)
{
    script::EntryPointSettings::EnableLuaPrint = false;
    RunChunk("runs = 0 megabyte = ('x'):rep(2 ^ 20)");
    PlainSocket deaf(port), good(port);
    auto ask = [&](int count) {
        for (int i = 0; i < count; ++i)
            deaf.Send(Framed("runs = runs + 1 print(megabyte)"));
    };
    ask(15);
    ASSERT_TRUE(Serve([] { return RunChunk("return runs") == "15"; }));
    ExpectReply(good, "print('served')", "served\n");
    EXPECT_EQ(server.ConnectedClientsCount(), 2);
    ask(200);
    EXPECT_TRUE(Serve([&] { return server.ConnectedClientsCount() == 1; }));
    ExpectReply(good, "print(runs < 215)", "true\n");
    script::EntryPointSettings::EnableLuaPrint = true;
}

TEST_F(Console, AChunkMayRunAFrameCloseItsConnectionOrStopTheServer)
{
    const std::string chunks = Framed("last = 1 print(1) GameUtil.Act()") + Framed("last = 2");
    PlainSocket first(port);
    onAct = [&] {
        EXPECT_TRUE(server.console_receive);
        server.Update();
    };
    first.Send(chunks);
    EXPECT_EQ(Receive(first, 10), Framed("1\n") + Framed(""));
    EXPECT_FALSE(server.console_receive);

    onAct = [&] { server.Listeners()[0]->ConnectedClients()[0]->Close(); };
    first.Send(chunks);
    EXPECT_EQ(Receive(first), "");
    EXPECT_EQ(RunChunk("return last"), "1");

    PlainSocket second(port);
    onAct = [&] { server.Stop(); };
    second.Send(Framed("last = 0") + chunks);
    EXPECT_EQ(Receive(second), Framed(""));
    EXPECT_EQ(RunChunk("return last"), "1");
    EXPECT_FALSE(server.IsStarted());
    EXPECT_TRUE(PlainSocket(port).isClosed);

    server.Start("127.0.0.1", port);
    PlainSocket third(port);
    ExpectReply(third, "print(3)", "3\n");
    server.Listeners()[0]->StartThread();
    ExpectReply(third, "print(4)", "4\n");
}

TEST_F(Console, BroadcastsAndRepliesAreSentAsTheyAre)
{
    PlainSocket first(port), second(port);
    ASSERT_TRUE(Eventually([&] { return server.ConnectedClientsCount() == 2; }));
    server.BroadcastBytes("\xff");
    server.BroadcastLine("");
    server.BroadcastLine("a");
    server.BroadcastLine("b\x13");
    server.StringEncoder = "GBK";
    server.Broadcast("世");
    for (PlainSocket* peer : {&first, &second})
        EXPECT_EQ(Receive(*peer, 7), "\xff"
                                     "a\x13"
                                     "b\x13\xca\xc0");

    Message message{" é\r\n", server.Listeners()[0]->ConnectedClients()[0]};
    EXPECT_EQ(message.MessageString(), " é\r\n");
    message.autoTrim = true;
    message.ReplyLine("");
    message.Reply(message.MessageString());
    message.ReplyLine("c");
    EXPECT_EQ(Receive(first, 4), "éc\x13");
}

TEST_F(Console, AddressesAreRanked)
{
    PretendNetworkInterfaces({{
        {.name = "off", .addresses = {{"10.9.9.9"}}, .gateway = "10.9.9.1"},
        {.name = "lo", .isUp = true, .addresses = {{"127.0.0.1"}, {"::1", true}}},
        {.name = "usb", .isUp = true, .addresses = {{"169.254.1.1"}, {"fd00::2", true}, {"10.0.0.2"}}},
        {.name = "wlan", .isUp = true, .addresses = {{"fd00::1", true}, {"192.168.1.5"}}, .gateway = "192.168.1.1"},
        {.name = "modem", .isUp = true, .addresses = {{"10.0.0.1"}, {"10.0.0.2"}}, .gateway = "10.0.0.254"},
    }});
    std::vector<std::string> ranked;
    for (const std::string& address : KlarTcpServer::GetIPAddresses())
        ranked.push_back(address + " " + std::to_string(KlarTcpServer::RankIpAddress(address)));
    EXPECT_THAT(ranked, ElementsAre("192.168.1.5 2100", "fd00::1 2000", "10.0.0.2 1100", "10.0.0.1 1100",
                                    "fd00::2 1000", "127.0.0.1 300", "::1 300", "169.254.1.1 0"));
}

TEST_F(Console, APortThatIsTaken)
{
    KlarTcpServer second;
    PretendNetworkInterfaces({{{.isUp = true, .addresses = {{"127.0.0.1"}}}}});
    EXPECT_THAT([&] { second.Start(port); },
                ThrowsMessage<std::runtime_error>(StrEq("Port was already occupied for all network interfaces")));
    EXPECT_FALSE(second.Start(port, AddressFamily::InterNetwork).IsStarted());

    PretendNetworkInterfaces({{{.isUp = true, .addresses = {{"127.0.0.1"}, {"127.0.0.2"}}}}});
    EXPECT_THAT(
        [&] { second.Start(port, false); },
        ThrowsMessage<std::runtime_error>(StrEq("Port was already occupied for one or more network interfaces.")));
    EXPECT_FALSE(second.Start(port, AddressFamily::InterNetworkV6).IsStarted());
    EXPECT_THAT(second.Start(port).GetListeningIPs(), ElementsAre("127.0.0.2"));
}

TEST_F(Console, OtherAddressesThanLoopbackNeedASecret)
{
    // The address that every machine has, and on which all its others answer.
    PretendNetworkInterfaces({{{.isUp = true, .addresses = {{"127.0.0.1"}, {"0.0.0.0"}}}}});
    KlarTcpServer open, guarded("secret");
    EXPECT_THAT(open.Start(0).Start(0, AddressFamily::InterNetwork).GetListeningIPs(), ElementsAre("127.0.0.1"));
    EXPECT_THROW(open.Start("0.0.0.0", 0), std::invalid_argument);
    EXPECT_TRUE(PlainSocket(open.Listeners()[0]->Port(), "127.0.0.2").isClosed);
    EXPECT_THAT(guarded.Start(0).GetListeningIPs(), ElementsAre("0.0.0.0", "127.0.0.1"));
    EXPECT_FALSE(PlainSocket(guarded.Listeners()[0]->Port(), "127.0.0.2").isClosed);
    EXPECT_THROW(KlarTcpServer(std::string(1025, 's')), std::invalid_argument) << "no peer could give it";
}

class GuardedConsole : public Console
{
protected:
    GuardedConsole() : Console(secret) {}
    inline static const std::string secret = "leak = 1;";   // would run as a chunk
};

TEST_F(GuardedConsole, OnlyPeersWithTheSecretAreServed)
{
    PlainSocket silent(port), slow(port);
    const std::string bytes = Framed(secret) + Framed("print(leak)");
    slow.Send(bytes.substr(0, 6));

    const std::string wrong[] = {Framed(""),
                                 Framed("leak = 2;"),
                                 Framed("leak = 1"),
                                 Framed(secret + secret),
                                 PlainSocket::Length(1025),
                                 PlainSocket::Length(-1)};
    for (const std::string& greeting : wrong) {
        PlainSocket stranger(port);
        stranger.Send(greeting + Framed(secret) + Framed("leak = 3"));
        EXPECT_EQ(Receive(stranger), "");
    }
    PlainSocket known(port);
    known.Send(bytes);
    EXPECT_EQ(Receive(known, 12), Framed("") + Framed("nil\n"));
    EXPECT_EQ(server.ConnectedClientsCount(), 1);
    server.Broadcast("news");
    EXPECT_EQ(Receive(known, 4), "news");

    // Their time runs out; that of a peer who has passed doesn't.
    EXPECT_EQ(Receive(silent), "");
    EXPECT_EQ(Receive(slow), "");
    ExpectReply(known, "print(leak)", "nil\n");
}

TEST_F(GuardedConsole, TheSecretMayBeSplitAndStrangersDoNotKeepItOut)
{
    std::vector<PlainSocket> strangers;
    for (int i = 0; i < 100; ++i)
        strangers.emplace_back(port);
    PlainSocket known(port);
    for (char byte : Framed(secret)) {
        known.Send({&byte, 1});
        std::this_thread::sleep_for(std::chrono::milliseconds(1));
    }
    EXPECT_EQ(Receive(known, 4), Framed(""));
    ExpectReply(known, "print(1)", "1\n");
}

}   // namespace
