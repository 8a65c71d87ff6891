#pragma once

#include "loopback_server.h"

#include <algorithm>
#include <chrono>
#include <map>
#include <utility>

/// A web server with files in memory, which resumes downloads and misbehaves on demand. What isn't there is a 404 with
/// a body.
class LoopbackFileServer
{
public:
    static constexpr std::size_t never = std::string::npos;

    struct Habits
    {
        std::size_t cutAt = never;     // closes the connection at this place of a file
        std::size_t stallAt = never;   // falls silent there
        bool ignoresRanges = false;
        bool tellsLength = true;
        std::size_t claimedLength = never;   // in place of the true one
        std::string addedOnResume;           // more than the file has
        std::string lastModified = "some \"day\"";
    };

    void Put(const std::string& path, std::string bytes)
    {
        const std::lock_guard lock(m_mutex);
        m_files[path] = std::move(bytes);
    }
    void Set(Habits habits)
    {
        const std::lock_guard lock(m_mutex);
        m_habits = std::move(habits);
    }
    /// Since the last call: "/file", or "/file from 10" for a range.
    std::vector<std::string> TakeRequests()
    {
        const std::lock_guard lock(m_mutex);
        return std::exchange(m_requests, {});
    }
    std::string Url(const std::string& path = {}) const { return "http://" + m_server.Host() + path; }

private:
    void Serve(Connection& connection)
    {
        const std::string request = connection.ReadLine();
        if (request.empty())
            return;
        std::size_t start = 0;
        for (std::string line; !(line = connection.ReadLine()).empty();) {
            if (line.starts_with("Range: bytes="))
                start = std::stoul(line.substr(13));
        }
        const std::string path = request.substr(4, request.find_first_of(" ?", 4) - 4);

        std::unique_lock lock(m_mutex);
        m_requests.push_back(start ? path + " from " + std::to_string(start) : path);
        if (!m_files.contains(path))
            return connection.Send("HTTP/1.1 404 Not Found\r\nContent-Length: 12\r\n\r\nno such page");
        const Habits habits = m_habits;
        const std::string file = m_files[path] + (start ? habits.addedOnResume : "");
        lock.unlock();

        start = habits.ignoresRanges ? 0 : start;
        const std::size_t length = (habits.claimedLength == never ? file.size() : habits.claimedLength) - start;
        const std::size_t end = std::max(start, std::min({habits.cutAt, habits.stallAt, file.size()}));
        connection.Send(std::string("HTTP/1.1 ") + (start ? "206 Partial Content" : "200 OK") + "\r\n" +
                        (habits.tellsLength ? "Content-Length: " + std::to_string(length) + "\r\n" : "") +
                        "Last-Modified: " + habits.lastModified + "\r\nConnection: close\r\n\r\n" +
                        file.substr(start, end - start));
        if (habits.stallAt < file.size())
            connection.WaitForEnd();
    }

    std::mutex m_mutex;
    std::map<std::string, std::string> m_files;
    Habits m_habits;
    std::vector<std::string> m_requests;
    LoopbackServer m_server{[this](Connection& connection) { Serve(connection); }};
};

/// Whether the condition comes true within a minute.
template <class Condition>
bool Eventually(Condition condition)
{
    const auto deadline = std::chrono::steady_clock::now() + std::chrono::minutes(1);
    while (!condition()) {
        if (std::chrono::steady_clock::now() > deadline)
            return false;
        std::this_thread::sleep_for(std::chrono::milliseconds(1));
    }
    return true;
}
