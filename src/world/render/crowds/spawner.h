#pragma once

#include "engine/core/scene/game_object.h"

namespace world {

using namespace engine;

/// How scripts make crowd figures: `Spawner.Init():CreateInstance(template)`.
class Spawner final : public Component
{
public:
    static void Describe(ClassRecord<Spawner>& c);

    /// The scene's, or a new one that scene loads leave in place.
    static Spawner* Init();
    /// A figure begins at the origin, unturned; anything else is a plain copy.
    GameObject* CreateInstance(const GameObject& prefab);

private:
    inline static Handle<Spawner> s_instance;
};

}   // namespace world
