#pragma once

#include "engine/canvas/graphics/graphic.h"
#include "engine/text/text_generator.h"

namespace engine {

/// UTF-8 text in its rectangle, with glyphs made for the screen's pixels. TextSettings tells what the settings mean.
class Text : public Graphic, public LayoutSource
{
public:
    static void Describe(ClassRecord<Text>& c);

    const std::string& GetText() const { return m_text; }
    virtual void SetText(std::string_view text);
    /// The one that was set, else the built-in one.
    Font* GetFont() const { return &Font::OrDefault(m_font.Get()); }
    void SetFont(AssetRef<Font> font) { SetAndMarkAll(m_font, std::move(font)); }

    /// Its font, colour, extents, pivot and scale mean nothing here, see GenerationSettings.
    const TextSettings& Settings() const { return m_settings; }
    /// `text.Set(&TextSettings::fontSize, 24)`
    template <class T>
    void Set(T TextSettings::*setting, std::type_identity_t<T> value)
    {
        SetAndMarkAll(m_settings.*setting, value);
    }

    /// In units: without wrapping, and wrapped at the rectangle's width.
    virtual float PreferredWidth() const;
    virtual float PreferredHeight() const;
    LayoutSizes GetLayoutSizes(Axis axis) override;

    /// Pixels of the generator for a unit of the canvas.
    float PixelsPerUnit() const;
    /// All that the generator needs for a rectangle of that size.
    TextSettings GenerationSettings(Vector2 extents) const;
    /// With what the last mesh was made of.
    const TextGenerator& Generator() const { return m_generator; }

    /// The glyph page of its mesh.
    Texture* MainTexture() const override;

    /// For the module's start: marks all texts when the glyph cache has a new page.
    static void FollowGlyphCache();

protected:
    /// A quad for each UTF-16 unit, the empty ones too.
    void OnPopulateMesh(VertexList& mesh) override;
    /// For mesh builders: lays out a text for the present rectangle.
    const TextGenerator& Generate(std::string_view text);
    /// In units: what a pixel-perfect canvas adds to every vertex.
    Vector2 RoundingOffset() const;
    QuadStyle GetStyle() const override { return {GetMaterial(), MainTexture(), nullptr, true}; }

private:
    template <auto Setting>
    static void DescribeSetting(ClassRecord<Text>& c, const char* name);

    std::string m_text;
    AssetRef<Font> m_font;
    TextSettings m_settings;
    TextGenerator m_generator;
};

}   // namespace engine
