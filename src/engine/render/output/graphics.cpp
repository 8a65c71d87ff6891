/*
 * Keeps a copy of the OpenGL ES state that drawing depends on, and calls the driver for most of it
 * only where a request differs from that copy. Start makes an EGL context without a window, while
 * StartWithWindow takes the context that is already current; both end in the same setup. SetTarget
 * first carries out a clear that ClearLater left waiting for that framebuffer. The copy stays
 * right only as long as these bindings are changed and deleted through here, which is why deleting
 * corrects it, too.
 */
#include "engine/render/output/graphics.h"

#include "engine/core/jobs/threads.h"
#include "engine/core/log.h"
#include "engine/device/device.h"

// Without the headers of any window system: they define None, Success and Status as macros.
#define EGL_NO_X11
#include <EGL/egl.h>
#include <EGL/eglext.h>

#include <cstdlib>
#include <optional>
#include <stdexcept>
#include <string>
#include <utility>

namespace engine {

namespace {

/// Shaders never look there.
constexpr int editingUnit = 15;

// The zeros are what a new context starts with, so nothing has to be read back from the driver.
struct GraphicsState
{
    // Ended differs from None so that Start makes no second context once the first has gone.
    enum
    {
        None,
        Running,
        Ended
    } phase = None;
    GLuint program = 0;
    GLuint vertexArray = 0;
    GLuint framebuffer = 0;
    // The framebuffer whose clear still waits, and the rectangle to clear. Framebuffer 0 is a
    // valid value here, so only the optional can say that none waits.
    std::optional<std::pair<GLuint, Rect>> toClear;
    // By unit, 0 to 15; the editing unit is the last.
    std::array<GLuint, editingUnit + 1> textures{};
    int activeUnit = 0;
    SurfaceState surface;
};

GraphicsState graphics;

// Each step needs the result of the one before. The context is made current without a surface, so
// there is no default framebuffer to draw into, only those that are made later.
void MakeContextWithoutWindow()
{
    auto fail = [](const char* what) {
        throw std::runtime_error(std::string("no picture can be drawn: ") + what + " failed, EGL error " +
                                 std::to_string(eglGetError()));
    };
    // An extension's function has to be looked up at run time. If the lookup gives null, the
    // default display is taken.
    auto getDisplay = reinterpret_cast<PFNEGLGETPLATFORMDISPLAYEXTPROC>(eglGetProcAddress("eglGetPlatformDisplayEXT"));
    EGLDisplay display = getDisplay ? getDisplay(EGL_PLATFORM_SURFACELESS_MESA, EGL_DEFAULT_DISPLAY, nullptr)
                                    : eglGetDisplay(EGL_DEFAULT_DISPLAY);
    if (!eglInitialize(display, nullptr, nullptr) || !eglBindAPI(EGL_OPENGL_ES_API))
        fail("eglInitialize");
    // The surface type is named because EGL otherwise looks for configs that can be shown in a
    // window.
    const EGLint wanted[] = {EGL_SURFACE_TYPE, EGL_PBUFFER_BIT, EGL_RENDERABLE_TYPE, EGL_OPENGL_ES3_BIT, EGL_NONE};
    EGLConfig config = nullptr;
    EGLint count = 0;
    // The call also succeeds when no config fits, so the count has to be looked at as well.
    if (!eglChooseConfig(display, wanted, &config, 1, &count) || count == 0)
        fail("eglChooseConfig");
    const EGLint version[] = {EGL_CONTEXT_CLIENT_VERSION, 3, EGL_NONE};
    EGLContext context = eglCreateContext(display, config, EGL_NO_CONTEXT, version);
    if (!context || !eglMakeCurrent(display, EGL_NO_SURFACE, EGL_NO_SURFACE, context))
        fail("eglCreateContext");
}

// GL_ONE at the end is for a number outside the enum, which a cast can produce.
GLenum GlFactor(BlendFactor factor)
{
    switch (factor) {
    case BlendFactor::Zero:
        return GL_ZERO;
    case BlendFactor::One:
        return GL_ONE;
    case BlendFactor::TargetColor:
        return GL_DST_COLOR;
    case BlendFactor::SourceColor:
        return GL_SRC_COLOR;
    case BlendFactor::OneMinusTargetColor:
        return GL_ONE_MINUS_DST_COLOR;
    case BlendFactor::SourceAlpha:
        return GL_SRC_ALPHA;
    case BlendFactor::OneMinusSourceColor:
        return GL_ONE_MINUS_SRC_COLOR;
    case BlendFactor::TargetAlpha:
        return GL_DST_ALPHA;
    case BlendFactor::OneMinusTargetAlpha:
        return GL_ONE_MINUS_DST_ALPHA;
    case BlendFactor::OneMinusSourceAlpha:
        return GL_ONE_MINUS_SRC_ALPHA;
    }
    return GL_ONE;
}

// The copy is set within the call, so that it can't get out of step with the driver. With unit 3
// active, asking for 3 does nothing.
void ActivateUnit(int unit)
{
    if (graphics.activeUnit != unit)
        glActiveTexture(GL_TEXTURE0 + static_cast<GLenum>(graphics.activeUnit = unit));
}

void Switch(GLenum what, bool on)
{
    on ? glEnable(what) : glDisable(what);
}

}   // namespace

// Costs next to nothing while the context runs, so it can be called before any drawing.
void Graphics::Start()
{
    if (graphics.phase == GraphicsState::Running)
        return;
    if (graphics.phase == GraphicsState::Ended)
        throw std::runtime_error("no picture can be drawn: the window was closed");
    MakeContextWithoutWindow();
    // Fits here as well: all it needs is a current context.
    StartWithWindow();
}

// Must run on the thread where the context is current.
void Graphics::StartWithWindow()
{
    KeepFreedHeap();   // software drivers take and give back megabytes in every frame
    graphics.phase = GraphicsState::Running;
    if (Device::gpu.empty()) {
        auto text = [](GLenum what) { return reinterpret_cast<const char*>(glGetString(what)); };
        GLint major = 0, minor = 0;
        glGetIntegerv(GL_MAJOR_VERSION, &major);
        glGetIntegerv(GL_MINOR_VERSION, &minor);
        Device::gpu = text(GL_RENDERER);
        Device::gpuVendor = text(GL_VENDOR);
        // OpenGL ES 3.2 gives 3 * 10 + 2 = 32.
        Device::shaderLevel = major * 10 + minor;
    }

    // glClear heeds the scissor rectangle but not the viewport, so this test is what keeps a clear
    // inside its area.
    glEnable(GL_SCISSOR_TEST);
    glEnable(GL_DEPTH_TEST);
    glEnable(GL_CULL_FACE);
    glDepthFunc(GL_LEQUAL);
    // Rows follow each other without padding. With the default of 4, a row of three pixels with
    // three bytes each would be taken for 12 bytes instead of 9.
    glPixelStorei(GL_UNPACK_ALIGNMENT, 1);
    glPixelStorei(GL_PACK_ALIGNMENT, 1);
    // SetSurface sends only what differs from this, so what is set in this method has to agree
    // with a default SurfaceState.
    graphics.surface = {};
    // What the vertex shader gets where a mesh has no colours; the rest is 0.
    glVertexAttrib4f(2, 1, 1, 1, 1);
    // The world is left-handed, and view space isn't: what runs clockwise there runs clockwise on the screen.
    glFrontFace(GL_CW);
}

// Leaves the driver alone. From now on the Delete methods do nothing, since the objects vanish
// with their context.
void Graphics::End()
{
    graphics.phase = GraphicsState::Ended;
}

bool Graphics::IsRunning()
{
    return graphics.phase == GraphicsState::Running;
}

void Graphics::Report(std::string error)
{
    MainThread::Post([error = std::move(error)] { Log::Error(error); });
}

void Graphics::UseProgram(GLuint program)
{
    if (graphics.program != program)
        glUseProgram(graphics.program = program);
}

void Graphics::BindVertexArray(GLuint vertexArray)
{
    if (graphics.vertexArray != vertexArray)
        glBindVertexArray(graphics.vertexArray = vertexArray);
}

// The unit isn't checked and must lie within 0 to 15. When the texture is bound already, this
// returns without activating the unit.
void Graphics::BindTexture(int unit, GLuint texture, GLenum target)
{
    GLuint& bound = graphics.textures[static_cast<std::size_t>(unit)];
    if (bound == texture)
        return;
    ActivateUnit(unit);
    glBindTexture(target, bound = texture);
}

void Graphics::EditTexture(GLuint texture, GLenum target)
{
    // Needed even if the texture is bound there already: BindTexture would then return early, and
    // the edit would hit the unit that was last active.
    ActivateUnit(editingUnit);
    BindTexture(editingUnit, texture, target);
}

void Graphics::SetSurface(const SurfaceState& surface)
{
    SurfaceState& now = graphics.surface;
    if (surface == now)
        return;
    if (surface.Blends() != now.Blends())
        Switch(GL_BLEND, surface.Blends());
    if (surface.source != now.source || surface.target != now.target)
        glBlendFunc(GlFactor(surface.source), GlFactor(surface.target));
    // For Cull::Nothing the face has no effect. It is set again when culling comes back, as that
    // changes `cull` once more.
    if (surface.cull != now.cull) {
        Switch(GL_CULL_FACE, surface.cull != Cull::Nothing);
        glCullFace(surface.cull == Cull::Front ? GL_FRONT : GL_BACK);
    }
    if (surface.depthWrite != now.depthWrite)
        glDepthMask(surface.depthWrite);
    // The test is never switched off, because OpenGL then writes no depth either. GL_ALWAYS lets
    // everything pass and still writes.
    if (surface.depthTest != now.depthTest)
        glDepthFunc(surface.depthTest ? GL_LEQUAL : GL_ALWAYS);
    // Mirroring turns the order of a triangle's corners round, and with it the side that counts as
    // the front.
    if (surface.mirrored != now.mirrored)
        glFrontFace(surface.mirrored ? GL_CCW : GL_CW);
    now = surface;
}

void Graphics::SetTarget(GLuint framebuffer, const Rect& area)
{
    // First, because a waiting clear sets its own area, which the lines below then replace.
    // FinishClear calls back into this method, but has emptied `toClear` by then, so it ends
    // there.
    FinishClear(framebuffer);
    if (graphics.framebuffer != framebuffer)
        glBindFramebuffer(GL_FRAMEBUFFER, graphics.framebuffer = framebuffer);
    auto x = static_cast<GLint>(area.x), y = static_cast<GLint>(area.y);
    auto width = static_cast<GLsizei>(area.width), height = static_cast<GLsizei>(area.height);
    // Sent each time: the area isn't in the copy, and SetScissor may have narrowed it since.
    glViewport(x, y, width, height);
    glScissor(x, y, width, height);
}

GLuint Graphics::Target()
{
    return graphics.framebuffer;
}

// Only one clear can wait, so an earlier one is carried out first, even for the same framebuffer.
void Graphics::ClearLater(GLuint framebuffer, const Rect& area)
{
    if (graphics.toClear)   // an event of its first camera looks at another picture
        FinishClear(graphics.toClear->first);
    graphics.toClear = {framebuffer, area};
}

void Graphics::FinishClear(GLuint framebuffer)
{
    if (!graphics.toClear || graphics.toClear->first != framebuffer)
        return;
    // Emptied before SetTarget is called, or the two would call each other without end.
    const Rect area = std::exchange(graphics.toClear, std::nullopt)->second;
    SetTarget(framebuffer, area);
    SetSurface({});   // depth is only cleared where it may be written
    glClearColor(0, 0, 0, 1);
    glClear(GL_COLOR_BUFFER_BIT | GL_DEPTH_BUFFER_BIT);
}

void Graphics::SetScissor(const Rect& pixels)
{
    glScissor(static_cast<GLint>(pixels.x), static_cast<GLint>(pixels.y), static_cast<GLsizei>(pixels.width),
              static_cast<GLsizei>(pixels.height));
}

// OpenGL may give the number to a new texture later. If the copy still held it, BindTexture would
// take the new one for bound and skip it.
void Graphics::DeleteTexture(GLuint texture)
{
    if (!texture || !IsRunning())
        return;
    for (GLuint& bound : graphics.textures) {
        if (bound == texture)
            bound = 0;   // as the driver does it
    }
    glDeleteTextures(1, &texture);
}

void Graphics::DeleteVertexArray(GLuint vertexArray)
{
    if (!vertexArray || !IsRunning())
        return;
    if (graphics.vertexArray == vertexArray)
        graphics.vertexArray = 0;
    glDeleteVertexArrays(1, &vertexArray);
}

void Graphics::DeleteBuffer(GLuint buffer)
{
    if (buffer && IsRunning())
        glDeleteBuffers(1, &buffer);
}

void Graphics::DeleteRenderbuffer(GLuint renderbuffer)
{
    if (renderbuffer && IsRunning())
        glDeleteRenderbuffers(1, &renderbuffer);
}

void Graphics::DeleteFramebuffer(GLuint framebuffer)
{
    if (!framebuffer || !IsRunning())
        return;
    if (graphics.framebuffer == framebuffer)
        graphics.framebuffer = 0;
    glDeleteFramebuffers(1, &framebuffer);
}

void Graphics::DeleteProgram(GLuint program)
{
    if (!program || !IsRunning())
        return;
    // A program in use is only marked for deletion and lives on until another replaces it, so it
    // is taken out of use first.
    if (graphics.program == program)
        UseProgram(0);
    glDeleteProgram(program);
}

}   // namespace engine
