/*
 * Runs the file downloader, and the task manager built on it, against loopback HTTP and FTP
 * servers whose habits a test sets beforehand. A transfer that breaks off leaves its bytes in the
 * target and a finger print in "target.fp"; the next run weighs both against what the server says
 * and either goes on or begins afresh. Downloads adds the manager, whose tasks take the MD5 of the
 * wanted file as key and file name. Events are counted in atomics because some downloads run on
 * other threads.
 */
#include "engine/files/digest.h"
#include "engine/web/loopback_file_server.h"
#include "engine/web/loopback_ftp_server.h"
#include "engine/web/web_error.h"
#include "fuzz.h"
#include "resources/download/download_manager.h"
#include "resources/download/file_downloader.h"
#include "temporary_folder.h"

#include <csignal>
#include <gmock/gmock.h>
#include <sys/resource.h>

namespace resources {
namespace {

using engine::WebError;
using testing::ElementsAre;
using testing::HasSubstr;
using testing::ThrowsMessage;

class Download : public testing::Test
{
protected:
    Download()
    {
        server.Put("/file", content);
        downloader.Timeout = 60'000;
        downloader.DownloadComplete.Add([this] { ++completions; });
    }

    void Run() { downloader.Download(server.Url("/file"), folder / "target"); }
    // Leaves a download broken off after exactly `place` bytes. The habits and the request list
    // are reset at the end, so what a test then sets or counts is its own.
    void RunCutAt(std::size_t place, LoopbackFileServer::Habits habits = {})
    {
        habits.cutAt = place;
        server.Set(habits);
        EXPECT_THAT([&] { Run(); }, ThrowsMessage<WebError>("date transfer not completed"));
        EXPECT_TRUE(folder.Read("target") == content.substr(0, place));
        EXPECT_TRUE(FileDownloader::IsFileInProgress(folder / "target"));
        server.Set({});
        server.TakeRequests();
    }
    void ExpectComplete()
    {
        EXPECT_TRUE(folder.Read("target") == content);
        EXPECT_FALSE(folder.Has("target.fp"));
        EXPECT_EQ(completions.exchange(0), 1);
    }

    const std::string content = Fuzz(1).Bytes(1'500'000);
    TemporaryFolder folder;
    LoopbackFileServer server;
    std::atomic<int> completions = 0;
    // Last, so it is destroyed first, while the counter its handler raises still exists.
    FileDownloader downloader;
};

TEST_F(Download, GoesOnWhereItWasCut)
{
    RunCutAt(1'200'000);
    EXPECT_EQ(folder.Read("target.fp"), "<finger_print time_stamp=\"some &quot;day&quot;\"\nfile_size=\"1500000\"/>\n");
    std::vector<DownloadEventArgs> reports;
    downloader.ProgressChanged.Add([&](const DownloadEventArgs& report) { reports.push_back(report); });
    Run();
    ExpectComplete();
    EXPECT_THAT(server.TakeRequests(), ElementsAre("/file", "/file from 1200000"));
    EXPECT_GT(reports.front().CurrentFileSize, 1'200'000);
    EXPECT_EQ(reports.back().PercentDone, 100);
}

TEST_F(Download, BeginsAfreshWhenWhatIsThereCantBeTrusted)
{
    // Each change takes away one thing a resume needs: the same time stamp, a known length, a
    // server that heeds ranges, a readable finger print, a target no longer than the file.
    const std::function<void()> changes[] = {
        [&] { server.Set({.lastModified = "another day"}); }, [&] { server.Set({.tellsLength = false}); },
        [&] { server.Set({.ignoresRanges = true}); }, [&] { folder.Write("target.fp", "<finger_print"); },
        [&] { folder.Write("target", content + "more"); }};
    for (const auto& change : changes) {
        RunCutAt(1000);
        // Wrong bytes at the start would stay in the target if it were resumed, and ExpectComplete
        // would see them.
        folder.Write("target", "other bytes");
        change();
        Run();
        ExpectComplete();
    }
}

TEST_F(Download, APartNeverPassesAsTheWholeAfterARangeWasIgnored)
{
    RunCutAt(1000);
    // The server starts from byte 0 although 1000 bytes are there. RunCutAt then finds exactly
    // 500, so the old bytes must be cut away and not counted towards the length.
    RunCutAt(500, {.ignoresRanges = true});
}

TEST_F(Download, FetchesNothingWhenAllIsThere)
{
    RunCutAt(10);
    folder.Write("target", content);
    // No body byte would come, so Run can only end by seeing that the target already has the full
    // length.
    server.Set({.stallAt = 0});
    Run();
    ExpectComplete();

    server.Put("/file", "");
    Run();
    EXPECT_EQ(folder.Read("target"), "");
    EXPECT_EQ(completions, 1);
}

TEST_F(Download, CancelKeepsWhatHasComeAndEndsAWaitForASilentServer)
{
    server.Set({.stallAt = 5000});
    std::atomic<std::int64_t> received = 0;
    downloader.ProgressChanged.Add([&](const DownloadEventArgs& report) { received = report.CurrentFileSize; });
    std::thread thread([&] { Run(); });
    // Only once all 5000 bytes are in is the download truly waiting. Cancel must make Run return
    // without throwing, as an exception leaving the thread would end the program.
    EXPECT_TRUE(Eventually([&] { return received == 5000; }));
    downloader.Cancel();
    thread.join();
    EXPECT_EQ(completions, 0);
    EXPECT_TRUE(folder.Read("target") == content.substr(0, 5000));

    server.Set({});
    downloader.AsyncDownload({server.Url("/missing"), server.Url("/file")}, folder / "target");
    EXPECT_TRUE(Eventually([&] { return completions > 0; }));
    ExpectComplete();
}

TEST_F(Download, AFullDiskFailsItAndLeavesNoByteTwice)
{
    // By default this signal kills the process at the size limit; ignored, the write fails with an
    // error instead.
    std::signal(SIGXFSZ, SIG_IGN);
    for (const rlim_t room : {500'000, 1'400'000}) {   // in a piece, and in the rest at the end
        rlimit before;
        getrlimit(RLIMIT_FSIZE, &before);
        const rlimit small{room, before.rlim_max};
        setrlimit(RLIMIT_FSIZE, &small);
        EXPECT_THROW(Run(), std::system_error);
        setrlimit(RLIMIT_FSIZE, &before);
        // Bytes up to the limit count as received. The second Run finishes the file, and a byte
        // written twice or lost would show in ExpectComplete.
        EXPECT_TRUE(folder.Read("target") == content.substr(0, room));
        Run();
        ExpectComplete();
    }
}

TEST_F(Download, FailuresAreToldApart)
{
    try {
        downloader.Download(server.Url("/missing"), folder / "target");
        ADD_FAILURE();
    } catch (const WebError& error) {
        EXPECT_EQ(error.failure, engine::WebFailure::Protocol);
        EXPECT_EQ(error.status, 404);
    }
    EXPECT_FALSE(folder.Has("target"));
    EXPECT_THAT([&] { downloader.Download("what://ever", folder / "target"); },
                ThrowsMessage<std::invalid_argument>(HasSubstr("Could not parse the URL \"what://ever\"")));
    EXPECT_THAT([&] { downloader.Download(std::vector<std::string>(), ""); },
                ThrowsMessage<std::invalid_argument>("Url list empty."));
    EXPECT_THROW(downloader.Download(server.Url("/file"), folder / "no/folder"), std::system_error);

    RunCutAt(1000);
    // The file is 1,500,000 bytes and 1000 are there, so a resumed answer that runs past the rest
    // is refused and completes nothing.
    server.Set({.addedOnResume = "more"});
    EXPECT_THAT([&] { Run(); }, ThrowsMessage<WebError>(HasSubstr("sends more")));
    EXPECT_EQ(completions, 0);
}

TEST_F(Download, OverFtpAlwaysBeginsAfresh)
{
    LoopbackFtpServer ftp;
    ftp.offered = content;
    const std::string url = "ftp://" + ftp.Host();
    folder.Write("target", "not its beginning");
    // The size matches the server's file, yet the wrong first bytes must go.
    folder.Write("target.fp", "<finger_print time_stamp='' file_size='1500000'/>");
    downloader.ReceivedWithoutSize.Add([](std::int64_t) { ADD_FAILURE() << "the server has told the size"; });
    downloader.Download(url + "/file", folder / "target");
    ExpectComplete();

    EXPECT_THAT([&] { downloader.Download(url + "/missing", folder / "target"); },
                ThrowsMessage<WebError>("FTP status 550"));
    ftp.retrievalsLeft = 1;   // for the size probe
    EXPECT_THAT([&] { downloader.Download(url + "/file", folder / "target"); },
                ThrowsMessage<std::invalid_argument>(HasSubstr("FTP server closed the connection.")));
    EXPECT_THROW(downloader.Download("ftp://127.0.0.1:1/file", folder / "target"), WebError);
}

class Downloads : public Download
{
protected:
    Downloads()
    {
        manager->TaskEndEvent.Add([this](const DownloadTaskInfo&) { ++ends; });
        manager->AddTask(md5, server.Url("/file"));
    }
    // Starts a task and waits for its end event. Exactly one must have come, so an end left over
    // from an earlier step fails the test here.
    DownloadTaskStatus RunToEnd(const std::string& key)
    {
        EXPECT_TRUE(manager->StartTask(key));
        EXPECT_TRUE(Eventually([&] { return ends > 0; }));
        EXPECT_EQ(ends.exchange(0), 1);
        return manager->FindTask(key)->status;
    }

    const std::string md5 = engine::Md5(content).LowerCase();
    std::atomic<int> ends = 0;
    std::optional<DownloadManager> manager{std::in_place, folder / "root"};
};

TEST_F(Downloads, ATaskEndsWithACheckedFile)
{
    EXPECT_EQ(manager->AddTask(md5, "other").url, server.Url("/file"));
    // The key becomes a file name under root, so one that leads out of it is refused.
    EXPECT_THROW(manager->AddTask("../x", "url"), std::invalid_argument);
    folder.Write("root/" + md5, "a wrong file");
    EXPECT_EQ(RunToEnd(md5), DownloadTaskStatus::Finished);
    EXPECT_TRUE(folder.Read("root/" + md5) == content);
    EXPECT_EQ(manager->FindTask(md5)->finishedSize, 1'500'000);
    EXPECT_FALSE(manager->StartTask(md5) || manager->PauseTask(md5) || manager->GetTaskErrorInfo(md5));

    EXPECT_TRUE(manager->RemoveTask(md5));
    // RemoveTask has left the file, and a matching digest is enough to finish.
    manager->AddTask(md5, "no server is asked for a file that is there");
    EXPECT_EQ(RunToEnd(md5), DownloadTaskStatus::Finished);
}

TEST_F(Downloads, AFailedTaskTellsWhyAndCanBeStartedAgain)
{
    server.Set({.cutAt = 1000});
    EXPECT_EQ(RunToEnd(md5), DownloadTaskStatus::Failed);
    EXPECT_EQ(manager->GetTaskErrorInfo(md5)->errorCode, DownloadTaskErrorCode::NetworkError);
    EXPECT_EQ(manager->GetTaskErrorInfo(md5)->innerErrorCode, 8);

    // The transfer ends as complete with this false length, and only the digest finds it out. The
    // wrong file is removed, so the next start has nothing false to go on from.
    server.Set({.claimedLength = 2000});
    EXPECT_EQ(RunToEnd(md5), DownloadTaskStatus::Failed);
    EXPECT_EQ(manager->GetTaskErrorInfo(md5)->errorCode, DownloadTaskErrorCode::Md5Dismatch);
    EXPECT_FALSE(folder.Has("root/" + md5));

    manager->AddTask("abc", "what://ever");
    EXPECT_EQ(RunToEnd("abc"), DownloadTaskStatus::Failed);
    server.Set({});
    EXPECT_EQ(RunToEnd(md5), DownloadTaskStatus::Finished);
}

TEST_F(Downloads, APausedTaskMakesWayAndResumes)
{
    server.Set({.stallAt = 5000});
    server.Put("/small", "small");
    const std::string small = manager->AddTask(engine::Md5("small").UpperCase(), server.Url("/small")).md5;
    manager->StartTask(md5);
    ASSERT_TRUE(Eventually([&] { return manager->FindTask(md5)->finishedSize == 5000; }));
    EXPECT_TRUE(manager->PauseTask(md5));
    // Also shows that a pause raises no end event, as RunToEnd would count that one too.
    EXPECT_EQ(RunToEnd(small), DownloadTaskStatus::Finished);
    EXPECT_EQ(manager->FindTask(md5)->status, DownloadTaskStatus::Paused);

    server.Set({});
    EXPECT_EQ(RunToEnd(md5), DownloadTaskStatus::Finished);
    EXPECT_EQ(server.TakeRequests().back(), "/file from 5000");
}

TEST_F(Downloads, PausingAndStartingAtAnyMomentFetchesAFileOnce)
{
    // As the expansion packs do, which take the file away.
    manager->TaskEndEvent.Add([](const DownloadTaskInfo& task) { std::filesystem::remove(task.localPath); });
    Fuzz fuzz(10);
    while (fuzz.NextRound()) {
        manager->StartTask(md5);
        // Toggles until one of the two calls returns false, which they do once the task has
        // finished.
        while (manager->PauseTask(md5) && manager->StartTask(md5))
            std::this_thread::sleep_for(std::chrono::microseconds(fuzz.Below(3000)));
        ASSERT_EQ(manager->FindTask(md5)->status, DownloadTaskStatus::Finished);
        // Whatever is still queued comes before this one.
        manager->AddTask("last", "what://ever");
        manager->StartTask("last");
        ASSERT_TRUE(Eventually([&] { return HasError(manager->FindTask("last")->status) && ends >= 2; }));
        EXPECT_EQ(ends.exchange(0), 2);
        manager->Dispose();
        manager->AddTask(md5, server.Url("/file"));
    }
}

TEST_F(Downloads, TheManagerEndsInTheMiddleOfADownload)
{
    server.Set({.stallAt = 5000});
    manager->StartTask(md5);
    ASSERT_TRUE(Eventually([&] { return manager->FindTask(md5)->finishedSize == 5000; }));
    // The destructor must stop the stalled transfer by itself, without an end event, and leave the
    // partial file.
    manager.reset();
    EXPECT_EQ(ends, 0);
    EXPECT_EQ(folder.Read("root/" + md5).size(), 5000u);
}

}   // namespace
}   // namespace resources
