#include "client/entry_point.h"
#include "engine/core/frame.h"
#include "engine/device/network.h"

#include <gtest/gtest.h>

namespace client {
namespace {

TEST(EntryPointCache, AGapOfMoreThanFourSecondsIsAPauseAndFourMoreArePartOfComingBack)
{
    Time::FollowFrames();
    Device::reach = NetworkReach::Carrier;
    auto wait = [](double seconds) { Frame::Run(seconds); };
    auto update = [&](double seconds) {
        wait(seconds);
        EntryPointCache::Update();
    };
    wait(100);
    EntryPointCache::LastUpdateTime = 100;
    EntryPointCache::LastResumeTime = 90;
    EXPECT_FALSE(EntryPointCache::IsJustResumed());

    update(4);
    EXPECT_FALSE(EntryPointCache::IsJustResumed());
    EXPECT_TRUE(EntryPointCache::IsWirelessNetwork);

    wait(4.001);
    EXPECT_TRUE(EntryPointCache::IsJustResumed()) << "no frame has run since";
    update(0);
    EXPECT_DOUBLE_EQ(EntryPointCache::LastResumeTime, 108.001);
    update(3.999);
    EXPECT_TRUE(EntryPointCache::IsJustResumed());
    update(0.001);
    EXPECT_FALSE(EntryPointCache::IsJustResumed());
}

TEST(EntryPoint, TheLastAddressOfAFamilyIsTheDevices)
{
    PretendNetworkInterfaces({{{.name = "lo", .addresses = {{"127.0.0.1"}, {"::1", true}}},
                               {.name = "eth0", .addresses = {{"10.0.0.2"}, {"10.0.0.3"}}}}});
    EXPECT_EQ(EntryPoint::GetIP(ADDRESSFAM::IPv4), "10.0.0.3");
    EXPECT_EQ(EntryPoint::GetIP(ADDRESSFAM::IPv6), "::1");
    PretendNetworkInterfaces({{}});
    EXPECT_EQ(EntryPoint::GetIP(ADDRESSFAM::IPv4), "");
}

}   // namespace
}   // namespace client
