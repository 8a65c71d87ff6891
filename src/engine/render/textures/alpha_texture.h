#pragma once

#include "engine/render/textures/texture.h"

namespace engine {

/// A square of one byte a pixel that is filled bit by bit; only changed rows are uploaded. Shaders see white of that
/// alpha.
class AlphaTexture final : public Texture
{
public:
    static void Describe(ClassRecord<AlphaTexture>& c) { c.Parent<Texture>(); }

    explicit AlphaTexture(int side);

    /// The first pixel of row `y`, for writing that row and the `count` - 1 after it.
    std::uint8_t* EditRows(int y, int count);
    std::uint8_t Alpha(int x, int y) const { return m_pixels[static_cast<std::size_t>(y * m_width + x)]; }

private:
    void Upload() override;
    bool CanBlend() const override { return true; }

    std::vector<std::uint8_t> m_pixels;
    int m_firstChanged = 0;
    int m_endChanged = 0;
};

}   // namespace engine
