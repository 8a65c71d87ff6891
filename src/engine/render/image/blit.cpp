/*
 * Draws a texture over a target through a material's pass, and clears or copies targets directly.
 * Blit binds the destination, picks a program or falls back to the plain copy, sets the surface
 * state and draws one square. The copies of ImageTarget go through glBlitFramebuffer instead and
 * use no shader. Binding also marks a target as written.
 */
#include "engine/render/image/blit.h"

#include "engine/core/frame.h"
#include "engine/render/shaders/program.h"

namespace engine {

namespace {

Material& CopyMaterial()
{
    static auto& material = *new AssetRef<Material>(Make<Material>(Shader::Find("Hidden/Copy")));
    return *material;
}

/// The square from 0 to 1, with the number of each corner in z: clockwise from the upper left.
void DrawBlitQuad()
{
    static GLuint vertexArray = 0;
    if (vertexArray == 0) {
        // Three floats a corner, x, y and number, in the order of a triangle strip: lower left 3,
        // upper left 0, lower right 2, upper right 1.
        static constexpr float corners[] = {0, 0, 3, 0, 1, 0, 1, 0, 2, 1, 1, 1};
        GLuint buffer = 0;
        glGenVertexArrays(1, &vertexArray);
        glGenBuffers(1, &buffer);
        Graphics::BindVertexArray(vertexArray);
        glBindBuffer(GL_ARRAY_BUFFER, buffer);
        glBufferData(GL_ARRAY_BUFFER, sizeof(corners), corners, GL_STATIC_DRAW);
        // Both attributes start at the same floats, as x and y from 0 to 1 serve as the uv too.
        for (auto [location, size] : {std::pair{0u, 3}, {3u, 2}}) {   // position and uv
            glEnableVertexAttribArray(location);
            glVertexAttribPointer(location, size, GL_FLOAT, GL_FALSE, 3 * sizeof(float), nullptr);
        }
    }
    Graphics::BindVertexArray(vertexArray);

    // Shaders of meshes find their way to the corners, too.
    for (GLuint row = 0; row < 3; ++row)
        glVertexAttrib4f(8 + row, row == 0, row == 1, row == 2, 0);
    ViewBlock view;
    // Maps the square onto the whole target; the depth range leaves room for the corner numbers up
    // to 3 in z.
    view.viewProjection = Matrix::Orthographic(0, 1, 0, 1, -10, 10);
    view.time = {Time::Now(), Time::Delta(), 0, 0};
    Program::SetView(view);
    glDrawArrays(GL_TRIANGLE_STRIP, 0, 4);
}

Program* BlitProgram(Material* material, int pass)
{
    Shader* shader = material ? material->GetShader() : nullptr;
    if (!shader)
        return nullptr;
    if (pass < 0 || pass >= shader->PassCount()) {
        Graphics::Report("shader " + shader->Name() + " has " + std::to_string(shader->PassCount()) +
                         " passes, none of number " + std::to_string(pass));
    }
    return Program::Of(*shader, *material, false, pass);
}

Rect AreaOfTexture(const Texture& texture)
{
    return {0, 0, static_cast<float>(texture.Width()), static_cast<float>(texture.Height())};
}

}   // namespace

ImageTarget::ImageTarget(RenderTexture& texture) : m_area(AreaOfTexture(texture)), m_texture(&texture)
{
    // Must come before the framebuffer is asked for, so that one is set here and not in the
    // initializer list.
    Graphics::Start();
    m_framebuffer = texture.Framebuffer();
}

ImageTarget::ImageTarget(RenderTexture& color, RenderTexture& depth)
    : m_framebuffer(color.FramebufferWith(depth)), m_area(AreaOfTexture(color)), m_texture(&color)
{}

void ImageTarget::Bind() const
{
    Graphics::SetTarget(m_framebuffer, m_area);
    // Noted even if nothing is drawn afterwards, as when Blit finds no program.
    m_isWritten = true;
}

void ImageTarget::Clear(bool depth, const std::optional<Color>& color) const
{
    Bind();
    Graphics::SetSurface({});   // depth is only cleared where it may be written
    if (color)
        glClearColor(color->r, color->g, color->b, color->a);
    glClear((depth ? GL_DEPTH_BUFFER_BIT : 0) | (color ? GL_COLOR_BUFFER_BIT : 0));
}

void ImageTarget::Forget(unsigned attachment) const
{
    // Invalidating acts on the bound framebuffer, so this one has to be bound first.
    Bind();
    glInvalidateFramebuffer(GL_FRAMEBUFFER, 1, &attachment);
}

void ImageTarget::CopyColor(const ImageTarget& from) const
{
    // Equal sizes are copied pixel by pixel; only a stretched picture is smoothed.
    if (from.m_framebuffer != m_framebuffer)
        Copy(from, GL_COLOR_BUFFER_BIT, from.Width() == Width() && from.Height() == Height() ? GL_NEAREST : GL_LINEAR);
}

void ImageTarget::CopyDepth(const ImageTarget& from) const
{
    // Cleared first, so that a refused copy leaves cleared depth and not that of an earlier
    // picture. Depth can only be copied with GL_NEAREST.
    Clear(true, std::nullopt);
    Copy(from, GL_DEPTH_BUFFER_BIT, GL_NEAREST);
    // Takes the error away, or a later check would find it and blame another call.
    glGetError();   // of formats that differ
}

void ImageTarget::Copy(const ImageTarget& from, unsigned what, unsigned filter) const
{
    Graphics::FinishClear(from.m_framebuffer);
    Bind();
    const auto fromX = static_cast<GLint>(from.m_area.x), fromY = static_cast<GLint>(from.m_area.y);
    const auto x = static_cast<GLint>(m_area.x), y = static_cast<GLint>(m_area.y);
    glBindFramebuffer(GL_READ_FRAMEBUFFER, from.m_framebuffer);
    glBlitFramebuffer(fromX, fromY, fromX + from.Width(), fromY + from.Height(), x, y, x + Width(), y + Height(), what,
                      filter);
    // Reading goes back to this target, so it no longer depends on the source.
    glBindFramebuffer(GL_READ_FRAMEBUFFER, m_framebuffer);
}

void Blit(Texture& source, const ImageTarget& destination, Material* material, int pass)
{
    static const ShaderName mainTexture = "_MainTex", texelSize = "_MainTex_TexelSize", alphaOnly = "_AlphaOnly";
    const bool isIntoItself = destination.m_texture == &source;
    destination.Bind();
    Program* program = BlitProgram(material, pass);
    // Material and pass are replaced along with the program, because the code below reads both.
    // Into itself there is nothing to copy, so the blit ends instead.
    if (!program && !isIntoItself)
        program = BlitProgram(material = &CopyMaterial(), pass = 0);
    if (!program)
        return;

    const Rect size = AreaOfTexture(source);
    // For 256 by 128 pixels: 1/256, 1/128, 256, 128.
    material->SetVector(texelSize, {1 / size.width, 1 / size.height, size.width, size.height});
    SurfaceState surface = program->Use(*material);
    // After Use, so that the source wins over the material's own texture. A texture that is being
    // drawn into must not be sampled, hence the condition.
    if (!isIntoItself)
        program->ReplaceTexture(mainTexture, source);
    surface.cull = Cull::Nothing;
    surface.depthTest = surface.depthWrite = false;
    Graphics::SetSurface(surface);

    const ShaderSource& shader = material->GetShader()->Source();
    const bool keepsColor = shader.passes[static_cast<std::size_t>(pass)].Has(alphaOnly);
    // The old colour may go only if every pixel is replaced: the target is a whole texture, and
    // the pass neither masks colour, discards nor blends.
    if (destination.m_texture && !keepsColor && !shader.discards && !surface.Blends())
        destination.Forget(GL_COLOR_ATTACHMENT0);
    if (keepsColor)
        glColorMask(GL_FALSE, GL_FALSE, GL_FALSE, GL_TRUE);
    DrawBlitQuad();
    // The mask is state of the context and would otherwise hold for later draws and clears.
    if (keepsColor)
        glColorMask(GL_TRUE, GL_TRUE, GL_TRUE, GL_TRUE);
}

}   // namespace engine
