#pragma once

#include "engine/maths/geometry.h"
#include "engine/render/textures/texture.h"

namespace engine {

/// Copies the textures side by side into `atlas`, which becomes a square as small as can be, and answers where each of
/// them lies; 0..1 is the whole atlas. A null pointer is no texture and gets no place. When they don't fit into a square
/// of `largestSide` pixels the answer is empty and the atlas stays as it was.
std::vector<Rect> PackTextures(Texture2D& atlas, std::span<Texture2D* const> textures, int padding, int largestSide);

}   // namespace engine
