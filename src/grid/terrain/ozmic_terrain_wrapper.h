#pragma once

#include "engine/terrain/terrain.h"
#include "grid/terrain/terrain_wrapper.h"

namespace grid {

/// A terrain of the engine. Its object's scale doesn't stretch it, but would stretch the grid below it: what is given in
/// that object's units is divided by the scale.
class OzmicTerrainWrapper final : public ITerrainWrapper
{
public:
    explicit OzmicTerrainWrapper(Terrain& terrain) : m_terrain(&terrain) {}

    TerrainData* terrainData() const override { return m_terrain ? m_terrain->Data() : nullptr; }
    /// Null while it has no data, too.
    GameObject* gameObject() const override { return terrainData() ? &m_terrain->Object() : nullptr; }
    bool supportsMultipleObjects() const override { return false; }
    bool supportsCustomHeightmap() const override { return false; }
    bool supportsPivot() const override { return false; }
    bool enabled() const override { return m_terrain && m_terrain->drawHeightmap; }
    void SetEnabled(bool enabled) override;
    int heightmapMaximumLOD() const override { return m_terrain ? m_terrain->maximumLod : 0; }
    void SetHeightmapMaximumLOD(int level) override;
    void Refresh() override;
    void SetupTriggers(const TerrainUser& grid) override;
    Bounds bounds() const override;
    Vector3 size() const override { return terrainData() ? terrainData()->Size() : Vector3(); }
    Vector3 localCenter() const override { return Scale({size().x / 2, 0, size().z / 2}, m_perScale); }
    int heightmapWidth() const override { return terrainData() ? terrainData()->Resolution() : 0; }
    int heightmapHeight() const override { return heightmapWidth(); }
    std::vector<float> GetHeights(int xBase, int yBase, int width, int height) override;
    void SetHeights(int xBase, int yBase, int width, std::span<const float> heights) override;
    float SampleHeight(const Vector3& worldPosition) override;
    Vector3 GetInterpolatedNormal(float x, float y) override;
    bool Contains(const GameObject& object) const override { return &object == gameObject(); }
    TerrainFootprint Footprint() const override;

private:
    Handle<Terrain> m_terrain;
    Vector3 m_perScale = Vector3::One();   // as of the last Refresh
};

}   // namespace grid
