#pragma once

#include "devtools/console/server_listener.h"
#include "foundation/containers/lock_free_queue.h"

namespace devtools {

enum class AddressFamily
{
    InterNetwork,
    InterNetworkV6
};

/// What a listener's thread tells the main thread.
struct ConnectMsg
{
    enum class Type
    {
        Connected = 0,
        Disconnected = 1,   // the peer sends no more; it may still read
        Data = 2
    };

    std::shared_ptr<TcpClient> client;
    Type msg_type = Type::Connected;
    std::string data;
};

/// Runs the Lua chunks that peers send over TCP, and answers each with one frame (frames.h): what it printed, and last
/// why it failed.
///
/// Without a secret it listens on loopback addresses only. With one it listens anywhere, and each peer's first frame
/// must be that secret, within 5 s; it is answered with an empty frame, a wrong one by closing the connection.
///
/// Main thread only, but for the `Notify...` functions. Addresses are texts, in numbers. A chunk may stop the server or
/// close its own connection; it must not destroy the server.
class KlarTcpServer
{
public:
    /// Throws std::invalid_argument for a secret over `MaxSecretSize`, which no peer could give.
    explicit KlarTcpServer(std::string secret = {});
    ~KlarTcpServer();

    /// On every address that it may use. Throws std::runtime_error when the port is taken on all of them, or on any and
    /// that is not to be ignored.
    KlarTcpServer& Start(int port, bool ignoreNicsWithOccupiedPorts = true);
    /// On those of one family; what fails is passed over.
    KlarTcpServer& Start(int port, AddressFamily addressFamilyFilter);
    /// On one more address; port 0 is any free one. Throws std::system_error, and std::invalid_argument for an address
    /// that needs a secret.
    KlarTcpServer& Start(const std::string& ipAddress, int port);
    /// Returns when every socket is closed. Chunks that haven't run are lost.
    void Stop();
    bool IsStarted() const;

    /// Runs the chunks that have arrived. Once a frame.
    void Update();
    /// Adds to the reply of the chunk that runs.
    void LuaPrint(std::string_view output) { lua_print_data += output; }

    // To every connected peer, as they are, without a frame.
    void BroadcastBytes(std::string_view data);
    void Broadcast(std::string_view text);
    /// Ends with `Delimiter`. An empty text sends nothing.
    void BroadcastLine(std::string_view text) { Broadcast(AsLine(text, Delimiter)); }

    int ConnectedClientsCount() const;
    const std::vector<std::unique_ptr<ServerListener>>& Listeners() const { return _listeners; }

    /// Of the interfaces that are up, each once, the highest rank first.
    static std::vector<std::string> GetIPAddresses();
    std::vector<std::string> GetListeningIPs() const;
    /// How well others can reach it: from 0 (link-local) over 300 (loopback) to 2100 (IPv4, with the gateway).
    static int RankIpAddress(const std::string& addr);

    // From the listeners' threads.
    void NotifyClientConnected(std::shared_ptr<TcpClient> client);
    void NotifyClientDisconnected(std::shared_ptr<TcpClient> client);
    void NotifyEndTransmissionRx(std::shared_ptr<TcpClient> client, std::string bytes);

    char Delimiter = 0x13;
    std::string StringEncoder = "UTF-8";   // of broadcast texts
    bool AutoTrimStrings = false;          // for whoever makes a Message
    bool console_receive = false;          // a chunk runs

private:
    friend class ServerListener;

    /// What has arrived from a peer, and hasn't run yet.
    struct Pending
    {
        std::shared_ptr<TcpClient> client;
        std::string bytes;
        bool hasEnded = false;
    };

    bool MayListenOn(const std::string& address) const;
    void TakeMessages();
    void RunChunks(Pending& pending);
    void RunChunk(std::string_view chunk);

    const std::string m_secret;
    std::vector<std::unique_ptr<ServerListener>> _listeners;
    foundation::LockFreeQueue<ConnectMsg> connected_clients;
    std::vector<Pending> m_receive_data;
    std::string lua_print_data;
    bool m_isUpdating = false;
};

}   // namespace devtools
