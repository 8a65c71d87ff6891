/*
 * Packs pictures into rows of a square whose side doubles until they fit. PackTextures copies the
 * pixels first, lets ArrangeInRows try one side after another, and touches the atlas only after a
 * try has succeeded.
 */
#include "engine/render/textures/atlas.h"

#include <algorithm>
#include <numeric>

namespace engine {

namespace {

struct AtlasPiece
{
    int width = 0;
    int height = 0;
    std::vector<Color32> pixels;
    int x = 0;
    int y = 0;
};

/// Rows from the bottom up, the highest pieces first. False when the square is too small.
bool ArrangeInRows(std::vector<AtlasPiece>& pieces, const std::vector<std::size_t>& highestFirst, int padding, int side)
{
    int x = 0, y = 0, rowHeight = 0;
    for (std::size_t i : highestFirst) {
        AtlasPiece& piece = pieces[i];
        // A piece too wide for an empty row gets no new one; the next check rejects it.
        if (x > 0 && x + piece.width > side) {
            x = 0;
            y += rowHeight + padding;
            rowHeight = 0;
        }
        if (x + piece.width > side || y + piece.height > side)
            return false;
        // A failed try leaves places behind too; the next one overwrites them.
        piece.x = x;
        piece.y = y;
        // With side 64 and padding 2, pieces of 40 x 30 and 20 x 20 lie at x 0 and 42. A third of
        // 30 x 10 no longer fits beside them and starts a row at y 32.
        x += piece.width + padding;
        rowHeight = std::max(rowHeight, piece.height);
    }
    return true;
}

}   // namespace

std::vector<Rect> PackTextures(Texture2D& atlas, std::span<Texture2D* const> textures, int padding, int largestSide)
{
    largestSide = std::min(largestSide, Texture::LargestSide);
    padding = std::clamp(padding, 0, Texture::LargestSide);
    std::vector<AtlasPiece> pieces(textures.size());
    for (std::size_t i = 0; i < textures.size(); ++i) {
        // A null entry stays 0 x 0 but keeps its index, so the answer lines up with `textures`.
        if (textures[i])
            pieces[i] = {textures[i]->Width(), textures[i]->Height(), textures[i]->Pixels()};
    }
    std::vector<std::size_t> highestFirst(pieces.size());
    std::iota(highestFirst.begin(), highestFirst.end(), 0);
    std::ranges::stable_sort(highestFirst, std::greater(), [&](std::size_t i) { return pieces[i].height; });

    // Sides are powers of two: with a limit of 1000 the last one tried is 512.
    int side = 1;
    while (side <= largestSide && !ArrangeInRows(pieces, highestFirst, padding, side))
        side *= 2;
    if (side > largestSide)
        return {};

    atlas.Resize(side, side, TextureFormat::RGBA32, atlas.HasMipmaps());
    std::vector<Rect> places;
    for (const AtlasPiece& piece : pieces) {
        atlas.SetPixels(piece.x, piece.y, piece.width, piece.height, piece.pixels);
        auto part = [side](int pixels) { return static_cast<float>(pixels) / static_cast<float>(side); };
        places.push_back({part(piece.x), part(piece.y), part(piece.width), part(piece.height)});
    }
    return places;
}

}   // namespace engine
