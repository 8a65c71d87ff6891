#pragma once

#include <atomic>
#include <string>

namespace net {

/// What the directory server has told.
struct DirInfo
{
    std::string versionList_str;   // its file "version.txt"
    std::string version_str;       // its file "version.xml"
};

/// The one client of the directory server. The start-up object fetches the files for it and writes them here.
class DirClient
{
public:
    static DirClient& Instance()
    {
        static DirClient& client = *new DirClient;
        return client;
    }

    /// Main thread only.
    DirInfo& Info() { return m_dirInfo; }

    /// From the start of a request until the version document is there.
    std::atomic<bool> m_requesting = false;

private:
    DirInfo m_dirInfo;
};

}   // namespace net
