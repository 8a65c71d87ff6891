// What a frame costs in which 100 of 10,000 script timers are due, beside calling their functions with Lua's own
// protected call.

#include "bench.h"
#include "engine/core/frame.h"
#include "foundation/start_up_object.h"
#include "foundation/time/ec_timer_list.h"

#include <vector>

namespace foundation {
namespace {

constexpr int duePerFrame = 100;
constexpr int frames = 100;          // of the timers' period
constexpr float frame = 1.0f / 64;   // seconds; floats add these up exactly

/// A function that counts its calls, as a registry reference.
int MakeFunction(lua_State* L)
{
    luaL_loadstring(L, "local n = 0 return function() n = n + 1 end");
    lua_call(L, 0, 1);
    return luaL_ref(L, LUA_REGISTRYINDEX);
}

void Run()
{
    script::wLua::L = new script::LuaState;
    lua_State* L = script::wLua::L->L();
    Time::FollowFrames();
    ECTimerList timers;
    std::vector<int> functions;
    for (int i = 0; i < frames; ++i) {
        Frame::Run(frame);
        for (int j = 0; j < duePerFrame; ++j) {
            timers.AddTimer(frame * frames, false, script::LuaReference(MakeFunction(L)));
            functions.push_back(MakeFunction(L));
        }
    }

    foundation::StartUpObject::CurTime = Time::Now();
    auto tick = [&] {
        for (int i = 0; i < frames; ++i) {
            foundation::StartUpObject::CurTime += frame;
            timers.Tick();
        }
    };
    auto call = [&] {
        for (int function : functions) {
            lua_rawgeti(L, LUA_REGISTRYINDEX, function);
            lua_pushnil(L);
            lua_pcall(L, 1, 0, 0);
        }
    };
    bench::Report("frame in which 100 of 10,000 timers are due", bench::BestTimes(tick, call) / frames,
                  "calling those 100 functions alone", {.times = 3});
}

}   // namespace
}   // namespace foundation

int main()
{
    foundation::Run();
}
