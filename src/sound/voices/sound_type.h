#pragma once

#include "sound/voices/sound_one.h"

namespace sound {

/// A category of sounds, such as "ui". Its voices are the children of its object.
class SoundType final : public Component
{
public:
    static void Describe(ClassRecord<SoundType>& c);

    float Volume() const { return _volume.value_or(0.5f); }
    /// Its present voices fade there, its outside sources jump. Voices that are requested later begin with it.
    void SetVolume(float volume);
    /// What a new voice begins with: full until a volume is set.
    float VolumeOfNewVoices() const { return _volume.value_or(1); }
    /// Voices that are requested from now on take the flag; with `instant` the present ones, too.
    void SetMute(bool mute, bool instant);
    bool Mute() const { return m_mute; }

    /// Returns whether one more voice may play. At the limit a less important one fades out for it, if there is one.
    bool MakeRoom(int priority);

    // Outside sources: they are no pooled voices, and follow the volume only. Null is ignored.
    void AddSource(AudioSource* source);
    void RemoveSource(AudioSource* source);
    void RemoveDestroyedSources();

    int m_maxCount = 10;   // voices that play at once

private:
    template <class F>
    void ForEachVoice(F visit);

    bool m_mute = false;
    std::optional<float> _volume;   // none until it is set
    std::vector<Handle<AudioSource>> m_dynSoundList;
};

/// Keeps the audio source of its object in the category of music.
class SoundAutoBinding final : public Component
{
public:
    static void Describe(ClassRecord<SoundAutoBinding>&) {}

private:
    void Start() override;
    void Destroyed() override;
};

}   // namespace sound
