/*
 * Keeps the pixels in memory and sends the graphics side just the band of rows from m_firstChanged
 * up to, but without, m_endChanged. EditRows widens the band, Upload sends it and empties it.
 */
#include "engine/render/textures/alpha_texture.h"

#include "engine/render/output/graphics.h"

#include <algorithm>

namespace engine {

// The whole square counts as changed at first, so the first upload also defines the rows nobody
// wrote.
AlphaTexture::AlphaTexture(int side) : m_pixels(static_cast<std::size_t>(side * side)), m_endChanged(side)
{
    m_width = m_height = side;
    wrap = TextureWrap::Clamp;
}

std::uint8_t* AlphaTexture::EditRows(int y, int count)
{
    m_firstChanged = std::min(m_firstChanged, y);
    m_endChanged = std::max(m_endChanged, y + count);
    return m_pixels.data() + y * m_width;
}

void AlphaTexture::Upload()
{
    if (m_firstChanged >= m_endChanged)
        return;
    if (m_name == 0) {
        glGenTextures(1, &m_name);
        Graphics::EditTexture(m_name);
        // This storage is of fixed size; later uploads replace rows inside it.
        glTexStorage2D(GL_TEXTURE_2D, 1, GL_R8, m_width, m_height);
        static constexpr GLint whiteOfAlpha[] = {GL_ONE, GL_ONE, GL_ONE, GL_RED};
        for (GLenum i = 0; i < 4; ++i)
            glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_SWIZZLE_R + i, whiteOfAlpha[i]);
    }
    Graphics::EditTexture(m_name);
    glTexSubImage2D(GL_TEXTURE_2D, 0, 0, m_firstChanged, m_width, m_endChanged - m_firstChanged, GL_RED,
                    GL_UNSIGNED_BYTE, m_pixels.data() + m_firstChanged * m_width);
    // An empty band that the next edit replaces: 3 rows from 10 on make it 10 to 13.
    m_firstChanged = m_height;
    m_endChanged = 0;
}

}   // namespace engine
