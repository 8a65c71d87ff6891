#pragma once

#include "engine/quads/vertex_list.h"
#include "engine/render/textures/texture.h"

#include <array>

namespace engine {

/// The clips of a draw that a scissor can't make: soft, turned and masked ones. Shaders get them through clips.glsl.
class SoftClips
{
public:
    static constexpr int MostSoft = 4;
    static constexpr int MostMasks = 2;

    // `box` has an area and lies in the space that `fromWorld` leads to. Clips beyond the most are ignored.

    /// Fades over `softness`, inside its edges.
    void AddSoft(const Box2& box, const Matrix& fromWorld, Vector2 softness);
    /// The alpha of `mask`, stretched over the box.
    void AddMask(const Box2& box, const Matrix& fromWorld, Texture& mask);

    /// What is drawn between these two is clipped.
    void Begin() const;
    void End() const;

private:
    /// The two rows of a matrix from the world to -1 .. 1 within a clip.
    using Rows = std::array<Vector4, 2>;

    static Rows RowsOf(const Box2& box, const Matrix& fromWorld);
    static Matrix Joined(const Rows& first, const Rows& second);

    int m_softCount = 0;
    int m_maskCount = 0;
    std::array<Rows, MostSoft> m_soft{};
    std::array<Vector2, MostSoft> m_sharpness{{{1, 1}, {1, 1}, {1, 1}, {1, 1}}};
    std::array<Rows, MostMasks> m_masked{};
    std::array<AssetRef<Texture>, MostMasks> m_masks;
};

}   // namespace engine
