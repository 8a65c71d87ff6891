#pragma once

#include "engine/toolkit/widgets/label_text.h"
#include "engine/toolkit/widgets/ui_font.h"
#include "engine/toolkit/widgets/ui_widget.h"

namespace engine {

enum class LabelOverflow
{
    ShrinkContent,   // wraps, and takes a smaller font until all fits
    ClampContent,    // wraps, and leaves out the lines that don't fit
    ResizeFreely,    // the widget takes the size of the text
    ResizeHeight     // wraps, and the widget takes the height of the text
};

enum class LabelCrispness
{
    Never,   // glyphs of the font size, scaled
    OnDesktop,
    Always   // both: glyphs of the size that the root's scale gives on the screen
};

enum class LabelEffect
{
    None,
    Shadow,
    Outline
};

enum class LabelAlignment
{
    Automatic,   // by the pivot, as the vertical one always is
    Left,
    Center,
    Right
};

/// Shows a text; label_text.h tells the markup. Its size is up to date whenever it is read.
class UILabel : public UIWidget
{
public:
    static void Describe(ClassRecord<UILabel>& c);

    /// The size in whole units that a label with this style lays the text out to, wrapped at `width`.
    static Vector2 Measure(std::string_view text, const LabelStyle& style, std::optional<float> width = {});
    /// What this label lays out with.
    LabelStyle GetStyle() const;

    const std::string& GetText() const { return m_text; }
    void SetText(std::string_view text) { Change(m_text, text); }

    /// A UIFont goes before a Font; with neither it takes the built-in one. Setting one drops the other.
    UIFont* BitmapFont() const { return m_bitmapFont.Get(); }
    void SetBitmapFont(UIFont* font);
    Font* TrueTypeFont() const { return m_font.Get(); }
    void SetTrueTypeFont(AssetRef<Font> font);

    /// Units; of a bitmap font, the height of a line.
    int FontSize() const { return m_fontSize; }
    void SetFontSize(int size) { Change(m_fontSize, size); }
    void SetFontStyle(FontStyle style) { Change(m_fontStyle, style); }
    /// Units between characters, and between lines.
    void SetSpacingX(int spacing) { Change(m_spacingX, spacing); }
    void SetSpacingY(int spacing) { Change(m_spacingY, spacing); }
    void SetAlignment(LabelAlignment alignment) { Change(m_alignment, alignment); }
    LabelOverflow Overflow() const { return m_overflow; }
    void SetOverflow(LabelOverflow overflow) { Change(m_overflow, overflow); }
    void SetCrispness(LabelCrispness crispness) { Change(m_crispness, crispness); }
    /// Whether markup is interpreted.
    void SetSupportEncoding(bool isOn) { Change(m_supportEncoding, isOn); }

    void SetEffectStyle(LabelEffect effect) { Change(m_effect, effect); }
    void SetEffectColor(const Color& color) { Change(m_effectColor, color); }
    /// Units; a shadow falls to the right and down.
    void SetEffectDistance(Vector2 distance) { Change(m_effectDistance, distance); }

    /// Of the text as it is shown: wrapped, shrunk or cut. Whole units.
    Vector2 PrintedSize();
    /// Grows until the text fits at its full size, too.
    void MakePixelPerfect() override;

private:
    template <auto Member>
    static void DescribeMember(ClassRecord<UILabel>& c, const char* name);

    void OnFitSize() override;
    QuadStyle OnFill(VertexList& list) override;
    std::uint64_t SourceStamp() override;
    float PixelDensity() const;
    LabelFrame GetFrame();
    void AddEffect(VertexList& list) const;

    std::string m_text;
    KeptComponent<UIFont> m_bitmapFont;
    AssetRef<Font> m_font;
    int m_fontSize = 16;
    FontStyle m_fontStyle = FontStyle::Normal;
    int m_spacingX = 0;
    int m_spacingY = 0;
    LabelAlignment m_alignment = LabelAlignment::Automatic;
    LabelOverflow m_overflow = LabelOverflow::ShrinkContent;
    LabelCrispness m_crispness = LabelCrispness::OnDesktop;
    bool m_supportEncoding = true;
    LabelEffect m_effect = LabelEffect::None;
    Color m_effectColor = Color::Black();
    Vector2 m_effectDistance{1, 1};
};

}   // namespace engine
