#pragma once

#include "richtext/html/ht_types.h"

#include <any>

// What the HTML engine measures and draws with. `userData` is whatever was given to HtCompiler::Draw; an empty id is
// none.
namespace richtext {

/// One "a" tag.
struct HtmlLink
{
    std::string linkText;      // its "href"
    std::int64_t linkID = 0;   // from 0 in each compile
    std::any labelList;        // for the device: what it has drawn for this link
};

/// The six things that tell one font from another.
struct HtFontStyle
{
    std::string Face;
    int Size = 0;
    bool Bold = false;
    bool Italic = false;
    int SpacingX = 0;   // pixels between characters
    int SpacingY = 0;   // and between lines
    auto operator<=>(const HtFontStyle&) const = default;
};

/// A text to draw.
struct HtText
{
    std::shared_ptr<const HtSpan> span = {};
    std::string_view id;
    HtRect rect;
    HtColor color;
    std::u16string_view text;   // underlined: in "[u]" and "[/u]"
    bool isEffect = false;      // one of the copies behind a text, for devices that can't draw its effect themselves
    HtEffect effect = {};
    HtmlLink* link = nullptr;
};

class HtFont : public HtFontStyle
{
public:
    explicit HtFont(HtFontStyle style) : HtFontStyle(std::move(style)) {}
    virtual ~HtFont() = default;

    virtual int LineSpacing() = 0;
    /// The gap between two words.
    virtual int WhiteSize() = 0;
    virtual HtSize Measure(std::u16string_view text) = 0;
    virtual void Draw(const HtText& text, const std::any& userData) = 0;

    /// "default16bi"
    std::string ToString() const { return Face + std::to_string(Size) + (Bold ? "b" : "") + (Italic ? "i" : ""); }
};
using HtFontRef = std::shared_ptr<HtFont>;

class HtImage
{
public:
    virtual ~HtImage() = default;
    virtual int Width() = 0;
    virtual int Height() = 0;
    virtual void Draw(std::string_view id, const HtRect& rect, HtColor color, HtmlLink* link,
                      const std::any& userData) = 0;
};

/// A place in the text that somebody else fills.
class HtGameObject
{
public:
    virtual ~HtGameObject() = default;
    virtual void Draw(std::string_view id, const HtRect& rect, const std::any& userData) = 0;
};

class HtDevice
{
public:
    virtual ~HtDevice() = default;

    /// The same object for the same style: fonts are compared by identity.
    virtual HtFontRef LoadFont(const HtFontStyle& style) = 0;
    /// Below 0, `fps` means a still picture, and a size that none was given.
    virtual std::shared_ptr<HtImage> LoadImageEx(std::string_view src, int fps, bool snap, int width, int height) = 0;
    std::shared_ptr<HtImage> LoadImage(std::string_view src, int fps) { return LoadImageEx(src, fps, true, -1, -1); }
    virtual std::shared_ptr<HtGameObject> MakeGameObject(std::string_view command, bool hasBoxCollider,
                                                         std::string_view componentName, std::string_view param) = 0;
    virtual void FillRect(const HtRect& rect, HtColor color, const std::any& userData) = 0;
    /// Another device takes its place.
    virtual void OnRelease() = 0;
};

}   // namespace richtext
