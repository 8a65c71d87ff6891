#include "client/ec_game.h"

#include "client/entry_point.h"
#include "engine/core/frame.h"
#include "engine/core/log.h"
#include "native/game_packages.h"
#include "resources/afile_wrapper.h"

namespace client {

using resources::AFileWrapper;

namespace {

constexpr int packageAlgorithm = 161;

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
    static ECGame& game = *new ECGame;
    return game;
}

bool ECGame::Init()
{
    if (!InitAFilePacks()) {
        Log::Error("Failed to initialize file packages");
        return false;
    }
    return true;
}

bool ECGame::InitAFilePacks()
{
    AFileWrapper::exp_af_SetAlgorithmID(packageAlgorithm);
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

    for (const std::string folder : native::GamePackages) {
        std::string file = "package/" + folder + ".png";
        if (!AFileWrapper::af_OpenFilePackage(AssetsLayer, file, folder) && !EntryPointSettings::SepFile) {
            Log::Error("Failed to open resource package: " + file);
            return false;
        }
        AFileWrapper::af_OpenFilePackage(ShippedLayer, file, folder);
    }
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
    const float dt = last == 0 ? 0 : now - last;
    AutoConnectTTL = std::max(AutoConnectTTL - dt, 0.0f);
    AutoConnectChecker.Tick(dt);
}

bool ECGame::Release()
{
    ReleaseAFilePacks();
    return true;
}

bool ECGame::Tick(float fDeltaTime)
{
    TimeMgr.Tick(fDeltaTime);
    return true;
}

bool ECGame::LateTick(float)
{
    return true;
}

}   // namespace client
