#pragma once

#include "engine/animation/animation_player.h"
#include "engine/animation/animator_controller.h"
#include "engine/maths/hash.h"

namespace engine {

class PassedEvents;

/// Where a layer of an Animator stands; all zero for none.
struct AnimatorStateInfo
{
    static void Describe(ClassRecord<AnimatorStateInfo>& c);

    bool IsName(std::string_view name) const { return nameHash != 0 && nameHash == HashText(name); }

    std::int32_t nameHash = 0;   // HashText of the state's name
    float length = 0;            // seconds of its clip
    float normalizedTime = 0;    // 1 for each length of the clip; counts on past its end
    bool loop = false;
};

/// The player by states, with cross-fades and layers. Whatever one of its clips has moved it keeps writing: at rest,
/// while the playing clips say nothing about it. When its object is switched off, it goes back to the entry states.
///
///     animator.SetController(controller);
///     animator.CrossFade("run", 0.2f);
///
/// A state is given by name or by the name's HashText; "" and 0 mean the current one. An unknown state or layer changes
/// nothing, with a warning.
class Animator final : public AnimationPlayer
{
public:
    static void Describe(ClassRecord<Animator>& c);

    RuntimeAnimatorController* Controller() const { return m_controller.Get(); }
    /// Another one than before begins at its entry states.
    void SetController(AssetRef<RuntimeAnimatorController> controller);

    /// The state's length and time are right at once; the pose follows with the next Advance.
    void Play(std::string_view state, int layer = 0, float normalizedTime = 0);
    void Play(std::int32_t stateHash, int layer = 0, float normalizedTime = 0);
    /// Blends over to a state that starts at `normalizedTime`, during the fraction `duration` of that state's length. A
    /// fade that is under way is left from the pose that it has reached.
    void CrossFade(std::string_view state, float duration, int layer = 0, float normalizedTime = 0);
    void CrossFade(std::int32_t stateHash, float duration, int layer = 0, float normalizedTime = 0);

    /// During a fade the current state fades out and the next state fades in. Only the next one sends events.
    AnimatorStateInfo CurrentState(int layer = 0);
    AnimatorStateInfo NextState(int layer = 0);
    bool IsInTransition(int layer = 0);
    /// The share of a clip in what the layer plays, 0 to 1.
    float WeightOf(const AnimationClip& clip, int layer = 0);

    float LayerWeight(int layer);
    /// 0 to 1. The first layer always has 1.
    void SetLayerWeight(int layer, float weight);
    bool GetBool(std::string_view name) const;
    void SetBool(std::string_view name, bool value);

    float Speed() const { return m_speed; }
    /// 0 and up.
    void SetSpeed(float speed);

    /// Lays one clip, as at `seconds`, over all that the controller plays, until it is called with none.
    void ShowClip(AssetRef<AnimationClip> clip, float seconds);

    /// How far the "rootMotion" curves of the first layer went in the last Advance, in the world.
    const Vector3& DeltaPosition() const { return m_deltaPosition; }

    void Advance(float dt) override;

    bool applyRootMotion = false;   // moves the object by DeltaPosition
    bool logWarnings = true;

private:
    using Pose = std::vector<Vector4>;

    /// A state that plays.
    struct Playhead
    {
        std::size_t state = 0;
        double laps = 0;
    };
    /// What that means in this frame.
    struct Motion
    {
        const AnimatorState* state = nullptr;
        const AnimationClip* clip = nullptr;
        WrapMode wrap = WrapMode::Default;
        bool mirrored = false;

        /// Laps of the clip, for laps of the state.
        double ClipLaps(double laps) const { return state->speed < 0 ? 1 - laps : laps; }
    };
    struct Layer
    {
        Playhead current;
        std::optional<Playhead> next;
        float fade = 0;          // 0 to 1, towards `next`
        float fadeSeconds = 0;   // of the whole fade
        Pose frozen;             // stands for `current` after a fade was broken off; else empty
        float weight = 0;
        std::vector<bool> masked;           // by channel
        Motion currentMotion, nextMotion;   // as of the last Prepare
    };

    void Disabled() override;

    /// Null when the controller has no such layer.
    Layer* FindLayer(int layer);
    bool Begin(std::int32_t stateHash, float duration, int layer, float normalizedTime);
    void Warn(const std::string& state, int layer) const;
    Motion MotionOf(std::size_t layer, const Playhead& playhead) const;
    AnimatorStateInfo InfoOf(int layer, const Playhead& playhead) const;

    /// Finds and binds the clips of all layers; false when there is none to play.
    bool Prepare();
    /// Returns the root motion.
    Vector3 AdvanceLayer(Layer& layer, double seconds, PassedEvents* events);
    void SampleLayer(const Layer& layer, Pose& pose);
    /// Of the layers before `end`.
    void SampleLayers(std::size_t end, Pose& pose);

    AssetRef<RuntimeAnimatorController> m_controller;
    std::vector<Layer> m_layers;
    std::vector<std::string> m_trueParameters;
    float m_speed = 1;
    AssetRef<AnimationClip> m_shownClip;
    float m_shownSeconds = 0;
    Vector3 m_deltaPosition;
};

}   // namespace engine
