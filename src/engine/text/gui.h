#pragma once

#include "engine/maths/color.h"
#include "engine/maths/geometry.h"

#include <string_view>

namespace engine {

/// Plain texts and buttons on top of the picture, for debugging. They are given anew in every frame, in
/// DrawEvents::DrawGui, and written in the built-in font.
class Gui
{
public:
    /// For the labels that follow in this frame. At first 13 pixels, white.
    static void SetFontSize(float pixels);
    static void SetColor(const Color& color);

    /// In a rectangle of pixels from the UPPER left corner. Lines that are too long go on below; what doesn't fit into
    /// the height is cut off.
    static void Label(const Rect& area, std::string_view text);
    static void Label(const Rect& area, std::string_view text, float fontSize);
    /// A label on a dark box. Returns true in the frame in which a finger or the left mouse button comes down on it.
    static bool Button(const Rect& area, std::string_view text);
};

}   // namespace engine
