#pragma once

#include "engine/render/cameras/camera_pass.h"

namespace engine {

/// The frame's part of drawing, and the picture for those who ask for it. Private to this module.
///
/// While a window is shown, every frame is drawn into it. Otherwise a frame runs through the same events, and its
/// cameras draw only when somebody reads the picture; then the whole of it happens once more, this time into a texture.
/// A frame in which an image effect wants to capture the picture is drawn into that texture at once.
class Drawing
{
public:
    static void Frame();
    static void RenderByHand(Camera& camera, Shader* replacement, std::string_view tag);
    /// The last frame's picture.
    static RenderTexture& Picture();
    /// Draws the last frame if that has something to draw into this texture and nobody looked yet.
    static void BringUpToDate(const RenderTexture& texture);
    /// Whether the cameras draw now only because somebody looks at a frame that has run already.
    static bool IsRepeating();

private:
    /// Of the screen's size.
    static RenderTexture& PictureOfScreen();
    static DrawTarget TargetOf(RenderTexture& texture)
    {
        return {texture.Framebuffer(), texture.Width(), texture.Height()};
    }
    /// All enabled cameras, each into its own target, or into the screen's where it has none.
    static void DrawCameras(const DrawTarget* screen);
};

}   // namespace engine
