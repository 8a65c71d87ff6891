#pragma once

#include "engine/assets/bundle_writer.h"
#include "engine/assets/picture.h"
#include "engine/maths/geometry.h"

struct PackedAtlas
{
    engine::PlainAsset texture;
    std::vector<engine::Rect> places;   // of the pictures, in pixels
};

/// Puts the pictures on one texture, each with its edge repeated around it so that no neighbour shines in. Throws when
/// they don't fit into 4096 x 4096 pixels.
PackedAtlas PackAtlas(std::span<const engine::Picture> pictures);
