/*
 * Turns the table in which scripts define messages into a set of definitions, and answers lookups
 * in that set. The Marshal specialisations tie the table's fields to C++ members, and RegistMsgDef
 * reads through them, indexes types and components by id and then makes the new set current. A set
 * is replaced as a whole, never edited, so a parser that holds the earlier one goes on reading
 * consistent data. Lookups throw for an unknown id or index instead of returning a default.
 */
#include "net/game/rpc_interface.h"

namespace net {

namespace {

struct InterfaceDefine
{
    std::vector<RPCDefine> client;
};

struct MessageDefine
{
    std::vector<TypeDefine> types;
    InterfaceDefine interface;
    std::vector<CompDefine> components;
};

// Takes the list by value so that its entries can be moved into the map. The id is copied first,
// because emplace may already have emptied the entry when it reports a duplicate.
template <class T>
std::unordered_map<int, T> ById(std::vector<T> defines)
{
    std::unordered_map<int, T> byId;
    for (T& define : defines) {
        const int id = define.id;
        if (!byId.emplace(id, std::move(define)).second)
            throw std::invalid_argument("RegistMsgDef: id " + std::to_string(id) + " is defined twice");
    }
    return byId;
}

/// The names and the type codes, each joined by commas.
std::pair<std::string, std::string> ListMembers(const std::vector<NamedType>& members)
{
    std::string names, types;
    for (const NamedType& member : members) {
        // Tests the codes, not the names: a code always adds text, while a first name may be
        // empty. Members a and b of types 6 and 12 give "a,b" and "6,12".
        const char* comma = types.empty() ? "" : ",";
        lua_State* L = script::wLua::L->L();
        member.name.PushValue(L);
        names.append(comma).append(script::Read<std::string>(L, -1));
        // Takes the pushed name off again, so that the scripts' stack is as high after each member
        // as before.
        lua_pop(L, 1);
        types.append(comma).append(std::to_string(static_cast<int>(member.type)));
    }
    return {names, types};
}

}   // namespace

}   // namespace net

// The tables that scripts write their definitions in.
namespace engine {

template <>
struct Marshal<net::NamedType> : MarshalFields<net::NamedType>
{
    using T = net::NamedType;
    static constexpr auto fields = std::tuple(NamedField{"name", &T::name}, NamedField{"type", &T::type});
};

// A sub type is either a type code or a table of members, both at the same position. The kind of
// the value sets isTable, which tells the parser which of the two to use.
template <>
struct Marshal<net::SubType>
{
    static net::SubType Read(Arguments& in, int position)
    {
        return {.type = in.Read<net::TypeCode>(position),
                .isTable = in.Kind(position) == ValueKind::Record,
                .members = in.Read<std::vector<net::NamedType>>(position)};
    }
};

template <>
struct Marshal<net::TypeDefine> : MarshalFields<net::TypeDefine>
{
    using T = net::TypeDefine;
    static constexpr auto fields =
        std::tuple(NamedField{"id", &T::id}, NamedField{"type", &T::type}, NamedField{"key_type", &T::key_type},
                   NamedField{"sub_type", &T::sub_type});
};

template <>
struct Marshal<net::CompDefine> : MarshalFields<net::CompDefine>
{
    using T = net::CompDefine;
    static constexpr auto fields =
        std::tuple(NamedField{"id", &T::id}, NamedField{"name", &T::name}, NamedField{"properties", &T::properties});
};

template <>
struct Marshal<net::RPCDefine> : MarshalFields<net::RPCDefine>
{
    static constexpr auto fields = std::tuple(NamedField{"args", &net::RPCDefine::args});
};

template <>
struct Marshal<net::InterfaceDefine> : MarshalFields<net::InterfaceDefine>
{
    static constexpr auto fields = std::tuple(NamedField{"client", &net::InterfaceDefine::client});
};

template <>
struct Marshal<net::MessageDefine> : MarshalFields<net::MessageDefine>
{
    using T = net::MessageDefine;
    static constexpr auto fields = std::tuple(NamedField{"Type", &T::types}, NamedField{"Interface", &T::interface},
                                              NamedField{"Component", &T::components});
};

}   // namespace engine

namespace net {

std::string TypeDefine::ToString() const
{
    const auto [names, types] = ListMembers(sub_type.members);
    // Without a type of its own, a definition shows its id here: id 20 gives "type:20".
    return "type:" + std::to_string(type ? static_cast<int>(*type) : id) +
           " subType:" + std::to_string(static_cast<int>(sub_type.type)) +
           " subTypeIsTable:" + ToText(sub_type.isTable) + " names:" + names + ", types:" + types;
}

std::string CompDefine::ToString() const
{
    const auto [names, types] = ListMembers(properties);
    return "name:" + name + " propTypes:" + types + " propNames:" + names;
}

// Starts as an empty set, so that lookups before any registration throw instead of meeting null.
std::shared_ptr<const RPCInterface> RPCInterface::s_current = std::make_shared<RPCInterface>();

void RPCInterface::RegistMsgDef(Arguments& in, Results&)
{
    auto define = in.Read<MessageDefine>(1);
    auto next = std::make_shared<RPCInterface>();
    // ById throws on a duplicate while the new set is still local, so s_current keeps the old one.
    next->TypeDefines = ById(std::move(define.types));
    next->CompDefines = ById(std::move(define.components));
    // Calls have no id: their place in the list, from 0, is the index that GetArguments takes.
    next->GameServerRPC = std::move(define.interface.client);
    s_current = std::move(next);
}

// The reference lives only as long as this set, so callers must hold the pointer from Current()
// while they use it. ParseByType handles codes 1 to 15 itself and asks here for other numbers.
const TypeDefine& RPCInterface::GetTypeDefineByID(TypeCode id) const
{
    auto found = TypeDefines.find(static_cast<int>(id));
    if (found == TypeDefines.end())
        throw std::out_of_range("no type of id " + std::to_string(static_cast<int>(id)) + " is defined");
    return found->second;
}

const CompDefine& RPCInterface::GetCompDefineById(int id) const
{
    auto found = CompDefines.find(id);
    if (found == CompDefines.end())
        throw std::out_of_range("missing component id :" + std::to_string(id));
    return found->second;
}

const NamedType& RPCInterface::GetProperty(int componentId, std::uint32_t index) const
{
    const std::vector<NamedType>& properties = GetCompDefineById(componentId).properties;
    // With 3 properties, indexes 0 to 2 pass. An unknown component has already thrown above.
    if (index >= properties.size())
        throw std::out_of_range("component " + std::to_string(componentId) + " has " +
                                std::to_string(properties.size()) + " properties, none of index " +
                                std::to_string(index));
    return properties[index];
}

const std::vector<TypeCode>& RPCInterface::GetArguments(std::uint32_t rpcIndex) const
{
    if (rpcIndex >= GameServerRPC.size())
        throw std::out_of_range(std::to_string(GameServerRPC.size()) + " calls are defined, none of index " +
                                std::to_string(rpcIndex));
    return GameServerRPC[rpcIndex].args;
}

}   // namespace net
