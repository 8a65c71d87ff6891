#pragma once

#include "engine/text/text_generator.h"

#include <optional>

namespace richtext {

/// A text generator that wraps and best-fits by itself, by the rules of Chinese, Japanese and Korean: a line may break
/// between any two such characters, but not behind an opening or before a closing mark. Rich text is read as
/// RichTextHelper does. Texts are UTF-8.
class TextGeneratorEx
{
public:
    /// Stands for the breaks that it has inserted, in LastInternalString.
    static constexpr char SoftLineBreakChar = '\v';

    /// In legacy mode all goes to the engine's generator unchanged.
    explicit TextGeneratorEx(bool isLegacy = false) : m_isLegacyTextGenerator(isLegacy) {}

    /// Does nothing for the text and settings of the last call. Returns whether there is a result to draw.
    bool Populate(std::string_view text, const engine::TextSettings& settings);
    bool PopulateAlways(std::string_view text, const engine::TextSettings& settings);
    /// The next Populate generates anew, as it must when the glyph cache has a new page.
    void Invalidate() { m_LastSettings.reset(); }

    /// The vertices, characters, lines and extents of the last text.
    const engine::TextGenerator& Generated() const { return m_generator; }
    int fontSizeUsedForBestFit() const { return m_fontSizeUsedForBestFit; }
    /// What the engine's generator was given.
    const std::string& LastInternalString() const { return m_LastInternalString; }

    // In pixels.
    float GetPreferredWidth(std::string_view text, const engine::TextSettings& settings) const;
    float GetPreferredHeight(std::string_view text, const engine::TextSettings& settings) const;

    /// What a size tag becomes when best fit has chosen `fitSize`; a `tagSize` below 0 is none.
    static int CalculateResizedFontSize(int tagSize, int fitSize, int fontSize, int maxSize);

private:
    std::string ForMeasuring(std::string_view text, const engine::TextSettings& settings) const;
    bool PopulateInternal(std::string_view text, engine::TextSettings settings);

    bool m_isLegacyTextGenerator;
    engine::TextGenerator m_generator;
    std::string m_LastString;
    std::optional<engine::TextSettings> m_LastSettings;   // none: nothing was generated
    bool m_LastValid = false;
    std::string m_LastInternalString;
    int m_fontSizeUsedForBestFit = 0;
};

}   // namespace richtext
