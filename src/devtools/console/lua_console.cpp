#include "devtools/console/lua_console.h"

#include "devtools/console/klar_tcp_server.h"
#include "engine/core/frame.h"
#include "engine/core/log.h"

namespace devtools {

namespace {

// Never destroyed: a chunk may end the process while the server runs it.
KlarTcpServer* consoleServer = nullptr;

}   // namespace

void LuaConsole::Start()
{
    if (LuaConsolePort <= 0)
        return;
    engine::RunLogged([] {
        consoleServer = new KlarTcpServer(LuaConsoleSecret);
        std::string text = "Lua console: port " + std::to_string(LuaConsolePort) + " of";
        for (const std::string& address : consoleServer->Start(LuaConsolePort).GetListeningIPs())
            text += " " + address;
        engine::Log::Message(text);
        engine::Frame::On(engine::Phase::Messages, [] { consoleServer->Update(); });
    });
}

void LuaConsole::Stop()
{
    if (consoleServer)
        consoleServer->Stop();
}

}   // namespace devtools
