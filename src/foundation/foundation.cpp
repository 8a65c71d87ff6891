#include "foundation/foundation.h"

#include "foundation/ec_platform_info.h"
#include "foundation/fps.h"
#include "foundation/main_thread_task.h"
#include "foundation/sys_info.h"
#include "foundation/system_info_bridge.h"

namespace foundation {

void DescribeFoundation(client::ScriptRegistry& r)
{
    r.Class<MainThreadTask>();
    r.Class<SysInfo>().Class<SystemInfoBridge>().Class<PermissionMgr>().Class<FPS>();
}

}   // namespace foundation
