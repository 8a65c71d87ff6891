#pragma once

#include "engine/core/log.h"
#include "engine/core/scene/component.h"
#include "script/entry_point_settings.h"

#include <initializer_list>

namespace foundation {

using namespace engine;

struct ECLogLevelExtension
{
    /// Whether messages of this kind are written at this level.
    static bool IsIncluded(script::ECLogLevel logLevel, LogKind logType);
};

/// Writes the engine's log into a text file, one for each run and account, in the folder "logs" below the asset root.
/// Old ones are deleted then, but not those of other clients that run with the same folder.
///
/// A run that logs an error leaves the empty file "has-error" beside it; the next start of a log then sends that run's
/// log to the studio. Main thread only, which itself touches no file: whatever happens in the folder is done by one
/// writer, in the order in which it was asked for.
class ECLogFile final : public Component
{
public:
    static void Describe(ClassRecord<ECLogFile>&) {}

    /// Makes the component, which hands the new entries to the writer every 60th frame.
    static void Touch();

    /// Ends the running log and begins another, unless the account is the same as before or file logging is off.
    static void UploadLogFileAndStartLog(const std::string& account);
    /// Entries that come earlier are dropped.
    static bool HasBegun() { return !ErrorFlagFile.empty(); }

    /// The text as it is, without a time stamp or a line feed.
    static void WriteLog(std::string_view message);
    /// An entry with a tag in place of a kind.
    static void Log(std::string_view message, std::string_view type);
    /// An entry for a message of the engine, whatever the level.
    static void LogFileReport(std::string_view condition, std::string_view stackTrace, LogKind kind);

    /// Returns once all that was logged is in the file: for the end of the program.
    static void Finish();

private:
    void Created() override;
    void Late(float dt) override;

    static void LogCallback(const std::string& condition, const std::string& stackTrace, LogKind kind);
    static void WriteEntry(std::initializer_list<std::string_view> parts);
    static void Flush();

    inline static std::string m_logAccount;
    inline static std::string ErrorFlagFile;
    inline static bool m_hasErrorFlag = false;   // since the running log began
    inline static std::string stringBuilder;     // entries that the writer doesn't have yet
};

}   // namespace foundation
