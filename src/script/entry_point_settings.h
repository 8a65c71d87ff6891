#pragma once

#include <string>

namespace script {

enum class ECLogLevel { None = 0, Exception = 1, Error = 2, Warning = 3, Log = 4, All = 5 };
/// Bit numbers of `logMask`.
enum class LogMask { Battle = 0, Mobile = 1, Other = 2 };
enum class LuaCheckLevelEnum { None = 0, Limited = 1, Strict = 2 };
enum class ProxySDKName { None = 0, ZevanoSDK = 1, Max = 2 };

/// The settings of the start-up object: its fields in the start scene, and `--set Name=value` of the program.
///
/// They belong to the process, not to the object: what runs after a release-all has destroyed it still reads them.
struct EntryPointSettings
{
    inline static std::string patchWebUrl;    // base address of the version files
    inline static std::string serverWebUrl;   // directory server as "host:port"; empty: from the platform configuration
    inline static bool NoProgramUpdate = false;
    inline static bool NoResourceUpdate = false;
    inline static bool NoAudioUpdate = true;
    inline static std::string UserName;   // these five are defaults of the login screen
    inline static std::string Password;
    inline static std::string ServerIP;
    inline static int ServerPort = 0;
    inline static int ServerID = 3;
    inline static bool SepFile = false;           // resources are loose files; a missing package is no error
    inline static std::string AssetsPath;         // writable asset root
    inline static std::string LuaPath;            // root of the Lua sources
    inline static std::string BackupAssetsPath;   // the packages shipped with the application; set at the start
    inline static bool ForceGuest = false;
    inline static bool ForceEvaluation = false;
    inline static bool WriteLogFile = false;
    inline static ECLogLevel WriteLogLevel = ECLogLevel::None;
    inline static bool CreateConsole = false;
    inline static bool EnableLuaPrint = true;   // off: "print" and "warn" write nothing
    inline static bool EnableLuaConsole = false;
    inline static int logMask = 0;   // a bit for each LogMask that passes
    inline static bool IsQHVEditor = false;
    inline static bool IsGamaSpace = false;
    inline static bool LogLuaSrcInfo = false;   // "print" and "warn" tell where they were called
    inline static LuaCheckLevelEnum LuaCheckingLevel = LuaCheckLevelEnum::Strict;
    inline static bool DebugFlag = false;
    inline static ProxySDKName proxySDK = ProxySDKName::Max;
    inline static bool IsAutoTest = false;
    inline static bool IsBeta = false;   // runs the update sequence before the game
    inline static bool IsOffline = false;
    inline static bool EnableLuaSample = true;
    inline static bool EnableLuaHotUpdate = false;
    inline static std::string platform_config_path_by_web;
    inline static bool IsSteamBetaVersion = false;
    inline static std::string externalAddressPage;   // of the web: shows its caller's address in square brackets
    inline static std::string storeClientId = "tnrkzomhdvcejblx7q";   // of this game, for the store's login
};

}  // namespace script
