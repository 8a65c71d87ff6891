#include "world/world.h"

#include "world/camera/cameras.h"
#include "world/scene/dynamic_terrain_component.h"
#include "world/scene/scene_terrain_height_mgr.h"
#include "world/world_functions.h"

namespace world {

void DescribeWorld(script::ScriptRegistry& r)
{
    DescribeCameras(r);
    DescribeFloorHeights(r);
    r.Class<DynamicTerrainComponent>();
    DescribeWorldFunctions(r);
}

}   // namespace world
