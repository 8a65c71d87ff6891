// The web server of the driver scripts, see lua/http_server.lua. It writes its address and serves the files of a folder
// until nobody reads what it writes.

#include "engine/web/loopback_http_server.h"

#include <cstdio>
#include <poll.h>

int main(int argc, char** argv)
{
    const LoopbackHttpServer server(argc > 1 ? argv[1] : "");
    std::printf("http://%s\n", server.Host().c_str());
    std::fflush(stdout);
    pollfd reader{.fd = STDOUT_FILENO};
    poll(&reader, 1, -1);
    _exit(0);   // without waiting for an answer that pauses
}
