/*
 * Runs check boxes and the groups that make radio buttons of them. Pointer events, submits,
 * scripts and clips that fade the check mark all end in `Set`, which stores the state, lets the
 * group switch the others off, shows the mark and then fires the event. A toggle keeps a handle to
 * its group, and the group a list of handles to its toggles; `Enabled` and `Disabled` put a toggle
 * into that list and take it out.
 */
#include "ui/widgets/toggle_ext.h"

namespace ui {

void ToggleExt::Describe(ClassRecord<ToggleExt>& c)
{
    c.Name("ToggleExt", "OzmicEngine.ExtUI.ToggleExt");
    c.Parent<Selectable>();
    c.Property("group", &ToggleExt::Group, &ToggleExt::SetGroup);
    c.Property("isOn", &ToggleExt::IsOn, [](ToggleExt& self, bool on) { self.Set(on); });
    c.Field("toggleTransition", &ToggleExt::toggleTransition);
    c.Field("toggleEventType", &ToggleExt::toggleEventType);
    c.Field("useDrag", &ToggleExt::useDrag);
    c.Property("graphic", &ToggleExt::GetGraphic, &ToggleExt::SetGraphic);
    c.Property("onValueChanged", &ToggleExt::onValueChanged);
    for (const char* idle : {"Rebuild", "LayoutComplete", "GraphicUpdateComplete"})
        c.Method(idle, [](ToggleExt&, Arguments&, Results&) {});
    c.Method("OnPointerDown", &ToggleExt::OnPointerDown);
    c.Method("OnPointerClick", &ToggleExt::OnPointerClick);
    c.Method("OnMove", &ToggleExt::OnMove);
    c.Method("OnSubmit", &ToggleExt::OnSubmit);
}

void ToggleExt::Enabled()
{
    Selectable::Enabled();
    // Old and new group are the same here, so the toggle is registered anew without
    // `NotifyToggleOn` being called.
    SetToggleGroup(Group(), false);
    ShowMark(true);
}

void ToggleExt::Disabled()
{
    // Leaves the group's list but keeps `m_Group`, so that `Enabled` can join the same group
    // again.
    SetToggleGroup(nullptr, false);
    Selectable::Disabled();
}

void ToggleExt::Late(float)
{
    // `ShowMark` notes the write count after starting its own fade, so a different count means
    // that the alpha was written since. An alpha of 0 then switches the toggle off, one of 0.5 on.
    if (graphic && Assign(m_alphaWrites, graphic->AlphaWrites()))
        Set(graphic->Tint().a > 1e-6f);
}

void ToggleExt::Set(bool value, bool sendCallback)
{
    if (!Assign(m_IsOn, value))
        return;
    // Going on, or going off as the last one in a group that forbids that, ends as on. The new
    // state must be stored before this: the others find this one on when `NotifyToggleOn` switches
    // them off, and so they stay off.
    if (m_Group && IsActiveAndEnabled() && (m_IsOn || (!m_Group->AnyTogglesOn() && !m_Group->m_AllowSwitchOff))) {
        m_IsOn = true;
        m_Group->NotifyToggleOn(this);
        // The listeners of the other toggles have run by now and may have destroyed this one.
        if (IsDestroyed())
            return;
    }
    ShowMark(toggleTransition == ToggleTransition::None);
    if (sendCallback)
        onValueChanged->Invoke(m_IsOn);
}

void ToggleExt::SetGraphic(Graphic* mark)
{
    graphic = mark;
    ShowMark(true);
}

void ToggleExt::ShowMark(bool instant)
{
    if (!graphic)
        return;
    graphic->CrossFadeAlpha(m_IsOn ? 1 : 0, instant ? 0 : 0.1f);
    m_alphaWrites = graphic->AlphaWrites();
}

ToggleGroupExt* ToggleExt::Group() const
{
    return m_Group.Get();
}

void ToggleExt::SetGroup(ToggleGroupExt* group)
{
    SetToggleGroup(group, true);
    ShowMark(true);
}

void ToggleExt::SetToggleGroup(ToggleGroupExt* newGroup, bool setMemberValue)
{
    ToggleGroupExt* oldGroup = Group();
    if (oldGroup)
        oldGroup->UnregisterToggle(this);
    if (setMemberValue)
        m_Group = newGroup;
    // An inactive toggle only stores its new group; `Enabled` registers it later.
    if (!newGroup || !IsActiveAndEnabled())
        return;
    newGroup->RegisterToggle(*this);
    if (newGroup != oldGroup && m_IsOn)
        newGroup->NotifyToggleOn(this);
}

void ToggleExt::Switch()
{
    if (IsUsable())
        Set(!m_IsOn);
}

void ToggleExt::OnPointerDown(PointerEventData& data)
{
    Selectable::OnPointerDown(data);
    if (toggleEventType == ToggleEventType::Down && data.button == MouseButton::Left)
        Switch();
}

void ToggleExt::OnPointerClick(PointerEventData& data)
{
    if (toggleEventType == ToggleEventType::Click && data.button == MouseButton::Left)
        Switch();
}

void ToggleGroupExt::Describe(ClassRecord<ToggleGroupExt>& c)
{
    c.Name("ToggleGroupExt", "OzmicEngine.ExtUI.ToggleGroupExt");
    c.Parent<CanvasBehaviour>();
    c.Field("allowSwitchOff", &ToggleGroupExt::m_AllowSwitchOff);
    c.Method("NotifyToggleOn", &ToggleGroupExt::NotifyToggleOn);
    c.Method("UnregisterToggle", &ToggleGroupExt::UnregisterToggle);
    c.Method("RegisterToggle", &ToggleGroupExt::RegisterToggle);
    c.Method("AnyTogglesOn", &ToggleGroupExt::AnyTogglesOn);
    c.Method("ActiveToggles", &ToggleGroupExt::ActiveToggles);
    c.Method("SetAllTogglesOff", &ToggleGroupExt::SetAllTogglesOff);
}

void ToggleGroupExt::RegisterToggle(ToggleExt& toggle)
{
    if (std::ranges::count(m_Toggles, Handle(&toggle)) == 0)
        m_Toggles.push_back(&toggle);
}

void ToggleGroupExt::UnregisterToggle(ToggleExt* toggle)
{
    // Handles of destroyed toggles are dropped along the way.
    std::erase_if(m_Toggles, [&](const Handle<ToggleExt>& each) { return !each || each.Get() == toggle; });
}

void ToggleGroupExt::NotifyToggleOn(ToggleExt* toggle)
{
    if (std::ranges::count(m_Toggles, Handle(toggle)) == 0)
        throw std::invalid_argument("Toggle " + ToText(toggle) + " is not part of ToggleGroup " + ToText(this));
    SwitchOffAllBut(toggle);
}

void ToggleGroupExt::SwitchOffAllBut(const ToggleExt* kept)
{
    // A copy: listeners may add and remove toggles.
    for (const Handle<ToggleExt>& toggle : std::vector(m_Toggles)) {
        if (toggle && toggle.Get() != kept)
            toggle->Set(false);
    }
}

bool ToggleGroupExt::AnyTogglesOn() const
{
    return std::ranges::any_of(m_Toggles, [](const Handle<ToggleExt>& toggle) { return toggle && toggle->IsOn(); });
}

std::vector<ToggleExt*> ToggleGroupExt::ActiveToggles() const
{
    std::vector<ToggleExt*> on;
    for (const Handle<ToggleExt>& toggle : m_Toggles) {
        if (toggle && toggle->IsOn())
            on.push_back(toggle.Get());
    }
    return on;
}

void ToggleGroupExt::SetAllTogglesOff()
{
    // Without this the last toggle to go off would find no other on and switch itself on again in
    // `Set`. A value that a listener assigns to the flag meanwhile is overwritten at the end.
    const bool allowed = std::exchange(m_AllowSwitchOff, true);
    RunLogged([&] { SwitchOffAllBut(nullptr); });
    m_AllowSwitchOff = allowed;
}

}   // namespace ui
