#include "foundation/foundation.h"

#include "engine/files/digest.h"
#include "engine/files/text.h"
#include "foundation/containers/dictionaries.h"
#include "foundation/log/common_ftp.h"
#include "foundation/log/ec_debug.h"
#include "foundation/log/ec_log_file.h"
#include "foundation/log/log_file_adapter.h"
#include "foundation/log/log_mgr.h"
#include "foundation/main_thread_task.h"
#include "foundation/maths/curves.h"
#include "foundation/movement/ec_utility.h"
#include "foundation/platform/ec_platform_info.h"
#include "foundation/platform/performance.h"
#include "foundation/platform/streaming_asset_helper.h"
#include "foundation/platform/sys_info.h"
#include "foundation/platform/system_info_bridge.h"
#include "foundation/string_util.h"

namespace foundation {

namespace {

/// Nil for nil.
template <auto Convert>
std::optional<std::string> TextOrNone(std::optional<std::string_view> text)
{
    return text ? std::optional(Convert(*text)) : std::nullopt;
}

void DescribeLogFunctions(script::ScriptRegistry& r)
{
    using script::EntryPointSettings;
    using script::LogMask;
    r.Table("GameUtil")
        .Function("UploadLogFile", &ECLogFile::UploadLogFileAndStartLog)
        .Function("SetFTPInfo",
                  [](std::string host, std::string user, std::string password) {
                      CommonFTP::FTPHost = std::move(host);
                      CommonFTP::FTPUser = std::move(user);
                      CommonFTP::FTPPass = std::move(password);
                  })
        .Function("LogToFile", &LogFileAdapter::PushMsg)
        .Function("LogAllMsgToFile", &LogFileAdapter::LogAllMsgToFile)
        .Function("SetDebugLogMask", [](int category) { EntryPointSettings::logMask |= 1 << (category & 31); })
        .Function("CloseMaskLogMgr", [] { EntryPointSettings::logMask = 0; })
        .Function("LogInCSharp", [](int category, const std::string& text) {
            LogMgr::Log(static_cast<LogMask>(category), "Log In Zx :" + text);
        });
}

}   // namespace

void DescribeFoundation(script::ScriptRegistry& r)
{
    r.Class<MainThreadTask>().Class<ECLogFile>().Class<ECDebug>().Class<SCurve>().Class<XCurve>();
    r.Class<SysInfo>().Class<SystemInfoBridge>().Class<PermissionMgr>();
    r.Class<HWInfoCfgData>().Class<Performance>().Class<StringUtil>().Class<StreamingAssetHelper>();
    r.Class<DictionaryStringToIntWarp>().Class<ListIntWrapper>().Class<SpecDictionaryStringIntWarp>();
    r.Table("GameUtil")
        .Function("Utf8ToUnicode", TextOrNone<&ECUtility::Utf8ToUnicode>)
        .Function("UnicodeToUtf8", TextOrNone<&ECUtility::UnicodeToUtf8>)
        .Function("md5", TextOrNone<[](std::string_view bytes) { return Md5(bytes).UpperCase(); }>)
        .Function("Base64Encode", TextOrNone<&EncodeBase64>)
        .Function("Base64Decode", TextOrNone<[](std::string_view text) { return DecodeText(DecodeBase64(text)); }>);
    DescribeLogFunctions(r);
}

}   // namespace foundation
