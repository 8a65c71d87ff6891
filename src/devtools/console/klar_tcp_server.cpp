#include "devtools/console/klar_tcp_server.h"

#include "engine/core/log.h"
#include "engine/device/network.h"
#include "engine/files/text.h"
#include "script/base_functions.h"
#include "script/lua_static.h"

#include <algorithm>
#include <arpa/inet.h>
#include <cassert>

namespace devtools {

using engine::Log;
using engine::NetworkInterface;

namespace {

/// Of one peer in one frame; more wait for the next, so that a flood of them can't hold the client up.
constexpr int maxChunksAtOnce = 1000;

std::optional<std::uint32_t> ReadIPv4(const std::string& address)
{
    in_addr numbers{};
    return inet_pton(AF_INET, address.c_str(), &numbers) == 1 ? std::optional(ntohl(numbers.s_addr)) : std::nullopt;
}

bool IsLoopback(const std::string& address)
{
    if (const auto numbers = ReadIPv4(address))
        return *numbers >> 24 == 127;
    in6_addr numbers{};
    return inet_pton(AF_INET6, address.c_str(), &numbers) == 1 && IN6_IS_ADDR_LOOPBACK(&numbers);
}

int RankAmong(const std::vector<NetworkInterface>& interfaces, const std::string& address)
{
    if (IsLoopback(address))
        return 300;
    const auto numbers = ReadIPv4(address);
    if (numbers && *numbers >> 16 == (169 << 8 | 254))
        return 0;
    const auto routed = std::ranges::find_if(interfaces, [](auto& each) { return each.isUp && !each.gateway.empty(); });
    const bool isRouted =
        routed != interfaces.end() && std::ranges::count(routed->addresses, address, &engine::NetworkAddress::address);
    return (numbers ? 1100 : 1000) + (isRouted ? 1000 : 0);
}

/// Each once, the highest rank first.
std::vector<std::string> Ranked(const std::vector<NetworkInterface>& interfaces, const std::vector<std::string>& all)
{
    std::vector<std::string> addresses;
    for (const std::string& address : all) {
        if (!std::ranges::count(addresses, address))
            addresses.push_back(address);
    }
    std::ranges::stable_sort(addresses, std::greater(), [&](auto& address) { return RankAmong(interfaces, address); });
    return addresses;
}

}   // namespace

KlarTcpServer::KlarTcpServer(std::string secret) : m_secret(std::move(secret))
{
    if (m_secret.size() > MaxSecretSize)
        throw std::invalid_argument("Lua console: a secret of at most " + std::to_string(MaxSecretSize) +
                                    " bytes expected, found a longer one");
}

KlarTcpServer::~KlarTcpServer()
{
    assert(!m_isUpdating);
    Stop();
}

KlarTcpServer& KlarTcpServer::Start(int port, bool ignoreNicsWithOccupiedPorts)
{
    bool hasFailed = false;
    for (const std::string& address : GetIPAddresses()) {
        try {
            if (MayListenOn(address))
                Start(address, port);
        } catch (const std::system_error& error) {
            Log::Warning(std::string("Lua console: ") + error.what());
            hasFailed = true;
        }
    }
    if (!IsStarted())
        throw std::runtime_error("Port was already occupied for all network interfaces");
    if (hasFailed && !ignoreNicsWithOccupiedPorts) {
        Stop();
        throw std::runtime_error("Port was already occupied for one or more network interfaces.");
    }
    return *this;
}

KlarTcpServer& KlarTcpServer::Start(int port, AddressFamily addressFamilyFilter)
{
    for (const std::string& address : GetIPAddresses()) {
        const AddressFamily family = ReadIPv4(address) ? AddressFamily::InterNetwork : AddressFamily::InterNetworkV6;
        try {
            if (family == addressFamilyFilter && MayListenOn(address))
                Start(address, port);
        } catch (const std::system_error&) {
            // The caller sees from GetListeningIPs what came of it.
        }
    }
    return *this;
}

KlarTcpServer& KlarTcpServer::Start(const std::string& ipAddress, int port)
{
    if (!MayListenOn(ipAddress))
        throw std::invalid_argument("Lua console: without a secret a loopback address expected, found " + ipAddress);
    _listeners.push_back(std::make_unique<ServerListener>(*this, ipAddress, port));
    return *this;
}

bool KlarTcpServer::MayListenOn(const std::string& address) const
{
    return !m_secret.empty() || IsLoopback(address);
}

void KlarTcpServer::Stop()
{
    for (const auto& listener : _listeners)
        listener->QueueStop();
    _listeners.clear();
    // Every connection is closed now, and an Update that is running forgets them by itself.
    connected_clients.Clear();
    if (!m_isUpdating)
        m_receive_data.clear();
}

bool KlarTcpServer::IsStarted() const
{
    return std::ranges::any_of(_listeners, [](const auto& listener) { return listener->Listener().Active(); });
}

void KlarTcpServer::Update()
{
    // A chunk may run frames, as a driver script does.
    if (std::exchange(m_isUpdating, true))
        return;
    engine::RunLogged([this] {
        TakeMessages();
        for (Pending& pending : m_receive_data)
            RunChunks(pending);
    });
    std::erase_if(m_receive_data, [](const Pending& pending) { return !pending.client->IsOpen(); });
    m_isUpdating = false;
}

void KlarTcpServer::TakeMessages()
{
    ConnectMsg message;
    for (int left = connected_clients.Count(); left > 0 && connected_clients.TryDequeue(message); --left) {
        const auto pending = std::ranges::find(m_receive_data, message.client, &Pending::client);
        if (message.msg_type == ConnectMsg::Type::Connected)
            m_receive_data.push_back({message.client});
        else if (pending == m_receive_data.end())
            continue;
        else if (message.msg_type == ConnectMsg::Type::Disconnected)
            pending->hasEnded = true;
        else if (pending->bytes.empty())
            pending->bytes = std::move(message.data);
        else
            pending->bytes += message.data;
    }
}

void KlarTcpServer::RunChunks(Pending& pending)
{
    TcpClient& client = *pending.client;
    std::string_view rest = pending.bytes;
    for (int count = 0; count < maxChunksAtOnce && client.IsOpen(); ++count) {
        std::optional<std::string_view> chunk;
        try {
            chunk = UnpackPackage(rest);
        } catch (const std::length_error& error) {
            Log::Warning(std::string("Lua console: ") + error.what());
            return client.Close();
        }
        if (!chunk) {
            if (pending.hasEnded)
                client.Close();
            break;
        }
        RunChunk(*chunk);
        client.Write(PackPackage(lua_print_data));
    }
    const std::size_t used = pending.bytes.size() - rest.size();
    pending.bytes.erase(0, used);
    client.Consume(used);
}

void KlarTcpServer::RunChunk(std::string_view chunk)
{
    using namespace script;
    lua_print_data.clear();
    if (!wLua::L)
        return LuaPrint("there is no Lua state yet");
    lua_State* L = wLua::L->L();
    const int top = lua_gettop(L);
    console_receive = true;
    const auto listening = Printed().Add([this](std::string_view text) {
        LuaPrint(text);
        LuaPrint("\n");
    });
    try {
        if (luaL_loadbuffer(L, chunk.data(), chunk.size(), "chunk") != 0 || !wLua::L->PCall(0, 0))
            LuaPrint(LuaState::ErrorText(L));
    } catch (const std::exception& error) {
        LuaPrint(LuaStatic::GetTraceBack(L, error.what()));
    }
    Printed().Remove(listening);
    console_receive = false;
    lua_settop(L, top);
}

void KlarTcpServer::BroadcastBytes(std::string_view data)
{
    for (const auto& listener : _listeners) {
        for (const auto& client : listener->ConnectedClients())
            client->Write(data);
    }
}

void KlarTcpServer::Broadcast(std::string_view text)
{
    if (!text.empty())
        BroadcastBytes(engine::EncodeText(text, StringEncoder));
}

int KlarTcpServer::ConnectedClientsCount() const
{
    int count = 0;
    for (const auto& listener : _listeners)
        count += listener->ConnectedClientsCount();
    return count;
}

std::vector<std::string> KlarTcpServer::GetIPAddresses()
{
    const std::vector<NetworkInterface> interfaces = engine::NetworkInterfaces();
    std::vector<std::string> addresses;
    for (const NetworkInterface& interface : interfaces) {
        for (const engine::NetworkAddress& each : interface.addresses) {
            if (interface.isUp)
                addresses.push_back(each.address);
        }
    }
    return Ranked(interfaces, addresses);
}

std::vector<std::string> KlarTcpServer::GetListeningIPs() const
{
    std::vector<std::string> addresses;
    for (const auto& listener : _listeners)
        addresses.push_back(listener->IPAddress());
    return Ranked(engine::NetworkInterfaces(), addresses);
}

int KlarTcpServer::RankIpAddress(const std::string& addr)
{
    return RankAmong(engine::NetworkInterfaces(), addr);
}

void KlarTcpServer::NotifyClientConnected(std::shared_ptr<TcpClient> client)
{
    connected_clients.Enqueue({std::move(client), ConnectMsg::Type::Connected});
}

void KlarTcpServer::NotifyClientDisconnected(std::shared_ptr<TcpClient> client)
{
    connected_clients.Enqueue({std::move(client), ConnectMsg::Type::Disconnected});
}

void KlarTcpServer::NotifyEndTransmissionRx(std::shared_ptr<TcpClient> client, std::string bytes)
{
    connected_clients.Enqueue({std::move(client), ConnectMsg::Type::Data, std::move(bytes)});
}

}   // namespace devtools
