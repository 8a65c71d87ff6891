#pragma once

namespace client {

/// The whole program: reads the options, starts the engine and the client, and runs frames to the end.
/// The answer is the process's exit code.
int RunClient(int argc, char** argv);

}   // namespace client
