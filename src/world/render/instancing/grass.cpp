/*
 * Draws grass as instances of one mesh, queued anew each frame from a list of matrices, and
 * describes the grass data and the foliage seeker to scripts. Scripts can set the fields at any
 * time, so Update checks them in every frame before it draws.
 */
#include "world/render/instancing/grass.h"

#include "engine/core/log.h"
#include "engine/render/instancing/draw_queue.h"

namespace world {

void GrassInstancing::Describe(ClassRecord<GrassInstancing>& c)
{
    c.Field("mesh", &GrassInstancing::mesh);
    c.Field("material", &GrassInstancing::material);
    c.Field("layer", &GrassInstancing::layer);
    c.Field("matrix4X4s", &GrassInstancing::matrix4X4s);
    c.Field("count", &GrassInstancing::count);
    c.Field("initialized", &GrassInstancing::initialized);
}

void GrassInstancing::Update(float)
{
    // Not being set up yet is a normal state and passes silently, unlike the mistakes below.
    if (!initialized || !mesh || mesh->SubMeshes().empty())
        return;
    // The count must fit the list, since the span takes that many matrices from its front. A count
    // of 0 passes and gives an empty span.
    if (!material || count < 0 || count > std::ssize(matrix4X4s)) {
        // Complains once in the component's life, not in every frame.
        if (!std::exchange(m_hasComplained, true))
            Log::Error("GrassInstancing: " + Name() + " needs a material and " + std::to_string(count) + " matrices");
        return;
    }
    // The mask keeps the layer within 0 to 31; 33 becomes 1.
    DrawQueue::Instanced(*mesh, 0, *material, std::span(matrix4X4s).first(count),
                         {.layer = layer & 31, .castsShadows = false, .receivesShadows = false});
}

void SceneGrassConfigData::Node::Describe(ClassRecord<Node>& c)
{
    c.Name("GrassNode").Value();
    c.Field("x", &Node::x);
    c.Field("y", &Node::y);
    c.Field("grass_id", &Node::grass_id);
}

void SceneGrassConfigData::Describe(ClassRecord<SceneGrassConfigData>& c)
{
    c.Field("gridSize", &SceneGrassConfigData::gridSize);
    c.Field("listOfGrassPoint", &SceneGrassConfigData::listOfGrassPoint);
}

void FoliageSeeker::Describe(ClassRecord<FoliageSeeker>& c)
{
    c.Field("camera", &FoliageSeeker::camera);
    c.Field("treesCheckDistance", &FoliageSeeker::treesCheckDistance);
    c.Field("seekingDistance", &FoliageSeeker::seekingDistance);
    c.Field("grassCheckDistance", &FoliageSeeker::grassCheckDistance);
    c.Field("attackTrees", &FoliageSeeker::attackTrees);
    c.Field("receiveGrass", &FoliageSeeker::receiveGrass);
}

}   // namespace world
