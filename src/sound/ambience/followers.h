#pragma once

#include "engine/core/scene/game_object.h"

// Both place their objects late in the frame, after the camera and the entities have moved.
namespace sound {

using namespace engine;

/// Puts a listener ahead of the game's camera, over the point that it follows.
class AudioListenerDisController final : public Component
{
public:
    static void Describe(ClassRecord<AudioListenerDisController>& c);

    float heightWeightRate = 1;   // 1: at the camera's height; 0: down at that point

private:
    void Late(float dt) override;
};

/// Keeps a sound's object at another object's position, and destroys it when that one is gone.
class AudioFollowComponent final : public Component
{
public:
    static void Describe(ClassRecord<AudioFollowComponent>& c);

    /// Null logs a warning and destroys its own object.
    void Build(GameObject* followObj);
    /// Stops following; its object stays.
    void Clear();

    Handle<GameObject> m_stFollowObj;

private:
    void Late(float dt) override;

    bool m_bInit = false;   // following
};

}   // namespace sound
