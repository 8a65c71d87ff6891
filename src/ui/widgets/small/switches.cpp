/*
 * Switches objects by a toggle, a start-up flag or the shape of the screen, and ends others when
 * their time is up. The first three go through one helper, which gives one list the wanted state
 * and a second list the opposite. The timed ones note the time when they are enabled and compare
 * it in each update.
 */
#include "ui/widgets/small/switches.h"

#include "engine/canvas/controls/toggle.h"
#include "engine/core/frame.h"
#include "engine/core/scene/layers.h"
#include "engine/device/screen.h"

namespace ui {

namespace {

/// Takes copies: the steps that it runs may change or destroy the lists' owner.
void SwitchObjects(std::vector<Handle<GameObject>> following, std::vector<Handle<GameObject>> opposite, bool isOn)
{
    for (const Handle<GameObject>& object : following) {
        // Tested right before its use, since switching an earlier object may have destroyed this
        // one.
        if (object)
            object->SetActive(isOn);
    }
    // Runs second, so an object that is in both lists ends up in the opposite state.
    for (const Handle<GameObject>& object : opposite) {
        if (object)
            object->SetActive(!isOn);
    }
}

}   // namespace

void QGUIToggleObjects::Describe(ClassRecord<QGUIToggleObjects>& c)
{
    c.Field("activate", &QGUIToggleObjects::activate);
    c.Field("deactivate", &QGUIToggleObjects::deactivate);
}

void QGUIToggleObjects::Created()
{
    auto* toggle = Object().Get<Toggle>();
    if (!toggle)
        throw std::logic_error("QGUIToggleObjects: " + Object().Name() + " has no Toggle");
    toggle->onValueChanged->Add([self = Handle<QGUIToggleObjects>(this)](bool isOn) {
        if (self)
            self->Apply(isOn);
    });
    // The listener hears only of later changes, so the present state is applied here.
    Apply(toggle->IsOn());
}

void QGUIToggleObjects::Apply(bool isOn)
{
    // A change that comes while this is disabled is passed over; enabling it again applies nothing
    // until the toggle changes once more.
    if (IsEnabled())
        SwitchObjects(activate, deactivate, isOn);
}

void UIEvaluation::Describe(ClassRecord<UIEvaluation>& c)
{
    c.StaticProperty("EvaluationMode", [] { return m_EvaluationMode; });
    c.Field("show", &UIEvaluation::show);
    c.Field("objects", &UIEvaluation::objects);
}

void UIEvaluation::Start()
{
    if (!m_EvaluationMode)
        return;
    const std::vector<Handle<GameObject>> targets =
        objects.empty() ? std::vector{Handle<GameObject>(&Object())} : objects;
    for (const Handle<GameObject>& object : targets) {
        // The layer is set before the switching, so steps that run on activation find the new one.
        if (object)
            object->SetLayer(show ? Layers::UI : Layers::Invisible);
    }
    SwitchObjects(targets, {}, show);
}

void ScreenOrientationSelector::Describe(ClassRecord<ScreenOrientationSelector>& c)
{
    c.Name("ScreenOrientationSelector", "OzmicAssist.ScreenOrientationSelector");
    c.Field("landscapeElements", &ScreenOrientationSelector::landscapeElements);
    c.Field("portraitElements", &ScreenOrientationSelector::portraitElements);
}

void ScreenOrientationSelector::Update(float)
{
    // A square screen, say 1080 by 1080, counts as portrait.
    const Orientation now = Screen::Height() >= Screen::Width() ? Orientation::Portrait : Orientation::Landscape;
    // Empty at first, so the first update always switches; after that only a turn of the screen
    // does.
    if (std::exchange(m_orientation, now) != now)
        SwitchObjects(landscapeElements, portraitElements, now == Orientation::Landscape);
}

void UISelfDestory::Describe(ClassRecord<UISelfDestory>& c)
{
    c.Field("_LifeTime", &UISelfDestory::_LifeTime);
}

void UISelfDestory::Enabled()
{
    _BornTime = Time::Now();
}

void UISelfDestory::Update(float)
{
    // Enabled at 10 with a lifetime of 1, it goes in the first update later than 11.
    if (_LifeTime > 0 && Time::Now() - _BornTime > _LifeTime)
        Destroy(&Object());
}

void UISelfDeactive::Describe(ClassRecord<UISelfDeactive>& c)
{
    c.Field("_LifeTime", &UISelfDeactive::_LifeTime);
}

void UISelfDeactive::Enabled()
{
    _BornTime = Time::Now();
}

void UISelfDeactive::Update(float)
{
    // Zero is no exception here: the object goes in the first update in which time has moved on.
    if (Time::Now() - _BornTime > _LifeTime)
        Object().SetActive(false);
}

}   // namespace ui
