/*
 * Feeds touches to the input control and compares what the scripts hear of them. The fixture
 * builds the game's canvas with one image and defines script functions that write their names into
 * the global `heard`. Tick pushes the events, runs a frame so that the input takes them in, ticks
 * the control and returns the collected names, which also empties the list. A call therefore tells
 * only of its own frame.
 */
#include "engine/canvas/canvas.h"
#include "engine/canvas/events/event_system.h"
#include "engine/canvas/graphics/image.h"
#include "engine/canvas/rect_transform.h"
#include "entities/ec_object_component.h"
#include "entities/input/ec_hp_input_filter.h"
#include "entities_test.h"

namespace entities {
namespace {

using enum TouchPhase;

/// An image of the game's canvas covers the 100 by 100 pixels in the lower left corner.
class TouchesTest : public EntitiesTest
{
protected:
    void SetUp() override
    {
        GameObject& canvas = GameObject::Create("Canvas", &GameObject::Create("QGUIRoot"));
        canvas.Add<Canvas>();
        canvas.Add<GraphicRaycaster>();
        canvas.Add<EventSystem>();
        GameObject& image = GameObject::Create("image", &canvas);
        image.Add<Image>();
        // Around the origin only a quarter of the 200 by 200 lies on the screen, which makes the
        // 100 by 100 pixels.
        image.Get<RectTransform>()->SetSizeDelta({200, 200});
        Frame::Run(0.125);
        image.SetPosition({});
        Frame::Run(0.125);
        script::RunChunk(R"(
            heard = ""
            for name in ("ClickScreen TouchDown TouchMoved TouchDownInUI TouchMovedInUI TouchUp TouchZoom"):gmatch("%S+") do
                _G["On" .. name] = function() heard = heard .. name .. " " end
            end)");
        ctrl.Init();
    }

    /// What the scripts hear in a frame with these events.
    std::string Tick(std::initializer_list<TouchEvent> events = {})
    {
        // Pushed events count from the next frame on, so they must come before Frame::Run, and the
        // control's tick after it.
        for (const TouchEvent& event : events)
            Input::Push(event);
        Frame::Run(0.125);
        ctrl.Tick(0.125f);
        return script::RunChunk("local was = heard heard = '' return was");
    }

    ECInputCtrl ctrl;
};

TEST_F(TouchesTest, ADragThatBeginsOnTheUiNeverCountsAsOneOnTheWorld)
{
    // In a fresh slot, then right after a canceled touch, then after a frame without a touch.
    for (int round = 0; round < 3; ++round) {
        SCOPED_TRACE(round);
        EXPECT_EQ(Tick({{1, Began, {50, 0}}}), "");
        // A touch that begins on the UI is told one frame late, one on the world at once.
        EXPECT_EQ(Tick(), "TouchDownInUI ");
        EXPECT_EQ(Tick(), "");
        // 150 is beside the image, yet the touch keeps the side on which it began, up to its end.
        EXPECT_EQ(Tick({{1, Moved, {150, 0}}}), "TouchMovedInUI ");
        EXPECT_EQ(Tick({{1, Canceled, {150, 0}}}), "TouchMovedInUI TouchUp ");

        EXPECT_EQ(Tick({{1, Began, {200, 0}}}), "ClickScreen TouchDown ");
        EXPECT_EQ(Tick({{1, Canceled, {200, 0}}}), "TouchUp ");
        // Only the third round begins after an idle frame; the second follows the canceled touch
        // directly.
        if (round == 1)
            Tick();
    }
    Tick();
}

TEST_F(TouchesTest, APinchThatHasTouchedTheUiZoomsNoMoreUntilAllFingersAreLifted)
{
    // The second finger begins on the image at 50 or beside it at 150; the first is beside it both
    // times.
    for (float second : {50.f, 150.f}) {
        Tick({{1, Began, {300, 0}}, {2, Began, {second, 0}}});
        Tick();
        // Both fingers are off the image by now, so the difference comes from where they began.
        EXPECT_EQ(Tick({{1, Moved, {500, 0}}, {2, Moved, {200, 0}}}), second < 100 ? "" : "TouchZoom ");
        Tick({{1, Ended, {500, 0}}, {2, Ended, {200, 0}}});
        // The frame without fingers ends the pinch, so the second round can zoom although the
        // first could not.
        Tick();
    }
}

TEST_F(TouchesTest, OnlyTheGamesOwnCanvasCountsForAClickOnTheUi)
{
    EXPECT_TRUE(ECHPInputFilter(ctrl).IsClickOnUI({50, 50}));
    EXPECT_FALSE(ECHPInputFilter(ctrl).IsClickOnUI({150, 50}));
    // The canvas counts by the name of its root: the same point is no longer on the UI.
    Scene::Find("QGUIRoot")->SetName("other");
    EXPECT_FALSE(ECHPInputFilter(ctrl).IsClickOnUI({50, 50}));
}

TEST_F(TouchesTest, ATouchedEntityGetsOneLongClickUnlessItIsGone)
{
    script::RunChunk(R"(GameUtil.AddECObjectComponent({ OnLongClick = function() heard = "long" end },
                                                      GameObject.New("npc")))");
    // The cast holds only while the control uses this kind of filter, as it does after Init.
    auto& filter = static_cast<ECHPInputFilter&>(*ctrl.CurFilter);
    GameObject& npc = *Scene::Find("npc");
    filter.SetTouchNpc(npc.Get<ECObjectComponent>());
    // The third tick of 0.125 s brings the long click, and the later ones show that it comes once.
    for (const char* expected : {"", "", "long", "", "", ""})
        EXPECT_EQ(Tick(), expected);

    filter.SetTouchNpc(npc.Get<ECObjectComponent>());
    // The entity goes before its long click is due, and the filter must not call it any more.
    DestroyNow(&npc);
    for (int i = 0; i < 4; ++i)
        EXPECT_EQ(Tick(), "");
}

}   // namespace
}   // namespace entities
