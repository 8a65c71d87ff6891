#pragma once

#include <string>

namespace devtools {

/// Runs a script that plays the client as a person would: it steps the frames, touches the screen and looks at the
/// picture. The script runs in the client's own state, between two frames; docs/driver.md tells what its table `driver`
/// offers.
class Driver
{
public:
    /// Before the start scene is loaded: keeps the log from here on, lets all clocks follow the frames, and gives scripts
    /// the table `driver`.
    static void Start();

    /// Runs the start-up sequence to its end, then the script. The answer is the program's exit code: 1 for an error in
    /// the script, 2 for a client that quits before the script is over.
    static int Run(const std::string& file);
};

}   // namespace devtools
