/*
 * Plays sounds through mixer voices: the one that an AudioSource owns, or one from a shared pool
 * for PlayOneShot. The source keeps the volume, the mute flag and the start time itself and passes
 * the results on to its voice. Enabling and Play both lead to PlayAt, which starts the voice.
 */
#include "engine/audio/audio_source.h"

#include "engine/audio/mixer/mixer.h"
#include "engine/core/scene/transform.h"

#include <algorithm>
#include <deque>

namespace engine {

void AudioSource::Describe(ClassRecord<AudioSource>& c)
{
    using S = AudioSource;
    c.Property("clip", &S::Clip, &S::SetClip);
    c.Field("playOnEnable", &S::playOnEnable);
    c.Property("loop", &S::Loop, &S::SetLoop);
    c.Property("volume", &S::Volume, &S::SetVolume);
    c.Property("mute", &S::Mute, &S::SetMute);
    c.Property("pitch", &S::Pitch, &S::SetPitch);
    c.Property("priority", &S::Priority, &S::SetPriority);
    c.Property("spatialBlend", &S::SpatialBlend, &S::SetSpatialBlend);
    c.Property("minDistance", &S::MinDistance, &S::SetMinDistance);
    c.Property("maxDistance", &S::MaxDistance, &S::SetMaxDistance);
    c.Computed("time", &S::Time, &S::SetTime);
    c.Property("isPlaying", &S::IsPlaying);
    c.StaticProperty("clock", &S::Clock);
    c.Method("Play", &S::Play);
    c.Method("PlayAt", &S::PlayAt);
    c.Method("Stop", &S::Stop);
}

void AudioSource::Enabled()
{
    if (playOnEnable)
        Play();
}

void AudioSource::SetClip(AudioClip* clip)
{
    if (clip != m_clip.Get())
        m_voice.Stop();
    m_clip = clip;
}

void AudioSource::PlayAt(double clockTime)
{
    if (!m_clip || !IsActiveAndEnabled())
        return;
    m_voice.place = &Transform();
    // The exchange uses the start time up, so it counts for one start only; the early return above
    // leaves it in place.
    m_voice.Play(m_clip->Data(), std::exchange(m_startTime, 0), clockTime);
}

void AudioSource::Stop()
{
    m_voice.Stop();
    m_startTime = 0;
}

double AudioSource::Clock()
{
    return Mixer::Instance().Clock();
}

void AudioSource::SetTime(float seconds)
{
    // While stopped, a negative time or NaN fails the comparison and is kept as 0.
    if (IsPlaying())
        m_voice.SetTime(seconds);
    else
        m_startTime = seconds > 0 ? seconds : 0;
}

void AudioSource::SetVolume(float volume)
{
    m_volume = Clamp01(volume);
    // m_volume stays as set while muted: 0.5 gives a gain of 0, and unmuting brings 0.5 back.
    m_voice.gain = m_mute ? 0 : m_volume;
}

void AudioSource::SetMute(bool mute)
{
    m_mute = mute;
    SetVolume(m_volume);
}

void PlayOneShot(const AudioClip& clip, float volume, float pitch)
{
    // A deque keeps its voices in place as it grows, and those that have ended are used again.
    static auto& voices = *new std::deque<Voice>;
    const auto idle = std::ranges::find(voices, false, &Voice::IsPlaying);
    Voice& voice = idle != voices.end() ? *idle : voices.emplace_back();
    voice.gain = Clamp01(volume);
    voice.pitch = pitch;
    voice.Play(clip.Data());
}

}   // namespace engine
