#pragma once

#include "entities/input/ec_input_ctrl.h"
#include "foundation/platform/ec_platform_info.h"
#include "foundation/time/ec_counter.h"
#include "foundation/time/ec_time_manager.h"

#include <memory>

namespace world {
class MainCamera;
}

namespace client {

/// The game singleton: the input control, the client clock, the camera rig and the opened resource packages. Ticked by
/// the start-up object.
class ECGame
{
public:
    static ECGame& Instance();

    /// Opens the resource packages; false when one is missing.
    bool Init();
    void ReleaseAFilePacks();
    bool Release();

    bool Tick(float fDeltaTime);
    bool LateTick(float fDeltaTime);
    /// The engine's cameras draw by themselves.
    bool Render() { return true; }

    /// A counter that calls `AutoConnect` every 2 s of the updates that it is given. Scripts reconnect by themselves.
    void InitAutoConnect();
    void UpdateAutoConnect();
    void AutoConnect() {}

    /// The device in one line, for logs.
    static std::string GenerateDeviceInfo() { return foundation::ECGameUtility::GenerateDeviceInfo(); }

    entities::ECInputCtrl& InputCtrl = entities::ECInputCtrl::Instance();
    foundation::ECTimeManager& TimeMgr = foundation::ECTimeManager::Instance();
    std::shared_ptr<world::MainCamera> MainCamera;   // `MainCamera::Current()`; none after `Release`
    bool IsWin8 = false;                             // touches come from the source for Windows 8
    bool PreviewState = false;                       // the preview packages are open
    foundation::ECCounter AutoConnectChecker{2.0f};
    float AutoConnectTTL = 0;   // seconds left; the updates count it down to 0

private:
    ECGame();
    bool InitAFilePacks();

    float m_fLastRealtimeSinceStartup = 0;   // of the last UpdateAutoConnect
};

}   // namespace client
