/*
 * Runs scrolling lists and self-sizing boxes on a canvas, frame by frame. AddTable joins a
 * ScrollView, a grid and a table with a callback that hands out cells; a test then reloads, jumps
 * or moves the content, and a search by index tells which cells exist after the next frame. The
 * content hangs at its top left corner, so scrolling down raises its y and scrolling right lowers
 * its x. The last tests check the sizes that AutoSize derives from children or text.
 */
#include "engine/canvas/canvas_test.h"
#include "ui/controls/auto_size.h"
#include "ui/controls/super_scroll_view.h"
#include "ui/controls/ui_table_view.h"

#include <random>

namespace ui {
namespace {

class ListsTest : public CanvasTest
{
protected:
    static void SetUpTestSuite()
    {
        CanvasTest::SetUpTestSuite();
        // The classes are described together, so one of them tells for the rest; a repeated run
        // must not describe them again.
        if (ClassOf<AutoSize>().IsDescribed())
            return;
        Registry& registry = Registry::Instance();
        registry.Class<AutoSize>().Class<UITableView>().Class<UITableViewCell>();
        registry.Class<SuperScrollView>().Class<SuperScrollViewVertical>().Class<SuperScrollViewHorizontal>();
    }

    /// 400 x 400, with clamped ends.
    ScrollView& AddView(Axis axis)
    {
        auto& view = Add<ScrollView>({0, 0, 400, 400});
        view.content = &Add<RectTransform>({}, &view);
        view.content->SetAnchors({0, 1}, {0, 1});
        view.content->SetPivot({0, 1});
        view.horizontal = axis == Axis::Horizontal;
        view.vertical = !view.horizontal;
        view.movementType = ScrollMovement::Clamped;
        return view;
    }
    /// Cells of 80 x 80, 10 apart.
    UITableView& AddTable(Axis axis, int perLine)
    {
        ScrollView& view = AddView(axis);
        auto& grid = AddTo<GridLayoutGroup>(*view.content);
        grid.cellSize = {80, 80};
        grid.spacing = {10, 10};
        grid.constraintCount = perLine;
        auto& table = AddTo<UITableView>(view);
        table.SetCellByIndexCallback([&](int index) {
            // Null means that no cell is spare. A reused cell still has its old index, so the
            // index is set in both cases.
            UITableViewCell* cell = table.GetReUseCell();
            if (!cell)
                cell = &GameObject::Create("cell").Add<UITableViewCell>();
            cell->index = index;
            return cell;
        });
        return table;
    }
    static std::string Shown(const UITableView& table)
    {
        Step();
        std::string text;
        for (int i = 0; i < 100; ++i)
            text += table.GetCellWithIndex(i) ? ToText(i) + " " : "";
        return text;
    }
};

TEST_F(ListsTest, ATableShowsWhatIsInViewWithALag)
{
    UITableView& table = AddTable(Axis::Vertical, 1);
    table.Reload(100, true);
    EXPECT_EQ(Shown(table), "0 1 2 3 4 ");
    RectTransform& content = *table.scroll->content;
    // At 45 the view ends at 445, and cell 5 starts at 450. At 60 that cell would show, but the
    // table doesn't react to so short a way from its last update. At 85 it does: cell 0, which
    // ends at 80, gives way to cell 5.
    content.SetAnchoredPosition({0, 45});
    Step();
    content.SetAnchoredPosition({0, 60});
    EXPECT_EQ(Shown(table), "0 1 2 3 4 ") << "15 units are too little";
    content.SetAnchoredPosition({0, 85});
    EXPECT_EQ(Shown(table), "1 2 3 4 5 ");

    table.GoTo(50);
    EXPECT_EQ(Shown(table), "50 51 52 53 54 ");
    EXPECT_LT(Distance(table.GetCellWithIndex(50)->cacheTransform->WorldCorners()[1],
                       table.scroll->Viewport().WorldCorners()[1]),
              1e-3);
    EXPECT_THROW(table.GoTo(100), std::out_of_range);
    EXPECT_EQ(Shown(table), "50 51 52 53 54 ");
    EXPECT_EQ(content.Transform().ChildCount(), 5);

    // Clear forgets the five cells without destroying them, so Reload finds none to reuse and
    // makes five more.
    table.Clear();
    table.Reload(10, false);
    EXPECT_EQ(Shown(table), "0 1 2 3 4 ");
    EXPECT_EQ(content.Transform().ChildCount(), 10) << "forgotten cells stay";
    table.SetTotalCellCallback([] { return 0; });
    table.Reload();
    EXPECT_EQ(Shown(table), "");
}

TEST_F(ListsTest, CellsCoverTheViewAfterAnyScrollsJumpsAndReloads)
{
    // The fixed seed lets a failing turn come back in the next run.
    std::mt19937 random(7);
    auto below = [&](int limit) { return static_cast<int>(random() % unsigned(limit)); };
    for (const auto& [axis, perLine] : {std::pair(Axis::Vertical, 3), {Axis::Horizontal, 2}}) {
        UITableView& table = AddTable(axis, perLine);
        int count = 300;
        table.Reload(count, false);
        RectTransform& content = *table.scroll->content;
        // Scrolling moves the content up or to the left, so the horizontal position is negative
        // and has to be turned round.
        const float sign = axis == Axis::Vertical ? 1 : -1;
        for (int turn = 0; turn < 3000; ++turn) {
            Vector2 position = content.AnchoredPosition();
            // Of 30 actions, 0 reloads, 1 jumps, 2 goes to an end and 3 scrolls by up to 3000
            // units. The others scroll by up to 30, which is at times too little for the table to
            // react.
            const int action = below(30);
            if (action == 0) {
                table.Reload(count = 1 + below(below(2) ? 20 : 3000), below(2));
            } else if (action == 1) {
                table.GoTo(below(count));
            } else if (action == 2) {
                below(2) ? table.SetToTop() : table.SetToBot();
            } else {
                Along(position, axis) += float(below(61) - 30) * (action == 3 ? 100.f : 1.f);
                content.SetAnchoredPosition(position);
            }
            Step();
            if (action == 0)
                Step();   // a content that has shrunk is brought back into the view
            position = content.AnchoredPosition();
            const float start = sign * Along(position, axis);
            for (int i = 0; i < count; ++i) {
                const float from = float(i / perLine * 90), across = float(i % perLine * 90);
                // The table may lag by some 20 units, so a cell that shows no more than that at
                // either end may still be absent.
                if (from + 80 <= start + 20.1f || from >= start + 400 - 20.1f)
                    continue;
                const UITableViewCell* cell = table.GetCellWithIndex(i);
                ASSERT_TRUE(cell && cell->index == i) << "cell " << i << " in turn " << turn << ", action " << action;
                const Vector2 place = axis == Axis::Vertical ? Vector2{across, -from} : Vector2{from, -across};
                ASSERT_EQ(cell->cacheTransform->AnchoredPosition(), place);
            }
        }
        EXPECT_LE(content.Transform().ChildCount(), 6 * perLine);
    }
}

TEST_F(ListsTest, ATableSurvivesItsSource)
{
    EXPECT_THROW(AddTo<UITableView>(AddView(Axis::Vertical)).Reload(1, true), std::runtime_error);
    UITableView& table = AddTable(Axis::Vertical, 1);
    table.SetCellByIndexCallback([&](int index) -> UITableViewCell* {
        if (index == 7)
            DestroyNow(&table.Object());
        return index == 2 ? nullptr : &GameObject::Create("cell").Add<UITableViewCell>();
    });
    std::string logged;
    const auto token = Log::Received().Add([&](const std::string& text, auto&&...) { logged += text; });
    table.Reload(100, false);
    EXPECT_EQ(Shown(table), "0 1 3 4 ");
    // Filling from 5 on reaches index 7, whose callback destroys the table while GoTo is still at
    // work. The test must not touch the table after this; the one logged line stems from the null
    // cell 2.
    table.GoTo(5);
    Step();
    Log::Received().Remove(token);
    EXPECT_EQ(logged, "cell by index cell == null2");
}

TEST_F(ListsTest, ALoopingListRenamesItsItems)
{
    for (Axis axis : BothAxes) {
        ScrollView& view = AddView(axis);
        view.horizontal = view.vertical = false;   // it stays where it is put
        SuperScrollView* list = &AddTo<SuperScrollViewVertical>(view);
        if (axis == Axis::Horizontal) {
            DestroyNow(list);
            list = &AddTo<SuperScrollViewHorizontal>(view);
        }
        list->itemPrefab = &GameObject::Create("item");
        list->itemWidth = list->itemHeight = 50;
        list->datasNum = 100;
        list->maxItemCount = 10;
        Step();
        // Where it is scrolled to, the first of the eleven names, and the content's length.
        const std::tuple<float, int, float> cases[] = {{0, 0, 5000},     {151, 3, 5000},  {4010, 80, 5000},
                                                       {4610, 92, 5300}, {-60, -2, 5200}, {20, 0, 5000}};
        // The first name is the scrolled distance divided by 50 and rounded down, so -60 gives -2.
        // The names run past both ends of the data, from -2 up to 102, while the number of items
        // stays at eleven.
        for (const auto& [scrolled, first, length] : cases) {
            view.content->SetAnchoredPosition({scrolled, scrolled});
            Step();
            const Vector2 size = view.content->Size();
            EXPECT_EQ(Along(size, axis), length);
            ASSERT_EQ(view.content->Transform().ChildCount(), 11);
            for (int i = first; i < first + 11; ++i) {
                const Transform* item = view.content->Transform().Find(ToText(i));
                ASSERT_TRUE(item) << i << " at " << scrolled;
                const Vector2 position = item->Object().Get<RectTransform>()->AnchoredPosition();
                // Items lie at -50 times their number on both axes: item 3 is at -150, and a
                // content at 151 brings it to the start of the view.
                EXPECT_EQ(Along(position, axis), -50.f * float(i));
            }
        }
        // The scrolled distance can't be divided by a size of 0; an item 0 has to be there all the
        // same.
        list->itemWidth = list->itemHeight = 0;
        view.content->SetAnchoredPosition({70, 70});
        Step();
        EXPECT_TRUE(view.content->Transform().Find("0"));
    }
}

TEST_F(ListsTest, AutoSizeAddsUpItsChildrenAndTellsItsParent)
{
    auto& outer = Add<AutoSize>({0, 0, 10, 10});
    outer.offset_height = 1000;
    auto& group = Add<VerticalLayoutGroup>({0, 0, 100, 100}, &outer);
    group.spacing = 5;
    group.padding = {0, 0, 10, 10};
    auto& fit = AddTo<AutoSize>(group);
    fit.autoHorizontal = false;
    fit.offset_height = 4;
    RectTransform* last = nullptr;
    for (float height : {20.f, 30.f, 40.f})
        last = &Add<RectTransform>({0, 0, 50, height}, &group);
    Step();
    // The children's 20 + 30 + 40, a spacing of 5 for each of the three rather than for each gap,
    // 20 of padding and the offset of 4 make 129. The width stays, as autoHorizontal is off.
    EXPECT_EQ(fit.GetRectTransform().Size(), (Vector2{100, 129}));
    AddTo<LayoutElement>(*last).Set(&LayoutElement::ignoreLayout, true);
    // The two boxes now each have the other to tell; the update must still come to an end, with 89
    // + 1000 = 1089 for the outer one.
    outer.parentAutoSize = &fit;   // a circle
    Step();
    EXPECT_EQ(fit.GetRectTransform().Size().y, 89) << "an ignored child still adds a spacing";
    EXPECT_EQ(outer.GetRectTransform().Size().y, 1089);
}

TEST_F(ListsTest, ARowMakesRoomForAChildThatSizesItself)
{
    auto& row = Add<HorizontalLayoutGroup>({0, 0, 300, 50});
    // Spare width must not be shared out, or the next child wouldn't follow right after the text.
    row.forceExpandWidth = false;
    auto& text = Add<Text>({0, 0, 10, 20}, &row);
    AddTo<AutoSize>(text).autoVertical = false;
    auto& next = Add<RectTransform>({0, 0, 20, 20}, &row);
    for (const char* words : {"Hi", "The gate opens at dawn"}) {
        text.SetText(words);
        Step();
        EXPECT_NEAR(text.GetRectTransform().OffsetMin().x, 0, 0.01);
        EXPECT_NEAR(next.OffsetMin().x, text.PreferredWidth(), 0.01);
    }
}

TEST_F(ListsTest, ABubbleWrapsAtItsGreatestWidth)
{
    auto& group = Add<VerticalLayoutGroup>({0, 0, 10, 10});
    group.controlWidth = group.controlHeight = true;
    auto& bubble = AddTo<AutoSize>(group);
    bubble.is_set_size = true;
    bubble.maxWidth = 80;
    bubble.offset_width = 6;
    auto& text = Add<Text>({}, &group);
    text.SetText("Hi");
    Step();
    EXPECT_NEAR(bubble.GetRectTransform().Size().x, text.PreferredWidth() + 6, 0.01);
    const float line = text.PreferredHeight();
    text.SetText("The gate opens at dawn, hero, and not before.");
    Step();
    // 80 for the wrapped text and an offset of 6 make 86; the height is rounded up to a whole
    // unit.
    EXPECT_EQ(bubble.GetRectTransform().Size(), (Vector2{86, std::ceil(text.PreferredHeight())}));
    EXPECT_GT(text.PreferredHeight(), 2.5f * line);

    text.SetText("Hi");
    bubble.autoVertical = false;
    bubble.offset_height = 4;
    const float height = bubble.GetRectTransform().Size().y;
    // Called twice, since the offset must not pile up on a height that is no longer measured.
    bubble.UpdateSize();
    bubble.UpdateSize();
    EXPECT_EQ(bubble.GetRectTransform().Size().y, height);
}

}   // namespace
}   // namespace ui
