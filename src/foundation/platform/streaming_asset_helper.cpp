/*
 * Reads and copies the files shipped with the application. Texts come from the debug folder if one
 * is set and holds the file, otherwise through a web request that blocks the caller. Copying uses
 * the shipped folder alone; the threaded variant hands the work to the main thread and waits for
 * it.
 */
#include "foundation/platform/streaming_asset_helper.h"

#include "engine/core/log.h"
#include "engine/files/app_folders.h"
#include "engine/files/file.h"
#include "engine/files/text.h"
#include "engine/web/web_request.h"

#include <atomic>
#include <memory>

namespace foundation {

void StreamingAssetHelper::Describe(ClassRecord<StreamingAssetHelper>& c)
{
    c.Static("SetDebugBaseDir", &SetDebugBaseDir).Static("MakePath", &MakePath).Static("ReadFileText", &ReadFileText);
}

void StreamingAssetHelper::SetDebugBaseDir(std::string_view debugDir)
{
    m_debugDir = std::string(debugDir) + "/streamingassets";
}

std::string StreamingAssetHelper::MakePath(std::string_view subPath)
{
    return AppFolders::Instance().streaming + "/" + std::string(subPath);
}

std::string StreamingAssetHelper::ReadFileText(std::string_view filePath)
{
    if (!m_debugDir.empty()) {
        const std::string debugFile = m_debugDir + "/" + std::string(filePath);
        // A file that is absent here falls through to the shipped one, so the debug folder need
        // only hold the files that differ.
        if (File::Exists(debugFile))
            return DecodeText(File::ReadAll(debugFile));
    }
    const std::shared_ptr<WebRequest> request = WebRequest::Get(MakePath(filePath));
    request->Wait();
    return request->Text();
}

bool StreamingAssetHelper::CopyAssetDirectory(const std::string& sourceDir, const std::string& destDir,
                                              const std::string& /*title*/)
{
    Log::Message("CopyAssetDirectory, sourceDir = " + sourceDir + ", destDir = " + destDir);
    Log::Message("CopyAssetDirectory before execute");
    Folder::Copy(PathOf(MakePath(sourceDir)), destDir);
    Log::Message("CopyAssetDirectory finished");
    return true;
}

bool StreamingAssetHelper::CopyAssetDirectoryInThread(const std::string& sourceDir, const std::string& destDir,
                                                      const std::string& title, const MainThreadTask::Flag* cancelFlag)
{
    // Shared with the task, because a cancelled wait may return before the task has run or
    // finished; a local variable would be gone by then. It starts as false, which is thus the
    // answer when nothing was copied.
    auto copied = std::make_shared<std::atomic<bool>>(false);
    MainThreadTask::RunUntilFinish([=] { *copied = CopyAssetDirectory(sourceDir, destDir, title); }, cancelFlag);
    return *copied;
}

}   // namespace foundation
