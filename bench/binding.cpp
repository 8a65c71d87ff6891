// What a script's call into the client costs, beside the same call written by hand on Lua's C interface.

#include "client/lua/lua_static.h"
#include "client/lua/script_registry.h"
#include "engine/core/core.h"
#include "engine/core/scene.h"

#include <benchmark/benchmark.h>

namespace client {
namespace {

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
    auto* adder = static_cast<Adder*>(luaL_checkudata(L, 1, "ByHand"));
    lua_pushnumber(L, adder->Add(luaL_checknumber(L, 2), luaL_checknumber(L, 3), luaL_checknumber(L, 4)));
    return 1;
}

lua_State* State()
{
    static lua_State* state = [] {
        DescribeCore(Registry::Instance());
        ScriptRegistry::Instance().Class<Adder>();
        wLua::L = new LuaState;
        wLua::L->RegisterCSFuncs();
        lua_State* L = wLua::L->L();
        LuaStatic::MakeObjectReferenceTable(L);

        luaL_newmetatable(L, "ByHand");
        lua_pushvalue(L, -1);
        lua_setfield(L, -2, "__index");
        lua_pushcfunction(L, AddByHand);
        lua_setfield(L, -2, "Add");
        new (lua_newuserdata(L, sizeof(Adder))) Adder;
        lua_pushvalue(L, -2);
        lua_setmetatable(L, -2);
        lua_setglobal(L, "byHand");
        lua_settop(L, 0);
        wLua::L->DoString("bound = Adder.Adder()");
        return L;
    }();
    return state;
}

/// Calls the function that the chunk returns, over and over.
void RunReturned(benchmark::State& state, const std::string& chunk)
{
    lua_State* L = State();
    luaL_loadstring(L, chunk.c_str());
    lua_call(L, 0, 1);
    for (auto _ : state) {
        lua_pushvalue(L, -1);
        lua_call(L, 0, 0);
    }
    lua_pop(L, 1);
}

/// A thousand calls at a time, so that what is measured is the call.
void RunCalls(benchmark::State& state, const std::string& object)
{
    RunReturned(state, "local o = " + object + " return function() for i = 1, 1000 do o:Add(1, 2, 3) end end");
    state.SetItemsProcessed(state.iterations() * 1000);
}

void MethodByHand(benchmark::State& state)
{
    RunCalls(state, "byHand");
}
void MethodBound(benchmark::State& state)
{
    RunCalls(state, "bound");
}
BENCHMARK(MethodByHand);
BENCHMARK(MethodBound);

void PushKnownObject(benchmark::State& state)
{
    lua_State* L = State();
    GameObject& object = GameObject::Create("object");
    Push(L, &object);
    for (auto _ : state) {
        Push(L, &object);
        lua_pop(L, 1);
    }
    lua_pop(L, 1);
}
BENCHMARK(PushKnownObject);

int SetPositionByHand(lua_State* L)
{
    auto* object = *static_cast<GameObject**>(luaL_checkudata(L, 1, "MoverByHand"));
    luaL_checktype(L, 2, LUA_TTABLE);
    lua_getfield(L, 2, "x");
    lua_getfield(L, 2, "y");
    lua_getfield(L, 2, "z");
    object->SetPosition({static_cast<float>(lua_tonumber(L, -3)), static_cast<float>(lua_tonumber(L, -2)),
                         static_cast<float>(lua_tonumber(L, -1))});
    return 0;
}

/// A script moves 5,000 objects: `move` is what it does with object o and vector v.
void RunMoves(benchmark::State& state, const std::string& move, void (*push)(lua_State*, GameObject&))
{
    lua_State* L = State();
    lua_createtable(L, 5000, 0);
    for (int i = 1; i <= 5000; ++i) {
        push(L, GameObject::Create("object"));
        lua_rawseti(L, -2, i);
    }
    lua_setglobal(L, "objects");
    RunReturned(state, "local v, objects = {x = 0, y = 0, z = 0}, objects return function() v.x = v.x + 0.1 "
                       "for i = 1, 5000 do local o = objects[i] " +
                           move + " end end");
    Scene::Clear();
}

void ScriptMovesByHand(benchmark::State& state)
{
    RunMoves(state, "o:SetPosition(v)", [](lua_State* L, GameObject& object) {
        *static_cast<GameObject**>(lua_newuserdata(L, sizeof(void*))) = &object;
        if (luaL_newmetatable(L, "MoverByHand")) {
            lua_pushvalue(L, -1);
            lua_setfield(L, -2, "__index");
            lua_pushcfunction(L, SetPositionByHand);
            lua_setfield(L, -2, "SetPosition");
        }
        lua_setmetatable(L, -2);
    });
}
void ScriptMoves(benchmark::State& state)
{
    RunMoves(state, "o:set_position(v)", [](lua_State* L, GameObject& object) { Push(L, &object); });
}
void ScriptMovesByProperty(benchmark::State& state)
{
    RunMoves(state, "o.position = v", [](lua_State* L, GameObject& object) { Push(L, &object); });
}
BENCHMARK(ScriptMovesByHand);
BENCHMARK(ScriptMoves);
BENCHMARK(ScriptMovesByProperty);

void ObjectsMovedByHand(benchmark::State& state)
{
    std::vector<Matrix> matrices(5000);
    std::vector<Vector3> positions(5000);
    std::vector<Quaternion> rotations(5000, Quaternion::Identity());
    std::vector<Vector3> scales(5000, Vector3::One());
    for (auto _ : state) {
        for (std::size_t i = 0; i < matrices.size(); ++i) {
            positions[i].x += 0.1f;
            matrices[i] = Matrix::TRS(positions[i], rotations[i], scales[i]);
        }
        benchmark::DoNotOptimize(matrices.data());
        benchmark::ClobberMemory();
    }
}
BENCHMARK(ObjectsMovedByHand);

void ObjectsMoved(benchmark::State& state)
{
    State();
    std::vector<GameObject*> objects;
    for (int i = 0; i < 5000; ++i)
        objects.push_back(&GameObject::Create("object"));
    for (auto _ : state) {
        for (GameObject* object : objects) {
            Transform& transform = object->Transform();
            transform.SetLocalPosition(transform.LocalPosition() + Vector3{0.1f, 0, 0});
            benchmark::DoNotOptimize(transform.LocalToWorld());
        }
    }
    Scene::Clear();
}
BENCHMARK(ObjectsMoved);

}   // namespace
}   // namespace client

BENCHMARK_MAIN();
