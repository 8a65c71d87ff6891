#pragma once

#include "engine/audio/clips/audio_clip.h"
#include "engine/audio/mixer/voice.h"

namespace engine {

/// Plays a clip, in 2D or from its object's place. It stops at the clip's end, and when it is disabled or its object
/// switched off.
class AudioSource final : public Component
{
public:
    static void Describe(ClassRecord<AudioSource>& c);

    AudioClip* Clip() const { return m_clip.Get(); }
    /// Another clip stops the source.
    void SetClip(AudioClip* clip);

    /// From the beginning, or from the time that was set while it was stopped. Does nothing without a clip, and while
    /// the source isn't active and enabled.
    void Play() { PlayAt(0); }
    /// The same at a time of the audio clock, to the sample.
    void PlayAt(double clockTime);
    void Stop();
    bool IsPlaying() const { return m_voice.IsPlaying(); }

    /// The audio clock, in seconds: real time that rests while the application is paused.
    static double Clock();

    /// Seconds into the clip.
    float Time() const { return IsPlaying() ? static_cast<float>(m_voice.Time()) : m_startTime; }
    void SetTime(float seconds);

    /// 0 to 1.
    float Volume() const { return m_volume; }
    void SetVolume(float volume);
    bool Mute() const { return m_mute; }
    void SetMute(bool mute);
    bool Loop() const { return m_voice.loop; }
    void SetLoop(bool loop) { m_voice.loop = loop; }
    /// The speed: 2 is an octave higher.
    float Pitch() const { return m_voice.pitch; }
    void SetPitch(float pitch) { m_voice.pitch = pitch; }
    /// Lower is more important; 128 at first.
    int Priority() const { return m_voice.priority; }
    void SetPriority(int priority) { m_voice.priority = priority; }

    /// From 0, 2D, to 1, 3D.
    float SpatialBlend() const { return m_voice.spatialBlend; }
    void SetSpatialBlend(float blend) { m_voice.spatialBlend = Clamp01(blend); }
    /// In 3D the volume falls linearly from full at the one to nothing at the other; 1 and 500 at first.
    float MinDistance() const { return m_voice.minDistance; }
    void SetMinDistance(float distance) { m_voice.minDistance = distance; }
    float MaxDistance() const { return m_voice.maxDistance; }
    void SetMaxDistance(float distance) { m_voice.maxDistance = distance; }

    bool playOnEnable = false;

private:
    void Enabled() override;
    void Disabled() override { Stop(); }

    AssetRef<AudioClip> m_clip;
    Voice m_voice;
    float m_volume = 1;
    bool m_mute = false;
    float m_startTime = 0;   // for the next Play
};

/// Plays a clip once in 2D, beside whatever else plays: the sound of a control.
void PlayOneShot(const AudioClip& clip, float volume = 1, float pitch = 1);

}   // namespace engine
