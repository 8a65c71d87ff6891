#pragma once

#include "engine/core/scene/transform.h"
#include "foundation/movement/ground.h"

#include <cstdint>
#include <string>
#include <string_view>

namespace foundation {

/// Where an entity may be, and whether walls or the floor changed what it wanted.
struct CorrectedPosition
{
    Vector3 position;
    bool beCorrected = false;
};

/// Services for things that move over the ground: the codes of move messages, heights, grounding and walkability. Main
/// thread only.
struct ECUtility
{
    /// Who answers about the world. It lives until another one takes its place, or null, which is nobody.
    static void SetFloorMap(const FloorMap* map);
    static void SetGroundColliders(const GroundColliders* colliders);
    static void SetNavigation(const Navigation* navigation);

    // Codes of move messages. Horizontal directions are angles from +x towards +z.

    /// Half a turn either way is 32768.
    static int CompressDirH2(float x, float z);
    static Vector3 DecompressDirH2(int nDir);
    /// A whole turn is 256.
    static std::uint8_t CompressDirH(float x, float z);
    static Vector3 DecompressDirH(std::uint8_t byDir);
    /// From the angle on the ground and the angle from straight up; a whole turn is 65536.
    static Vector3 DecompressDir(std::uint16_t dir0, std::uint16_t dir1);
    /// Numbers in steps of 1/256, from -128 to 128.
    static std::int16_t FLOATTOFIX8(float x);
    static float FIX8TOFLOAT(std::int16_t x) { return x * 0.00390625f; }

    // Heights. 0 where there is nothing.

    /// Height of the floor map's highest floor. Where a map has two, the terrain decides which one the point stands on,
    /// unless the highest is asked for.
    static float GetNavMeshHeightInQ7(const Vector3& vPos, bool forceGetTopHeight = false);
    static bool HasTwoFloors();
    /// Whether the point lies below that height by more than a hair: who is pulled onto a deck may end so near to it.
    static bool IsBelow(const Vector3& vPos, float floor) { return vPos.y < floor - 0.1f; }
    /// The same height for an entity that flies there. It stays below a deck that it was under.
    static float FloorBelow(const GroundedEntity& entity, const Vector3& vPos);
    /// Height of the terrain below a place `POINT_HIGHER_Y` above the point; 0 for terrain below 0, too. The
    /// radius has no effect.
    static float GetTerrainHeight(const Vector3& vPos, float fRadius = 0, float POINT_HIGHER_Y = 4);
    static float GetNavMeshHeight(const Vector3& vPos) { return GetTerrainHeight(vPos); }
    /// Height of what carries a ball that falls from the point, among the colliders of `SupportPlaneRaycastMask`.
    static float GetSupportPlaneHeight(const Vector3& vPos, float fRadius = 0);
    inline static int SupportPlaneRaycastMask = 0;

    // Grounding.

    /// Puts an entity on the floor, or `touchHeight` above it. It stays where it is during a charge and, unless told
    /// otherwise, where the floor is not walkable.
    static CorrectedPosition ToGround(const GroundedEntity* ecCom, const Vector3& nowPos, float touchHeight = 0,
                                      bool ifInValidThenToPrePoint = true);
    /// How far an entity gets that wants to move from `prePos` to `testPos` within a frame: up to the first wall, or
    /// along it, and neither below the floor nor too high above it. `beCorrected` tells of a wall.
    static CorrectedPosition ApplyToCorrectPosition(const GroundedEntity* ecCom, const Vector3& prePos,
                                                    const Vector3& testPos, bool targanMoveWhenHitTerr = false);

    // Walkability.

    /// Whether a circle around one unit touches the shape of another.
    static bool QueryCollideWithTargetInRange(const Transform& self, const Transform& target,
                                              const UnitShape& targetShape, float queryRadius);
    /// Whether the straight way is free. `stoppoint` becomes the last free point, with y 0. It stays as it is when the
    /// first one is blocked already, and for points less than a unit apart, between which nothing is tested.
    static bool CheckLinePointAvailable(const Vector3& vStart, const Vector3& vEnd, Vector3& stoppoint);
    /// The same for the shorter arc around an axis.
    static bool CheckArcPointAvailable(const Vector3& vStart, const Vector3& vEnd, const Vector3& vAxis);

    // Directions and the rest.

    /// Whether `relativity` lies clockwise of `fiduciary`, seen from above.
    static bool Clockwise(const Vector3& fiduciary, const Vector3& relativity);
    static bool Clockwise(Vector2 fiduciary, Vector2 relativity);
    /// Yaw in degrees to a direction: 0 is +z, 90 is +x.
    static Vector3 FloatToAngle(float angle);
    /// Degrees from +z, height included; negative unless the direction leans to +x.
    static float AngleToFloat(const Vector3& dir);
    /// The way from one point to the other on the ground, and its direction; `vDef` for a way without length.
    static Vector3 DistH(const Vector3& vFrom, const Vector3& vTo) { return {vTo.x - vFrom.x, 0, vTo.z - vFrom.z}; }
    static Vector3 DirH(const Vector3& vFrom, const Vector3& vTo, const Vector3& vDef = {});
    /// Blends the corners of a square: left and right (x 0 and 1), down and up (y 0 and 1).
    static float BilinearLerp(float ld, float rd, float lu, float ru, float x, float y);
    /// 1 to 5, for a hit effect on a thing of this size.
    static float GetBeHitFxScaleRateByAABB(const Vector3& aabb);

    /// Seconds of the device's tick clock, which never runs backwards.
    static double GetTime();

    /// "Unicode" is UTF-16, little-endian and without a byte order mark.
    static std::string Utf8ToUnicode(std::string_view str);
    static std::string UnicodeToUtf8(std::string_view bytes);
};

}   // namespace foundation
