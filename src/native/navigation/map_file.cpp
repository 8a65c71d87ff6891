/*
 * Reads and writes the stored form of a navigation map and sets single pixels of its bitmap. Parse
 * and Bytes mirror each other step by step, so a change to one needs the same change in the other.
 * Parse checks the tiles' positions and the bitmap's place and size, and throws at the first
 * number out of range.
 */
#include "native/navigation/map_file.h"

#include "native/navigation/bytes.h"

namespace native {

namespace {

constexpr std::string_view mapMagic = "NAV1";
// Three integers and two arrays of 48 * 48 bytes make 4620; padding would end up in the file.
static_assert(sizeof(TileLayer) == 12 + 2 * TileCells * TileCells, "layers are stored as they are");

void CheckRange(const char* what, std::int32_t value, std::int32_t min, std::int32_t max)
{
    if (value < min || value > max)
        throw std::runtime_error(std::string(what) + ": " + std::to_string(min) + " to " + std::to_string(max) +
                                 " expected, found " + std::to_string(value));
}

}   // namespace

void BitImage::Set(int u, int v, bool set)
{
    if (!Has(u, v))
        return;
    // Pixel 10 lies in byte 1 of its row, under the bit 0x80 >> 2 = 0x20.
    char& byte = bits[v * RowBytes() + u / 8];
    const int bit = 0x80 >> u % 8;
    byte = static_cast<char>(set ? byte | bit : byte & ~bit);
}

MapFile MapFile::Parse(std::string_view bytes)
{
    ValueReader in(bytes);
    if (in.Take(mapMagic.size()) != mapMagic)
        throw std::runtime_error("it is no navigation map");

    MapFile map;
    // Compared with the bytes that are left, so a wrong count can't cause a huge allocation below.
    const int count = in.ReadCount(sizeof(TileLayer));
    CheckRange("number of layers", count, 0, MaxLayers);
    map.layers.resize(count);
    for (TileLayer& layer : map.layers) {
        layer = in.Read<TileLayer>();
        CheckRange("x of a tile", layer.x, -MaxTile, MaxTile);
        CheckRange("z of a tile", layer.z, -MaxTile, MaxTile);
        CheckRange("height of a tile", layer.base, -1'000'000, 1'000'000);
    }

    constexpr int reach = static_cast<int>((MaxTile + 1) * TileSize);
    const auto [x, z, width, height] = in.Read<std::array<std::int32_t, 4>>();
    CheckRange("x of the bitmap", x, -reach, reach);
    CheckRange("z of the bitmap", z, -reach, reach);
    CheckRange("width of the bitmap", width, 0, 2 * reach);
    CheckRange("height of the bitmap", height, 0, 2 * reach);
    map.bitmapX = x;
    map.bitmapZ = z;
    map.bitmap.width = width;
    map.bitmap.height = height;
    // RowBytes needs the width set above: 10 pixels take 2 bytes.
    map.bitmap.bits = in.Take(map.bitmap.RowBytes() * height);
    return map;
}

std::string MapFile::Bytes() const
{
    std::string bytes(mapMagic);
    AppendValues(bytes, static_cast<std::int32_t>(layers.size()));
    for (const TileLayer& layer : layers)
        AppendValues(bytes, layer);
    AppendValues(bytes, bitmapX, bitmapZ, bitmap.width, bitmap.height);
    return bytes + bitmap.bits;
}

}   // namespace native
