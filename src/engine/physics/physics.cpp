#include "engine/physics/physics.h"

#include "engine/physics/colliders_2d.h"

namespace engine {

void DescribePhysics(Registry& registry)
{
    registry.Class<Collider2D>().Class<BoxCollider2D>().Class<PolygonCollider2D>().Class<CircleCollider2D>();
}

}   // namespace engine
