#include "entities/entities.h"

#include "entities/movement/recast_move.h"
#include "entities/related_model_component.h"

namespace entities {

void DescribeEntities(script::ScriptRegistry& r)
{
    DescribeNavigation(r);
    r.Class<RelatedModelComponent>();
}

}   // namespace entities
