/*
 * Opens the animation classes of this folder to scripts and adds four functions to their GameUtil
 * table; DescribeEntityAnimation does both on the registry it is given. The functions read their
 * arguments by position, counted from 1, and look objects up with KnownObject. When a needed
 * object isn't there they change nothing, or return nil where a result is expected.
 */
#include "entities/animation/entity_animation.h"

#include "effects/small/draw_order.h"
#include "engine/animation/animation.h"
#include "engine/render/skinning/skinned_mesh_renderer.h"
#include "entities/animation/anim_event.h"
#include "entities/animation/animation_blend.h"
#include "entities/animation/body_separation.h"
#include "entities/animation/foot_effects.h"
#include "entities/animation/head_look_controller.h"
#include "entities/animation/model_data.h"
#include "entities/animation/vertical_to_ground.h"
#include "script/engine/scene_search.h"
#include "script/known_object.h"
#include "world/render/crowds/animation_instancing.h"

namespace entities {

namespace {

using script::KnownObject;

void SetAnimationNormalSpeed(Arguments& in, Results&)
{
    const Animation* animation = KnownObject<Animation>(in, 1);
    if (const auto state = animation ? animation->State(in.Read<std::string_view>(2)) : nullptr)
        state->speed = in.Read<float>(3);
}

// Returns a table from animation name to index. Indices follow the order of aniInfo() and start at
// 0, so the first two names get 0 and 1. A figure that isn't ready yet gives nil, not an empty
// table, so that a script can tell the two apart.
void GetAnimationNameIndex(Arguments& in, Results& out)
{
    const auto* figure = KnownObject<world::AnimationInstancing>(in, 1);
    if (!figure || !figure->IsReady())
        return out.Nil();
    out.Open(0);
    int index = 0;
    for (const world::AnimationInfo& info : figure->aniInfo()) {
        out.Push(index++);
        out.Put(info.animationName.c_str());
    }
    out.Close();
}

void ChangeDisplayState(Arguments& in, Results&)
{
    const GameObject* object = KnownObject<GameObject>(in, 1);
    // An object without a LodGroupCmp is left as it is.
    if (auto* detail = object ? object->Get<effects::LodGroupCmp>() : nullptr)
        detail->SetLodIndex(in.Read<int>(2));
}

void RedirectBones(Arguments& in, Results&)
{
    GameObject* root = KnownObject<GameObject>(in, 1);
    SkinnedMeshRenderer* renderer = KnownObject<SkinnedMeshRenderer>(in, 2);
    // Checked before the objects, so a wrong third argument raises an error even when root or
    // renderer is missing.
    if (in.Kind(3) != ValueKind::Record)
        throw script::CheckError("RedirectBones: param 3 must be table");
    if (!root || !renderer)
        return;
    std::vector<Handle<Transform>> bones;
    for (const std::string& path : in.Read<std::vector<std::string>>(3)) {
        if (GameObject* bone = script::FindChild(*root, path))
            bones.emplace_back(&bone->Transform());
    }
    // When no path matched, the renderer keeps its present bones; an empty list would leave the
    // mesh without a skeleton.
    if (!bones.empty())
        renderer->bones = std::move(bones);
}

}   // namespace

void DescribeEntityAnimation(script::ScriptRegistry& r)
{
    r.Class<MotiqanAnimationData>().Class<MotiqanControl>().Class<ActionComponent>().Class<AnimEvent>();
    r.Class<AnimationBlendData>().Class<AnimationBlendSetting>();
    r.Class<AdjustAnimationBlend>().Class<AnimationBlendComponentInEditor>();
    r.Class<BendingSegment>().Class<NonAffectedJoints>().Class<HeadLookController>();
    r.Class<VerticalToGround>();
    r.Class<AnimationBlendItem>().Class<ULBodySepComponent>().Class<AnimationFootTouchGroundHandler>();
    r.Class<RuntimeModelOffsetComponent>().Class<PartColliderItem>().Class<AnimationPartColliderData>();

    r.Table("GameUtil")
        .Function("SetAnimationNormalSpeed", SetAnimationNormalSpeed)
        .Function("GetAnimationNameIndex", GetAnimationNameIndex)
        .Function("ChangeDisplayState", ChangeDisplayState)
        .Function("RedirectBones", RedirectBones);
}

}   // namespace entities
