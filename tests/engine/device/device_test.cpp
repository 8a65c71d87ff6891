/*
 * Checks how the program meets its device: messages and calls to the Android side, facts about the
 * system, the network's reach and other programs. In place of the real Android side a test sets a
 * function or an AndroidRecorder, and it can pretend a list of network interfaces. Both are
 * settings of the whole process, as are the registered classes and the list of heard words, so a
 * test that changes one puts it back before it ends.
 */
#include "engine/core/core.h"
#include "engine/core/frame.h"
#include "engine/core/scene/game_object.h"
#include "engine/device/android.h"
#include "engine/device/network.h"

#include <csignal>
#include <gmock/gmock.h>
#include <sys/resource.h>
#include <unistd.h>

using namespace engine;
using testing::ElementsAre;

namespace {

std::vector<std::string> heard;

/// Answers each message by a call that makes the Android side send the next one.
class Receiver final : public Component
{
public:
    static void Describe(ClassRecord<Receiver>& c) { c.Method("OnMessage", &Receiver::OnMessage); }

    void OnMessage(const std::string& text)
    {
        // Between "in" and "out" stands the call that causes the next message; if that were
        // delivered inside the call, its words would fall between these two.
        heard.push_back(text + " in");
        Android::Call({.name = "next"});
        heard.push_back(text + " out");
    }
};

class DeviceTest : public testing::Test
{
protected:
    static void SetUpTestSuite()
    {
        DescribeCore(Registry::Instance());
        DescribeDevice(Registry::Instance());
        Registry::Instance().Class<Receiver>();
        StartDevice();
    }
};

TEST_F(DeviceTest, MessagesArriveBetweenFramesAndNeverInsideTheCallThatCausedThem)
{
    GameObject::Create("receiver").Add<Receiver>();
    int sent = 0;
    Android::SetSide([&](const AndroidCall&) {
        // The first two calls send "1" and "2"; the third, made on receiving "2", sends nothing
        // and ends the chain.
        if (++sent < 3)
            Android::SendMessage("receiver", "OnMessage", std::to_string(sent));
        return Value();
    });
    Android::Call({.name = "next"});
    EXPECT_THAT(heard, ElementsAre());
    Frame::Run(0.01);
    // "2" was sent while "1" was being delivered and has to wait for the next frame.
    EXPECT_THAT(heard, ElementsAre("1 in", "1 out"));
    Frame::Run(0.01);
    EXPECT_THAT(heard, ElementsAre("1 in", "1 out", "2 in", "2 out"));

    // Messages to an unknown object or method are dropped without an error.
    Android::SendMessage("nobody", "OnMessage", "");
    Android::SendMessage("receiver", "Unknown", "");
    Frame::Run(0.01);
    EXPECT_EQ(heard.size(), 4u);
    // The function refers to a local of this test and must be gone before it returns.
    Android::SetSide({});
}

TEST_F(DeviceTest, CallsFallBackUnlessSomebodyAnswers)
{
    auto channel = [] { return Android::Ask({.name = "getChannelId", .arguments = {"x", 3}}, std::string("100001")); };
    auto permission = [] { return Android::Ask({.name = "HasRecordPermission"}, true); };
    EXPECT_EQ(channel(), "100001");
    EXPECT_TRUE(permission());

    AndroidRecorder recorder;
    recorder.answers = {{"getChannelId", "7"}, {"HasRecordPermission", false}, {"getSystemVersion", 13}};
    EXPECT_EQ(channel(), "7");
    EXPECT_FALSE(permission());
    // The number comes back in the type of the fallback. A name without an answer, as in the next
    // line, gives the fallback itself.
    EXPECT_EQ(Android::Ask({.name = "getSystemVersion"}, 1), 13);
    EXPECT_EQ(Android::Ask({.className = "android.os.Build", .name = "MODEL"}, std::string("UnKnown")), "UnKnown");

    const std::vector<AndroidCall> calls = recorder.TakeCalls();
    // Just the four calls since the recorder was made; taking them empties its list.
    ASSERT_EQ(calls.size(), 4u);
    EXPECT_EQ(std::get<double>(calls[0].arguments[1].data), 3);
    EXPECT_EQ(calls[3].className, "android.os.Build");
    EXPECT_TRUE(recorder.TakeCalls().empty());

    recorder.answers["HasRecordPermission"] = std::uint8_t{0};   // as Java returns it
    EXPECT_FALSE(permission());
}

TEST_F(DeviceTest, FactsComeFromTheSystemAndCanBeSetByName)
{
    EXPECT_EQ(Device::id.size(), 32u);
    EXPECT_THAT(Device::system, testing::Not(testing::AnyOf(testing::IsEmpty(), testing::HasSubstr("\""))));
    EXPECT_FALSE(Device::processor.empty());
    EXPECT_GT(Device::memory, 100);

    const Value facts = Value::Record{{"gpu", "Adreno (TM) 640"}, {"reach", 1}, {"memory", 2048}};
    // The fields are static, so there is no object to pass.
    SetFields(ClassOf<Device>(), nullptr, facts);
    EXPECT_EQ(Device::gpu, "Adreno (TM) 640");
    EXPECT_EQ(Device::memory, 2048);
    EXPECT_EQ(FindNetworkReach(), NetworkReach::Carrier);
    // A reach that was set by name goes before the interfaces, so it is taken back for the tests
    // that follow.
    Device::reach.reset();
}

TEST_F(DeviceTest, ReachFollowsTheInterfaces)
{
    const std::vector<NetworkInterface> real = NetworkInterfaces();
    const auto loopback = std::find_if(real.begin(), real.end(), [](const auto& i) { return i.isLoopback; });
    ASSERT_NE(loopback, real.end());
    EXPECT_EQ(loopback->addresses.at(0).address, "127.0.0.1");

    const NetworkInterface modem = {.name = "rmnet0", .isUp = true, .addresses = {{"10.0.0.2"}}};
    NetworkInterface wireless = {
        .name = "wlan0", .isUp = true, .addresses = {{"192.168.0.2"}}, .gateway = "192.168.0.1"};
    PretendNetworkInterfaces({{*loopback}});
    EXPECT_EQ(FindNetworkReach(), NetworkReach::None);
    PretendNetworkInterfaces({{modem, wireless}});
    EXPECT_EQ(FindNetworkReach(), NetworkReach::LocalNetwork);
    wireless.isUp = false;
    PretendNetworkInterfaces({{*loopback, modem, wireless}});
    EXPECT_EQ(FindNetworkReach(), NetworkReach::Carrier);
    // An empty argument ends the pretence, unlike a list with nothing useful in it.
    PretendNetworkInterfaces({});
}

/// In a new process, where nobody has asked yet.
TEST_F(DeviceTest, AFailedLookAtTheInterfacesIsRepeated)
{
    // This style starts the program anew for the child, so that nothing the parent has already
    // looked up is known there.
    GTEST_FLAG_SET(death_test_style, "threadsafe");
    auto askWithOneDescriptorLeft = [] {
        PretendNetworkInterfaces(NetworkInterfaces());
        const NetworkReach real = FindNetworkReach();
        PretendNetworkInterfaces({});

        rlimit limit;
        getrlimit(RLIMIT_NOFILE, &limit);
        // A new descriptor gets the lowest free number, so this finds the one that comes next.
        const int next = dup(0);
        close(next);
        const rlimit tight{static_cast<rlim_t>(next) + 1, limit.rlim_max};   // the socket for changes takes that one
        setrlimit(RLIMIT_NOFILE, &tight);
        FindNetworkReach();
        setrlimit(RLIMIT_NOFILE, &limit);
        // Time for the failed look to be repeated, now that the limit is lifted again.
        usleep(1'100'000);
        std::_Exit(FindNetworkReach() != real);
    };
    EXPECT_EXIT(askWithOneDescriptorLeft(), testing::ExitedWithCode(0), "");
}

TEST_F(DeviceTest, ProgramsRunWithoutAShell)
{
    // The program test succeeds only if both texts arrive whole; a shell would split them at the
    // spaces and run "exit 7".
    EXPECT_EQ(RunProgram({"test", "a b; exit 7", "=", "a b; exit 7"}), 0);
    EXPECT_EQ(RunProgram({"sh", "-c", "exit 7"}), 7);
    EXPECT_EQ(RunProgram({"sh", "-c", "kill -PIPE $$"}), 128 + SIGPIPE) << "only the client ignores this signal";
    EXPECT_THROW(RunProgram({"no such program"}), std::system_error);
    EXPECT_THROW(RunProgram({}), std::system_error);
}

TEST_F(DeviceTest, AClosedPipeIsAnErrorAndNoEnd)
{
    int ends[2];
    ASSERT_EQ(pipe(ends), 0);
    close(ends[0]);
    // Unless SIGPIPE is ignored, this write ends the whole process and no error is ever seen.
    EXPECT_EQ(write(ends[1], "x", 1), -1);
    EXPECT_EQ(errno, EPIPE);
    close(ends[1]);
}

}   // namespace
