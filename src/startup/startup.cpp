/*
 * Joins the update code to the rest of the program at two points: DescribeStartup registers its
 * functions for scripts, and ReleaseUpdates passes the end of the program on to the four parts
 * that have something to release.
 */
#include "startup/startup.h"

#include "startup/audio_update.h"
#include "startup/patcher/expansion_pack_manager.h"
#include "startup/patcher/launcher.h"
#include "startup/patcher/patcher.h"
#include "startup/program_update.h"
#include "startup/program_update_yyb.h"
#include "startup/screens/screens.h"
#include "startup/sdk/sdk.h"

namespace startup {

void DescribeStartup(script::ScriptRegistry& r)
{
    DescribeUpdateScreens(r);
    r.Class<ProgramUpdateYYB>();
    // Scripts depend on these texts, which don't always match the C++ names: "YYBPopup" runs
    // StartSaveUpdate.
    r.Table("GameUtil")
        .Function("SetPreviewSwitch", &ProgramUpdate::SetPreviewSwitch)
        .Function("YYBCheckNeedUpdate", &ProgramUpdateYYB::CheckNeedUpdate)
        .Function("YYBPopup", &ProgramUpdateYYB::StartSaveUpdate)
        .Function("GetLocalResourceVersion",
                  [] {
                      // Scripts get the version as a list of three integers: 1.2.3 becomes {1, 2,
                      // 3}.
                      const VersionInfo version = Patcher::instance().loadLocalVersion();
                      return std::vector<int>{version.ver0, version.ver1, version.ver2};
                  })
        .Function("GetLocalPreviewPackMd5", [] { return Patcher::instance().loadPreviewPackMd5(); })
        .Function("GetServerPreviewPackMd5", [] { return Patcher::instance().getServerPreviewPackMd5(); });
    DescribeSdkBridges(r);
}

void ReleaseUpdates()
{
    Patcher::instance().Release();
    Launcher::instance().Release();
    AudioUpdate::Release();
    ExpansionPackManager::Release();
}

}   // namespace startup
