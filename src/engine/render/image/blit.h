#pragma once

#include "engine/maths/geometry.h"
#include "engine/render/shaders/material.h"
#include "engine/render/textures/borrowed_texture.h"

namespace engine {

/// Where a blit draws: a whole render texture, or a camera's part of the screen or of its target. Lasts no longer than
/// the function that got it.
class ImageTarget
{
public:
    ImageTarget(RenderTexture& texture);
    ImageTarget(const BorrowedTexture& texture) : ImageTarget(*texture) {}

    int Width() const { return static_cast<int>(m_area.width); }
    int Height() const { return static_cast<int>(m_area.height); }

private:
    friend class CameraPass;
    friend class CommandBuffer;
    friend class ImageChain;
    friend void Blit(Texture&, const ImageTarget&, Material*, int);

    ImageTarget(unsigned framebuffer, const Rect& area) : m_framebuffer(framebuffer), m_area(area) {}
    /// `depth` is a texture of the format Depth.
    ImageTarget(RenderTexture& color, RenderTexture& depth);

    /// Drawing goes here from now on.
    void Bind() const;
    void Clear(bool depth, const std::optional<Color>& color) const;
    /// What this attachment of a texture's framebuffer holds isn't needed any more: a phone's GPU neither loads nor
    /// stores it then.
    void Forget(unsigned attachment) const;
    /// Stretches the other's colour over this one.
    void CopyColor(const ImageTarget& from) const;
    /// Of one of the same size. Where the device can't convert between the two, the depth is cleared.
    void CopyDepth(const ImageTarget& from) const;
    void Copy(const ImageTarget& from, unsigned what, unsigned filter) const;

    unsigned m_framebuffer;
    Rect m_area;
    const Texture* m_texture = nullptr;
    mutable bool m_isWritten = false;
};

/// Draws `source` over all of `destination`, through one pass of the material; without a material as a copy. The shader
/// gets the source as "_MainTex", whatever the material holds there; blit.glsl tells the rest. A pass that the shader
/// lacks logs an error and copies.
///
/// The destination may be the source itself, for a pass that doesn't sample it.
void Blit(Texture& source, const ImageTarget& destination, Material* material = nullptr, int pass = 0);

}   // namespace engine
