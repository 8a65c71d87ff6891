#pragma once

#include "net/record.h"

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

    static constexpr int PROTOCOL_TYPE = 7101;
    static constexpr std::tuple fields{&DirInfo::serverList,    &DirInfo::version,
                                       &DirInfo::versionList,   &DirInfo::serverListLength,
                                       &DirInfo::versionLength, &DirInfo::versionListLength};
};

/// The one client of the directory server, which tells the current versions and the game servers. Main thread only.
class DirClient
{
public:
    static DirClient& Instance()
    {
        static DirClient& client = *new DirClient;
        return client;
    }

    /// Has the start-up object fetch the version files below `url`. A failed request never ends: whoever waits for it
    /// needs a time limit.
    void RequestHttpVersion(const std::string& url);
    /// Both files are there, and no request runs.
    bool HasGotInfo() const;
    void ClearGotInfo();

    DirInfo& Info() { return m_dirInfo; }
    /// None when there is no list, or when it is damaged.
    std::optional<std::string> GetServerList() const;

    /// From the start of a request until the version document is there. Written by the start-up object, too.
    bool m_requesting = false;

private:
    DirInfo m_dirInfo;
};

/// The functions of GameUtil that ask it.
void DescribeDirectory(client::ScriptRegistry& r);

}   // namespace net
