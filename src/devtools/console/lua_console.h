#pragma once

#include <string>

namespace devtools {

/// The client's own KlarTcpServer, as the start-up settings ask for it.
class LuaConsole
{
public:
    inline static int LuaConsolePort = 0;         // above 0: the console listens there
    inline static std::string LuaConsoleSecret;   // empty: on loopback addresses only

    /// Once, after the settings are loaded. From then on chunks run at the start of every frame. A port that is taken
    /// is logged.
    static void Start();
    /// Sends the last replies and closes the connections.
    static void Stop();
};

}   // namespace devtools
