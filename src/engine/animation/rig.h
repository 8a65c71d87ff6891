#pragma once

#include "engine/animation/clip_tracks.h"
#include "engine/core/scene/game_object.h"

namespace engine {

/// A value for each channel of a rig.
using Pose = std::vector<Vector4>;

/// What one player's clips move. Private to this module.
///
/// A channel is one value in the scene: a bone's rotation, a component's colour. It is found by its path once, when the
/// first clip that moves it is bound, and remembers its value of that moment as its rest. From then on it follows its
/// object wherever that is put, and does nothing once that is destroyed. A player's frame:
///
///     rig.Bind(clip);            // every clip first: this may add channels
///     pose = rig.Rest();
///     rig.Sample(clip, seconds, pose);
///     rig.Write(pose);
class Rig
{
public:
    explicit Rig(Transform& root) : m_root(root) {}

    /// Costs next to nothing after the first time. Curves whose object or field isn't there are left out.
    void Bind(const AnimationClip& clip, bool mirrored = false);
    /// Has every clip look for its objects again. The channels stay.
    void Unbind() { m_bindings.clear(); }

    const Pose& Rest() const { return m_rest; }
    /// Replaces in the pose what the clip moves. Mirrored, left and right bones change places across the plane x = 0 of
    /// the root; a model without such pairs is posed as it is.
    void Sample(const AnimationClip& clip, float seconds, Pose& pose, bool mirrored = false);
    /// Adds to the pose how far the clip has come from its first frame.
    void Add(const AnimationClip& clip, float seconds, Pose& pose);
    /// Moves `pose` towards `other` by 0 to 1.
    void Blend(Pose& pose, const Pose& other, float weight) const;
    /// The channels whose path contains one of the words, whatever the case.
    void Select(std::span<const std::string> words, std::vector<bool>& selected) const;

    /// Has the processor fetch the bones while the clips are sampled. A crowd's bones don't stay in its caches from one
    /// frame to the next, and Write would wait for each in turn.
    void Prefetch() const;
    /// Writes what has been sampled since the last Release; all else is left alone.
    void Write(const Pose& pose) const;
    void Release();

private:
    using Kind = ClipTracks::Kind;
    static constexpr int none = -1;

    struct Channel
    {
        Handle<Component> target;
        Kind kind = Kind::Field;   // EulerAngles are a Rotation here
        std::uint8_t lanes = 0;    // that are written
        Vector3 restAngles{};      // of a rotation
    };
    /// What is seldom needed of a channel.
    struct Detail
    {
        std::string path;
        const ClassInfo* owner = nullptr;   // of the field
        const Field* field = nullptr;
        // The mirror image of a rotation q is before * Reflected(q) * after, in the channel `opposite`.
        int opposite = none;
        Quaternion before, after;
    };
    struct Binding
    {
        std::uint32_t tracksId = 0;
        std::vector<int> channels;   // by track
        bool hasOpposites = false;
    };

    Binding& BindingOf(const AnimationClip& clip);
    int ChannelOf(Transform& bone, Kind kind, const std::string& path);
    int FieldChannelOf(const GameObject& object, const ClipTracks::Target& target);
    int AddChannel(Channel channel, Detail detail, const Vector4& rest);
    /// A track's value in its channel's form; lanes without a curve are those of `otherwise`.
    Vector4 ValueOf(const ClipTracks& tracks, const ClipTracks::Track& track, float seconds, std::size_t channel,
                    const Vector4& otherwise) const;

    // rig_mirror.cpp
    void FindOpposite(std::size_t channel);
    Quaternion RestRotation(const Transform* bone) const;
    Vector4 Mirrored(std::size_t channel, const Vector4& value) const;

    Transform& m_root;
    std::vector<Channel> m_channels;
    std::vector<Detail> m_details;
    Pose m_rest;
    std::vector<Binding> m_bindings;
    std::optional<bool> m_hasPairs;   // found out when first mirrored
};

inline Quaternion ToRotation(const Vector4& v)
{
    return {v.x, v.y, v.z, v.w};
}
inline Vector3 ToVector3(const Vector4& v)
{
    return {v.x, v.y, v.z};
}
inline Vector4 ToLanes(const Quaternion& q)
{
    return {q.x, q.y, q.z, q.w};
}
inline Vector4 ToLanes(const Vector3& v)
{
    return {v.x, v.y, v.z, 0};
}

}   // namespace engine
