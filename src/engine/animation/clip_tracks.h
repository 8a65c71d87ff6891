#pragma once

#include "engine/animation/animation_clip.h"

#include <span>

namespace engine {

/// A clip's curves, ready for sampling. Private to this module.
///
/// The curves of one value (x, y and z of a position) become one track of up to four lanes. It is cut wherever any of
/// them has a key, and each piece is one cubic polynomial for all lanes: the same numbers as the curves give, with one
/// search.
class ClipTracks
{
public:
    enum class Kind : std::uint8_t
    {
        Position,
        Rotation,
        EulerAngles,
        Scale,
        RootMotion,
        Field
    };
    struct Track
    {
        Kind kind = Kind::Field;
        std::uint8_t lanes = 0;   // a bit for each that has a curve; the others read as 0
        std::uint32_t firstPiece = 0;
        std::uint32_t pieceCount = 0;
        float piecesPerSecond = 0;
    };
    struct Target
    {
        std::string path;
        std::string field;   // without its lane
    };

    explicit ClipTracks(std::span<const ClipCurve> curves);

    /// Another one for every ClipTracks of this run.
    std::uint32_t Id() const { return m_id; }
    const std::vector<Track>& All() const { return m_tracks; }
    const Target& TargetOf(std::size_t track) const { return m_targets[track]; }

    /// `seconds` is 0 or more.
    Vector4 Evaluate(const Track& track, float seconds) const
    {
        // Keys are mostly spaced evenly, so the first guess is mostly right.
        const Piece* first = &m_pieces[track.firstPiece];
        const Piece* last = first + track.pieceCount - 1;
        const float guess = std::min(static_cast<float>(track.pieceCount - 1), seconds * track.piecesPerSecond);
        const Piece* piece = first + static_cast<std::uint32_t>(guess);
        while (piece > first && seconds < piece->start)
            --piece;
        while (piece < last && seconds >= piece[1].start)
            ++piece;
        const float u = Clamp01((seconds - piece->start) * piece->perSecond);
        return piece->terms[0] + (piece->terms[1] + (piece->terms[2] + piece->terms[3] * u) * u) * u;
    }

    /// Where the "rootMotion" curves are; zero without any.
    Vector3 RootPosition(float seconds) const;

private:
    struct Piece
    {
        float start = 0;       // seconds
        float perSecond = 0;   // 1 / its length; 0 for the last, which holds its value
        Vector4 terms[4];      // of the powers 0 to 3 of the fraction passed
    };
    using Lanes = std::array<const Curve*, 4>;

    void AddTrack(const Target& target, const Lanes& lanes);

    std::uint32_t m_id;
    std::vector<Track> m_tracks;
    std::vector<Target> m_targets;
    std::vector<Piece> m_pieces;
    int m_rootMotion = -1;   // its track
};

}   // namespace engine
