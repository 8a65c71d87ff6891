/*
 * Keeps a panel's clip region and uses it three ways: as scissor and clip shapes for drawing, as a
 * visibility test, and as limits for moved content. The region is stored in the panel's own space,
 * so code that combines panels walks up through ParentPanel and carries points or boxes from one
 * space to another. While enabled, a panel is registered with ToolkitUpdate. UpdateDrawCalls first
 * refreshes the content and then shows it with what View has worked out.
 */
#include "engine/toolkit/widgets/ui_panel.h"

#include "engine/toolkit/widgets/toolkit_update.h"
#include "engine/toolkit/widgets/ui_root.h"
#include "engine/toolkit/widgets/ui_tools.h"

namespace engine {

namespace {

// The four corners are transformed before z is dropped, so a turned rectangle gets a larger box: a
// unit square turned by 45 degrees gives one about 1.41 wide.
Box2 BoxAround(const Corners& corners, const Matrix& matrix = {})
{
    Box2 box = Box2::Empty();
    for (const Vector3& corner : corners) {
        const Vector3 point = matrix.TransformPoint(corner);
        box.Grow({point.x, point.y});
    }
    return box;
}

// The tolerance is relative to the diagonal, so small scales don't pass by accident: at a scale of
// 0.002 a skew of 2e-7 is still accepted. A quarter turn has a diagonal near zero and fails.
bool IsUpright(const Matrix& m)
{
    constexpr float tolerance = 1e-4f;
    return std::abs(m(1, 0)) <= tolerance * std::abs(m(0, 0)) && std::abs(m(0, 1)) <= tolerance * std::abs(m(1, 1));
}

/// The shortest way of a stretch into the limits; of a longer one, over them.
float WayInto(float min, float max, float least, float most)
{
    // With limits 0 to 10, a stretch from 5 to 15 gives -5 and -5, so it moves by -5; one from 2
    // to 6 gives -2 and 4, so it stays. The longer one from 3 to 33 gives -3 and -23 and moves by
    // -3. Min and max order the bounds, as std::clamp needs.
    const float toLeast = least - min, toMost = most - max;
    return std::clamp(0.0f, std::min(toLeast, toMost), std::max(toLeast, toMost));
}

std::vector<Vector3> CornerList(const Corners& corners)
{
    return {corners.begin(), corners.end()};
}

Corners CornersOfList(const std::vector<Vector3>& list)
{
    // Entries past the fourth are ignored.
    if (list.size() < 4)
        throw std::invalid_argument("4 corners expected, found " + ToText(list.size()));
    return {list[0], list[1], list[2], list[3]};
}

}   // namespace

void UIPanel::Describe(ClassRecord<UIPanel>& c)
{
    c.Parent<UIRect>();
    c.Property("depth", &UIPanel::Depth, &UIPanel::SetDepth);
    // Plain fields: writing them doesn't raise onClipMove, unlike the region and the offset below.
    c.Field("clipping", &UIPanel::clipping);
    c.Field("clipSoftness", &UIPanel::clipSoftness);
    c.Field("clipTexture", &UIPanel::clipTexture);
    c.Property("clipRegion", &UIPanel::ClipRegion, &UIPanel::SetClipRegion);
    c.Property("clipOffset", &UIPanel::ClipOffset, &UIPanel::SetClipOffset);
    c.Property("finalClipRegion", &UIPanel::FinalClipRegion);
    c.Property("parentPanel", &UIPanel::ParentPanel);
    c.Property("drawCallCount", [](UIPanel& panel) { return static_cast<int>(panel.DrawCalls().size()); });
    c.Method("getClipRect", [](UIPanel& panel) {
        const std::optional<Corners> corners = panel.getClipRect();
        return corners ? std::optional(CornerList(*corners)) : std::nullopt;
    });
    c.Static("RectCross", [](std::vector<Vector3> a, std::vector<Vector3> b) {
        return CornerList(RectCross(CornersOfList(a), CornersOfList(b)));
    });
    c.Method("ConstrainTargetToBounds", &UIPanel::ConstrainTargetToBounds);
}

// A panel that is being destroyed is passed over, so its widgets already find the next one further
// up.
UIPanel* UIPanel::Above(const GameObject* object)
{
    for (; object; object = object->Parent()) {
        if (auto* panel = object->Get<UIPanel>(); panel && !panel->m_isGone)
            return panel;
    }
    return nullptr;
}

bool UIPanel::IsDrawnBefore(const UIPanel& other) const
{
    return std::pair(m_depth, InstanceId()) < std::pair(other.m_depth, other.InstanceId());
}

void UIPanel::SetClipRegion(const Vector4& region)
{
    // A NaN or an infinity in one component reaches the sum, so one test covers all four. An
    // unchanged region raises no event.
    if (!IsFinite(region.x + region.y + region.z + region.w) || Identical(region, m_clipRegion))
        return;
    m_clipRegion = region;
    onClipMove(*this);
}

void UIPanel::SetClipOffset(Vector2 offset)
{
    if (!IsFinite(offset.x + offset.y) || Identical(offset, m_clipOffset))
        return;
    m_clipOffset = offset;
    onClipMove(*this);
}

Vector4 UIPanel::FinalClipRegion() const
{
    return m_clipRegion + Vector4{m_clipOffset.x, m_clipOffset.y, 0, 0};
}

// The default region of 300 by 200 around zero gives the box from (-150, -100) to (150, 100).
Box2 UIPanel::ClipBox() const
{
    const Vector4 region = FinalClipRegion();
    return Box2::Of({region.x - region.z / 2, region.y - region.w / 2, region.z, region.w});
}

// With a camera, this is its picture at the panel's distance, brought into the panel's space.
// Without one, the box lies around zero, wherever the panel is.
Box2 UIPanel::ScreenBox() const
{
    if (const Camera* camera = UIViewer::CameraOf(Object().Layer()))
        return BoxAround(UIViewer::PictureCorners(*camera, Transform().Position()), Transform().WorldToLocal());
    return UIRoot::ScreenAroundZero(Object());
}

Box2 UIPanel::LocalBox()
{
    return HasClipping() ? ClipBox() : ScreenBox();
}

// Uses the clip region even when clipping is off, so anchors move the region and not the screen
// box of LocalBox.
Box2 UIPanel::PlaceInParent()
{
    const Vector2 position{Transform().LocalPosition().x, Transform().LocalPosition().y};
    return {ClipBox().min + position, ClipBox().max + position};
}

// The inverse of PlaceInParent; the offset is kept and the region takes up the difference. With
// position (100, 0) and offset (0, 50), a box from (0, 0) to (200, 100) gives a region centred on
// (0, 0). Sides that have crossed give a size of 0.
void UIPanel::Place(const Box2& box)
{
    const Vector2 position{Transform().LocalPosition().x, Transform().LocalPosition().y};
    const Vector2 center = box.At({0.5f, 0.5f}) - position - m_clipOffset;
    SetClipRegion({center.x, center.y, std::max(box.Size().x, 0.0f), std::max(box.Size().y, 0.0f)});
}

std::optional<Corners> UIPanel::getClipRect()
{
    UIPanel* clipper = this;
    while (clipper && !clipper->HasClipping())
        clipper = clipper->ParentPanel();
    if (!clipper)
        return {};
    // One parent is taken into account, not the whole chain. If it has no clipping, its corners
    // are those of the screen.
    UIPanel* parent = clipper->ParentPanel();
    return parent ? RectCross(clipper->WorldCorners(), parent->WorldCorners()) : clipper->WorldCorners();
}

// Reads the bottom left and top right corners alone. Rectangles that merely touch count as apart:
// 0 to 10 and 10 to 20 give zeros.
Corners UIPanel::RectCross(const Corners& a, const Corners& b)
{
    if (a[2].x <= b[0].x || b[2].x <= a[0].x || a[2].y <= b[0].y || b[2].y <= a[0].y)
        return {};
    const float left = std::max(a[0].x, b[0].x), right = std::min(a[2].x, b[2].x);
    const float bottom = std::max(a[0].y, b[0].y), top = std::min(a[2].y, b[2].y);
    return {{{left, bottom, 0}, {left, top, 0}, {right, top, 0}, {right, bottom, 0}}};
}

bool UIPanel::IsVisible(const Vector3& worldPoint) const
{
    for (const UIPanel* panel = this; panel; panel = panel->ParentPanel()) {
        if (!panel->HasClipping())
            continue;
        const Vector3 point = panel->Transform().InverseTransformPoint(worldPoint);
        if (!panel->ClipBox().Contains({point.x, point.y}))
            return false;
    }
    return true;
}

// Tests the box around the widget in the space of each clipping panel, one panel at a time, so for
// turned widgets the answer leans towards visible.
bool UIPanel::IsVisible(UIWidget& widget) const
{
    const Corners corners = widget.WorldCorners();
    for (const UIPanel* panel = this; panel; panel = panel->ParentPanel()) {
        if (panel->HasClipping() &&
            !BoxAround(corners, panel->Transform().WorldToLocal()).Intersection(panel->ClipBox()).HasArea())
            return false;
    }
    return true;
}

Vector2 UIPanel::CalculateConstrainOffset(const Box2& box)
{
    // With a softness of 10, a region from -150 to 150 leaves -140 to 140, and a box from 120 to
    // 160 moves by -20.
    const Vector2 margin = clipping == UIClipping::SoftClip ? clipSoftness : Vector2();
    const Box2 whole = LocalBox(), limits{whole.min + margin, whole.max - margin};
    return {WayInto(box.min.x, box.max.x, limits.min.x, limits.max.x),
            WayInto(box.min.y, box.max.y, limits.min.y, limits.max.y)};
}

bool UIPanel::ConstrainTargetToBounds(engine::Transform& target)
{
    const Bounds bounds = UITools::CalculateRelativeWidgetBounds(&Transform(), target);
    if (Identical(bounds.extents, {}))
        return false;
    const Vector2 way = CalculateConstrainOffset({{bounds.Min().x, bounds.Min().y}, {bounds.Max().x, bounds.Max().y}});
    // Written as a negated comparison so that NaN ends here too; the second test stops infinity.
    if (!(way.Length() > 0.01f) || !IsFinite(way.Length()))
        return false;
    // The way is in the panel's units; TransformVector turns and scales it into the world without
    // adding the panel's position.
    target.SetPosition(target.Position() + Transform().TransformVector({way.x, way.y, 0}));
    return true;
}

void UIPanel::Created()
{
    // The new panel takes over widgets that the parent has drawn so far, so the parent has to
    // collect its own again.
    if (UIPanel* parent = ParentPanel())
        parent->m_content.MarkTree();
}

void UIPanel::Enabled()
{
    UIRect::Enabled();
    ToolkitUpdate::Add(*this);
}

void UIPanel::Disabled()
{
    ToolkitUpdate::Remove(*this);
    m_content.Release();
}

void UIPanel::Destroyed()
{
    // Set before the tree is marked, so that a search through Above no longer ends at this panel.
    m_isGone = true;
    if (Object().IsActive())
        ToolkitUpdate::MarkTree(Object());
}

// The early returns give a view that isn't shown; isShown is set when all panels have been passed.
PanelView UIPanel::View() const
{
    PanelView view{.layer = Object().Layer(), .toWorld = Transform().LocalToWorld()};
    // Any broken element of the matrix shows up in this one point.
    const Vector3 probe = view.toWorld.TransformPoint(Vector3::One());
    if (!IsFinite(probe.x + probe.y + probe.z))
        return {};
    for (const UIPanel* panel = this; panel; panel = panel->ParentPanel()) {
        if (!panel->HasClipping())
            continue;
        const Box2 box = panel->ClipBox();
        const Matrix& toWorld = panel->Transform().LocalToWorld();
        // The scissor is kept in this panel's space, so boxes from above go through the world into
        // it.
        const Box2 here = panel == this ? box : box.Transformed(view.toWorld.AffineInverse() * toWorld);
        view.scissor = view.scissor ? view.scissor->Intersection(here) : here;
        if (!view.scissor->HasArea())
            return {};
        const Vector2 softness = panel->clipping == UIClipping::SoftClip ? panel->clipSoftness : Vector2();
        // A scissor alone does for a hard, upright clip. Softness or a turned panel needs a clip
        // shape as well, and a mask without a texture is treated like a hard clip.
        if (panel->clipping == UIClipping::TextureMask && panel->clipTexture)
            view.clips.AddMask(box, toWorld.AffineInverse(), *panel->clipTexture);
        else if (softness.x > 0 || softness.y > 0 || !IsUpright(toWorld) || !IsUpright(view.toWorld))
            view.clips.AddSoft(box, toWorld.AffineInverse(), softness);
    }
    view.isShown = true;
    return view;
}

void UIPanel::UpdateDrawCalls(int& renderQueue, bool checkSources)
{
    if (Object().Get<UIPanel>() != this)
        return m_content.Release();   // the first panel of an object has its widgets
    const float alpha = FinalAlpha();
    // Comes before the test for draw calls, because it decides which there are.
    m_content.Update(Object(), alpha, checkSources);
    if (!IsActiveAndEnabled())
        return m_content.Release();   // by whoever heard of a widget's error
    // A panel too faint to see still calls Show, with a hidden view, so that its earlier draw
    // calls don't stay on screen.
    if (!DrawCalls().empty())
        m_content.Show(alpha > PanelView::FaintestAlpha ? View() : PanelView(), renderQueue);
}

}   // namespace engine
