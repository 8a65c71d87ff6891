#pragma once

#include <cstdint>
#include <deque>

namespace engine {

/// Root mean square; 1 is full scale.
struct Loudness
{
    float left = 0;
    float right = 0;
};

/// Ears for tests: measures what the loopback device has mixed since the last Reset, or the last minute of it.
class SoundMeter
{
public:
    SoundMeter();
    SoundMeter(const SoundMeter&) = delete;
    SoundMeter& operator=(const SoundMeter&) = delete;
    ~SoundMeter();

    Loudness Measure() const;
    /// Of that tone alone.
    Loudness Measure(float hertz) const;
    void Reset();

private:
    /// Those of the silence before the device was opened, too.
    double FrameCount() const;

    double m_since = 0;            // of the audio clock
    std::deque<float> m_samples;   // interleaved
    std::uint64_t m_subscription;
};

}   // namespace engine
