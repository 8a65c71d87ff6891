// The real client with its options, and build/console.

#include "devtools/console/server_listener.h"
#include "engine/web/loopback_server.h"
#include "plain_socket.h"
#include "temporary_folder.h"

#include <future>
#include <gmock/gmock.h>

using namespace devtools;
using testing::HasSubstr;
using testing::Not;

namespace {

// The tests run the built programs through a shell and judge them by exit code and by the files
// their output went to. Each test has its own folder and port, and GoogleTest builds the fixture
// anew for each.
class Programs : public testing::Test
{
protected:
    /// Returns the exit code; both output streams are in the file of this name.
    int Shell(const std::string& command, const std::string& output) const
    {
        // The exec redirects the shell itself, so whatever the command starts writes to the file
        // too. std::system returns a wait status, from which WEXITSTATUS takes the exit code.
        return WEXITSTATUS(std::system(("exec >'" + folder / output + "' 2>&1; " + command).c_str()));
    }
    int Client(const std::string& options) const
    {
        // A client that hangs is ended by timeout after 120 seconds, so the test fails with code
        // 124 instead of waiting on.
        return Shell("XDG_DATA_HOME='" + folder.Path() + "' timeout 120 '" CLIENT "' --set SepFile=true --assets '" +
                         folder / "assets" + "' " + options,
                     "client");
    }
    /// The exit code, a blank, and the output.
    std::string Type(const std::string& lines, const std::string& secret = "") const
    {
        // The lines go through a file, so their quotes need no escaping for the shell.
        folder.Write("typed", lines);
        const int code = Shell("LUA_CONSOLE_SECRET='" + secret + "' '" CONSOLE "' 127.0.0.1 " + std::to_string(port) +
                                   " <'" + folder / "typed" + "'",
                               "console");
        return std::to_string(code) + " " + folder.Read("console");
    }
    std::future<int> StartWithConsole(const std::string& options) const
    {
        // The options are copied into the lambda, because the client runs on after the caller's
        // string is gone.
        auto code = std::async([=, this] { return Client("--headless " + portOption + options); });
        // Until this line is in the log, a console would find no client at the port.
        EXPECT_TRUE(Eventually([&] { return folder.Read("client").find("Lua console: port") != std::string::npos; }));
        return code;
    }

    TemporaryFolder folder;
    // Port 0 lets the system choose a free one. The listener is a temporary that ends with this
    // line, which leaves the port to the client.
    const int port = TcpListenerEx("127.0.0.1", 0).Port();
    const std::string portOption = "--set LuaConsolePort=" + std::to_string(port) + " ";
    const std::string scripts = "--lua '" DRIVE_LUA "' ";
};

TEST_F(Programs, TheConsoleAnswersAlsoAfterAFailedStartUp)
{
    EXPECT_THAT(Type("print(1)\n"), HasSubstr("1 console: no client at"));
    folder.Write("lua/empty", "");
    auto client = StartWithConsole("--lua '" + folder / "lua" + "'");
    EXPECT_TRUE(Eventually([&] { return folder.Read("client").find("Types.Vector2") != std::string::npos; }));
    // The global x lasts from line to line, the blank line prints nothing, a faulty line doesn't
    // stop the next, and the last one runs without a line break. The exit code stays 0 despite the
    // error.
    EXPECT_EQ(Type("x = '世'\n\nprint(x, 2)\nprint(\nprint(3)"),
              "0 世\t2\n[string \"chunk\"]:1: unexpected symbol near '<eof>'\n3\n");
    EXPECT_EQ(Type("print(1)\n", "not needed"), "1 console: the client has no secret: unset LUA_CONSOLE_SECRET\n");
    // This ends the client; otherwise get() would wait until the timeout.
    Type("os.exit(7)\n");
    EXPECT_EQ(client.get(), 7);
}

TEST_F(Programs, TheConsoleWithASecret)
{
    auto client = StartWithConsole(scripts + "--set LuaConsoleSecret=sesame");
    EXPECT_EQ(Type("x = 1\n", "barley"), "1 console: the client has refused the secret\n");
    EXPECT_THAT(Type("x = 2\n"), HasSubstr("1 console: the client has closed the connection"));
    // The answer nil proves that neither refused assignment was run.
    EXPECT_EQ(Type("print(x)\n", "sesame"), "0 nil\n");
    Type("os.exit(7)\n", "sesame");
    EXPECT_EQ(client.get(), 7);
    EXPECT_THAT(folder.Read("client"), Not(HasSubstr("sesame")));
}

TEST_F(Programs, APortThatIsTakenIsLoggedAndTheClientGoesOn)
{
    const TcpListenerEx holder("127.0.0.1", port);
    EXPECT_EQ(Client("--headless --frames 10 " + scripts + portOption), 0);
    EXPECT_THAT(folder.Read("client"), HasSubstr("listen on 127.0.0.1, port " + std::to_string(port)));
}

TEST_F(Programs, InBatchModeAllOutputGoesToTheServer)
{
    // A promise takes one value only, so the client may connect just once.
    std::promise<std::string> received;
    LoopbackServer server([&](Connection& connection) { received.set_value(connection.ReadBytes(1 << 20)); });
    folder.Write("script.lua", "print('printed') io.write('out\\n') io.stderr:write('err\\n') warn('warned')");
    EXPECT_EQ(
        Client(scripts + "-batchmode --consoleoutput " + server.Host() + " --drive '" + folder / "script.lua" + "'"),
        0);
    const std::string lines = received.get_future().get();
    EXPECT_THAT(lines, testing::StartsWith("[log] AssetsPath: "));
    EXPECT_THAT(lines, testing::EndsWith("\n[log] LUA:printed\nout\nerr\n[warning] LUA:warned\n\n"));
    EXPECT_THAT(folder.Read("client"), Not(HasSubstr("printed")));

    EXPECT_EQ(Client(scripts + "-batchmode --consoleoutput nowhere"), 64);
    EXPECT_THAT(folder.Read("client"), HasSubstr("ConsoleOutput: address is invalid: nowhere"));
}

}   // namespace
