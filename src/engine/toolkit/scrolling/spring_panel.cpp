/*
 * Pulls a panel toward a target by a share of the remaining way each frame, and reports the start,
 * the steps and the arrival. Begin sets the spring up and switches it on; Update then moves the
 * panel through UIScrollView::MovePanel until it arrives. Callbacks may destroy the spring, so
 * Update asks IsDestroyed between its last steps.
 */
#include "engine/toolkit/scrolling/spring_panel.h"

#include "engine/core/frame.h"
#include "engine/toolkit/scrolling/ui_scroll_view.h"

namespace engine {

void SpringPanel::Describe(ClassRecord<SpringPanel>& c)
{
    c.Field("target", &SpringPanel::target);
    c.Field("strength", &SpringPanel::strength);
    c.Field("onFinished", &SpringPanel::onFinished);
    c.Static("Begin", &SpringPanel::Begin);
    c.StaticProperty("current", &SpringPanel::Current);
}

SpringPanel* SpringPanel::Begin(GameObject& object, const Vector3& target, float strength)
{
    const Handle<SpringPanel> spring = &object.GetOrAdd<SpringPanel>();
    spring->target = target;
    spring->strength = strength;
    spring->SetEnabled(true);
    if (auto* view = object.Get<UIScrollView>())
        view->EndGlide();
    spring->Report(Started, target);
    return spring.Get();
}

void SpringPanel::Report(Progress progress, Vector3 position)
{
    const CurrentScope scope(this);
    // The copy stays whole when the callback replaces onFinishedEx or destroys the spring.
    if (const auto callback = onFinishedEx)
        callback(progress, position);
}

void SpringPanel::Update(float)
{
    const Vector3 before = Transform().LocalPosition();
    // With strength 10 and a frame of 0.1 seconds the share is 1 - e^-1, about 0.63, so 63 of 100
    // units are done.
    const float share = 1 - std::exp(-strength * Time::UnscaledDelta());
    Vector3 position = Lerp(before, target, share);
    if (!IsFinite(position))
        return SetEnabled(false);
    // Far down a long list the last steps are too small for a float.
    const bool hasArrived = (target - position).SquaredLength() < 0.01f || (share > 0 && Identical(position, before));
    if (hasArrived) {
        position = target;
        // Switched off before the callbacks, so that one of them can start the spring again.
        SetEnabled(false);
    }

    UIScrollView::MovePanel(Object(), position - before);
    if (auto* view = IsDestroyed() ? nullptr : Object().Get<UIScrollView>())
        view->UpdateScrollbars(false);
    if (hasArrived && !IsDestroyed())
        Notify(onFinished);
    if (!IsDestroyed())
        Report(hasArrived ? Arrived : Moved, position);
}

}   // namespace engine
