/*
 * Registers the scenery components with the script registry, and the fence builder as a plain
 * function.
 */
#include "world/render/helpers/helpers.h"

#include "world/render/helpers/dissolve.h"
#include "world/render/helpers/fence.h"
#include "world/render/helpers/game_logic_draw_line.h"
#include "world/render/helpers/map_anim_triggle.h"
#include "world/render/helpers/terrain_links.h"

namespace world {

void DescribeSceneryHelpers(script::ScriptRegistry& r)
{
    r.Class<PhyColliderTriger>();
    r.Class<BuildingFadeInOut>();
    r.Class<MapAnimTriggle>();
    r.Class<GameLogicDrawLine>();
    r.Class<TerrainMger>();
    // The fence builder has only a static function and no Describe, so scripts reach it through a
    // table; the vector outlives the span that is made from it.
    r.Table("GameUtil")
        .Function("CreateFencingMesh", [](On<MeshRenderer> renderer, const std::vector<Vector3>& points) {
            ECFenceingMesh::CreateMesh(*renderer, points);
        });
}

}   // namespace world
