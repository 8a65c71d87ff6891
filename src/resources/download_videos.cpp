/*
 * Fetches one video for scripts and tells them through callbacks how it went. StartCheckFile sets
 * the URL and path and has to come first, as DownLoadVideo starts its job with them. The job polls
 * the request once a second, writes the body and repeats the check for the file, which then calls
 * the finish callback. All calls share one instance, whose path also tells a running job whether
 * its video is still wanted.
 */
#include "resources/download_videos.h"

#include "engine/files/file.h"
#include "engine/web/web_request.h"
#include "foundation/start_up_object.h"

#include <filesystem>

namespace resources {

void DownLoadVideos::Describe(ClassRecord<DownLoadVideos>& c)
{
    c.Static("RegisterCall", &RegisterCall);
    c.Static("StartCheckFile", &StartCheckFile);
    c.Static("DownLoadVideo", &DownLoadVideo);
    c.Static("StopLoadVideo", &StopLoadVideo);
    c.Static("ClearUp", &ClearUp);
}

DownLoadVideos& DownLoadVideos::Instance()
{
    static DownLoadVideos& videos = *new DownLoadVideos;
    return videos;
}

void DownLoadVideos::RegisterCall(Callback fnishiLocalCall, Callback downLoadCall, Callback failedCall,
                                  Callback progressCall)
{
    DownLoadVideos& self = Instance();
    self.m_fnishLoadCall = std::move(fnishiLocalCall);
    self.m_downLoadCall = std::move(downLoadCall);
    self.m_failedCall = std::move(failedCall);
    self.m_progressCall = std::move(progressCall);
}

void DownLoadVideos::StartCheckFile(const std::string& URL, const std::string& Path)
{
    if (URL.empty() || Path.empty())
        return Log::Warning("路径空了  url:" + URL + "   path:" + Path);
    DownLoadVideos& self = Instance();
    self.m_downLoadURL = URL;
    self.m_fileLocalPath = Path;
    self.CheckLocalFiel();
}

void DownLoadVideos::DownLoadVideo()
{
    StopLoadVideo();
    DownLoadVideos& self = Instance();
    self._isDownLoad = true;
    // A stop within StartJob raises the count, say from 4 to 5, while `m_job` still holds the
    // earlier job. The difference shows that the new job has to be stopped here.
    const int stopsBefore = self.m_stopCount;
    JobHandle job =
        foundation::StartUpObject::Get().StartJob(self.OnDownLoadVideo(self.m_downLoadURL, self.m_fileLocalPath));
    // Its first step has run, and with it a callback that may have stopped it or begun another download.
    if (self.m_stopCount == stopsBefore)
        self.m_job = job;
    else
        job.Stop();
}

void DownLoadVideos::StopLoadVideo()
{
    DownLoadVideos& self = Instance();
    if (!self._isDownLoad)
        return;
    ++self.m_stopCount;
    self.m_job.Stop();
}

void DownLoadVideos::ClearUp()
{
    RegisterCall({}, {}, {}, {});
    Instance().m_downLoadURL.clear();
    Instance().m_fileLocalPath.clear();
}

void DownLoadVideos::CheckLocalFiel()
{
    // Made before the download, so that the job can write into it. A bare file name has no parent
    // folder.
    if (const std::string folder = std::filesystem::path(m_fileLocalPath).parent_path(); !folder.empty())
        Folder::Create(folder);
    (File::Exists(m_fileLocalPath) ? m_fnishLoadCall : m_downLoadCall).CallOnce();
}

// Takes its texts by value: the coroutine outlives the call, and the fields may name another video
// by then.
Job DownLoadVideos::OnDownLoadVideo(std::string URL, std::string Path)
{
    std::shared_ptr<WebRequest> request;
    // If this throws, the request stays null, the loop is skipped and the failure callback is
    // called.
    RunLogged([&] { request = WebRequest::Get(URL); });
    while (request && !request->IsDone()) {
        if (m_fileLocalPath == Path)
            m_progressCall.Call(static_cast<int>(request->Progress() * 100) % 100);
        co_await Seconds(1);
    }

    bool hasVideo = request && !request->HasFailed() && !request->Body().empty();
    // Only ClearUp empties the path, since StartCheckFile refuses an empty one; the video is then
    // dropped unwritten.
    if (hasVideo && m_fileLocalPath.empty())
        co_return;
    try {
        if (hasVideo)
            File::Write(Path, request->Body());
    } catch (const std::exception& exception) {
        Log::Exception(exception);
        hasVideo = false;
    }
    // Cleared before the check below, whose callback may start the next download; that would
    // otherwise stop this job while it is still running.
    if (hasVideo)
        _isDownLoad = false;
    if (m_fileLocalPath != Path)
        co_return;
    if (hasVideo)
        CheckLocalFiel();
    else
        m_failedCall.CallOnce();
}

}   // namespace resources
