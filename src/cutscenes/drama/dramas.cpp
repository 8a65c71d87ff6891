/*
 * Registers the drama classes in groups: the base classes, the paths, the moves, and then the
 * kinds that scripts carry out. A class that others name as their parent stands ahead of them, as
 * WEvent does before CGLuaEvent.
 */
#include "cutscenes/drama/dramas.h"

#include "cutscenes/drama/cg_camera_move.h"
#include "cutscenes/drama/script_events.h"
#include "cutscenes/drama/timed_events.h"

namespace cutscenes {

void DescribeDramas(script::ScriptRegistry& r)
{
    r.Class<WDrama>().Class<WEvent>().Class<WEventPlayOther>();
    r.Class<WPathPoint>().Class<WPath>().Class<CGPathPoint>().Class<CGPath>();
    r.Class<WEventMove>().Class<CGCameraMove>();

    // CGLuaEvent and CGLuaEventTrigger are abstract, but they are registered too, because the
    // kinds below name them as parents.
    r.Class<CGLuaDrama>().Class<CGLuaEvent>().Class<CGLuaEventTrigger>();
    r.Class<CGLuaAttachWeapon>();
    r.Class<CGLuaEventAttachObj>();
    r.Class<CGLuaEventCameraAttach>();
    r.Class<CGLuaEventControlInGameObj>();
    r.Class<CGLuaEventCreateHostPlayer>();
    r.Class<CGLuaEventCreatePlayer>();
    // Its parent is CGLuaEventCreatePlayer from the line above, not CGLuaEvent directly.
    r.Class<CGLuaEventRideOn>();
    r.Class<CGLuaEventRideDown>();
    r.Class<CGLuaEventCustomer>();
    r.Class<CGLuaEventHideObj>();
    r.Class<CGLuaEventHideScene>();
    r.Class<CGLuaEventHostPlayerChangeWeapon>();
    r.Class<CGLuaEventSound>();
    r.Class<CGLuaEventTrapTrigger>();
    r.Class<CGLuaEventWaitLoading>();
    r.Class<CGLuaEventContinue>();
    r.Class<CGLuaEventMove>();
    r.Class<CGLuaEventPlayAni>();
    r.Class<CGLuaEventPlayFx>();
    r.Class<CGLuaEventPlayOther>();
    r.Class<CGLuaEventScale>();
    r.Class<CGLuaEventScreenTint>();
    r.Class<CGLuaEventShake>();
    r.Class<CGLuaEventShowText>();
    r.Class<CGLuaEventUITween>();
}

}   // namespace cutscenes
