#pragma once

#include "engine/core/scene/game_object.h"
#include "script/script_registry.h"

namespace entities {

using namespace engine;

/// The models that belong to an entity besides its own; scripts fill and read the list.
class RelatedModelComponent final : public Component
{
public:
    static void Describe(ClassRecord<RelatedModelComponent>& c)
    {
        c.Field("modelList", &RelatedModelComponent::modelList);
    }

    std::vector<Handle<GameObject>> modelList;   // may hold destroyed models
};

}   // namespace entities
