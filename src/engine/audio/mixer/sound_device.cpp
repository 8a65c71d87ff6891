/*
 * Opens OpenAL with one context, on the default sound card or on a loopback device, and keeps a
 * pool of sources for the voices. A source is generated only when the pool is empty and comes back
 * rewound and without buffers, so its fixed settings are made once. If no context can be made, the
 * source count stays 0.
 */
#include "engine/audio/mixer/sound_device.h"

#include "engine/audio/mixer/mixer.h"
#include "engine/core/log.h"

#define AL_ALEXT_PROTOTYPES
#include <AL/al.h>
#include <AL/alc.h>
#include <AL/alext.h>

namespace engine {

SoundDevice::SoundDevice(bool loopback)
{
    if (!loopback) {
        m_device = alcOpenDevice(nullptr);
        // On failure MakeContext has already closed the card's device, so m_device is free to take
        // the loopback device.
        if (MakeContext(nullptr))
            return;
        Log::Message("there is no sound card: sounds play unheard");
    }
    m_device = alcLoopbackOpenDeviceSOFT(nullptr);
    const ALCint format[] = {
        ALC_FORMAT_CHANNELS_SOFT, ALC_STEREO_SOFT, ALC_FORMAT_TYPE_SOFT, ALC_FLOAT_SOFT, ALC_FREQUENCY, Mixer::Rate, 0};
    m_isLoopback = MakeContext(format);
    if (!m_isLoopback)
        Log::Error("the sound library can't be started");
}

bool SoundDevice::MakeContext(const int* attributes)
{
    auto* device = static_cast<ALCdevice*>(m_device);
    if (!device)
        return false;
    ALCcontext* context = alcCreateContext(device, attributes);
    if (!context) {
        alcCloseDevice(device);
        return false;
    }
    m_context = context;
    alcMakeContextCurrent(context);
    // The library must not attenuate by distance or shift the pitch: Voice::Aim works out the gain
    // itself and sends only a direction as the position.
    alDistanceModel(AL_NONE);
    alDopplerFactor(0);
    ALCint mono = 0, stereo = 0;
    alcGetIntegerv(device, ALC_MONO_SOURCES, 1, &mono);
    alcGetIntegerv(device, ALC_STEREO_SOURCES, 1, &stereo);
    m_sourceCount = mono + stereo;
    m_freeSources.reserve(m_sourceCount);
    return true;
}

SoundDevice::~SoundDevice()
{
    // Without a context there is no open device left either, as MakeContext closes it when it
    // fails.
    if (!m_context)
        return;
    alcMakeContextCurrent(nullptr);
    alcDestroyContext(static_cast<ALCcontext*>(m_context));
    alcCloseDevice(static_cast<ALCdevice*>(m_device));
}

void SoundDevice::Render(std::span<float> samples)
{
    // The library counts frames, not floats: 4800 floats are 2400 frames.
    alcRenderSamplesSOFT(static_cast<ALCdevice*>(m_device), samples.data(), static_cast<ALCsizei>(samples.size() / 2));
}

void SoundDevice::SetPaused(bool paused)
{
    // A loopback device needs no pause, as it mixes only when Render is called.
    if (m_context && !m_isLoopback)
        (paused ? alcDevicePauseSOFT : alcDeviceResumeSOFT)(static_cast<ALCdevice*>(m_device));
}

void SoundDevice::BeginChanges()
{
    alDeferUpdatesSOFT();
}

void SoundDevice::EndChanges()
{
    alProcessUpdatesSOFT();
}

unsigned SoundDevice::TakeSource()
{
    ALuint source = 0;
    if (!m_freeSources.empty()) {
        source = m_freeSources.back();
        m_freeSources.pop_back();
    } else {
        alGenSources(1, &source);
        alSourcei(source, AL_SOURCE_RELATIVE, AL_TRUE);
        alSourcei(source, AL_DIRECT_CHANNELS_SOFT, AL_TRUE);   // stereo goes to the speakers as it is
        alSourcef(source, AL_MAX_GAIN, Voice::MaxGain);
    }
    return source;
}

void SoundDevice::ReturnSource(unsigned source)
{
    // A buffer can't be taken from a source that plays or is paused, so it is rewound first.
    // Setting buffer 0 also lets go of all queued buffers.
    alSourceRewind(source);
    alSourcei(source, AL_BUFFER, 0);
    m_freeSources.push_back(source);
}

}   // namespace engine
