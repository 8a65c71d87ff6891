#include "foundation/foundation.h"

#include "foundation/curves.h"
#include "foundation/ec_platform_info.h"
#include "foundation/ec_utility.h"
#include "foundation/fps.h"
#include "foundation/main_thread_task.h"
#include "foundation/sys_info.h"
#include "foundation/system_info_bridge.h"

namespace foundation {

namespace {

/// Nil for nil.
template <auto Convert>
std::optional<std::string> TextOrNone(std::optional<std::string_view> text)
{
    return text ? std::optional(Convert(*text)) : std::nullopt;
}

}   // namespace

void DescribeFoundation(client::ScriptRegistry& r)
{
    r.Class<MainThreadTask>().Class<SCurve>().Class<XCurve>();
    r.Table("GameUtil")
        .Function("Utf8ToUnicode", TextOrNone<&ECUtility::Utf8ToUnicode>)
        .Function("UnicodeToUtf8", TextOrNone<&ECUtility::UnicodeToUtf8>);

    r.Class<SysInfo>().Class<SystemInfoBridge>().Class<PermissionMgr>().Class<FPS>();
}

}   // namespace foundation
