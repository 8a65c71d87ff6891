// What it costs scripts to read and write messages, beside the same written by hand on Lua's C interface.

#include "net/net.h"
#include "client/lua/engine_classes.h"
#include "client/lua/lua_static.h"
#include "engine/core/core.h"
#include "net/octets_stream.h"

#include <benchmark/benchmark.h>

namespace net {
namespace {

int ReadByHand(lua_State* L)
{
    auto* stream = *static_cast<OctetsStream**>(luaL_checkudata(L, 1, "ByHand"));
    lua_pushinteger(L, stream->unmarshal<std::int32_t>());
    return 1;
}

int WriteByHand(lua_State* L)
{
    auto* stream = *static_cast<OctetsStream**>(luaL_checkudata(L, 1, "ByHand"));
    stream->marshal(static_cast<std::int32_t>(luaL_checkinteger(L, 2)));
    return 0;
}

lua_State* State()
{
    static lua_State* state = [] {
        DescribeCore(Registry::Instance());
        client::ScriptRegistry& r = client::ScriptRegistry::Instance();
        client::DescribeEngineClasses(r);
        DescribeNet(r);
        client::wLua::L = new client::LuaState;
        client::wLua::L->RegisterCSFuncs();
        lua_State* L = client::wLua::L->L();
        client::LuaStatic::MakeObjectReferenceTable(L);
        return L;
    }();
    return state;
}

/// A thousand codec calls at a time, on a stream that scripts hold as it is or as a bare userdata.
void RunCodec(benchmark::State& state, const std::string& call, bool byHand)
{
    lua_State* L = State();
    auto stream = std::make_shared<OctetsStream>(std::string(4000, '\1'));
    if (byHand) {
        *static_cast<OctetsStream**>(lua_newuserdata(L, sizeof(void*))) = stream.get();
        if (luaL_newmetatable(L, "ByHand")) {
            lua_pushvalue(L, -1);
            lua_setfield(L, -2, "__index");
            lua_pushcfunction(L, ReadByHand);
            lua_setfield(L, -2, "unmarshal_int");
            lua_pushcfunction(L, WriteByHand);
            lua_setfield(L, -2, "marshal_int");
        }
        lua_setmetatable(L, -2);
    } else {
        client::Push(L, stream);
    }
    luaL_loadstring(L, ("local o = ... return function() for i = 1, 1000 do " + call + " end end").c_str());
    lua_insert(L, -2);
    lua_call(L, 1, 1);
    for (auto _ : state) {
        stream->position(0);
        stream->resize(4000);
        lua_pushvalue(L, -1);
        lua_call(L, 0, 0);
    }
    lua_pop(L, 1);
    state.SetItemsProcessed(state.iterations() * 1000);
}
BENCHMARK_CAPTURE(RunCodec, ReadByHand, "o:unmarshal_int()", true);
BENCHMARK_CAPTURE(RunCodec, Read, "o:unmarshal_int()", false);
BENCHMARK_CAPTURE(RunCodec, WriteByHand, "o:marshal_int(i)", true);
BENCHMARK_CAPTURE(RunCodec, Write, "o:marshal_int(i)", false);

}   // namespace
}   // namespace net

BENCHMARK_MAIN();
