#pragma once

#include "engine/core/scene/component.h"

// What models and their tools carry without the client acting on it.
namespace entities {

using namespace engine;

class RuntimeModelOffsetComponent final : public Component
{
public:
    static void Describe(ClassRecord<RuntimeModelOffsetComponent>& c)
    {
        c.Field("LocalPositionOffset", &RuntimeModelOffsetComponent::LocalPositionOffset);
    }

    Vector3 LocalPositionOffset;   // scripts place the model by it
};

struct PartColliderItem
{
    static void Describe(ClassRecord<PartColliderItem>& c)
    {
        c.Value();
        c.Field("type", &PartColliderItem::type);
        c.Field("radious", &PartColliderItem::radious);
        c.Field("pos", &PartColliderItem::pos);
    }

    std::string type;
    float radious = 0;
    std::vector<Vector3> pos;
};

/// Where the parts of a model are during an action.
struct AnimationPartColliderData
{
    static void Describe(ClassRecord<AnimationPartColliderData>& c)
    {
        c.Value();
        c.Field("action", &AnimationPartColliderData::action);
        c.Field("skillName", &AnimationPartColliderData::skillName);
        c.Field("startFrame", &AnimationPartColliderData::startFrame);
        c.Field("speed", &AnimationPartColliderData::speed);
        c.Field("colliders", &AnimationPartColliderData::colliders);
    }

    std::string action = "idle";
    std::string skillName;
    int startFrame = 0;
    float speed = 1;
    std::vector<PartColliderItem> colliders;
};

}   // namespace entities
