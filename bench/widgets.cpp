// The widget toolkit without the drawing itself: a panel of 1,000 widgets, name plates, and a floating text.

#include "allocations.h"
#include "engine/assets/assets.h"
#include "engine/assets/resources.h"
#include "engine/core/core.h"
#include "engine/core/scene/scene.h"
#include "engine/render/output/display.h"
#include "engine/render/render.h"
#include "engine/toolkit/events/ui_camera.h"
#include "engine/toolkit/toolkit.h"
#include "engine/toolkit/widgets/ui_panel.h"
#include "engine/toolkit/widgets/ui_sprite.h"
#include "engine/toolkit/widgets/ui_tools.h"
#include "ui/hud/plates/follow_target.h"
#include "ui/hud/plates/pate_text.h"

namespace engine {
namespace {

using namespace bench;

// Measures what a frame of the toolkit costs in three scenes: a scrolling panel of sprites and
// labels, name plates that follow units, and a floating text. Each measurement builds its scene
// anew through NewPanel, and runs some frames first, so that one-time work stays out of the
// figures. The counters of QuadBatch only run up, so they are read before and after, and the
// difference is reported. Where a time is reported, it stands against a yardstick lambda that runs
// in the same scene.
void RunFrame()
{
    Frame::Run(1.0 / 60);
}

// This clears the scene, so it must come before NewAtlas, SetCameras and the units, and references
// from an earlier measurement must not be used after it.
UIPanel& NewPanel()
{
    Scene::Clear();
    GameObject& root = GameObject::Create("root");
    root.Add<UIRoot>();
    GameObject& eye = UITools::AddChild(root, "camera");
    auto& camera = eye.Add<Camera>();
    camera.orthographic = true;
    camera.orthographicSize = 1;
    // The near plane lies behind the camera, so that widgets at the camera's own depth are drawn.
    camera.nearPlane = -2;
    eye.Add<UICamera>();
    return UITools::AddChild(root, "panel").Add<UIPanel>();
}

UIAtlas& NewAtlas()
{
    auto& atlas = GameObject::Create("atlas").Add<UIAtlas>();
    const auto frame = Make<Sprite>(Make<Texture2D>(16, 16), Rect{}, Vector4{4, 4, 4, 4});
    // MeasurePanel and AddNamePlate look the sprite up by this name, so all three places must
    // agree.
    frame->SetName("frame");
    atlas.SetSpriteList({frame});
    return atlas;
}

/// A camera that looks at the origin of the world from 30 units away, and the toolkit's.
void SetCameras(ui::HudCameras& cameras)
{
    // NewPanel must have run before, since it makes the toolkit's camera that is looked up here.
    cameras.uiCamera = UIViewer::CameraOf(0);
    cameras.gameCamera = &GameObject::Create("world camera").Add<Camera>();
    // Only the matrices of this camera are needed, to place the plates; switched off, it draws no
    // view of its own.
    cameras.gameCamera->SetEnabled(false);
    cameras.gameCamera->Object().SetPosition({0, 0, -30});
}

/// Half sliced frames, half labels on them.
void MeasurePanel()
{
    UIPanel& panel = NewPanel();
    panel.clipping = UIClipping::SoftClip;
    panel.clipSoftness = {8, 8};
    UIAtlas& atlas = NewAtlas();
    std::vector<UIWidget*> widgets;
    // Each round adds a sprite and then its label, so 500 rounds make 1,000 widgets, with the
    // sprites at even places of the list and the labels at odd ones.
    for (int i = 0; i < 500; ++i) {
        auto& sprite = UITools::AddChild(panel.Object(), "row").Add<UISprite>();
        sprite.SetAtlas(&atlas);
        sprite.SetSpriteName("frame");
        sprite.SetType(UISpriteType::Sliced);
        sprite.SetRect(-150, static_cast<float>(-40 * i), 300, 38);
        auto& label = UITools::AddWidget<UILabel>(sprite.Object(), "name");
        label.SetDimensions(280, 36);
        label.SetText("宝石 of rank " + engine::ToText(i));
        widgets.insert(widgets.end(), {&sprite, &label});
    }
    // Drawing happens when a pixel is read back, so the read belongs to what is measured.
    auto draw = [] {
        RunFrame();
        Use(Display::Pixel(0, 0));
    };
    // Two frames build the meshes and let them settle; the third then shows what an unchanged
    // panel still writes and uploads.
    draw();
    draw();
    const QuadBatch::Counters before = QuadBatch::Counted();
    draw();
    ReportCount("1,000 widgets at rest: meshes written", QuadBatch::Counted().writtenLists - before.writtenLists);
    ReportCount("1,000 widgets at rest: bytes uploaded", QuadBatch::Counted().uploadedBytes - before.uploadedBytes);

    float turn = 0;
    // The clip offset runs against the position, so the clipped window stays where it is while the
    // rows move through it: at turn 3 the panel is at 3 and the offset at -3.
    auto scroll = [&] {
        ++turn;
        panel.Transform().SetLocalPosition({0, turn, 0});
        panel.SetClipOffset({0, -turn});
        RunFrame();
    };
    // The parity of turn switches between two texts, so each call is a real change: an even turn
    // sets the short one, an odd turn the long one. Place 501 is odd, hence a label, that of row
    // 250, and the cast holds.
    auto changeLabel = [&] {
        static_cast<UILabel*>(widgets[501])->SetText(std::fmod(++turn, 2.0f) == 0 ? "宝石 9" : "宝石 of rank 100");
        RunFrame();
    };
    // The yardstick for both measures below: each widget is marked as changed and the first leaves
    // its panel, before a frame puts things right again.
    auto rebuild = [&] {
        for (UIWidget* widget : widgets)
            widget->MarkAsChanged();
        widgets.front()->RemoveFromPanel();
        RunFrame();
    };
    Report("1,000 widgets, scrolled", BestTimes(scroll, rebuild), "rebuilding the panel", {.times = 0.1});
    Report("1,000 widgets, a label changed", BestTimes(changeLabel, rebuild), "rebuilding the panel", {.times = 0.1});
    ReportAllocations("1,000 widgets, scrolled: allocations", scroll);
}

void AddNamePlate(UIPanel& panel, UIAtlas& atlas, Transform& unit, int number)
{
    GameObject& plate = UITools::AddChild(panel.Object(), "plate");
    plate.Add<ui::HUDFollowTarget>().target = &unit;
    auto& back = UITools::AddChild(plate, "back").Add<UISprite>();
    back.SetAtlas(&atlas);
    back.SetSpriteName("frame");
    for (const std::string& text : {"Wanderer" + engine::ToText(100 + number), std::string("山谷的旅人")}) {
        auto& label = UITools::AddWidget<UILabel>(plate, "line");
        label.SetOverflow(LabelOverflow::ResizeFreely);
        label.SetText(text);
    }
}

void MeasureNamePlates()
{
    constexpr int count = 200;
    // Four vertices for each quad: one for the back, 11 for "Wanderer100" and 5 for the second
    // line, 68 a plate. The number starts at 100, so for 200 plates it keeps three digits; other
    // texts or counts need new figures here.
    constexpr std::size_t plateVertices = 4 * (1 + 11 + 5);
    UIPanel& panel = NewPanel();
    UIAtlas& atlas = NewAtlas();
    SetCameras(ui::HUDFollowTarget::shared);
    std::vector<Transform*> units;
    for (int i = 0; i < count; ++i)
        AddNamePlate(panel, atlas, *units.emplace_back(&GameObject::Create("unit").Transform()), i);
    float shift = 0;
    auto moveUnits = [&] {
        // Grows by 0.1 a call until it has passed 4, then starts again at 0, so the units move in
        // each call and stay in view.
        shift = shift > 4 ? 0 : shift + 0.1f;
        for (int i = 0; i < count; ++i)
            units[static_cast<std::size_t>(i)]->SetLocalPosition({float(i % 20 - 10) + shift, float(i / 20), 0});
    };
    auto ours = [&] {
        moveUnits();
        RunFrame();
    };
    const std::vector<UIVertex> local(count * plateVertices);
    std::vector<UIVertex> moved = local;
    // The least that moving the plates can take: project each unit, round to whole pixels and
    // shift its vertices. Half of 1920 by 1080 scales the clip range of -1 to 1, so a clip.x of
    // 0.25 gives 240. The buffers are made outside, and their allocation isn't timed.
    auto plain = [&] {
        moveUnits();
        const Camera& camera = *ui::HUDFollowTarget::shared.gameCamera;
        const Matrix toClip = camera.Projection() * camera.View();
        for (std::size_t i = 0; i < units.size(); ++i) {
            const Vector3 clip = toClip.ProjectPoint(units[i]->Position());
            const Vector3 place{std::floor(clip.x * 960 + 0.5f), std::floor(clip.y * 540 + 0.5f), clip.z};
            for (std::size_t v = i * plateVertices; v < (i + 1) * plateVertices; ++v)
                moved[v].position = local[v].position + place;
        }
        Use(moved.data());
    };
    for (int frame = 0; frame < count; ++frame)   // two appear a frame
        ours();

    // Read after the frames have run, so the difference holds just the drawing that the pixel
    // below asks for.
    const std::uint64_t drawCalls = QuadBatch::Counted().drawCalls;
    Use(Display::Pixel(0, 0));
    Report("200 name plates: draw calls", {.ours = static_cast<double>(QuadBatch::Counted().drawCalls - drawCalls)}, "",
           {.amount = 3}, Unit::Pieces);
    Report("200 moving name plates", BestTimes(ours, plain), "a plain loop over the same vertices", {.times = 3});
    ReportAllocations("200 moving name plates: allocations", ours);
}

void MeasureFloatingText()
{
    ui::ECPateTextComponent::settings.hudRoot = &NewPanel().Transform();
    SetCameras(ui::ECPateTextComponent::settings);
    auto& plate = GameObject::Create("unit").Add<ui::ECPateTextComponent>();
    // Runs at least one frame, and goes on until the component itself clears _isVisible.
    auto showAndEnd = [&] {
        plate.SetHudTextString2("+120 EXP", "", 24, 0.1f, {0, 60, 0}, true, false);
        do
            RunFrame();
        while (plate._isVisible);
    };
    showAndEnd();
    showAndEnd();
    // Two objects made in a row show by how much one object raises the id. Were the ids 50 and 52,
    // and 54 after the showings, then 54 - 52 - 2 = 0: the showings made none.
    const std::uint32_t firstId = GameObject::Create("before").InstanceId();
    const std::uint32_t secondId = GameObject::Create("before").InstanceId();
    ReportAllocations("a floating label shown and ended: allocations", showAndEnd);
    ReportCount("a floating label shown and ended: objects made",
                GameObject::Create("after").InstanceId() - secondId - (secondId - firstId));
}

}   // namespace
}   // namespace engine

int main()
{
    using namespace engine;
    Registry& registry = Registry::Instance();
    for (auto describe : {DescribeCore, DescribeAssets, DescribeRender, DescribeQuads, DescribeText, DescribeToolkit})
        describe(registry);
    // The measurements add components of these classes, so they are registered before the first
    // scene is built.
    registry.Class<ui::HUDText2>().Class<ui::HUDFollowTarget>().Class<ui::ECPateTextComponent>();
    Resources::SetFolder(RESOURCES);
    Time::FollowFrames();
    MeasurePanel();
    MeasureNamePlates();
    MeasureFloatingText();
}
