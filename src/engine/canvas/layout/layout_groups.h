#pragma once

#include "engine/canvas/layout/layout_element.h"
#include "engine/text/text_generator.h"

// Groups place the active children of their object, and anchor them at its upper left. Write settings through Set.
namespace engine {

/// Margins, in units. Passed as a copy.
struct RectOffset
{
    static void Describe(ClassRecord<RectOffset>& c);

    float left = 0;
    float right = 0;
    float top = 0;
    float bottom = 0;

    float Start(Axis axis) const { return axis == Axis::Horizontal ? left : top; }
    float Total(Axis axis) const { return axis == Axis::Horizontal ? left + right : top + bottom; }
    bool operator==(const RectOffset&) const = default;
};

class LayoutGroup : public LayoutBehaviour, public LayoutSource, public LayoutController
{
public:
    static void Describe(ClassRecord<LayoutGroup>& c);

    RectOffset padding;
    TextAnchor childAlignment = TextAnchor::UpperLeft;

    void CalculateLayoutInput(Axis axis) final;
    LayoutSizes GetLayoutSizes(Axis axis) final { return m_sizes[static_cast<int>(axis)]; }
    bool ControlsChildren() const final { return true; }
    void SetLayout(Axis axis) final;

protected:
    using Children = std::span<RectTransform* const>;

    /// What the children need together, without the padding.
    virtual LayoutSizes Measure(Children children, Axis axis) = 0;
    virtual void Arrange(Children children, Axis axis) = 0;

    /// Between the paddings.
    float InnerLength(Axis axis) const;
    /// 0 at the left or top, 1 at the right or bottom.
    float Alignment(Axis axis) const;
    /// `start` counts from the inner left or upper edge.
    void PlaceChild(RectTransform& child, Axis axis, float start, float length) const;

    void ChildrenChanged() override { SetLayoutDirty(); }

private:
    Children CollectChildren();

    std::vector<RectTransform*> m_children;   // valid inside one step
    LayoutSizes m_sizes[2]{{0, 0, 0}, {0, 0, 0}};
};

/// A row or a column. Short of room, children shrink from their preferred towards their minimum sizes; spare room goes to
/// the flexible ones.
class HorizontalOrVerticalLayoutGroup : public LayoutGroup
{
public:
    static void Describe(ClassRecord<HorizontalOrVerticalLayoutGroup>& c);

    float spacing = 0;   // units between two children
    // Every child counts as flexible.
    bool forceExpandWidth = true;
    bool forceExpandHeight = true;
    // Off: children keep their sizes, and are aligned in the room that they get.
    bool controlWidth = false;
    bool controlHeight = false;

    /// The axis along which the children follow each other.
    virtual Axis MainAxis() const = 0;

protected:
    LayoutSizes Measure(Children children, Axis axis) override;
    void Arrange(Children children, Axis axis) override;

private:
    bool Controls(Axis axis) const { return axis == Axis::Horizontal ? controlWidth : controlHeight; }
    LayoutSizes SizesOfChild(const RectTransform& child, Axis axis) const;
};

class HorizontalLayoutGroup final : public HorizontalOrVerticalLayoutGroup
{
public:
    static void Describe(ClassRecord<HorizontalLayoutGroup>& c) { c.Parent<HorizontalOrVerticalLayoutGroup>(); }
    Axis MainAxis() const override { return Axis::Horizontal; }
};

class VerticalLayoutGroup final : public HorizontalOrVerticalLayoutGroup
{
public:
    static void Describe(ClassRecord<VerticalLayoutGroup>& c) { c.Parent<HorizontalOrVerticalLayoutGroup>(); }
    Axis MainAxis() const override { return Axis::Vertical; }
};

/// Cells of one size, from the upper left.
class GridLayoutGroup final : public LayoutGroup
{
public:
    static void Describe(ClassRecord<GridLayoutGroup>& c);

    Vector2 cellSize{100, 100};          // units
    Vector2 spacing;                     // units between two cells
    Axis startAxis = Axis::Horizontal;   // fills row by row, or column by column
    int constraintCount = 0;             // cells in each of those; 0: as many as fit

private:
    LayoutSizes Measure(Children children, Axis axis) override;
    void Arrange(Children children, Axis axis) override;

    int CellsPerLine() const;
    /// Of the block that so many children make.
    float BlockLength(int childCount, Axis axis) const;
};

}   // namespace engine
