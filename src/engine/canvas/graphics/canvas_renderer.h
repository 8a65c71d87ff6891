#pragma once

#include "engine/canvas/graphics/graphic.h"
#include "engine/render/meshes/mesh.h"

namespace engine {

/// A raw mesh, drawn with its material in its place among the graphics. Pointers pass through it.
class CanvasRenderer final : public Graphic
{
public:
    static void Describe(ClassRecord<CanvasRenderer>& c);

    CanvasRenderer() { raycastTarget = false; }

    Mesh* GetMesh() const { return m_mesh.Get(); }
    /// Its triangles are read in the next Layout phase: set it again after changing it.
    void SetMesh(AssetRef<Mesh> mesh);

    Texture* MainTexture() const override;

private:
    void OnPopulateMesh(VertexList& list) override;

    AssetRef<Mesh> m_mesh;
};

}   // namespace engine
