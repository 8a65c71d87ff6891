#pragma once

#include "client/debug_overlays.h"
#include "engine/core/scene/component.h"
#include "foundation/start_up_object.h"
#include "foundation/time/ec_timer_list.h"
#include "foundation/time/frame_rate.h"
#include "script/entry_point_settings.h"
#include "script/lua_callback.h"

namespace client {

using namespace script;
using foundation::EntryPointCache;
using foundation::EntryPointParam;
using foundation::StartUpObject;

enum class ADDRESSFAM
{
    IPv4 = 0,
    IPv6 = 1
};

/// The one persistent start-up object: makes the script state, runs the start-up sequence, then drives every frame.
/// A second one logs an error and does nothing.
///
/// Its scene object and these settings come out of the start scene. The order of what it calls in a frame is the order of
/// its functions `Update` and `Late`; the start-up sequence is in start_up_sequence.cpp, recovery and downloads are in
/// local_data.cpp, the store's login is in store_sdk.cpp. Lower folders reach it as foundation::StartUpObject.
class EntryPoint final : public Component, public EntryPointSettings, public DebugOverlays
{
public:
    static void Describe(ClassRecord<EntryPoint>& c);

    EntryPoint();

    /// Sets a start-up setting ("SepFile=true") whatever the start scene says of it. Raises when there is none such.
    static void Override(const std::string& setting);

    /// Null before the start scene is loaded and after a release-all.
    static EntryPoint* Instance() { return static_cast<EntryPoint*>(StartUpObject::component.Get()); }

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

    /// Sets up the store's login and its limit of play time for minors, which are on the Android side.
    void InitSDK();

    /// Ends the picture that hides the scene while the client updates itself; scripts call it when they have something
    /// to show.
    void DestroyGameUpdateBackgroundDialog();

    /// Ends the update, empties the asset folder, but for files that end in ".sv", and quits once the player has seen
    /// that. Throws when the folder isn't the client's own, or when something in it can't be deleted.
    void RecoveryClient();

    /// Fetches a platform configuration into a file, which counts from then on in place of the shipped one.
    void StartDownloadPlatformConfig(const std::string& webUrl, const std::string& filePath);

    static bool IsEvaluation();
    static bool IsEvaluationUpdate();
    static bool IsForceGuest() { return ForceGuest; }

    /// The device's address in the local network; "" when it has none of this family.
    static std::string GetIP(ADDRESSFAM family);

    /// Frames a second, measured over at least a second.
    inline static float curFpsNum = 0;
    inline static int oriScreenWidth = 0;   // of the display, in pixels
    inline static int oriScreenHeight = 0;

    /// Called once the script state and its tables are made, before any script runs.
    static EventList<lua_State*>& ScriptsMade();

private:
    using Settings = std::vector<std::pair<const Field*, Value>>;

    void Created() override;
    void Start() override;
    void Update(float dt) override;
    void Late(float dt) override;
    void Paused(bool paused) override;

    void MakeScripts();
    static void ApplyOverrides(EntryPoint& self);
    static void SetupPath();
    static void SetupEntryPointConfig();
    void ReleaseAll();
    void ProvideEventToLua();
    void TickGame();

    /// What the limit of play time tells: a number, a blank, and a text.
    void OnPlayTimeLimit(const std::string& message);

    Job InitGameCoroutine();
    void ShowUpdateBackground();
    Job InitGame();
    void TellSettings() const;
    static bool ReadLists();

    inline static bool m_bReleaseAllFlag = false;
    inline static Settings s_overrides;

    Settings m_runningSettings;   // of a second object: as they were before its fields were loaded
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

}   // namespace client
