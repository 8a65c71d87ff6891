#include "entities/entities.h"

#include "entities/animation/entity_animation.h"
#include "entities/movement/recast_move.h"
#include "entities/physics/physics_functions.h"
#include "entities/related_model_component.h"

namespace entities {

void DescribeEntities(script::ScriptRegistry& r)
{
    DescribeEntityAnimation(r);
    DescribeNavigation(r);
    r.Class<RelatedModelComponent>();
    DescribeEntityPhysics(r);
}

}   // namespace entities
