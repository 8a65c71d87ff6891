#pragma once

#include "script/lua_callback.h"

#include <unordered_map>
#include <vector>

// What scripts have defined of the data that their server describes by itself: the calls that it makes on the game's
// entities and the properties of these. They register their definitions once, as tables.
namespace net {

using namespace engine;

/// How a value lies on the wire (OctetsStream tells the forms) and what scripts get for it. Any other number is a
/// definition's id.
enum class TypeCode
{
    Boolean = 1,
    SByte = 2,
    Byte = 3,
    Short = 4,   // from here to ULong: compressed
    UShort = 5,
    Int = 6,
    UInt = 7,
    Long = 8,   // the 64-bit ones are a text of 8 bytes for scripts
    ULong = 9,
    Float = 10,
    Double = 11,
    Text = 12,   // behind its length, compressed

    // As their definition tells.
    Array = 13,    // elements behind their number, compressed
    Record = 14,   // members, back to back
    Map = 15       // keys and values in turn, behind their number, compressed
};

/// A member of a record or a property of a component.
struct NamedType
{
    script::LuaReference name;
    TypeCode type{};
};

/// What an array's elements or a map's values are.
struct SubType
{
    TypeCode type{};
    bool isTable = false;   // records of these members, in place of the type
    std::vector<NamedType> members;
};

struct TypeDefine
{
    int id = 0;
    std::optional<TypeCode> type;   // none: its own id
    TypeCode key_type{};
    SubType sub_type;   // its members are a record's, too

    /// For logs.
    std::string ToString() const;
};

/// A call that the server makes.
struct RPCDefine
{
    std::vector<TypeCode> args;
};

struct CompDefine
{
    int id = 0;
    std::string name;
    std::vector<NamedType> properties;

    /// For logs.
    std::string ToString() const;
};

/// One set of definitions; it never changes. Main thread only.
class RPCInterface
{
public:
    /// GameUtil.RegistMsgDef: replaces all definitions by those of a table. An id that comes twice throws, and changes
    /// nothing.
    static void RegistMsgDef(Arguments& in, Results& out);
    /// The set that holds now. Keep it while you parse: any new Lua value may run a finaliser that registers another.
    static std::shared_ptr<const RPCInterface> Current() { return s_current; }

    // What isn't defined throws.
    const TypeDefine& GetTypeDefineByID(TypeCode id) const;
    const CompDefine& GetCompDefineById(int id) const;
    const NamedType& GetProperty(int componentId, std::uint32_t index) const;
    /// The arguments of a call.
    const std::vector<TypeCode>& GetArguments(std::uint32_t rpcIndex) const;

private:
    static std::shared_ptr<const RPCInterface> s_current;   // never null

    std::unordered_map<int, TypeDefine> TypeDefines;
    std::unordered_map<int, CompDefine> CompDefines;
    std::vector<RPCDefine> GameServerRPC;
};

}   // namespace net
