#pragma once

#include "engine/canvas/canvas_behaviour.h"
#include "engine/canvas/layout/layout.h"

namespace engine {

/// The base of components that take part in layouts: whatever happens to one marks its layout.
class LayoutBehaviour : public CanvasBehaviour
{
public:
    static void Describe(ClassRecord<LayoutBehaviour>& c);

    void SetLayoutDirty() const
    {
        if (Object().IsActive())
            Layout::Mark(Object());
    }
    /// Writes a setting and marks the layout: `group.Set(&LayoutGroup::padding, {8, 8, 4, 4})`.
    template <class T, class C>
    void Set(T C::*setting, std::type_identity_t<T> value)
    {
        if (Assign(static_cast<C&>(*this).*setting, value))
            SetLayoutDirty();
    }

protected:
    /// A field that scripts write through Set.
    template <auto Setting, class C>
    static void DescribeSetting(ClassRecord<C>& c, const char* name)
    {
        using T = std::remove_cvref_t<decltype(std::declval<C&>().*Setting)>;
        c.Property(
            name, [](C& self) { return self.*Setting; }, [](C& self, T value) { self.Set(Setting, value); });
    }

    void Enabled() override { SetLayoutDirty(); }
    void Disabled() override { SetLayoutDirty(); }
    void ParentChanged() override { SetLayoutDirty(); }
};

/// Says how large its object wants to be, in place of what an image, a text or a group on it says. Write through Set.
class LayoutElement final : public LayoutBehaviour, public LayoutSource
{
public:
    static void Describe(ClassRecord<LayoutElement>& c);

    bool ignoreLayout = false;   // the group above leaves the object alone
    // Units; less than 0: no opinion.
    float minWidth = -1;
    float minHeight = -1;
    float preferredWidth = -1;
    float preferredHeight = -1;
    // Shares of the room that is left; less than 0: no opinion.
    float flexibleWidth = -1;
    float flexibleHeight = -1;
    int layoutPriority = 1;

    /// Whether an enabled one on the object asks to be left alone.
    static bool IsIgnored(const GameObject& object);

    LayoutSizes GetLayoutSizes(Axis axis) override;
    int LayoutPriority() const override { return layoutPriority; }
};

enum class FitMode
{
    Unconstrained,
    MinSize,
    PreferredSize
};

/// Gives its object the size that this wants, around the pivot. Write through Set.
class ContentSizeFitter final : public LayoutBehaviour, public LayoutController
{
public:
    static void Describe(ClassRecord<ContentSizeFitter>& c);

    FitMode horizontalFit = FitMode::Unconstrained;
    FitMode verticalFit = FitMode::Unconstrained;

    /// What SetLayout would make it: the present length along an unconstrained axis.
    float FittedLength(Axis axis) const;

    bool ControlsChildren() const override { return false; }
    void SetLayout(Axis axis) override;
};

}   // namespace engine
