// update_server FOLDER: a web server on this machine that sends patches and sound banks slowly enough to watch. It
// writes its address, and serves one request after the other until nobody reads what it writes.

#include "engine/files/file.h"
#include "engine/files/safe_path.h"

#include <arpa/inet.h>
#include <chrono>
#include <cstdio>
#include <poll.h>
#include <thread>
#include <unistd.h>

namespace {

// Whatever its size, a slow file takes three seconds.
constexpr std::size_t pieceCount = 100;
constexpr std::chrono::milliseconds pieceTime{30};

/// False when the client has left.
bool Send(int client, std::string_view bytes)
{
    return send(client, bytes.data(), bytes.size(), MSG_NOSIGNAL) == std::ssize(bytes);
}

/// Without its first slash and its query; "" for anything but a GET.
std::string ReadPath(int client)
{
    std::string request;
    for (char c; !request.ends_with("\r\n\r\n") && request.size() < 8192 && recv(client, &c, 1, 0) == 1;)
        request += c;
    return request.starts_with("GET /") ? request.substr(5, request.find_first_of(" ?", 5) - 5) : "";
}

void Serve(int client, const std::string& folder)
{
    const std::string path = ReadPath(client);
    const bool isThere = engine::IsSafePath(path) && engine::File::Exists(folder + "/" + path);
    const std::string body = isThere ? engine::File::ReadAll(folder + "/" + path) : "";
    Send(client, std::string("HTTP/1.1 ") + (isThere ? "200 OK" : "404 Not Found") +
                     "\r\nContent-Length: " + std::to_string(body.size()) + "\r\nConnection: close\r\n\r\n");

    const bool isSlow = path.starts_with("patches/") || path.ends_with(".bnk");
    const std::size_t piece = isSlow ? body.size() / pieceCount + 1 : body.size();
    for (std::size_t at = 0; at < body.size() && Send(client, std::string_view(body).substr(at, piece)); at += piece) {
        if (isSlow)
            std::this_thread::sleep_for(pieceTime);
    }
}

}   // namespace

int main(int argc, char** argv)
{
    if (argc != 2) {
        std::fputs("update_server FOLDER\n", stderr);
        return 64;
    }
    const int listener = socket(AF_INET, SOCK_STREAM, 0);
    sockaddr_in address{.sin_family = AF_INET, .sin_addr = {htonl(INADDR_LOOPBACK)}};
    socklen_t size = sizeof(address);
    auto* name = reinterpret_cast<sockaddr*>(&address);
    if (bind(listener, name, size) || listen(listener, 16) || getsockname(listener, name, &size)) {
        std::perror("update_server");
        return 1;
    }
    std::printf("http://127.0.0.1:%d\n", ntohs(address.sin_port));
    std::fflush(stdout);

    pollfd watched[] = {{.fd = listener, .events = POLLIN}, {.fd = STDOUT_FILENO}};
    while (poll(watched, 2, -1) > 0 && !watched[1].revents) {
        if (const int client = accept(listener, nullptr, nullptr); client >= 0) {
            Serve(client, argv[1]);
            close(client);
        }
    }
}
