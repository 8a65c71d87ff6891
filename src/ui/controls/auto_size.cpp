/*
 * Computes a size from the children and applies it to the rectangle. UpdateSize is the centre:
 * Start, layout rebuilds, scripts and fitted children all lead to it. It prepares the handles
 * through Init, lets FittedSize add up what SizeOfChild reports, sets the axes that are switched
 * on, and then passes the fit on to the parent. SetSize is a second way to size the rectangle,
 * from the preferred sizes of the layout group, and runs alone or at the end of a fit.
 */
#include "ui/controls/auto_size.h"

#include "engine/core/log.h"

namespace ui {

namespace {

/// None when nothing on the object has an opinion.
std::optional<Vector2> PreferredSizeOf(GameObject& object)
{
    auto isSource = [](Component* c) { return c->IsActiveAndEnabled() && dynamic_cast<LayoutSource*>(c); };
    if (std::ranges::none_of(object.Components(), isSource))
        return {};
    return Vector2{Layout::Measure(object, Axis::Horizontal).preferred,
                   Layout::Measure(object, Axis::Vertical).preferred};
}

}   // namespace

void AutoSize::Describe(ClassRecord<AutoSize>& c)
{
    c.Parent<LayoutBehaviour>();
    c.Field("autoVertical", &AutoSize::autoVertical);
    c.Field("autoHorizontal", &AutoSize::autoHorizontal);
    c.Field("rectTransform", &AutoSize::rectTransform);
    c.Field("layoutGrop", &AutoSize::layoutGrop);
    c.Field("parentAutoSize", &AutoSize::parentAutoSize);
    c.Field("offset_width", &AutoSize::offset_width);
    c.Field("offset_height", &AutoSize::offset_height);
    c.Field("is_set_size", &AutoSize::is_set_size);
    c.Field("maxWidth", &AutoSize::maxWidth);
    c.Field("minWidth", &AutoSize::minWidth);
    c.Method("UpdateSize", &AutoSize::UpdateSize);
    c.Method("SetSize", &AutoSize::SetSize);
    // Both names run the same full fit, since SetLayout ignores its axis.
    c.Method("SetLayoutHorizontal", [](AutoSize& self) { self.SetLayout(Axis::Horizontal); });
    c.Method("SetLayoutVertical", [](AutoSize& self) { self.SetLayout(Axis::Vertical); });
}

void AutoSize::Start()
{
    // A script or a fitted child may have called UpdateSize already, and then the first fit is
    // done.
    if (!init)
        UpdateSize();
}

void AutoSize::Init()
{
    if (std::exchange(init, true))
        return;
    if (!layoutGrop)
        layoutGrop = Object().Get<LayoutGroup>();
    if (!rectTransform)
        rectTransform = &GetRectTransform();
    // Unlike the two handles above, this one is replaced even if it was set before. Only a parent
    // given after the first fit stays.
    parentAutoSize = Object().Parent() ? Object().Parent()->Get<AutoSize>() : nullptr;
}

void AutoSize::SetLayout(Axis)
{
    // Rebuilds that come before the first fit are left out; Start makes up for them.
    if (init)
        UpdateSize();
}

Vector2 AutoSize::SizeOfChild(RectTransform& child) const
{
    auto* fitter = child.Object().Get<ContentSizeFitter>();
    for (Axis axis : BothAxes) {
        // The child's own fitter runs first, so that the size read below is up to date. It runs
        // only along the axes that are fitted here.
        if (fitter && Fits(axis)) {
            Layout::Measure(child.Object(), axis);
            fitter->SetLayout(axis);
        }
    }
    const std::optional<Vector2> preferred = PreferredSizeOf(child.Object());
    // The height alone decides, and for both axes. A child of 100x20 that prefers 80x30 counts as
    // 80x30, while one that prefers 200x20 stays at 100x20.
    return preferred && preferred->y > child.Size().y ? *preferred : child.Size();
}

Vector2 AutoSize::FittedSize() const
{
    Vector2 sum;
    int counted = 0;
    for (engine::Transform* child : Transform().Children()) {
        auto* rect = child->Object().Get<RectTransform>();
        if (!rect || !child->Object().IsActiveSelf())
            continue;
        const Vector2 size = SizeOfChild(*rect);
        ++counted;
        if (!LayoutElement::IsIgnored(child->Object()))
            sum += size;
    }
    if (Transform().ChildCount() == 0)
        sum = PreferredSizeOf(Object()).value_or(rectTransform->Size());
    if (layoutGrop)
        sum += {layoutGrop->padding.Total(Axis::Horizontal), layoutGrop->padding.Total(Axis::Vertical)};
    // Widths and heights are both summed, whatever the direction of the group. Three children of
    // 100x20 with a spacing of 5 and a total padding of 10 on each axis give 325x85 before the
    // offsets.
    if (const auto* line = dynamic_cast<const HorizontalOrVerticalLayoutGroup*>(layoutGrop.Get()))
        sum += Vector2::One() * (line->spacing * float(counted));
    return sum + Vector2{offset_width, offset_height};
}

void AutoSize::UpdateSize()
{
    Init();
    // The flag ends a fit that comes back here through a circle of parents.
    if (!rectTransform || std::exchange(m_isUpdating, true))
        return;
    RunLogged([&] {
        const Vector2 size = FittedSize();
        for (Axis axis : BothAxes) {
            if (Fits(axis))
                rectTransform->SetSizeWithCurrentAnchors(axis, Along(size, axis));
        }
        // Comes after the new size is set, because the parent's sums read it.
        if (parentAutoSize)
            parentAutoSize->UpdateSize();
        if (is_set_size)
            SetSize();
    });
    m_isUpdating = false;
}

void AutoSize::SetSize()
{
    if (!rectTransform || !layoutGrop)
        return;
    auto preferred = [&](Axis axis) {
        Layout::Measure(layoutGrop->Object(), axis);
        return layoutGrop->GetLayoutSizes(axis).preferred;
    };
    // maxWidth has to be set beforehand: at its default of 0, a group with a positive preferred
    // width is cut down to offset_width. With 300, a preferred 420 gives 300 and a measured
    // height, and a preferred 200 stays 200.
    const float width = preferred(Axis::Horizontal), most = float(maxWidth);
    rectTransform->SetSizeWithCurrentAnchors(Axis::Horizontal, std::min(width, most) + offset_width);
    float height = rectTransform->Size().y;
    if (width > most) {
        layoutGrop->SetLayout(Axis::Horizontal);   // texts wrap at the new width
        // Measured again after the horizontal layout, since the height depends on the width.
        // Rounding up keeps it from falling below what the group asks for.
        height = std::ceil(preferred(Axis::Vertical));
    } else if (is_set_size && !autoVertical) {
        return;   // the offset would be added to itself at every fit
    }
    rectTransform->SetSizeWithCurrentAnchors(Axis::Vertical, height + offset_height);
}

}   // namespace ui
