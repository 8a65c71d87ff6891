#pragma once

#include "engine/core/event_list.h"
#include "engine/core/scene/game_object.h"
#include "engine/render/meshes/mesh.h"

namespace engine {

enum class Primitive
{
    Sphere = 0,     // 1 wide
    Capsule = 1,    // 1 wide, 2 high
    Cylinder = 2,   // 1 wide, 2 high
    Cube = 3,       // 1 wide
    Plane = 4       // 10 by 10, facing up
};

/// The mesh, made once and shared by all. Its origin is the middle.
AssetRef<Mesh> PrimitiveMesh(Primitive primitive);

/// A new object of that shape, lit and white, named after it.
GameObject& CreatePrimitive(Primitive primitive);
/// Called with each such object; physics gives it its collider.
EventList<GameObject&, Primitive>& PrimitiveCreated();

}   // namespace engine
