/*
 * Collects soft-edged boxes and mask textures, and hands them to shaders as global values between
 * Begin and End. Each box is kept as two rows that lead from world space to a range of -1 to 1
 * across it, and two boxes share a matrix. End goes by the same counts as Begin, so they must not
 * change in between.
 */
#include "engine/quads/soft_clips.h"

#include "engine/quads/quad_batch.h"

namespace engine {

namespace {

struct ClipUniforms
{
    // These names have room for two pairs of boxes and two masks, so MostSoft can't exceed 4, nor
    // MostMasks 2.
    ShaderName soft[2] = {"softClipsA", "softClipsB"};
    ShaderName sharpness[2] = {"clipSharpnessA", "clipSharpnessB"};
    ShaderName masked = "maskClips";
    ShaderName masks[2] = {"clipMaskA", "clipMaskB"};

    static const ClipUniforms& Names()
    {
        static const ClipUniforms names;
        return names;
    }
};

}   // namespace

SoftClips::Rows SoftClips::RowsOf(const Box2& box, const Matrix& m)
{
    // In a box from 10 to 30 the centre is 20 and the half size 10, so 25 becomes 0.5 and the edge
    // 1.
    const Vector2 center = box.At({0.5f, 0.5f}), half = box.Size() / 2;
    return {Vector4{m(0, 0), m(0, 1), m(0, 2), m(0, 3) - center.x} / half.x,
            Vector4{m(1, 0), m(1, 1), m(1, 2), m(1, 3) - center.y} / half.y};
}

Matrix SoftClips::Joined(const Rows& first, const Rows& second)
{
    Matrix matrix;
    for (int row = 0; const Vector4& values : {first[0], first[1], second[0], second[1]}) {
        for (int column = 0; float value : {values.x, values.y, values.z, values.w})
            matrix(row, column++) = value;
        ++row;
    }
    return matrix;
}

void SoftClips::AddSoft(const Box2& box, const Matrix& fromWorld, Vector2 softness)
{
    if (m_softCount == MostSoft)
        return;
    // A width of 200 with softness 10 gives 100 / 10 = 10: the factor by which a tenth of the half
    // size becomes 1. The floor of 0.001 keeps a hard edge from dividing by zero.
    auto sharpness = [](float size, float over) { return size / 2 / (over > 0.001f ? over : 0.001f); };
    m_sharpness[m_softCount] = {sharpness(box.Size().x, softness.x), sharpness(box.Size().y, softness.y)};
    m_soft[m_softCount++] = RowsOf(box, fromWorld);
}

void SoftClips::AddMask(const Box2& box, const Matrix& fromWorld, Texture& mask)
{
    if (m_maskCount == MostMasks)
        return;
    m_masks[m_maskCount] = &mask;
    m_masked[m_maskCount++] = RowsOf(box, fromWorld);
}

void SoftClips::Begin() const
{
    const ClipUniforms& names = ClipUniforms::Names();
    ShaderValues& globals = Shader::Globals();
    if (m_softCount > 0) {
        globals.EnableKeyword("SOFT_CLIP");
        for (int pair = 0; pair < MostSoft / 2; ++pair) {
            const Vector2 first = m_sharpness[2 * pair], second = m_sharpness[2 * pair + 1];
            globals.SetMatrix(names.soft[pair], Joined(m_soft[2 * pair], m_soft[2 * pair + 1]));
            globals.SetVector(names.sharpness[pair], {first.x, first.y, second.x, second.y});
        }
    }
    if (m_maskCount > 0) {
        globals.EnableKeyword("MASK_CLIP");
        globals.SetMatrix(names.masked, Joined(m_masked[0], m_masked[1]));
        // With a single mask, white fills the other place.
        for (int i = 0; i < MostMasks; ++i)
            globals.SetTexture(names.masks[i], m_masks[i] ? m_masks[i].Get() : &WhiteQuadTexture());
    }
}

void SoftClips::End() const
{
    ShaderValues& globals = Shader::Globals();
    if (m_softCount > 0)
        globals.DisableKeyword("SOFT_CLIP");
    if (m_maskCount > 0) {
        globals.DisableKeyword("MASK_CLIP");
        // Otherwise the globals would go on naming the masks after the drawing is done.
        for (ShaderName name : ClipUniforms::Names().masks)
            globals.SetTexture(name, nullptr);
    }
}

}   // namespace engine
