/*
 * Registers a handler for each of three client messages under its message id, and hooks itself
 * into the frame server's two callbacks. An incoming frame is cut into head and body, the id picks
 * the handler, and the handler answers through Send or SendToOthers. The handlers share m_players:
 * EnterGame adds the client, EnterScene marks it as in the scene, Move needs that mark, and Leave
 * takes the entry out. Errors raised on the way end in Receive, which closes that one client's
 * connection.
 */
#include "game_server.h"

#include "entities.pb.h"
#include "enumerations.pb.h"
#include "error_codes.pb.h"

#include <cstdio>
#include <cstring>
#include <iterator>
#include <stdexcept>
#include <string>

namespace sample {

namespace {

constexpr int scene = 1;

/// For players who don't come first: where they usually begin there is room for one.
constexpr struct
{
    float x, z, direction;
} places[] = {{-3.9f, -0.2f, 75}, {0.1f, 8, 75}, {1.1f, 0.1f, 75}};

SCNewEntity NewEntity(int client, const EntityPos& place)
{
    SCNewEntity entity;
    entity.set_entity_id(client);
    *entity.mutable_pos() = place;
    entity.set_entity_type(EEntityType_Human);
    return entity;
}

}   // namespace

GameServer::GameServer(FrameServer& frames) : m_frames(frames)
{
    On(&GameServer::EnterGame);
    On(&GameServer::EnterScene);
    On(&GameServer::Move);
    frames.received = [this](int client, std::string_view frame) { Receive(client, frame); };
    frames.closed = [this](int client) { Leave(client); };
}

template <class Message>
void GameServer::On(void (GameServer::*function)(int client, const Message& message))
{
    // The key is the id that a default-constructed message reports, so a handler's parameter type
    // alone decides which frames reach it.
    m_functions[Message().msgid()] = [this, function](int client, std::string_view body) {
        Message message;
        if (!message.ParseFromArray(body.data(), static_cast<int>(body.size())))
            throw std::runtime_error("no " + message.GetTypeName());
        (this->*function)(client, message);
    };
}

// A frame: the length of what follows, the message's id, the message.
void GameServer::Receive(int client, std::string_view frame)
{
    try {
        std::uint32_t head[2];
        if (frame.size() < sizeof head)
            throw std::runtime_error("a frame without a message id");
        // Copied, not cast, because the frame's bytes needn't be aligned for 32-bit numbers. Only
        // head[1], the id, is used here; the body starts after all 8 bytes.
        std::memcpy(head, frame.data(), sizeof head);
        if (auto found = m_functions.find(head[1]); found != m_functions.end())
            found->second(client, frame.substr(sizeof head));
    } catch (const std::exception& error) {
        std::fprintf(stderr, "client %d: %s\n", client, error.what());
        m_frames.Close(client);
    }
}

template <class Message>
void GameServer::Send(int client, const Message& message)
{
    const std::string body = message.SerializeAsString();
    // The length counts the id but not itself: a body of 10 bytes gives 4 + 10 = 14, in a frame of
    // 18 bytes.
    const std::uint32_t head[] = {static_cast<std::uint32_t>(sizeof head[0] + body.size()),
                                  static_cast<std::uint32_t>(message.msgid())};
    m_frames.Send(client, std::string(reinterpret_cast<const char*>(head), sizeof head) + body);
}

template <class Message>
void GameServer::SendToOthers(int client, const Message& message)
{
    for (const auto& [other, player] : m_players) {
        // A client that has only done EnterGame is in the map too, but hears nothing of the others
        // yet.
        if (other != client && player.isInScene)
            Send(other, message);
    }
}

// The token proves the account. Nobody gives one out for this server, and it serves nobody but this machine.
void GameServer::EnterGame(int client, const CSEnterGame& request)
{
    SCEnterGame answer;
    if (request.account().empty()) {
        answer.set_errcode(ERR_LOGIN_INVALID_ACCOUNT);
        return Send(client, answer);
    }
    answer.set_errcode(ERR_OK);
    answer.set_scene_id(scene);
    // Tested before this client is added below; otherwise the first player would count itself and
    // be given a place.
    if (!m_players.empty()) {
        // Client 4 gets 4 % 3 = 1, the place at x 0.1 and z 8.
        const auto& free = places[client % std::size(places)];
        WorldPos& position = *answer.mutable_pos()->mutable_pos();
        position.set_x(free.x);
        position.set_y(0);
        position.set_z(free.z);
        answer.mutable_pos()->set_dir(free.direction);
    }
    // Leaves an existing entry untouched, so a repeated request doesn't take a player out of the
    // scene.
    m_players.try_emplace(client);
    Send(client, answer);
}

void GameServer::EnterScene(int client, const CSEnterScene& request)
{
    // Asks for a player not yet in the scene, so entering twice raises.
    Player& player = FindPlayer(client, false);
    player = {.place = request.pos(), .isInScene = true};

    SCEnterScene answer;
    answer.set_errcode(ERR_OK);
    answer.set_scene_id(scene);
    answer.set_entity_id(client);
    Send(client, answer);

    SendToOthers(client, NewEntity(client, player.place));
    // The others have just been told of the newcomer; this is the opposite direction, one message
    // for each player already there.
    for (const auto& [other, seen] : m_players) {
        if (other != client && seen.isInScene)
            Send(client, NewEntity(other, seen.place));
    }
}

void GameServer::Move(int client, const CSMove& move)
{
    Player& player = FindPlayer(client, true);
    *player.place.mutable_pos() = move.pos();
    // The stored place is what EnterScene shows to players who come later, so it has to follow
    // each move.
    player.place.set_dir(static_cast<float>(move.face_dir()));

    SCBroadCastPlayerMove told;
    told.set_entity_id(client);
    *told.mutable_posinfo() = move.pos();
    told.set_operatortype(move.operator_type());
    told.set_movedir(move.move_dir());
    told.set_facedir(move.face_dir());
    told.set_usetime(move.use_time());
    told.set_movespeed(move.move_speed());
    SendToOthers(client, told);
}

void GameServer::Leave(int client)
{
    // Extracting removes the player but keeps its flag readable. A client that never entered the
    // scene was never shown to the others, so they aren't told.
    const auto left = m_players.extract(client);
    if (!left || !left.mapped().isInScene)
        return;
    SCDelEntity gone;
    gone.set_entity_id(client);
    SendToOthers(client, gone);
}

GameServer::Player& GameServer::FindPlayer(int client, bool isInScene)
{
    auto found = m_players.find(client);
    if (found == m_players.end() || found->second.isInScene != isInScene)
        throw std::runtime_error("a message out of turn");
    // The reference stays valid while other players come and go, since a std::map doesn't move its
    // entries.
    return found->second;
}

}   // namespace sample
