#pragma once

#include "engine/render/textures/texture.h"

#include <string>

namespace engine {

/// The finished picture: what the window shows, or would show if there were one.
class Display
{
public:
    /// Fills the texture with the last frame's pixels, from the one at x, y (from the lower left) on. What lies past
    /// the edge is black. Without a window the picture is drawn now, once a frame and only when somebody asks.
    static void Read(Texture2D& into, int x = 0, int y = 0);
    static Color32 Pixel(int x, int y);
    /// Writes the whole picture as a PNG file.
    static void Save(const std::string& file);
};

}   // namespace engine
