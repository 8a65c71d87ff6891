/*
 * Holds the device and the logger that are reached through HtEngine, and makes console versions
 * when one is asked for and none is registered. The console device hands out fonts, pictures and
 * objects that print their arguments instead of drawing. Their output and the log messages are put
 * together by HtFormatTexts. The registered pointers are shared state without a lock, hence the
 * main thread rule.
 */
#include "richtext/html/ht_engine.h"

#include "engine/text/utf16.h"

#include <charconv>
#include <cstdio>
#include <map>

namespace richtext {

namespace {

template <class... A>
void WriteConsole(std::string_view format, const A&... arguments)
{
    std::puts(HtFormat(format, arguments...).c_str());
}

std::string_view TextOf(const HtmlLink* link)
{
    return link ? link->linkText : std::string_view();
}

// An any can't be printed without knowing its type, so the name of the type stands for the value.
std::string_view TextOf(const std::any& userData)
{
    return userData.has_value() ? userData.type().name() : "";
}

class ConsoleLogger final : public HtLogger
{
    void Log(HtLogLevel level, const std::string& message) override
    {
        // The mask keeps the index within the four names, whatever number was cast to a level.
        constexpr const char* names[] = {"Debug", "Info", "Warning", "Error"};
        WriteConsole("{0} : {1}", names[static_cast<int>(level) & 3], message);
    }
};

class GenericFont final : public HtFont
{
public:
    using HtFont::HtFont;
    int LineSpacing() override { return Size; }
    int WhiteSize() override { return Size / 2; }
    // Counts UTF-16 units, not characters, at half the size rounded down: five units at size 16
    // are 40 x 16, at size 15 they are 35 x 15.
    HtSize Measure(std::u16string_view text) override { return {Saturate(std::ssize(text) * (Size / 2)), Size}; }
    void Draw(const HtText& text, const std::any& userData) override
    {
        constexpr const char* effects[] = {"None", "Shadow", "Outline"};
        WriteConsole("DrawText: {0} {1} {2} {3} {4} {5} {6} {7} {8} {9} {10}",
                     text.span && text.span->Id() ? *text.span->Id() : "", text.id, text.rect, text.color,
                     engine::ToUtf8(text.text), text.isEffect, effects[static_cast<int>(text.effect.Effect)],
                     text.effect.EffectColor, text.effect.EffectAmount, TextOf(text.link), TextOf(userData));
    }
};

class GenericImage final : public HtImage
{
public:
    explicit GenericImage(std::string_view src) : m_src(src) {}
    int Width() override { return 32; }
    int Height() override { return 32; }
    void Draw(std::string_view id, const HtRect& rect, HtColor color, HtmlLink* link, const std::any& userData) override
    {
        WriteConsole("DrawImage {0} {1} {2} {3} {4} {5}", m_src, id, rect, color, TextOf(link), TextOf(userData));
    }

private:
    std::string m_src;
};

class GenericGameObject final : public HtGameObject
{
    void Draw(std::string_view id, const HtRect& rect, const std::any& userData) override
    {
        WriteConsole("DrawGameObject {0} {1} {2}", id, rect, TextOf(userData));
    }
};

class GenericDevice final : public HtDevice
{
    HtFontRef LoadFont(const HtFontStyle& style) override
    {
        // The map's empty entry is filled on first use, so equal styles give the same font object,
        // as LoadFont promises.
        HtFontRef& font = m_fonts[style];
        if (!font)
            font = std::make_shared<GenericFont>(style);
        return font;
    }
    std::shared_ptr<HtImage> LoadImageEx(std::string_view src, int, bool, int, int) override
    {
        return std::make_shared<GenericImage>(src);
    }
    std::shared_ptr<HtGameObject> MakeGameObject(std::string_view, bool, std::string_view, std::string_view) override
    {
        return std::make_shared<GenericGameObject>();
    }
    void FillRect(const HtRect& rect, HtColor color, const std::any& userData) override
    {
        WriteConsole("FillRect {0} {1} {2}", rect, color, TextOf(userData));
    }
    void OnRelease() override { WriteConsole("OnRelease"); }

    std::map<HtFontStyle, HtFontRef> m_fonts;
};

/// Never destroyed: a device holds assets, and pools log.
template <class T>
std::shared_ptr<T>& Registered()
{
    static auto& registered = *new std::shared_ptr<T>;
    return registered;
}

}   // namespace

// Goes through the format once, so braces inside an inserted text are left alone. With two texts,
// "{1}" gives the second; "{2}", "{}" and "{x" are copied as they stand, because `index` keeps the
// value texts.size() or reaches beyond the last text.
std::string HtFormatTexts(std::string_view format, std::span<const std::string> texts)
{
    std::string result;
    const char* const end = format.data() + format.size();
    for (const char* at = format.data(); at < end; ++at) {
        std::size_t index = texts.size();
        const char* close = *at == '{' ? std::from_chars(at + 1, end, index).ptr : end;
        if (close < end && *close == '}' && index < texts.size()) {
            result += texts[index];
            at = close;
        } else {
            result += *at;
        }
    }
    return result;
}

HtDevice& HtEngine::Device()
{
    if (!Registered<HtDevice>())
        Registered<HtDevice>() = std::make_shared<GenericDevice>();
    return *Registered<HtDevice>();
}

void HtEngine::RegisterDevice(std::shared_ptr<HtDevice> device)
{
    // A default device that nobody has asked for isn't made just to be released.
    if (Registered<HtDevice>())
        Registered<HtDevice>()->OnRelease();
    // The old device is still the registered one while its OnRelease runs. Fonts and pictures it
    // gave out live on with whoever holds them.
    Registered<HtDevice>() = std::move(device);
}

HtLogger& HtEngine::Logger()
{
    if (!Registered<HtLogger>())
        Registered<HtLogger>() = std::make_shared<ConsoleLogger>();
    return *Registered<HtLogger>();
}

void HtEngine::RegisterLogger(std::shared_ptr<HtLogger> logger)
{
    Registered<HtLogger>() = std::move(logger);
}

}   // namespace richtext
