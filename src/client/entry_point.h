#pragma once

#include "client/debug_overlays.h"
#include "client/lua/entry_point_settings.h"
#include "client/lua/lua_callback.h"
#include "engine/core/component.h"
#include "foundation/ec_timer_list.h"
#include "foundation/fps.h"

namespace client {

enum class ADDRESSFAM
{
    IPv4 = 0,
    IPv6 = 1
};

/// The one persistent start-up object: makes the script state, runs the start-up sequence, then drives every frame.
///
/// Its scene object and these settings come out of the start scene. The order of what it calls in a frame is the order of
/// its functions `Update` and `Late`; the start-up sequence is in start_up_sequence.cpp, recovery and downloads are in
/// local_data.cpp, the store's login is in store_sdk.cpp.
class EntryPoint final : public Component, public EntryPointSettings, public DebugOverlays
{
public:
    static void Describe(ClassRecord<EntryPoint>& c);

    /// Sets a start-up setting ("SepFile=true") whatever the start scene says of it. Raises when there is none such.
    static void Override(const std::string& setting);

    /// Null before the start scene is loaded and after a release-all.
    static EntryPoint* Instance() { return m_instance.Get(); }

    /// Whether the start-up sequence has reached the scripts' "StartGame".
    bool IsStarted() const { return m_bInited; }
    /// Whether it is over, well or not.
    bool HasSequenceEnded() const { return !m_sequence.IsRunning(); }

    /// A timer of the global list, or of the late one, which ticks after the scripts' late step. Removing and resetting
    /// find it in either.
    int AddTimer(float ttl, bool bOnce, LuaReference cb, LuaReference cbparam, bool bLateUpdate);
    void RemoveTimer(int id);
    void ResetTimer(int id);

    /// Off: the update step of timers, input and scripts rests; the late step goes on.
    void EnableTick(bool enabled) { isTickEnable = enabled; }

    /// The next frame destroys this object and unloads every resource. There is no way back in this process.
    static void SetReleaseAllFlag() { m_bReleaseAllFlag = true; }
    static void ExitGame(int exitCode = 0);

    /// Sets up the store's login and its limit of play time for minors, which are on the Android side.
    void InitSDK();

    /// Ends the picture that hides the scene while the client updates itself; scripts call it when they have something
    /// to show.
    void DestroyGameUpdateBackgroundDialog();

    /// Empties the asset folder, but for files that end in ".sv", and quits once the player has seen that. Throws when
    /// the folder isn't the client's own, or when something in it can't be deleted.
    void RecoveryClient();

    /// Fetches "version.txt" and "version.xml" below the address for the directory client. The second ends its request.
    void GetVersonFile(const std::string& url);
    /// Fetches a platform configuration into a file, which counts from then on in place of the shipped one.
    void StartDownloadPlatformConfig(const std::string& webUrl, const std::string& filePath);

    static bool IsNoResourceUpdate() { return NoResourceUpdate || SepFile; }
    static bool IsEvaluation() { return ForceEvaluation; }
    static bool IsForceGuest() { return ForceGuest; }

    /// The packages shipped with the application.
    static std::string GetResBaseRelativePath() { return "res_base"; }
    static std::string GetResBaseFullPath() { return "assets://" + GetResBaseRelativePath(); }

    /// The device's address in the local network; "" when it has none of this family.
    static std::string GetIP(ADDRESSFAM family);

    /// Engine time and frame time at the last frame that ticked, in seconds.
    inline static float CurTime = 0;
    inline static float DeltaTime = 0;
    /// Frames a second, measured over at least a second.
    inline static float curFpsNum = 0;
    inline static bool isNeedUpdateWirelessNetwork = true;
    inline static int oriScreenWidth = 0;   // of the display, in pixels
    inline static int oriScreenHeight = 0;

    /// Called once the script state and its tables are made, before any script runs.
    static EventList<lua_State*>& ScriptsMade();

private:
    void Created() override;
    void Start() override;
    void Update(float dt) override;
    void Late(float dt) override;
    void Paused(bool paused) override;

    void MakeScripts();
    static void ApplyOverrides(EntryPoint& self);
    static void SetupPath();
    static void ClaimAssetsFolder();
    static void SetupEntryPointConfig();
    void ReleaseAll();
    void ProvideEventToLua();
    void TickGame();

    /// What the limit of play time tells: a number, a blank, and a text.
    void OnPlayTimeLimit(const std::string& message);

    Job InitGameCoroutine();
    void ShowUpdateBackground();
    Job InitGame();
    static void TellSettings();
    static bool ReadLists();

    inline static Handle<EntryPoint> m_instance;
    inline static bool m_bReleaseAllFlag = false;
    inline static std::vector<std::pair<const Field*, Value>> s_overrides;

    JobHandle m_sequence;
    bool m_bInited = false;
    std::int64_t m_startFrame = 0;   // in which "StartGame" was called: no late step yet
    foundation::ECTimerList m_TimerList;
    foundation::ECTimerList m_LateTimerList;
    bool isTickEnable = true;
    int m_lastScreenWidth = -1;
    int m_lastScreenHeight = -1;
    foundation::FrameRate m_frameRate;
    std::string local_ip_addr;
    Handle<GameObject> m_gameUpdatebackgroundDialog;
};

/// The asset roots, as the other folders read them.
struct EntryPointParam
{
    static const std::string& AssetsPath() { return EntryPointSettings::AssetsPath; }
    static const std::string& BackupAssetsPath() { return EntryPointSettings::BackupAssetsPath; }
};

/// When the client last ran and last came back from a pause, by the clock of ECUtility::GetTime.
struct EntryPointCache
{
    inline static double LastUpdateTime = 0;
    inline static double LastResumeTime = 0;
    /// Whether the internet is reached over the carrier's network.
    inline static bool IsWirelessNetwork = false;

    /// Once a frame.
    static void Update();
    /// Came back less than 4 seconds ago, or is coming back right now.
    static bool IsJustResumed();
};

}   // namespace client
