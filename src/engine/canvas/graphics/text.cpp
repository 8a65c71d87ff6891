/*
 * Lays out a string with the text generator and copies the result into the graphic's mesh. The
 * generator works in pixels and the canvas in units, so the root canvas's scale goes in with the
 * settings, and lengths and vertices are divided by it on the way out. Populate leaves its result
 * in m_generator, which then supplies both the vertices and the glyph page.
 */
#include "engine/canvas/graphics/text.h"

#include "engine/canvas/canvas.h"
#include "engine/core/scene/scene.h"

namespace engine {

// The member pointer is a template argument, so the lambdas capture nothing. Writing goes through
// Set, so an unchanged value sets no mark.
template <auto Setting>
void Text::DescribeSetting(ClassRecord<Text>& c, const char* name)
{
    using T = std::remove_cvref_t<decltype(TextSettings().*Setting)>;
    c.Property(
        name, [](Text& text) { return text.m_settings.*Setting; },
        [](Text& text, T value) { text.Set(Setting, value); });
}

void Text::Describe(ClassRecord<Text>& c)
{
    c.Parent<Graphic>();
    c.Property("text", &Text::GetText, &Text::SetText);
    c.Property("font", &Text::GetFont, &Text::SetFont);
    DescribeSetting<&TextSettings::fontSize>(c, "fontSize");
    DescribeSetting<&TextSettings::fontStyle>(c, "fontStyle");
    DescribeSetting<&TextSettings::lineSpacing>(c, "lineSpacing");
    DescribeSetting<&TextSettings::alignment>(c, "alignment");
    DescribeSetting<&TextSettings::alignByGeometry>(c, "alignByGeometry");
    DescribeSetting<&TextSettings::richText>(c, "richText");
    DescribeSetting<&TextSettings::horizontalOverflow>(c, "horizontalOverflow");
    DescribeSetting<&TextSettings::verticalOverflow>(c, "verticalOverflow");
    DescribeSetting<&TextSettings::bestFit>(c, "bestFit");
    DescribeSetting<&TextSettings::minSize>(c, "minSize");
    DescribeSetting<&TextSettings::maxSize>(c, "maxSize");
    c.Property("preferredWidth", &Text::PreferredWidth);
    c.Property("preferredHeight", &Text::PreferredHeight);
    c.Property("pixelsPerUnit", &Text::PixelsPerUnit);
}

void Text::SetText(std::string_view text)
{
    if (m_text == text)
        return;
    m_text = text;
    SetAllDirty();
}

void Text::FollowGlyphCache()
{
    Scene::VisitComponents(ClassOf<Text>(), [](Component& text) { static_cast<Text&>(text).SetVerticesDirty(); });
}

float Text::PixelsPerUnit() const
{
    const Canvas* canvas = Canvas::RootAbove(Object());
    return canvas ? canvas->ScaleFactor() : 1;
}

TextSettings Text::GenerationSettings(Vector2 extents) const
{
    TextSettings settings = m_settings;
    // Null when no font was set, unlike GetFont, which puts in the default.
    settings.font = m_font.Get();
    settings.color = GetColor();
    settings.extents = extents;
    settings.pivot = GetRectTransform().Pivot();
    settings.scale = PixelsPerUnit();
    return settings;
}

float Text::PreferredWidth() const
{
    const TextSettings settings = GenerationSettings({});
    // At a scale of 2, a line of 100 pixels prefers 50 units.
    return TextGenerator::PreferredWidth(m_text, settings) / settings.scale;
}

float Text::PreferredHeight() const
{
    // The present width decides where lines break, so it must be final before the height is asked
    // for; a layout pass finishes the widths first.
    const TextSettings settings = GenerationSettings({GetRectTransform().Size().x, 0});
    return TextGenerator::PreferredHeight(m_text, settings) / settings.scale;
}

LayoutSizes Text::GetLayoutSizes(Axis axis)
{
    return {0, axis == Axis::Horizontal ? PreferredWidth() : PreferredHeight(), -1};
}

Texture* Text::MainTexture() const
{
    return m_generator.Page() ? m_generator.Page() : Graphic::MainTexture();
}

// The result is the member itself, so the next call overwrites what an earlier one returned.
const TextGenerator& Text::Generate(std::string_view text)
{
    m_generator.Populate(text, GenerationSettings(GetRectTransform().Size()));
    return m_generator;
}

// Rounds one point, the one the text is aligned to, and moves the whole text by that difference,
// so the spacing between glyphs stays as laid out. Where 10.3 is moved to 10, the offset is -0.3.
Vector2 Text::RoundingOffset() const
{
    const Vector2 reference = Box2::Of(GetRectTransform().LocalRect()).At(AnchorPivot(m_settings.alignment));
    return PixelAdjustPoint(reference) - reference;
}

void Text::OnPopulateMesh(VertexList& mesh)
{
    const std::span<const UIVertex> vertices = Generate(m_text).Vertices();
    // Leaves out the generator's last quad, so there must be at least four vertices.
    mesh.AddQuads(vertices.first(vertices.size() - 4));
    const float unitsPerPixel = 1 / PixelsPerUnit();
    const Vector2 offset = RoundingOffset();
    // Runs over the whole list, which therefore has to be empty at the start. At a scale of 2, a
    // vertex at 30 pixels lands at 15 units, plus the offset.
    for (UIVertex& vertex : mesh.vertices)
        vertex.position = vertex.position * unitsPerPixel + Vector3{offset.x, offset.y, 0};
}

}   // namespace engine
