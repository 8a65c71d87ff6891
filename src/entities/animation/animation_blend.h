#pragma once

#include "engine/render/cameras/draw_events.h"
#include "entities/animation/action_component.h"

// A model's blending times, and two tools for choosing them.
namespace entities {

struct AnimationBlendData
{
    static void Describe(ClassRecord<AnimationBlendData>& c);

    std::string animName;
    float blendValue = 0;   // a blending time, see MotiqanControl
};

class AnimationBlendSetting final : public Component
{
public:
    static void Describe(ClassRecord<AnimationBlendSetting>& c);

    float GetBlendValueByName(std::string_view animName) const;

    float DEFAULT_BLEND_VALUE = 0.03f;   // of animations that aren't listed
    std::vector<AnimationBlendData> setting;
};

/// Shows a button for each blend setting of its model, which plays the action "@" + its name with that blend.
class AdjustAnimationBlend final : public Component, public DrawEvents
{
public:
    static void Describe(ClassRecord<AdjustAnimationBlend>&) {}

private:
    void Start() override;
    void DrawGui() override;

    Handle<ActionComponent> ac;
    Handle<AnimationBlendSetting> abs;
};

/// Takes over its model's animator to step through the fade between two actions by hand.
class AnimationBlendComponentInEditor final : public Component
{
public:
    static void Describe(ClassRecord<AnimationBlendComponentInEditor>& c);

    static constexpr const char *State1 = "State1", *State2 = "State2", *State3 = "State3", *State4 = "State4",
                                *Default = "Default";

    /// Logs why, and returns false, when the model doesn't have both.
    bool SetAnimation(std::string_view actionIn, std::string_view actionOut);
    /// The action that blends in with `playFirst`, else the other.
    void PlayAnimation(bool playFirst, float normalizedTime, float blendingTime);
    void UpdateAnimator(float deltaTime);

    std::string rtAnimControllerName = BaseControllerName;

private:
    AssetRef<AnimationClip> m_stBlendInAnimation;
    AssetRef<AnimationClip> m_stBlendOutAnimation;
    Handle<ActionComponent> m_stActCom;
    Handle<Animator> m_stAnimator;
};

}   // namespace entities
