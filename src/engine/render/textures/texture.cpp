/*
 * Keeps pictures in memory as raw bytes of some pixel format and brings them to the graphics side
 * when they are needed. Prepare is the way there: it runs Upload, then sets filter and wrap if
 * they differ from the last ones. In Texture2D, writing methods change m_pixels or m_smallerLevels
 * and set m_changed, which the next Upload looks at and clears. ReadPixel and WritePixel translate
 * between the formats and colors, and Offset finds the bytes of a pixel. After the upload of a
 * texture that isn't readable the bytes are gone, and CheckReadable throws for later access.
 */
#include "engine/render/textures/texture.h"

#include "engine/render/output/graphics.h"

#include <algorithm>
#include <bit>
#include <cstring>
#include <stdexcept>

namespace engine {

namespace {

/// The bits of red, green, blue and alpha in a pixel of 16.
constexpr std::array<int, 4> ChannelBits(TextureFormat format)
{
    // Whatever isn't RGB565 counts as RGBA4444, so callers pass just these two.
    return format == TextureFormat::RGB565 ? std::array{5, 6, 5, 0} : std::array{4, 4, 4, 4};
}

// Takes the channels from the highest bits down: for 0xF800 in RGB565 red is 31 / 31 = 1, green
// and blue are 0. A channel without bits, the alpha of RGB565, reads as 1.
Color ReadPacked(TextureFormat format, const std::byte* from)
{
    std::uint16_t pixel;
    std::memcpy(&pixel, from, sizeof(pixel));
    int shift = 16;
    auto next = [&](int bits) {
        const int most = (1 << bits) - 1;
        shift -= bits;
        return bits == 0 ? 1.0f : static_cast<float>(pixel >> shift & most) / static_cast<float>(most);
    };
    const std::array<int, 4> bits = ChannelBits(format);
    // The lambda moves `shift` along, so the calls have to run in this order; braces guarantee
    // left to right, the arguments of a plain function call would not.
    return {next(bits[0]), next(bits[1]), next(bits[2]), next(bits[3])};
}

void WritePacked(TextureFormat format, std::byte* to, Color32 from)
{
    const std::array<int, 4> bits = ChannelBits(format);
    const std::array<int, 4> channels{from.r, from.g, from.b, from.a};
    std::uint16_t pixel = 0;
    // Adding 127 rounds to the nearest step: 128 in 5 bits is (128 * 31 + 127) / 255 = 16. A
    // channel of 0 bits shifts by nothing and adds 0.
    for (std::size_t i = 0; i < 4; ++i)
        pixel = static_cast<std::uint16_t>(pixel << bits[i] | (channels[i] * ((1 << bits[i]) - 1) + 127) / 255);
    std::memcpy(to, &pixel, sizeof(pixel));
}

void ReadPixel(TextureFormat format, const std::byte* from, Color& to)
{
    auto channel = [from](int i) { return std::to_integer<std::uint8_t>(from[i]); };
    switch (format) {
    case TextureFormat::Alpha8:
        // White of that alpha, the same as shaders get through the swizzle set in Upload.
        to = {1, 1, 1, channel(0) / 255.0f};
        break;
    case TextureFormat::RGB24:
        to = ToColor(Color32{channel(0), channel(1), channel(2), 255});
        break;
    case TextureFormat::RGBA32:
        to = ToColor(Color32{channel(0), channel(1), channel(2), channel(3)});
        break;
    case TextureFormat::RGB565:
    case TextureFormat::RGBA4444:
        to = ReadPacked(format, from);
        break;
    case TextureFormat::RGBAFloat:
        std::memcpy(&to, from, sizeof(to));
        break;
    }
}

void WritePixel(TextureFormat format, std::byte* to, Color32 from)
{
    if (format == TextureFormat::RGBAFloat) {
        Color color = ToColor(from);
        std::memcpy(to, &color, sizeof(color));
    } else if (format == TextureFormat::Alpha8) {
        to[0] = std::byte(from.a);
    } else if (format == TextureFormat::RGB565 || format == TextureFormat::RGBA4444) {
        WritePacked(format, to, from);
    } else {
        // Left are RGB24 and RGBA32, whose bytes lie as in Color32; copying 3 of them drops the
        // alpha.
        std::memcpy(to, &from, static_cast<std::size_t>(BytesPerPixel(format)));
    }
}

// RGBAFloat keeps the full precision and values beyond 0..1 here. Any other format goes through 8
// bits a channel first.
void WritePixel(TextureFormat format, std::byte* to, const Color& from)
{
    if (format == TextureFormat::RGBAFloat)
        std::memcpy(to, &from, sizeof(from));
    else
        WritePixel(format, to, ToColor32(from));
}

}   // namespace

int BytesPerPixel(TextureFormat format)
{
    switch (format) {
    case TextureFormat::Alpha8:
        return 1;
    case TextureFormat::RGB565:
    case TextureFormat::RGBA4444:
        return 2;
    case TextureFormat::RGB24:
        return 3;
    case TextureFormat::RGBA32:
        return 4;
    case TextureFormat::RGBAFloat:
        return 16;
    }
    // Reached for a number outside the enum. Resize relies on this throw coming before it changes
    // a member.
    throw std::invalid_argument("there's no texture format " + std::to_string(static_cast<int>(format)));
}

void Texture::Describe(ClassRecord<Texture>& c)
{
    // Counts 4 bytes a pixel whatever the format is. Multiplying as double keeps large sides from
    // overflowing int.
    c.Weight([](const Texture& t) { return std::size_t{4} * Narrow<unsigned>(1.0 * t.m_width * t.m_height); });
    c.Field("filter", &Texture::filter).Field("wrap", &Texture::wrap);
}

// Upload has to come first: it makes the name that the parameters are set on. They belong to the
// texture, so they are set again only when filter or wrap has changed.
unsigned Texture::Prepare()
{
    Upload();
    if (filter != m_preparedFilter || wrap != m_preparedWrap) {
        m_preparedFilter = filter;
        m_preparedWrap = wrap;
        bool blends = filter != TextureFilter::Point && CanBlend();
        GLint smaller = blends ? GL_LINEAR : GL_NEAREST;
        // Bilinear takes the nearest mip level, Trilinear blends two of them. Without mipmaps both
        // are plain linear filtering, as a filter that asks for missing levels would make the
        // texture incomplete.
        if (m_mipmaps && blends)
            smaller = filter == TextureFilter::Trilinear ? GL_LINEAR_MIPMAP_LINEAR : GL_LINEAR_MIPMAP_NEAREST;
        GLint edge = wrap == TextureWrap::Repeat ? GL_REPEAT : GL_CLAMP_TO_EDGE;
        const GLenum target = IsCube() ? GL_TEXTURE_CUBE_MAP : GL_TEXTURE_2D;
        Graphics::EditTexture(m_name, target);
        glTexParameteri(target, GL_TEXTURE_MIN_FILTER, smaller);
        glTexParameteri(target, GL_TEXTURE_MAG_FILTER, blends ? GL_LINEAR : GL_NEAREST);
        glTexParameteri(target, GL_TEXTURE_WRAP_S, edge);
        glTexParameteri(target, GL_TEXTURE_WRAP_T, edge);
    }
    return m_name;
}

void Texture::Release()
{
    Graphics::DeleteTexture(m_name);
    m_name = 0;
}

void Texture2D::Describe(ClassRecord<Texture2D>& c)
{
    c.Parent<Texture>();
    // Pixels of another form don't fit any more.
    c.Property("width", &Texture2D::Width, [](Texture2D& t, int width) {
        // This and the next two setters drop the bytes without making new ones, so the pixels have
        // to be set after width, height and format. Until then CheckReadable throws for a texture
        // with a size.
        t.m_width = width;
        t.m_pixels = {};
        t.m_smallerLevels = {};
    });
    c.Property("height", &Texture2D::Height, [](Texture2D& t, int height) {
        t.m_height = height;
        t.m_pixels = {};
        t.m_smallerLevels = {};
    });
    c.Property("format", &Texture2D::Format, [](Texture2D& t, TextureFormat format) {
        t.m_format = format;
        t.m_pixels = {};
        t.m_smallerLevels = {};
    });
    c.Field("mipmaps", &Texture2D::m_mipmaps).Field("linear", &Texture2D::m_linear);
    c.Field("readable", &Texture2D::m_readable);
    c.Property(
        "pixels",
        [](Texture2D& t) {
            // A view of the texture's own bytes, not a copy: it ends with the next change of their
            // storage.
            return std::string_view(reinterpret_cast<const char*>(t.Bytes().data()), t.Bytes().size());
        },
        [](Texture2D& t, std::string_view bytes) {
            const auto* first = reinterpret_cast<const std::byte*>(bytes.data());
            t.SetBytes({first, first + bytes.size()});
        });
    c.AfterLoad([](Texture2D& texture) { texture.SetBytes(std::move(texture.m_pixels)); });
}

Texture2D::Texture2D(int width, int height, TextureFormat format, bool mipmaps, bool linear) : m_linear(linear)
{
    Resize(width, height, format, mipmaps);
}

// Both checks, of the sides and of the format, throw before a member has changed. Afterwards all
// bytes are 0 and the texture is readable again, even if its bytes had been dropped after an
// upload.
void Texture2D::Resize(int width, int height, TextureFormat format, bool mipmaps)
{
    if (std::min(width, height) <= 0 || std::max(width, height) > LargestSide) {
        throw std::invalid_argument("a texture needs a width and a height of 1 to " + std::to_string(LargestSide) +
                                    ", it was given " + std::to_string(width) + " x " + std::to_string(height));
    }
    // Computed in size_t: 256 x 128 pixels of RGB565 are 65536 bytes.
    std::size_t size = static_cast<std::size_t>(width) * static_cast<std::size_t>(height) *
                       static_cast<std::size_t>(BytesPerPixel(format));
    m_width = width;
    m_height = height;
    m_format = format;
    m_mipmaps = mipmaps;
    m_pixels.assign(size, {});
    m_smallerLevels = {};
    m_readable = m_changed = true;
}

int Texture2D::LevelCount() const
{
    // Halving the longer side down to 1: for 256 x 64 the bit width of 256 is 9, so levels 0 to 8.
    // At least 1 even for an empty texture.
    return m_mipmaps ? std::bit_width(static_cast<unsigned>(std::max({m_width, m_height, 1}))) : 1;
}

void Texture2D::UpdateMipmaps()
{
    // Dropping the stored levels makes Upload generate them from the picture. If there were none
    // it does that anyway, so nothing needs to be sent again for this.
    m_changed |= !m_smallerLevels.empty();
    m_smallerLevels = {};
}

// Makes levels 1 to `last`, each from the one before, by averaging 2 x 2 pixels; `last` = 0 gives
// none. Offset limits the coordinates, so where a side is already 1 pixel long, that pixel is
// averaged with itself.
std::vector<std::vector<std::byte>> Texture2D::MakeSmallerLevels(int last) const
{
    std::vector<std::vector<std::byte>> levels;
    for (int level = 1; level <= last; ++level) {
        // Refers into `levels`, so it must not be used after the push_back below, which can move
        // the elements.
        const std::vector<std::byte>& larger = levels.empty() ? m_pixels : levels.back();
        const int width = LevelWidth(level), height = LevelHeight(level);
        // Offset limits width and height to the last pixel, so one pixel more is the whole size:
        // 60 + 4 = 64 bytes for 4 x 4 in RGBA32.
        std::vector<std::byte> smaller(Offset(width, height, level) +
                                       static_cast<std::size_t>(BytesPerPixel(m_format)));
        auto at = [&](int x, int y) {
            Color color;
            ReadPixel(m_format, &larger[Offset(x, y, level - 1)], color);
            return color;
        };
        auto pair = [&](int x, int y) { return Lerp(at(2 * x, y), at(2 * x + 1, y), 0.5f); };
        for (int y = 0; y < height; ++y) {
            for (int x = 0; x < width; ++x)
                WritePixel(m_format, &smaller[Offset(x, y, level)], Lerp(pair(x, 2 * y), pair(x, 2 * y + 1), 0.5f));
        }
        levels.push_back(std::move(smaller));
    }
    return levels;
}

// Packs 3 or 4 bytes a pixel into 2, in the stored smaller levels as well. Other formats stay as
// they are.
void Texture2D::Compress()
{
    CheckReadable();
    if (m_format != TextureFormat::RGB24 && m_format != TextureFormat::RGBA32)
        return;
    const TextureFormat packed = m_format == TextureFormat::RGB24 ? TextureFormat::RGB565 : TextureFormat::RGBA4444;
    const auto size = static_cast<std::size_t>(BytesPerPixel(m_format));
    auto compress = [&](std::vector<std::byte>& pixels) {
        std::vector<std::byte> result(pixels.size() / size * 2);
        for (std::size_t i = 0; i < pixels.size() / size; ++i) {
            Color color;
            ReadPixel(m_format, &pixels[i * size], color);
            WritePixel(packed, &result[i * 2], color);
        }
        pixels = std::move(result);
    };
    compress(m_pixels);
    std::ranges::for_each(m_smallerLevels, compress);
    // Only after the levels are converted, because `compress` still reads them in the old
    // m_format.
    m_format = packed;
    m_changed = true;
}

void Texture2D::CheckReadable() const
{
    // A texture with a size but without bytes, as after one of the setters in Describe. One of 0 x
    // 0 pixels has no bytes either and passes.
    bool isMissing = m_pixels.empty() && m_width > 0 && m_height > 0;
    if (!m_readable || isMissing)
        throw std::logic_error("texture " + Name() + " is not readable");
}

const std::vector<std::byte>& Texture2D::Bytes() const
{
    CheckReadable();
    return m_pixels;
}

// Swaps the whole picture and returns the old bytes. A wrong length throws and changes nothing;
// stored smaller levels are dropped because they belonged to the old picture.
std::vector<std::byte> Texture2D::ExchangeBytes(std::vector<std::byte> pixels)
{
    std::size_t expected = static_cast<std::size_t>(std::max(m_width, 0)) *
                           static_cast<std::size_t>(std::max(m_height, 0)) *
                           static_cast<std::size_t>(BytesPerPixel(m_format));
    if (pixels.size() != expected) {
        throw std::invalid_argument("texture " + Name() + ": " + std::to_string(m_width) + " x " +
                                    std::to_string(m_height) + " pixels are " + std::to_string(expected) + " bytes, " +
                                    std::to_string(pixels.size()) + " came");
    }
    m_smallerLevels = {};
    m_changed = true;
    return std::exchange(m_pixels, std::move(pixels));
}

// Coordinates outside are moved to the nearest edge pixel, so the result lies inside any level
// that has pixels. Pixel, Sample and MakeSmallerLevels rely on that.
std::size_t Texture2D::Offset(int x, int y, int level) const
{
    const int width = LevelWidth(level);
    int index = std::clamp(y, 0, LevelHeight(level) - 1) * width + std::clamp(x, 0, width - 1);
    return static_cast<std::size_t>(index) * static_cast<std::size_t>(BytesPerPixel(m_format));
}

Color Texture2D::Pixel(int x, int y) const
{
    CheckReadable();
    Color color;
    // Offset has nothing to point at in an empty texture, so the color stays as it was
    // constructed.
    if (!m_pixels.empty())
        ReadPixel(m_format, &m_pixels[Offset(x, y)], color);
    return color;
}

void Texture2D::SetPixel(int x, int y, const Color& color)
{
    CheckReadable();
    // Skipped here because Offset would move the position to the edge and overwrite a pixel there.
    if (x < 0 || y < 0 || x >= m_width || y >= m_height)
        return;
    WritePixel(m_format, &m_pixels[Offset(x, y)], color);
    m_changed = true;
}

void Texture2D::CheckBlock(int x, int y, int width, int height, int level) const
{
    CheckReadable();
    if (level < 0 || level >= LevelCount()) {
        throw std::out_of_range("texture " + Name() + " has " + std::to_string(LevelCount()) +
                                " mip levels, none of number " + std::to_string(level));
    }
    // The smaller of both keeps an empty texture at 0 pixels, whatever LevelWidth and LevelHeight
    // answer for it.
    const int wholeWidth = std::min(LevelWidth(level), m_width), wholeHeight = std::min(LevelHeight(level), m_height);
    // Subtracting x and y, known by then not to be negative, can't overflow as x + width could.
    if (x < 0 || y < 0 || width < 0 || height < 0 || width > wholeWidth - x || height > wholeHeight - y) {
        throw std::out_of_range("texture " + Name() + " has " + std::to_string(wholeWidth) + " x " +
                                std::to_string(wholeHeight) + " pixels, the block " + std::to_string(width) + " x " +
                                std::to_string(height) + " at " + std::to_string(x) + ", " + std::to_string(y) +
                                " isn't inside");
    }
}

std::vector<Color32> Texture2D::Pixels(int x, int y, int width, int height, int level) const
{
    CheckBlock(x, y, width, height, level);
    std::size_t length = static_cast<std::size_t>(width);
    std::vector<Color32> pixels(length * static_cast<std::size_t>(height));
    if (pixels.empty())
        return pixels;
    // Levels are computed here just when none are stored, and only as far as needed: asking for
    // level 2 makes 1 and 2 and reads index 1. They aren't kept, as this method is const. For
    // level 0 nothing is made.
    const auto made = MakeSmallerLevels(m_smallerLevels.empty() ? level : 0);
    const auto& levels = made.empty() ? m_smallerLevels : made;
    const std::vector<std::byte>& source = level == 0 ? m_pixels : levels[static_cast<std::size_t>(level - 1)];
    Color32* next = pixels.data();
    for (int row = y; row < y + height; ++row, next += length) {
        if (m_format == TextureFormat::RGBA32) {
            // RGBA32 has the layout of Color32, so a whole row is copied without converting.
            std::copy_n(reinterpret_cast<const Color32*>(&source[Offset(x, row, level)]), length, next);
            continue;
        }
        for (int column = 0; column < width; ++column) {
            Color color;
            ReadPixel(m_format, &source[Offset(x + column, row, level)], color);
            next[column] = ToColor32(color);
        }
    }
    return pixels;
}

// `sameFormat` is the format whose pixels lie in memory exactly as a C does. In that format rows
// are copied whole, in others pixel by pixel through WritePixel. Both checks come before the first
// write, so a refused block changes nothing.
template <class C>
void Texture2D::WriteBlock(int x, int y, int width, int height, std::span<const C> pixels, int level,
                           TextureFormat sameFormat)
{
    CheckBlock(x, y, width, height, level);
    if (pixels.size() != static_cast<std::size_t>(width) * static_cast<std::size_t>(height)) {
        throw std::invalid_argument("texture " + Name() + ": a block of " + std::to_string(width) + " x " +
                                    std::to_string(height) + " pixels was given " + std::to_string(pixels.size()));
    }
    if (pixels.empty())
        return;
    // The first write to a smaller level makes all of them, because Upload generates none once any
    // are stored. From then on they no longer follow changes of level 0 until UpdateMipmaps drops
    // them.
    if (level > 0 && m_smallerLevels.empty())
        m_smallerLevels = MakeSmallerLevels(LevelCount() - 1);
    std::vector<std::byte>& target = level == 0 ? m_pixels : m_smallerLevels[static_cast<std::size_t>(level - 1)];
    const C* next = pixels.data();
    for (int row = y; row < y + height; ++row, next += width) {
        if (m_format == sameFormat) {
            std::memcpy(&target[Offset(x, row, level)], next, static_cast<std::size_t>(width) * sizeof(C));
            continue;
        }
        for (int column = 0; column < width; ++column)
            WritePixel(m_format, &target[Offset(x + column, row, level)], next[column]);
    }
    m_changed = true;
}

void Texture2D::SetPixels(int x, int y, int width, int height, std::span<const Color32> pixels, int level)
{
    WriteBlock(x, y, width, height, pixels, level, TextureFormat::RGBA32);
}

void Texture2D::SetPixels(int x, int y, int width, int height, std::span<const Color> pixels, int level)
{
    WriteBlock(x, y, width, height, pixels, level, TextureFormat::RGBAFloat);
}

void Texture2D::Fill(const Color& color)
{
    CheckReadable();
    std::size_t size = static_cast<std::size_t>(BytesPerPixel(m_format));
    // Room for the largest format, RGBAFloat. The color is converted once and its bytes are
    // repeated.
    std::byte pixel[16];
    WritePixel(m_format, pixel, color);
    for (std::size_t at = 0; at < m_pixels.size(); at += size)
        std::memcpy(&m_pixels[at], pixel, size);
    m_changed = true;
}

// Blends the four nearest pixels, whatever `filter` says. With a width of 4, u = 0.5 gives x =
// 1.5: half of pixel 1 and half of pixel 2.
Color Texture2D::Sample(float u, float v) const
{
    // The middle of the first pixel is half a pixel inside.
    float x = u * static_cast<float>(m_width) - 0.5f, y = v * static_cast<float>(m_height) - 0.5f;
    auto index = [this](float position, int size) {
        int i = Narrow<int>(position);
        // The second remainder brings negative positions back inside: -1 of 4 becomes 3. With
        // Clamp the index may lie outside, and Pixel takes the edge.
        return wrap == TextureWrap::Repeat && size > 0 ? ((i % size) + size) % size : i;
    };
    int left = index(std::floor(x), m_width), right = index(std::floor(x) + 1, m_width);
    int below = index(std::floor(y), m_height), above = index(std::floor(y) + 1, m_height);
    float toRight = x - std::floor(x), up = y - std::floor(y);
    return Lerp(Lerp(Pixel(left, below), Pixel(right, below), toRight),
                Lerp(Pixel(left, above), Pixel(right, above), toRight), up);
}

void Texture2D::Upload()
{
    // Made even when there is nothing to send, because Prepare sets its parameters on this name.
    if (m_name == 0)
        glGenTextures(1, &m_name);
    if (!m_changed || m_pixels.empty())
        return;

    // The defaults are those of RGBA32; channels and type have to describe the bytes exactly as
    // m_pixels holds them.
    struct
    {
        GLint inside = GL_RGBA8;
        GLenum channels = GL_RGBA;
        GLenum type = GL_UNSIGNED_BYTE;
    } form;
    if (m_format == TextureFormat::Alpha8)
        form = {GL_R8, GL_RED, GL_UNSIGNED_BYTE};
    else if (m_format == TextureFormat::RGB24)
        form = {GL_RGB8, GL_RGB, GL_UNSIGNED_BYTE};
    else if (m_format == TextureFormat::RGB565)
        form = {GL_RGB565, GL_RGB, GL_UNSIGNED_SHORT_5_6_5};
    else if (m_format == TextureFormat::RGBA4444)
        form = {GL_RGBA4, GL_RGBA, GL_UNSIGNED_SHORT_4_4_4_4};
    else if (m_format == TextureFormat::RGBAFloat)
        form = {GL_RGBA32F, GL_RGBA, GL_FLOAT};
    Graphics::EditTexture(m_name);
    glTexImage2D(GL_TEXTURE_2D, 0, form.inside, m_width, m_height, 0, form.channels, form.type, m_pixels.data());

    static constexpr GLint asStored[] = {GL_RED, GL_GREEN, GL_BLUE, GL_ALPHA};
    static constexpr GLint whiteOfAlpha[] = {GL_ONE, GL_ONE, GL_ONE, GL_RED};
    // Set at every upload, since the same name may have held another format before. Alpha8 lies in
    // the red channel and is sampled as white with that alpha.
    for (GLenum i = 0; i < 4; ++i) {
        glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_SWIZZLE_R + i,
                        (m_format == TextureFormat::Alpha8 ? whiteOfAlpha : asStored)[i]);
    }
    // Either the graphics side generates the levels or the stored ones are sent below, never both.
    if (m_mipmaps && m_smallerLevels.empty())
        glGenerateMipmap(GL_TEXTURE_2D);
    for (int level = 1; const std::vector<std::byte>& pixels : m_smallerLevels) {
        glTexImage2D(GL_TEXTURE_2D, level, form.inside, LevelWidth(level), LevelHeight(level), 0, form.channels,
                     form.type, pixels.data());
        ++level;
    }
    m_changed = false;
    // The graphics side has its copy now. With m_changed false and no bytes left, later calls
    // return early and that copy stays.
    if (!m_readable) {
        m_pixels = std::vector<std::byte>();
        m_smallerLevels.clear();
    }
}

}   // namespace engine
