// The root's scale, anchors, colliders and bounds.

#include "engine/physics/colliders.h"
#include "widgets_test.h"

namespace engine {
namespace {

using RectangleTest = WidgetsTest;

// The root has as many units of height as it takes to fit in both directions. 1024 by 768 needs
// 1440, which makes it 1920 across, while the wide 2400 by 1080 stays at 1080. No frame passes
// before the checks, so the values must be there once the component is added.
TEST_F(RectangleTest, TheRootFitsBothWaysAsSoonAsItIsBuilt)
{
    for (auto [width, height, units] : {std::array{1280, 720, 1080}, {2400, 1080, 1080}, {1024, 768, 1440}}) {
        Screen::Resize(width, height);
        const auto& made = GameObject::Create("root").Add<UIRoot>();
        EXPECT_EQ(made.ActiveHeight(), units);
        // The whole height comes to 2 units of the world, whatever the number of units within it.
        EXPECT_FLOAT_EQ(made.Transform().LocalScale().y, 2.0f / static_cast<float>(units));
        EXPECT_FLOAT_EQ(made.PixelSizeAdjustment(), static_cast<float>(units) / static_cast<float>(height));
    }
}

TEST_F(RectangleTest, AnchorsFollowTheScreenThroughAChainInOneFrame)
{
    UITexture& inner = AddPlain({0, 0, 1, 1}, red, 1);
    UITexture& outer = AddPlain({0, 0, 1, 1}, green);
    UITexture& corner = AddPlain({0, 0, 8, 6}, blue, 2);
    // Anchored first, and to a widget that gets its own anchors only afterwards. The outer one has
    // to be placed before it in the same frame, or the red would lag behind.
    inner.SetAnchors(&outer.Transform(), 5, 5, -5, -5);
    outer.SetAnchors(&panel->Transform(), 10, 10, -10, -10);
    // One anchored side per direction moves the widget and keeps its size: the right edge goes to
    // the screen's, the upper one to half of 180, so the lower one lies at 84.
    corner.SetAnchor(UIRect::Right, {&camera->Transform(), 1, 0});
    corner.SetAnchor(UIRect::Top, {&camera->Transform(), 0.5f, 0});
    corner.SetAnchorUpdate(AnchorUpdate::OnEnable);
    int notices = 0;
    const auto token = UIRoot::ScreenResized().Add([&] { ++notices; });
    for (float width : {320.0f, 400.0f, 400.0f}) {
        Screen::Resize(static_cast<int>(width), 180);
        EXPECT_TRUE(Shows([&](int x, int y) {
            return In({width - 8, 84, 8, 6}, x, y)       ? blue
                   : In({15, 15, width - 30, 150}, x, y) ? red
                   : In({10, 10, width - 20, 160}, x, y) ? green
                                                         : black;
        }));
    }
    // The first size is the one the screen already had and the last one repeats, so only the step
    // to 400 is a change.
    EXPECT_EQ(notices, 1);
    // The handler refers to a local variable and must not outlive the test.
    UIRoot::ScreenResized().Remove(token);
}

TEST_F(RectangleTest, MovingAnAnchoredWidgetMovesItsOffsetsButGrowingTextDoesNot)
{
    auto& target = Add<UIWidget>({0, 0, 100, 100});
    auto& moved = Add<UIWidget>({});
    moved.SetAnchors(&target.Transform());
    auto& label = Add<UILabel>({});
    label.SetPivot(UIPivot::Center);
    label.SetOverflow(LabelOverflow::ResizeFreely);
    label.SetAnchor(UIRect::Left, {&target.Transform(), 1, 4});
    Step();
    // Turns the offsets into 10 on the left and -40 on the right. Once the target is 200 wide, the
    // widget reaches from 10 to 160.
    moved.SetRect(10, 0, 50, 100);
    label.SetText("a longer text");
    target.SetWidth(200);
    Step();
    EXPECT_EQ(moved.Anchor(UIRect::Left).absolute, 10);
    EXPECT_EQ(moved.Width(), 150);
    // The text grows about its central pivot, but the anchored left edge stays 4 beyond the
    // target's right edge at 200.
    EXPECT_NEAR(label.Transform().LocalPosition().x + label.LocalBox().min.x, 204, 0.01f);
    EXPECT_EQ(WrittenInNextFrame(), 0u);

    target.SetAnchors(&moved.Transform());   // a circle ends, too
    Step();
}

TEST_F(RectangleTest, AnAnchoredClipStaysWhileItsPanelScrolls)
{
    auto& frame = Add<UIWidget>({20, 30, 100, 50});
    UIPanel& list = AddPanel(1, {0, 0, 1, 1});
    list.SetAnchors(&frame.Transform());
    AddPlain({-500, -500, 1000, 1000}, red, 0, &list);
    for (float y : {0.0f, 33.3f}) {
        list.Transform().SetLocalPosition({0, y, 0});
        // The panel moves up and the clip moves down within it by the same amount, so the window
        // stays on the frame.
        list.SetClipOffset({0, -y});
        EXPECT_TRUE(Shows([](int x, int y) { return In({20, 30, 100, 50}, x, y) ? red : black; }));
    }
}

TEST_F(RectangleTest, TheColliderFollowsSizeAndPivot)
{
    auto& widget = Add<UIWidget>({0, 0, 40, 20});
    const BoxCollider& box = widget.AddCollider();
    widget.SetWidth(60);
    widget.SetPivot(UIPivot::TopRight);
    // No frame passes in between: the collider obtained before the changes must already have them.
    // From a pivot at the upper right, the centre of 60 by 20 lies at (-30, -10).
    EXPECT_TRUE(box.isTrigger);
    EXPECT_EQ(box.Size(), (Vector3{60, 20, 0}));
    EXPECT_EQ(box.Center(), (Vector3{-30, -10, 0}));
}

TEST_F(RectangleTest, BoundsCountTheWidgetsThatAreAskedFor)
{
    Add<UIWidget>({0, 0, 10, 10});
    auto& off = Add<UIWidget>({0, 0, 30, 10});
    Add<UIWidget>({0, 0, 20, 10}, &off);
    off.Object().SetActive(false);
    auto width = [&](auto counted) {
        return UITools::CalculateRelativeWidgetBounds(&panel->Transform(), panel->Transform(), counted).Size().x;
    };
    // Looks at each widget's own switch only: the widget of 20 counts although its parent is off,
    // and the parent of 30 does not.
    EXPECT_NEAR(width(CountedWidgets::ActiveSelf), 20, 0.01f);
    EXPECT_NEAR(width(false), 10, 0.01f);
    EXPECT_NEAR(width(true), 30, 0.01f);
}

}   // namespace
}   // namespace engine
