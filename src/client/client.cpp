/*
 * Builds the description of what scripts see of this folder: its classes, what two further
 * describers add, and the functions of the table GameUtil. Those that need the start-up object
 * fetch it through StartObject at each call and don't keep it, so they follow its replacement or
 * loss.
 */
#include "client/client.h"

#include "client/device_information_text.h"
#include "client/entry_point.h"
#include "client/fps.h"
#include "client/input_hooks.h"

namespace client {

EntryPoint& StartObject()
{
    // The cast isn't checked: it holds because EntryPoint::Created enters itself as the start-up
    // component.
    return static_cast<EntryPoint&>(StartUpObject::Get());
}

namespace {

// The choice of list is a template argument, so both script functions take the same four
// arguments.
template <bool Late>
int AddTimer(float ttl, bool once, LuaReference cb, LuaReference cbparam)
{
    return StartObject().AddTimer(ttl, once, std::move(cb), std::move(cbparam), Late);
}

}   // namespace

void DescribeClient(ScriptRegistry& r)
{
    r.Class<EntryPoint>().Class<ShowQuitTips>().Class<GMObserveInputHdl>().Class<GameAutomator>();
    r.Class<FPS>().Class<DeviceInformationText>();
    DescribeSystemFunctions(r);
    DescribeHttpFunctions(r);
    r.Table("GameUtil")
        .Function("AddGlobalTimer", AddTimer<false>)
        .Function("AddGlobalLateTimer", AddTimer<true>)
        .Function("RemoveGlobalTimer", [](int id) { StartObject().RemoveTimer(id); })
        .Function("ResetGlobalTimer", [](int id) { StartObject().ResetTimer(id); })
        .Function("GetAllTimerDebugInfo", &foundation::ECTimerList::GetAllDebugInfo)
        .Function("GetTotalTimerCount", [] { return foundation::ECTimerList::total_count; })
        .Function("EnableTick", [](bool enabled) { StartObject().EnableTick(enabled); })
        .Function("ReleaseAll", &EntryPoint::SetReleaseAllFlag)
        .Function("InitSDK", [] { StartObject().InitSDK(); })
        .Function("DestroyGameUpdateBackgroundDialog", [] { StartObject().DestroyGameUpdateBackgroundDialog(); });
}

}   // namespace client
