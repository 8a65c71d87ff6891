/*
 * Checks where layout groups put their children and how large they make them. A test changes
 * settings or children, lets one frame pass so that the layout can run, and compares whole numbers
 * measured from the parent's upper left corner.
 */
#include "engine/canvas/layout/layout_groups.h"

#include "canvas_test.h"

namespace engine {
namespace {

class LayoutGroupsTest : public CanvasTest
{
protected:
    /// "left top width height" of every active child after the next frame, from the parent's upper left.
    static std::string Places(const CanvasBehaviour& parent)
    {
        Step();
        const Box2 whole = Box2::Of(parent.GetRectTransform().LocalRect());
        std::string text;
        for (Transform* child : parent.Transform().Children()) {
            // The child's rectangle is relative to its pivot and y points up, so its top is y +
            // height, taken from the parent's upper edge. Inactive children leave just their bar.
            const Rect r = child->Object().Get<RectTransform>()->LocalRect();
            const Vector3 at = child->LocalPosition();
            for (float v : {at.x + r.x - whole.min.x, whole.max.y - (at.y + r.y + r.height), r.width, r.height})
                text += child->Object().IsActive() ? ToText(std::lround(v)) + " " : "";
            text += "| ";
        }
        return text;
    }
};

TEST_F(LayoutGroupsTest, ARowSharesItsRoom)
{
    auto& row = Add<HorizontalLayoutGroup>({0, 0, 210, 50});
    row.Set(&HorizontalLayoutGroup::spacing, 10);
    auto& first = Add<LayoutElement>({0, 0, 20, 10}, &row);
    auto& second = Add<LayoutElement>({0, 0, 40, 30}, &row);
    // Of 210, spacing and children leave 140, so each slot gains 70. The first is 20 + 70 = 90
    // wide, and the second begins at 90 + 10 = 100.
    EXPECT_EQ(Places(row), "0 0 20 10 | 100 0 40 30 | ") << "expanded, but sizes are left alone";
    row.Set(&HorizontalLayoutGroup::forceExpandWidth, false);
    row.Set(&LayoutGroup::childAlignment, TextAnchor::LowerRight);
    row.Set(&LayoutGroup::padding, {0, 10, 0, 5});
    EXPECT_EQ(Places(row), "130 35 20 10 | 160 15 40 30 | ");

    row.Set(&HorizontalLayoutGroup::controlWidth, true);
    row.Set(&HorizontalLayoutGroup::controlHeight, true);
    first.Set(&LayoutElement::minWidth, 20);
    first.Set(&LayoutElement::preferredWidth, 60);
    second.Set(&LayoutElement::preferredWidth, 40);
    second.Set(&LayoutElement::flexibleWidth, 1);
    // Padding and spacing leave 190. The preferred 60 and 40 fit, and the spare 90 goes to the
    // flexible second child: 40 + 90 = 130.
    EXPECT_EQ(Places(row), "0 0 60 45 | 70 0 130 45 | ");
    row.GetRectTransform().SetSizeDelta({80, 50});
    // Now 60 is left, between a minimum of 20 and a preferred 100: (60 - 20) / 80 is one half, so
    // 20 to 60 gives 40 and 0 to 40 gives 20.
    EXPECT_EQ(Places(row), "0 0 40 45 | 50 0 20 45 | ") << "halfway between minimum and preferred";
}

TEST_F(LayoutGroupsTest, AFittedColumnFollowsItsChildren)
{
    auto& column = Add<VerticalLayoutGroup>({0, 0, 100, 10});
    AddTo<ContentSizeFitter>(column).Set(&ContentSizeFitter::verticalFit, FitMode::PreferredSize);
    auto& first = Add<RectTransform>({0, 0, 50, 10}, &column);
    auto& second = Add<RectTransform>({0, 0, 50, 20}, &column);
    auto& text = Add<Text>({0, 0, 50, 0}, &column);
    AddTo<ContentSizeFitter>(text).Set(&ContentSizeFitter::verticalFit, FitMode::PreferredSize);
    text.SetText("long enough to wrap");
    auto rest = [&] {
        Step();
        // Taking off the text's own height leaves the sum of the other children, whatever the
        // font.
        return column.GetRectTransform().Size().y - text.PreferredHeight();
    };
    EXPECT_NEAR(rest(), 30, 0.01);
    first.SetSizeDelta({50, 15});
    EXPECT_NEAR(rest(), 35, 0.01);
    first.Object().SetActive(false);
    EXPECT_NEAR(rest(), 20, 0.01);
    Destroy(&second.Object());
    EXPECT_NEAR(rest(), 0, 0.01);
    first.Object().SetActive(true);
    AddTo<LayoutElement>(first).Set(&LayoutElement::ignoreLayout, true);
    text.SetText("short");
    EXPECT_NEAR(rest(), 0, 0.01);
    const auto built = Graphic::MeshesBuilt();
    Step();
    EXPECT_EQ(Graphic::MeshesBuilt(), built);
}

TEST_F(LayoutGroupsTest, AGridWraps)
{
    auto& grid = Add<GridLayoutGroup>({0, 0, 100, 100});
    grid.Set(&GridLayoutGroup::cellSize, {45, 20});
    grid.Set(&GridLayoutGroup::spacing, {10, 5});
    for (int i = 0; i < 3; ++i)
        Add<RectTransform>({}, &grid);
    // 45 + 10 + 45 fills the width exactly, so the third cell wraps to 20 + 5 = 25.
    EXPECT_EQ(Places(grid), "0 0 45 20 | 55 0 45 20 | 0 25 45 20 | ");
    EXPECT_EQ(Layout::SizesOf(grid.Object(), Axis::Vertical).preferred, 45);
    grid.Set(&GridLayoutGroup::startAxis, Axis::Vertical);
    grid.Set(&GridLayoutGroup::constraintCount, 2);
    grid.Set(&LayoutGroup::childAlignment, TextAnchor::LowerLeft);
    // Columns of two are 45 high and stand on the lower edge, so they start at 100 - 45 = 55.
    EXPECT_EQ(Places(grid), "0 55 45 20 | 0 80 45 20 | 55 55 45 20 | ");
}

}   // namespace
}   // namespace engine
