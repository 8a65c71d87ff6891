/*
 * Tests the thread pool, the timer and observers, the ping client, sessions, and the decoding of
 * protocols, commands and texts. Tasks that write letters make the work of pool threads visible: a
 * test queues them and polls until the expected text has come together. The pool, the letters and
 * the default charset are shared by the whole process, so a test that starts a worker ends it
 * again, and one that changes the charset sets it back.
 */
#include "engine/core/log.h"
#include "frame_server.h"
#include "net/dir_client.h"
#include "net/loopback.h"
#include "net/unused/marshal_data.h"
#include "net/unused/ping_client.h"
#include "net/unused/state.h"
#include "net/unused/tasks.h"

#include <gtest/gtest.h>

namespace net {
namespace {

/// Writes its letter down; "!" throws as well.
struct Letter final : Runnable
{
    explicit Letter(char letter) : letter(letter) {}
    void run() override
    {
        // Pool threads write while the test's thread polls in Become.
        std::lock_guard lock(mutex);
        // Comes before the throw, so that a failed task leaves its mark too.
        written += letter;
        if (letter == '!')
            throw std::runtime_error("failed");
    }
    // Matches the whole text, so a letter that is extra or out of order keeps it waiting. A match
    // clears the text under the same lock, and the next call sees only later letters.
    static bool Become(std::string_view text)
    {
        return WaitFor([&] {
            std::lock_guard lock(mutex);
            return written == text && (written.clear(), true);
        });
    }

    inline static std::mutex mutex;
    inline static std::string written;
    char letter;
};

// Leaves the pool without threads for the next test. Workers go after a task, so each poll adds an
// empty one to give a waiting worker something to finish.
void EndWorker()
{
    ThreadPool::ShutDown();
    WaitFor([] {
        struct Nothing final : Runnable
        {
            void run() override {}
        };
        ThreadPool::AddTask(std::make_shared<Nothing>());
        return ThreadPool::ThreadCount() == 0;
    });
}

TEST(ThreadPool, RunsTasksInOrderAndLetsWorkersGoAfterATask)
{
    Log::SetEcho(false);
    // Queued while there is no thread yet. The single worker added below then has to run them in
    // order, and "c" shows that it survived the exception of "!".
    for (char letter : {'a', '!', 'c'})
        ThreadPool::AddTask(std::make_shared<Letter>(letter));
    EXPECT_EQ(ThreadPool::ThreadCount(), 0);
    ThreadPool::AddThread();
    EXPECT_TRUE(Letter::Become("a!c"));

    // Three removals meet one thread, and only one may count. Of the two threads after AddThread
    // one leaves after "d"; were the other removals still owed, the second would leave after "e"
    // and "f" would never be written.
    for (int i = 0; i < 3; ++i)
        ThreadPool::RemoveThread();
    ThreadPool::AddThread();
    ThreadPool::AddTask(std::make_shared<Letter>('d'));
    EXPECT_TRUE(Letter::Become("d"));
    EXPECT_TRUE(WaitFor([] { return ThreadPool::ThreadCount() == 1; }));
    ThreadPool::AddTask(std::make_shared<Letter>('e'));
    ThreadPool::AddTask(std::make_shared<Letter>('f'));
    EXPECT_TRUE(Letter::Become("ef")) << "no more leave than there were";
    EndWorker();
    EXPECT_EQ(ThreadPool::ThreadCount(), 0);
}

struct Ticker final : Observable
{
    void Tick()
    {
        // Without this mark notifyObservers calls nobody.
        setChanged();
        notifyObservers();
    }
};

TEST(TimerTask, ReleasesEachTaskAtItsTick)
{
    Log::SetEcho(false);
    ThreadPool::AddThread();
    Ticker ticker;
    TimerTask timer;
    ticker.addObserver(&timer);
    // Adding the same observer again must not make it count double: "3" would then be due at the
    // second tick instead of the third.
    ticker.addObserver(&timer);
    EXPECT_THROW(ticker.addObserver(nullptr), std::invalid_argument);
    for (auto [letter, wait] : {std::pair{'3', 3}, {'1', 1}, {'0', 0}, {'b', 1}})
        timer.AddTask(std::make_shared<Letter>(letter), wait);
    ticker.notifyObservers();   // nothing has changed
    for (const char* due : {"01b.", ".", "3."}) {
        ticker.Tick();
        // The only worker runs tasks in order, so the dot comes after all that this tick released.
        // A lone "." proves that nothing was due.
        ThreadPool::AddTask(std::make_shared<Letter>('.'));
        EXPECT_TRUE(Letter::Become(due)) << due;
    }
    EndWorker();
}

TEST(Observable, CallsTheLastObserverFirst)
{
    struct Leaving final : Observer
    {
        void update(Observable& o, const std::any&) override
        {
            order->push_back(this);
            // Clearing the list during a round doesn't cut that round short: y goes first and x is
            // still called. The second Tick finds nobody.
            o.deleteObservers();
        }
        std::vector<Observer*>* order;
    } x, y;
    std::vector<Observer*> order;
    x.order = y.order = &order;
    Ticker ticker;
    ticker.addObserver(&x);
    ticker.addObserver(&y);
    ticker.Tick();
    ticker.Tick();
    EXPECT_EQ(order, (std::vector<Observer*>{&y, &x}));
}

TEST(PingClient, IsConnectedByATimedTaskAndTellsTheTimeToTheChallenge)
{
    Log::SetEcho(false);
    FrameServer server;
    server.opened = [&](int client) {
        const Octets challenge = ProtocolOf(Challenge{.nonce = "n"}).Encode();
        // Both frames go out in one piece, so the client has to split them. The one of type 9
        // causes no event.
        server.Send(client, MakeFrame(9, "news") + MakeFrame(PROTOCOL_CHALLENGE, challenge.View()));
    };
    std::vector<int> events;
    std::uint32_t ping = 0;
    // Set after the other results are stored, so once the polling loop reads true it also sees the
    // events and the ping.
    std::atomic<bool> isOver = false;
    PingClient& client = PingClient::GetInstance();
    client.Attach([&](const std::any& data, Session*, int event) {
        events.push_back(event);
        if (event == EVENT_PINGRETURN)
            ping = std::any_cast<ServerStatus>(data).ping;
        isOver = event == EVENT_DELSESSION;
    });
    client.HostName = "127.0.0.1";
    client.Port = server.Port();
    ThreadPool::AddThread();
    TimerTask::AddTimerTask(std::make_shared<ReconnectTask>(client), 0);
    EXPECT_TRUE(WaitFor([&] { return server.Serve(1ms), isOver.load(); }));
    // Timer, worker and connections are stopped before Detach, because the callback refers to
    // locals of this test while the client is a singleton that outlives them.
    TimerObserver::GetInstance().StopTimer();
    EndWorker();
    PollIO::CloseIO();
    client.Detach();
    EXPECT_EQ(events, (std::vector<int>{EVENT_ADDSESSION, EVENT_PINGRETURN, EVENT_DELSESSION}));
    EXPECT_TRUE(ping >= 5 && ping <= 9999) << ping;
    EXPECT_EQ(client.GetSession(), nullptr);
}

TEST(Task, ARecordThatCannotBeProcessedClosesItsSession)
{
    Log::SetEcho(false);
    struct Refusing final : NetClient
    {
        void OnRecvProtocol(Session&, Protocol&) override { throw ProtocolException("refused"); }
    } client;
    Listener server("127.0.0.1", 1);
    client.HostName = "127.0.0.1";
    client.Port = server.Port();
    const std::shared_ptr<Session> session = Protocol::Client(client);
    ASSERT_TRUE(WaitFor([&] { return client.GetSession() == session; }));

    EXPECT_FALSE(SendCommand(nullptr, Command(26)));
    EXPECT_TRUE(SendCommand(session.get(), Command(26)));
    char sent[6];
    // The accepted descriptor is a temporary. It closes at the end of this statement, and that is
    // how the client comes to lose its session below.
    EXPECT_EQ(recv(Descriptor(accept(server.socket.Get(), nullptr, nullptr)).Get(), sent, 6, MSG_WAITALL), 6);
    // A length of 2 in four bytes, then 26 (0x1A) in two, low bytes first.
    EXPECT_EQ(std::string_view(sent, 6), std::string_view("\2\0\0\0\x1A\0", 6));
    ASSERT_TRUE(WaitFor([&] { return !client.GetSession(); }));

    const std::shared_ptr<Session> next = Protocol::Client(client);
    ASSERT_TRUE(WaitFor([&] { return client.GetSession() == next; }));
    // Run on this thread rather than by the pool, so the result can be checked at once. The
    // exception must not leave run(); it closes the session instead.
    Task(client, next, Protocol::Create(5)).run();
    EXPECT_TRUE(next->IsClosing());
    PollIO::CloseIO();
}

TEST(Protocol, MakesRecordsAndKeepsTheFirstStub)
{
    Log::SetEcho(false);
    EXPECT_TRUE(RecordIn<DirInfo>(*Protocol::Create(7101)));
    // The length 2 takes "ab" and leaves the "c". A length of 4 with three bytes behind it gives
    // no record.
    EXPECT_EQ(Protocol::DecodeMarshal(Octets(std::string_view("\2\0\0\0abc", 7)))->Encode().View(), "ab");
    EXPECT_EQ(Protocol::DecodeMarshal(Octets(std::string_view("\4\0\0\0abc", 7))), nullptr);

    // Needs a process in which nobody has registered a stub for this type yet. The first
    // registration raises the value to 101, and the second changes nothing.
    EXPECT_EQ(Manager::PriorPolicy(PROTOCOL_CHALLENGE), 1);
    Protocol::Register(PROTOCOL_CHALLENGE, std::make_shared<ProtocolOf<Challenge>>());
    Protocol::Register(PROTOCOL_CHALLENGE, std::make_shared<ProtocolOf<ProtocolDefault>>());
    EXPECT_EQ(Manager::PriorPolicy(PROTOCOL_CHALLENGE), 101);

    State login(10);
    login.AddProtocolType(PROTOCOL_CHALLENGE);
    State::Import({{"Login", login}});
    // Names are found whatever their case. The time limit of 10 is exclusive: 9 passes and 10
    // doesn't.
    const State* found = State::Get("LOGIN");
    ASSERT_NE(found, nullptr);
    EXPECT_TRUE(found->TypePolicy(1) && !found->TypePolicy(2) && found->TimePolicy(9) && !found->TimePolicy(10));
    EXPECT_EQ(common::ByteOrder::byteorder_32(0x11223344), 0x44332211u);
}

TEST(Command, IsDecodedOrRefused)
{
    Log::SetEcho(false);
    struct Short final : Command
    {
        using Command::Command;
        void unmarshal(OctetsStream& os) override { os.unmarshal<std::int16_t>(); }
    };
    auto create = [](int type) { return type == 0x0101 ? std::make_unique<Short>(type) : nullptr; };
    // The type takes two bytes and Short reads two more. ReceivedSize counts the whole content, so
    // an unread "c" makes it 5. Refused are a body of one byte, an unknown type and half a type.
    const std::pair<std::string_view, int> cases[] = {
        {"\1\1ab", 4}, {"\1\1abc", 5}, {"\1\1a", 0}, {"\1\2ab", 0}, {"\1", 0}};
    for (auto [content, size] : cases) {
        const std::unique_ptr<Command> command = DecodeCommand(content, create);
        EXPECT_EQ(command ? command->ReceivedSize : 0, size) << content;
    }
    EXPECT_EQ(DecodeCommand("\1\1ab"), nullptr);
}

TEST(Octets, TextsInNamedEncodings)
{
    EXPECT_EQ(Octets("中", "GBK").View(), "\xD6\xD0");
    EXPECT_EQ(Octets(std::string_view("a\xD6\xD0z")).getString(1, 2, "GBK"), "中");
    EXPECT_THROW(Octets::setDefaultCharset("no such"), std::invalid_argument);

    OctetsStream os;
    os.marshal("中", "GBK");
    // Applies to the whole process, hence the way back to utf-8 below. Bytes already encoded stay
    // as they are: "文" is still CE C4 after the switch.
    Octets::setDefaultCharset("GBK");
    EXPECT_EQ(os.unmarshal_String(), "中");
    os.setString("文");
    Octets::setDefaultCharset("utf-8");
    EXPECT_EQ(os.View(), "\xCE\xC4");

    Octets bytes(16);
    // Written before SetSize, which must keep it. Reading back 200 shows that bytes aren't signed.
    bytes.setByte(15, 200);
    bytes.SetSize(16);
    EXPECT_EQ(bytes.getByte(15), 200);
    EXPECT_THROW(bytes.getByte(16), std::out_of_range);
    EXPECT_THROW(bytes.setByte(-1, 0), std::out_of_range);
    EXPECT_THROW(bytes.SetSize(17), std::out_of_range);

    int length = 0;
    EXPECT_EQ(ByteArrayHelper::ReadString(std::string_view("\2\0\0\0ab\0", 7), 0, length), "ab");
    // Four bytes of length, two of text and the closing zero.
    EXPECT_EQ(length, 7);
}

}   // namespace
}   // namespace net
