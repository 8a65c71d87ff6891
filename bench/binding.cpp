// What a script's call into the client costs, beside the same call written by hand.

#include "engine/core/core.h"
#include "engine/core/scene/scene.h"
#include "scripts.h"

#include <cstdlib>

// Every allocation of the process, those of plain Lua included, comes through here to be counted.
extern "C" void* __libc_malloc(std::size_t size);
extern "C" void* __libc_realloc(void* block, std::size_t size);
static int allocations = 0;
void* malloc(std::size_t size) noexcept
{
    ++allocations;
    return __libc_malloc(size);
}
void* realloc(void* block, std::size_t size) noexcept
{
    ++allocations;
    return __libc_realloc(block, size);
}

namespace script {
namespace {

using namespace bench;

constexpr int objectCount = 5000;

struct Adder
{
    static void Describe(ClassRecord<Adder>& c)
    {
        c.Constructor<>();
        c.Method("Add", &Adder::Add);
    }
    double Add(double a, double b, double c) { return total += a + b + c; }
    double total = 0;
};

int AddByHand(lua_State* L)
{
    Adder& adder = SelfByHand<Adder>(L, "AdderByHand");
    lua_pushnumber(L, adder.Add(luaL_checknumber(L, 2), luaL_checknumber(L, 3), luaL_checknumber(L, 4)));
    return 1;
}

int MoveByHand(lua_State* L)
{
    auto number = [L](int position) { return static_cast<float>(luaL_checknumber(L, position)); };
    SelfByHand<GameObject>(L, "ObjectByHand").SetPosition({number(2), number(3), number(4)});
    return 0;
}

int SetPositionByHand(lua_State* L)
{
    GameObject& object = SelfByHand<GameObject>(L, "ObjectByHand");
    luaL_checktype(L, 2, LUA_TTABLE);
    lua_getfield(L, 2, "x");
    lua_getfield(L, 2, "y");
    lua_getfield(L, 2, "z");
    object.SetPosition({static_cast<float>(lua_tonumber(L, -3)), static_cast<float>(lua_tonumber(L, -2)),
                        static_cast<float>(lua_tonumber(L, -1))});
    return 0;
}

/// The same scene objects in the global lists `objects` and `objectsByHand`.
void MakeObjects(lua_State* L)
{
    MakeClassByHand(L, "ObjectByHand", {{"Move", MoveByHand}, {"SetPosition", SetPositionByHand}});
    lua_newtable(L);
    lua_newtable(L);
    for (int i = 1; i <= objectCount; ++i) {
        GameObject& object = GameObject::Create("object");
        Push(L, &object);
        lua_rawseti(L, -3, i);
        PushByHand(L, "ObjectByHand", &object);
        lua_rawseti(L, -2, i);
    }
    lua_setglobal(L, "objectsByHand");
    lua_setglobal(L, "objects");
}

/// A frame in which a script does `move` with each object o and a vector v.
Script Moves(lua_State* L, const std::string& objects, const std::string& move)
{
    return {L, "local v, objects = {x = 0, y = 0, z = 0}, " + objects +
                   " return function() v.x = v.x + 0.1 for i = 1, #objects do local o = objects[i] " + move +
                   " end end"};
}

/// What the work allocates: blocks of the process, and bytes of LuaJIT, which has memory of its own.
int CountAllocations(lua_State* L, const auto& work)
{
    auto count = [L] { return allocations + lua_gc(L, LUA_GCCOUNT, 0) * 1024 + lua_gc(L, LUA_GCCOUNTB, 0); };
    lua_gc(L, LUA_GCSTOP, 0);
    work();   // the first time, stacks may grow
    const int before = count();
    work();
    const int counted = count() - before;
    lua_gc(L, LUA_GCRESTART, 0);
    return counted;
}

void MeasureCalls(lua_State* L)
{
    wLua::L->DoString("adder = Adder.Adder()");
    MakeClassByHand(L, "AdderByHand", {{"Add", AddByHand}});
    Adder adder;
    PushByHand(L, "AdderByHand", &adder);
    lua_setglobal(L, "adderByHand");

    const Script method = Calls(L, "adder", "o:Add(1, 2, 3)");
    const Script methodByHand = Calls(L, "adderByHand", "o:Add(1, 2, 3)");
    Report(lua + "method with three numbers", BestTimes(method, methodByHand) / callCount, "written by hand",
           {.times = 1.5});

    GameObject& known = GameObject::Create("object");
    Push(L, &known);
    auto pushKnown = [&] {
        for (int i = 0; i < callCount; ++i) {
            Push(L, &known);
            lua_pop(L, 1);
        }
    };
    Report(lua + "push of an object that scripts hold", BestTimes(pushKnown, methodByHand) / callCount,
           "that method by hand", {.times = 1, .amount = 49e-9});
    const int allocated = CountAllocations(L, method) + CountAllocations(L, pushKnown);
    Report(lua + "heap allocations in 1,000 of each", {.ours = double(allocated)}, "", {}, Unit::Pieces);
}

void MeasureMoves(lua_State* L)
{
    MakeObjects(L);
    // The amount is what it takes elsewhere with a compiler for Lua, which our LuaJIT build is to beat.
    const std::string move = "o:Move(v.x, v.y, v.z)";
    Report(lua + "5,000 objects moved, " + move, BestTimes(Moves(L, "objects", move), Moves(L, "objectsByHand", move)),
           "written by hand", {.times = 1.3, .amount = 0.32e-3});
    Report(lua + "5,000 objects moved, o.position = v",
           BestTimes(Moves(L, "objects", "o.position = v"), Moves(L, "objectsByHand", "o:SetPosition(v)")),
           "a method by hand", {.times = 1.3});
}

}   // namespace
}   // namespace script

int main()
{
    using namespace script;
    DescribeCore(Registry::Instance());
    ScriptRegistry::Instance().Class<Adder>().Extend<GameObject>([](ClassRecord<GameObject>& c) {
        c.Method("Move", [](GameObject& object, float x, float y, float z) { object.SetPosition({x, y, z}); });
    });
    lua_State* L = bench::StartScripts();
    MeasureCalls(L);
    MeasureMoves(L);
}
