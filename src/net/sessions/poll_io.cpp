#include "net/sessions/poll_io.h"

#include "engine/core/log.h"
#include "net/sessions/session.h"

#include <algorithm>
#include <cassert>
#include <map>
#include <netdb.h>
#include <sys/eventfd.h>
#include <thread>
#include <unistd.h>

// The network's threads.
//
//     main thread       scripts: connects, sends, closes, takes frames and events           ECGameSession
//     poll thread       every socket: connects, writes, reads, cuts frames, closes          PollIO, Session
//     look-up threads   one for each server name that is looked up: that may take long, and can't be given up
//
// Who owns what. A socket, what was read from it and the list of sessions belong to the poll thread alone. So a descriptor
// is closed in one place, where its session ends. What the threads share has a lock each:
//
//     Session::ilock                 bytes to send, filters, the peer's address
//     Manager::ilock                 the sessions that are open
//     PollThread::m_mutex            sessions to start, names that were found, what to repeat
//     ECGameSession::m_csSession     every client's current session; events and frames for scripts
//
// Lock order: there is none. Nobody takes one of them while holding another, and nobody calls scripts, a manager or the
// system with one held. PollThread::m_startMutex is held while the thread is started or awaited; that thread never takes
// it.
//
// Who closes a session only marks it and wakes the poll thread, which may be in the middle of serving it; what it still
// reports counts no more, because a manager listens to its current session only. So a script may disconnect and connect
// again at any time, also while it is told of an event.
//
// Waking. The thread sleeps in poll() until a socket is ready, a deadline comes, or somebody writes to the wake-up
// descriptor. That one lives as long as the process: a late Wake must never write into a descriptor that has become
// somebody else's. m_isAwake spares all but the first Wake the system call; the thread clears it before it looks at what
// the others have left for it, so nothing is overlooked.
//
// Stop and restart. CloseIO raises the flag and waits for the thread's end, which ends all sessions first; the next Open
// starts a new thread. There are never two. A look-up that is still under way then answers the next thread.
namespace net {

namespace {

using Clock = PollIO::Clock;
using Addresses = std::vector<sockaddr_storage>;
using Server = std::pair<std::string, int>;   // name and port

/// An address in numbers is taken as it is. A name leads to IPv4 addresses, which may take long to find.
Addresses FindAddresses(const Server& server, bool inNumbers)
{
    const auto& [name, port] = server;
    addrinfo wanted{};
    wanted.ai_flags = inNumbers ? AI_NUMERICHOST : 0;
    wanted.ai_family = inNumbers ? AF_UNSPEC : AF_INET;
    wanted.ai_socktype = SOCK_STREAM;
    addrinfo* found = nullptr;
    Addresses addresses;
    if (port < 1 || port > 65535 || getaddrinfo(name.c_str(), std::to_string(port).c_str(), &wanted, &found) != 0)
        return addresses;
    for (const addrinfo* each = found; each; each = each->ai_next)
        std::memcpy(&addresses.emplace_back(), each->ai_addr, each->ai_addrlen);
    freeaddrinfo(found);
    return addresses;
}

thread_local bool isPollThread = false;

class PollThread
{
public:
    /// Never destroyed: look-up threads may answer until the process ends.
    static PollThread& Instance()
    {
        static PollThread& thread = *new PollThread;
        return thread;
    }

    void Open(std::shared_ptr<Session> session)
    {
        const std::string& host = session->HostName;
        const std::string port = std::to_string(session->Port);
        Addresses addresses = FindAddresses({host, session->Port}, true);
        Log::Warning(addresses.empty() ? "ActiveIO new 2: " + host + " == " + port
                                       : "ActiveIO new 1: " + host + " " + port);
        {
            std::lock_guard lock(m_mutex);
            m_opened.emplace_back(std::move(session), std::move(addresses));
        }
        Wake();
        Start();
    }

    void Register(std::shared_ptr<PollIO> io)
    {
        {
            std::lock_guard lock(m_mutex);
            ionew.push_back(std::move(io));
        }
        Wake();
    }

    void Start()
    {
        if (isPollThread)
            return;
        std::lock_guard lock(m_startMutex);
        if (!m_thread.joinable())
            m_thread = std::thread([this] { Run(); });
    }

    void Stop()
    {
        assert(!isPollThread && "it would wait for itself");
        std::lock_guard lock(m_startMutex);
        if (!m_thread.joinable())
            return;
        m_stop = true;
        Wake();
        m_thread.join();
        m_stop = false;
    }

    void Wake()
    {
        if (!m_isAwake.exchange(true))
            eventfd_write(m_wake.Get(), 1);
    }

    void Repeat(std::chrono::milliseconds period, std::function<void()> action)
    {
        {
            std::lock_guard lock(m_mutex);
            m_newRepeated = {period, std::move(action)};
        }
        Wake();
    }

private:
    struct Repeated
    {
        std::chrono::milliseconds period{0};
        std::function<void()> action;   // null: none
    };

    void Run()
    {
        isPollThread = true;
        ScheduleAction();
        while (!m_stop) {
            TakeWork();
            const Clock::time_point now = Clock::now();
            if (now >= m_nextAction) {
                m_repeated.action();
                ScheduleAction();
            }
            for (const auto& io : m_served)
                io->Tend(now);
            std::erase_if(m_served, [](const auto& io) { return io->IsOver(); });
            Wait(now);
        }
        TakeWork();
        for (const auto& io : std::exchange(m_served, {}))
            io->End();
    }

    void ScheduleAction()
    {
        m_nextAction = m_repeated.action ? Clock::now() + m_repeated.period : Clock::time_point::max();
    }

    void TakeWork()
    {
        std::vector<std::pair<std::shared_ptr<Session>, Addresses>> opened;
        std::vector<std::pair<Server, Addresses>> found;
        Repeated repeated;
        {
            std::lock_guard lock(m_mutex);
            opened.swap(m_opened);
            std::ranges::move(ionew, std::back_inserter(m_served));
            ionew.clear();
            found.swap(m_found);
            repeated = std::exchange(m_newRepeated, {});
        }
        if (repeated.action) {
            m_repeated = std::move(repeated);
            ScheduleAction();
        }
        for (auto& [session, addresses] : opened) {
            m_served.push_back(session);
            const Server server(session->HostName, session->Port);
            if (!addresses.empty()) {
                session->Connect(std::move(addresses));
                continue;
            }
            if (!m_lookUps.contains(server))
                LookUp(server);
            m_lookUps[server].push_back(session);
        }
        for (const auto& [server, addresses] : found) {
            if (addresses.empty())
                Log::Warning("no address was found for " + server.first + ":" + std::to_string(server.second));
            for (const std::weak_ptr<Session>& waiting : m_lookUps[server]) {
                if (const auto session = waiting.lock(); session && !session->IsOver())
                    session->Connect(addresses);
            }
            m_lookUps.erase(server);
        }
    }

    void LookUp(const Server& server)
    {
        auto answer = [this, server](Addresses addresses) {
            {
                std::lock_guard lock(m_mutex);
                m_found.emplace_back(server, std::move(addresses));
            }
            Wake();
        };
        try {
            std::thread([answer, server] { answer(FindAddresses(server, false)); }).detach();
        } catch (const std::system_error& error) {
            Log::Exception(error);
            answer({});
        }
    }

    /// Sleeps until there is something to do, and does what the sockets ask for.
    void Wait(Clock::time_point now)
    {
        Clock::time_point next = m_nextAction;
        m_waiting.assign(1, {.fd = m_wake.Get(), .events = POLLIN});
        for (const auto& io : m_served) {
            next = std::min(next, io->Deadline());
            m_waiting.push_back(io->Wanted());
        }
        int timeout = -1;
        if (next != Clock::time_point::max())
            timeout = std::max(0, static_cast<int>(std::chrono::ceil<std::chrono::milliseconds>(next - now).count()));
        if (poll(m_waiting.data(), m_waiting.size(), timeout) <= 0)
            return;
        if (m_waiting[0].revents != 0) {
            eventfd_t count;
            eventfd_read(m_wake.Get(), &count);
            m_isAwake.exchange(false);
        }
        for (std::size_t i = 0; i < m_served.size(); ++i) {
            if (m_waiting[i + 1].revents != 0)
                m_served[i]->Serve();
        }
    }

    std::mutex m_startMutex;
    std::thread m_thread;
    std::atomic<bool> m_stop = false;
    std::atomic<bool> m_isAwake = false;
    const Descriptor m_wake{eventfd(0, EFD_CLOEXEC | EFD_NONBLOCK)};

    std::mutex m_mutex;
    std::vector<std::pair<std::shared_ptr<Session>, Addresses>> m_opened;   // with its address, if it came in numbers
    std::vector<std::shared_ptr<PollIO>> ionew;
    std::vector<std::pair<Server, Addresses>> m_found;
    Repeated m_newRepeated;

    // Of the poll thread alone.
    std::vector<std::shared_ptr<PollIO>> m_served;
    std::vector<pollfd> m_waiting;
    std::map<Server, std::vector<std::weak_ptr<Session>>> m_lookUps;   // under way, and who waits for them
    Repeated m_repeated;
    Clock::time_point m_nextAction;
};

}   // namespace

void PollIO::Init()
{
    PollThread::Instance().Start();
}

void PollIO::Register(std::shared_ptr<PollIO> io)
{
    PollThread::Instance().Register(std::move(io));
}

void PollIO::Open(std::shared_ptr<Session> session)
{
    PollThread::Instance().Open(std::move(session));
}

void PollIO::CloseIO()
{
    PollThread::Instance().Stop();
}

void PollIO::Repeat(std::chrono::milliseconds period, std::function<void()> action)
{
    PollThread::Instance().Repeat(period, std::move(action));
}

void PollIO::Wake()
{
    PollThread::Instance().Wake();
}

}   // namespace net
