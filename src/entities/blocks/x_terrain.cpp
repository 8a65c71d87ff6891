/*
 * Holds the blocks in one sorted map and answers height and neighbour lookups from it.
 * XTerrainVero empties the map and refills it by walking its hierarchy, rounding the position of
 * each marked object to a cell; the remaining components only register their fields.
 */
#include "entities/blocks/x_terrain.h"

namespace entities {

XTerrain& XTerrain::singleton()
{
    // Never deleted, so it stays usable while other statics are destroyed.
    static XTerrain& terrain = *new XTerrain;
    return terrain;
}

const XBlock* XTerrain::GetBlock(const XCellId& id) const
{
    const auto found = m_blocks.find(id);
    return found != m_blocks.end() ? &found->second : nullptr;
}

const XBlock* XTerrain::FirstBlockDown(const XCellId& id) const
{
    // Higher cells sort first within a column: with blocks at y 9 and 3, a search from 7 finds 3.
    // Below the last block the search runs into another column, hence the test of x and z.
    const auto found = m_blocks.lower_bound(id);
    return found != m_blocks.end() && found->first.x == id.x && found->first.z == id.z ? &found->second : nullptr;
}

float XTerrain::GetHeight(const Vector3& pos, float lowest) const
{
    const XBlock* block = FirstBlockDown(XPhysicsExtensions::ToID({pos.x, 100, pos.z}));
    // A block at y 3 gives 3.5.
    return block ? std::max(lowest, block->id.Center().y + 0.5f) : lowest;
}

void XBlockVero::Describe(ClassRecord<XBlockVero>& c)
{
    c.Field("block_type", &XBlockVero::block_type);
    c.Field("id", &XBlockVero::id);
    c.Field("water_depth", &XBlockVero::water_depth);
    c.Field("slope_dir", &XBlockVero::slope_dir);
    c.Field("slope_edge", &XBlockVero::slope_edge);
    c.Field("can_climp", &XBlockVero::can_climp);
    c.Field("is_dynamic", &XBlockVero::is_dynamic);
}

void XTerrainVero::Describe(ClassRecord<XTerrainVero>& c)
{
    c.Method("ReBuildTerrain", &XTerrainVero::ReBuildTerrain);
}

void XTerrainVero::ReBuildTerrain()
{
    XTerrain::singleton().Clear();
    AddAllBlock(Object());
}

void XTerrainVero::AddAllBlock(const GameObject& root)
{
    if (const auto* mark = root.Get<XBlockVero>())
        XTerrain::singleton().AddBlock({XPhysicsExtensions::ToID(root.Position()), mark->block_type});
    for (const engine::Transform* child : root.Transform().Children())
        AddAllBlock(child->Object());
}

void XLadderVero::Describe(ClassRecord<XLadderVero>& c)
{
    c.Field("height", &XLadderVero::height);
    c.Field("width", &XLadderVero::width);
    c.Field("BottomY", &XLadderVero::BottomY);
    c.Field("TopY", &XLadderVero::TopY);
}

}   // namespace entities
