// A server for loopback that returns every frame. It writes its port to the standard output, and ends when nobody reads
// that any more.

#include "frame_server.h"

#include <cstdio>
#include <poll.h>
#include <unistd.h>

int main(int argc, char** argv)
{
    int port = 0;
    Faults faults;
    for (int i = 1; i + 1 < argc; i += 2) {
        const std::string option = argv[i];
        if (option == "--port") {
            port = std::stoi(argv[i + 1]);
        } else if (!faults.ReadOption(option, argv[i + 1])) {
            std::fprintf(stderr, "unknown option %s\n", argv[i]);
            return 2;
        }
    }

    FrameServer server(port, faults);
    server.received = [&](int client, std::string_view frame) { server.Send(client, frame); };
    std::printf("%d\n", server.Port());
    std::fflush(stdout);
    pollfd output{.fd = STDOUT_FILENO};
    while (poll(&output, 1, 0) == 0)
        server.Serve(std::chrono::milliseconds(50));
}
