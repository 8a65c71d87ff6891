/*
 * Drives sliders, a scroll view with its bar and a text field as a user would, with fingers, keys
 * and the wheel, and looks at values, positions and the calls their listeners receive. The
 * fixtures build on CanvasTest, where a unit is a pixel, so positions in the tests can be compared
 * directly with the rectangles of the controls. Input that is only pushed waits in a queue until a
 * step runs, so tests that push events themselves have to step before they look.
 */
#include "canvas_test.h"
#include "engine/canvas/controls/button.h"
#include "engine/canvas/controls/input_field.h"
#include "engine/canvas/controls/scroll_view.h"
#include "engine/canvas/controls/slider.h"

#include <gmock/gmock.h>

namespace engine {
namespace {

using enum TouchPhase;
using testing::ElementsAre;
using testing::FloatNear;

using SliderTest = CanvasTest;

// The range is 10 to 30, so a quarter of the width gives 10 + 0.25 * 20 = 15, or 25 from the other
// side. A tenth of the height gives 12 or 28.
TEST_F(SliderTest, FollowsTheFingerInEveryDirection)
{
    // The track covers 100 to 200 and 40 to 140; the finger is at a quarter of its width and a tenth of its height.
    const std::pair<TrackDirection, float> cases[] = {{TrackDirection::LeftToRight, 15},
                                                      {TrackDirection::RightToLeft, 25},
                                                      {TrackDirection::BottomToTop, 12},
                                                      {TrackDirection::TopToBottom, 28}};
    for (const auto& [direction, value] : cases) {
        auto& slider = AddTo<Slider>(AddImage({100, 40, 100, 100}));
        auto& handle = Add<RectTransform>({}, &slider);
        // The maximum goes first, because a minimum of 10 would lie above the maximum of 1 that a
        // new slider has.
        slider.SetMaxValue(30);
        slider.SetMinValue(10);
        slider.SetHandle(&handle);
        slider.SetDirection(direction);
        Tap(125, 50);
        EXPECT_NEAR(slider.Value(), value, 0.01);
        // Relies on the order of the enumeration, where both level directions come before
        // BottomToTop. The handle sits under the finger whichever way the values run, so its place
        // is the same for both directions of an axis.
        const bool isLevel = direction < TrackDirection::BottomToTop;
        EXPECT_NEAR(isLevel ? handle.AnchorMin().x : handle.AnchorMax().y, isLevel ? 0.25 : 0.1, 0.001);
        // The next slider takes the same place, so this one must not be there to catch the tap.
        DestroyNow(&slider.Object());
    }
}

TEST_F(SliderTest, TellsOnlyOfRealChanges)
{
    auto& slider = Add<Slider>({0, 0, 100, 20});
    std::vector<float> told;
    slider.onValueChanged->Add([&](float value) { told.push_back(value); });
    // Only 0.5 and 7 are told, the latter as 1, the maximum. The first 0 and the second 0.5 change
    // nothing, 8 is limited to the same 1, and NAN is ignored.
    for (float value : {0.f, 0.5f, 0.5f, 7.f, 8.f, NAN})
        slider.SetValue(value);
    slider.SetMaxValue(10);
    // Raises the value from 1 to 2, which is told as well. The key then adds a tenth of the range
    // of 8 and gives 2.8.
    slider.SetMinValue(2);
    slider.Select();
    Press(Key::Right);
    EXPECT_THAT(told, ElementsAre(0.5f, 1, 2, FloatNear(2.8f, 1e-5f)));
}

/// A view of 100 x 100 at the lower left, with a content of 500 in height that hangs from its top.
class ScrollViewTest : public CanvasTest
{
protected:
    void SetUp() override
    {
        CanvasTest::SetUp();
        view = &AddTo<ScrollView>(AddImage({0, 0, 100, 100}));
        AddTo<RectMask>(*view);
        content = &Add<RectTransform>({}, view);
        // The content is tied to the view's upper edge and takes its width. With the pivot at its
        // top left, its position is 0 at the top and 500 - 100 = 400 at the bottom.
        content->SetAnchors({0, 1}, {1, 1});
        content->SetPivot({0, 1});
        content->SetSizeDelta({0, 500});
        view->content = content;
        view->horizontal = false;
        view->onValueChanged->Add([this](Vector2 position) { told.push_back(position); });
        Step();
    }
    float Scrolled() const { return content->AnchoredPosition().y; }
    /// The drag begins with the first move, so the content follows by `way`.
    static void Pull(float way)
    {
        Finger(Began, 50, 30);
        Finger(Moved, 50, 50);
        // Also moves 20 sideways, which must have no effect because horizontal scrolling is off.
        Finger(Moved, 70, 50 + way);
    }
    // Runs long enough for coasting and springing back to end, then demands a step without any
    // call. It leaves `told` empty, on which later checks rely.
    void ComeToRest()
    {
        for (int i = 0; i < 400; ++i)
            Step();
        told.clear();
        Step();
        EXPECT_TRUE(told.empty()) << "it still moves";
    }

    ScrollView* view = nullptr;
    RectTransform* content = nullptr;
    std::vector<Vector2> told;
};

TEST_F(ScrollViewTest, AButtonInItClicksOrScrolls)
{
    int clicks = 0;
    // Counted from the lower left of the 500 high content, so the button fills the top 100, which
    // is what the view shows at first.
    auto& button = AddTo<Button>(AddImage({0, 400, 100, 100}, white, content));
    button.onClick->Add([&] { ++clicks; });
    Tap(50, 30);
    EXPECT_EQ(clicks, 1);
    EXPECT_TRUE(told.empty());

    // Without inertia the content stays where the finger leaves it.
    view->inertia = false;
    Pull(40);
    EXPECT_NE(button.State(), SelectionState::Pressed);
    // The drag has taken the press away from the button, so lifting the finger does not click.
    Finger(Ended, 70, 90);
    EXPECT_EQ(clicks, 1);
    EXPECT_NEAR(Scrolled(), 40, 0.01);
    EXPECT_EQ(content->AnchoredPosition().x, 0);
    ASSERT_EQ(told.size(), 1u);
    // The position is 1 at the top and 0 at the bottom: 1 - 40 / 400 = 0.9.
    EXPECT_NEAR(told[0].y, 0.9, 1e-4);
}

TEST_F(ScrollViewTest, AFlickCoastsAndAHeldFingerDoesNot)
{
    Pull(10);
    // The finger rests before it is lifted, so no speed is left to coast with. The second pull is
    // let go at once and runs on.
    for (int i = 0; i < 30; ++i)
        Step();
    Finger(Ended, 70, 60);
    ComeToRest();
    EXPECT_NEAR(Scrolled(), 10, 0.01);

    Pull(10);
    Finger(Ended, 70, 60);
    ComeToRest();
    EXPECT_THAT(Scrolled(), testing::AllOf(testing::Gt(60), testing::Lt(400)));

    for (ScrollMovement movement : {ScrollMovement::Elastic, ScrollMovement::Clamped}) {
        view->movementType = movement;
        // Starts at 200. The pull brings it to 320, and the remaining speed has to carry it over
        // the last 80.
        view->SetNormalizedPosition({0, 0.5f});
        Pull(120);
        Finger(Ended, 70, 170);
        ComeToRest();
        EXPECT_NEAR(Scrolled(), 400, 0.02) << "a hard one ends at the end";
    }
}

TEST_F(ScrollViewTest, EndsAreElasticOrClamped)
{
    Pull(-40);
    // Beyond an end the content follows the finger only in part: less than 30 of the 40.
    EXPECT_THAT(Scrolled(), testing::AllOf(testing::Gt(-30), testing::Lt(-10)));
    Finger(Ended, 70, 10);
    ComeToRest();
    EXPECT_NEAR(Scrolled(), 0, 0.01);

    view->movementType = ScrollMovement::Clamped;
    Pull(-40);
    Finger(Ended, 70, 10);
    // Already at the top, a clamped view does not move at all, so nobody is told.
    EXPECT_TRUE(told.empty());

    view->SetNormalizedPosition({0, 0});
    content->SetSizeDelta({0, 30});
    Step();
    EXPECT_NEAR(Scrolled(), 0, 0.01) << "a content that has become short rests at the top";
}

TEST_F(ScrollViewTest, BarWheelAndContentFollowEachOther)
{
    auto& bar = AddTo<ScrollBar>(AddImage({100, 0, 20, 100}));
    bar.SetDirection(TrackDirection::BottomToTop);
    bar.SetHandle(&Add<RectTransform>({}, &bar));
    view->SetBar(Axis::Vertical, &bar);
    Step();
    // The view shows 100 of 500, so the handle covers 0.2 of the bar.
    EXPECT_NEAR(bar.Size(), 0.2, 1e-4);
    EXPECT_EQ(bar.Value(), 1);

    int changes = 0;
    bar.onValueChanged->Add([&](float) { ++changes; });
    // The handle reaches from 80 to 100 and has 80 left to travel, so 40 down is half the way, or
    // 200 of 400. It must not jump to put its middle at 90 under the finger.
    Finger(Began, 110, 83);   // on the handle, beside its middle
    Finger(Moved, 110, 43);
    Finger(Ended, 110, 43);
    EXPECT_NEAR(Scrolled(), 200, 0.05);
    EXPECT_EQ(changes, 1);

    // The wheel acts on what lies under the pointer, so that has to be over the view first. The
    // turn is large enough to reach the end.
    Input::Push(MouseMoveEvent{{50, 50}});
    Input::Push(WheelEvent{-100});
    Step();
    EXPECT_NEAR(Scrolled(), 400, 0.05);
    EXPECT_NEAR(bar.Value(), 0, 1e-4);

    // The view is destroyed from within its own call. The bar lies beside it on the canvas and
    // lives on, and must not reach for the view afterwards.
    view->onValueChanged->Add([&](Vector2) { DestroyNow(&view->Object()); });
    bar.SetValue(1);
    Step();
    bar.SetValue(0.5f);   // nobody listens any more
}

class InputFieldTest : public CanvasTest
{
protected:
    void SetUp() override
    {
        CanvasTest::SetUp();
        field = &AddTo<InputField>(AddImage({0, 0, 100, 30}, black));
        field->SetLabel(&Add<Text>({0, 0, 100, 30}, field));
        Tap(50, 15);
    }
    static void Type(std::string text) { Input::Push(TextEvent{std::move(text)}); }
    // Only queues the key's way down and up, so several keys and texts can wait together and their
    // order is put to the test.
    static void Hit(Key key)
    {
        Input::Push(KeyEvent{key, true});
        Input::Push(KeyEvent{key, false});
    }
    static void Wait(int frames)
    {
        while (frames-- > 0)
            Step();
    }

    InputField* field = nullptr;
};

TEST_F(InputFieldTest, EditsByWholeCharactersInTheOrderOfTheKeys)
{
    // The line break is dropped. Backspace takes the whole emoji, `<b>` goes in before the last b,
    // and Delete takes the whole Chinese character after the a. What remains is `a<b>b`.
    Type("a剑😀\nb");
    Hit(Key::Left);
    Hit(Key::Backspace);
    Type("<b>");
    Hit(Key::Home);
    Hit(Key::Right);
    Hit(Key::Delete);
    Wait(12);
    EXPECT_EQ(field->GetText(), "a<b>b");

    Hit(Key::End);
    Input::Push(KeyEvent{Key::Backspace, true});
    // One press would remove a single character; five are gone because the key stays down.
    Wait(60);
    Input::Push(KeyEvent{Key::Backspace, false});
    Step();
    EXPECT_EQ(field->GetText(), "") << "a held key repeats";
}

TEST_F(InputFieldTest, ALongTextMovesSoThatTheCaretStaysInside)
{
    // The caret's position counts from the middle of the 100 wide label, so adding 50 gives the
    // distance from its left edge.
    auto caret = [&] { return field->Label()->Transform().Find("Caret")->LocalPosition().x + 50; };
    Type("The quick brown fox jumps over the lazy dog");
    Step();
    EXPECT_THAT(field->Label()->GetText(), testing::EndsWith("lazy dog"));
    EXPECT_NEAR(caret(), field->Label()->PreferredWidth(), 1);
    EXPECT_LE(caret(), 100);
    Press(Key::Home);
    EXPECT_THAT(field->Label()->GetText(), testing::StartsWith("The quick"));
    EXPECT_LE(field->Label()->PreferredWidth(), 101);
    EXPECT_NEAR(caret(), 0, 1);

    // A tap at the width of the first word puts the caret right behind it, since the label shows
    // the text from its start again.
    Tap(TextGenerator::PreferredWidth("The", {}), 15);
    Type("!");
    Step();
    EXPECT_THAT(field->GetText(), testing::StartsWith("The! quick"));
}

TEST_F(InputFieldTest, AListenerMayReplaceTheTextOrDestroyTheField)
{
    // Cutting the text to one character settles at once, because `x` cut again is still `x`. The
    // text `xy` destroys the field in the middle of its own call.
    field->onValueChanged->Add([&](const std::string& text) {
        text == "xy" ? DestroyNow(&field->Object()) : field->SetText(text.substr(0, 1));
    });
    // Contains a byte that cannot occur in UTF-8 and a character that breaks off after two of its
    // three bytes.
    Type("x\xff\xe5\x89 and more");
    Step();
    EXPECT_EQ(field->GetText(), "x");
    Type("y");
    // Queued behind the `y` that destroys the field, so this key arrives when there is nothing
    // left to edit.
    Hit(Key::Backspace);
    Wait(3);
    EXPECT_FALSE(Input::IsTyping());
}

}   // namespace
}   // namespace engine
