// The Lua console and the type tools.

#include "allocations.h"
#include "devtools/console/klar_tcp_server.h"
#include "devtools/types/type_utility.h"
#include "engine/core/log.h"
#include "scripts.h"

#include <ctime>

using namespace devtools;
using namespace engine;

namespace {

// The record's fields, but for its list, so that the class record and the baselines name the same ones.
// clang-format off
#define FIELDS(F)                                                                                                      \
    F(int, id) F(std::string, name) F(float, speed) F(bool, isBoss) F(int, level) F(Vector3, home) F(double, gold)     \
    F(std::string, title) F(int, health) F(int, mana) F(float, range) F(float, scale) F(bool, flies)                   \
    F(std::int64_t, owner) F(std::string, model) F(Vector3, size) F(int, camp) F(float, turn) F(double, weight)        \
    F(std::string, voice) F(int, loot) F(bool, swims) F(float, sight) F(int, armour) F(Vector2, icon) F(int, skill)    \
    F(float, delay) F(std::string, script) F(int, flags)
// clang-format on

struct Drop
{
    std::string item;
    int count = 0;
    float chance = 0;
    int level = 0;
};

// The list gives 29 fields and drops is the thirtieth, which makes the 30 fields that the reports
// speak of.
struct Monster
{
// The braces value-initialise each field, so numbers start at zero and the instance below has to
// name only two fields.
#define DECLARE(type, name) type name{};
    FIELDS(DECLARE)
    std::vector<Drop> drops;
};

// Kept out of line, so that the loop isn't merged into the lambda that times it.
[[gnu::noinline]] bool CompareByHand(const Monster& a, const Monster& b)
{
// Each field leaves a trailing && behind; the comparison of the two sizes after the list completes
// the expression.
#define COMPARE(type, name) a.name == b.name&&
    if (!(FIELDS(COMPARE) a.drops.size() == b.drops.size()))
        return false;
    // The sizes are equal from here on, so one index is valid in both lists.
    for (std::size_t i = 0; i < a.drops.size(); ++i) {
        const Drop &x = a.drops[i], &y = b.drops[i];
        if (x.item != y.item || x.count != y.count || x.chance != y.chance || x.level != y.level)
            return false;
    }
    return true;
}

// Assigns into what the target already holds. Once it has held a copy of the same source, the list
// and the strings have the room they need, and later runs measure the copying rather than the
// allocator.
[[gnu::noinline]] void CopyByHand(Monster& target, const Monster& source)
{
#define COPY(type, name) target.name = source.name;
    FIELDS(COPY)
    target.drops.resize(source.drops.size());
    for (std::size_t i = 0; i < source.drops.size(); ++i) {
        Drop& to = target.drops[i];
        const Drop& from = source.drops[i];
        to.item = from.item;
        to.count = from.count;
        to.chance = from.chance;
        to.level = from.level;
    }
}

void MeasureTypeTools()
{
    Registry::Instance().Class<Drop>([](ClassRecord<Drop>& c) {
        c.Field("item", &Drop::item).Field("count", &Drop::count);
        c.Field("chance", &Drop::chance).Field("level", &Drop::level);
    });
    Registry::Instance().Class<Monster>([](ClassRecord<Monster>& c) {
// The field's name serves twice, as the text it is registered under and as the member pointer, so
// the record can't drift from the struct.
#define DESCRIBE(type, name) c.Field(#name, &Monster::name);
        FIELDS(DESCRIBE)
        c.Field("drops", &Monster::drops);
    });
    Monster source{.name = "straw dummy", .model = "models/puppets/straw_dummy.prefab"};
    // Even records get a text of at least 29 characters, which outgrows the buffer inside common
    // string implementations; odd ones, such as "item 1", fit into it. Both kinds of string copy
    // are thus measured.
    for (int i = 0; i < 1000; ++i)
        source.drops.push_back(
            {(i % 2 ? "item " : "a rare item with the number ") + std::to_string(i), i, 0.5f, i % 60});
    Monster target = source;

    // Both functions are fetched before the clock runs, so the lookup isn't part of the figures.
    const auto& compare = TypeUtility::GetTypeCmp<Monster>();
    const auto& copy = TypeUtility::GetTypeClone<Monster>();
    // Only equal records make a comparison go through every field and all 1,000 drops; at a
    // difference it could stop early and look too fast.
    if (!compare(target, source))
        throw std::logic_error("the comparison would end early");
    bench::Report("compare 30 fields and 1,000 records",
                  bench::BestTimes([&] { bench::Use(compare(target, source)); },
                                   [&] { bench::Use(CompareByHand(target, source)); }),
                  "by hand, field by field", {.times = 4});
    bench::Report("copy 30 fields and 1,000 records",
                  bench::BestTimes([&] { copy(target, source); }, [&] { CopyByHand(target, source); }),
                  "by hand, field by field", {.times = 4});
    // The runs above have already filled the target with the same contents, so this counts what a
    // repeated copy allocates, not a first one.
    bench::ReportAllocations("allocations of both", [&] {
        copy(target, source);
        bench::Use(compare(target, source));
    });
}

// Connects to a port of this machine and blocks until that is done. The caller owns the returned
// socket.
Descriptor Connect(int port)
{
    const SocketAddresses address = FindSocketAddresses("127.0.0.1", port);
    Descriptor peer(socket(AF_INET, SOCK_STREAM, 0));
    if (connect(peer.Get(), address->ai_addr, address->ai_addrlen) != 0)
        ThrowSocketError("connect");
    return peer;
}

/// Processor time of all threads, while one of them sends the frame and this one receives it.
template <class Receive>
double SecondsToReceive(const Descriptor& peer, const std::string& frame, Receive receive)
{
    // std::clock counts the whole process, so the sender's work and that of a server's own threads
    // is included, while waiting costs nothing.
    const std::clock_t start = std::clock();
    // Sending needs a thread of its own: a frame of more than 1 MB may not fit into the socket's
    // buffers, and send would then wait for a reader that never gets its turn.
    std::thread sender([&] { send(peer.Get(), frame.data(), frame.size(), 0); });
    receive();
    // The join comes before the second look at the clock, so that the sender's share is complete.
    sender.join();
    return double(std::clock() - start) / CLOCKS_PER_SEC;
}

void MeasureConsole()
{
    lua_State* L = bench::StartScripts();
    // A long text compiles fastest, which leaves the most to the way there.
    const std::string frame = PackPackage("local text = [[" + std::string(1 << 20, 'x') + "]]");

    KlarTcpServer server;
    // Port 0 lets the system choose a free port, which is then asked of the listener.
    const Descriptor toConsole = Connect(server.Start("127.0.0.1", 0).Listeners()[0]->Port());
    const TcpListenerEx bare("127.0.0.1", 0);
    const Descriptor toBare = Connect(bare.Port());
    // The system completes the connection above while it waits in the listener's queue, so one
    // thread can connect first and accept afterwards.
    const Descriptor accepted(accept(bare.Socket(), nullptr, nullptr));

    std::string bytes(frame.size(), '\0');
    bench::Times times;
    for (int turn = 0; turn < 30; ++turn) {
        times.ours = std::min(times.ours, SecondsToReceive(toConsole, frame, [&] {
                                  // poll returns 0 when 2 ms pass without a reply, and only then
                                  // is the server updated again. The loop ends as soon as the
                                  // reply can be read.
                                  for (pollfd reply{toConsole.Get(), POLLIN}; poll(&reply, 1, 2) == 0;)
                                      server.Update();
                                  recv(toConsole.Get(), bytes.data(), FrameHeadSize, MSG_WAITALL);
                              }));
        times.baseline =
            std::min(times.baseline, SecondsToReceive(toBare, frame, [&] {
                         // A stream may deliver the frame in pieces; MSG_WAITALL waits for all of
                         // it, so the compiler below gets the whole text.
                         recv(accepted.Get(), bytes.data(), bytes.size(), MSG_WAITALL);
                         luaL_loadbuffer(L, bytes.data() + FrameHeadSize, bytes.size() - FrameHeadSize, "chunk");
                         // Loading leaves one value, a function or an error message, and popping
                         // it keeps the stack level over the 30 turns.
                         lua_pop(L, 1);
                     }));
    }
    bench::Report("console: a chunk of 1 MB, processor time", times, "a socket read and luaL_loadbuffer", {.times = 3});
}

}   // namespace

int main()
{
    Log::SetEcho(false);
    MeasureTypeTools();
    MeasureConsole();
}
