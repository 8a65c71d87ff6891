#pragma once

#include "engine/core/scene/game_object.h"
#include "entities/blocks/x_block.h"

#include <map>

namespace entities {

/// The table of blocks. Pointers to them last until it is cleared.
class XTerrain
{
public:
    static XTerrain& singleton();

    void Clear() { m_blocks.clear(); }
    /// Replaces the block of that cell.
    void AddBlock(const XBlock& block) { m_blocks[block.id] = block; }

    // Null where there is none.
    const XBlock* GetBlock(const XCellId& id) const;
    const XBlock* GetBlock(const Vector3& position) const { return GetBlock(XPhysicsExtensions::ToID(position)); }
    /// The block of this cell, or the nearest one below it.
    const XBlock* FirstBlockDown(const XCellId& id) const;

    /// The top of the highest block over or under the position, up to cell 100; `lowest` when none is above that.
    float GetHeight(const Vector3& pos, float lowest) const;

private:
    std::map<XCellId, XBlock> m_blocks;
};

/// Marks its object's cell as a block. Only `block_type` counts; the rest is kept for scenes that have it.
class XBlockVero final : public Component
{
public:
    static void Describe(ClassRecord<XBlockVero>& c);

    XBlockType block_type = XBlockType::Cube;
    Vector3 id;
    float water_depth = 0;
    Vector3 slope_dir;
    Vector3 slope_edge;
    bool can_climp = true;
    bool is_dynamic = false;
};

/// When it is created, the blocks on its object and below it replace those of the table.
class XTerrainVero final : public Component
{
public:
    static void Describe(ClassRecord<XTerrainVero>& c);

    void ReBuildTerrain();
    /// Inactive objects too. Of two blocks in a cell the later one in the hierarchy stays.
    static void AddAllBlock(const GameObject& root);

private:
    void Created() override { ReBuildTerrain(); }
};

/// Kept for scenes that have it; nothing climbs it.
class XLadderVero final : public Component
{
public:
    static void Describe(ClassRecord<XLadderVero>& c);

    float height = 0;
    float width = 0;
    float BottomY = 0;
    float TopY = 0;
};

class XLadderMgrVero final : public Component
{
public:
    static void Describe(ClassRecord<XLadderMgrVero>&) {}
};

}   // namespace entities
