/*
 * Feeds touches, mouse and keys to the event system and checks which handlers hear of them, and in
 * what order. Recorder components write "object.event" into one shared string, which Heard returns
 * and empties, so each check covers what came since the last one. Events climb from the graphic
 * that was hit to the nearest parent with a fitting handler: a press on the text reaches "a",
 * while a drag begun there reaches "list". The later tests let handlers throw, hide or destroy
 * objects in the middle of this.
 */
#include "canvas_test.h"
#include "engine/canvas/controls/button.h"

namespace engine {
namespace {

using enum TouchPhase;

std::string heard;

struct Recorder : Component
{
    void Note(const char* event)
    {
        // The event is written down before the hook runs, so it counts even if the hook throws or
        // destroys this object. Nothing of the object is used after the hook.
        heard += (heard.empty() ? "" : " ") + Object().Name() + "." + event;
        if (then)
            then(event);
    }
    std::function<void(std::string_view)> then;
};

struct Presses final : Recorder,
                       PointerDownHandler,
                       PointerUpHandler,
                       PointerClickHandler,
                       PointerEnterHandler,
                       PointerExitHandler,
                       DropHandler
{
    void OnPointerDown(PointerEventData& data) override
    {
        pointerId = data.pointerId;
        Note("down");
    }
    void OnPointerUp(PointerEventData&) override { Note("up"); }
    void OnPointerClick(PointerEventData&) override { Note("click"); }
    void OnPointerEnter(PointerEventData&) override { Note("enter"); }
    void OnPointerExit(PointerEventData&) override { Note("exit"); }
    void OnDrop(PointerEventData&) override { Note("drop"); }
    int pointerId = 0;
};

struct Drags final : Recorder,
                     InitializePotentialDragHandler,
                     BeginDragHandler,
                     DragHandler,
                     EndDragHandler,
                     ScrollHandler
{
    void OnInitializePotentialDrag(PointerEventData&) override { Note("init"); }
    void OnBeginDrag(PointerEventData&) override { Note("begin"); }
    void OnDrag(PointerEventData& data) override
    {
        delta = data.delta;
        Note("drag");
    }
    void OnEndDrag(PointerEventData&) override { Note("end"); }
    void OnScroll(PointerEventData&) override { Note("scroll"); }
    Vector2 delta;
};

struct Keys final : Recorder, SelectHandler, DeselectHandler, MoveHandler, SubmitHandler, CancelHandler
{
    void OnSelect(BaseEventData&) override { Note("select"); }
    void OnDeselect(BaseEventData&) override { Note("deselect"); }
    void OnMove(AxisEventData&) override { Note("move"); }
    void OnSubmit(BaseEventData&) override { Note("submit"); }
    void OnCancel(BaseEventData&) override { Note("cancel"); }
};

/// "list" (0 to 100, takes drags) holds "a" (0 to 50, takes presses), which is covered by a text; "b" lies at 200 to 250.
class Pointers : public CanvasTest
{
protected:
    void SetUp() override
    {
        CanvasTest::SetUp();
        list = &Named<Drags>("list", {0, 0, 100, 100});
        a = &Named<Presses>("a", {0, 0, 50, 50}, list);
        Add<Text>({0, 0, 50, 50}, a);
        b = &Named<Presses>("b", {200, 0, 50, 50});
        heard.clear();
    }
    template <class T>
    T& Named(const char* name, const Rect& place, Component* parent = nullptr)
    {
        // The component sits on an image because a pointer can hit only graphics; without a parent
        // the image goes straight onto the canvas.
        T& made = AddTo<T>(AddImage(place, white, parent));
        made.Object().SetName(name);
        return made;
    }
    static std::string Heard() { return std::exchange(heard, {}); }

    Drags* list = nullptr;
    Presses* a = nullptr;
    Presses* b = nullptr;
};

TEST_F(Pointers, FingersSendTheirEventsInOrder)
{
    struct Case
    {
        const char* name;
        std::vector<std::pair<TouchPhase, float>> steps;
        const char* events;   // after those of the press
    };
    // Steps are a phase and an x, with y staying at 10. From the press at 10, a move by 9 is still
    // a tap and one by 11 a drag. A drag takes the press away from "a", hence its "up" without a
    // click. Stationary sends nothing, and a cancelled finger neither clicks nor drops. In the
    // last case a second Began without an end closes the old press first.
    const Case cases[] = {
        {"a tap", {{Ended, 10}}, "a.up a.click a.exit"},
        {"a shaky tap", {{Moved, 19}, {Ended, 19}}, "a.up a.click a.exit"},
        {"a drag",
         {{Moved, 21}, {Stationary, 21}, {Moved, 30}, {Ended, 30}},
         "list.begin a.up list.drag list.drag a.drop list.end a.exit"},
        {"a drop", {{Moved, 210}, {Ended, 210}}, "a.exit b.enter list.begin a.up list.drag b.drop list.end b.exit"},
        {"let go elsewhere", {{Ended, 210}}, "a.up a.exit"},
        {"cancelled", {{Canceled, 10}}, "a.up a.exit"},
        {"a cancelled drag", {{Moved, 30}, {Canceled, 30}}, "list.begin a.up list.drag list.end a.exit"},
        {"vanished", {{Began, 210}, {Ended, 210}}, "a.up a.exit b.enter b.down b.up b.click b.exit"}};
    for (const Case& c : cases) {
        Finger(Began, 10, 10);
        EXPECT_EQ(Heard(), "a.enter a.down list.init") << c.name;
        for (auto [phase, x] : c.steps)
            Finger(phase, x, 10);
        EXPECT_EQ(Heard(), c.events) << c.name;
    }
}

TEST_F(Pointers, TwoFingersWorkSideBySideAndAreKnownToBeOverTheUi)
{
    Finger(Began, 70, 70, 1);
    Finger(Began, 210, 10, 2);
    Finger(Began, 150, 10, 3);
    EXPECT_TRUE(Input::IsOverUi(1) && Input::IsOverUi(2) && !Input::IsOverUi(3));
    Finger(Moved, 90, 75, 1);
    for (int finger : {3, 2, 1})
        Finger(Ended, 210, 10, finger);
    // Finger 3 began beside the UI and adds nothing, though it ends over "b". Finger 2 clicks
    // there. Finger 1 still drags the list, so its end over "b" is a drop. The drag went from 70,
    // 70 to 90, 75, hence the delta of 20, 5.
    EXPECT_EQ(Heard(), "list.init b.enter b.down list.begin list.drag b.up b.click b.exit b.drop list.end");
    EXPECT_EQ(list->delta, (Vector2{20, 5}));
    EXPECT_EQ(b->pointerId, 2);
}

TEST_F(Pointers, TheMouseHoversOnlyByItselfAndATapIsOneClick)
{
    Tap(210, 10);
    Step();
    EXPECT_EQ(Heard(), "b.enter b.down b.up b.click b.exit");
    auto send = [](const InputEvent& event) {
        Input::Push(event);
        Step();
    };
    send(MouseMoveEvent{{10, 10}});
    send(WheelEvent{1});
    send(MouseMoveEvent{{210, 10}});
    EXPECT_EQ(Heard(), "a.enter list.scroll a.exit b.enter");
    send(MouseButtonEvent{MouseButton::Right, true, {210, 10}});
    send(MouseButtonEvent{MouseButton::Right, false, {210, 10}});
    EXPECT_EQ(Heard(), "b.down b.up b.click");
    EXPECT_EQ(b->pointerId, -2);

    // The mouse still hovers over "b", so the change ends that with an exit; the button then acts
    // like a finger, with its own enter and exit. The setting is global and is put back for other
    // tests.
    Input::SetMouseIsFinger(true);
    send(MouseButtonEvent{MouseButton::Left, true, {210, 10}});
    send(MouseButtonEvent{MouseButton::Left, false, {210, 10}});
    Step();
    Input::SetMouseIsFinger(false);
    EXPECT_EQ(Heard(), "b.exit b.enter b.down b.up b.click b.exit");
}

TEST_F(Pointers, AHandlerMayFailOrDestroyAnything)
{
    AddTo<Presses>(*b);
    // With two components on "b" each event is heard twice. An exception from the first must not
    // keep the second, or later events, from being sent.
    b->then = [](std::string_view) { throw std::runtime_error("broken"); };
    Tap(210, 10);
    EXPECT_EQ(Heard(), "b.enter b.enter b.down b.down b.up b.up b.click b.click b.exit b.exit");

    // The others hear of the click that hides their object, but not of a press whose end they would miss.
    const std::string press = "b.enter b.enter b.down";
    for (const auto& [last, events] :
         {std::pair("down", press), {"click", press + " b.down b.up b.up b.click b.click"}}) {
        b->then = [&](std::string_view event) { b->Object().SetActive(event != last); };
        Tap(210, 10);
        EXPECT_EQ(Heard(), events);
        b->Object().SetActive(true);
    }

    for (std::string_view fatal : {"enter", "down", "up", "click"}) {
        // The last round has cleared the scene, so everything is built anew. After the fatal event
        // nothing more may be heard: when "down" clears the scene, for example, the "init" for the
        // list must not follow.
        SetUp();
        a->then = [&](std::string_view event) {
            if (event == fatal)
                Scene::Clear();
        };
        Tap(10, 10);
        EXPECT_TRUE(Heard().ends_with(fatal));
    }
}

TEST_F(Pointers, HitsComeInTheReverseOrderOfDrawing)
{
    auto &above = AddImage({200, 0, 9, 9}, white, &AddCanvas(20, 8)),
         &below = AddImage({200, 0, 9, 9}, white, &AddCanvas(24, 4));
    auto& nested = AddImage({200, 0, 9, 9});
    AddTo<Canvas>(nested).SetOverrideSorting(true);
    nested.GetCanvas()->SetSortingOrder(-1);
    auto& later = AddImage({200, 0, 9, 9});
    AddImage({200, 0, 9, 9}).raycastTarget = false;
    auto& turned = AddImage({203, 3, 20, 20});   // its box holds the point, it doesn't
    turned.Transform().SetLocalEulerAngles({0, 0, 45});
    auto hits = [] {
        std::vector<Graphic*> graphics;
        for (const GraphicHit& hit : EventSystem::RaycastAll({203, 3}))
            graphics.push_back(hit.graphic.Get());
        return graphics;
    };
    // Among graphics of one canvas the later one comes first; the nested canvas with order -1
    // falls behind its parent's graphics but stays before the canvas below. Without its raycaster
    // the canvas gives no hits, nor does the nested one.
    EXPECT_EQ(hits(), (std::vector<Graphic*>{&above, &later, b->Object().Get<Graphic>(), &nested, &below}));
    canvas->Object().Get<GraphicRaycaster>()->SetEnabled(false);
    above.Object().SetActive(false);
    EXPECT_EQ(hits(), std::vector<Graphic*>{&below});
}

TEST_F(Pointers, OnlyTheNewestEventSystemWorks)
{
    Finger(Began, 210, 10);
    GameObject::Create("second").Add<EventSystem>();
    Finger(Ended, 210, 10);
    // The new system takes over in the middle of a press, which ends with up and exit but no
    // click. The tap after it is heard once, not once for each system.
    EXPECT_EQ(Heard(), "b.enter b.down b.up b.exit");
    Tap(210, 10);
    EXPECT_EQ(Heard(), "b.enter b.down b.up b.click b.exit");
}

TEST_F(Pointers, ADestroyedEventSystemEndsItsDrags)
{
    Finger(Began, 80, 10);
    Finger(Moved, 80, 40);
    Heard();
    DestroyNow(events);
    Step();
    EXPECT_EQ(Heard(), "list.end");
}

TEST_F(Pointers, ADragOfTheObjectThatTookThePressIsNoClickOnItsChild)
{
    struct Clicks final : Recorder, PointerClickHandler
    {
        void OnPointerClick(PointerEventData&) override { Note("click"); }
    };
    // The list now takes both press and drag, while the row takes clicks alone. A drag on one
    // object doesn't call off its press as a change of objects would, so the click on the row has
    // to be held back separately.
    AddTo<Presses>(*list);
    Named<Clicks>("row", {60, 0, 40, 100}, list);
    Finger(Began, 80, 10);
    Finger(Moved, 80, 40);
    Finger(Ended, 80, 40);
    EXPECT_EQ(Heard().find("click"), std::string::npos);
    Tap(80, 40);
    EXPECT_NE(Heard().find("row.click"), std::string::npos);
}

TEST_F(Pointers, APressSelectsAControlAndKeysMoveOnAndSubmit)
{
    int clicks = 0;
    auto control = [&](const char* name, float x, float y) -> Button& {
        auto& button = AddTo<Button>(Named<Keys>(name, {x, y, 20, 20}));
        button.onClick->Add([&] { ++clicks; });
        return button;
    };
    Button& first = control("first", 100, 120);
    control("off", 130, 120).SetInteractable(false);
    AddTo<Canvas>(control("hidden", 135, 122)).SetEnabled(false);
    Button& next = control("next", 160, 125);
    control("far", 260, 120);
    control("above", 105, 150);
    Tap(110, 130);
    EXPECT_EQ(first.State(), SelectionState::Highlighted);
    // To the right of "first", "off" can't be used and the canvas of "hidden" is disabled, so the
    // move skips both and picks "next" over "far" and "above". The two clicks are the tap on
    // "first" and Return on "next".
    Press(Key::Right);
    Press(Key::Return);
    Press(Key::Escape);
    EXPECT_EQ(Heard(), "first.select first.move first.deselect next.select next.submit next.cancel");
    EXPECT_EQ(clicks, 2);
    EXPECT_EQ(events->Selected(), &next.Object());
    Tap(140, 130);
    EXPECT_EQ(Heard(), "next.deselect");
    EXPECT_EQ(clicks, 2);
    // "hidden" covers this point as well, 135 to 155 by 122 to 142, so the dimmed colour also
    // tells that it isn't drawn.
    EXPECT_NEAR(PixelAt(140, 130).r, 99, 2) << "disabled";
}

}   // namespace
}   // namespace engine
