#pragma once

#include "startup/patcher/patcher.h"
#include "startup/program_update.h"

namespace startup {

/// The step of the update that runs the patch engine's stages. Main thread only. What a job takes by reference must
/// outlive it.
struct ResourceUpdate
{
    /// During maintenance it shows the notice in place of the panel, and never ends.
    static Job ShowMaintenanceInfo(Handle<UIPanelUpdate> panel, ProgramUpdate::MaintenanceInfo maintenance);

    /// Configures the patcher and runs its three stages, or with `bSkipResourceUpdate` the first alone. When the
    /// resources stay behind the server's middle number, the client quits with code 1.
    static Job UpdateCoroutine(Handle<UIPanelUpdate> panel, bool bSkipResourceUpdate, bool& result);
    /// Shows a stage on the panel until it is over; `result` is true then. After a failure it stays behind a box.
    static Job RunPatcherStage(Handle<UIPanelUpdate> panel, std::function<void()> startStage, bool& result);

    /// The folder of the shipped resources in the read-only assets.
    static std::string GetResBaseStreamingAssetPath();
    /// The attribute "value" of "res_base_version.xml" there. Throws when that can't be read.
    static std::string ReadResBaseVersionText();
    /// The same as a version, which is also the program's; 0.0.1 when it isn't one.
    static VersionInfo LoadResBaseVersion();

private:
    static PatcherConfig MakeConfig();
};

}   // namespace startup
