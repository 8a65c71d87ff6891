#pragma once

#include "loopback_server.h"

#include <algorithm>
#include <atomic>
#include <future>
#include <limits>
#include <mutex>
#include <utility>

/// An FTP server that takes folders and files, and notes what it was asked for. A folder whose name ends in "there" is
/// there already. It offers one file, named "file".
class LoopbackFtpServer
{
public:
    std::string Host() const { return m_server.Host(); }

    /// "MKD <folder>" and "STOR <file>\n<content>", since the last time.
    std::vector<std::string> Asked()
    {
        std::lock_guard lock(m_mutex);
        return std::exchange(m_asked, {});
    }

    // Set before a client comes.
    std::string storeReply = "226 done";                                // when a file is over
    std::size_t storeLimit = std::numeric_limits<std::size_t>::max();   // bytes after which it breaks off
    std::string offered;                                                // the content of "file"
    std::atomic<int> retrievalsLeft = 1000;                             // later ones are answered with 426

private:
    void Serve(Connection& connection)
    {
        std::promise<std::string> content;
        LoopbackServer data([&](Connection& sender) {
            if (!offered.empty())
                return sender.Send(offered);
            std::string all;
            for (std::string piece = "-"; !piece.empty(); all += piece)
                piece = sender.ReadBytes(std::min<std::size_t>(storeLimit - all.size(), 1 << 16));
            if (all.size() == storeLimit)
                sender.Abort();
            content.set_value(all);
        });
        connection.Send("220 ready\r\n");
        for (std::string line; !(line = connection.ReadLine()).empty();) {
            const std::string command = line.substr(0, line.find(' '));
            if (command == "USER") {
                connection.Send("331 password\r\n");
            } else if (command == "PASS") {
                connection.Send("230 in\r\n");
            } else if (command == "PWD") {
                connection.Send("257 \"/\"\r\n");
            } else if (command == "MKD") {
                Note(line);
                connection.Send(line.ends_with("there") ? "550 exists\r\n" : "257 made\r\n");
            } else if (command == "EPSV") {
                connection.Send("229 Entering (|||" + std::to_string(data.Port()) + "|)\r\n");
            } else if (command == "SIZE") {
                connection.Send(line == "SIZE file" ? "213 " + std::to_string(offered.size()) + "\r\n" : "550 no\r\n");
            } else if (command == "RETR") {
                connection.Send(retrievalsLeft-- > 0 ? "150 go\r\n226 done\r\n" : "426 closed\r\n");
            } else if (command == "STOR") {
                connection.Send("150 go\r\n");
                Note(line + "\n" + content.get_future().get());
                connection.Send(storeReply + "\r\n");
            } else {
                connection.Send("200 fine\r\n");
            }
        }
    }

    void Note(const std::string& what)
    {
        std::lock_guard lock(m_mutex);
        m_asked.push_back(what);
    }

    std::mutex m_mutex;
    std::vector<std::string> m_asked;
    LoopbackServer m_server{[this](Connection& connection) { Serve(connection); }};
};
