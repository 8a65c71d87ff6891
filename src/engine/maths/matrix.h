#pragma once

#include "engine/maths/quaternion.h"

// View space is that of OpenGL: x right, y up, and the camera looks along -z. Clip depth runs from -1 to 1.
namespace engine {

/// 4x4 floats, column by column, as OpenGL takes them. The default is the identity.
struct Matrix
{
    float m[16] = {1, 0, 0, 0, 0, 1, 0, 0, 0, 0, 1, 0, 0, 0, 0, 1};

    static constexpr Matrix Identity() { return {}; }
    /// Scales, then turns, then moves; the rotation has length 1.
    static constexpr Matrix TRS(const Vector3& position, const Quaternion& rotation, const Vector3& scale);

    /// From the world into the view space of a camera that stands there.
    static Matrix View(const Vector3& position, const Quaternion& rotation);
    /// `fieldOfView` is vertical, in degrees, and kept between 0.001 and 179.
    static Matrix Perspective(float fieldOfView, float aspect, float nearZ, float farZ);
    static Matrix Orthographic(float left, float right, float bottom, float top, float nearZ, float farZ);
    /// This projection with another near plane: only what lies on the side of the plane's normal is drawn. The plane is
    /// given in view space, as normal and distance; the camera stands behind it.
    Matrix ClippedAt(const Vector4& plane) const;

    constexpr float operator()(int row, int column) const { return m[column * 4 + row]; }
    constexpr float& operator()(int row, int column) { return m[column * 4 + row]; }

    constexpr Vector3 Position() const { return {m[12], m[13], m[14]}; }
    /// Of a matrix whose last row is 0 0 0 1.
    constexpr Vector3 TransformPoint(const Vector3& p) const;
    /// Turns and scales, does not move.
    constexpr Vector3 TransformVector(const Vector3& v) const;
    /// With division by w.
    Vector3 ProjectPoint(const Vector3& p) const;
    /// Whether it turns a left hand into a right one.
    constexpr bool IsMirrored() const
    {
        return Dot(Cross({m[0], m[1], m[2]}, {m[4], m[5], m[6]}), {m[8], m[9], m[10]}) < 0;
    }

    /// All zeros when there is none, as for a scale of (nearly) 0.
    Matrix Inverse() const;
    /// The faster one, for a last row of 0 0 0 1.
    Matrix AffineInverse() const;

    friend constexpr bool operator==(const Matrix&, const Matrix&) = default;
};

constexpr Matrix Matrix::TRS(const Vector3& position, const Quaternion& q, const Vector3& s)
{
    const float x2 = q.x + q.x, y2 = q.y + q.y, z2 = q.z + q.z;
    const float xx = q.x * x2, yy = q.y * y2, zz = q.z * z2;
    const float xy = q.x * y2, xz = q.x * z2, yz = q.y * z2;
    const float wx = q.w * x2, wy = q.w * y2, wz = q.w * z2;
    return {{(1 - (yy + zz)) * s.x, (xy + wz) * s.x, (xz - wy) * s.x, 0, (xy - wz) * s.y, (1 - (xx + zz)) * s.y,
             (yz + wx) * s.y, 0, (xz + wy) * s.z, (yz - wx) * s.z, (1 - (xx + yy)) * s.z, 0, position.x, position.y,
             position.z, 1}};
}

constexpr Vector3 Matrix::TransformPoint(const Vector3& p) const
{
    return {m[0] * p.x + m[4] * p.y + m[8] * p.z + m[12], m[1] * p.x + m[5] * p.y + m[9] * p.z + m[13],
            m[2] * p.x + m[6] * p.y + m[10] * p.z + m[14]};
}

constexpr Vector3 Matrix::TransformVector(const Vector3& v) const
{
    return {m[0] * v.x + m[4] * v.y + m[8] * v.z, m[1] * v.x + m[5] * v.y + m[9] * v.z,
            m[2] * v.x + m[6] * v.y + m[10] * v.z};
}

/// First `b`, then `a`.
constexpr Matrix operator*(const Matrix& a, const Matrix& b)
{
    Matrix r;
    for (int i = 0; i < 16; i += 4) {
        const float* by = b.m + i;
        for (int row = 0; row < 4; ++row)
            r.m[i + row] = a.m[row] * by[0] + a.m[4 + row] * by[1] + a.m[8 + row] * by[2] + a.m[12 + row] * by[3];
    }
    return r;
}

}   // namespace engine
