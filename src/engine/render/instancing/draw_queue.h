#pragma once

#include "engine/render/instancing/property_block.h"
#include "engine/render/meshes/mesh.h"
#include "engine/render/shaders/material.h"

namespace engine {

struct DrawOptions
{
    /// Where it has no value for an instance, that of the material holds.
    const PropertyBlock* properties = nullptr;
    int layer = 0;   // 0 to 31

    // As those of a Renderer, they don't change the picture.
    bool castsShadows = true;
    bool receivesShadows = true;
};

/// Draws meshes that have no scene object.
///
/// What is queued stays until the next frame begins. Every camera that shows the layer draws it, also one that is
/// rendered by hand or for a picture that is asked for late. It is sorted among the renderers by the material's queue,
/// and by the place of its first instance. Nothing is culled: that is the caller's work. Matrices and properties are
/// copied at the call; the mesh and the material are held, and read when they are drawn.
///
/// A sub-mesh or a layer that doesn't exist throws std::out_of_range.
class DrawQueue
{
public:
    /// Once for each matrix, however many, in one draw call; mirrored ones between others begin another. Draws nothing
    /// while the material's `instancing` is off.
    static void Instanced(Mesh& mesh, int subMesh, Material& material, std::span<const Matrix> matrices,
                          const DrawOptions& options = {});
    /// Once, whatever the material's `instancing`.
    static void Plain(Mesh& mesh, int subMesh, Material& material, const Matrix& matrix,
                      const DrawOptions& options = {});

    /// The draw calls that wait for a camera.
    static std::size_t Count();
};

}   // namespace engine
