// The sample's game server, for clients on this machine. It writes its port to the standard output, and ends when
// nobody reads that any more.
//
//     --port N     0, the default: any free port
//     --echo 1     for tests: returns every frame instead of playing
//
// and what networks do, see Faults in frame_server.h.

#include "game_server.h"

#include <cstdio>
#include <poll.h>
#include <stdexcept>
#include <unistd.h>

int main(int argc, char** argv)
try {
    int port = 0;
    bool isEcho = false;
    Faults faults;
    for (int i = 1; i + 1 < argc; i += 2) {
        const std::string option = argv[i];
        if (option == "--port")
            port = std::stoi(argv[i + 1]);
        else if (option == "--echo")
            isEcho = std::stoi(argv[i + 1]) != 0;
        else if (!faults.ReadOption(option, argv[i + 1]))
            throw std::invalid_argument("unknown option " + option);
    }

    FrameServer frames(port, faults);
    sample::GameServer game(frames);
    if (isEcho)
        frames.received = [&](int client, std::string_view frame) { frames.Send(client, frame); };
    std::printf("%d\n", frames.Port());
    std::fflush(stdout);
    pollfd output{.fd = STDOUT_FILENO};
    while (poll(&output, 1, 0) == 0)
        frames.Serve(std::chrono::milliseconds(50));
} catch (const std::exception& error) {
    std::fprintf(stderr, "server: %s\n", error.what());
    return 1;
}
