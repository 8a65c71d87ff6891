#pragma once

#include "loopback_server.h"

#include <cctype>
#include <fstream>
#include <iterator>

/// A web server that answers by the path: "/echo" with the request itself, the next ones as their names say, and others
/// with the file of this name in its folder. What isn't there is missing.
///
/// With a file "habits" in the folder, the server notes each request in the file "requests" there ("/a.bnk", or
/// "/a.bnk from 10" for a range), and misbehaves as the lines of "habits" say: a part of a path, and one of "silent",
/// "login" (a web page), "empty", "huge" (announces more than any disk holds), a status such as "500", or half way
/// through the file "cut", "stall", or "pause" (for as long as the line is there).
class LoopbackHttpServer
{
public:
    explicit LoopbackHttpServer(std::string folder = {}) : m_folder(std::move(folder)) {}

    std::string Host() const { return m_server.Host(); }

    inline static const std::string wholeFile = "0123456789";   // "/file"

private:
    void NoteRequest(const std::string& path, std::size_t start) const
    {
        if (!m_folder.empty() && std::ifstream(m_folder + "/habits"))
            std::ofstream(m_folder + "/requests", std::ios::app)
                << path + (start ? " from " + std::to_string(start) : "") + "\n";
    }

    /// "" for none.
    std::string FindHabit(const std::string& path) const
    {
        std::ifstream habits(m_folder.empty() ? "" : m_folder + "/habits");
        for (std::string part, habit; habits >> part >> habit;) {
            if (path.find(part) != std::string::npos)
                return habit;
        }
        return "";
    }

    void Serve(Connection& connection) const
    {
        const std::string request = connection.ReadLine();
        if (request.empty())
            return;   // the client has changed its mind
        std::string headers;
        std::size_t length = 0;
        std::size_t start = 0;
        for (std::string line; !(line = connection.ReadLine()).empty(); headers += line + "\n") {
            if (line.starts_with("Content-Length: "))
                length = std::stoul(line.substr(16));
            if (line.starts_with("Range: bytes="))
                start = std::stoul(line.substr(13));
        }
        const std::size_t pathStart = request.find('/');
        const std::string path = request.substr(pathStart, request.find_first_of(" ?", pathStart) - pathStart);
        auto asks = [&](const char* name) { return path.starts_with(name); };
        auto answer = [&](const char* status, const std::string& body, const std::string& more = "") {
            connection.Send(std::string("HTTP/1.1 ") + status + "\r\nContent-Length: " + std::to_string(body.size()) +
                            "\r\n" + more + "Connection: close\r\n\r\n" + body);
        };

        const std::string habit = FindHabit(path);
        NoteRequest(path, start);
        if (habit == "silent") {
            connection.WaitForEnd();
        } else if (habit == "login" || habit == "empty") {
            answer("200 OK", habit == "login" ? "<html><body>\n<p>Please log in, dear guest<br>\n</body></html>" : "");
        } else if (habit == "huge") {
            connection.Send("HTTP/1.1 200 OK\r\nContent-Length: 1000000000000000000\r\n\r\nthe beginning");
            connection.WaitForEnd();
        } else if (!habit.empty() && std::isdigit(habit[0])) {
            answer((habit + " Trouble").c_str(), "trouble");
        } else if (asks("/echo")) {
            answer("200 OK", request + "\n" + headers + "\n" + connection.ReadBytes(length));
        } else if (asks("/moved")) {
            answer("302 Found", "elsewhere", "Location: /echo\r\n");
        } else if (asks("/file") && start >= wholeFile.size()) {
            answer("416 Range Not Satisfiable", "");
        } else if (asks("/file")) {
            answer(start ? "206 Partial Content" : "200 OK", wholeFile.substr(start), "last-modified: some day\r\n");
        } else if (asks("/cut")) {
            connection.Send("HTTP/1.1 200 OK\r\nContent-Length: 100\r\n\r\nhalf of it");
        } else if (asks("/stalls")) {
            connection.Send("HTTP/1.1 200 OK\r\nContent-Length: 100\r\n\r\nhalf of it");
            connection.WaitForEnd();
        } else if (asks("/silent")) {
            connection.WaitForEnd();
        } else if (std::ifstream file(m_folder + path); !m_folder.empty() && file) {
            const std::string bytes{std::istreambuf_iterator<char>(file), {}};
            start = std::min(start, bytes.size());
            const std::size_t end = habit.empty() ? bytes.size() : std::max(start, bytes.size() / 2);
            connection.Send(std::string("HTTP/1.1 ") + (start ? "206 Partial Content" : "200 OK") +
                            "\r\nContent-Length: " + std::to_string(bytes.size() - start) +
                            "\r\nConnection: close\r\n\r\n" + bytes.substr(start, end - start));
            if (habit == "stall")
                connection.WaitForEnd();
            if (habit != "pause")
                return;
            while (FindHabit(path) == "pause")
                std::this_thread::sleep_for(std::chrono::milliseconds(10));
            connection.Send(bytes.substr(end));
        } else {
            answer("404 Not Found", "no such page");
        }
    }

    std::string m_folder;
    LoopbackServer m_server{[this](Connection& connection) { Serve(connection); }};
};
