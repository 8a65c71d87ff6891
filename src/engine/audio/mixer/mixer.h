#pragma once

#include "engine/audio/mixer/voice.h"
#include "engine/core/event_list.h"

namespace engine {

/// Runs the voices, once a frame in Phase::Sound: places them, gives the library's sources to the most important, and
/// finds those that have ended. The library does the mixing.
///
/// The device is opened for the first voice. While the clocks follow the frames, and where there is no sound card, it is
/// a loopback device that mixes exactly the frame's time. Sound follows real time, not the time scale, and rests while
/// the application is paused. Main thread only.
class Mixer
{
public:
    static Mixer& Instance();

    /// Of the loopback device, in frames a second.
    static constexpr int Rate = 48000;

    /// The audio clock: seconds that have been mixed.
    double Clock() const { return m_clock; }

    /// Raised before the voices are run, with the frame's seconds; also in a pause, so that fades go on.
    EventList<double> beforeMix;
    /// Raised with what the loopback device has mixed: interleaved stereo.
    EventList<std::span<const float>> mixed;
    /// Raised when the voices that ended in this frame have stopped.
    EventList<> afterMix;

private:
    friend class Voice;

    Mixer();
    void Add(Voice& voice) { m_voices.push_back(&voice); }
    void Remove(Voice& voice) { std::erase(m_voices, &voice); }

    void RunFrame();
    void OpenDevice();
    void CloseDevice();
    void SoundVoices();
    void Advance(double seconds);

    std::unique_ptr<SoundDevice> m_device;
    std::vector<Voice*> m_voices;   // those that play
    std::vector<float> m_samples;
    double m_clock = 0;
};

}   // namespace engine
