// Reads what the server describes by itself, after the definitions of the scripts, and the movements of units.

#include "engine/core/log.h"
#include "engine/files/text.h"
#include "foundation/log/log_file_adapter.h"
#include "net/bytes/octets_stream.h"
#include "net/game/rpc_interface.h"
#include "net/game/script_functions.h"
#include "script/lua_int64.h"
#include "script/lua_name.h"

#include <algorithm>
#include <span>

namespace net {

namespace {

/// Reads values out of a stream and leaves them on the scripts' stack. The server may send anything: nothing is
/// made because it is announced, only because it has come, and values may lie inside each other only so deep.
class SelfDefMsgParser
{
public:
    SelfDefMsgParser(OctetsStream& stream, lua_State* L) : m_stream(stream), m_state(L) {}

    /// Pushes the next value. `definition` describes the parts of an array, a record or a map.
    void ParseByType(TypeCode type, const TypeDefine* definition = nullptr);

    /// Puts values of these types into the table at `table`, from `index` on. Answers the index behind the last.
    int ParseInto(int table, int index, std::span<const TypeCode> types);
    /// Puts a property's value into the table at `table`, under the property's name.
    void ParseEntityCmpProp(int table, int componentId, std::uint32_t index);

    /// As they were when the parser was made.
    const RPCInterface& Definitions() const { return *m_definitions; }

private:
    static constexpr int MaxDepth = 100;

    void ParseArray(const TypeDefine& definition);
    void ParseCustom(const std::vector<NamedType>& members);
    void ParseDic(const TypeDefine& definition);
    void ParseSubType(const SubType& type);
    /// Raises for an element that takes no byte: the server could announce any number of them.
    void CheckElement(int start) const;

    OctetsStream& m_stream;
    lua_State* m_state;
    std::shared_ptr<const RPCInterface> m_definitions = RPCInterface::Current();
    int m_depth = 0;
};

void SelfDefMsgParser::ParseByType(TypeCode type, const TypeDefine* definition)
{
    switch (type) {
    case TypeCode::Boolean:
        return lua_pushboolean(m_state, m_stream.unmarshal<bool>());
    case TypeCode::SByte:
        return lua_pushinteger(m_state, m_stream.unmarshal<std::int8_t>());
    case TypeCode::Byte:
        return lua_pushinteger(m_state, m_stream.unmarshal<std::uint8_t>());
    case TypeCode::Short:
        return lua_pushinteger(m_state, m_stream.unmarshal_compress<std::int16_t>());
    case TypeCode::UShort:
        return lua_pushinteger(m_state, m_stream.unmarshal_compress<std::uint16_t>());
    case TypeCode::Int:
        return lua_pushinteger(m_state, m_stream.unmarshal_compress<std::int32_t>());
    case TypeCode::UInt:
        return lua_pushnumber(m_state, m_stream.unmarshal_compress<std::uint32_t>());
    case TypeCode::Long:
        return script::Push(m_state, script::LuaInt64{m_stream.unmarshal_compress<std::int64_t>()});
    case TypeCode::ULong:
        return script::Push(m_state, script::LuaUInt64{m_stream.unmarshal_compress<std::uint64_t>()});
    case TypeCode::Float:
        return lua_pushnumber(m_state, m_stream.unmarshal<float>());
    case TypeCode::Double:
        return lua_pushnumber(m_state, m_stream.unmarshal<double>());
    case TypeCode::Text:
        return script::Push(m_state, m_stream.unmarshal_text_compress());
    case TypeCode::Array:
    case TypeCode::Record:
    case TypeCode::Map:
        if (!definition)
            throw std::invalid_argument("an array, a record or a map needs a definition: its id was expected, " +
                                        std::to_string(static_cast<int>(type)) + " came");
        if (type == TypeCode::Array)
            return ParseArray(*definition);
        if (type == TypeCode::Map)
            return ParseDic(*definition);
        return ParseCustom(definition->sub_type.members);
    }

    // A definition may name another one. Where they go round in circles, they end here, too.
    if (++m_depth > MaxDepth)
        throw std::length_error("values lie more than " + std::to_string(MaxDepth) + " deep inside each other");
    luaL_checkstack(m_state, 8, "nested values");
    const TypeDefine& named = m_definitions->GetTypeDefineByID(type);
    ParseByType(named.type.value_or(type), &named);
    --m_depth;
}

void SelfDefMsgParser::ParseArray(const TypeDefine& definition)
{
    const auto count = m_stream.unmarshal_compress<std::uint32_t>();
    // A longer table grows with what really comes.
    lua_createtable(m_state, static_cast<int>(std::min(count, 1024u)), 0);
    for (int i = 1; static_cast<std::uint32_t>(i) <= count; ++i) {
        const int start = m_stream.position();
        ParseSubType(definition.sub_type);
        CheckElement(start);
        lua_rawseti(m_state, -2, i);
    }
}

void SelfDefMsgParser::ParseCustom(const std::vector<NamedType>& members)
{
    lua_createtable(m_state, 0, static_cast<int>(members.size()));
    for (const NamedType& member : members) {
        member.name.PushValue(m_state);
        ParseByType(member.type);
        lua_rawset(m_state, -3);
    }
}

void SelfDefMsgParser::ParseDic(const TypeDefine& definition)
{
    lua_newtable(m_state);
    for (auto left = m_stream.unmarshal_compress<std::uint32_t>(); left > 0; --left) {
        const int start = m_stream.position();
        ParseByType(definition.key_type);
        if (!lua_rawequal(m_state, -1, -1))
            throw std::invalid_argument("a map has a key that is not a number");
        ParseSubType(definition.sub_type);
        CheckElement(start);
        lua_rawset(m_state, -3);
    }
}

void SelfDefMsgParser::CheckElement(int start) const
{
    if (m_stream.position() == start)
        throw std::invalid_argument("an array or a map has elements that take no byte");
}

void SelfDefMsgParser::ParseSubType(const SubType& type)
{
    type.isTable ? ParseCustom(type.members) : ParseByType(type.type);
}

int SelfDefMsgParser::ParseInto(int table, int index, std::span<const TypeCode> types)
{
    for (TypeCode type : types) {
        ParseByType(type);
        lua_rawseti(m_state, table, index++);
    }
    return index;
}

void SelfDefMsgParser::ParseEntityCmpProp(int table, int componentId, std::uint32_t index)
{
    const NamedType& property = m_definitions->GetProperty(componentId, index);
    property.name.PushValue(m_state);
    ParseByType(property.type);
    lua_rawset(m_state, table);
}

/// What messages tell of a unit. The movements leave out its uuid, which lies before them: an appearing unit brings one
/// along.
struct UnitFields
{
    using enum TypeCode;
    static constexpr TypeCode move[] = {Float, Float, Float, Float, Int, Float, UInt};
    static constexpr TypeCode parabolaMove[] = {Float,  Float, Float, Float, Float,  Float,
                                                Double, Float, Float, Float, Boolean};
    static constexpr TypeCode lineMove[] = {Float, Float, Float, Float, Float, Double,
                                            Float, Float, Float, Int,   Float, Boolean};
    static constexpr TypeCode stopMotion[] = {Float, Float, Float};
    static constexpr TypeCode unitHide[] = {Boolean};
    static constexpr TypeCode teleport[] = {ULong, Float, Float, Float, Boolean};
    static constexpr TypeCode appearance[] = {ULong, Float, Float, Float, Float, UInt, Boolean};
};

OctetsStream& StreamArgument(lua_State* L)
{
    script::LuaArguments in(L);
    return Required<OctetsStream>(in, 1);
}

/// The table that a function fills is its last argument.
int TableArgument(lua_State* L)
{
    if (!lua_istable(L, -1))
        throw std::invalid_argument(std::string("a table to fill was expected as the last argument, a ") +
                                    luaL_typename(L, -1) + " came");
    return lua_gettop(L);
}

/// Returns a unit's uuid and these fields.
template <const auto& Fields>
int ParseUnitFields(lua_State* L)
{
    SelfDefMsgParser parser(StreamArgument(L), L);
    parser.ParseByType(TypeCode::ULong);
    for (TypeCode type : Fields)
        parser.ParseByType(type);
    return 1 + static_cast<int>(std::size(Fields));
}

int ParseMoveProtocol(lua_State* L)
{
    const int count = ParseUnitFields<UnitFields::move>(L);
    lua_pushinteger(L, Narrow<std::int32_t>(lua_tonumber(L, -1)));   // scripts take the last one as signed
    lua_replace(L, -2);
    return count;
}

int ParseRPC(lua_State* L)
{
    OctetsStream& stream = StreamArgument(L);
    const int table = TableArgument(L);
    SelfDefMsgParser parser(stream, L);
    script::PushName<"entity_uuid">(L);
    parser.ParseByType(TypeCode::ULong);
    lua_rawset(L, table);
    const auto index = stream.unmarshal_compress<std::uint32_t>();
    script::PushName<"func_index">(L);
    lua_pushinteger(L, static_cast<std::int32_t>(index));
    lua_rawset(L, table);
    parser.ParseInto(table, 1, parser.Definitions().GetArguments(index));
    lua_settop(L, table);
    return 1;
}

/// Tells the log file and the log all bytes of a message that can't be read.
void LogErrorBytes(const OctetsStream& stream)
{
    const std::string text = "ErrorBytes:" + EncodeHex(stream.View());
    foundation::LogFileAdapter::PushMsg(text);
    Log::Error(text);
}

int ParseUnitAppear(lua_State* L)
{
    enum Motion
    {
        Parabola = 5,
        Line = 6
    };

    OctetsStream& stream = StreamArgument(L);
    const int table = TableArgument(L);
    SelfDefMsgParser parser(stream, L);
    int index = parser.ParseInto(table, 1, UnitFields::appearance);
    lua_rawgeti(L, table, 6);
    const auto motion = lua_tointeger(L, -1);
    lua_pop(L, 1);
    if (motion == Line)
        index = parser.ParseInto(table, index, UnitFields::lineMove);
    else if (motion == Parabola)
        index = parser.ParseInto(table, index, UnitFields::parabolaMove);

    for (auto components = stream.unmarshal_compress<std::uint32_t>(); components > 0; --components) {
        const auto id = stream.unmarshal_compress<std::uint32_t>();
        lua_pushnumber(L, id);
        lua_rawseti(L, table, index++);
        lua_newtable(L);
        lua_pushvalue(L, -1);
        lua_rawseti(L, table, index++);
        const int properties = lua_gettop(L);
        for (auto left = stream.unmarshal_compress<std::uint32_t>(); left > 0; --left) {
            const auto property = stream.unmarshal_compress<std::uint32_t>();
            try {
                parser.ParseEntityCmpProp(properties, static_cast<int>(id), property);
            } catch (const std::exception&) {
                LogErrorBytes(stream);
                throw;
            }
        }
        lua_pop(L, 1);
    }
    return 0;
}

int ParseUnitTeleport(lua_State* L)
{
    SelfDefMsgParser(StreamArgument(L), L).ParseInto(TableArgument(L), 1, UnitFields::teleport);
    return 0;
}

int ParseEntityComponentsHead(lua_State* L)
{
    OctetsStream& stream = StreamArgument(L);
    SelfDefMsgParser(stream, L).ParseByType(TypeCode::ULong);
    for (int i = 0; i < 2; ++i)
        lua_pushinteger(L, static_cast<std::int32_t>(stream.unmarshal_compress<std::uint32_t>()));
    stream.ReadBytes(1);
    return 3;
}

int ParseEntityComponentsBody(lua_State* L)
{
    const auto component = script::Read<std::int32_t>(L, 2);
    const auto property = script::Read<std::uint32_t>(L, 3);
    SelfDefMsgParser(StreamArgument(L), L).ParseEntityCmpProp(TableArgument(L), component, property);
    return 0;
}

}   // namespace

void DescribeSelfDefinedData(script::ScriptRegistry& r)
{
    using script::Raw;
    r.Table("GameUtil")
        .Function("RegistMsgDef", &RPCInterface::RegistMsgDef, {"table"})
        .Function("ParseRPC", Raw<ParseRPC>)
        .Function("ParseUnitAppear", Raw<ParseUnitAppear>)
        .Function("ParseUnitTeleport", Raw<ParseUnitTeleport>)
        .Function("ParseEntityComponentsHead", Raw<ParseEntityComponentsHead>)
        .Function("ParseEntityComponentsBody", Raw<ParseEntityComponentsBody>)
        .Function("ParseMoveProtocol", Raw<ParseMoveProtocol>)
        .Function("ParseParabolaMoveProtocol", Raw<ParseUnitFields<UnitFields::parabolaMove>>)
        .Function("ParseLineMoveProtocol", Raw<ParseUnitFields<UnitFields::lineMove>>)
        .Function("ParseStopMotionProtocol", Raw<ParseUnitFields<UnitFields::stopMotion>>)
        .Function("ParseUnitHideProtocol", Raw<ParseUnitFields<UnitFields::unitHide>>);
}

}   // namespace net
