#pragma once

#include <array>
#include <cstdint>
#include <string>
#include <string_view>
#include <vector>

// A navigation map as it is stored (".nav"): not polygons, but the walkable cells of square tiles, from which polygons
// are quickly made when the map is loaded and again when obstacles come and go. All numbers are little-endian.
//
//     "NAV1"
//     int32      number of layers; each is a `TileLayer`, byte for byte
//     int32 x 4  the bitmap's first x, first z, width and height; then its bits
namespace native {

/// x, y, z in world units; y is up.
using Point = std::array<float, 3>;

inline constexpr float CellSize = 0.25f;      // along x and z
inline constexpr float HeightStep = 0.125f;   // along y
inline constexpr int TileCells = 48;          // along x and z; tile 0, 0 begins at the world's origin
inline constexpr float TileSize = TileCells * CellSize;

// The walker for whom maps are made.
inline constexpr int WalkerRadius = 2;    // cells
inline constexpr int WalkerHeight = 16;   // height steps
inline constexpr int WalkerClimb = 5;     // height steps

/// A part of a tile in which no walkable cell lies over another. Cell x, z has the index x + z * TileCells.
struct TileLayer
{
    static constexpr std::uint8_t Hole = 255;   // the height of a cell that is not walkable
    using Cells = std::array<std::uint8_t, TileCells * TileCells>;

    std::int32_t x = 0;
    std::int32_t z = 0;
    std::int32_t base = 0;   // height steps above 0
    Cells heights;           // height steps above the base
    /// Bits 0 to 3: one can step to the neighbour at -x, +z, +x, -z in this layer. Bits 4 to 7: in another layer.
    Cells links;
};

/// Rows of bits, each filled up to whole bytes, the first pixel in the highest bit.
struct BitImage
{
    BitImage() = default;
    BitImage(int width, int height) : width(width), height(height), bits(RowBytes() * height, '\0') {}

    /// False outside the image.
    bool Get(int u, int v) const { return Has(u, v) && (bits[v * RowBytes() + u / 8] & 0x80 >> u % 8) != 0; }
    /// Does nothing outside the image.
    void Set(int u, int v, bool set);

    bool Has(int u, int v) const { return u >= 0 && u < width && v >= 0 && v < height; }
    std::size_t RowBytes() const { return (static_cast<std::size_t>(width) + 7) / 8; }

    int width = 0;
    int height = 0;
    std::string bits;
};

struct MapFile
{
    static constexpr int MaxLayers = 1 << 15;
    static constexpr int MaxTile = 4096;   // no tile lies further from the origin

    /// Throws std::runtime_error, with the reason, for what is no such file.
    static MapFile Parse(std::string_view bytes);
    std::string Bytes() const;

    std::vector<TileLayer> layers;
    /// One pixel for each square unit, set where its middle is walkable on any floor. Pixel 0, 0 begins at:
    std::int32_t bitmapX = 0;
    std::int32_t bitmapZ = 0;
    BitImage bitmap;
};

}   // namespace native
