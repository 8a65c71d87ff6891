/*
 * Gathers the stereo samples that the mixer raises and works out the root mean square of each
 * channel, for the whole sound or for a single frequency. It divides by the clock time since Reset
 * rather than by the samples gathered, so time in which nothing was raised counts as silence.
 */
#include "engine/audio/mixer/sound_meter.h"

#include "engine/audio/mixer/mixer.h"

#include <complex>

namespace engine {

namespace {

constexpr int longestMeasure = 60;   // seconds

}   // namespace

SoundMeter::SoundMeter()
{
    Reset();
    m_subscription = Mixer::Instance().mixed.Add([this](std::span<const float> samples) {
        // 60 seconds are 5,760,000 floats. The number is even, so dropping the oldest keeps left
        // samples at even indices.
        constexpr std::ptrdiff_t most = 2 * longestMeasure * Mixer::Rate;
        m_samples.insert(m_samples.end(), samples.begin(), samples.end());
        if (std::ssize(m_samples) > most)
            m_samples.erase(m_samples.begin(), m_samples.end() - most);
    });
}

SoundMeter::~SoundMeter()
{
    Mixer::Instance().mixed.Remove(m_subscription);
}

void SoundMeter::Reset()
{
    m_samples.clear();
    m_since = Mixer::Instance().Clock();
}

double SoundMeter::FrameCount() const
{
    // Capped like the samples that are kept, and at least 1 so that measuring right after Reset
    // doesn't divide by zero.
    return std::max(std::min<double>(Mixer::Instance().Clock() - m_since, longestMeasure) * Mixer::Rate, 1.0);
}

Loudness SoundMeter::Measure() const
{
    double squares[2] = {};
    for (std::size_t i = 0; i < m_samples.size(); ++i)
        squares[i % 2] += m_samples[i] * m_samples[i];
    const double frames = FrameCount();
    return {static_cast<float>(std::sqrt(squares[0] / frames)), static_cast<float>(std::sqrt(squares[1] / frames))};
}

Loudness SoundMeter::Measure(float hertz) const
{
    // One term of the Fourier transform.
    const std::complex<double> turn = std::polar(1.0, 2 * std::numbers::pi * hertz / Mixer::Rate);
    std::complex<double> phase = 1, left, right;
    for (std::size_t i = 0; i < m_samples.size(); i += 2, phase *= turn) {
        left += phase * static_cast<double>(m_samples[i]);
        right += phase * static_cast<double>(m_samples[i + 1]);
    }
    // A sine of amplitude 1 sums to about half the number of frames. Times the square root of 2
    // over that number, this gives 0.707, its root mean square.
    const double scale = std::numbers::sqrt2 / FrameCount();
    return {static_cast<float>(std::abs(left) * scale), static_cast<float>(std::abs(right) * scale)};
}

}   // namespace engine
