#pragma once

#include "engine/render/renderer.h"
#include "grid/terrain/terrain_wrapper.h"

namespace grid {

/// Meshes that serve as a terrain. Their heights and normals are read back from two pictures taken from above, when they
/// are first needed while the meshes are active; until then they are flat.
class MeshTerrainWrapper final : public ITerrainWrapper
{
public:
    static constexpr int TEMP_LAYER = 30;   // of the meshes while their pictures are taken

    MeshTerrainWrapper(GameObject& root, std::string prefix, int heightmapWidth, int heightmapHeight, GameObject* grid);

    /// On and below `root`, but for `grid`: those that are active whenever the root is.
    static std::vector<MeshRenderer*> MeshesBelow(GameObject& root, const GameObject* grid);

    GameObject* gameObject() const override { return m_root.Get(); }
    bool supportsMultipleObjects() const override { return true; }
    bool supportsCustomHeightmap() const override { return true; }
    bool supportsPivot() const override { return true; }
    void SetPivot(Vector2 pivot) override { m_pivot = pivot; }
    bool enabled() const override { return m_enabled; }
    void SetEnabled(bool enabled) override;
    void Refresh() override;
    void Dispose() override;
    void SetupTriggers(const TerrainUser& grid) override;
    Bounds bounds() const override { return m_bounds; }
    Vector3 size() const override { return m_bounds.Size(); }
    Vector3 localCenter() const override;
    int heightmapWidth() const override { return m_width; }
    int heightmapHeight() const override { return m_height; }
    std::vector<float> GetHeights(int xBase, int yBase, int width, int height) override;
    float SampleHeight(const Vector3& worldPosition) override;
    Vector3 GetInterpolatedNormal(float x, float y) override;
    bool Contains(const GameObject& object) const override;
    TerrainFootprint Footprint() const override;

private:
    void GetRenderers();
    /// False while they can't be read.
    bool HasHeights();
    void ComputeDepth();
    /// `u` and `v` run from 0 to 1 over the pictures, and so over the terrain.
    template <class T>
    T Blend(const std::vector<T>& pixels, float u, float v) const;

    Handle<GameObject> m_root;
    Handle<GameObject> m_grid;
    std::string m_prefix;
    int m_width;
    int m_height;
    bool m_enabled = true;
    Vector2 m_pivot{0.5f, 0.5f};
    std::vector<Handle<MeshRenderer>> m_pieces;
    Bounds m_bounds;
    Vector3 m_lossyScale = Vector3::One();
    std::vector<float> m_heights;   // world units above the bounds' bottom, row by row; empty: not read
    std::vector<Vector3> m_normals;
};

}   // namespace grid
