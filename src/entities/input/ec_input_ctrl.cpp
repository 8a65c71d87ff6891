/*
 * Samples the engine's touches into a fixed row of slots once a frame and then lets the current
 * filter interpret them. The slots are refilled from the front each time, and the previous count
 * tells which of them are new. Init has to run before a filter exists; until then Tick only
 * samples.
 */
#include "entities/input/ec_input_ctrl.h"

#include "engine/render/cameras/camera.h"
#include "entities/input/ec_hp_input_filter.h"
#include "resources/loading/resource_manager.h"
#include "script/entry_point_settings.h"
#include "script/lua_callback.h"

namespace entities {

Camera* ECInputFilter::Cam()
{
    return Camera::Main();
}

ECInputCtrl& ECInputCtrl::Instance()
{
    // Allocated and never deleted, so no destructor runs at exit and late users still find it.
    static ECInputCtrl& ctrl = *new ECInputCtrl;
    return ctrl;
}

bool ECInputCtrl::Init()
{
    TouchStates = {};
    m_iTouchCount = 0;
    return InitFilter();
}

bool ECInputCtrl::Tick(float fDeltaTime)
{
    TickTouchStates(fDeltaTime);
    // Sampling comes first and doesn't depend on the filter, so slots and IdleTime stay current
    // while it is disabled.
    return DisableCurFilter || !CurFilter || CurFilter->Tick(fDeltaTime);
}

void ECInputCtrl::TickTouchStates(float fDeltaTime)
{
    if (script::EntryPointSettings::DebugFlag)
        resources::ResourceManager::OnDebugTouch();
    const int filledBefore = std::exchange(m_iTouchCount, 0);
    const int count = Input2::touchCount();

    for (int index = 0; index < count && m_iTouchCount < MaxTouchCount; ++index) {
        const Touch2 touch = Input2::GetTouch(index);
        if (touch.phase() == TouchPhase::Began) {
            // A skipped touch leaves no gap: if touch 0 has just begun over the UI, touch 1 goes
            // into slot 0.
            if (Input::IsOverUi(touch.fingerId()))
                continue;
            if (index == 0)
                script::CallGlobal("OnClickScreen", touch.position());
        }
        TouchState& slot = TouchStates[static_cast<std::size_t>(m_iTouchCount)];
        slot.Switch();
        slot.ThisTouch = {.mouseTouch = {}, .touch2 = touch};
        // With one slot filled before and two now, slot 0 continues and slot 1 is new.
        slot.Update(m_iTouchCount >= filledBefore);
        ++m_iTouchCount;
    }

    // Uses the engine's count, so touches that got no slot also end the idle time.
    const bool isTouched = count > 0 || std::ranges::any_of(m_hasMouseTouches, std::identity());
    IdleTime = isTouched ? 0 : IdleTime + fDeltaTime;
}

bool ECInputCtrl::SetCurFilter(e_InputFilter_Type type)
{
    if (CurFilterType() == type)
        return true;
    // The old filter is destroyed along with its gesture state. A type without a filter leaves
    // none installed.
    CurFilter = CreateFilter(type);
    return CurFilter != nullptr;
}

std::unique_ptr<ECInputFilter> ECInputCtrl::CreateFilter(e_InputFilter_Type type)
{
    return type == INPUTFILTER_TYPE_HP ? std::make_unique<ECHPInputFilter>(*this) : nullptr;
}

bool ECInputCtrl::OnLeaveGameWorld()
{
    DisableCurFilter = false;
    return true;
}

void ECInputCtrl::UpdateMouseTouch()
{
    for (int button = 0; button < 3; ++button) {
        const bool isHeld = Input2::GetMouseButton(button);
        Touch3 touch;
        touch.isMoushTouch = true;
        touch.isUITouch = button == 2;
        // Gives -1, -2 and -3 for the left, right and middle button.
        touch.mouseTouch.fingerId = -1 - button;
        touch.mouseTouch.position = Input2::mousePosition();
        touch.mouseTouch.phase = Input2::GetMouseButtonDown(button) ? TouchPhase::Began
                                 : isHeld                           ? TouchPhase::Moved
                                                                    : TouchPhase::Ended;
        m_mouseTouches3[static_cast<std::size_t>(button)] = touch;
        // Also true in the frame of release, so that the Ended touch counts; an idle button has
        // phase Ended too, but false here.
        m_hasMouseTouches[static_cast<std::size_t>(button)] = isHeld || Input2::GetMouseButtonUp(button);
    }
}

}   // namespace entities
