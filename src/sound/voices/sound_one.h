#pragma once

#include "engine/audio/audio_source.h"
#include "script/lua_callback.h"

namespace sound {

using namespace engine;

class SoundOne;
using SoundEventHandler = std::function<void(SoundOne& sender, bool isDestroy)>;

/// One pooled voice of SoundCacheMan: plays a clip with fades, and calls the script once at the end.
///
/// After its end it belongs to the pool again, and a script that still holds it may find another sound in it.
class SoundOne final : public Component
{
public:
    static void Describe(ClassRecord<SoundOne>& c);

    /// Times are seconds; `fadeOutTime` lies before the clip's end. `spatialBlend`: 0 is 2D, 1 is 3D. `cbref` is called
    /// with true when the clip has played to its end, with false after any stop or fade-out; a loop refuses it.
    /// While the clip is loading, the sound waits for it.
    void Play(float fadeInTime, float fadeOutTime, bool loop, float spatialBlend, script::LUACALLBACKFUNC cbref = {});
    /// Starts the source, if it has its clip.
    void PlayDo();
    /// At once for a `fadeTime` of 0 or less.
    void Stop(float fadeTime);
    /// Seconds into the clip: now, or at the next start when it isn't playing.
    void SetTimeAt(float timeAt);

    /// Playing and not stopped: it counts toward its category's limit.
    bool IsPlaying() const { return m_playing; }

    /// The volume that it fades to, in the time of its last fade-in.
    float Volume() const { return m_volume; }
    void SetVolume(float volume);
    float CurrentVolume() const { return m_currentVolume; }
    void SetCurrentVolume(float volume);
    bool Mute() const { return m_mute; }
    void SetMute(bool mute);

    // For the pool.

    /// Made again when a script has destroyed it.
    AudioSource& Source();
    void SetEndHandler(SoundEventHandler handler) { m_OnLifeEnd = std::move(handler); }
    /// Makes room for a more important sound: fades out within a second.
    void FadeForTakeOver() { FadeOut(1); }
    /// Its clip will never come: unless it loops, it ends as soon as it plays.
    void MarkClipFailed() { m_clipFailed = true; }
    /// Gives up its clip and forgets its callback, uncalled.
    void Reset();
    /// Also forgets what its last owner has set, and begins with that volume.
    void Renew(float volume);

    std::string m_type;                         // its category
    float m_minDistance = DefaultMinDistance;   // of the 3D roll-off, from the next Play on
    float m_maxDistance = DefaultMaxDistance;

private:
    static constexpr float DefaultMinDistance = 1;
    static constexpr float DefaultMaxDistance = 80;

    void Created() override { Source(); }
    void Update(float dt) override;
    void Paused(bool paused) override;
    void Destroyed() override;

    Job WaitForEnd();
    void FadeOut(float seconds);
    void FadeToVolume();
    void End(bool isOver);
    void CallEndHandler(bool isDestroy);

    SoundEventHandler m_OnLifeEnd;
    Handle<AudioSource> m_audio;
    script::LUACALLBACKFUNC m_cbref;
    JobHandle m_endJob;
    bool m_playing = false;
    bool m_stopping = false;   // fades to its end
    bool m_clipFailed = false;
    bool m_loop = false;
    bool m_mute = false;
    float m_duration = 0;   // seconds
    float m_fadeinTime = 1;
    float m_fadeOutTime = 0;
    float m_fCacheTimeAt = -1;   // where the next start begins
    float m_volume = 1;
    float m_currentVolume = 1;
    float m_fadeDestVolume = 1;
    float m_volumeSpeed = 1;   // a second; infinite: there in the next frame
};

}   // namespace sound
