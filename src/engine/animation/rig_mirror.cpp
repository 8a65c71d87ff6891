#include "engine/animation/rig.h"

#include <algorithm>

// Mirroring. What is reflected is how far a bone has turned from its rest in the space of the model, so the axes of a
// left and a right bone may lie any way.
namespace engine {

namespace {

bool IsSmallLetter(char c)
{
    return c >= 'a' && c <= 'z';
}
bool IsCapital(char c)
{
    return c >= 'A' && c <= 'Z';
}

/// With left for right and right for left: "LeftArm", "arm_left", "Bip L Hand", "hand.r".
std::string OppositeName(std::string_view name)
{
    static constexpr std::pair<std::string_view, std::string_view> sides[] = {
        {"left", "right"}, {"Left", "Right"}, {"LEFT", "RIGHT"}, {"l", "r"}, {"L", "R"}};
    std::string opposite;
    while (!name.empty()) {
        // A word: capitals alone, small letters after at most one capital, or any one other character.
        std::size_t size = 1;
        const bool allCapitals = IsCapital(name[0]) && name.size() > 1 && IsCapital(name[1]);
        auto goesOn = [&](std::size_t i) {
            if (allCapitals)
                return IsCapital(name[i]) && !(i + 1 < name.size() && IsSmallLetter(name[i + 1]));
            return (IsCapital(name[0]) || IsSmallLetter(name[0])) && IsSmallLetter(name[i]);
        };
        while (size < name.size() && goesOn(size))
            ++size;
        const std::string_view word = name.substr(0, size);
        auto side = std::ranges::find_if(sides, [&](auto& s) { return s.first == word || s.second == word; });
        opposite += side == std::end(sides) ? word : side->first == word ? side->second : side->first;
        name.remove_prefix(size);
    }
    return opposite;
}

/// Whether two siblings anywhere below are each other's left and right.
bool HasPairs(const Transform& parent)
{
    return std::ranges::any_of(parent.Children(), [&](const Transform* child) {
        const Transform* opposite = parent.Find(OppositeName(child->Object().Name()));
        return (opposite && opposite->Object().Name() != child->Object().Name()) || HasPairs(*child);
    });
}

Quaternion Reflected(const Quaternion& q)
{
    return {q.x, -q.y, -q.z, q.w};
}

}   // namespace

void Rig::FindOpposite(std::size_t channel)
{
    if (!m_hasPairs)
        m_hasPairs = HasPairs(m_root);
    const Kind kind = m_channels[channel].kind;
    auto* bone = kind == Kind::Field ? nullptr : static_cast<Transform*>(m_channels[channel].target.Get());
    if (!*m_hasPairs || !bone || bone == &m_root || m_details[channel].opposite != none)
        return;

    // A bone in the middle is its own opposite.
    const std::string path = OppositeName(m_details[channel].path);
    Transform* other = m_root.Find(path);
    if (!other)
        other = bone;
    const int opposite = ChannelOf(*other, kind, path);
    Detail& detail = m_details[channel];
    detail.opposite = opposite;
    detail.before = Inverse(RestRotation(other->Parent())) * Reflected(RestRotation(bone->Parent()));
    detail.after = Inverse(Reflected(RestRotation(bone))) * RestRotation(other);
}

Quaternion Rig::RestRotation(const Transform* bone) const
{
    if (!bone || bone == &m_root)
        return Quaternion::Identity();
    Quaternion local = bone->LocalRotation();
    for (std::size_t i = 0; i < m_channels.size(); ++i) {
        if (m_channels[i].kind == Kind::Rotation && m_channels[i].target.Get() == bone)
            local = ToRotation(m_rest[i]);
    }
    return RestRotation(bone->Parent()) * local;
}

Vector4 Rig::Mirrored(std::size_t channel, const Vector4& value) const
{
    const Detail& detail = m_details[channel];
    if (m_channels[channel].kind == Kind::Rotation)
        return ToLanes(detail.before * Reflected(ToRotation(value)) * detail.after);
    if (m_channels[channel].kind == Kind::Scale)
        return value;
    const Vector4 way = value - m_rest[channel];
    return m_rest[static_cast<std::size_t>(detail.opposite)] + ToLanes(detail.before * Vector3{-way.x, way.y, way.z});
}

}   // namespace engine
