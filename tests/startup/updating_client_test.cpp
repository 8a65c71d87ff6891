#include "engine/web/loopback_file_server.h"
#include "fuzz.h"
#include "native/commits.h"
#include "patch/archives.h"
#include "patch/overlays.h"

#include <csignal>
#include <cstring>
#include <gmock/gmock.h>
#include <sys/wait.h>

namespace patch {
namespace {

using namespace std::chrono;
using testing::HasSubstr;

/// The real client, at version 1.0.1, with a server that has two patches for it.
class UpdatingClient : public testing::Test
{
protected:
    UpdatingClient()
    {
        Fuzz random(1);
        Files archives;
        for (const auto& [version, range] : Files{{"1.0.2", "1.0.1-1.0.2"}, {"1.0.3", "1.0.2-1.0.3"}}) {
            for (const char* path : {"arts/t", "data/t", "maps/t", "sound/t", "terrain/t", "video/t", "ui/t"})
                versions[version][path] = random.Bytes(200'000);
            archives[range] = SevenZip(PatchOf(range, versions[version]));
            server.Put("/patches/Q7-" + range + ".zp", archives[range]);
        }
        server.Put("/version.txt", IndexOf(archives));
        server.Put("/version.xml",
                   "<v><maintenance status='' reason=''/><update method=''/><description content=''/></v>");
        folder.Write("config.xml", "<all><android><resource_update project='game' packext='.zp' importantlist='' "
                                   "address='" +
                                       server.Url() + "'/></android></all>");
        folder.Write("script.lua", "assert(driver.started()) "
                                   "print('runs ' .. table.concat(GameUtil.GetLocalResourceVersion(), '.'))");
        Uninstall();
    }

    void Uninstall() const
    {
        std::filesystem::remove_all(folder / "a");
        folder.Write("a/streamingassets/res_base/res_base_version.xml", "<version value='1.0.1'/>");
    }
    /// The first line that it writes is its process id.
    FILE* Start(const std::string& options) const
    {
        return popen(("echo $$; XDG_DATA_HOME=" + folder / "data" +
                      " exec " CLIENT " --headless --set IsBeta=true --assets " + folder / "a" +
                      " --set platform_config_path_by_web=" + folder / "config.xml" + " " + options + " 2>&1")
                         .c_str(),
                     "r");
    }
    /// Up to and with the first line that holds `text`, or to the end.
    static std::string ReadUntil(FILE* client, const char* text)
    {
        std::string output;
        for (char line[1000]; std::fgets(line, sizeof line, client) && (output += line, !std::strstr(line, text));) {}
        return output;
    }
    std::string RunToEnd(const std::string& options)
    {
        FILE* client = Start(options);
        const std::string output = ReadUntil(client, "\a");
        const int status = pclose(client);
        exitCode = WEXITSTATUS(status);
        return output;
    }

    std::map<std::string, Files> versions{{"1.0.1", {}}};
    TemporaryFolder folder;
    const std::string driven = "--drive " + folder / "script.lua";
    LoopbackFileServer server;
    int exitCode = 0;
};

TEST_F(UpdatingClient, KilledAtAnyMomentHasAWholeVersionAndGoesOn)
{
    FILE* client = Start(driven);
    ReadUntil(client, "Start update stages");
    const auto start = steady_clock::now();
    ReadUntil(client, "patcher.getErrorCode =OK");
    const auto length = duration_cast<microseconds>(steady_clock::now() - start);
    ASSERT_THAT(ReadUntil(client, "\a"), HasSubstr("runs 1.0.3"));
    pclose(client);
    Uninstall();

    Fuzz fuzz(20);
    while (fuzz.NextRound()) {
        client = Start(driven);
        const pid_t process = std::stoi(ReadUntil(client, ""));
        ReadUntil(client, "Start update stages");
        std::this_thread::sleep_for(microseconds(fuzz.Below(static_cast<std::size_t>(length.count()))));
        kill(process, SIGKILL);
        pclose(client);

        const auto file = native::VersionFile::Read(folder / "a");
        if (!file)
            continue;   // its very first start was cut short
        EXPECT_TRUE(ClientSees(folder / "a", versions["1.0.3"]) == versions.at(file->version)) << file->version;
        EXPECT_FALSE(AreOverlaysDamaged(folder / "a", true, [](double) {}));
        if (file->version == "1.0.3")
            Uninstall();
    }
    EXPECT_THAT(RunToEnd(driven), HasSubstr("runs 1.0.3"));
    EXPECT_TRUE(ClientSees(folder / "a", versions["1.0.3"]) == versions["1.0.3"]);
}

TEST_F(UpdatingClient, ACountedRunEndsWithTheReasonWhenAStageFails)
{
    server.Set({.cutAt = 1000, .tellsLength = false});
    const std::string output = RunToEnd("--frames 5");
    EXPECT_THAT(output, HasSubstr("Error message: Q7-1.0.1-1.0.2.zp: "));
    EXPECT_THAT(output, testing::Not(HasSubstr("After Update")));
    EXPECT_EQ(exitCode, 1);
}

TEST_F(UpdatingClient, WithoutTheUpdateGoesOnOnlyWithinTheServersMiddleNumber)
{
    EXPECT_THAT(RunToEnd(driven + " --set SepFile=true"), HasSubstr("runs 1.0.1"));
    server.Put("/version.txt", IndexOf({{"1.0.1-1.1.0", ""}}));
    const std::string output = RunToEnd("--frames 100 --set SepFile=true");
    EXPECT_THAT(output, HasSubstr("patcher.getErrorCode =OK"));
    EXPECT_THAT(output, testing::Not(HasSubstr("After Update")));
    EXPECT_EQ(exitCode, 1);
}

}   // namespace
}   // namespace patch
