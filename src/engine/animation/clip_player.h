#pragma once

#include "engine/animation/animator.h"

namespace engine {

/// Plays one clip on an Animator, outside its controller and over all that this plays. It goes on until the next clip,
/// or until it is disabled or destroyed, or its object switched off.
class ClipPlayer final : public Component
{
public:
    static void Describe(ClassRecord<ClipPlayer>&) {}

    /// From the clip's beginning, by a ClipPlayer beside the animator.
    static ClipPlayer& Play(Animator& animator, AssetRef<AnimationClip> clip);

private:
    void Update(float dt) override;
    void Disabled() override;

    Handle<Animator> m_animator;
    AssetRef<AnimationClip> m_clip;
    float m_startTime = 0;   // game time
};

}   // namespace engine
