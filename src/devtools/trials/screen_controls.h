#pragma once

#include "engine/assets/template.h"
#include "engine/canvas/canvas_behaviour.h"
#include "engine/canvas/events/event.h"
#include "engine/canvas/events/handlers.h"
#include "engine/quads/sprite.h"

// The on-screen controls of test scenes. Each needs a graphic that takes pointers, on its object or below.
namespace devtools {

using namespace engine;

/// Is held by one finger, or the left button, from its press to its release; other pointers are ignored meanwhile.
/// Being disabled releases it.
class ScreenControl : public CanvasBehaviour, public PointerDownHandler, public PointerUpHandler
{
public:
    static void Describe(ClassRecord<ScreenControl>& c);

    bool IsHeld() const { return m_pointer.has_value(); }

protected:
    bool IsHeldBy(const PointerEventData& data) const { return m_pointer == data.pointerId; }
    virtual void Pressed(const PointerEventData&) {}
    virtual void Released() = 0;

private:
    void Disabled() override;
    void OnPointerDown(PointerEventData& data) override;
    void OnPointerUp(PointerEventData& data) override;

    std::optional<int> m_pointer;
};

/// Reports the way of a finger that has begun on it.
class ScreenTouchPad final : public ScreenControl, public InitializePotentialDragHandler, public DragHandler
{
public:
    static void Describe(ClassRecord<ScreenTouchPad>& c);

    EventRef<Vector2> onMove = MakeEvent<Vector2>();   // in each frame in which the finger moves, with its pixels
    EventRef<> onMoveEnd = MakeEvent<>();

private:
    void Released() override { onMoveEnd->Invoke(); }
    void OnInitializePotentialDrag(PointerEventData& data) override { data.useDragThreshold = false; }
    void OnDrag(PointerEventData& data) override;
};

/// A stick in the middle of its rectangle, fully deflected at the largest circle that fits in there.
class ScreenJoystick final : public ScreenControl, public InitializePotentialDragHandler, public DragHandler
{
public:
    static void Describe(ClassRecord<ScreenJoystick>& c);

    Handle<RectTransform> knob;   // a child that shows the deflection; optional

    /// In every frame while it is held: x to the right, y up, at most of length 1.
    EventRef<Vector2> onMove = MakeEvent<Vector2>();
    EventRef<> onMoveEnd = MakeEvent<>();

private:
    void Update(float dt) override;
    void Pressed(const PointerEventData& data) override { Follow(data); }
    void Released() override;
    void OnInitializePotentialDrag(PointerEventData& data) override { data.useDragThreshold = false; }
    void OnDrag(PointerEventData& data) override;

    float Reach() const;
    void Follow(const PointerEventData& data);
    void Deflect(Vector2 axis);

    Vector2 m_axis;
};

/// Shows one of two sprites in the Image on its object.
class ScreenButton final : public ScreenControl
{
public:
    static void Describe(ClassRecord<ScreenButton>& c);

    /// Without a pressed one the normal one stays; without both the image is left as it is.
    void SetNormalSprite(AssetRef<Sprite> sprite);
    void SetPressedSprite(AssetRef<Sprite> sprite);

    EventRef<> onPress = MakeEvent<>();
    EventRef<> onRelease = MakeEvent<>();

private:
    void Enabled() override;
    void Pressed(const PointerEventData& data) override;
    void Released() override;

    void ShowSprite();

    AssetRef<Sprite> m_normalSprite;
    AssetRef<Sprite> m_pressedSprite;
};

/// Knows a scene's controls.
class InputManager final : public Component
{
public:
    static void Describe(ClassRecord<InputManager>& c);

    /// The one that was created last.
    inline static Handle<InputManager> Instance;

    /// Gives the fifth button the second of `QTESprites`, or without `canQTE` the first, for both of its states.
    void SetQTESprite(bool canQTE);

    // For scenes to bind the controls to; they do nothing.
    void OnPressedValue() {}
    void OnLongPressedValue() {}
    void OnLongPressedOver() {}
    void OnUp() {}
    void OnJoyMove() {}
    void OnJoyMoveSpeed() {}
    void OnJoyMoveEnd() {}

    Handle<ScreenTouchPad> TouchPad;
    Handle<ScreenJoystick> Joystick;
    std::vector<Handle<ScreenButton>> Buttons;
    std::vector<AssetRef<Sprite>> QTESprites;   // two: without and with a quick-time event
    // Kept for scenes: the effect of a quick-time event, and where it belongs.
    StoredObject QTEEffect;
    Handle<GameObject> QTEEffectParent;

private:
    void Created() override { Instance = this; }
};

}   // namespace devtools
