#include "net/dir_client.h"

#include "client/client.h"
#include "client/entry_point.h"
#include "client/lua/lua_callback.h"
#include "engine/core/frame.h"
#include "engine/core/threads.h"
#include "engine/files/text.h"
#include "foundation/platform_config.h"
#include "native/zlib_uncompress.h"

namespace net {

namespace {

/// Far more than a list of servers needs.
constexpr std::uint32_t maxServerListLength = 16 << 20;

/// Its web address, from the platform configuration. "" when it is switched off by port 0, or, which is logged, when
/// the configuration doesn't tell it.
std::string FindDirServer()
{
    try {
        const pugi::xml_node server = foundation::PlatformConfig::GetConfig("dir_server");
        const std::string address = RequireAttribute(server, "address");
        const std::string port = RequireAttribute(server, "port");
        const std::optional<int> number = ParseInt(port);
        if (!number)
            throw std::runtime_error("a number was expected as its port, \"" + port + "\" came");
        return *number == 0 ? "" : address;
    } catch (const std::exception& error) {
        Log::Error(std::string("the directory server is not known: ") + error.what());
        return {};
    }
}

Job RefreshDirCoroutine(float timeout, client::LUACALLBACKFUNC finished)
{
    const std::string address = FindDirServer();
    bool success = false;
    if (!address.empty()) {
        DirClient& directory = DirClient::Instance();
        directory.RequestHttpVersion(address);
        const float start = Time::UnscaledNow();
        while (!(success = directory.HasGotInfo()) && Time::UnscaledNow() - start <= timeout)
            co_await NextFrame();
        if (!success)
            Log::Warning("RefreshDirCoroutine time out");
    }
    finished.CallOnce(success);
}

}   // namespace

void DirClient::RequestHttpVersion(const std::string& url)
{
    m_requesting = true;
    client::StartObject().GetVersonFile(url);
}

bool DirClient::HasGotInfo() const
{
    return !m_requesting && !m_dirInfo.version_str.empty() && !m_dirInfo.versionList_str.empty();
}

void DirClient::ClearGotInfo()
{
    m_dirInfo.version_str.clear();
    m_dirInfo.versionList_str.clear();
}

std::optional<std::string> DirClient::GetServerList() const
{
    const std::string& data = m_dirInfo.serverList;
    if (m_dirInfo.serverListLength > maxServerListLength)
        return std::nullopt;
    std::string list(m_dirInfo.serverListLength, '\0');
    if (!native::exp_zlib_uncompress(data.data(), data.size(), list.data(), list.size()))
        return std::nullopt;
    return DecodeText(list);
}

void DirClient::OnRecvProtocol(Session& session, std::vector<CommonData> frames)
{
    for (const CommonData& frame : frames) {
        if (frame.proto_id != DirInfo::PROTOCOL_TYPE)
            continue;
        frame.m_os->position(CommonData::HeaderSize);
        MainThread::Post([this, info = unmarshal<DirInfo>(*frame.m_os)] {
            m_dirInfo = info;
            m_requesting = false;
        });
        session.Close();
    }
}

void DescribeDirectory(client::ScriptRegistry& r)
{
    r.Table("GameUtil")
        .Function("RefreshDir",
                  [](float timeout, client::LUACALLBACKFUNC finished) {
                      client::StartObject().StartJob(RefreshDirCoroutine(timeout, std::move(finished)));
                  })
        .Function("GetServerList", [] { return DirClient::Instance().GetServerList(); })
        .Function("GetDirVersion", []() -> std::optional<std::string> {
            const std::string& version = DirClient::Instance().Info().version_str;
            return version.empty() ? std::nullopt : std::optional(version);
        });
}

}   // namespace net
