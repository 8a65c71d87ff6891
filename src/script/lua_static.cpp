#include "script/lua_static.h"

#include "engine/core/log.h"

#include <new>
#include <utility>

namespace script {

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

}   // namespace script
