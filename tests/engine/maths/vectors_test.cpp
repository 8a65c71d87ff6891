/*
 * Checks vectors, rotations, matrices, frustums and simple shapes against results that can be
 * worked out by hand. The world is left-handed, with +x right, +y up and +z forward, while a
 * camera looks along -z in its own space. ExpectNear compares with a tolerance; Identical is used
 * where a result must be exactly the goal or zero, because == on vectors forgives small
 * differences itself. Many cases are degenerate ones, such as zero lengths, opposite directions
 * and flat scales, where a plain formula would divide by zero.
 */
#include "engine/maths/geometry.h"

#include <gtest/gtest.h>

#include <limits>

using namespace engine;

// How a failed comparison prints them: with all their digits.
namespace engine {
// The test library finds PrintTo through the namespace of its argument, so these two must be in
// engine and not in the unnamed namespace below.
void PrintTo(const Vector3& v, std::ostream* out)
{
    *out << v.x << " " << v.y << " " << v.z;
}
void PrintTo(const Quaternion& q, std::ostream* out)
{
    *out << q.x << " " << q.y << " " << q.z << " " << q.w;
}
}   // namespace engine

namespace {

// A NaN in either vector fails too, since no comparison with NaN is true.
void ExpectNear(const Vector3& a, const Vector3& b, float tolerance = 1e-5f)
{
    EXPECT_LT(Distance(a, b), tolerance) << testing::PrintToString(a) << " against " << testing::PrintToString(b);
}

TEST(Vectors, AreEqualWithinTheirTolerance)
{
    // The tolerance lies between the two cases: 0.000009 apart is equal, 0.00002 apart isn't.
    EXPECT_TRUE((Vector3{1, 2, 3} == Vector3{1, 2, 3.000009f}));
    EXPECT_FALSE((Vector3{1, 2, 3} == Vector3{1, 2, 3.00002f}));
    EXPECT_FALSE(Identical(Vector3{1, 2, 3}, Vector3{1, 2, 3.000009f}));
    const float nan = std::numeric_limits<float>::quiet_NaN();
    EXPECT_FALSE((Vector3{nan, 0, 0} == Vector3{nan, 0, 0}));
}

TEST(Vectors, OfNoLengthNormalizeToZero)
{
    // A vector this short counts as having no direction, while one of 0.00002 is still normalized.
    EXPECT_TRUE(Identical(Vector3{0, 9e-6f, 0}.Normalized(), {}));
    ExpectNear(Vector3{0, 2e-5f, 0}.Normalized(), Vector3::Up());
    EXPECT_EQ(Angle(Vector3{}, Vector3::Up()), 0);
    EXPECT_FLOAT_EQ(Angle(Vector3::Up(), Vector3{0, -2, 0}), 180);
    // The angle has no sign: a turn to the right gives 45 as well.
    EXPECT_FLOAT_EQ(Angle(Vector2{1, 0}, Vector2{1, -1}), 45);
}

TEST(Vectors, BlendsEndAtTheGoalExactly)
{
    // Near 1e7 floats are a whole 1 apart, so adding the difference to the start would lose the
    // 0.1. At the end the goal itself has to be returned.
    const Vector3 goal{0.1f, 0.7f, 1e-7f};
    EXPECT_TRUE(Identical(Lerp(Vector3{1e7f, 3, 3}, goal, 1), goal));
    EXPECT_TRUE(Identical(Lerp(Vector3{1e7f, 3, 3}, goal, 5), goal));
    EXPECT_TRUE(Identical(SphericalLerp({3, 0, 4}, goal, 1), goal));
    // The goal is about 0.71 away, so a step of 1 lands on it instead of passing it.
    EXPECT_TRUE(Identical(MoveTowards(Vector3{0, 0, 0}, goal, 1), goal));
    ExpectNear(MoveTowards(Vector3{0, 0, 0}, Vector3{0, 0, 9}, 2), {0, 0, 2});
}

TEST(Vectors, BlendAlongTheArc)
{
    const float half = std::sqrt(0.5f);
    // The direction runs along the arc while the length blends evenly: from 1 to 3, halfway is
    // length 2 at 45 degrees. Parallel vectors and a zero vector have no arc and blend straight,
    // 10 and 730 to 370. A weight of -1 is held at 0.
    const struct
    {
        Vector3 from, to;
        float t;
        Vector3 expected;
    } cases[] = {
        {{1, 0, 0}, {0, 0, 3}, 0.5f, {2 * half, 0, 2 * half}},
        {{0, 0, 10}, {0, 0, 730}, 0.5f, {0, 0, 370}},   // Euler angles taken as a vector: two full turns
        {{0, 0, 2}, {0, 0, 0}, 0.5f, {0, 0, 1}},
        {{0, 0, 1}, {0, 0, -1}, -1, {0, 0, 1}},
    };
    for (const auto& c : cases)
        ExpectNear(SphericalLerp(c.from, c.to, c.t), c.expected, 1e-4f);

    // Opposite directions have no shortest arc: horizontal ones stay horizontal, others stay unit vectors.
    const Vector3 turned = SphericalLerp({0.6f, 0, 0.8f}, {-0.6f, 0, -0.8f}, 0.5f);
    EXPECT_EQ(turned.y, 0);
    EXPECT_FLOAT_EQ(turned.Length(), 1);
    EXPECT_NEAR(SphericalLerp({0, 1, 0}, {0, -1, 0}, 0.5f).y, 0, 1e-6f);
}

TEST(Vectors, TurnWithoutOvershoot)
{
    // The step is given in degrees. Half a radian stops on the way; 10 radians are more than the
    // right angle between the two, so the turn ends at the goal.
    ExpectNear(RotateTowards(Vector3{1, 0, 0}, Vector3{0, 0, 1}, 0.5f * RadToDeg), {std::cos(0.5f), 0, std::sin(0.5f)});
    ExpectNear(RotateTowards(Vector3{1, 0, 0}, Vector3{0, 0, 1}, 10 * RadToDeg), {0, 0, 1});
    // A zero goal has no direction to turn to, so the vector stays.
    ExpectNear(RotateTowards(Vector3{1, 0, 0}, Vector3{0, 0, 0}, 10), {1, 0, 0});

    Vector3 forward{0, 0, 5}, up{0, 2, 2};
    // Changes both in place. Forward keeps its direction; up loses its part along forward, (0, 2,
    // 2) to (0, 2, 0), and then becomes a unit vector.
    Orthonormalize(forward, up);
    ExpectNear(forward, {0, 0, 1});
    ExpectNear(up, {0, 1, 0});
    // Now nothing of up is left after that step, so some other perpendicular has to be found.
    up = forward;
    Orthonormalize(forward, up);
    EXPECT_NEAR(Dot(forward, up), 0, 1e-6f);
    EXPECT_NEAR(up.Length(), 1, 1e-6f);
}

TEST(Vectors, AsText)
{
    // One decimal, with halves going away from zero. A value that rounds to zero loses its minus
    // sign, and large ones are written without an exponent.
    EXPECT_EQ(ToText(Vector3{1, -2.25f, 0.35f}), "(1.0, -2.3, 0.4)");
    EXPECT_EQ(ToText(Vector2{-0.01f, 1e7f}), "(0.0, 10000000.0)");
}

TEST(Rotations, FollowTheLeftHandedWorld)
{
    // Fixes the sense of the turns: about y forward goes to the right, about x it goes down, about
    // z right goes up.
    ExpectNear(Quaternion::Euler(0, 90, 0) * Vector3::Forward(), Vector3::Right());
    ExpectNear(Quaternion::Euler(90, 0, 0) * Vector3::Forward(), {0, -1, 0});
    ExpectNear(Quaternion::Euler(0, 0, 90) * Vector3::Right(), Vector3::Up());
    const Quaternion one = Quaternion::Euler(20, 30, 40);
    // The right factor is applied first, so Euler angles turn about z, then x, then y.
    const Quaternion inTurn = Quaternion::Euler(0, 30, 0) * Quaternion::Euler(20, 0, 0) * Quaternion::Euler(0, 0, 40);
    EXPECT_EQ(one, inTurn);
    ExpectNear(Inverse(one) * (one * Vector3{1, 2, 3}), {1, 2, 3});
}

TEST(Rotations, SurviveAsEulerAngles)
{
    // At and near 90 degrees up or down, different angles describe the same rotation, and 135
    // comes back as another triple. That is why the rotations are compared and not the angles.
    for (float x : {-90.0f, -89.99f, -30.0f, 0.0f, 45.0f, 89.999f, 90.0f, 135.0f}) {
        for (float y = 0; y < 360; y += 37) {
            for (float z : {0.0f, 100.0f, 359.0f}) {
                const Quaternion rotation = Quaternion::Euler(x, y, z);
                const Vector3 angles = rotation.EulerAngles();
                EXPECT_LT(Angle(Quaternion::Euler(angles), rotation), 0.002f) << x << " " << y << " " << z;
                for (float angle : {angles.x, angles.y, angles.z})
                    EXPECT_TRUE(angle >= 0 && angle < 360) << angle;
            }
        }
    }
    // Straight down y and z turn about the same axis; the whole turn is given to y and z comes out
    // as 0.
    ExpectNear(Quaternion::Euler(90, 70, 0).EulerAngles(), {90, 70, 0}, 1e-3f);
    ExpectNear(Quaternion::Euler(350, 200, 0).EulerAngles(), {350, 200, 0}, 1e-3f);
    // A default quaternion isn't the identity. It must give zero angles rather than NaN and equal
    // itself, which a test by dot product alone would deny.
    EXPECT_TRUE(Identical(Quaternion{}.EulerAngles(), {}));
    EXPECT_EQ(Quaternion{}, Quaternion{});
    EXPECT_FALSE(Quaternion{} == Quaternion::Identity());
}

TEST(Rotations, LookWhereTheyAreTold)
{
    const Quaternion before = Quaternion::Euler(1, 2, 3);
    // A zero direction can't be looked along, so the third argument comes back.
    EXPECT_EQ(Quaternion::LookRotation({}, Vector3::Up(), before), before);
    // Among them are straight up and down, which are parallel to the default hint for up, and one
    // hardly beside it. The pairs below also include opposite directions, where the axis of the
    // half turn isn't determined.
    const Vector3 directions[] = {{0, 0, 1}, {0, 0, -1}, {-1, 0, 0}, {3, -4, 5}, {0, 1, 0}, {0, -1, 0}, {1e-4f, 9, 0}};
    for (const Vector3& direction : directions) {
        const Quaternion look = Quaternion::LookRotation(direction);
        ExpectNear(look * Vector3::Forward(), direction.Normalized());
        EXPECT_GE((look * Vector3::Up()).y, -1e-5f);
        for (const Vector3& from : directions)
            ExpectNear(Quaternion::FromTo(from, direction) * from.Normalized(), direction.Normalized(), 1e-4f);
    }
    // Hardly off the hint, where a plain cross product has lost most of its digits.
    const Vector3 hint{0.3f, 0.5f, 0.7f}, close{0.3f, 0.50005f, 0.7f};
    ExpectNear(Quaternion::LookRotation(close, hint) * Vector3::Forward(), close.Normalized());
}

TEST(Rotations, BlendTheShorterWay)
{
    // The shorter way is 40 degrees across 0. A quarter of it, like a step of 10 degrees, ends at
    // 0, and half of it at 10.
    const Quaternion a = Quaternion::Euler(0, 350, 0), b = Quaternion::Euler(0, 30, 0);
    ExpectNear(Slerp(a, b, 0.25f) * Vector3::Forward(), Vector3::Forward());
    ExpectNear(Lerp(a, b, 0.5f) * Vector3::Forward(), Quaternion::Euler(0, 10, 0) * Vector3::Forward());
    ExpectNear(RotateTowards(a, b, 10) * Vector3::Forward(), Vector3::Forward());
    // The step is larger than the 40 degrees left, so it stops at the goal.
    EXPECT_EQ(RotateTowards(a, b, 90), b);
    EXPECT_NEAR(Angle(a, b), 40, 1e-4f);
}

TEST(Matrices, ComposeAndInvert)
{
    const Matrix parent = Matrix::TRS({1, 2, 3}, Quaternion::Euler(0, 90, 0), {2, 3, 4});
    // Scaled first, then turned, then moved: (0, 0, 1) to (0, 0, 4) to (4, 0, 0) to (5, 2, 3).
    ExpectNear(parent.TransformPoint({0, 0, 1}), {5, 2, 3});
    // A vector is scaled and turned but not moved.
    ExpectNear(parent.TransformVector({1, 0, 0}), {0, 0, -2});

    // Uneven scale below a turned parent shears: only the whole matrix tells the truth.
    const Matrix world = parent * Matrix::TRS({0, 0, 5}, Quaternion::Euler(30, 40, 50), {1, 2, 1});
    const Vector3 point{0.5f, -1, 2};
    ExpectNear(world.AffineInverse().TransformPoint(world.TransformPoint(point)), point, 1e-4f);
    ExpectNear(world.Inverse().TransformPoint(world.TransformPoint(point)), point, 1e-4f);
    // Neither matrix can be inverted, the second because the product of its scales is about 1e-42.
    // The inverse then sends the point to zero instead of to infinity.
    for (const Vector3& scale : {Vector3{1, 0, 1}, Vector3{1e-14f, 1e-14f, 1e-14f}}) {
        const Matrix flat = Matrix::TRS({1, 2, 3}, Quaternion::Identity(), scale);
        EXPECT_TRUE(Identical(flat.Inverse().TransformPoint(point), {}));
        EXPECT_TRUE(Identical(flat.AffineInverse().TransformPoint(point), {}));
    }
}

TEST(Matrices, ProjectWhatACameraSees)
{
    // A camera at (0, 1, 0) that looks along +x.
    const Matrix view = Matrix::View({0, 1, 0}, Quaternion::Euler(0, 90, 0));
    // With 90 degrees in height and twice that width, the view at distance d reaches d up and down
    // and 2d to either side.
    const Matrix projection = Matrix::Perspective(90, 2, 1, 11);
    // What is ahead of the camera has a negative z in its space.
    ExpectNear(view.TransformPoint({5, 1, 0}), {0, 0, -5});
    // Depth runs from -1 on the near plane to 1 on the far one. The second point is 11 ahead, 11
    // up and 22 to the right, which is -z here: the far upper right corner.
    ExpectNear((projection * view).ProjectPoint({1, 1, 0}), {0, 0, -1});
    ExpectNear((projection * view).ProjectPoint({11, 12, -22}), {1, 1, 1}, 1e-4f);

    const auto corners = FrustumCorners(projection * view);
    // Number 0 is the lower left near corner, 1 the upper left near one and 6 the upper right far
    // one.
    ExpectNear(corners[0], {1, 0, 2}, 1e-4f);
    ExpectNear(corners[1], {1, 2, 2}, 1e-4f);
    ExpectNear(corners[6], {11, 12, -22}, 1e-3f);

    const Frustum frustum(projection * view);
    // The view begins 1 ahead of the camera, so a sphere around the camera has to be larger than
    // that to reach it.
    EXPECT_TRUE(frustum.Touches(Sphere{{0, 1, 0}, 1.5f}));
    EXPECT_FALSE(frustum.Touches(Sphere{{0, 1, 0}, 0.9f}));
    EXPECT_FALSE(frustum.Touches(Sphere{{5, 20, 0}, 2}));
    // At distance 5 the view ends at y = 6. The box reaches down to 20 - 14.1 = 5.9 and touches
    // it; the next one ends at 6.1 and doesn't.
    EXPECT_TRUE(frustum.Touches(Bounds{{5, 20, 0}, {0, 14.1f, 0}}));
    EXPECT_FALSE(frustum.Touches(Bounds{{5, 20, 0}, {0, 13.9f, 0}}));

    const Matrix flat = Matrix::Orthographic(-2, 2, -1, 1, -1000, 1000);
    ExpectNear(flat.ProjectPoint({2, -1, 0}), {1, -1, 0});
    // Angles that give no sensible view must still not bring infinity or NaN into the matrix.
    for (float fieldOfView : {0.0f, -60.0f, 180.0f, 1e9f})
        EXPECT_TRUE(std::isfinite(Matrix::Perspective(fieldOfView, 1, 1, 2).m[0]));
}

TEST(Matrices, ClipAtAnySlope)
{
    // A mirror's plane, 4 ahead of the camera and sloping by 45 degrees; what lies beyond it is drawn.
    const Plane plane = Plane::Through({0, 0, -4}, Vector3{0, 1, -1}.Normalized());
    const Vector3 n = plane.normal;
    const Matrix clipped = Matrix::Perspective(60, 1, 0.3f, 100).ClippedAt({n.x, n.y, n.z, plane.distance});
    for (const Vector3& point : {Vector3{0, 0, -5}, Vector3{1, 2, -4}, Vector3{0, -1, -4}, Vector3{0, 0, -3}}) {
        // The plane takes the place of the near plane, so depth -1 lies on it. The first two
        // points are beyond it and the last two in front.
        EXPECT_EQ(clipped.ProjectPoint(point).z > -1, plane.DistanceTo(point) > 0) << ToText(point);
        EXPECT_LT(clipped.ProjectPoint(point).z, 1);
    }
}

TEST(Shapes, KnowTheirEdges)
{
    // Left 1, bottom 2, width 3, height 4. The low edges belong to it; the high ones, x = 4 and y
    // = 6, don't.
    const Rect rect{1, 2, 3, 4};
    EXPECT_TRUE(rect.Contains({1, 2}));
    EXPECT_FALSE(rect.Contains({4, 3}));
    EXPECT_FALSE(rect.Contains({2, 6}));
    // A negative height isn't turned round, so a point between the two edges isn't inside.
    EXPECT_FALSE((Rect{1, 6, 3, -4}.Contains({2, 4})));

    // A center and half sizes, so it runs from -1 to 1.
    Bounds box{{0, 0, 0}, {1, 1, 1}};
    box.Grow(Vector3{3, 0, 0});
    EXPECT_EQ(box, Bounds::FromMinMax({-1, -1, -1}, {3, 1, 1}));
    box.Grow(Bounds{{0, -4, 0}, {0, 1, 0}});
    // A corner of the grown box: unlike a Rect, a box contains its upper edges.
    EXPECT_TRUE(box.Contains({3, -5, 1}));
    EXPECT_FALSE(box.Contains({3.1f, 0, 0}));
    const Matrix turned = Matrix::TRS({10, 0, 0}, Quaternion::Euler(0, 90, 0), {1, 1, 2});
    // Doubling z puts the center at (0, 0, 2) with half sizes 1, 2, 6. The turn swaps x and z, and
    // the move of 10 puts the center at x = 12.
    EXPECT_EQ((Bounds{{0, 0, 1}, {1, 2, 3}}.Transformed(turned)), (Bounds{{12, 0, 0}, {6, 2, 1}}));
}

TEST(Shapes, RaysMeetPlanesAheadAndBehind)
{
    const Plane ground = Plane::Through({0, 2, 0}, Vector3::Up());
    float distance = -1;
    EXPECT_TRUE(Raycast(ground, {{0, 5, 0}, {0, -1, 0}}, distance));
    EXPECT_FLOAT_EQ(distance, 3);
    // No hit, but the distance still says why: negative when the plane lies behind, 0 when the ray
    // runs along it.
    EXPECT_FALSE(Raycast(ground, {{0, 5, 0}, {0, 1, 0}}, distance));
    EXPECT_FLOAT_EQ(distance, -3);
    EXPECT_FALSE(Raycast(ground, {{0, 5, 0}, {1, 0, 0}}, distance));
    EXPECT_EQ(distance, 0);
}

}   // namespace
