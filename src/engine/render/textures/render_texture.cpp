/*
 * Makes textures that can be drawn into, and keeps a pool of them for short use. Storage and
 * framebuffers are created on first need: Framebuffer calls Prepare, which gets to Upload, and
 * then attaches the texture; FramebufferWith keeps a second framebuffer that uses another texture
 * as depth. Borrow and GiveBack move textures out of and into the list that Spares holds. Release
 * resets the graphics names to 0, so that a later use creates them again.
 */
#include "engine/render/textures/render_texture.h"

#include "engine/core/frame.h"
#include "engine/render/cameras/drawing.h"
#include "engine/render/output/graphics.h"

#include <algorithm>
#include <stdexcept>

namespace engine {

namespace {

struct StoredForm
{
    GLint inside;
    GLenum channels;
    GLenum type;
};

// The three values have to be a combination that OpenGL ES accepts for glTexImage2D. Alpha8 is
// stored with four channels, like Default.
StoredForm FormOf(RenderFormat format)
{
    switch (format) {
    case RenderFormat::Default:
    case RenderFormat::Alpha8:
        break;
    case RenderFormat::HighRange:
        return {GL_RGBA16F, GL_RGBA, GL_HALF_FLOAT};
    case RenderFormat::SmallFloat:
        return {GL_R11F_G11F_B10F, GL_RGB, GL_FLOAT};
    case RenderFormat::RGB565:
        return {GL_RGB565, GL_RGB, GL_UNSIGNED_SHORT_5_6_5};
    case RenderFormat::Depth:
        return {GL_DEPTH_COMPONENT24, GL_DEPTH_COMPONENT, GL_UNSIGNED_INT};
    case RenderFormat::Float:
        return {GL_R32F, GL_RED, GL_FLOAT};
    case RenderFormat::Float4:
        return {GL_RGBA32F, GL_RGBA, GL_FLOAT};
    case RenderFormat::RGB24:
        return {GL_RGB8, GL_RGB, GL_UNSIGNED_BYTE};
    }
    return {GL_RGBA8, GL_RGBA, GL_UNSIGNED_BYTE};
}

/// Given back, with the frame in which that was.
struct Spare
{
    AssetRef<RenderTexture> texture;
    std::int64_t frame;
};

// Made with new and never deleted, so that leftover textures aren't destroyed among the statics at
// the end of the program.
std::vector<Spare>& Spares()
{
    static auto& spares = *new std::vector<Spare>;
    return spares;
}

}   // namespace

void RenderTexture::Describe(ClassRecord<RenderTexture>& c)
{
    c.Parent<Texture>();
}

RenderTexture::RenderTexture(int width, int height, int depthBits, RenderFormat format)
    : m_format(format), m_depthBits(depthBits)
{
    if (width <= 0 || height <= 0) {
        throw std::invalid_argument("a render texture needs a width and a height above 0, it was given " +
                                    std::to_string(width) + " x " + std::to_string(height));
    }
    m_width = width;
    m_height = height;
    wrap = TextureWrap::Clamp;
}

AssetRef<RenderTexture> RenderTexture::Borrow(int width, int height, int depthBits, RenderFormat format)
{
    std::vector<Spare>& spares = Spares();
    // Who needs one needs it in every frame: what nobody took for a while is let go.
    std::erase_if(spares, [](const Spare& spare) { return spare.frame + 60 < Frame::Number(); });
    // Size, depth and format have to match exactly, since none of them can change in an existing
    // texture. One given back in frame 100 can be found up to frame 160; a Borrow in frame 161 or
    // later drops it first. The check of the pointer skips textures destroyed in the meantime.
    auto fitting = std::find_if(spares.begin(), spares.end(), [&](const Spare& spare) {
        const RenderTexture* texture = spare.texture.Get();
        return texture && texture->m_width == width && texture->m_height == height &&
               texture->m_depthBits == depthBits && texture->m_format == format;
    });
    if (fitting == spares.end())
        return Make<RenderTexture>(width, height, depthBits, format);
    // Moved out before the erase, which destroys the entry. Filter and wrap are reset because the
    // last borrower may have changed them.
    AssetRef<RenderTexture> texture = std::move(fitting->texture);
    spares.erase(fitting);
    texture->filter = TextureFilter::Bilinear;
    texture->wrap = TextureWrap::Clamp;
    return texture;
}

void RenderTexture::GiveBack(AssetRef<RenderTexture> texture)
{
    // Null is ignored, so a BorrowedTexture that was moved from or already gave its texture back
    // can call this again.
    if (texture)
        Spares().push_back({std::move(texture), Frame::Number()});
}

// OpenGL ES doesn't promise linear filtering for 32-bit floats or depth, so Prepare falls back to
// the nearest pixel for these.
bool RenderTexture::CanBlend() const
{
    return m_format != RenderFormat::Float && m_format != RenderFormat::Float4 && m_format != RenderFormat::Depth;
}

void RenderTexture::Upload()
{
    // Size and format are fixed, so the storage is made once. The null pointer below leaves its
    // content undefined until something is drawn.
    if (m_name != 0)
        return;
    glGenTextures(1, &m_name);
    Graphics::EditTexture(m_name);
    StoredForm form = FormOf(m_format);
    glTexImage2D(GL_TEXTURE_2D, 0, form.inside, m_width, m_height, 0, form.channels, form.type, nullptr);
}

unsigned RenderTexture::Framebuffer()
{
    if (m_framebuffer != 0)
        return m_framebuffer;
    // Creates the texture's name and storage, which the attachment below needs.
    Prepare();
    glGenFramebuffers(1, &m_framebuffer);
    // The calls that attach things act on the framebuffer bound at that moment, so it has to
    // become the target first.
    Graphics::SetTarget(m_framebuffer, {0, 0, static_cast<float>(m_width), static_cast<float>(m_height)});
    bool isDepth = m_format == RenderFormat::Depth;
    glFramebufferTexture2D(GL_FRAMEBUFFER, isDepth ? GL_DEPTH_ATTACHMENT : GL_COLOR_ATTACHMENT0, GL_TEXTURE_2D, m_name,
                           0);
    // A texture of the format Depth is itself the depth attachment and needs no buffer besides.
    // Any depth above 16 bits gets 24.
    if (m_depthBits > 0 && !isDepth) {
        glGenRenderbuffers(1, &m_depthBuffer);
        glBindRenderbuffer(GL_RENDERBUFFER, m_depthBuffer);
        glRenderbufferStorage(GL_RENDERBUFFER, m_depthBits > 16 ? GL_DEPTH_COMPONENT24 : GL_DEPTH_COMPONENT16, m_width,
                              m_height);
        glFramebufferRenderbuffer(GL_FRAMEBUFFER, GL_DEPTH_ATTACHMENT, GL_RENDERBUFFER, m_depthBuffer);
    }
    if (glCheckFramebufferStatus(GL_FRAMEBUFFER) != GL_FRAMEBUFFER_COMPLETE)
        throw std::runtime_error("this device can't draw into textures of format " +
                                 std::to_string(static_cast<int>(m_format)));
    return m_framebuffer;
}

unsigned RenderTexture::FramebufferWith(RenderTexture& depth)
{
    // The instance id tells whether this depth texture is still the attached one. One framebuffer
    // serves all partners: another depth texture is attached in place of the last.
    if (m_pairedDepth == depth.InstanceId())
        return m_pairFramebuffer;
    Framebuffer();   // throws for a format that can't be drawn into
    if (m_pairFramebuffer == 0)
        glGenFramebuffers(1, &m_pairFramebuffer);
    Graphics::SetTarget(m_pairFramebuffer, {0, 0, static_cast<float>(m_width), static_cast<float>(m_height)});
    glFramebufferTexture2D(GL_FRAMEBUFFER, GL_COLOR_ATTACHMENT0, GL_TEXTURE_2D, m_name, 0);
    glFramebufferTexture2D(GL_FRAMEBUFFER, GL_DEPTH_ATTACHMENT, GL_TEXTURE_2D, depth.Prepare(), 0);
    m_pairedDepth = depth.InstanceId();
    return m_pairFramebuffer;
}

void RenderTexture::Release()
{
    Graphics::DeleteFramebuffer(std::exchange(m_pairFramebuffer, 0));
    // Without this, FramebufferWith would take the deleted framebuffer for a valid one and return
    // 0.
    m_pairedDepth = 0;
    Graphics::DeleteFramebuffer(m_framebuffer);
    Graphics::DeleteRenderbuffer(m_depthBuffer);
    m_framebuffer = m_depthBuffer = 0;
    Texture::Release();
}

bool RenderTexture::IsDrawnInto() const
{
    // Target 0 is the screen, so a texture without a framebuffer must not be compared with it.
    return m_framebuffer != 0 && m_framebuffer == Graphics::Target();
}

void RenderTexture::Read(Texture2D& into, int x, int y)
{
    if (m_format == RenderFormat::Depth)
        throw std::invalid_argument("the depth in render texture " + Name() + " can't be read, only sampled");
    Graphics::Start();
    Drawing::BringUpToDate(*this);
    // Set here explicitly because Framebuffer() binds nothing when the framebuffer exists already.
    Graphics::SetTarget(Framebuffer(), {0, 0, static_cast<float>(m_width), static_cast<float>(m_height)});

    // The part of the wanted rectangle that is there; black lies around it.
    x = std::clamp(x, -into.Width(), m_width);
    y = std::clamp(y, -into.Height(), m_height);
    // For a source 100 wide and a target 64 wide, x = 80 reads 20 columns from 80 on and writes
    // them at 0. With x = -10 it reads 54 columns from 0 on and writes them at 10.
    int left = std::max(x, 0), width = std::min(x + into.Width(), m_width) - left;
    int bottom = std::max(y, 0), height = std::min(y + into.Height(), m_height) - bottom;
    // Before the pixels are written, or the black would cover them.
    if (width < into.Width() || height < into.Height())
        into.Fill(Color::Black());
    if (width <= 0 || height <= 0)
        return;
    std::size_t count = static_cast<std::size_t>(width) * static_cast<std::size_t>(height);
    // OpenGL ES reads normalized formats as bytes and float formats as floats. RGB565 is
    // normalized too, but its type is not GL_UNSIGNED_BYTE, hence the second test.
    if (FormOf(m_format).type == GL_UNSIGNED_BYTE || m_format == RenderFormat::RGB565) {
        std::vector<Color32> pixels(count);
        glReadPixels(left, bottom, width, height, GL_RGBA, GL_UNSIGNED_BYTE, pixels.data());
        into.SetPixels(left - x, bottom - y, width, height, pixels);
    } else {
        std::vector<Color> pixels(count);
        glReadPixels(left, bottom, width, height, GL_RGBA, GL_FLOAT, pixels.data());
        into.SetPixels(left - x, bottom - y, width, height, pixels);
    }
}

}   // namespace engine
