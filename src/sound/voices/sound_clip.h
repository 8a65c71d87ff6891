#pragma once

#include "sound/voices/sound_one.h"

namespace sound {

/// The pool's record of one clip: loads it once and shares it between a few voices.
class SoundClip final : public Component
{
public:
    static void Describe(ClassRecord<SoundClip>& c);

    const std::string& SoundName() const { return m_name; }
    /// Starts loading the clip at that asset path.
    void Load(std::string name);

    /// Gives the voice the clip, now or when it arrives. Refuses a voice that comes too soon after the last, one too
    /// many, and all of them when the clip has failed to load.
    bool Touch(SoundOne& voice);
    /// Whether no voice uses it, and none has for ten seconds.
    bool IsUnused() const;

private:
    static constexpr float m_touchGap = 0.05f;   // seconds
    static constexpr int m_maxInstanceCount = 5;

    void Destroyed() override { Arrive(nullptr); }

    void Arrive(Asset* asset);
    /// The voices' end handler. They go back to the pool also when their record is gone.
    static void OnSoundLifeEnd(SoundClip* record, SoundOne& voice, bool isDestroy);

    std::string m_name;
    AssetRef<AudioClip> m_clip;
    bool m_loading = true;
    std::vector<Handle<SoundOne>> m_deferGetSounds;   // they wait for the clip
    int m_usedCount = 0;
    float m_lastTouchTime = -1;   // game time
    float lastReleaseTime = 0;
};

}   // namespace sound
