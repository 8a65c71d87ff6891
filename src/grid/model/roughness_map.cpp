/*
 * Turns a height map into one point spacing per block. Each block's steepest step is measured and
 * mapped to a spacing between one sample and one block, then runs of flat blocks are lengthened
 * along each row. Smoothing comes last, so that long spacings shrink again beside rough blocks.
 */
#include "grid/model/roughness_map.h"

#include <algorithm>

namespace grid {

namespace {

/// The greatest difference between a sample of the block and one of its eight neighbours. The map's first row and column
/// count only as neighbours.
float SteepestInBlock(std::span<const float> heights, int width, int blockRow, int blockColumn)
{
    constexpr int size = RoughnessMap::TERRAIN_CHUNK_SIZE;
    const int height = static_cast<int>(heights.size()) / width;
    float steepest = 0;
    // Starting at 1 and stopping before the last row keeps all eight neighbours inside the map;
    // the columns do the same. A map with fewer than three rows or columns is never sampled and
    // counts as flat.
    for (int y = std::max(blockRow * size, 1); y < std::min((blockRow + 1) * size, height - 1); ++y) {
        const float *below = &heights[(y - 1) * width], *row = below + width, *above = row + width;
        for (int x = std::max(blockColumn * size, 1); x < std::min((blockColumn + 1) * size, width - 1); ++x) {
            const auto [low, high] = std::minmax(
                {below[x - 1], below[x], below[x + 1], row[x - 1], row[x + 1], above[x - 1], above[x], above[x + 1]});
            // A sample of 5 among neighbours from 3 to 6 lies 2 above the lowest and 1 below the
            // highest, which gives 2.
            steepest = std::max({steepest, row[x] - low, high - row[x]});
        }
    }
    return steepest;
}

}   // namespace

void RoughnessMap::CalculateTerrainRoughness(std::span<const float> heights, int width, float gridRoughness)
{
    *this = {};
    if (heights.empty())
        return;
    m_heightMapWidth = width;
    // Whole blocks only: a width of 20 makes two, and a map smaller than one block still gets one.
    m_width = std::max(width / TERRAIN_CHUNK_SIZE, 1);
    m_height = std::max(static_cast<int>(heights.size()) / width / TERRAIN_CHUNK_SIZE, 1);

    const float texel = 1 / float(width), block = TERRAIN_CHUNK_SIZE * texel;
    m_spacings.resize(m_width * m_height);
    for (int i = 0; i < m_width * m_height; ++i) {
        // A greater gridRoughness tolerates steeper ground. The small addend prevents a division
        // by zero when it is 0.
        const float steep = SteepestInBlock(heights, width, i / m_width, i % m_width) / (gridRoughness * 5 + 0.00001f);
        // Flat ground gives 1, and the value falls to 0 at steep = 1 and below 0 beyond, where one
        // texel is used. At steep = 0.5 it is a third, so the spacing lies a third of the way from
        // texel to block. Flat ground takes the block exactly, since it must reach a threshold
        // that can equal the block.
        const float even = (1 - steep) / (1 + steep);
        m_spacings[i] = even >= 1 ? block : even > 0 ? block * even + texel * (1 - even) : texel;
    }
    LengthenFlatRuns(block, block * (1 - 0.1f * gridRoughness));
    Smooth();
}

void RoughnessMap::LengthenFlatRuns(float block, float threshold)
{
    // Each flat block reaches to the end of its run.
    for (int row = 0; row < m_height; ++row) {
        int run = 0;
        // Going from right to left, the run counts the flat blocks from here to its end. Flat,
        // flat, rough, flat become 2 blocks, 1 block, unchanged, 1 block.
        for (int column = m_width - 1; column >= 0; --column) {
            float& spacing = m_spacings[row * m_width + column];
            run = spacing >= threshold ? run + 1 : 0;
            if (run > 0)
                spacing = float(run) * block;
        }
    }
}

void RoughnessMap::Smooth()
{
    // Results go into a copy. Written in place, a small value would be read again by later blocks
    // and spread further than one block.
    std::vector<float> least = m_spacings;
    for (int i = 0; i < m_width * m_height; ++i) {
        const int row = i / m_width, column = i % m_width;
        for (int y = std::max(row - 1, 0); y <= std::min(row + 1, m_height - 1); ++y) {
            for (int x = std::max(column - 1, 0); x <= std::min(column + 1, m_width - 1); ++x)
                least[i] = std::min(least[i], Spacing(y, x));
        }
    }
    m_spacings = std::move(least);
}

}   // namespace grid
