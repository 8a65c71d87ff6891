/*
 * Turns a clip's curves into tracks of cubic pieces. Curves are grouped by path and field into
 * lanes, then each group is cut at its key times and fitted piece by piece. The pieces of all
 * tracks stand in one array, where each track has a consecutive run; a track and its target share
 * an index.
 */
#include "engine/animation/clip_tracks.h"

#include <algorithm>
#include <map>

namespace engine {

namespace {

/// "color.g" is lane 1 of "color"; a name without such an ending is lane 0 of itself.
std::pair<std::string, std::size_t> SplitLane(const std::string& field)
{
    const bool hasEnding = field.size() > 2 && field[field.size() - 2] == '.';
    const std::size_t letter = hasEnding ? std::string_view("xyzwrgba").find(field.back()) : std::string::npos;
    if (letter == std::string::npos)
        return {field, 0};
    // The colour letters follow the four axes: r is 4 and lands on lane 0 like x, a is 7 and lands
    // on lane 3 like w.
    return {field.substr(0, field.size() - 2), letter % 4};
}

ClipTracks::Kind KindOfField(std::string_view field)
{
    using enum ClipTracks::Kind;
    static constexpr std::pair<std::string_view, ClipTracks::Kind> kinds[] = {{"localPosition", Position},
                                                                              {"localRotation", Rotation},
                                                                              {"localEulerAngles", EulerAngles},
                                                                              {"localScale", Scale},
                                                                              {"rootMotion", RootMotion}};
    for (auto [name, kind] : kinds) {
        if (name == field)
            return kind;
    }
    return Field;
}

}   // namespace

ClipTracks::ClipTracks(std::span<const ClipCurve> curves)
{
    static std::uint32_t lastId = 0;
    m_id = ++lastId;

    std::map<std::pair<std::string, std::string>, Lanes> values;
    for (const ClipCurve& each : curves) {
        auto [field, lane] = SplitLane(each.field);
        // A curve without keys gives no lane, and a value with only such curves gets no track. Of
        // two curves for one lane the later stays.
        if (!each.curve.Keys().empty())
            values[{each.path, field}][lane] = &each.curve;
    }
    for (const auto& [target, lanes] : values)
        AddTrack({target.first, target.second}, lanes);
}

void ClipTracks::AddTrack(const Target& target, const Lanes& lanes)
{
    Track track{.kind = KindOfField(target.field), .firstPiece = static_cast<std::uint32_t>(m_pieces.size())};
    // The 0 lets every track begin with a piece at the clip's start, even when its first key comes
    // later.
    std::vector<float> times{0};
    for (std::size_t lane = 0; lane < lanes.size(); ++lane) {
        if (!lanes[lane])
            continue;
        track.lanes |= 1 << lane;
        for (const Curve::Key& key : lanes[lane]->Keys())
            times.push_back(std::max(key.time, 0.0f));
    }
    std::ranges::sort(times);
    // Equal times would make a piece of length 0, and 1 / span would divide by it.
    times.erase(std::unique(times.begin(), times.end()), times.end());

    auto at = [&](float time) {
        auto lane = [&](std::size_t i) { return lanes[i] ? lanes[i]->Evaluate(time) : 0; };
        return Vector4{lane(0), lane(1), lane(2), lane(3)};
    };
    for (std::size_t i = 0; i + 1 < times.size(); ++i) {
        // Four values fix a cubic. None is taken at the piece's end, where a curve may jump.
        const float span = times[i + 1] - times[i];
        const Vector4 a = at(times[i]), b = at(times[i] + span / 4), c = at(times[i] + span / 2),
                      d = at(times[i] + span * 3 / 4);
        // Differences of the four samples, turned into powers of the fraction passed. Samples of
        // 0, 1/16, 4/16 and 9/16 give 1/16, 2/16 and 0, so the terms are 0, 0, 1 and 0: the
        // square.
        const Vector4 first = b - a, second = (c - b) - first, third = (d - c) - (c - b) - second;
        m_pieces.push_back(
            {times[i], 1 / span, {a, (first - second / 2 + third / 3) * 4, (second - third) * 8, third * (32.0f / 3)}});
    }
    m_pieces.push_back({times.back(), 0, {at(times.back()), {}, {}, {}}});

    track.pieceCount = static_cast<std::uint32_t>(times.size());
    // Five times that end at 2 seconds give 4 / 2 = 2, so the first guess for 1.2 seconds is piece
    // 2.
    track.piecesPerSecond = times.back() > 0 ? static_cast<float>(times.size() - 1) / times.back() : 0;
    if (track.kind == Kind::RootMotion)
        m_rootMotion = static_cast<int>(m_tracks.size());
    m_tracks.push_back(track);
    m_targets.push_back(target);
}

Vector3 ClipTracks::RootPosition(float seconds) const
{
    if (m_rootMotion < 0)
        return {};
    const Vector4 position = Evaluate(m_tracks[static_cast<std::size_t>(m_rootMotion)], seconds);
    return {position.x, position.y, position.z};
}

}   // namespace engine
