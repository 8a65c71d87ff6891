#pragma once

#include "net/bytes/record.h"
#include "net/sessions/net_client.h"

#include <optional>

namespace net {

/// What the directory server has told.
struct DirInfo
{
    std::string versionList_str;   // its file "version.txt"
    std::string version_str;       // its file "version.xml"

    // Its record. The lengths are those of the uncompressed texts.
    std::string serverList;   // compressed with zlib
    std::string version;
    std::string versionList;
    std::uint32_t serverListLength = 0;
    std::uint32_t versionLength = 0;
    std::uint32_t versionListLength = 0;

    static constexpr int PROTOCOL_TYPE = 7101, SIZE_POLICY = 0x8000, PRIORITY = 1;
    static constexpr std::tuple fields{&DirInfo::serverList,    &DirInfo::version,
                                       &DirInfo::versionList,   &DirInfo::serverListLength,
                                       &DirInfo::versionLength, &DirInfo::versionListLength};
};

/// The one client of the directory server, which tells the current versions and the game servers. The update needs only
/// the versions, which are fetched from the web. The list of servers comes in a record, to whoever opens a session:
///
///     PollIO::Open(std::make_shared<Session>(DirClient::Instance(), host, port, 5s));
///
/// Main thread only.
class DirClient final : public NetClient
{
public:
    static DirClient& Instance()
    {
        static DirClient& client = *new DirClient;
        return client;
    }

    /// Starts the network's thread, then `ConnectTo`.
    static std::shared_ptr<Session> RequestInfo(const std::string& host, int port);
    /// `RequestHttpVersion` with the host as the address. The port is not used, and the session is null: the web needs none.
    static std::shared_ptr<Session> ConnectTo(const std::string& hostname, int port);
    /// Closes the session of a request, if it has one.
    static void AbortRequest(const std::shared_ptr<Session>& session) { Instance().Close(session.get()); }

    /// Fetches the version files below `url`. A failed request never ends: whoever waits for it
    /// needs a time limit.
    void RequestHttpVersion(const std::string& url);
    /// Fetches "version.txt" and "version.xml" below the address into `Info`. The second ends the request.
    static void GetVersonFile(const std::string& url);
    /// Both files are there, and no request runs.
    bool HasGotInfo() const;
    void ClearGotInfo();

    DirInfo& Info() { return m_dirInfo; }
    /// The texts of "version.xml" and "version.txt"; "" until they have come.
    const std::string& GetVersion() const { return m_dirInfo.version_str; }
    const std::string& GetVersionList() const { return m_dirInfo.versionList_str; }
    /// None when there is no list, or when it is damaged.
    std::optional<std::string> GetServerList() const;

    /// From the start of a request until the version document is there.
    bool m_requesting = false;

    std::string Identification() const override { return "DirClient"; }
    /// Poll thread. Takes the directory's record and hangs up.
    void OnRecvProtocol(Session& session, Protocol& protocol) override;

private:
    DirInfo m_dirInfo;
};

/// The functions of GameUtil that ask it.
void DescribeDirectory(script::ScriptRegistry& r);

}   // namespace net
