#pragma once

#include "engine/web/web_error.h"

namespace engine {

struct FtpServer
{
    std::string host;
    std::string user;
    std::string password;
};

// On the calling thread, each over a connection of its own; paths begin in the folder that the login leads to. What the
// server refuses throws a WebError.

/// The folder above it must be there.
void MakeFtpFolder(const FtpServer& server, const std::string& folder);
/// Sends the file at `source`; returns once the server has said that it has all of it.
void StoreFtpFile(const FtpServer& server, const std::string& path, const std::string& source);

}   // namespace engine
