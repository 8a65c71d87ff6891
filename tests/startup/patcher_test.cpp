/*
 * Drives the patcher, the expansion packs and the launcher against a test server, often one that
 * misbehaves, and checks error codes, files on disk, requests and message boxes. A stage works on
 * a thread of its own and hands some steps to the main thread, so a test starts it and then runs
 * frames until it is idle; some tests of Release leave those frames out to catch the stage
 * waiting. The pack tests build on the patch fixture and use its archive as one of their packs.
 */
#include "engine/device/android.h"
#include "engine/device/device.h"
#include "engine/files/file.h"
#include "fuzz.h"
#include "patch/archives.h"
#include "startup/patcher/expansion_pack_manager.h"
#include "startup/patcher/launcher.h"
#include "startup/patcher/patcher.h"
#include "startup/resource_update.h"
#include "startup/sdk/publisher_sdk.h"
#include "startup/update_fixture.h"

#include <gmock/gmock.h>

namespace startup {
namespace {

using namespace engine;
using patch::ErrorCode;
using patch::Files;
using testing::Contains;
using testing::ElementsAre;
using testing::HasSubstr;
using State = ExpansionPackStateType;

/// The server has a patch, and the patcher is set up for it.
class UpdateTest : public UpdateFixture
{
protected:
    UpdateTest()
    {
        server.Put("/patches/Q7-1.0.1-1.0.2.zp", archive);
        server.Put("/version.txt", patch::IndexOf({{"1.0.1-1.0.2", archive}}));
        patcher.setup({.resBaseVersion = {1, 0, 1},
                       .resBasePath = "assets://res_base",
                       .resourcePath = folder / "a",
                       .cachePath = folder / "a/cache",
                       .packext = ".zp",
                       .project = "game",
                       .address = server.Url()},
                      "res_base");
    }

    ErrorCode Finish()
    {
        RunFramesUntil([&] { return !patcher.isBusy(); });
        return patcher.getErrorCode();
    }
    ErrorCode Run(bool (Patcher::*start)(ExceptionHandler))
    {
        ExpansionPackManager::Instance().Touch();   // as the client does: no stage's thread may make it
        // An exception out of the stage fails the test, so a test that expects one starts the
        // stage itself. The start must be accepted, which needs an idle patcher.
        EXPECT_TRUE((patcher.*start)([](const std::exception& error) { ADD_FAILURE() << error.what(); }));
        return Finish();
    }
    void StartAndStall()
    {
        ASSERT_EQ(Run(&Patcher::startInitResource), ErrorCode::OK);
        // The archive holds 100,000 random bytes, which hardly compress, so a stall after 50,000
        // lies inside it. Progress is a share of the archive size; multiplied back, more than
        // 49,999 means that the full 50,000 have arrived, which the later request "from 50000"
        // depends on.
        server.Set({.stallAt = 50'000});
        ASSERT_TRUE(patcher.startAutoUpdate({}));
        RunFramesUntil([&] {
            return patcher.getStatusText() == "downloading update" &&
                   patcher.getTotalProgress() * double(archive.size()) > 49'999;
        });
    }

    const Files files = {{"lua/a.lua", Fuzz(1).Bytes(100'000)}, {"ui/u.png", "new"}};
    const std::string archive = patch::SevenZip(patch::PatchOf("1.0.1-1.0.2", files));
    Patcher& patcher = Patcher::instance();
};

TEST_F(UpdateTest, ServersThatMisbehaveLeaveTheOldVersion)
{
    ASSERT_EQ(Run(&Patcher::startInitResource), ErrorCode::OK);
    // The retry box is turned down, so a failed download ends the stage instead of starting over.
    agrees = false;
    const auto expectFailure = [&](const char* reason) {
        EXPECT_EQ(Run(&Patcher::startAutoUpdate), ErrorCode::Fail) << reason;
        EXPECT_THAT(patcher.getErrorText(), HasSubstr(reason));
        EXPECT_EQ(patcher.loadLocalVersion().ToString(), "1.0.1");
        EXPECT_EQ(patch::ClientSees(folder / "a", files), Files());
    };
    server.Set({.cutAt = 5});
    expectFailure("/version.txt");
    server.Set({});
    server.Put("/version.txt", patch::IndexOf({{"1.0.1-1.0.3", archive}}));
    expectFailure("network error 7, HTTP status 404");
    EXPECT_EQ(boxes, std::vector<std::string>(2, "download failed try again?"));
    // The index now announces 1000 bytes while the server still sends the whole archive. The
    // surplus is noticed as it arrives: the next case stalls after 5000 bytes without an end and
    // fails for the same reason.
    server.Put("/version.txt", patch::IndexOf({{"1.0.1-1.0.2", archive.substr(0, 1000)}}));
    expectFailure("the server sends more than 1000 bytes");
    server.Set({.stallAt = 5000, .tellsLength = false});   // an answer without an end
    expectFailure("the server sends more than 1000 bytes");
    EXPECT_FALSE(folder.Has("a/patcher/download/Q7-1.0.1-1.0.2.zp"));
    server.Put("/version.txt", patch::IndexOf({{"1.0.1-1.0.2", archive}}));
    // Without a length the cut answer looks complete, so the comparison with the size in the index
    // finds it short. Where a length is told, as in the cases after this, a cut is network error
    // 8.
    server.Set({.cutAt = 5000, .tellsLength = false});
    expectFailure("found 5000");
    server.Set({.claimedLength = 1 << 30});
    expectFailure("network error 8");
    server.Set({.cutAt = 5000});
    expectFailure("network error 8");
    // The server starts at byte 0 whatever part was asked for, so bytes kept from before are
    // replaced, not added to. The file ends up with 7000 bytes, and the next request continues
    // from there.
    server.Set({.cutAt = 7000, .ignoresRanges = true});
    expectFailure("network error 8");

    server.Set({});
    EXPECT_EQ(Run(&Patcher::startAutoUpdate), ErrorCode::OK);
    EXPECT_EQ(server.TakeRequests().back(), "/patches/Q7-1.0.1-1.0.2.zp from 7000");
    EXPECT_TRUE(patch::ClientSees(folder / "a", files) == files);
    EXPECT_EQ(patcher.getLocalVersion(), patcher.getServerVersion());
    EXPECT_EQ(patcher.getErrorText(), "");
}

TEST_F(UpdateTest, OneStageRunsAtATimeAndCanBeCancelled)
{
    StartAndStall();
    EXPECT_EQ(patcher.getUpdateStage(), patch::UpdateStage::Update);
    EXPECT_EQ(patcher.getUpdateTotalSize(), std::ssize(archive));
    patcher.cancel();
    // An accepted start means the patcher was idle, so the new stage has to run out before the
    // update below can start.
    if (patcher.startFullcheck({}))   // seldom: the stage has ended already
        Finish();
    else
        EXPECT_EQ(Finish(), ErrorCode::Cancel);

    server.Set({});
    EXPECT_EQ(Run(&Patcher::startAutoUpdate), ErrorCode::OK);
    // Cancelling keeps what was downloaded, so the next run asks for the rest alone.
    EXPECT_THAT(server.TakeRequests(), Contains("/patches/Q7-1.0.1-1.0.2.zp from 50000"));
}

TEST_F(UpdateTest, ReleaseEndsAStalledDownload)
{
    StartAndStall();
    EXPECT_FALSE(patcher.startInitResource({}));
    patcher.Release();
    EXPECT_EQ(patcher.getErrorCode(), ErrorCode::Cancel);
}

TEST_F(UpdateTest, NetworkErrorsAfterAPauseAreRetriedUntilTheRelease)
{
    ASSERT_EQ(Run(&Patcher::startInitResource), ErrorCode::OK);
    SetJustResumed(true);
    server.Set({.cutAt = 5000});
    patcher.startAutoUpdate({});
    std::size_t requests = 0;
    // TakeRequests empties the server's list, so the counts are added up. Just after a pause the
    // cut download does not end the stage, which goes on asking and is still busy after more than
    // eight requests.
    RunFramesUntil([&] { return (requests += server.TakeRequests().size()) > 8; });
    EXPECT_TRUE(patcher.isBusy());
    patcher.Release();
    EXPECT_EQ(patcher.getErrorCode(), ErrorCode::Cancel);
}

TEST_F(UpdateTest, ReleaseEndsAWaitForTheMainThread)
{
    patcher.setup({.resBasePath = folder / "copy", .resourcePath = folder / "a"}, "config");
    ExpansionPackManager::Instance().Touch();
    // No RunFramesUntil follows, so the stage reaches a step that needs the main thread and waits.
    // Release is called on that very thread and has to end the wait; the version file is then not
    // written.
    patcher.startInitResource({});
    ASSERT_TRUE(Eventually([&] { return folder.Has("a/expack/record.xml"); }));   // the copy comes next
    patcher.Release();
    EXPECT_FALSE(folder.Has("a/patcher/config/game_ver.sw"));
}

TEST_F(UpdateTest, DownloadsTellTheEngineWhatHappens)
{
    std::string told;
    // These are plain function pointers, so the text they write to travels as the void pointer.
    // The third stays null and must be tolerated. A network error is told as kind * 1000 + status:
    // 7 and 404 give 7404.
    const patch::DownloadFileCallback callback{
        [](void* to, std::int64_t size) { *static_cast<std::string*>(to) += "start " + std::to_string(size); },
        [](void* to) { *static_cast<std::string*>(to) += ", done"; }, nullptr,
        [](void* to, int code) { *static_cast<std::string*>(to) += "local " + std::to_string(code); },
        [](void* to, int kind, int status) {
            *static_cast<std::string*>(to) += "net " + std::to_string(kind * 1000 + status);
        }};
    server.Put("/file", "abc");
    folder.Write("there", "as it is");
    const struct
    {
        // plain belongs to downloadFile, resumable to downloadFileResumable, which runs first. For
        // a file that is there already the resumable one reports its 8 bytes as done, though the
        // server has no such file, while the plain one reports the 404. The local codes 4 and 7
        // for a missing folder and an unknown scheme are swapped between the two.
        std::string url, path, plain, resumable;
    } cases[] = {{server.Url("/file"), "new", "start 3, done", "start 3, done"},
                 {server.Url("/missing"), "there", "net 7404", "start 8, done"},
                 {server.Url("/missing"), "other", "net 7404", "net 7404"},
                 {server.Url("/file"), "no/folder", "local 4", "local 7"},
                 {"what://ever", "other", "local 7", "local 4"}};
    for (const auto& [url, path, plain, resumable] : cases) {
        EXPECT_EQ(Patcher::downloadFileResumable(url, folder / path, "", &told, callback), resumable.ends_with("done"));
        EXPECT_EQ(std::exchange(told, ""), resumable);
        EXPECT_EQ(Patcher::downloadFile(url, folder / path, 60'000, &told, callback), plain.ends_with("done"));
        EXPECT_EQ(std::exchange(told, ""), plain);
    }
    EXPECT_EQ(folder.Read("new"), "abc");
}

TEST_F(UpdateTest, AStageThatAsksForARestartCountsAsDone)
{
    ASSERT_EQ(Run(&Patcher::startInitResource), ErrorCode::OK);
    // The full check answers the damage with Restart, which RunPatcherStage counts as success
    // without a message box.
    folder.Write("a/package/lua.png", "damaged");
    bool result = false;
    RunToEnd(ResourceUpdate::RunPatcherStage(
        &UIPanelUpdate::Open(), [&] { patcher.startFullcheck({}); }, result));
    EXPECT_EQ(patcher.getErrorCode(), ErrorCode::Restart);
    EXPECT_TRUE(result && boxes.empty());
}

TEST_F(UpdateTest, TheShippedVersionIsReadFromItsFile)
{
    // Three parts are used: a fourth is dropped, and with fewer, no value or broken XML the
    // version falls back to 0.0.1.
    for (const auto& [text, version] : Files{{"<v value='1.2.3'/>", "1.2.3"},
                                             {"<v value='1.2.3.4'/>", "1.2.3"},
                                             {"<v value='1.2'/>", "0.0.1"},
                                             {"<v/>", "0.0.1"},
                                             {"<", "0.0.1"}}) {
        folder.Write("streamingassets/res_base/res_base_version.xml", text);
        EXPECT_EQ(ResourceUpdate::LoadResBaseVersion().ToString(), version) << text;
    }
}

class ExpansionPacks : public UpdateTest
{
protected:
    ExpansionPacks()
    {
        pugi::xml_node list = foundation::PlatformConfig::GetAllConfig().append_child("expansion_pack");
        // junk has a checksum that matches its bytes, so it downloads well and fails later, when
        // it is installed. The id ../up holds a path, and its pack counts as Missing.
        for (const auto& [id, bytes] : Files{{"isles", archive}, {"junk", "no archive"}, {"../up", "x"}}) {
            server.Put("/" + id, bytes);
            pugi::xml_node pack = list.append_child("pack");
            pack.append_attribute("id") = id.c_str();
            pack.append_attribute("name") = ("The " + id).c_str();
            pack.append_attribute("url") = server.Url("/" + id).c_str();
            pack.append_attribute("md5") = Md5(bytes).LowerCase().c_str();
        }
        EXPECT_EQ(Run(&Patcher::startInitResource), ErrorCode::OK);
    }
    static ExpansionPackManager& Packs() { return ExpansionPackManager::Instance(); }
    bool Download(const std::string& id)
    {
        std::optional<bool> success;
        // The handler writes to locals of this call, so it is removed before they go.
        const auto token = Packs().DownloadEndEvent.Add([&](const DownloadEndEventArgs& end) {
            EXPECT_TRUE(end.id == id && foundation::MainThreadTask::IsMainThread());
            success = end.bSucceeded;
        });
        EXPECT_TRUE(Packs().StartDownload(id));
        RunFramesUntil([&] { return success.has_value(); });
        Packs().DownloadEndEvent.Remove(token);
        return success.value_or(false);
    }
};

TEST_F(ExpansionPacks, AreDownloadedThenInstalledByTheirStage)
{
    EXPECT_EQ(Packs().GetPackStateType("../up"), State::Missing);
    EXPECT_EQ(Packs().GetDownloadingInfo("isles")->status, resources::DownloadTaskStatus::Paused);
    EXPECT_TRUE(Download("junk") && Download("isles"));
    EXPECT_FALSE(Packs().StartDownload("isles"));
    Packs().StartInstallPackInGame("isles");
    Packs().StartInstallPackInGame("junk");
    EXPECT_EQ(Packs().GetInstallingPackid(), "isles");
    folder.Write("a/expack/pack/unknown", "");

    // The stage is OK as a whole although junk fails and gets its box. isles is recorded as state
    // 1 and its archive deleted, junk keeps state 0 and its file, and the unknown file is swept
    // away. A pack leaves the version number alone, even though this archive is the patch to
    // 1.0.2.
    EXPECT_EQ(Run(&Patcher::startExpansionPackUpdate), ErrorCode::OK);
    EXPECT_TRUE(patch::ClientSees(folder / "a", files) == files);
    EXPECT_EQ(patcher.loadLocalVersion().ToString(), "1.0.1");
    EXPECT_THAT(boxes, ElementsAre("The expansion pack The junk could not be installed."));
    EXPECT_EQ(folder.Read("a/expack/record.xml"), "<expansion_pack_record>\n<item id=\"isles\"\nstate=\"1\"/>\n"
                                                  "<item id=\"junk\"\nstate=\"0\"/>\n</expansion_pack_record>\n");
    EXPECT_THAT(Folder::Files(folder / "a/expack/pack"), ElementsAre(folder / "a/expack/pack/junk"));
    EXPECT_FALSE(Packs().GetInstallingPackid());

    EXPECT_TRUE(Patcher::clearInstalledExpansionPack());
    EXPECT_EQ(Packs().GetPackStateType("junk"), State::Downloaded);
    EXPECT_TRUE(Download("isles")) << "again, in the same run";
}

TEST_F(ExpansionPacks, AnExchangedFileIsNotInstalledAndCanBeFetchedAfresh)
{
    folder.Write("a/expack/pack", "a file in the folder's way");
    EXPECT_FALSE(Download("isles"));
    std::filesystem::remove(folder / "a/expack/pack");
    EXPECT_TRUE(Download("isles"));

    ExpansionPackManager::Release();
    // This is a well-formed archive, so it is the checksum in the configuration that gives it
    // away. Unlike junk, whose bytes match, the file is deleted, which lets the pack be downloaded
    // once more.
    folder.Write("a/expack/pack/isles", patch::SevenZip(patch::PatchOf("1.0.1-1.0.2", {{"lua/a.lua", "harm"}})));
    EXPECT_EQ(Run(&Patcher::startExpansionPackUpdate), ErrorCode::OK);
    EXPECT_EQ(patch::ClientSees(folder / "a", files), Files());
    EXPECT_THAT(boxes, ElementsAre("The expansion pack The isles could not be installed."));
    EXPECT_FALSE(folder.Has("a/expack/pack/isles"));
    EXPECT_TRUE(Download("isles"));
}

TEST_F(ExpansionPacks, ReleaseEndsTheWaitForTheFailureBox)
{
    EXPECT_TRUE(Download("junk"));
    patcher.startExpansionPackUpdate({});
    // The main thread polls here instead of running frames, so the failure box stays pending until
    // Release ends the wait.
    ASSERT_TRUE(Eventually([&] { return !patcher.getErrorText().empty(); }));
    patcher.Release();
    EXPECT_EQ(Packs().GetPackStateType("junk"), State::Downloaded);
}

TEST_F(ExpansionPacks, TheRecordKeepsWhatItDoesNotKnowAndCountsAsEmptyWhenDamaged)
{
    folder.Write("a/expack/record.xml", "<r><item id='a&amp;b' state='0'/><item id='isles' state='2'/></r>");
    EXPECT_TRUE(Packs().LoadRecord() && Packs().SaveRecord());
    EXPECT_THAT(folder.Read("a/expack/record.xml"), HasSubstr("id=\"a&amp;b\""));
    std::string error;
    // With this record the stage throws. The handler gets the exception while the error code stays
    // OK, so the test passes a handler of its own instead of using Run.
    patcher.startExpansionPackUpdate([&](const std::exception& thrown) { error = thrown.what(); });
    EXPECT_EQ(Finish(), ErrorCode::OK);
    EXPECT_EQ(error, "should not get here");

    // An item without a state, a state that is no number, and XML cut short. Each makes LoadRecord
    // discard the whole record: isles had state 1 before the damage and is None afterwards.
    for (const char* rest : {"<item id='junk'/></r>", "<item id='junk' state='x'/></r>", "<it"}) {
        folder.Write("a/expack/record.xml", std::string("<r><item id='isles' state='1'/>") + rest);
        EXPECT_FALSE(Packs().LoadRecord());
        EXPECT_EQ(Packs().GetPackStateType("isles"), State::None);
    }
}

class Installer : public UpdateTest
{
protected:
    using Code = Launcher::ErrorCode;

    Installer()
    {
        server.Put("/installer", program);
        config.stringTable.LoadText("<t><a origin='download error' translation='kaputt'/></t>");
        ZVSDKPlatform::GetSdkInterface();
        // Takes the calls meant for Android and keeps the path given to install. It holds this, so
        // the destructor must take it away.
        Android::SetSide([this](const AndroidCall& call) {
            if (call.name == "install")
                installed = std::get<std::string>(call.arguments.at(0).data);
            return Value();
        });
    }
    ~Installer() override
    {
        Android::SetSide({});
        Device::platform = PlatformKind::Android;
    }
    Code Install()
    {
        launcher.init(config);
        EXPECT_TRUE(launcher.startInstall({}));
        RunFramesUntil([&] { return launcher.getErrorCode() != Code::Downloading; });
        Frame::Run(0.01);
        return launcher.getErrorCode();
    }

    // A real shell script, so the Windows case can start it: it writes its arguments to a file
    // named after itself plus ".started".
    const std::string program = "#!/bin/sh\necho \"$@\" > \"$0.started\"\n";
    LauncherConfig config{.targetVersion = 42,
                          .packAddress = server.Url("/installer"),
                          .packMd5 = Md5(program).LowerCase(),
                          .tempDir = folder / "temp"};
    Launcher& launcher = Launcher::instance();
    std::string installed;
};

TEST_F(Installer, IsStartedOnlyWhenItIsWhole)
{
    // The claimed 2^60 bytes are more than a disk has free, which is enough to give up early.
    server.Set({.stallAt = 5, .claimedLength = std::size_t{1} << 60});
    EXPECT_EQ(Install(), Code::NoSpace);
    server.Set({.cutAt = 10});
    EXPECT_EQ(Install(), Code::DownloadFailed);
    EXPECT_EQ(launcher.getStatusText(), "kaputt");
    // A claimed length of 20 makes the client take the first 20 bytes as the whole file, so the
    // transfer succeeds and the checksum finds the fault. The file is then deleted and install is
    // not called.
    server.Set({.claimedLength = 20});
    EXPECT_EQ(Install(), Code::DownloadFailed);
    EXPECT_EQ(launcher.getStatusText(), "verifying installer");
    EXPECT_FALSE(folder.Has("temp/installer_42.apk"));
    EXPECT_EQ(installed, "");

    server.Set({});
    EXPECT_EQ(Install(), Code::Installing);
    EXPECT_EQ(installed, folder / "temp/installer_42.apk");
    EXPECT_EQ(launcher.getUpdateTotalSize(), std::ssize(program));

    Device::platform = PlatformKind::Windows;
    EXPECT_EQ(Install(), Code::Installing);
    EXPECT_TRUE(Eventually([&] { return folder.Read("temp/installer_42.exe.started") == "/SILENT /DIR=\".\"\n"; }));

    // This folder would lie beneath a file, so it cannot be made.
    config.tempDir = folder / "temp/installer_42.exe/no_folder";
    EXPECT_EQ(Install(), Code::DownloadFailed);
}

TEST_F(Installer, ReleaseEndsItsDownloadAndClearingSparesThatPackage)
{
    server.Set({.stallAt = 5});
    launcher.init(config);
    EXPECT_TRUE(launcher.startInstall({}));
    EXPECT_FALSE(launcher.startInstall({}));
    // Waits for the file so that Release meets a download under way.
    RunFramesUntil([&] { return folder.Has("temp/installer_42.apk"); });
    launcher.Release();
    EXPECT_EQ(launcher.getErrorCode(), Code::DownloadFailed);

    folder.Write("temp/installer_41.apk", "");
    folder.Write("temp/full/file", "");
    std::filesystem::create_directory(folder / "temp/empty");
    // Version 42 keeps its package and the .fp file beside it; installer_41 and the empty folder
    // go, while a folder with a file in it stays.
    launcher.ClearTempDir(42, "");
    EXPECT_THAT(Folder::Files(config.tempDir),
                ElementsAre(folder / "temp/installer_42.apk", folder / "temp/installer_42.apk.fp"));
    EXPECT_TRUE(folder.Has("temp/full/file") && !folder.Has("temp/empty"));
    launcher.ClearTempDir(config.tempDir);
    EXPECT_TRUE(Folder::Files(config.tempDir).empty());
    launcher.ClearTempDir(folder / "missing");
}

}   // namespace
}   // namespace startup
