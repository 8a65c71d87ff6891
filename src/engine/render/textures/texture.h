#pragma once

#include "engine/core/classes/class_record.h"
#include "engine/core/classes/enumeration.h"
#include "engine/maths/color.h"

#include <algorithm>
#include <cstdint>
#include <span>
#include <vector>

namespace engine {

/// The numbers are stored in files.
enum class TextureFormat
{
    Alpha8 = 1,   // one byte a pixel; shaders see white of that alpha
    RGB24 = 3,
    RGBA32 = 4,
    RGB565 = 7,      // 16 bits a pixel, red in the highest
    RGBA4444 = 13,   // the same
    RGBAFloat = 20   // four 32-bit floats
};

template <>
inline constexpr int EnumLimit<TextureFormat> = 21;

int BytesPerPixel(TextureFormat format);

enum class TextureFilter
{
    Point = 0,
    Bilinear = 1,
    Trilinear = 2   // blends between mip levels too
};

enum class TextureWrap
{
    Repeat = 0,
    Clamp = 1
};

/// A picture that shaders sample: a Texture2D, a Cubemap, or a RenderTexture that cameras draw into.
class Texture : public Asset
{
public:
    static void Describe(ClassRecord<Texture>& c);

    static constexpr int LargestSide = 16384;

    int Width() const { return m_width; }
    int Height() const { return m_height; }

    TextureFilter filter = TextureFilter::Bilinear;
    TextureWrap wrap = TextureWrap::Repeat;

protected:
    friend class Program;

    /// Brings the graphics side up to date and answers its name there.
    unsigned Prepare();
    /// Makes `m_name` and fills it where needed.
    virtual void Upload() = 0;
    virtual bool CanBlend() const = 0;
    virtual bool IsCube() const { return false; }
    void Release() override;

    int m_width = 0;
    int m_height = 0;
    bool m_mipmaps = false;
    unsigned m_name = 0;

private:
    TextureFilter m_preparedFilter{-1};
    TextureWrap m_preparedWrap{-1};
};

/// A texture whose pixels come from a file or from code. Rows run from the bottom up. What is written is seen from the
/// next drawing on.
class Texture2D final : public Texture
{
public:
    static void Describe(ClassRecord<Texture2D>& c);

    Texture2D() = default;
    /// Black and transparent.
    Texture2D(int width, int height, TextureFormat format = TextureFormat::RGBA32, bool mipmaps = false,
              bool linear = false);

    TextureFormat Format() const { return m_format; }
    bool HasMipmaps() const { return m_mipmaps; }
    /// Level 0 is the picture; each further one has half the sides, rounded down, to 1 x 1.
    int LevelCount() const;
    int LevelWidth(int level) const { return std::max(m_width >> std::clamp(level, 0, 30), 1); }
    int LevelHeight(int level) const { return std::max(m_height >> std::clamp(level, 0, 30), 1); }
    /// The smaller levels follow level 0 until one of them is written. This makes them follow it again.
    void UpdateMipmaps();
    /// While it is, the pixels take memory here besides the one on the graphics side. Every access to those of an
    /// unreadable texture is an error; Resize makes it readable again.
    bool IsReadable() const { return m_readable; }
    void MakeUnreadable() { m_readable = false; }

    /// Drops the pixels.
    void Resize(int width, int height, TextureFormat format, bool mipmaps);

    /// Makes RGB24 into RGB565 and RGBA32 into RGBA4444, all levels; other formats stay.
    void Compress();

    /// The pixels as they are stored: row by row, without gaps.
    const std::vector<std::byte>& Bytes() const;
    void SetBytes(std::vector<std::byte> pixels) { ExchangeBytes(std::move(pixels)); }
    /// The same, and returns the former ones, whose memory may be used again.
    std::vector<std::byte> ExchangeBytes(std::vector<std::byte> pixels);

    /// One pixel; coordinates outside are moved to the edge.
    Color Pixel(int x, int y) const;
    void SetPixel(int x, int y, const Color& color);
    /// A block of a mip level, row by row. It must lie inside.
    std::vector<Color32> Pixels(int x, int y, int width, int height, int level = 0) const;
    std::vector<Color32> Pixels() const { return Pixels(0, 0, m_width, m_height); }
    void SetPixels(int x, int y, int width, int height, std::span<const Color32> pixels, int level = 0);
    void SetPixels(int x, int y, int width, int height, std::span<const Color> pixels, int level = 0);
    void SetPixels(std::span<const Color32> pixels) { SetPixels(0, 0, m_width, m_height, pixels); }
    void Fill(const Color& color);
    /// Between the four nearest pixels; 0..1 is the whole picture.
    Color Sample(float u, float v) const;

private:
    void Upload() override;
    bool CanBlend() const override { return m_format != TextureFormat::RGBAFloat; }
    /// Of a pixel's first byte; coordinates outside are moved to the edge.
    std::size_t Offset(int x, int y, int level = 0) const;
    void CheckReadable() const;
    void CheckBlock(int x, int y, int width, int height, int level) const;
    /// Levels 1 to `last`, each the means of the one before.
    std::vector<std::vector<std::byte>> MakeSmallerLevels(int last) const;
    template <class C>
    void WriteBlock(int x, int y, int width, int height, std::span<const C> pixels, int level,
                    TextureFormat sameFormat);

    TextureFormat m_format = TextureFormat::RGBA32;
    bool m_linear = false;   // holds plain numbers instead of colours; colours are drawn as they are stored
    std::vector<std::byte> m_pixels;
    std::vector<std::vector<std::byte>> m_smallerLevels;   // from level 1 on; none while they follow level 0
    bool m_readable = true;
    bool m_changed = true;
};

}   // namespace engine
