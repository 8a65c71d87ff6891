#pragma once

#include "engine/audio/clips/sound_data.h"
#include "engine/audio/listeners.h"
#include "engine/maths/quaternion.h"

namespace engine {

class SoundDevice;
class StreamQueue;

/// One sound that plays: what audio sources, sound events and movies are heard through.
///
/// Its owner sets the public members at will; once a frame the mixer passes on to the library what has changed. When
/// there are more voices than the library has sources, the least important run on in silence.
class Voice
{
public:
    Voice();
    Voice(const Voice&) = delete;
    Voice& operator=(const Voice&) = delete;
    ~Voice();

    /// From `from` seconds into the sound, at the time `at` of Mixer::Clock, or now when that has passed.
    void Play(std::shared_ptr<SoundData> sound, double from = 0, double at = 0);
    /// A stream that somebody else feeds. It neither loops nor seeks.
    void Play(std::shared_ptr<SoundStream> stream);
    void Stop();
    /// Also while it is paused or waits for its time; false from the frame in which the sound has ended.
    bool IsPlaying() const { return m_sound || m_stream; }

    /// Seconds into the sound.
    double Time() const;
    void SetTime(double seconds);
    /// Forgets its `place`, and is heard where that was.
    void LeavePlace();

    static constexpr float MaxGain = 4;

    float gain = 1;       // 0 to MaxGain
    float pitch = 1;      // speed, 0.01 to 8
    int priority = 128;   // lower is more important
    bool loop = false;
    bool paused = false;

    float spatialBlend = 0;    // 0: 2D; 1: placed in the world. Above 0 stereo is mixed down
    float minDistance = 1;     // full gain up to here,
    float maxDistance = 500;   // falling linearly to 0 here
    Handle<Transform> place;   // the last position stays when it is destroyed
    SoundLayer layer = SoundLayer::Sources;

private:
    friend class Mixer;

    struct Ears
    {
        Vector3 position;
        Quaternion fromWorld = Quaternion::Identity();
    };
    /// What the library is told.
    struct Output
    {
        float gain = 0;
        float pitch = 1;
        Vector3 direction;   // in the listener's axes
    };

    void Aim(const Ears& ears);
    bool IsMoreImportant(const Voice& other) const;
    /// Takes a source when it has none, and brings the source up to date.
    void Sound(SoundDevice& device, double clock);
    void Bind(SoundDevice& device, double clock);
    void Send(bool all);
    /// Gives up its source and goes on in silence.
    void Unbind();
    /// Follows the clock to the end of the last `seconds`. Returns false when the sound has ended.
    bool Advance(double seconds, double clock);
    bool WantsMixDown() const { return spatialBlend > 0 && m_sound && m_sound->Channels() == 2; }

    std::shared_ptr<SoundData> m_sound;
    std::shared_ptr<SoundStream> m_stream;
    double m_time = 0;      // seconds into the sound; while it has a source, where that began
    double m_startAt = 0;   // of the mixer's clock
    bool m_rests = false;   // it played before the application was paused
    Vector3 m_position;
    Output m_output;

    // While it has a source:
    SoundDevice* m_device = nullptr;
    unsigned m_source = 0;
    std::unique_ptr<StreamQueue> m_queue;   // unless the source plays the sound's own buffer
    Output m_sent;
    bool m_sentLoop = false;
    bool m_sentPaused = false;
    bool m_isMixedDown = false;
};

}   // namespace engine
