#pragma once

#include "skills/authoring/preview_scene.h"

namespace skills::sandbox {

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
