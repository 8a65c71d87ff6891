#pragma once

#include "engine/audio/clips/sound_data.h"
#include "engine/maths/vector.h"

#include <vector>

// The bank file
// =============
// "SNDBANK" and the format, a byte 1; then the members of SoundBank and of all within it, in the order in which they are
// declared here. Numbers are 4 bytes, little-endian; a flag is a byte; a text or a list is its count and then its
// elements; a clip is its WAV or Ogg Vorbis file as a text.
namespace engine {

/// Sound events with their clips, as `pack bank` writes them.
struct SoundBank
{
    /// How a game parameter changes a sound's gain.
    struct Parameter
    {
        std::string name;
        std::vector<Vector2> gain;   // (value, gain) by ascending value: joined by straight lines, held outside

        float GainAt(float value) const;
    };
    struct Play
    {
        std::uint32_t clip = 0;   // its place in `clips`
        bool loop = false;
        float gain = 1;
        bool spatial = false;
        float minDistance = 1;
        float maxDistance = 80;
        std::vector<Parameter> parameters;   // their gains multiply
    };
    struct Stop
    {
        std::string event;
        float fade = 0;            // seconds
        bool everywhere = false;   // else only on the object that posts
    };
    struct Event
    {
        std::string name;
        std::vector<Play> play;
        std::vector<Stop> stop;   // carried out first
    };

    /// Throws when the bytes are no bank, or a damaged one.
    static SoundBank Parse(std::string_view bytes);
    std::string Bytes() const;

    std::vector<std::shared_ptr<SoundData>> clips;
    std::vector<Event> events;
};

}   // namespace engine
