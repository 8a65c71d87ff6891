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
    static constexpr auto fields = std::tuple(NamedField{"id", &T::id}, NamedField{"properties", &T::properties});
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

void RPCInterface::RegistMsgDef(Arguments& in, Results&)
{
    auto define = in.Read<MessageDefine>(1);
    auto types = ById(std::move(define.types));
    CompDefines = ById(std::move(define.components));
    TypeDefines = std::move(types);
    GameServerRPC = std::move(define.interface.client);
}

const TypeDefine& RPCInterface::GetTypeDefineByID(TypeCode id)
{
    auto found = TypeDefines.find(static_cast<int>(id));
    if (found == TypeDefines.end())
        throw std::out_of_range("no type of id " + std::to_string(static_cast<int>(id)) + " is defined");
    return found->second;
}

const NamedType& RPCInterface::GetProperty(int componentId, std::uint32_t index)
{
    auto found = CompDefines.find(componentId);
    if (found == CompDefines.end())
        throw std::out_of_range("missing component id :" + std::to_string(componentId));
    const std::vector<NamedType>& properties = found->second.properties;
    if (index >= properties.size())
        throw std::out_of_range("component " + std::to_string(componentId) + " has " +
                                std::to_string(properties.size()) + " properties, none of index " +
                                std::to_string(index));
    return properties[index];
}

const std::vector<TypeCode>& RPCInterface::GetArguments(std::uint32_t rpcIndex)
{
    if (rpcIndex >= GameServerRPC.size())
        throw std::out_of_range(std::to_string(GameServerRPC.size()) + " calls are defined, none of index " +
                                std::to_string(rpcIndex));
    return GameServerRPC[rpcIndex].args;
}

}   // namespace net
