/*
 * Drives a user interface frame by frame: input is queued, a frame consumes it, and the picture is
 * read back. Looking costs a frame too, because Picture steps before it reads, so PixelAt and
 * Shows also move time on by a sixtieth of a second.
 */
#pragma once

#include "colors.h"
#include "engine/core/classes/class_record.h"
#include "engine/core/frame.h"
#include "engine/device/screen.h"
#include "engine/input/input.h"
#include "engine/render/output/display.h"

#include <gtest/gtest.h>

namespace engine {

// Must stay in the namespace of Vector2, where GoogleTest finds it by argument-dependent lookup.
inline void PrintTo(Vector2 v, std::ostream* out)
{
    *out << ToText(v);
}

/// For tests of user interfaces: looks at the screen and touches it.
class ScreenTest : public testing::Test
{
protected:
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
        // Without this step the picture would lack what the test has changed since the last frame.
        Step();
        auto picture = Make<Texture2D>(Screen::Width(), Screen::Height(), TextureFormat::RGB24);
        Display::Read(*picture);
        return picture;
    }
    // Two calls see two different frames; to compare pixels of one moment, take one Picture.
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
                // Each colour channel may be off by 2, so 100 against 102 passes and 103 fails.
                // Alpha isn't compared.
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
        // Tests the centre of the pixel, so a rectangle from 0 to 10 holds pixels 0 to 9 and no
        // edge on a whole number is in doubt.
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
        // Press and release come in separate frames, so the interface gets a frame in the pressed
        // state.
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
};

}   // namespace engine
