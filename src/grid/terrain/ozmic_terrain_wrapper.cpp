/*
 * Passes the grid's requests on to an engine terrain, answering with empty or zero values while
 * the terrain or its data is gone, and converts heights and the center with the scale stored by
 * Refresh.
 */
#include "grid/terrain/ozmic_terrain_wrapper.h"

namespace grid {

void OzmicTerrainWrapper::SetEnabled(bool enabled)
{
    // Only the drawing is switched, so the terrain's object stays active.
    if (m_terrain)
        m_terrain->drawHeightmap = m_terrain->drawTrees = enabled;
}

void OzmicTerrainWrapper::SetHeightmapMaximumLOD(int level)
{
    if (m_terrain)
        m_terrain->maximumLod = level;
}

void OzmicTerrainWrapper::Refresh()
{
    const Vector3 scale = m_terrain ? m_terrain->Transform().LossyScale() : Vector3();
    // A scale with a zero in it can't be inverted, so the last usable values stay. A scale of 2
    // gives 0.5.
    if (scale.x * scale.y * scale.z != 0)
        m_perScale = {1 / scale.x, 1 / scale.y, 1 / scale.z};
}

void OzmicTerrainWrapper::SetupTriggers(const TerrainUser& grid)
{
    if (m_terrain)
        m_terrain->Object().GetOrAdd<TerrainTrigger>().Init<TerrainCollider>(grid);
}

Bounds OzmicTerrainWrapper::bounds() const
{
    const TerrainData* data = terrainData();
    return data ? Bounds{data->Bounds().center + m_terrain->Object().Position(), data->Bounds().extents} : Bounds();
}

std::vector<float> OzmicTerrainWrapper::GetHeights(int xBase, int yBase, int width, int height)
{
    // Without data the heightmap's width is 0, so each request is turned away here, before the
    // data is used.
    if (std::min({xBase, yBase, width - 1, height - 1}) < 0 || width > heightmapWidth() - xBase ||
        height > heightmapHeight() - yBase)
        return {};
    return terrainData()->GetHeights(xBase, yBase, width, height).values;
}

void OzmicTerrainWrapper::SetHeights(int xBase, int yBase, int width, std::span<const float> heights)
{
    // The number of rows follows from the length: 12 heights at width 4 make 3 rows.
    if (terrainData() && width > 0)
        terrainData()->SetHeights(xBase, yBase, {int(heights.size()) / width, width, {heights.begin(), heights.end()}});
}

float OzmicTerrainWrapper::SampleHeight(const Vector3& worldPosition)
{
    return m_terrain ? m_terrain->SampleHeight(worldPosition) * m_perScale.y : 0;
}

Vector3 OzmicTerrainWrapper::GetInterpolatedNormal(float x, float y)
{
    return terrainData() ? terrainData()->GetInterpolatedNormal(x, y) : Vector3();
}

TerrainFootprint OzmicTerrainWrapper::Footprint() const
{
    if (!terrainData())
        return {};
    // The grid turns with the terrain's object.
    const Transform& object = m_terrain->Transform();
    const Vector3 right = object.Right(), forward = object.Forward(), extent = size();
    // The object's position is a corner of the terrain, so the center is half the size away along
    // both of its axes.
    const Vector3 center = object.Position() + right * (extent.x / 2) + forward * (extent.z / 2);
    return {{center.x, center.z}, Vector2{right.x, right.z} / extent.x, Vector2{forward.x, forward.z} / extent.z};
}

}   // namespace grid
