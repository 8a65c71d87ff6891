/*
 * Resolves a host to an IPv6 address and writes it as text. The caller's buffer is cleared first,
 * so each early return leaves zeros.
 */
#include "native/ipv6_address.h"

#include <arpa/inet.h>
#include <cstring>
#include <netdb.h>

namespace native {

int ex_get_ipv6_addr(const char* host, char* buffer) noexcept
{
    constexpr std::size_t size = 32;
    std::memset(buffer, 0, size);

    addrinfo wanted{};
    wanted.ai_family = AF_INET6;
    addrinfo* found = nullptr;
    if (const int error = getaddrinfo(host, nullptr, &wanted, &found))
        return error;
    // getnameinfo, for one, would add the interface to a link-local address.
    char text[INET6_ADDRSTRLEN] = {};
    inet_ntop(AF_INET6, &reinterpret_cast<const sockaddr_in6*>(found->ai_addr)->sin6_addr, text, sizeof text);
    freeaddrinfo(found);
    // An address with eight full groups has 39 characters; at most 31 fit before the closing zero.
    if (std::strlen(text) >= size)
        return EAI_OVERFLOW;
    std::strcpy(buffer, text);
    return 0;
}

}   // namespace native
