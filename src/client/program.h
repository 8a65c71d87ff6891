#pragma once

namespace client {

/// Every class and function of the program, from the bottom up. Once, before anything else.
void DescribeAll();

/// The whole program: reads the options, starts the engine and the client, and runs frames to the end.
/// The answer is the process's exit code.
int RunClient(int argc, char** argv);

}   // namespace client
