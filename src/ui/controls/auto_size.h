#pragma once

#include "engine/canvas/layout/layout_groups.h"

namespace ui {

using namespace engine;

/// Fits a rectangle to its active children, or without any to its own preferred size: for bubbles and tips. Works when it
/// starts, and from then on in every rebuild of its layout.
class AutoSize final : public LayoutBehaviour, public LayoutController
{
public:
    static void Describe(ClassRecord<AutoSize>& c);

    bool autoVertical = true;
    bool autoHorizontal = true;
    Handle<RectTransform> rectTransform;   // the one that is resized; none: its own
    Handle<LayoutGroup> layoutGrop;        // for padding, spacing and preferred sizes; none: its own
    Handle<AutoSize> parentAutoSize;       // fitted after this one; at the start that of the parent object
    float offset_width = 0;                // units, added to the fitted size
    float offset_height = 0;
    bool is_set_size = false;   // SetSize follows every fit
    int maxWidth = 0;           // units
    int minWidth = 0;           // kept for scripts

    /// The sums of the children's widths and heights, with padding, a spacing for each child, and the offsets.
    void UpdateSize();
    /// The group's preferred width up to `maxWidth`; beyond it the height is the group's preferred one, too. Up to it the
    /// height only grows by its offset; with `is_set_size` and without `autoVertical` it stays as it is.
    void SetSize();

    bool ControlsChildren() const override { return false; }
    void SetLayout(Axis) override;

private:
    void Start() override;

    void Init();
    bool Fits(Axis axis) const { return axis == Axis::Horizontal ? autoHorizontal : autoVertical; }
    Vector2 SizeOfChild(RectTransform& child) const;
    Vector2 FittedSize() const;

    bool init = false;
    bool m_isUpdating = false;   // parents may be set in a circle
};

}   // namespace ui
