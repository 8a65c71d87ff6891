#pragma once

#include "engine/assets/resources.h"
#include "engine/core/frame.h"
#include "engine/core/log.h"
#include "engine/core/scene/scene.h"
#include "engine/web/loopback_file_server.h"
#include "foundation/foundation.h"
#include "foundation/main_thread_task.h"
#include "foundation/movement/ec_utility.h"
#include "foundation/platform/platform_config.h"
#include "foundation/platform/streaming_asset_helper.h"
#include "foundation/start_up_object.h"
#include "script/engine/engine_classes.h"
#include "startup/screens/ec_update_ui_manager.h"
#include "startup/screens/screens.h"
#include "startup/screens/update_message_box.h"
#include "startup/startup.h"
#include "temporary_folder.h"

#include <gmock/gmock.h>

namespace startup {

/// A client's main thread, with the sample's update screens, the asset folder "a" and a server.
class UpdateFixture : public testing::Test
{
protected:
    static void SetUpTestSuite()
    {
        static bool described = false;
        if (std::exchange(described, true))
            return;
        script::DescribeEngine(script::ScriptRegistry::Instance());
        foundation::DescribeFoundation(script::ScriptRegistry::Instance());
        DescribeUpdateScreens(script::ScriptRegistry::Instance());
        foundation::MainThreadTask::Init();
        Resources::SetFolder(RESOURCES);
    }
    UpdateFixture()
    {
        script::EntryPointSettings::AssetsPath = folder / "a";
        foundation::StreamingAssetHelper::SetDebugBaseDir(folder.Path());
        folder.Write("streamingassets/config/platform.xml", "<platform value='default'/>");
        folder.Write("streamingassets/config/all_platform_config.xml", "<all><android/></all>");
        foundation::PlatformConfig::GetAllConfig().remove_children();
        SetJustResumed(false);
        m_logToken =
            Log::Received().Add([this](const std::string& text, const std::string&, LogKind) { log.push_back(text); });
    }
    ~UpdateFixture() override
    {
        ReleaseUpdates();
        Frame::Run(0.01);
        ECUpdateUIManagerInstance::Value().Destroy();
        Frame::Run(0.01);
        Log::Received().Remove(m_logToken);
    }

    /// For the whole test, however long it takes.
    static void SetJustResumed(bool isResumed)
    {
        using foundation::EntryPointCache;
        EntryPointCache::LastUpdateTime = foundation::ECUtility::GetTime() + 1000;
        EntryPointCache::LastResumeTime = foundation::ECUtility::GetTime() + (isResumed ? 1000 : -1000);
    }
    /// Answers the boxes that come meanwhile.
    template <class Condition>
    void RunFramesUntil(Condition condition)
    {
        ASSERT_TRUE(Eventually([&] {
            if (auto* box = Scene::FindComponent<UIPanelUpdateMessageBox>()) {
                boxes.push_back(box->Txt_Message->GetText());
                agrees ? box->OnOK() : box->OnNO();
            }
            Frame::Run(0.01);
            return condition();
        }));
    }
    void RunToEnd(Job job)
    {
        RunFramesUntil([&] { return !job.Step(); });
    }
    /// An active button, by its path below the toolkit's root.
    static void Click(const std::string& path)
    {
        GameObject* button = Scene::Find("/UI Root(2D)/" + path);
        ASSERT_TRUE(button) << path;
        button->SendMessage("OnClick");
    }

    TemporaryFolder folder;
    LoopbackFileServer server;
    std::vector<std::string> log;     // of the main thread
    std::vector<std::string> boxes;   // the texts of those that were answered
    bool agrees = true;               // the answer

private:
    Log::Handlers::Token m_logToken;
};

}   // namespace startup
