// Scrolling without the drawing itself: 250 rows in a scroll view, and table views of 100 and 10,000 cells.

#include "bench.h"
#include "engine/assets/assets.h"
#include "engine/assets/resources.h"
#include "engine/canvas/canvas.h"
#include "engine/canvas/graphics/image.h"
#include "engine/canvas/graphics/text.h"
#include "engine/core/core.h"
#include "engine/core/frame.h"
#include "engine/render/output/display.h"
#include "engine/render/render.h"
#include "ui/controls/ui_table_view.h"

namespace ui {
namespace {

using namespace bench;

void RunFrame()
{
    Frame::Run(1.0 / 60);
}

/// On a canvas of its own; the content has rows of 400 x 60.
ScrollView& MakeList()
{
    GameObject& root = GameObject::Create("canvas");
    root.Add<Canvas>();
    auto& view = GameObject::Create("list", &root).Add<ScrollView>();
    view.Object().Add<RectMask>();
    view.GetRectTransform().SetSizeDelta({400, 600});
    view.horizontal = false;
    auto& grid = GameObject::Create("content", &view.Object()).Add<GridLayoutGroup>();
    grid.Set(&GridLayoutGroup::cellSize, {400, 60});
    grid.Set(&GridLayoutGroup::constraintCount, 1);
    view.content = &grid.GetRectTransform();
    // With anchor and pivot both at the top left, a growing y moves the content up and brings
    // later rows into view.
    view.content->SetAnchors({0, 1}, {0, 1});
    view.content->SetPivot({0, 1});
    return view;
}

/// A frame, an icon and a text, out of one atlas.
GameObject& MakeRow(GameObject* parent)
{
    // Made at the first call and shared by the rows of both the plain list and the tables. It is
    // never deleted, so no destructor runs for it when the program exits.
    static const auto& sprite = *new auto(Make<Sprite>(Make<Texture2D>(16, 16), Rect{}, Vector4{4, 4, 4, 4}));
    GameObject& row = GameObject::Create("row", parent);
    auto& frame = row.Add<Image>();
    frame.SetSprite(sprite);
    frame.SetType(ImageType::Sliced);
    auto& icon = GameObject::Create("icon", &row).Add<Image>();
    icon.SetSprite(sprite);
    icon.SetNativeSize();
    auto& label = GameObject::Create("label", &row).Add<Text>();
    label.GetRectTransform().SetSizeDelta({200, 40});
    label.SetText("宝石 Gem");
    return row;
}

/// 200 frames there and back again, over 5,000 units from `start` on.
void Scroll(ScrollView& view, float start)
{
    for (int frame = 0; frame < 200; ++frame) {
        // Frame 0 stands at `start`, frame 100 at start + 5,000 and frame 199 is back at start +
        // 50.
        view.content->SetAnchoredPosition({0, start + 50.f * float(100 - std::abs(frame - 100))});
        RunFrame();
    }
}

void MeasureRows()
{
    ScrollView& view = MakeList();
    // Lets the content's height follow its rows as they are added.
    view.content->Object().Add<ContentSizeFitter>().Set(&ContentSizeFitter::verticalFit, FitMode::PreferredSize);
    for (int i = 0; i < 250; ++i)
        MakeRow(&view.content->Object());
    // One frame before the counter is read, so that the first building of the rows isn't taken for
    // a cost of scrolling.
    RunFrame();
    const auto meshes = Graphic::MeshesBuilt();
    Scroll(view, 0);
    Report("250 rows scrolled: meshes built", {double(Graphic::MeshesBuilt() - meshes), 0}, "", {}, Unit::Pieces);
    // QuadBatch's counter keeps running, so the difference across Display::Read leaves out
    // whatever was drawn before.
    const auto calls = QuadBatch::Counted().drawCalls;
    Display::Read(*Make<Texture2D>(1, 1));
    Report("250 rows in a scroll view: draw calls", {double(QuadBatch::Counted().drawCalls - calls), 0}, "",
           {.amount = 4}, Unit::Pieces);
    // The parent is the canvas from MakeList. With it go the 250 rows, which would otherwise
    // burden the frames of the table views.
    DestroyNow(view.Object().Parent());
}

ScrollView& MakeTable(int count)
{
    ScrollView& view = MakeList();
    auto& table = view.Object().Add<UITableView>();
    // The callback lives in the table that it refers to, and `count` isn't needed here. It hands
    // out a cell that has become free, and builds a row when there is none.
    table.SetCellByIndexCallback([&table](int index) {
        UITableViewCell* cell = table.GetReUseCell();
        if (!cell)
            cell = &MakeRow(nullptr).Add<UITableViewCell>();
        // A reused cell still shows its former text, so the text is set each time. The remainder
        // keeps both tables to the same hundred texts: index 8333 shows "cell_33".
        cell->Object().GetInChildren<Text>()->SetText("cell_" + ToText(index % 100));
        return cell;
    });
    table.Reload(count, false);
    RunFrame();
    return view;
}

void MeasureTables()
{
    // Both tables exist during both measurements, so each frame updates the two of them and the
    // difference comes from which one scrolls.
    ScrollView& large = MakeTable(10000);
    ScrollView& small = MakeTable(100);
    // At 60 units a row, 500,000 is near row 8,333 of the large table, far from its start. The
    // small one is 6,000 units high, so the 5,000 units of the way and the 600 of the view fit.
    const Times times = BestTimes([&] { Scroll(large, 500000); }, [&] { Scroll(small, 0); });
    // Scroll runs 200 frames, so this is the time of one.
    Report("a table view of 10,000 cells scrolls a frame", times / 200, "one of 100 cells", {.times = 1.5});
}

}   // namespace
}   // namespace ui

int main()
{
    using namespace ui;
    Registry& registry = Registry::Instance();
    DescribeCore(registry);
    DescribeAssets(registry);
    DescribeRender(registry);
    DescribeQuads(registry);
    DescribeText(registry);
    DescribeCanvas(registry);
    // These two classes are registered here by hand, before MakeTable adds them to objects.
    registry.Class<UITableView>().Class<UITableViewCell>();
    Resources::SetFolder(RESOURCES);
    MeasureRows();
    MeasureTables();
}
