// What it costs scripts to read and write messages, beside the same written by hand.

#include "net/net.h"
#include "client/lua/engine_classes.h"
#include "engine/core/core.h"
#include "net/octets_stream.h"
#include "scripts.h"

namespace net {
namespace {

using namespace bench;

int ReadByHand(lua_State* L)
{
    lua_pushinteger(L, SelfByHand<OctetsStream>(L, "StreamByHand").unmarshal<std::int32_t>());
    return 1;
}

int WriteByHand(lua_State* L)
{
    SelfByHand<OctetsStream>(L, "StreamByHand").marshal(static_cast<std::int32_t>(luaL_checkinteger(L, 2)));
    return 0;
}

void Run()
{
    lua_State* L = StartScripts();
    const auto stream = std::make_shared<OctetsStream>(std::string(4 * callCount, '\1'));
    client::Push(L, stream);
    lua_setglobal(L, "stream");
    MakeClassByHand(L, "StreamByHand", {{"unmarshal_int", ReadByHand}, {"marshal_int", WriteByHand}});
    PushByHand(L, "StreamByHand", stream.get());
    lua_setglobal(L, "streamByHand");

    auto measure = [&](const std::string& call) {
        auto calls = [&](const std::string& object) {
            return [&stream, call = Calls(L, object, call)] {
                stream->position(0);
                stream->resize(4 * callCount);
                call();
            };
        };
        Report(lua + "codec call, " + call, BestTimes(calls("stream"), calls("streamByHand")) / callCount,
               "written by hand", {.times = 1.5});
    };
    measure("o:unmarshal_int()");
    measure("o:marshal_int(i)");
}

}   // namespace
}   // namespace net

int main()
{
    engine::DescribeCore(engine::Registry::Instance());
    client::ScriptRegistry& r = client::ScriptRegistry::Instance();
    client::DescribeEngineClasses(r);
    net::DescribeNet(r);
    net::Run();
}
