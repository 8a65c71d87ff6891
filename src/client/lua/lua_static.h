#pragma once

#include "client/lua/script_values.h"

#include <string>
#include <unordered_map>
#include <vector>

namespace client {

/// The object table: which userdata stands for which client object.
///
/// A userdata's block holds the reference itself, so reading an object out of a script's value needs no search. The
/// table adds the way back (`luaObjs`, by identity), so that an object that scripts still hold is pushed as the same
/// userdata. Two rules keep both sides true:
///
/// - A userdata may outlive its place on the way back: its weak entry is gone, its finaliser hasn't run yet, and the
///   object is pushed again under a new userdata. The finaliser therefore clears the way back only where it still leads
///   to its own block.
/// - Every userdata has a finaliser, also one whose class has no table for scripts.
class LuaStatic
{
public:
    /// What lies in a userdata's block.
    struct Box
    {
        const void* mark;   // tells our blocks from those of others
        ObjectRef object;   // of no class once it is forgotten
        int place;          // in `objs` and, plus one, in the weak table; its own until the finaliser has run
    };

    /// Makes the weak table; once, before the first object is pushed.
    static void MakeObjectReferenceTable(lua_State* L);

    /// The object behind a value; null when the value is no userdata of ours, or one that was forgotten.
    static const ObjectRef* Find(lua_State* L, int index);

    /// Pushes the userdata that scripts hold for this object; pushes nothing and answers false when there is none.
    static bool pushUserData(lua_State* L, const void* identity);
    /// Pushes an object, nil for none. A table name other than the one of the object's class may be given.
    static void addGameObject2Lua(lua_State* L, const ObjectRef& object, const char* metatableName = nullptr);

    /// Forgets the object behind a userdata; scripts that use it afterwards get an error.
    static void RemoveGameObject(Box& box);

    static int GetObjectCount() { return s_count; }
    /// With holes.
    static const std::vector<Box*>& All() { return objs; }

    /// `debug.traceback(text, 1)`, pushed: right before lua_error.
    static void traceback(lua_State* L, std::string_view text);
    /// The same as text, for logging; the stack stays as it was.
    static std::string GetTraceBack(lua_State* L, std::string_view text);

    /// Finaliser of every class table.
    static int GameObjectGC(lua_State* L);

private:
    static Box* BoxAt(lua_State* L, int index);
    static void SetClassTable(lua_State* L, const ClassInfo& type, const char* metatableName);

    inline static std::vector<Box*> objs;
    inline static std::vector<int> s_freePlaces;
    inline static int s_count = 0;
    inline static std::unordered_map<const void*, Box*> luaObjs;
    inline static int m_WakeTableReference = LUA_NOREF;
    inline static int s_plainTableReference = LUA_NOREF;   // only a finaliser, for classes without a table
    static const char s_mark;
};

}   // namespace client
