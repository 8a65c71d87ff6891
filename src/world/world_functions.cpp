/*
 * Offers movement, navigation, obstacle, maths and rendering helpers to scripts through the table
 * GameUtil. Most are thin wrappers that turn loose numbers into vectors, or out parameters into
 * return values, before they call ECUtility or RecastMove. DescribeWorldFunctions at the end binds
 * them to their script names.
 */
#include "world/world_functions.h"

#include "engine/core/scene/game_object.h"
#include "engine/render/lod_group.h"
#include "engine/render/shaders/shader_values.h"
#include "engine/terrain/terrain.h"
#include "entities/movement/recast_move.h"
#include "foundation/movement/ec_utility.h"

namespace world {

using namespace engine;

namespace {

using entities::RecastMove;
using foundation::ECUtility;

float GetSupportPlaneHeight(const Vector3& p)
{
    // The query starts 50 units above the point, so a y of 10 is passed as 60.
    return ECUtility::GetSupportPlaneHeight({p.x, p.y + 50, p.z});
}

std::tuple<bool, float, float> CheckLinePointAvailable(const Vector3& start, const Vector3& end)
{
    Vector3 stop = start;   // it stays there when no sample is free
    const bool isFree = ECUtility::CheckLinePointAvailable(start, end, stop);
    // The height of the stopping point is left out; callers get only its x and z.
    return {isFree, stop.x, stop.z};
}

// The position comes from a ray test from a to b, and the normal is dropped. Scripts know this
// function by two names, so a change affects both.
Vector3 GetNearestValidPos(const Vector3& a, const Vector3& b)
{
    Vector3 pos, normal;
    RecastMove::raynormaltest(a, b, pos, normal);
    return pos;
}

bool TestIsValidPoint(float x, float y, float z)
{
    // The given y serves only to look up the navigation height, which then replaces it.
    // ThisPointIsValid, in contrast, tests the object's position as it is.
    return RecastMove::is_valid_point(x, ECUtility::GetNavMeshHeightInQ7({x, y, z}), z);
}

bool ThisPointIsValid(GameObject& object)
{
    return RecastMove::is_valid_point(object.Transform().Position());
}

void Addobstacle(float x, float y, float z, float radius, float height)
{
    RecastMove::addobstacle({x, y, z}, radius, height);
}

void Removeobstacle(float x, float y, float z, float height)
{
    RecastMove::removeobstacle({x, y, z}, height);
}

/// Leaves one level: the first one's first renderer, with that level's height times the object's scale along x.
void SetSceneLod(GameObject& object)
{
    auto* group = object.Get<LodGroup>();
    if (!group || group->Levels().empty() || group->Levels().front().renderers.empty())
        throw std::invalid_argument("SetSceneLod: " + object.Name() + " has no LodGroup with a first renderer");
    const LodLevel& first = group->Levels().front();
    // The new list is complete before SetLevels runs, so `first` is still valid while it is read.
    // A height of 0.5 and a scale of 2 give 1. The factor applies to the present height, so
    // another call would scale the result again.
    group->SetLevels({{first.height * object.Transform().LocalScale().x, {first.renderers.front()}}});
}

void SetTerrainPixelError(float pixels)
{
    // Without an active terrain the value is dropped, not kept for a later one.
    if (Terrain* terrain = Terrain::Active())
        terrain->pixelError = pixels;
}

// The function is a template argument, so adding and removing boxes share one conversion from six
// numbers. The corners are passed on unsorted: the smaller one has to come first.
template <auto Change>
void ChangeBox(float minX, float minY, float minZ, float maxX, float maxY, float maxZ)
{
    Change({minX, minY, minZ}, {maxX, maxY, maxZ});
}

}   // namespace

void DescribeWorldFunctions(script::ScriptRegistry& r)
{
    // Lerp is overloaded for vectors and floats, so lambdas with explicit types pick the version
    // for each script name. DistanceH measures on the ground only: from (0, 0, 0) to (3, 7, 4) it
    // gives 5.
    r.Table("GameUtil")
        .Function("GetSupportPlaneHeight", GetSupportPlaneHeight, {"vector3"})
        .Function("SetSupportPlaneRaycastMask", [](int mask) { ECUtility::SupportPlaneRaycastMask = mask; })
        .Function("GetSupportPlaneRaycastMask", [] { return ECUtility::SupportPlaneRaycastMask; })
        .Function("GetNavMeshHeight", [](const Vector3& p) { return ECUtility::GetNavMeshHeightInQ7(p); }, {"vector3"})
        .Function("CheckArcPointAvailable", &ECUtility::CheckArcPointAvailable, {"vector3", "vector3", "vector3"})
        .Function("CheckLinePointAvailable", CheckLinePointAvailable, {"vector3", "vector3"})

        .Function("GetNearestValidPos", GetNearestValidPos)
        .Function("GetNewPosByRayFromAToB", GetNearestValidPos)
        .Function("TestIsValidPoint", TestIsValidPoint)
        .Function("ThisPointIsValid", ThisPointIsValid)
        .Function("UpdateRecast", &RecastMove::updateobstacle)
        .Function("Addobstacle", Addobstacle)
        .Function("Removeobstacle", Removeobstacle)
        .Function("Addboxobstacle", ChangeBox<&RecastMove::addboxobstacle>)
        .Function("Removeboxobstacle", ChangeBox<&RecastMove::removeboxobstacle>)

        .Function("Distance", [](const Vector3& a, const Vector3& b) { return Distance(a, b); })
        .Function("DistanceH", [](const Vector3& a, const Vector3& b) { return ECUtility::DistH(a, b).Length(); })
        .Function("Lerp", [](const Vector3& a, const Vector3& b, float t) { return Lerp(a, b, t); })
        .Function("Lerpf", [](float a, float b, float t) { return Lerp(a, b, t); })
        .Function("LerpAngle", LerpAngle)
        .Function("SetSceneLod", SetSceneLod, {{"userdata", "AddSceneLod: param 1 must be GameObject Class"}})
        .Function("SetTerrainPixelError", SetTerrainPixelError)
        .Function("ShaderPropertyToID", [](std::string_view name) { return ShaderName(name).Number(); });
}

}   // namespace world
