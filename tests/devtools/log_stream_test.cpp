#include "devtools/console_output.h"
#include "engine/web/loopback_server.h"
#include "plain_socket.h"

#include <future>
#include <gmock/gmock.h>

using namespace devtools;
using namespace engine;
using testing::ElementsAre;
using testing::StartsWith;

namespace {

void StreamTo(const LoopbackServer& server)
{
    ConsoleOutput::SetCommandLine({"-batchmode", "--consoleoutput", server.Host()});
    ConsoleOutput::InitializeInBatchMode();
}

std::string ReadToEnd(Connection& connection)
{
    std::string all;
    for (std::string piece; !(piece = connection.ReadBytes(1 << 16)).empty();)
        all += piece;
    return all;
}

TEST(LogStream, EachKindHasItsLinesAndComesOnce)
{
    std::promise<std::string> received;
    LoopbackServer server([&](Connection& connection) {
        connection.Send("a greeting that nobody reads");
        received.set_value(ReadToEnd(connection));
    });
    testing::internal::CaptureStdout();
    std::fputs("before, ", stdout);
    StreamTo(server);
    ConsoleOutput::Initialize();
    for (LogKind kind : {LogKind::Error, LogKind::Assert, LogKind::Exception, LogKind::Warning, LogKind::Message})
        Log::Write(kind, "text", "stack");
    std::fputs("out ", stdout);
    std::fputs("err\n", stderr);
    std::thread([] { Log::Warning("of a thread"); }).join();
    ConsoleOutput::Shutdown();
    std::fputs("after", stdout);

    EXPECT_EQ(testing::internal::GetCapturedStdout(), "before, after");
    EXPECT_EQ(received.get_future().get(), "[error] text\nstack\n[error] text\nstack\n[error] text\nstack\n"
                                           "[warning] text\nstack\n[log] text\nout err\n[warning] of a thread\n\n");
}

TEST(LogStream, WithoutAServerItWarns)
{
    const std::string nobody = LoopbackServer([](Connection&) {}).Host();
    auto logOf = [](std::vector<std::string> commandLine) {
        std::vector<std::string> logged;
        const auto token = Log::Received().Add([&](const std::string& text, auto&, auto) { logged.push_back(text); });
        ConsoleOutput::SetCommandLine(std::move(commandLine));
        ConsoleOutput::InitializeInBatchMode();
        Log::Received().Remove(token);
        return logged;
    };
    const char* first = "ConsoleOutput: Initializing";
    const char* missing = "ConsoleOutput: Try to initialize, but --consoleoutput not given in command line";
    EXPECT_THAT(logOf({"--consoleoutput", nobody}), ElementsAre());
    EXPECT_THAT(logOf({"-batchmode"}), ElementsAre(first, missing));
    EXPECT_THAT(logOf({"-batchmode", "--consoleoutput"}), ElementsAre(first, missing));
    for (const std::string& address : {nobody, std::string("127.0.0.1:70000")}) {
        EXPECT_THAT(logOf({"-batchmode", "--consoleoutput", address}),
                    ElementsAre(first, "ConsoleOutput: connecting to " + address,
                                StartsWith("ConsoleOutput: failed to connect remote log server: ")));
    }
    for (const std::string address : {"host", "host:", "host:1x", "host:1:2", "::1:80"}) {
        ConsoleOutput::SetCommandLine({"--consoleoutput", address});
        EXPECT_THAT(ConsoleOutput::Initialize, testing::ThrowsMessage<std::invalid_argument>(
                                                   testing::StrEq("ConsoleOutput: address is invalid: " + address)));
    }
}

constexpr int manyLines = 40'000;   // 40 MB: more than sockets hold
const std::string longLine(993, 'x');

TEST(LogStream, AServerThatStopsReadingCostsWholeLines)
{
    std::promise<void> mayRead;
    std::promise<std::string> received;
    std::atomic<bool> hasCaughtUp = false;
    LoopbackServer server([&](Connection& connection) {
        mayRead.get_future().wait();
        std::string all;
        while (!hasCaughtUp) {
            all += connection.ReadBytes(1000);
            hasCaughtUp = all.find("again", all.size() - 1000) != all.npos;
        }
        received.set_value(all + ReadToEnd(connection));
    });
    StreamTo(server);
    for (int i = 0; i < manyLines; ++i)
        Log::Message(longLine);
    mayRead.set_value();
    Eventually([&] {
        Log::Message("again");
        return hasCaughtUp.load();
    });
    ConsoleOutput::Shutdown();

    std::istringstream lines(received.get_future().get());
    int whole = 0, cut = 0;
    for (std::string line; std::getline(lines, line) && line != "[log] again"; ++(line.size() == 999 ? whole : cut))
        ASSERT_TRUE(("[log] " + longLine).starts_with(line)) << line;
    EXPECT_GE(whole, 4000);
    EXPECT_LT(whole, manyLines);
    EXPECT_LT(cut, 100) << "only a line that was begun when the room ran out";
}

TEST(LogStream, AServerThatIsGoneOrNeverReadsHoldsNobodyUp)
{
    for (bool isGone : {true, false}) {
        std::promise<void> isOver;
        LoopbackServer server(
            [&](Connection& connection) { isGone ? connection.Abort() : isOver.get_future().wait(); });
        StreamTo(server);
        for (int i = 0; i < manyLines; ++i)
            Log::Message(longLine);
        ConsoleOutput::Shutdown();
        isOver.set_value();
        EXPECT_FALSE(std::ferror(stdout));
    }
}

}   // namespace
