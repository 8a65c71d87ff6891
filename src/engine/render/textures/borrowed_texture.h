#pragma once

#include "engine/render/textures/render_texture.h"

namespace engine {

/// A texture out of the pool of RenderTexture::Borrow, which goes back there when this ends or is given another.
class BorrowedTexture
{
public:
    BorrowedTexture() = default;
    /// A side below 1 is 1.
    BorrowedTexture(int width, int height, int depthBits = 0, RenderFormat format = RenderFormat::Default)
        : m_texture(RenderTexture::Borrow(std::max(width, 1), std::max(height, 1), depthBits, format))
    {}
    /// Of another texture's size divided by `divisor`, rounded down.
    BorrowedTexture(const Texture& like, int divisor, RenderFormat format = RenderFormat::Default)
        : BorrowedTexture(like.Width() / divisor, like.Height() / divisor, 0, format)
    {}
    BorrowedTexture(BorrowedTexture&&) noexcept = default;
    BorrowedTexture& operator=(BorrowedTexture other) noexcept
    {
        std::swap(m_texture, other.m_texture);
        return *this;
    }
    ~BorrowedTexture() { GiveBack(); }

    void GiveBack() { RenderTexture::GiveBack(std::move(m_texture)); }

    RenderTexture* Get() const { return m_texture.Get(); }
    RenderTexture& operator*() const { return *m_texture; }
    RenderTexture* operator->() const { return &*m_texture; }
    explicit operator bool() const { return bool(m_texture); }

private:
    AssetRef<RenderTexture> m_texture;
};

}   // namespace engine
