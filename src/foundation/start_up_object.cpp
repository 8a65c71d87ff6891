/*
 * Gives access to the start-up object and detects pauses from the time between two frames.
 */
#include "foundation/start_up_object.h"

#include "engine/device/network.h"
#include "foundation/movement/ec_utility.h"

namespace foundation {

namespace {

constexpr double pauseGap = 4;   // seconds between two frames that count as a pause

}   // namespace

Component& StartUpObject::Get()
{
    if (!component)
        throw std::runtime_error("the start-up object is gone");
    return *component;
}

bool StartUpObject::IsNoResourceUpdate()
{
    return script::EntryPointSettings::NoResourceUpdate || script::EntryPointSettings::SepFile;
}

void EntryPointCache::Update()
{
    double now = ECUtility::GetTime();
    // Compared before LastUpdateTime is overwritten. Frames at 10 and 15 seconds are 5 apart, so
    // the resume time becomes 15 and IsJustResumed holds until 19.
    if (now - LastUpdateTime > pauseGap)
        LastResumeTime = now;
    LastUpdateTime = now;
    if (isNeedUpdateWirelessNetwork)
        IsWirelessNetwork = FindNetworkReach() == NetworkReach::Carrier;
}

bool EntryPointCache::IsJustResumed()
{
    double now = ECUtility::GetTime();
    // The second test covers a call after a pause but before the first Update, when LastResumeTime
    // is still old.
    return now - LastResumeTime < pauseGap || now - LastUpdateTime > pauseGap;
}

}   // namespace foundation
