#include "client/ec_game.h"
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

TEST(ECGame, AutoConnectComesEveryTwoSecondsOfGameTime)
{
    Time::FollowFrames();
    ECGame& game = ECGame::Instance();
    int calls = 0;
    game.AutoConnectChecker.EventTrigger.Add([&] { ++calls; });
    game.AutoConnectTTL = 3;
    game.InitAutoConnect();
    auto update = [&](int quarters) {
        for (int i = 0; i < quarters; ++i) {
            Frame::Run(0.25);
            game.UpdateAutoConnect();
        }
    };
    update(8);
    EXPECT_EQ(calls, 0) << "the first update only reads the clock";
    EXPECT_FLOAT_EQ(game.AutoConnectTTL, 1.25f);
    update(1);
    EXPECT_EQ(calls, 1);
    update(8);
    EXPECT_EQ(calls, 2);
    EXPECT_EQ(game.AutoConnectTTL, 0);
}

}   // namespace
}   // namespace client
