/*
 * Makes the block physics reachable from scripts: it registers the block classes and adds setters
 * to one table. Some write settings shared by all bodies, the others pass a switch on to one
 * entity's ECObjectComponent.
 */
#include "entities/blocks/block_functions.h"

#include "entities/blocks/x_terrain.h"
#include "entities/ec_object_component.h"
#include "foundation/movement/x_physics_config.h"

namespace entities {

void DescribeBlocks(script::ScriptRegistry& r)
{
    using foundation::XPhysicsConfig;

    r.Class<XBlockVero>().Class<XTerrainVero>().Class<XLadderVero>().Class<XLadderMgrVero>();

    script::FunctionTable& util = r.Table("GameUtil");
    // XBehaviorController copies the gravity in Init, so one that is already set up keeps the old
    // value until its next Init.
    util.Function("SetGameGravity", [](float gravity) { XPhysicsConfig::gravity = gravity; });
    util.Function("SetGameMaxRelativeHeight", [](float height) { XPhysicsConfig::max_relative_height = height; });
    util.Function("SetGameBossMaxHeightRate", [](float rate) { XPhysicsConfig::boss_max_height_rate = rate; });
    util.Function("SetUsePhysic", [](On<ECObjectComponent> entity, bool use) { entity->SetUsePhysic(use); },
                  {"gameobject", "boolean"});
    util.Function("SetPhysicLock", [](On<ECObjectComponent> entity, bool lock) { entity->SetPhysicLock(lock); },
                  {"gameobject", "boolean"});
}

}   // namespace entities
