/*
 * Collects descriptions of function tables and enumerations, and turns them and the described
 * classes into global Lua tables. RegisterClasses first checks all names, then runs the accessor
 * chunk, makes the method tables of all classes, then the enumerations, and only then links each
 * class to its parent. Function tables take a separate path: Add turns the demands on arguments
 * into checks while a function is described, and RegisterTable later fills the global table of the
 * given name.
 */
#include "script/script_registry.h"

#include "script/lua_static.h"

#include <algorithm>
#include <unordered_set>

namespace script {

namespace {

/// What the words of a demand test.
ValueKind KindOf(std::string_view word)
{
    // Several words share a test: "int" and "float" both accept just a number, so a demand for
    // "int" doesn't by itself reject fractions. Case counts, which is why both spellings of the
    // vector are listed. An unknown word throws while the function is being described, before a
    // script can call it.
    static constexpr std::pair<std::string_view, ValueKind> kinds[] = {
        {"gameobject", ValueKind::Object}, {"userdata", ValueKind::Object}, {"int", ValueKind::Number},
        {"float", ValueKind::Number},      {"double", ValueKind::Number},   {"number", ValueKind::Number},
        {"string", ValueKind::Text},       {"bool", ValueKind::Flag},       {"boolean", ValueKind::Flag},
        {"vector3", ValueKind::Record},    {"Vector3", ValueKind::Record},  {"table", ValueKind::Record},
        {"function", ValueKind::Function}};
    for (auto [known, kind] : kinds) {
        if (known == word)
            return kind;
    }
    throw std::logic_error("no test belongs to the word " + std::string(word));
}

void FillIn(std::string& text, std::string_view hole, std::string_view value)
{
    // Replaces the first occurrence only; a text without the hole stays as it is.
    if (std::size_t at = text.find(hole); at != std::string::npos)
        text.replace(at, hole.size(), value);
}

/// How scripts reach the members of an object (cs_...) and of a class as a whole (csmt_...): a function by its name, else
/// what "get_" + name answers; an assignment does what "set_" + name does. There are no other fields. In Lua, because a
/// property then costs one call into the client, not two. The chunk is given the set of the setters that take no object.
constexpr std::string_view accessors = R"(
local isClassWide = ...
local function accessorNames(prefix)
    return setmetatable({}, {__index = function(known, name)
        if type(name) ~= "string" then return nil end
        known[name] = prefix .. name
        return known[name]
    end})
end
local getters, setters = accessorNames("get_"), accessorNames("set_")
local error, traceback = error, debug.traceback

local function noProperty(name)
    error(traceback("no property to set: " .. tostring(name), 3), 0)
end

function cs_index(members)
    return function(object, name)
        local member = members[name]
        if member ~= nil then return member end
        local get = members[getters[name]]
        return get and (get(object))
    end
end
function cs_newindex(members)
    return function(object, name, value)
        local set = members[setters[name]] or noProperty(name)
        if isClassWide[set] then set(value) else set(object, value) end
    end
end
function csmt_index(members)
    return function(_, name)
        local member = members[name]
        if member ~= nil then return member end
        local get = members[getters[name]]
        return get and (get())
    end
end
function csmt_newindex(members)
    return function(_, name, value)
        local set = members[setters[name]] or noProperty(name)
        set(value)
    end
end
)";

int DoNothing(lua_State*)
{
    return 0;
}

/// True for what is unknown as well as for what was destroyed.
int IsNil(lua_State* L)
{
    const ObjectRef* object = LuaStatic::Find(L, 1);
    lua_pushboolean(L, !object || !*object);
    return 1;
}

/// "__eq", "__mul", ...: belong to the class table, not among the members.
bool IsMetamethod(const Member& member)
{
    return member.name.starts_with("__");
}

/// "mt" + name, the method table, and "mtp" + name, through which the method tables of child classes find it.
/// `classWide`: where the set of the setters that take no object lies on the stack.
void RegisterClass(lua_State* L, const ClassInfo& type, int classWide)
{
    // Room for the members and for the two entries added below, "get_isnil" and "unbind".
    lua_createtable(L, 0, static_cast<int>(type.Members().size()) + 2);
    for (const Member& member : type.Members()) {
        if (IsMetamethod(member) || member.hidden)
            continue;
        PushHostFunction(L, member);
        if (member.self == Self::None && member.name.starts_with("set_")) {
            // The function itself is the key, because cs_newindex looks up the setter it has
            // found. The chunk's closures hold this same table, so entries made after the chunk
            // has run still count. The copy serves as the key; the original stays on the stack for
            // the method table.
            lua_pushvalue(L, -1);
            lua_pushboolean(L, true);
            lua_rawset(L, classWide);
        }
        lua_setfield(L, -2, member.name.c_str());
    }
    if (type.IsA(ClassOf<EngineObject>())) {   // others can't end before their last holder
        // The "get_" prefix lets the accessors answer it as a property, so that scripts read
        // object.isnil without a call.
        lua_pushcfunction(L, IsNil);
        lua_setfield(L, -2, "get_isnil");
    }
    lua_pushcfunction(L, DoNothing);
    lua_setfield(L, -2, "unbind");

    lua_pushvalue(L, -1);
    lua_setglobal(L, ("mt" + type.Name()).c_str());
    // The method table is still on the stack and moves into the new table's "__index". For a class
    // Foo this gives mtFoo with the members, and mtpFoo, whose "__index" is mtFoo.
    lua_createtable(L, 0, 1);
    lua_insert(L, -2);
    lua_setfield(L, -2, "__index");
    lua_setglobal(L, ("mtp" + type.Name()).c_str());
}

/// The class table, which is the metatable of the class's userdata, and the link to the parent's members.
void MakeMtLink(lua_State* L, const ClassInfo& type)
{
    lua_getglobal(L, ("mt" + type.Name()).c_str());
    // A member missing in the child's method table is looked up through "mtp" + parent in the
    // parent's method table, which has a link of its own to the next ancestor. The parent's tables
    // must therefore exist by now, whatever the order of the classes.
    if (type.Parent()) {
        lua_getglobal(L, ("mtp" + type.Parent()->Name()).c_str());
        lua_setmetatable(L, -2);
    }
    lua_newtable(L);
    lua_pushstring(L, type.Name().c_str());
    lua_setfield(L, -2, "name");
    // LuaStatic finds this table by the class's global name when it pushes an object, and compares
    // this entry to see whether the finaliser is still in place.
    lua_pushcfunction(L, LuaStatic::GameObjectGC);
    lua_setfield(L, -2, "__gc");
    for (const Member& member : type.Members()) {
        if (IsMetamethod(member)) {
            PushHostFunction(L, member);
            lua_setfield(L, -2, member.name.c_str());
        }
    }
    lua_newtable(L);

    // This global function must exist before classes are registered. Each -4 reaches a different
    // value, since every push moves the stack by one: the arguments are the method table, the
    // class table and the new empty table, in this order.
    lua_getglobal(L, "createcstable");
    lua_pushvalue(L, -4);
    lua_pushvalue(L, -4);
    lua_pushvalue(L, -4);
    if (lua_pcall(L, 3, 0, 0))
        throw std::runtime_error("class " + type.Name() + " has no table for scripts: " + Read<std::string>(L, -1));

    // The third table becomes the metatable of the class table, and the class table becomes the
    // global; the pop then removes the method table.
    lua_setmetatable(L, -2);
    lua_setglobal(L, type.Name().c_str());
    lua_pop(L, 1);
}

}   // namespace

FunctionTable& FunctionTable::Add(std::string name, Member function, std::initializer_list<Demand> demands,
                                  std::string errorText)
{
    auto sameName = [&](const Member& other) { return other.name == name; };
    if (std::any_of(m_functions.begin(), m_functions.end(), sameName))
        throw std::logic_error(m_name + "." + name + " is described twice");

    // One template serves all demands of the function. A demand with a text of its own uses that
    // instead.
    if (errorText.empty())
        errorText = name + ": param {} must be {word}";
    int position = 0;
    for (const Demand& demand : demands) {
        ++position;
        std::string_view word = demand.word;
        // "-" leaves an argument unchecked but still counts its position. For a function Foo with
        // the demands "-" and "[int]", the only check is for position 2, optional, with the text
        // "Foo: param 2 must be int".
        if (word == "-")
            continue;
        ArgumentCheck check{.position = position, .optional = word.front() == '[', .traced = false};
        // Strips both brackets: "[int]" has 5 characters, of which the 3 from index 1 remain.
        if (check.optional)
            word = word.substr(1, word.size() - 2);
        check.kind = KindOf(word);
        check.text = demand.text ? demand.text : errorText;
        static constexpr const char* ordinals[] = {"first", "second", "third", "fourth", "fifth", "sixth"};
        FillIn(check.text, "{}", std::to_string(position));
        FillIn(check.text, "{nth}", position <= 6 ? ordinals[position - 1] : "");
        FillIn(check.text, "{word}", word);
        function.checks.push_back(std::move(check));
    }
    // Moved only now, because the test for duplicates and the default text above still read the
    // name.
    function.name = std::move(name);
    m_functions.push_back(std::move(function));
    return *this;
}

void FunctionTable::SetFuncs(lua_State* L) const
{
    lua_getglobal(L, m_name.c_str());
    // A table that already exists is extended, and its other entries stay; one of the same name is
    // replaced. Only a new table has to be stored as a global.
    bool isNew = lua_isnil(L, -1);
    if (isNew) {
        lua_pop(L, 1);
        lua_createtable(L, 0, static_cast<int>(m_functions.size()));
    }
    for (const Member& function : m_functions) {
        PushHostFunction(L, function);
        lua_setfield(L, -2, function.name.c_str());
    }
    if (isNew)
        lua_setglobal(L, m_name.c_str());
    else
        lua_pop(L, 1);
}

ScriptRegistry& ScriptRegistry::Instance()
{
    // Never deleted, so references to it stay valid even while static objects are destroyed at
    // exit.
    static ScriptRegistry& registry = *new ScriptRegistry;
    return registry;
}

FunctionTable& ScriptRegistry::Table(std::string_view name)
{
    // Asking again for a name gives the same table, so its functions can be described in several
    // places.
    for (FunctionTable& table : m_tables) {
        if (table.Name() == name)
            return table;
    }
    return m_tables.emplace_back(std::string(name));
}

ScriptRegistry& ScriptRegistry::Enumeration(std::string name, std::vector<std::pair<const char*, int>> constants)
{
    m_enumerations.push_back({std::move(name), std::move(constants)});
    return *this;
}

void ScriptRegistry::CheckNames() const
{
    // Classes, enumerations and function tables share one set, because each becomes a global under
    // its plain name and a later one would overwrite or extend an earlier one.
    std::unordered_set<std::string_view> globals;
    auto enter = [&](std::string_view name) {
        if (!globals.insert(name).second)
            throw std::logic_error("two tables for scripts are named " + std::string(name));
    };
    for (const ClassInfo* type : Registry::Instance().All()) {
        enter(type->Name());
        // Without a description the parent would get no method table, and MakeMtLink would have
        // nothing to link to.
        if (type->Parent() && !type->Parent()->IsDescribed())
            throw std::logic_error("the parent of class " + type->Name() + " is not described");
    }
    for (const EnumerationTable& enumeration : m_enumerations)
        enter(enumeration.name);
    for (const FunctionTable& table : m_tables)
        enter(table.Name());
}

void ScriptRegistry::RegisterClasses(lua_State* L) const
{
    // Comes before anything is put into the Lua state, so a clash of names leaves no half-made
    // tables there.
    CheckNames();
    lua_newtable(L);
    // An absolute index, which stays right while RegisterClass pushes values above it.
    const int classWide = lua_gettop(L);
    if (luaL_loadbuffer(L, accessors.data(), accessors.size(), "accessors"))
        throw std::logic_error(Read<std::string>(L, -1));
    lua_pushvalue(L, classWide);
    if (lua_pcall(L, 1, 0, 0))
        throw std::logic_error(Read<std::string>(L, -1));

    Registry::Instance().Close();
    const auto& classes = Registry::Instance().All();
    for (const ClassInfo* type : classes)
        RegisterClass(L, *type, classWide);
    // Drops only the stack's hold on the set of setters; the accessor closures keep it alive.
    lua_pop(L, 1);
    for (const EnumerationTable& enumeration : m_enumerations) {
        lua_createtable(L, 0, static_cast<int>(enumeration.constants.size()));
        for (auto [name, number] : enumeration.constants) {
            lua_pushinteger(L, number);
            lua_setfield(L, -2, name);
        }
        lua_setglobal(L, enumeration.name.c_str());
    }
    // A second pass, since a child may come before its parent in the list and needs the parent's
    // tables from the first.
    for (const ClassInfo* type : classes)
        MakeMtLink(L, *type);
}

void ScriptRegistry::RegisterTable(lua_State* L, std::string_view name) const
{
    // A name that no table has registers nothing and raises no error.
    for (const FunctionTable& table : m_tables) {
        if (table.Name() == name)
            table.SetFuncs(L);
    }
}

}   // namespace script
