#pragma once

#include "engine/assets/bundle_file.h"
#include "world/render/crowds/baked_animation.h"

// The older stand-alone files of baked animations: an animation list, extra bones, bone textures. Numbers are
// little-endian and of 32 bits, a flag is a byte, a text has its length before it in groups of 7 bits.
// Each reader throws where the bytes end too soon, and before it allocates for more than they can hold.
namespace world {

/// A count; of each: name, first frame, texture, frames, fps, the flag of root motion, wrap mode; with root motion
/// velocity and angular velocity for each frame; a count of events, of each: function, float, integer, text, time,
/// object. Returns them sorted by their hashes.
std::vector<AnimationInfo> ReadAnimationInfo(ByteReader& in);

/// A flag; if it is set a count, the names, and the matrices column by column.
ExtraBoneInfo ReadExtraBoneInfo(ByteReader& in);

/// A count, a block's width and height; of each texture: width, height, a count of bytes, four half floats a texel.
AnimationTexture ReadTexture(ByteReader& in);

}   // namespace world
