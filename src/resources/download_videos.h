#pragma once

#include "engine/core/scene/component.h"
#include "script/lua_callback.h"

#include <string>

namespace resources {

using namespace engine;

/// Lets scripts fetch one video at a time into a local file.
///
/// They register their callbacks, check for the file, and start the download when they are told that it is missing.
class DownLoadVideos
{
public:
    using Callback = script::LUACALLBACKFUNC;

    static void Describe(ClassRecord<DownLoadVideos>& c);

    /// The file is there, it must be downloaded, the download has failed: each is called at most once. `progressCall`
    /// gets the percentage once a second.
    static void RegisterCall(Callback fnishiLocalCall, Callback downLoadCall, Callback failedCall,
                             Callback progressCall);
    /// Sets which video is meant, and calls the first or the second callback.
    static void StartCheckFile(const std::string& URL, const std::string& Path);
    /// In place of a download that still runs. A failed one leaves no file. When another video is meant meanwhile, it
    /// still stores its file, but no callback hears of it.
    static void DownLoadVideo();
    static void StopLoadVideo();
    /// Forgets the callbacks and the video.
    static void ClearUp();

private:
    static DownLoadVideos& Instance();
    void CheckLocalFiel();
    Job OnDownLoadVideo(std::string URL, std::string Path);

    std::string m_fileLocalPath;
    std::string m_downLoadURL;
    Callback m_fnishLoadCall;
    Callback m_downLoadCall;
    Callback m_failedCall;
    Callback m_progressCall;
    bool _isDownLoad = false;   // a download was started and has not written its file
    JobHandle m_job;
    int m_stopCount = 0;
};

}   // namespace resources
