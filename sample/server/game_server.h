#pragma once

#include "frame_server.h"

#include "connection.pb.h"

#include <cstdint>
#include <functional>
#include <map>
#include <string_view>

namespace sample {

using namespace ftproto;

/// The game's one scene: lets players in, keeps where they are, and tells each of them about the others.
///
///     client                      server
///     CSEnterGame, its account    SCEnterGame, the scene, and a place in it unless the player is alone
///     CSEnterScene, its place     SCEnterScene, its entity id; to it and the others: SCNewEntity for whom they see now
///     CSMove, while it walks      to the others: SCBroadCastPlayerMove
///     (hangs up)                  to the others: SCDelEntity
///
/// A frame's protocol id is the id of its message. Other messages are ignored, but who sends what is no message, or
/// speaks out of turn, is hung up on.
class GameServer
{
public:
    /// Answers the clients of `frames`, which lives longer.
    explicit GameServer(FrameServer& frames);

private:
    struct Player
    {
        EntityPos place;
        bool isInScene = false;
    };

    /// Calls the function with every such message.
    template <class Message>
    void On(void (GameServer::*function)(int client, const Message& message));
    void Receive(int client, std::string_view frame);

    void EnterGame(int client, const CSEnterGame& request);
    void EnterScene(int client, const CSEnterScene& request);
    void Move(int client, const CSMove& move);
    void Leave(int client);

    template <class Message>
    void Send(int client, const Message& message);
    template <class Message>
    void SendToOthers(int client, const Message& message);

    /// Raises for a client that isn't as far as this.
    Player& FindPlayer(int client, bool isInScene);

    FrameServer& m_frames;
    std::map<std::uint32_t, std::function<void(int client, std::string_view body)>> m_functions;   // by message id
    std::map<int, Player> m_players;   // by client, whose number is the player's entity id, too
};

}   // namespace sample
