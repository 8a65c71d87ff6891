/*
 * Gathers the script registrations of the entity code behind one call on the registry. Areas with
 * a Describe function of their own register themselves through it, and the remaining classes are
 * added directly by chained Class calls.
 */
#include "entities/entities.h"

#include "entities/animation/entity_animation.h"
#include "entities/blocks/block_functions.h"
#include "entities/collision/detour_proximity_grid_mgr.h"
#include "entities/ec_vero_event_behavor.h"
#include "entities/entity_functions.h"
#include "entities/input/input_functions.h"
#include "entities/movement/movement_functions.h"
#include "entities/movement/recast_move.h"
#include "entities/physics/physics_functions.h"
#include "entities/related_model_component.h"
#include "entities/utils_for_lua.h"
#include "entities/walkers/npc_patrol.h"
#include "entities/walkers/robot_move.h"
#include "entities/walkers/tavern_easy_move_component.h"

namespace entities {

void DescribeEntities(script::ScriptRegistry& r)
{
    DescribeEntityAnimation(r);
    DescribeNavigation(r);
    r.Class<RelatedModelComponent>().Class<UtilsForLua>();
    DescribeEntityPhysics(r);
    DescribeEntityInput(r);
    DescribeBlocks(r);
    // ECVeroEventBehavor names its script methods in its own static Describe, so a new method of
    // it is added there and not in this list.
    r.Class<ECObjectComponent>().Class<ECVeroEventBehavor>();
    r.Class<CustomColliderComponent>().Class<DetourProximityGridMgr>();
    DescribeEntityFunctions(r);
    DescribeMovementFunctions(r);
    r.Class<NpcPatrol>().Class<TavernEasyMoveComponent>().Class<RobotMove>();
}

}   // namespace entities
