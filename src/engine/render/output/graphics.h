#pragma once

#include "engine/maths/geometry.h"
#include "engine/render/shaders/surface.h"

#include <GLES3/gl32.h>

#include <array>
#include <cstdint>
#include <string>

namespace engine {

/// The graphics context, made when something is first drawn, and what is set in it. Private to this module.
///
/// Whatever draws sets its state through here, so that nothing is set twice, and nothing needs to be put back.
class Graphics
{
public:
    /// Makes a context without a window unless there is one. Raises when the system has none to give.
    static void Start();
    /// The window has made its context current; from now on all drawing goes through that one.
    static void StartWithWindow();
    static void End();
    static bool IsRunning();

    /// Logs an error in the next frame: who hears it may do anything, also end what is being drawn.
    static void Report(std::string error);

    static void UseProgram(GLuint program);
    static void BindVertexArray(GLuint vertexArray);
    static void BindTexture(int unit, GLuint texture, GLenum target = GL_TEXTURE_2D);
    /// For changing the texture; what is bound for drawing stays.
    static void EditTexture(GLuint texture, GLenum target = GL_TEXTURE_2D);
    static void SetSurface(const SurfaceState& surface);
    /// Draws into a framebuffer from now on, and there only into the rectangle, in pixels from the lower left.
    static void SetTarget(GLuint framebuffer, const Rect& area);
    static GLuint Target();
    /// Makes a framebuffer black when something is first drawn there: a phone's GPU then needn't load what it held.
    static void ClearLater(GLuint framebuffer, const Rect& area);
    /// Does so now, if that still waits: before its pixels are read, or shown.
    static void FinishClear(GLuint framebuffer);
    /// Only these pixels of the target are drawn from now on.
    static void SetScissor(const Rect& pixels);

    // These take what may be 0, and do nothing once the context has gone.
    static void DeleteTexture(GLuint texture);
    static void DeleteVertexArray(GLuint vertexArray);
    static void DeleteBuffer(GLuint buffer);
    static void DeleteRenderbuffer(GLuint renderbuffer);
    static void DeleteFramebuffer(GLuint framebuffer);
    static void DeleteProgram(GLuint program);
};

}   // namespace engine
