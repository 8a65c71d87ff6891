#pragma once

#include "engine/core/scene/transform.h"

namespace engine {
class LineRenderer;
}

namespace skills {

using namespace engine;

/// Whether a target, a point or a circle, lies in the range of a skill: a rectangle, circle or fan before its caster.
/// All tests are made on the ground plane, and edges count as inside.
///
/// A yaw here is in radians and stands for the direction (-sin, 0, -cos): 0 faces -z, pi / 2 faces -x.
struct RangeHelper
{
    static void Describe(ClassRecord<RangeHelper>& c);

    /// Row-major; transforms row vectors.
    struct RMATRIX
    {
        static void Describe(ClassRecord<RMATRIX>& c);

        /// Writes four entries and leaves the others.
        void MakeRotationY(float radian);

        float _11 = 1, _12 = 0, _13 = 0, _14 = 0;
        float _21 = 0, _22 = 1, _23 = 0, _24 = 0;
        float _31 = 0, _32 = 0, _33 = 1, _34 = 0;
        float _41 = 0, _42 = 0, _43 = 0, _44 = 1;
    };

    // The range's axis is the caster's direction, turned by `_offsetangle` degrees. Its origin is the caster's position,
    // shifted by the offset: x to the right of that axis, z along it. Given `_t`, the range is drawn there, and the
    // target's circle on `_p`; a test that takes both draws only with both.

    static bool PointInCircle(const Vector3& _playerpos, const Vector3& _playerDir, const Vector3& _offset,
                              float _offsetangle, float _r, const Vector3& _targetpos, Transform* _t = nullptr);
    static bool CircleInCircle(const Vector3& _playerpos, const Vector3& _playerDir, const Vector3& _offset,
                               float _offsetangle, float _r, const Vector3& _targetpos, float _target_r,
                               Transform* _t = nullptr, Transform* _p = nullptr);
    /// `_fanangle`: the whole opening, in degrees.
    static bool PointInFan(const Vector3& _playerpos, const Vector3& _playerDir, const Vector3& _offsetpos,
                           float _offsetangle, float _r, float _fanangle, const Vector3& _targetpos,
                           Transform* _t = nullptr);
    static bool CircleInFan(const Vector3& _playerpos, const Vector3& _playerDir, const Vector3& _offsetpos,
                            float _offsetangle, float _r, float _target_r, float _fanangle, const Vector3& _targetpos,
                            Transform* _t = nullptr, Transform* _p = nullptr);
    /// The rectangle is `_w` wide and reaches `_h` ahead of the origin.
    static bool PointInRect(const Vector3& _playerpos, const Vector3& _playerDir, const Vector3& _offsetpos,
                            float _offsetangle, float _w, float _h, const Vector3& _targetpos, Transform* _t = nullptr);
    /// Hits when the centre is inside, or a corner is in the circle. A circle that only crosses an edge misses.
    static bool CircleInRect(const Vector3& _playerpos, const Vector3& _playerDir, const Vector3& _offsetpos,
                             float _offsetangle, float _w, float _h, const Vector3& _targetpos, float _target_r,
                             Transform* _t = nullptr, Transform* _p = nullptr);

    // Plane geometry.

    /// The sector has its apex at `a`, the unit axis `u`, the half-angle `theta` in radians and the radius `l`; the disk
    /// its centre at `c` and the radius `r`.
    static bool IsSectorDiskIntersect(Vector2 a, Vector2 u, float theta, float l, Vector2 c, float r);
    /// Of the point `x` from the segment between `x0` and `x0 + u`.
    static float SegmentPointSqrDistance(Vector2 x0, Vector2 u, Vector2 x);
    /// Degrees to radians.
    static float ConvertAngle(float deg) { return deg * 0.017453292f; }
    /// The yaw of a direction of length 1, from 0 to 2 pi. Of its x only the sign counts.
    static float GetDirectionAngleY_F(const Vector3& dir);
    static Vector3 GetDirFromAngle(float radian) { return {-std::sin(radian), 0, -std::cos(radian)}; }
    static float safeAcos(float x);
    /// 1 when `target` lies clockwise of `curr`, seen from above, else -1.
    static int GetRotateDirXZ(const Vector3& curr, const Vector3& target);
    /// The cross product of `p2 - p1` and `p0 - p1` on the ground plane.
    static float Multiply(const Vector3& p1, const Vector3& p2, const Vector3& p0);
    /// 2 when `p` lies to the right of the line from `A` to `B`, 1 to its left, 0 on it.
    static int DPointClassifyXZ(const Vector3& A, const Vector3& B, const Vector3& p, float Epsilon);
    /// Only for corners in clockwise order, seen from above.
    static bool PointInTriangleUpXZ(const Vector3& P0, const Vector3& P1, const Vector3& P2, const Vector3& P);
    static Vector3 FLT3TransformMat(const Vector3& v, const RMATRIX& m);

    // Outlines for debugging. Each replaces the line of the transform's object; angles are degrees.

    /// Added when the object has none.
    static LineRenderer& GetLineRenderer(Transform& t);
    static void DrawLine(Transform& t, const Vector3& start, const Vector3& end);
    static void DrawCircle(Transform& t, const Vector3& center, float radius);
    static void DrawSector(Transform& t, const Vector3& center, float angle, float radius, const Vector3& dir);
    static void DrawRectangle(Transform& t, const Vector3& pos1, const Vector3& pos2, const Vector3& pos3,
                              const Vector3& pos4);
    /// In the plane z = 0, beginning `distance` beside the object, on the side that it faces.
    static void DrawRectangle2D(Transform& t, float distance, float length, float width);
    static bool IsFacingRight(Transform& t) { return t.LocalEulerAngles().y <= 0; }
};

}   // namespace skills
