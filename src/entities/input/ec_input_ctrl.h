#pragma once

#include "entities/input/touch_state.h"

#include <algorithm>
#include <array>
#include <memory>

namespace engine {
class Camera;
}

namespace entities {

class ECInputCtrl;

enum e_InputFilter_Type
{
    INPUTFILTER_TYPE_INVALID = 0,
    INPUTFILTER_TYPE_HP = 1
};

/// Gives the sampled touches and the keys a meaning.
class ECInputFilter
{
public:
    ECInputFilter(e_InputFilter_Type type, ECInputCtrl& ctrl) : Type(type), Ctrl(ctrl) {}
    virtual ~ECInputFilter() = default;

    virtual bool Tick(float /*fDeltaTime*/) { return true; }
    /// The scene's main camera; may be null.
    static Camera* Cam();

    const e_InputFilter_Type Type;
    ECInputCtrl& Ctrl;
};

/// Samples the touches of a frame into slots and hands them to its filter. The game singleton ticks it before the
/// scripts' "TickGame".
class ECInputCtrl
{
public:
    static constexpr int MaxTouchCount = 5;

    /// The game's.
    static ECInputCtrl& Instance();

    /// Empties the slots and installs the host player's filter.
    bool Init();
    /// Returns what the filter does; true without one.
    bool Tick(float fDeltaTime);

    /// False when the type is a new one and has no filter.
    bool SetCurFilter(e_InputFilter_Type type);
    bool InitFilter() { return SetCurFilter(INPUTFILTER_TYPE_HP); }
    std::unique_ptr<ECInputFilter> CreateFilter(e_InputFilter_Type type);
    e_InputFilter_Type CurFilterType() const { return CurFilter ? CurFilter->Type : INPUTFILTER_TYPE_INVALID; }
    bool OnLeaveGameWorld();

    /// How many slots this frame has filled.
    int TouchCount() const { return m_iTouchCount; }
    void SetTouchCount(int count) { m_iTouchCount = std::min(count, MaxTouchCount); }

    // Tick calls neither of these.
    void UpdateIdleState() {}
    /// Makes touches of the three mouse buttons.
    void UpdateMouseTouch();

    std::array<TouchState, MaxTouchCount> TouchStates;
    std::unique_ptr<ECInputFilter> CurFilter;
    bool DisableCurFilter = false;
    float IdleTime = 0;   // seconds since the last frame with a touch
    std::array<bool, 3> m_hasMouseTouches{};
    std::array<Touch3, 3> m_mouseTouches3;

private:
    void TickTouchStates(float fDeltaTime);

    int m_iTouchCount = 0;
};

}   // namespace entities
