#pragma once

#include "foundation/platform/ec_platform_info.h"
#include "foundation/time/ec_counter.h"
#include "foundation/time/ec_time_manager.h"

namespace client {

/// The game singleton: the client clock and the opened resource packages. Ticked by the start-up object.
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

    /// The device in one line, for logs.
    static std::string GenerateDeviceInfo() { return foundation::ECGameUtility::GenerateDeviceInfo(); }

    foundation::ECTimeManager& TimeMgr = foundation::ECTimeManager::Instance();
    bool PreviewState = false;   // the preview packages are open

private:
    bool InitAFilePacks();
};

}   // namespace client
