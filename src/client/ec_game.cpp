/*
 * Opens the resource packages in layers and hands the frame's ticks on to input, clock, camera rig
 * and camera shakes. Init prepares the packages and the resource cache, Tick and LateTick serve
 * the two steps of a frame, and Release gives up the camera and closes the packages. The folders
 * come from static settings that have to be final before Init.
 */
#include "client/ec_game.h"

#include "client/entry_point.h"
#include "engine/core/frame.h"
#include "engine/core/log.h"
#include "native/game_packages.h"
#include "resources/afile_wrapper.h"
#include "resources/loading/res_cache_man.h"
#include "startup/program_update.h"
#include "world/camera/main_camera.h"
#include "world/camera/shake/camera_shake_mgr.h"

namespace client {

using entities::Input2;
using resources::AFileWrapper;

namespace {

constexpr int packageAlgorithm = 161;

// The values 0 to 4 are the layer numbers handed to the package functions.
enum Layer
{
    DebugLayer,
    PreviewLayer,
    AssetsLayer,
    ShippedLayer,
    WritableLayer
};

}   // namespace

ECGame& ECGame::Instance()
{
    // Never deleted, so no destructor runs at the end of the program, when other statics may be
    // gone already.
    static ECGame& game = *new ECGame;
    return game;
}

ECGame::ECGame() : MainCamera(std::make_shared<world::MainCamera>(world::MainCamera::Follow))
{
    // Only a raw pointer is passed, while MainCamera owns the rig; Release therefore clears the
    // current camera before it drops the rig.
    world::MainCamera::SetCurrent(MainCamera.get());
}

bool ECGame::Init()
{
    // Input that fails to start is only logged; failing packages are what makes Init return false.
    if (!Input2::Init(IsWin8))
        Log::Warning("Failed to initialize Input2");
    if (!InitAFilePacks()) {
        Log::Error("Failed to initialize file packages");
        return false;
    }
    if (!InputCtrl.Init())
        Log::Warning("Failed to initialize input control");
    resources::ResCacheMan::Instance().Init();
    return true;
}

bool ECGame::InitAFilePacks()
{
    AFileWrapper::exp_af_SetAlgorithmID(packageAlgorithm);
    // The folders are references to strings that EntryPoint::SetupPath fills, so it must have run.
    // The assets folder appears twice: read-only for packages, and writable with loose files.
    struct
    {
        Layer layer;
        const std::string& folder;
        bool allowsLooseFiles;
        bool isReadOnly;
    } const layers[] = {{DebugLayer, AFileWrapper::PckDebugDir, true, true},
                        {PreviewLayer, AFileWrapper::PreviewDir, false, true},
                        {AssetsLayer, EntryPointSettings::AssetsPath, EntryPointSettings::SepFile, true},
                        {ShippedLayer, EntryPointSettings::BackupAssetsPath, true, true},
                        {WritableLayer, EntryPointSettings::AssetsPath, true, false}};
    for (const auto& each : layers) {
        AFileWrapper::af_InitPackageLayer(each.layer, each.folder, each.allowsLooseFiles);
        AFileWrapper::exp_af_SetReadOnly(each.layer, each.isReadOnly);
        AFileWrapper::exp_af_SetKeepFullPath(each.layer, false);
    }

    const bool preview = startup::ProgramUpdate::GetPreviewSwitch();
    for (const std::string folder : native::GamePackages) {
        std::string file = "package/" + folder + ".png";
        // With the preview switch on, each package must also exist in the preview folder; one
        // missing there ends the whole opening.
        if (preview && !AFileWrapper::af_OpenFilePackage(PreviewLayer, file, folder)) {
            Log::Error("Failed to open preview package: " + file);
            return false;
        }
        // With SepFile this layer allows loose files, so a missing package is no error.
        if (!AFileWrapper::af_OpenFilePackage(AssetsLayer, file, folder) && !EntryPointSettings::SepFile) {
            Log::Error("Failed to open resource package: " + file);
            return false;
        }
        // The result is ignored on purpose of the fallback: the shipped folder may lack a package.
        AFileWrapper::af_OpenFilePackage(ShippedLayer, file, folder);
    }
    // Set only once the loop has opened all packages, so a failed start doesn't report a preview.
    PreviewState = preview;
    Log::Message("success to open pck");
    return true;
}

void ECGame::ReleaseAFilePacks()
{
    AFileWrapper::exp_af_CloseAllFilePackages();
}

void ECGame::InitAutoConnect()
{
    AutoConnectChecker.EventTrigger.Add(this, &ECGame::AutoConnect);
    AutoConnectChecker.Restart();
    AutoConnectChecker.SetLoop(true);
}

void ECGame::UpdateAutoConnect()
{
    const float now = Time::Now();
    const float last = std::exchange(m_fLastRealtimeSinceStartup, now);
    // A last time of 0 means there was no earlier call, so the time since the program's start
    // isn't counted as one step: calls at 12 and 12.5 give 0 and 0.5.
    const float dt = last == 0 ? 0 : now - last;
    AutoConnectTTL = std::max(AutoConnectTTL - dt, 0.0f);
    AutoConnectChecker.Tick(dt);
}

bool ECGame::Release()
{
    if (IsWin8)
        Input2::Release();
    world::MainCamera::SetCurrent(nullptr);
    MainCamera = nullptr;
    ReleaseAFilePacks();
    return true;
}

bool ECGame::Tick(float fDeltaTime)
{
    if (!InputCtrl.Tick(fDeltaTime))
        Log::Message("Failed to tick input control");
    TimeMgr.Tick(fDeltaTime);
    return true;
}

bool ECGame::LateTick(float fDeltaTime)
{
    // Empty after Release.
    if (MainCamera)
        MainCamera->LateTick(fDeltaTime);
    // After the rig, which would overwrite its jolts.
    world::CameraShakeMgr::Instance().PostUpdate(fDeltaTime);
    if (IsWin8)
        Input2::Update();
    return true;
}

}   // namespace client
