/*
 * Prepares the engine once per process and builds a small screen scene anew for each widget test.
 * The suite's set-up describes the classes to the registry; SetUp then clears the scene and makes
 * a root, a camera and a panel. The helpers hang widgets and further panels below that panel
 * unless they are given another parent, so they need SetUp to have run. Atlases are cut from one
 * texture and live in the scene as objects of their own.
 */
#pragma once

#include "engine/assets/assets.h"
#include "engine/assets/resources.h"
#include "engine/core/core.h"
#include "engine/core/scene/scene.h"
#include "engine/physics/physics.h"
#include "engine/render/render.h"
#include "engine/toolkit/events/ui_camera.h"
#include "engine/toolkit/toolkit.h"
#include "engine/toolkit/widgets/ui_label.h"
#include "engine/toolkit/widgets/ui_panel.h"
#include "engine/toolkit/widgets/ui_sprite.h"
#include "engine/toolkit/widgets/ui_tools.h"
#include "screen_test.h"

#include <cstdlib>

namespace engine {

/// A black screen of 320 x 180 with a root on which a unit is a pixel, and a panel whose origin is the lower left corner.
class WidgetsTest : public ScreenTest
{
protected:
    static void SetUpTestSuite()
    {
        // The last argument 0 keeps a value that the environment already has.
        setenv("LP_NUM_THREADS", "2", 0);   // several tests run at once
        // Every suite that derives from this class runs this function, but the registry outlives a
        // suite, so the classes are described only the first time.
        if (ClassOf<UIRoot>().IsDescribed())
            return;
        Registry& registry = Registry::Instance();
        DescribeCore(registry);
        StartInput();
        for (auto describe : {DescribeAssets, DescribeRender, DescribeQuads, DescribeText, DescribePhysics})
            describe(registry);
        DescribeToolkit(registry);
        Resources::SetFolder(RESOURCES);
    }
    void SetUp() override
    {
        Scene::Clear();
        Screen::Resize(320, 180);
        GameObject& top = GameObject::Create("root");
        top.SetLayer(5);
        root = &top.Add<UIRoot>();
        root->manualWidth = 320;
        root->manualHeight = 180;
        camera = &AddCamera(3);
        camera->Object().Add<UICamera>();
        panel = &UITools::AddChild(top, "panel").Add<UIPanel>();
        // Half of 320 x 180, to the left and down from the middle of the screen.
        panel->Transform().SetLocalPosition({-160, -90, 0});
        Step();
    }

    static Camera& AddCamera(float depth)
    {
        auto& made = GameObject::Create("camera").Add<Camera>();
        made.depth = depth;
        // The same layer 5 that SetUp gives the root; the camera draws no other layer.
        made.layerMask = 1u << 5;
        // Only depth is cleared, so a further camera draws over the picture of the one before it.
        made.clear = CameraClear::Depth;
        made.orthographic = true;
        made.orthographicSize = 1;
        // The camera stands at z = 0 like the widgets, so its near plane has to lie behind it for
        // them to be seen.
        made.nearPlane = -2;
        return made;
    }

    /// `place` lies in the space of the parent, the panel unless given.
    template <class T>
    T& Add(const Rect& place, Component* parent = nullptr)
    {
        T& widget = UITools::AddChild((parent ? parent : panel)->Object(), "widget").template Add<T>();
        // The pivot is set before the rectangle, so that the widget's position is the corner that
        // `place` names.
        widget.SetPivot(UIPivot::BottomLeft);
        widget.SetRect(place.x, place.y, place.width, place.height);
        return widget;
    }
    UITexture& AddPlain(const Rect& place, Color32 color = white, int depth = 0, Component* parent = nullptr)
    {
        auto& widget = Add<UITexture>(place, parent);
        widget.SetColor(ToColor(color));
        widget.SetDepth(depth);
        return widget;
    }
    /// It clips unless `clip` is empty.
    UIPanel& AddPanel(int depth, const Rect& clip = {}, Component* parent = nullptr)
    {
        auto& made = UITools::AddChild((parent ? parent : panel)->Object(), "panel").Add<UIPanel>();
        made.SetDepth(depth);
        // Only the width decides whether the panel clips.
        made.clipping = clip.width > 0 ? UIClipping::SoftClip : UIClipping::None;
        // A clip region is given by its center and size, a Rect by its corner: {10, 20, 60, 40}
        // becomes {40, 40, 60, 40}.
        made.SetClipRegion({clip.x + clip.width / 2, clip.y + clip.height / 2, clip.width, clip.height});
        return made;
    }
    /// With sprites "NAME.png" side by side on one texture.
    static UIAtlas& AddAtlas(const AssetRef<Texture2D>& texture, std::initializer_list<const char*> names,
                             Vector4 border = {})
    {
        std::vector<AssetRef<Sprite>> sprites;
        const float width = static_cast<float>(texture->Width()) / static_cast<float>(names.size());
        for (const char* name : names) {
            // The count of sprites made so far is the index of this one: two names on 16 texels
            // start at 0 and 8.
            const Rect rect{width * static_cast<float>(sprites.size()), 0, width,
                            static_cast<float>(texture->Height())};
            // Tests look sprites up without the ending, as in SetSpriteName("a").
            sprites.emplace_back(Make<Sprite>(texture, rect, border))->SetName(std::string(name) + ".png");
        }
        auto& atlas = GameObject::Create("atlas").Add<UIAtlas>();
        atlas.SetSpriteList(std::move(sprites));
        return atlas;
    }

    static Color32 Gray(float part) { return ToColor32({part, part, part, 1}); }
    /// How many vertex lists the next frame writes.
    static std::uint64_t WrittenInNextFrame()
    {
        // The counter is a running total, so the frame's share is the difference.
        const std::uint64_t before = QuadBatch::Counted().writtenLists;
        Step();
        return QuadBatch::Counted().writtenLists - before;
    }

    // The scene owns these three; the next SetUp clears it and sets them anew.
    UIRoot* root = nullptr;
    Camera* camera = nullptr;
    UIPanel* panel = nullptr;
};

}   // namespace engine
