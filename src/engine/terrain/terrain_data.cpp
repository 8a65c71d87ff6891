/*
 * Keeps a square grid of heights and checks what is written to it. A setter tests its input before
 * it touches the field, and each write ends in Changed(), which drops the patches and tells the
 * colliders. The patches are a cache, built from the field when they are next asked for.
 */
#include "engine/terrain/terrain_data.h"

#include "engine/terrain/terrain.h"
#include "engine/terrain/terrain_patches.h"

#include <bit>

namespace engine {

namespace {

// 33 passes, as 32 is a power of two; 34 fails, as 33 is none.
bool IsResolution(int count)
{
    return count >= 2 && count <= 4097 && std::has_single_bit(static_cast<unsigned>(count - 1));
}

}   // namespace

void TerrainData::Describe(ClassRecord<TerrainData>& c)
{
    c.Constructor<>();
    c.Weight([](const TerrainData& data) { return data.Heights().size() * sizeof(float); });
    c.Property("resolution", &TerrainData::Resolution, &TerrainData::SetResolution);
    c.Property("size", &TerrainData::Size, &TerrainData::SetSize);
    c.Property("heights", &TerrainData::Heights, Overload<const std::vector<float>&>(&TerrainData::SetHeights));
    c.Property("bounds", &TerrainData::Bounds);
    c.Method("GetInterpolatedNormal", &TerrainData::GetInterpolatedNormal);
}

TerrainData::TerrainData() : m_field(33, {32, 1, 32}) {}
// Defined here because the header only declares TerrainPatches, and the unique_ptr needs the whole
// type to delete it.
TerrainData::~TerrainData() = default;

void TerrainData::SetResolution(int resolution)
{
    if (!IsResolution(resolution)) {
        throw std::invalid_argument("terrain: a resolution of 2^n + 1 up to 4097 expected, found " +
                                    std::to_string(resolution));
    }
    // Set even if the number stays the same: asking for 33 on new data also stops a later list of
    // heights from choosing another resolution.
    m_hasResolution = true;
    if (resolution == Resolution())
        return;
    m_field = HeightField(resolution, Size());
    Changed();
}

void TerrainData::SetSize(const Vector3& size)
{
    constexpr float least = 1e-3f, most = 1e7f;
    // Written as a negated test so that NaN, which fails every comparison, is refused. The limit
    // on the sum keeps out infinity.
    if (!(size.x >= least && size.y >= 0 && size.z >= least && size.x + size.y + size.z <= most))
        throw std::invalid_argument("terrain: a finite size above 0 expected, found " + ToText(size));
    m_field.SetSize(size);
    Changed();
}

void TerrainData::SetHeights(const std::vector<float>& heights)
{
    const auto side = static_cast<std::size_t>(std::sqrt(static_cast<double>(heights.size())));
    // 1089 values have the side 33, so they choose that resolution. 1090 also give 33 after
    // rounding down, but 33 * 33 differs, so the resolution stays and the count below decides.
    if (!m_hasResolution && side * side == heights.size() && IsResolution(static_cast<int>(side)))
        SetResolution(static_cast<int>(side));
    if (heights.size() != Heights().size()) {
        throw std::invalid_argument("terrain: " + std::to_string(Heights().size()) + " heights expected, found " +
                                    std::to_string(heights.size()));
    }
    m_field.Write(0, 0, heights);
    Changed();
}

void TerrainData::CheckBlock(int xBase, int yBase, int width, int height) const
{
    // Subtracting the base, once it is known not to be negative, can't overflow as base plus width
    // could. At a resolution of 33 and a base of 30, a width of 3 fits and 4 doesn't. Empty blocks
    // pass.
    if (std::min({xBase, yBase, width, height}) >= 0 && width <= Resolution() - xBase && height <= Resolution() - yBase)
        return;
    throw std::invalid_argument("terrain: a block of " + std::to_string(width) + " by " + std::to_string(height) +
                                " at " + std::to_string(xBase) + ", " + std::to_string(yBase) +
                                " doesn't fit the resolution " + std::to_string(Resolution()));
}

HeightBlock TerrainData::GetHeights(int xBase, int yBase, int width, int height) const
{
    CheckBlock(xBase, yBase, width, height);
    HeightBlock block{height, width, {}};
    block.values.reserve(static_cast<std::size_t>(width * height));
    for (int row = yBase; row < yBase + height; ++row) {
        const auto first = Heights().begin() + row * Resolution() + xBase;
        block.values.insert(block.values.end(), first, first + width);
    }
    return block;
}

void TerrainData::SetHeights(int xBase, int yBase, const HeightBlock& block)
{
    CheckBlock(xBase, yBase, block.columns, block.rows);
    const auto columns = static_cast<std::size_t>(block.columns);
    // Tested before the first row is written, so a refused block changes nothing and each subspan
    // below stays within the values.
    if (block.values.size() != columns * static_cast<std::size_t>(block.rows))
        throw std::invalid_argument("terrain: a block's values don't fill its rows and columns");
    for (int row = 0; row < block.rows; ++row)
        m_field.Write(xBase, yBase + row,
                      std::span(block.values).subspan(static_cast<std::size_t>(row) * columns, columns));
    // Once for the whole block. Writing many small blocks instead repeats the refresh of the
    // colliders for each.
    Changed();
}

Vector3 TerrainData::GetInterpolatedNormal(float x, float y) const
{
    const int cells = Resolution() - 1;
    // The order of the arguments matters: std::max(0.f, part) gives 0 for NaN, which must not
    // reach the casts to int below.
    const auto inCells = [&](float part) { return std::min(std::max(0.f, part), 1.f) * static_cast<float>(cells); };
    const float u = inCells(x), v = inCells(y);
    // Capped so that the next column and row exist. At a resolution of 33, x = 1 gives u = 32 and
    // column 31, and the weight of 1 then picks column 32.
    const int column = std::min(static_cast<int>(u), cells - 1), row = std::min(static_cast<int>(v), cells - 1);
    const auto inRow = [&](int z) {
        return Lerp(m_field.Normal(column, z), m_field.Normal(column + 1, z), u - static_cast<float>(column));
    };
    return Lerp(inRow(row), inRow(row + 1), v - static_cast<float>(row)).Normalized();
}

// The reference holds only until the next change or Release(), so ask again instead of keeping it.
TerrainPatches& TerrainData::Patches()
{
    if (!m_patches)
        m_patches = std::make_unique<TerrainPatches>(m_field);
    return *m_patches;
}

// Call this after the field is written, since colliders may read it during the refresh.
void TerrainData::Changed()
{
    m_patches.reset();
    TerrainCollider::Refresh(this);
}

// The heights stay, so Patches() can build them again; the shape is the same, and colliders
// needn't hear of it.
void TerrainData::Release()
{
    m_patches.reset();
}

}   // namespace engine
