/*
 * Makes the level tools known to the script registry, so that scripts can use the classes by name.
 * The one free function among them builds a cube that carries the navigation tool.
 */
#include "devtools/level/level.h"

#include "devtools/level/draw_line.h"
#include "devtools/level/markers.h"
#include "devtools/level/minimap_maker.h"
#include "devtools/level/navigation_views.h"
#include "devtools/level/random_map_maker.h"
#include "engine/render/meshes/primitives.h"
#include "script/script_registry.h"

namespace devtools {

namespace {

// Each call makes another cube with a NavSample of its own; nothing here looks for an earlier one.
void CreateNavSampler()
{
    GameObject& cube = CreatePrimitive(Primitive::Cube);
    cube.SetName("NavSampler");
    cube.Add<NavSample>();
}

}   // namespace

void DescribeLevelTools(script::ScriptRegistry& r)
{
    // Base classes are registered ahead of those that name them as parent: NavView before
    // NavSample and NavDebug, LevelMarker before the markers.
    r.Class<DbgRenderMesh>().Class<NavView>().Class<NavSample>().Class<NavDebug>();
    r.Class<MyPolygon>().Class<LevelMarker>();
    r.Class<GizmosArea>().Class<GizmosCube>().Class<GizmosPatrol>().Class<ObstructCube>().Class<SelectorGizmos>();
    r.Class<OrganEdit>().Class<AreaEdit>().Class<LevelInfoEdit>();
    r.Class<RandomMapMaker>().Class<MinimapMaker>().Class<DrawLine>();
    r.Table("GameUtil").Function("CreateNavSampler", CreateNavSampler);
}

}   // namespace devtools
