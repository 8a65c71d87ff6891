#pragma once

#include "engine/quads/quad_batch.h"
#include "engine/text/text_generator.h"

// The text of a label, from its markup to its quads.
//
//     [rrggbb] ... [-]    a colour in place of the label's, and back to the one before
//     [u] ... [/u]        underlined
//     \                   makes the next character plain: "\[u]", "\\"
//
// Anything else in brackets is text.
namespace engine {

class UIFont;

/// All that the size of a text depends on.
struct LabelStyle
{
    Font* font = nullptr;           // none: the built-in one
    UIFont* bitmapFont = nullptr;   // goes before `font`
    int fontSize = 16;              // units
    FontStyle fontStyle = FontStyle::Normal;
    int spacingX = 0;   // units between characters
    int spacingY = 0;   // and between lines
    bool markup = true;
    float pixelDensity = 1;   // pixels a unit: 1 / UIRoot::PixelSizeAdjustment for a crisp label
};

/// The rectangle that a text is put into.
struct LabelFrame
{
    Vector2 size;    // units
    Vector2 pivot;   // the part of it that lies at 0, 0
    TextAnchor alignment = TextAnchor::UpperLeft;
    bool wraps = false;
    bool isCut = false;     // lines that don't fit are left out
    bool shrinks = false;   // the font does, until all fits
};

/// Whole units.
Vector2 MeasureLabelText(std::string_view text, const LabelStyle& style, std::optional<float> width);
Vector2 PrintedLabelSize(std::string_view text, const LabelStyle& style, const LabelFrame& frame);
/// Adds a quad for each glyph and each stretch of underline. Returns what they are drawn with.
QuadStyle AddLabelText(VertexList& list, std::string_view text, const LabelStyle& style, const LabelFrame& frame,
                       Color32 color);

}   // namespace engine
