/*
 * Carries connection changes and received records from the network's thread to scripts, and frames
 * the other way. A client id leads to its current session in m_clients; news from a session that
 * is no longer current finds no client and is dropped. Frames gather in m_arriving, enter the
 * inbox together when a read ends, and leave it through GetProtocols, while connection changes
 * wait in a list of their own for Update. One mutex guards what the threads share, and sessions
 * are opened, closed and sent to only after it is released.
 */
#include "net/game/ec_game_session.h"

#include "engine/maths/hash.h"
#include "foundation/platform/system_info_bridge.h"
#include "foundation/time/ec_time_manager.h"
#include "net/sessions/poll_io.h"
#include "net/unused/common_proto_manage.h"
#include "proto/schema.h"
#include "script/lua_callback.h"

#include <algorithm>

namespace net {

using namespace std::chrono_literals;

namespace {

std::shared_ptr<proto::Message> TakeMessage(const CommonData& record)
{
    const auto handle = ByteArrayHelper::Read<std::int32_t>(record.m_os->View(), 0);
    std::shared_ptr<proto::Message> message = CommonProtoManage::ReceiveProtoBufferMsg(handle);
    // The handle is given up once the message is fetched; the shared pointer keeps the message
    // alive for the caller.
    CommonProtoManage::RemoveProtoBufferMsg(handle);
    return message;
}

/// A table of types and streams in turn, nil when nothing came.
void GiveProtocols(Arguments& in, Results& out)
{
    const ObjectRef* object = in.Find(1);
    ECGameSession* hub = object ? object->As<ECGameSession>() : nullptr;
    if (!hub)
        return;
    const std::vector<CommonData> frames = hub->GetProtocols();
    if (frames.empty())
        return out.Nil();
    // Two elements a frame: three frames make a table of 6, with types at 1, 3 and 5 and their
    // streams or messages at 2, 4 and 6.
    out.Open(2 * static_cast<int>(frames.size()));
    int index = 0;
    for (const CommonData& frame : frames) {
        out.Number(frame.type);
        out.Put(++index);
        frame.type == PROTOCOL_GAMEDATASEND ? out.Push(frame.m_os) : out.Push(TakeMessage(frame));
        out.Put(++index);
    }
    out.Close();
}

}   // namespace

void ECGameSession::Describe(ClassRecord<ECGameSession>& c)
{
    c.Static("Instance", &ECGameSession::Instance);
    c.Method("ConnectToServer", &ECGameSession::ConnectToServer);
    c.Method("DisConnectServer", &ECGameSession::DisConnectServer);
    c.Method("IsClientConnected", &ECGameSession::IsClientConnected);
    c.Method("Close", &ECGameSession::Close);
    // The frame is all that is sent; its type is only the scripts' word for it.
    c.Method("SendLuaProtocol", [](ECGameSession& self, int /*type*/, OctetsStream& stream, int clientId) {
        self.SendNetDataToClient(clientId, stream.View());
    });
    c.Static("GetProtocols", GiveProtocols);
    c.Method("ClearOldProtocols", &ECGameSession::ClearOldProtocols);
    c.Method("Tick", [](ECGameSession& self, float /*dt*/) { self.Update(); });
    c.Method("GetPing", [](ECGameSession&) { return 0; });   // nobody measures it
}

ECGameSession& ECGameSession::Instance()
{
    // Never deleted, so the pointer that the repeated keep-alive holds stays valid.
    static ECGameSession& session = *new ECGameSession;
    return session;
}

ECGameSession::ECGameSession()
{
    PollIO::Repeat(14s, [this] { SendKeepAlive(); });
}

int ECGameSession::ConnectToServer(const std::string& addr, int port)
{
    const std::string portText = std::to_string(port);
    // Hashed from the address as given, before it is turned into another family's form, so the
    // same address and port lead to the same id at each call.
    const int clientId = HashText(addr + ":" + portText);
    // Where there is only IPv6, the server has another address, whose form tells the family.
    const auto [server, family] = foundation::SystemInfoBridge::getIPType(addr, portText);
    auto session = std::make_shared<Session>(*this, server, port, 5s);
    {
        std::lock_guard lock(m_csSession);
        GameClient& client = m_clients[clientId];
        // A session that is connecting or connected stays. The new one was never opened and is
        // simply dropped.
        if (client.session)
            return clientId;
        client.session = session;
    }
    // Opened only after it is entered in m_clients: otherwise OnAddSession could come first, find
    // no client and lose the "connected" event.
    PollIO::Open(std::move(session));
    return clientId;
}

void ECGameSession::DisConnectServer(int clientId)
{
    std::shared_ptr<Session> session;
    {
        std::lock_guard lock(m_csSession);
        auto client = m_clients.find(clientId);
        if (client == m_clients.end())
            return;
        // Emptying the client first makes the session unknown to FindClient. When its end is
        // reported later, no second event follows, and scripts see ByClient rather than ByNetwork.
        session = std::exchange(client->second, {}).session;
        AddEvent({clientId, Broken, ByClient});
    }
    // Outside the lock, because a callback into OnDelSession would lock the same mutex again.
    if (session)
        session->Close();
}

bool ECGameSession::IsClientConnected(int clientId)
{
    std::lock_guard lock(m_csSession);
    auto client = m_clients.find(clientId);
    return client != m_clients.end() && client->second.isKeeping;
}

void ECGameSession::Close()
{
    // The ids are copied because DisConnectServer takes the lock itself.
    std::vector<int> clients;
    {
        std::lock_guard lock(m_csSession);
        for (const auto& [clientId, client] : m_clients)
            clients.push_back(clientId);
    }
    for (int clientId : clients)
        DisConnectServer(clientId);
    PollIO::CloseIO();
    // Comes last, when the network's thread can add nothing more. Connection events are kept, so
    // the next Update still tells scripts of the disconnects.
    ClearOldProtocols();
}

bool ECGameSession::SendNetDataToClient(int clientId, std::string_view frame)
{
    std::shared_ptr<Session> session;
    {
        std::lock_guard lock(m_csSession);
        auto client = m_clients.find(clientId);
        if (client != m_clients.end())
            session = client->second.session;
    }
    // The copied pointer keeps the session alive even if another thread drops it from m_clients
    // meanwhile. The result tells that there was a session, not that the frame arrived.
    if (session)
        session->Send(frame);
    return session != nullptr;
}

// The frame has 12 bytes, low byte first: the length 8 counts the two 4-byte numbers behind it.
// The view needs its size spelled out, as the text would otherwise end at the first zero byte.
void ECGameSession::SendKeepAlive()
{
    // Length, protocol id 0, and the number 16.
    static constexpr std::string_view frame("\x08\0\0\0\0\0\0\0\x10\0\0\0", 12);
    std::vector<std::shared_ptr<Session>> sessions;
    {
        std::lock_guard lock(m_csSession);
        for (const auto& [clientId, client] : m_clients) {
            if (client.session)
                sessions.push_back(client.session);
        }
    }
    for (const auto& session : sessions)
        session->Send(frame);
}

std::vector<CommonData> ECGameSession::GetProtocols()
{
    std::lock_guard lock(m_csSession);
    // Taking the whole list under one lock means that each record is handed out once, and later
    // ones start a new list.
    return std::exchange(NewPrtcList, {});
}

void ECGameSession::ClearOldProtocols()
{
    // Only the waiting records go; the times in ProtoCreateTimeMap remain.
    GetProtocols();
}

std::optional<double> ECGameSession::ProtoCreateTime(std::uint32_t protocolId)
{
    std::lock_guard lock(m_csSession);
    auto time = ProtoCreateTimeMap.find(protocolId);
    return time == ProtoCreateTimeMap.end() ? std::nullopt : std::optional(time->second);
}

void ECGameSession::Update()
{
    // Scripts may connect and disconnect when they are told: what follows from that is told in the next frame.
    std::vector<ConnectStateEvent> events;
    {
        std::lock_guard lock(m_csSession);
        // Swapped out so that the handlers run without the lock, which ConnectToServer and
        // DisConnectServer need for themselves.
        events.swap(m_connectEventList);
    }
    for (const ConnectStateEvent& event : events) {
        if (script::wLua::L)
            script::CallGlobal("OnConnectStateChanged", event.ClientId, event.State, event.Type);
    }
}

void ECGameSession::OnAddSession(Session& session)
{
    std::lock_guard lock(m_csSession);
    if (auto* client = FindClient(session)) {
        client->second.isKeeping = true;
        AddEvent({client->first, Connected, None});
    }
}

void ECGameSession::OnDelSession(Session& session)
{
    std::lock_guard lock(m_csSession);
    if (auto* client = FindClient(session)) {
        // The entry stays with a null session, so ConnectToServer can use the same id again.
        client->second = {};
        AddEvent({client->first, Broken, ByNetwork});
    }
}

void ECGameSession::OnRecvProtocol(Session&, Protocol& protocol)
{
    // An exact match of type: an object of a derived class is ignored too.
    if (typeid(protocol) == typeid(CommonData))
        m_arriving.push_back(std::move(static_cast<CommonData&>(protocol)));
}

void ECGameSession::OnRecvEnd(Session& session)
{
    const double now = foundation::ECTimeManager::GetMillisecondsFromEpoch();
    {
        std::lock_guard lock(m_csSession);
        // If the client was disconnected during the read, its frames are dropped.
        if (FindClient(session)) {
            for (CommonData& frame : m_arriving)
                AddToInbox(std::move(frame), now);
        }
    }
    // Cleared in either case, or dropped frames would be taken for those of the next session that
    // is read.
    m_arriving.clear();
}

int ECGameSession::AddNewProtocol(CommonData protocol)
{
    const double now = foundation::ECTimeManager::GetMillisecondsFromEpoch();
    std::lock_guard lock(m_csSession);
    AddToInbox(std::move(protocol), now);
    return static_cast<int>(NewPrtcList.size());
}

void ECGameSession::AddToInbox(CommonData&& protocol, double now)
{
    // One time goes to both the record and the map, where a later record with the same id
    // overwrites it.
    protocol.Syncinfo.RecvTime = ProtoCreateTimeMap[protocol.proto_id] = now;
    NewPrtcList.push_back(std::move(protocol));
}

std::pair<const int, ECGameSession::GameClient>* ECGameSession::FindClient(const Session& session)
{
    auto isCurrent = [&](const auto& client) { return client.second.session.get() == &session; };
    auto client = std::find_if(m_clients.begin(), m_clients.end(), isCurrent);
    return client == m_clients.end() ? nullptr : &*client;
}

void ECGameSession::AddEvent(ConnectStateEvent event)
{
    // At most one of a kind waits for each client. The last word is the client's present state: a repeated event moves
    // behind the client's other one.
    std::vector<ConnectStateEvent>& events = m_connectEventList;
    auto ofClient = [&](const ConnectStateEvent& e) { return e.ClientId == event.ClientId; };
    auto last = std::find_if(events.rbegin(), events.rend(), ofClient);
    // Only the reason changes when the client's latest waiting event has the same state, so its
    // place in the list is kept.
    if (last != events.rend() && last->State == event.State) {
        last->Type = event.Type;
        return;
    }
    // With Connected, Broken waiting, a new Connected removes the first and goes to the end:
    // Broken, Connected. Scripts thus hear of the break and end with the present state.
    std::erase_if(events, [&](const ConnectStateEvent& e) { return ofClient(e) && e.State == event.State; });
    events.push_back(event);
}

}   // namespace net
