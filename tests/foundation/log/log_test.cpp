// The log file and its way to the studio.

#include "engine/device/device.h"
#include "engine/files/file.h"
#include "engine/web/loopback_ftp_server.h"
#include "foundation/log/common_ftp.h"
#include "foundation/log/ec_log_file.h"
#include "foundation/scene_fixture.h"
#include "native/game_packages.h"
#include "script/entry_point_settings.h"

#include <csignal>
#include <gmock/gmock.h>
#include <regex>
#include <stdlib.h>
#include <sys/wait.h>

namespace foundation {
namespace {

using script::ECLogLevel;
using script::EntryPointSettings;
using testing::ElementsAre;
using testing::EndsWith;
using testing::HasSubstr;
using testing::IsEmpty;
using testing::MatchesRegex;

class LogTest : public SceneFixture
{
protected:
    LogTest() { Folder::Create(m_folder); }
    ~LogTest() override { Folder::Delete(m_folder); }

    /// The one log in the folder, without time stamps.
    std::string ReadLog() const
    {
        // The check for one file doesn't end the test, so with none at(0) throws. Time stamps are
        // cut out wherever they stand, also in the middle of a line.
        const std::vector<std::string> files = Logs();
        EXPECT_EQ(files.size(), 1u);
        return std::regex_replace(File::ReadAll(files.at(0)), std::regex(R"(\d{4}/\d\d/\d\d \d\d:\d\d:\d\d: )"), "");
    }
    std::vector<std::string> Logs(const std::string& below = "") const
    {
        std::vector<std::string> files = Folder::Files(m_folder + "/logs" + below);
        // The flag lies among the logs and would be counted as one. It is compared as a whole
        // path, so Folder::Files has to give paths that begin with the folder as it was passed.
        std::erase(files, Flag());
        return files;
    }
    std::string Flag() const { return m_folder + "/logs/has-error"; }

    std::string m_folder = testing::TempDir() + "log-" + std::to_string(getpid());   // tests run side by side
};

TEST_F(LogTest, TheLevelDecidesWhichKindsAreWritten)
{
    EntryPointSettings::AssetsPath = m_folder;
    EntryPointSettings::WriteLogFile = true;
    engine::Log::SetEcho(false);
    ECLogFile::Touch();

    // The entry of an assert has neither stack nor line end, so the next entry goes on in the same
    // line. An exception ends each row because it is the last kind written below.
    const std::string exception = "[exception] text:\nstack\n";
    const std::string errors = "[error] text:\nstack\n[unknownerror] text";
    const struct
    {
        ECLogLevel level;
        std::string entries;
        bool hasError;
    } cases[] = {
        {ECLogLevel::None, "", false},
        {ECLogLevel::Exception, exception, true},
        {ECLogLevel::Error, errors + exception, true},
        {ECLogLevel::Warning, errors + "[warning] text\n" + exception, true},
        {ECLogLevel::Log, errors + "[warning] text\ntext\n" + exception, true},
    };
    for (const auto& c : cases) {
        EntryPointSettings::WriteLogLevel = c.level;
        // With the flag left over from the previous level, the start would treat the old log as
        // one to send. Without it the old log simply goes, and ReadLog finds one file again.
        File::Delete(Flag());
        ECLogFile::UploadLogFileAndStartLog("account " + std::to_string(static_cast<int>(c.level)));
        for (LogKind kind : {LogKind::Error, LogKind::Assert, LogKind::Warning, LogKind::Message, LogKind::Exception})
            engine::Log::Write(kind, "text", "stack");
        ECLogFile::Finish();
        const std::string log = ReadLog();
        EXPECT_THAT(log, testing::StartsWith("[systeminfo] platform="));
        // Compares what follows the first line, which describes the device. Without a line end,
        // find gives npos, npos + 1 is 0 and the whole log is compared.
        EXPECT_EQ(log.substr(log.find('\n') + 1), c.entries);
        EXPECT_EQ(File::Exists(Flag()), c.hasError);
    }

    File::Delete(Logs().at(0));
    ECLogFile::WriteLog("anew");
    ECLogFile::Finish();
    EXPECT_EQ(File::ReadAll(Logs().at(0)), "anew") << "a missing file is created";

    // Recovery deletes the folder in the middle of a run.
    Folder::Delete(m_folder + "/logs");
    // A missing file is made again but a missing folder is not, otherwise an entry written after
    // recovery would bring back what recovery has deleted.
    engine::Log::Error("later");
    ECLogFile::Finish();
    EXPECT_FALSE(Folder::Exists(m_folder + "/logs"));
    engine::Log::SetEcho(true);
}

/// Lets a real client run a script in the folder; it ends right after that. The answer is its exit code.
int RunClient(const std::string& folder, const std::string& ftpHost, const std::string& script,
              const std::vector<std::string>& options = {})
{
    File::Write(folder + "/script.lua", script);
    setenv("XDG_DATA_HOME", folder.c_str(), true);
    std::vector<std::string> arguments = {CLIENT,     "--headless",
                                          "--assets", folder,
                                          "--lua",    DRIVE_LUA,
                                          "--set",    "SepFile=true",
                                          "--set",    "WriteLogFile=true",
                                          "--set",    "WriteLogLevel=4",
                                          "--set",    "FTPHost=" + ftpHost,
                                          "--drive",  folder + "/script.lua"};
    arguments.insert(arguments.end(), options.begin(), options.end());
    return RunProgram(arguments);
}

TEST_F(LogTest, ARunWithErrorsSendsItsLogAtTheNextStart)
{
    LoopbackFtpServer server;
    const char* failing = "GameUtil.UploadLogFile('abc') Debug.LogError('broken') GameUtil.LogToFile('end')";
    // The picture can't be saved in a folder that doesn't exist, so the client fails with 1
    // although the script has run.
    ASSERT_EQ(RunClient(m_folder, server.Host(), failing, {"--picture", m_folder + "/missing/x.png"}), 1);
    EXPECT_TRUE(File::Exists(Flag()));
    EXPECT_THAT(ReadLog(), EndsWith("[error] LuaError:broken:\n\nend\n"))
        << "neither quitting nor a failure then loses anything";
    EXPECT_THAT(server.Asked(), IsEmpty());

    const std::string log = File::ReadAll(Logs().at(0));
    // The sending goes on beside the script, so the client has to stay until the flag is gone and
    // the backup folder is empty. If it ended earlier, the server might not have the whole log
    // yet.
    const char* next = "GameUtil.UploadLogFile('abc')"
                       "local list = 'ls ' .. EntryPoint.AssetsPath .. '/logs'"
                       "driver.wait(function() return not io.popen(list):read('*a'):find('has-error')"
                       "                              and io.popen(list .. '/backup'):read('*a') == '' end)";
    ASSERT_EQ(RunClient(m_folder, server.Host(), next), 0);
    const std::string device = "MKD client/logs/[0-9a-zA-Z-]+";
    const std::vector<std::string> asked = server.Asked();
    // The server notes a STOR as the command line followed by the content. The check for the
    // ending stops the test if it fails, since the subtraction below would wrap round for an entry
    // shorter than the log. Without its first three letters the second MKD is the path that has to
    // follow STOR.
    ASSERT_THAT(asked, ElementsAre(MatchesRegex(device), MatchesRegex(device + "/hc1099313834"), EndsWith(log)));
    EXPECT_THAT(asked[2].substr(0, asked[2].size() - log.size()),
                MatchesRegex("STOR" + asked[1].substr(3) + "/[0-9]{16,18}\\.log\n"));
    EXPECT_THAT(ReadLog(), testing::Not(HasSubstr("broken")));
}

TEST_F(LogTest, ASecondClientLeavesTheRunningLogOfTheFirst)
{
    EntryPointSettings::AssetsPath = m_folder;
    EntryPointSettings::WriteLogFile = true;
    // This process is the first client, and RunClient starts the second. The error sets the flag,
    // yet the second start may not take the log away, as the first client still runs.
    ECLogFile::UploadLogFileAndStartLog("first");
    ECLogFile::LogFileReport("broken", "", LogKind::Error);
    ECLogFile::Finish();
    const std::string log = Logs().at(0);
    ASSERT_EQ(RunClient(m_folder, "", "GameUtil.UploadLogFile('second')"), 0);
    EXPECT_THAT(Logs(), testing::AllOf(testing::SizeIs(2), testing::Contains(log)));
    EXPECT_TRUE(File::Exists(Flag())) << "it is for the first one's next start";

    // The first client now begins another log, so its old one is no longer in use, and the second
    // client has ended. Both logs go and the third remains.
    File::Delete(Flag());
    ECLogFile::UploadLogFileAndStartLog("third");
    ECLogFile::Finish();
    EXPECT_THAT(Logs(), testing::SizeIs(1)) << "what nobody writes any more goes";
}

TEST_F(LogTest, AnOldLogGoesAlsoWhileAProgramIsBeingStarted)
{
    EntryPointSettings::AssetsPath = m_folder;
    EntryPointSettings::WriteLogFile = true;
    ECLogFile::UploadLogFileAndStartLog("fourth");
    ECLogFile::Finish();
    // A log that counted as in use for as long as some process has it open would be kept by this
    // child, which sleeps far longer than the test takes.
    const pid_t starting = fork();   // has the client's descriptors until it becomes the program
    if (starting == 0) {
        sleep(60);
        // Leaves at once: going on from here would run the rest of the test and the fixture's
        // clean-up a second time.
        _exit(0);
    }
    ECLogFile::UploadLogFileAndStartLog("fifth");
    ECLogFile::Finish();
    EXPECT_THAT(Logs(), testing::SizeIs(1));
    kill(starting, SIGKILL);
    waitpid(starting, nullptr, 0);
}

TEST_F(LogTest, ASilentServerHoldsNoOtherWorkUp)
{
    // Nobody accepts here. The system completes waiting connections by itself, so a client
    // connects and then waits for a greeting that doesn't come. Port 0 lets the system choose one,
    // and getsockname reads the choice back into address.
    const int silent = socket(AF_INET, SOCK_STREAM, 0);
    sockaddr_in address{.sin_family = AF_INET, .sin_addr = {htonl(INADDR_LOOPBACK)}};
    socklen_t size = sizeof address;
    auto* any = reinterpret_cast<sockaddr*>(&address);
    ASSERT_TRUE(bind(silent, any, size) == 0 && listen(silent, 32) == 0 && getsockname(silent, any, &size) == 0);
    // Each start after the first finds the failed log of the one before, so eleven sendings get
    // stuck. The log must still receive both printed lines, and the client must still end with 0.
    const char* script = "for i = 1, 12 do GameUtil.UploadLogFile('account' .. i) Debug.LogError('broken') end "
                         "print('goes' .. ' on') driver.wait(60) "
                         "local all = 'cat ' .. EntryPoint.AssetsPath .. '/logs/*.txt'"
                         "driver.wait(function() return io.popen(all):read('*a'):find('goes on') end) "
                         "print('and' .. ' on') driver.wait(60) "
                         "driver.wait(function() return io.popen(all):read('*a'):find('and on') end)";
    EXPECT_EQ(RunClient(m_folder, "127.0.0.1:" + std::to_string(ntohs(address.sin_port)), script), 0);
    close(silent);
}

TEST_F(LogTest, FailedLogsOfOneSecondDoNotReplaceEachOther)
{
    const char* script = "for i = 1, 5 do GameUtil.UploadLogFile('account' .. i) Debug.LogError('fault ' .. i) end";
    ASSERT_EQ(RunClient(m_folder, "127.0.0.1:1", script), 0);
    // Start 2 puts the log of account 1 aside, and so on up to start 5, which leaves four in the
    // backup and the fifth in use. Names that only count seconds would let one overwrite another.
    EXPECT_EQ(Logs("/backup").size(), 4u);
}

TEST_F(LogTest, RecoveryEmptiesAFolderThatWasPreparedWithItsPackages)
{
    Folder::Create(m_folder + "/package");
    const char* recover = "driver.message('Boot', 'RecoveryClient', '') pcall(driver.wait, 3) driver.quit(0)";
    for (const std::string name : native::GamePackages) {
        // At the last name all the others have their file, so exactly one package is missing, and
        // recovery has to leave the folder. After the loop the set is complete.
        if (name == std::end(native::GamePackages)[-1]) {
            RunClient(m_folder, "", recover);
            ASSERT_TRUE(Folder::Exists(m_folder + "/package")) << "with one missing it may be a stranger's";
        }
        File::Write(m_folder + "/package/" + name + ".png", "damaged");
    }
    RunClient(m_folder, "", recover);
    EXPECT_FALSE(Folder::Exists(m_folder + "/package"));
}

TEST_F(LogTest, ALogBeginsWithTheDeviceWhateverIsWrongAroundIt)
{
    Folder::Create(m_folder + "/streamingassets/config");
    File::Write(m_folder + "/streamingassets/config/platform.xml", "nothing that could be read");
    // A folder that isn't empty has the name the old log would take in the backup, so the log
    // can't be moved there.
    Folder::Create(m_folder + "/logs/backup/1.txt/in the way");
    File::Write(m_folder + "/logs/1.txt", "old");
    File::Write(Flag(), "");
    ASSERT_EQ(RunClient(m_folder, "", "GameUtil.UploadLogFile('abc') print('new')"), 0);
    EXPECT_THAT(ReadLog(), MatchesRegex("\\[systeminfo\\] platform=:[^\n]*\nLUA:new\n"));
    EXPECT_FALSE(File::Exists(Flag()));
}

TEST_F(LogTest, WhatTheServerDoesNotTakeStays)
{
    const std::string file = m_folder + "/1.txt";
    const std::string megabytes(8 << 20, 'x');
    struct
    {
        const char* reply;
        std::size_t limit;
        bool isStored;
    } cases[] = {{"226 done", 2 * megabytes.size(), true},
                 {"552 disk full", 2 * megabytes.size(), false},
                 {"426 connection closed", 100'000, false}};
    // Only the 226 counts as stored: 552 refuses although all 8,388,608 bytes fit, and a limit of
    // 100,000 cuts the transfer off in the middle. Success deletes the local file, so it is
    // written again for each case.
    for (const auto& c : cases) {
        LoopbackFtpServer server;
        server.storeReply = c.reply;
        server.storeLimit = c.limit;
        File::Write(file, megabytes);
        EXPECT_EQ(CommonFTP::UploadFile({server.Host(), "ann", "1"}, file, "there", "hc1"), c.isStored) << c.reply;
        EXPECT_EQ(File::Exists(file), !c.isStored) << c.reply;
    }
    EXPECT_FALSE(CommonFTP::UploadFile({"127.0.0.1:1", "ann", "1"}, file, "device", "hc1")) << "nobody there";
    EXPECT_TRUE(File::Exists(file));
    EXPECT_EQ(CommonFTP::AccountHash(""), "hc371857150");
}

}   // namespace
}   // namespace foundation
