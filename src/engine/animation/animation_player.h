#pragma once

#include "engine/animation/animation_clip.h"
#include "engine/core/scene/component.h"

namespace engine {

class Rig;

/// What Animation and Animator have in common: while enabled they write their pose once a frame, after the update phase
/// and before the late steps, which may then turn, move or replace any bone.
class AnimationPlayer : public Component
{
public:
    static void Describe(ClassRecord<AnimationPlayer>&) {}

    ~AnimationPlayer() override;

    /// Goes on by so many seconds, which may be 0, writes the pose and sends the events that were passed. By hand it
    /// works on a disabled player too.
    virtual void Advance(float dt) = 0;

    /// Looks for the clips' objects again, after some were added below the player. Being enabled does so as well.
    void Rebind();

protected:
    AnimationPlayer();
    Rig& GetRig();

    void Enabled() override;
    void Disabled() override;

private:
    friend void DescribeAnimation(Registry& registry);
    static void AdvanceAll();

    std::unique_ptr<Rig> m_rig;
    std::size_t m_index = 0;   // in the list of enabled players
};

/// Describes the module's classes and adds its part to the frame.
void DescribeAnimation(Registry& registry);

}   // namespace engine
