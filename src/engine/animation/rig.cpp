/*
 * Turns animation clips into changes of a scene's bones and component fields. Binding resolves
 * each track to the index of a channel, and that index reaches the channel's target, its details,
 * its rest value and its place in a pose. Sampling, adding and blending work on poses alone and
 * note in the channels which lanes they touched; writing then carries just those lanes into the
 * scene. Since binding may append channels, it comes before the pose is copied from the rest
 * values. Release clears the notes, so that the next write leaves alone what is no longer sampled.
 */
#include "engine/animation/rig.h"

#include "engine/files/text.h"

#include <algorithm>

namespace engine {

namespace {

// One bit for each lane: 1 is x, 2 is y, 4 is z and 8 is w, so 7 stands for x, y and z.
constexpr std::uint8_t threeLanes = 7, allLanes = 15;

Vector4 PickLanes(std::uint8_t lanes, const Vector4& picked, const Vector4& others)
{
    // With lanes = 5, x and z come from `picked`, y and w from `others`.
    return {lanes & 1 ? picked.x : others.x, lanes & 2 ? picked.y : others.y, lanes & 4 ? picked.z : others.z,
            lanes & 8 ? picked.w : others.w};
}

Vector3 PickLanes(std::uint8_t lanes, const Vector4& picked, const Vector3& others)
{
    return ToVector3(lanes == threeLanes ? picked : PickLanes(lanes, picked, ToLanes(others)));
}

Color* ColorIn(const Value& value)
{
    const auto* object = std::get_if<ObjectRef>(&value.data);
    return object ? object->As<Color>() : nullptr;
}

/// Of a number, a vector or a colour.
std::optional<Vector4> LanesOfField(const Value& value)
{
    // A number travels in x, where WriteFieldLanes picks it up again.
    if (const auto* number = std::get_if<double>(&value.data))
        return Vector4{static_cast<float>(*number), 0, 0, 0};
    if (const auto* vector = std::get_if<Value::Components>(&value.data))
        return vector->value;
    const Color* color = ColorIn(value);
    return color ? std::optional(color->ToVector()) : std::nullopt;
}

void WriteFieldLanes(Component& component, const ClassInfo& owner, const Field& field, std::uint8_t lanes,
                     const Vector4& value)
{
    if (field.kind == ValueKind::Number)
        return SetField(owner, field, &component, Value(value.x));
    // Such a field is changed in its memory, without a call of SetField.
    if (field.size > 0) {
        // A plain vector or colour: floats in place.
        std::byte* place = reinterpret_cast<std::byte*>(&component) + field.offset;
        Vector4 stored;
        // Copied out and back by bytes, field.size of them each way, so a field shorter than four
        // floats neither reads nor overwrites what lies behind it.
        std::memcpy(static_cast<void*>(&stored), place, field.size);
        stored = PickLanes(lanes, value, stored);
        std::memcpy(place, &stored, field.size);
        return;
    }
    // This field has no place in memory to write to: its value is fetched, changed in the lanes
    // concerned and set again as a whole.
    Value stored = GetField(owner, field, &component);
    const Vector4 v = PickLanes(lanes, value, LanesOfField(stored).value_or(Vector4()));
    // The colour belongs to the object that `stored` refers to, so changing it here changes what
    // SetField hands over below.
    if (Color* color = ColorIn(stored))
        *color = {v.x, v.y, v.z, v.w};
    else
        stored = Value::Components{v};
    SetField(owner, field, &component, stored);
}

}   // namespace

void Rig::Bind(const AnimationClip& clip, bool mirrored)
{
    Binding& binding = BindingOf(clip);
    // The flag is raised by a mirrored call alone. A clip bound plainly at first still gets its
    // opposites when it is later bound mirrored.
    if (!mirrored || std::exchange(binding.hasOpposites, true))
        return;
    // FindOpposite may add channels, but it touches neither m_bindings nor this list, so the
    // reference and the loop stay valid.
    for (int channel : binding.channels) {
        if (channel != none)
            FindOpposite(static_cast<std::size_t>(channel));
    }
}

Rig::Binding& Rig::BindingOf(const AnimationClip& clip)
{
    const ClipTracks& tracks = clip.Tracks();
    // Known by the id of the tracks, not by the clip: tracks with a new id get a binding of their
    // own.
    if (auto known = std::ranges::find(m_bindings, tracks.Id(), &Binding::tracksId); known != m_bindings.end())
        return *known;

    Binding binding;
    binding.tracksId = tracks.Id();
    for (std::size_t i = 0; i < tracks.All().size(); ++i) {
        const ClipTracks::Target& target = tracks.TargetOf(i);
        const Kind kind = tracks.All()[i].kind;
        Transform* bone = target.path.empty() ? &m_root : m_root.Find(target.path);
        // A track without a target still gets an entry, as Sample and Add walk tracks and entries
        // side by side.
        if (!bone || kind == Kind::RootMotion)
            binding.channels.push_back(none);
        else if (kind == Kind::Field)
            binding.channels.push_back(FieldChannelOf(bone->Object(), target));
        else
            binding.channels.push_back(
                ChannelOf(*bone, kind == Kind::EulerAngles ? Kind::Rotation : kind, target.path));
    }
    // The reference holds until the next binding is added or Unbind is called.
    return m_bindings.emplace_back(std::move(binding));
}

int Rig::ChannelOf(Transform& bone, Kind kind, const std::string& path)
{
    // Clips that move the same bone share its channel, which is what lets their values replace and
    // blend with each other.
    for (std::size_t i = 0; i < m_channels.size(); ++i) {
        if (m_channels[i].kind == kind && m_channels[i].target.InstanceId() == bone.InstanceId())
            return static_cast<int>(i);
    }
    Detail detail;
    detail.path = path;
    if (kind != Kind::Rotation)
        return AddChannel({&bone, kind}, detail,
                          ToLanes(kind == Kind::Scale ? bone.LocalScale() : bone.LocalPosition()));
    // The angles are kept beside the quaternion for Euler tracks that have curves for some of the
    // angles only; ValueOf fills in the others from them.
    return AddChannel({&bone, kind, 0, bone.LocalEulerAngles()}, detail, ToLanes(bone.LocalRotation()));
}

int Rig::FieldChannelOf(const GameObject& object, const ClipTracks::Target& target)
{
    // The first component that has a field of this name with a number, a vector or a colour in it
    // is taken. One whose field holds something else is passed over.
    for (Component* component : object.Components()) {
        auto [owner, field] = component->Class().FindField(target.field);
        if (!field)
            continue;
        for (std::size_t i = 0; i < m_channels.size(); ++i) {
            if (m_details[i].field == field && m_channels[i].target.Get() == component)
                return static_cast<int>(i);
        }
        if (std::optional<Vector4> rest = LanesOfField(GetField(*owner, *field, component))) {
            Detail detail;
            detail.path = target.path;
            detail.owner = owner;
            detail.field = field;
            return AddChannel({component, Kind::Field}, detail, *rest);
        }
    }
    return none;
}

int Rig::AddChannel(Channel channel, Detail detail, const Vector4& rest)
{
    // The three lists grow together and never shrink, so an index stays good in bindings, in
    // `opposite` and in poses made earlier.
    m_channels.push_back(channel);
    m_details.push_back(std::move(detail));
    m_rest.push_back(rest);
    return static_cast<int>(m_channels.size()) - 1;
}

inline Vector4 Rig::ValueOf(const ClipTracks& tracks, const ClipTracks::Track& track, float seconds,
                            std::size_t channel, const Vector4& otherwise) const
{
    const Vector4 value = tracks.Evaluate(track, seconds);
    // Missing angles are filled in before the conversion, since the lanes of a quaternion are not
    // angles. With a curve for y alone, the result is made of rest x, sampled y and rest z.
    // `otherwise` plays no part here.
    if (track.kind == Kind::EulerAngles)
        return ToLanes(Quaternion::Euler(PickLanes(track.lanes, value, m_channels[channel].restAngles)));
    const bool isWhole = track.lanes == (track.kind == Kind::Position ? threeLanes : allLanes);
    return isWhole ? value : PickLanes(track.lanes, value, otherwise);
}

void Rig::Sample(const AnimationClip& clip, float seconds, Pose& pose, bool mirrored)
{
    const ClipTracks& tracks = clip.Tracks();
    // The clip should have been bound before `pose` was made: binding it here could add channels
    // that lie beyond the end of the pose.
    const int* bound = BindingOf(clip).channels.data();
    for (const ClipTracks::Track& track : tracks.All()) {
        if (*bound++ == none)
            continue;
        // The pointer has already moved on, so the entry just tested is the one behind it.
        const auto channel = static_cast<std::size_t>(bound[-1]);
        if (mirrored && m_details[channel].opposite != none) {
            const auto opposite = static_cast<std::size_t>(m_details[channel].opposite);
            // Missing lanes come from the rest and not from the pose, where this channel may
            // already hold the mirror image of the other side. The whole value is reflected, so
            // all three lanes of the opposite count as written.
            pose[opposite] = Mirrored(channel, ValueOf(tracks, track, seconds, channel, m_rest[channel]));
            m_channels[opposite].lanes = threeLanes;
        } else {
            pose[channel] = ValueOf(tracks, track, seconds, channel, pose[channel]);
            m_channels[channel].lanes |= track.lanes;
        }
    }
}

void Rig::Add(const AnimationClip& clip, float seconds, Pose& pose)
{
    const ClipTracks& tracks = clip.Tracks();
    const int* bound = BindingOf(clip).channels.data();
    for (const ClipTracks::Track& track : tracks.All()) {
        if (*bound++ == none)
            continue;
        const auto channel = static_cast<std::size_t>(bound[-1]);
        // Both values take missing lanes from the rest, so these cancel out. A position with y = 1
        // at the start and 1.5 now raises a pose's y of 2 to 2.5.
        const Vector4 start = ValueOf(tracks, track, 0, channel, m_rest[channel]);
        const Vector4 now = ValueOf(tracks, track, seconds, channel, m_rest[channel]);
        // Rotations don't add up by lanes: the turn from start to now is multiplied on the right,
        // and so happens in the space of the bone as already posed.
        if (m_channels[channel].kind == Kind::Rotation)
            pose[channel] = ToLanes(ToRotation(pose[channel]) * Inverse(ToRotation(start)) * ToRotation(now));
        else
            pose[channel] += now - start;
        m_channels[channel].lanes |= track.lanes;
    }
}

void Rig::Blend(Pose& pose, const Pose& other, float weight) const
{
    // `other` needs at least as many values as `pose`.
    for (std::size_t i = 0; i < pose.size(); ++i) {
        // Rotations take the shorter way, and get their length back when they are written.
        const bool isFarSide = m_channels[i].kind == Kind::Rotation && Dot(pose[i], other[i]) < 0;
        // q and -q are the same rotation, so the far one is negated: at weight 0.25 that gives
        // 0.75 * pose - 0.25 * other.
        pose[i] = pose[i] * (1 - weight) + other[i] * (isFarSide ? -weight : weight);
    }
}

void Rig::Select(std::span<const std::string> words, std::vector<bool>& selected) const
{
    // Goes on where the last call stopped, so channels added since then are judged and earlier
    // answers stay. For other words, start with an empty list.
    for (std::size_t i = selected.size(); i < m_details.size(); ++i) {
        const std::string path = LowerCase(m_details[i].path);
        selected.push_back(std::ranges::any_of(
            words, [&](const std::string& word) { return path.find(LowerCase(word)) != std::string::npos; }));
    }
}

void Rig::Prefetch() const
{
    for (const Channel& channel : m_channels) {
        // A field's channel may point to any component, so the cast to Transform is good for the
        // other kinds only.
        if (const Component* target = channel.target.Get(); target && channel.kind != Kind::Field) {
            const auto& bone = static_cast<const Transform&>(*target);
            __builtin_prefetch(&bone.LocalPosition());
            __builtin_prefetch(&bone.LocalScale() + 1);
            __builtin_prefetch(&bone.Children());
        }
    }
}

void Rig::Write(const Pose& pose) const
{
    // The first write marks all bones below, along these lists.
    for (const Channel& channel : m_channels) {
        if (const Component* target = channel.target.Get(); target && channel.kind != Kind::Field)
            __builtin_prefetch(static_cast<const Transform*>(target)->Children().data());
    }
    // Goes by the length of the pose: channels added after it was made are not written.
    for (std::size_t i = 0; i < pose.size(); ++i) {
        const Channel& channel = m_channels[i];
        Component* target = channel.target.Get();
        // Skips objects that are gone and channels that nothing has sampled since the last
        // Release.
        if (!target || channel.lanes == 0)
            continue;
        if (channel.kind == Kind::Field) {
            WriteFieldLanes(*target, *m_details[i].owner, *m_details[i].field, channel.lanes, pose[i]);
            continue;
        }
        auto& bone = static_cast<Transform&>(*target);
        if (channel.kind == Kind::Rotation) {
            // Blending shortens a quaternion: halfway between two at right angles its length is
            // about 0.71. A length of zero has no direction left to restore, hence the identity.
            const float length = pose[i].Length();
            bone.SetLocalRotation(length > 0 ? ToRotation(pose[i] * (1 / length)) : Quaternion::Identity());
        } else if (channel.kind == Kind::Position) {
            // Lanes without a curve are read back from the bone, so what other code has set there
            // survives.
            bone.SetLocalPosition(PickLanes(channel.lanes, pose[i], bone.LocalPosition()));
        } else {
            bone.SetLocalScale(PickLanes(channel.lanes, pose[i], bone.LocalScale()));
        }
    }
}

void Rig::Release()
{
    // The channels and their rest values stay; only the record of what to write is emptied.
    for (Channel& channel : m_channels)
        channel.lanes = 0;
}

}   // namespace engine
