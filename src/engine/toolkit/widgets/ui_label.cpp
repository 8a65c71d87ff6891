/*
 * Lays out a text in its font and fills the panel's vertex list with it. GetStyle and GetFrame
 * gather the settings, and measuring, fitting and filling all use the same style, so a label is
 * measured as it is drawn. SourceStamp sums up what can change outside the label: the bitmap font,
 * the glyph pages and the pixel density. When it differs, the vertices are out of date although no
 * setter was called.
 */
#include "engine/toolkit/widgets/ui_label.h"

#include "engine/toolkit/widgets/toolkit_update.h"
#include "engine/toolkit/widgets/ui_root.h"

#include <bit>

namespace engine {

// The member is a template argument, so neither lambda has to capture anything. Writing goes
// through Change, just as in the C++ setters.
template <auto Member>
void UILabel::DescribeMember(ClassRecord<UILabel>& c, const char* name)
{
    using T = std::remove_cvref_t<decltype(std::declval<UILabel>().*Member)>;
    c.Property(
        name, [](UILabel& label) { return label.*Member; },
        [](UILabel& label, T value) { label.Change(label.*Member, value); });
}

void UILabel::Describe(ClassRecord<UILabel>& c)
{
    c.Parent<UIWidget>();
    c.Property("text", &UILabel::GetText, &UILabel::SetText);
    c.Property("bitmapFont", &UILabel::BitmapFont,
               [](UILabel& label, KeptComponent<UIFont> font) { label.SetBitmapFont(font.Get()); });
    c.Property("trueTypeFont", &UILabel::TrueTypeFont, &UILabel::SetTrueTypeFont);
    DescribeMember<&UILabel::m_fontSize>(c, "fontSize");
    DescribeMember<&UILabel::m_fontStyle>(c, "fontStyle");
    DescribeMember<&UILabel::m_spacingX>(c, "spacingX");
    DescribeMember<&UILabel::m_spacingY>(c, "spacingY");
    DescribeMember<&UILabel::m_alignment>(c, "alignment");
    DescribeMember<&UILabel::m_overflow>(c, "overflowMethod");
    DescribeMember<&UILabel::m_crispness>(c, "crispness");
    DescribeMember<&UILabel::m_supportEncoding>(c, "supportEncoding");
    DescribeMember<&UILabel::m_effect>(c, "effectStyle");
    DescribeMember<&UILabel::m_effectColor>(c, "effectColor");
    DescribeMember<&UILabel::m_effectDistance>(c, "effectDistance");
    c.Property("printedSize", &UILabel::PrintedSize);
}

Vector2 UILabel::Measure(std::string_view text, const LabelStyle& style, std::optional<float> width)
{
    return MeasureLabelText(text, style, width);
}

LabelStyle UILabel::GetStyle() const
{
    return {m_font.Get(), m_bitmapFont.Get(), m_fontSize,        m_fontStyle,
            m_spacingX,   m_spacingY,         m_supportEncoding, PixelDensity()};
}

void UILabel::SetBitmapFont(UIFont* font)
{
    if (font == m_bitmapFont.Get())
        return;
    m_bitmapFont = font;
    // Set directly and not through SetTrueTypeFont, as the one MarkAsChanged below covers both
    // fields.
    if (font)
        m_font = nullptr;
    MarkAsChanged();
}

void UILabel::SetTrueTypeFont(AssetRef<Font> font)
{
    // Only a real font drops the bitmap font; setting null leaves that in use.
    if (font)
        SetBitmapFont(nullptr);
    Change(m_font, std::move(font));
}

float UILabel::PixelDensity() const
{
    const UIRoot* root = m_crispness == LabelCrispness::Never ? nullptr : UIRoot::Above(Object());
    // The adjustment is units per pixel, so 0.5 gives a density of 2: glyphs are made at twice the
    // font size. Without a root it is 1.
    return root ? 1 / root->PixelSizeAdjustment() : 1;
}

std::uint64_t UILabel::SourceStamp()
{
    const std::uint64_t glyphs = std::uint64_t(ToolkitUpdate::GlyphPageStamp()) << 32;
    // The page stamp fills the upper half and the bits of the density the lower, so a change of
    // one can't hide in the other.
    return MixStamps(m_bitmapFont ? m_bitmapFont->Stamp() : 0, glyphs | std::bit_cast<std::uint32_t>(PixelDensity()));
}

LabelFrame UILabel::GetFrame()
{
    // Pivots count in rows of three. Pivot 7 lies in row 7 / 3 = 2 and column 7 % 3 = 1, which
    // gives anchor 2 * 3 + 1 = 7; with the alignment Right the column is 3 - 1 = 2 and the anchor
    // 8.
    const int row = std::clamp(static_cast<int>(Pivot()), 0, 8) / 3;
    const int column = m_alignment == LabelAlignment::Automatic ? static_cast<int>(Pivot()) % 3
                                                                : std::clamp(static_cast<int>(m_alignment), 1, 3) - 1;
    return {.size = LocalBox().Size(),
            .pivot = PivotOffset(Pivot()),
            .alignment = static_cast<TextAnchor>(row * 3 + column),
            .wraps = m_overflow != LabelOverflow::ResizeFreely,
            .isCut = m_overflow == LabelOverflow::ClampContent,
            .shrinks = m_overflow == LabelOverflow::ShrinkContent};
}

Vector2 UILabel::PrintedSize()
{
    return PrintedLabelSize(m_text, GetStyle(), GetFrame());
}

void UILabel::OnFitSize()
{
    if (m_overflow == LabelOverflow::ResizeFreely) {
        const Vector2 size = Measure(m_text, GetStyle());
        SetDimensions(static_cast<int>(size.x), static_cast<int>(size.y));
    } else if (m_overflow == LabelOverflow::ResizeHeight) {
        // The present width is the input and stays as it is; only the height follows from the
        // wrapped text.
        SetHeight(static_cast<int>(Measure(m_text, GetStyle(), static_cast<float>(Width())).y));
    }
}

void UILabel::MakePixelPerfect()
{
    // Comes first because it may change the size that is measured against next.
    UIWidget::MakePixelPerfect();
    const LabelStyle style = GetStyle();
    const Vector2 size = LocalBox().Size(), wrapped = Measure(m_text, style, size.x);
    if (wrapped.x <= size.x && wrapped.y <= size.y)
        return;
    // Measured without wrapping, and neither side shrinks. At 100x20, a text that wraps to 90x40
    // is too tall; unwrapped it takes 180x20, so the label becomes 180x20.
    const Vector2 whole = Measure(m_text, style);
    SetDimensions(static_cast<int>(std::max(size.x, whole.x)), static_cast<int>(std::max(size.y, whole.y)));
}

QuadStyle UILabel::OnFill(VertexList& list)
{
    if (m_text.empty())
        return {};
    const QuadStyle style = AddLabelText(list, m_text, GetStyle(), GetFrame(), OpaqueColor());
    AddEffect(list);
    return style;
}

void UILabel::AddEffect(VertexList& list) const
{
    if (m_effect != LabelEffect::Shadow && m_effect != LabelEffect::Outline)
        return;
    // Shared by all labels, so only one may be filled at a time.
    static auto& text = *new std::vector<UIVertex>;   // kept for its memory
    // Takes everything in the list as this label's text, so the list must have been empty before
    // OnFill.
    text = list.vertices;
    list.Clear();
    const auto [x, y] = m_effectDistance;
    const Vector3 ways[] = {{x, -y, 0}, {-x, y, 0}, {x, y, 0}, {-x, -y, 0}};
    const Color32 color = ToColor32(m_effectColor);
    // A shadow uses only the first way: a distance of (1, 1) moves it by (1, -1), right and down.
    // An outline uses all four diagonals.
    for (const Vector3& way : std::span(ways, m_effect == LabelEffect::Shadow ? 1 : 4)) {
        list.AddQuads(text);
        for (UIVertex& vertex : std::span(list.vertices).last(text.size())) {
            vertex.position += way;
            // Replaces the vertex's own color, so a text of several colors still casts an effect
            // of one.
            vertex.color = color;
        }
    }
    // Added last to lie over the effect. Ten characters of 4 vertices make 40, and with an outline
    // 4 * 40 + 40 = 200.
    list.AddQuads(text);
}

}   // namespace engine
