#pragma once

#include "engine/canvas/controls/selectable.h"

namespace ui {

using namespace engine;

class ToggleGroupExt;

enum class ToggleTransition
{
    None,
    Fade
};

/// What switches a toggle.
enum class ToggleEventType
{
    Down,
    Click
};

/// A check box, or in a group a radio button. It follows a clip that writes its graphic's "crossFadeAlpha".
class ToggleExt final : public Selectable, public PointerClickHandler, public SubmitHandler
{
public:
    static void Describe(ClassRecord<ToggleExt>& c);

    ToggleTransition toggleTransition = ToggleTransition::Fade;
    ToggleEventType toggleEventType = ToggleEventType::Click;
    bool useDrag = false;   // the panel's router reports its drags, too
    EventRef<bool> onValueChanged = MakeEvent<bool>();

    bool IsOn() const { return m_IsOn; }
    /// Its group may refuse to let it go off; the event then reports "on".
    void Set(bool value, bool sendCallback = true);

    /// The check mark; optional. A new one shows the state at once.
    Graphic* GetGraphic() const { return graphic.Get(); }
    void SetGraphic(Graphic* mark);

    ToggleGroupExt* Group() const;
    /// A toggle that is on switches the others of its new group off.
    void SetGroup(ToggleGroupExt* group);

    void OnPointerDown(PointerEventData& data) override;
    void OnPointerClick(PointerEventData& data) override;
    void OnSubmit(BaseEventData&) override { Switch(); }

private:
    void Enabled() override;
    void Disabled() override;
    void Start() override { ShowMark(true); }
    void Late(float dt) override;

    void Switch();
    void SetToggleGroup(ToggleGroupExt* newGroup, bool setMemberValue);
    void ShowMark(bool instant);

    bool m_IsOn = false;
    Handle<Graphic> graphic;
    Handle<ToggleGroupExt> m_Group;
    std::uint8_t m_alphaWrites = 0;   // of the graphic, as last seen
};

/// Keeps at most one of its enabled toggles on.
class ToggleGroupExt final : public CanvasBehaviour
{
public:
    static void Describe(ClassRecord<ToggleGroupExt>& c);

    bool m_AllowSwitchOff = false;   // all may be off

    void RegisterToggle(ToggleExt& toggle);
    void UnregisterToggle(ToggleExt* toggle);
    /// Switches all others off. Throws for a toggle that isn't registered.
    void NotifyToggleOn(ToggleExt* toggle);
    bool AnyTogglesOn() const;
    /// Those that are on, in the order of their registration.
    std::vector<ToggleExt*> ActiveToggles() const;
    void SetAllTogglesOff();

private:
    void SwitchOffAllBut(const ToggleExt* kept);

    std::vector<Handle<ToggleExt>> m_Toggles;
};

}   // namespace ui
