#pragma once

#include "engine/canvas/rect_transform.h"

namespace engine {

/// Along one axis, in units. Less than 0: no opinion.
struct LayoutSizes
{
    float minimum = -1;
    float preferred = -1;
    float flexible = -1;   // its share of the room that is left
};

/// A component that says how large its object wants to be. It derives from this too.
class LayoutSource
{
public:
    /// Called in a rebuild, after the children's and before the sizes are asked for.
    virtual void CalculateLayoutInput(Axis) {}
    /// Widths are set before heights are asked for.
    virtual LayoutSizes GetLayoutSizes(Axis axis) = 0;
    /// Of several on an object the highest counts, and among equal ones the largest value.
    virtual int LayoutPriority() const { return 0; }

protected:
    ~LayoutSource() = default;
};

/// A component that sets rectangles: those of its children (a group) or its own (a fitter). It derives from this too.
class LayoutController
{
public:
    virtual bool ControlsChildren() const = 0;
    /// A fitter is called before a group on the same object, and a parent before its children.
    virtual void SetLayout(Axis axis) = 0;

protected:
    ~LayoutController() = default;
};

/// Only enabled components of active objects take part. A rebuild does the widths, then the heights: inputs from the
/// leaves up, rectangles from the top down. When a child sizes itself after its group has placed it, both are done again.
class Layout
{
public:
    /// What the object wants or holds has changed: the topmost of the groups that enclose it, or else its own
    /// controller, is rebuilt in the Layout phase. Costs little where there is neither.
    static void Mark(GameObject& object);
    /// The object and the groups' objects below it, at once.
    static void RebuildNow(RectTransform& root);
    /// All that is marked, at once. Does nothing inside a rebuild.
    static void RebuildMarked();

    /// What the object's sources say together: 0 where none has an opinion, and preferred is at least the minimum.
    static LayoutSizes SizesOf(const GameObject& object, Axis axis);
    /// The same outside a rebuild: the groups on and below the object calculate theirs first.
    static LayoutSizes Measure(GameObject& object, Axis axis);

private:
    friend class CanvasUpdate;

    static bool HasMarks();
};

}   // namespace engine
