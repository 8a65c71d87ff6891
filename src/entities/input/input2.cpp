/*
 * Lets the game read touches without knowing which of two sources they come from. Input2::isWin8
 * is the shared switch: the count, the lookup and the accessors of Touch2 all consult it, so Init
 * should choose the source before touches are read.
 */
#include "entities/input/input2.h"

#include "engine/core/log.h"
#include "engine/device/device.h"

namespace entities {

bool Win8TouchInput::Init()
{
    switch (Device::platform) {
    case PlatformKind::Android:
    case PlatformKind::IPhone:
    case PlatformKind::Windows:
    case PlatformKind::MacOS:
        return true;
    default:
        Log::Error("Bad runtime platform!");
        return false;
    }
}

// The source is looked up at each read, so a stored Touch2 answers from its other half once isWin8
// changes.
Touch Touch2::InUse() const
{
    if (!Input2::isWin8)
        return touch;
    return {.fingerId = win8Touch.fingerId,
            .position = {win8Touch.position_x, win8Touch.position_y},
            .deltaPosition = {win8Touch.deltaPosition_x, win8Touch.deltaPosition_y},
            .deltaTime = win8Touch.deltaTime,
            .tapCount = win8Touch.tapCount,
            .phase = static_cast<TouchPhase>(win8Touch.phase)};
}

bool operator==(const Touch2& a, const Touch2& b)
{
    // Ties the six compared fields by reference. Both halves must match, whichever source is in
    // use.
    const auto fields = [](const Touch& t) {
        return std::tie(t.fingerId, t.position, t.deltaPosition, t.deltaTime, t.tapCount, t.phase);
    };
    return a.win8Touch == b.win8Touch && fields(a.touch) == fields(b.touch);
}

bool Input2::Init(bool bIsWin8)
{
    // Set before the attempt and kept if it fails; the count then comes from Win8TouchInput, which
    // is 0.
    isWin8 = bIsWin8;
    return !isWin8 || Win8TouchInput::Init();
}

int Input2::touchCount()
{
    return isWin8 ? Win8TouchInput::touchCount() : static_cast<int>(Input::Touches().size());
}

Touch2 Input2::GetTouch(int index)
{
    Touch2 result;
    if (isWin8)
        result.win8Touch = Win8TouchInput::GetTouch(index);
    else if (index >= 0 && index < touchCount())
        result.touch = Input::Touches()[static_cast<std::size_t>(index)];
    return result;
}

std::vector<Touch2> Input2::touches()
{
    std::vector<Touch2> all;
    for (int i = 0; i < touchCount(); ++i)
        all.push_back(GetTouch(i));
    return all;
}

AccelerationEvent Input2::GetAccelerationEvent(int index)
{
    const bool isThere = index >= 0 && index < accelerationEventCount();
    return isThere ? accelerationEvents()[static_cast<std::size_t>(index)] : AccelerationEvent();
}

}   // namespace entities
