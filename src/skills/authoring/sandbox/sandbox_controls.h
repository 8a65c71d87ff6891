#pragma once

#include "engine/canvas/events/handlers.h"
#include "skills/authoring/preview_scene.h"

namespace skills::sandbox {

/// The controls of a scene without the game's scripts: a knob, a surface that turns the camera, and buttons that lock
/// it or load other scenes. Scenes bind the handlers to controls with SkillEventRelay; derived classes move somebody.
class PreviewJoysticks : public Component
{
public:
    static void Describe(ClassRecord<PreviewJoysticks>& c);

    /// Loads the scene that the name of the selected control stands for.
    void OnClickLoadScene();
    void OnDragDirBtnBegin() { _onDrag = true; }
    void OnDragDirBtn(const PointerEventData& event);
    virtual void OnDragDirBtnEnd() { _onDrag = false; }
    void OnDragCamDir(const PointerEventData& event);
    /// Lock and unlock the camera's yaw, pitch and zoom.
    void ChangeTo2d() { LockCamera(true); }
    void ChangeTo3d() { LockCamera(false); }

    float _speed = 10;                   // units a second
    Handle<engine::Transform> _dirBtn;   // the knob: at rest at its parent's origin, on a canvas without a camera
    Handle<PlayerCamController> _camController;

protected:
    /// x to the right, z ahead.
    static constexpr std::pair<Key, Vector3> DirectionKeys[] = {
        {Key::W, {0, 0, 1}}, {Key::A, {-1, 0, 0}}, {Key::S, {0, 0, -1}}, {Key::D, {1, 0, 0}}};

    PreviewJoysticks() = default;
    void Start() override;

    /// A frame's part of the knob's way home, unless it is dragged.
    void EaseKnobBack(float dt);
    /// On the ground, from x to the camera's right and z away from it.
    Vector3 AsCameraSees(const Vector3& direction) const;

    Vector3 _moveDir;   // of the knob's last drag
    bool _onDrag = false;

private:
    void LockCamera(bool locked);

    Vector3 _dirBtnOriPos;   // in the knob's parent, so that it follows the size of the window
};

/// Moves the player by the knob, or by the first of the keys W, A, S and D that is held, as the camera sees it.
class SkillJoysticks final : public PreviewJoysticks
{
public:
    static void Describe(ClassRecord<SkillJoysticks>& c) { c.Parent<PreviewJoysticks>(); }

    void OnDragDirBtnEnd() override;

private:
    void Start() override;
    void Update(float dt) override;

    static std::optional<Vector3> HeldDirection();
};

/// Uses the player's skills: 0 by the button "atkbtn" below it, 1 to 4 by "skill_group/skill1" and so on, and 0 to 8 by
/// the keypad.
class SkillBtnPanel final : public Component
{
public:
    static void Describe(ClassRecord<SkillBtnPanel>& c)
    {
        c.Method("OnClickSkillBtn", &SkillBtnPanel::OnClickSkillBtn);
    }

    void OnClickSkillBtn(int index);

private:
    void Start() override;
    void Update(float dt) override;
};

/// Passes its object's pointer events to methods of a component, or of those beside it.
class SkillEventRelay final : public Component,
                              public PointerClickHandler,
                              public BeginDragHandler,
                              public DragHandler,
                              public EndDragHandler
{
public:
    static void Describe(ClassRecord<SkillEventRelay>& c);

    Handle<Component> target;
    // Names of methods, which get the PointerEventData; empty: none.
    std::string onClick;
    std::string onBeginDrag;
    std::string onDrag;
    std::string onEndDrag;

private:
    void OnPointerClick(PointerEventData& data) override { Pass(onClick, data); }
    void OnBeginDrag(PointerEventData& data) override { Pass(onBeginDrag, data); }
    void OnDrag(PointerEventData& data) override { Pass(onDrag, data); }
    void OnEndDrag(PointerEventData& data) override { Pass(onEndDrag, data); }

    void Pass(const std::string& method, const PointerEventData& data) const;
};

}   // namespace skills::sandbox
