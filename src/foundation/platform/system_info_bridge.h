#pragma once

#include "engine/core/scene/component.h"

#include <tuple>

namespace foundation {

using namespace engine;

/// What scripts ask of the running device: battery, network, notch, channel, addresses. The Android side answers some of
/// it later, by messages to the object that carries this.
class SystemInfoBridge final : public Component
{
public:
    static void Describe(ClassRecord<SystemInfoBridge>& c);

    /// Milliseconds since 1970, UTC.
    double UpdateTime();
    /// The last level that the Android side has told, 0 to 100; asks for a new one.
    int UpdateBattery();
    /// An engine::NetworkReach.
    int UpdateNetwork();
    int GetSystemVersion();

    /// Asks where the screen has a notch: HASNOTCH and NOTCH_HEIGHT.
    static void GetNotchInfo();
    static std::string GetHostIp();
    static std::string GetChannelId();

    /// The address under which a server is reached from here, "&&" and "ipv4" or "ipv6".
    static std::string GetIPv6(std::string_view mHost, std::string_view mPort);
    /// The same as an address and its family: 2 for IPv4, 23 for IPv6.
    static std::tuple<std::string, int> getIPType(const std::string& serverIp, const std::string& serverPorts);

    /// The device's address as the internet sees it, out of a web page that shows it in square brackets; the page is a
    /// start-up setting. Holds up the caller for seconds when the page is slow.
    static std::string GetExtenalIpAddress_0();

    // Messages of the Android side.
    void OnGetBattery(const std::string& param);
    /// "1_80": whether there is a notch, and its height in pixels. Throws std::invalid_argument for any other form.
    void OnCheckNotch(const std::string& param);

    inline static bool HASNOTCH = false;
    inline static int NOTCH_HEIGHT = 80;

private:
    void Start() override { GetHostIp(); }

    double timestamp = 0;
    int battery = 100;
    int netStatus = 0;
    int ANDROID_VERSION = 19;
    int IOS_VERSION = 11;
};

}   // namespace foundation
