#include "foundation/log/ec_log_file.h"

#include "engine/core/frame.h"
#include "engine/core/jobs/threads.h"
#include "engine/core/scene/game_object.h"
#include "engine/device/device.h"
#include "engine/files/descriptor.h"
#include "engine/files/file.h"
#include "foundation/log/common_ftp.h"
#include "foundation/log/log_file_adapter.h"
#include "foundation/platform/ec_platform_info.h"
#include "foundation/scene/ec_ozmic_helper.h"

#include <cerrno>
#include <fcntl.h>
#include <filesystem>
#include <fstream>
#include <sys/file.h>

namespace foundation {

using script::ECLogLevel;
using script::EntryPointSettings;

namespace {

WorkQueue& Writer()
{
    static WorkQueue& writer = *new WorkQueue;
    return writer;
}

/// The running log. It stays locked, which tells other clients with the same folder that it is no old one.
struct RunningLog
{
    std::string FilePath;
    Descriptor lock;
};

/// For the writer only.
RunningLog& Running()
{
    static RunningLog& running = *new RunningLog;
    return running;
}

bool IsLocked(const std::string& log)
{
    const Descriptor file(open(log.c_str(), O_RDONLY | O_CLOEXEC));
    return file && flock(file.Get(), LOCK_EX | LOCK_NB) != 0 && errno == EWOULDBLOCK;
}

/// Logs that began in the same second differ by a number.
std::string LogPath(const std::string& folder, const std::string& name, int number)
{
    return folder + "/" + name + (number > 1 ? "-" + std::to_string(number) : "") + ".txt";
}

void BeginLog(const std::string& logDir, const std::string& name)
{
    RunningLog log;
    int number = 1;
    do {
        log.FilePath = LogPath(logDir, name, number++);
        log.lock = Descriptor(open(log.FilePath.c_str(), O_WRONLY | O_CREAT | O_EXCL | O_CLOEXEC, 0666));
    } while (!log.lock && errno == EEXIST);
    flock(log.lock.Get(), LOCK_EX | LOCK_NB);
    // Closing the old one isn't enough: a program that is being started shares it for a moment.
    flock(Running().lock.Get(), LOCK_UN);
    Running() = std::move(log);
}

std::string BackupPath(const std::string& backup, const std::filesystem::path& log)
{
    int number = 1;
    while (File::Exists(LogPath(backup, log.stem().string(), number)))
        ++number;
    return LogPath(backup, log.stem().string(), number);
}

/// Deletes the old logs. The last run's, if it had errors, is only put aside: the answer is its path, else "".
std::string ClearLogs(const std::string& logDir, const std::string& errorFlagFile)
{
    std::vector<std::string> logs = Folder::Files(logDir);
    std::erase_if(logs, [](const std::string& path) {
        return !path.ends_with(".txt") || path == Running().FilePath || IsLocked(path);
    });

    std::string failedLog;
    if (!logs.empty() && File::Exists(errorFlagFile)) {
        failedLog = BackupPath(logDir + "/backup", logs.front());
        File::Delete(errorFlagFile);
        std::error_code refused;   // goes with the other old logs then: it must not keep the new one from beginning
        std::filesystem::rename(logs.front(), failedLog, refused);
        if (refused)
            failedLog.clear();
    }
    for (const std::string& log : logs)
        File::Delete(log);
    return failedLog;
}

/// "2026/01/05 07:05:03", on the 12-hour clock.
const std::string& TimeStamp()
{
    static std::int64_t second = -1;
    static std::string text;
    const std::int64_t now = Time::WallClock() / 1000;
    if (std::exchange(second, now) != now)
        text = Time::LocalText("%Y/%m/%d %I:%M:%S");
    return text;
}

}   // namespace

bool ECLogLevelExtension::IsIncluded(ECLogLevel logLevel, LogKind logType)
{
    switch (logType) {
    case LogKind::Exception:
        return logLevel >= ECLogLevel::Exception;
    case LogKind::Error:
    case LogKind::Assert:
        return logLevel >= ECLogLevel::Error;
    case LogKind::Warning:
        return logLevel >= ECLogLevel::Warning;
    case LogKind::Message:
        return logLevel >= ECLogLevel::Log;
    }
    return logLevel >= ECLogLevel::All;
}

void ECLogFile::Touch()
{
    GameObject& object = GameObject::Create("ECLogFile");
    object.KeepOverSceneLoads();
    object.Add<ECLogFile>();
}

void ECLogFile::Created()
{
    ECOzmicHelper::RegisterLogCallback(&ECLogFile::LogCallback);
}

void ECLogFile::UploadLogFileAndStartLog(const std::string& account)
{
    if (!EntryPointSettings::WriteLogFile || account == m_logAccount)
        return;
    m_logAccount = account;
    const std::string deviceInfo = ECGameUtility::GenerateDeviceInfo();   // may itself log something
    Flush();                                                              // into the log that ends here
    const std::string logDir = EntryPointSettings::AssetsPath + "/logs";
    ErrorFlagFile = logDir + "/has-error";
    m_hasErrorFlag = false;

    Writer().Run([logDir, flag = ErrorFlagFile, name = Time::LocalText("%Y%m%d%H%M%S"), server = CommonFTP::Server(),
                  device = Device::id, account] {
        Folder::Create(logDir + "/backup");
        BeginLog(logDir, name);
        const std::string failedLog = ClearLogs(logDir, flag);
        if (failedLog.empty())
            return;
        // A silent server keeps it for minutes, so it takes no thread of the pool.
        std::thread([=] {
            RunLogged([&] { CommonFTP::UploadFile(server, failedLog, device, CommonFTP::AccountHash(account)); });
        }).detach();
    });
    Log(deviceInfo, "systeminfo");
}

void ECLogFile::LogCallback(const std::string& condition, const std::string& stackTrace, LogKind kind)
{
    if (ECLogLevelExtension::IsIncluded(EntryPointSettings::WriteLogLevel, kind))
        LogFileReport(condition, stackTrace, kind);
}

void ECLogFile::LogFileReport(std::string_view condition, std::string_view stackTrace, LogKind kind)
{
    switch (kind) {
    case LogKind::Error:
        WriteEntry({"[error] ", condition, ":\n", stackTrace, "\n"});
        break;
    case LogKind::Exception:
        WriteEntry({"[exception] ", condition, ":\n", stackTrace, "\n"});
        break;
    case LogKind::Warning:
        return WriteEntry({"[warning] ", condition, "\n"});
    case LogKind::Message:
        return WriteEntry({condition, "\n"});
    default:
        return WriteEntry({"[unknownerror] ", condition});
    }
    if (HasBegun() && !std::exchange(m_hasErrorFlag, true))
        Writer().Run([path = ErrorFlagFile] { std::ofstream file(path); });
}

void ECLogFile::Log(std::string_view message, std::string_view type)
{
    WriteEntry({"[", type, "] ", message, "\n"});
}

void ECLogFile::WriteLog(std::string_view message)
{
    if (HasBegun())
        stringBuilder += message;
}

void ECLogFile::WriteEntry(std::initializer_list<std::string_view> parts)
{
    if (!HasBegun())
        return;
    stringBuilder.append(TimeStamp()).append(": ");
    for (std::string_view part : parts)
        stringBuilder += part;
}

void ECLogFile::Late(float)
{
    if (Frame::Number() % 60 == 0)
        Flush();
}

void ECLogFile::Flush()
{
    if (stringBuilder.empty())
        return;
    Writer().Run([text = std::exchange(stringBuilder, {})] {
        // Makes a missing file, but no folder: a log that was deleted with its folder, as recovery does, stays deleted.
        std::ofstream(Running().FilePath, std::ios::app) << text;
    });
}

void ECLogFile::Finish()
{
    LogFileAdapter::LogAllMsgToFile();
    Flush();
    Writer().Finish();
}

}   // namespace foundation
