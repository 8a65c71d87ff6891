#pragma once

#include "engine/maths/matrix.h"

#include <cstring>

namespace engine {

/// A matrix whose last row is 0 0 0 1, in the processor's vector registers. For what is done to every bone in every
/// frame.
struct Affine
{
    using Column = float __attribute__((vector_size(16)));

    explicit Affine(const Matrix& matrix) { std::memcpy(columns, matrix.m, sizeof(columns)); }
    Affine(Column x, Column y, Column z, Column place) : columns{x, y, z, place} {}

    void WriteTo(Matrix& matrix) const { std::memcpy(matrix.m, columns, sizeof(columns)); }

    Column Vector(float x, float y, float z) const { return columns[0] * x + columns[1] * y + columns[2] * z; }
    Column Point(float x, float y, float z) const { return Vector(x, y, z) + columns[3]; }
    /// Half the size of the upright box around a transformed one, which had these extents.
    Column Reach(const Vector3& extents) const
    {
        auto positive = [](Column c) { return c > -c ? c : -c; };
        return positive(columns[0]) * extents.x + positive(columns[1]) * extents.y + positive(columns[2]) * extents.z;
    }

    /// First `b`, whose last row is 0 0 0 1 too.
    Affine operator*(const Matrix& b) const
    {
        const float* m = b.m;
        return {Vector(m[0], m[1], m[2]), Vector(m[4], m[5], m[6]), Vector(m[8], m[9], m[10]),
                Point(m[12], m[13], m[14])};
    }

    Column columns[4];
};

}   // namespace engine
