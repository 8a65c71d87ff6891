#pragma once

#include "engine/core/classes/class_record.h"
#include "engine/physics/height_field.h"

#include <memory>

namespace engine {

class TerrainPatches;

/// A rectangle of a terrain's heights, as fractions; row by row.
struct HeightBlock
{
    int rows = 0;      // along z
    int columns = 0;   // along x
    std::vector<float> values;

    float& operator()(int row, int column) { return values[static_cast<std::size_t>(row * columns + column)]; }
    float operator()(int row, int column) const { return values[static_cast<std::size_t>(row * columns + column)]; }
};

/// The shape of a terrain: a square grid of heights, stretched over a box. What is written shows in the next picture
/// and the next ray. Setters throw std::invalid_argument for what they can't take, and change nothing then.
///
/// In files: `resolution`, `size`, `heights`.
class TerrainData final : public Asset
{
public:
    static void Describe(ClassRecord<TerrainData>& c);

    /// Flat, 33 by 33, of the size 32, 1, 32.
    TerrainData();
    ~TerrainData() override;

    /// Heights along each side: 2^n + 1, from 2 to 4097. Another resolution makes the terrain flat.
    int Resolution() const { return m_field.Resolution(); }
    void SetResolution(int resolution);
    /// Along x, the height of the fraction 1, along z. All above 0; the height may be 0.
    const Vector3& Size() const { return m_field.Size(); }
    void SetSize(const Vector3& size);

    /// Fractions of the height, row by row; a row runs along x. They are kept within 0 to 1.
    const std::vector<float>& Heights() const { return m_field.Heights(); }
    /// Takes resolution times resolution of them; before any resolution was set, their number decides it.
    void SetHeights(const std::vector<float>& heights);
    /// A block from column `xBase` and row `yBase` on, which must lie within the grid.
    HeightBlock GetHeights(int xBase, int yBase, int width, int height) const;
    void SetHeights(int xBase, int yBase, const HeightBlock& block);

    /// Around the surface, from the low corner: from its lowest height to its highest.
    const engine::Bounds& Bounds() const { return m_field.Bounds(); }
    /// The smooth normal; `x` and `y` run from 0 to 1 over the terrain's x and z.
    Vector3 GetInterpolatedNormal(float x, float y) const;

    const HeightField& Field() const { return m_field; }
    /// Made on first use. Private to this module.
    TerrainPatches& Patches();

private:
    void CheckBlock(int xBase, int yBase, int width, int height) const;
    void Changed();
    void Release() override;

    HeightField m_field;
    bool m_hasResolution = false;
    std::unique_ptr<TerrainPatches> m_patches;
};

}   // namespace engine
