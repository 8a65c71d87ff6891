/*
 * Carries values between the Lua stack and host functions. A script's call lands in CallMember,
 * which tests the arguments, wraps the stack in a LuaArguments and a LuaResults, and lets the
 * member read from one and push through the other. Both work on the same stack, so results pile up
 * above the arguments, whose positions stay valid. An exception becomes a Lua error there. Nested
 * tables need a Leave for each Enter when reading, and an Open before Put when building.
 */
#include "script/script_values.h"

#include "script/lua_callback.h"
#include "script/lua_name.h"
#include "script/lua_static.h"

#include <array>

namespace script {

namespace {

/// Stack slots for an open table or record and a vector in it, which takes a constructor and up to four numbers.
constexpr int slotsOfTable = 6;

/// The fields of a table or an object as numbers, 0 where there is none.
template <Literal... Fields>
std::array<float, 4> ReadFields(lua_State* L, int position)
{
    // The pushes move the top of the stack, so position must be absolute and not counted from the
    // top.
    std::array<float, 4> values{};
    ((PushName<Fields>(L), lua_gettable(L, position)), ...);
    constexpr int size = sizeof...(Fields);
    // The fields lie in the order they were pushed: of three, i = 0 reads index -3, the first, and
    // i = 2 reads -1, the last.
    for (int i = 0; i < size; ++i)
        values[static_cast<std::size_t>(i)] = static_cast<float>(lua_tonumber(L, i - size));
    lua_pop(L, size);
    return values;
}

/// The result of a constructor among the scripts' globals; on an error its text takes the result's place.
template <Literal Constructor>
void Construct(lua_State* L, std::initializer_list<float> components)
{
    PushName<Constructor>(L);
    // The raw read skips metamethods of the globals. A constructor that is missing comes as nil,
    // and the protected call below then fails without leaving this function.
    lua_rawget(L, LUA_GLOBALSINDEX);
    for (float component : components)
        lua_pushnumber(L, component);
    // One value is left whether the call succeeds or fails, so the callers count one result
    // without looking at the status.
    lua_pcall(L, static_cast<int>(components.size()), 1, 0);
}

// Number and Text follow Lua's conversions: the string "12" passes as a number, and a number
// passes as text. Object also accepts light userdata.
bool Passes(lua_State* L, const ArgumentCheck& check)
{
    switch (check.kind) {
    case ValueKind::Object:
        return lua_isuserdata(L, check.position);
    case ValueKind::Record:
        return lua_istable(L, check.position);
    case ValueKind::Number:
        return lua_isnumber(L, check.position);
    case ValueKind::Text:
        return lua_isstring(L, check.position);
    case ValueKind::Flag:
        return lua_isboolean(L, check.position);
    case ValueKind::Function:
        return lua_isfunction(L, check.position);
    default:
        return true;
    }
}

/// Out of line: most members test nothing, and their calls are faster so.
[[gnu::noinline]] void TestArguments(lua_State* L, const Member& member)
{
    int count = lua_gettop(L);
    for (const ArgumentCheck& check : member.checks) {
        // An optional check of position 4 is skipped in a call with three arguments. A nil that is
        // written out in fourth place counts as an argument and is tested.
        if ((check.optional && count < check.position) || Passes(L, check))
            continue;
        // The type of the exception picks the handler in CallMember: this one goes through the
        // traceback, CheckError reaches the script as bare text.
        if (check.traced)
            throw std::invalid_argument(check.text);
        throw CheckError(check.text);
    }
}

/// What scripts call; the member is its upvalue.
int CallMember(lua_State* L)
{
    const Member& member = *static_cast<const Member*>(lua_touserdata(L, lua_upvalueindex(1)));
    LuaStatic::HostCall call(L);
    try {
        if (!member.checks.empty())
            TestArguments(L, member);
        LuaArguments in(L, &member);
        LuaResults out(L, &member);
        member.call(member, in, out);
        // Lua takes this many values from the top as the results, so the arguments below needn't
        // be removed.
        return out.Count();
    } catch (const CheckError& error) {
        // CheckError is a std::exception too, so its handler must stand before the general one.
        lua_pushstring(L, error.what());
    } catch (const std::exception& error) {
        LuaStatic::traceback(L, error.what());
    }
    // Out of the handlers, so that no exception is alive while the scripts handle the error.
    return lua_error(L);
}

/// A script function that the engine calls later.
class ScriptCallable final : public Callable
{
public:
    explicit ScriptCallable(int reference) : m_function(reference) {}

    void Call(const std::function<void(Results&)>& giveArguments) override
    {
        // The engine may call after the scripts' state is gone; the call is then dropped.
        if (!wLua::L)
            return;
        lua_State* L = wLua::L->L();
        luaL_checkstack(L, LUA_MINSTACK, "callback");
        // The function has to lie below its arguments. They are pushed through the interface for
        // results, so Count() is the number of arguments here.
        m_function.PushValue(L);
        LuaResults out(L);
        giveArguments(out);
        wLua::L->Call(out.Count());
    }

private:
    LUACALLBACKFUNC m_function;
};

/// For a value that is no object at all, in a place where one belongs.
[[noreturn]] void RaiseNoObject(lua_State* L, int position, const std::string& otherwise)
{
    // A nil, a number, a string, a boolean or light userdata gets the caller's text; the cases
    // above the default have fixed ones.
    switch (lua_type(L, position)) {
    case LUA_TUSERDATA:
        throw std::invalid_argument("GetObj: obj not exist");
    case LUA_TNONE:
    case LUA_TTABLE:
    case LUA_TFUNCTION:
    case LUA_TTHREAD:
        throw std::invalid_argument(std::string("GetObj: wrong value type: ") + luaL_typename(L, position));
    default:
        throw std::invalid_argument(otherwise);
    }
}

}   // namespace

void PushHostFunction(lua_State* L, const Member& member)
{
    // The closure holds only the address. CallMember reads it back as const, so nothing is written
    // through the cast.
    lua_pushlightuserdata(L, const_cast<Member*>(&member));
    lua_pushcclosure(L, CallMember, 1);
}

// Goes by the actual type, unlike the checks in Passes: a numeric string is Text here. Threads and
// light userdata are Other.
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
    // Turns a number into a string in its stack slot, so Kind answers Text for it afterwards. The
    // view points into Lua's memory and holds only as long as that string is alive.
    const char* text = lua_tolstring(m_state, position, &length);
    return std::string_view(text, length);
}

bool LuaArguments::HasFields(int position, const char* wanted) const
{
    if (lua_istable(m_state, position))
        return true;
    // Such as a position in a message.
    const ObjectRef* object = LuaStatic::Find(m_state, position);
    // A member get_x is taken as the sign that the object's fields can be read like a vector's.
    if (object && object->Class()->FindMember("get_x"))
        return true;
    if (m_entered == 0)
        throw std::invalid_argument(std::string(wanted) + " was expected " + Place(position) + ", " +
                                    luaL_typename(m_state, position) + " came");
    return false;
}

Vector4 LuaArguments::Vector(int position, int size)
{
    if (!HasFields(position, "a vector"))
        return {};
    // Components that aren't read stay 0: size 2 leaves z and w at 0. Sizes other than 2 and 3
    // read all four.
    auto [x, y, z, w] = size == 2   ? ReadFields<"x", "y">(m_state, position)
                        : size == 3 ? ReadFields<"x", "y", "z">(m_state, position)
                                    : ReadFields<"x", "y", "z", "w">(m_state, position);
    return {x, y, z, w};
}

Rect LuaArguments::Rectangle(int position)
{
    if (!HasFields(position, "a rectangle"))
        return {};
    auto [x, y, width, height] = ReadFields<"x", "y", "width", "height">(m_state, position);
    return {x, y, width, height};
}

std::string LuaArguments::Place(int position) const
{
    // After Enter a position is the stack slot of an element, not the number of an argument, so
    // the text leaves it out.
    return m_entered ? "inside a table" : "as argument " + std::to_string(position);
}

const ObjectRef* LuaArguments::Find(int position)
{
    return LuaStatic::Find(m_state, position);
}

const ObjectRef* LuaArguments::Object(int position, const ClassInfo& wanted)
{
    const ObjectRef* object = LuaStatic::Find(m_state, position);
    if (const ObjectRef* serving = object ? object->Serving(wanted) : nullptr)
        return serving;
    // A typed member refuses nil as well, so this stands before the test for nil.
    if (IsTyped())
        throw std::invalid_argument(MissingText(position, wanted));
    // True only for a nil that was passed. A missing argument goes on to RaiseNoObject.
    if (lua_isnil(m_state, position))
        return nullptr;
    std::string came = object ? object->Class()->Name() : luaL_typename(m_state, position);
    std::string expected = &wanted == &AnyClass() ? "an object" : "a " + wanted.Name();
    std::string text = expected + " was expected " + Place(position) + ", a " + came + " came";
    if (object)
        throw std::invalid_argument(text);
    // Uses the text for plain values: a string in second place where any object will do gives "an
    // object was expected as argument 2, a string came".
    RaiseNoObject(m_state, position, text);
}

std::string LuaArguments::MissingText(int position, const ClassInfo& wanted)
{
    if (!IsTyped())
        return "Lua traceback:";
    return "bad param #" + std::to_string(position) + " to " + m_member->name + " (" + wanted.FullName() +
           " expected, got invalid userdata)";
}

// The short way for the usual case: the class fits and the object is alive. The address is moved
// by member.part bytes; all else is left to WrongSelf, which returns a usable pointer or null, or
// raises.
void* LuaArguments::Self(const Member& member)
{
    const ObjectRef* object = LuaStatic::Find(m_state, 1);
    void* self = object && object->Class()->IsA(*member.owner) ? object->Get() : nullptr;
    return self ? static_cast<std::byte*>(self) + member.part : WrongSelf(member, object);
}

void* LuaArguments::WrongSelf(const Member& member, const ObjectRef* object)
{
    // An object whose class doesn't fit may still offer a reference that does, so this is tried
    // before an error is chosen.
    if (const ObjectRef* serving = object ? object->Serving(*member.owner) : nullptr; serving && *serving)
        return static_cast<std::byte*>(serving->Get()) + member.part;
    if (member.self == Self::Object) {
        if (!object)
            RaiseNoObject(m_state, 1, "nullobj call");
    } else {
        if (!object)
            throw std::invalid_argument(MissingText(1, *member.owner));
        Object(1, *member.owner);   // raises for another class
        // Here the class fits but the reference is empty. A member that takes destroyed objects
        // gets null and decides by itself.
        if (member.takesDestroyed && member.self != Self::LookupLive)
            return nullptr;
    }
    // With Self::Object, an object of another class ends here too, not only a destroyed one.
    throw std::invalid_argument("nullobj call");
}

int LuaArguments::FunctionReference(int position)
{
    if (!lua_isfunction(m_state, position)) {
        if (!IsTyped())
            return LUA_NOREF;
        throw std::invalid_argument("bad param #" + std::to_string(position) + " to " + m_member->name +
                                    " (function expected, got " + luaL_typename(m_state, position) + ")");
    }
    // luaL_ref pops what it stores, so it gets a copy and the argument stays in place. Each call
    // makes a new reference, which its receiver has to release.
    lua_pushvalue(m_state, position);
    return luaL_ref(m_state, LUA_REGISTRYINDEX);
}

std::shared_ptr<Callable> LuaArguments::Function(int position)
{
    int reference = FunctionReference(position);
    return reference == LUA_NOREF ? nullptr : std::make_shared<ScriptCallable>(reference);
}

int LuaArguments::Length(int position)
{
    // Anything but a table counts as an empty list. The length ignores metamethods, and in a list
    // with holes it may end before any of them.
    return lua_istable(m_state, position) ? static_cast<int>(lua_objlen(m_state, position)) : 0;
}

int LuaArguments::Enter(int position, int index)
{
    luaL_checkstack(m_state, slotsOfTable, "list");
    ++m_entered;
    lua_rawgeti(m_state, position, index);
    // An absolute slot, which stays right when more is pushed above it. Whatever is pushed there
    // must be gone before Leave, which pops just the top.
    return lua_gettop(m_state);
}

int LuaArguments::Enter(int position, const char* name)
{
    luaL_checkstack(m_state, slotsOfTable, "record");
    ++m_entered;
    // A value that is no table yields a nil all the same, so that Leave has one value to pop.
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

void LuaResults::Vector(const Vector4& value, int size)
{
    if (size == 2)
        Construct<"_Vector2Ctor_">(m_state, {value.x, value.y});
    else if (size == 3)
        Construct<"_Vector3Ctor_">(m_state, {value.x, value.y, value.z});
    else
        Construct<"_Vector4Ctor_">(m_state, {value.x, value.y, value.z, value.w});
    ++m_count;
}

void LuaResults::Rectangle(const Rect& value)
{
    Construct<"_RectCtor_">(m_state, {value.x, value.y, value.width, value.height});
    ++m_count;
}

bool LuaResults::Known(const void* identity, const ClassInfo& root)
{
    // Many functions return the object that they were called on.
    const ObjectRef* self = LuaStatic::Find(m_state, 1);
    // The same address isn't enough: the root classes must agree too, and the reference must still
    // hold an object.
    bool pushed = self && self->Identity() == identity && &self->Class()->Root() == &root && *self;
    if (pushed)
        lua_pushvalue(m_state, 1);
    else
        pushed = LuaStatic::pushUserData(m_state, identity, root);
    m_count += pushed;
    return pushed;
}

void LuaResults::Object(const ObjectRef& value)
{
    const char* metatableName = nullptr;
    // With arity 2 the name is looked for in position 3. If the script passed just two arguments,
    // the first result lands in that slot, so later results mustn't look there.
    if (m_member && m_member->arity >= 0 && !m_member->fixedTable && m_count == 0) {
        int position = m_member->arity + 1;
        // Tests the exact type, since lua_isstring would take a number for a name.
        if (lua_type(m_state, position) == LUA_TSTRING)
            metatableName = lua_tostring(m_state, position);
    }
    LuaStatic::addGameObject2Lua(m_state, value, metatableName);
    ++m_count;
}

void LuaResults::Open(int expectedSize)
{
    luaL_checkstack(m_state, slotsOfTable, "list");
    lua_createtable(m_state, expectedSize, 0);
    ++m_count;
}

void LuaResults::Put(int index)
{
    // Pops the value into the table below it and takes back its count. Open, Number, Put(1) makes
    // the count go 1, 2, 1: the table alone is a result.
    lua_rawseti(m_state, -2, index);
    --m_count;
}

void LuaResults::Put(const char* name)
{
    lua_setfield(m_state, -2, name);
    --m_count;
}

}   // namespace script
