#pragma once

#include "startup/patcher/patcher.h"

namespace startup {

/// The step of the update that runs the patch engine's stages. Main thread only.
struct ResourceUpdate
{
    /// Configures the patcher and runs its three stages, or with `bSkipResourceUpdate` the first alone. Makes the
    /// client quit after a failed stage, with code 1, and when the resources stay behind the server's middle number.
    static engine::Job UpdateCoroutine(bool bSkipResourceUpdate);

    /// The version of the shipped resources, from "res_base/res_base_version.xml"; 0.0.1 when that doesn't tell one.
    static VersionInfo LoadResBaseVersion();

private:
    static PatcherConfig MakeConfig();
    static engine::Job RunPatcherStage(bool (Patcher::*start)(ExceptionHandler));
};

}   // namespace startup
