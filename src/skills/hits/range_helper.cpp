/*
 * Tests whether a point or a circle lies in a range in front of a caster, and can draw the range
 * as a line while doing so. The tests build a RangeFrame from the caster's position, direction and
 * offsets and compare on the ground plane, so heights have no influence on them. RangeRectangle
 * adds the two sides of a box to that frame. The frame undoes the angle convention of
 * GetDirectionAngleY_F, so those two must change together. Describe offers the tests and the
 * smaller geometric helpers to scripts.
 */
#include "skills/hits/range_helper.h"

#include "engine/core/scene/game_object.h"
#include "engine/render/facing/line_renderer.h"
#include "foundation/maths/vector_extension.h"

namespace skills {

namespace {

/// A transform argument that scripts may also leave out.
struct OptionalTransform
{
    Transform* transform;
    // Lets the wrapper below pass the value straight to a test that takes a plain pointer.
    operator Transform*() const { return transform; }
};

}   // namespace

}   // namespace skills

// A specialization has to stand in a namespace that encloses the template, so `skills` is closed
// before it and opened again after it.
template <>
struct engine::Marshal<skills::OptionalTransform>
{
    static skills::OptionalTransform Read(Arguments& in, int position)
    {
        // An argument left out becomes null, which the tests take as a wish not to draw.
        return {in.Read<std::optional<Transform*>>(position).value_or(nullptr)};
    }
};

namespace skills {

namespace {

constexpr float pi = std::numbers::pi_v<float>;
constexpr float onEdge = 1e-6f;   // units or radians that rounding may put a point on an edge outside

// Wraps a test in a lambda with the same parameters, except that Transform* becomes
// OptionalTransform. The script binding then picks the Marshal above for those, while C++ callers
// keep the plain signature.
template <class... A>
auto WithOptionalTransforms(bool (*test)(A...))
{
    return [test](std::conditional_t<std::is_same_v<A, Transform*>, OptionalTransform, A>... arguments) {
        return test(arguments...);
    };
}

// Positive when `b` points to the left of `a` seen from above, 0 when they are parallel: forward
// (0, 1) and left (-1, 0) give 0 * 0 - 1 * -1 = 1.
float CrossOf(Vector2 a, Vector2 b)
{
    return a.x * b.y - a.y * b.x;
}

/// Where a range lies. Plane vectors hold x and z.
struct RangeFrame
{
    RangeFrame(const Vector3& position, const Vector3& direction, const Vector3& offset, float offsetAngle)
    {
        // The direction is normalized because the angle is read from its z as a cosine. A positive
        // offset angle turns the range clockwise seen from above.
        const float yaw =
            RangeHelper::ConvertAngle(offsetAngle) + RangeHelper::GetDirectionAngleY_F(direction.Normalized());
        // Turns the yaw back into a direction. For (0, 0, 1) the yaw is pi, and the axis is (-sin
        // pi, -cos pi) = (0, 1), forward again.
        axis = {-std::sin(yaw), -std::cos(yaw)};
        const Vector2 right{axis.y, -axis.x};
        // The offset is laid along the axis after the offset angle has turned it, so the two don't
        // act independently. Its height moves only what is drawn.
        origin = position + InWorld(right * offset.x + axis * offset.z) + Vector3::Up() * offset.y;
    }

    static Vector3 InWorld(Vector2 way) { return {way.x, 0, way.y}; }
    Vector2 WayTo(const Vector3& point) const { return {point.x - origin.x, point.z - origin.z}; }
    bool Reaches(const Vector3& point, float radius) const { return WayTo(point).SquaredLength() <= radius * radius; }

    void DrawFan(Transform& t, float radius, float fanAngle) const
    {
        // DrawSector wants degrees, so the radians of ConvertAngle are turned back.
        RangeHelper::DrawSector(t, origin, RangeHelper::ConvertAngle(fanAngle) * 180 / 3.14f, radius, InWorld(axis));
    }

    Vector3 origin;
    Vector2 axis;   // of length 1
};

/// Its sides stand at 1.57 radians to its axis, a little less than a right angle.
struct RangeRectangle
{
    RangeRectangle(const RangeFrame& frame, float width, float length) : frame(frame), width(width), length(length)
    {
        const Vector2 axis = frame.axis;
        side = -axis * std::cos(1.57f) + Vector2{-axis.y, axis.x} * std::sin(1.57f);
    }

    /// By the point's coordinates along axis and side, so that a rectangle without width or length is no larger than
    /// its outline.
    bool Contains(const Vector3& point) const
    {
        const Vector2 way = frame.WayTo(point);
        // Solves way = axis * along + side * aside by Cramer's rule. Plain dot products wouldn't
        // be exact, as axis and side aren't quite at a right angle.
        const float area = CrossOf(frame.axis, side);
        const float along = CrossOf(way, side) / area;
        const float aside = CrossOf(frame.axis, way) / area;
        // The rectangle begins at the origin and reaches `length` along the axis: a length of 4
        // accepts 0 to 4. The absolute values let a negative length reach backwards, so that -4
        // accepts -4 to 0.
        return std::abs(along - length / 2) <= std::abs(length) / 2 + onEdge &&
               std::abs(aside) <= std::abs(width) / 2 + onEdge;
    }

    /// The far ones first.
    std::array<Vector3, 4> Corners() const
    {
        const Vector3 farMiddle = frame.origin + RangeFrame::InWorld(frame.axis * length);
        const Vector3 half = RangeFrame::InWorld(side * (width / 2));
        // In order round the outline, far right, far left, near left, near right, so that the
        // drawn line doesn't cross itself.
        return {farMiddle - half, farMiddle + half, frame.origin + half, frame.origin - half};
    }

    void Draw(Transform& t) const
    {
        const auto [a, b, c, d] = Corners();
        RangeHelper::DrawRectangle(t, a, b, c, d);
    }

    RangeFrame frame;
    float width;
    float length;
    Vector2 side;   // of length 1, to the left
};

}   // namespace

void RangeHelper::RMATRIX::Describe(ClassRecord<RMATRIX>& c)
{
    using M = RMATRIX;
    c.Constructor<>();
    c.Field("_11", &M::_11).Field("_12", &M::_12).Field("_13", &M::_13).Field("_14", &M::_14);
    c.Field("_21", &M::_21).Field("_22", &M::_22).Field("_23", &M::_23).Field("_24", &M::_24);
    c.Field("_31", &M::_31).Field("_32", &M::_32).Field("_33", &M::_33).Field("_34", &M::_34);
    c.Field("_41", &M::_41).Field("_42", &M::_42).Field("_43", &M::_43).Field("_44", &M::_44);
    c.Method("MakeRotationY", &M::MakeRotationY);
}

void RangeHelper::RMATRIX::MakeRotationY(float radian)
{
    // Writes only the four cells that turn x and z; the others keep what they held, so the matrix
    // should be a fresh one. Through FLT3TransformMat a quarter turn takes forward (0, 0, 1) to
    // (1, 0, 0).
    _11 = _33 = std::cos(radian);
    _31 = std::sin(radian);
    _13 = -_31;
}

void RangeHelper::Describe(ClassRecord<RangeHelper>& c)
{
    // Tests with transform parameters go through the wrapper, so that scripts may omit those; the
    // rest are bound as they are.
    c.Static("PointInCircle", WithOptionalTransforms(&PointInCircle));
    c.Static("CircleInCircle", WithOptionalTransforms(&CircleInCircle));
    c.Static("PointInFan", WithOptionalTransforms(&PointInFan));
    c.Static("CircleInFan", WithOptionalTransforms(&CircleInFan));
    c.Static("PointInRect", WithOptionalTransforms(&PointInRect));
    c.Static("CircleInRect", WithOptionalTransforms(&CircleInRect));
    c.Static("IsSectorDiskIntersect", &IsSectorDiskIntersect);
    c.Static("SegmentPointSqrDistance", &SegmentPointSqrDistance);
    c.Static("ConvertAngle", &ConvertAngle);
    c.Static("GetDirectionAngleY_F", &GetDirectionAngleY_F);
    c.Static("GetDirFromAngle", &GetDirFromAngle);
    c.Static("safeAcos", &safeAcos);
    c.Static("GetRotateDirXZ", &GetRotateDirXZ);
    c.Static("Multiply", &Multiply);
    c.Static("DPointClassifyXZ", &DPointClassifyXZ);
    c.Static("PointInTriangleUpXZ", &PointInTriangleUpXZ);
    c.Static("FLT3TransformMat", &FLT3TransformMat);
    c.Static("IsFacingRight", &IsFacingRight);
    c.Static("DrawCircle", &DrawCircle);
    c.Static("DrawSector", &DrawSector);
    c.Static("DrawRectangle", &DrawRectangle);
    c.Static("DrawRectangle2D", &DrawRectangle2D);
}

bool RangeHelper::PointInCircle(const Vector3& _playerpos, const Vector3& _playerDir, const Vector3& _offset,
                                float _offsetangle, float _r, const Vector3& _targetpos, Transform* _t)
{
    const RangeFrame frame(_playerpos, _playerDir, _offset, _offsetangle);
    if (_t)
        DrawCircle(*_t, frame.origin, _r);
    return frame.Reaches(_targetpos, _r);
}

bool RangeHelper::CircleInCircle(const Vector3& _playerpos, const Vector3& _playerDir, const Vector3& _offset,
                                 float _offsetangle, float _r, const Vector3& _targetpos, float _target_r,
                                 Transform* _t, Transform* _p)
{
    const RangeFrame frame(_playerpos, _playerDir, _offset, _offsetangle);
    // Draws only when both transforms are given. The result of the test doesn't depend on it.
    if (_t && _p) {
        DrawCircle(*_t, frame.origin, _r);
        DrawCircle(*_p, _targetpos, _target_r);
    }
    // The circles meet when their centres are no further apart than both radii together; touching
    // counts.
    return frame.Reaches(_targetpos, _r + _target_r);
}

bool RangeHelper::PointInFan(const Vector3& _playerpos, const Vector3& _playerDir, const Vector3& _offsetpos,
                             float _offsetangle, float _r, float _fanangle, const Vector3& _targetpos, Transform* _t)
{
    const RangeFrame frame(_playerpos, _playerDir, _offsetpos, _offsetangle);
    if (_t)
        frame.DrawFan(*_t, _r, _fanangle);
    const Vector2 way = frame.WayTo(_targetpos);
    // Written as a negated comparison so that a NaN distance is rejected as well.
    if (!(way.Length() <= _r))
        return false;
    // The angle between axis and way, from 0 to pi on either side, so it is compared with half the
    // fan: a fan of 90 degrees reaches 45 to each side.
    const float offAxis = std::atan2(std::abs(CrossOf(frame.axis, way)), Dot(frame.axis, way));
    // The tip has no direction to measure and counts as inside whatever the fan's angle.
    return way == Vector2() || offAxis <= ConvertAngle(_fanangle) / 2 + onEdge;
}

bool RangeHelper::CircleInFan(const Vector3& _playerpos, const Vector3& _playerDir, const Vector3& _offsetpos,
                              float _offsetangle, float _r, float _target_r, float _fanangle, const Vector3& _targetpos,
                              Transform* _t, Transform* _p)
{
    const RangeFrame frame(_playerpos, _playerDir, _offsetpos, _offsetangle);
    if (_t && _p) {
        frame.DrawFan(*_t, _r, _fanangle);
        DrawCircle(*_p, _targetpos, _target_r);
    }
    // WayTo is already relative to the frame's origin, so the sector's tip is passed as (0, 0).
    return frame.Reaches(_targetpos, _r + _target_r) &&
           IsSectorDiskIntersect({}, frame.axis, ConvertAngle(_fanangle) / 2, _r, frame.WayTo(_targetpos), _target_r);
}

bool RangeHelper::PointInRect(const Vector3& _playerpos, const Vector3& _playerDir, const Vector3& _offsetpos,
                              float _offsetangle, float _w, float _h, const Vector3& _targetpos, Transform* _t)
{
    const RangeRectangle rectangle({_playerpos, _playerDir, _offsetpos, _offsetangle}, _w, _h);
    if (_t)
        rectangle.Draw(*_t);
    return rectangle.Contains(_targetpos);
}

bool RangeHelper::CircleInRect(const Vector3& _playerpos, const Vector3& _playerDir, const Vector3& _offsetpos,
                               float _offsetangle, float _w, float _h, const Vector3& _targetpos, float _target_r,
                               Transform* _t, Transform* _p)
{
    const RangeRectangle rectangle({_playerpos, _playerDir, _offsetpos, _offsetangle}, _w, _h);
    if (_t && _p) {
        rectangle.Draw(*_t);
        DrawCircle(*_p, _targetpos, _target_r);
    }
    auto isInCircle = [&](const Vector3& corner) {
        // Corners carry the height of the range, which is dropped before measuring.
        return foundation::VectorHelpers::GetXZ(corner - _targetpos).SquaredLength() <= _target_r * _target_r;
    };
    return rectangle.Contains(_targetpos) || std::ranges::any_of(rectangle.Corners(), isInCircle);
}

// `a` is the tip, `u` the axis, which must have length 1, `theta` half the opening in radians and
// `l` the radius; `c` and `r` are the disk. A disk out of reach is dismissed first, then one whose
// centre lies between the edges is accepted, and what is left is decided by its distance to the
// nearer edge.
bool RangeHelper::IsSectorDiskIntersect(Vector2 a, Vector2 u, float theta, float l, Vector2 c, float r)
{
    const Vector2 way = c - a;
    if (way.SquaredLength() > (l + r) * (l + r))
        return false;
    // Mirrored to one side of the axis, only one edge can be near.
    const Vector2 centre{Dot(u, way), std::abs(CrossOf(u, way))};
    const Vector2 edge{std::cos(theta), std::sin(theta)};
    // Compares cosines in place of angles. With `theta` at 45 degrees, `l` 5 and the centre at (1,
    // 3), 1 is less than 3.16 * 0.71 = 2.24, so the centre is outside the edges. The nearest point
    // of the edge is (2, 2), at a squared distance of 2: a radius of 1.5 hits, one of 1 doesn't.
    return centre.x > way.Length() * edge.x || SegmentPointSqrDistance({}, edge * l, centre) <= r * r;
}

float RangeHelper::SegmentPointSqrDistance(Vector2 x0, Vector2 u, Vector2 x)
{
    const float squaredLength = u.SquaredLength();
    // `u` is the way from `x0` to the other end, not that end itself. Clamping keeps the nearest
    // point on the segment, and a segment without length is treated as the point `x0`.
    const float along = squaredLength > 0 ? Clamp01(Dot(u, x - x0) / squaredLength) : 0;
    return (x - (x0 + u * along)).SquaredLength();
}

float RangeHelper::GetDirectionAngleY_F(const Vector3& dir)
{
    // Expects a level direction of length 1. The angle is 0 towards -z and grows by way of -x:
    // (-1, 0, 0) gives 1.57, (0, 0, 1) gives 3.14 and (1, 0, 0) gives 6.28 - 1.57 = 4.71. The arc
    // cosine alone can't tell the two sides apart, hence the test of x.
    const float angle = safeAcos(-dir.z);
    return dir.x > 0 ? static_cast<float>(6.2831853 - angle) : angle;
}

float RangeHelper::safeAcos(float x)
{
    // Rounding can leave a normalized component slightly beyond 1, for which std::acos would
    // return NaN.
    return x <= -1 ? pi : x >= 1 ? 0 : std::acos(x);
}

int RangeHelper::GetRotateDirXZ(const Vector3& curr, const Vector3& target)
{
    // 1 when `target` lies clockwise of `curr` seen from above, otherwise -1, also when both point
    // the same or opposite ways.
    return curr.z * target.x - curr.x * target.z > 0 ? 1 : -1;
}

float RangeHelper::Multiply(const Vector3& p1, const Vector3& p2, const Vector3& p0)
{
    // The cross product of the ways from `p1` to `p2` and to `p0` on the ground plane: twice the
    // area of their triangle, positive when `p0` lies to the left of the line.
    return (p2.x - p1.x) * (p0.z - p1.z) - (p2.z - p1.z) * (p0.x - p1.x);
}

int RangeHelper::DPointClassifyXZ(const Vector3& A, const Vector3& B, const Vector3& p, float Epsilon)
{
    // 2 is right of the line, 1 left and 0 on it. For A at the origin, B at (0, 0, 2) and p at (1,
    // 0, 1) the value is 2, so the result is 2. The value grows with the length of AB, so Epsilon
    // is not a plain distance.
    const float toTheRight = -Multiply(A, B, p);
    return toTheRight > Epsilon ? 2 : toTheRight < -Epsilon ? 1 : 0;
}

bool RangeHelper::PointInTriangleUpXZ(const Vector3& P0, const Vector3& P1, const Vector3& P2, const Vector3& P)
{
    // The corners must run clockwise seen from above; in the other order inner points lie to the
    // left and are refused. Points on an edge count as inside.
    auto isLeftOf = [&](const Vector3& from, const Vector3& to) { return Multiply(from, to, P) > 1e-6f; };
    return !isLeftOf(P0, P1) && !isLeftOf(P1, P2) && !isLeftOf(P2, P0);
}

Vector3 RangeHelper::FLT3TransformMat(const Vector3& v, const RMATRIX& m)
{
    // Treats `v` as a row vector with a fourth component of 1, so the fourth row of the matrix is
    // the shift.
    const Vector3 result{v.x * m._11 + v.y * m._21 + v.z * m._31 + m._41,
                         v.x * m._12 + v.y * m._22 + v.z * m._32 + m._42,
                         v.x * m._13 + v.y * m._23 + v.z * m._33 + m._43};
    const float w = v.x * m._14 + v.y * m._24 + v.z * m._34 + m._44;
    // A w of 0 would divide by zero, so the undivided result is returned then.
    return w != 0 ? result / w : result;
}

LineRenderer& RangeHelper::GetLineRenderer(Transform& t)
{
    // The transform's object keeps one line renderer, which later drawings reuse by replacing its
    // positions.
    LineRenderer& line = t.Object().GetOrAdd<LineRenderer>();
    line.startWidth = line.endWidth = 0.1f;
    return line;
}

void RangeHelper::DrawLine(Transform& t, const Vector3& start, const Vector3& end)
{
    GetLineRenderer(t).positions = {start, end};
}

void RangeHelper::DrawCircle(Transform& t, const Vector3& center, float radius)
{
    std::vector<Vector3>& points = GetLineRenderer(t).positions;
    const Vector3 spoke = t.Forward() * radius;
    points.clear();
    // 101 points at steps of 3.6 degrees: the last, at 360, falls on the first and closes the
    // ring. The spoke is the transform's own forward, so the ring is level only if that is.
    for (int i = 0; i <= 100; ++i)
        points.push_back(center + Quaternion::Euler(0, 3.6f * i, 0) * spoke);
}

void RangeHelper::DrawSector(Transform& t, const Vector3& center, float angle, float radius, const Vector3& dir)
{
    std::vector<Vector3>& points = GetLineRenderer(t).positions;
    // The first and last points stay at the centre, which gives the sector its two straight edges.
    points.assign(100, center);
    // The arc begins half the angle to the left of `dir`, at -45 for an angle of 90. `dir` must
    // have length 1 for the radius to hold.
    for (int i = 1; i < 99; ++i)
        points[i] += Quaternion::Euler(0, angle / 100 * (i - 1) - angle / 2, 0) * dir * radius;
}

void RangeHelper::DrawRectangle(Transform& t, const Vector3& pos1, const Vector3& pos2, const Vector3& pos3,
                                const Vector3& pos4)
{
    // The first corner is repeated to close the outline.
    GetLineRenderer(t).positions = {pos1, pos2, pos3, pos4, pos1};
}

void RangeHelper::DrawRectangle2D(Transform& t, float distance, float length, float width)
{
    const Vector3 position = t.Position();
    // Mirrors the rectangle to the side that the transform faces. From x = 10 with a distance of 1
    // and a length of 3 it spans 11 to 14 facing right and 9 to 6 facing left.
    const float side = IsFacingRight(t) ? 1 : -1;
    const float nearX = position.x + side * distance;
    const float farX = nearX + side * length;
    // `width` is measured upwards here, centred on the transform's height, and the outline lies in
    // the plane z = 0.
    const float top = position.y + width / 2;
    const float bottom = position.y - width / 2;
    DrawRectangle(t, {nearX, top, 0}, {farX, top, 0}, {farX, bottom, 0}, {nearX, bottom, 0});
}

}   // namespace skills
