/*
 * Fills the script table GameUtil with overlay, settings, device and general functions. Most are
 * plain lambdas or function pointers that pass a call on to the start-up object, a settings class
 * or a manager. Those that depend on the number or kind of their arguments take the raw Arguments
 * and Results instead. Little is kept here: what changes lies in the objects that are called.
 */
#include "client/client.h"
#include "client/ec_game.h"
#include "client/entry_point.h"
#include "engine/core/frame.h"
#include "engine/core/log.h"
#include "engine/device/android.h"
#include "engine/device/device.h"
#include "engine/files/app_folders.h"
#include "engine/files/digest.h"
#include "engine/files/guid.h"
#include "engine/files/preferences.h"
#include "foundation/platform/ec_platform_info.h"
#include "foundation/platform/platform_config.h"
#include "foundation/platform/sleep_timeout_manager.h"

#include <algorithm>
#include <cstdio>

// The general services of the client, as scripts call them. Those of timers are in client.cpp, those of the log and of
// texts in the folder foundation.
namespace client {

using foundation::PlatformConfig;
using foundation::SleepTimeoutManager;

namespace {

/// These two take the last argument, however many there are.
std::string LastText(Arguments& in)
{
    // Positions count from 1: with three arguments this reads the third. With none it asks for
    // position 1 rather than 0, so the missing argument is dealt with by Read.
    return in.Read<std::string>(std::max(1, in.Count()));
}
void EasyWarn(Arguments& in, Results&)
{
    Log::Warning(LastText(in));
}
void GetDiskFreeSpace(Arguments& in, Results& out)
{
    out.Push(foundation::ECPlatformInfo::getDiskFreeSpace(LastText(in)));
}

/// Whether the last two arguments are one object. Two nils are; numbers, texts and flags never are.
void Equals(Arguments& in, Results& out)
{
    // With four arguments these are 3 and 4; with one or none, positions 1 and 2 are compared.
    const int first = std::max(1, in.Count() - 1);
    // A plain value settles the answer but doesn't end the loop, so the other argument is still
    // checked and may raise. The comparison at the end is a raw one, so an __eq of the scripts has
    // no say in it.
    bool areObjects = true;
    for (int position : {first, first + 1}) {
        const ValueKind kind = in.Kind(position);
        if (kind == ValueKind::Flag || kind == ValueKind::Number || kind == ValueKind::Text)
            areObjects = false;
        else
            in.Object(position, AnyClass());   // raises for what is neither an object nor nil
    }
    // An object that scripts hold has one userdata.
    out.Flag(areObjects && lua_rawequal(StateOf(in), first, first + 1));
}

/// From the platform configuration, unless the start scene or an earlier call has set it.
const std::string& GetWebUrl()
{
    // A reference to the setting itself, so filling it in below stores the address for later
    // calls. Changes to the platform configuration after that aren't seen.
    std::string& url = EntryPointSettings::serverWebUrl;
    if (url.empty()) {
        const pugi::xml_node server = PlatformConfig::GetConfig("dir_server");
        // An address "host" with port "80" gives "host:80".
        url = RequireAttribute(server, "address") + ":" + RequireAttribute(server, "port");
    }
    return url;
}

/// From 0 on; the same for one device at one time.
int GenRandomSeed()
{
    const double seconds = static_cast<double>(Time::WallClock()) / 1000;
    // The time keeps its fraction of a second, so calls within one second can still differ; the
    // device's id sets apart devices that ask at the same moment.
    const auto bytes = Md5(ToText(seconds) + "," + Device::id).bytes;
    // Takes the first four bytes of the digest, lowest first, and clears the top bit so that the
    // number can't be negative. The bytes 01 02 03 84 give 0x04030201, which is 67305985.
    return bytes[0] | bytes[1] << 8 | bytes[2] << 16 | (bytes[3] & 0x7f) << 24;
}

void RequestStoragePermission()
{
    // Each permission is looked at by itself, so only one that isn't granted yet is requested.
    // Nothing is returned: a script doesn't learn the player's choice from this call.
    for (const char* permission :
         {"android.permission.READ_EXTERNAL_STORAGE", "android.permission.WRITE_EXTERNAL_STORAGE"}) {
        if (!Android::Ask({"Permission", "IsGranted", {permission}}, true))
            Android::Call({"Permission", "Request", {permission}});
    }
}

void DescribeOverlayFunctions(FunctionTable& table)
{
    // StartObject() is called anew for each script call and not while the table is filled, so the
    // object needn't exist yet at that point.
    table.Function("ShowFPS", [](bool show) { StartObject().ShowFPS(show); })
        .Function("ShowServerTime", [](bool show) { StartObject().ShowServerTime(show); })
        .Function("ShowStat", [](bool show) { StartObject().ShowStat(show); })
        .Function("AddStatInfo",
                  [](float x, float y, float width, float height, std::string text) {
                      StartObject().AddStatInfo({x, y, width, height}, std::move(text));
                  })
        .Function("RemoveAllStatInfo", [] { StartObject().RemoveAllStatInfo(); })
        .Function("GetFPS", [] { return EntryPoint::curFpsNum; });
}

void DescribeSettings(FunctionTable& table)
{
    // The lambdas read their values when a script calls, so a later change to the folders, the SDK
    // or the preview state shows up at once.
    table.Function("GetAssetsPath", &EntryPointParam::AssetsPath)
        .Function("GetStreamingAssetsPath", [] { return AppFolders::Instance().streaming; })
        .Function("GetWebUrl", GetWebUrl)
        .Function("GetPlatFormVersion", &PlatformConfig::GetPlatForm)
        .Function("GetSpecialRegion", &PlatformConfig::GetSpecialRegion)
        .Function("IsNoResourceUpdate", &StartUpObject::IsNoResourceUpdate)
        .Function("IsEvaluation", &EntryPoint::IsEvaluation)
        .Function("IsForceGuest", &EntryPoint::IsForceGuest)
        .Function("GetProxySDK", [] { return EntryPointSettings::proxySDK; })
        .Function("GetPreviewState", [] { return ECGame::Instance().PreviewState; })
        .Function("SetNeedUpdateWirelessNetwork",
                  [](bool isNeeded) { EntryPointCache::isNeedUpdateWirelessNetwork = isNeeded; });
}

void DescribeDeviceFunctions(FunctionTable& table)
{
    // A script must keep the id it gets here, as the next two functions need it. The manager is
    // the one the start-up sequence uses, so the scripts' controllers stand beside its own.
    table.Function("AddSleepTimeoutController", [] { return SleepTimeoutManager::Instance().addController(); })
        .Function("SetSleepTimeoutController",
                  [](int id, int priority, int setting) {
                      SleepTimeoutManager::Instance().setController(id, priority, setting);
                  })
        .Function("RemoveSleepTimeoutController", [](int id) { SleepTimeoutManager::Instance().removeController(id); })
        .Function("GetDiskFreeSpace", GetDiskFreeSpace)
        .Function("SetPlayerPrefs",
                  [](const std::string& key, float value) { Preferences::Instance().Set(key, value); })
        .Function("GetPlayerPrefs", [](const std::string& key) { return Preferences::Instance().Get(key); })
        .Function("RequestStoragePermission", RequestStoragePermission)
        .Function("VerifyAntiAddiction",
                  [](const std::string& roleId) {
                      // Not the global of the same name that OnPlayTimeLimit calls: that one
                      // belongs to the scripts, this one starts the check for a role. InitSDK has
                      // to come first, since it names the receiver of the decisions.
                      Log::Message("实名认证id roleId:" + roleId);
                      constexpr bool withStoreAccount = true;
                      Android::Call({"PlayTimeLimit", "Start", {withStoreAccount, roleId}});
                  })
        .Function("AntiAddictionLogout", [] {
            Log::Message("AntiAddictionLogout");
            // A logout asked for by scripts calls Exit, while one reported to OnPlayTimeLimit
            // leads to LeaveGame.
            Android::Call({"PlayTimeLimit", "Exit"});
        });
}

}   // namespace

// The three groups and the functions added here all go into one table, so their names must differ.
// The last five do no work and give fixed answers or none, so that shared scripts can call them
// without asking which build they run in.
void DescribeSystemFunctions(ScriptRegistry& r)
{
    FunctionTable& table = r.Table("GameUtil");
    DescribeOverlayFunctions(table);
    DescribeSettings(table);
    DescribeDeviceFunctions(table);
    table.Function("Equals", Equals)
        .Function("EasyWarn", EasyWarn)
        .Function("NewGUID", NewGUID)
        .Function("GenRandomSeed", GenRandomSeed);

    // What other builds of the client have, and scripts ask for in all of them.
    table.Function("IsRunningInEditor", [] { return false; })
        .Function("GetSteamUserInfo", [] { return std::tuple("0", ""); })
        .Function("BeginSamp", [] {})
        .Function("EndSamp", [] {})
        .Function("RepostErrorLog", [] {});
}

}   // namespace client
