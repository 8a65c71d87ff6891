#pragma once

#include "engine/core/jobs/job.h"
#include "patch/string_table.h"
#include "patch/version_info.h"

#include <atomic>

namespace startup {

/// Runs the update before the game, and keeps what its steps share.
class GameUpdateManager
{
public:
    /// The first call belongs to the main thread: it loads a built-in resource.
    static GameUpdateManager& Instance();

    /// Fetches the server's index and brings the resources up to date. Never ends when it has made the client quit.
    engine::Job UpdateRoutine();
    /// While that runs, frames must take their real time: threads and servers are at work.
    static bool IsUpdating() { return s_isUpdating; }

    /// Of the update screens: the built-in text "launcher/stringtable".
    const patch::StringTable& StringTable() const { return m_stringTable; }
    /// Returns the text unchanged.
    static std::string GetString(std::string origin) { return origin; }

    /// The lowest that the program accepts; invalid while none is known.
    patch::VersionInfo MinimumResourceVersion = patch::VersionInfo::MakeInvalid();

    // Any thread:

    /// Whether the player must be asked before a download: on a carrier's network, until an answer is recorded.
    /// `canDownload` becomes that answer, true without one.
    bool NeedConfirmWirelessDownloading(bool& canDownload) const;
    /// For the rest of the process.
    void SetConfirmWirelessDownloadingResult(bool canDownload);
    static bool IsProcessJustResumed();

private:
    enum class Answer
    {
        None,
        Yes,
        No
    };

    struct Updating;

    GameUpdateManager();

    inline static bool s_isUpdating = false;
    patch::StringTable m_stringTable;
    std::atomic<Answer> m_wirelessDownloadingConfirmed = Answer::None;
};

}   // namespace startup
