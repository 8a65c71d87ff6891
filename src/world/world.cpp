/*
 * Passes one script registry to each part of the world code, so that a single call registers them
 * all. Classes without a registration function of their own are added here directly.
 */
#include "world/world.h"

#include "world/camera/cameras.h"
#include "world/render/crowds/crowds.h"
#include "world/render/culling_camera_auto.h"
#include "world/render/fog_of_war/fow_logic.h"
#include "world/render/helpers/helpers.h"
#include "world/render/instancing/instancing.h"
#include "world/render/water/mirror_reflection.h"
#include "world/render/water/ocean.h"
#include "world/render/weather/weather.h"
#include "world/scene/dynamic_terrain_component.h"
#include "world/scene/map_dyn_load_saving_data.h"
#include "world/scene/scene_quadtree.h"
#include "world/scene/scene_terrain_height_mgr.h"
#include "world/world_functions.h"

namespace world {

void DescribeWorld(script::ScriptRegistry& r)
{
    DescribeCameras(r);
    DescribeFloorHeights(r);
    r.Class<DynamicTerrainComponent>();
    r.Class<Ocean>().Class<OceanCamera>().Class<MirrorReflectionCSystem>();
    DescribeWeather(r);
    DescribeMapData(r);
    DescribeStreaming(r);
    DescribeInstancing(r);
    DescribeCrowds(r);
    r.Class<CullingAreaSettings_Auto>().Class<CullingArea_Auto>().Class<CullingCamera_Auto>();
    // Adds to the table GameUtil, as DescribeFloorHeights does above, so a new function name has
    // to be checked against both places.
    DescribeWorldFunctions(r);
    DescribeSceneryHelpers(r);
    DescribeFogOfWar(r);
}

}   // namespace world
