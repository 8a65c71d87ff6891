/*
 * Walks the tree below an object to add children, shift depths and measure the space that widgets
 * take. Nothing is remembered between calls: what a call changes lives in the objects, widgets and
 * panels themselves. A new depth comes from a search for the highest one, and depth sums all pass
 * through one clamped addition.
 */
#include "engine/toolkit/widgets/ui_tools.h"

#include "engine/core/scene/subtree.h"
#include "engine/toolkit/widgets/ui_panel.h"

#include <climits>

namespace engine {

namespace {

int DepthSum(int a, int b)
{
    // Added in 64 bits, as an overflowing int sum is undefined. INT_MAX plus 1 stays INT_MAX, so
    // widgets at the limit end up sharing a depth.
    return static_cast<int>(std::clamp<std::int64_t>(std::int64_t(a) + b, INT_MIN, INT_MAX));
}

template <class F>
void ForEachWidget(const GameObject& object, bool includeInactive, const F& visit)
{
    object.VisitInChildren(ClassOf<UIWidget>(), includeInactive,
                           [&visit](Component& widget) { visit(static_cast<UIWidget&>(widget)); });
}

}   // namespace

void UITools::Describe(ClassRecord<UITools>& c)
{
    c.Static("AddChild", [](GameObject& parent, GameObject& source) { return &AddChild(parent, source); });
    c.Static("CalculateRelativeWidgetBounds", [](Arguments& in, Results& out) {
        const auto* relativeTo = in.Read<Transform*>(1);
        const Transform& content = Required<Transform>(in, 2);
        // A number as the third argument picks the overload with CountedWidgets; otherwise it is
        // read as the flag for inactive widgets.
        out.Push(in.Kind(3) == ValueKind::Number
                     ? CalculateRelativeWidgetBounds(relativeTo, content, in.Read<CountedWidgets>(3))
                     : CalculateRelativeWidgetBounds(relativeTo, content, in.Flag(3)));
    });
}

GameObject& UITools::AddChild(GameObject& parent, std::string name)
{
    GameObject& child = GameObject::Create(std::move(name), &parent);
    child.SetLayer(parent.Layer());
    return child;
}

GameObject& UITools::AddChild(GameObject& parent, const GameObject& source)
{
    GameObject& child = Instantiate(source, &parent);
    SetLayerOfTree(child, parent.Layer(), true);
    child.Transform().SetLocalPosition({});
    child.Transform().SetLocalRotation(Quaternion::Identity());
    child.Transform().SetLocalScale(Vector3::One());
    return child;
}

int UITools::MaxDepth(const GameObject& object, int least)
{
    ForEachWidget(object, true, [&](const UIWidget& widget) { least = std::max(least, widget.Depth()); });
    return least;
}

int UITools::NextDepth(const GameObject& object)
{
    // The -1 makes an empty tree start at 0, and so does one whose highest depth is -5; a highest
    // depth of 7 gives 8.
    return DepthSum(MaxDepth(object, -1), 1);
}

void UITools::AdjustDepth(const GameObject& object, int difference)
{
    ForEachWidget(object, true, [&](UIWidget& widget) { widget.SetDepth(DepthSum(widget.Depth(), difference)); });
}

int UITools::BringPanelsAbove(const GameObject& object, int depth)
{
    std::vector<UIPanel*> panels = object.GetAllInChildren<UIPanel>(true);
    // Stable, so panels of equal depth keep the order in which they were found. With `depth` 10,
    // panels at 5, 2 and 5 get 12, 11 and 13, and 13 is returned.
    std::ranges::stable_sort(panels, {}, &UIPanel::Depth);
    for (UIPanel* panel : panels)
        panel->SetDepth(depth = DepthSum(depth, 1));
    return depth;
}

Bounds UITools::CalculateRelativeWidgetBounds(const Transform* relativeTo, const Transform& content,
                                              CountedWidgets counted)
{
    const Matrix fromWorld = relativeTo ? relativeTo->WorldToLocal() : Matrix();
    std::optional<Bounds> bounds;
    // ActiveSelf has to visit inactive widgets too, since an object that is active itself may lie
    // below an inactive one. The test inside then drops the others.
    ForEachWidget(content.Object(), counted != CountedWidgets::ActiveInHierarchy, [&](UIWidget& widget) {
        if (!widget.IsEnabled() || (counted == CountedWidgets::ActiveSelf && !widget.Object().IsActiveSelf()))
            return;
        for (const Vector3& corner : widget.WorldCorners()) {
            const Vector3 point = fromWorld.TransformPoint(corner);
            // One NaN or infinite coordinate spoils the sum, so a single test covers all three.
            // Such a corner is left out and the rest still count.
            if (!IsFinite(point.x + point.y + point.z))
                continue;
            // Starts at the first usable corner and not at zero: corners from 10 to 20 would
            // otherwise give a box from 0 to 20.
            if (!bounds)
                bounds = Bounds{point, {}};
            bounds->Grow(point);
        }
    });
    return bounds.value_or(Bounds());
}

Bounds UITools::CalculateRelativeWidgetBounds(const Transform* relativeTo, const Transform& content,
                                              bool considerInactive)
{
    return CalculateRelativeWidgetBounds(relativeTo, content,
                                         considerInactive ? CountedWidgets::All : CountedWidgets::ActiveInHierarchy);
}

}   // namespace engine
