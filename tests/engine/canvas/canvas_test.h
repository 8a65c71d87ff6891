#pragma once

#include "colors.h"
#include "engine/assets/assets.h"
#include "engine/assets/resources.h"
#include "engine/canvas/canvas.h"
#include "engine/canvas/events/event_system.h"
#include "engine/canvas/graphics/image.h"
#include "engine/canvas/graphics/text.h"
#include "engine/core/core.h"
#include "engine/core/frame.h"
#include "engine/core/scene/scene.h"
#include "engine/device/screen.h"
#include "engine/render/output/display.h"
#include "engine/render/render.h"

#include <gtest/gtest.h>

#include <cstdlib>

namespace engine {

inline void PrintTo(Vector2 v, std::ostream* out)
{
    *out << ToText(v);
}

/// A black screen of 320 x 180 with an event system, and a canvas behind a camera on which a unit is a pixel.
class CanvasTest : public testing::Test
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

    /// Unfiltered; `paint(x, y)` gives each pixel.
    template <class F>
    static AssetRef<Texture2D> Paint(int width, int height, F paint)
    {
        auto texture = Make<Texture2D>(width, height);
        texture->filter = TextureFilter::Point;
        for (int y = 0; y < height; ++y) {
            for (int x = 0; x < width; ++x)
                texture->SetPixel(x, y, ToColor(paint(x, y)));
        }
        return texture;
    }

    static void Step() { Frame::Run(1.0 / 60); }
    /// The next frame's picture.
    static AssetRef<Texture2D> Picture()
    {
        Step();
        auto picture = Make<Texture2D>(Screen::Width(), Screen::Height(), TextureFormat::RGB24);
        Display::Read(*picture);
        return picture;
    }
    static Color32 PixelAt(int x, int y) { return ToColor32(Picture()->Pixel(x, y)); }
    /// Compares the next picture with `rule(x, y)`, which may return none for a pixel that it can't be sure of.
    template <class F>
    static testing::AssertionResult Shows(F rule)
    {
        const std::vector<Color32> pixels = Picture()->Pixels();
        for (int y = 0; y < Screen::Height(); ++y) {
            for (int x = 0; x < Screen::Width(); ++x) {
                const std::optional<Color32> wanted = rule(x, y);
                const Color32 found = pixels[static_cast<std::size_t>(y * Screen::Width() + x)];
                if (wanted && std::max({std::abs(found.r - wanted->r), std::abs(found.g - wanted->g),
                                        std::abs(found.b - wanted->b)}) > 2) {
                    return testing::AssertionFailure()
                           << "at " << x << ", " << y << ": " << testing::PrintToString(found) << " instead of "
                           << testing::PrintToString(*wanted);
                }
            }
        }
        return testing::AssertionSuccess();
    }
    static bool In(const Rect& rect, int x, int y)
    {
        return rect.Contains({static_cast<float>(x) + 0.5f, static_cast<float>(y) + 0.5f});
    }

    /// Each takes a frame.
    static void Finger(TouchPhase phase, float x, float y, int finger = 1)
    {
        Input::Push(TouchEvent{finger, phase, {x, y}});
        Step();
    }
    static void Tap(float x, float y)
    {
        Finger(TouchPhase::Began, x, y);
        Finger(TouchPhase::Ended, x, y);
    }
    static void Press(Key key)
    {
        for (bool down : {true, false}) {
            Input::Push(KeyEvent{key, down});
            Step();
        }
    }

    Canvas* canvas = nullptr;
    EventSystem* events = nullptr;
};

}   // namespace engine
