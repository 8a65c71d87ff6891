#pragma once

#include "engine/core/scene/game_object.h"

namespace skills {

using namespace engine;

/// Slides a dying unit's model over the ground, slowing so that it comes to rest at a point, and holds it there.
class DieFlyEffect final : public Component
{
public:
    static void Describe(ClassRecord<DieFlyEffect>& c);

    /// Nothing happens unless the first Animation of the object or below it has the clip `flyAni`, which then plays alone.
    void Play(const Vector3& destPos, std::string_view flyAni);
    void SetEffectData(float moveSpeed, float maxDistance, float maxHeight);
    /// Lets go of the object.
    void Stop();

    float MoveSpeed = 10;    // units a second, at the start
    float Velocity = -5;     // the change of speed in a second; Play sets it
    float MaxDistance = 4;   // Play sets it to the slide's length; has no effect
    float MaxHeight = 10;    // has no effect

private:
    void Update(float dt) override;

    Vector3 mTargetPos;     // a little above the terrain
    float mTempSpeed = 0;   // units a second; idle unless above 0
};

}   // namespace skills
