/*
 * Answers questions about the ground from three borrowed sources: the floor map for sampled
 * heights, the colliders for heights measured downwards, and the navigation for where one may
 * walk. The setters store them in pointers that the height and walk queries read. Heights build on
 * each other: a cell is blended, a map with two floors may consult the colliders, and an entity's
 * last floor keeps it under a deck. The movement correction probes walkability at those heights,
 * step by step. The direction codes and small formulas share none of this state.
 */
#include "foundation/movement/ec_utility.h"

#include "engine/core/frame.h"
#include "engine/files/text.h"
#include "engine/maths/geometry.h"
#include "foundation/maths/vector_extension.h"
#include "foundation/movement/x_physics_config.h"

#include <utility>

namespace foundation {

namespace {

constinit const FloorMap noFloorMap;
const GroundColliders noColliders;
const Navigation noNavigation;

// Never null: the setters put the empty objects above in place of null, so the functions below
// dereference without a test.
const FloorMap* floorMap = &noFloorMap;
const GroundColliders* colliders = &noColliders;
const Navigation* navigation = &noNavigation;

constexpr float fInvInter2 = 10430.378f;   // 32768 / pi
constexpr float fInvInter = 9.58738e-5f;   // pi / 32768
constexpr int maxStepsAFrame = 100;        // units that an entity may move at once
constexpr float maxStepsAWay = 300000;     // more than across any map: a longer way is never free

/// The ground direction at an angle from +x towards +z, in radians.
Vector3 DirectionAt(float angle)
{
    return {std::cos(angle), 0, std::sin(angle)};
}

/// Blends the four samples around a place in the cell (ix, iz). Beyond the last row and column their heights go on.
[[gnu::noinline]] float HeightInAnyCell(const Floor& floor, int ix, int iz, float rx, float rz)
{
    // In 64 bits: the counts come from a file.
    const std::int64_t columns = floor.widthLength, rows = floor.heightLength;
    auto at = [&](std::int64_t i, std::int64_t j) {
        // Samples lie column after column: with 4 rows, column 1 and row 2 is sample 1 * 4 + 2 =
        // 6. The clamping repeats the last column and row beyond the edge. An index too large for
        // an int reads as 0.
        const std::int64_t index = std::min(i, columns - 1) * rows + std::min(j, rows - 1);
        return std::in_range<int>(index) ? floor.GetContentAt(static_cast<int>(index)) : 0;
    };
    return ECUtility::BilinearLerp(at(ix, iz), at(ix + 1, iz), at(ix, iz + 1), at(ix + 1, iz + 1), rx, rz);
}

/// The same, without a call in the usual case: a cell inside a floor of floats.
inline float HeightInCell(const Floor& floor, int ix, int iz, float rx, float rz)
{
    const std::int64_t rows = floor.heightLength, first = ix * rows + iz;
    // The farthest of the four corners has index first + rows + 1, so this one test covers them
    // all. A floor without plain floats has size 0 here and takes the slower path.
    if (ix + 1 >= floor.widthLength || iz + 1 >= rows || first + rows + 1 >= std::ssize(floor.plainHeights))
        return HeightInAnyCell(floor, ix, iz, rx, rz);
    const float* h = &floor.plainHeights[first];
    return ECUtility::BilinearLerp(h[0], h[rows], h[1], h[rows + 1], rx, rz);
}

bool IsFree(float x, float z)
{
    return navigation->exp_GetPixel(x, z);
}

/// Whether a step of at most a unit is free. Where it enters another cell, the cells on both sides of it must be, too.
bool IsStepFree(const Vector3& from, const Vector3& to)
{
    const bool sameX = std::trunc(from.x) == std::trunc(to.x);
    const bool sameZ = std::trunc(from.z) == std::trunc(to.z);
    if (!IsFree(to.x, to.z))
        return false;
    if (sameX && sameZ)
        return true;
    if (!IsFree(from.x, from.z))
        return false;
    // A diagonal step passes a corner, so both cells that share this corner must be free, or the
    // step would squeeze between two blocked ones.
    if (!sameX && !sameZ)
        return IsFree(to.x, from.z) && IsFree(from.x, to.z);
    // The offset is one unit across the direction of the step. From (2.8, 5.5) to (3.3, 5.5) z
    // keeps its cell, so x is 0 and z is 1, and the places tested have z 4.5 and 6.5.
    const float x = sameX ? 1 : 0;
    const float z = 1 - x;
    return IsFree(to.x + x, to.z + z) && IsFree(to.x - x, to.z - z) && IsFree(from.x + x, from.z + z) &&
           IsFree(from.x - x, from.z - z);
}

}   // namespace

void ECUtility::SetFloorMap(const FloorMap* map)
{
    floorMap = map ? map : &noFloorMap;
}

void ECUtility::SetGroundColliders(const GroundColliders* ground)
{
    colliders = ground ? ground : &noColliders;
}

void ECUtility::SetNavigation(const Navigation* library)
{
    navigation = library ? library : &noNavigation;
}

int ECUtility::CompressDirH2(float x, float z)
{
    // Straight along +z the angle is pi / 2, which becomes about 16384.
    return Narrow<int>(std::atan2(z, x) * fInvInter2);
}

Vector3 ECUtility::DecompressDirH2(int nDir)
{
    return DirectionAt(static_cast<float>(nDir) * fInvInter);
}

std::uint8_t ECUtility::CompressDirH(float x, float z)
{
    // Directions nearly parallel to z are answered directly: a quarter turn is 64, three quarters
    // are 192. A zero vector gives 192, too.
    if (std::abs(x) < 1e-5f)
        return z > 0 ? 64 : 192;
    // The two factors multiply to 256 / 360, from radians by way of degrees to steps.
    return Narrow<std::uint8_t>(std::atan2(z, x) * 57.29578f * 0.7111111f);
}

Vector3 ECUtility::DecompressDirH(std::uint8_t byDir)
{
    return DirectionAt(byDir * 1.40625f * DegToRad);
}

Vector3 ECUtility::DecompressDir(std::uint16_t dir0, std::uint16_t dir1)
{
    const float fromUp = dir1 * (360.0f / 65536) * DegToRad;
    // The sine shortens the ground part so that the whole has length 1: a dir1 of 16384 is 90
    // degrees from up, hence level, and 0 is straight up.
    Vector3 direction = DirectionAt(dir0 * (360.0f / 65536) * DegToRad) * std::sin(fromUp);
    direction.y = std::cos(fromUp);
    return direction;
}

std::int16_t ECUtility::FLOATTOFIX8(float x)
{
    // The added half rounds positive numbers to the nearest step: 0.999 becomes 256.244 and then
    // 256.
    return Narrow<std::int16_t>(x * 256 + 0.5f);
}

float ECUtility::GetNavMeshHeightInQ7(const Vector3& vPos, bool forceGetTopHeight)
{
    if (floorMap->empty())
        return 0;
    const Floor* top = floorMap->back();
    const float fx = (vPos.x - top->initPos.x) / top->gridSize.x;
    const float fz = (vPos.z - top->initPos.y) / top->gridSize.y;
    // Written so that not-a-number fails as well, which keeps it from the conversions to int
    // below. Places up to one cell before the origin still pass; truncation puts them in cell 0
    // with a negative fraction, which carries the slope on outwards.
    const bool isInside = fx > -1 && fx < top->widthLength && fz > -1 && fz < top->heightLength;
    if (!isInside)
        return 0;

    const int ix = static_cast<int>(fx);
    const int iz = static_cast<int>(fz);
    const float height = HeightInCell(*top, ix, iz, fx - ix, fz - iz);
    if (!HasTwoFloors() || forceGetTopHeight)
        return height;
    // Cell and fraction come from the top floor's grid, so both floors must share their origin and
    // cell size.
    const float lower = HeightInCell(*floorMap->front(), ix, iz, fx - ix, fz - iz);
    // Only floors at least 0.1 apart are worth a query of the colliders; closer ones count as one,
    // with the top height.
    return FloatExtension::IsGreaterOrEqual(height - lower, 0.1f) ? GetNavMeshHeight(vPos) : height;
}

bool ECUtility::HasTwoFloors()
{
    return floorMap->size() == 2;
}

float ECUtility::FloorBelow(const GroundedEntity& entity, const Vector3& vPos)
{
    const float floor = GetNavMeshHeightInQ7(vPos);
    const float lastFloor = IsBelow(vPos, floor) ? entity.LastFloor() : GroundedEntity::AnyFloor;
    // With a deck at 5 and a point at y 3, the terrain query starts at 7 and can find the deck. If
    // the last floor was 0, asking again from there starts at 4, beneath the deck.
    return lastFloor < vPos.y ? GetNavMeshHeightInQ7({vPos.x, lastFloor, vPos.z}) : floor;
}

float ECUtility::GetTerrainHeight(const Vector3& vPos, float /*fRadius*/, float POINT_HIGHER_Y)
{
    const float height = colliders->TerrainBelow({vPos.x, vPos.y + POINT_HIGHER_Y, vPos.z}, 400).value_or(0);
    return FloatExtension::IsGreater(height, 0) ? height : 0;
}

float ECUtility::GetSupportPlaneHeight(const Vector3& vPos, float fRadius)
{
    const float reach = vPos.y + (fRadius == 0 ? 100 : 50);
    return colliders->SupportBelow(vPos, fRadius, reach, SupportPlaneRaycastMask).value_or(0);
}

// The corrected mark is set whenever the entity is placed, even if its height was right already;
// every refusal returns the position unmarked.
CorrectedPosition ECUtility::ToGround(const GroundedEntity* ecCom, const Vector3& nowPos, float touchHeight,
                                      bool ifInValidThenToPrePoint)
{
    if (!ecCom) {
        Log::Error("On ToGround: 有一个单位不存在ECObjectComponent组件!");
        return {nowPos};
    }
    const float y = GetNavMeshHeightInQ7(nowPos) + touchHeight;
    if (ifInValidThenToPrePoint && !navigation->is_valid_point(nowPos.x, y, nowPos.z))
        return {nowPos};
    if (ecCom->IsCharging())
        return {nowPos};
    return {{nowPos.x, y, nowPos.z}, true};
}

CorrectedPosition ECUtility::ApplyToCorrectPosition(const GroundedEntity* ecCom, const Vector3& prePos,
                                                    const Vector3& testPos, bool targanMoveWhenHitTerr)
{
    if (!ecCom) {
        Log::Error("On ApplyToCorrectPosition: 有一个单位不存在ECObjectComponent组件!");
        return {prePos};
    }
    const float maxRise =
        (ecCom->IsBoss ? XPhysicsConfig::boss_max_height_rate : 1) * XPhysicsConfig::max_relative_height;
    // Lifts what is below the floor and lowers what is too high: with floor 2 and a rise of 3, a y
    // of 1 becomes 2, 4 stays, and 9 becomes 5.
    auto aboveFloor = [maxRise](const Vector3& p, float floor) {
        return Vector3{p.x, p.y < floor ? floor : std::min(p.y, floor + maxRise), p.z};
    };
    auto isWalkable = [ecCom](const Vector3& p) { return navigation->is_valid_point(p.x, FloorBelow(*ecCom, p), p.z); };

    // A long way is walked unit by unit, as far as it is walkable; what is left goes from `from` to `to`.
    Vector3 from = prePos;
    Vector3 to = testPos;
    if (DistH(prePos, testPos).Length() > 1) {
        const Vector3 step = (testPos - prePos).Normalized();
        for (int steps = 1;; ++steps) {
            // After 99 free steps the walk gives up and returns the place reached, without fitting
            // its height to the floor.
            if (steps == maxStepsAFrame) {
                Log::Error("有单位尝试在一帧内移动超过 " + std::to_string(maxStepsAFrame) + " 的距离，请检查逻辑！");
                return {from};
            }
            // A way of 2.5 units takes two steps and leaves the last half unit, from 2 to 2.5, to
            // the code below.
            if (Distance(from, testPos) <= 1)
                break;
            const Vector3 next = from + step;
            if (!isWalkable(next)) {
                // The wall lies within this one step, so the ray below need only cover it.
                to = next;
                break;
            }
            from = next;
        }
    }
    const float floor = FloorBelow(*ecCom, to);
    // A walkable end needs no ray. The result isn't marked as corrected, even if its height was
    // changed.
    if (navigation->is_valid_point(to.x, floor, to.z))
        return {aboveFloor(to, floor)};

    Vector3 hit = from;
    Vector3 normal;
    navigation->raynormaltest(from, to, hit, normal);
    if (targanMoveWhenHitTerr) {
        // A little off the wall and on along it, to the place nearest to where the entity wanted to go.
        const Vector3 start = hit + normal * 0.05f;
        const Vector3 direction = (to - from).Normalized();
        // Removes the part of the direction that points into the wall. For (0.6, 0, 0.8) against
        // the normal (0, 0, -1) the product is -0.8, which leaves (0.6, 0, 0), or (1, 0, 0) at
        // full length.
        const Vector3 along = (direction - normal * Dot(direction, normal)).Normalized();
        navigation->raynormaltest(start, start + along * Dot(to - start, along), hit, normal);
    }
    // The ray's result is checked again at its own floor height; if it fails, the entity stays at
    // the last place reached.
    if (!isWalkable(hit))
        hit = from;
    // Restores the wanted height, so that a wall stops the movement on the ground but not the
    // climb or fall.
    hit.y = to.y;
    return {aboveFloor(hit, FloorBelow(*ecCom, hit)), true};
}

bool ECUtility::QueryCollideWithTargetInRange(const Transform& self, const Transform& target,
                                              const UnitShape& targetShape, float queryRadius)
{
    if (targetShape.shapeType == ShapeType::Circle) {
        const float reach = targetShape.radius + queryRadius;
        // Squares are compared, which saves the root; the tolerance thus applies to squares, too.
        const float distance = DistH(self.Position(), target.Position()).SquaredLength();
        return FloatExtension::IsLessOrEqual(distance, reach * reach);
    }
    // In the target's own space its rectangle is upright and centred on 0: width 2 and length 4
    // span x from -1 to 1 and z from -2 to 2.
    const Vector3 center = target.InverseTransformPoint(self.Position());
    const Rect ground{-targetShape.width / 2, -targetShape.length / 2, targetShape.width, targetShape.length};
    return ground.Touches(VectorHelpers::GetXZ(center), queryRadius);
}

bool ECUtility::CheckLinePointAvailable(const Vector3& vStart, const Vector3& vEnd, Vector3& stoppoint)
{
    const Vector3 start = Vector3Extension::RemoveY(vStart);
    const Vector3 end = Vector3Extension::RemoveY(vEnd);
    const float length = 2 * Distance(start, end);   // in steps of half a unit
    Vector3 last = start;
    // For 3 units the length is 6, so the points at 0.5 to 2.5 are tested but not the end itself.
    // The cap bounds the loop for huge distances, which the last line then refuses.
    for (int i = 1; i < Narrow<int>(std::min(length, maxStepsAWay)); ++i) {
        const Vector3 next = Lerp(start, end, i / length);
        if (!IsStepFree(last, next))
            return false;
        stoppoint = last = next;
    }
    return length <= maxStepsAWay;
}

bool ECUtility::CheckArcPointAvailable(const Vector3& vStart, const Vector3& vEnd, const Vector3& vAxis)
{
    const Vector3 start = DistH(vAxis, vStart);
    const Vector3 end = DistH(vAxis, vEnd);
    // Radius times angle gives the arc's length, so steps are about a whole unit here: radius 10
    // and 90 degrees make 15.7, and 14 points are tested.
    const float length = start.Length() * Angle(start, end) * DegToRad;
    Vector3 last = vStart;
    for (int i = 1; i < Narrow<int>(std::min(length, maxStepsAWay)); ++i) {
        const Vector3 next = vAxis + SphericalLerp(start, end, i / length);
        if (!IsStepFree(last, next))
            return false;
        last = next;
    }
    return length <= maxStepsAWay;
}

bool ECUtility::Clockwise(const Vector3& fiduciary, const Vector3& relativity)
{
    return Clockwise(VectorHelpers::GetXZ(fiduciary), VectorHelpers::GetXZ(relativity));
}

bool ECUtility::Clockwise(Vector2 fiduciary, Vector2 relativity)
{
    // Forward (0, 1) and right (1, 0) give 1, hence clockwise. Parallel and opposite vectors give
    // 0 and count as not clockwise.
    return fiduciary.y * relativity.x - fiduciary.x * relativity.y > 0;
}

Vector3 ECUtility::FloatToAngle(float angle)
{
    return {std::sin(angle * DegToRad), 0, std::cos(angle * DegToRad)};
}

float ECUtility::AngleToFloat(const Vector3& dir)
{
    const float angle = Angle(Vector3::Forward(), dir);
    // The angle itself has no sign, so x supplies it: +x gives 90, -x gives -90, and straight back
    // gives -180.
    return dir.x > 0 ? angle : -angle;
}

Vector3 ECUtility::DirH(const Vector3& vFrom, const Vector3& vTo, const Vector3& vDef)
{
    const Vector3 direction = DistH(vFrom, vTo).Normalized();
    return direction == Vector3::Zero() ? vDef : direction;
}

float ECUtility::BilinearLerp(float ld, float rd, float lu, float ru, float x, float y)
{
    // Corners 0, 4, 8 and 12 at (0.5, 0.25) give 2 below and 10 above, hence 4. Fractions outside
    // 0 to 1 extend the slope.
    return (1 - y) * ((1 - x) * ld + x * rd) + y * ((1 - x) * lu + x * ru);
}

float ECUtility::GetBeHitFxScaleRateByAABB(const Vector3& aabb)
{
    // A mean edge of 36 has the root 6 and gives 3; means up to 4 give 1, and from 100 on 5.
    return FloatExtension::ClampBetween(std::sqrt((aabb.x + aabb.y + aabb.z) / 3), 2, 10) / 2;
}

double ECUtility::GetTime()
{
    // Ticks are milliseconds. A double still tells them apart after long running times, where a
    // float would not.
    return static_cast<double>(Time::Ticks()) / 1000;
}

std::string ECUtility::Utf8ToUnicode(std::string_view str)
{
    // The result holds raw bytes, zeros among them even for plain letters, so its size counts and
    // not a terminator.
    return EncodeText(str, "UTF-16LE");
}

std::string ECUtility::UnicodeToUtf8(std::string_view bytes)
{
    return DecodeText(bytes, "UTF-16LE");
}

}   // namespace foundation
