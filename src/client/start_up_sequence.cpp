/*
 * Brings the client from the start-up object to running game scripts, in coroutines that hand
 * control back to the frame loop between steps. InitGameCoroutine puts the update, in a beta,
 * before InitGame, which prepares the game, the Lua state and the script settings in turn. The
 * steps share the one Lua state in wLua::L, and their order matters: the configuration must lie in
 * it before the preload module is required, and the settings are told before the lists are asked
 * for. Only the end of InitGame marks the client as started.
 */
#include "client/client.h"
#include "client/ec_game.h"
#include "client/entry_point.h"
#include "client/input_hooks.h"
#include "engine/assets/resources.h"
#include "engine/assets/template.h"
#include "engine/core/frame.h"
#include "engine/core/log.h"
#include "entities/input/shake_detector.h"
#include "foundation/platform/sleep_timeout_manager.h"
#include "net/game/ec_game_session.h"
#include "resources/loading/resource_loader.h"
#include "resources/loading/resource_manager.h"
#include "richtext/chat/ec_chat_utility.h"
#include "richtext/html/toolkit/ec_chat_entry.h"
#include "script/lua_static.h"
#include "startup/game_update_manager.h"
#include "ui/routing/gui_root.h"
#include "ui/widgets/small/switches.h"

// From the created start-up object to a running game: one step a frame. Every step that fails logs why and ends the
// sequence; the client then never counts as started.
namespace client {

using foundation::SleepTimeoutManager;

namespace {

std::string SecondsSinceStart()
{
    return ToText(static_cast<float>(Time::SinceStartup()));
}

/// What the preload module returns: it should be the step function. None on an error, which is logged.
std::optional<LuaReference> RequirePreload()
{
    lua_State* L = wLua::L->L();
    const char* chunk =
        EntryPointSettings::IsQHVEditor ? "return require [[EditorPreload]]" : "return require [[preload]]";
    std::optional<LuaReference> step;
    // Both calls answer 0 on success, and a chunk that didn't load is never run. Either way
    // exactly one value lies on the stack, the error or the result, so the single pop below fits
    // both paths.
    if (luaL_loadstring(L, chunk) || lua_pcall(L, 0, 1, 0)) {
        Log::Error(LuaState::ErrorText(L));
    } else {
        // Read before the pop, so that the reference keeps the function for the calls in later
        // frames.
        step = Read<LuaReference>(L, -1);
    }
    lua_pop(L, 1);
    return step;
}

/// Calls a script function for its list; empty when it returns no table. False when the call fails.
template <class T>
bool CallGlobalForList(const char* function, std::vector<T>& list)
{
    // PCall leaves one value, the result or the error, so one pop keeps the stack level. When the
    // call fails, the list stays as it was.
    lua_State* L = wLua::L->L();
    LuaState::PushGlobalFunction(L, function);
    bool answered = wLua::L->PCall(0, 1);
    if (answered)
        list = Read<std::vector<T>>(L, -1);
    lua_pop(L, 1);
    return answered;
}

/// By then the game has one of its own.
Job RemoveSleepController(int id)
{
    co_await Seconds(30);
    SleepTimeoutManager::Instance().removeController(id);
}

}   // namespace

Job EntryPoint::InitGameCoroutine()
{
    if (IsBeta) {
        ShowUpdateBackground();
        SleepTimeoutManager& screen = SleepTimeoutManager::Instance();
        const int sleepId = screen.addController();
        // Keeps the screen awake while the player waits for the update without touching it.
        screen.setController(sleepId, SleepTimeoutManager::Update, Screen::NeverSleeps);
        co_await NextFrame();
        // Either of the two settings is enough to skip the whole update.
        if (!NoResourceUpdate && !NoProgramUpdate)
            co_await startup::GameUpdateManager::Instance().UpdateRoutine();
        co_await NextFrame();
        co_await NextFrame();
        // Started as a job of its own and not awaited, so InitGame needn't wait the 30 seconds and
        // the screen stays awake meanwhile.
        StartJob(RemoveSleepController(sleepId));
    }
    co_await InitGame();
}

void EntryPoint::ShowUpdateBackground()
{
    constexpr const char* path = "qgui/prefab/main_bg";
    AssetRef<Template> background = Resources::Load<Template>(path);
    // A missing background raises, unlike the failures in InitGame, which log and return.
    if (!background || !background->Root())
        throw std::runtime_error(std::string("the update background is missing: ") + path);
    m_gameUpdatebackgroundDialog = &Instantiate(*background->Root(), &ui::GUIRoot::GetQGUIRootObj());
}

void EntryPoint::DestroyGameUpdateBackgroundDialog()
{
    // The member is cleared as well, so that nobody reaches the destroyed dialog through it.
    Destroy(m_gameUpdatebackgroundDialog.Get());
    m_gameUpdatebackgroundDialog = nullptr;
}

Job EntryPoint::InitGame()
{
    resources::ResourceLoader::SetCreateImmidiateThreshold(102400);
    Log::Warning("After Update: " + SecondsSinceStart());
    ui::UIEvaluation::m_EvaluationMode = IsEvaluation();
    // This is the one failure here that quits the application. The later ones only end the
    // sequence, and the frames go on.
    if (!ECGame::Instance().Init()) {
        Log::Error("Failed to initialize game");
        Frame::Quit(1);
        co_return;
    }
    co_await NextFrame();

    richtext::ECChatEntry::Init();
    entities::ShakeDetector::Init();
    LuaStatic::BaseDir = LuaPath;
    if (!wLua::L->Preload())
        co_return;
    co_await NextFrame();

    // Must come before RequirePreload, whose scripts may already ask for the configuration.
    SetupEntryPointConfig();
    GameLuaInterface::Register(wLua::L->L());
    richtext::LuaChatItemUtility::Register(wLua::L->L());
    std::optional<LuaReference> preloadStep = RequirePreload();
    if (!preloadStep)
        co_return;
    // Calls the step function once a frame until it answers true. By Lua's rules nil and false
    // mean another round, so a step that returns nothing is called again, while any other value,
    // even 0, ends the loop.
    for (bool done = false; !done;) {
        lua_State* L = wLua::L->L();
        preloadStep->PushValue(L);
        if (!wLua::L->PCall(0, 1)) {
            Log::Error(LuaState::ErrorText(L));
            lua_pop(L, 1);
            co_return;
        }
        done = lua_toboolean(L, -1);
        lua_pop(L, 1);
        co_await NextFrame();
    }

    Log::Warning("After preload: " + SecondsSinceStart());
    local_ip_addr = GetIP(ADDRESSFAM::IPv4);
    TellSettings();
    if (!ReadLists())
        co_return;
    co_await NextFrame();

    CallGlobal(IsQHVEditor ? "StartQHVEditor" : "StartGame");
    if (IsAutoTest)
        GameAutomator::Instance();
    // Set only here, so each early return above leaves the client as not started.
    m_bInited = true;
    m_startFrame = Frame::Number();
    Log::Warning("After init game over: " + SecondsSinceStart());
}

// Puts the configuration into package.loaded, where require looks first. A script's require of
// "EntryPointConfig" thus gets this table and no file is searched for.
void EntryPoint::SetupEntryPointConfig()
{
    lua_State* L = wLua::L->L();
    int top = lua_gettop(L);
    lua_getglobal(L, "package");
    lua_getfield(L, -1, "loaded");
    LuaResults config(L);
    config.Open(5);
    config.Number(static_cast<int>(LuaCheckingLevel));
    config.Put("LuaCheckingLevel");
    config.Flag(SepFile);
    config.Put("SepFile");
    config.Text(AssetsPath);
    config.Put("AssetsPath");
    config.Text(BackupAssetsPath);
    config.Put("BackupAssetsPath");
    config.Text(LuaPath);
    config.Put("LuaPath");
    // The stack holds package, loaded and the new table on top, so -2 is loaded. The call takes
    // the table off, and lua_settop then drops the other two.
    lua_setfield(L, -2, "EntryPointConfig");
    lua_settop(L, top);
}

// Needs local_ip_addr filled in before, as InitGame does just ahead of the call.
void EntryPoint::TellSettings() const
{
    CallGlobal("SetUserName", UserName, Password, ServerIP, ServerPort, ServerID);
    CallGlobal("SetCreateConsole", CreateConsole);
    CallGlobal("SetOffline", IsOffline);
    CallGlobal("SetAutoUITest", IsAutoTest);
    CallGlobal("SetBeta", IsBeta);
    CallGlobal("SetLuaHotUpdate", EnableLuaHotUpdate);
    CallGlobal("SetLocalIpAddr", local_ip_addr);
    CallGlobal("SetIsSteamBetaVersion", IsSteamBetaVersion);
}

// False only when a script call fails; an empty list is fine. The filter is added to what the
// session already holds, and it stays there even if the second call fails.
bool EntryPoint::ReadLists()
{
    std::vector<int> filter;
    std::vector<std::string> kept;
    if (!CallGlobalForList("GetGameDataSendFilter", filter))
        return false;
    net::ECGameSession::GameDataSendFilterList.insert(filter.begin(), filter.end());
    if (!CallGlobalForList("GetDontReleaseResPath", kept))
        return false;
    for (const std::string& path : kept)
        resources::ResourceManager::AddDonotReleaseOrResolveDepResPath(path);
    return true;
}

}   // namespace client
