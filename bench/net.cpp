// What it costs scripts to read and write messages, and to get them from a server, beside the same written by hand.

#include "engine/core/core.h"
#include "engine/core/log.h"
#include "net/game/ec_game_session.h"
#include "net/net.h"
#include "script/engine/engine_classes.h"
#include "scripts.h"

#include <netinet/tcp.h>
#include <sys/socket.h>

namespace net {
namespace {

using namespace bench;

OctetsStream& StreamByHand(lua_State* L)
{
    return SelfByHand<OctetsStream>(L, "StreamByHand");
}

// One template serves the three reading methods that main registers. A Lua number is a double and
// holds every 32-bit integer exactly.
template <class T>
int ReadByHand(lua_State* L)
{
    lua_pushnumber(L, StreamByHand(L).unmarshal<T>());
    return 1;
}

int WriteByHand(lua_State* L)
{
    StreamByHand(L).marshal(static_cast<std::int32_t>(luaL_checkinteger(L, 2)));
    return 0;
}

int WriteCompactByHand(lua_State* L)
{
    StreamByHand(L).compact_uint32(static_cast<std::uint32_t>(luaL_checknumber(L, 2)));
    // Dropping the argument leaves the stream itself on top, so the method returns it and calls
    // can be chained.
    lua_settop(L, 1);
    return 1;
}

// Reads one movement in the order of its bytes and answers 8 values: the id, four floats, an
// integer, a float and another integer. The order of the reads is the format, so it can't be
// changed on its own.
int MoveByHand(lua_State* L)
{
    OctetsStream& stream = StreamByHand(L);
    const auto uuid = stream.unmarshal_compress<std::uint64_t>();
    // The id goes to Lua as a string of its 8 raw bytes, because a double holds whole numbers
    // exactly only up to 2^53.
    lua_pushlstring(L, reinterpret_cast<const char*>(&uuid), sizeof uuid);
    for (int i = 0; i < 4; ++i)
        lua_pushnumber(L, stream.unmarshal<float>());
    lua_pushinteger(L, stream.unmarshal_compress<std::int32_t>());
    lua_pushnumber(L, stream.unmarshal<float>());
    // The cast makes values from 2^31 on negative: 4294967295 arrives as -1.
    lua_pushinteger(L, static_cast<std::int32_t>(stream.unmarshal_compress<std::uint32_t>()));
    return 8;
}

/// A server on loopback with two clients: the session hub, and a bare socket.
class Server
{
public:
    // Connects and accepts one client after the other, so that each accepted socket is known to
    // belong to the bare client or to the hub. One thread can do both ends, since the system
    // completes a connection to a listening socket before it is accepted.
    Server()
    {
        const Descriptor listener(socket(AF_INET, SOCK_STREAM, 0));
        sockaddr_in address{.sin_family = AF_INET, .sin_addr = {htonl(INADDR_LOOPBACK)}};
        socklen_t size = sizeof address;
        bind(listener.Get(), reinterpret_cast<sockaddr*>(&address), size);
        listen(listener.Get(), 2);
        // The address was bound with port 0, which lets the system choose a free one. This reads
        // the chosen port back, and both clients connect to it.
        getsockname(listener.Get(), reinterpret_cast<sockaddr*>(&address), &size);
        connect(m_client.Get(), reinterpret_cast<const sockaddr*>(&address), size);
        m_toClient = Descriptor(accept(listener.Get(), nullptr, nullptr));
        ECGameSession::Instance().ConnectToServer("127.0.0.1", ntohs(address.sin_port));
        m_toHub = Descriptor(accept(listener.Get(), nullptr, nullptr));
        for (const Descriptor* each : {&m_toClient, &m_toHub}) {
            const int on = 1;
            // Without this the system may hold back a small frame until earlier data is
            // acknowledged, and that wait would be in the measured time.
            setsockopt(each->Get(), IPPROTO_TCP, TCP_NODELAY, &on, sizeof on);
        }
    }

    void SendToHub(std::string_view frames) { send(m_toHub.Get(), frames.data(), frames.size(), 0); }
    // The same thread reads the bare client only after this returns, so the frames sent at once
    // must fit into the buffers of the connection, or send would block.
    void SendToClient(std::string_view frames) { send(m_toClient.Get(), frames.data(), frames.size(), 0); }

    /// Makes the next frame that the bare socket gets the stream's content.
    void Receive(OctetsStream& stream, std::size_t size)
    {
        // Moves the rest to the front only when it is less than a frame, not after every frame. Of
        // 65,536 bytes, 655 frames of 100 are taken first, then the last 36 bytes move.
        if (m_received.size() - m_taken < size) {
            m_received.erase(0, m_taken);
            m_taken = 0;
        }
        // TCP keeps no borders between frames: one recv may bring a part of a frame or hundreds of
        // them, so this goes on until a whole one is there.
        while (m_received.size() < m_taken + size) {
            char buffer[65536];
            m_received.append(buffer, static_cast<std::size_t>(recv(m_client.Get(), buffer, sizeof buffer, 0)));
        }
        stream.replace({m_received.data() + m_taken, size});
        stream.position(0);
        m_taken += size;
    }

private:
    Descriptor m_client{socket(AF_INET, SOCK_STREAM, 0)};
    Descriptor m_toClient;
    Descriptor m_toHub;
    std::string m_received;
    std::size_t m_taken = 0;   // bytes of it
};

constexpr int frameSize = 100;
// Lua calls ReceiveByHand with nothing but its state, so the server is found through this pointer.
// MeasureFrames sets it before a script can call receive.
Server* server;

int ReceiveByHand(lua_State* L)
{
    server->Receive(StreamByHand(L), frameSize);
    return 0;
}

// Times single calls on one stream that scripts see twice: as the engine's object and as the class
// written by hand. Both sides therefore work on the same bytes.
void MeasureCodec(lua_State* L)
{
    // With all bytes 1 a compressed number takes a single byte, so a movement is 3 of those and 5
    // floats of 4 bytes, together 23.
    constexpr int size = 23 * callCount;   // as many movements
    const auto stream = std::make_shared<OctetsStream>(std::string(size, '\1'));
    script::Push(L, stream);
    lua_setglobal(L, "stream");
    PushByHand(L, "StreamByHand", stream.get());
    lua_setglobal(L, "streamByHand");
    auto measure = [&](const std::string& what, const std::string& call, const std::string& callByHand) {
        auto calls = [&](const std::string& object, const std::string& each) {
            // The script is built once, when the lambda is made, and stays out of the time. Each
            // run starts at position 0 with the full length again, whatever the run before has
            // read or written; otherwise reads would run past the end.
            return [&stream, run = Calls(L, object, each)] {
                stream->position(0);
                stream->resize(size);
                run();
            };
        };
        Report(lua + what, BestTimes(calls("stream", call), calls("streamByHand", callByHand)) / callCount,
               "written by hand", {.times = 1.5});
    };
    for (const std::string call : {"o:unmarshal_int()", "o:marshal_int(i)", "o:compact_uint32(i)"})
        measure("codec call, " + call, call, call);
    measure("movement of 8 values", "GameUtil.ParseMoveProtocol(o)", "o:move()");
}

// Times frames on their way from a socket into a script. Each timed run sends its frames first and
// then lets the script take exactly as many, so sending is part of the time on both sides.
void MeasureFrames(lua_State* L)
{
    OctetsStream frames;
    // The 4 bytes left out are those that marshal puts before the string for its length. Each
    // frame must come to exactly frameSize, because the batches are cut at multiples of 100.
    for (int i = 0; i < callCount; ++i)
        frames.marshal(std::string(frameSize - 4, '\1'));

    server = new Server;
    OctetsStream stream;
    PushByHand(L, "StreamByHand", &stream);
    lua_setglobal(L, "streamByHand");
    const std::string read = "o:unmarshal_uint() o:unmarshal_uint() o:unmarshal_int() o:unmarshal_float() "
                             "o:unmarshal_float() ";
    auto measure = [&](const std::string& what, int count, Limit limit) {
        const std::string number = std::to_string(count);
        const std::string_view sent = frames.View().substr(0, static_cast<std::size_t>(count * frameSize));
        // Asks the hub again and again until all frames have come, since one answer may hold none,
        // some or all of them. The streams are at the even places of the list, so the loop starts
        // at 2 and goes in steps of 2.
        const Script ours(L, "local hub = ECGameSession.Instance() return function() local left = " + number +
                                 " while left > 0 do local frames = hub:GetProtocols() or {} for i = 2, #frames, 2 do "
                                 "local o = frames[i] " +
                                 read + "left = left - 1 end end end");
        // Needs no such loop: receive returns only when a whole frame is in the stream.
        const Script byHand(L, "local o = streamByHand return function() for i = 1, " + number + " do o:receive() " +
                                   read + "end end");
        const Times times = BestTimes(
            [&] {
                server->SendToHub(sent);
                ours();
            },
            [&] {
                server->SendToClient(sent);
                byHand();
            });
        Report(what, times / count, "a bare socket and stream, written by hand", limit);
    };
    measure("frame of 100 bytes, socket to script, 5 reads", callCount, {.times = 6, .amount = 2e-6});
    measure("the same for a single one, from its last byte", 1, {.amount = 1e-3});
    ECGameSession::Instance().Close();
}

}   // namespace
}   // namespace net

int main()
{
    engine::Log::SetEcho(false);
    script::ScriptRegistry& r = script::ScriptRegistry::Instance();
    script::DescribeEngine(r);
    net::DescribeNet(r);
    lua_State* L = bench::StartScripts();
    // The reading and writing methods have the names of the engine's stream, so that the same
    // script text runs on both.
    bench::MakeClassByHand(L, "StreamByHand",
                           {{"unmarshal_int", net::ReadByHand<std::int32_t>},
                            {"unmarshal_uint", net::ReadByHand<std::uint32_t>},
                            {"unmarshal_float", net::ReadByHand<float>},
                            {"marshal_int", net::WriteByHand},
                            {"compact_uint32", net::WriteCompactByHand},
                            {"move", net::MoveByHand},
                            {"receive", net::ReceiveByHand}});
    // MeasureCodec calls GameUtil.ParseMoveProtocol, so the table must be there before it runs.
    r.RegisterTable(L, "GameUtil");
    net::MeasureCodec(L);
    net::MeasureFrames(L);
}
