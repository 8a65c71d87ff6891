#pragma once

#include "engine/web/ftp.h"

namespace foundation {

/// Sends log files to the studio's server.
struct CommonFTP
{
    // The deployment's server, from the start scene or from scripts; the host may have a port.
    inline static std::string FTPHost;
    inline static std::string FTPUser = "ftp_user";
    inline static std::string FTPPass;

    /// As set now, for another thread to use.
    static engine::FtpServer Server() { return {FTPHost, FTPUser, FTPPass}; }

    /// Stores the file as "client/logs/<guid>/<accountHash>/<local time>.log" and deletes it here. False when the server
    /// doesn't take it; the file then stays. Any thread, which waits for the server.
    static bool UploadFile(const engine::FtpServer& server, const std::string& localPath, const std::string& guid,
                           const std::string& accountHash);
    /// What stands for an account in the path on the server: "hc1099313834" for "abc".
    static std::string AccountHash(const std::string& account);
};

}   // namespace foundation
