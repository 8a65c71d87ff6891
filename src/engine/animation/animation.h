#pragma once

#include "engine/animation/animation_player.h"

namespace engine {

enum class AnimationBlendMode
{
    Blend,     // replaces what the lower layers give
    Additive   // adds how far the clip has come from its first frame
};

/// Which other states a play stops.
enum class PlayMode
{
    StopSameLayer = 0,
    StopAll = 4
};

/// A clip in an Animation, and where it stands.
struct AnimationState
{
    static void Describe(ClassRecord<AnimationState>& c);

    float Length() const { return clip ? clip->Length() : 0; }

    std::string name;
    AssetRef<AnimationClip> clip;
    int layer = 0;                           // higher ones lie over lower ones
    WrapMode wrapMode = WrapMode::Default;   // Default: the clip's, else the player's
    AnimationBlendMode blendMode = AnimationBlendMode::Blend;
    float speed = 1;        // below 0: backwards
    double time = 0;        // seconds; counts on in loops
    bool enabled = false;   // playing
};

/// The simple player: clips by name, one at a time on each layer. It writes only what its playing clips move.
///
///     auto& animation = door.Add<Animation>();
///     animation.AddClip(swing, "open");
///     animation.Play("open");
class Animation final : public AnimationPlayer
{
public:
    static void Describe(ClassRecord<Animation>& c);

    /// Replaces a state of that name. Without a clip nothing happens.
    void AddClip(AssetRef<AnimationClip> added, std::string name);
    void RemoveClip(std::string_view name);
    AnimationClip* GetClip(std::string_view name) const;
    int GetClipCount() const { return static_cast<int>(m_states.size()); }
    /// Null when there is no clip of that name.
    std::shared_ptr<AnimationState> State(std::string_view name) const;
    /// The state of the default clip, which is added when it has none. Null without such a clip.
    std::shared_ptr<AnimationState> DefaultState();

    /// Returns false, and does nothing, for an empty or unknown name. A state that plays already goes on.
    bool Play(std::string_view name, PlayMode mode = PlayMode::StopSameLayer);
    /// The default clip.
    bool Play();
    /// Stopping rewinds. The pose stays as it is.
    void Stop();
    void Stop(std::string_view name);
    void Rewind();
    void Rewind(std::string_view name);
    bool IsPlaying() const;
    bool IsPlaying(std::string_view name) const;

    /// Writes the pose of the playing states as their times are now.
    void Sample();
    void Advance(float dt) override;

    AssetRef<AnimationClip> clip;    // the default clip; may be none
    bool playAutomatically = true;   // the default clip, whenever the player is enabled
    WrapMode wrapMode = WrapMode::Default;

private:
    void Created() override;
    void Enabled() override;
    void Disabled() override;

    std::vector<AssetRef<AnimationClip>> Clips() const;
    void SetClips(const std::vector<AssetRef<AnimationClip>>& clips);
    WrapMode WrapOf(const AnimationState& state) const;

    std::vector<std::shared_ptr<AnimationState>> m_states;
};

}   // namespace engine
