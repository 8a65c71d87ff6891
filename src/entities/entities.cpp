#include "entities/entities.h"

#include "entities/related_model_component.h"

namespace entities {

void DescribeEntities(script::ScriptRegistry& r)
{
    r.Class<RelatedModelComponent>();
}

}   // namespace entities
