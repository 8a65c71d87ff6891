/*
 * Carries values between the Lua stack and host functions. A function pushed by PushHostFunction
 * enters through CallMember, which runs the member with a LuaArguments and a LuaResults over the
 * same state and turns standard exceptions into Lua errors. LuaArguments reads by stack position.
 * LuaResults pushes values and counts them, and that count is what CallMember returns to Lua.
 * Objects pass through LuaStatic, vectors and rectangles through the names kept by PushName.
 */
#include "client/lua/script_values.h"

#include "client/lua/lua_static.h"

namespace client {

namespace {

/// Field names and constructors that vectors need thousands of times a frame, kept as registry references: fetching one
/// costs a table index, not the hashing of a text.
enum class Name
{
    // The same order as `names` in PushName; a change in one needs the same change in the other.
    X,
    Y,
    Z,
    W,
    Width,
    Height,
    Vector2Ctor,
    Vector3Ctor,
    Vector4Ctor,
    RectCtor,
    Count
};

void PushName(lua_State* L, Name name)
{
    static constexpr const char* names[] = {
        "x", "y", "z", "w", "width", "height", "_Vector2Ctor_", "_Vector3Ctor_", "_Vector4Ctor_", "_RectCtor_"};
    static int first = 0;
    static lua_State* owner = nullptr;
    // Coroutines share the registry of their main state, so that state is compared, not `L`, which
    // may differ from call to call.
    lua_State* main = wLua::L ? wLua::L->MainState() : L;
    // References belong to one state's registry; another main state needs new ones.
    if (owner != main) {
        owner = main;
        for (const char* each : names) {
            lua_pushstring(L, each);
            int reference = luaL_ref(L, LUA_REGISTRYINDEX);
            first = each == names[0] ? reference : first;
        }
    }
    lua_rawgeti(L, LUA_REGISTRYINDEX, first + static_cast<int>(name));
}

// `position` must count from the bottom, because the pushed name would shift a negative index. A
// missing field reads as 0.
float Component(lua_State* L, int position, Name name)
{
    PushName(L, name);
    lua_gettable(L, position);
    float value = static_cast<float>(lua_tonumber(L, -1));
    lua_pop(L, 1);
    return value;
}

/// The result of a constructor among the scripts' globals; on an error its text takes the result's place.
void Construct(lua_State* L, Name constructor, std::initializer_list<float> components)
{
    PushName(L, constructor);
    lua_rawget(L, LUA_GLOBALSINDEX);
    for (float component : components)
        lua_pushnumber(L, component);
    // One value remains, result or error text, so the caller can count one in either case.
    lua_pcall(L, static_cast<int>(components.size()), 1, 0);
}

[[noreturn]] void RaiseWrongSelf(Self form)
{
    throw std::invalid_argument(form == Self::Object ? "nullobj call" : "Lua traceback:");
}

int CallMember(lua_State* L)
{
    const Member& member = *static_cast<const Member*>(lua_touserdata(L, lua_upvalueindex(1)));
    LuaState::Running running(L);
    std::string text;
    bool traced = true;
    try {
        LuaArguments in(L);
        LuaResults out(L);
        member.call(member, in, out);
        return out.Count();
    } catch (const CheckError& error) {
        // A failed check reaches the scripts as its text alone; other exceptions get a traceback.
        text = error.what();
        traced = false;
    } catch (const std::exception& error) {
        text = error.what();
    }
    // Out of the handlers, so that no exception is alive while the scripts handle the error.
    if (traced)
        LuaStatic::traceback(L, text);
    else
        lua_pushlstring(L, text.data(), text.size());
    return lua_error(L);
}

}   // namespace

// The closure holds only the member's address, so the member must stay where it is for as long as
// scripts can call it.
void PushHostFunction(lua_State* L, const Member& member)
{
    lua_pushlightuserdata(L, const_cast<Member*>(&member));
    lua_pushcclosure(L, CallMember, 1);
}

// Tells the actual type, without Lua's conversions: "12" is Text here. Light userdata counts as
// Other, since only full userdata can hold an object.
ValueKind LuaArguments::Kind(int position)
{
    switch (lua_type(m_state, position)) {
    case LUA_TNONE:
        return ValueKind::Missing;
    case LUA_TNIL:
        return ValueKind::Nil;
    case LUA_TBOOLEAN:
        return ValueKind::Flag;
    case LUA_TNUMBER:
        return ValueKind::Number;
    case LUA_TSTRING:
        return ValueKind::Text;
    case LUA_TTABLE:
        return ValueKind::Record;
    case LUA_TFUNCTION:
        return ValueKind::Function;
    case LUA_TUSERDATA:
        return ValueKind::Object;
    default:
        return ValueKind::Other;
    }
}

std::optional<std::string_view> LuaArguments::Text(int position)
{
    if (!lua_isstring(m_state, position))
        return std::nullopt;
    std::size_t length = 0;
    // Lua converts a number in its stack slot: 5 becomes "5", and Kind answers Text for that
    // position afterwards. The view points into Lua's memory and is good only while the string is
    // still held there.
    const char* text = lua_tolstring(m_state, position, &length);
    return std::string_view(text, length);
}

// A plain table with x = 1 and y = 2 gives (1, 2, 0, 0); anything but a table gives the default
// value.
Vector4 LuaArguments::Vector(int position)
{
    if (!lua_istable(m_state, position))
        return {};
    return {Component(m_state, position, Name::X), Component(m_state, position, Name::Y),
            Component(m_state, position, Name::Z), Component(m_state, position, Name::W)};
}

Rect LuaArguments::Rectangle(int position)
{
    if (!lua_istable(m_state, position))
        return {};
    return {Component(m_state, position, Name::X), Component(m_state, position, Name::Y),
            Component(m_state, position, Name::Width), Component(m_state, position, Name::Height)};
}

// Nil or no argument gives null. A value that isn't one of our userdata, an object already
// forgotten and an object of an unrelated class all throw. The result points into the userdata's
// own block, so it must not outlive that userdata.
const ObjectRef* LuaArguments::Object(int position, const ClassInfo& wanted)
{
    if (lua_isnoneornil(m_state, position))
        return nullptr;
    const ObjectRef* object = LuaStatic::Find(m_state, position);
    if (!object) {
        if (lua_type(m_state, position) == LUA_TUSERDATA)
            throw std::invalid_argument("GetObj: obj not exist");
        throw std::invalid_argument(std::string("GetObj: wrong value type: ") + luaL_typename(m_state, position));
    }
    if (&wanted != &AnyClass() && !object->Class()->IsA(wanted)) {
        throw std::invalid_argument("a " + wanted.Name() + " was expected as argument " + std::to_string(position) +
                                    ", a " + object->Class()->Name() + " came");
    }
    return object;
}

void* LuaArguments::Self(const Member& member)
{
    const ObjectRef* object = LuaStatic::Find(m_state, 1);
    if (object && object->Class()->IsA(*member.owner)) {
        // The class may still be known when the object itself is gone; a null pointer ends in the
        // same error as a wrong class.
        if (void* self = object->Get())
            return self;
    }
    RaiseWrongSelf(member.self);
}

int LuaArguments::Length(int position)
{
    return lua_istable(m_state, position) ? static_cast<int>(lua_objlen(m_state, position)) : 0;
}

// Pushes the element and answers its position, which can be passed to the other readers, also for
// nested lists: with three values on the stack it answers 4. The value at `position` must be a
// table; Length answers 0 for others, so a loop over the length doesn't come here.
int LuaArguments::Enter(int position, int index)
{
    luaL_checkstack(m_state, 4, "list");
    lua_rawgeti(m_state, position, index);
    return lua_gettop(m_state);
}

// Something that isn't a table yields nil, so a missing inner record reads like one without
// fields.
int LuaArguments::Enter(int position, const char* name)
{
    luaL_checkstack(m_state, 4, "record");
    if (lua_istable(m_state, position))
        lua_getfield(m_state, position, name);
    else
        lua_pushnil(m_state);
    return lua_gettop(m_state);
}

void LuaResults::Nil()
{
    lua_pushnil(m_state);
    ++m_count;
}

void LuaResults::Flag(bool value)
{
    lua_pushboolean(m_state, value);
    ++m_count;
}

void LuaResults::Number(double value)
{
    lua_pushnumber(m_state, value);
    ++m_count;
}

void LuaResults::Text(std::string_view value)
{
    lua_pushlstring(m_state, value.data(), value.size());
    ++m_count;
}

// Any size other than 2 or 3 makes a four-component vector.
void LuaResults::Vector(const Vector4& value, int size)
{
    if (size == 2)
        Construct(m_state, Name::Vector2Ctor, {value.x, value.y});
    else if (size == 3)
        Construct(m_state, Name::Vector3Ctor, {value.x, value.y, value.z});
    else
        Construct(m_state, Name::Vector4Ctor, {value.x, value.y, value.z, value.w});
    ++m_count;
}

void LuaResults::Rectangle(const Rect& value)
{
    Construct(m_state, Name::RectCtor, {value.x, value.y, value.width, value.height});
    ++m_count;
}

bool LuaResults::Known(const void* identity)
{
    bool pushed = LuaStatic::pushUserData(m_state, identity);
    // Adds 1 only when something was pushed; otherwise the stack and the count are unchanged and
    // the caller still has to supply a value.
    m_count += pushed;
    return pushed;
}

void LuaResults::Object(const ObjectRef& value)
{
    // Pushes nil for no object, so there is one more value in any case.
    LuaStatic::addGameObject2Lua(m_state, value);
    ++m_count;
}

void LuaResults::Open(int expectedSize)
{
    luaL_checkstack(m_state, 4, "list");
    lua_createtable(m_state, expectedSize, 0);
    ++m_count;
}

// Moves the top value into the table right below it, so it no longer counts as a result. For a
// list of one number, Open makes the count 1, Number 2, and Put(1) brings it back to 1: the list
// itself.
void LuaResults::Put(int index)
{
    lua_rawseti(m_state, -2, index);
    --m_count;
}

void LuaResults::Put(const char* name)
{
    lua_setfield(m_state, -2, name);
    --m_count;
}

}   // namespace client
