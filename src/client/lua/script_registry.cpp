/*
 * Stores descriptions of host functions and enumerations and builds Lua tables from them and from
 * the engine's classes. Describing comes first and touches no script state. RegisterClasses then
 * makes the class and enumeration tables, while RegisterTable fills one function table by name.
 * When scripts use a member, IndexMember and AssignMember look it up in the method table, directly
 * or through an accessor. Functions described with checks pass through RunChecked before their
 * body runs.
 */
#include "client/lua/script_registry.h"

#include "client/lua/lua_static.h"

#include <algorithm>

namespace client {

namespace {

// Lua's conversions count: the text "12" passes as a Number, the number 12 as Text. For a Vector
// any table will do; its fields aren't looked at.
bool Passes(lua_State* L, int position, Check::Kind kind)
{
    switch (kind) {
    case Check::Kind::Any:
        return true;
    case Check::Kind::Object:
        return lua_isuserdata(L, position);
    case Check::Kind::Vector:
    case Check::Kind::Table:
        return lua_istable(L, position);
    case Check::Kind::Number:
        return lua_isnumber(L, position);
    case Check::Kind::Text:
        return lua_isstring(L, position);
    case Check::Kind::Flag:
        return lua_isboolean(L, position);
    case Check::Kind::Function:
        return lua_isfunction(L, position);
    }
    return true;
}

std::string FillIn(std::string text, const std::string& position, const std::string& word)
{
    // Each search starts anew, so the word fills what was the second hole. "param {} must be {}"
    // with 2 and "vector3" becomes "param 2 must be vector3"; a text with one hole gets the
    // position alone.
    for (const std::string* value : {&position, &word}) {
        std::size_t hole = text.find("{}");
        if (hole != std::string::npos)
            text.replace(hole, 2, *value);
    }
    return text;
}

/// Reading a member of an object, or of a class as a whole: a function by its name, else what "get_" + name answers.
/// Upvalues: the method table; from names to accessor names; whether the object is passed on.
int IndexMember(lua_State* L)
{
    lua_pushvalue(L, 2);
    // Not a raw read: the metatable that MakeMtLink sets leads on to the parents' members.
    lua_gettable(L, lua_upvalueindex(1));
    if (!lua_isnil(L, -1))
        return 1;
    lua_pushvalue(L, 2);
    // Each read replaces the key on top: "name" becomes "get_name", and that becomes the accessor
    // or nil. So an unknown member reads as nil, whereas writing one is an error.
    lua_gettable(L, lua_upvalueindex(2));
    lua_gettable(L, lua_upvalueindex(1));
    if (lua_isnil(L, -1))
        return 1;
    bool passObject = lua_toboolean(L, lua_upvalueindex(3));
    if (passObject)
        lua_pushvalue(L, 1);
    // The flag doubles as the number of arguments: 1 for an object, 0 for the class as a whole.
    lua_call(L, passObject, 1);
    return 1;
}

/// Writing a property: what "set_" + name does. There are no other fields.
int AssignMember(lua_State* L)
{
    lua_pushvalue(L, 2);
    lua_gettable(L, lua_upvalueindex(2));
    lua_gettable(L, lua_upvalueindex(1));
    if (lua_isnil(L, -1)) {
        lua_pushfstring(L, "no property to set: %s", lua_tostring(L, 2));
        LuaStatic::traceback(L, lua_tostring(L, -1));
        return lua_error(L);
    }
    bool passObject = lua_toboolean(L, lua_upvalueindex(3));
    if (passObject)
        lua_pushvalue(L, 1);
    lua_pushvalue(L, 3);
    lua_call(L, passObject ? 2 : 1, 0);
    return 0;
}

/// Makes the accessor's name from a property's, once: the result stays in the table.
int MakeAccessorName(lua_State* L)
{
    lua_pushvalue(L, lua_upvalueindex(1));
    lua_pushvalue(L, 2);
    if (!lua_isstring(L, -1))
        return 0;
    // Joins the copies of prefix and key, so the key at index 2 stays as it was and can serve as
    // the table key. The last copy of the result is stored, and the first remains as the return
    // value.
    lua_concat(L, 2);
    lua_pushvalue(L, 2);
    lua_pushvalue(L, -2);
    lua_rawset(L, 1);
    return 1;
}

// The table lies in the registry under its prefix, so all classes share one for "get_" and one for
// "set_", and a name is joined only once for all of them.
void PushAccessorNames(lua_State* L, const char* prefix)
{
    lua_getfield(L, LUA_REGISTRYINDEX, prefix);
    if (lua_istable(L, -1))
        return;
    lua_pop(L, 1);
    lua_newtable(L);
    lua_newtable(L);
    lua_pushstring(L, prefix);
    lua_pushcclosure(L, MakeAccessorName, 1);
    lua_setfield(L, -2, "__index");
    lua_setmetatable(L, -2);
    lua_pushvalue(L, -1);
    lua_setfield(L, LUA_REGISTRYINDEX, prefix);
}

// Called by `createcstable` with a method table. The closure takes the method table, the accessor
// names and the flag as upvalues 1 to 3, the order that IndexMember and AssignMember count on.
template <lua_CFunction Access, bool PassObject>
int MakeAccess(lua_State* L)
{
    luaL_checktype(L, 1, LUA_TTABLE);
    lua_settop(L, 1);
    PushAccessorNames(L, Access == lua_CFunction(IndexMember) ? "get_" : "set_");
    lua_pushboolean(L, PassObject);
    lua_pushcclosure(L, Access, 3);
    return 1;
}

int DoNothing(lua_State*)
{
    return 0;
}

/// "mt" + name, the method table, and "mtp" + name, through which the method tables of child classes find it.
void RegisterClass(lua_State* L, const ClassInfo& type)
{
    lua_createtable(L, 0, static_cast<int>(type.Members().size()) + 1);
    for (const Member& member : type.Members()) {
        PushHostFunction(L, member);
        lua_setfield(L, -2, member.name.c_str());
    }
    // Stored after the members, so it takes the place of a described member of that name.
    lua_pushcfunction(L, DoNothing);
    lua_setfield(L, -2, "unbind");

    // One copy becomes the global method table, the other the `__index` of the link table; both
    // are the same table.
    lua_pushvalue(L, -1);
    lua_setglobal(L, ("mt" + type.Name()).c_str());
    lua_createtable(L, 0, 1);
    lua_insert(L, -2);
    lua_setfield(L, -2, "__index");
    lua_setglobal(L, ("mtp" + type.Name()).c_str());
}

/// The class table, which is the metatable of the class's userdata, and the link to the parent's members.
void MakeMtLink(lua_State* L, const ClassInfo& type)
{
    lua_getglobal(L, ("mt" + type.Name()).c_str());
    if (type.Parent()) {
        // The link table must exist by now, whatever the order of the classes; RegisterClasses
        // therefore finishes all method tables before it links the first class. The parent's
        // method table has its own link, so a lookup climbs to the topmost class.
        lua_getglobal(L, ("mtp" + type.Parent()->Name()).c_str());
        lua_setmetatable(L, -2);
    }
    lua_newtable(L);
    lua_pushstring(L, type.Name().c_str());
    lua_setfield(L, -2, "name");
    lua_pushcfunction(L, LuaStatic::GameObjectGC);
    lua_setfield(L, -2, "__gc");
    lua_newtable(L);

    lua_getglobal(L, "createcstable");
    // Each push shifts the stack by one, so -4 means the method table first, then the class table,
    // then the class table's own metatable: `mt`, `cst` and `csmt`.
    lua_pushvalue(L, -4);
    lua_pushvalue(L, -4);
    lua_pushvalue(L, -4);
    lua_pcall(L, 3, 0, 0);

    lua_setmetatable(L, -2);
    lua_setglobal(L, type.Name().c_str());
    lua_pop(L, 1);
}

}   // namespace

FunctionTable& FunctionTable::Add(std::string name, Member body, const char* errorText, std::vector<Check> checks)
{
    auto sameName = [&](const CheckedMember& other) { return other.function.name == name; };
    if (std::any_of(m_functions.begin(), m_functions.end(), sameName))
        throw std::logic_error(m_name + "." + name + " is described twice");

    // A deque doesn't move its elements when it grows at the end. That matters, because `target`
    // and the scripts' closures keep pointers to them.
    CheckedMember& added = m_functions.emplace_back();
    added.errorText = errorText;
    added.checks = std::move(checks);
    added.body = std::move(body);
    added.function = added.body;
    if (!added.checks.empty()) {
        // Scripts get RunChecked, whose target leads back to this entry; `body` keeps the original
        // call and target. Without checks both are the same and nothing is tested.
        added.function.call = RunChecked;
        added.function.target = Pack(&added);
    }
    added.function.name = std::move(name);
    return *this;
}

void FunctionTable::RunChecked(const Member& member, Arguments& in, Results& out)
{
    const auto& checked = *Unpack<const CheckedMember*>(member);
    lua_State* L = StateOf(in);
    int count = lua_gettop(L);
    int position = 0;
    for (const Check& check : checked.checks) {
        ++position;
        // With three checks, the last optional, a call with two arguments skips the third. An
        // explicit nil as the third counts as an argument and is tested.
        if (check.optional && count < position)
            continue;
        if (!Passes(L, position, check.kind))
            throw CheckError(FillIn(checked.errorText, std::to_string(position), check.word));
    }
    checked.body.call(checked.body, in, out);
}

void FunctionTable::SetFuncs(lua_State* L) const
{
    lua_getglobal(L, m_name.c_str());
    bool isNew = lua_isnil(L, -1);
    if (isNew) {
        lua_pop(L, 1);
        lua_createtable(L, 0, static_cast<int>(m_functions.size()));
    }
    for (const CheckedMember& entry : m_functions) {
        PushHostFunction(L, entry.function);
        lua_setfield(L, -2, entry.function.name.c_str());
    }
    if (isNew)
        lua_setglobal(L, m_name.c_str());
    else
        lua_pop(L, 1);
}

ScriptRegistry& ScriptRegistry::Instance()
{
    // Never destroyed, so closures that point into the tables stay valid until the process ends.
    static ScriptRegistry& registry = *new ScriptRegistry;
    return registry;
}

FunctionTable& ScriptRegistry::Table(std::string_view name)
{
    for (FunctionTable& table : m_tables) {
        if (table.Name() == name)
            return table;
    }
    // References handed out earlier stay valid, since the deque only grows at its end.
    return m_tables.emplace_back(std::string(name));
}

ScriptRegistry& ScriptRegistry::Enumeration(std::string name, std::vector<std::pair<const char*, int>> values)
{
    m_enumerations.push_back({std::move(name), std::move(values)});
    return *this;
}

void ScriptRegistry::RegisterClasses(lua_State* L) const
{
    // `createcstable` calls these four by their global names, so they have to be there before
    // MakeMtLink runs.
    lua_register(L, "cs_index", (MakeAccess<IndexMember, true>));
    lua_register(L, "cs_newindex", (MakeAccess<AssignMember, true>));
    lua_register(L, "csmt_index", (MakeAccess<IndexMember, false>));
    lua_register(L, "csmt_newindex", (MakeAccess<AssignMember, false>));

    const auto& classes = Registry::Instance().All();
    for (const ClassInfo* type : classes)
        RegisterClass(L, *type);
    for (const EnumerationTable& enumeration : m_enumerations) {
        lua_createtable(L, 0, static_cast<int>(enumeration.values.size()));
        for (auto [name, number] : enumeration.values) {
            lua_pushinteger(L, number);
            lua_setfield(L, -2, name);
        }
        lua_setglobal(L, enumeration.name.c_str());
    }
    for (const ClassInfo* type : classes)
        MakeMtLink(L, *type);
}

void ScriptRegistry::RegisterTable(lua_State* L, std::string_view name) const
{
    for (const FunctionTable& table : m_tables) {
        if (table.Name() == name)
            table.SetFuncs(L);
    }
}

}   // namespace client
