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

    /// The whole update on its screens: the server's versions, the program, the maintenance notice, the reset, the
    /// resources, the sound banks. Ends when the game may start, else never. What a step throws ends it.
    engine::Job UpdateRoutine();
    /// While that runs, frames must take their real time: threads and servers are at work.
    static bool IsUpdating() { return s_isUpdating; }
    /// It runs, and no dialog waits for the player.
    static bool IsWorking();

    /// Empties the asset folder (assets_folder.h) when its resources have another middle number than the program. Not while
    /// resources aren't updated: then it holds a developer's files. Never throws.
    static void DeletePersistentDataIfNecessary();

    /// Of the update screens: the built-in text "launcher/stringtable".
    const patch::StringTable& StringTable() const { return m_stringTable; }
    /// Returns the text unchanged.
    static std::string GetString(std::string origin) { return origin; }

    /// The lowest that the program accepts; invalid while none is known.
    patch::VersionInfo MinimumResourceVersion = patch::VersionInfo::MakeInvalid();

    /// Asks the player where NeedConfirmWirelessDownloading says so, but doesn't record the answer.
    engine::Job ConfirmWirelessDownloading(bool& result) const;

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

/// Looks a text up in GameUpdateManager::StringTable.
std::string Translate(std::string_view origin);

/// Ends the client after this frame. The job never ends, so nothing behind it runs.
engine::Job QuitClient(int exitCode = 0);

}   // namespace startup
