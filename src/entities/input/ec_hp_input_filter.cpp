/*
 * Turns the touch slots of ECInputCtrl and the state of the keys into calls of global script
 * functions and into camera movement. Each Tick handles touches, then keys, then the delayed long
 * click. The gesture flags carry over between frames and are reset once no slot is filled, which
 * keeps the end of a two-finger gesture from turning into a drag. The canvas test and judgeDir
 * stand apart from Tick and serve callers.
 */
#include "entities/input/ec_hp_input_filter.h"

#include "engine/canvas/canvas.h"
#include "engine/canvas/graphics/graphic.h"
#include "engine/core/frame.h"
#include "engine/core/scene/scene.h"
#include "engine/device/device.h"
#include "entities/ec_object_component.h"
#include "foundation/scene/ec_ozmic_helper.h"
#include "script/lua_callback.h"
#include "world/camera/main_camera.h"

namespace entities {

namespace {

// Without a current camera the movement is dropped, not saved for later.
void DragCamera(Vector2 pixels)
{
    if (world::MainCamera* rig = world::MainCamera::Current()) {
        rig->SetTouchDeltaX(pixels.x);
        rig->SetTouchDeltaY(pixels.y);
    }
}

/// The key that "OnKeyboard" is told of on Windows; None for no call.
Key KeyToReport()
{
    using Test = bool (*)(Key);
    // Input2 overloads these functions for a Key and for a name; the pointer type Test picks the
    // Key versions.
    constexpr Test held = Input2::GetKey;
    constexpr Test pressed = Input2::GetKeyDown;
    constexpr Test released = Input2::GetKeyUp;
    // The first row that applies wins.
    static constexpr struct
    {
        Key key;
        Test applies;
        // A row with two values reports its own key. The rows for K and L name J as a third value,
        // so releasing either is told as J.
        Key reportedAs = key;
    } rows[] = {
        {Key::LeftControl, held},
        {Key::Tab, pressed},
        {Key::M, held},
        {Key::N, held},
        {Key::B, held},
        {Key::V, held},
        {Key::C, held},
        {Key::D, held},
        {Key::S, held},
        {Key::A, held},
        {Key::W, held},
        {Key::P, released},
        {Key::O, released},
        {Key::I, released},
        {Key::U, released},
        {Key::Semicolon, released},
        {Key::J, released},
        {Key::K, released, Key::J},
        {Key::L, released, Key::J},
        {Key::H, released},
        {Key::Space, pressed},
        {Key::Return, pressed},
        {Key::Escape, pressed},
    };
    // With W held while Space goes down, the row of W comes first and scripts hear only of W in
    // that frame.
    for (const auto& row : rows) {
        if (row.applies(row.key))
            return row.reportedAs;
    }
    return Key::None;
}

}   // namespace

bool ECHPInputFilter::Tick(float)
{
    UpdateToHandleInput();
    UpdateKeyboardInput();
    // Runs last, so a ClearTouchNpc made while the touches were handled still prevents the long
    // click in this frame.
    UpdateClickDelayEvent();
    return true;
}

bool ECHPInputFilter::IsClickOnUI(Vector2 screenPoint)
{
    // This call also fills mUIRay, which the comparison below relies on. With a null there, a
    // graphic that has no raycaster above it could pass as a match.
    if (!GetUIRay())
        return false;
    results.clear();
    CanvasUpdate::Raycast(screenPoint, results);
    return std::ranges::any_of(results, [&](const GraphicHit& hit) {
        return hit.graphic && hit.graphic->Object().GetInParents(ClassOf<GraphicRaycaster>()) == mUIRay.Get();
    });
}

GraphicRaycaster* ECHPInputFilter::GetUIRay()
{
    // The search is repeated on each call until it finds the raycaster; after that the handle
    // answers.
    if (!mUIRay)
        mUIRay = foundation::ECOzmicHelper::FindChild<GraphicRaycaster>(Scene::Find("QGUIRoot"), "Canvas");
    return mUIRay.Get();
}

void ECHPInputFilter::UpdateToHandleInput()
{
    if (Ctrl.TouchCount() >= 2) {
        HandleTwoTouches(Ctrl.TouchStates[0], Ctrl.TouchStates[1]);
    } else if (Ctrl.TouchCount() == 1) {
        // After a two-finger gesture, the finger that stays down longer is ignored until every
        // slot is empty.
        if (!m_incameractrl)
            HandleOneTouch(Ctrl.TouchStates[0]);
    } else {
        m_incameractrl = false;
        m_isPressUI = false;
        _canZoom = true;
    }
}

void ECHPInputFilter::HandleOneTouch(const TouchState& slot)
{
    const Touch3& touch = slot.ThisTouch;
    const Vector2 position = touch.position();
    if (touch.phase() == TouchPhase::Began) {
        m_isPressUI = IsTouchUI(touch.fingerId());
        // ECInputCtrl drops a touch in the frame it begins over the UI. Such a finger first shows
        // up here in a later phase, which is why the last two branches tell it by a BeginTouch
        // that isn't Began.
        script::CallGlobal("OnTouchDown", position);
    } else if (slot.BeginTouch.phase() == TouchPhase::Began) {
        if (slot.HasMoved) {
            script::CallGlobal("OnTouchMoved", position, m_isPressUI);
            DragCamera(position - slot.LastTouch.position());
        }
    } else if (slot.HasMoved) {
        script::CallGlobal("OnTouchMovedInUI", position);
    } else if (slot.IsNew) {
        script::CallGlobal("OnTouchDownInUI", position);
    }

    // Kept apart from the chain above, so a finger's last frame can report a move and then the
    // lift. The flag is cleared only after OnTouchMoved has passed it on.
    if (touch.IsOver()) {
        m_isPressUI = false;
        script::CallGlobal("OnTouchUp", position);
    }
}

void ECHPInputFilter::HandleTwoTouches(const TouchState& first, const TouchState& second)
{
    const Touch3& a = first.ThisTouch;
    const Touch3& b = second.ThisTouch;
    const bool isOverUi = IsTouchUI(a.fingerId()) || IsTouchUI(b.fingerId());
    // Stays off even if the finger leaves the UI; only a frame without touches turns it on again.
    if (isOverUi)
        _canZoom = false;
    if (a.phase() == TouchPhase::Began || b.phase() == TouchPhase::Began) {
        m_isPressUI = isOverUi;
        return;
    }
    if (a.phase() == TouchPhase::Stationary && b.phase() == TouchPhase::Moved)
        return;

    // Positive when the fingers part. From 300 to 320 pixels apart gives 20, and with a frame of
    // 0.02 seconds the camera gets 20 * 0.02 * 10 = 4. A change of exactly 10 does nothing.
    const float spread =
        Distance(a.position(), b.position()) - Distance(first.LastTouch.position(), second.LastTouch.position());
    if (_canZoom && std::abs(spread) > 10) {
        script::CallGlobal("OnTouchZoom");
        if (world::MainCamera* rig = world::MainCamera::Current())
            rig->SetTouchDeltaZoom(spread * Time::Delta() * 10);
    }
    m_incameractrl = true;
}

void ECHPInputFilter::UpdateKeyboardInput()
{
    // While either key is held, OnKeyboard isn't called for any key.
    if (Input2::GetKey(Key::PageUp) || Input2::GetKey(Key::PageDown))
        return;
    if (Input2::GetKeyDown(Key::KeypadDivide))
        return script::CallGlobal("OnKeyboard", 100);   // what scripts expect, not the key's own code
    if (const Key key = Device::platform == PlatformKind::Windows ? KeyToReport() : Key::None; key != Key::None)
        script::CallGlobal("OnKeyboard", static_cast<int>(key));
}

void ECHPInputFilter::SetTouchNpc(ECObjectComponent* entity)
{
    touchNpc = entity;
    m_fTouchNpcBeganTime = Time::Now();
}

void ECHPInputFilter::ClearTouchNpc()
{
    touchNpc = nullptr;
    m_fTouchNpcBeganTime = 0;
}

void ECHPInputFilter::UpdateClickDelayEvent()
{
    // An entity set at 12.0 gets its long click in the first tick past 12.3, and clearing it makes
    // that happen once.
    if (touchNpc && Time::Now() - m_fTouchNpcBeganTime > 0.3f) {
        touchNpc->OnLongClick();
        ClearTouchNpc();
    }
}

int ECHPInputFilter::judgeDir(Vector2 direction)
{
    // A direction of length 1 has at least one component of 0.707 or more, so it always passes one
    // test. On a diagonal x wins, as it is tested first: (0.707, 0.707) gives 0. A shorter one
    // such as (0.5, 0.5) gives -1.
    constexpr float clear = 0.7f;
    if (std::abs(direction.x) > clear)
        return direction.x > 0 ? 0 : 2;
    if (std::abs(direction.y) > clear)
        return direction.y > 0 ? 1 : 3;
    return -1;
}

}   // namespace entities
