#pragma once

#include "engine/core/event_list.h"
#include "engine/render/textures/alpha_texture.h"

namespace engine {

struct Glyph;
struct GlyphBitmap;

/// The page on which the glyphs of all fonts are drawn.
///
/// When it is full a new one takes its place, larger if the last one didn't hold for long, and the users are told: they
/// lay their texts out again, which brings over what is in use. A page lives on with its holders and never loses a
/// glyph, so a text that was made for an old one still looks right; it only costs memory and draw calls.
class GlyphCache
{
public:
    static constexpr int FirstSide = 1024;   // pixels
    static constexpr int LargestSide = 4096;

    static AlphaTexture& Page();
    /// Grows with every new page; never 0.
    static std::uint32_t Generation() { return m_generation; }

    /// There is a new page. Not called when what is in use has just filled the largest one: that wouldn't end.
    static EventList<>& Rebuilt();
    /// Holds that notice back for as long as it lives.
    class HoldNotice
    {
    public:
        HoldNotice();
        HoldNotice(const HoldNotice&) = delete;
        ~HoldNotice();
    };

private:
    friend class Strike;

    static void Put(Glyph& glyph, const GlyphBitmap& bitmap, bool mayRebuild);
    static void Rebuild();

    inline static std::uint32_t m_generation = 1;
};

}   // namespace engine
