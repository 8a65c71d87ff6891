#pragma once

#include "engine/core/classes/class_record.h"
#include "script/lua_state.h"

namespace script {

using namespace engine;   // the client's folders are written in the engine's words

/// An error that scripts see as it is, without a stack: the texts of the argument checks.
class CheckError : public std::runtime_error
{
public:
    using std::runtime_error::runtime_error;
};

/// A script's values as the arguments of a host function; positions are those of its stack.
class LuaArguments final : public Arguments
{
public:
    /// `member`: the function that reads them, if it is one.
    explicit LuaArguments(lua_State* L, const Member* member = nullptr) : m_state(L), m_member(member) {}

    int Count() const override { return lua_gettop(m_state); }
    ValueKind Kind(int position) override;
    double Number(int position) override { return lua_tonumber(m_state, position); }
    bool Flag(int position) override { return lua_toboolean(m_state, position); }
    std::optional<std::string_view> Text(int position) override;
    Vector4 Vector(int position, int size) override;
    Rect Rectangle(int position) override;
    const ObjectRef* Find(int position) override;
    const ObjectRef* Object(int position, const ClassInfo& wanted) override;
    std::string MissingText(int position, const ClassInfo& wanted) override;
    void* Self(const Member& member) override;
    std::shared_ptr<Callable> Function(int position) override;
    int Length(int position) override;
    int Enter(int position, int index) override;
    int Enter(int position, const char* name) override;
    void Leave() override
    {
        --m_entered;
        lua_pop(m_state, 1);
    }
    void* Script() override { return m_state; }

    /// A registry reference to the function at a position; LUA_NOREF when it is none.
    int FunctionReference(int position);

private:
    /// For the texts of errors.
    std::string Place(int position) const;
    /// Whether a vector or a rectangle can be read there. Throws where an argument is none, such as a misspelt field;
    /// inside lists and records what is missing reads as zeros.
    bool HasFields(int position, const char* wanted) const;
    bool IsTyped() const { return m_member && m_member->self == Self::Typed; }
    void* WrongSelf(const Member& member, const ObjectRef* object);

    lua_State* m_state;
    const Member* m_member;
    int m_entered = 0;   // lists and records that are open
};

/// Pushes results for a script, and counts them.
class LuaResults final : public Results
{
public:
    explicit LuaResults(lua_State* L, const Member* member = nullptr) : m_state(L), m_member(member) {}

    int Count() const { return m_count; }
    /// Counts values that a function pushed by itself.
    void Pushed(int count) { m_count += count; }

    void Nil() override;
    void Flag(bool value) override;
    void Number(double value) override;
    void Text(std::string_view value) override;
    void Vector(const Vector4& value, int size) override;
    void Rectangle(const Rect& value) override;
    bool Known(const void* identity, const ClassInfo& root) override;
    /// A script may name the class table of a returned object by one more argument than the function takes, unless the
    /// member has a `fixedTable`.
    void Object(const ObjectRef& value) override;
    void Open(int expectedSize) override;
    void Put(int index) override;
    void Put(const char* name) override;
    void* Script() override { return m_state; }

private:
    lua_State* m_state;
    const Member* m_member;
    int m_count = 0;
};

/// The script stack behind the arguments of a host function that works on it by itself.
inline lua_State* StateOf(Arguments& in)
{
    return static_cast<lua_State*>(in.Script());
}

/// A host function in Lua's own form, as a member: `c.Static("ReadAll", Raw<ReadAll>)`.
template <int (*F)(lua_State*)>
void Raw(Arguments& in, Results& out)
{
    static_cast<LuaResults&>(out).Pushed(F(StateOf(in)));
}

/// Pushes any value that a host function could return.
template <class T>
void Push(lua_State* L, const T& value)
{
    LuaResults(L).Push(value);
}
/// Reads any value that a host function could take.
template <class T>
T Read(lua_State* L, int index)
{
    return LuaArguments(L).Read<T>(index < 0 && index > LUA_REGISTRYINDEX ? lua_gettop(L) + index + 1 : index);
}

/// Pushes the member as a function that scripts can call. The member must outlive the state.
void PushHostFunction(lua_State* L, const Member& member);

}   // namespace script
