/*
 * Packs glyph bitmaps onto shelves of one square page and swaps the page for a new one when no
 * shelf has room. The generation number ties a glyph's uv to its page, so a swap makes all earlier
 * places stale without visiting the glyphs. The notice of a swap is only marked as due and goes
 * out when the last hold ends.
 */
#include "engine/text/glyph_cache.h"

#include "engine/core/frame.h"
#include "engine/text/font_face.h"

namespace engine {

namespace {

/// A row of glyphs of about one height.
struct Shelf
{
    int y;
    int height;
    int usedWidth;
};

struct CacheState
{
    AssetRef<AlphaTexture> page;
    std::vector<Shelf> shelves;
    std::optional<std::int64_t> rebuiltInFrame;
    EventList<> rebuilt;
    int holds = 0;
    bool isNoticeDue = false;
};

CacheState& Cache()
{
    static auto& state = *new CacheState;
    return state;
}

/// Null when the page is full.
Shelf* FindRoom(int width, int height)
{
    // Comes first, as Page clears the shelves when the page is gone.
    const int side = GlyphCache::Page().Width();
    std::vector<Shelf>& shelves = Cache().shelves;
    const int step = height > 64 ? 16 : 4;
    // Rounding lets glyphs of similar height share a shelf: 30 becomes 32, and 70 becomes 80.
    height = (height + step - 1) / step * step;
    for (Shelf& shelf : shelves) {
        if (shelf.height == height && shelf.usedWidth + width <= side)
            return &shelf;
    }
    const int y = shelves.empty() ? 0 : shelves.back().y + shelves.back().height;
    return y + height <= side ? &shelves.emplace_back(Shelf{y, height, 0}) : nullptr;
}

}   // namespace

AlphaTexture& GlyphCache::Page()
{
    CacheState& cache = Cache();
    if (!cache.page) {
        if (!cache.shelves.empty())   // somebody has destroyed it
            ++m_generation;
        cache.shelves.clear();
        cache.page = Make<AlphaTexture>(FirstSide);
    }
    return *cache.page;
}

EventList<>& GlyphCache::Rebuilt()
{
    return Cache().rebuilt;
}

GlyphCache::HoldNotice::HoldNotice()
{
    ++Cache().holds;
}

GlyphCache::HoldNotice::~HoldNotice()
{
    // The mark is cleared before the call, so a swap caused by a listener gets a notice of its
    // own.
    if (--Cache().holds == 0 && std::exchange(Cache().isNoticeDue, false))
        Cache().rebuilt();
}

void GlyphCache::Rebuild()
{
    constexpr std::int64_t shortLife = 600;   // frames
    constexpr std::int64_t refillTime = 3;    // frames within which all users have followed a notice
    CacheState& cache = Cache();
    // The first page counts as long-lived, so its successor has the same side. A page of 1024 that
    // lasted 100 frames is followed by one of 2048.
    const std::int64_t age = cache.rebuiltInFrame ? Frame::Number() - *cache.rebuiltInFrame : shortLife;
    const int side = Page().Width();
    cache.isNoticeDue |= age > refillTime || side < LargestSide;
    cache.page = Make<AlphaTexture>(age < shortLife ? std::min(side * 2, LargestSide) : side);
    cache.shelves.clear();
    cache.rebuiltInFrame = Frame::Number();
    ++m_generation;
}

void GlyphCache::Put(Glyph& glyph, const GlyphBitmap& bitmap, bool mayRebuild)
{
    const HoldNotice hold;
    if (bitmap.width == 0 || bitmap.height == 0) {
        glyph.ink = glyph.uv = {};
        // Marked as present, or an empty glyph would be rendered again at each Draw.
        glyph.page = m_generation;
        return;
    }
    // The clear margin lets the edge of the ink blend out when the text is moved or scaled.
    const int width = bitmap.width + 2, height = bitmap.height + 2;
    Shelf* shelf = FindRoom(width, height);
    if (!shelf && mayRebuild) {
        Rebuild();
        shelf = FindRoom(width, height);
    }
    // The glyph keeps its old generation, so a later Draw tries again.
    if (!shelf)
        return;
    const int x = std::exchange(shelf->usedWidth, shelf->usedWidth + width), side = Page().Width();
    std::uint8_t* rows = Page().EditRows(shelf->y + 1, bitmap.height);
    // Bitmap rows run from the top, those of the page from the bottom.
    for (int row = 0; row < bitmap.height; ++row)
        std::copy_n(bitmap.pixels + (bitmap.height - 1 - row) * bitmap.pitch, bitmap.width, rows + row * side + x + 1);

    auto point = [](int px, int py) { return Vector2{static_cast<float>(px), static_cast<float>(py)}; };
    // A bitmap of 8 by 10 with left 1 and top 10 gives ink from (0, -1) to (10, 11), margin
    // included.
    glyph.ink = {point(bitmap.left - 1, bitmap.top + 1 - height), point(bitmap.left - 1 + width, bitmap.top + 1)};
    glyph.uv = {point(x, shelf->y) / static_cast<float>(side),
                point(x + width, shelf->y + height) / static_cast<float>(side)};
    glyph.page = m_generation;
}

}   // namespace engine
