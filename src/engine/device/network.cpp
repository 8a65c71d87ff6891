#include "engine/device/network.h"

#include <algorithm>
#include <arpa/inet.h>
#include <cerrno>
#include <chrono>
#include <fstream>
#include <ifaddrs.h>
#include <linux/rtnetlink.h>
#include <mutex>
#include <net/if.h>
#include <net/route.h>
#include <netdb.h>
#include <sstream>
#include <unistd.h>

namespace engine {

namespace {

std::optional<std::vector<NetworkInterface>>& Pretended()
{
    static auto& interfaces = *new std::optional<std::vector<NetworkInterface>>;
    return interfaces;
}

NetworkInterface& FindOrAdd(std::vector<NetworkInterface>& interfaces, const std::string& name)
{
    auto found =
        std::find_if(interfaces.begin(), interfaces.end(), [&](const auto& known) { return known.name == name; });
    return found != interfaces.end() ? *found : interfaces.emplace_back(NetworkInterface{.name = name});
}

/// Lines of "name destination gateway flags ...", the addresses as hexadecimal numbers in the machine's byte order.
void ReadGateways(std::vector<NetworkInterface>& interfaces)
{
    std::ifstream routes("/proc/net/route");
    for (std::string line; std::getline(routes, line);) {
        std::istringstream words(line);
        std::string name;
        std::uint32_t destination = 0;
        std::uint32_t flags = 0;
        in_addr gateway{};
        if (words >> name >> std::hex >> destination >> gateway.s_addr >> flags && destination == 0 &&
            flags & RTF_GATEWAY)
            FindOrAdd(interfaces, name).gateway = inet_ntoa(gateway);
    }
}

NetworkReach ReachOf(const std::vector<NetworkInterface>& interfaces)
{
    NetworkReach reach = NetworkReach::None;
    for (const NetworkInterface& interface : interfaces) {
        if (!interface.isUp || interface.isLoopback || interface.addresses.empty())
            continue;
        // The names that phones give to their modems.
        const bool isModem = interface.name.starts_with("rmnet") || interface.name.starts_with("ccmni") ||
                             interface.name.starts_with("wwan");
        reach = std::max(reach, isModem ? NetworkReach::Carrier : NetworkReach::LocalNetwork);
    }
    return reach;
}

/// A socket on which the system reports changes of links and addresses; -1 where it doesn't.
int OpenChangeReports()
{
    const int reports = socket(AF_NETLINK, SOCK_RAW | SOCK_CLOEXEC | SOCK_NONBLOCK, NETLINK_ROUTE);
    sockaddr_nl address{};
    address.nl_family = AF_NETLINK;
    address.nl_groups = RTMGRP_LINK | RTMGRP_IPV4_IFADDR | RTMGRP_IPV6_IFADDR;
    if (reports < 0 || bind(reports, reinterpret_cast<sockaddr*>(&address), sizeof(address)) == 0)
        return reports;
    close(reports);
    return -1;
}

/// Since the last call.
bool MayHaveChanged()
{
    static const int reports = OpenChangeReports();
    bool changed = reports < 0;
    for (char report; reports >= 0 && (recv(reports, &report, 1, 0) > 0 || errno == ENOBUFS);)
        changed = true;
    return changed;
}

}   // namespace

std::vector<NetworkInterface> NetworkInterfaces()
{
    if (Pretended())
        return *Pretended();
    std::vector<NetworkInterface> interfaces;
    ifaddrs* list = nullptr;
    if (getifaddrs(&list) != 0)
        return interfaces;
    for (const ifaddrs* entry = list; entry; entry = entry->ifa_next) {
        NetworkInterface& found = FindOrAdd(interfaces, entry->ifa_name);
        found.isUp = entry->ifa_flags & IFF_UP;
        found.isLoopback = entry->ifa_flags & IFF_LOOPBACK;
        const int family = entry->ifa_addr ? entry->ifa_addr->sa_family : AF_UNSPEC;
        if (family != AF_INET && family != AF_INET6)
            continue;
        char text[NI_MAXHOST];
        const socklen_t size = family == AF_INET ? sizeof(sockaddr_in) : sizeof(sockaddr_in6);
        if (getnameinfo(entry->ifa_addr, size, text, sizeof(text), nullptr, 0, NI_NUMERICHOST) == 0)
            found.addresses.push_back({text, family == AF_INET6});
    }
    freeifaddrs(list);
    ReadGateways(interfaces);
    return interfaces;
}

void PretendNetworkInterfaces(std::optional<std::vector<NetworkInterface>> interfaces)
{
    Pretended() = std::move(interfaces);
}

NetworkReach FindNetworkReach()
{
    if (Device::reach)
        return *Device::reach;
    if (Pretended())
        return ReachOf(*Pretended());
    // The client asks in every frame, and the system takes its time to answer.
    using Clock = std::chrono::steady_clock;
    static std::mutex mutex;
    static Clock::time_point nextLook;
    static std::optional<NetworkReach> reach;   // none: the last look failed, as it does without a free descriptor
    const std::lock_guard lock(mutex);
    if (const Clock::time_point now = Clock::now(); now >= nextLook) {
        if (MayHaveChanged() || !reach) {
            const std::vector<NetworkInterface> interfaces = NetworkInterfaces();
            reach = interfaces.empty() ? std::nullopt : std::optional(ReachOf(interfaces));
        }
        nextLook = now + std::chrono::seconds(1);
    }
    return reach.value_or(NetworkReach::None);
}

}   // namespace engine
