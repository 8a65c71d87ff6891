/*
 * Offers scripts a ray cast that answers with a plain table, and the lookup between names and
 * numbers of layers.
 */
#include "engine/physics/physics.h"
#include "script/engine/engine_classes.h"

namespace script {

namespace {

/// Origin, direction, reach and layer mask. Returns true and a table that tells of the nearest hit, or nothing.
void RayCastByVec(Arguments& in, Results& out)
{
    if (in.Count() < 4)
        throw std::invalid_argument("RayCastByVec must be >= 4 params");
    const std::optional<RaycastHit> hit = Physics::Raycast(in.Read<Vector3>(1), in.Read<Vector3>(2), in.Read<float>(3),
                                                           Narrow<std::uint32_t>(in.Number(4)));
    // A miss pushes nothing, so a script that assigns the results gets nil for both.
    if (!hit)
        return;
    // Put names the value pushed just before it, so the two calls belong together and need the
    // table to be open.
    const auto field = [&](const char* name, const auto& value) {
        out.Push(value);
        out.Put(name);
    };
    // The flag goes first and outside the table, which makes it the first of two results.
    out.Flag(true);
    out.Open(0);
    field("collider", hit->collider);
    field("barycentricCoordinate", hit->barycentricCoordinate);
    field("distance", hit->distance);
    field("normal", hit->normal);
    field("point", hit->point);
    out.Close();
}

}   // namespace

void DescribePhysicsClasses(ScriptRegistry& r)
{
    r.Class<Physics>([](ClassRecord<Physics>& c) { c.Static("RayCastByVec", RayCastByVec); });
    r.Class<Layers>([](ClassRecord<Layers>& c) {
        // Scripts know the class Layers as LayerMask.
        c.Name("LayerMask");
        c.Static("NameToLayer", LayerByName);
        c.Static("LayerToName", LayerName);
    });
}

}   // namespace script
