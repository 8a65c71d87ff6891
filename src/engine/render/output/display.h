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

    /// Fills in Device's name, vendor and shader level of the GPU unless they are known. Without a window this makes the
    /// graphics context; where the system has none to give, they stay empty.
    static void IdentifyGpu();
};

}   // namespace engine
