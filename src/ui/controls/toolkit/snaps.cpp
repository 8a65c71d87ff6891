/*
 * Fits objects to the rectangle of a container: UIResizedSnap by a widget's size, UIScaledSnap by
 * its scale and place, UIBoundsAnchor by its place alone. The base class decides when to do so,
 * and FindContainerRect turns a widget, a panel or a plain object into a flat box plus the space
 * it is measured in, from which ToWorld leads out. With runOnlyOnce the component disables itself
 * after the first placement, and later changes of the screen's size call Reposition. Without a
 * container only UIBoundsAnchor acts, using its camera's picture.
 */
#include "ui/controls/toolkit/snaps.h"

#include "engine/animation/animation.h"
#include "engine/toolkit/widgets/ui_panel.h"
#include "engine/toolkit/widgets/ui_root.h"
#include "engine/toolkit/widgets/ui_tools.h"

namespace ui {

namespace {

Box2 Flat(const Bounds& bounds)
{
    return {{bounds.Min().x, bounds.Min().y}, {bounds.Max().x, bounds.Max().y}};
}

/// A finite point of the world may be none below a parent of a tiny scale.
void PlaceIfFinite(Transform& moved, const Vector3& world)
{
    const Vector3 local = moved.Parent() ? moved.Parent()->InverseTransformPoint(world) : world;
    // An object already in place isn't written to, so a follower at rest changes nothing from
    // frame to frame.
    if (IsFinite(local) && !Identical(world, moved.Position()))
        moved.SetLocalPosition(local);
}

/// Bounds come by way of the world, which is a little off: halves would go up in one frame and down in the next.
Vector2 Whole(Vector2 point)
{
    // Rounding to two places first brings 10.4998 and 10.5001 both to 10.5, so they end at the
    // same whole number.
    return {float(Round(Round(point.x, 2))), float(Round(Round(point.y, 2)))};
}

}   // namespace

void ContainerFollower::Describe(ClassRecord<ContainerFollower>& c)
{
    c.Field("container", &ContainerFollower::container);
    c.Field("runOnlyOnce", &ContainerFollower::runOnlyOnce);
    c.Method("Reposition", &ContainerFollower::Reposition);
}

void ContainerFollower::Created()
{
    // Added here and kept until the end, because Update disables the component when runOnlyOnce is
    // set and the event must still arrive. Before the start there is nothing to do:
    // UIBoundsAnchor, for one, may not have its camera yet.
    m_listening = UIRoot::ScreenResized().Add([this] {
        if (m_hasStarted && runOnlyOnce && !Rests())
            Reposition();
    });
}

void ContainerFollower::Start()
{
    m_hasStarted = true;
    Update(0);
}

void ContainerFollower::Update(float)
{
    // Returns before the component is disabled, so a rest doesn't use up the single run.
    if (Rests())
        return;
    Reposition();
    if (runOnlyOnce)
        SetEnabled(false);
}

void ContainerFollower::Destroyed()
{
    // The listener holds a bare `this`, which must not outlive the component.
    UIRoot::ScreenResized().Remove(m_listening);
}

Vector3 ContainerFollower::ContainerRect::ToWorld(Vector2 point) const
{
    return space ? space->TransformPoint({point.x, point.y, 0}) : Vector3{point.x, point.y, 0};
}

std::optional<ContainerFollower::ContainerRect> ContainerFollower::FindContainerRect() const
{
    if (!container)
        return std::nullopt;
    const engine::Transform* parent = container->Transform().Parent();
    if (auto* widget = container->Get<UIWidget>()) {
        const Corners corners = widget->WorldCorners();
        auto inParent = [&](const Vector3& corner) { return parent ? parent->InverseTransformPoint(corner) : corner; };
        // Starts as a point on the first corner; a box started at zero would take in the parent's
        // origin as well. A turned widget yields the upright box around its corners.
        Bounds bounds{inParent(corners[0]), {}};
        for (const Vector3& corner : corners)
            bounds.Grow(inParent(corner));
        return ContainerRect{Flat(bounds), parent};
    }
    if (auto* panel = container->Get<UIPanel>()) {
        // Unlike the panel's own box, that screen moves with the panel, which may still be sliding in.
        const Box2 box = panel->HasClipping() ? panel->LocalBox() : UIRoot::ScreenAroundZero(Object());
        // Measured in the panel's own space, unlike the other two cases, which use that of the
        // container's parent.
        return ContainerRect{box, &panel->Transform()};
    }
    return ContainerRect{Flat(UITools::CalculateRelativeWidgetBounds(parent, container->Transform())), parent};
}

std::optional<ContainerFollower::ContainerRect> ContainerFollower::FindRectToCover() const
{
    const std::optional<ContainerRect> rect = FindContainerRect();
    // Turns away a box of 0 by 0, as there is nothing to cover, and sizes that aren't finite.
    return rect && rect->box.Size() != Vector2() && IsFinite(rect->box.Size()) ? rect : std::nullopt;
}

void ContainerFollower::MoveTo(const Vector3& world)
{
    // Keeps the object's own z, so following a container doesn't change its depth.
    PlaceIfFinite(Transform(), {world.x, world.y, Object().Position().z});
}

void UIResizedSnap::Reposition()
{
    auto* widget = Object().Get<UIWidget>();
    const std::optional<ContainerRect> rect = widget ? FindRectToCover() : std::nullopt;
    if (!rect)
        return;
    const engine::Transform* parent = Transform().Parent();
    auto inParent = [&](Vector2 point) {
        return parent ? parent->InverseTransformPoint(rect->ToWorld(point)) : rect->ToWorld(point);
    };
    // Both corners go through the world into the parent's space, where SetRect is given them. A
    // box 200 wide in the world becomes 100 wide below a parent of scale 2.
    const Vector3 low = inParent(rect->box.min), size = inParent(rect->box.max) - low;
    widget->SetRect(low.x, low.y, size.x, size.y);
}

void UIScaledSnap::Reposition()
{
    auto* widget = Object().Get<UIWidget>();
    const std::optional<ContainerRect> rect = widget ? FindRectToCover() : std::nullopt;
    if (!rect)
        return;
    // A box of 400 by 300 around a widget of 200 by 100 gives the scale (2, 3, 1). A widget
    // without width or height gives infinity or NaN, and the test below keeps the old scale.
    const Vector3 scale{rect->box.Size().x / float(widget->Width()), rect->box.Size().y / float(widget->Height()), 1};
    if (IsFinite(scale) && scale != Transform().LocalScale())
        Transform().SetLocalScale(scale);
    MoveTo(rect->ToWorld(Whole(rect->box.At({0.5f, 0.5f}))));
}

void UIBoundsAnchor::Describe(ClassRecord<UIBoundsAnchor>& c)
{
    c.Parent<ContainerFollower>();
    c.Field("uiCamera", &UIBoundsAnchor::uiCamera);
    c.Field("side", &UIBoundsAnchor::side);
    c.Field("boundsPivot", &UIBoundsAnchor::boundsPivot);
    c.Field("relativeOffset", &UIBoundsAnchor::relativeOffset);
    c.Field("pixelOffset", &UIBoundsAnchor::pixelOffset);
    c.Field("widgetContainer", &UIBoundsAnchor::widgetContainer).Hidden();
}

void UIBoundsAnchor::Start()
{
    // Used only when no container is set; the exchange empties the field, so the hand-over happens
    // once.
    if (!container && widgetContainer)
        container = &std::exchange(widgetContainer, nullptr)->Object();
    if (!uiCamera)
        uiCamera = UIViewer::CameraOf(Object().Layer());
    // Comes last because it places the object at once, and that needs the container and the camera
    // found above.
    ContainerFollower::Start();
}

// While an animation plays, it may be moving this very object, and placing it would work against
// that.
bool UIBoundsAnchor::Rests() const
{
    const auto* animation = Object().Get<Animation>();
    return animation && animation->IsEnabled() && animation->IsPlaying();
}

void UIBoundsAnchor::Reposition()
{
    const std::optional<ContainerRect> rect = FindContainerRect();
    if (!rect && !uiCamera)
        return;
    // Fractions of the box, indexed by `side`: clockwise from the low corner, with the centre
    // last. An index past the end is held to the centre.
    constexpr Vector2 parts[] = {{0, 0},    {0, 0.5f}, {0, 1},    {0.5f, 1},   {1, 1},
                                 {1, 0.5f}, {1, 0},    {0.5f, 0}, {0.5f, 0.5f}};
    const Box2 box = rect ? rect->box : Box2::Of(uiCamera->PixelRect());
    // In a box from (0, 0) to (800, 600), the part (1, 1) with relativeOffset (-0.1, 0) and
    // pixelOffset (-10, 0) gives (710, 600).
    const Vector2 anchor =
        box.At(parts[std::min<std::size_t>(std::size_t(side), std::size(parts) - 1)] + relativeOffset) + pixelOffset;
    // Where the chosen point of the object's own content lies, seen from its origin. Subtracting
    // it brings that point, not the origin, onto the anchor.
    const Vector2 pivot =
        Flat(UITools::CalculateRelativeWidgetBounds(&Transform(), Transform())).At(PivotOffset(boundsPivot));
    if (rect)
        return MoveTo(rect->ToWorld(Whole(anchor - pivot)));

    // The pivot is measured in units, the picture in pixels.
    const Vector3 own = uiCamera->WorldToScreen(Object().Position());
    // The difference of two projected points is the pivot in pixels: at 2 pixels per unit, (50,
    // 20) becomes (100, 40).
    const Vector3 toPivot = uiCamera->WorldToScreen(Transform().TransformPoint({pivot.x, pivot.y, 0})) - own;
    const Vector2 exact = anchor - Vector2{toPivot.x, toPivot.y}, pixel = uiCamera->orthographic ? Whole(exact) : exact;
    // own.z is the object's present distance from the camera, so it moves across the picture but
    // not in depth. With a perspective camera the point isn't rounded.
    PlaceIfFinite(Transform(), uiCamera->ScreenToWorld({pixel.x, pixel.y, own.z}));
}

}   // namespace ui
