#pragma once

#include "engine/canvas/canvas_update.h"
#include "entities/input/ec_input_ctrl.h"

namespace engine {
class GraphicRaycaster;
}

namespace entities {

class ECObjectComponent;

/// Tells the scripts what the player does. Positions are screen pixels; a finger drags once it has gone 10 of them.
///
///     a finger on the world   OnClickScreen(position) (from ECInputCtrl) and OnTouchDown(position),
///                             OnTouchMoved(position, pressedUI) in every frame of its drag, OnTouchUp(position)
///     a finger on the UI      OnTouchDownInUI(position), OnTouchMovedInUI(position), OnTouchUp(position)
///     two fingers             OnTouchZoom() when their distance changes by more than 10 pixels in a frame;
///                             nothing else until all are lifted
///     keys                    OnKeyboard(code), once a frame at most
class ECHPInputFilter final : public ECInputFilter
{
public:
    explicit ECHPInputFilter(ECInputCtrl& ctrl) : ECInputFilter(INPUTFILTER_TYPE_HP, ctrl) {}

    bool Tick(float fDeltaTime) override;

    static bool IsTouchUI(int fingerId) { return Input::IsOverUi(fingerId); }
    /// Whether a graphic of the game's own canvas takes a pointer there; false without that canvas.
    bool IsClickOnUI(Vector2 screenPoint);
    /// That of the object "Canvas" below "QGUIRoot"; null while there is none.
    GraphicRaycaster* GetUIRay();

    /// The entity gets its long click 0.3 seconds from now, unless it is cleared before.
    void SetTouchNpc(ECObjectComponent* entity);
    void ClearTouchNpc();

    /// For a direction of length 1: 0 right, 1 up, 2 left, 3 down; -1 for none of them.
    static int judgeDir(Vector2 direction);

private:
    void UpdateToHandleInput();
    void HandleOneTouch(const TouchState& slot);
    void HandleTwoTouches(const TouchState& first, const TouchState& second);
    static void UpdateKeyboardInput();
    void UpdateClickDelayEvent();

    Handle<GraphicRaycaster> mUIRay;
    std::vector<GraphicHit> results;   // kept for its memory

    Handle<ECObjectComponent> touchNpc;
    float m_fTouchNpcBeganTime = 0;   // game time
    bool m_incameractrl = false;      // a gesture of two fingers is under way
    bool m_isPressUI = false;         // the touch began over the UI
    bool _canZoom = true;             // no finger of this gesture has been over the UI
};

}   // namespace entities
