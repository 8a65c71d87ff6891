/*
 * Fetches two version files one after the other from the configured web address and tells scripts
 * the outcome. RefreshDir starts a coroutine that looks up the server, starts the request and asks
 * HasGotInfo once a frame until both texts are there or the time is up. The two jobs meet only in
 * the single client: its DirInfo takes the texts, and m_requesting falls when the second has come.
 * The list of servers takes another path: a record received on the poll thread is posted to the
 * main thread, where GetServerList unpacks it on request.
 */
#include "net/dir_client.h"

#include "engine/core/frame.h"
#include "engine/core/jobs/threads.h"
#include "engine/files/text.h"
#include "foundation/platform/platform_config.h"
#include "foundation/start_up_object.h"
#include "native/zlib_uncompress.h"
#include "net/fetch.h"
#include "script/lua_callback.h"

namespace net {

namespace {

/// Far more than a list of servers needs.
constexpr std::uint32_t maxServerListLength = 16 << 20;

/// Its web address and port, from the platform configuration. The port is 0 when it is switched off, or, which is logged,
/// when the configuration doesn't tell it.
std::pair<std::string, int> FindDirServer()
{
    try {
        const pugi::xml_node server = foundation::PlatformConfig::GetConfig("dir_server");
        const std::string address = RequireAttribute(server, "address");
        const std::string port = RequireAttribute(server, "port");
        const std::optional<int> number = ParseInt(port);
        // Only a missing number fails here. A port of "0" passes and leaves the directory switched
        // off, without a log entry.
        if (!number)
            throw std::runtime_error("a number was expected as its port, \"" + port + "\" came");
        return {address, *number};
    } catch (const std::exception& error) {
        Log::Error(std::string("the directory server is not known: ") + error.what());
        return {};
    }
}

// Both addresses are taken by value: the coroutine outlives the call that starts it, and
// references to the caller's temporaries would dangle.
Job HttpGet(std::string url, std::string url2)
{
    const std::string key = TimeQuery();
    Log::Warning("https download = " + url + key);
    co_await Fetch(url + key, [](const WebRequest& list) {
        Log::Message(list.Text());
        DirClient::Instance().Info().versionList_str = list.Text();
    });
    Log::Warning("https download = " + url2);
    // Starts when the first download has ended, even by failure, since Fetch only logs that. Text
    // of the second file therefore can't end the request while the first is still under way.
    co_await Fetch(url2 + key, [](const WebRequest& document) {
        Log::Warning(" Get ok 2 : =" + document.Text());
        DirClient::Instance().Info().version_str = document.Text();
        DirClient::Instance().m_requesting = false;
    });
}

Job RefreshDirCoroutine(float timeout, script::LUACALLBACKFUNC finished)
{
    const std::pair<std::string, int> server = FindDirServer();
    bool success = false;
    if (server.second != 0) {
        DirClient& directory = DirClient::Instance();
        const std::shared_ptr<Session> session = DirClient::RequestInfo(server.first, server.second);
        // Not the frame's time: what scripts have loaded earlier in this frame would count against the limit.
        const double start = Time::SinceStartup();
        // The answer is checked before the clock, so one that is there at the last look still
        // counts. With a limit of 5, looks at 4.99 and 5.02 both ask HasGotInfo; only after the
        // second does the loop give up.
        while (!(success = directory.HasGotInfo()) && Time::SinceStartup() - start <= timeout)
            co_await NextFrame();
        if (!success) {
            DirClient::AbortRequest(session);
            Log::Warning("RefreshDirCoroutine time out");
        }
    }
    // Reached on every path: with port 0 the script gets false at once, without a wait.
    finished.CallOnce(success);
}

}   // namespace

std::shared_ptr<Session> DirClient::RequestInfo(const std::string& host, int port)
{
    PollIO::Init();
    return ConnectTo(host, port);
}

std::shared_ptr<Session> DirClient::ConnectTo(const std::string& hostname, int /*port*/)
{
    Instance().RequestHttpVersion(hostname);
    return nullptr;
}

void DirClient::RequestHttpVersion(const std::string& url)
{
    // Set before the job starts, so that texts left by an earlier request don't pass for the
    // answer to this one.
    m_requesting = true;
    GetVersonFile(url);
}

void DirClient::GetVersonFile(const std::string& url)
{
    script::EntryPointSettings::patchWebUrl = url;
    foundation::StartUpObject::Get().StartJob(HttpGet(url + "/version.txt", url + "/version.xml"));
}

bool DirClient::HasGotInfo() const
{
    return !m_requesting && !m_dirInfo.version_str.empty() && !m_dirInfo.versionList_str.empty();
}

// HasGotInfo is false from here until both texts have come again. The record's fields and a
// running request are left as they are.
void DirClient::ClearGotInfo()
{
    m_dirInfo.version_str.clear();
    m_dirInfo.versionList_str.clear();
}

std::optional<std::string> DirClient::GetServerList() const
{
    const std::string& data = m_dirInfo.serverList;
    // The length comes from the record, so it is checked before memory is reserved for it. Exactly
    // 16777216 bytes still pass.
    if (m_dirInfo.serverListLength > maxServerListLength)
        return std::nullopt;
    std::string list(m_dirInfo.serverListLength, '\0');
    if (!native::exp_zlib_uncompress(data.data(), data.size(), list.data(), list.size()))
        return std::nullopt;
    return DecodeText(list);
}

void DirClient::OnRecvProtocol(Session& session, Protocol& protocol)
{
    std::optional<DirInfo> info = RecordIn<DirInfo>(protocol);
    if (!info)
        return;
    // m_dirInfo belongs to the main thread, so the poll thread only hands over its own copy.
    MainThread::Post([this, info = std::move(*info)] {
        m_dirInfo = info;
        m_requesting = false;
    });
    Close(&session);
}

void DescribeDirectory(script::ScriptRegistry& r)
{
    r.Table("GameUtil")
        .Function("RefreshDir",
                  [](float timeout, script::LUACALLBACKFUNC finished) {
                      foundation::StartUpObject::Get().StartJob(RefreshDirCoroutine(timeout, std::move(finished)));
                  })
        .Function("GetServerList", [] { return DirClient::Instance().GetServerList(); })
        .Function("GetDirVersion", []() -> std::optional<std::string> {
            const std::string& version = DirClient::Instance().GetVersion();
            return version.empty() ? std::nullopt : std::optional(version);
        });
}

}   // namespace net
