/*
 * Runs the client from its start-up object: Created makes the script state, the paths and the
 * services, then starts the coroutine that initialises the game. Update and Late drive timers,
 * game and scripts in each frame, but hold back until m_bInited is set. The script state wLua::L
 * doubles as the sign that a start-up object has already been created; the constructor,
 * ApplyOverrides and Created all test it. A release-all is only a flag at first, and a later
 * Update acts on it.
 */
#include "client/entry_point.h"

#include "client/client.h"
#include "client/ec_game.h"
#include "devtools/bug_submit.h"
#include "devtools/console/lua_console.h"
#include "engine/assets/asset_library.h"
#include "engine/canvas/canvas_update.h"
#include "engine/core/frame.h"
#include "engine/core/log.h"
#include "engine/core/scene/scene.h"
#include "engine/device/network.h"
#include "engine/device/screen.h"
#include "engine/files/app_folders.h"
#include "engine/files/text_pieces.h"
#include "entities/collision/detour_proximity_grid_mgr.h"
#include "entities/physics/ozmic_physic_mgr.h"
#include "foundation/log/common_ftp.h"
#include "foundation/log/ec_debug.h"
#include "foundation/log/ec_log_file.h"
#include "foundation/main_thread_task.h"
#include "foundation/movement/ec_utility.h"
#include "foundation/platform/streaming_asset_helper.h"
#include "net/dir_client.h"
#include "resources/afile_wrapper.h"
#include "resources/loading/resource_manager.h"
#include "script/lua_static.h"
#include "script/native_runtime.h"
#include "script/script_registry.h"
#include "startup/assets_folder.h"
#include "startup/program_update.h"
#include "startup/sdk/advert_sdk.h"

namespace client {

using foundation::CommonFTP;
using foundation::ECUtility;

namespace {

/// Runs a part of the frame; what goes wrong there is logged with the scripts' stack, and the frame goes on.
template <class F>
void Guarded(F part)
{
    // Each part has its own guard, so an error while reporting a new screen size doesn't cost the
    // frame its TickGame.
    try {
        part();
    } catch (const std::exception& exception) {
        Log::Error(LuaStatic::GetTraceBack(wLua::L->L(), exception.what()));
    }
}

}   // namespace

void EntryPoint::Describe(ClassRecord<EntryPoint>& c)
{
    // First in the update step, so that entities see this frame's time; in the late step after the entities, whose
    // positions the camera follows, and before all others.
    c.Order(Step::Update, -100).Order(Step::Late, -50);

    c.StaticField("patchWebUrl", &patchWebUrl).StaticField("serverWebUrl", &serverWebUrl);
    c.StaticField("NoProgramUpdate", &NoProgramUpdate).StaticField("NoResourceUpdate", &NoResourceUpdate);
    c.StaticField("NoAudioUpdate", &NoAudioUpdate);
    c.StaticField("UserName", &UserName).StaticField("Password", &Password);
    c.StaticField("ServerIP", &ServerIP).StaticField("ServerPort", &ServerPort).StaticField("ServerID", &ServerID);
    c.StaticField("SepFile", &SepFile).StaticField("AssetsPath", &AssetsPath).StaticField("LuaPath", &LuaPath);
    c.StaticField("BackupAssetsPath", &BackupAssetsPath);
    c.StaticField("ForceGuest", &ForceGuest).StaticField("ForceEvaluation", &ForceEvaluation);
    c.StaticField("WriteLogFile", &WriteLogFile).StaticField("WriteLogLevel", &WriteLogLevel);
    c.StaticField("FTPHost", &CommonFTP::FTPHost).StaticField("FTPUser", &CommonFTP::FTPUser);
    c.StaticField("FTPPass", &CommonFTP::FTPPass).Hidden();
    c.StaticField("CreateConsole", &CreateConsole).StaticField("EnableLuaPrint", &EnableLuaPrint);
    c.StaticField("EnableLuaConsole", &EnableLuaConsole).StaticField("logMask", &logMask);
    c.StaticField("LuaConsolePort", &devtools::LuaConsole::LuaConsolePort);
    c.StaticField("LuaConsoleSecret", &devtools::LuaConsole::LuaConsoleSecret).Hidden();
    c.StaticField("bugReportOrigin", &devtools::ZORBBugSubmit::bugReportOrigin).Hidden();
    c.StaticField("IsQHVEditor", &IsQHVEditor).StaticField("IsGamaSpace", &IsGamaSpace);
    c.StaticField("LogLuaSrcInfo", &LogLuaSrcInfo).StaticField("LuaCheckingLevel", &LuaCheckingLevel);
    c.StaticField("DebugFlag", &DebugFlag).StaticField("proxySDK", &proxySDK).StaticField("IsAutoTest", &IsAutoTest);
    c.StaticField("IsBeta", &IsBeta).StaticField("IsOffline", &IsOffline);
    c.StaticField("EnableLuaSample", &EnableLuaSample).StaticField("EnableLuaHotUpdate", &EnableLuaHotUpdate);
    c.StaticField("platform_config_path_by_web", &platform_config_path_by_web);
    c.StaticField("IsSteamBetaVersion", &IsSteamBetaVersion);
    c.StaticField("externalAddressPage", &externalAddressPage).StaticField("storeClientId", &storeClientId);
    c.StaticField("advertAppKey", &startup::OMSDK::advertAppKey).Hidden();
    // Comes after the object's stored fields are loaded, so that overrides win over them.
    c.AfterLoad(ApplyOverrides);

    c.Method("RecoveryClient", &EntryPoint::RecoveryClient);
    // The object is dropped: the function is static, but scripts call it on the start-up object.
    c.Method("GetVersonFile", [](EntryPoint&, const std::string& url) { net::DirClient::GetVersonFile(url); });
    c.Method("StartDownloadPlatformConfig", &EntryPoint::StartDownloadPlatformConfig);
    c.Method("OnPlayTimeLimit", &EntryPoint::OnPlayTimeLimit);
}

// Checks one Name=value and queues it; the field itself changes only in ApplyOverrides. That reads
// the queue only while there is no script state, so overrides have to be given before the first
// object is loaded.
void EntryPoint::Override(const std::string& setting)
{
    const std::size_t equals = setting.find('=');
    // Only the first equals sign separates: "LuaPath=a=b" sets LuaPath to "a=b".
    const std::string text = equals == std::string::npos ? "" : setting.substr(equals + 1);
    const ClassInfo& type = ClassOf<EntryPoint>();
    auto [owner, field] = type.FindField(setting.substr(0, equals));
    // The owner must be EntryPoint itself, so fields inherited from a base class can't be set this
    // way.
    if (equals == std::string::npos || owner != &type)
        throw std::invalid_argument("a start-up setting as Name=value expected, found \"" + setting + '"');

    // Starts out as text, which is right for string fields; flags and numbers are converted below
    // or refused. "IsBeta=1" raises, because a flag takes only the two words.
    Value value(text);
    if (field->kind == ValueKind::Flag) {
        if (text != "true" && text != "false")
            throw std::invalid_argument(field->name + " is true or false, not \"" + text + '"');
        value = text == "true";
    } else if (field->kind == ValueKind::Number) {
        const std::optional<int> number = ParseDigits<int>(text);
        if (!number)
            throw std::invalid_argument(field->name + " is a whole number, not \"" + text + '"');
        value = *number;
    }
    // Appended without looking for an earlier entry: they are applied in order, so the last one
    // for a field wins.
    s_overrides.emplace_back(field, std::move(value));
}

EntryPoint::EntryPoint()
{
    // The settings belong to the process: the fields of a later object must not replace them.
    if (!wLua::L)
        return;
    // Takes a copy of the running values before this object's own data is loaded over them;
    // ApplyOverrides writes the copy back.
    const ClassInfo& type = ClassOf<EntryPoint>();
    for (const Field& field : type.Fields())
        m_runningSettings.emplace_back(&field, GetField(type, field, this));
}

void EntryPoint::ApplyOverrides(EntryPoint& self)
{
    // The first object gets the queued overrides, a later one the values that were in force when
    // it was constructed.
    for (const auto& [field, value] : wLua::L ? self.m_runningSettings : s_overrides)
        SetField(ClassOf<EntryPoint>(), *field, &self, value);
}

EventList<lua_State*>& EntryPoint::ScriptsMade()
{
    // Made at the first call, so listeners can be added during static initialisation, whatever the
    // order of the source files. They should be there before Created, which raises the event
    // through MakeScripts.
    static EventList<lua_State*> made;
    return made;
}

void EntryPoint::Created()
{
    // A second object returns before it becomes the start-up component, so the Instance() tests in
    // Start and Update turn it away as well.
    if (wLua::L) {
        Log::Error("a second start-up object does nothing: " + ToText(&Object()));
        return;
    }
    if (DebugFlag)
        resources::ResourceManager::EnablePauseFlag = true;
    // Entered before MakeScripts, whose listeners may already want the start-up object.
    StartUpObject::component = this;
    MakeScripts();
    Object().KeepOverSceneLoads();
    SetupPath();
    foundation::ECLogFile::Touch();
    foundation::ECDebug::init();
    ANativeRuntime::Init();
    foundation::MainThreadTask::Init();
    EntryPointCache::LastUpdateTime = ECUtility::GetTime();
    EntryPointCache::LastResumeTime = EntryPointCache::LastUpdateTime - 10;   // not "just resumed" at the start
    // Captures nothing and looks the object up when a request comes, because the listener can
    // outlive it; with no object, the request is dropped.
    startup::RecoveryClient::Requested().Add([] {
        if (EntryPoint* self = Instance())
            self->RecoveryClient();
    });
    // Started last, so that the coroutine finds scripts, paths and services in place.
    m_sequence = StartJob(InitGameCoroutine());
}

void EntryPoint::MakeScripts()
{
    // Stored globally first, since the registrations below work through it. The listeners come
    // last and receive a state that already has the host table.
    wLua::L = new LuaState;
    lua_State* L = wLua::L->L();
    wLua::L->RegisterCSFuncs();
    LuaStatic::MakeObjectReferenceTable(L);
    GameLuaInterface::Register(L);
    ScriptsMade()(L);
}

void EntryPoint::SetupPath()
{
    const AppFolders& folders = AppFolders::Instance();
    // Only these two beginnings count as relative; a bare "res" is kept as it is. With the data
    // folder "/app", "./res" becomes "/app/./res".
    auto isRelative = [](const std::string& path) { return path.starts_with("./") || path.starts_with("../"); };

    if (AssetsPath.empty())
        AssetsPath = folders.persistent;
    else if (isRelative(AssetsPath))
        AssetsPath = folders.data + "/" + AssetsPath;
    Log::Message("AssetsPath: " + AssetsPath);
    // Has to follow the lines above, which settle where the folder is.
    startup::ClaimAssetsFolder();

    foundation::StreamingAssetHelper::SetDebugBaseDir(AssetsPath);
    resources::AFileWrapper::PckDebugDir = AssetsPath + "/pck";
    resources::AFileWrapper::PreviewDir = AssetsPath + "/preview";

    // Replaces whatever the setting held until now.
    BackupAssetsPath = StartUpObject::GetResBaseFullPath();
    Log::Message("BackupAssetsPath: " + BackupAssetsPath);

    // Builds on the final AssetsPath, so this can't move above its resolution.
    if (LuaPath.empty())
        LuaPath = AssetsPath;
    else if (isRelative(LuaPath))
        LuaPath = AssetsPath + "/" + LuaPath;
    Log::Message("LuaPath:" + LuaPath);
}

void EntryPoint::Start()
{
    if (Instance() != this)
        return;
    oriScreenWidth = Screen::DisplayWidth();
    oriScreenHeight = Screen::DisplayHeight();
    foundation::ECTimerList::RegisterTimerList(m_TimerList, Object());
    foundation::ECTimerList::RegisterTimerList(m_LateTimerList, Object());
}

int EntryPoint::AddTimer(float ttl, bool bOnce, LuaReference cb, LuaReference cbparam, bool bLateUpdate)
{
    // The flag picks the list once, when the timer is added: the late list ticks in Late, the
    // other in TickGame.
    return (bLateUpdate ? m_LateTimerList : m_TimerList).AddTimer(ttl, bOnce, std::move(cb), std::move(cbparam));
}

void EntryPoint::RemoveTimer(int id)
{
    // The id doesn't say which list its timer is in, so both are asked; ResetTimer does the same.
    m_TimerList.RemoveTimer(id);
    m_LateTimerList.RemoveTimer(id);
}

void EntryPoint::ResetTimer(int id)
{
    m_TimerList.ResetTimer(id);
    m_LateTimerList.ResetTimer(id);
}

bool EntryPoint::IsEvaluation()
{
    return ForceEvaluation || startup::ProgramUpdate::IsEvaluation();
}

bool EntryPoint::IsEvaluationUpdate()
{
    return startup::ProgramUpdate::IsEvaluationUpdate();
}

std::string EntryPoint::GetIP(ADDRESSFAM family)
{
    std::string address;
    for (const NetworkInterface& interface : NetworkInterfaces()) {
        for (const NetworkAddress& each : interface.addresses) {
            // Compares two truths, so any family other than IPv6 selects the addresses that aren't
            // IPv6. The loops don't stop at a match: the last one found is returned, or "" if
            // there is none.
            if (each.isIPv6 == (family == ADDRESSFAM::IPv6))
                address = each.address;
        }
    }
    return address;
}

void EntryPoint::Update(float)
{
    if (Instance() != this)
        return;
    if (m_frameRate.Update())
        curFpsNum = m_frameRate.Value();
    // Runs during initialisation too, ahead of the test for m_bInited.
    EntryPointCache::Update();
    if (!m_bInited)
        return;
    // Returns at once, as ReleaseAll destroys this very object; neither scripts nor timers run in
    // such an update.
    if (m_bReleaseAllFlag)
        return ReleaseAll();
    Guarded([this] { ProvideEventToLua(); });
    // Switching the tick off stops only TickGame: size changes are still reported, and Late
    // doesn't look at this flag.
    if (isTickEnable)
        Guarded([this] { TickGame(); });
}

void EntryPoint::ReleaseAll()
{
    Destroy(&Object());
    resources::ResourceManager::UnloadAllResources();
    AssetLibrary::Sweep();
}

void EntryPoint::ProvideEventToLua()
{
    int width = Screen::Width();
    int height = Screen::Height();
    // The new size is stored before the comparison, so each change is reported once, even if the
    // script call fails.
    int oldWidth = std::exchange(m_lastScreenWidth, width);
    int oldHeight = std::exchange(m_lastScreenHeight, height);
    // A negative old size means that none has been measured yet, so there is no change to report.
    if ((width == oldWidth && height == oldHeight) || oldWidth < 0 || oldHeight < 0)
        return;

    // The canvases take the new size before scripts lay them out for it. The toolkit has to wait for the scripts: some of
    // its anchors are applied only once.
    CanvasUpdate::Run();

    lua_State* L = wLua::L->L();
    int top = lua_gettop(L);
    LuaState::PushGlobal(L, "OnScreenSizeChange");
    if (lua_isfunction(L, -1)) {
        // Pushed in the order of the script function's parameters: going from 1280x720 to
        // 1920x1080 calls OnScreenSizeChange(1280, 720, 1920, 1080).
        for (int size : {oldWidth, oldHeight, width, height})
            lua_pushinteger(L, size);
        if (!wLua::L->PCall(4, 0))
            Log::Error("failed to call OnScreenSizeChange: " + LuaState::ErrorText(L));
    }
    // Brings the stack back to its old height in every case: no such function, a finished call or
    // an error text left behind.
    lua_settop(L, top);
}

void EntryPoint::TickGame()
{
    StartUpObject::CurTime = Time::Now();
    // Kept in the start-up object because Late works with the same step. Timers go first, then the
    // game and the proximity grid, so scripts see their results in TickGame.
    const float dt = StartUpObject::DeltaTime = Time::Delta();
    m_TimerList.Tick();
    ECGame::Instance().Tick(dt);
    entities::DetourProximityGridMgr::Instance().Update(dt);
    CallGlobal("TickGame", dt);
}

void EntryPoint::Late(float)
{
    // Also skips the frame whose number is in m_startFrame, even though the game is initialised by
    // then.
    if (!m_bInited || m_startFrame == Frame::Number())
        return;
    // The three steps share one guard, so an exception that leaves one of them skips those after
    // it. The late timers run after the camera and the scripts' own late tick.
    RunLogged([this] {
        ECGame::Instance().LateTick(StartUpObject::DeltaTime);
        CallGlobal("LateTickGame", StartUpObject::DeltaTime);
        m_LateTimerList.Tick();
    });
    // There may be no physics manager, in which case nothing is ticked.
    if (auto* physics = entities::OzmicPhysicMgr::Instance())
        physics->DoTick(StartUpObject::DeltaTime);
}

void EntryPoint::Paused(bool paused)
{
    // Until the game is initialised, scripts aren't told of a pause, and it isn't reported to them
    // afterwards.
    if (m_bInited)
        CallGlobal("OnApplicationPause", paused);
}

}   // namespace client
