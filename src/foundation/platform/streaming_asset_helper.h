#pragma once

#include "engine/core/classes/class_record.h"
#include "foundation/main_thread_task.h"

#include <string>

namespace foundation {

using namespace engine;

/// The files that are shipped with the application outside the resource packages, in its read-only asset folder.
class StreamingAssetHelper
{
public:
    static void Describe(ClassRecord<StreamingAssetHelper>& c);

    /// From now on texts are first looked for in the folder "streamingassets" there.
    static void SetDebugBaseDir(std::string_view debugDir);
    static const std::string& DebugDir() { return m_debugDir; }

    /// The address of a shipped file, for web requests.
    static std::string MakePath(std::string_view subPath);
    /// Holds up the caller until the text is there; "" for a missing file.
    static std::string ReadFileText(std::string_view filePath);

    /// Copies a shipped folder with everything below it; files of the same names are replaced. What fails throws. The
    /// title is for platforms that show the copying.
    static bool CopyAssetDirectory(const std::string& sourceDir, const std::string& destDir, const std::string& title);
    /// The same for other threads than the main one, which does the work. False when that failed or no longer happens.
    /// `cancelFlag` ends the wait.
    static bool CopyAssetDirectoryInThread(const std::string& sourceDir, const std::string& destDir,
                                           const std::string& title, const MainThreadTask::Flag* cancelFlag = nullptr);

private:
    inline static std::string m_debugDir;
};

}   // namespace foundation
