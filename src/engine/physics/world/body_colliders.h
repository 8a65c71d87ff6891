#pragma once

#include "engine/core/scene/game_object.h"
#include "engine/physics/colliders.h"
#include "engine/physics/rigidbody.h"
#include "engine/physics/world/bullet.h"

namespace engine {

/// Visits the enabled colliders on an object and below it, as far as no other body begins there.
template <class F>
void VisitBodyColliders(GameObject& object, const F& visit)
{
    if (!object.IsActive())
        return;
    for (Component* component : object.Components()) {
        if (component->IsEnabled() && component->Class().IsA(ClassOf<Collider>()))
            visit(*static_cast<Collider*>(component));
    }
    for (Transform* child : object.Transform().Children()) {
        if (auto* body = child->Object().Get<Rigidbody>(); !body || !body->IsEnabled())
            VisitBodyColliders(child->Object(), visit);
    }
}

/// Where Collider::Shape stands in the world.
inline btTransform PoseOf(const Collider& collider)
{
    return ToBullet(collider.WorldCenter(), collider.WorldRotation());
}

}   // namespace engine
