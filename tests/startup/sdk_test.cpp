#include "engine/device/android.h"
#include "startup/sdk/channel_sdk.h"

#include <gmock/gmock.h>

// What a driver script can't play: an Android side that fails, and what no script reaches.
namespace startup {
namespace {

TEST(ChannelSdk, AFailingCallIsLoggedButThatOfTheQuestionnaireThrows)
{
    std::vector<std::string> errors;
    const auto token = Log::Received().Add([&](const std::string& text, const std::string&, LogKind kind) {
        if (kind == LogKind::Error)
            errors.push_back(text);
    });
    Android::SetSide([](const AndroidCall&) -> Value { throw std::runtime_error("no such method"); });

    MVSDKPlatform::GetSdkInterface();
    MVSDKPlatform::biStatistics("biLevelUp", {"12"});
    EXPECT_THROW(MVSDKPlatform::OpenQuestionnaireUrl("id", 12, "Rowan", "s1", "North"), std::runtime_error);
    EXPECT_THAT(errors, testing::ElementsAre("the activity's method biLevelUp failed: no such method"));

    Android::SetSide({});
    Log::Received().Remove(token);
}

TEST(ChannelSdk, TheQuestionnaireCheckSendsTheLevelFirstAndAsText)
{
    AndroidRecorder android;
    MVSDKPlatform::GetSdkInterface().PlatformcanShowFAQ("role", 12);
    const std::vector<AndroidCall> calls = android.TakeCalls();
    ASSERT_EQ(calls.size(), 1u);
    EXPECT_EQ(calls[0].name, "isSupportQuestionnaire");
    EXPECT_EQ(std::get<std::string>(calls[0].arguments.at(0).data), "12");
    EXPECT_EQ(std::get<std::string>(calls[0].arguments.at(1).data), "role");
}

}   // namespace
}   // namespace startup
