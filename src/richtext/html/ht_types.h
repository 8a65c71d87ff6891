#pragma once

#include <algorithm>
#include <cstdint>
#include <limits>
#include <memory>
#include <string>
#include <string_view>
#include <vector>

// The values of the HTML engine. Text that is shown is UTF-16; names and attribute values are UTF-8. Lengths are whole
// pixels, y downwards.
namespace richtext {

/// Sizes come out of the text: sums are made in 64 bits and then clamped.
constexpr int Saturate(std::int64_t value)
{
    return static_cast<int>(
        std::clamp<std::int64_t>(value, std::numeric_limits<int>::min(), std::numeric_limits<int>::max()));
}
template <class... T>
constexpr int SaturatedSum(T... terms)
{
    return Saturate((static_cast<std::int64_t>(terms) + ...));
}

struct HtPoint
{
    int X = 0;
    int Y = 0;
    std::string ToString() const;
};

struct HtSize
{
    int Width = 0;
    int Height = 0;
    std::string ToString() const;
};

struct HtRect
{
    int X = 0;
    int Y = 0;
    int Width = 0;
    int Height = 0;

    int Left() const { return X; }
    int Top() const { return Y; }
    int Right() const { return SaturatedSum(X, Width); }
    int Bottom() const { return SaturatedSum(Y, Height); }
    HtRect Offset(std::int64_t dx, std::int64_t dy) const
    {
        return {SaturatedSum(X, dx), SaturatedSum(Y, dy), Width, Height};
    }
    std::string ToString() const;
    bool operator==(const HtRect&) const = default;
};

struct HtColor
{
    std::uint8_t R = 0;
    std::uint8_t G = 0;
    std::uint8_t B = 0;
    std::uint8_t A = 0;

    static constexpr HtColor RGBA(std::uint8_t r, std::uint8_t g, std::uint8_t b, std::uint8_t a = 255)
    {
        return {r, g, b, a};
    }
    static const HtColor transparent, maroon, red, orange, yellow, olive, purple, fuchsia, silver, white, lime, green,
        navy, blue, aqua, teal, black, gray, _error;

    /// "#rgb", "#rrggbb", "#rrggbbaa", or one of the names above in lower case.
    static HtColor Parse(std::string_view text, HtColor onError = _error);
    /// One hexadecimal byte; white space around it is allowed.
    static bool TryParse(std::string_view text, std::uint8_t& part);

    bool IsTransparent() const { return A == 0; }
    /// "FF8000(FF)"
    std::string ToString() const;
    bool operator==(const HtColor&) const = default;
};

enum class TextAlign
{
    Left,
    Right,
    Center,
    Justify   // only lines that were closed by a picture, an object or a block that didn't fit
};

enum class VertAlign
{
    Top,
    Middle,
    Bottom
};

/// Flags.
struct DrawTextDeco
{
    static constexpr int None = 0;
    static constexpr int Underline = 1;
    static constexpr int Strike = 2;
};

enum class DrawTextEffect
{
    None,
    Shadow,
    Outline
};

/// A shadow or an outline with its settings.
struct HtEffect
{
    DrawTextEffect Effect = DrawTextEffect::None;
    HtColor EffectColor = HtColor::RGBA(255, 255, 255);
    int EffectAmount = 0;   // pixels
    bool operator==(const HtEffect&) const = default;
};

/// Without the control characters and blanks at its ends.
std::string_view Trimmed(std::string_view text);

/// A tag's attributes. Names are compared without regard to case; of a repeated one the last counts.
class HtAttributes
{
public:
    void Add(std::string name, std::string value) { m_entries.emplace_back(std::move(name), std::move(value)); }
    void Clear() { m_entries.clear(); }
    /// Null when it is missing.
    const std::string* Find(std::string_view name) const;

    // `otherwise` for what is missing, or not of that type.
    std::string_view Text(std::string_view name, std::string_view otherwise = {}) const;
    int Number(std::string_view name, int otherwise) const;
    bool Flag(std::string_view name, bool otherwise) const;
    bool IsNumber(std::string_view name) const { return Number(name, 0) == Number(name, 1); }

private:
    std::vector<std::pair<std::string, std::string>> m_entries;
};

/// One of the nested "span" tags around a text.
class HtSpan
{
public:
    HtSpan(std::shared_ptr<const HtSpan> parent, HtAttributes attributes)
        : m_parent(std::move(parent)), m_attributes(std::move(attributes))
    {}
    HtSpan(const HtSpan&) = delete;
    ~HtSpan();

    const std::shared_ptr<const HtSpan>& Parent() const { return m_parent; }
    // Null for what is missing.
    const std::string* Id() const { return m_attributes.Find("id"); }
    const std::string* operator[](std::string_view key) const { return m_attributes.Find(key); }
    /// This one or the nearest around it.
    const HtSpan* FindRecursivelyById(std::string_view id) const;

private:
    mutable std::shared_ptr<const HtSpan> m_parent;
    HtAttributes m_attributes;
};

}   // namespace richtext
