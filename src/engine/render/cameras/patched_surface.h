#pragma once

#include "engine/render/meshes/mesh.h"
#include "engine/render/shaders/material.h"

namespace engine {

class CameraView;
class Component;

/// How a camera looks at a PatchedSurface.
struct PatchView
{
    const CameraView& camera;
    Vector3 position;
    /// The pixels that one unit covers: at the distance 1, or at any for an orthographic camera.
    float pixelsPerUnit = 0;
    bool orthographic = false;
};

/// A large surface that chooses its parts anew for each camera. A component derives from this too; it is drawn at its
/// object's position, neither turned nor scaled, between Show and Hide.
class PatchedSurface
{
public:
    struct Patch
    {
        Mesh* mesh = nullptr;
        int subMesh = 0;
        Bounds bounds;   // in the world
    };

    PatchedSurface(const PatchedSurface&) = delete;
    PatchedSurface& operator=(const PatchedSurface&) = delete;

    AssetRef<Material> material;
    // As those of a Renderer.
    int lightmap = -1;
    Vector4 lightmapPlacement{1, 1, 0, 0};

protected:
    PatchedSurface() = default;
    virtual ~PatchedSurface() { Hide(); }

    void Show(const Component& owner)
    {
        m_owner = &owner;
        Shown().push_back(this);
    }
    void Hide() { std::erase(Shown(), this); }
    /// Appends the patches that the camera sees. Their meshes must last until it has drawn.
    virtual void CollectPatches(const PatchView& view, std::vector<Patch>& patches) const = 0;

private:
    friend class CameraPass;

    static std::vector<PatchedSurface*>& Shown()
    {
        static auto& shown = *new std::vector<PatchedSurface*>;
        return shown;
    }

    const Component* m_owner = nullptr;
};

}   // namespace engine
