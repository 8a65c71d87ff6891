#pragma once

#include "engine/assets/assets.h"
#include "engine/assets/resources.h"
#include "engine/canvas/canvas.h"
#include "engine/canvas/events/event_system.h"
#include "engine/canvas/graphics/image.h"
#include "engine/canvas/graphics/text.h"
#include "engine/core/core.h"
#include "engine/core/scene/scene.h"
#include "engine/render/render.h"
#include "screen_test.h"

#include <cstdlib>

namespace engine {

/// A black screen of 320 x 180 with an event system, and a canvas behind a camera on which a unit is a pixel.
class CanvasTest : public ScreenTest
{
protected:
    static void SetUpTestSuite()
    {
        setenv("LP_NUM_THREADS", "2", 0);   // several tests run at once
        static bool described = false;
        if (std::exchange(described, true))
            return;
        Registry& registry = Registry::Instance();
        DescribeCore(registry);
        StartInput();
        DescribeAssets(registry);
        DescribeRender(registry);
        DescribeQuads(registry);
        DescribeText(registry);
        DescribeCanvas(registry);
        Resources::SetFolder(RESOURCES);
    }
    void SetUp() override
    {
        Scene::Clear();
        Screen::Resize(320, 180);
        canvas = &AddCanvas(5, 6);
        events = &GameObject::Create("events").Add<EventSystem>();
    }

    /// With a camera of its own, which shows that layer.
    static Canvas& AddCanvas(int layer, float depth)
    {
        auto& camera = GameObject::Create("camera").Add<Camera>();
        camera.depth = depth;
        camera.layerMask = 1u << layer;
        camera.clear = CameraClear::Depth;
        camera.orthographic = true;
        camera.orthographicSize = 1;
        camera.nearPlane = -1000;
        GameObject& object = GameObject::Create("canvas");
        object.SetLayer(layer);
        object.Add<GraphicRaycaster>();
        auto& made = object.Add<Canvas>();
        made.SetCamera(&camera);
        return made;
    }

    /// A new object with a T, at `place` from the lower left of the parent's rectangle (the canvas's unless given).
    /// A test's own component is described here.
    template <class T>
    T& Add(const Rect& place, Component* parent = nullptr)
    {
        GameObject& object = GameObject::Create("object", &(parent ? parent : canvas)->Object());
        auto& rect = object.Add<RectTransform>();
        rect.SetAnchorMin({});
        rect.SetAnchorMax({});
        rect.SetOffsets({place.x, place.y}, {place.x + place.width, place.y + place.height});
        if constexpr (std::is_same_v<T, RectTransform>)
            return rect;
        else
            return AddTo<T>(rect);
    }
    template <class T>
    static T& AddTo(Component& sibling)
    {
        if (!ClassOf<T>().IsDescribed()) {
            Registry::Instance().Class<T>([](ClassRecord<T>& c) {
                if constexpr (std::is_base_of_v<MeshEffect, T>)
                    c.template Parent<MeshEffect>();
                else if constexpr (std::is_base_of_v<CanvasBehaviour, T>)
                    c.template Parent<CanvasBehaviour>();
            });
        }
        return sibling.Object().Add<T>();
    }
    Image& AddImage(const Rect& place, Color32 color = white, Component* parent = nullptr)
    {
        auto& image = Add<Image>(place, parent);
        image.SetColor(ToColor(color));
        return image;
    }

    Canvas* canvas = nullptr;
    EventSystem* events = nullptr;
};

}   // namespace engine
