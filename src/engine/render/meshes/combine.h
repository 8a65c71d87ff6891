#pragma once

#include "engine/core/scene/game_object.h"
#include "engine/render/meshes/mesh.h"

namespace engine {

/// A sub-mesh on its way into another mesh, moved by the matrix.
struct MeshPart
{
    AssetRef<Mesh> mesh;
    int subMesh = 0;
    Matrix place;
};

/// Replaces the target's content by that of all parts. Their triangles go into one sub-mesh, or into one for each part.
/// Parts without a mesh are empty.
void CombineMeshes(std::span<const MeshPart> parts, Mesh& target, bool merge = true);

/// Joins the meshes of objects that don't move against each other, so that neighbours with one material are drawn in
/// one call. They follow the root from now on, no longer their own transforms.
void StaticBatch(std::span<GameObject* const> objects, GameObject& root);
/// All below the root, itself included.
void StaticBatch(GameObject& root);

}   // namespace engine
