#include "engine/maths/matrix.h"

#include <algorithm>

namespace engine {

Matrix Matrix::View(const Vector3& position, const Quaternion& rotation)
{
    return TRS(position, rotation, {1, 1, -1}).AffineInverse();
}

Matrix Matrix::Perspective(float fieldOfView, float aspect, float nearZ, float farZ)
{
    const float scale = 1 / std::tan(std::clamp(fieldOfView, 0.001f, 179.0f) * (DegToRad / 2));
    const float depth = nearZ - farZ;
    return {
        {scale / aspect, 0, 0, 0, 0, scale, 0, 0, 0, 0, (farZ + nearZ) / depth, -1, 0, 0, 2 * farZ * nearZ / depth, 0}};
}

Matrix Matrix::Orthographic(float left, float right, float bottom, float top, float nearZ, float farZ)
{
    const float width = right - left, height = top - bottom, depth = farZ - nearZ;
    return {{2 / width, 0, 0, 0, 0, 2 / height, 0, 0, 0, 0, -2 / depth, 0, -(right + left) / width,
             -(top + bottom) / height, -(farZ + nearZ) / depth, 1}};
}

Matrix Matrix::ClippedAt(const Vector4& plane) const
{
    // The near plane is where the last two rows add up to 0. A new third row makes their sum a multiple of `plane`: the
    // one at which the far plane still holds the old frustum's corner farthest from `plane`, so that no depth is lost.
    const Matrix back = Inverse();
    const float x = plane.x < 0 ? -1 : 1, y = plane.y < 0 ? -1 : 1;
    auto corner = [&](int row) { return back(row, 0) * x + back(row, 1) * y + back(row, 2) + back(row, 3); };
    const float depth = Dot(plane, Vector4{corner(0), corner(1), corner(2), corner(3)});
    if (depth == 0)
        return *this;
    const Vector4 row = plane * (2 / depth) - Vector4{m[3], m[7], m[11], m[15]};
    Matrix r = *this;
    r.m[2] = row.x, r.m[6] = row.y, r.m[10] = row.z, r.m[14] = row.w;
    return r;
}

Vector3 Matrix::ProjectPoint(const Vector3& p) const
{
    return TransformPoint(p) / (m[3] * p.x + m[7] * p.y + m[11] * p.z + m[15]);
}

Matrix Matrix::Inverse() const
{
    // By 2x2 minors of the upper and the lower half.
    const float a0 = m[0] * m[5] - m[1] * m[4], a1 = m[0] * m[6] - m[2] * m[4], a2 = m[0] * m[7] - m[3] * m[4];
    const float a3 = m[1] * m[6] - m[2] * m[5], a4 = m[1] * m[7] - m[3] * m[5], a5 = m[2] * m[7] - m[3] * m[6];
    const float b0 = m[8] * m[13] - m[9] * m[12], b1 = m[8] * m[14] - m[10] * m[12], b2 = m[8] * m[15] - m[11] * m[12];
    const float b3 = m[9] * m[14] - m[10] * m[13], b4 = m[9] * m[15] - m[11] * m[13];
    const float b5 = m[10] * m[15] - m[11] * m[14];
    const float determinant = a0 * b5 - a1 * b4 + a2 * b3 + a3 * b2 - a4 * b1 + a5 * b0;
    if (!std::isnormal(determinant))
        return {{0}};
    const float s = 1 / determinant;
    return {{(m[5] * b5 - m[6] * b4 + m[7] * b3) * s, (-m[1] * b5 + m[2] * b4 - m[3] * b3) * s,
             (m[13] * a5 - m[14] * a4 + m[15] * a3) * s, (-m[9] * a5 + m[10] * a4 - m[11] * a3) * s,
             (-m[4] * b5 + m[6] * b2 - m[7] * b1) * s, (m[0] * b5 - m[2] * b2 + m[3] * b1) * s,
             (-m[12] * a5 + m[14] * a2 - m[15] * a1) * s, (m[8] * a5 - m[10] * a2 + m[11] * a1) * s,
             (m[4] * b4 - m[5] * b2 + m[7] * b0) * s, (-m[0] * b4 + m[1] * b2 - m[3] * b0) * s,
             (m[12] * a4 - m[13] * a2 + m[15] * a0) * s, (-m[8] * a4 + m[9] * a2 - m[11] * a0) * s,
             (-m[4] * b3 + m[5] * b1 - m[6] * b0) * s, (m[0] * b3 - m[1] * b1 + m[2] * b0) * s,
             (-m[12] * a3 + m[13] * a1 - m[14] * a0) * s, (m[8] * a3 - m[9] * a1 + m[10] * a0) * s}};
}

Matrix Matrix::AffineInverse() const
{
    // The rows of the inverse of the 3x3 part are the cross products of its columns over the determinant.
    const Vector3 x{m[0], m[1], m[2]}, y{m[4], m[5], m[6]}, z{m[8], m[9], m[10]};
    const Vector3 yz = Cross(y, z);
    const float determinant = Dot(x, yz);
    if (!std::isnormal(determinant))
        return {{0}};
    const float s = 1 / determinant;
    const Vector3 r0 = yz * s, r1 = Cross(z, x) * s, r2 = Cross(x, y) * s;
    const Vector3 p = Position();
    return {{r0.x, r1.x, r2.x, 0, r0.y, r1.y, r2.y, 0, r0.z, r1.z, r2.z, 0, -Dot(r0, p), -Dot(r1, p), -Dot(r2, p), 1}};
}

}   // namespace engine
