/*
 * Lets an object state its layout sizes by hand, or take the size that its sources ask for.
 * LayoutElement feeds its fields into Layout::SizesOf along with the object's other sources;
 * ContentSizeFitter reads the combined result and sets its own rectangle from it, one axis at a
 * time.
 */
#include "engine/canvas/layout/layout_element.h"

namespace engine {

void LayoutBehaviour::Describe(ClassRecord<LayoutBehaviour>& c)
{
    c.Parent<CanvasBehaviour>();
    // Starts at this object without climbing to an enclosing group, so the groups above aren't
    // laid out again.
    c.Method("RebuildNow", [](LayoutBehaviour& self) { Layout::RebuildNow(self.GetRectTransform()); });
}

void LayoutElement::Describe(ClassRecord<LayoutElement>& c)
{
    c.Parent<LayoutBehaviour>();
    DescribeSetting<&LayoutElement::ignoreLayout>(c, "ignoreLayout");
    DescribeSetting<&LayoutElement::minWidth>(c, "minWidth");
    DescribeSetting<&LayoutElement::minHeight>(c, "minHeight");
    DescribeSetting<&LayoutElement::preferredWidth>(c, "preferredWidth");
    DescribeSetting<&LayoutElement::preferredHeight>(c, "preferredHeight");
    DescribeSetting<&LayoutElement::flexibleWidth>(c, "flexibleWidth");
    DescribeSetting<&LayoutElement::flexibleHeight>(c, "flexibleHeight");
    DescribeSetting<&LayoutElement::layoutPriority>(c, "layoutPriority");
}

// A disabled element counts as absent, so its flag has no effect.
bool LayoutElement::IsIgnored(const GameObject& object)
{
    const auto* element = object.Get<LayoutElement>();
    return element && element->IsEnabled() && element->ignoreLayout;
}

LayoutSizes LayoutElement::GetLayoutSizes(Axis axis)
{
    return axis == Axis::Horizontal ? LayoutSizes{minWidth, preferredWidth, flexibleWidth}
                                    : LayoutSizes{minHeight, preferredHeight, flexibleHeight};
}

void ContentSizeFitter::Describe(ClassRecord<ContentSizeFitter>& c)
{
    c.Parent<LayoutBehaviour>();
    DescribeSetting<&ContentSizeFitter::horizontalFit>(c, "horizontalFit");
    DescribeSetting<&ContentSizeFitter::verticalFit>(c, "verticalFit");
}

// Relies on inputs that are already calculated, as they are when a rebuild calls SetLayout. The
// preferred size is never below the minimum here: 40 and 30 give 40 in either mode.
float ContentSizeFitter::FittedLength(Axis axis) const
{
    const FitMode fit = axis == Axis::Horizontal ? horizontalFit : verticalFit;
    const Vector2 size = GetRectTransform().Size();
    if (fit == FitMode::Unconstrained)
        return Along(size, axis);
    const LayoutSizes sizes = Layout::SizesOf(Object(), axis);
    return fit == FitMode::MinSize ? sizes.minimum : sizes.preferred;
}

void ContentSizeFitter::SetLayout(Axis axis)
{
    // An unconstrained axis is left untouched, not set to its present length, so whatever else
    // sizes it keeps control.
    if ((axis == Axis::Horizontal ? horizontalFit : verticalFit) != FitMode::Unconstrained)
        GetRectTransform().SetSizeWithCurrentAnchors(axis, FittedLength(axis));
}

}   // namespace engine
