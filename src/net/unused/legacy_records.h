#pragma once

#include "net/unused/commands.h"

// Messages of the network framework that a game may have in place of its scripts' own: a handshake, and services of a
// session. `ProtocolOf` makes a Protocol of each. The client sends none of them.
namespace net {

struct Challenge
{
    static constexpr int PROTOCOL_TYPE = PROTOCOL_CHALLENGE, SIZE_POLICY = 64, PRIORITY = 101;
    std::string nonce;
    std::uint32_t version = 0;
    std::string res_version;
    std::string edition;
    std::int8_t algo = 0;
    std::uint32_t server_time = 0;
    static constexpr std::tuple fields{&Challenge::nonce,   &Challenge::version, &Challenge::res_version,
                                       &Challenge::edition, &Challenge::algo,    &Challenge::server_time};
};

struct KeyExchange
{
    static constexpr int PROTOCOL_TYPE = PROTOCOL_KEYEXCHANGE, SIZE_POLICY = 32, PRIORITY = 101;
    std::string nonce;
    static constexpr std::tuple fields{&KeyExchange::nonce};
};

struct Response
{
    static constexpr int PROTOCOL_TYPE = 3, SIZE_POLICY = 1024, PRIORITY = 101;
    std::string identity;
    std::int32_t userid = 0;
    std::int8_t algo = 0;
    std::string response;
    std::string device_info;
    static constexpr std::tuple fields{&Response::identity, &Response::userid, &Response::algo, &Response::response,
                                       &Response::device_info};
};

struct GameDataSend
{
    static constexpr int PROTOCOL_TYPE = PROTOCOL_GAMEDATASEND, SIZE_POLICY = 65535, PRIORITY = 1;
    std::string data;                      // see EncodeCommand
    std::shared_ptr<Command> rawCommand;   // what the data say; not sent
    static constexpr std::tuple fields{&GameDataSend::data};
};

struct MarshalData
{
    static constexpr int PROTOCOL_TYPE = PROTOCOL_MARSHALDATA, SIZE_POLICY = 65536, PRIORITY = 1;
    std::string data;
    std::uint32_t localsid = 0;
    static constexpr std::tuple fields{&MarshalData::data, &MarshalData::localsid};
};

struct KeepAlive
{
    static constexpr int PROTOCOL_TYPE = PROTOCOL_KEEPALIVE, SIZE_POLICY = 16, PRIORITY = 0;
    std::int8_t code = 0;
    float Lastsend = 0;   // seconds; these two are not sent
    float LastReceive = 0;
    static constexpr std::tuple fields{&KeepAlive::code};
};

struct GetClientData
{
    static constexpr int PROTOCOL_TYPE = 162, SIZE_POLICY = 32, PRIORITY = 1;
    std::int64_t roleid = 0;
    std::uint32_t localsid = 0;
    static constexpr std::tuple fields{&GetClientData::roleid, &GetClientData::localsid};
};

/// Stands for a record of a type that couldn't be made.
struct ProtocolDefault
{
    static constexpr int PROTOCOL_TYPE = 0, SIZE_POLICY = 16, PRIORITY = 0;
    int errorType = 0;
    static constexpr std::tuple<> fields{};
};

/// What a server says of itself.
struct Attr
{
    struct Mix
    {
        explicit Mix(std::uint8_t n = 0)
            : load(n), lambda(n), anything(n), doubleExp(n), doubleMoney(n), doubleObject(n), doubleSP(n), freeZone(n)
        {}

        std::uint8_t load, lambda, anything, doubleExp, doubleMoney, doubleObject, doubleSP, freeZone;
    };

    std::uint32_t _attr = 0;
    Mix _value{0};
};

}   // namespace net
