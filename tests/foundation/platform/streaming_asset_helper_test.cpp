/*
 * Has a worker thread ask for a folder copy while the test's own thread runs frames, then looks at
 * the copied file and at the answer for a missing source.
 */
#include "engine/files/app_folders.h"
#include "engine/files/file.h"
#include "foundation/main_thread_task.h"
#include "foundation/platform/streaming_asset_helper.h"
#include "foundation/scene_fixture.h"

#include <future>

namespace foundation {
namespace {

using CopyTest = SceneFixture;

TEST_F(CopyTest, AnotherThreadHasAShippedFolderCopied)
{
    const std::string folder = testing::TempDir() + "copy-" + std::to_string(getpid());   // tests run side by side
    AppFolders::Instance().assets = folder;
    Folder::Create(folder + "/res_base/package");
    File::Write(folder + "/res_base/package/lua.png", "new");
    Folder::Create(folder + "/to/package");
    // This text is longer than the new one, so a copy that failed to shorten the file would leave
    // "new one".
    File::Write(folder + "/to/package/lua.png", "old one");
    MainThreadTask::Init();

    auto copy = [&](const char* source) {
        auto copied = std::async(std::launch::async, [&] {
            return StreamingAssetHelper::CopyAssetDirectoryInThread(source, folder + "/to", "title");
        });
        // The worker's request needs the main thread's frames to get done. Waiting in get()
        // straight away would block them both.
        while (copied.wait_for(std::chrono::milliseconds(1)) != std::future_status::ready)
            Frame::Run(0.001);
        return copied.get();
    };
    EXPECT_TRUE(copy("res_base"));
    EXPECT_EQ(File::ReadAll(folder + "/to/package/lua.png"), "new");
    EXPECT_FALSE(copy("missing"));
    Folder::Delete(folder);
}

}   // namespace
}   // namespace foundation
