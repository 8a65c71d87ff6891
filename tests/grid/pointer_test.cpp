/*
 * Feeds touches and mouse events to the grid and checks which events it raises, in what order, and
 * what it highlights or selects. Handlers added in SetUp write each event into one string; Do
 * pushes an input, runs a frame and returns what was written meanwhile. Further tests let handlers
 * change or destroy the grid in the middle of an event, drag a selection and move an object that
 * carries a snippet.
 */
#include "grid_test.h"

namespace grid {
namespace {

/// Territory 1 is the cells (3, 3) and (4, 3), inside territory 0.
class Pointer : public GridTest
{
protected:
    void SetUp() override
    {
        GridTest::SetUp();
        grid->Set(&S::colorizeTerritories, true);
        grid->Set(&S::highlightMode, HIGHLIGHT_MODE::Cells);
        Paint({"00000000", "00000000", "00000000", "00010000", "00010000", "00000000", "00000000", "00000000"});
        // Makes a handler that appends kind, index, event and, where there is one, the button.
        // Pressing button 0 on cell 9 gives "C9down0 ", and entering it gives "C9+ ".
        auto note = [this](std::string kind, const char* what) {
            return [=, this](Velmorant&, int index, auto... button) {
                heard += ((kind + ToText(index) + what) + ... + ToText(button)) + ' ';
            };
        };
        GridPointer& pointer = grid->Pointer();
        pointer.OnTerritoryEnter.Add(note("T", "+"));
        pointer.OnTerritoryExit.Add(note("T", "-"));
        pointer.OnTerritoryMouseDown.Add(note("T", "down"));
        pointer.OnTerritoryClick.Add(note("T", "click"));
        pointer.OnTerritoryMouseUp.Add(note("T", "up"));
        pointer.OnCellEnter.Add(note("C", "+"));
        pointer.OnCellExit.Add(note("C", "-"));
        pointer.OnCellMouseDown.Add(note("C", "down"));
        pointer.OnCellClick.Add(note("C", "click"));
        pointer.OnCellMouseUp.Add(note("C", "up"));
    }
    // Needs a living grid and the camera as it stands, so a test that changes either must work out
    // its places beforehand.
    Vector2 Over(int cell) const
    {
        const Vector3 pixel = camera->WorldToScreen(Cells().CellGetPosition(cell));
        return {pixel.x, pixel.y};
    }
    /// What is heard in the frame of this event.
    std::string Do(const InputEvent& event)
    {
        // The event waits until the frame runs, so both steps are needed before anything is heard.
        Input::Push(event);
        Frame::Run(0.02);
        return std::exchange(heard, {});
    }

    std::string heard;
};

TEST_F(Pointer, AFingerEntersPressesAndClicks)
{
    // Territories report before cells, and entering comes before pressing.
    EXPECT_EQ(Do(TouchEvent{1, TouchPhase::Began, Over(9)}), "T0+ C9+ T0down0 C9down0 ");
    EXPECT_EQ(grid->Pointer().cellHighlightedIndex(), 9);
    EXPECT_EQ(Do(TouchEvent{1, TouchPhase::Ended, Over(9)}), "T0click0 T0up0 C9click0 C9up0 ");
    // The last highlight outlives its touch, so the old territory and cell are left only now,
    // before the new ones are entered.
    EXPECT_EQ(Do(TouchEvent{1, TouchPhase::Began, Over(27)}), "T0- T1+ C9- C27+ T1down0 C27down0 ");
    grid->Set(&S::allowHighlightWhileDragging, true);
    // The finger slid from cell 27 to 35. Both are in territory 1, which is clicked; cell 35 only
    // hears the release, since the press was on another cell.
    EXPECT_EQ(Do(TouchEvent{1, TouchPhase::Ended, Over(35)}), "C27- C35+ T1click0 T1up0 C35up0 ");

    Input::SetUiTest([](int, Vector2) { return true; });
    EXPECT_EQ(Do(TouchEvent{1, TouchPhase::Began, Over(9)}), "");
    // Over the interface the highlight goes without an exit event.
    EXPECT_EQ(grid->Pointer().cellHighlightedIndex(), -1);
    Input::SetUiTest([](int, Vector2) { return false; });
    EXPECT_EQ(Do(TouchEvent{1, TouchPhase::Ended, Over(9)}), "") << "it began on the interface";
}

TEST_F(Pointer, TheMouseHighlightsTerritoriesOnHills)
{
    Device::type = DeviceType::Desktop;
    MakeHills();
    grid->Set(&S::highlightMode, HIGHLIGHT_MODE::Territories);
    grid->Set(&S::highlightFadeAmount, 0);
    grid->Set(&S::territoryHighlightColor, {0, 1, 0});
    Surfaces().TerritoryHideRegionSurface(0);
    Surfaces().TerritoryToggleRegionSurface(1, true, {0, 0, 1});
    camera->orthographic = false;
    // A low view along the hills. The point under the pointer then depends on their height and not
    // just on x and z.
    camera->Transform().SetPosition({275, 200, 100});
    camera->Transform().LookAt({275, 0, 400});

    // With territories as the highlight mode, no cell events are heard. Pointing at cell 35
    // colours cell 27 too, as the whole territory lights up.
    EXPECT_EQ(Do(MouseMoveEvent{Over(35)}), "T1+ ");
    EXPECT_EQ(CellColor(27), green);
    EXPECT_EQ(Do(MouseButtonEvent{MouseButton::Right, true, Over(35)}), "T1down1 ");
    // Released off the screen, the button gives an exit but neither a click nor a release.
    EXPECT_EQ(Do(MouseButtonEvent{MouseButton::Right, false, {-5, 0}}), "T1- ");
    EXPECT_EQ(CellColor(27), blue);

    // Cancelling stops the highlight's look, while the enter event is still heard.
    grid->Pointer().OnTerritoryHighlight.Add([](Velmorant&, int, bool& cancel) { cancel = true; });
    EXPECT_EQ(Do(MouseMoveEvent{Over(35)}), "T1+ ");
    EXPECT_EQ(CellColor(27), blue);
}

TEST_F(Pointer, AHandlerMayChangeOrDestroyTheGrid)
{
    const std::function<void(int)> deeds[] = {
        [&](int cell) { Cells().CellRemove(cell); },
        [&](int) { grid->Redraw(); },
        [&](int) { Generate(GRID_TOPOLOGY::Box, 2, 2); },
        [&](int) { throw std::runtime_error("no"); },
        [&](int) { DestroyNow(grid); },
        [&](int) { DestroyNow(&terrain->Object()); },
    };
    for (const auto& deed : deeds) {
        for (int when = 0; when < 4; ++when) {
            // Each of the 24 pairs of deed and moment starts from a new scene, since the one
            // before may have destroyed the grid or its terrain.
            SetUp();
            const Handle<Velmorant> alive = grid;
            // Worked out before the deed, after which the cells or the whole grid may be gone.
            const Vector2 first = Over(9), second = Over(27);
            bool done = false;
            // Does the deed at the first call and nothing later. The trailing pack takes the
            // button or the cancel flag that some of these events pass.
            auto once = [&](Velmorant&, int cell, auto&&...) { std::exchange(done, true) ? void() : deed(cell); };
            GridPointer& pointer = grid->Pointer();
            when == 0   ? pointer.OnCellEnter.Add(once)
            : when == 1 ? pointer.OnCellExit.Add(once)
            : when == 2 ? pointer.OnCellClick.Add(once)
                        : pointer.OnCellHighlight.Add(once);
            // Two taps on different cells, so that leaving a cell, the second moment, happens as
            // well.
            for (Vector2 place : {first, second}) {
                Do(TouchEvent{1, TouchPhase::Began, place});
                Do(TouchEvent{1, TouchPhase::Ended, place});
                if (alive)
                    RunLogged([&] { grid->Redraw(); });
            }
            EXPECT_TRUE(done);
            if (alive) {
                grid->Set(&S::rowCount, 5);
                EXPECT_EQ(Cells().Mesh().Rows(), 5) << "it still applies changes";
            }
        }
    }
    // The thrown error is the one thing that may be logged. Taking the lines also empties the list
    // for TearDown.
    EXPECT_THAT(TakeLog(), testing::Each(testing::EndsWith("no")));
}

TEST_F(Pointer, ADragOfMoreThanFivePixelsSelects)
{
    std::vector<int> selected;
    grid->Set(&S::enableRectangleSelection, true);
    grid->Pointer().OnRectangleSelection.Add(
        [&](Velmorant&, Vector2 start, Vector2 end) { Cells().CellGetInArea(start, end, &selected); });
    // Leaves black ground, so the blue read during the drag comes from the selection's own
    // rectangle.
    Surfaces().TerritoryHideRegionSurfaces();
    // The first drag is 4 by 5 pixels and selects nothing: its diagonal is 6.4, so the limit
    // applies to a side. The second is 82 pixels high, from z = 47.5 to 252.5, and holds the
    // centres of cells 1, 9 and 17 at 50, 150 and 250.
    for (float half : {2.5f, 41.0f}) {
        Do(MouseButtonEvent{MouseButton::Left, true, Over(9) - Vector2{2, half}});
        Do(MouseMoveEvent{Over(9) + Vector2{2, half}});
        EXPECT_GT(ColorAt(Cells().CellGetPosition(9)).b, 50);
        Do(MouseButtonEvent{MouseButton::Left, false, Over(9) + Vector2{2, half}});
        EXPECT_EQ(selected, half < 3 ? std::vector<int>() : (std::vector{1, 9, 17}));
    }
}

TEST_F(Pointer, ASnippetRunsWhenItsObjectHasMoved)
{
    struct Counter final : VMRSnippetBase
    {
        void Execute() override { ++runs; }
        int runs = 0;
    };
    Registry::Instance().Class<Counter>([](auto& c) { c.template Parent<VMRSnippetBase>(); });
    GameObject& object = GameObject::Create("marker");
    object.Add<VMRDetectMovement>();
    auto& counter = object.Add<Counter>();
    // One frame before the move, one after it and one at rest: the single run must come from the
    // second.
    Frame::Run(0);
    object.SetPosition({1, 0, 0});
    Frame::Run(0);
    Frame::Run(0);
    EXPECT_EQ(counter.runs, 1);
}

}   // namespace
}   // namespace grid
