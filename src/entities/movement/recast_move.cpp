/*
 * Carries calls between Vector3 and the native navigation library, which reads and fills plain
 * arrays of three floats. Inputs are copied into temporary arrays, and results come back through
 * local ones. Loading a map also gives the movement services an object through which they query
 * the same mesh and walkability bitmap.
 */
#include "entities/movement/recast_move.h"

#include "foundation/movement/ec_utility.h"
#include "script/script_registry.h"

#include <array>
#include <bit>

namespace entities {

namespace {

using NativePoint = std::array<float, 3>;

// Callers pass data() of the returned temporary, which lives until the end of the full expression:
// long enough for the native call, but not for a pointer kept beyond it.
NativePoint ToNative(const Vector3& v)
{
    return {v.x, v.y, v.z};
}

/// What the services for movement ask.
class LibraryNavigation final : public foundation::Navigation
{
    bool is_valid_point(float x, float y, float z) const override { return RecastMove::is_valid_point(x, y, z); }
    void raynormaltest(const Vector3& start, const Vector3& end, Vector3& pos, Vector3& normal) const override
    {
        RecastMove::raynormaltest(start, end, pos, normal);
    }
    bool exp_GetPixel(float x, float z) const override { return AutoMove::exp_GetPixel(x, z); }
};

}   // namespace

bool RecastMove::mapload_bin(const std::string& path)
{
    // Static because ECUtility is given its address, which must outlast this call. It is
    // registered before the load, so also when the load fails.
    static const LibraryNavigation navigation;
    foundation::ECUtility::SetNavigation(&navigation);
    return native::mapload_bin(path.c_str());
}

Vector3 RecastMove::raytest(const Vector3& start, const Vector3& end)
{
    NativePoint pos;
    native::raytest(ToNative(start).data(), ToNative(end).data(), pos.data());
    // Compiles only while Vector3 is as large as three floats, and relies on their order x, y, z.
    return std::bit_cast<Vector3>(pos);
}

void RecastMove::raynormaltest(const Vector3& start, const Vector3& end, Vector3& pos, Vector3& normal)
{
    NativePoint stop, wall;
    native::raynormaltest(ToNative(start).data(), ToNative(end).data(), stop.data(), wall.data());
    pos = std::bit_cast<Vector3>(stop);
    normal = std::bit_cast<Vector3>(wall);
}

std::vector<Vector3> RecastMove::findPath(const Vector3& start, const Vector3& end)
{
    float buffer[MaxPathPoints * 3];
    // Goes in as the room in the buffer, counted in points and not floats, and comes back as the
    // number of points found.
    int count = MaxPathPoints;
    native::findPath(ToNative(start).data(), ToNative(end).data(), buffer, &count);
    std::vector<Vector3> path(count);
    for (int i = 0; i < count; ++i)
        path[i] = {buffer[3 * i], buffer[3 * i + 1], buffer[3 * i + 2]};
    return path;
}

void RecastMove::addobstacle(const Vector3& pos, float radius, float height)
{
    native::addobstacle(ToNative(pos).data(), radius, height);
}

void RecastMove::removeobstacle(const Vector3& pos, float height)
{
    native::removeobstacle(ToNative(pos).data(), height);
}

void RecastMove::addboxobstacle(const Vector3& bmin, const Vector3& bmax)
{
    native::addboxobstacle(ToNative(bmin).data(), ToNative(bmax).data());
}

void RecastMove::removeboxobstacle(const Vector3& bmin, const Vector3& bmax)
{
    native::removeboxobstacle(ToNative(bmin).data(), ToNative(bmax).data());
}

bool RecastMove::HitTestObstacle(const Vector3& bmin, const Vector3& bmax)
{
    return native::HitTestObstacle(ToNative(bmin).data(), ToNative(bmax).data());
}

bool RecastMove::get_vb(std::vector<float>& pos)
{
    // The vector must have its full size first, since the native call writes straight into its
    // memory and isn't told the length.
    pos.resize(get_vb_size());
    return native::get_vb(pos.data());
}

void DescribeNavigation(script::ScriptRegistry& r)
{
    r.Class<RecastMove>([](ClassRecord<RecastMove>& c) {
        c.Static("mapload_bin", &RecastMove::mapload_bin);
        c.Static("findPath", &RecastMove::findPath);
    });
}

}   // namespace entities
