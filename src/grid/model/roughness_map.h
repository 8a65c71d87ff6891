#pragma once

#include <span>
#include <vector>

namespace grid {

/// How far apart the inner points of a surface may lie, in local units, for each block of a terrain's heights: one
/// sample's distance on rough ground, many blocks on flat ground.
class RoughnessMap
{
public:
    static constexpr int TERRAIN_CHUNK_SIZE = 8;

    /// `heights`: rows of `width`. Without any, the terrain counts as one flat block.
    void CalculateTerrainRoughness(std::span<const float> heights, int width, float gridRoughness);

    int HeightMapWidth() const { return m_heightMapWidth; }
    int Width() const { return m_width; }
    int Height() const { return m_height; }
    float Spacing(int row, int column) const { return m_spacings[row * m_width + column]; }

private:
    void LengthenFlatRuns(float block, float threshold);
    void Smooth();

    int m_heightMapWidth = 1;
    int m_width = 1;
    int m_height = 1;
    std::vector<float> m_spacings{1};
};

}   // namespace grid
