#pragma once

#include "engine/device/device.h"

#include <vector>

namespace engine {

struct NetworkAddress
{
    std::string address;
    bool isIPv6 = false;
};

struct NetworkInterface
{
    std::string name;
    bool isUp = false;
    bool isLoopback = false;
    std::vector<NetworkAddress> addresses;
    std::string gateway;   // of IPv4; "" when it leads nowhere else
};

/// As the system lists them, each with its addresses in the system's order.
std::vector<NetworkInterface> NetworkInterfaces();
/// For tests: the answer of NetworkInterfaces from now on; none for the truth.
void PretendNetworkInterfaces(std::optional<std::vector<NetworkInterface>> interfaces);

/// A change of the system's is seen within a second.
NetworkReach FindNetworkReach();

}   // namespace engine
