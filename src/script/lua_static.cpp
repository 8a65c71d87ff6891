#include "script/lua_static.h"

#include "engine/core/jobs/threads.h"
#include "engine/core/log.h"

#include <cassert>
#include <new>
#include <utility>

namespace script {

namespace {

constexpr std::size_t freeWeight = 4 << 20;   // bytes by which the weight may grow before the collector is urged
constexpr std::size_t smallestStep = 32 << 10;
constexpr std::size_t weightOfAnyObject = 256;   // itself, its counts and its entries in the table

}   // namespace

const char LuaStatic::s_mark = 0;

void LuaStatic::MakeObjectReferenceTable(lua_State* L)
{
    lua_newtable(L);
    lua_newtable(L);
    lua_pushliteral(L, "v");
    lua_setfield(L, -2, "__mode");
    lua_setmetatable(L, -2);
    m_WakeTableReference = luaL_ref(L, LUA_REGISTRYINDEX);

    lua_newtable(L);
    lua_pushcfunction(L, GameObjectGC);
    lua_setfield(L, -2, "__gc");
    s_plainTableReference = luaL_ref(L, LUA_REGISTRYINDEX);
}

bool LuaStatic::pushUserData(lua_State* L, const void* identity, const ClassInfo& root)
{
    auto known = luaObjs.find({identity, &root});
    // A new object may lie where a destroyed one lay.
    if (known == luaObjs.end() || !known->second->object)
        return false;
    lua_rawgeti(L, LUA_REGISTRYINDEX, m_WakeTableReference);
    lua_rawgeti(L, -1, known->second->place + 1);
    lua_remove(L, -2);
    // The entry may be gone already while the finaliser still waits.
    if (lua_isuserdata(L, -1))
        return true;
    lua_pop(L, 1);
    return false;
}

void LuaStatic::addGameObject2Lua(lua_State* L, const ObjectRef& object, const char* metatableName)
{
    assert(MainThread::IsCurrent());
    if (!object)
        return lua_pushnil(L);
    const ClassInfo& type = *object.Class();
    bool isValue = type.Held() == Ownership::Value;
    if (!isValue && pushUserData(L, object.Identity(), type.Root()))
        return;
    if (!type.IsDescribed())
        throw std::logic_error("an object of a class that is not described can't be given to scripts");

    int place = static_cast<int>(objs.size());
    if (s_freePlaces.empty()) {
        objs.push_back(nullptr);
    } else {
        place = s_freePlaces.back();
        s_freePlaces.pop_back();
    }
    Box* box = new (lua_newuserdata(L, sizeof(Box))) Box{&s_mark, object, place};
    objs[static_cast<std::size_t>(place)] = box;
    ++s_count;
    SetClassTable(L, type, metatableName);

    if (isValue)
        return;
    luaObjs[{object.Identity(), &type.Root()}] = box;
    lua_rawgeti(L, LUA_REGISTRYINDEX, m_WakeTableReference);
    lua_pushvalue(L, -2);
    lua_rawseti(L, -2, place + 1);
    lua_pop(L, 1);
    if (type.HasWeight())
        PaceCollector(L, place);
}

void LuaStatic::Weigh(int place)
{
    Box* box = objs[static_cast<std::size_t>(place)];
    if (!box || !box->object.Class()->HasWeight())
        return;
    const ClassInfo& type = *box->object.Class();
    const void* object = box->object.Get();
    const bool isHeldElsewhere =
        object && type.Held() == Ownership::Counted && static_cast<const Asset*>(object)->HolderCount() > 1;
    s_weight -= box->weight;
    box->weight = object && !isHeldElsewhere ? weightOfAnyObject + type.Weight(object) : 0;
    s_weight += box->weight;
}

void LuaStatic::PaceCollector(lua_State* L, int place)
{
    s_paidWeight = std::min(s_paidWeight, s_weight);
    s_newest[++s_turn % s_newest.size()] = place;
    for (int newest : s_newest)
        Weigh(newest);
    Weigh(static_cast<int>(s_turn % objs.size()));
    if (s_weight < s_paidWeight + freeWeight + smallestStep)
        return;

    const std::size_t debt = s_weight - s_paidWeight - freeWeight;
    s_paidWeight += debt;
    // In kilobytes, and half as much again as for Lua's own bytes: what is dropped during a cycle outlives it.
    lua_gc(L, LUA_GCSTEP, static_cast<int>(std::min<std::size_t>(debt / 1024 * 3 / 2, 1 << 20)));
}

void LuaStatic::SetClassTable(lua_State* L, const ClassInfo& type, const char* metatableName)
{
    // The first that scripts know: the named one, or the object's class and its ancestors.
    const ClassInfo* next = metatableName ? nullptr : &type;
    const char* name = metatableName ? metatableName : type.Name().c_str();
    for (;;) {
        // Not through the globals' metatable: scripts may let the reading of an undefined one fail.
        lua_pushstring(L, name);
        lua_rawget(L, LUA_GLOBALSINDEX);
        if (!lua_isnil(L, -1) || !next || !(next = next->Parent()))
            break;
        lua_pop(L, 1);
        name = next->Name().c_str();
    }
    if (!lua_istable(L, -1)) {
        if (!lua_isnil(L, -1))
            Log::Error(std::string(name) + "is not lua table");
        lua_pop(L, 1);
        lua_rawgeti(L, LUA_REGISTRYINDEX, s_plainTableReference);
    }
    // A script may have put a table of its own in the class's place.
    lua_pushliteral(L, "__gc");
    lua_rawget(L, -2);
    bool hasFinaliser = lua_tocfunction(L, -1) == GameObjectGC;
    lua_pop(L, 1);
    if (!hasFinaliser) {
        lua_pushliteral(L, "__gc");
        lua_pushcfunction(L, GameObjectGC);
        lua_rawset(L, -3);
    }
    lua_setmetatable(L, -2);
}

ObjectRef LuaStatic::Forget(Box& box)
{
    if (!box.object.Class())
        return {};
    auto back = luaObjs.find({box.object.Identity(), &box.object.Class()->Root()});
    if (back != luaObjs.end() && back->second == &box)
        luaObjs.erase(back);
    objs[static_cast<std::size_t>(box.place)] = nullptr;
    --s_count;
    s_weight -= std::exchange(box.weight, 0);
    return std::exchange(box.object, ObjectRef());
}

void LuaStatic::RemoveGameObject(Box& box)
{
    ObjectRef forgotten = Forget(box);
    if (s_depth > 0)
        s_forgotten.push_back(std::move(forgotten));
}

void LuaStatic::RemoveGameObject(lua_State* L, int index)
{
    if (Box* box = BoxAt(L, index))
        RemoveGameObject(*box);
}

void LuaStatic::ReleaseForgotten()
{
    std::vector<ObjectRef> released;
    released.swap(s_forgotten);
}

int LuaStatic::GameObjectGC(lua_State* L)
{
    // A script may call this itself: the mark is taken off, so that it works once.
    if (Box* box = BoxAt(L, 1)) {
        Forget(*box);
        s_freePlaces.push_back(box->place);
        box->mark = nullptr;
    }
    return 0;
}

void LuaStatic::traceback(lua_State* L, std::string_view text)
{
    const int top = lua_gettop(L);
    LuaState::PushGlobal(L, "debug");
    if (lua_istable(L, -1)) {
        lua_getfield(L, -1, "traceback");
        lua_remove(L, -2);
        lua_pushlstring(L, text.data(), text.size());
        lua_pushinteger(L, 1);
        if (lua_pcall(L, 2, 1, 0) == 0)
            return;
    }
    // Scripts have taken the library away, which must not hide what went wrong.
    lua_settop(L, top);
    lua_pushlstring(L, text.data(), text.size());
}

std::string LuaStatic::GetTraceBack(lua_State* L, std::string_view text)
{
    luaL_checkstack(L, 4, "traceback");
    traceback(L, text);
    std::size_t length = 0;
    const char* traced = lua_tolstring(L, -1, &length);
    std::string result = traced ? std::string(traced, length) : std::string(text);
    lua_pop(L, 1);
    return result;
}

}   // namespace script
