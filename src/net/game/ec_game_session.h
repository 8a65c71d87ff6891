#pragma once

#include "net/sessions/session.h"

#include <optional>
#include <unordered_map>
#include <unordered_set>

namespace net {

class Command;

/// The session hub: the one object through which scripts talk to game servers. A client id stands for an address with its
/// port. What happens on the network waits until scripts ask for it.
///
/// Main thread, but for what the manager is told.
class ECGameSession final : public Manager
{
public:
    static void Describe(ClassRecord<ECGameSession>& c);

    static ECGameSession& Instance();

    /// Starts to connect, unless that has begun or is done. Whether it succeeds is an event.
    int ConnectToServer(const std::string& addr, int port);
    void DisConnectServer(int clientId);
    bool IsClientConnected(int clientId);
    /// Disconnects every client and ends the network's thread; connecting starts it again.
    void Close();

    /// Sends a whole frame, now or when the connection is made. False when there is none and none is being made.
    bool SendNetDataToClient(int clientId, std::string_view frame);
    /// Sends nothing and returns false: game servers take no binary commands.
    bool SendGameData(const Command& /*command*/) { return false; }
    /// Tells every connected server that this client is still there; the network's thread does so every 14 seconds.
    void SendKeepAlive();

    /// What was received since the last time, the oldest first.
    std::vector<CommonData> GetProtocols();
    void ClearOldProtocols();
    /// Puts a record behind those received, and returns how many wait now. Scripts get the stream of a plain frame; that
    /// of any other type holds the handle of the message that they get, see CommonProtoManage.
    int AddNewProtocol(CommonData protocol);
    /// When the last frame with this protocol id came, in milliseconds since 1970.
    std::optional<double> ProtoCreateTime(std::uint32_t protocolId);

    /// Tells scripts what has become of their connections, through "OnConnectStateChanged".
    void Update();

    std::string Identification() const override { return "GameClient"; }

    /// Game-data commands that scripts handle themselves.
    inline static std::unordered_set<int> GameDataSendFilterList;

private:
    /// Numbers that scripts know.
    enum ConnectState
    {
        Connected = 0,
        Broken = 1
    };
    enum BrokenType
    {
        None = 0,
        ByClient = 1,
        ByNetwork = 2   // lost, closed by the server, or never made
    };
    struct ConnectStateEvent
    {
        int ClientId;
        ConnectState State;
        BrokenType Type;
    };
    struct GameClient
    {
        std::shared_ptr<Session> session;   // the current one; null: closed
        bool isKeeping = false;             // connected, not just connecting
    };

    ECGameSession();

    void OnAddSession(Session& session) override;
    void OnDelSession(Session& session) override;
    void OnAbortSession(Session& session) override { OnDelSession(session); }
    void OnRecvProtocol(Session& session, Protocol& protocol) override;
    void OnRecvEnd(Session& session) override;

    // With the lock held.
    std::pair<const int, GameClient>* FindClient(const Session& session);
    void AddEvent(ConnectStateEvent event);
    void AddToInbox(CommonData&& protocol, double now);

    std::vector<CommonData> m_arriving;   // of the poll thread: the frames of one read, which enter the inbox together

    std::mutex m_csSession;                          // guards all below
    std::unordered_map<int, GameClient> m_clients;   // never removed
    std::vector<ConnectStateEvent> m_connectEventList;
    std::vector<CommonData> NewPrtcList;
    std::unordered_map<std::uint32_t, double> ProtoCreateTimeMap;
};

}   // namespace net
