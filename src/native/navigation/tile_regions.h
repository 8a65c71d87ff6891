#pragma once

#include "native/navigation/map_file.h"

#include <optional>

namespace native {

/// The region of a cell that nobody can walk on.
inline constexpr std::uint8_t NoRegion = 255;

/// Parts a tile's walkable cells into regions without holes, so that an outline describes each. `links` are the steps
/// within the tile, bits 0 to 3 as in TileLayer, and lead both ways. Returns the number of regions; nothing when there
/// are too many.
///
/// The library's function for this gives the same regions as long as none touches more than 16 others. With more, for
/// which a fence of posts is enough, it writes past its memory.
std::optional<int> FindRegions(const TileLayer::Cells& areas, const TileLayer::Cells& links, TileLayer::Cells& regions);

}   // namespace native
