// Order, alpha, clipping and draw calls of panels, by their pixels.

#include "fuzz.h"
#include "widgets_test.h"

namespace engine {
namespace {

using PanelTest = WidgetsTest;

// The depth of a panel outweighs that of its widgets: blue has depth -100 but covers red and green
// while its panel is the upper one. The three probed pixels lie where red and green, all three,
// and blue and green overlap.
TEST_F(PanelTest, PanelsAreDrawnByDepthAndInEachItsWidgets)
{
    UIPanel& upper = AddPanel(1);
    AddPlain({30, 10, 40, 20}, blue, -100, &upper);
    UITexture& top = AddPlain({10, 10, 30, 20}, red, 5);
    AddPlain({0, 10, 100, 20}, green, 2);
    auto row = [](Color32 at20, Color32 at35, Color32 at50) {
        return PixelAt(20, 20) == at20 && PixelAt(35, 20) == at35 && PixelAt(50, 20) == at50;
    };
    EXPECT_TRUE(row(red, blue, blue));
    upper.SetDepth(-1);
    EXPECT_TRUE(row(red, red, green));
    top.SetDepth(1);
    EXPECT_TRUE(row(green, green, green));
    panel->SetEnabled(false);
    // Disabling a panel takes its own widgets off the screen, while those of the other panel stay.
    EXPECT_TRUE(row(black, blue, blue));
}

TEST_F(PanelTest, AlphaIsMultipliedDownAndOnlyEventCamerasDraw)
{
    // This camera gets no UICamera and so must add nothing. White at 0.4 drawn a second time over
    // itself would come to 0.64.
    AddCamera(6);   // shows the same layer at the same place
    auto& holder = Add<UIWidget>({0, 0, 10, 10});
    UIPanel& inner = AddPanel(1, {}, &holder);
    UITexture& beside = AddPlain({20, 0, 10, 10}, white, 0, &holder);
    UITexture& below = AddPlain({40, 0, 10, 10}, white, 0, &inner);
    // The widgets are drawn once at full alpha, so the changes below have to reach what already
    // exists.
    Step();
    panel->SetAlpha(0.8f);
    holder.SetAlpha(0.5f);
    below.SetAlpha(0.5f);
    EXPECT_TRUE(Shows([](int x, int y) {
        // Alpha passes through widgets and panels alike: 0.8 * 0.5 = 0.4 beside the inner panel,
        // and another 0.5 gives 0.2 within it.
        return Gray(In({20, 0, 10, 10}, x, y) ? 0.4f : In({40, 0, 10, 10}, x, y) ? 0.2f : 0);
    }));
    EXPECT_FLOAT_EQ(beside.FinalAlpha(), 0.4f);
    EXPECT_FLOAT_EQ(below.FinalAlpha(), 0.2f);
    // Only the panel's object changes its layer; its widget must disappear with it.
    panel->Object().SetLayer(6);
    EXPECT_EQ(PixelAt(25, 5), black);
}

TEST_F(PanelTest, SoftClipsFadeAndNest)
{
    UIPanel& outer = AddPanel(1, {20, 20, 100, 100});
    outer.clipSoftness = {10, 0};
    UIPanel& inner = AddPanel(2, {0, 60, 200, 100}, &outer);
    inner.clipSoftness = {0, 20};
    AddPlain({0, 0, 320, 180}, white, 0, &inner);
    AddPlain({200, 0, 20, 20}, white, 0, &AddPanel(3));   // the clips are over by then
    EXPECT_TRUE(Shows([](int x, int y) {
        // The smallest fade wins, they are not multiplied, and each is taken at the pixel's
        // centre: pixel (22, 65) has 0.25 from the left edge and 0.275 from the lower one, and
        // shows 0.25. The upper edge at 120 is the outer panel's, which is hard in that direction,
        // so it has no term.
        const float fade = std::min({(x + 0.5f - 20) / 10, (120 - x - 0.5f) / 10, (y + 0.5f - 60) / 20, 1.0f});
        return Gray(In({20, 60, 100, 60}, x, y) ? fade : In({200, 0, 20, 20}, x, y) ? 1 : 0);
    }));
    auto isVisible = [&](float x, float y) { return inner.IsVisible(panel->Transform().TransformPoint({x, y, 0})); };
    EXPECT_TRUE(isVisible(50, 100));
    // The first point is inside the outer clip but below the inner one, the second inside the
    // inner clip but right of the outer one. Both clips have to let a point through.
    EXPECT_FALSE(isVisible(50, 40) || isVisible(150, 100));
}

TEST_F(PanelTest, TextureMasksNestWithEachOtherAndWithATurnedClip)
{
    // Makes a panel whose 80 by 80 clip is covered by a texture of 2 by 2, so each texel decides
    // over 40 by 40 units. The colour is black throughout because only alpha masks.
    auto mask = [&](int depth, Component* parent, auto alphaAt) -> UIPanel& {
        UIPanel& made = AddPanel(depth, {20, 20, 80, 80}, parent);
        made.clipping = UIClipping::TextureMask;
        made.clipTexture = Paint(2, 2, [&](int x, int y) { return Color32{0, 0, 0, std::uint8_t(alphaAt(x, y))}; });
        return made;
    };
    UIPanel& outer = mask(1, nullptr, [](int x, int) { return x == 0 ? 255 : 128; });
    AddPlain({0, 0, 320, 180}, white, 0, &mask(2, &outer, [](int, int y) { return y == 0 ? 0 : 255; }));
    // The outer mask halves the right side and the inner one removes the lower half. Their product
    // leaves y from 60 to 100, full up to x = 60 and half beyond.
    EXPECT_TRUE(Shows([](int x, int y) { return Gray(In({20, 60, 80, 40}, x, y) ? (x < 60 ? 1 : 0.5f) : 0); }));

    UIPanel& turned = AddPanel(3, {-20, -20, 40, 40});
    turned.Transform().SetLocalPosition({200, 90, 0});
    turned.Transform().SetLocalEulerAngles({0, 0, 45});
    AddPlain({-100, -100, 200, 200}, red, 0, &turned);
    // The turned square reaches 20 * 1.41, about 28, along the axes. This point is 25 to the right
    // of the centre, outside the square as it was before turning.
    EXPECT_EQ(PixelAt(225, 90), red);
    // 18 to the right and 18 up lies in the unturned square and also in the box around the turned
    // one, so either shortcut would show red here.
    EXPECT_EQ(PixelAt(218, 108), black);
}

TEST_F(PanelTest, OnlyWhatHasChangedIsWritten)
{
    UIPanel& list = AddPanel(1, {0, 0, 100, 40});
    UITexture& first = AddPlain({0, 0, 100, 40}, red, 0, &list);
    AddPlain({0, -40, 100, 40}, green, 0, &list);
    Picture();
    // Taken after a picture, so that the first upload of the list is not counted.
    const std::uint64_t uploaded = QuadBatch::Counted().uploadedBytes;
    int clipMoves = 0;
    list.onClipMove.Add([&](UIPanel&) { ++clipMoves; });
    list.Transform().SetLocalPosition({0, 30, 0});
    // The offset undoes the panel's movement for the clip: the window stays at 0 to 40 while the
    // contents rise by 30, and green fills its lower 30 rows.
    list.SetClipOffset({0, -30});
    EXPECT_TRUE(Shows([](int x, int y) { return !In({0, 0, 100, 40}, x, y) ? black : y < 30 ? green : red; }));
    EXPECT_EQ(QuadBatch::Counted().uploadedBytes, uploaded);
    // Moving the panel and its clip within one frame gives one notice, not two.
    EXPECT_EQ(clipMoves, 1);

    first.SetAlpha(0.5f);
    EXPECT_EQ(WrittenInNextFrame(), 1u);
    AddPlain({0, 0, 5, 5}, blue, -1, &list);
    // A new widget below the others joins the existing list, so again a single list is written,
    // and the frame after it writes none.
    EXPECT_EQ(WrittenInNextFrame(), 1u);
    EXPECT_EQ(WrittenInNextFrame(), 0u);
}

TEST_F(PanelTest, AWidgetThatKeepsMovingIsNotWrittenAgain)
{
    AddPlain({0, 0, 10, 10}, green);
    UITexture& mover = AddPlain({20, 20, 10, 10}, red);
    // Moves the widget and compares the whole picture, so a copy left behind at the old place
    // would fail as well.
    auto showsAt = [&](float left, Color32 color, float size = 10) {
        mover.Transform().SetLocalPosition({left, 20, 0});
        return Shows([=](int x, int y) {
            return In({left, 20, size, size}, x, y) ? color : In({0, 0, 10, 10}, x, y) ? green : black;
        });
    };
    EXPECT_TRUE(showsAt(20, red));
    EXPECT_TRUE(showsAt(30, red));
    // Counted after the second position: the first moves may still write, but from here on a mere
    // move must not.
    const std::uint64_t written = QuadBatch::Counted().writtenLists;
    EXPECT_TRUE(showsAt(50, red));
    EXPECT_EQ(QuadBatch::Counted().writtenLists, written);

    // Colour and scale are changed together with the position, so a widget that is only being
    // shifted must still take on its other changes.
    mover.SetColor(ToColor(blue));
    EXPECT_TRUE(showsAt(60, blue));
    mover.Transform().SetLocalScale({2, 2, 1});
    EXPECT_TRUE(showsAt(70, blue, 20));
    mover.Transform().SetLocalScale(Vector3::One());
    EXPECT_TRUE(showsAt(80, blue));

    // More movers than a batch has shifts, and then their end.
    std::vector<UITexture*> crowd;
    for (int i = 0; i < 1100; ++i)
        crowd.push_back(&AddPlain({200, 100, 10, 10}, blue));
    // The crowd ends exactly where the mover is expected and has its colour, so any straggler
    // would show as blue elsewhere.
    for (const float left : {200.f, 150.f, 90.f}) {
        for (UITexture* widget : crowd)
            widget->Transform().SetLocalPosition({left, 20, 0});
        Step();
    }
    EXPECT_TRUE(showsAt(90, blue));
    for (UITexture* widget : crowd)
        DestroyNow(&widget->Object());
    for (const float left : {100.f, 110.f, 120.f}) {
        // A new depth changes the order in the same frame as the move, and neither may be lost.
        mover.SetDepth(static_cast<int>(left));
        EXPECT_TRUE(showsAt(left, blue));
    }
}

// The left half of the screen has a past. The right one gets a fresh copy of it, in which nothing is shifted.
TEST_F(PanelTest, MovedWidgetsLookLikeNewOnes)
{
    AddCamera(4).Object().Add<UICamera>();
    // Clips to the left half, so that widgets reaching beyond it cannot spoil the copy on the
    // right.
    UIPanel& outer = AddPanel(1, {0, 0, 160, 180});
    UIPanel& inner = AddPanel(2, {20, 20, 100, 100}, &outer);
    inner.clipSoftness = {16, 16};
    const AssetRef<Texture> textures[] = {nullptr, Paint(2, 2, [](int x, int y) { return x == y ? red : blue; }),
                                          Paint(1, 1, [](int, int) { return green; })};
    // Two of the four entries are null, which keeps the plain case the most likely.
    const AssetRef<Material> materials[] = {nullptr, nullptr, &DefaultQuadMaterial(),
                                            Make<Material>(Shader::Find("Quads"))};
    Fuzz fuzz(40);
    auto below = [&](std::size_t limit) { return static_cast<float>(fuzz.Below(limit)); };
    auto anyPanel = [&] { return fuzz.Below(4) ? &outer : &inner; };
    auto move = [&](UIWidget& widget) { widget.Transform().SetLocalPosition({below(150), below(170), 0}); };
    std::vector<UIWidget*> widgets, crowd;
    // Every fourth widget is a label, which gives 6 labels among 18 pictures.
    for (int i = 0; i < 24; ++i) {
        widgets.push_back(i % 4 ? static_cast<UIWidget*>(&AddPlain({0, 0, 16, 16}, white, i, anyPanel()))
                                : &Add<UILabel>({0, 0, 60, 30}, anyPanel()));
    }
    // Makes one random change. 8 of the 40 numbers alter something other than the place; the other
    // 32 move the widget half of the time and otherwise leave it alone. Labels and pictures share
    // cases 5 and 6 but have different setters, and case 7 does nothing to a label.
    auto change = [&](UIWidget& widget) {
        auto* label = widget.Object().Get<UILabel>();
        auto* picture = widget.Object().Get<UITexture>();
        switch (fuzz.Below(40)) {
        case 0:
            return widget.SetAlpha(below(3) / 2);
        case 1:
            return widget.Transform().SetLocalScale(Vector3::One() * (1 + below(2)));
        case 2:
            return widget.Object().SetActive(fuzz.Below(3) > 0);
        case 3:
            // The local position is kept, so the widget jumps if the two panels stand at different
            // places.
            return widget.Transform().SetParent(&anyPanel()->Transform(), false);
        case 4:
            return widget.SetDepth(static_cast<int>(fuzz.Below(30)));
        case 5:
        case 6:
            return label ? label->SetText(std::string(fuzz.Below(6), 'x'))
                         : picture->SetMainTexture(textures[fuzz.Below(std::size(textures))]);
        case 7:
            return label ? void() : picture->SetMaterial(materials[fuzz.Below(std::size(materials))]);
        default:
            return fuzz.Below(2) ? move(widget) : void();
        }
    };

    while (fuzz.NextRound()) {
        // More than a batch has shifts, below the others.
        if (fuzz.Below(6) == 0) {
            // The list is emptied before its old widgets are destroyed, so no dead pointer stays
            // in it for the loops below.
            for (UIWidget* widget : std::exchange(crowd, {}))
                DestroyNow(&widget->Object());
            // Either no crowd or one of 1100. It stays for later rounds until it is replaced.
            for (std::size_t count = fuzz.Below(2) * 1100; count > 0; --count)
                crowd.push_back(&AddPlain({0, 0, 2, 2}, white, -1, &outer));
        }
        for (int frame = 0; frame < 6; ++frame) {
            // Most changes have the panel deal out its widgets anew; they must hold without that, too.
            for (UIWidget* widget : widgets)
                frame % 3 == 0 || fuzz.Below(24) == 0 ? change(*widget) : move(*widget);
            for (UIWidget* widget : crowd)
                move(*widget);
            // Drawing in each frame builds up the history that the fresh copy will not have.
            Picture();
        }
        GameObject& copy = Instantiate(outer.Object(), &panel->Object());
        copy.Transform().SetLocalPosition({160, 0, 0});
        const std::vector<Color32> pixels = Picture()->Pixels();
        // Each pixel is compared with the one half a screen away: x = 10 with 170, and x = 170
        // with 330 % 320 = 10.
        EXPECT_TRUE(Shows([&](int x, int y) { return pixels[static_cast<std::size_t>(y * 320 + (x + 160) % 320)]; }));
        DestroyNow(&copy);
    }
}

TEST_F(PanelTest, AWidgetJoinsTheNearestPanelOrGetsOne)
{
    UIPanel& clipped = AddPanel(1, {0, 0, 10, 10});
    UITexture& widget = AddPlain({0, 0, 40, 40}, red);
    EXPECT_EQ(PixelAt(20, 20), red);
    widget.Transform().SetParent(&clipped.Transform());
    EXPECT_EQ(PixelAt(20, 20), black);
    EXPECT_EQ(PixelAt(5, 5), red);
    DestroyNow(&clipped);
    // With the clipping panel gone, the widget goes to the panel further up, which does not clip
    // it.
    EXPECT_EQ(PixelAt(20, 20), red);
    widget.Transform().SetParent(&root->Transform());
    // Nothing above the widget is a panel now. It has none until the next frame, which puts one on
    // the root.
    EXPECT_EQ(widget.Panel(), nullptr);
    EXPECT_EQ(PixelAt(20, 20), red);
    EXPECT_EQ(widget.Panel(), root->Object().Get<UIPanel>());
}

TEST_F(PanelTest, RunsOfOneTextureShareADrawCallAndQueuesRise)
{
    const AssetRef<Texture2D> textures[] = {Paint(1, 1, [](int, int) { return red; }),
                                            Paint(1, 1, [](int, int) { return green; })};
    std::vector<UITexture*> widgets;
    for (std::size_t i = 0; i < 6; ++i) {
        widgets.emplace_back(&AddPlain({0, 0, 10, 10}))->SetMainTexture(textures[i % 2]);
        Add<UILabel>({0, 0, 50, 20}).SetText("x");
    }
    UITexture& above = AddPlain({0, 0, 10, 10}, white, 0, &AddPanel(1));
    Step();
    // Must stop the test when it fails, since the next line indexes the second draw call.
    ASSERT_EQ(panel->DrawCalls().size(), 2u);
    EXPECT_EQ(panel->DrawCalls()[1]->RenderQueue(), 3001);
    // Queues run on from one panel to the next: the first takes 3000 and 3001, so the panel above
    // begins at 3002.
    EXPECT_EQ(above.DrawCall()->RenderQueue(), 3002);

    // Records the queues it is given, and -1 for its end, so that one comparison covers both the
    // values and their order.
    struct Follower final : UIQueueFollower
    {
        int SetRenderQueue(int start) override { return queues.push_back(start), 1; }
        void Destroy() override { queues.push_back(-1); }
        std::vector<int> queues;
    };
    const auto follower = std::make_shared<Follower>();
    above.DrawCall()->particleData = follower;
    // Lifts one picture over the labels, which splits the pictures into two runs and pushes the
    // panel above on to 3003.
    widgets[0]->SetDepth(1);
    Step();
    Step();
    EXPECT_EQ(panel->DrawCalls().size(), 3u);

    // Empties the store first, so that the count below holds just the three calls of this panel
    // and the one of the panel above.
    UIDrawCall::ReleaseInactive(0);
    panel->Object().SetActive(false);
    EXPECT_EQ(UIDrawCall::InactiveCount(), 4);
    UIDrawCall::ReleaseInactive(1);
    EXPECT_EQ(EngineObject::Count(ClassOf<UIDrawCall>()), 1);
    UIDrawCall::ReleaseInactive(0);
    // Two frames have passed, but the queue is reported once because it changed once. The end
    // comes once, too.
    EXPECT_EQ(follower->queues, (std::vector{3003, -1}));
}

TEST_F(PanelTest, ClipRectanglesLookOneLevelUp)
{
    // The order is that of the results compared below: lower left, upper left, upper right, lower
    // right.
    auto corners = [](float left, float bottom, float right, float top) {
        return Corners{{{left, bottom, 0}, {left, top, 0}, {right, top, 0}, {right, bottom, 0}}};
    };
    auto inWorld = [&](Corners local) {
        for (Vector3& corner : local)
            corner = panel->Transform().TransformPoint(corner);
        return local;
    };
    // Rectangles that merely touch have nothing in common. That gives zero corners, whereas a
    // panel without any clip gives no value at all, as the next check shows.
    EXPECT_EQ(UIPanel::RectCross(corners(0, 0, 2, 2), corners(2, 0, 4, 2)), Corners());
    EXPECT_EQ(panel->getClipRect(), std::nullopt);
    UIPanel& outer = AddPanel(1, {-50, 10, 100, 100});
    UIPanel& inner = AddPanel(2, {-20, 0, 200, 50}, &outer);
    EXPECT_EQ(outer.getClipRect(), inWorld(corners(0, 10, 50, 110)));   // by the screen
    // A panel without a clip passes on its parent's rectangle, here the inner one cut by the outer
    // one. The left edge stays at -20, so the screen has no say at this level.
    EXPECT_EQ(AddPanel(3, {}, &inner).getClipRect(), inWorld(corners(-20, 10, 50, 50)));
    inner.SetClipOffset({100, 0});
    // The offset moves the inner clip to 80 to 280, past the outer one, which ends at 50.
    EXPECT_EQ(inner.getClipRect(), Corners());
}

TEST_F(PanelTest, AChildIsKeptWithinBounds)
{
    UIPanel& frame = AddPanel(1, {0, 0, 100, 100});
    UITexture& child = AddPlain({90, 10, 30, 200}, white, 0, &frame);
    EXPECT_TRUE(frame.ConstrainTargetToBounds(child.Transform()));
    // The child stuck out by 20 on the right and moves back from 90 to 70. It is taller than the
    // clip, and there its lower edge is brought to the clip's.
    EXPECT_LT(Distance(child.Transform().LocalPosition(), {70, 0, 0}), 0.01f);
    // A child that is already in place reports that nothing was moved.
    EXPECT_FALSE(frame.ConstrainTargetToBounds(child.Transform()));
}

TEST_F(PanelTest, AThousandPanelsLeaveNothingBehind)
{
    auto count = [] {
        // Draw calls kept for reuse are objects too and would otherwise be counted as left behind.
        UIDrawCall::ReleaseInactive(0);
        return EngineObject::Count(ClassOf<EngineObject>());
    };
    auto openAndClose = [&] {
        UIPanel& made = AddPanel(1, {0, 0, 50, 50});
        made.clipping = UIClipping::TextureMask;
        // Each round makes its own textures, so a forgotten reference to one shows up in the
        // count.
        made.clipTexture = Make<Texture2D>(1, 1);
        AddPlain({0, 0, 10, 10}, red, 0, &made).SetMainTexture(Make<Texture2D>(1, 1));
        Add<UILabel>({0, 0, 50, 20}, &made).SetText("text");
        Step();
        Destroy(&made.Object());
        Step();
    };
    // One round before the count lets things that are made once and kept come into being.
    openAndClose();
    const int before = count();
    for (int i = 0; i < 1000; ++i)
        openAndClose();
    EXPECT_EQ(count(), before);
}

// A copy of the tree is drawn from nothing: what was kept up to date must look the same.
TEST_F(PanelTest, RandomChangesShowAsAFreshCopyDoes)
{
    Fuzz fuzz(60);
    const AssetRef<Texture2D> textures[] = {nullptr, Paint(1, 1, [](int, int) { return red; }),
                                            Paint(1, 1, [](int, int) { return green; })};
    auto number = [&](std::size_t limit) { return static_cast<float>(fuzz.Below(limit)); };
    // Each new widget or panel gets a depth of its own, so the order of drawing does not depend on
    // ties that a copy might settle differently.
    int depth = 0;
    while (fuzz.NextRound()) {
        for (int change = 0; change < 8; ++change) {
            const std::vector<UIRect*> rects = panel->Object().GetAllInChildren<UIRect>(true);
            UIRect &rect = *rects[fuzz.Below(rects.size())], &other = *rects[fuzz.Below(rects.size())];
            // The panel at the top only receives children; it is never hidden, moved or destroyed,
            // as the test needs it to the end. Numbers whose extra condition fails fall through to
            // the last branch, which gives a label new text.
            const std::size_t kind = fuzz.Below(&rect == panel ? 4 : 12);
            const Rect place{number(60), number(40), 20 + number(60), 20 + number(60)};
            if (kind < 2)
                AddPlain(place, white, ++depth, &rect).SetMainTexture(textures[fuzz.Below(3)]);
            else if (kind == 2)
                Add<UILabel>(place, &rect).SetDepth(++depth);
            else if (kind == 3 && fuzz.Below(3) == 0)
                AddPanel(++depth, place, &rect);
            else if (kind == 4)
                rect.SetAlpha(0.5f + number(6) / 10);
            else if (kind == 5)
                rect.Object().SetActive(fuzz.Below(3) > 0);
            else if (kind == 6)
                rect.SetEnabled(fuzz.Below(3) > 0);
            else if (kind == 7)
                rect.Transform().SetLocalPosition({place.x, fuzz.Below(9) == 0 ? NAN : place.y, 0});
            else if (kind == 8 && &other != &rect && !other.Transform().IsChildOf(rect.Transform()))
                rect.Transform().SetParent(&other.Transform(), false);
            else if (kind == 9 && fuzz.Below(3) == 0)
                DestroyNow(fuzz.Below(2) ? static_cast<EngineObject*>(&rect) : &rect.Object());
            else if (auto* label = rect.Object().Get<UILabel>())
                label->SetText(std::string(fuzz.Below(9), 'W'));
            // Without a frame after each change, several of them meet in one update.
            if (fuzz.Below(2))
                Step();
        }
        const std::vector<Color32> kept = Picture()->Pixels();
        GameObject& copy = Instantiate(panel->Object(), &root->Object());
        // The original is taken out of sight, nested panels included, or it would be drawn along
        // with its copy and hide differences.
        panel->Object().SetLayer(6);
        for (UIPanel* each : panel->Object().GetAllInChildren<UIPanel>(true))
            each->Object().SetLayer(6);
        EXPECT_TRUE(Picture()->Pixels() == kept);
        DestroyNow(&copy);
        for (UIRect* each : panel->Object().GetAllInChildren<UIRect>(true))
            each->Object().SetLayer(5);
    }
}

}   // namespace
}   // namespace engine
