#pragma once

#include "engine/audio/audio_source.h"

#include <deque>

namespace sound {
class TweenSound;
}

namespace skills {

using namespace engine;

enum class SkillActAudioType
{
    _2D = 1,
    _3D = 2
};

/// The sounds of a preview actor. A voice whose time is over is used again.
class ActorVoices
{
public:
    /// An object "audio" at the top of the scene.
    struct MyAudioSource
    {
        Handle<engine::AudioSource> AudioSource;
        Handle<sound::TweenSound> FadeIn;
        Handle<sound::TweenSound> FadeOut;
        float StopTime = 0;   // game time
    };
    /// Seconds; a fade of 0 or less is none.
    struct Envelope
    {
        float fadeInLength;
        float fadeOutLength;
        float length;
        float volume;   // 0 to 1
    };

    static MyAudioSource CreateAudioSource();

    /// Loops the clip until an Update finds that its length is over.
    void Play(AudioClip* clip, const Vector3& position, SkillActAudioType type, const Envelope& envelope);
    void Update();
    /// Stops and destroys them all.
    void Destroy();

private:
    MyAudioSource TakeIdle();

    std::deque<MyAudioSource> m_audioSource;   // idle
    std::vector<MyAudioSource> m_activeAudioSources;
};

}   // namespace skills
