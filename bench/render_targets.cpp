// What the render targets of the sample's frame cost a phone: its GPU draws in a small memory of its own. Whenever drawing
// goes to another target it stores the one and loads the other, unless it knows that nobody needs what is there.

#include "bench.h"
#include "sample_client.h"

#include "engine/core/frame.h"
#include "engine/core/scene/scene.h"

#include <GLES3/gl3.h>
#include <dlfcn.h>

#include <bit>
#include <span>
#include <utility>

namespace {

/// The colour or the depth of the target, since it was bound.
struct Attachment
{
    bool isKnown = false;   // cleared, invalid or drawn into
    bool isLoaded = false;
    bool isStored = false;
};

Attachment color, depth;
double traffic = 0;   // bytes, in this frame

/// Bytes, with 4 a pixel for the window, as phones have it.
double SizeOf(bool isDepth)
{
    GLint framebuffer = 0, viewport[4];
    glGetIntegerv(GL_DRAW_FRAMEBUFFER_BINDING, &framebuffer);
    glGetIntegerv(GL_VIEWPORT, viewport);   // all targets of this frame are drawn as a whole
    const double pixels = double(viewport[2]) * viewport[3];
    if (framebuffer == 0)
        return pixels * 4;
    const auto get = [&](GLenum what) {
        GLint value = 0;
        glGetFramebufferAttachmentParameteriv(GL_DRAW_FRAMEBUFFER, isDepth ? GL_DEPTH_ATTACHMENT : GL_COLOR_ATTACHMENT0,
                                              what, &value);
        return static_cast<unsigned>(value);
    };
    if (get(GL_FRAMEBUFFER_ATTACHMENT_OBJECT_TYPE) == GL_NONE)
        return 0;
    unsigned bits = 0;
    for (GLenum part = GL_FRAMEBUFFER_ATTACHMENT_RED_SIZE; part <= GL_FRAMEBUFFER_ATTACHMENT_DEPTH_SIZE; ++part)
        bits += get(part);
    return pixels * std::bit_ceil(bits) / 8;
}

void Draw()
{
    for (Attachment* attachment : {&color, &depth}) {
        attachment->isLoaded |= !std::exchange(attachment->isKnown, true);
        attachment->isStored = true;
    }
}

void Clear(GLbitfield what)
{
    color.isKnown |= (what & GL_COLOR_BUFFER_BIT) != 0;
    depth.isKnown |= (what & GL_DEPTH_BUFFER_BIT) != 0;
    Draw();
}

void Invalidate(std::span<const GLenum> attachments)
{
    for (const GLenum name : attachments) {
        Attachment& attachment = name == GL_DEPTH_ATTACHMENT ? depth : color;
        attachment.isKnown = true;
        attachment.isStored = false;
    }
}

void Leave()
{
    for (const bool isDepth : {false, true}) {
        const Attachment left = std::exchange(isDepth ? depth : color, {});
        if (left.isLoaded || left.isStored)
            traffic += (left.isLoaded + left.isStored) * SizeOf(isDepth);
    }
}

void Show()
{
    depth.isStored = false;
    Leave();
}

}   // namespace

// Takes the library's place: takes note, then calls it.
#define REPLACE(function, parameters, arguments, note)                                                                 \
    extern "C" void function parameters                                                                                \
    {                                                                                                                  \
        static const auto original = reinterpret_cast<void(*) parameters>(dlsym(RTLD_NEXT, #function));                \
        note;                                                                                                          \
        original arguments;                                                                                            \
    }

REPLACE(glBindFramebuffer, (GLenum target, GLuint name), (target, name), if (target != GL_READ_FRAMEBUFFER) Leave())
REPLACE(glClear, (GLbitfield what), (what), Clear(what))
REPLACE(glInvalidateFramebuffer, (GLenum target, GLsizei count, const GLenum* attachments),
        (target, count, attachments), Invalidate({attachments, static_cast<std::size_t>(count)}))
REPLACE(glDrawArrays, (GLenum mode, GLint first, GLsizei count), (mode, first, count), Draw())
REPLACE(glDrawElements, (GLenum mode, GLsizei count, GLenum type, const void* indices), (mode, count, type, indices),
        Draw())
REPLACE(glDrawElementsInstanced, (GLenum mode, GLsizei count, GLenum type, const void* indices, GLsizei instances),
        (mode, count, type, indices, instances), Draw())
REPLACE(glBlitFramebuffer,
        (GLint fromX, GLint fromY, GLint fromX1, GLint fromY1, GLint x, GLint y, GLint x1, GLint y1, GLbitfield what,
         GLenum filter),
        (fromX, fromY, fromX1, fromY1, x, y, x1, y1, what, filter), Draw())
REPLACE(SDL_GL_SwapWindow, (struct SDL_Window * window), (window), Show())

int main()
{
    setenv("SDL_VIDEODRIVER", "offscreen", true);
    int framesLeft = 60;   // once the walker is there
    engine::Frame::On(engine::Phase::Messages, [&] {
        traffic = 0;
        if (engine::Scene::Find("walker") && framesLeft-- == 0)
            engine::Frame::Quit();
    });
    const int exitCode = bench::RunSampleClient({});
    if (exitCode == 0)
        bench::Report("render targets loaded and stored in a frame", {.ours = traffic / 1e6}, "", {.amount = 13},
                      bench::Unit::Megabytes);
    return exitCode;
}
