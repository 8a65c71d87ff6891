/*
 * Lines up the active children of an object in a row, a column or a grid, one axis at a time.
 * CalculateLayoutInput measures the children and stores the result, padding included, in m_sizes;
 * SetLayout then has Arrange work out a start and a length for each child, and PlaceChild writes
 * them to its RectTransform. A row or column reads the stored sizes back while it arranges its
 * main axis, so measuring an axis has to come before placing it. The grid reads nothing back and
 * works from the child count and its present inner length.
 */
#include "engine/canvas/layout/layout_groups.h"

namespace engine {

namespace {

float LengthOf(const RectTransform& rect, Axis axis)
{
    // Along hands out a reference and so needs a named vector; the temporary that Size() returns
    // would not bind.
    const Vector2 size = rect.Size();
    return Along(size, axis);
}

}   // namespace

void RectOffset::Describe(ClassRecord<RectOffset>& c)
{
    c.Value();
    c.Static("RectOffset", [](float left, float right, float top, float bottom) {
        return RectOffset{left, right, top, bottom};
    });
    c.Field("left", &RectOffset::left);
    c.Field("right", &RectOffset::right);
    c.Field("top", &RectOffset::top);
    c.Field("bottom", &RectOffset::bottom);
}

void LayoutGroup::Describe(ClassRecord<LayoutGroup>& c)
{
    c.Parent<LayoutBehaviour>();
    // The getter behind this returns a copy, so changing one margin of what was read leaves the
    // group as it is; the whole padding has to be assigned.
    DescribeSetting<&LayoutGroup::padding>(c, "padding");
    DescribeSetting<&LayoutGroup::childAlignment>(c, "childAlignment");
}

LayoutGroup::Children LayoutGroup::CollectChildren()
{
    // The returned span looks into m_children, so the next call invalidates it. Each step collects
    // anew.
    m_children.clear();
    for (engine::Transform* child : Transform().Children()) {
        auto* rect = child->Object().Get<RectTransform>();
        if (rect && child->Object().IsActive() && !LayoutElement::IsIgnored(child->Object()))
            m_children.push_back(rect);
    }
    return m_children;
}

void LayoutGroup::CalculateLayoutInput(Axis axis)
{
    LayoutSizes sizes = Measure(CollectChildren(), axis);
    // The flexible size gets no padding, as it is a share and not a length.
    sizes.minimum += padding.Total(axis);
    sizes.preferred += padding.Total(axis);
    m_sizes[static_cast<int>(axis)] = sizes;
}

void LayoutGroup::SetLayout(Axis axis)
{
    Arrange(CollectChildren(), axis);
}

float LayoutGroup::InnerLength(Axis axis) const
{
    return LengthOf(GetRectTransform(), axis) - padding.Total(axis);
}

float LayoutGroup::Alignment(Axis axis) const
{
    const Vector2 pivot = AnchorPivot(childAlignment);
    return axis == Axis::Horizontal ? pivot.x : 1 - pivot.y;
}

void LayoutGroup::PlaceChild(RectTransform& child, Axis axis, float start, float length) const
{
    // Size and position are read before the anchors change, because that can resize a stretched
    // child. Once both anchors coincide, the size delta is the size, so the other axis keeps its
    // length.
    Vector2 size = child.Size(), position = child.AnchoredPosition();
    Along(size, axis) = length;
    start += padding.Start(axis);
    // Below an upper anchor y is negative: start 10, length 20 and pivot 0.5 give -20.
    if (axis == Axis::Horizontal)
        position.x = start + length * child.Pivot().x;
    else
        position.y = -start - length * (1 - child.Pivot().y);
    child.SetAnchors({0, 1}, {0, 1});
    child.SetSizeDelta(size);
    child.SetAnchoredPosition(position);
}

void HorizontalOrVerticalLayoutGroup::Describe(ClassRecord<HorizontalOrVerticalLayoutGroup>& c)
{
    using G = HorizontalOrVerticalLayoutGroup;
    c.Parent<LayoutGroup>();
    DescribeSetting<&G::spacing>(c, "spacing");
    DescribeSetting<&G::forceExpandWidth>(c, "forceExpandWidth");
    DescribeSetting<&G::forceExpandHeight>(c, "forceExpandHeight");
    DescribeSetting<&G::controlWidth>(c, "controlWidth");
    DescribeSetting<&G::controlHeight>(c, "controlHeight");
}

LayoutSizes HorizontalOrVerticalLayoutGroup::SizesOfChild(const RectTransform& child, Axis axis) const
{
    // A child that isn't controlled has equal minimum and preferred sizes, so it keeps its length
    // when room is short.
    LayoutSizes sizes{LengthOf(child, axis), LengthOf(child, axis), 0};
    if (Controls(axis)) {
        sizes = Layout::SizesOf(child.Object(), axis);
    } else if (const auto* fitter = child.Object().Get<ContentSizeFitter>(); fitter && fitter->IsEnabled()) {
        // Its fitter's turn comes after this group's: count with what that will set.
        sizes.minimum = sizes.preferred = fitter->FittedLength(axis);
    }
    if (axis == Axis::Horizontal ? forceExpandWidth : forceExpandHeight)
        sizes.flexible = std::max(sizes.flexible, 1.f);
    return sizes;
}

LayoutSizes HorizontalOrVerticalLayoutGroup::Measure(Children children, Axis axis)
{
    const bool isMain = axis == MainAxis();
    // The size is unsigned, so without the test an empty group would wrap around. Three children
    // with spacing 5 have gaps of 10.
    const float gaps = isMain && !children.empty() ? spacing * float(children.size() - 1) : 0;
    auto join = [&](float& total, float one) { total = isMain ? total + one : std::max(total, one); };
    LayoutSizes total{gaps, gaps, 0};
    for (const RectTransform* child : children) {
        const LayoutSizes sizes = SizesOfChild(*child, axis);
        join(total.minimum, sizes.minimum);
        join(total.preferred, sizes.preferred);
        join(total.flexible, sizes.flexible);
    }
    return total;
}

void HorizontalOrVerticalLayoutGroup::Arrange(Children children, Axis axis)
{
    const float room = InnerLength(axis);
    auto place = [&](RectTransform& child, float start, float given, float length) {
        PlaceChild(child, axis, start + (given - length) * Alignment(axis), length);
    };
    if (axis != MainAxis()) {
        for (RectTransform* child : children) {
            const LayoutSizes sizes = SizesOfChild(*child, axis);
            // The minimum wins over the room, so a child can stick out. With room 100, minimum 30
            // and preferred 60, an inflexible child gets 60 and, centred, starts at 20.
            const float most = sizes.flexible > 0 && Controls(axis) ? room : std::min(room, sizes.preferred);
            place(*child, 0, room, std::max(sizes.minimum, most));
        }
        return;
    }
    // These sizes contain the padding, so they are compared with the whole length and not with the
    // inner room.
    const LayoutSizes total = GetLayoutSizes(axis);
    const float whole = room + padding.Total(axis), spare = std::max(whole - total.preferred, 0.f);
    // Two children of minimum 20 and preferred 60 in a whole length of 80, without gaps: (80 - 40)
    // / (120 - 40) = 0.5, so each gets 40.
    const float grown = Clamp01((whole - total.minimum) / (total.preferred - total.minimum));
    float start = total.flexible > 0 ? 0 : spare * Alignment(axis);
    for (RectTransform* child : children) {
        const LayoutSizes sizes = SizesOfChild(*child, axis);
        // A spare 80 between flexible sizes 1 and 3 is split into 20 and 60.
        const float share = total.flexible > 0 ? spare * sizes.flexible / total.flexible : 0;
        const float given = Lerp(sizes.minimum, sizes.preferred, grown) + share;
        place(*child, start, given, Controls(axis) ? given : sizes.preferred);
        // Advances by the slot and not by the child's length, which may be smaller when the child
        // isn't controlled.
        start += given + spacing;
    }
}

void GridLayoutGroup::Describe(ClassRecord<GridLayoutGroup>& c)
{
    c.Parent<LayoutGroup>();
    DescribeSetting<&GridLayoutGroup::cellSize>(c, "cellSize");
    DescribeSetting<&GridLayoutGroup::spacing>(c, "spacing");
    DescribeSetting<&GridLayoutGroup::startAxis>(c, "startAxis");
    DescribeSetting<&GridLayoutGroup::constraintCount>(c, "constraintCount");
}

int GridLayoutGroup::CellsPerLine() const
{
    if (constraintCount > 0)
        return constraintCount;
    const float gap = Along(spacing, startAxis);
    // n cells have n - 1 gaps, so one gap is added to the room: (320 + 10) / (100 + 10) = 3. The
    // small addend keeps rounding from losing a cell that just fits.
    const float fitting = (InnerLength(startAxis) + gap + 1e-3f) / (Along(cellSize, startAxis) + gap);
    // The cap keeps the conversion to int in range, even for an infinite quotient; NaN fails the
    // comparison and gives 1.
    return fitting >= 1 ? static_cast<int>(std::min(fitting, 1e6f)) : 1;
}

float GridLayoutGroup::BlockLength(int childCount, Axis axis) const
{
    if (childCount == 0)
        return 0;
    // Seven children at three per line make 3 cells along the start axis and 6 / 3 + 1 = 3 lines
    // across it.
    const int cells = axis == startAxis ? std::min(childCount, CellsPerLine()) : (childCount - 1) / CellsPerLine() + 1;
    return float(cells) * (Along(cellSize, axis) + Along(spacing, axis)) - Along(spacing, axis);
}

LayoutSizes GridLayoutGroup::Measure(Children children, Axis axis)
{
    const float length = BlockLength(static_cast<int>(children.size()), axis);
    // A line that can wrap needs room for just one cell; a fixed count needs its full length.
    const bool canWrap = axis == startAxis && constraintCount <= 0;
    return {canWrap ? std::min(length, Along(cellSize, axis)) : length, length, 0};
}

void GridLayoutGroup::Arrange(Children children, Axis axis)
{
    const int count = static_cast<int>(children.size()), perLine = CellsPerLine();
    // The block is aligned as a whole, so an incomplete last line starts at the same edge as the
    // others.
    const float first = (InnerLength(axis) - BlockLength(count, axis)) * Alignment(axis);
    const float step = Along(cellSize, axis) + Along(spacing, axis);
    for (int i = 0; RectTransform * child : children) {
        const int place = axis == startAxis ? i % perLine : i / perLine;
        PlaceChild(*child, axis, first + step * float(place), Along(cellSize, axis));
        ++i;
    }
}

}   // namespace engine
