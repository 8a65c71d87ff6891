/*
 * Tweens a set of objects to a hover or pressed colour and back to their defaults. Pointer events
 * end in TweenTo, which sets the component up if needed, drops destroyed targets and starts a
 * tween on each one left. Joined components hold the same target list through a shared pointer,
 * but each keeps its own default colour.
 */
#include "ui/controls/toolkit/ui_button_color_ext.h"

#include "engine/core/log.h"
#include "engine/toolkit/events/ui_camera.h"
#include "engine/toolkit/tweens/color_tweens.h"

namespace ui {

namespace {

std::string HierarchyPath(const GameObject& object)
{
    return object.Parent() ? HierarchyPath(*object.Parent()) + "/" + object.Name() : object.Name();
}

}   // namespace

void UIButtonColorExt::Describe(ClassRecord<UIButtonColorExt>& c)
{
    c.Property("tweenTargets", &UIButtonColorExt::TweenTargets, &UIButtonColorExt::SetTweenTargets);
    c.Field("hover", &UIButtonColorExt::hover);
    c.Field("pressed", &UIButtonColorExt::pressed);
    c.Field("duration", &UIButtonColorExt::duration);
    c.Computed("defaultColor", &UIButtonColorExt::DefaultColor, &UIButtonColorExt::SetDefaultColor);
    c.Method("OnPress", &UIButtonColorExt::OnPress);
    c.Method("OnHover", &UIButtonColorExt::OnHover);
}

void UIButtonColorExt::Join(UIButtonColorExt& other)
{
    // The pointer is shared, not the list copied, so later joins and drops show in all members.
    m_targets = other.m_targets;
    m_targets->objects.push_back(&Object());
}

void UIButtonColorExt::Enabled()
{
    // The pointer may have moved away while this was disabled, so a highlight from before is
    // checked anew.
    if (m_isSetUp && m_isHighlighted)
        OnHover(UICamera::IsHighlighted(Object()));
}

void UIButtonColorExt::Disabled()
{
    // The thousands of labels of a long link go together: one walk does for all.
    if (!m_isSetUp || (m_targets.use_count() > 1 && std::exchange(m_targets->areStopped, true)))
        return;
    DropDestroyedTargets();
    for (const Handle<GameObject>& target : TweenTargets())
        TweenColor::StopAt(*target, DefaultColorOf(*target));
}

void UIButtonColorExt::SetUp()
{
    // The flag is set first, because disabling below can lead back here through DefaultColor.
    if (std::exchange(m_isSetUp, true))
        return;
    if (TweenTargets().empty())
        Join(*this);
    if (const std::optional<Color> own = TweenColor::ColorOf(Object())) {
        m_defaultColor = *own;
    } else {
        Log::Warning(HierarchyPath(Object()) + " has nothing for UIButtonColor to color");
        SetEnabled(false);
    }
}

Color UIButtonColorExt::DefaultColor()
{
    SetUp();
    return m_defaultColor;
}

void UIButtonColorExt::SetDefaultColor(const Color& color)
{
    // Set-up comes first, or a later one would overwrite this colour with the object's own.
    SetUp();
    m_defaultColor = color;
}

void UIButtonColorExt::OnPress(bool isPressed)
{
    if (!IsEnabled())
        return;
    // A release over the object goes back to the hover colour, not to the default.
    TweenTo(isPressed ? &pressed : UICamera::IsHighlighted(Object()) ? &hover : nullptr);
}

void UIButtonColorExt::OnHover(bool isOver)
{
    if (!IsEnabled())
        return;
    TweenTo(isOver ? &hover : nullptr);
    m_isHighlighted = isOver;
}

Color UIButtonColorExt::DefaultColorOf(const GameObject& target)
{
    auto* its = target.Get<UIButtonColorExt>();
    // A target with this component but another list counts as a plain object and gets the default
    // from here.
    return its && its->m_targets == m_targets ? its->DefaultColor() : m_defaultColor;
}

void UIButtonColorExt::TweenTo(const Color* color)
{
    SetUp();
    if (!IsEnabled())   // by its set-up
        return;
    m_targets->areStopped = false;
    DropDestroyedTargets();
    for (const Handle<GameObject>& target : TweenTargets()) {
        const Color own = DefaultColorOf(*target);   // in any case: it is noted when it is first asked for
        TweenColor::Begin(*target, duration, color ? *color : own);
    }
}

void UIButtonColorExt::DropDestroyedTargets()
{
    std::erase_if(m_targets->objects, [](const Handle<GameObject>& target) { return !target; });
}

}   // namespace ui
