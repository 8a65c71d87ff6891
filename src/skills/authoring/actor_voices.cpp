/*
 * Plays looping clips through a pool of audio objects. Play takes an idle voice or makes one, sets
 * its volume, fades and stop time, and lists it as active. Update must be called regularly, as it
 * alone ends voices whose time is over and makes them idle again. A voice is used again only while
 * all three of its handles are set.
 */
#include "skills/authoring/actor_voices.h"

#include "engine/core/frame.h"
#include "sound/tween_sound.h"

namespace skills {

namespace {

sound::TweenSound& AddFade(GameObject& object, float from, float to)
{
    auto& fade = object.Add<sound::TweenSound>();
    fade.from = from;
    fade.to = to;
    // Off until StartFade, so that a voice played without this fade keeps its volume.
    fade.SetEnabled(false);
    return fade;
}

void StartFade(sound::TweenSound& fade, float delay, float seconds)
{
    fade.delay = delay;
    fade.duration = seconds;
    fade.ResetToBeginning();
    fade.PlayForward();
}

bool IsWhole(const ActorVoices::MyAudioSource& voice)
{
    return voice.AudioSource && voice.FadeIn && voice.FadeOut;
}

void Silence(const ActorVoices::MyAudioSource& voice)
{
    if (voice.AudioSource)
        voice.AudioSource->Stop();
    if (IsWhole(voice)) {
        voice.FadeIn->SetEnabled(false);
        voice.FadeOut->SetEnabled(false);
    }
}

}   // namespace

ActorVoices::MyAudioSource ActorVoices::CreateAudioSource()
{
    GameObject& object = GameObject::Create("audio");
    return {&object.Add<AudioSource>(), &AddFade(object, 0, 1), &AddFade(object, 1, 0)};
}

ActorVoices::MyAudioSource ActorVoices::TakeIdle()
{
    // Voices that have lost a component are dropped on the way to the first whole one.
    while (!m_audioSource.empty()) {
        const MyAudioSource voice = m_audioSource.front();
        m_audioSource.pop_front();
        if (IsWhole(voice))
            return voice;
    }
    return CreateAudioSource();
}

void ActorVoices::Play(AudioClip* clip, const Vector3& position, SkillActAudioType type, const Envelope& envelope)
{
    MyAudioSource voice = TakeIdle();
    AudioSource& source = *voice.AudioSource;
    source.SetVolume(envelope.volume);
    source.Transform().SetPosition(position);
    source.SetSpatialBlend(type == SkillActAudioType::_2D ? 0 : 1);

    // The fade-in last: each sets the volume that it starts with.
    if (envelope.fadeOutLength > 0) {
        // The voice may come from an earlier sound, so the start volume is set anew. With length 5
        // and fadeOutLength 1, the fade waits 4 seconds and ends as the voice does.
        voice.FadeOut->from = envelope.volume;
        StartFade(*voice.FadeOut, envelope.length - envelope.fadeOutLength, envelope.fadeOutLength);
    }
    if (envelope.fadeInLength > 0) {
        voice.FadeIn->to = envelope.volume;
        StartFade(*voice.FadeIn, 0, envelope.fadeInLength);
    }

    source.SetClip(clip);
    source.SetLoop(true);
    source.Play();
    voice.StopTime = Time::Now() + envelope.length;
    m_activeAudioSources.push_back(voice);
}

void ActorVoices::Update()
{
    // Runs backwards, because erasing moves down only the later voices, which have been looked at
    // already.
    for (std::ptrdiff_t i = std::ssize(m_activeAudioSources) - 1; i >= 0; --i) {
        const auto voice = m_activeAudioSources.begin() + i;
        if (Time::Now() < voice->StopTime)
            continue;
        Silence(*voice);
        m_audioSource.push_back(*voice);
        m_activeAudioSources.erase(voice);
    }
}

void ActorVoices::Destroy()
{
    m_activeAudioSources.insert(m_activeAudioSources.end(), m_audioSource.begin(), m_audioSource.end());
    m_audioSource.clear();
    // The list is taken out first, so the member is already empty while the objects are destroyed.
    for (const MyAudioSource& voice : std::exchange(m_activeAudioSources, {})) {
        Silence(voice);
        if (voice.AudioSource)
            engine::Destroy(&voice.AudioSource->Object());
    }
}

}   // namespace skills
