#pragma once

#include "engine/animation/animation.h"
#include "engine/toolkit/current_sender.h"
#include "engine/toolkit/widgets/ui_widget.h"

namespace engine {

/// A check box, or in a group a radio button. At its start it shows `startsActive` at once and announces it.
///
/// The rules of UIToggle, for other classes of toggles too: each class has groups and a `current` of its own.
class ToggleRules : public Component
{
public:
    int group = 0;                       // 0: a free check box
    Handle<UIWidget> activeSprite;       // fades in and out
    Handle<Animation> activeAnimation;   // plays forward and back
    bool startsActive = false;
    bool instantTween = false;      // no fading
    bool optionCanBeNone = false;   // a click may switch a radio button off
    /// The one that goes off is announced first. A toggle that a callback changes is not announced.
    EventDelegates onChange;

    /// Before the start, `startsActive`.
    bool GetValue() const { return m_hasStarted ? m_isOn : startsActive; }
    /// A radio button stays on, unless `optionCanBeNone` is set.
    void SetValue(bool value);
    /// Also switches a radio button off.
    void Set(bool state) { Set(state, instantTween); }

protected:
    using Toggles = std::vector<Handle<ToggleRules>>;

    /// `enabled`: where its class lists those that are.
    explicit ToggleRules(Toggles& enabled) : m_enabledToggles(enabled) {}

    static ToggleRules* FindActive(const Toggles& toggles, int group);
    static void Fade(UIWidget* sprite, bool isShown, bool atOnce);

    virtual void ShowSprites(bool state, bool atOnce) { Fade(activeSprite.Get(), state, atOnce); }
    virtual void Announce() = 0;
    void OnClick();

    void Enabled() override { m_enabledToggles.push_back(this); }
    void Disabled() override { std::erase(m_enabledToggles, Handle(this)); }
    void Start() override;

private:
    void Set(bool state, bool atOnce);
    void SwitchOthersOff();

    Toggles& m_enabledToggles;
    bool m_isOn = true;
    bool m_hasStarted = false;
};

/// What each class of toggles has for itself.
template <class Self>
class ToggleClass : public ToggleRules, public CurrentSender<Self>
{
public:
    /// The enabled ones, in the order of enabling.
    static std::vector<Self*> List()
    {
        std::vector<Self*> list;
        for (const Handle<ToggleRules>& toggle : EnabledToggles())
            list.push_back(static_cast<Self*>(toggle.Get()));
        return list;
    }
    /// The first of them in this group that is on; null when none is.
    static Self* GetActiveToggle(int group) { return static_cast<Self*>(FindActive(EnabledToggles(), group)); }

protected:
    ToggleClass() : ToggleRules(EnabledToggles()) {}

    static void DescribeToggle(ClassRecord<Self>& c)
    {
        c.Field("group", &Self::group);
        c.Field("activeSprite", &Self::activeSprite);
        c.Field("activeAnimation", &Self::activeAnimation);
        c.Field("startsActive", &Self::startsActive);
        c.Field("instantTween", &Self::instantTween);
        c.Field("optionCanBeNone", &Self::optionCanBeNone);
        c.Field("onChange", &Self::onChange);
        c.Computed("value", &Self::GetValue, &Self::SetValue);
        c.StaticProperty("list", &Self::List);
        c.StaticProperty("current", &Self::Current);
        c.Static("GetActiveToggle", &Self::GetActiveToggle);
        c.Method("OnClick", &ToggleClass::OnClick);
    }

    virtual void RunCallbacks() { onChange.Execute(); }

private:
    static Toggles& EnabledToggles()
    {
        static auto& toggles = *new Toggles;
        return toggles;
    }

    void Announce() final
    {
        if (this->Current())
            return;
        const typename CurrentSender<Self>::CurrentScope scope(static_cast<Self*>(this));
        RunCallbacks();
    }
};

class UIToggle final : public ToggleClass<UIToggle>
{
public:
    static void Describe(ClassRecord<UIToggle>& c) { DescribeToggle(c); }
};

}   // namespace engine
