#pragma once

#include "engine/render/meshes/mesh.h"
#include "engine/render/shaders/material.h"

// A crowd figure has no renderers, only these records of them. The shader "Crowd" wants a vertex's weights as its colour
// and its bone rows in channel 2, so it draws copies of the meshes; their own colours move to channel 1.
namespace world {

using namespace engine;

struct CrowdMeshRendererInfo
{
    static void Describe(ClassRecord<CrowdMeshRendererInfo>& c);

    std::int32_t nameHashCode = 0;   // those of one prototype and hash share the first mesh
    std::vector<AssetRef<Material>> sharedMaterials;
    AssetRef<Mesh> sharedMesh;
    Bounds bounds;   // in the figure's space
};

struct SkinnedMeshRendererInfo : CrowdMeshRendererInfo
{
    static void Describe(ClassRecord<SkinnedMeshRendererInfo>& c);

    std::int32_t renderParentNameHashCode = 0;   // the bone that a mesh without weights follows
    std::vector<std::int32_t> bonesHash;         // by the mesh's bone index
};

struct CrowdLodInfo
{
    static void Describe(ClassRecord<CrowdLodInfo>& c);

    int lodLevel = 0;
    std::vector<SkinnedMeshRendererInfo> skinnedMeshRenderer;
    std::vector<CrowdMeshRendererInfo> meshRenderer;
};

/// A copy of the record's mesh that follows the first `bonePerVertex` bones of each vertex. `rows` has the bones'
/// hashes. Throws std::invalid_argument for a bone that isn't among them.
AssetRef<Mesh> BindSkin(const SkinnedMeshRendererInfo& info, std::span<const std::int32_t> rows, int bonePerVertex);

/// A copy of a mesh that was made in a bone's space, and follows that bone alone.
AssetRef<Mesh> BindAttachment(const Mesh& mesh, int row, const Matrix& bindPose);

}   // namespace world
