#pragma once

#include "engine/render/textures/texture.h"

namespace engine {

/// The numbers are stored in files.
enum class RenderFormat
{
    Default = 0,      // 8 bits a channel
    HighRange = 1,    // half floats
    SmallFloat = 2,   // 11, 11 and 10 bits of float, no alpha
    RGB565 = 3,
    Alpha8 = 4,
    Depth = 5,   // depth only, which shaders sample
    Float = 6,   // red only
    Float4 = 7,
    RGB24 = 8   // as the screen has it
};

/// A picture that cameras draw into and shaders sample.
class RenderTexture final : public Texture
{
public:
    static void Describe(ClassRecord<RenderTexture>& c);

    /// `depthBits`: 0 for no depth buffer, 16 or 24.
    RenderTexture(int width, int height, int depthBits = 24, RenderFormat format = RenderFormat::Default);

    /// One of a pool, for a short time; its content is anything. Give it back when it isn't needed any more.
    static AssetRef<RenderTexture> Borrow(int width, int height, int depthBits = 0,
                                          RenderFormat format = RenderFormat::Default);
    static void GiveBack(AssetRef<RenderTexture> texture);

    RenderFormat Format() const { return m_format; }

    /// Whether drawing goes into it right now. A material that samples it then gets white.
    bool IsDrawnInto() const;

    /// Fills the other texture with pixels of this one, from the one at x, y on. What lies past the edge is black.
    void Read(Texture2D& into, int x = 0, int y = 0);

private:
    friend class Drawing;
    friend class ImageTarget;

    void Upload() override;
    bool CanBlend() const override;
    void Release() override;
    unsigned Framebuffer();
    /// With a texture of the format Depth in place of its own depth buffer.
    unsigned FramebufferWith(RenderTexture& depth);

    RenderFormat m_format;
    int m_depthBits;
    unsigned m_framebuffer = 0;
    unsigned m_depthBuffer = 0;
    unsigned m_pairFramebuffer = 0;
    std::uint32_t m_pairedDepth = 0;   // the id of the texture that is attached there
};

}   // namespace engine
