/*
 * Pushes raw touch, mouse, key, wheel and acceleration events into Input and checks what can be
 * read back frame by frame. Pushed events wait until Frame::Run; those that would hide an earlier
 * press or phase stay queued for a later frame, so the tests run frames one at a time and look in
 * between. Input is static and shared by the tests, which is why they lift their fingers and take
 * back the settings they change.
 */
#include "engine/core/frame.h"
#include "engine/input/input.h"

#include <gmock/gmock.h>

using namespace engine;
using testing::ElementsAre;

namespace {

class InputTest : public testing::Test
{
protected:
    // Once for the whole suite, before its first test, since the tests share one Input.
    static void SetUpTestSuite() { StartInput(); }
    /// Nothing is pressed and nothing waits when a test begins.
    void SetUp() override
    {
        // One second of frames works off what the test before has queued, such as the ends of
        // fingers pushed in its last lines.
        for (int i = 0; i < 60; ++i)
            Frame::Run(1.0 / 60);
    }

    static void Finger(int id, TouchPhase phase, float x, float y) { Input::Push(TouchEvent{id, phase, {x, y}}); }

    /// "id phase x,y +dx,dy" of each finger in the next frame.
    static std::vector<std::string> NextTouches()
    {
        // Runs the frame first, so each call moves the input on and two calls in a row show two
        // different frames.
        Frame::Run(1.0 / 60);
        std::vector<std::string> texts;
        for (const Touch& touch : Input::Touches()) {
            texts.push_back(std::to_string(touch.fingerId) + " " + EnumeratorName(touch.phase) + " " +
                            ToText(touch.position.x) + "," + ToText(touch.position.y) + " +" +
                            ToText(touch.deltaPosition.x) + "," + ToText(touch.deltaPosition.y));
        }
        return texts;
    }
};

TEST_F(InputTest, AFingerShowsOnePhaseAFrameHoweverFastItWas)
{
    // Four events arrive before one frame. Began and Ended get a frame each, and the two moves
    // between them merge into one step from 10,10 to 30,15, which is +20,5.
    Finger(7, TouchPhase::Began, 10, 10);
    Finger(7, TouchPhase::Moved, 20, 10);
    Finger(7, TouchPhase::Moved, 30, 15);
    Finger(7, TouchPhase::Ended, 30, 15);
    EXPECT_THAT(NextTouches(), ElementsAre("7 Began 10,10 +0,0"));
    EXPECT_THAT(NextTouches(), ElementsAre("7 Moved 30,15 +20,5"));
    EXPECT_THAT(NextTouches(), ElementsAre("7 Ended 30,15 +0,0"));
    // A finger is gone in the frame after its end.
    EXPECT_THAT(NextTouches(), ElementsAre());
}

TEST_F(InputTest, FingersKeepTheirOrderUntilTheyEnd)
{
    Finger(5, TouchPhase::Began, 1, 1);
    Finger(2, TouchPhase::Began, 2, 2);
    // Listed in the order in which they began, not by id.
    EXPECT_THAT(NextTouches(), ElementsAre("5 Began 1,1 +0,0", "2 Began 2,2 +0,0"));
    Finger(2, TouchPhase::Moved, 4, 4);
    // A finger without news is still listed, as Stationary.
    EXPECT_THAT(NextTouches(), ElementsAre("5 Stationary 1,1 +0,0", "2 Moved 4,4 +2,2"));
    Finger(5, TouchPhase::Canceled, 1, 1);
    EXPECT_THAT(NextTouches(), ElementsAre("5 Canceled 1,1 +0,0", "2 Stationary 4,4 +0,0"));
    Finger(2, TouchPhase::Began, 9, 9);   // vanished without an end and came back
    // It starts afresh: the step is 0,0 and not the 5,5 from where it was last seen.
    EXPECT_THAT(NextTouches(), ElementsAre("2 Began 9,9 +0,0"));
    Finger(2, TouchPhase::Ended, 9, 9);
    Finger(3, TouchPhase::Moved, 9, 9);   // never began
    // The move of finger 3 is dropped, because a finger exists only from its Began on.
    EXPECT_THAT(NextTouches(), ElementsAre("2 Ended 9,9 +0,0"));
}

TEST_F(InputTest, TheMouseFollowsTheFirstFinger)
{
    Finger(1, TouchPhase::Began, 10, 10);
    // Both begin in the same frame; the mouse takes the one that was pushed first.
    Finger(2, TouchPhase::Began, 90, 90);
    Frame::Run(0.01);
    EXPECT_EQ(Input::MousePosition(), (Vector2{10, 10}));
    EXPECT_TRUE(Input::WentDown(MouseButton::Left));

    Finger(1, TouchPhase::Ended, 12, 10);
    Finger(3, TouchPhase::Began, 50, 50);   // not the first: 2 is still down
    Frame::Run(0.01);
    EXPECT_EQ(Input::MousePosition(), (Vector2{12, 10}));
    EXPECT_TRUE(Input::WentUp(MouseButton::Left));
    EXPECT_FALSE(Input::IsHeld(MouseButton::Left));

    Finger(2, TouchPhase::Ended, 90, 90);
    Finger(3, TouchPhase::Ended, 50, 50);
    // With 2 and 3 lifted, no finger is left, so this one counts as the first again, even within
    // the same frame.
    Finger(4, TouchPhase::Began, 60, 60);
    Frame::Run(0.01);
    EXPECT_EQ(Input::MousePosition(), (Vector2{60, 60}));
    EXPECT_TRUE(Input::IsHeld(MouseButton::Left));
    Finger(4, TouchPhase::Ended, 60, 60);
}

TEST_F(InputTest, AQuickClickIsSeenDownAndUpWhereItHappened)
{
    // The press, the move and the release arrive before one frame. The move has to wait along with
    // the release, or the click would be seen at 300,300 instead of 10,20.
    Input::Push(MouseButtonEvent{MouseButton::Right, true, {10, 20}});
    Input::Push(MouseMoveEvent{{300, 300}});
    Input::Push(MouseButtonEvent{MouseButton::Right, false, {300, 300}});
    Input::Push(WheelEvent{1});
    Input::Push(WheelEvent{2});
    Frame::Run(0.01);
    EXPECT_TRUE(Input::WentDown(MouseButton::Right) && Input::IsHeld(MouseButton::Right));
    EXPECT_EQ(Input::MousePosition(), (Vector2{10, 20}));
    Frame::Run(0.01);
    EXPECT_TRUE(Input::WentUp(MouseButton::Right) && !Input::IsHeld(MouseButton::Right));
    EXPECT_EQ(Input::MousePosition(), (Vector2{300, 300}));
    // The two wheel steps were pushed behind the release, so they come in its frame, added up: 1 +
    // 2.
    EXPECT_EQ(Input::Axis("Mouse ScrollWheel"), 3);
    Frame::Run(0.01);
    EXPECT_FALSE(Input::WentUp(MouseButton::Right));
    EXPECT_EQ(Input::Wheel(), 0);
}

TEST_F(InputTest, KeysGoDownOnceAndDriveTheAxes)
{
    // KeyByName gives the same key as Key::W, so the next event repeats it and the key still
    // counts as pressed once.
    Input::Push(KeyEvent{KeyByName("w"), true});
    Input::Push(KeyEvent{Key::W, true});   // repeated by the keyboard
    Input::Push(KeyEvent{KeyByName("left"), true});
    Frame::Run(0.01);
    EXPECT_TRUE(Input::WentDown(Key::W) && Input::IsHeld(Key::W));
    EXPECT_EQ(Input::Axis("Vertical"), 1);
    EXPECT_EQ(Input::Axis("Horizontal"), -1);
    Frame::Run(0.01);
    // Going down is true for one frame; being held lasts until the release.
    EXPECT_TRUE(!Input::WentDown(Key::W) && Input::IsHeld(Key::W));
    Input::Push(KeyEvent{Key::W, false});
    Input::Push(KeyEvent{Key::Left, false});
    Frame::Run(0.01);
    EXPECT_TRUE(Input::WentUp(Key::W) && !Input::IsHeld(Key::W));
}

TEST_F(InputTest, InAWindowTheLeftButtonIsAFingerAndOneClickStaysOne)
{
    // From here on the left button also acts as a finger, with id 99.
    Input::SetMouseIsFinger(true);
    Input::Push(MouseButtonEvent{MouseButton::Left, true, {10, 20}});
    Input::Push(MouseMoveEvent{{40, 20}});
    Input::Push(MouseButtonEvent{MouseButton::Left, false, {40, 20}});
    Input::Push(MouseMoveEvent{{40, 70}});
    EXPECT_THAT(NextTouches(), ElementsAre("99 Began 10,20 +0,0"));
    EXPECT_TRUE(Input::ButtonWentDown("Fire1") && Input::MouseFollowsFinger());
    EXPECT_THAT(NextTouches(), ElementsAre("99 Moved 40,20 +30,0"));
    // The axis is a tenth of the way in pixels: 30 gives 3, and the later 50 upwards gives 5.
    EXPECT_EQ(Input::Axis("Mouse X"), 3);
    EXPECT_THAT(NextTouches(), ElementsAre("99 Ended 40,20 +0,0"));
    EXPECT_TRUE(Input::WentUp(MouseButton::Left));
    EXPECT_THAT(NextTouches(), ElementsAre());
    // The last move waited until the finger was gone, so it moves the mouse alone.
    EXPECT_EQ(Input::Axis("Mouse Y"), 5);
    EXPECT_FALSE(Input::MouseFollowsFinger());
    // The setting would outlast this test and turn later clicks into touches.
    Input::SetMouseIsFinger(false);
}

TEST_F(InputTest, TheUiIsAskedAboutAFingerInTheFrameInWhichItBegins)
{
    // Everything left of x = 100 counts as UI: finger 1 at 50 is over it, finger 2 at 150 isn't.
    // The id -1 answers like finger 1, the first one down, and finger 3, which isn't down, is over
    // nothing.
    Input::SetUiTest([](int, Vector2 position) { return position.x < 100; });
    Finger(1, TouchPhase::Began, 50, 0);
    Finger(2, TouchPhase::Began, 150, 0);
    Frame::Run(0.01);
    EXPECT_TRUE(Input::IsOverUi(1) && Input::IsOverUi(-1));
    EXPECT_FALSE(Input::IsOverUi(2) || Input::IsOverUi(3));
    // Takes the test away again, so that it doesn't reach into later tests.
    Input::SetUiTest({});
    Finger(1, TouchPhase::Ended, 50, 0);
    Finger(2, TouchPhase::Ended, 150, 0);
}

TEST_F(InputTest, MenusHearArrowsAndNamedButtonsButNotTheWalkingKeys)
{
    // D is held together with Down, yet the menu moves by (0, -1) alone. Key::None has to do no
    // harm.
    for (Key key : {Key::KeypadEnter, Key::Down, Key::D, Key::None}) {
        Input::Push(KeyEvent{key, true});
    }
    Frame::Run(0.01);
    EXPECT_TRUE(Input::ButtonWentDown("Submit"));
    EXPECT_FALSE(Input::IsButtonHeld("Cancel") || Input::IsButtonHeld("nonsense"));
    EXPECT_EQ(Input::MenuMove(), (Vector2{0, -1}));
    // Lets go of what is held, without a release event for each key.
    Input::ResetAxes();
    EXPECT_FALSE(Input::IsAnyHeld());
}

TEST(KeyNames, ScriptsRelyOnTheNumbers)
{
    // Case doesn't matter in names. A single ASCII character stands for its own code, letters in
    // lower case, so M is 109. Unknown names, the empty one and bytes beyond ASCII give 0.
    const std::pair<const char*, int> known[] = {
        {"LeftControl", 306}, {"keypaddivide", 267}, {"Tab", 9},  {"M", 109}, {";", 59}, {"Escape", 27}, {"`", 96},
        {"nonsense", 0},      {"\x7f", 127},         {"\xe4", 0}, {"", 0}};
    for (auto [name, number] : known)
        EXPECT_EQ(static_cast<int>(KeyByName(name)), number) << name;
}

TEST_F(InputTest, EveryAccelerationSinceTheLastFrameIsThere)
{
    Input::Push(AccelerationEvent{{0, -1, 0}, 0.01f});
    Input::Push(AccelerationEvent{{2, -1, 0}, 0.02f});
    Frame::Run(0.03);
    ASSERT_EQ(Input::AccelerationEvents().size(), 2u);
    EXPECT_EQ(Input::AccelerationEvents()[1].deltaTime, 0.02f);
    // The latest event is the current value, and it stays when a frame brings no new one, while
    // the list starts empty.
    EXPECT_EQ(Input::Acceleration(), (Vector3{2, -1, 0}));
    Frame::Run(0.03);
    EXPECT_TRUE(Input::AccelerationEvents().empty());
    EXPECT_EQ(Input::Acceleration(), (Vector3{2, -1, 0}));
}

}   // namespace
