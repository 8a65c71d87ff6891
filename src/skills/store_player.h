#pragma once

#include "engine/core/scene/game_object.h"

namespace skills {

using namespace engine;

/// The host player's object, as scripts last stored it.
class StorePlayer
{
public:
    /// An empty object until one is stored; null once that is destroyed.
    static GameObject* Player()
    {
        if (player.InstanceId() == 0)
            player = &GameObject::Create("New Game Object");
        return player.Get();
    }
    static void SetPlayer(GameObject& object) { player = &object; }

private:
    inline static Handle<GameObject> player;
};

}   // namespace skills
