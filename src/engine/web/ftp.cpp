/*
 * Makes folders and stores files on an FTP server, with one blocking libcurl transfer per call.
 * Both functions build the address from the host, log in with shared settings, add their own
 * options and perform, so a call needs nothing from an earlier one.
 */
#include "engine/web/ftp.h"

#include "engine/files/file.h"
#include "engine/web/curl_handle.h"

#include <cstdio>
#include <memory>
#include <system_error>

namespace engine {

namespace {

std::string AddressOf(const FtpServer& server, const std::string& path)
{
    // The first folder would else be taken for the host, and be sent the password.
    if (server.host.empty())
        throw std::invalid_argument("FTP: no server is set");
    return "ftp://" + server.host + "/" + path;
}

void LogIn(CurlHandle& handle, const FtpServer& server)
{
    handle.Set(CURLOPT_USERNAME, server.user.c_str());
    handle.Set(CURLOPT_PASSWORD, server.password.c_str());
    // The path goes to the server whole, inside the command, rather than as one change of folder
    // per part.
    handle.Set(CURLOPT_FTP_FILEMETHOD, static_cast<long>(CURLFTPMETHOD_NOCWD));
    // A server that falls silent gives the thread back after a minute.
    handle.Set(CURLOPT_CONNECTTIMEOUT, 60L);
    handle.Set(CURLOPT_SERVER_RESPONSE_TIMEOUT, 60L);
    handle.Set(CURLOPT_LOW_SPEED_LIMIT, 1L);
    handle.Set(CURLOPT_LOW_SPEED_TIME, 60L);
}

}   // namespace

void MakeFtpFolder(const FtpServer& server, const std::string& folder)
{
    // An FTP command ends at the line break, so a name with one inside would be sent as two
    // commands.
    if (folder.find_first_of("\r\n") != std::string::npos)
        throw std::invalid_argument("FTP: a folder's name is one line");
    CurlHandle handle(AddressOf(server, ""), "ftp");
    LogIn(handle, server);
    const std::unique_ptr<curl_slist, decltype(&curl_slist_free_all)> commands(
        curl_slist_append(nullptr, ("MKD " + folder).c_str()), curl_slist_free_all);
    // curl keeps a pointer to this list and doesn't copy it, so `commands` has to outlive the
    // transfer.
    handle.Set(CURLOPT_QUOTE, commands.get());
    // The work is done by the MKD command; without this curl would go on to list the folder.
    handle.Set(CURLOPT_NOBODY, 1L);
    handle.Check(curl_easy_perform(handle.Get()));
}

void StoreFtpFile(const FtpServer& server, const std::string& path, const std::string& source)
{
    // Declared before the handle, so it is closed after it and stays open for the whole transfer.
    const std::unique_ptr<std::FILE, decltype(&std::fclose)> file(std::fopen(source.c_str(), "rbe"), std::fclose);
    if (!file)
        throw std::system_error(errno, std::generic_category(), "open \"" + source + '"');
    CurlHandle handle(AddressOf(server, path), "ftp");
    LogIn(handle, server);
    handle.Set(CURLOPT_UPLOAD, 1L);
    handle.Set(CURLOPT_READDATA, file.get());   // the library reads it itself
    handle.Set(CURLOPT_INFILESIZE_LARGE, static_cast<curl_off_t>(File::Size(source)));
    handle.Check(curl_easy_perform(handle.Get()));
}

}   // namespace engine
