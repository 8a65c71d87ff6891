#pragma once

#include "engine/maths/matrix.h"

#include <span>

namespace engine {

/// The bone matrices of all skinned meshes that one camera draws, as the block `Skin` of common.glsl reads them: one
/// upload for the pass, then a range of it for each draw call. Private to this module.
class SkinBuffer
{
public:
    static constexpr int none = -1;
    static constexpr unsigned binding = 1;

    static void Clear();
    /// Returns where they lie; `none` for no matrices.
    static int Add(std::span<const Matrix> skin);
    static void Upload();
    /// For the next draw calls.
    static void Use(int place);
};

}   // namespace engine
