// The widget toolkit without the drawing itself: a panel of 1,000 widgets, and a floating text.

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
#include "ui/hud/texts/hud_text2.h"

namespace engine {
namespace {

using namespace bench;

void RunFrame()
{
    Frame::Run(1.0 / 60);
}

void ReportCount(const std::string& what, std::uint64_t count)
{
    Report(what, {.ours = static_cast<double>(count)}, "", {}, Unit::Pieces);
}

UIPanel& NewPanel()
{
    Scene::Clear();
    GameObject& root = GameObject::Create("root");
    root.Add<UIRoot>();
    GameObject& eye = UITools::AddChild(root, "camera");
    auto& camera = eye.Add<Camera>();
    camera.orthographic = true;
    camera.orthographicSize = 1;
    camera.nearPlane = -2;
    eye.Add<UICamera>();
    return UITools::AddChild(root, "panel").Add<UIPanel>();
}

/// Half sliced frames, half labels on them.
void MeasurePanel()
{
    UIPanel& panel = NewPanel();
    panel.clipping = UIClipping::SoftClip;
    panel.clipSoftness = {8, 8};
    auto& atlas = GameObject::Create("atlas").Add<UIAtlas>();
    const auto frame = Make<Sprite>(Make<Texture2D>(16, 16), Rect{}, Vector4{4, 4, 4, 4});
    frame->SetName("frame");
    atlas.SetSpriteList({frame});
    std::vector<UIWidget*> widgets;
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
    auto draw = [] {
        RunFrame();
        Use(Display::Pixel(0, 0));
    };
    draw();
    draw();
    const QuadBatch::Counters before = QuadBatch::Counted();
    draw();
    ReportCount("1,000 widgets at rest: meshes written", QuadBatch::Counted().writtenLists - before.writtenLists);
    ReportCount("1,000 widgets at rest: bytes uploaded", QuadBatch::Counted().uploadedBytes - before.uploadedBytes);

    float turn = 0;
    auto scroll = [&] {
        ++turn;
        panel.Transform().SetLocalPosition({0, turn, 0});
        panel.SetClipOffset({0, -turn});
        RunFrame();
    };
    auto changeLabel = [&] {
        static_cast<UILabel*>(widgets[501])->SetText(std::fmod(++turn, 2.0f) == 0 ? "宝石 9" : "宝石 of rank 100");
        RunFrame();
    };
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

void MeasureFloatingText()
{
    auto& hud = UITools::AddChild(NewPanel().Object(), "hud").Add<ui::HUDText2>();
    auto showAndEnd = [&] {
        hud.Add("+120 EXP", "", 24, 0.1f, {0, 60, 0}, true, false);
        while (hud.isVisible())
            RunFrame();
    };
    showAndEnd();
    showAndEnd();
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
    registry.Class<ui::HUDText2>();
    Resources::SetFolder(RESOURCES);
    Time::FollowFrames();
    MeasurePanel();
    MeasureFloatingText();
}
