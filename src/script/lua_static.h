#pragma once

#include "script/script_values.h"

#include <string>
#include <unordered_map>
#include <vector>

namespace script {

/// The object table: which userdata stands for which client object.
///
/// A userdata's block holds the reference itself, so reading an object out of a script's value needs no search. The
/// table adds the way back (`luaObjs`, by address and first ancestor: an object may begin with another one), so that an
/// object that scripts still hold is pushed as the same userdata. Values, such as colours, have no way back: each push
/// makes a new userdata. Three rules keep both sides true:
///
/// - A userdata may outlive its place on the way back: its weak entry is gone, its finaliser hasn't run yet, and the
///   object is pushed again under a new userdata. The finaliser therefore clears the way back only where it still leads
///   to its own block.
/// - Every userdata has a finaliser, also one whose class has no table for scripts, or one that a script has replaced.
/// - What is forgotten while a host function runs is released after the outermost one has ended: it may be the very
///   object that one of them was called on.
///
/// Lua's collector paces itself by Lua's own memory, where a buffer of 64 KB is a userdata of some 60 bytes. So the table
/// sums up the weights of what scripts hold (ClassRecord::Weight), and once that sum has grown by some megabytes, it
/// makes the collector work for each further byte as if Lua had allocated it. Objects grow after they were pushed, so
/// the newest ones, and the others in turn, are weighed again. An asset that somebody else holds too weighs nothing:
/// collecting its userdata wouldn't free it.
class LuaStatic
{
public:
    /// What lies in a userdata's block.
    struct Box
    {
        const void* mark;   // tells our blocks from those of others
        ObjectRef object;   // of no class once it is forgotten
        int place;          // in `objs` and, plus one, in the weak table; its own until the finaliser has run
        std::size_t weight = 0;   // bytes, when it was last weighed
    };

    /// Makes the weak table; once, before the first object is pushed.
    static void MakeObjectReferenceTable(lua_State* L);

    /// The object behind a value: null when the value is no userdata of ours or was forgotten; reads as none when the
    /// object was destroyed.
    static const ObjectRef* Find(lua_State* L, int index)
    {
        Box* box = BoxAt(L, index);
        return box && box->object.Class() ? &box->object : nullptr;
    }

    /// Pushes the userdata that scripts hold for this object; pushes nothing and answers false when there is none.
    static bool pushUserData(lua_State* L, const void* identity, const ClassInfo& root);
    /// Pushes an object, nil for none. Its members are those of its class, or of the nearest ancestor that scripts know,
    /// unless another table is named.
    static void addGameObject2Lua(lua_State* L, const ObjectRef& object, const char* metatableName = nullptr);

    /// Forgets the object behind a userdata; scripts that use it afterwards get an error.
    static void RemoveGameObject(Box& box);
    static void RemoveGameObject(lua_State* L, int index);

    static int GetObjectCount() { return s_count; }
    /// With holes.
    static const std::vector<Box*>& All() { return objs; }

    /// For hunting leaks: whoever notes here, by address, where an object was pushed sees it in "PrintObjTraceInfo".
    inline static std::unordered_map<const void*, std::string> objtracemap;

    /// The folder of the script sources, for `require`; set by the start-up sequence.
    inline static std::string BaseDir;

    /// `debug.traceback(text, 1)`, pushed: right before lua_error.
    static void traceback(lua_State* L, std::string_view text);
    /// The same as text, for logging; the stack stays as it was.
    static std::string GetTraceBack(lua_State* L, std::string_view text);

    /// Finaliser of every class table.
    static int GameObjectGC(lua_State* L);

    /// Lives as long as a host function runs.
    class HostCall
    {
    public:
        explicit HostCall(lua_State* L) : m_running(L) { ++s_depth; }
        ~HostCall()
        {
            if (--s_depth == 0 && !s_forgotten.empty())
                ReleaseForgotten();
        }

    private:
        LuaState::Running m_running;
    };

private:
    struct Identity
    {
        const void* address;
        const ClassInfo* root;
        bool operator==(const Identity&) const = default;
    };
    struct HashIdentity
    {
        std::size_t operator()(const Identity& identity) const
        {
            return reinterpret_cast<std::uintptr_t>(identity.address) / alignof(std::max_align_t);
        }
    };

    static Box* BoxAt(lua_State* L, int index)
    {
        // In this order: asked for the length of a number, Lua makes it a text.
        Box* box = static_cast<Box*>(lua_touserdata(L, index));
        return box && lua_objlen(L, index) == sizeof(Box) && box->mark == &s_mark ? box : nullptr;
    }
    static void SetClassTable(lua_State* L, const ClassInfo& type, const char* metatableName);
    static ObjectRef Forget(Box& box);
    static void ReleaseForgotten();
    static void Weigh(int place);
    /// Counts the weight of a new userdata, and lets the collector catch up.
    static void PaceCollector(lua_State* L, int place);

    inline static std::vector<Box*> objs;
    inline static std::vector<int> s_freePlaces;
    inline static int s_count = 0;
    inline static std::unordered_map<Identity, Box*, HashIdentity> luaObjs;
    inline static std::vector<ObjectRef> s_forgotten;
    inline static int s_depth = 0;
    inline static std::size_t s_weight = 0;        // of all boxes
    inline static std::size_t s_paidWeight = 0;    // how much of it the collector has worked for
    inline static std::array<int, 4> s_newest{};   // places of the latest boxes that have a weight
    inline static std::size_t s_turn = 0;          // counts those boxes
    inline static int m_WakeTableReference = LUA_NOREF;
    inline static int s_plainTableReference = LUA_NOREF;   // only a finaliser, for classes without a table
    static const char s_mark;
};

}   // namespace script
