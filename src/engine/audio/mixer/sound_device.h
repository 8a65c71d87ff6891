#pragma once

#include <span>
#include <vector>

namespace engine {

/// The library's device with its one context and its sources. Private to the mixer.
class SoundDevice
{
public:
    /// The sound card, or the loopback device when `loopback` is set or there is no card.
    explicit SoundDevice(bool loopback);
    SoundDevice(const SoundDevice&) = delete;
    SoundDevice& operator=(const SoundDevice&) = delete;
    ~SoundDevice();

    /// A loopback device mixes only in Render; a card mixes on a thread of the library.
    bool IsLoopback() const { return m_isLoopback; }
    /// Interleaved stereo at Mixer::Rate.
    void Render(std::span<float> samples);
    void SetPaused(bool paused);

    /// Changes between the two are heard together.
    void BeginChanges();
    void EndChanges();

    /// 0 when the library has failed altogether: all voices are silent then.
    std::size_t SourceCount() const { return m_sourceCount; }
    /// A stopped source, relative to the listener and without roll-off; 0 when there is none.
    unsigned TakeSource();
    void ReturnSource(unsigned source);

private:
    bool MakeContext(const int* attributes);

    void* m_device = nullptr;
    void* m_context = nullptr;
    bool m_isLoopback = false;
    std::size_t m_sourceCount = 0;
    std::vector<unsigned> m_freeSources;
};

}   // namespace engine
