/*
 * Hands client objects to scripts as userdata and finds the same userdata again while scripts hold
 * it. addGameObject2Lua asks pushUserData first; only when that fails does it make a Box, enter it
 * in the tables and give it a metatable. RemoveGameObject takes the object out of `objs` and
 * `luaObjs`, but the place becomes free only in the finaliser. MakeObjectReferenceTable has to
 * come first, as pushing relies on both of its tables.
 */
#include "client/lua/lua_static.h"

#include <new>

namespace client {

const char LuaStatic::s_mark = 0;

void LuaStatic::MakeObjectReferenceTable(lua_State* L)
{
    lua_newtable(L);
    lua_newtable(L);
    // Weak values: a strong entry would keep each userdata alive, and its finaliser would not run
    // while the state is open.
    lua_pushliteral(L, "v");
    lua_setfield(L, -2, "__mode");
    lua_setmetatable(L, -2);
    m_WakeTableReference = luaL_ref(L, LUA_REGISTRYINDEX);

    lua_newtable(L);
    lua_pushcfunction(L, GameObjectGC);
    lua_setfield(L, -2, "__gc");
    s_plainTableReference = luaL_ref(L, LUA_REGISTRYINDEX);
}

LuaStatic::Box* LuaStatic::BoxAt(lua_State* L, int index)
{
    // The size is tested before the mark is read, so a smaller block of another library is never
    // read past its end.
    if (lua_type(L, index) != LUA_TUSERDATA || lua_objlen(L, index) != sizeof(Box))
        return nullptr;
    Box* box = static_cast<Box*>(lua_touserdata(L, index));
    return box->mark == &s_mark ? box : nullptr;
}

const ObjectRef* LuaStatic::Find(lua_State* L, int index)
{
    Box* box = BoxAt(L, index);
    return box && box->object.Class() ? &box->object : nullptr;
}

bool LuaStatic::pushUserData(lua_State* L, const void* identity)
{
    auto known = luaObjs.find(identity);
    // A new object may lie where a destroyed one lay.
    if (known == luaObjs.end() || !known->second->object)
        return false;
    lua_rawgeti(L, LUA_REGISTRYINDEX, m_WakeTableReference);
    // Places count from 0, Lua's lists from 1: place 0 lies at index 1.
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
    if (!object)
        return lua_pushnil(L);
    if (pushUserData(L, object.Identity()))
        return;

    // With places 0 to 4 in use and none free, the new place is 5. If 2 was freed last, it is
    // taken instead and `objs` doesn't grow.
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
    // Objects held by value get no way back, so each push makes a userdata of its own.
    if (object.Class()->Held() != Ownership::Value)
        luaObjs[object.Identity()] = box;

    lua_rawgeti(L, LUA_REGISTRYINDEX, m_WakeTableReference);
    lua_pushvalue(L, -2);
    lua_rawseti(L, -2, place + 1);
    lua_pop(L, 1);
    SetClassTable(L, *object.Class(), metatableName);
}

void LuaStatic::SetClassTable(lua_State* L, const ClassInfo& type, const char* metatableName)
{
    if (metatableName) {
        lua_getglobal(L, metatableName);
        if (lua_istable(L, -1)) {
            lua_setmetatable(L, -2);
            return;
        }
        lua_pop(L, 1);
    }
    // The nearest class that scripts know.
    for (const ClassInfo* c = &type; c; c = c->Parent()) {
        lua_getglobal(L, c->Name().c_str());
        if (lua_istable(L, -1)) {
            lua_setmetatable(L, -2);
            return;
        }
        lua_pop(L, 1);
    }
    lua_rawgeti(L, LUA_REGISTRYINDEX, s_plainTableReference);
    lua_setmetatable(L, -2);
}

void LuaStatic::RemoveGameObject(Box& box)
{
    // The finaliser comes here again after an object was forgotten by hand; without this test
    // `s_count` would drop twice.
    if (!box.object.Class())
        return;
    auto back = luaObjs.find(box.object.Identity());
    if (back != luaObjs.end() && back->second == &box)
        luaObjs.erase(back);

    objs[static_cast<std::size_t>(box.place)] = nullptr;
    --s_count;
    box.object = ObjectRef();
}

int LuaStatic::GameObjectGC(lua_State* L)
{
    if (Box* box = BoxAt(L, 1)) {
        RemoveGameObject(*box);
        // Not sooner: a place given away while this userdata lives would have two owners, and
        // would be freed twice.
        s_freePlaces.push_back(box->place);
        // Lua frees only the block's memory; the reference in it has to be destroyed here.
        box->~Box();
    }
    return 0;
}

void LuaStatic::traceback(lua_State* L, std::string_view text)
{
    lua_getglobal(L, "debug");
    lua_getfield(L, -1, "traceback");
    lua_remove(L, -2);
    lua_pushlstring(L, text.data(), text.size());
    lua_pushinteger(L, 1);
    lua_call(L, 2, 1);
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

}   // namespace client
