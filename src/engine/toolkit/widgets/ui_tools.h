#pragma once

#include "engine/toolkit/widgets/ui_widget.h"

namespace engine {

/// Which widgets of a tree count.
enum class CountedWidgets
{
    All,
    ActiveSelf,   // those whose own object is active
    ActiveInHierarchy
};

/// Operations on trees of widgets.
struct UITools
{
    static void Describe(ClassRecord<UITools>& c);

    /// A new object below `parent`, on its layer, with a neutral pose.
    static GameObject& AddChild(GameObject& parent, std::string name);
    /// The same for a copy of an object or a template; all of the copy gets the layer.
    static GameObject& AddChild(GameObject& parent, const GameObject& source);
    /// A new child with a widget that lies on top of those below `parent`.
    template <class T>
    static T& AddWidget(GameObject& parent, std::string name)
    {
        const int depth = NextDepth(parent);
        T& widget = AddChild(parent, std::move(name)).Add<T>();
        widget.SetDepth(depth);
        return widget;
    }

    /// The highest depth of the widgets on the object and below, inactive ones too; `least` when none is higher.
    static int MaxDepth(const GameObject& object, int least);
    /// One above that; 0 at least.
    static int NextDepth(const GameObject& object);
    /// Adds to the depth of each of them.
    static void AdjustDepth(const GameObject& object, int difference);
    /// The panels on the object and below, inactive ones too, get the depths from `depth` + 1 on, in their present
    /// order. Returns the last one given.
    static int BringPanelsAbove(const GameObject& object, int depth);

    /// Around the enabled widgets on `content` and below, in the space of `relativeTo` (null: the world). Without any,
    /// an empty box at zero.
    static Bounds CalculateRelativeWidgetBounds(const Transform* relativeTo, const Transform& content,
                                                CountedWidgets counted = CountedWidgets::ActiveInHierarchy);
    static Bounds CalculateRelativeWidgetBounds(const Transform* relativeTo, const Transform& content,
                                                bool considerInactive);
};

}   // namespace engine
