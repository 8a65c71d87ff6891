/*
 * Makes the types for props, grass, trees and terrain painting known to scripts, and puts two
 * functions into the script table GameUtil. Both names run the same code, which stores its
 * distances on a FoliageSeeker of the given object.
 */
#include "world/render/instancing/instancing.h"

#include "world/camera/main_camera.h"
#include "world/render/instancing/grass.h"
#include "world/render/instancing/normal_instancing.h"
#include "world/render/instancing/tree_painting.h"
#include "world/render/instancing/trees.h"

namespace world {

namespace {

void SetZFSeeker(GameObject& object, float treesCheckDistance, float seekingDistance, float grassCheckDistance)
{
    // A second call for the same object overwrites the seeker that the first one added.
    auto& seeker = object.GetOrAdd<FoliageSeeker>();
    seeker.treesCheckDistance = treesCheckDistance;
    seeker.seekingDistance = seekingDistance;
    seeker.grassCheckDistance = grassCheckDistance;
    // The camera is looked up at this moment; without a current MainCamera the seeker's handle is
    // emptied.
    seeker.camera = MainCamera::Current() ? MainCamera::Current()->camera : nullptr;
    seeker.attackTrees = false;
    seeker.receiveGrass = true;
}

}   // namespace

void DescribeInstancing(script::ScriptRegistry& r)
{
    r.Class<NormalInstancing>().Class<NormalInstancingMgr>();
    r.Class<GrassInstancing>().Class<SceneGrassConfigData::Node>().Class<SceneGrassConfigData>().Class<FoliageSeeker>();
    r.Class<TreeMeshRendererInfo>().Class<TreeProtoTypeRendererInfos>().Class<TerrainTreeInfo>().Class<Chunk>();
    r.Class<TerrainTreeInstancingMgr>().Class<TerrainTreeData>().Class<Seeker>().Class<NormalTreeData>();
    r.Class<WindSetting>().Class<TextureOverlay>().Class<OverlayPreview>().Class<TerrainTreePaintExtend>();

    r.Table("GameUtil").Function("SetZFSeeker", SetZFSeeker).Function("SetUNSeeker", SetZFSeeker);
}

}   // namespace world
