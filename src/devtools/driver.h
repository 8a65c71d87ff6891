#pragma once

#include <functional>
#include <string>

struct lua_State;

namespace devtools {

/// Runs a script that plays the client as a person would: it steps the frames, touches the screen and looks at the
/// picture. The script runs in the client's own state, between two frames; docs/driver.md tells what its table `driver`
/// offers.
class Driver
{
public:
    /// How far the client's start has come.
    struct StartUp
    {
        std::function<bool()> isRunning;   // the start-up sequence
        std::function<bool()> hasStarted;   // it has reached "StartGame"
        std::function<bool()> needsRealTime;   // it waits for threads and servers
    };

    /// Before the start scene is loaded: keeps the log from here on, and lets all clocks follow the frames.
    static void Start(StartUp startUp);
    /// Gives scripts the table `driver`, before the first of them runs.
    static void Register(lua_State* L);

    /// Runs the start-up sequence to its end, unless `isEarly`, then the script. Returns the program's exit code: 1 for
    /// an error in the script, 2 for a client that quits before the script is over.
    static int Run(const std::string& file, bool isEarly);
};

}   // namespace devtools
