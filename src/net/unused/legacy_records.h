#pragma once

#include "engine/maths/vector.h"
#include "net/bytes/record.h"

// Messages of the network framework that a game may have in place of its scripts' own: a handshake, services of a session,
// and the binary commands inside a GameDataSend. The client sends none of them.
namespace net {

struct Challenge
{
    static constexpr int PROTOCOL_TYPE = 1;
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
    static constexpr int PROTOCOL_TYPE = 2;
    std::string nonce;
    static constexpr std::tuple fields{&KeyExchange::nonce};
};

struct Response
{
    static constexpr int PROTOCOL_TYPE = 3;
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
    static constexpr int PROTOCOL_TYPE = 34;
    std::string data;   // see EncodeCommand
    static constexpr std::tuple fields{&GameDataSend::data};
};

struct MarshalData
{
    static constexpr int PROTOCOL_TYPE = 56;
    std::string data;
    std::uint32_t localsid = 0;
    static constexpr std::tuple fields{&MarshalData::data, &MarshalData::localsid};
};

struct KeepAlive
{
    static constexpr int PROTOCOL_TYPE = 90;
    std::int8_t code = 0;
    static constexpr std::tuple fields{&KeepAlive::code};
};

struct GetClientData
{
    static constexpr int PROTOCOL_TYPE = 162;
    std::int64_t roleid = 0;
    std::uint32_t localsid = 0;
    static constexpr std::tuple fields{&GetClientData::roleid, &GetClientData::localsid};
};

// Commands, below their names on the wire.

/// player_move and player_skill_move differ in their type and in what the speed is written as.
template <int Type, class Speed>
struct MoveCommand
{
    static constexpr int COMMAND_TYPE = Type;
    static constexpr std::uint16_t HasFaceDirection = 0x0800;   // in `flags`; without it face_dir isn't written

    engine::Vector3 pos;
    double timestamp = 0;
    std::uint16_t flags = 0;
    float move_dir = 0;
    std::uint16_t use_time = 0;
    Speed speed = 0;
    std::uint8_t move_stamp = 0;
    float face_dir = 0;
};
using player_move = MoveCommand<1, float>;
using player_skill_move = MoveCommand<116, std::uint16_t>;

template <int Type, class Speed>
void marshal(OctetsStream& os, const MoveCommand<Type, Speed>& move)
{
    for (float coordinate : {move.pos.x, move.pos.y, move.pos.z})
        os.marshal(coordinate);
    os.marshal(move.timestamp);
    os.marshal(move.flags);
    os.marshal(move.move_dir);
    os.marshal(move.use_time);
    os.marshal(move.speed);
    os.marshal(move.move_stamp);
    if (move.flags & move.HasFaceDirection)
        os.marshal(move.face_dir);
}

/// What the task system has for the server.
struct cmd_task_notify
{
    static constexpr int COMMAND_TYPE = 22;
    std::string placeholder;
    static constexpr std::tuple fields{&cmd_task_notify::placeholder};
};

/// The type in 2 bytes, then the fields.
template <class C>
std::string EncodeCommand(const C& command)
{
    OctetsStream os;
    os.marshal(static_cast<std::uint16_t>(C::COMMAND_TYPE));
    marshal(os, command);
    return std::string(os.View());
}

}   // namespace net
